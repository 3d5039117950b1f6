/*
 * Runs a screen of tabs in which each page tries out a few widgets, and one button shared by all
 * the pages sets them moving. The screen calls Init on every page once, Go on the open page at
 * each press, and Leave on the old page before the next one is opened. Go gets a token from a
 * source that is restarted with each change of page, so its waits belong to one visit. The pages
 * share the string `outcome`, which they set when a move is through and which scripts read as the
 * fact "gallery".
 */
#include "engine/script/script.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "ui/widgets/announcers.h"
#include "ui/widgets/chests.h"
#include "ui/widgets/commendable_text.h"
#include "ui/widgets/fortune_wheel.h"
#include "ui/widgets/joystick.h"
#include "ui/widgets/ranks.h"
#include "ui/widgets/reward_view.h"
#include "ui/widgets/road.h"
#include "ui/widgets/roulette.h"
#include "ui/widgets/small_views.h"
#include "ui/widgets/tabs.h"
#include "ui/widgets/tutorial_hands.h"

namespace Vadirivu {

/// The widget that moved last, once it has finished. For scripts.
static std::string outcome = "none";
// `outcome` stands above this line, so it is constructed before the fact that reads it and
// destroyed after it.
static const Engine::Script::Fact outcomeFact("gallery", [] { return outcome; });

/// One page of the gallery: its widgets move when the button below is pressed.
class GalleryPage : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  virtual void Init() {}
  virtual Task<> Go(CancellationToken) { co_return; }
  virtual void Leave() {}
};

// Spins to a slot that is chosen beforehand, then shows the reward of that slot.
class WheelPage final : public GalleryPage {
  void Init() override {
    wheel->SetupSlots(rewards);
    wheel->ShowImmediately();
  }
  Task<> Go(CancellationToken token) override {
    auto index = Random::Get().Int(0, static_cast<int>(rewards.size()));
    won->Hide();
    // The wheel is told where to stop before it spins. The same index picks the reward below, so
    // what is shown agrees with the slot under the pointer. It must stay below the size of
    // `rewards`.
    wheel->SetupStopSpinSlotIndex(index);
    wheel->Spin();
    co_await AsyncWaitCall(wheel->OnWheelSpinStop, token);
    auto& info = rewards[static_cast<std::size_t>(index)];
    // Other rewards get an empty title, which clears the "x3" that an earlier win may have left.
    won->SetTitle(info.type == RouletteRewardType::Mult ? fmt::format("x{}", info.mult) : "");
    // Gems and multiplier go into one sum: 50 gems with a mult of 0 show 50, and no gems with a
    // mult of 3 show 30.
    info.type == RouletteRewardType::RubberSkin ? won->SetSkin(info.skin)
                                                : won->SetGems(info.gems + 10 * info.mult);
    won->Show();
    outcome = "wheel";
  }
  Ref<FortuneWheel> wheel;
  Ref<RewardView> won;
  std::vector<FortuneWheelSlotInfo> rewards;
  FIELDS(wheel, won, rewards)
};

/// The first press lets the pointer run, the second one stops it.
class RoulettePage final : public GalleryPage {
  void Init() override {
    roulette->ShowImmediately();
    reward->SetGems(gems).ShowImmediately();
  }
  Task<> Go(CancellationToken token) override {
    if (!roulette->IsRolling()) {
      // The reward goes back to the plain amount, as the last stop left it multiplied. Returning
      // right after Roll lets the screen free the button, which is needed for the second press.
      reward->SetGems(gems);
      roulette->Roll();
      co_return;
    }
    roulette->SetupSlotPassesBeforeStop(Random::Get().Int(5, 11));
    // The wait is made before StopRoll is called, since a stop raised inside that call would come
    // too early for a wait made after it.
    auto stopped = AsyncWaitCall(roulette->OnRouletteStop, token);
    roulette->StopRoll();
    int times = co_await std::move(stopped);
    // The signal brings the multiplier: with 10 gems and a stop at 3, the reward shows 30.
    reward->SetGems(gems * times);
    reward->EnableAttention(1);
    outcome = "roulette";
  }
  Ref<Roulette> roulette;
  Ref<RewardView> reward;
  int gems = 10;
  FIELDS(roulette, reward, gems)
};

