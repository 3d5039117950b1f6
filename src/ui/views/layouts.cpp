/*
 * Places children and sizes rectangles by what they contain. Sorting happens at the call, whereas
 * fitting a scroll's content is only noted when asked for and done in the late update, so many
 * requests in a frame cost one pass.
 */
#include "ui/views/layouts.h"

namespace Vadirivu {

static const NamedComponent<LayoutSorter> sorter("LayoutSorter");
static const NamedComponent<ScrollContentFitter> fitter("ScrollContentFitter");
static const NamedComponent<UIRectScaler> scaler("UIRectScaler");

void LayoutSorter::SortImmediately(bool withInactive) {
  std::vector<Transform*> sorted;
  for (auto& child : Object().Children())
    if (withInactive || child->IsActive()) sorted.push_back(&child->transform);
  int axis = isVertical ? 1 : 0;
  // Three children at steps of 100 start at -100 and end at 100. None or one gives 0, as the
  // signed count is held at zero or above.
  auto place = isVertical ? 0
                          : -spaceBetween *
                                static_cast<float>(std::max<std::ptrdiff_t>(std::ssize(sorted) - 1, 0)) / 2;
  for (auto* child : sorted) {
    auto position = child->LocalPosition();
    position[axis] = place;
    child->SetLocalPosition(position);
    place += spaceBetween;
  }
}

void ScrollContentFitter::OnCreate() {
  OnFitCalled.Subscribe(Token(), [this] { _isFitCalled = true; });
  Engine::EachFrame(Phase::LateUpdate, Token(), [this] {
    // While the component isn't live the flag is left standing, so the request is met later.
    if (!IsLive() || !std::exchange(_isFitCalled, false)) return;
    if (alignBothSides || !isVertical) Fit(0);
    if (alignBothSides || isVertical) Fit(1);
  });
}

void ScrollContentFitter::Fit(int axis) {
  auto size = rect->Size();
  // Starts from the offset: 20 with parts of 100 and 50 gives 170. The other axis keeps its size.
  size[axis] = offset[axis];
  for (auto& part : contentTransforms) size[axis] += part->Size()[axis];
  rect->SetSize(size);
}

void UIRectScaler::VisitFields(Engine::FieldVisitor& visitor) {
  ContentFitter::VisitFields(visitor);
  visitor.Fields("targetWidth", {_targetWidth});
}
void UIRectScaler::OnWidthFitted() {
  // A width of 200 with a target of 100 gives a scale of 0.5. Zero width would divide by zero, so
  // the scale then stays.
  if (auto width = Object().Get<Engine::Rectangle>().Width(); width > 0)
    Object().transform.SetLocalScale(_targetWidth / width);
}

}  // namespace Vadirivu
