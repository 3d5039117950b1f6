#include "ui/splash/splash.h"

#include "engine/script/script.h"

namespace Vadirivu {

using namespace Engine;

static const NamedComponent<LogoView> logo("LogoView");
static const NamedComponent<SplashView> splash("SplashView");

void LogoView::Init() {
  lowerSign->ShowImmediately();
}

Task<> LogoView::AnimateAppearance(CancellationToken token) {
  if (!upperSign) co_return;  // a game without a name starts at once
  auto &upper = upperSign->Object().transform, &lower = lowerSign->Object().transform;
  auto& place = lowerSign->Object().Get<Rectangle>();
  co_await upperSign->Show().WaitForEnd(token);
  co_await ToolKit::AnchoredMoveTo(place, {0, 65}, 0.5f).SetEase(Ease::InExpo).WaitForEnd(token);
  // They meet.
  PunchScale(upper, {0.25f, 0, 0}, 0.5f, 9, 0.5f);
  auto last = PunchScale(lower, {0, 0.25f, 0}, 0.5f, 9, 0.5f);
  PunchPosition(upper, {0, 50, 0}, 0.5f, 5, 0.7f);
  PunchPosition(lower, {0, -50, 0}, 0.5f, 5, 0.7f);
  co_await last.WaitForEnd(token);
  co_await backGround->Show().WaitForEnd(token);
}

static const Script::Fact covered(
    "covered", [] {  // also in the frame in which it begins to fade: no long one is seen then
      for (auto* scene : Scene::All())
        for (auto* cover : scene->Root().All<SplashView>(false))
          if (cover->CG->alpha > 0.75f) return "yes";
      return "no";
    });

void SplashView::VisitFields(FieldVisitor& visitor) {
  View::VisitFields(visitor);
  visitor.Fields("background", {_splashBackground});
}

}  // namespace Vadirivu
