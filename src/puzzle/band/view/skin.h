#pragma once

#include "engine/render/spline.h"
#include "puzzle/band/view/view.h"

namespace Vadirivu::Tornquil::Shop {

using VodavaVozazu::Rubber::View::CollectionType;

/// A skin of bands: a file in `assets/puzzle/band/view/skins/`.
struct VarnShopItem {
  Engine::Shared<Engine::Material> material;
  RubberMeshType meshType = RubberMeshType::Tube;
  std::vector<Engine::PiecesRenderer::Channel> meshGeneratorChannels;  // of a chain
  Engine::Shared<Engine::Mesh> torusMesh;                              // off its pins; none is a smooth ring
  float outlineIntensity = 0, outlineWidth = 0.05f;
  Color outlineColor, glowColor;
  FIELDS(material, meshType, meshGeneratorChannels, torusMesh, outlineIntensity, outlineWidth, outlineColor,
         glowColor)
};

}  // namespace Vadirivu::Tornquil::Shop

namespace Vadirivu::VodavaVozazu::Rubber::View::Skin {

struct Settings {
  int id = -1;
  Asset<Tornquil::Shop::VarnShopItem> skinData;
  FIELDS(id, skinData)
};
using List = std::vector<Settings>;

/// The one with this id, if there is one.
const Settings* Find(const List& skins, int id);
/// Dresses the band. The outline is that of the skin, or its glow.
void Wear(const Settings& skin, bool glows, IProcessor& view);

}  // namespace Vadirivu::VodavaVozazu::Rubber::View::Skin
