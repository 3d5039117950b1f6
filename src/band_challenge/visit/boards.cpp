#include "band_challenge/blocks/board.h"
#include "band_challenge/visit/request.h"
#include "band_challenge/visit/visit.h"
#include "engine/core/at_end.h"
#include "engine/input/input.h"
#include "services/progress/game_data.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"
#include "stage/camera/camera.h"

// The player bursts coloured blocks, and each becomes a band that flies on to the thing. The bands won by a
// turn are saved together with the new board, before anything flies.

namespace Vadirivu::RubberChallenge::Visit {

using ColorBlocks::AreaModel, ColorBlocks::Board, ColorBlocks::BlocksState, ColorBlocks::GameState;

class OnBoard : public VisitBase {
 protected:
  Choice<Board> board;
  FIELDS_OF(VisitBase, board)

  void OnInit() override { board.Init(); }
  bool IsShown(int level) const override {
    return VisitBase::IsShown(level) &&
           !Has(VodavaVozazu::GameData::LevelFlags, Sprackle::LevelFlags::NeonRubbers);
  }

  virtual bool Earns(const AreaModel::Block& block) = 0;
  virtual bool IsOver() const = 0;
  virtual bool IsDone() const = 0;
  virtual void BeforePass() {}
  /// While a band waits for its turn to fly.
  virtual bool DriftsOff() const { return false; }
  virtual Vector3 RestingTurn() const { return {-21, 0, 90}; }
  bool HasBoard() const override { return true; }
  bool IsPlayable() const override {
    auto* touched = board->View().Object().TryGet<Engine::Graphic>();
    return VisitBase::IsPlayable() && touched && touched->takesTouches;
  }

  Task<> Come(CancellationToken token) override {
    Stage().stack->Deactivate();
    co_await Stage().Look(Gameplay::View::Board, token);
  }

  void Begin() override {
    _flying = 0;
    _isTold = false;
    _visit.Restart();
    auto until = _visit.Token();
    board->OnDestroyBlock.Subscribe(until, [this](auto& block) {
      ResetIdle();
      Thing().StopJump();
      if (!Earns(block)) return;
      ++_flying;
      Fly(block, _visit.Token()).Forget();
    });
    board->OnTurned.Subscribe(until, [this] {
      Progress().ColorBlocksState = board->Model().GetState();
      Refresh();
      Progress().Save();
    });
  }
  void End() override {
    _visit.Restart();
    board->SetActiveInput(false);
    board->View().Hide();
    _flying = 0;
  }
  /// The first pass that can be played says what is to be done.
  Task<> ShowItem(CancellationToken) override { co_return; }

  Task<Outcome> PlayPass(CancellationToken pass) override {
    phase = "board";
    BeforePass();
    auto& area = board->View();
    area.SetActiveShading(false);
    area.Show();
    Stage().Look(Gameplay::View::Board, pass).Forget();
    board->SetActiveInput(true);
    ShowHow(pass).Forget();
    if (HopsWhenIdle()) HintWhenIdle(5, 5, pass).Forget();
    if (IsOver())  // whoever comes back to a lost board sees it before the offer covers it
      co_await Delay(1.2f, pass);
    else if (!std::exchange(_isTold, true))
      Screen().PopupExplodeItText();
    co_await WaitUntil([this] { return IsOver(); }, pass);
    board->SetActiveInput(false);
    Refresh();
    if (board->State() == GameState::Win && !IsDone()) {  // cleared: the next one is free
      Progress().ColorBlocksState = {};
      co_return Outcome::Again;
    }
    co_return IsDone() ? Outcome::Ready : Outcome::Out;
  }

  /// From those that the player carries.
  void Bring(int count) {
    if (count < 1) return;
    Progress().StackCount.Set(Progress().StackCount - count);
    _flying += count;
    Refresh();
    BringOneByOne(count, _visit.Token()).Forget();
  }

  CancellationToken VisitToken() const { return _visit.Token(); }
  /// With those that still fly.
  int Earned() const { return Thing().RubbersCount() + _flying; }

