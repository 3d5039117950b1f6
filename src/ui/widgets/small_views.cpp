/*
 * Moves a hint from one point to another in a loop, and keeps a row of page dots in step with the
 * page count and the current page.
 */
#include "ui/widgets/small_views.h"

namespace Vadirivu {

using Engine::Sequence;

static const NamedComponent<Rays> rays("Rays");
static const NamedComponent<MovableRect> movable("MovableRect");
static const NamedComponent<QuestsLockSplash> lockSplash("QuestsLockSplash");
static const NamedComponent<PageDots> pageDots("PageDots");

void MovableRect::StartMove(int loops) {
  auto& moved = Object().transform;
  auto fade = [this](float alpha) { return TweenTo(*CG, &Engine::CanvasGroup::alpha, alpha, moveTime / 2); };
  // With a move time of 1 it fades in over the first 0.5 s of the move, fades out from 1 to 1.5 s,
  // and goes back unseen.
  _move = Sequence::New()
              .Append(fade(1))
              .Join(Engine::MoveTo(moved, *target, moveTime).SetEase(moveEase))
              .Append(fade(0))
              .Append(Engine::MoveTo(moved, *start, backTime).SetEase(moveEase))
              .SetLoops(loops);
}

void MovableRect::StopMove() {
  _move.Kill();
  Object().transform.SetPosition(start->Position());
  CG->alpha = 0;
}

void PageDots::SetCount(int count) {
  // Dots are only ever added. Going from six to four hides two, and they serve again later.
  for (int i = static_cast<int>(Object().Children().size()); i < count; ++i) dot.Clone(Object());
  for (auto& child : Object().Children()) child->SetActive(child->Place() < count);
  // Marks the page again, since new clones do not know it.
  SetPage(_page);
}

void PageDots::SetPage(int page) {
  _page = page;
  for (auto& child : Object().Children())
    if (auto* active = child->Find("Active")) active->SetActive(child->Place() == page);
}

}  // namespace Vadirivu
