#pragma once

#include "engine/render/texture.h"
#include "puzzle/level/level.h"

namespace Vadirivu::Older {

/// How all bands look.
struct MaterialPalette {
  std::string type;
  bool isPlain = false;  // no patterns
  bool isFlat = false;   // no shades
  Engine::Shared<Engine::Texture> matCap;
  float outline = 0,
        outline2D = 0;  // its width, and that in the view without depth; 0 leaves the outline of the skin
  Engine::ListedDictionary<Tornquil::Shop::CollectionType, Engine::Color> outlineColors;
  FIELDS(type, isPlain, isFlat, matCap, outline, outline2D, outlineColors)
};

/// How developers can have the board drawn. Their choice stays for the following levels.
class Looks final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void Begin(const VodavaVozazu::Level::IProcessor& level);

  /// Without depth.
  static bool Is2D();
  void Set2D(bool is2D);

  static bool IsVibrating();
  void SetVibrating(bool isVibrating);

  /// Bands without patterns and reflections, which then don't vibrate either.
  static bool IsSimple();
  void SetSimple(bool isSimple);

  const std::vector<MaterialPalette>& Palettes() const { return *palettes; }
  const MaterialPalette& Palette() const;
  void SetPalette(const std::string& type);

  // Until the level ends.
  int shadows = 0;
  bool areOutlined = true, areSimple = false;
  void SetShadows(VodavaVozazu::Rubber::View::Shadow::ShadowType type) const;
  void SetOutlined(bool isOutlined) const;
  void SetDetail(int sides) const;

  FIELDS(palettes)

 private:
  bool IsPlain() const { return Palette().isPlain || IsSimple(); }
  void Dress(VodavaVozazu::Rubber::View::IProcessor& band) const;
  void SetOutline(VodavaVozazu::Rubber::View::IProcessor& band) const;
  static void Flatten();

  Asset<std::vector<MaterialPalette>> palettes;
  Ref<const VodavaVozazu::Level::IProcessor> _level;
  std::vector<VodavaVozazu::Rubber::View::Material::IProperty<float>*> _stillness;  // no band swings with it
};

}  // namespace Vadirivu::Older
