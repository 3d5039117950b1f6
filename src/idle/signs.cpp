#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "idle/shop.h"
#include "ui/widgets/counters.h"

namespace Vadirivu::Idler {

namespace {

/// A part of the screen, in its heights.
struct Frame {
  Vector2 middle{0}, half{0};
  bool Meets(const Frame& other) const {
    auto gap = glm::abs(middle - other.middle) - half - other.half;
    return gap.x < 0 && gap.y < 0;
  }
};

}  // namespace

/// Signs never cover each other, the player, a customer's head, or lie under what the screen shows. A
/// building's sign moves aside for the player, and for the arrow that leads him. Of customers who stand together only the first keep theirs.
/// What nobody sees costs nothing.
class Signs final : public Controller {
  void OnInit() override {
    _camera = Shop().camera->Get<Engine::Camera>();
    for (auto& building : Shop().buildings)
      _signs.push_back({building, Vector2(building->board->Object().transform.LocalPosition())});
    RunTick(Phase::LateUpdate);
  }

  void OnTick(float deltaTime) override {
    _taken.clear();
    auto& hud = Counters();
    auto& screen = *Shop().screen;
    auto keepClear = [this](Engine::Component& part) {
      auto& object = part.Object();
      if (object.IsActive()) _taken.push_back(On(object.Get<Engine::Rectangle>()));
    };
    keepClear(hud.dollarsCounterContainer->Counter());
    keepClear(hud.hammersCounterContainer->Counter());
    keepClear(*screen.exitButton);
    keepClear(*screen.interstitialTimer);
    keepClear(*screen.hammersHint);
    for (auto& [name, boost] : screen.boosts) keepClear(*boost);
    for (auto& building : Shop().buildings)  // a price matters more than a count
      if (building->State() == BuildingState::Locked && building->type != BuildingType::None)
        _taken.push_back(At(building->Sign(), {0, 1.15f, 0}, {1.5f, 0.9f}));
    auto player = At(Shop().player->Object().transform, {0, 0.75f, 0}, {0.8f, 1.2f});
    std::vector<Obstacle> obstacles{{player, Shop().player->Place().x}};
    if (auto arrow = Shop().arrow; arrow && arrow->IsActive()) {
      auto place = arrow->transform.LocalPosition();
      constexpr float middle = 0.9f;  // of its hops
      obstacles.push_back({At(arrow->transform, {0, middle - place.y, 0}, {0.8f, 1.2f}), place.x});
    }
    for (auto& sign : _signs) {
      if (!sign.building->board->Object().IsActive()) continue;
      MoveAside(sign, obstacles, deltaTime);
      Settle(*sign.building->board);
    }
    _taken.push_back(player);
    _heads.clear();
    for (auto& person : Shop().people)
      _heads.emplace_back(&*person, At(person->Object().transform, {0, 1.05f, 0}, Vector2(0.45f)));
    for (auto& person : Shop().people) {
      if (person->type != CharacterType::Customer || !person->board->Object().IsActive()) continue;
      Settle(*person->board, &*person);
    }
  }

  struct Sign {
    Ref<Building> building;
    Vector2 rest;  // where it hangs
    float side = 0;
  };

  struct Obstacle {
    Frame frame;
    float x;  // in the shop
  };

  /// As far as it has to, to the side on which it is already; from behind his head outwards. Where the screen
  /// ends there, it goes over his head.
  void MoveAside(Sign& sign, const std::vector<Obstacle>& obstacles, float deltaTime) const {
    auto& board = *sign.building->board;
    auto& transform = board.Object().transform;
    auto& building = sign.building->Object().transform;
    auto place = transform.LocalPosition();
    auto box = At(building, {sign.rest, place.z}, board.Size());
    float toWorld = board.Size().x / (2 * box.half.x);
    auto to = sign.rest;
    auto met = std::ranges::find_if(obstacles, [&](auto& other) { return box.Meets(other.frame); });
    if (met != obstacles.end()) {
      float middle = sign.building->Middle().x + sign.rest.x, from = middle - met->x;
      if (sign.side == 0)
        sign.side = std::abs(from) > 0.3f ? std::copysign(1.f, from) : std::copysign(1.f, middle);
      to.x += sign.side * (board.Size().x / 2 + 0.45f) - from;
      if (Outside(At(building, {to, place.z}, board.Size())) != 0) {
        constexpr float steepness = 0.64f;  // how much of a height is seen from above
        float covered = met->frame.middle.y + met->frame.half.y + box.half.y - box.middle.y;
        to = sign.rest + Vector2(Outside(box), covered / steepness) * toWorld;
        to.x += Outside(At(building, {to, place.z}, board.Size())) * toWorld;  // it is larger up there
      }
    } else {
      sign.side = 0;
      // When a part of it looks in at the edge of the screen, the rest follows.
      float out = Outside(box);
      if (std::abs(out) < 2 * box.half.x) to.x += out * toWorld;
    }
    auto step = (to - Vector2(place)) * std::min(10 * deltaTime, 1.f);
    transform.SetLocalPosition(place + Vector3(step, 0));
  }
  /// How far it has to go to the right to be seen whole.
  static float Outside(const Frame& box) {
    float half = box.half.x + 0.01f;  // clear of the edge
    return std::max(half - box.middle.x, 0.f) -
           std::max(box.middle.x + half - Engine::Screen::Get().Aspect(), 0.f);
  }

  /// It stays when there is room for it.
  void Settle(Board& board, const Person* owner = nullptr) {
    auto box = At(board.Object().transform, Vector3(0), board.Size());
    float width = Engine::Screen::Get().Aspect();
    constexpr float margin = 0.08f;  // it has grown when it comes in from above or below
    // At the sides a quarter of it has to be seen: then the rest follows.
    bool isFree = Frame{{width / 2, 0.5f}, {width / 2 - box.half.x / 2, 0.5f + margin}}.Meets(box) &&
                  std::ranges::none_of(_taken, [&](auto& other) { return other.Meets(box); });
    if (owner)
      isFree = isFree && std::ranges::none_of(_heads, [&](auto& head) {
                 return head.first != owner && head.second.Meets(box);
               });
    board.SetYielding(!isFree);
    if (isFree) _taken.push_back(box);
  }

  Frame At(const Transform& transform, const Vector3& offset, const Vector2& size) const {
    auto place = _camera->WorldToViewport(transform.Position() + offset);
    float height = 2 * place.z * std::tan(glm::radians(_camera->fieldOfView) / 2);
    return {{place.x * Engine::Screen::Get().Aspect(), place.y}, size / height / 2.f};
  }
  static Frame On(const Engine::Rectangle& rectangle) {
    auto& canvas = Engine::Canvas::Of(rectangle.Object());
    auto corners = rectangle.Corners();
    auto height = Engine::Screen::Get().Size().y;
    auto from = canvas.ToScreen(corners[0]) / height, to = canvas.ToScreen(corners[2]) / height;
    return {(from + to) / 2.f, (to - from) / 2.f};
  }

  std::vector<Sign> _signs;
  std::vector<Frame> _taken;
  std::vector<std::pair<const Person*, Frame>> _heads;
  Ref<Engine::Camera> _camera;
};
static const NamedComponent<Signs> signs("Idle.Signs");

}  // namespace Vadirivu::Idler
