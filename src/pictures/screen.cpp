/*
 * Draws the jigsaws from the collection, small in the album's list and large with reward and
 * buttons. Picture does the drawing for both by switching part images on and off; Preview and
 * FullView add the title, and AlbumScreen keeps the previews in step with the collection. None of
 * them listens for changes, so whoever alters the collection must call Refresh, SetPicture or
 * ShowRewardState afterwards.
 */
#include "pictures/screen.h"

#include "services/publisher/omb_kit_wrapper.h"

namespace Vadirivu::Pictures {

using VodavaVozazu::UI::JigsawRewardState;

static const NamedComponent<Picture> pictureView("Pictures.Picture");
static const NamedComponent<Preview> preview("Pictures.Preview");
static const NamedComponent<FullView> fullView("Pictures.FullView");
static const NamedComponent<AlbumScreen> album("Pictures.Screen");

void Picture::Show(const JigsawPictureData& picture) {
  pattern->sprite = picture.jigsawPattern;
  whole->sprite = hint->sprite = picture.fullPicture;
  // Previews stay like this, cuts and all, even when complete; the large view joins the picture
  // later in ShowRewardState.
  SetWhole(false);
  // Parts are matched by id, not by position, and an id without an image here is passed over.
  for (auto& part : picture.jigsawParts)
    if (auto* image = parts.Find(part.partId)) (*image)->sprite = part.jigImage;
  for (auto& state : JigsawCollectionData::I().GetPartsState(picture.jigsawTitle))
    if (auto* image = parts.Find(state.ID)) (*image)->Object().SetActive(state.IsUnlocked());
}

void Picture::Hide(int partId) {
  if (auto* image = parts.Find(partId)) (*image)->Object().SetActive(false);
}
Engine::Tween Picture::Reveal(int partId, float seconds) {
  auto* found = parts.Find(partId);
  // An empty sequence lets the caller wait for the end even if there is nothing to show.
  if (!found || !*found) return Engine::Sequence::New();
  auto& part = (*found)->Object();
  auto& group = part.Get<Engine::CanvasGroup>();
  // Set before the part is switched on, or it could be seen at full strength before it fades in.
  group.alpha = 0;
  part.SetActive(true);
  // Later siblings are drawn over earlier ones: among 9 children it takes place 8.
  part.SetPlace(static_cast<int>(part.Parent()->Children().size()) - 1);  // over all others
  // Fall and fade start together, but only the fade lasts the given seconds; the fall has its own
  // motion.
  return Engine::Sequence::New()
      .Append(fall.Start(ToolKit::MotionTarget(part.transform)))
      .Join(TweenTo(group, &Engine::CanvasGroup::alpha, 1, seconds))
      .Insert(0.15f, [sparks = sparks, image = *found] {  // as it touches the others
        if (!sparks) return;
        // Moves the parent, so the sparks keep their own offset within it.
        sparks->Object().Parent()->transform.SetPosition(image->Object().Get<Engine::Rectangle>().Center());
        sparks->Play();
      });
}

void Preview::SetPicture(const JigsawPictureData& data) {
  picture->Show(data);
  pictureTitle->text = OmbKitWrapper::GetLocalizedString(data.jigNameCode);
}

void FullView::SetPicture(JigsawTitle title) {
  // ShowRewardState asks by this title, so a picture must be set before its buttons are.
  _title = title;
  auto& data = JigsawCollectionData::I().GetPictureData(title);
  picture->Show(data);
  pictureTitle->text = OmbKitWrapper::GetLocalizedString(data.jigNameCode);
  WriteReward(data.reward);
}
void FullView::WriteReward(int gems) {
  rewardGems->text = fmt::format("<sprite=0> {}", gems);
  claimReward->text = std::to_string(gems);
}

void FullView::ShowRewardState() {
  auto& album = JigsawCollectionData::I();
  auto state = album.GetRewardState(_title);
  // Two flags tell three cases apart: locked has neither, ready to claim has both, and claimed is
  // full but not ready.
  bool isFull = state != JigsawRewardState::Locked, isReady = state == JigsawRewardState::ReadyToClaim;
  picture->SetWhole(isFull);
  // While a reward is ready, neither this button nor nextBtn shows, so the way on leads through
  // claiming.
  SetShowInLoop(*closeBtn, !isFull);
  SetShowInLoop(*getAnotherPartBtn, !isFull && !album.IsUnlockedPartRecently(_title));
  SetShowInLoop(*getMultipliedRewardBtn, isReady);
  SetShowInLoop(*claimButton, isReady);
  SetShowInLoop(*nextBtn, isFull && !isReady);
  SetShowInLoop(*lockedView, !isFull);
  SetShowInLoop(*readyToClaimView, isReady);
  SetShowInLoop(*claimedView, isFull && !isReady);
}
void FullView::HideButtons() {
  HideAll(*closeBtn, *claimButton, *nextBtn, *getAnotherPartBtn, *getMultipliedRewardBtn);
}

void AlbumScreen::Refresh() {
  auto& pictures = JigsawCollectionData::I().jigsaws;
  // Previews are kept and reused: four pictures make four clones on the first call and none on the
  // second.
  while (_previews.size() < pictures.size()) {
    auto& preview = previewTemplate.Clone(*content);
    preview.Init();
    preview.ShowImmediately();
    _previews.push_back(preview);
  }
  for (std::size_t i = 0; i < pictures.size(); ++i) _previews[i]->SetPicture(pictures[i]);
}

}  // namespace Vadirivu::Pictures
