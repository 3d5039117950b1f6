#pragma once

#include "engine/render/particles.h"
#include "services/progress/jigsaws.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/counters.h"

namespace Vadirivu::Pictures {

using VodavaVozazu::UI::JigsawCollectionData, VodavaVozazu::UI::JigsawPictureData,
    VodavaVozazu::UI::JigsawTitle;

/// A picture, as far as it is found. What is missing is switched off, and has a group: so it is drawn beside the frames
/// when it comes.
class Picture : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void Show(const JigsawPictureData& picture);
  void Hide(int partId);
  /// A part that was found just now falls onto its place.
  Engine::Tween Reveal(int partId, float seconds);
  /// Without the cuts between its parts.
  void SetWhole(bool isWhole) { whole->Object().SetActive(isWhole); }
  FIELDS(pattern, hint, parts, whole, fall, sparks)

 private:
  Ref<Engine::Image> pattern, whole;
  Ref<Engine::Image> hint;  // pale, below the parts: what the player collects them for
  ListedDictionary<int, Ref<Engine::Image>> parts;  // by their ids
  ToolKit::Motion fall;
  Engine::OptionalRef<Engine::ParticleSystem> sparks;
};

/// In the album. A tap opens it.
class Preview : public ButtonView {
 public:
  void SetPicture(const JigsawPictureData& data);
  FIELDS_OF(ButtonView, picture, pictureTitle)

 private:
  Ref<Picture> picture;
  Ref<Engine::Label> pictureTitle;
};

/// One picture, its reward and the buttons for it.
class FullView : public View {
 public:
  void SetPicture(JigsawTitle title);
  /// The buttons for a picture's state.
  void ShowRewardState();
  void HideButtons();
  void WriteReward(int gems);
  Picture& PictureView() const { return *picture; }

  Ref<ButtonView> closeBtn, claimButton, nextBtn;
  Ref<AdsButton> getAnotherPartBtn, getMultipliedRewardBtn;
  Ref<GemsTransporter> gemsTransporter;
  FIELDS_OF(View, picture, pictureTitle, rewardGems, claimReward, closeBtn, claimButton, nextBtn,
            getAnotherPartBtn, getMultipliedRewardBtn, lockedView, readyToClaimView, claimedView,
            gemsTransporter)

 protected:
 private:
  Ref<Picture> picture;
  Ref<Engine::Label> pictureTitle, rewardGems, claimReward;
  Ref<View> lockedView, readyToClaimView, claimedView;
  JigsawTitle _title{};
};

/// The album.
class AlbumScreen : public ScreenView {
 public:
  /// All pictures as they are now, in their order.
  void Refresh();
  const std::vector<Ref<Preview>>& Previews() const { return _previews; }

  Ref<ButtonView> CloseBtn;
  Ref<View> list;
  Ref<FullView> picture;
  FIELDS_OF(ScreenView, CloseBtn, list, content, previewTemplate, picture)

 private:
  Ref<SceneObject> content;
  Template<Preview> previewTemplate;
  std::vector<Ref<Preview>> _previews;
};

}  // namespace Vadirivu::Pictures
