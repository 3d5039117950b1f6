/*
 * Plays through the rules of a band's path: points join it, are then moved, flagged or switched
 * off, and the tests look at the order, the lines and the events that follow. The fixture makes
 * the path and its points as bare components within one scene. ChangedImmediately can be counted
 * right after a call, while Changed is gathered and needs a run frame before it is heard.
 */
#include "puzzle/band/path.h"

#include <gmock/gmock.h>

namespace Vadirivu::VodavaVozazu::Rubber::PathTest {

using Engine::ParseData, Engine::Scene, Point::Flags;
using testing::ElementsAre;

class BandPath : public testing::Test {
 protected:
  template <class T>
  T& Make(const char* component) {
    auto& data = ParseData("{ \"components\": { \"" + std::string(component) + "\": {} } }", component);
    auto& made = Template<T>(data).Clone(scene.Root());
    made.Init();
    return made;
  }
  Point::IProcessor& Add(int id, float y, float z, bool isActive = true) {
    auto& point = Make<Point::IProcessor>("Rubber.Point");
    point.SetID(id);
    if (isActive) point.Activate();
    point.SetPosition({0, y, z});
    path.Add(point);
    return point;
  }
  std::vector<int> Order() const {
    std::vector<int> ids;
    for (auto& point : path.Points()) ids.push_back(point->GetID());
    return ids;
  }

  // Stands before the scene because members are destroyed in reverse order: this frame runs when
  // the scene is already gone.
  struct LastFrame {
    ~LastFrame() { Engine::FrameLoop::Get().RunFrame(); }
  } lastFrame;  // in which all tasks of the scene leave
  Scene scene;
  // Make clones into the scene, so this member has to be declared after it.
  Path::IProcessor& path = Make<Path::IProcessor>("Rubber.Path");
};

TEST_F(BandPath, PointsAreWoundRoundTheirMiddle) {
  Add(11, 0, 1);
  Add(13, 0, -1);
  Add(12, 1, 0);
  // The order runs from +z over +y to -z, although 13 was added before 12.
  EXPECT_THAT(Order(), ElementsAre(11, 12, 13));
  Add(14, -1, 0);
  Add(15, 5, 5, false);
  EXPECT_THAT(Order(), ElementsAre(11, 12, 13, 14, 15)) << "what is switched off comes last";
  // 12 now lies between 13 at -z and 14 at -y, so it changes places with 13.
  path.Find(12).SetPosition({0, -0.8f, -0.9f});
  EXPECT_THAT(Order(), ElementsAre(11, 13, 12, 14, 15)) << "a point that moves is sorted in anew";
}

TEST_F(BandPath, PointsInOneLineStayAsTheyAre) {
  Add(1, 0, 0);
  Add(2, 0, 2);
  Add(3, 0, 1);
  // Sorted by place this would be 1, 3, 2; without an angle between them the order of adding
  // stays.
  EXPECT_THAT(Order(), ElementsAre(1, 2, 3));
}

TEST_F(BandPath, AHandlerThatFailsOnceStopsNothing) {
  int told = 0;
  path.Changed.Subscribe({}, [&] {
    if (++told == 1) throw std::runtime_error("broken");
  });
  auto& point = Add(1, 0, 0);
  Engine::FrameLoop::Get().RunFrame();
  point.Deactivate();
  // The handler threw in the frame before, yet it must still be subscribed and hear of the
  // deactivation.
  Engine::FrameLoop::Get().RunFrame();
  EXPECT_EQ(told, 2);
}

TEST_F(BandPath, LinesCloseTheLoop) {
  auto ends = [&] {
    std::vector<int> ids;
    for (auto& line : path.ToLines()) ids.insert(ids.end(), {line.left->GetID(), line.right->GetID()});
    return ids;
  };
  auto& a = Add(1, 0, 1);
  EXPECT_THAT(ends(), ElementsAre());
  auto& b = Add(2, 1, 0);
  EXPECT_THAT(ends(), ElementsAre(1, 2, 2, 1));
  auto& c = Add(3, 0, -1);
  EXPECT_THAT(ends(), ElementsAre(1, 2, 2, 3, 3, 1));

  EXPECT_EQ(path.GetLeftActivePoint(a).GetID(), 3);
  b.Deactivate();
  EXPECT_EQ(path.GetLeftActivePoint(b).GetID(), 1) << "also of one that was released";
  // Only 1 and 3 are active now, so the line that begins at 3 has index 1, and 2 begins none.
  EXPECT_EQ(path.GetLineIndex(c), 1);
  EXPECT_EQ(path.GetLineIndex(b), -1);
  EXPECT_EQ(path.Find(99).GetID(), -1);
}

TEST_F(BandPath, ChangesOfAFrameAreToldOnceMoreLateInIt) {
  auto& a = Add(1, 0, 1);
  // Lets the news of the added point pass before the counting begins.
  Engine::FrameLoop::Get().RunFrame();
  int changed = 0, atOnce = 0;
  path.Changed.Subscribe({}, [&] { ++changed; });
  path.ChangedImmediately.Subscribe({}, [&] { ++atOnce; });

  a.SetPosition({0, 2, 0});
  a.SetPosition({0, 2, 0});
  a.Set(Flags::Stuck, true);
  a.Set(Flags::Stuck, true);
  a.Deactivate();
  // Two positions, the first of the two equal flags and the deactivation make 4.
  EXPECT_EQ(atOnce, 4) << "a position always tells, flags only when they change";
  EXPECT_EQ(changed, 0);
  Engine::FrameLoop::Get().RunFrame();
  Engine::FrameLoop::Get().RunFrame();
  EXPECT_EQ(changed, 1);

  {
    // While the lock lives, Changed is held back and isn't made up for later; ChangedImmediately
    // still tells.
    Path::ChangesLock lock;
    a.Activate();
  }
  Engine::FrameLoop::Get().RunFrame();
  EXPECT_EQ(changed, 1);
  EXPECT_EQ(atOnce, 5);
}

TEST_F(BandPath, ResetTakesThePointsOffFromTheLast) {
  auto& a = Add(1, 0, 1);
  // Added twice, the point is still held once, as the single 1 in the removals shows.
  path.Add(a);
  Add(2, 1, 0);
  std::vector<int> removed;
  path.PointRemoved.Subscribe({}, [&](auto& point) { removed.push_back(point.GetID()); });
  path.Reset();
  EXPECT_THAT(removed, ElementsAre(2, 1));
  int changes = 0;
  path.ChangedImmediately.Subscribe({}, [&] { ++changes; });
  a.SetPosition({0, 0, 0});
  // After the reset the path no longer listens to its former points.
  EXPECT_EQ(changes, 0);
}

TEST_F(BandPath, CoveredPointsBelongToACoveredBand) {
  auto& point = Add(1, 0, 0);
  point.Set(Flags::PointCovered, true);
  EXPECT_TRUE(point.Has(Flags::PathCovered));
  point.Set(Flags::PathCovered, false);
  EXPECT_FALSE(point.Has(Flags::PointCovered));

  point.SetFlags(Flags::Stuck);
  point.SetRadiusIndex(0.2f);
  int told = 0;
  point.Changed.Subscribe({}, [&] { ++told; });
  point.Reset();
  EXPECT_EQ(point.GetFlags(), Flags::None);
  EXPECT_EQ(point.RadiusIndex(), 1);
  EXPECT_TRUE(point.IsActive());
  EXPECT_EQ(told, 0) << "a reset is silent";
}

}  // namespace Vadirivu::VodavaVozazu::Rubber::PathTest
