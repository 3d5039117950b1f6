#include "puzzle/hud/hints.h"
#include "puzzle/tutorials/tutorial.h"

// What a tap does.

namespace Vadirivu::VodavaVozazu::Tutorials {

/// The very first one: a hand on a pin that lets go. It comes again whenever that level is played again.
class FirstTap final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (!IsLevel(LevelFlags::Tutorial)) co_return;
    // A level that goes on after a restart may still be brought back to its start.
    co_await WaitUntil(
        [] { return !LevelExtensions::AnyActivePoint(Board()) || PlayedLevel::Current().IsSolved(); }, t);
    Ref point = FindFreePoint();
    if (!point->IsActive()) co_return;
    CancellationSource hand(t);
    PointAt(*Hands().verticalHand, *point, hand.Token());
    co_await WaitUntil([] { return LevelExtensions::AnyActivePoint(Board()); }, t);
  }

  static Rubber::Point::IProcessor& FindFreePoint() {
    for (auto& rubber : Board().rubbers)
      for (auto& point : rubber->path->Points())
        if (Hints::CanHint(*rubber, *point)) return *point;
    return None<Rubber::Point::IProcessor>();
  }
};
static const NamedComponent<FirstTap> firstTap("Tutorial.FirstTap");

/// Pins of one colour let go together. Two of them can be touched, and all of them are seen.
class PinGroups final : public Tutorial {
 public:
  PinGroups() : Tutorial(SaverKeys::PinGroupTutorialAffectCount, LevelFlags::ColoredPins) {}

 private:
  int Limit() const override { return affectLevelCount; }
  bool IsPossible() const override { return !LevelExtensions::AnyActivePoint(Board()); }

  Task<> Teach(CancellationToken t) override {
    co_await WaitForInput(t);
    auto group = FindGroup();
    if (group.empty()) co_await WaitUntil([] { return false; }, t);  // another level will do
    std::vector<Ref<Transform>> places;
    for (auto& pin : group) places.push_back(pin->root);
    LightUp(places, t);
    if (group.size() > 2) group.resize(2);
    TouchOnly(group, t);
    PointAt(*Hands().obliqueHand, *TopOf(*group[0]).point, t);
    co_await WaitUntil(
        [=] { return std::ranges::any_of(group, [](auto& pin) { return IsTouched(*TopOf(*pin).point); }); },
        t);
  }

  /// The first of which some pin would let its highest band go, and no target be lost by it.
  static std::vector<Ref<Pin::IProcessor>> FindGroup() {
    std::vector<Ref<Pin::IProcessor>> group;
    Outlook outlook(Board());
    auto free = std::ranges::find_if(Board().pins, [&](auto& pin) {
      auto& top = TopOf(*pin);
      return pin->GroupID() != -1 && Hints::CanHint(*top.rubber, *top.point) &&
             outlook.IsWise(*top.rubber, *top.point);
    });
    if (free != Board().pins.end())
      std::ranges::copy_if(Board().pins, std::back_inserter(group), [&](auto& pin) {
        return pin->GroupID() == (*free)->GroupID() && !pin->Connectors().empty();
      });
    return group;
  }

  int affectLevelCount = 1;  // levels on which it is shown
  FIELDS(affectLevelCount)
};
static const NamedComponent<PinGroups> pinGroups("Tutorial.PinGroups");

}  // namespace Vadirivu::VodavaVozazu::Tutorials
