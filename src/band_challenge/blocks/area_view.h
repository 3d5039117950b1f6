#pragma once

#include "band_challenge/blocks/area_model.h"
#include "engine/tween/tween.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/line.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rectangle.h"

namespace Vadirivu::RubberChallenge::ColorBlocks {

/// A block as it is seen. It may be on its way from cell to cell.
class BlockView final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void Init(const AreaModel::Block& block, float size);
  int ID() const { return _id; }
  int ColorID() const { return _color; }
  const Vector2& RealAreaPosition() const { return _place; }  // row and column
  void SetPosition(const Vector2& place);
  Transform& View() const { return picture->Object().transform; }

  /// It pulses, with a frame.
  void Select(bool isSelected);
  Engine::Tween MoveTo(Cell cell, float seconds, float delay);
  Engine::Tween Appear(float delay);
  /// Grows a moment, to be noticed.
  Engine::Tween Beckon();

  /// It can't burst.
  void Refuse();

  Color OutlineColor() const { return outline->color; }
  /// Of what flies off when it bursts.
  Color PoofColor() const;

  FIELDS(picture, outline, sprites, outlineColors, poofColors)

 private:
  Ref<Engine::Image> picture, outline;
  std::vector<Engine::Sprite> sprites;  // of each colour
  std::vector<Color> outlineColors, poofColors;
  int _id = -1, _color = 0;
  float _size = 0;
  Vector2 _place{0};
  Engine::OwnedTween _select{Token()}, _scale{Token()}, _move{Token()};
};

/// The board on the screen. It knows no rules, and reports which cells a finger touches.
class AreaView final : public Engine::Component, public Engine::PointerListener {
 public:
  static constexpr bool isNeeded = false;
  Signal<Cell> OnPointerDownBlock, OnPointerEnterBlock;
  Signal<> OnPointerUpBlock, OnPointerUpOutside;

  void SetSize(int rowCount, int columnCount);
  void Clear();
  BlockView& AddBlock(const AreaModel::Block& block);
  BlockView* TryGetBlockView(int id) const;
  /// The one that is seen there now, or just falls past; -1 where there is none.
  int SeenAt(Cell cell) const;
  /// Where a finger rests since it came down.
  std::optional<Cell> HeldCell() const { return _finger >= 0 && _under == _began ? _under : std::nullopt; }
  /// Bursts it.
  void DestroyBlock(int id);
  static constexpr float burstSeconds = 0.15f;
  /// Through the middles of these blocks, in their colour.
  void SetLine(const std::vector<AreaModel::Block>& blocks);

  /// "3+" over a block: so many must touch.
  void ShowLeast(int id, int count);

  Engine::Tween Show();
  Engine::Tween Hide();
  void HideImmediate();
  void SetActiveShading(bool isActive);
  Vector3 Middle() const { return plate->Object().transform.Position(); }
  /// Where bands leave the board, on the left and on the right, in the world.
  Vector3 RubberOutPoint(bool isLeft) const;
  /// On the screen, 0 to 1.
  Vector2 ViewportPoint(Cell cell) const;

  FIELDS(root, plate, container, blockTemplate, poofTemplate, selectLine, shading, leftOutPoint,
         rightOutPoint, least, hiddenOffset)

 protected:
  void OnCreate() override;
  void OnDisable() override { _finger = -1; }  // nobody tells it when the finger is lifted
  void PointerDown(const Engine::PointerEvent& event) override;
  void PointerUp(const Engine::PointerEvent& event) override;

 private:
  void Follow();
  std::optional<Cell> CellUnder(const Vector2& screenPoint, float reach) const;
  /// In cells, from the lower left corner.
  std::optional<Vector2> ToCells(const Vector2& screenPoint) const;

  Ref<Engine::Rectangle> root, plate, container;
  Template<BlockView> blockTemplate;
  Template<> poofTemplate;
  Ref<Engine::Line> selectLine;
  Ref<Engine::Image> shading;
  Ref<Engine::Rectangle> leftOutPoint, rightOutPoint;
  Ref<Engine::Label> least;
  float hiddenOffset = -1300;

  int _rowCount = 0, _columnCount = 0;
  float _blockSize = 1;
  std::vector<Ref<BlockView>> _blocks;
  std::optional<Cell> _under, _began;  // the finger that plays
  int _finger = -1;
  Vector2 _place{0};
  Engine::OwnedTween _move{Token()}, _shade{Token()}, _least{Token()};
};

}  // namespace Vadirivu::RubberChallenge::ColorBlocks
