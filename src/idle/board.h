#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "idle/data.h"

namespace Vadirivu::Idler {

NAMED_ENUM(OtherIconType, None = -1, Computer, Smile, Reward)
/// What somebody wants looks different from what there is.
NAMED_ENUM(BackgroundIconType, Black, Customer)

/// A sign that floats over a person or a building: an icon and a count such as 3/6. It faces the camera by
/// itself, as that never turns.
class Board final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void SetIcon(ProductType type);
  void SetIcon(OtherIconType type);
  void SetIcon(CurrencyType type);
  void SetIcon(BackgroundIconType type);
  void SetProgress(int progress, int most);
  void SetText(const std::string& text);
  /// Shows the time until something is ready, and how much of it has passed, 0 to 1.
  void SetCountdown(int seconds, float passed);
  /// Above all else; only some have a place for it.
  void SetTitle(const std::string& words);
  /// Only the icon is left.
  void HideText();
  void Show();
  void Hide() { Object().SetActive(false); }
  /// While the player stands before it.
  void SetBig(bool isBig);
  /// It makes room for something that matters more.
  void SetYielding(bool isYielding);
  /// As it will be when it has grown.
  Vector2 Size();
  int Progress() const { return _progress; }
  bool IsIconOnly() const { return !text->Object().IsActive(); }

 private:
  struct Icons {
    ListedDictionary<ProductType, Engine::Sprite> products;
    ListedDictionary<OtherIconType, Engine::Sprite> others;
    ListedDictionary<CurrencyType, Engine::Sprite> currencies;
    ListedDictionary<BackgroundIconType, Engine::Sprite> backgrounds;
    Engine::Sprite clock;
    FIELDS(products, others, currencies, backgrounds, clock)
  };
  void SetSprite(const Engine::Sprite* sprite);
  float Scale();
  void Grow();

  Asset<Icons> icons;
  Ref<Engine::Image> icon;
  Ref<Engine::Label> text;
  Engine::OptionalRef<Engine::Label> title;
  Engine::OptionalRef<Engine::Image> bar;
  Ref<SceneObject> track;  // behind the bar
  Vector2 size{130, 74}, sizeOfIcon{72, 74};
  FIELDS(icons, icon, text, title, bar, track, size, sizeOfIcon)
  int _progress = 0;
  bool _isBig = false, _isYielding = false;
  float _scale = 0;  // at rest
};

}  // namespace Vadirivu::Idler