  Task<> Land(CancellationToken token) {
    co_await WaitUntil([this] { return _flying == 0; }, token);
    Refresh();
  }
  Task<> BeforeOffer(CancellationToken token) override {
    co_await WaitUntil([this] { return !board->IsTurning(); }, token);  // the player sees what is left
    co_await Land(token);
    co_await WaitUntil([] { return Thing().IsReached(); }, token);
    board->View().SetActiveShading(true);
  }
  Task<> BeforeCrush(CancellationToken token) override {
    co_await Land(token);
    co_await board->View().Hide().WaitForEnd(token);
    board->StopGame();
    co_await Stage().Look(Gameplay::View::Item, token);
  }

  /// In the save, bands that still fly are already on the thing.
  void Refresh() override {
    int on = Earned();
    if (Stage().HasItem() && Progress().ItemIndex >= 0 && on != Progress().ItemAbsoluteProgress) {
      Progress().ItemAbsoluteProgress = on;
      Progress().Save();
    }
  }

  /// A player who doesn't burst anything for a while is shown a possible move.
  virtual Task<> ShowHow(CancellationToken pass) {
    using namespace Tornquil::RemoteConfig;
    float delay = RemoteConfig::GetConfig<RubberChallengeConfig>().RubberChallengeTutorialDisplayDelay;
    ResetIdle();
    double chosen = -1, hinted = 0;
    auto isIdle = [&] { return Engine::FrameLoop::Get().Now() > std::max(IdleSince(), hinted) + delay; };
    std::vector<int> group;
    for (;;) {
      co_await WaitUntil(isIdle, pass);
      if (chosen < IdleSince()) {  // else the same ones again
        auto groups = board->Model().FindGroups();
        if (groups.empty()) co_return;
        group.clear();
        for (auto& block : Random::Get().Pick(groups)) group.push_back(block.ID);
        chosen = Engine::FrameLoop::Get().Now();
      }
      for (int id : group) {
        if (auto* block = board->View().TryGetBlockView(id)) block->Beckon();
        co_await Delay(0.05f, pass);
      }
      hinted = Engine::FrameLoop::Get().Now();
    }
  }

 private:
  Task<> BringOneByOne(int count, CancellationToken token) {
    for (; count > 0; --count) {
      auto& rubber = Rubber::Source().Clone(Stage().Object());
      rubber.SetRandomSkin();
      rubber.Root().SetPosition(board->View().RubberOutPoint(count % 2 == 0));
      rubber.Root().SetLocalScale(0);  // it grows on its way
      --_flying;
      Thing().AddRubber(rubber);
      co_await Delay(0.12f, token);
    }
  }

  /// One after the other they leave the board at its edge, and slip over the thing.
  Task<> Fly(AreaModel::Block block, CancellationToken token) {
    auto land = [this, isFlying = true]() mutable {
      if (std::exchange(isFlying, false)) _flying = std::max(_flying - 1, 0);
    };
    Engine::AtEnd landing([&land] { land(); });
    auto& camera = MainCamera();
    auto& rubber = Rubber::Source().Clone(Stage().Object());
    Ref<Rubber> band = rubber;
    Engine::AtEnd drop([&band] {
      if (band) band->Object().Destroy();
    });
    rubber.SetSkin(static_cast<CollectionType>(block.Color));

    auto& root = rubber.Root();
    auto* view = board->View().TryGetBlockView(block.ID);
    auto from = view ? view->View().Position() : board->View().RubberOutPoint(true);
    root.SetPosition(from + Engine::Normalized(camera.Position() - from) * 0.2f);
    root.SetLocalEuler(RestingTurn());
    root.SetLocalScale(0);
    float size = 0.32f / Stage().Object().transform.Scale().x;  // smaller than a block, which is nearer
    auto wait = Engine::Sequence::New();
    wait.Append(Engine::ScaleTo(root, size, 0.25f).SetEase(Engine::Ease::OutBack));
    if (DriftsOff()) {
      auto away = Engine::Normalized(root.Position() - Thing().Root().Position()) * 0.3f;
      wait.Insert(0, Engine::MoveBy(root, away, 1.5f).SetEase(Engine::Ease::OutQuart));
      wait.Insert(0, Engine::LocalRotateBy(root, {360, 360, 360}, 1.5f).SetEase(Engine::Ease::OutQuart));
    }
    rubber.Play(wait);

    auto& clock = Engine::FrameLoop::Get();
    _launch = std::max(_launch, clock.Now()) + 0.15;
    co_await WaitUntil([&clock, launch = _launch] { return clock.Now() >= launch; }, token);

    auto target = Stage().StartRubberPosition() - Vector3(0, 0.8f, 0) * Stage().Object().transform.Scale();
    bool isLeft = root.Position().z > board->View().Middle().z;
    auto out = board->View().RubberOutPoint(isLeft);
    auto fly = Engine::Sequence::New();
    fly.Append(Engine::FollowPath(root, {out, target}, 0.8f, Engine::PathKind::Straight)
                   .SetEase(Engine::Ease::InQuad));
    fly.Join(Engine::TurnTo(root, {360, 360, 360}, 0.8f).SetEase(Engine::Ease::InOutSine));
    fly.Join(Engine::ScaleTo(root, 1, 0.8f).SetEase(Engine::Ease::InQuad));
    fly.Insert(0.64f, Engine::TweenFrom(0, 1, 0.16f, [&rubber](float stretch) {
                        rubber.SetStretch(stretch);
                      }).SetEase(Engine::Ease::InOutSine));
    rubber.Play(fly);
    co_await fly.WaitForEnd(token);

    band = {};  // it belongs to the thing now, and counts there
    land();
    co_await Thing().AsyncAddRubber(rubber);
  }

