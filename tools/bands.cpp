// Pictures of all bands, to judge how they look: bands FOLDER [WIDTH]

#include <cstdio>

#include "engine/platform/screen.h"
#include "engine/render/hidden_context.h"
#include "engine/render/render_world.h"
#include "puzzle/band/view/view.h"
#include "services/progress/skins.h"

namespace Vadirivu::VodavaVozazu::Rubber {

using View::RubberViewType, View::CollectionType;

/// A board with a camera, on which bands are laid round pins.
class Board {
 public:
  // Every board has a scene of its own, so nothing laid for one picture shows up in the next.
  explicit Board(const char* ground = "showcase/board.json") {
    Template<>("showcase/camera.json").Clone(_scene.Root());
    Template<>(ground).Clone(_scene.Root());
  }

  /// Places are to the right and up, as they are seen.
  View::IProcessor& Lay(std::initializer_list<Engine::Vector2> pins, float height = 0.3f) {
    // The path gets all its points before the view is initialised with it. A place (2.1, 3.9)
    // becomes (0, 3.9, -2.1) in the world, and the band lies height further along negative x, at
    // (-0.3, 3.9, -2.1). The returned view belongs to the scene, so use it only while the board
    // lives.
    auto& path = Make<Path::IProcessor>("Rubber.Path");
    for (auto& pin : pins) {
      Vector3 place(0, pin.y, -pin.x);
      auto& point = Make<Point::IProcessor>("Rubber.Point");
      // Counts on over all bands of the board, so no two points share an ID.
      point.SetID(++_points);
      point.Activate();
      point.SetPosition(place - Vector3(height, 0, 0));
      path.Add(point);
      if (pins.size() > 1) AddPin(place);
    }
    auto& view = Template<View::IProcessor>("puzzle/band/view/view.json").Clone(_scene.Root());
    view.Init({path});
    view.highlight->Activate();
    // A band with one point isn't stretched round anything: it gets no pin, is shown as a ring and
    // has to be put in its place by hand.
    if (pins.size() == 1) {
      view.SetViewType(RubberViewType::Torus);
      view.SetPosition(Vector3(-height, pins.begin()->y, -pins.begin()->x));
    }
    return view;
  }

  void Show(int skin, const Engine::Vector2& place) {
    auto& view = Template<View::IProcessor>("puzzle/band/view/preview.json").Clone(_scene.Root());
    view.Object().transform.SetPosition({-1, place.y, -place.x});
    view.Object().transform.SetEuler({0, 90, 0});
    view.Init();
    // The four collections take turns by the skin's number: skin 6 belongs to collection 2. The
    // collection is chosen before the skin is set on it.
    view.SetCollection(static_cast<CollectionType>(skin % 4));
    view.collection->Set(skin);
    view.highlight->Activate();
  }

  void Save(const std::string& file) {
    // What was laid since the last picture has to go through a frame before it can be seen in one.
    Engine::FrameLoop::Get().RunFrame();
    Engine::RenderWorld::Get().SavePicture(file);
    std::printf("%s\n", file.c_str());
  }

 private:
  template <class T>
  T& Make(const char* component) {
    // Builds a template in memory with a single component and no settings. The name goes into the
    // text unescaped, so it must hold no quotes, and T must fit the component it names.
    auto& data =
        Engine::ParseData("{ \"components\": { \"" + std::string(component) + "\": {} } }", component);
    auto& made = Template<T>(data).Clone(_scene.Root());
    made.Init();
    return made;
  }
  void AddPin(const Vector3& place) {
    auto& pin = Template<>("showcase/pin_on_board.json").Clone(_scene.Root());
    pin.transform.SetPosition(place);
  }

