// Takes a picture of anything that data describes: a scene, a pin, a button, a mesh.
// photo assets/showcase/scene.json picture.png [seconds] [width height]

#include <cstdio>
#include <string>

#include "engine/audio/audio.h"
#include "engine/platform/screen.h"
#include "engine/render/hidden_context.h"
#include "engine/render/render_world.h"
#include "engine/ui/canvas.h"

using namespace Engine;

/// What stands alone gets what it takes to be seen: a canvas, a camera, and a board behind it.
static void Show(const std::string& file, Scene& scene) {
  if (LoadData(file).Find("parts")) {
    auto& object = scene.Root().AddChild("Mesh");
    object.transform.SetLocalEuler({0, 90, 0});
    auto& renderer = object.Add<MeshRenderer>();
    renderer.SetMesh(LoadShared<Mesh>(file));
    renderer.SetSharedMaterial(LoadShared<Material>("looks/glossy.json"));
  } else if (auto& object = Template<>(file).Clone(scene.Root());
             object.TryGet<Rectangle>() && !object.TryGet<Canvas>()) {
    auto& canvas = scene.Root().AddChild("Canvas");
    canvas.Add<Rectangle>();
    canvas.Add<Canvas>();
    object.SetParent(canvas, false);
  }
  if (LiveOnes<Camera>().empty()) Template<>("showcase/studio.json").Clone(scene.Root());
}

/// Data names its files from the assets folder on, people from the project's.
static std::string FromAssets(std::string file) {
  return file.starts_with("assets/") ? file.substr(7) : file;
}

int main(int count, char** arguments) try {
  if (count < 3) {
    std::fprintf(stderr, "photo FILE.json PICTURE.png [SECONDS] [WIDTH HEIGHT]\n");
    return 2;
  }
  if (count > 5) Screen::Get().Resize({std::stof(arguments[4]), std::stof(arguments[5])});
  DoWithoutAudioDevice();
  MakeHiddenContext();
  Scene scene;
  Show(FromAssets(arguments[1]), scene);
  float seconds = count > 3 ? std::stof(arguments[3]) : 1;
  while (FrameLoop::Get().Now() < seconds) FrameLoop::Get().RunFrame();
  RenderWorld::Get().SavePicture(arguments[2]);
  auto& counts = RenderWorld::Get().LastCounts();
  std::printf("%d objects, %d draws, %d triangles\n", counts.objects, counts.draws, counts.triangles);
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
