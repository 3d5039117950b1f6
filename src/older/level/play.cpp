#include "band_challenge/stage/input.h"
#include "older/challenge/challenge.h"
#include "older/data/options.h"
#include "older/game.h"
#include "older/level/level.h"
#include "older/screens/chests.h"
#include "older/screens/hud.h"
#include "older/screens/screens.h"
#include "puzzle/level/level_queries.h"
#include "services/publisher/omb_kit.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "shell/sequence.h"
#include "ui/widgets/ui_settings.h"

// A level from its first picture to its last, with all screens that follow it.

namespace Vadirivu::Older {

using namespace VodavaVozazu;

constexpr int olderLevel = 1000;  // today's sequences have smaller ids, and saved places
constexpr int levelGems = 10;

/// The shop shows itself once after every second burst.
static bool IsShopDue(const Level& level) {
  constexpr const char* key = "SHOP_SHOWN_ONCE";
  int crashes = Game::Get().Challenge().Progress().Crashes();
  int version =
      Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::UIConfig>().ShopVersion;
  if (level.IsInRow() || level.Number() < 1 || crashes < 2 || crashes % 2 == 0 ||
      Saver().Deserialize<bool>(key) || !Vadirivu::UI::UISettings::I().HasSkinToGet(version))
    return false;
  Saver().Serialize(true, key);
  Saver().Save();
  return true;
}

Task<> Level::Play(CancellationToken token) {
  Hud().ShowOnlyGems(true);  // what belongs to the last level goes behind the cover
  auto& game = Older::Game::Get();
  if (Chests::IsOpen()) co_await game.OpenChests(token);
  if (ChestRoom::IsOpen()) co_await game.OpenChestRoom(token);
  if (_isInRow) co_return co_await PlayInRow(token);

  std::optional<Purse::Flying> unseen;  // the gems fly from the screen after a burst
  auto& challenge = game.Challenge();
  auto state = challenge.Progress().State();
  bool isImmediate = state == ChallengeState::Scroll || state == ChallengeState::IsStarted;
  Saver().Serialize(false, "CHEST_SCREEN_IS_SKIPED");
  OmbKitWrapper::TrackStartLevel(_number, -1);
  if (!isImmediate) {
    if (IsShopDue(*this)) co_await game.OpenShop(token);
    co_await challenge.Invite(token);
    if (!co_await PlayBoard(token)) co_return challenge.HideDish();  // the same level comes again
    // All of this is saved with the challenge's beginning: a kill leads there, not to this board.
    challenge.Progress().Carry(_collected);
    Collection::Get().Write();
    Purse::Book(Currency::Gems, levelGems, "complete_level_reward");
    Capture::Forget();
    if (challenge.Progress().CanBurst()) unseen.emplace(Currency::Gems, levelGems);
    OmbKitWrapper::TrackCompleteLevel(_number, -1, Hud().stars->Lit());
  }
  HideBoard(isImmediate ? 0 : 0.7f, token).Forget();  // the dish jumps first
  if (Options::NoChallenge.Get()) {
    Book();
    co_return co_await Delay(3, token);
  }
  auto& hud = Hud();
  hud.ShowOnlyGems();
  CancellationSource visit(token);
  challenge.HasBurst.Subscribe(visit.Token(), [&, this] {
    if (int prize = challenge.Progress().Current().gems) {
      Purse::Book(Currency::Gems, prize, "thing_reward");
      unseen.emplace(Currency::Gems, prize + (unseen ? unseen->Amount() : 0));
    }
    Book();
  });
  auto outcome = co_await challenge.Play(_number, isImmediate, token);
  visit.Cancel();
  if (outcome == Challenge::Outcome::Later) Book();
  if (outcome == Challenge::Outcome::Burst)
    co_await UIMain::Get().GetWindow<FinishScreen>().Play(_number, unseen,
                                                          isImmediate ? -1 : hud.stars->Lit(), token);
  if (Chests::IsOpen()) {
    co_await game.OpenChests(token);
  } else if (ChestRoom::IsDue(LevelNumber::Get())) {
    co_await game.OpenChestRoom(token);
  }
  using namespace Tornquil::RemoteConfig;
  if (RemoteConfigExtensions::CanDisplay(RemoteConfig::GetConfig<AdsConfig>().InterstitialDisplayPeriods,
                                         _number))
    co_await OmbKitWrapper::AsyncShowInterstitial("ad_interstitial_levelcomplete", token);
}

/// The level is over, whatever is still moving.
void Level::Book() {
  Saver().Serialize(false, "SPAWN_KEY_ITEM_SPAWNED");
  if (Is(LevelFlags::Big)) Saver().Serialize(true, "FIRST_BIG_LEVEL_FINISHED");
  constexpr const char* passed = "PASSED_LEVELS_AFTER_CHALLENGE";
  if (!Is(LevelFlags::Gem)) Saver().Serialize(Saver().Deserialize<int>(passed) % 3 + 1, passed);
  int next = _number + 1;
  if (Is(LevelFlags::Gem)) Chests::Open(next);
  Collection::Get().Write();
  Gems().Write();
  LevelNumber::Set(next);
}

Task<> Level::PlayInRow(CancellationToken token) {
  auto& rows = Older::Game::Get().Rows();
  auto& row = *rows.Current();
  if (row.LevelIndex() == 0 && !row.IsConfirmed() &&
      !co_await UIMain::Get().GetWindow<RowOffer>().Play(row, false, token))
    co_return row.Stop();
  OmbKitWrapper::TrackEvent("start_challenge_level", rows.NumberOf(&row), row.LevelIndex() + 1);
  if (!co_await PlayBoard(token)) co_return;
  OmbKitWrapper::TrackEvent("complete_challenge_level", rows.NumberOf(&row), row.LevelIndex() + 1, 0);
  if (row.GoOn()) co_return;
  row.Complete();
  Hud().ShowOnlyGems();
  co_await UIMain::Get().GetWindow<RowWon>().Play(row.Entry(), token);
}

/// Its loops run side by side. One that fails ends them all: the player begins anew.
Task<bool> Level::PlayBoard(CancellationToken token) {
  using namespace Sprocklet::Game::Sequence;
  auto& hud = Hud();
  CancellationSource board(token);
  hud.Begin(*this);
  int all = static_cast<int>(gameplay->level->rubbers.size());
  hud.CountBands(_collected, all);
  Capture::Watch(
      *gameplay->level, _number, _boardName, [] { return Hud().stars->Lit(); }, board.Token())
      .Forget();
  for (auto& band : gameplay->level->rubbers)
    band->provider->Collected.Subscribe(board.Token(),
                                        [this, &hud, all](auto...) { hud.CountBands(++_collected, all); });
  Greet(board.Token()).Forget();
  Settings beside;
  for (auto& [id, loop] : loops) beside.elements.push_back({id, BlendType::Parallel});
  auto& sequence = Make(Object(), {*this, beside});
  sequence.SetID(olderLevel);
  auto result = co_await sequence.AsyncRun(token);
  gameplay->loader->UnloadImmediately();
  co_return result == LoopResult::Success && !co_await IsBegunAnew(token);
}

/// No band has taken the key: for a moment he may try again. Any other touch goes on.
Task<bool> Level::IsBegunAnew(CancellationToken token) const {
  auto isLeft = [](auto& thing) { return thing->Type() == CollectableType::Key && !thing->IsCollected(); };
  auto key = std::ranges::find_if(Board().collectables, isLeft);
  if (key == Board().collectables.end()) co_return false;
  constexpr int times = 3;
  auto swell = Engine::Sequence::New();  // what is it that he could still have?
  swell.Append(Engine::PunchScale((*key)->Object().transform, Vector3(0.5f), 0.7f))
      .AppendInterval(0.2f)
      .SetLoops(times);
  Ref<ButtonView> button = Hud().RestartBtn;
  button->Show();
  button->EnableAttention(times);
  co_return co_await AsyncWaitForClickUnless(
      *button, [swell] { return !swell.IsPlaying() || RubberChallenge::HasNewFinger(); }, token);
}

/// Introduces a thing that lies there once the player sees it, and asks for a rating.
Task<> Level::Greet(CancellationToken token) {
  constexpr int asksForRating = 2;
  if (_isInRow) co_return;
  do {  // nothing lies over the board
    co_await WaitUntil([this] { return gameplay->input->IsActive(); }, token);
    co_await Delay(2, token);
  } while (!gameplay->input->IsActive());
  Announce(token).Forget();
  co_await Delay(1, token);
  if (_number == asksForRating) OmbKit::Get().openRatePrompt();
}

/// It swells while the words are there, and they leave it free.
Task<> Level::Announce(CancellationToken token) const {
  auto& things = Board().collectables;
  auto find = std::ranges::find(things, CollectableType::Jigsaw, [](auto& thing) { return thing->Type(); });
  if (find == things.end()) co_return;
  Ref thing = **find;
  auto& eye = MainCamera();
  auto height = [&] { return eye.WorldToViewportPoint(thing->Position()).y; };
  constexpr float top = 0.82f;  // below what the player has
  co_await WaitUntil([&] { return thing->IsCollected() || (height() > 0 && height() < top); }, token);
  if (thing->IsCollected()) co_return;
  Ref<View> notice = Hud().notice;
  constexpr float words = 0.11f;
  notice->Rect->SetAnchoredPosition(
      {0, (height() + (height() > 0.5f ? -words : words) - 0.5f) * Hud().Rect->Height()});
  Engine::PunchScale(thing->Object().transform, Vector3(0.5f), 0.7f);
  notice->Show();
  co_await Delay(1, token);
  notice->Hide();
}

/// None of today's boards can be lost, but who makes one that can, ends it here: it begins anew.
Task<> Level::Lose() {
  auto token = Token();
  static const ID play("PlayLevel");
  constexpr float showDelay = 0.5f;
  co_await Delay(showDelay, token);
  gameplay->input->Deactivate();
  auto& rows = Older::Game::Get().Rows();
  if (auto* row = rows.Current())
    OmbKitWrapper::TrackEvent("lose_challenge_level", rows.NumberOf(row), row->LevelIndex() + 1, 0);
  else
    OmbKitWrapper::TrackLoseLevel(_number, -1, 0);
  Hud().stars->Begin(3);  // nothing flashes any more
  co_await Hud().lost->Show().WaitForEnd(token);
  co_await Delay(1, token);
  Hud().lost->Hide();
  GetLoop(play).Fail();
}

/// Pins sink, and everything that still lies there disappears.
Task<> Level::HideBoard(float delay, CancellationToken token) {
  co_await Delay(delay, token);
  for (auto& pin : gameplay->level->pins) pin->animator->main->Hide();
  for (auto& band : gameplay->level->rubbers) band->animator->main->HideImmediately();
  for (auto& thing : gameplay->level->collectables)
    if (!thing->IsCollected()) thing->animator->main->Hide();  // what was found may still fly
}

}  // namespace Vadirivu::Older
