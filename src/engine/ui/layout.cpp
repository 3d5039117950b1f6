/*
 * Gives UI elements their sizes and places. Live parts enter themselves into a shared list, and a
 * run goes through them from the deepest object upwards, so that a fitter has sized a child before
 * the group above measures it. A group collects its children, lets `Order` place them within a
 * block, then shifts that block into its own rectangle. Rounds repeat while an update reports a
 * change, so an update must return false once its result stands.
 */
#include "engine/ui/layout.h"

#include "engine/ui/graphic.h"

namespace Engine {

static const NamedComponent<StackLayout> stack("StackLayout");
static const NamedComponent<GridLayout> grid("GridLayout");
static const NamedComponent<ContentFitter> fitter("ContentFitter");
static const NamedComponent<IgnoreLayout> ignore("IgnoreLayout");

static std::vector<LayoutPart*>& LiveParts() {
  static std::vector<LayoutPart*> parts;
  return parts;
}
void LayoutPart::OnEnable() {
  LiveParts().push_back(this);
}
void LayoutPart::OnDisable() {
  std::erase(LiveParts(), this);
}

static int DepthOf(const SceneObject* object) {
  int depth = 0;
  for (; object; object = object->Parent()) ++depth;
  return depth;
}

/// An element that gets another width may need another height, and so on: that settles within a few rounds.
template <class Update>
static void UntilSettled(std::vector<std::pair<int, LayoutPart*>>& parts, Update update) {
  // Parts on one object share a depth and come in no fixed order, so a fitter may run before or
  // after the group beside it.
  std::ranges::sort(parts, std::greater(), [](auto& part) { return part.first; });
  bool isSettled = false;
  // The limit keeps two parts that go on changing each other's sizes from holding up the frame.
  for (int round = 0; round < 4 && !isSettled; ++round) {
    isSettled = true;
    for (auto& part : parts)
      if (update(*part.second)) isSettled = false;
  }
}

void UpdateLayouts() {
  static std::vector<std::pair<int, LayoutPart*>> parts;
  parts.clear();
  for (auto* part : LiveParts()) parts.emplace_back(DepthOf(&part->Object()), part);
  UntilSettled(parts, [](LayoutPart& part) { return part.UpdateLayout(); });
}

void ArrangeNow(SceneObject& object) {
  // A list of its own, so that a call from within an update leaves the static one of
  // `UpdateLayouts` alone.
  std::vector<std::pair<int, LayoutPart*>> parts;
  for (auto* part : object.All<LayoutPart>()) parts.emplace_back(DepthOf(&part->Object()), part);
  UntilSettled(parts, [](LayoutPart& part) { return part.UpdateLayout(); });
}

std::vector<LayoutGroup::Child> LayoutGroup::ActiveChildren() const {
  std::vector<Child> children;
  for (auto& child : Object().Children()) {
    auto* rectangle = child->IsActive() ? child->TryGet<Rectangle>() : nullptr;
    if (rectangle && !child->TryGet<IgnoreLayout>()) children.push_back({rectangle, rectangle->Size()});
  }
  return children;
}

static Vector2 PaddingSize(const Vector4& padding) {
  return {padding.x + padding.z, padding.y + padding.w};
}

// A trial run of `Order` whose places are thrown away. The present size goes in as the room, so a
// stack with children that stretches or shares reports that size in that direction.
Vector2 LayoutGroup::NaturalSize() const {
  auto children = ActiveChildren();
  return Order(children, Object().Get<Rectangle>().Size() - PaddingSize(padding)) + PaddingSize(padding);
}

/// If they get the same places as last time, a child that was moved since stays where it is.
bool LayoutGroup::UpdateLayout() {
  auto children = ActiveChildren();
  auto& rectangle = Object().Get<Rectangle>();
  auto room = rectangle.Size() - PaddingSize(padding);
  auto block = Order(children, room);
  auto corner = rectangle.Inside().min + Vector2(padding.x, padding.y);
  // Places count from the block's upper left corner, with y upwards. With 200 of room, a block 120
  // high and an alignment point of 0.5, the block begins 40 above the padding and its top lies at
  // 160.
  corner += (room - block) * PointOf(align) + Vector2(0, block.y);
  for (auto& child : children) child.place += corner;
  // Elements follow their parent's middle when it grows, even if their places stay the same.
  bool isSame = children == _last && room == _lastRoom;
  if (isSame) return false;
  _last = children;
  _lastRoom = room;
  Place(children);
  return true;
}

void LayoutGroup::Arrange() {
  // An empty list differs from one with children, so `UpdateLayout` places them even if nothing
  // has changed.
  _last.clear();
  UpdateLayout();
}

void LayoutGroup::Place(const std::vector<Child>& children) const {
  for (auto& [rectangle, size, place] : children) {
    if (size != rectangle->Size()) rectangle->SetSize(size);
    auto& transform = rectangle->Object().transform;
    // The transform sits at the pivot, not at the corner: a child 100 wide, placed at 10 with its
    // pivot at 0.5, goes to 60.
    transform.SetLocalPosition({place + size * rectangle->Pivot(), transform.LocalPosition().z});
  }
}

void StackLayout::VisitFields(FieldVisitor& visitor) {
  LayoutGroup::VisitFields(visitor);
  visitor.Fields("isVertical, spacing, isReversed, stretches, shares",
                 {isVertical, spacing, isReversed, stretches, shares});
}

Vector2 StackLayout::Order(std::vector<Child>& children, const Vector2& room) const {
  const int along = isVertical ? 1 : 0, across = 1 - along;
  const auto gaps = spacing * static_cast<float>(std::max<std::ptrdiff_t>(std::ssize(children) - 1, 0));
  Vector2 block{0};
  for (auto& child : children) {
    if (stretches) child.size[across] = room[across];
    if (shares) child.size[along] = (room[along] - gaps) / static_cast<float>(children.size());
    block[along] += child.size[along];
    block[across] = std::max(block[across], child.size[across]);
  }
  block[along] += gaps;
  float passed = 0;
  auto put = [&](Child& child) {
    auto beside = (block[across] - child.size[across]) * PointOf(align)[across];
    if (isVertical) {
      // With a spacing of 10, heights of 30 and 50 give corners at -30 and -90, in a block 90
      // high.
      child.place = {beside, -passed - child.size.y};
    } else {
      child.place = {passed, beside - block.y};
    }
    passed += child.size[along] + spacing;
  };
  if (isReversed) {
    std::for_each(children.rbegin(), children.rend(), put);
  } else {
    std::for_each(children.begin(), children.end(), put);
  }
  return block;
}

void GridLayout::VisitFields(FieldVisitor& visitor) {
  LayoutGroup::VisitFields(visitor);
  visitor.Fields("cell, spacing, columns", {cell, spacing, columns});
}

Vector2 GridLayout::Order(std::vector<Child>& children, const Vector2& room) const {
  auto count = static_cast<int>(children.size());
  if (count == 0) return {0, 0};
  // A row of n cells has n - 1 gaps, so one spacing is added to the room: (320 + 10) / (100 + 10)
  // gives 3. The 0.01 keeps a rounding error from costing a column.
  auto fit = static_cast<int>((room.x + spacing.x + 0.01f) / std::max(cell.x + spacing.x, 1.f));
  int across = std::clamp(columns > 0 ? columns : fit, 1, count), down = (count + across - 1) / across;
  for (int i = 0; i < count; ++i) {
    auto& child = children[static_cast<std::size_t>(i)];
    child.size = cell;
    child.place = Vector2(i % across, -(i / across)) * (cell + spacing) - Vector2(0, cell.y);
  }
  return Vector2(across, down) * (cell + spacing) - spacing;
}

bool ContentFitter::UpdateLayout() {
  auto& rectangle = Object().Get<Rectangle>();
  auto size = rectangle.Size(), wanted = size;
  if (auto* layout = Object().TryGet<LayoutGroup>()) {
    wanted = layout->NaturalSize();
  } else if (auto* graphic = Object().TryGet<Graphic>()) {
    wanted = graphic->NaturalSize();
  }
  if (fitsWidth) size.x = wanted.x + extra.x;
  if (fitsHeight) size.y = wanted.y + extra.y;
  bool isNew = size != rectangle.Size();
  if (isNew) rectangle.SetSize(size);
  // Runs at each update, even if the width stayed the same, and has no part in the returned
  // answer.
  if (fitsWidth) OnWidthFitted();
  return isNew;
}

}  // namespace Engine
