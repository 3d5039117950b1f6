#pragma once

#include <span>

#include "engine/render/texture.h"

namespace Engine {

/// The number of a material property, always the same for the same name. "None" is a name like any other,
/// which no material has: a slot to skip.
int PropertyId(std::string_view name);
const std::string& PropertyName(int id);

NAMED_ENUM(BlendMode, None, Alpha, Add, Multiply)

/// What a texture property shows that has no texture.
NAMED_ENUM(MissingTexture, White, Clear, Flat)

/// How a kind of material is drawn, and which properties it has: a file in `assets/shaders/`.
class Shader {
 public:
  enum class Kind { Float, Color, Vector, Array, Texture };
  struct Property {
    int id;
    Kind kind;
    int place;  // of its first number in the material, or among its textures
    int size;   // in numbers; of a texture, what it shows without one
  };
  const std::vector<Property>& Properties() const { return _properties; }
  const Property* Find(int id) const;

  struct Files {
    std::vector<std::string> vertex, fragment;  // each glued together
    BlendMode blend = BlendMode::None;
    bool hasDepth = true;  // hides what lies behind it
    bool isTwoSided = false;
    int order = 0;  // of solid things: what mostly lies behind others comes last, and is drawn less
    ListedDictionary<std::string, float> floats;
    ListedDictionary<std::string, Color> colors;
    ListedDictionary<std::string, Vector4> vectors;
    ListedDictionary<std::string, int> arrays;  // of vectors, by their length
    ListedDictionary<std::string, MissingTexture> textures;
    FIELDS(vertex, fragment, blend, hasDepth, isTwoSided, order, floats, colors, vectors, arrays, textures)
  };
  const Files& GetFiles() const { return _files; }
  int Id() const { return _id; }

  static std::shared_ptr<Shader> FromData(DataReader& reader);

 private:
  friend class Graphics;
  friend class Material;
  void VisitFields(FieldVisitor& visitor);
  friend struct FieldAccess;

  int _id = 0;
  Files _files;
  std::vector<Property> _properties;
  std::vector<float> _defaults;
  mutable GpuCopy _gpu;
};

/// What a thing looks like: a shader and values for its properties. In data, `{ "shader":
/// "shaders/toon.json", "_Color":
/// "#ff3b4e", "_MainTex": "stripes.svg", "_MainTex.scale": [14, 1] }`, or `"template": "band.json"` and what
/// differs.
///
/// Reading a property that it doesn't have gives white, 0, no texture, scale 1 or offset 0; setting one does
/// nothing.
class Material {
 public:
  Material() = default;
  explicit Material(const Shared<Shader>& shader);
  explicit Material(const std::string& shader);

  const Shared<Shader>& GetShader() const { return _shader; }
  /// Keeps the values of all properties that both have.
  void SetShader(const Shared<Shader>& shader);
  bool Has(int property) const;

  Color GetColor(int property) const;
  void SetColor(int property, const Color& color);
  float GetFloat(int property) const;
  void SetFloat(int property, float value);
  Vector4 GetVector(int property) const;
  void SetVector(int property, const Vector4& value);
  /// Empty when it has none. An empty array is never written; a longer one than fits is cut.
  std::span<const Vector4> GetArray(int property) const;
  void SetArray(int property, std::span<const Vector4> values);

  Shared<Texture> GetTexture(int property) const;
  void SetTexture(int property, const Shared<Texture>& texture);
  Vector2 GetTextureScale(int property) const;
  void SetTextureScale(int property, const Vector2& scale);
  Vector2 GetTextureOffset(int property) const;
  void SetTextureOffset(int property, const Vector2& offset);

  /// Higher after each change of a value.
  int Version() const { return _version; }

  static std::shared_ptr<Material> FromData(DataReader& reader);

 private:
  friend class Graphics;
  friend struct FieldAccess;
  struct TextureSlot {
    Shared<Texture> texture;
    Vector2 scale{1}, offset{0};
    bool operator==(const TextureSlot&) const = default;
  };

  void VisitFields(FieldVisitor& visitor);
  const Shader::Property* Find(int property) const;
  const float* Numbers(int property, Shader::Kind kind) const;
  void SetNumbers(int property, Shader::Kind kind, const float* values, int count);
  const TextureSlot& Slot(int property) const;
  void SetSlot(int property, TextureSlot slot);

  Shared<Shader> _shader;
  std::vector<float> _numbers;
  std::vector<TextureSlot> _textures;
  int _version = 0;
};

}  // namespace Engine