// Opens one chest per press and moves one point along the road, with a larger reward each time.
class ChestPage final : public GalleryPage {
  void Init() override {
    chest->ShowImmediately();
    road->Init();
  }
  Task<> Go(CancellationToken token) override {
    // A visible reward means that the last chest still stands open, so it is cleared away and
    // closed before the next one is set up.
    if (reward->IsVisible()) {
      reward->Hide();
      chest->LootRays().Hide();
      road->Chest().HideRaysImmediately();
      // Starts the road again after its last point: with 3 points, 3 becomes 0, while 1 and 2 stay
      // as they are.
      _opened %= road->PointsCount();
      co_await chest->Chest().AsyncClose(token);
    }
    // The chest is set up with the count before this press, the road and the reward use the count
    // after it. The first press takes chest 0, point 1 and 50 gems, the second one chest 1, point
    // 2 and 100 gems.
    chest->SetupChest(_opened);
    road->SetPointsProgress(++_opened);
    if (_opened == road->PointsCount()) road->Chest().ShowRays();
    co_await chest->Chest().AsyncOpen(token);
    chest->LootRays().Show();
    reward->SetGems(50 * _opened).Show();
    outcome = "chest";
  }
  Ref<BonusChestView> chest;
  Ref<Road> road;
  Ref<RewardView> reward;
  FIELDS(chest, road, reward)
  int _opened = 0;
};

/// A tap, a way and a pinch, one after the other, with a word for each.
class HandsPage final : public GalleryPage {
  void Init() override {
    hands->ShowImmediately();
    announcer->ShowImmediately();
  }
  Task<> Go(CancellationToken token) override {
    auto size = hands->CanvasResolution();
    auto& tap = *hands->obliqueHand;
    hands->darkZone->SetLightPoints({point});
    hands->darkZone->Show();
    // `point` is a part of the canvas, which the dark zones take as it is. The hand and the
    // announcer need it in canvas units: 0.35 of a width of 1000 is 350.
    tap.SetPosition(point * size);
    tap.Show();
    co_await Delay(2.2f, token);
    tap.Hide();
    hands->darkZone->Hide();
    announcer->Show(point * size);

    hands->lineDarkZone->SetLightLine(point, end);
    hands->lineDarkZone->Show();
    co_await hands->swipeHand->Animate([this] { return point; }, [this] { return end; }, token);
    hands->lineDarkZone->Hide();
    praise->Show();

    hands->zoomHand->Show();
    co_await Delay(2.3f, token);
    hands->zoomHand->Hide();
    outcome = "hands";
  }
  // Go may have been cut off at any of its waits, with a hand or a dark zone still showing, so all
  // of them are put away here whether they were shown or not.
  void Leave() override {
    hands->swipeHand->StopAnimate();
    HideAllImmediately(*hands->obliqueHand, *hands->zoomHand, *hands->darkZone, *hands->lineDarkZone);
  }
  Ref<TutorialHands> hands;
  Ref<TextAnnouncer> announcer;
  Ref<CommendableText> praise;
  Vector2 point{0.35f, 0.62f}, end{0.72f, 0.5f};
  FIELDS(hands, announcer, praise, point, end)
};

