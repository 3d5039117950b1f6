/*
 * Checks how a material stores values by property id, how one is read from data on top of a
 * template, and how renderers share or copy it. The shader decides which properties exist: setting
 * others changes nothing, and reading them gives defaults.
 */
#include "engine/render/material.h"

#include "engine/render/renderer.h"

namespace Engine {

// The toon shader lacks map, which belongs to band.
static const int color = PropertyId("_Color"), pattern = PropertyId("_MainTex"),
                 map = PropertyId("_VibrationMap"), missing = PropertyId("_Missing"),
                 none = PropertyId("None");

TEST(Material, AnswersForWhatItLacksAndIgnoresWhatItCannotHold) {
  Material material("toon");
  auto before = material.Version();
  for (int id : {missing, none, map}) {
    material.SetColor(id, {0, 0, 0, 1});
    material.SetFloat(id, 3);
    material.SetVector(id, Vector4(3));
    material.SetArray(id, std::vector{Vector4(3)});
    material.SetTextureScale(id, {3, 3});
    EXPECT_FALSE(material.Has(id));
    EXPECT_EQ(material.GetColor(id), Color());
    EXPECT_EQ(material.GetFloat(id), 0);
    EXPECT_EQ(material.GetVector(id), Vector4(0));
    EXPECT_TRUE(material.GetArray(id).empty());
    EXPECT_FALSE(material.GetTexture(id));
    EXPECT_EQ(material.GetTextureScale(id), Vector2(1));
    EXPECT_EQ(material.GetTextureOffset(id), Vector2(0));
  }
  // Setters that had no effect must not count as a change either.
  EXPECT_EQ(material.Version(), before);
}

TEST(Material, KeepsTheLengthOfItsArrays) {
  Material material("band");
  std::vector<Vector4> values(40, Vector4(1));
  // The shader's array has 32 places, so the last 8 values are cut off.
  material.SetArray(map, values);
  EXPECT_EQ(material.GetArray(map).size(), 32u);
  EXPECT_EQ(material.GetArray(map)[31], Vector4(1));
  // An empty or shorter list overwrites just the places it covers; the rest keep their values.
  material.SetArray(map, {});
  EXPECT_EQ(material.GetArray(map)[0], Vector4(1));
  material.SetArray(map, std::span(values).first(1));
  EXPECT_EQ(material.GetArray(map)[1], Vector4(1));
}

struct Look {
  Shared<Material> base, derived;
  FIELDS(base, derived)
};

TEST(Material, BuildsOnAnotherAndTellsMistakes) {
  auto& data = ParseData(R"({
    "base": { "shader": "shaders/toon.json", "_Color": "#ff0000", "_MainTex": "looks/stripes.svg" },
    "derived": { "template": "looks/glossy.json", "shader": "shaders/band.json", "_Color": "#00ff00", "_MainTex.scale": [14, 1] }
  })",
                         "look.json");
  Look look;
  DataReader reader;
  reader.Read(data, look);
  reader.Finish();
  EXPECT_EQ(look.derived->GetColor(color), (Color{0, 1, 0, 1}));
  EXPECT_EQ(look.derived->GetTextureScale(pattern), Vector2(14, 1));
  // Not named in the data above, so it comes from the template, though the shader has been
  // replaced.
  EXPECT_TRUE(look.derived->GetTexture(PropertyId("_MatCap")));
  EXPECT_TRUE(look.derived->Has(map));
  EXPECT_EQ(look.base->GetTexture(pattern)->Width(), 64);

  auto& wrong = ParseData(R"({ "base": { "shader": "shaders/toon.json", "_Colour": 1 } })", "look.json");
  DataReader second;
  second.Read(wrong, look);
  // Reading alone doesn't complain about the misspelt name; Finish() does, so it must be called
  // after Read().
  EXPECT_THROW(second.Finish(), DataError);
}

TEST(Renderer, OwnsACopyUntilASharedMaterialIsSetAgain) {
  Shared<Material> shared(Material("toon"));
  MeshRenderer one, other;
  one.SetSharedMaterial(shared);
  other.SetSharedMaterial(shared);
  // The first call makes a copy for this renderer, so other still shows the shared material
  // unchanged.
  one.OwnMaterial().SetColor(color, {1, 0, 0, 1});
  EXPECT_EQ(one.ShownMaterial().GetColor(color), (Color{1, 0, 0, 1}));
  EXPECT_EQ(other.ShownMaterial().GetColor(color), Color());
  // Slot 1 gets a copy of its own, and slot 0 stays red.
  one.OwnMaterial(1).SetColor(color, {0, 1, 0, 1});  // a slot that nobody filled shows the one before
  EXPECT_EQ(one.ShownMaterial(0).GetColor(color), (Color{1, 0, 0, 1}));
  // Drops the copy: the very object that is shared is shown again, not an equal one.
  one.SetSharedMaterial(shared);
  EXPECT_EQ(&one.ShownMaterial(), &*shared);
}

}  // namespace Engine
