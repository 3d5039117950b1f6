/*
 * Moves the player and what the scene shows around him: the camera, doors, floor marks, cartons
 * and the things at the walls. The controllers work side by side and meet in the shop's state:
 * while the camera tours the news it raises `freezes`, and the player is then driven with a zero
 * direction. A building's `Shown` signal can queue a camera visit and clears its cartons, while
 * `Unlocked` on a toy shelf brings the scenery of its colour. Doors and marks instead check people
 * and buildings in every tick.
 */
#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "idle/shop.h"

namespace Vadirivu::Idler {

/// The player goes where the finger pushes.
class Walking final : public Controller {
  void OnInit() override {
    Shop().screen->joystick->Activate();
    Shop().screen->joystick->HideView();
    RunTick();
  }
  void OnDispose() override { Shop().screen->joystick->Deactivate(); }
  void OnTick(float deltaTime) override {
    auto direction = Shop().screen->joystick->Direction();
    // Only a push longer than 1 is cut: (3, 4) becomes (0.6, 0.8), while (0.3, 0.4) stays as it
    // is.
    if (float length = glm::length(direction); length > 1) direction /= length;
    Shop().player->Drive(Shop().freezes > 0 ? Vector2(0) : direction, deltaTime);
  }
};
static const NamedComponent<Walking> walking("Idle.Walking");

/// Follows the player, and shows him what is new.
class Director final : public Controller {
  void OnInit() override {
    auto& data = Shop().Numbers().settings.camera;
    _fov = _currentFov = data.startCameraFov;
    Camera().fieldOfView = Fitted(_currentFov);
    // The rotation has to be set before the position, because `Behind` reads it.
    Place().SetLocalEuler({data.pitch, 0, 0});
    Place().SetLocalPosition(_position = Behind(Target(), data.cameraDistanceFromPlayer));
    SubscribeForSingleCall(Shop().screen->joystick->Clicked, Token(),
                           [this, fov = data.cameraFovAfterFirstClick] { _fov = fov; });
    for (auto& building : Shop().buildings)
      if (std::ranges::count(Shop().Numbers().settings.zooms, building->id) > 0)
        building->Shown.Subscribe(Token(), [this, building] { _news.push_back({building->Sign()}); });
    Shop().PersonCreated.Subscribe(Token(), [this](Person& person) {
      if (IsWorker(person.type) || person.type == CharacterType::Cashier)
        _news.push_back({person.Object().transform});
    });
    // Two stops in this order: the last building, then the whole shop from farther away.
    Shop().Completed.Subscribe(Token(), [this](Building& last) {
      _news.push_back({last.Object().transform});
      _news.push_back({middle->transform, true});
    });
    RunTick(Phase::LateUpdate);
    Show(Token()).Forget();
  }

  Engine::Camera& Camera() const { return Shop().camera->Get<Engine::Camera>(); }
  Transform& Place() const { return Shop().camera->transform; }
  /// Sideways the camera goes only a part of the way with him, so both columns of machines stay in the picture. At the
  /// front and at the back it stays behind: there is nothing to see beyond the walls.
  Vector3 Target() const {
    auto place = Shop().player->Place();
    auto& data = Shop().Numbers().settings.camera;
    float nearest = data.followBetween.x + Beyond(-1), farthest = data.followBetween.y - Beyond(1);
    // On a very tall screen the two limits can cross, and `std::clamp` is undefined when the lower
    // one is greater. The inner `max` lets the nearest limit win then.
    return {place.x * data.sidewaysFollow, 0.6f, std::clamp(place.y, nearest, std::max(nearest, farthest))};
  }
  /// So much more of the floor a taller screen shows at its lower edge, with -1, or at its upper one.
  float Beyond(float edge) const {
    // `seen` is the distance along the floor from below the camera to where the ray of that edge
    // lands: height divided by the tangent of the ray's angle. With pitch 50 and a field of view
    // of 40, the upper ray falls at 30 degrees and the lower at 70. The angle must stay above 0,
    // or the upper ray never lands. On screens of 9:16 or wider the two views are alike, so the
    // result is practically 0.
    auto& data = Shop().Numbers().settings.camera;
    auto seen = [&](float fov) {
      return data.cameraDistanceFromPlayer * std::sin(glm::radians(data.pitch)) /
             std::tan(glm::radians(data.pitch - edge * fov / 2));
    };
    return edge * (seen(Fitted(data.cameraFovAfterFirstClick)) - seen(data.cameraFovAfterFirstClick));
  }
  /// A taller screen sees more above and below, and as much from side to side.
  static float Fitted(float fov) {
    // Scales the tangent of the half angle by how much narrower the screen is than 9:16. At an
    // aspect of 0.45 the factor is 1.25, and 40 degrees become about 48.9. Wider screens are
    // capped at 9:16, so their angle stays the same.
    constexpr float widest = 9 / 16.f;
    float height = widest / std::min(Engine::Screen::Get().Aspect(), widest);
    return glm::degrees(2 * std::atan(std::tan(glm::radians(fov) / 2) * height));
  }
  Vector3 Behind(const Vector3& target, float distance) const {
    return target - Place().LocalRotation() * Vector3(0, 0, distance);
  }

