/*
 * Three components draw over the game: a frame counter, the latest log lines and rings at the
 * fingers. They work on their own from OnCreate() on, with a function that runs once a frame. Only
 * the log also takes in data from outside the frame: its listener stores lines under a lock, and
 * Show() later brings them to the label.
 */
#include <deque>
#include <mutex>

#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "framework/module.h"
#include "services/debug/rows.h"

// What developers see beside the game: how fast it runs, what it logs, where it is touched.

namespace Vadirivu::Debug {

/// Frames per second, measured over half a second.
class FrameCounter final : public Engine::Component {
 public:
  Ref<Engine::Label> label;
  FIELDS(label)

 private:
  void OnCreate() override {
    Engine::EachFrame(Phase::Update, Token(), [this] {
      ++_frames;
      // Unscaled time, so that a slowed or stopped game does not change the count.
      _seconds += Engine::FrameLoop::Get().UnscaledDelta();
      if (_seconds < 0.5f) return;
      // Divides by the time that has really passed, which may be somewhat over the half second: 30
      // frames in 0.5 s give 60, 30 in 0.6 s give 50.
      label->text = fmt::format("{:.0f} fps", static_cast<float>(std::exchange(_frames, 0)) / _seconds);
      _seconds = 0;
    });
  }
  int _frames = 0;
  float _seconds = 0;
};
static const NamedComponent<FrameCounter> frameCounter("Debug.FrameCounter");

/// The last lines of the log, also those from before it was opened.
class LogConsole final : public Engine::Component {
 public:
  Ref<Engine::Label> label;
  FIELDS(label)

 private:
  void OnCreate() override {
    Engine::EachFrame(Phase::LateUpdate, Token(), [this] { Show(); });
  }
  void Show() {
    std::lock_guard lock(_mutex);
    // The text is put together again only after a new line has come, not in each frame.
    if (!std::exchange(_isNew, false)) return;
    label->text.clear();
    for (auto& line : _lines) label->text += (label->text.empty() ? "" : "\n") + line;
  }

  static constexpr std::size_t most = 10;
  std::mutex _mutex;  // lines come from other threads, too
  std::deque<std::string> _lines;
  bool _isNew = false;
  // Declared last, so it is built after the mutex and the lines that it uses, and destroyed before
  // them. It leaves the label alone, since it may be called on another thread.
  Engine::LogListener _listener{[this](Engine::LogLevel level, const std::string& line) {
    std::lock_guard lock(_mutex);
    _lines.push_back((level == Engine::LogLevel::Error ? "! " : "") + line.substr(0, 160));
    // The eleventh line pushes out the oldest.
    if (_lines.size() > most) _lines.pop_front();
    _isNew = true;
  }};
};
static const NamedComponent<LogConsole> logConsole("Debug.LogConsole");

/// A ring at each finger.
class TouchMarkers final : public Engine::Component {
 public:
  static inline bool areShown = false;
  Template<> marker;
  FIELDS(marker)

 private:
  void OnCreate() override {
    Engine::EachFrame(Phase::PreLateUpdate, Token(), [this] { Follow(); });
  }
  void Follow() {
    // When switched off, the list is empty, and the loop below hides the rings that are there.
    auto touches = areShown ? Engine::Input::Get().Touches() : std::vector<Engine::Touch>();
    while (_markers.size() < touches.size()) _markers.push_back(marker.Clone(Object()));
    for (std::size_t i = 0; i < _markers.size(); ++i) {
      // Rings are kept for later touches: after three fingers, one finger leaves two of them
      // hidden.
      _markers[i]->SetActive(i < touches.size());
      Vector2 place;
      if (i < touches.size() &&
          Engine::Canvas::Of(Object()).ToLocal(Object().Get<Engine::Rectangle>(), touches[i].position, place))
        _markers[i]->transform.SetLocalPosition({place, 0});
    }
  }
  std::vector<Ref<SceneObject>> _markers;
};
static const NamedComponent<TouchMarkers> touchMarkers("Debug.TouchMarkers");

static const Rows touchRows("View", [](Page& page) { page.Switch("Show touches", TouchMarkers::areShown); });

}  // namespace Vadirivu::Debug
