/*
 * Turns the board of a challenge into an SVG picture. DrawThing finds the level behind the
 * challenge's id, and Draw writes the text in one pass over the pins and one over the bands.
 */
#include "puzzle/challenges/challenges.h"
#include "puzzle/level/level_store.h"

namespace Vadirivu::VodavaVozazu::Challenges {

/// Lines from pin to pin in the colours of its bands, the lowest first.
static std::string Draw(const LevelData& level) {
  static constexpr const char* colors[][2] = {
      {"#ff5470", "#a8234a"}, {"#ffc531", "#a86a00"}, {"#3fce7c", "#14804a"}, {"#3f9bff", "#1a56b0"}};
  // Leaves room around the outermost pins, whose circles and bands would otherwise be cut off at
  // the edge of the picture.
  constexpr float margin = 0.6f;
  std::map<int, Vector2> pins;  // x to the right, y down
  Vector2 least(std::numeric_limits<float>::max()), most = -least;
  for (auto& pin : level.Pins) {
    auto place = pins[pin.ID] = {-pin.Position.z, -pin.Position.y};
    least = glm::min(least, place - margin), most = glm::max(most, place + margin);
  }
  // A copy, since the level is const and can't be sorted itself. Later paths paint over earlier
  // ones, and bands of the same layer keep their order.
  auto bands = level.Rubbers;
  std::ranges::stable_sort(bands, {}, &RubberData::Layer);
  // The width is fixed and the height follows the board: pins spanning 4 by 6 give 5.2 by 7.2 with
  // margins, so 637 high.
  std::string svg =
      fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="460" height="{}" viewBox="{} {} {} {}">)"
                  R"(<g fill="none" stroke-linejoin="round">)",
                  std::round(460 * (most.y - least.y) / (most.x - least.x)), least.x, least.y,
                  most.x - least.x, most.y - least.y);
  for (auto& band : bands) {
    std::string way;
    for (int id : band.PinIDs) way += fmt::format("{}{} {}", way.empty() ? 'M' : 'L', pins[id].x, pins[id].y);
    // Collection ids past the end of the table share its last colours.
    auto [tube, edge] = colors[std::min<std::size_t>(band.CollectionID, std::size(colors) - 1)];
    // The same closed way twice: the wider edge lies below and shows by .1 on either side of the
    // tube.
    svg += fmt::format(
        R"(<path d="{0}Z" stroke="{1}" stroke-width=".6"/><path d="{0}Z" stroke="{2}" stroke-width=".4"/>)",
        way, edge, tube);
  }
  svg += R"(</g><g fill="#fff" stroke="#8f9dba" stroke-width=".06">)";
  for (auto& [id, place] : pins) svg += fmt::format(R"(<circle cx="{}" cy="{}" r=".26"/>)", place.x, place.y);
  return svg + "</g></svg>";
}

// Gives an empty sprite when the store has no such level.
Engine::Sprite DrawThing(int id) {
  auto& converter = *Puzzle().converter->challenge;
  int board = converter.ToGameplayID(id, converter.ToCount(id));
  bool isFound = false;
  auto& level = LevelSettings::Load().GetLevelData(board, isFound);
  return isFound ? Engine::Sprite::Drawn(fmt::format("board {}", board), Draw(level)) : Engine::Sprite();
}

}  // namespace Vadirivu::VodavaVozazu::Challenges
