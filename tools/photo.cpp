// Takes a picture of anything that data describes: a scene, a pin, a button, a mesh.
// photo assets/showcase/scene.json picture.png [seconds] [width height]

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <string>

#include "engine/audio/audio.h"
#include "engine/platform/screen.h"
#include "engine/render/hidden_context.h"
#include "engine/render/render_world.h"
#include "engine/ui/canvas.h"

using namespace Engine;

/// A mesh and a material are shown each with a common one of the other.
static const Data& Described(const std::string& file) {
  auto& data = LoadData(file);
  bool isMesh = data.Find("parts");
  if (!isMesh && std::ranges::none_of(data.items, [](auto& field) { return field.name.starts_with('_'); }))
    return data;
  return ParseData(
      fmt::format(
          R"({{ "rotation": [0, 90, 0], "components": {{ "MeshRenderer": {{ "mesh": {}, "material": "{}" }} }} }})",
          isMesh ? "\"" + file + "\"" : R"({ "parts": [{ "shape": "Ball", "radius": 1.5 }] })",
          isMesh ? "looks/glossy.json" : file),
      file);
}

/// What stands alone gets what it takes to be seen: a canvas, a camera, and a board behind it.
static void Show(const std::string& file, Scene& scene) {
  auto& object = Template<>(Described(file)).Clone(scene.Root());
  if (object.TryGet<Rectangle>() && !object.TryGet<Canvas>()) {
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
