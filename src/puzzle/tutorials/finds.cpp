#include "puzzle/flow/outlook.h"
#include "puzzle/hud/hints.h"
#include "puzzle/tutorials/tutorial.h"

// What lies on the board for the player to take.

namespace Vadirivu::VodavaVozazu::Tutorials {

using Point = Rubber::Point::IProcessor;

/// Nobody guesses that rings take what they fly over. So the first time a hand lets the right band go, from the right side.
template <CollectableType type>
class Finds final : public Tutorial {
 public:
  Finds() : Tutorial(key, LevelFlags::None) {}

 private:
  static constexpr auto key =
      type == CollectableType::Key ? SaverKeys::KeyTutorialAffectCount : SaverKeys::JigsawTutorialAffectCount;

  bool IsPossible() const override { return static_cast<bool>(FindThing()); }

  Task<> Teach(CancellationToken t) override {
    CancellationSource light(t);  // stays while the band slides on
    Ref<Rubber::IProcessor> last;
    for (bool isThrown = false; !isThrown;) {
      Ref<Point> point;
      co_await WaitUntil(
          [&] {
            if (!IsBoardFree()) return false;
            if (last && std::ranges::any_of(last->path->ToActivePoints(), IsSliding)) return false;
            if (!IsComingNearer() && ((point = FindPoint(last)) || (point = FindPoint({})))) return true;
            light.Cancel();  // until there is something to show again, the player goes on as he likes
            return !FindThing();
          },
          t);
      if (!point) co_return;
      auto& band = LevelExtensions::FindRubber(Board(), *point);
      last = band;
      bool isLast = band.path->GetActivePointsCount() == 2;
      CancellationSource marks(t);
      auto& pin = LevelExtensions::FindPin(Board(), *point);
      std::vector places{Ref(FindThing()->Object().transform),
                         pin.root};  // first, as there is light for a few only
      for (auto* held : band.path->ToActivePoints())
        if (held != &*point) places.push_back(LevelExtensions::FindPin(Board(), *held).root);
      light.Restart();
      LightUp(std::move(places), light.Token(), true);
      TouchOnly({Ref(pin)}, marks.Token());
      PointAt(*Hands().tinyHand, *point, marks.Token());
      co_await WaitUntil(
          [&] {
            return IsTouched(*point) || !Hints::CanHint(band, *point) || !IsSeen(point->Position()) ||
                   !FindThing();
          },
          t);
      isThrown = isLast && IsTouched(*point);
    }
    Count();  // the ring may be the last one, and still flies
  }

  static Ref<Collectable::IProcessor> FindThing() {
    for (auto& thing : Board().collectables)
      if (thing->Type() == type && !thing->IsCollected()) return thing;
    return {};
  }

  /// The next one to touch, so that a ring flies over the thing: the last but one of its band lets go last. Small bands take the
  /// fewest touches.
  static Ref<Point> FindPoint(const Ref<Rubber::IProcessor>& only) {
    auto thing = FindThing();
    if (!thing || !IsSeen(thing->Position())) return {};
    std::optional<Outlook> outlook;
    auto bands = Board().rubbers;
    std::ranges::stable_sort(bands, {}, [](auto& band) { return band->path->GetActivePointsCount(); });
    for (auto& band : bands) {
      if (only && band != only) continue;
      auto points = band->path->ToActivePoints();
      if (std::ranges::any_of(points, IsSliding)) continue;  // only at rest it shows what it would meet
      for (auto* from : points)
        for (auto* over : points) {
          if (from == over || !FliesOver(*from, *over, thing->Position())) continue;
          for (auto* point : points) {
            bool isNext = points.size() == 2 ? point == from : point != from && point != over;
            if (!isNext || !IsSeen(point->Position()) || !Hints::CanHint(*band, *point)) continue;
            if (!outlook) outlook.emplace(Board());
            if (outlook->ComesOff(*band) && outlook->IsWise(*band, *point)) return *point;
          }
        }
    }
    return {};
  }

  /// High boards begin with their lower half: a hand above the screen would leave the player in the dark.
  static bool IsSeen(const Vector3& place) {
    auto seen = MainCamera().WorldToViewportPoint(place);
    return seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 0.9f;
  }

  /// A high board is first seen from afar, with much that is out of sight right afterwards.
  static bool IsComingNearer() {
    return Has(GameData::LevelFlags, LevelFlags::Long) && CameraRig().Blender().IsBlending();
  }

  static bool IsSliding(const Point* point) { return point->Has(Rubber::Point::Flags::Animated); }

  static bool FliesOver(const Point& from, const Point& over, const Vector3& thing) {
    auto flat = [](const Vector3& place) { return Vector3(0, place.y, place.z); };
    auto way = Engine::Normalized(flat(over.Position() - from.Position())),
         to = flat(thing - over.Position());
    float along = glm::dot(way, to);
    return along > 0 && along < 2 && glm::length(to - way * along) < 0.3f;
  }
};
static const NamedComponent<Finds<CollectableType::Key>> keys("Tutorial.Keys");
static const NamedComponent<Finds<CollectableType::Jigsaw>> jigsaws("Tutorial.Jigsaws");

}  // namespace Vadirivu::VodavaVozazu::Tutorials
