/*
 * Builds a list of level views around the last unlocked level and runs it as a menu. Processor
 * opens the view and hands the level number to LevelMapProcessor, which rebuilds the list, scrolls
 * to that level and sizes everything by its height on the screen; a scroll movement sizes it
 * again. Play starts the loops beside the list, waits until one of them ends, then saves and shows
 * the splash. Close ends what still runs and hides the list.
 */
#include "map/menu.h"
#include "map/signs.h"
#include "services/progress/converter.h"
#include "services/saving/saver_keys.h"
#include "services/sound/sounds.h"
#include "ui/screens/level_map.h"

// A list of the levels in place of the map.

namespace Vadirivu::Sprocklet::Game::AsyncLoop::LevelMenuV2 {

using UI::SubElements::LevelMap::LevelMapElementView, UI::SubElements::LevelMap::LevelMapView;

struct Settings {
  int levelsBeforeCurrentTakeCount = 0,
      levelsAfterCurrentTakeCount = 1;  // the current one is among the latter
  // At the upper and the lower end of the screen: what is further away is smaller.
  float minSize = 1, maxSize = 1, connectorThicknessMin = 10, connectorThicknessMax = 10;
  Vector2 leftPivotRange{0.5f}, rightPivotRange{0.5f};  // where even and odd levels stand, by chance
  Color connectorUnlockColor, connectorLockColor;
  Asset<LevelMenu::SignSettings> signs;
  ID start, menu, shop;  // as of the map
  FIELDS(levelsBeforeCurrentTakeCount, levelsAfterCurrentTakeCount, minSize, maxSize, connectorThicknessMin,
         connectorThicknessMax, leftPivotRange, rightPivotRange, connectorUnlockColor, connectorLockColor,
         signs, start, menu, shop)
};

/// Fills the list on the screen.
class LevelMapProcessor {
 public:
  // Both are kept by reference and must outlive this object.
  LevelMapProcessor(const LevelMapView& view, const Settings& settings) : _view(view), _settings(settings) {}

  void SetupLevels(int current) {
    for (auto& level : _levels) level.view->Object().Destroy();
    for (auto& level : _levels) level.line->Object().Destroy();
    _levels.clear();
    // Numbers begin at 1 and the upper bound is exclusive. With current 12, 3 before and 5 after,
    // levels 9 to 16 are made; with current 2 it is 1 to 6.
    int first = std::max(1, current - _settings.levelsBeforeCurrentTakeCount);
    for (int number = first; number < current + _settings.levelsAfterCurrentTakeCount; ++number)
      _levels.push_back({number, MakeLevel(number, current)});
    // A line needs the views at both its ends, so the lines wait for a second pass. The last level
    // gets none.
    for (std::size_t i = 0; i + 1 < _levels.size(); ++i) _levels[i].line = MakeLine(i, current);
    // The order matters: the scroll position is computed from the heights of the arranged views,
    // and the sizes depend on where the scroll then stands. Refresh is called here as well because
    // a short list is not scrolled at all.
    Engine::ArrangeNow(_view.ScrollRect().Object());
    MoveScrollToCurrentLevel(current);
    Refresh();
  }

  /// Levels higher up on the screen are further away.
  void Refresh() const {
    // Height 0 gives the maximum and 1 the minimum. With sizes from 0.6 to 1, a level halfway up
    // gets 0.8.
    for (auto& level : _levels) {
      float height = _view.GetNormalizedPositionY(level.view->Object().transform.Position().y);
      level.view->SetSize(glm::mix(_settings.maxSize, _settings.minSize, height));
      level.line->thickness =
          glm::mix(_settings.connectorThicknessMax, _settings.connectorThicknessMin, height);
    }
  }

 private:
  struct Level {
    int number;
    Ref<LevelMapElementView> view;
    Ref<Engine::Line> line;  // to the next one
  };