  void OnTick(float deltaTime) override {
    // Closes a share of the gap each frame. The cap at 1 keeps a long frame from overshooting: 0.5
    // seconds would otherwise give 2. This runs during a tour too, as the tour only sets `_fov`.
    _currentFov += (_fov - _currentFov) * std::min(4 * deltaTime, 1.f);
    Camera().fieldOfView = Fitted(_currentFov);
    if (_isShowing) return;
    // Sideways it comes after him.
    auto to = Behind(Target(), Shop().Numbers().settings.camera.cameraDistanceFromPlayer);
    to.x = _position.x + (to.x - _position.x) * std::min(7 * deltaTime, 1.f);
    Place().SetLocalPosition(_position = to);
  }

  Task<> Show(CancellationToken token) {
    auto& data = Shop().Numbers().settings.camera;
    for (;;) {
      co_await WaitUntil([this] { return !_news.empty(); }, token);
      co_await Delay(0.6f, token);  // what was just bought springs up before the player's eyes
      _isShowing = true;
      ++Shop().freezes;
      Shop().screen->joystick->HideView();
      // News that arrives during the tour is visited before the camera returns.
      while (!_news.empty()) {
        // A copy, because `pop_front` destroys the entry.
        auto [target, isOverview] = _news.front();
        _news.pop_front();
        auto from = Place().LocalPosition();
        float distance = isOverview ? data.overviewDistance : data.zoomDistance;
        _fov = isOverview ? data.cameraFovAfterFirstClick : data.zoomFov;
        // With the default numbers a visit takes 0.9 + 1.2 = 2.1 seconds, and the overview 0.9 +
        // 2.4 = 3.3.
        double start = Now(), end = start + data.moveAtDuration + data.lookDuration * (isOverview ? 2 : 1);
        while (target && Now() < end) {
          // Once t has reached 1 the camera keeps following, as the target's position is read anew
          // each frame; a hired worker may walk on.
          float t = std::min(static_cast<float>(Now() - start) / data.moveAtDuration, 1.f);
          auto to = Behind(target->LocalPosition() + Vector3(0, 0.6f, 0), distance);
          Place().SetLocalPosition(glm::mix(from, to, Engine::Eased(Engine::Ease::InOutSine, t)));
          co_await NextFrame(token);
        }
      }
      _fov = data.cameraFovAfterFirstClick;
      auto from = Place().LocalPosition();
      for (double start = Now(); Now() < start + data.moveAtDuration; co_await NextFrame(token)) {
        float t = static_cast<float>(Now() - start) / data.moveAtDuration;
        auto to = Behind(Target(), data.cameraDistanceFromPlayer);
        Place().SetLocalPosition(glm::mix(from, to, Engine::Eased(Engine::Ease::InOutSine, t)));
      }
      // `OnTick` eases sideways from `_position`, which still holds the place from before the
      // tour. Without this line the camera would jump back towards it.
      _position = Behind(Target(), data.cameraDistanceFromPlayer);
      --Shop().freezes;
      _isShowing = false;
      // The view was hidden when the tour began; it returns only if the finger is still down.
      if (Shop().screen->joystick->IsHeld()) Shop().screen->joystick->ShowView();
    }
  }
  static double Now() { return Engine::FrameLoop::Get().Now(); }

  Ref<SceneObject> middle;  // of the whole shop
  FIELDS(middle)

  struct News {
    Ref<Transform> target;
    bool isOverview = false;
  };
  Vector3 _position{0};
  float _fov = 0, _currentFov = 0;  // as on a screen of 9:16
  bool _isShowing = false;
  std::deque<News> _news;
};
static const NamedComponent<Director> director("Idle.Director");

/// A door slides open for everybody who comes, and shuts a moment later.
class Door final : public Controller {
  void OnInit() override { RunTick(); }
  void OnTick(float) override {
    auto& place = door->transform.LocalPosition();
    bool isNear = std::ranges::any_of(Shop().people, [&](auto& person) {
      return glm::distance(person->Place(), {place.x, place.z}) < reach;
    });
    double now = Engine::FrameLoop::Get().Now();
    if (isNear) _lastSeen = now;
    bool isOpen = isNear || now < _lastSeen + 3;
    // Goes on only when the state flips, so the slide is started once and not anew in every frame.
    if (std::exchange(_isOpen, isOpen) == isOpen) return;
    for (auto& [leaf, side] : {std::pair(left, -1.f), std::pair(right, 1.f)})
      Engine::LocalMoveTo(*leaf, Engine::Axis::X, side * (isOpen ? 1.f : 0.36f), 0.3f)
          .SetEase(Engine::Ease::InOutSine);
  }

