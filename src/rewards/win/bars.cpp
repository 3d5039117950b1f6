/*
 * Shows how far a won level has brought the player through the current setting, as a bar towards
 * the next place or as a veil over a skin. FindWay turns a level into the start and the end of
 * that movement. Show must run before Fill: it sets the bar to the start and keeps the end, to
 * which Fill then animates.
 */
#include "puzzle/hud/hud.h"
#include "rewards/distributors.h"
#include "rewards/win/win.h"
#include "services/progress/wardrobe.h"
#include "services/variants/ab_splitter.h"
#include "ui/widgets/ui_settings.h"

namespace Vadirivu::Win::Bar {

using VodavaVozazu::Puzzle;

// In a setting of five levels that begins at level 5, level 7 has place 2 and ends at 3/5 = 0.6.
// Where the setting begins at level 1, `extra` counts level 0 too: with nine levels, level 3 ends
// at 4/10 = 0.4.
Way FindWay(int level) {
  auto& levels = *Puzzle().converter->level;
  int place = levels.ToSettingAbsoluteProgress(level), first = level - place;
  int extra = first == 1 ? 1 : 0;  // level 0 belongs to the first ones
  int last = RemoteConfigExtensions::GetPrevLevel(VodavaVozazu::Config().FinishScreenShowPeriods, level);
  // Keeps the start inside this setting and no later than this level, so the bar rises by at least
  // one level's share.
  last = std::clamp(last, first - extra, level);
  auto part = [=, length = static_cast<float>(levels.ToSettingLength(level) + extra)](int passed) {
    return static_cast<float>(passed + extra) / length;
  };
  return {part(levels.ToSettingAbsoluteProgress(last)), part(place + 1)};
}

/// The next place.
class Place final : public ModuleProcessorBase<IProcessor> {
  void Show(int level, const CancellationToken& until) override {
    auto& bar = *Data().screen.PlaceBar;
    auto way = FindWay(level);
    _to = way.to;
    auto& look = UI::UISettings::I().GetEnvironmentPreset(
        Puzzle().converter->level->ToNextSettingEnvironmentID(level));
    bool isNight = GetABVariant("art_version") > 0;
    bar.SetupSprite(isNight ? look.fillerIconV2 : look.picture).SetupBackGround(isNight, look.locationBg);
    bar.SetupSettingBGColor(look.glow).SetupStartValue(way.from, true);
    bar.SetupSettingText(!look.name.empty(), OmbKitWrapper::GetLocalizedString(look.name));
    ShowUntil(bar, until);
  }
  Task<> Fill() override { return Data().screen.AsyncSetFillAmount(*Data().screen.PlaceBar, _to); }

  float _to = 0;
};
static const NamedComponent<Place> place("Win.PlaceBar");

/// A veil lifts from a skin, or from a cup when no skin is left to win.
class Skin final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override { rewards->Init(); }

  void Show(int level, const CancellationToken& until) override {
    auto& screen = Data().screen;
    _hasSkin = FindSkin();
    if (!_hasSkin) return void(ShowUntil(*screen.Cup, until));
    // The bar may be full since an earlier level, whose skin nobody could take yet.
    auto way = _state.IsOpened ? Way{1, 1} : FindWay(level);
    _to = way.to;
    // Once set it stays, even when a new setting begins. The 0.99 leaves room for rounding in the
    // division.
    _state.IsOpened |= way.to > 0.99f;
    _state.Value = way.to;
    ToolKit::Serialize(_state, Saver(), SaverKeys::PuzzleSkinFillerSequenceState);
    Saver().Save();
    Sprocklet::UI::Dress(*screen.Rubber, _state.Reward.Collection, _state.Reward.SkinID);
    // The filler is the veil, so it runs backwards: a way from 0.4 to 0.6 takes it from 0.6 down
    // to 0.4.
    screen.SkinBar->SetupStartValue(1 - way.from, true);
    for (View* part : std::initializer_list<View*>{&*screen.RubberContainer, &*screen.SkinBar}) {
      DelayedShowInLoopImmediately(*part, 0.25f, until);
      until.OnCancel([part = Ref(*part)] { HideInLoop(*part); });
    }
  }

  /// If the player has got this skin elsewhere meanwhile, the next one takes its place.
  bool FindSkin() {
    ToolKit::Deserialize(_state, Saver(), SaverKeys::PuzzleSkinFillerSequenceState);
    auto& skin = _state.Reward;
    if (Wardrobe::CanWin(skin.Collection, skin.SkinID)) return true;
    _state.Reset();
    // `skin` refers into `_state`, so what is found here is what Show saves. If nothing is found,
    // Show returns before saving, and the reset stays in memory.
    if (!rewards->FindReward(skin)) return false;
    Wardrobe::MarkInFiller(skin.Collection, skin.SkinID);
    return true;
  }

  Task<> Fill() override {
    if (_hasSkin) co_await Data().screen.AsyncSetFillAmount(*Data().screen.SkinBar, 1 - _to);
  }
  bool FillsBesideButtons() const override { return true; }
  // Makes Screen leave out its Paid step, because SkinOpened tracks the step once the skin is
  // settled.
  bool LeadsOn() const override { return _hasSkin && _state.IsOpened; }

  Ref<VodavaVozazu::Distributor::RubberFillerReward::IProcessor> rewards;
  FIELDS(rewards)

  RubberFillerSequenceState _state;
  bool _hasSkin = false;
  float _to = 0;
};
static const NamedComponent<Skin> skin("Win.SkinBar");

}  // namespace Vadirivu::Win::Bar
