/*
 * Shows the grid of blocks and turns the path of one finger into signals about cells, without
 * knowing any rules. The board view clones one block view for a model block, keeps it in _blocks
 * and finds it again by id. Sizes come first: SetSize clears the board and works out the block
 * size that AddBlock hands on. Places are kept in cells and become UI units when they are drawn.
 * For input, PointerDown adopts a finger, Follow samples its way every frame, and PointerUp
 * follows it a last time before it raises one of the two release signals.
 */
#include "band_challenge/blocks/area_view.h"

#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/render/particles.h"
#include "engine/ui/canvas.h"

namespace Vadirivu::RubberChallenge::ColorBlocks {

using Engine::Ease, Engine::Sequence;

// One block

void BlockView::Init(const AreaModel::Block& block, float size) {
  _id = block.ID, _color = block.Color, _size = size;
  // A negative colour becomes a huge number here, so the one comparison with size() turns away -1
  // as well as a colour beyond the list. The picture then stays as it is.
  auto color = static_cast<std::size_t>(block.Color);
  if (color < sprites.size()) picture->sprite = sprites[color];
  if (color < outlineColors.size()) outline->color = outlineColors[color];
  // The frame stays invisible at scale 0 until Select lets it grow.
  outline->Object().transform.SetLocalScale(0);
  Object().Get<Engine::Rectangle>().SetSize(Vector2(size));
  SetPosition({block.Cell.Row, block.Cell.Column});
}

Color BlockView::PoofColor() const {
  auto color = static_cast<std::size_t>(_color);
  return color < poofColors.size() ? poofColors[color] : Color{1, 1, 1, 1};
}

void BlockView::SetPosition(const Vector2& place) {
  _place = place;
  // A place is (row, column), while x on the screen is the column, hence the swap. With size 100,
  // row 2 and column 3 give (300, 200).
  Object().Get<Engine::Rectangle>().SetAnchoredPosition(Vector2(place.y, place.x) * _size);
}

void BlockView::Select(bool isSelected) {
  _scale.Kill();  // it may just draw the eye
  auto& frame = outline->Object().transform;
  auto change = Sequence::New();
  change.Append(Engine::ScaleTo(View(), isSelected ? 0.85f : 1, 0.1f))
      .Join(Engine::ScaleTo(frame, isSelected ? 1 : 0, 0.1f));
  // The endless pulse waits for the short shrink to end. It is set back to scale 1 first, so that
  // it swings between 1 and 0.8.
  if (isSelected)
    change.OnComplete([this] {
      View().SetLocalScale(1);
      _select = Engine::ScaleTo(View(), 0.8f, 0.2f).SetLoops(-1, Engine::LoopKind::Yoyo);
    });
  _select = change.SetEase(Ease::InOutSine);
}

void BlockView::Refuse() {
  // The shake takes over the same tween slot, so a growth still under way is completed first and
  // the block isn't left half grown.
  _scale.Complete();
  _scale = Engine::PunchRotation(View(), {0, 0, 14}, 0.35f, 8, 1);
}

/// It lands with a little hop, however far it has fallen.
Engine::Tween BlockView::MoveTo(Cell cell, float seconds, float delay) {
  constexpr float falls = 0.65f, hopHeight = 0.2f;  // a part of the time; of a cell
  // The way begins where the block is seen now, not at its cell in the model, so a second move
  // during the first one starts without a jump.
  auto from = _place, to = Vector2(cell.Row, cell.Column);
  // The hop goes back towards the start. Normalizing a zero vector would give NaN, so a block that
  // is already there gets no hop.
  auto back = from == to ? Vector2(0) : glm::normalize(from - to) * hopHeight;
  return _move = Engine::TweenFrom(
                     0, 1, seconds,
                     [=, this](float t) {
                       // Up to 0.65 of the time the way grows with its square, like a fall: at t =
                       // 0.325 it is half, so a quarter of the distance is done. After that the
                       // hop runs from 0 to 1, and 4 * hop * (1 - hop) peaks at 1 in the middle,
                       // at t = 0.825, which lifts the block by 0.2 of a cell.
                       float way = std::min(t / falls, 1.f), hop = std::max(t - falls, 0.f) / (1 - falls);
                       SetPosition(glm::mix(from, to, way * way) + back * (4 * hop * (1 - hop)));
                     })
                     .SetEase(Ease::Linear)
                     .SetDelay(delay);
}

Engine::Tween BlockView::Appear(float delay) {
  // Set at once, because the tween may start only after its delay and the block would be seen in
  // full size until then.
  View().SetLocalScale(0);
  return _scale = Engine::ScaleTo(View(), 1, 0.25f).SetEase(Ease::OutBack).SetDelay(delay);
}

Engine::Tween BlockView::Beckon() {
  auto beckon = Sequence::New();
  beckon.Append(Engine::ScaleTo(View(), 1.15f, 0.15f).SetEase(Ease::OutQuad))
      .Append(Engine::ScaleTo(View(), 1, 0.2f));
  return _scale = beckon;
}

static const NamedComponent<BlockView> blockView("BandChallenge.Block");

// The board

void AreaView::OnCreate() {
  // Cells entered by the finger are found by looking every frame, not through pointer events.
  Engine::EachFrame(Phase::Update, Token(), [this] { Follow(); });
}

/// Blocks keep clear of the plate's round corners.
static constexpr float plateMargin = 56;

void AreaView::SetSize(int rowCount, int columnCount) {
  Clear();
  _rowCount = rowCount, _columnCount = columnCount;
  auto space = root->Size() - Vector2(plateMargin);
  // The smaller quotient keeps blocks square and the whole grid inside. A space of 700 by 900 with
  // 7 columns and 7 rows gives min(100, 128.6) = 100. Both counts must be above zero, as they
  // divide.
  _blockSize = std::min(space.x / static_cast<float>(columnCount), space.y / static_cast<float>(rowCount));
  auto size = Vector2(columnCount, rowCount) * _blockSize;
  container->SetSize(size);
  for (auto* rectangle : {&*plate, &shading->Object().Get<Engine::Rectangle>()})
    rectangle->SetSize(size + Vector2(plateMargin));
}

void AreaView::Clear() {
  for (auto& block : _blocks) block->Object().Destroy();
  _blocks.clear();
  // The line refers to rectangles of the blocks just destroyed, so it has to let go of them.
  SetLine({});
}

BlockView& AreaView::AddBlock(const AreaModel::Block& block) {
  auto& view = blockTemplate.Clone(container->Object());
  view.Init(block, _blockSize);
  _blocks.push_back(view);
  return view;
}

// Blocks that are bursting have already left the list, so their ids give null although they are
// still seen shrinking.
BlockView* AreaView::TryGetBlockView(int id) const {
  for (auto& block : _blocks)
    if (block && block->ID() == id) return &*block;
  return nullptr;
}

int AreaView::SeenAt(Cell cell) const {
  // Distances are in cells. The limit is a little over half a cell, so a block falling through
  // (3.5, 2) is found from row 3 and from row 4. Where two are near enough, the one added first
  // wins.
  for (auto& block : _blocks)
    if (glm::distance(block->RealAreaPosition(), Vector2(cell.Row, cell.Column)) < 0.6f) return block->ID();
  return -1;
}

/// Its splinters fly in the world, before the board.
void AreaView::DestroyBlock(int id) {
  auto* view = TryGetBlockView(id);
  if (!view) return;
  auto& board = Engine::Canvas::Of(Object()).Object();
  auto& poof = poofTemplate.Clone(*board.Parent());
  poof.transform.SetPosition(view->View().Position() - board.transform.Forward() * 0.15f);
  for (auto* particles : poof.All<Engine::ParticleSystem>()) {
    particles->SetStartColor(view->PoofColor());
    particles->Play(false);
  }
  Engine::DelayedCall(1, [&poof] { poof.Destroy(); }).SetTarget(poof);
  // The view leaves the list now, but its object lives on until it has shrunk. The callback
  // therefore holds the object and needs nothing from the list.
  std::erase_if(_blocks, [view](auto& block) { return &*block == view; });
  auto& object = view->Object();
  Engine::ScaleTo(view->View(), 0, burstSeconds).SetEase(Ease::InBack).OnComplete([&object] {
    object.Destroy();
  });
}

void AreaView::SetLine(const std::vector<AreaModel::Block>& blocks) {
  selectLine->through.clear();
  for (auto& block : blocks)
    if (auto* view = TryGetBlockView(block.ID)) {
      selectLine->through.push_back(view->View().Object().Get<Engine::Rectangle>());
      selectLine->color = view->OutlineColor();
    }
  // One block alone has no line to show, and an empty list hides it.
  selectLine->Object().SetActive(blocks.size() > 1);
}

void AreaView::ShowLeast(int id, int count) {
  auto* block = TryGetBlockView(id);
  if (!block) return;
  least->text = std::to_string(count) + "+";
  auto& place = least->Object().transform;
  place.SetPosition(block->View().PointToWorld({0, _blockSize * 0.7f, 0}));
  place.SetLocalScale(0);
  // The label is seen for 0.25 + 0.6 + 0.2 = 1.05 seconds in all.
  auto pop = Sequence::New();
  pop.Append(Engine::ScaleTo(place, 1, 0.25f).SetEase(Ease::OutBack)).AppendInterval(0.6f);
  _least = pop.Append(Engine::ScaleTo(place, 0, 0.2f).SetEase(Ease::InBack));
}

Engine::Tween AreaView::Show() {
  // Only a board that is off starts from the hidden place. One that is still sliding out is
  // active, and turns round where it is.
  if (!Object().IsActive()) root->SetAnchoredPosition({0, hiddenOffset});
  Object().SetActive(true);
  return _move = Engine::TweenTo([this] { return root->AnchoredPosition(); },
                                 [this](Vector2 place) { root->SetAnchoredPosition(place); }, Vector2(0, 60),
                                 0.45f)
                     .SetEase(Ease::OutBack);
}
Engine::Tween AreaView::Hide() {
  return _move = Engine::TweenTo([this] { return root->AnchoredPosition(); },
                                 [this](Vector2 place) { root->SetAnchoredPosition(place); },
                                 Vector2(0, hiddenOffset), 0.3f)
                     .SetEase(Ease::InQuad)
                     .OnComplete([this] { Object().SetActive(false); });
}
void AreaView::HideImmediate() {
  // A slide still running would go on writing the position after this.
  _move.Kill();
  root->SetAnchoredPosition({0, hiddenOffset});
  Object().SetActive(false);
}

void AreaView::SetActiveShading(bool isActive) {
  _shade = Engine::TweenTo([this] { return shading->color.a; },
                           [this](float alpha) { shading->color.a = alpha; }, isActive ? 0.5f : 0, 0.3f);
}

Vector3 AreaView::RubberOutPoint(bool isLeft) const {
  return (isLeft ? *leftOutPoint : *rightOutPoint).Object().transform.Position();
}

Vector2 AreaView::ViewportPoint(Cell cell) const {
  // Half a cell leads from the corner to the middle: row 2, column 3 with size 100 lies at (350,
  // 250) from the lower left.
  auto inside = (Vector2(cell.Column, cell.Row) + Vector2(0.5f)) * _blockSize;
  auto area = container->Inside();
  auto point = container->Object().transform.PointToWorld(Vector3(area.min + inside, 0));
  return Engine::Canvas::Of(Object()).ToScreen(point) / Engine::Screen::Get().Size();
}

// The finger

std::optional<Vector2> AreaView::ToCells(const Vector2& screenPoint) const {
  // The result has the column in x and the row in y, the other way round than the places of
  // BlockView. It is empty when the canvas can't map the point.
  Vector2 point;
  if (!Engine::Canvas::Of(Object()).ToLocal(*container, screenPoint, point)) return {};
  return (point - container->Inside().min) / _blockSize;
}

std::optional<Cell> AreaView::CellUnder(const Vector2& screenPoint, float reach) const {
  auto point = ToCells(screenPoint);
  if (!point) return {};
  // Taking off 0.01 keeps the upper rim inside: with 7 columns 7.0 becomes 6.99 and floors to 6. A
  // reach of 1 also passes the distance check below, since a corner is only about 0.71 from the
  // middle.
  if (reach >= 1)  // on the rim of the plate the finger means the nearest block
    point = glm::clamp(*point, Vector2(0), Vector2(_columnCount, _rowCount) - 0.01f);
  // A plain cast would turn -0.3 into cell 0. Rounding down gives -1, which the next check
  // rejects.
  Cell cell{static_cast<int>(std::floor(point->y)), static_cast<int>(std::floor(point->x))};
  if (cell.Row < 0 || cell.Row >= _rowCount || cell.Column < 0 || cell.Column >= _columnCount) return {};
  // Where four blocks meet, the finger touches none: so it can move diagonally.
  if (glm::distance(*point, Vector2(cell.Column, cell.Row) + Vector2(0.5f)) > reach) return {};
  return cell;
}

void AreaView::PointerDown(const Engine::PointerEvent& event) {
  if (_finger >= 0 && _under != _began) return;  // one that only rests, or has tapped, is in nobody's way
  // HeldCell compares these two: they differ once the finger has entered another cell, and agree
  // again if it comes back.
  _under = _began = CellUnder(event.position, 1);
  if (!_under) return;
  _finger = event.finger;
  OnPointerDownBlock.Raise(*_under);
}

void AreaView::Follow() {
  if (_finger < 0) return;
  auto* touch = Engine::Input::Get().Find(_finger);
  if (!touch) return;
  // A quick finger skips blocks between two frames.
  auto from = std::exchange(_place, touch->position);
  // In its first frame _place still belongs to an earlier finger, and a path from there would
  // touch cells nobody meant.
  if (touch->phase == Engine::TouchPhase::Began) from = touch->position;
  // Eight samples in order along the way: a stroke of four cells in one frame is looked at every
  // half cell.
  for (int i = 1; i <= 8; ++i) {
    auto cell = CellUnder(glm::mix(from, touch->position, static_cast<float>(i) / 8), 0.43f);
    // Gaps between blocks leave _under alone, so leaving a block and coming back to it raises
    // nothing.
    if (!cell || cell == _under) continue;
    _under = cell;
    OnPointerEnterBlock.Raise(*cell);
  }
}

void AreaView::PointerUp(const Engine::PointerEvent& event) {
  if (event.finger != _finger) return;
  // Catches the way since the last frame. It must run before _finger is reset, because Follow does
  // nothing without a finger.
  Follow();
  _finger = -1;
  // A quick stroke ends a little beyond the blocks. Whoever takes his finger further away gives the chain up, and so
  // does the system when it takes the finger.
  auto point = ToCells(event.position);
  // How far the point lies outside the grid, in cells: zero inside, 0.5 for x = 7.5 on 7 columns.
  // A point that can't be mapped gets (2, 2), which is longer than 1 and so counts as outside.
  auto beyond =
      point ? *point - glm::clamp(*point, Vector2(0), Vector2(_columnCount, _rowCount)) : Vector2(2);
  (glm::length(beyond) <= 1 && !event.isTakenAway ? OnPointerUpBlock : OnPointerUpOutside).Raise();
}

static const NamedComponent<AreaView> areaView("BandChallenge.Area");

}  // namespace Vadirivu::RubberChallenge::ColorBlocks