  Ref<SceneObject> door;
  Ref<Transform> left, right;
  float reach = 1.5f;
  FIELDS(door, left, right, reach)
  bool _isOpen = false;
  // Far enough back that a door with nobody near starts shut: -10 + 3 is before time 0.
  double _lastSeen = -10;
};
static const NamedComponent<Door> door("Idle.Door");

/// Marks on the floor where the player takes and gives. They grow under his feet.
class Spots final : public Controller {
  void OnInit() override {
    for (auto& building : Shop().buildings)
      for (auto& [zone, area] : building->site.zones) {
        if (building->type == BuildingType::None) continue;
        auto& mark = spot.Clone(Shop().Object());
        Area place(area);
        mark.transform.SetLocalPosition({place.middle.x, 0.012f, place.middle.y});
        auto pictures = mark.All<Engine::SpriteRenderer>();
        if (!pictures.empty()) pictures[0]->SetSize(place.size);
        mark.SetActive(false);
        _spots.push_back({building, place, mark});
      }
    RunTick();
  }
  void OnTick(float deltaTime) override {
    auto player = Shop().player->Place();
    for (auto& spot : _spots) {
      spot.mark->SetActive(spot.building->IsUnlocked());
      // It breathes as long as he stands there.
      auto pulse = 0.05f * static_cast<float>(std::sin(Engine::FrameLoop::Get().Now() * 6));
      // Under his feet the goal swings between 1.07 and 1.17; otherwise it is 1, and the size
      // eases towards it.
      float to = spot.place.Meets(player, Ways::radius) ? 1.12f + pulse : 1.f;
      spot.size += (to - spot.size) * std::min(14 * deltaTime, 1.f);
      spot.mark->transform.SetLocalScale(spot.size);
    }
  }

  struct Spot {
    Ref<Building> building;
    Area place;
    Ref<SceneObject> mark;
    float size = 1;
  };
  Template<> spot;
  FIELDS(spot)
  std::vector<Spot> _spots;
};
static const NamedComponent<Spots> spots("Idle.Spots");

/// Where nothing can be bought yet, stands what is still packed.
class Cartons final : public Controller {
  void OnInit() override {
    auto& sections = Shop().Numbers().plan.sections;
    for (auto& building : Shop().buildings) {
      if (!building->IsPacked()) continue;
      auto& cartons = stack.Clone(Shop().Object());
      auto place = building->Middle();
      cartons.transform.SetLocalPosition({place.x, 0, place.y});
      // The turn depends only on the id, so it is the same at every start: id 5 gives 335 % 50 -
      // 25 = 10 degrees.
      cartons.transform.SetLocalEuler({0, static_cast<float>(building->id * 67 % 50 - 25), 0});
      for (auto& section : sections)
        for (auto& [name, id] : section.sites)
          if (id == building->id) cartons.Get<Engine::MeshRenderer>().SetSharedMaterial(section.paint, 1);
      // The capture refers to the cloned object itself, not to a local, so it outlives this loop.
      // It is destroyed only when the shrinking is complete.
      SubscribeForSingleCall(building->Shown, Token(), [&cartons] {
        Engine::ScaleTo(cartons.transform, 0, 0.3f).SetEase(Engine::Ease::InBack).OnComplete([&cartons] {
          cartons.Destroy();
        });
      });
    }
  }
  Template<> stack;
  FIELDS(stack)
};
static const NamedComponent<Cartons> cartons("Idle.Cartons");

/// The things at the walls come with the toy shelf of their colour.
class Scenery final : public Controller {
  void OnInit() override {
    auto& plan = Shop().Numbers().plan;
    for (auto& section : plan.sections) {
      auto& shelf = Shop().Find(section.sites.Get("toyShelf"));
      if (shelf.IsUnlocked()) Build(section, false);
      // The section is captured by reference, so the plan's list of sections must stay in place as
      // long as the subscription.
      shelf.Unlocked.Subscribe(Token(), [this, &section] { Build(section, true); });
    }
  }
  void Build(const SectionData& section, bool isAnimated) {
    float delay = 0.3f;
    for (auto& [name, place] : Shop().Numbers().plan.scenery) {
      auto* model = things.Find(name);
      if (!model) continue;
      auto& thing = model->Clone(Shop().Object());
      thing.transform.SetLocalPosition({place.x, 0, place.y + section.z});
      if (place.x > 0) thing.transform.SetLocalEuler({0, 0, 0});
      // Slot 1 takes the colour, so a mesh with a single slot keeps its own material.
      for (auto* part : thing.All<Engine::MeshRenderer>())
        if (part->GetMesh()->SlotCount() > 1) part->SetSharedMaterial(section.paint, 1);
      if (!isAnimated) continue;
      thing.transform.SetLocalScale(0);
      // The things spring up one after another: the first after 0.3 seconds, then 0.42, then 0.54.
      Engine::ScaleTo(thing.transform, 1, 0.4f).SetEase(Engine::Ease::OutBack).SetDelay(delay);
      delay += 0.12f;
    }
  }
  ListedDictionary<std::string, Template<>> things;
  FIELDS(things)
};
static const NamedComponent<Scenery> scenery("Idle.Scenery");

}  // namespace Vadirivu::Idler