/// A duck that goes where the thumb says, and places that others hold.
class RacePage final : public GalleryPage {
  void Init() override {
    joystick->Init();
    joystick->Activate();
    for (std::size_t i = 0; i < racers.size(); ++i) {
      racers[i]->ShowImmediately();
      // The first row gets place 1 and 4 of 5, the second one place 2 and 3 of 5, and so on down.
      racers[i]->SetPlaceNumber(static_cast<int>(i) + 1).SetProgress(4 - static_cast<int>(i), 5);
    }
    Engine::EachFrame(Phase::Update, Token(), [this] { Walk(); });
  }
  void Walk() {
    auto way = joystick->Direction();
    // The callback is bound to the page's token and not to its visits, so frames in which the page
    // is not live are turned away here.
    if (!IsLive() || way == Vector2(0)) return;
    // How far the duck's middle may go from the centre to either side: 400 for a duck 200 wide in
    // an area 1000 wide.
    auto room = (duck->Outer()->Size() - duck->Size()) * 0.5f;
    // A full push moves it 500 units a second, whatever the frame rate: 10 units in a frame of
    // 0.02 seconds.
    auto place = duck->AnchoredPosition() + way * 500.f * Engine::FrameLoop::Get().Delta();
    duck->SetAnchoredPosition(glm::clamp(place, -room, room));
    // Going right mirrors the picture. Straight up or down counts as left, since x is 0 then.
    duck->Object().transform.SetLocalScale({way.x > 0 ? -1 : 1, 1, 1});
    outcome = "duck";
  }
  Task<> Go(CancellationToken) override {
    // All rows become enemies first, which takes the mark off the player of the last press.
    for (auto& racer : racers) racer->SetAsEnemy();
    int place = Random::Get().Int(0, static_cast<int>(racers.size()));
    racers[static_cast<std::size_t>(place)]->SetAsPlayer().SetProgress(5, 5);
    dots->SetPage(place);
    outcome = "race";
    co_return;
  }
  Ref<Joystick> joystick;
  Ref<Engine::Rectangle> duck;
  std::vector<Ref<RankRow>> racers;
  Ref<PageDots> dots;
  FIELDS(joystick, duck, racers, dots)
};

class WidgetsScreen final : public ScreenView {
  struct Page {
    std::string sign;
    Engine::Sprite icon;
    Ref<GalleryPage> page;
    FIELDS(sign, icon, page)
  };

 public:
  FIELDS_OF(ScreenView, tabs, pages, goButton, closeButton)

 private:
  void OnInit() override {
    // The id of a tab is the index of its page, and Open relies on that.
    for (int i = 0; i < std::ssize(pages); ++i) {
      auto& page = pages[static_cast<std::size_t>(i)];
      tabs->AddTab(i).SetupIcon(page.icon);
      page.page->Init();
      // Only page 0 starts active, in step with the first value of `_open`.
      page.page->Object().SetActive(i == 0);
    }
    tabs->SetupStart(0);
    tabs->OnTabClick.Subscribe(Token(), [this](int id) { Open(id); });
    goButton->OnClickEvent.Subscribe(Token(), [this] { Go().Forget(); });
    closeButton->OnClickEvent.Subscribe(Token(), [this] { Hide(); });
  }
  void OnBeforeShow() override {
    ScreenView::OnBeforeShow();
    closeButton->Show();
    Open(0);
  }

  void Open(int id) {
    // The old run is ended before its page leaves, or Go could show again what Leave has just
    // hidden. `_open` still names the old page until the line after that. Opening the page that is
    // already open takes the same path, so Leave must also work when Go never ran.
    _running.Restart();
    pages[static_cast<std::size_t>(_open)].page->Leave();
    _open = id;
    for (auto& page : pages) page.page->Object().SetActive(&page == &pages[static_cast<std::size_t>(id)]);
    goButton->SetupSign(pages[static_cast<std::size_t>(id)].sign);
    // A run that was cut off does not get to the end of Go, where the button would be freed.
    goButton->SetInteractable(true);
    goButton->Show();
  }

  Task<> Go() {
    // Taken before the wait, so that this run keeps the token of the visit in which it began.
    auto token = _running.Token();
    goButton->SetInteractable(false);
    co_await pages[static_cast<std::size_t>(_open)].page->Go(token);
    goButton->SetInteractable(true);
  }

  Ref<Tabs> tabs;
  std::vector<Page> pages;
  Ref<ButtonView> goButton, closeButton;
  int _open = 0;
  CancellationSource _running{Token()};
};

static const NamedComponent<WheelPage> wheelPage("WheelPage");
static const NamedComponent<RoulettePage> roulettePage("RoulettePage");
static const NamedComponent<ChestPage> chestPage("ChestPage");
static const NamedComponent<HandsPage> handsPage("HandsPage");
static const NamedComponent<RacePage> racePage("RacePage");
static const NamedComponent<WidgetsScreen> widgetsScreen("WidgetsScreen");

}  // namespace Vadirivu
