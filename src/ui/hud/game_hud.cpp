#include "ui/hud/game_hud.h"

namespace Vadirivu {

namespace Sprocklet::UI {

static const NamedComponent<GameHUD> hud("GameHUD");
static const NamedComponent<GameHUDSplitter> hudSplitter("GameHUDSplitter");

GameHUD::GameHUD() = default;
GameHUD::~GameHUD() = default;

void GameHUD::OnInit() {
  ScreenView::OnInit();
  for (View* view : std::initializer_list<View*>{&*RankProgress,
                                                 &*TextAnnouncer,
                                                 &*SettingsPanel,
                                                 &*GameSettingsBar,
                                                 &*ChallengeBar,
                                                 &*Keys,
                                                 &*JigsawView,
                                                 &*ComplexSubLevelsCounter,
                                                 &*ChallengeCounter,
                                                 &*questButtonRedDot,
                                                 &*IdlerButtonRedDot,
                                                 &*HammersBonusPopup,
                                                 &*FivePlayersRaceEventButton,
                                                 &*DuckBalloonEventButton,
                                                 &*UndoTurnBtn,
                                                 &*RestartBtn,
                                                 &*backgroundFill,
                                                 &*RubbersCounterProgressBar,
                                                 &*GiftButton,
                                                 &*HintBtn,
                                                 &*TapToPlay,
                                                 &*firstClickHandler,
                                                 &*Vignette,
                                                 &*DoubleAnnouncer,
                                                 &*WrongZoneAnnouncer,
                                                 &*WrongZipAnnouncer,
                                                 &*levelCompleteText,
                                                 &*CorrectGateAnnouncer})
    view->Init();
  LevelCounter.Init();
  QuestButton.Init();
  IdlerButton.Init();
  ShopBtn.Init();
  ChallengeBtn.Init();
  CollectionsBtn.Init();
  SpecialEventBtn.Init();
  GemsTransporter->Init();

  LevelCounter->SetupMin(0).SetupMax(-1).SetupShowMax(false).SetupPrefix("LEVEL");
  ComplexSubLevelsCounter->SetupMin(0).SetupShowMax(false).SetupPrefix("LEVEL");
  ChallengeCounter->SetupMin(0).SetupMax(-1).SetupShowMax(false).SetupPrefix("CHALLENGE", true);
}

void GameHUD::BounceVignette() {
  auto image = loseRubberVignette;
  image->Object().SetActive(true);
  _flash =
      Engine::Sequence::New()
          .Append(TweenTo(*image, &Engine::Image::color, Color{1, 1, 1, 0.7f}, 0.13f)
                      .SetEase(Engine::Ease::Linear))
          .Append(
              TweenTo(*image, &Engine::Image::color, Color{1, 1, 1, 0}, 0.5f).SetEase(Engine::Ease::OutQuad))
          .OnComplete([image] { image->Object().SetActive(false); });
}

}  // namespace Sprocklet::UI

void ShowUntil(View& view, const CancellationToken& until) {
  if (until.IsCancelled()) return;
  ShowInLoop(view);
  until.OnCancel([shown = Ref<View>(view)] { HideInLoop(*shown); });
}

Task<bool> AsyncWaitForClickUnless(ClickableView& button, std::function<bool()> isNeedless,
                                   CancellationToken token) {
  bool isClicked = false;
  CancellationSource clicks(token);
  button.OnClickEvent.Subscribe(clicks.Token(), [&] { isClicked = true; });
  co_await WaitUntil([&] { return isClicked || isNeedless(); }, token);
  co_return isClicked;
}

}  // namespace Vadirivu
