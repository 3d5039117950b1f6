/*
 * Runs the visit that follows a level: the dish is presented, a thing is chosen if none is under
 * way, and bands are stretched over it until it is full and bursts, or until the player declines
 * more bands. Play drives these steps in order on the stage that Enter picks, and ends with Exit.
 * ChallengeProgress holds the counts, while the colors of the stretched bands are saved here. A
 * null _crowd means the plain stage, and the steps test it for that.
 */
#include "older/challenge/challenge.h"

#include "band_challenge/stage/hint.h"
#include "band_challenge/visit/request.h"
#include "band_challenge/visit/selection.h"
#include "engine/core/at_end.h"
#include "older/challenge/sweep.h"
#include "older/data/counters.h"
#include "older/data/options.h"
#include "older/music.h"
#include "older/screens/thing_shop.h"
#include "services/progress/purse.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"

namespace Vadirivu::Older {

using RubberChallenge::Item, RubberChallenge::Rubber, RubberChallenge::Visit::OfferKind,
    RubberChallenge::Visit::phase, RubberChallenge::Visit::Selection;

constexpr const char* colorsKey = "CHALLENGE_ITEM_RUBBERS_COLORS";  // a digit for each band on the thing

void Challenge::Init(std::vector<int> bandsOfLevels, int again) {
  // Comes first, as the other methods use _progress without checking it.
  _progress = std::make_unique<ChallengeProgress>(catalogue->things, std::move(bandsOfLevels), again);
  outOfTurn->Init();
  head->Init();
  stage->Init();
  crowdStage->Init();
  stage->snapsFrom = crowdStage->snapsFrom = 0.35f;
  crowd->Init();
}

void Challenge::BeginLevel(int number, bool isWide) {
  _sweeps = isWide && !Options::Crowd.Get();
  // The second argument is true only if the player will neither sweep nor meet a crowd.
  _progress->BeginLevel(number, !_sweeps && !Options::Crowd.Get());
}

RubberChallenge::Stack& Challenge::ShowDish(int collected) {
  stage->StandBelowBoard(Stage::boardSurface, false);
  auto& dish = *stage->stack;
  dish.SetRubberCount(_progress->Carried() + collected);
  constexpr float rise = 2.4f;  // from below the screen, but not as high as where the board makes room for it
  // The dish is put 3.0 lower and then rises by 2.4, so it comes to rest 0.6 below where it stood.
  dish.Root().SetLocalPosition(dish.Root().LocalPosition() - Vector3(0, 0.6f + rise, 0));
  dish.Root().SetLocalScale(0.8f);
  Engine::LocalMoveBy(dish.Root(), {0, rise, 0}, 0.5f).SetEase(Engine::Ease::OutBack);
  return dish;
}
void Challenge::HideDish() {
  stage->Reset();
  stage->ResetScaleAndPosition();
}

void Challenge::Gather(const Engine::Bounds& board, int level, bool isInRow) {
  // The former crowd and its thing go first, even if no crowd comes this time, so nothing of an
  // earlier level stays below the board.
  crowd->Leave();
  if (_waiting) _waiting->Object().Destroy();
  if (isInRow || !Options::Crowd.Get()) return;
  crowd->Surround(board);
  auto& item = CreateItem(_progress->Item(), crowd->Waiting());
  crowd->Gather(item, level == 0);
  crowd->LookAtAll(CameraRig());
  _waiting = item;
}
Task<> Challenge::Invite(CancellationToken token) {
  if (_waiting) co_await crowd->Invite(CameraRig(), token);
}

Task<Challenge::Outcome> Challenge::Play(int level, bool isImmediate, CancellationToken token) {
  _progress->BeginVisit(level, isImmediate);
  CancellationSource visit(token);
  Enter();
  // Made after Enter, since it copies the _stage that Enter has picked. It runs however the visit
  // ends, and cancels the visit's token before Exit, so that tasks nobody awaits, such as the
  // counting of bands, are told to stop before the views are reset.
  Engine::AtEnd exit([this, &visit, stage = _stage] {
    if (!stage) return;  // the whole game is gone
    visit.Cancel();
    Exit();
  });
  screen->Show();
  Sound::PlaySound(SoundType::RedadeShow);
  // Both are read before the steps that change the answers: PresentDish hides the dish again if a
  // thing is still to be chosen, and so does Choose. The dish then counts as missing and is shown
  // afresh below.
  bool isNew = _progress->IsOpen(), hasDish = _stage->stack->IsActive() && !isNew;
  if (_stage->stack->IsActive()) co_await PresentDish(visit.Token());
  if (isNew) co_await Choose(visit.Token());
  co_await ShowThing(level, isNew, visit.Token());
  if (!hasDish) _stage->stack->HideImmediately();
  _stage->stack->Activate();
  _stage->stack->SetRubberCount(_progress->Carried());
  if (!hasDish) _stage->stack->Show();
  co_await _stage->Look(Stage::View::Item, visit.Token());
  _stage->stack->Poof();
  _progress->SetState(ChallengeState::IsStarted);
  if (_progress->CanBurst()) screen->PopupExplodeItText();
  screen->PlaceRubberCounter(false);
  screen->CountRubbers(Thing(), visit.Token()).Forget();

  bool forGems = ChallengeProgress::SellsForGems();
  Look more{.kind = forGems ? OfferKind::GemsForAd : OfferKind::RubbersForAd,
            .film = forGems ? "ad_rewarded_rubberchallengeaddgems" : "ad_rewarded_rubberchallengeaddrubbers",
            .later = 0,
            .leadsToFilm = true};
  // Each round ends with a full thing or with no bands left. Only in the second case is the offer
  // made; whoever declines it leaves the thing unfinished, and whoever takes it stretches on.
  for (;;) {
    co_await Stretch(visit.Token());
    if (_progress->IsFull()) break;
    if (!co_await PlayOffer(more, offer, screen, visit.Token())) {
      _progress->SetState(ChallengeState::NotStarted);
      co_return Outcome::Later;
    }
    // Only the difference goes onto the dish: with 25 carried and 5 still lying free, 20 are
    // added.
    _stage->stack->AddRubber(_progress->Carried() - _stage->FreeRubbersCount());
    _progress->SetState(ChallengeState::IsStarted);
  }
  co_await Crush(visit.Token());
  co_return Outcome::Burst;
}

void Challenge::Enter() {
  _stage = Options::Crowd.Get() ? crowdStage : stage;
  _crowd = Options::Crowd.Get() ? crowd : Ref<Crowd>();
  ChangeMusic(_crowd ? Music::Crowd : Music::Challenge);
  // ShowDish uses the plain stage even when a crowd will come, so its dish is put away here and
  // the crowd's dish takes over the colors.
  if (_crowd && stage->IsActive()) {  // it has a dish of its own
    HideDish();
    crowdStage->stack->TakeColors(*stage->stack);
  }
  auto& board = CameraRig().bounds->bounds;
  // Still active only on the plain stage after ShowDish. It is then not placed anew, as the dish
  // would lose the spot it jumps from.
  if (_stage->IsActive()) {  // the dish jumps from below the board
    _stage->FillView();
  } else {
    _stage->UpdateScaleAndPosition(_crowd ? _crowd->Surround(board) : board);
    _stage->stack->HideImmediately();
  }
  _stage->Activate();
  for (auto& prop : SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>().background->props)
    prop->main->Hide();
}

/// With a hop to the middle, and a bang.
Task<> Challenge::PresentDish(CancellationToken token) {
  auto& dish = *_stage->stack;
  Sound::PlaySound(SoundType::StackJump);
  constexpr float seconds = 0.3f;
  Vector3 from = dish.Root().LocalPosition(), to(-1, -0.4f, 0);
  auto hop = Engine::Sequence::New();
  // The first 0.21 seconds lead to the midpoint, moved by -2 along x: from (0,-3,0) that is
  // (-2.5,-1.7,0). Meanwhile the dish grows from the 0.8 of ShowDish to full size. The last 0.09
  // seconds bring it to its place.
  hop.Append(Engine::LocalMoveTo(dish.Root(), (from + to) / 2.f - Vector3(2, 0, 0), 0.7f * seconds)
                 .SetEase(Engine::Ease::InSine));
  hop.Join(Engine::ScaleTo(dish.Root(), 1, 0.7f * seconds));
  hop.Append(Engine::LocalMoveTo(dish.Root(), to, 0.3f * seconds).SetEase(Engine::Ease::Linear));
  sparks->Play();
  co_await hop.WaitForEnd(token);
  sparks->Stop();
  dish.Poof();
  dish.Bounce();
  dish.ThrowRubbersUp(0.7f);
  Haptics::Play(HapticType::MediumImpact);
  co_await Delay(0.45f, token);
  if (_progress->IsOpen()) co_return co_await dish.Hide().WaitForEnd(token);
  dish.Show();
  co_await Delay(0.15f, token);
}

void Challenge::Exit() {
  phase = "none";
  ChangeMusic(Music::Board);
  screen->RubberCounter->HideImmediatelySafe();
  screen->Hide();
  for (View* view : std::initializer_list<View*>{&*scroll, &*offer, &*head}) view->HideImmediatelySafe();
  if (_crowd) _crowd->Leave();
  _stage->Reset();
  _stage->ResetScaleAndPosition();
}

Item& Challenge::CreateItem(int index, SceneObject& parent) const {
  // An index beyond the list throws here instead of reading past its end.
  auto& item = items.at(static_cast<std::size_t>(index)).Clone(parent);
  item.SetID(index);
  item.landing = HapticType::HeavyImpact;
  return item;
}

/// All things in a row: the next new one can be taken. Those that have burst are ticked off, and come again for a film.
Task<> Challenge::Choose(CancellationToken token) {
  LineUp(*_stage->itemSelector);
  _stage->stack->HideImmediately();
  co_await _stage->Look(Stage::View::Item, token);

  CancellationSource choosing(token);
  // Tied to the token, so that the button and the awning also go when the visit is broken off in
  // the middle of choosing.
  choosing.Token().OnCancel([more = outOfTurn, awning = head] { HideAll(*more, *awning); });
  head->Show();
  // What is on sale costs about all that one has: nobody shall lose what he has saved by one touch.
  constexpr int poor = 40;
  // With 40 gems the button is shown, with 41 it isn't.
  if (Gems().Get() <= poor) outOfTurn->Show();
  using Offer = Selection::Offer;
  Selection selection(
      *_stage, *scroll, "ad_rewarded_rubberchallengetitem",
      [this](int item) {
        auto state = _progress->StateOf(item);
        // A locked thing is the one that can be taken for nothing, a crashed one costs a film, and
        // any other state can't be taken yet.
        return state == ItemState::Locked    ? Offer::Free
               : state == ItemState::Crashed ? Offer::ForFilm
                                             : Offer::NotYet;
      },
      choosing.Token());
  // A negative item means that nothing in the row was taken, and the shop opens. If the shop
  // returns false, the row waits again. If it returns true, nothing is recorded here, so the
  // choice must already be in the progress that was handed to it.
  for (bool isAgain = false, isChosen = false; !isChosen;) {
    int item = co_await selection.Take(choosing.Token(), outOfTurn);
    isChosen = item >= 0;
    if (isChosen)
      _progress->Choose(item);
    else
      isChosen = co_await UIMain::Get().GetWindow<ThingShop>().Play(
          *catalogue, *_progress, std::exchange(isAgain, true), choosing.Token());
  }
}

void Challenge::LineUp(RubberChallenge::ItemSelector& selector) {
  if (_crowd) _crowd->SetShown(false);
  if (_waiting) _waiting->Object().Destroy();
  // The row is built once for each stage and used again as long as its selector keeps the things.
  // The crowd is given them only when they are made.
  if (selector.Items().empty())
    for (int i = 0; i < static_cast<int>(items.size()); ++i) {
      auto& item = CreateItem(i, _stage->Object());
      selector.AddItem(item);
      if (_crowd) _crowd->Hold(item);
    }
  selector.Activate();
  selector.home = static_cast<float>(_progress->Item());
  selector.SetPositionImmediatly(selector.home);
}

Task<> Challenge::ShowThing(int level, bool isNew, CancellationToken token) {
  if (_waiting) _waiting->Object().Destroy();
  auto& item = CreateItem(_progress->Item(), _stage->Object());
  // Takes the number of bands already stretched, so that a thing left unfinished goes on where it
  // was.
  _stage->SetItem(item, _progress->Need(), _progress->OnItem());
  auto colors = Saver().Deserialize<std::string>(colorsKey);
  // The digits go to the bands in order: "203" gives the first three the skins 2, 0 and 3. Bands
  // beyond the end of the text keep the skin they have.
  for (std::size_t i = 0; auto* band : item.Object().All<Rubber>())
    if (i < colors.size()) band->SetSkin(static_cast<RubberChallenge::CollectionType>(colors[i++] - '0'));
  glitter->Object().transform.SetPosition(item.Root().Position() - Vector3(1.5f, 0, 0));
  glitter->Play();
  if (!_crowd) co_return;
  _crowd->Gather(item, level == 0);
  if (!isNew) co_await _crowd->Greet(CameraRig(), token);
}

/// Ends when the thing is full, or when no band is left and all have landed.
Task<> Challenge::Stretch(CancellationToken token) {
  // Declared before pass, and so destroyed after it, because the callback for each frame holds a
  // reference to it.
  auto sweep = MakeSweep(*_stage);
  auto& input = _sweeps ? *sweep : _stage->Input();
  CancellationSource pass(token);
  Thing().OnStartAddRubber.Subscribe(pass.Token(), [this](Rubber& band) {
    auto colors = Saver().Deserialize<std::string>(colorsKey);
    // Must come before the progress counts this band, so that its digit lands at its own index.
    // With 3 on the thing, "12" is filled up to "120", and a band of collection 4 makes it "1204".
    // With none on it, the digits of the former thing are cut off. Each collection must fit in one
    // digit.
    colors.resize(static_cast<std::size_t>(_progress->OnItem()), '0');
    Saver().Serialize(colors + std::to_string(static_cast<int>(band.GetCollection())), colorsKey);
    _progress->Stretch(1);
    if (!_progress->IsFull()) screen->Praise(0.5f, 5);
    if (_crowd && _progress->OnItem() % 5 == 0) _crowd->ShowFaces(false);
  });
  if (_crowd) _crowd->Fear();
  phase = "stretch";
  float patience =
      _progress->Crashes() == 0 ? 1.2f : 4;  // at his first thing the player doesn't know what to do
  RubberChallenge::ShowHowToStretch(_stage, UIMain::Get().GetWindow<TutorialHands>(), {}, patience,
                                    pass.Token())
      .Forget();
  input.SetUse(RubberChallenge::InputManager::Use::Stretch);
  Engine::EachFrame(Phase::PreUpdate, pass.Token(),
                    [&sweep] { sweep->Update(Engine::FrameLoop::Get().Delta()); });
  co_await WaitUntil([this] { return _progress->IsFull() || _progress->Carried() == 0; }, token);
  // Input stops before the wait for the landing, so that no further band is drawn while the last
  // ones are in the air.
  input.SetUse(RubberChallenge::InputManager::Use::Nothing);
  co_await WaitUntil([this] { return Thing().IsReached(); }, token);
}

void Challenge::GiveGems() {
  // Booked before the reward is counted, so that counting can't change the amount that is paid.
  Purse::Book(Currency::Gems, _progress->OfferedGems());
  _progress->CountReward();
}

/// It has burst and is saved before anybody sees it.
Task<> Challenge::Crush(CancellationToken token) {
  // Comes before the first wait: if the token ends during the show, the burst has already been
  // counted and announced.
  _progress->Burst();
  HasBurst.Raise();
  co_await _stage->Burst(HapticType::Failure, token);  // as rough as the bang
  if (_crowd) _crowd->Burst();
  if (_progress->Carried() == 0) _stage->stack->ThrowRubbersOut();  // some players keep them
  co_await _stage->PlaySlowmotion(token);
  if (_crowd) co_await Delay(0.6f, token);  // the player should see how the crowd reacts
  Sound::PlaySound(SoundType::Congrats);
  screen->Commendable->Show();
  co_await Delay(1.2f, token);
}

static const NamedComponent<Challenge> challenge("Older.Challenge");

}  // namespace Vadirivu::Older
