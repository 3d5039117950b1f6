/*
 * Shows the player's numbers in counters, stacks the visible counters of the HUD and flies icons
 * to them. A counter's number changes through the Setup, Add, Subtract and UpdateV calls, and
 * SetView builds its text. The flights change no number: a landing only puts the icon back and
 * plays a haptic. GemsTransporter keeps its icons in two lists, `_flying` and `_free`, and
 * TakeIcon and ReturnIcon move them from one to the other. As the HUD may move a counter while an
 * icon is on its way, Fly steers the icon towards the counter's present place.
 */
#include "ui/widgets/counters.h"

#include <limits>

#include "engine/script/script.h"
#include "services/progress/purse.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "services/sound/haptics.h"
#include "ui/splash/splash.h"

namespace Vadirivu {

using Engine::Tween, Tornquil::RemoteConfig::RemoteConfig, Tornquil::RemoteConfig::VariantsConfig;

static const NamedComponent<UniversalCounter> counterView("UniversalCounter");
static const NamedComponent<CounterContainer> container("CounterContainer");
static const NamedComponent<HUD> hud("HUD");
static const NamedComponent<HUDSplitter> hudSplitter("HUDSplitter");
static const NamedComponent<GemsTransporter> transporter("GemsTransporter");
static const NamedComponent<EnvironmentPropsPoints> propsPoints("EnvironmentPropsPoints");

void UniversalCounter::VisitFields(Engine::FieldVisitor& visitor) {
  View::VisitFields(visitor);
  visitor.Fields("localization, icon, counter, min, max, value, prefix, showMax",
                 {localization, icon, counter, minV, maxV, currV, prefix, showMax});
}

// Only the text is redrawn: the present value isn't clamped to the new maximum until a later Add,
// Subtract or UpdateV.
UniversalCounter& UniversalCounter::SetupMax(int max) {
  maxV = max == -1 ? std::numeric_limits<int>::max() : max;
  UpdateViewImmediately();
  return *this;
}
UniversalCounter& UniversalCounter::SetupMin(int min) {
  minV = min;
  UpdateViewImmediately();
  return *this;
}
UniversalCounter& UniversalCounter::SetupStart(int value) {
  currV = value;
  UpdateView();
  return *this;
}
UniversalCounter& UniversalCounter::SetupStartImmediately(int value) {
  currV = value;
  UpdateViewImmediately();
  return *this;
}
UniversalCounter& UniversalCounter::SetupIcon(const Engine::Sprite& sprite) {
  icon->sprite = sprite;
  return *this;
}
UniversalCounter& UniversalCounter::SetupPrefix(const std::string& text, bool addsSpace) {
  prefix = text + (addsSpace ? " " : "");
  UpdateViewImmediately();
  return *this;
}
UniversalCounter& UniversalCounter::SetupShowMax(bool isShown) {
  showMax = isShown;
  UpdateViewImmediately();
  return *this;
}

/// The sum may be larger than an int.
int UniversalCounter::Clamped(std::int64_t value) const {
  // The minimum is applied last, so it wins if the two ends cross. Both ends are 0 until data or a
  // Setup call gives others; with those, Add(5) leaves 0.
  return static_cast<int>(std::max<std::int64_t>(std::min<std::int64_t>(value, maxV), minV));
}

void UniversalCounter::Add(int amount) {
  currV = Clamped(std::int64_t{currV} + amount);
  UpdateView();
}
bool UniversalCounter::Subtract(int amount) {
  // In 64 bits, so the difference can't overflow. With 3 left and a minimum of 0, Subtract(5)
  // gives -2 and is refused.
  auto left = std::int64_t{currV} - amount;
  if (left < minV) return false;
  currV = Clamped(left);
  UpdateView();
  return true;
}
void UniversalCounter::UpdateV(int value) {
  currV = Clamped(value);
  UpdateView();
}
void UniversalCounter::UpdateV(int value, int max) {
  // The new maximum must be in place before the value is clamped: from 5/5, UpdateV(7, 10) gives
  // 7, not 5.
  maxV = max;
  UpdateV(value);
}

void UniversalCounter::UpdateView() {
  SetView(currV);
  DisableAttention();
  EnableAttention(1);
}
void UniversalCounter::SetView(int value) {
  auto number = std::to_string(value) + (showMax ? "/" + std::to_string(maxV) : "");
  // A localized text gets the number, with its maximum if that is shown, but not the prefix.
  counter->text =
      localization.empty() ? prefix + number : OmbKitWrapper::GetLocalizedString(localization, number);
}

void HUD::VisitFields(Engine::FieldVisitor& visitor) {
  ScreenView::VisitFields(visitor);
  visitor.Fields(
      "countersRepositioningEnabled, offsetBetweenCounters, gemCounter, dollars, hammers, rubbersCounter",
      {countersRepositioningEnabled, offsetBetweenCounters, gemCounter, dollarsCounterContainer,
       hammersCounterContainer, RubbersCounter});
  visitor.Fields(
      "finishRubberTargetPoint, splash, environmentPropsPoints, countersLayoutGroup, gemsTransporter",
      {FinishRubberTargetPoint, splashView, PropsPoints, countersLayoutGroup, gemsTransporter});
}

// Scripts read the number that the counter holds, not the amount in the purse.
static const Engine::Script::Fact gemCounter("gemCounter", [] {
  return std::to_string(Counters().SourceGemCounter().Value());
});

void HUD::OnInit() {
  if (!countersRepositioningEnabled || RemoteConfig::GetConfig<VariantsConfig>().IdlerVersion < 1) return;
  _startPoint = gemCounter->Rect->AnchoredPosition();
  // Within HUD this is the private member with the three views, not the free function of the same
  // name.
  for (auto* counter : Counters()) {
    counter->ShowStarted.Subscribe(Token(), [this] { RecalculateCountersPositions(); });
    // Room is made as soon as a counter begins to show, but the gap closes only when one has
    // finished hiding.
    counter->HideEnded.Subscribe(Token(), [this] { RecalculateCountersPositions(); });
  }
}

HUD& Counters() {
  return UIMain::Get().GetWindow<HUD>();
}

Task<> HUD::HideGems(CancellationToken token) {
  co_await WaitUntil([] { return Purse::Shown(Currency::Gems) == Purse::Get(Currency::Gems); }, token);
  HideInLoop(GemCounter());
}

std::array<View*, 3> HUD::Counters() const {
  return {&GemCounter(), &dollarsCounterContainer->Counter(), &hammersCounterContainer->Counter()};
}

/// The visible ones stand one below the other; the others stay where they are.
void HUD::RecalculateCountersPositions() {
  if (countersLayoutGroup) return Engine::ArrangeNow(countersLayoutGroup->Object());
  auto place = _startPoint;
  for (auto* counter : Counters()) {
    // A hidden one adds no offset: without gems, dollars stand at `_startPoint` and hammers, by
    // default, 130 below.
    if (!counter->IsVisible()) continue;
    counter->Rect->SetAnchoredPosition(place);
    place += offsetBetweenCounters;
  }
}

bool EnvironmentPropsPoints::TryGetPoint(int id, Ref<Transform>& point) const {
  auto found = std::ranges::find(points, id, &PropPositionerPointInfo::ID);
  // The point is written either way, so a miss overwrites what the caller had in it. Of equal ids,
  // the first wins.
  point = found == points.end() ? fallbackPoint : found->point;
  return found != points.end();
}

void GemsTransporter::OutlastScreen() {
  Ref<HUD> hud = Counters();
  Object().SetParent(hud ? hud->Object() : UIMain::Get().Canvas().Object());
}

SceneObject& GemsTransporter::TakeIcon() {
  // Icons may have been destroyed while they lay here, and the last one is dereferenced next.
  std::erase_if(_free, [](auto& icon) { return !icon; });
  auto& icon = _free.empty() ? gemTemplate.Clone(Object()) : *_free.back();
  if (!_free.empty()) _free.pop_back();
  Engine::KillTweens(icon.transform);
  icon.SetActive(true);
  // It has to be the last entry: Fly takes the icon of its flight from the back of this list.
  _flying.push_back(icon);
  return icon;
}

void GemsTransporter::ReturnIcon(SceneObject& icon) {
  // An icon that isn't flying is back already. Adding it again would put it into `_free` twice,
  // and two flights could then share it.
  if (std::erase(_flying, icon) == 0) return;
  icon.SetActive(false);
  _free.push_back(icon);
}

void GemsTransporter::Reset() {
  while (!_flying.empty()) {
    auto icon = _flying.back();
    Engine::KillTweens(icon->transform);
    if (icon) {
      ReturnIcon(*icon);
    } else {
      _flying.pop_back();
    }
  }
}

Tween GemsTransporter::TransportGem(bool isOnlyLeft) {
  return Fly(startPoint->Position(), Counters().SourceGemCounter(), isOnlyLeft);
}
Tween GemsTransporter::TransportGem(const Vector3& from) {
  return Fly(from, Counters().SourceGemCounter(), false);
}
Tween GemsTransporter::TransportHammer() {
  return Fly(startPoint->Position(), Counters().hammersCounterContainer->SourceCounter(), false);
}

/// The counter may move meanwhile, as another one comes or goes.
Tween GemsTransporter::Fly(const Vector3& from, const UniversalCounter& counter, bool isOnlyLeft) {
  Ref<Transform> goal = Ref(counter) ? counter.Icon() : *endPoint;
  auto to = goal->Position();
  auto flight = TransportGem(from, to, isOnlyLeft);
  return flight.OnUpdate([icon = _flying.back(), goal, to, way = glm::distance(from, to)] {
    auto place = icon->transform.Position();
    // The path leads to where the goal was at the start. The nearer the icon is to that end, the
    // more of the goal's movement it takes on: 4 away on a way of 10 makes 0.6, so a counter that
    // moved by 5 shifts it by 3. At the end it is 1 and the icon meets the counter. A way of no
    // length counts as done, which avoids a division by zero.
    auto done = way > 0 ? std::max(1 - glm::distance(place, to) / way, 0.f) : 1;
    icon->transform.SetPosition(place + done * (goal->Position() - to));
  });
}

Tween GemsTransporter::TransportGem(const Vector3& from, const Vector3& to, bool isOnlyLeft) {
  auto& icon = TakeIcon();
  icon.transform.SetLocalScale(gemScale);
  icon.transform.SetPosition(from);
  auto& range = isOnlyLeft ? horizontalLeftOffsetRange : horizontalOffsetRange;
  // The path bends at 30% of the way, moved sideways by a random part of its length. For a way of
  // 10 straight up, that is a height of 3 and, by default, up to 2.5 to either side, or only to
  // the left.
  auto bend = from + 0.3f * (to - from);
  bend.x += glm::distance(from, to) * Random::Get().Float(range.x, range.y);
  return Engine::FollowPath(icon.transform, {bend, to}, duration, Engine::PathKind::CatmullRom, 10)
      .SetEase(moveEase)
      .OnComplete([this, flown = Ref<SceneObject>(icon)] {
        if (flown) ReturnIcon(*flown);
        Haptics::Play(HapticType::LightImpact);
      });
}

void ShowUntilCovered(View& view, const CancellationToken& until) {
  if (until.IsCancelled()) return;
  ShowInLoop(view);
  until.OnCancel([shown = Ref<View>(view)] {
    // Asked at the moment of cancelling, as the splash may have come up after the view was shown.
    bool isCovered = Counters().splashView->Object().IsActive();  // also while it fades
    isCovered ? shown->HideImmediately() : void(HideInLoop(*shown));
  });
}

}  // namespace Vadirivu