  int _flying = 0;
  bool _isTold = false;
  double _launch = 0;
  CancellationSource _visit{Token()};
};

/// Until no two of a colour touch any more.
class OnDefaultBoard final : public OnBoard {
  bool Earns(const AreaModel::Block&) override { return !Thing().IsReadyToCrush(); }
  bool IsOver() const override { return board->State() != GameState::InProgress || IsDone(); }
  bool IsDone() const override { return Earned() >= Thing().RubbersNeed(); }

  void BeforePass() override {
    // With so few to spare it matters which ones burst first; who doesn't mind still wins more often than not.
    constexpr int spare = 9;
    board->StartGame(Progress().ColorBlocksState, Thing().RubbersNeed() + spare);
    Progress().ColorBlocksState = board->Model().GetState();
    Progress().Save();
  }
  /// The bands that he has got slip over the thing, and a new board brings more.
  void AfterOffer(bool isAccepted) override {
    Progress().ColorBlocksState = {};
    if (isAccepted) Bring(std::min(_offeredRubbers, Thing().RubbersNeed() - Earned()));
  }
};
static const NamedComponent<OnDefaultBoard> onDefaultBoard("BandChallenge.VisitDefaultBoard");

/// Until the goal is reached, or all turns are used.
class OnLinearBoard final : public OnBoard {
  bool ShowsCarried() const override { return !CountsOnlyByHand(); }
  UniversalCounter& CarriedCounter() const override { return *carriedCounter; }
  bool ShowsCount() const override { return false; }
  bool AsksForGoal() const override { return true; }
  bool HopsWhenIdle() const override { return false; }
  bool DriftsOff() const override { return true; }
  Vector3 RestingTurn() const override { return {0, 0, 75}; }
  bool Earns(const AreaModel::Block& block) override {
    if (!Progress().Conditions.TryClampDifferentRubbers(block.Color, 1)) return false;
    conditions->UpdateConditions(Progress().Conditions);
    return true;
  }
  bool IsOver() const override { return IsDone() || Progress().TurnsCount < 1; }
  bool IsDone() const override { return Progress().Conditions.AllRubbersIsCollected(); }

