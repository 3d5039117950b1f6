/*
 * Hides the change of levels behind one of two views and logs how long it took. `Close` shows
 * `behind` if `Keep` has stored a screen and `cover` if not, then hides leftover screens; `Open`
 * lets go of all three.
 */
#include "older/fade.h"

#include "engine/ui/graphic.h"

namespace Vadirivu::Older {

void Fade::Init() {
  cover->Init();
  behind->Init();
  cover->ShowImmediately();
  _since = Engine::FrameLoop::Get().UnscaledNow();
}

void Fade::Keep(ScreenView& screen) {
  // Keeping the same screen twice must not hide it.
  if (_kept && &*_kept != &screen) _kept->HideImmediatelySafe();
  _kept = screen;
}
void Fade::Drop() {
  if (_kept) _kept->Hide();
  _kept = {};
}

Task<> Fade::Close(bool isInRow, CancellationToken token) {
  _since = Engine::FrameLoop::Get().UnscaledNow();
  auto& used = _kept ? *behind : *cover;
  used.Object().Get<Engine::Image>().color = isInRow ? rowColor : color;
  co_await used.Show().WaitForEnd(token);
  // A loop that was interrupted may have left its screen open.
  for (auto& screen : UIMain::Get().screens) {
    auto& seen = screen->Current();
    if (!seen.ShowOnInit && !(_kept && &seen == &*_kept)) seen.HideImmediatelySafe();
  }
}

bool Fade::Open() {
  // Read before `Drop` empties it.
  bool isKept = static_cast<bool>(_kept);
  Drop();
  cover->Hide();
  behind->Hide();
  Engine::LogInfo("loading time: {:.2f}", Engine::FrameLoop::Get().UnscaledNow() - _since);
  return isKept;
}

static const NamedComponent<Fade> fade("Older.Fade");

}  // namespace Vadirivu::Older