  LevelMapElementView& MakeLevel(int number, int current) const {
    auto& level = _view.CreateLevelView();
    level.SetLevelNumber(number);
    number > current ? level.Lock() : level.Unlock();
    bool isEven = number % 2 == 0;
    auto& range = isEven ? _settings.leftPivotRange : _settings.rightPivotRange;
    // Drawn anew at each rebuild, so a level may stand elsewhere the next time.
    level.SetPivotX(Random::Get().Float(range.x, range.y));

    auto signs = LevelMenu::SignsOf(number, *_settings.signs, false);
    // Taken out before the test for emptiness below, so a level with no other sign keeps its signs
    // switched off.
    std::erase(signs.mechanics, _settings.signs->puzzleSkinId);
    level.signs->ResetSigns();
    for (auto* ids : {&signs.mechanics, &signs.rewards})
      for (int id : *ids) level.signs->SetSign(id);
    level.signs->Activate(!signs.mechanics.empty() || !signs.rewards.empty());
    isEven ? level.signs->SetPivotLeft() : level.signs->SetPivotRight();
    return level;
  }
  Engine::Line& MakeLine(std::size_t i, int current) const {
    auto& line =
        _view.CreateLevelsConnector(_levels[i].view->ConnectPoint(), _levels[i + 1].view->ConnectPoint());
    // The name counts places in the list, not level numbers.
    line.Object().SetName(fmt::format("level_connector_{}_{}", i + 1, i + 2));
    // With current 12, the line from 11 to 12 is unlocked and the one from 12 to 13 is locked.
    line.color = _levels[i].number < current ? _settings.connectorUnlockColor : _settings.connectorLockColor;
    return line;
  }

  /// It stands where the first one does at the lower end of the list: over the buttons.
  void MoveScrollToCurrentLevel(int current) const {
    auto heightOf = [](const Level& level) { return level.view->Object().transform.LocalPosition().y; };
    auto& scroll = _view.ScrollRect();
    // The part of the list that does not fit. At zero or less nothing is scrolled, which also
    // keeps zero out of the division. If 600 are hidden, a level 300 above the first gives 0.5,
    // and one 900 above is capped at 1.
    float hidden = scroll.content->Height() - scroll.Object().Get<Engine::Rectangle>().Height();
    for (auto& level : _levels)
      if (level.number == current && hidden > 0)
        scroll.SetPosition({0, std::min((heightOf(level) - heightOf(_levels.front())) / hidden, 1.f)});
  }

  const LevelMapView& _view;
  const Settings& _settings;
  std::vector<Level> _levels;
};

/// Shows the list until the player wants to play. If he chooses something on another screen, that is played.
class Processor final : public LevelMenuLoop {
  Task<> OnBeforeLoop(AsyncTokenEXT) override {
    _level = PlayerProgress().LastUnlockedLevelNumber;
    auto& view = *Screen().LevelMap;
    if (!_list) _list = std::make_unique<LevelMapProcessor>(view, *settings);
    view.Object().SetActive(true);
    // Close cancels this source, so each opening needs a fresh token for its subscription.
    _open.Restart();
    view.ScrollRect().Moved.Subscribe(_open.Token(), [this](Vector2) { _list->Refresh(); });
    _list->SetupLevels(_level);
    co_return;
  }
  // Leave calls this after a finished loop and after an error in Play, so some of these loops may
  // have ended already.
  void Close() override {
    _open.Cancel();
    for (int id : {settings->start, settings->menu, settings->shop}) Find(id).Fail();
    Screen().LevelMap->Object().SetActive(false);
    HideInLoop(Splash());
  }

  Task<> Play(CancellationToken token) override {
    if (_level < 1) co_return;
    Screen().SetSelectedLevel(_level);
    std::vector<Task<>> ways;
    ways.push_back(RunLoop(settings->start));
    if (Find(settings->menu).GetID() != -1) ways.push_back(RunLoop(settings->menu));
    // It reads CurrentLevelNumber to decide about the shop, so the new number is set further down.
    // The loops started above already run meanwhile.
    co_await OpenShopIfNeeded(settings->shop, token);
    // Once the number is saved, IsNew is false for this level and the sound is not repeated.
    if (IsNew(_level)) {
      Sound::PlaySound(SoundType::LevelMenuNewLevel);
      Saver().Serialize(_level, SaverKeys::LastAnimatedUnlockedLevel);
    }
    PlayerProgress().CurrentLevelNumber.Set(_level);
    co_await WhenAny(std::move(ways), token);
    PlayerProgress().Save();
    co_await Splash().Show().WaitForEnd(token);
    // IsNew is false as long as this is true; clearing it lets the next level count as new.
    Saver().Serialize(false, SaverKeys::PassedLevelIsChallenge);
    Saver().Save();
  }

  Asset<Settings> settings;
  FIELDS(settings)

  std::unique_ptr<LevelMapProcessor> _list;
  CancellationSource _open{Token()};
  int _level = 1;
};
static const NamedComponent<Processor> loop("Map.Menu.V2");

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop::LevelMenuV2