  void Begin() override {
    OnBoard::Begin();
    // What another kind of visit has put on the thing counts, too: then any bands will do for the rest.
    int on = Thing().RubbersCount(), target = on + Progress().Conditions.GetAllRubbersCount();
    if (target > std::max(Progress().TargetRubbersCount, Progress().ItemCapacity)) {
      target = std::max(Progress().ItemCapacity, on + 1);
      Progress().Conditions.Rubbers = {{-1, target - on}};
    }
    Progress().TargetRubbersCount = target;
    Thing().SetRubbersNeedCount(Progress().TargetRubbersCount);
    board->OnStartTurn.Subscribe(VisitToken(), [this] {
      --Progress().TurnsCount;
      if (IsNew()) Saver().Serialize(1, SaverKeys::ChainTutorialAffectCount);  // the turn saves it
      movesCounter->SetupStart(Progress().TurnsCount);
    });
    counters->Init();
    movesCounter->Init();
    movesCounter->SetupShowMax(false).SetupMax(-1).ShowImmediately();
    carriedCounter->Init();
    carriedCounter->SetupShowMax(false).SetupMax(-1).SetupStartImmediately(Progress().StackCount);
    conditions->UpdateConditions(Progress().Conditions, false);
    auto saved = Progress().ColorBlocksState;
    if (saved.IsEmpty() && IsNew()) saved = FirstBoard();
    board->StartGame(saved);
    Progress().ColorBlocksState = board->Model().GetState();
    Progress().Save();
  }
  void End() override {
    OnBoard::End();
    HideInLoop(*counters);
  }
  Task<> BeforeOffer(CancellationToken token) override {
    co_await OnBoard::BeforeOffer(token);
    HideInLoop(*counters);  // the offer shows what is missing
  }
  Task<> BeforeCrush(CancellationToken token) override {
    HideInLoop(*counters);
    return OnBoard::BeforeCrush(token);
  }
  void BeforePass() override {
    ShowInLoop(*counters);
    movesCounter->SetupStartImmediately(Progress().TurnsCount);
    _bounce.Complete();
    Engine::Sequence bounce = Engine::Sequence::New();
    bounce.AppendInterval(0.6f).Append(
        Engine::PunchScale(conditions->Object().transform, Vector3(0.08f), 0.5f, 3, 1).SetLoops(3));
    _bounce = bounce;
  }
  void AfterOffer(bool isAccepted) override {
    Progress().TurnsCount = isAccepted ? OfferedTurns() : Progress().Conditions.Turns;
    carriedCounter->SetupStart(Progress().StackCount);
  }
  int OfferedTurns() const override { return 3; }

  /// As it is seen: the first row is the uppermost.
  BlocksState FirstBoard() const {
    BlocksState state;
    for (auto row = firstBoard.rbegin(); row != firstBoard.rend(); ++row) {
      ++state.RowCount, state.ColumnCount = static_cast<int>(row->size());
      for (char color : *row) state.Colors.push_back(color - '0');
    }
    state.Check();
    return state;
  }

  /// Whatever the thing is: players come here after many boards of the other kind.
  static bool IsNew() { return Saver().Deserialize(SaverKeys::ChainTutorialAffectCount, 0) < 1; }

  /// Before the player has drawn any chain, a hand draws the first one.
  Task<> ShowHow(CancellationToken pass) override {
    if (IsNew() && board->Model().GetState() == FirstBoard()) DrawChain(pass).Forget();
    return OnBoard::ShowHow(pass);
  }
  /// It stays through taps. Whoever drags sees the whole board, and the hand again if no chain comes of it.
  Task<> DrawChain(CancellationToken pass) {
    auto isDragging = [] {
      return std::ranges::any_of(Engine::Input::Get().Touches(),
                                 [](auto& touch) { return touch.hasMoved && !touch.IsResting(); });
    };
    for (float patience = 1;; patience = 2) {
      do co_await Delay(patience, pass);
      while (isDragging());
      if (!IsNew()) co_return;
      CancellationSource shown(pass);
      Challenge().hands->Swipe([this] { return board->View().ViewportPoint(chainFrom); },
                               [this] { return board->View().ViewportPoint(chainTo); }, shown.Token(), true);
      co_await WaitUntil([=] { return isDragging() || !IsNew(); }, pass);
    }
  }

  Ref<View> counters;                                  // both of these
  Ref<UniversalCounter> movesCounter, carriedCounter;  // goals have the usual place of the second one
  Ref<ConditionsView> conditions;
  std::vector<std::string> firstBoard;
  FIELDS_OF(OnBoard, counters, movesCounter, carriedCounter, conditions, firstBoard)

  // The chain in the first board.
  static constexpr ColorBlocks::Cell chainFrom{3, 1}, chainTo{3, 5};
  Engine::OwnedTween _bounce{Token()};
};
static const NamedComponent<OnLinearBoard> onLinearBoard("BandChallenge.VisitLinearBoard");

}  // namespace Vadirivu::RubberChallenge::Visit
