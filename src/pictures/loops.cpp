/*
 * Runs the album and the showing of a newly found part, two loops over the same screen. Both call
 * Open, which ties hiding the screen and bringing back the counters to the loop's token, and then
 * Show, which handles the buttons of one picture until the player leaves it. The collection holds
 * the lasting state: Show changes it through Pay and FindAnother and has the view read it again.
 */
#include "shell/loops.h"

#include "pictures/screen.h"
#include "services/progress/rewards.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/sound/sounds.h"

namespace Vadirivu::Pictures {

/// One picture is open: the player may take its reward, or another part for a film.
class OpenPicture : public Loop {
 protected:
  static AlbumScreen& Screen() { return UIMain::Get().GetWindow<AlbumScreen>(); }
  static JigsawCollectionData& Album() { return JigsawCollectionData::I(); }

  /// In place of the counters, which would cover its title.
  static void Open(const CancellationToken& t) {
    // Visibility is noted before the counters are hidden below; noted later, it would be false and
    // they would stay away after the album.
    for (View* counter : {&Gems(), &Hammers()})
      t.OnCancel([counter, wasVisible = counter->IsVisible()] { SetShowInLoop(*counter, wasVisible); });
    t.OnCancel([] { HideInLoop(Screen()); });
    Hammers().Hide();
    Counters().HideGems(t).Forget();
    ShowInLoop(Screen());
  }

  /// Lasts until he closes it. A part that he has just found on a board falls onto its place.
  Task<> Show(JigsawTitle title, CancellationToken t, int foundPart = -1) {
    auto& view = *Screen().picture;
    view.SetPicture(title);
    CancellationSource open(t);
    view.getAnotherPartBtn->Offer(another, open.Token());
    view.getMultipliedRewardBtn->Offer(multiply, open.Token());
    // Used for both the sign and the payment, so that the player gets what the button promises.
    constexpr int times = 3;
    view.getMultipliedRewardBtn->SetupSign(OmbKitWrapper::GetLocalizedString("get_times", times));
    open.Token().OnCancel([&view] { HideInLoop(view); });
    if (foundPart < 0) {
      ShowInLoop(view);
    } else {
      view.HideButtons();
      // SetPicture switches on each unlocked part; this one goes off again, so that Reveal can let
      // it fall into its gap.
      view.PictureView().Hide(foundPart);
      view.ShowImmediately();  // the screen comes with it
      co_await Delay(0.4f, t);
      co_await Reveal(foundPart, t);
    }
    for (;;) {
      // Read anew each round, as a claim or a new part changes the state. It also brings back the
      // buttons that Pay and FindAnother hide.
      view.ShowRewardState();
      int clicked =
          co_await UIHelper::AsyncWaitForClick(t, *view.claimButton, *view.getMultipliedRewardBtn,
                                               *view.getAnotherPartBtn, *view.closeBtn, *view.nextBtn);
      // The numbers follow the order of the arguments above: 3 is closeBtn and 4 is nextBtn, and
      // both leave.
      if (clicked >= 3) co_return;
      if (clicked == 0) co_await Pay(title, 1, t);
      // Without a watched film nothing is paid, and the next round offers the same buttons.
      if (clicked == 1 && co_await view.getMultipliedRewardBtn->AsyncWatch(t)) co_await Pay(title, times, t);
      if (clicked == 2 && co_await view.getAnotherPartBtn->AsyncWatch(t)) co_await FindAnother(title, t);
    }
  }

 private:
  static View& Gems() { return Counters().GemCounter(); }
  static View& Hammers() { return Counters().hammersCounterContainer->Counter(); }

  Task<> Pay(JigsawTitle title, int factor, CancellationToken t) {
    constexpr int gemsOfIcon = 5;
    constexpr float seconds = 2;
    auto& view = *Screen().picture;
    // A reward of 20 taken three times gives 60 gems and 12 icons, about 0.17 seconds each. A
    // reward of 3 would give 0 icons, so at least one flies, and the division below stays valid.
    int gems = factor * Album().GetPictureData(title).reward, icons = std::max(gems / gemsOfIcon, 1);
    // Marked before the flight is awaited: if that is cancelled, the reward can't be claimed a
    // second time.
    Album().MarkAsClaimed(title);
    auto flight = Helpers::RewardsHelper::GemsHelper(*view.gemsTransporter, income)
                      .AsyncAddGems(gems, icons, seconds / static_cast<float>(icons), t);
    // SetPicture wrote the single reward; now the multiplied one stands there.
    view.WriteReward(gems);
    view.HideButtons();
    CancellationSource flying(t);
    // Open has hidden the gem counter; it returns for the flight, so that the gems have somewhere
    // to land.
    ShowInLoop(Gems());
    Hammers().HideImmediately();
    flying.Token().OnCancel([] { HideInLoop(Gems()); });
    co_await flight;
  }

  Task<> FindAnother(JigsawTitle title, CancellationToken t) {
    Screen().picture->HideButtons();
    // Null when no part was unlocked: then nothing falls, and Show goes on with its next round.
    if (auto* part = Album().UnlockPartByRewarded(title)) co_await Reveal(part->ID, t);
  }
  static Task<> Reveal(int part, CancellationToken t) {
    Sound::PlaySound(SoundType::ShopUnlock);
    co_await Screen().picture->PictureView().Reveal(part, 0.5f).WaitForEnd(t);
  }

  ToolKit::RewardedKey multiply, another;  // films
  ToolKit::SoftCurrencyKey income;
  FIELDS(multiply, another, income)
};

/// All pictures, until the player closes the album.
class OpenAlbum final : public OpenPicture {
  Task<> Run(AsyncTokenEXT t) override {
    auto& screen = Screen();
    // Must come before the buttons are gathered, as it creates the previews that are still
    // lacking.
    screen.Refresh();
    screen.list->ShowImmediately();
    ShowInLoop(*screen.CloseBtn);
    Open(t);
    std::vector<ToolKit::IAsyncClickable*> buttons{&*screen.CloseBtn};
    for (auto& preview : screen.Previews()) buttons.push_back(&*preview);
    // The close button stands first, so its 0 ends the loop and previews count from 1: a click of
    // 3 opens jigsaws[2]. This needs previews and jigsaws in the same order, which Refresh keeps.
    while (int clicked = co_await UIHelper::AsyncWaitForClick(t, buttons)) {
      co_await Show(Album().jigsaws[static_cast<std::size_t>(clicked - 1)].jigsawTitle, t);
      // The picture may have gained a part while it was open.
      screen.Refresh();
    }
  }
};
static const NamedComponent<OpenAlbum> openAlbum("Pictures.Album");

/// After a level on which a part was found: the picture that it belongs to.
class ShowFoundPart final : public OpenPicture {
  Task<> Run(AsyncTokenEXT t) override {
    auto* part = Album().GetUnlockedPartData();
    if (!part) co_return;
    auto& screen = Screen();
    // The album uses this screen too, so its list and close button must go; the picture's own
    // buttons end this loop.
    screen.list->HideImmediately();
    screen.CloseBtn->HideImmediately();
    Open(t);
    co_await Show(part->Title, t, part->ID);
    // Comes after Show, so that a cancelled showing leaves the part remembered.
    Album().ForgetFoundPart();  // it is shown once
  }
};
static const NamedComponent<ShowFoundPart> showFoundPart("Pictures.FoundPart");

}  // namespace Vadirivu::Pictures
