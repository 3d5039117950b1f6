/*
 * Projects points with a camera that looks along x and leads them back again. Viewport positions
 * run from 0 to 1 from the lower left, with the distance along the view as z; screen positions
 * keep that z, which is what lets ScreenToWorld find the point again.
 */
#include "engine/render/camera.h"

#include "engine/platform/screen.h"

namespace Engine {

static void ExpectNear(const Vector3& a, const Vector3& b) {
  EXPECT_LT(glm::distance(a, b), 1e-3f)
      << a.x << " " << a.y << " " << a.z << ", not " << b.x << " " << b.y << " " << b.z;
}

struct CameraTest : testing::Test {
  CameraTest() {
    Screen::Get().Resize({540, 960});
    auto& object = scene.Root().AddChild("Camera");
    object.transform.SetLocalPosition({-20, -3, 1});
    object.transform.SetForward({1, 0, 0});
    camera = &object.Add<Camera>();
    camera->fieldOfView = 30;
  }
  Scene scene;
  // Owned by its object in the scene.
  Camera* camera;
};

TEST_F(CameraTest, LooksAtTheBoardWithItsForwardAxisToTheLeft) {
  ExpectNear(camera->WorldToViewport({0, -3, 1}), {0.5f, 0.5f, 20});
  // Looking along x, the camera has -z to its right, so a greater z lies further left.
  EXPECT_LT(camera->WorldToViewport({0, -3, 2}).x, 0.5f);
  EXPECT_GT(camera->WorldToViewport({0, -2, 1}).y, 0.5f);
  EXPECT_LT(camera->WorldToViewport({-21, -3, 1}).z, 0);
}

TEST_F(CameraTest, LeadsThereAndBackInEveryProjection) {
  for (bool isOrthographic : {false, true})
    for (Vector2 shift : {Vector2(0), Vector2(0.1f, 0.3f)}) {
      camera->isOrthographic = isOrthographic;
      camera->shift = shift;
      Vector3 point(3, 1, -2);
      auto onScreen = camera->WorldToScreen(point);
      ExpectNear(camera->ScreenToWorld(onScreen), point);

      // Dividing by w gives -1 to 1, and halving and adding 0.5 gives 0 to 1. The depth is taken
      // from onScreen, as the matrix's own z isn't a distance.
      auto drawn = camera->ToScreenSpace() * Vector4(point, 1);
      ExpectNear(Camera::ViewportToScreen(Vector3(Vector2(drawn) / drawn.w / 2.f + 0.5f, onScreen.z)),
                 onScreen);

      auto ray = camera->ScreenRay(onScreen);
      float distance = 0;
      ASSERT_TRUE(ray.Meets(point, {-1, 0, 0}, distance));
      ExpectNear(ray.At(distance), point);
    }
}

}  // namespace Engine