  Engine::Scene _scene;
  int _points = 0;
};

/// All of a colour, twelve on a picture: "red.png", "red-2.png".
static void ShowAll(CollectionType color, const std::string& file,
                    const std::function<void(Board& board, int skin, int place)>& show) {
  auto& skins = Tornquil::Shop::SkinCollections::Of(color).skins;
  // The inner loop moves i on, so the outer one has no step of its own. Thirty skins give three
  // pictures, the last with six; an empty collection gives none. The page is worked out before i
  // moves.
  for (std::size_t i = 0; i < skins.size();) {
    auto page = i / 12;
    Board board;
    for (int place = 0; place < 12 && i < skins.size(); ++place, ++i) show(board, skins[i].id, place);
    board.Save(page ? fmt::format("{}-{}.png", file, page + 1) : file + ".png");
  }
}

static void ShowSkins(CollectionType color, const std::string& file) {
  ShowAll(color, file, [=](Board& board, int skin, int place) {
    // Four columns and three rows, filled from the top left. Place 6 is in column 2 of row 1, thus
    // at x = 0.7, y = 0. The divisions of place are meant to be whole. Each place shows a skin
    // twice: stretched, and as a ring below.
    float x = (static_cast<float>(place % 4) - 1.5f) * 1.4f, y = static_cast<float>(1 - place / 4) * 3.3f;
    for (auto* band :
         {&board.Lay({{x - 0.2f, y - 0.25f}, {x + 0.2f, y + 1.25f}}), &board.Lay({{x, y - 1.2f}})}) {
      band->SetCollection(color);
      band->collection->Set(skin);
    }
  });
}

static void ShowShapes(const std::string& file) {
  Board board;
  board.Lay({{-2.1f, 4.2f}, {-1.1f, 2.2f}}).SetCollection(CollectionType::Blue);
  board.Lay({{0.1f, 4.3f}, {2.1f, 3.9f}, {1.2f, 2.1f}}).SetCollection(CollectionType::Green);
  board.Lay({{-2.0f, 0.9f}, {0, 1.3f}, {2.0f, 0.8f}, {1.6f, -1.6f}, {0, -2.2f}, {-1.6f, -1.7f}})
      .SetCollection(CollectionType::Red);
  auto& tilted = board.Lay({{-2.0f, -3.2f}, {-0.2f, -4.2f}});
  tilted.SetCollection(CollectionType::Yellow);
  tilted.spline->SetTiltAngle(40);
  // The angle was changed after Lay had set up the view, so the view must be built again from its
  // spline.
  tilted.Refresh();
  board.Lay({{1.4f, -3.6f}}, 1).SetCollection(CollectionType::Blue);
  board.Save(file);
}

/// Bands of one colour must still be told apart.
static void ShowCrossed(const std::string& file) {
  Board board;
  float height = 0.3f;
  // Each band lies 0.3 higher than the one before, so the order of the calls decides which passes
  // over which.
  auto lay = [&](std::initializer_list<Engine::Vector2> pins, CollectionType color) {
    board.Lay(pins, height).SetCollection(color);
    height += 0.3f;
  };
  lay({{-1.8f, 3.8f}, {1.8f, 1.2f}}, CollectionType::Red);
  lay({{1.8f, 3.8f}, {-1.8f, 1.2f}}, CollectionType::Red);
  // The second group lies below the first on the picture and doesn't touch it, so it can start
  // from the bottom again.
  height = 0.3f;
  lay({{-1.9f, 0}, {1.9f, 0}, {0, -3.4f}}, CollectionType::Blue);
  lay({{-1.9f, -2.4f}, {1.9f, -2.4f}, {0, 0.8f}}, CollectionType::Blue);
  lay({{-2, -4.2f}, {2, -1.2f}}, CollectionType::Green);
  board.Save(file);
}

static void ShowPreviews(const std::string& file) {
  // Three columns and four rows: place 7 is in column 1 of row 2, at x = 0, y = -1.2. The red list
  // only supplies the numbers; Show picks the colour from each number.
  ShowAll(CollectionType::Red, file, [](Board& board, int skin, int place) {
    board.Show(skin,
               {static_cast<float>(place % 3 - 1) * 1.95f, 3.6f - static_cast<float>(place / 3) * 2.4f});
  });
}

/// As if plucked: each straight stretch swings like a string.
static void ShowTrembling(const std::string& file) {
  Board board;
  for (int i = 0; i < 3; ++i) {
    float y = 3.2f - 2.9f * static_cast<float>(i);
    auto& band = board.Lay({{-1.9f, y}, {1.9f, y + 0.6f}, {0, y - 1.2f}});
    band.SetCollection(static_cast<CollectionType>(i + 1));
    band.collection->Set(std::array{0, 1, 5}[static_cast<std::size_t>(i)]);
    band.SetViewType(RubberViewType::Default);
    // One offset for each 32nd of the band's length. Entries that lie in no straight stretch stay
    // zero, so the bends round the pins keep still.
    std::vector<Engine::Vector4> map(32);
    for (auto& line : band.spline->Lines()) {
      // A stretch gets one full wave: 6.283 is about two pi. From 0.25 to 0.5, entry 10 is at
      // 0.3125, a quarter of the way, and is pushed out by the full 0.2 along the normal; at the
      // middle the push is 0, and beyond it goes the other way. The ends themselves are left out.
      float from = band.spline->Project(line.left.position), to = band.spline->Project(line.right.position);
      for (std::size_t k = 0; k < map.size(); ++k)
        if (float place = static_cast<float>(k) / 32; place > from && place < to)
          map[k] =
              Engine::Vector4(line.left.normal * 0.2f * std::sin(6.283f * (place - from) / (to - from)), 0);
    }
    band.material->GetVectorArray("_VibrationMap", 0).SetValue(map);
    band.material->Refresh();
  }
  board.Save(file);
}

static void ShowNeon(const std::string& file) {
  Board board("showcase/night_board.json");
  for (int skin = 1; skin <= 4; ++skin) {
    // The four skins stand at x = -2.1, -0.7, 0.7 and 2.1, each as a stretched band with a ring
    // below it.
    float x = static_cast<float>(skin) * 1.4f - 3.5f;
    board.Lay({{x, 3.5f}, {x + 0.3f, 0.5f}}).SetSpecialSkin(skin);
    board.Lay({{x, -1.5f}}).SetSpecialSkin(skin);
  }
  board.Save(file);
}

}  // namespace Vadirivu::VodavaVozazu::Rubber

// The try covers the whole function, so an exception from any picture ends the run with status 1;
// pictures already saved remain. Wrong usage gives 2.
int main(int count, char** arguments) try {
  using namespace Vadirivu::VodavaVozazu::Rubber;
  if (count < 2) {
    std::fprintf(stderr, "bands FOLDER [WIDTH]\n");
    return 2;
  }
  // A width that doesn't start with a number makes stof throw, which ends in the handler below.
  // The height follows at 16 to 9: 540 gives 960.
  float width = count > 2 ? std::stof(arguments[2]) : 540;
  Engine::Screen::Get().Resize({width, width * 16 / 9});
  Engine::MakeHiddenContext();
  std::string folder = arguments[1];
  ShowSkins(CollectionType::Red, folder + "/red");
  ShowSkins(CollectionType::Yellow, folder + "/yellow");
  ShowSkins(CollectionType::Green, folder + "/green");
  ShowSkins(CollectionType::Blue, folder + "/blue");
  ShowShapes(folder + "/shapes.png");
  ShowCrossed(folder + "/crossed.png");
  ShowPreviews(folder + "/previews");
  ShowTrembling(folder + "/trembling.png");
  ShowNeon(folder + "/neon.png");
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
