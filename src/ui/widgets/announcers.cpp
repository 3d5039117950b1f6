/*
 * Puts praise over the board: a text is cloned from a template, given a word or picture, shifted
 * and tilted, and then flies, fades and destroys itself. `Show` lets earlier texts finish, while
 * `ShowInSpawnPoint` dismisses them first. Place and tilt must be set before the flight starts, as
 * its target is worked out from them. Of the other two views, one switches on a single container
 * per show, the other repeats its cheers until it is hidden.
 */
#include "ui/widgets/announcers.h"

#include "services/publisher/omb_kit_wrapper.h"

namespace Vadirivu {

using Engine::Sequence;

static const NamedComponent<AnnouncerText> text("AnnouncerText");
static const NamedComponent<TextAnnouncer> textAnnouncer("TextAnnouncer");
static const NamedComponent<ContainerAnnouncerView> containerAnnouncer("ContainerAnnouncerView");
static const NamedComponent<CheerAnnouncerView> cheerAnnouncer("CheerAnnouncerView");

// The text itself is as large as a picture of its height; its word may stand over the edge.

void AnnouncerText::SetSprite(const Engine::Sprite& sprite) {
  image->Object().SetActive(true);
  word->Object().SetActive(false);
  image->sprite = sprite;
  auto size = sprite.Size();
  // A 400 x 200 picture in a text 100 high becomes 200 wide. One without height leaves the size as
  // it was, as the ratio would divide by zero.
  if (size.y > 0) Rect().SetSize({size.x * GetHeight() / size.y, GetHeight()});
}

void AnnouncerText::SetWord(const std::string& key) {
  image->Object().SetActive(false);
  word->Object().SetActive(true);
  word->text = OmbKitWrapper::GetLocalizedString(key);
}

void AnnouncerText::SetFontSize(float size) {
  word->size = size;
}
void AnnouncerText::SetHeight(float height) {
  auto size = Rect().Size();
  Rect().SetSize({size.y > 0 ? size.x * height / size.y : height, height});
}

AnnouncerText& TextAnnouncer::Spawn() const {
  return settings->announcerTemplate.Clone(spawnRoot->Object());
}

/// By chance, but not the last one again, as long as there is something else.
template <class T>
static const T* DrawFrom(const std::vector<T>& pool, bool eliminateRepeat, int& last) {
  // Values are compared, not indices: from a, a, b with the first a drawn last, only b is left.
  // When nothing else is left, `last` stays and is drawn again. An empty pool gives null and
  // leaves `last` alone.
  std::vector<int> others;
  for (int i = 0; i < std::ssize(pool); ++i)
    if (!eliminateRepeat || last < 0 ||
        !(pool[static_cast<std::size_t>(i)] == pool[static_cast<std::size_t>(last)]))
      others.push_back(i);
  if (!others.empty()) last = Random::Get().Pick(others);
  return pool.empty() ? nullptr : &pool[static_cast<std::size_t>(last)];
}

void TextAnnouncer::Draw(AnnouncerText& text, float size) const {
  if (!useWords) {
    if (auto* sprite = DrawFrom(settings->sprites, settings->eliminateRepeat, settings->lastSprite))
      text.SetSprite(*sprite);
    return;
  }
  if (auto* word = DrawFrom(settings->words, settings->eliminateRepeat, settings->lastWord))
    text.SetWord(*word);
  text.SetFontSize(size);
}

void TextAnnouncer::Scatter(AnnouncerText& text, const Vector2& position) const {
  auto by = [](const Vector2& range) { return Random::Get().Float(range.x, range.y); };
  auto& random = *settings;
  // Shifts are in units of `announcerHeight`: 0.5 at 180 is 90. The tilt is added to the rotation
  // that is there, so that of a spawn point is kept.
  text.Rect().SetAnchoredPosition(
      position +
      random.announcerHeight * Vector2(by(random.widthRandomPosition), by(random.heightRandomPosition)));
  auto& transform = text.Object().transform;
  transform.SetLocalRotation(transform.LocalRotation() *
                             Engine::FromEuler({0, 0, by(random.rotationRandomRange)}));
}

void TextAnnouncer::OnBeforeShow() {
  for (auto* last : spawnRoot->Object().All<AnnouncerText>()) last->Object().Destroy();
}

void TextAnnouncer::Show(const Vector2& position, float size) {
  auto& text = Spawn();
  Draw(text, size);
  Scatter(text, position);
  Fly(text);
}

/// It shrinks, too, as the layers of letters shine through each other while they fade.
static Sequence FadeAway(AnnouncerText& text, float seconds, Engine::Ease fade, Engine::Ease shrink) {
  return Sequence::New()
      .Append(TweenTo(text.Group(), &Engine::CanvasGroup::alpha, 0, seconds).SetEase(fade))
      .Join(Engine::ScaleTo(text.Object().transform, 0, seconds).SetEase(shrink));
}

void TextAnnouncer::Dismiss() {
  for (auto* last : spawnRoot->Object().All<AnnouncerText>()) {
    // The flight has this text as its target and is found by it. Left running, it would work on
    // the same alpha and scale as the fade.
    Engine::KillTweens(*last);
    FadeAway(*last, 0.15f, Engine::Ease::InExpo, Engine::Ease::OutQuad).SetTarget(*last).OnComplete([last] {
      last->Object().Destroy();
    });
  }
}

void TextAnnouncer::ShowInSpawnPoint() {
  // This must come before `Spawn`, as it fades all texts below `spawnRoot` and would take the new
  // one too.
  Dismiss();  // it stands in the same place
  auto& text = Spawn();
  auto& transform = text.Object().transform;
  transform.SetPosition(spawnPoint->Object().transform.Position());
  transform.SetRotation(spawnPoint->Object().transform.Rotation());
  Draw(text, fontSize);
  text.SetHeight(settings->announcerHeight);
  Scatter(text, text.Rect().AnchoredPosition());
  Fly(text);
}

/// Each ends with its own animation.
void TextAnnouncer::Fly(AnnouncerText& text) const {
  auto& flight = settings->flight;
  auto& transform = text.Object().transform;
  // A tilted text climbs along its own tilt: at 8 degrees, 180 high and with `moveHeight` 0.5, it
  // goes 90 units, about 89 up and 12.5 sideways.
  auto up = transform.LocalRotation() * Vector3(0, 1, 0);
  auto target = text.Rect().AnchoredPosition() + Vector2(up) * flight.moveHeight * text.GetHeight();

  auto look = Sequence::New();
  if (flight.showDuration > 0) {
    transform.SetLocalScale(0);
    look.Append(Engine::ScaleTo(transform, 1, flight.showDuration).SetEase(flight.showEase));
  }
  look.AppendInterval(flight.waitingDuration)
      .Append(FadeAway(text, flight.hideDuration, flight.hideEase, Engine::Ease::InBack));
  Sequence::New()
      .Append(ToolKit::AnchoredMoveTo(text.Rect(), target, flight.moveDuration).SetEase(flight.moveEase))
      .Join(look)
      .SetTarget(text)
      .OnComplete([&text] { text.Object().Destroy(); });
}

void ContainerAnnouncerView::OnInit() {
  std::vector<int> all;
  for (std::size_t i = 0; i < containers.size(); ++i) {
    containers[i]->SetActive(false);
    all.push_back(static_cast<int>(i));
  }
  _bag = RandomList<int>(all);
}

int ContainerAnnouncerView::Pick() const {
  auto isExcluded = [this](int index) { return std::ranges::find(ExcludeIDs, index) != ExcludeIDs.end(); };
  // One draw, and if that is excluded, the highest index that isn't: of 4 containers with index 3
  // excluded, a draw of 3 gives 2. With all excluded the draw stands, so something is shown
  // anyway. Needs at least one container.
  int count = static_cast<int>(containers.size()), picked = Random::Get().Int(0, count);
  if (!isExcluded(picked)) return picked;
  for (int i = count - 1; i >= 0; --i)
    if (!isExcluded(i)) return i;
  return picked;
}

void ContainerAnnouncerView::OnBeforeShow() {
  View::OnBeforeShow();
  if (updatePositionBeforeShow) {
    Rect->SetAnchoredPosition(startAnchoredPos + startAnchoredPosOffset * Random::Get().InsideUnitCircle());
    Object().transform.SetLocalRotation({1, 0, 0, 0});
    Object().transform.SetLocalScale(1);
  }
  if (containers.empty()) return;
  LastPlayedID = useRandomList ? _bag.GetRandomNotUsed() : Pick();
  for (std::size_t i = 0; i < containers.size(); ++i)
    containers[i]->SetActive(static_cast<int>(i) == LastPlayedID);
}

void CheerAnnouncerView::OnBeforeShow() {
  View::OnBeforeShow();
  auto loop = Sequence::New();
  // The next cheer waits for `period`, not for the last one to be gone: 3 cheers at 1 second make
  // a round of 3 seconds.
  for (auto& cheer : cheers)
    loop.Append([cheer] { cheer->Show().OnComplete([cheer] { cheer->Hide(); }); }).AppendInterval(period);
  _loop = loop.SetLoops(-1);
}

void CheerAnnouncerView::OnAfterHide() {
  View::OnAfterHide();
  // The loop goes first, as it has no end of its own and would show the cheers again.
  _loop.Kill();
  for (auto& cheer : cheers) cheer->HideImmediately();
}

}  // namespace Vadirivu
