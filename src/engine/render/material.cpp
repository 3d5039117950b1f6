/*
 * Turns property names into small numbers, lays out a shader's properties as places in flat lists,
 * and keeps each material's own values in lists of the same layout. A shader builds its layout and
 * defaults when its fields are visited; a material copies the defaults, and its typed getters and
 * setters look up the place through the shader. Setters that change something take a new version
 * from one shared counter. Reading a material goes from template to shader to single values, as
 * each step overrides the one before.
 */
#include "engine/render/material.h"

#include <deque>
#include <map>

namespace Engine {

namespace {

struct Names {
  std::map<std::string, int, std::less<>> ids;
  std::deque<std::string> names;  // none of them ever moves
};
// Never freed, so names can still be asked for while other static objects are being destroyed.
Names& PropertyNames() {
  static Names& names = *new Names;
  return names;
}

/// Another number for each change of any material: equal numbers mean equal values, also in a copy.
int NextVersion() {
  static int version = 0;
  return ++version;
}

// These two kinds have the same storage, so each may be read and written as the other.
bool IsFourNumbers(Shader::Kind kind) {
  return kind == Shader::Kind::Color || kind == Shader::Kind::Vector;
}

}  // namespace

// The first name gets 0, the next 1, and so on; a known name gets its old number again. Numbers
// depend on the order of the calls, so they hold only within one run.
int PropertyId(std::string_view name) {
  auto& [ids, names] = PropertyNames();
  if (auto known = ids.find(name); known != ids.end()) return known->second;
  names.emplace_back(name);
  return ids[names.back()] = static_cast<int>(names.size()) - 1;
}

const std::string& PropertyName(int id) {
  static const std::string none = "None";
  auto& names = PropertyNames().names;
  return id >= 0 && id < std::ssize(names) ? names[static_cast<std::size_t>(id)] : none;
}

std::shared_ptr<Shader> Shader::FromData(DataReader& reader) {
  return ShareFromData<Shader>(reader);
}

// Each visit gives a new id and rebuilds the layout from nothing. One color, one float and an
// array of 2 get places 0, 4 and 5 with sizes 4, 1 and 8, which makes 13 floats of defaults.
void Shader::VisitFields(FieldVisitor& visitor) {
  static int lastId = 0;
  _id = ++lastId;
  FieldAccess::VisitFields<Files>(visitor, &_files);
  _properties.clear();
  _defaults.clear();
  int texturePlace = 0;
  auto add = [this](const std::string& name, Kind kind, const float* values, int size) {
    _properties.push_back({PropertyId(name), kind, static_cast<int>(_defaults.size()), size});
    // Arrays come without values, so their floats start as 0.
    values ? void(_defaults.insert(_defaults.end(), values, values + size))
           : _defaults.resize(_defaults.size() + static_cast<std::size_t>(size));
  };
  for (auto& [name, color] : _files.colors) add(name, Kind::Color, &color.r, 4);
  for (auto& [name, value] : _files.floats) add(name, Kind::Float, &value, 1);
  for (auto& [name, value] : _files.vectors) add(name, Kind::Vector, &value.x, 4);
  // Counts are corrected before any array is laid out, as the size of each decides the place of
  // the next.
  for (auto& [name, count] : _files.arrays) {
    if (count >= 1 && count <= 1024) continue;
    auto* reader = dynamic_cast<DataReader*>(&visitor);
    if (reader && reader->Given()) reader->Complain(*reader->Given(), name + ": expected 1 to 1024 places");
    count = 1;
  }
  for (auto& [name, count] : _files.arrays) add(name, Kind::Array, nullptr, 4 * count);
  // Textures count their places separately, as they index a material's slots, not its floats.
  // Their size field holds the kind of the missing texture instead.
  for (auto& [name, missing] : _files.textures)
    _properties.push_back({PropertyId(name), Kind::Texture, texturePlace++, static_cast<int>(missing)});
}

const Shader::Property* Shader::Find(int id) const {
  for (auto& property : _properties)
    if (property.id == id) return &property;
  return nullptr;
}

Material::Material(const Shared<Shader>& shader)
    : _shader(shader),
      _numbers(shader->_defaults),
      _textures(shader->_files.textures.size()),
      _version(NextVersion()) {}

Material::Material(const std::string& shader) : Material(LoadShared<Shader>("shaders/" + shader + ".json")) {}

std::shared_ptr<Material> Material::FromData(DataReader& reader) {
  return ShareFromData<Material>(reader);
}

const Shader::Property* Material::Find(int property) const {
  return _shader ? _shader->Find(property) : nullptr;
}
bool Material::Has(int property) const {
  return Find(property) != nullptr;
}

// Builds a material with the new defaults, carries over what fits by name, then replaces this one.
// Numbers need exactly the same kind here. An array going from 8 places to 3 keeps its first 12
// floats; one that grows keeps the new shader's defaults in the rest.
void Material::SetShader(const Shared<Shader>& shader) {
  if (shader == _shader) return;
  Material other(shader);
  for (auto& property : _shader->_properties) {
    int id = property.id;
    if (property.kind == Shader::Kind::Texture)
      other.SetSlot(id, Slot(id));
    else if (auto* same = other.Find(id); same && same->kind == property.kind)
      other.SetNumbers(id, same->kind, Numbers(id, same->kind), std::min(same->size, property.size));
  }
  *this = std::move(other);
}

// Null if the shader has no such property or its kind doesn't fit. The pointer leads into this
// material's own list, so don't keep it across a change of shader.
const float* Material::Numbers(int property, Shader::Kind kind) const {
  auto* found = Find(property);
  if (!found) return nullptr;
  bool fits = found->kind == kind || (IsFourNumbers(kind) && IsFourNumbers(found->kind));
  return fits ? &_numbers[static_cast<std::size_t>(found->place)] : nullptr;
}

void Material::SetNumbers(int property, Shader::Kind kind, const float* values, int count) {
  auto* numbers = const_cast<float*>(Numbers(property, kind));
  // Setting equal values leaves the version alone, so callers may set the same thing again and
  // again.
  if (!numbers || std::equal(values, values + count, numbers)) return;
  std::copy_n(values, count, numbers);
  _version = NextVersion();
}

Color Material::GetColor(int property) const {
  auto* numbers = Numbers(property, Shader::Kind::Color);
  return numbers ? Color{numbers[0], numbers[1], numbers[2], numbers[3]} : Color{};
}
void Material::SetColor(int property, const Color& color) {
  SetNumbers(property, Shader::Kind::Color, &color.r, 4);
}
float Material::GetFloat(int property) const {
  auto* numbers = Numbers(property, Shader::Kind::Float);
  return numbers ? *numbers : 0;
}
void Material::SetFloat(int property, float value) {
  SetNumbers(property, Shader::Kind::Float, &value, 1);
}
Vector4 Material::GetVector(int property) const {
  auto* numbers = Numbers(property, Shader::Kind::Vector);
  return numbers ? Vector4(numbers[0], numbers[1], numbers[2], numbers[3]) : Vector4(0);
}
void Material::SetVector(int property, const Vector4& value) {
  SetNumbers(property, Shader::Kind::Vector, &value.x, 4);
}

// Sizes count floats, four to a vector. The span looks straight into the material, without a copy.
std::span<const Vector4> Material::GetArray(int property) const {
  auto* numbers = Numbers(property, Shader::Kind::Array);
  if (!numbers) return {};
  return {reinterpret_cast<const Vector4*>(numbers), static_cast<std::size_t>(Find(property)->size / 4)};
}
// Surplus values are dropped, and places beyond the given ones keep what they had. A property that
// is no array has size 0, so nothing happens.
void Material::SetArray(int property, std::span<const Vector4> values) {
  auto count = std::min(values.size(), GetArray(property).size());
  if (count > 0) SetNumbers(property, Shader::Kind::Array, &values[0].x, static_cast<int>(count) * 4);
}

const Material::TextureSlot& Material::Slot(int property) const {
  // Stands in for any property that is no texture, so that getters needn't check for one.
  static const TextureSlot missing;
  auto* found = Find(property);
  return found && found->kind == Shader::Kind::Texture ? _textures[static_cast<std::size_t>(found->place)]
                                                       : missing;
}
void Material::SetSlot(int property, TextureSlot slot) {
  auto* found = Find(property);
  if (!found || found->kind != Shader::Kind::Texture || Slot(property) == slot) return;
  _textures[static_cast<std::size_t>(found->place)] = std::move(slot);
  _version = NextVersion();
}

Shared<Texture> Material::GetTexture(int property) const {
  return Slot(property).texture;
}
void Material::SetTexture(int property, const Shared<Texture>& texture) {
  auto& slot = Slot(property);
  SetSlot(property, {texture, slot.scale, slot.offset});
}
Vector2 Material::GetTextureScale(int property) const {
  return Slot(property).scale;
}
void Material::SetTextureScale(int property, const Vector2& scale) {
  auto& slot = Slot(property);
  SetSlot(property, {slot.texture, scale, slot.offset});
}
Vector2 Material::GetTextureOffset(int property) const {
  return Slot(property).offset;
}
void Material::SetTextureOffset(int property, const Vector2& offset) {
  auto& slot = Slot(property);
  SetSlot(property, {slot.texture, slot.scale, offset});
}

void Material::VisitFields(FieldVisitor& visitor) {
  Shared<Material> base;
  Shared<Shader> shader;
  visitor.Fields("template, shader", {base, shader});
  if (base) *this = *base;
  if (shader) SetShader(shader);
  // The longer name goes through the table of names too, so the visitor gets a string that
  // outlives this call.
  auto visit = [&](int id, const char* ending, AnyField value) {
    visitor.Field(PropertyName(*ending ? PropertyId(PropertyName(id) + ending) : id), value);
  };
  for (auto& [id, kind, place, size] : _shader->_properties) {
    auto at = static_cast<std::size_t>(place);
    if (kind == Shader::Kind::Texture) {
      auto& slot = _textures[at];
      visit(id, "", slot.texture);
      visit(id, ".scale", slot.scale);
      visit(id, ".offset", slot.offset);
    } else if (kind == Shader::Kind::Float) {
      visit(id, "", _numbers[at]);
    } else if (kind == Shader::Kind::Array) {
      // Starts empty: if the visitor puts nothing in, the array stays as the template or the
      // shader left it.
      std::vector<Vector4> values;
      visit(id, "", values);
      SetArray(id, values);
    } else {
      // Vectors pass through here as colors as well.
      auto color = GetColor(id);
      visit(id, "", color);
      SetColor(id, color);
    }
  }
  // The visitor may have written straight into the floats and slots, past the setters, and a
  // template's version was copied along with its values.
  _version = NextVersion();
}

}  // namespace Engine
