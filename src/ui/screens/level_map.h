#pragma once

#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/line.h"
#include "engine/ui/scroll_view.h"
#include "framework/module.h"

// A list of levels in place of the map:
//
//   auto& level = list.CreateLevelView();
//   level.SetLevelNumber(12);
//   level.Unlock();
//   list.CreateLevelsConnector(level.ConnectPoint(), next.ConnectPoint());

namespace Vadirivu::UI::SubElements::LevelMap {

/// Small pictures beside a level. They stand on the side where there is more room.
class LevelSignsView : public Engine::Component {
 public:
  void ResetSigns() const;
  void SetSign(int id) const;
  void Activate(bool isShown) const { Object().SetActive(isShown); }
  void SetPivotLeft() const { Lean({1, 0.5f}, signsPaddingMin, signsPaddingMax); }
  void SetPivotRight() const { Lean({0, 0.5f}, signsPaddingMax, signsPaddingMin); }

  FIELDS(signsLayout, signsPaddingMin, signsPaddingMax, skins)

 private:
  void Lean(const Vector2& pivot, float left, float right) const;

  Ref<Engine::StackLayout> signsLayout;
  float signsPaddingMin = 0, signsPaddingMax = 0;  // at its end, and below the level
  ListedDictionary<int, Ref<SceneObject>> skins;
};

class LevelMapElementView : public Engine::Component {
 public:
  Ref<LevelSignsView> signs;
  Engine::Rectangle& ConnectPoint() const { return *pinConnectPoint; }

  void Lock() const { SetLocked(true); }
  void Unlock() const { SetLocked(false); }
  void SetLevelNumber(int number) const;
  void SetSize(float scale) const { Object().transform.SetLocalScale(scale); }
  /// How far to the left it stands: 0 to 1.
  void SetPivotX(float x) const { root->SetPivot({x, pinConnectPoint->Pivot().y}); }

  FIELDS(root, pinConnectPoint, lockedView, unlockedView, signs, levelNumberTexts)

 private:
  void SetLocked(bool isLocked) const;

  Ref<Engine::Rectangle> root, pinConnectPoint;
  Ref<SceneObject> lockedView, unlockedView;
  std::vector<Ref<Engine::Label>> levelNumberTexts;
};

class LevelMapView : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;

  LevelMapElementView& CreateLevelView() const;
  Engine::Line& CreateLevelsConnector(Engine::Rectangle& first, Engine::Rectangle& second) const;
  Engine::ScrollView& ScrollRect() const { return *elementsScrollRect; }
  /// From 0 at the lower end of what is seen to 1 at the upper one.
  float GetNormalizedPositionY(float worldY) const;

  FIELDS(elementTemplate, elementsConnectorTemplate, elementsContainer, elementsConnectorsContainer,
         elementsScrollRect, elementsViewportBottomPoint, elementsViewportTopPoint)

 private:
  Template<LevelMapElementView> elementTemplate;
  Template<Engine::Line> elementsConnectorTemplate;
  Ref<SceneObject> elementsContainer, elementsConnectorsContainer;
  Ref<Engine::ScrollView> elementsScrollRect;
  Ref<Transform> elementsViewportBottomPoint, elementsViewportTopPoint;
};

}  // namespace Vadirivu::UI::SubElements::LevelMap
