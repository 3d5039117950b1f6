#pragma once

#include "puzzle/band/view/view.h"
#include "services/variants/choice.h"
#include "ui/views/ui_main.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/counters.h"
#include "ui/widgets/filler.h"
#include "ui/widgets/fortune_wheel.h"
#include "ui/widgets/roulette.h"

// The screens that reward a won level: `assets/rewards/win`. They only show; the loops beside them decide.

namespace Vadirivu::Sprocklet::UI {

/// Each kind of win shows some of its parts:
///
///   auto& screen = UIMain::Get().GetWindow<LevelComplete>();
///   ShowUntil(screen, t);
///   ShowUntil(*screen.PlaceBar, t);
///   co_await screen.AsyncSetFillAmount(*screen.PlaceBar, 0.6f);
class LevelComplete : public ScreenView {
 public:
  Choice<Filler> PlaceBar;  // to the next place
  Ref<Filler> SkinBar;      // a veil that lifts from a skin
  Choice<AdsButton> RewardedButton;
  Ref<ButtonView> GetButton, SkipBtn;
  Choice<UniversalCounter> Gems;  // what this win pays
  Ref<UniversalCounter> Hammers;
  Ref<GemsTransporter> gemsTransporter, hammersTransporter;
  Ref<Vadirivu::Roulette> Roulette;
  Ref<Vadirivu::FortuneWheel> FortuneWheel;
  Ref<View> Cup, RubberContainer, Saved;
  Ref<Engine::Label> SavedText;  // how many bands have found their way
  Ref<VodavaVozazu::Rubber::View::IProcessor> Rubber;
  LimitedOffer limitedOffer;
  std::vector<Ref<Engine::ParticleSystem>> confettiParticles;         // of the wheel
  std::vector<Ref<Engine::ParticleSystem>> confettiParticleVariants;  // one of them for a win

  /// Ends when the bar stands. A full one is celebrated.
  Task<> AsyncSetFillAmount(Filler& bar, float amount);
  void ShowGetButton() const;
  void HideGetButton() const;
  void PlaySidesConfettiParticles() const;

  FIELDS_OF(ScreenView, PlaceBar, SkinBar, RewardedButton, GetButton, SkipBtn, Gems, Hammers, gemsTransporter,
            hammersTransporter, Roulette, FortuneWheel, Cup, RubberContainer, Saved, SavedText, Rubber,
            limitedOffer, confettiParticles, confettiParticleVariants, rays, sparks, TitleRectTransform)

 protected:
  void OnInit() override;
  void OnAfterHide() override;

 private:
  void CheckFilled(Filler& bar);

  Choice<Rays> rays;
  Ref<Engine::ParticleSystem> sparks;
  Ref<Transform> TitleRectTransform;
  Engine::OwnedTween _title{Token()};
};

using LevelCompleteSplitter = ScreenSplitter<LevelComplete>;

/// A skin that the player may take home, or lose.
class CompleteSkinOpen : public ScreenView {
 public:
  Ref<AdsButton> GetItButton;
  Ref<ButtonView> LoseItButton;
  Ref<Vadirivu::Rays> Rays;
  Ref<View> RubberContainer;
  Ref<SceneObject> SkinLevelText;
  Ref<Engine::Label> SkinName;
  Ref<Engine::ParticleSystem> sparks;
  Ref<VodavaVozazu::Rubber::View::IProcessor> Rubber;

  FIELDS_OF(ScreenView, GetItButton, LoseItButton, Rays, RubberContainer, SkinLevelText, SkinName, sparks,
            Rubber)

 protected:
  void OnInit() override;
};

/// Dresses a band that is only looked at.
void Dress(VodavaVozazu::Rubber::View::IProcessor& rubber, Tornquil::Shop::CollectionType collection,
           int skin);

}  // namespace Vadirivu::Sprocklet::UI
