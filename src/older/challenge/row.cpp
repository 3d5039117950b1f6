#include <numeric>

#include "band_challenge/item/selector.h"
#include "engine/platform/screen.h"

// Rows of things to choose from.

namespace Vadirivu::Older {

using RubberChallenge::ItemSelector;

/// What is drawn aside stays the chosen one until the row rests again.
class Drawn : public ItemSelector {
 protected:
  void Draw(float things) {
    _snap.Kill();
    Place(Position() + things);
  }
  float _drawn = 0;  // by this finger
};

/// A finger that draws it far or fast moves on by several things. Past an end, it returns to the thing that
/// the player can have.
class ItemRow final : public Drawn {
  void Drag(float distance) override {
    // As wide as the table is seen: wider than on a phone, more of it fits on the screen.
    float width = 5 * std::max(Engine::Screen::Get().Aspect() * 16 / 9, 1.f);
    _isHeld = true;
    _drawn += distance / width;
    float frames = std::max(Engine::FrameLoop::Get().UnscaledDelta() * 60, 0.1f);  // of a quick phone
    _moves[_next++ % _moves.size()] = distance / width / frames;
    Draw(distance / -glm::length(betweenVector));
  }

  /// Also a finger that has only stopped the row sends it to a thing.
  void Release() override {
    if (!std::exchange(_isHeld, false)) return;
    float drawn = std::exchange(_drawn, 0);
    if (std::abs(drawn) <= 0.2f) return SetPosition(static_cast<float>(CurrentItemID()));
    float speed = std::abs(AverageMove());
    int steps = 1 + (speed > 0.2f ? 2 : speed > 0.06f ? 1 : 0) + (std::abs(drawn) > 0.85f ? 1 : 0);
    Step(drawn < 0 ? steps : -steps);
  }

  void Step(int items) override {
    int to = CurrentItemID() + items;
    bool isThere = to >= 0 && to < static_cast<int>(Items().size());
    SetPosition(isThere ? static_cast<float>(to) : home);
  }

  /// Of the last frames in which the finger moved.
  float AverageMove() const {
    auto moved = std::ranges::count_if(_moves, [](float move) { return std::abs(move) > 0.003f; });
    return moved ? std::accumulate(_moves.begin(), _moves.end(), 0.f) / static_cast<float>(moved) : 0;
  }

  std::array<float, 10> _moves{};
  std::size_t _next = 0;
};

/// Slides on when it is let go, ever slower, and comes to rest at a thing: at the first one, when it was flung past an end.
class Carousel final : public Drawn {
  void OnActivate() override {
    ItemSelector::OnActivate();
    Engine::EachFrame(Phase::Update, ActivatableToken(), [this] { Slide(Engine::FrameLoop::Get().Delta()); });
  }

  void Drag(float distance) override {
    double now = Engine::FrameLoop::Get().UnscaledNow();
    if (!std::exchange(_isHeld, true)) _since = now, _drawn = 0;
    float moved = distance / -(glm::length(betweenVector) * Object().Parent()->transform.LocalScale().z);
    _drawn += moved;
    if (now > _since) _speed = _drawn / static_cast<float>(now - _since);
    Draw(moved);
  }
  void Release() override {
    if (std::exchange(_isHeld, false) && _speed == 0) Rest();
  }
  void Step(int items) override { Show(CurrentItemID() + items); }

  void Slide(float delta) {
    if (_isHeld || _speed == 0) return;
    bool isBeyond = Position() < 0 || Position() > Last();
    _speed -= _speed * std::min(1.f, (dragSpeed + (isBeyond ? brakeSpeed : 0)) * delta);
    std::abs(_speed) < leastSpeed ? Rest() : Draw(_speed * delta);
  }
  void Rest() { Show(static_cast<int>(std::nearbyint(Position()))); }
  void Show(int item) {
    SetPosition(static_cast<float>(item >= 0 && item < static_cast<int>(Items().size()) ? item : 0));
  }

  float dragSpeed = 4, brakeSpeed = 12, leastSpeed = 0.7f;  // the last in things per second
  FIELDS_OF(ItemSelector, dragSpeed, brakeSpeed, leastSpeed)

  double _since = 0;
};

static const NamedComponent<ItemRow> row("Older.Row");
static const NamedComponent<Carousel> carousel("Older.Carousel");

}  // namespace Vadirivu::Older
