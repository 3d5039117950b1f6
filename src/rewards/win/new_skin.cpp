#include "puzzle/hud/hud.h"
#include "rewards/give.h"
#include "rewards/win/win.h"
#include "services/progress/skins.h"
#include "services/progress/wardrobe.h"
#include "services/progress/won_level.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/sound/sounds.h"

// A skin that the player may take home for a film.

namespace Vadirivu::Win {

using Sprocklet::UI::CompleteSkinOpen;
using VodavaVozazu::Puzzle;
using State = Tornquil::Shop::ShopItemState;

/// Darkens the screen around the skin, as long as the token lasts.
static CompleteSkinOpen& Present(CollectionType collection, int skin, bool isRare,
                                 const CancellationToken& until) {
  auto& screen = UIMain::Get().GetWindow<CompleteSkinOpen>();
  screen.SkinLevelText->SetActive(isRare);
  auto& name = Tornquil::Shop::SkinCollections::Of(collection).Find(skin).itemName;
  screen.SkinName->text = OmbKitWrapper::GetLocalizedString(name);
  Sound::PlaySound(SoundType::RankUp);
  Sprocklet::UI::Dress(*screen.Rubber, collection, skin);
  ShowAllUntil(until, screen, *screen.Rays, *screen.RubberContainer);
  screen.Rays->EnableAttention(-1);
  screen.sparks->Play();
  until.OnCancel([&screen] { screen.Rays->DisableAttention(); });
  return screen;
}

/// The bar behind the levels is full. Its skin waits for who can't be shown a film, say offline: he hasn't declined it.
class SkinOpened final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    RubberFillerSequenceState state;
    ToolKit::Deserialize(state, Saver(), SaverKeys::PuzzleSkinFillerSequenceState);
    auto& [collection, skin] = state.Reward;
    // He may have got it elsewhere since the program was closed here. The next bar begins with another one.
    if (!state.IsOpened || !Wardrobe::CanWin(collection, skin)) co_return;
    if (!OmbKitWrapper::GetRewardAvailable(film.placement)) co_return;
    auto& screen = Present(collection, skin, false, t);
    bool isTaken = co_await OfferFilm(film, *screen.GetItButton, *screen.LoseItButton, t);
    if (!isTaken && !screen.GetItButton->IsAdsReady()) co_return;
    Wardrobe::Mark(collection, skin, State::Locked);
    if (isTaken) Sprocklet::Give({RubberChestRewardType::RubberSkin, 0, collection, skin}, "");
    OmbKitWrapper::TrackLevelStep(Puzzle().info->CurrentLevelNumber, closed);
    ToolKit::Clear(state, Saver(), SaverKeys::PuzzleSkinFillerSequenceState);
    Saver().Save();
  }

  Film film;
  ToolKit::EventKey closed;
  FIELDS(film, closed)
};
static const NamedComponent<SkinOpened> skinOpened("Win.SkinOpened");

/// Now and then, in all colours. Whoever declines it finds it in the shop.
class RareSkin final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    int level = Puzzle().info->CurrentLevelNumber;
    auto turn = period > 0 ? level / period : 0;
    if (!AB.Validate() || turn < 1 || turn > std::ssize(skins) || level % period != 0 ||
        WonLevel::IsTaken("RareSkin"))
      co_return;
    int skin = skins[static_cast<std::size_t>(turn - 1)];
    auto& screen = Present(CollectionType::Yellow, skin, true, t);
    bool isTaken = co_await OfferFilm(film, *screen.GetItButton, *screen.LoseItButton, t, false);
    for (auto collection : Tornquil::Shop::allCollections)
      Wardrobe::Mark(collection, skin, isTaken ? State::Locked : State::ReadyToUnlock);
    if (isTaken) Wardrobe::UnlockAll(skin);
    WonLevel::Take("RareSkin");
    Saver().Save();
  }

  ABValidator AB;
  int period = 0;  // in levels
  std::vector<int> skins;
  Film film;
  FIELDS(AB, period, skins, film)
};
static const NamedComponent<RareSkin> rareSkin("Win.RareSkin");

}  // namespace Vadirivu::Win
