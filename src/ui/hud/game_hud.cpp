/*
 * Sets up the elements of the screen above the board, flashes its edge when asked, and gives other
 * code access to it through Hud(). OnInit initialises the choices first and then configures the
 * counters.
 */
#include "ui/hud/game_hud.h"

namespace Vadirivu {

namespace Sprocklet::UI {

static const NamedComponent<GameHUD> hud("GameHUD");
static const NamedComponent<GameHUDSplitter> hudSplitter("GameHUDSplitter");

GameHUD::GameHUD() = default;
GameHUD::~GameHUD() = default;

void GameHUD::OnInit() {
  LevelCounter.Init();
  QuestButton.Init();
  IdlerButton.Init();
  ShopBtn.Init();
  ChallengeBtn.Init();
  CollectionsBtn.Init();
  SpecialEventBtn.Init();

  LevelCounter->SetupMin(0).SetupMax(-1).SetupShowMax(false).SetupPrefix("LEVEL");
  // SetupMax is left out here: for this counter it is the number of boxes to show, and showing the
  // counter would undo it.
  ComplexSubLevelsCounter->SetupMin(0).SetupShowMax(false).SetupPrefix("LEVEL");
  ChallengeCounter->SetupMin(0).SetupMax(-1).SetupShowMax(false).SetupPrefix("CHALLENGE", true);
}

void GameHUD::BounceVignette() {
  // A copy of the reference, which the closing lambda can keep for itself.
  auto image = loseRubberVignette;
  image->Object().SetActive(true);
  // Up to 0.7 opacity in 0.13 seconds, then out in 0.5; the invisible image is switched off at the
  // end.
  _flash =
      Engine::Sequence::New()
          .Append(TweenTo(*image, &Engine::Image::color, Color{1, 1, 1, 0.7f}, 0.13f)
                      .SetEase(Engine::Ease::Linear))
          .Append(
              TweenTo(*image, &Engine::Image::color, Color{1, 1, 1, 0}, 0.5f).SetEase(Engine::Ease::OutQuad))
          .OnComplete([image] { image->Object().SetActive(false); });
}

}  // namespace Sprocklet::UI

Sprocklet::UI::GameHUD& Hud() {
  return UIMain::Get().GetWindow<Sprocklet::UI::GameHUD>();
}

}  // namespace Vadirivu
