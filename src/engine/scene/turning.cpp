#include "engine/scene/template.h"

namespace Engine {

/// Goes on turning, in degrees a second: so that trails have something to show.
class Turning final : public Component {
 public:
  Vector3 speed{0};
  FIELDS(speed)

 private:
  void OnEnable() override {
    EachFrame(Phase::Update, Token(), [this] {
      auto& transform = Object().transform;
      transform.SetLocalRotation(transform.LocalRotation() * FromEuler(speed * FrameLoop::Get().Delta()));
    });
  }
};
static const NamedComponent<Turning> turning("Turning");

}  // namespace Engine
