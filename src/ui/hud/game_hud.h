#pragma once

#include "engine/render/particles.h"
#include "services/variants/choice.h"
#include "ui/hud/indicators.h"
#include "ui/hud/level_counters.h"
#include "ui/hud/menu_buttons.h"
#include "ui/hud/progress.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/announcers.h"
#include "ui/widgets/progress_bars.h"
#include "ui/widgets/settings_buttons.h"

namespace Vadirivu::Sprocklet::UI {

/// The screen above boards, zips and the map. It only holds its elements: whichever loop needs one, shows it and
/// hides it again.
///
///   ShowUntil(*Hud().RestartBtn, t);                            // hides it at the end of the run
///   co_await Hud().RestartBtn->AsyncWaitForClick(t);
///
/// What is found on a board flies to `hud.Keys->KeyMovePoint`: the loops beside the level do that.
class GameHUD : public ScreenView {
 public:
  GameHUD();
  ~GameHUD() override;

  // The player's progress.
  Choice<LevelCounterBase> LevelCounter;
  Ref<ComplexLevelCounter> ComplexSubLevelsCounter;
  Ref<UniversalCounter> ChallengeCounter;
  Ref<Vadirivu::GameSettingsBar> GameSettingsBar;
  Ref<Vadirivu::ChallengeBar> ChallengeBar;
  Ref<RankProgressBar> RankProgress;
  Ref<Vadirivu::RubbersCounterProgressBar> RubbersCounterProgressBar;
  // Things that were found.
  Ref<Vadirivu::Keys> Keys;
  Ref<Vadirivu::JigsawView> JigsawView;
  Ref<SceneObject> FlyingJigs;  // parent of the pieces that fly there
  // Tools.
  Ref<ButtonView> UndoTurnBtn, RestartBtn;
  Ref<HintButton> HintBtn;
  // Buttons that lead elsewhere.
  Ref<Vadirivu::SettingsPanel> SettingsPanel;
  Choice<ShopButtonView> ShopBtn;
  Choice<ButtonView> QuestButton, ChallengeBtn, CollectionsBtn, IdlerButton;
  Choice<SpecialEventButtonView> SpecialEventBtn;
  Ref<GiftButtonView> GiftButton;
  Ref<RaceButtonView> FivePlayersRaceEventButton, DuckBalloonEventButton;
  Ref<BounceableView> questButtonRedDot, IdlerButtonRedDot;
  Engine::OptionalRef<Engine::Rectangle> IdlerButtonTutorialClickPoint;  // where a hand taps
  Ref<SceneObject> IdlerButtonLocked;  // lies on the button until it opens something
  // Before the first touch.
  Ref<TapToPlayView> TapToPlay;
  Ref<VignetteView> Vignette;
  Ref<ColoredView> TopShade;             // under the counters of a long board
  Ref<ClickableView> firstClickHandler;  // over the whole board
  // Words over the board.
  Ref<Vadirivu::TextAnnouncer> TextAnnouncer, WrongZipAnnouncer, levelCompleteText;
  Ref<ContainerAnnouncerView> DoubleAnnouncer, WrongZoneAnnouncer, CorrectGateAnnouncer;
  Engine::OptionalRef<Engine::ParticleSystem> explosionConfetti;
  /// Of screens that have none of their own.
  Ref<Vadirivu::GemsTransporter> GemsTransporter;
  // For a lesson that darkens all but one button.
  Ref<ColoredView> backgroundFill;
  Ref<SceneObject> Foreground;

  /// A band is lost: the edge of the screen flashes.
  virtual void BounceVignette();

  FIELDS_OF(ScreenView, LevelCounter, ComplexSubLevelsCounter, ChallengeCounter, GameSettingsBar,
            ChallengeBar, RankProgress, RubbersCounterProgressBar, Keys, JigsawView, FlyingJigs, UndoTurnBtn,
            RestartBtn, HintBtn, SettingsPanel, ShopBtn, QuestButton, ChallengeBtn, CollectionsBtn,
            IdlerButton, SpecialEventBtn, GiftButton, FivePlayersRaceEventButton, DuckBalloonEventButton,
            questButtonRedDot, IdlerButtonRedDot, IdlerButtonTutorialClickPoint, TapToPlay, TopShade,
            Vignette, firstClickHandler, TextAnnouncer, WrongZipAnnouncer, levelCompleteText, DoubleAnnouncer,
            WrongZoneAnnouncer, CorrectGateAnnouncer, explosionConfetti, GemsTransporter, backgroundFill,
            Foreground, loseRubberVignette, IdlerButtonLocked)

 protected:
  void OnInit() override;

 private:
  Engine::OptionalRef<Engine::Image> loseRubberVignette;
  Engine::OwnedTween _flash{Token()};
};
using GameHUDSplitter = ScreenSplitter<GameHUD>;

}  // namespace Vadirivu::Sprocklet::UI

namespace Vadirivu {

Sprocklet::UI::GameHUD& Hud();

}
