// levels deal          exchanges boards behind the first round of assets/services/levels.json until no rule is broken

#include <cstdio>
#include <fstream>
#include <regex>
#include <sstream>

#include "engine/audio/audio.h"
#include "engine/core/frame_loop.h"
#include "engine/scene/template.h"
#include "facts.h"

using namespace Vadirivu;

/// Comments and lines stay as they are.
static void Write(const LevelOrder::List& list) {
  // The path is relative, so the tool must be started in the folder that holds assets.
  const char* file = "assets/services/levels.json";
  std::stringstream old;
  // The whole file is in memory before the same file is opened for writing, which empties it.
  old << std::ifstream(file).rdbuf();
  std::string text = old.str(), dealt;
  std::regex entry(R"re("Name": "([^"]*)")re");
  auto from = text.cbegin();
  std::size_t next = 0;
  // The first match belongs to level 1, the second to level 2, and so on. Just the text between
  // the quotes is replaced; what lies between two names is copied unchanged.
  for (std::sregex_iterator i(text.begin(), text.end(), entry), end; i != end && next < list.order.size();
       ++i) {
    dealt.append(from, (*i)[1].first);
    dealt += list.boards[list.order[next++]].name;
    from = (*i)[1].second;
  }
  dealt.append(from, text.cend());
  std::ofstream(file) << dealt;
}

int main() try {
  Engine::DoWithoutAudioDevice();
  Engine::Scene scene;
  Engine::Template<>("game.json").Clone(scene.Root());
  for (int i = 0; i < 300; ++i) Engine::FrameLoop::Get().RunFrame();  // the game's name
  auto list = LevelOrder::ReadList();
  auto before = list.order;
  for (auto& fault : LevelOrder::FindFaults(list)) std::puts(LevelOrder::Tell(list, fault).c_str());
  bool isFaultless = LevelOrder::Deal(list);
  int moved = 0;
  // Compares board by board with the order from before the deal, so an exchange of two different
  // boards counts as two levels.
  for (std::size_t i = 0; i < before.size(); ++i) moved += list.order[i] != before[i];
  std::printf("%d levels have another board now\n", moved);
  // Saved even if some faults are left, so another run starts from the order reached here.
  if (moved) Write(list);
  if (isFaultless) return 0;
  std::puts("No way was found to mend all. These are left:");
  for (auto& fault : LevelOrder::FindFaults(list)) std::puts(LevelOrder::Tell(list, fault).c_str());
  return 1;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
