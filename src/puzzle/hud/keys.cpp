#include "puzzle/hud/hud.h"
#include "services/debug/rows.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// Each key that is found on the board flies to the others that the player has. These are seen only then.
class CollectKeys final : public Loop {
 public:
  /// Only the flight, for developers who tune it: always from where the key lay at first.
  void Replay() {
    if (Board().collectables.empty()) return;
    auto& thing = Board().collectables[0];
    if (_replayed != thing) _replayed = thing, _replayedFrom = thing->Position();
    thing->SetPosition(_replayedFrom);
    _replay.Restart();
    Fly(thing, _replay.Token()).Forget();
  }
  static inline Ref<CollectKeys> latest;

 private:
  Task<> Run(AsyncTokenEXT t) override {
    latest = *this;
    _flying = 0;
    _isRowBusy = false;
    Row().SetupStart(Saver().Deserialize<int>(SaverKeys::CollectedKeys));
    t.OnCancel([] { HideInLoop(Row()); });
    Board().CollectableCreated.Subscribe(t, [this, t](auto& key) { Watch(key, t); });
    for (auto& key : Board().collectables) Watch(*key, t);
    co_await WaitForWin(t);
    co_await WaitUntil([this] { return _flying == 0; }, t);
  }

  void Watch(Collectable::IProcessor& key, const CancellationToken& t) {
    if (key.Type() == CollectableType::Key && !key.IsCollected()) Follow(key, t).Forget();
  }
  Task<> Follow(Ref<Collectable::IProcessor> key, CancellationToken t) {
    co_await WaitUntil([key] { return key->IsCollected(); }, t);
    ++_flying;
    if (!_isRowBusy) ShowInLoop(Row());
    co_await Fly(key, t);
    key->animator->main->Hide();
    co_await FillRow(t);
    --_flying;
  }

  /// On to a place of the screen, wherever the camera goes meanwhile.
  Task<> Fly(Ref<Collectable::IProcessor> key, CancellationToken t) {
    const Vector3 start = InFrontOfBands(key->Position());
    double begin = Engine::FrameLoop::Get().Now();
    for (float part = 0; part < 1;) {
      co_await NextFrame(t);
      part = std::min(1.f, static_cast<float>(Engine::FrameLoop::Get().Now() - begin) / moveDuration);
      float depth = MainCamera().WorldToScreenPoint(key->Position()).z;
      auto pixel = UIMain::Get().Canvas().ToScreen(Row().KeyMovePoint->Center());
      auto end = MainCamera().ScreenToWorldPoint({pixel.x, pixel.y, depth});
      float p = Engine::Eased(moveEase, part);
      key->SetPosition({Engine::Between(start.x, end.x, p, xMoveKeyEase),
                        Engine::Between(start.y, end.y, p, yMoveKeyEase),
                        Engine::Between(start.z, end.z, p, zMoveKeyEase)});
    }
  }

  /// Where it is seen at the same place: on its way, no band may hide it.
  static Vector3 InFrontOfBands(const Vector3& place) {
    constexpr float thickness = 1;
    auto seen = MainCamera().WorldToScreenPoint(place);
    for (auto& rubber : Board().rubbers)
      for (auto& point : rubber->path->Points())
        if (point->IsActive())
          seen.z = std::min(seen.z, MainCamera().WorldToScreenPoint(point->Position()).z - thickness);
    return MainCamera().ScreenToWorldPoint(seen);
  }

  /// One after the other.
  Task<> FillRow(CancellationToken t) {
    co_await WaitUntil([this] { return !_isRowBusy; }, t);
    _isRowBusy = true;
    co_await ShowInLoop(Row()).WaitForEnd(t);
    bool isWon = PlayedLevel::Current().IsSolved();  // then the player wants to go on
    co_await Row().ShowLast(isWon ? 0.4f : 1).WaitForEnd(t);
    co_await HideInLoop(Row()).WaitForEnd(t);
    _isRowBusy = false;
  }

  static Keys& Row() { return *Hud().Keys; }

  float moveDuration = 0.8f;
  Engine::Ease moveEase = Engine::Ease::InOutSine;
  Engine::Ease xMoveKeyEase = Engine::Ease::Linear, yMoveKeyEase = Engine::Ease::InQuad,
               zMoveKeyEase = Engine::Ease::OutQuad;
  FIELDS(moveDuration, moveEase, xMoveKeyEase, yMoveKeyEase, zMoveKeyEase)

  int _flying = 0;
  bool _isRowBusy = false;  // it shows, fills and hides
  Ref<Collectable::IProcessor> _replayed;
  Vector3 _replayedFrom{0};
  CancellationSource _replay{Token()};
};
static const NamedComponent<CollectKeys> collectKeys("Hud.CollectKeys");

static const Debug::Rows rows("View", [](Debug::Page& page) {
  page.Button("Let a find fly to the keys", [] {
    if (CollectKeys::latest) CollectKeys::latest->Replay();
  });
});

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
