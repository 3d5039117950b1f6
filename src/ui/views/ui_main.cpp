/*
 * Starts the screens below one root, finds them again by type, and shows, hides and awaits views
 * for the game's loops. `Init` passes the listed screens to `Register`, which starts them, hands
 * them the shared data and bus, and leaves them hidden or shown. `Find` serves lookups from that
 * same list and remembers its last answer for each type. The helpers further down ask
 * `SharedData::IsFirstLoop`: while it is set, views change at once and delays are dropped. Escape
 * is turned into a press on a button that leads out.
 */
#include "ui/views/ui_main.h"

#include <typeindex>
#include <unordered_map>

#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/script/script.h"

namespace Vadirivu {

static const NamedComponent<ScreenView> screenView("ScreenView");
static const NamedComponent<UIMain> uiMain("UIMain");

ScreenView::ScreenView() = default;
ScreenView::~ScreenView() = default;
std::vector<ScreenView*> ScreenView::Variants() {
  return {};
}

void ScreenView::VisitFields(Engine::FieldVisitor& visitor) {
  View::VisitFields(visitor);
  visitor.Fields("showOnInit", {ShowOnInit});
}

static Ref<UIMain>& Instance() {
  static Ref<UIMain> instance;
  return instance;
}
UIMain& UIMain::Get() {
  return *Instance();
}

/// Presses the first of these buttons that can be touched. False when there is none.
static bool PressAny(std::initializer_list<const char*> names, bool mayCost = true) {
  for (auto* scene : Engine::Scene::All())
    for (auto* button : scene->Root().All<ClickableView>(false)) {
      auto& name = button->Object().Name();
      // The names are fragments: "Close" also matches an object called "CloseButton".
      if (std::ranges::none_of(names, [&](auto* part) { return name.find(part) != name.npos; })) continue;
      if (button->IsCostly() && !mayCost) continue;
      auto place = Engine::Canvas::Of(button->Object()).ToScreen(button->Rect->Center());
      auto& hits = Engine::RaycastUi(place);
      // Only the first hit counts. It may be a picture or label inside the button, so the search
      // climbs its parents; if it never meets the button, something else covers that place and the
      // next button is tried.
      auto* hit = hits.empty() ? nullptr : hits[0].object;
      while (hit && hit != &button->Object()) hit = hit->Parent();
      if (!hit) continue;
      Engine::Input::Get().Press(0, place);
      Engine::Input::Get().Release(0);
      return true;
    }
  return false;
}

/// Closes what lies on top, or declines it if that costs nothing. Where nothing does, the gear opens and shuts its drawer.
static void PressWayOut() {
  PressAny({"Close", "Exit"}) || PressAny({"Skip", "Later"}, false) || PressAny({"OpenButton"});
}

void UIMain::OnCreate() {
  // A second root neither replaces the living one nor listens to the keys, or one Escape would
  // press twice.
  if (Instance()) return;
  Instance() = *this;
  auto& input = Engine::Input::Get();
  input.Typed.Subscribe(Token(), [&input](auto& letters) {
    if (letters == "\x1b" && !input.wantsText) PressWayOut();
  });
}

/// The topmost of those that come and go.
static const Engine::Script::Fact screenFact("screen", [] {
  std::string name = "none";
  // A later match overwrites an earlier one, so the last visible screen in the list gives the
  // name. `Current` is asked because a splitter has `ShowOnInit` itself, while its variant may
  // not.
  for (auto& each : UIMain::Get().screens)
    if (auto& screen = each->Current(); screen.IsVisible() && !screen.ShowOnInit)
      name = screen.Object().Name();
  return name;
});

void UIMain::Init() {
  // A list that is already filled is kept as it is; only an empty one is collected from the direct
  // children.
  if (screens.empty())
    for (auto& child : Object().Children())
      if (auto* screen = child->TryGet<ScreenView>()) screens.push_back(*screen);
  for (auto& screen : screens) Register(*screen);
  // What has lost its view to damaged data would lie over the game for ever, as nobody hides it.
  for (auto& child : Object().Children())
    if (!child->TryGet<View>() && !child->All<Engine::Graphic>().empty()) {
      LogError("{} is left out, as it has no view", child->Name());
      child->SetActive(false);
    }
  // This also reaches screens deeper down that are not in the list, and so were never registered.
  for (auto* screen : Object().All<ScreenView>())
    if (!screen->IsVisible()) screen->Object().SetActive(false);
  // Until now all of them were live, and would have been painted behind the splash.
  if (auto* group = Object().TryGet<Engine::CanvasGroup>()) group->alpha = 1;
}

struct UIMain::Known {
  std::unordered_map<std::type_index, Ref<ScreenView>> screens;
};

ScreenView* UIMain::Find(const std::type_info& type, bool (*isWanted)(ScreenView& screen)) {
  auto wanted = [&](const Ref<ScreenView>& screen) -> ScreenView* {
    // An empty entry, as a type has before its first search, matches nothing and leads on to the
    // list.
    if (!screen) return nullptr;
    return isWanted(*screen) ? &*screen : isWanted(screen->Current()) ? &screen->Current() : nullptr;
  };
  if (!_known) _known = std::make_shared<Known>();
  auto& known = _known->screens[type];
  // The remembered screen is tested again, since a splitter may have another current variant by
  // now. If it no longer fits, the list is searched and the entry overwritten.
  if (auto* found = wanted(known)) return found;
  for (auto& screen : screens)
    if (auto* found = wanted(screen)) {
      known = screen;
      return found;
    }
  return nullptr;
}

void UIMain::Register(ScreenView& screen) {
  // `Init` has to come first, as a view that isn't started ignores being hidden or shown. `Data`
  // and `Bus` are set only after it, so `OnInit` can't count on them yet, but the hooks of the
  // hide and show below can.
  screen.Init();
  screen.Data = data;
  screen.Bus = bus;
  screen.HideImmediately();
  if (screen.ShowOnInit) screen.ShowImmediately();
  for (auto* variant : screen.Variants()) {
    Register(*variant);
    // A variant with `ShowOnInit` has just been shown by its own registration; unless it is the
    // current one, it is hidden again here.
    if (variant != &screen.Current()) variant->HideImmediatelySafe();
  }
}

/// Whether a player can press it. What stands on the HUD lies beside the game, and holds nobody up.
static bool IsWithinReach(const ToolKit::IAsyncClickable& button) {
  auto* component = dynamic_cast<const Engine::Component*>(&button);
  // What is not a component can't be examined, and counts as within reach.
  if (!component || component->Object().Nearest<ScreenView>().ShowOnInit) return true;
  return std::ranges::any_of(component->Object().All<Engine::Graphic>(), &Engine::Graphic::takesTouches);
}

static Task<> WaitForPatience(CancellationToken token) {
  co_await Delay(8, std::move(token));
}

/// Where the data of a screen is damaged, the last button, which leads on, counts as pressed after a while.
Task<int> UIHelper::AsyncWaitForClick(CancellationToken token,
                                      std::vector<ToolKit::IAsyncClickable*> buttons) {
  CancellationSource others(token);
  std::vector<Task<>> clicks;
  for (auto* button : buttons) clicks.push_back(button->AsyncWaitForClick(others.Token()));
  // The extra wait goes behind the clicks, so its place is one past the last button. With two
  // buttons it ends as 2, and the minimum below turns that into 1, the last button.
  if (!buttons.empty() && !IsWithinReach(*buttons.back())) clicks.push_back(WaitForPatience(others.Token()));
  co_return std::min(co_await WhenAny(std::move(clicks), token), static_cast<int>(buttons.size()) - 1);
}

Engine::Tween ShowInLoop(View& view) {
  if (!SharedData::IsFirstLoop) return view.Show();
  view.ShowImmediately();
  // An empty sequence lets callers await or chain the result in the same way as a real animation.
  return Engine::Sequence::New();
}
Engine::Tween HideInLoop(View& view) {
  if (!SharedData::IsFirstLoop) return view.Hide();
  view.HideImmediately();
  return Engine::Sequence::New();
}

void ShowUntil(View& view, const CancellationToken& until) {
  if (until.IsCancelled()) return;
  ShowInLoop(view);
  // Whether this hide is animated is decided when the token is cancelled, not when the view was
  // shown.
  until.OnCancel([shown = Ref<View>(view)] { HideInLoop(*shown); });
}

static Task<> ShowLater(View& view, float delay, bool isAnimated, CancellationToken token) {
  Ref<View> shown = view;
  // A delay of 60 or more becomes 0, and so does one that is not a number, because the comparison
  // is then false.
  co_await Delay(delay < 60 ? delay : 0, token);  // a saved one may be damaged
  isAnimated ? void(shown->Show()) : shown->ShowImmediately();
}
void DelayedShowInLoop(View& view, float delay, CancellationToken token) {
  SharedData::IsFirstLoop ? view.ShowImmediately() : ShowLater(view, delay, true, std::move(token)).Forget();
}
void DelayedShowInLoopImmediately(View& view, float delay, CancellationToken token) {
  SharedData::IsFirstLoop ? view.ShowImmediately() : ShowLater(view, delay, false, std::move(token)).Forget();
}
void SetDelayedShowInLoop(View& view, bool isShown, float delay, CancellationToken token) {
  isShown ? DelayedShowInLoop(view, delay, std::move(token)) : void(HideInLoop(view));
}

Task<bool> AsyncWaitForClickUnless(ClickableView& button, std::function<bool()> isNeedless,
                                   CancellationToken token) {
  bool isClicked = false;
  // The handler writes to a local variable, so its subscription has to end with this call and not
  // only with the caller's token.
  CancellationSource clicks(token);
  button.OnClickEvent.Subscribe(clicks.Token(), [&] { isClicked = true; });
  co_await WaitUntil([&] { return isClicked || isNeedless(); }, token);
  // If the click and `isNeedless` come true together, the click wins.
  co_return isClicked;
}

Vector3 ViewportToWidthScreenPos(const Vector3& viewport, float width) {
  // The aspect is width by height. With a width of 1080 and an aspect of 0.5, the viewport point
  // (0.5, 0.5) lands at (540, 1080), the middle of a canvas 2160 high.
  return Vector3(viewport.x, viewport.y / Engine::Screen::Get().Aspect(), viewport.z) * width;
}

}  // namespace Vadirivu
