// Takes a picture of any scene that data describes: photo showcase/scene.json picture.png [seconds] [width
// height]

#include <cstdio>
#include <string>

#include "engine/platform/screen.h"
#include "engine/render/hidden_context.h"
#include "engine/render/render_world.h"
#include "engine/scene/template.h"

int main(int count, char** arguments) try {
  using namespace Engine;
  if (count < 3) {
    std::fprintf(stderr, "photo SCENE.json PICTURE.png [SECONDS] [WIDTH HEIGHT]\n");
    return 2;
  }
  if (count > 5) Screen::Get().Resize({std::stof(arguments[4]), std::stof(arguments[5])});
  MakeHiddenContext();
  Scene scene;
  Template<>(std::string(arguments[1])).Clone(scene.Root());
  float seconds = count > 3 ? std::stof(arguments[3]) : 1;
  while (FrameLoop::Get().Now() < seconds) FrameLoop::Get().RunFrame();
  RenderWorld::Get().SavePicture(arguments[2]);
  auto& counts = RenderWorld::Get().LastCounts();
  std::printf("%d objects, %d draws, %d triangles\n", counts.objects, counts.draws, counts.triangles);
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
