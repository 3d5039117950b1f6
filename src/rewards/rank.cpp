/*
 * Counts launched bands toward the next rank and celebrates that rank once the bar is full.
 * CountForRank runs the bar during a level and saves the progress with each launch; RankUp reads
 * the same saved values, moves the rank on and books the gems. The two loops share no rank object,
 * just the keys PlayerRank and PlayerRankProgress, so a full bar waits in the save until RankUp
 * runs.
 */
#include "puzzle/hud/hud.h"
#include "services/debug/rows.h"
#include "services/progress/purse.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"
#include "ui/screens/reward_screens.h"

// The player rises with the bands that he lets fly: a bar fills beside the level, and when it is full, the next
// rank is celebrated after it.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

struct RankData {
  Engine::Sprite icon, picture;  // small, large
  std::string name;              // the key of its text
  int bands = 0;                 // that lead here from the last one
  FIELDS(icon, picture, name, bands)
};

struct Ranks {
  std::vector<RankData> ranks;
  ToolKit::SoftCurrencyKey income;
  FIELDS(ranks, income)

  const RankData& At(int rank) const {
    // Static, because a reference to it is returned and must outlive the call.
    static const RankData none;
    if (ranks.empty()) return none;
    return ranks[static_cast<std::size_t>(std::clamp(rank, 0, static_cast<int>(ranks.size()) - 1))];
  }
  /// The last one goes on with numbers: "Pink crown 2".
  std::string NameOf(int rank) const {
    auto name = OmbKitWrapper::GetLocalizedString(At(rank).name);
    // With 5 ranks, rank 3 gives 0 and the bare name, rank 4, the last, gets a 1, and rank 5 gets
    // a 2.
    int beyond = rank - static_cast<int>(ranks.size()) + 2;
    return beyond > 0 ? fmt::format("{} {}", name, beyond) : name;
  }
};

struct Rank {
  int number = 0;
  float progress = 0;  // 0 to 1, toward the next one

  // Steps such as 1/3 are rounded, so their sum may miss 1 by a little.
  bool IsFull() const { return std::abs(progress - 1) < 0.001f; }
  void Load() {
    number = Saver().Deserialize<int>(SaverKeys::PlayerRank);
    progress = Saver().Deserialize<float>(SaverKeys::PlayerRankProgress);
  }
  void Write() const {
    Saver().Serialize(number, SaverKeys::PlayerRank);
    Saver().Serialize(progress, SaverKeys::PlayerRankProgress);
  }
};

// These write straight to the saver. During a level CountForRank holds its own copy and overwrites
// them at the next launch.
static const Debug::Rows rankRows("Rank", [](Debug::Page& page) {
  page.Number(
      "Rank", [] { return Saver().Deserialize<int>(SaverKeys::PlayerRank); },
      [](double rank) { Saver().Serialize(static_cast<int>(rank), SaverKeys::PlayerRank); });
  page.Number(
      "Rank progress", [] { return Saver().Deserialize<float>(SaverKeys::PlayerRankProgress); },
      [](double part) { Saver().Serialize(static_cast<float>(part), SaverKeys::PlayerRankProgress); });
});

class CountForRank final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (IsLevel(LevelFlags::Tutorial)) co_return;
    _rank.Load();
    int number = _rank.number;
    Bar().SetProgressImmediate(_rank.progress);
    Bar().SetCurrentIcon(ranks->At(number).icon);
    Bar().SetText(ranks->NameOf(number));
    Bar().SetNextIcon(ranks->At(number + 1).icon);
    // Subscribed before the waits below, so bands that fly before the bar is visible count too.
    for (auto& rubber : Board().rubbers)
      rubber->animator->pusher->Played.Subscribe(t, [this, rubber](auto&) { OnLaunched(*rubber); });

    co_await t.WaitBreak();
    if (Config().MainMenuVersion != 2)
      co_await WaitUntil([] { return PlayedLevel::Current().HasMoved(); }, t);
    ShowUntil(Bar(), t);
    co_await WaitForLastBand(t);
    co_await t.WaitBreak();
  }

  void OnLaunched(const Rubber::IProcessor& rubber) {
    if (!_rank.IsFull()) Bar().SetColor(rubber.view->material->MainColor().Value());
    // With 40 bands to the next rank each launch adds 0.025. At least 1 is used, so a rank with 0
    // bands can't cause a division by zero, and the clamp drops launches beyond a full bar instead
    // of carrying them over.
    auto step = 1 / static_cast<float>(std::max(ranks->At(_rank.number + 1).bands, 1));
    _rank.progress = std::clamp(_rank.progress + step, 0.f, 1.f);
    Bar().SetProgress(_rank.progress);
    _rank.Write();
    Saver().Save();
  }

  static RankProgressBar& Bar() { return *Hud().RankProgress; }

  Asset<Ranks> ranks;
  FIELDS(ranks)
  Rank _rank;
};
static const NamedComponent<CountForRank> countForRank("Rewards.CountForRank");

/// Once for each level, whatever the progress.
class RankUp final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    Rank rank;
    rank.Load();
    if (IsLevel(LevelFlags::Tutorial) || !rank.IsFull()) co_return;

    // The gems are booked at once, and counted on the screen when they land.
    Rank{rank.number + 1, 0}.Write();
    Saver().Clear<int>(SaverKeys::CollectedGems);
    Purse::Add(Currency::Gems, gems, ranks->income);
    std::optional<Purse::Flying> unseen(std::in_place, Currency::Gems, gems);

    auto& screen = UIMain::Get().GetWindow<RankUpScreen>();
    Sound::PlaySound(SoundType::RankUp);
    Haptics::Play(HapticType::Success);
    ShowUntil(screen, t);
    // The local rank still holds the old number, as the write above used a temporary; hence the +
    // 1.
    screen.SetRankData(ranks->At(rank.number + 1).picture, ranks->NameOf(rank.number + 1), gems);
    co_await screen.Show().WaitForEnd(t);
    screen.AnimateShowRank();
    co_await UIHelper::AsyncWaitForClick(t, *screen.ClaimButton);
    Sound::PlaySound(SoundType::GetGems);
    ShowInLoop(Counters().GemCounter());
    screen.AnimateMoveGems(gems, Counters().Token()).Forget();
    // From here the counter may show the gems, which are on their way.
    unseen.reset();
  }

  static constexpr int gems = 10;
  Asset<Ranks> ranks;
  FIELDS(ranks)
};
static const NamedComponent<RankUp> rankUp("Rewards.RankUp");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
