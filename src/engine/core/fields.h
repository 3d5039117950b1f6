#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// Lists the fields of a type once, for data files, saved bytes, the debug menu and everything else that
/// walks through its values.
///
///   struct Settings {
///     float radius = 0.6f;
///     std::vector<int> skins;
///     FIELDS(radius, skins)
///   };
///
/// A record with conditional fields writes the function by hand: it may call `visitor.Fields` often. The
/// function is a template: only code that walks through the fields compiles it, not every file that includes
/// the type. So types inside of functions can't have it.
#define FIELDS(...)                              \
  friend struct Engine::FieldAccess;             \
  template <class Visitor>                       \
  void VisitFields(Visitor& visitor) {           \
    visitor.Fields(#__VA_ARGS__, {__VA_ARGS__}); \
  }

/// The fields of the base class, then one's own: `FIELDS_OF(ScreenView, title, bar)`.
#define FIELDS_OF(Base, ...)                                                   \
  friend struct Engine::FieldAccess;                                           \
  template <class Visitor>                                                     \
  void VisitFields(Visitor& visitor) {                                         \
    Engine::FieldAccess::VisitFields<Base>(visitor, static_cast<Base*>(this)); \
    visitor.Fields(#__VA_ARGS__, {__VA_ARGS__});                               \
  }

/// An enumeration whose values data files call by their names: `NAMED_ENUM(Axis, None = -1, Left, Right)`.
/// Only plain numbers can be given.
#define NAMED_ENUM(Name, ...)                \
  enum class Name { __VA_ARGS__ };           \
  inline Engine::EnumValues ValuesOf(Name) { \
    return {#__VA_ARGS__};                   \
  }

/// The same for bits, of which data may name several: "Gem + Picture".
#define NAMED_FLAGS(Name, ...)               \
  enum class Name { __VA_ARGS__ };           \
  inline Engine::EnumValues ValuesOf(Name) { \
    return {#__VA_ARGS__, true};             \
  }

namespace Engine {

class DataReader;
class FieldVisitor;

/// A value on its way to a visitor. Only `visit` knows its type, so that a visitor is compiled only once.
struct AnyField {
  template <class T>
    requires(!std::same_as<T, AnyField>)
  AnyField(T& value)
      : value(&value),
        visit([](FieldVisitor& visitor, void* value) { Visit(visitor, *static_cast<T*>(value)); }) {}

  void* value;
  void (*visit)(FieldVisitor& visitor, void* value);
};

struct AnyRecord {
  void* value;
  void (*visitFields)(FieldVisitor& visitor, void* value);
};

struct EnumValues {
  std::string_view text;  // "None = -1, OnPin, Locked"
  bool areFlags = false;

  struct Value {
    std::string_view name;
    int number;
  };
  std::vector<Value> All() const;
  std::optional<int> Find(std::string_view name) const;
  std::string Names() const;  // "None, OnPin, Locked"
};

/// A list as a visitor sees it.
class AnyList {
 public:
  virtual std::size_t Size() const = 0;
  virtual void Resize(std::size_t size) = 0;
  virtual AnyField Item(std::size_t index) = 0;
  virtual AnyField Key(std::size_t index) { return Item(index); }  // of a dictionary
};

/// Walks through a value and overrides the kinds of fields that it cares for. A new use of the field lists is
/// a new visitor; a new kind of field is a `Visit` for its type, in the namespace of the type or in this one.
class FieldVisitor {
 public:
  virtual ~FieldVisitor() = default;

  virtual void Bool(bool&) {}
  virtual void Integer(std::int64_t&, int /*bytes*/, bool /*isSigned*/) {}
  virtual void Floats(float* /*values*/, int /*count*/) {}
  virtual void Color(float* rgba) { Floats(rgba, 4); }
  virtual void Text(std::string&) {}
  /// A number that people write as a name: either of them may be read or set.
  virtual void NamedNumber(std::int32_t& /*number*/, std::string& name) { Text(name); }
  virtual void Enum(int&, const EnumValues&) {}
  virtual void List(AnyList&) {}
  virtual void Dictionary(AnyList&) {}
  virtual void Record(AnyRecord record) { record.visitFields(*this, record.value); }
  virtual void Field(std::string_view /*name*/, AnyField field) { field.visit(*this, field.value); }
  /// A field that points out of its record, to a scene object or another file. Only data files can tie it.
  virtual void Link(void* /*link*/, void (*)(DataReader& reader, void* link)) {}

  /// Calls `Field` for each, with its name out of "radius, skins".
  void Fields(std::string_view names, std::initializer_list<AnyField> fields);
};

/// Takes the first name off "radius, skins".
std::string_view TakeName(std::string_view& names);

struct FieldAccess {
  template <class T>
  static constexpr bool HasFields = requires(T& value, FieldVisitor& visitor) { value.VisitFields(visitor); };
  template <class T>
  static void VisitFields(FieldVisitor& visitor, void* record) {
    static_cast<T*>(record)->VisitFields(visitor);
  }
};

/// Keeps the order in which its entries were written. The first entry of a key counts.
template <class Key, class Value>
struct ListedDictionary : std::vector<std::pair<Key, Value>> {
  Value* Find(const Key& key) {
    for (auto& entry : *this)
      if (entry.first == key) return &entry.second;
    return nullptr;
  }
  const Value* Find(const Key& key) const { return const_cast<ListedDictionary*>(this)->Find(key); }
  const Key* FindKey(const Value& value) const {
    for (auto& entry : *this)
      if (entry.second == value) return &entry.first;
    return nullptr;
  }
  /// A default value when there is none.
  Value Get(const Key& key) const {
    auto* found = Find(key);
    return found ? *found : Value{};
  }
  void Set(const Key& key, Value value) {
    if (auto* found = Find(key)) {
      *found = std::move(value);
    } else {
      this->emplace_back(key, std::move(value));
    }
  }
  /// Changes nothing when there is none.
  void SetValue(const Key& key, Value value) {
    if (auto* found = Find(key)) *found = std::move(value);
  }
  /// False when there is one already: it stays.
  bool Add(const Key& key, Value value) {
    if (Find(key)) return false;
    this->emplace_back(key, std::move(value));
    return true;
  }
  void Remove(const Key& key) {
    std::erase_if(*this, [&](auto& entry) { return entry.first == key; });
  }
  std::vector<Key> Keys() const {
    std::vector<Key> keys;
    for (auto& entry : *this) keys.push_back(entry.first);
    return keys;
  }
  std::vector<Value> Values() const {
    std::vector<Value> values;
    for (auto& entry : *this) values.push_back(entry.second);
    return values;
  }
  /// For many look-ups. Throws when a key comes twice.
  std::map<Key, Value> CreateDictionary() const {
    std::map<Key, Value> dictionary(this->begin(), this->end());
    if (dictionary.size() < this->size()) throw std::invalid_argument("a key comes twice");
    return dictionary;
  }
};

inline void Visit(FieldVisitor& visitor, bool& value) {
  visitor.Bool(value);
}
inline void Visit(FieldVisitor& visitor, float& value) {
  visitor.Floats(&value, 1);
}
inline void Visit(FieldVisitor& visitor, double& value) {
  auto single = static_cast<float>(value);
  visitor.Floats(&single, 1);
  if (single != static_cast<float>(value)) value = single;
}
inline void Visit(FieldVisitor& visitor, std::string& value) {
  visitor.Text(value);
}

template <std::integral T>
void Visit(FieldVisitor& visitor, T& value) {
  std::int64_t wide = value;
  visitor.Integer(wide, sizeof(T), std::is_signed_v<T>);
  value = static_cast<T>(wide);
}

template <class T>
  requires std::is_enum_v<T>
void Visit(FieldVisitor& visitor, T& value) {
  int number = static_cast<int>(value);
  visitor.Enum(number, ValuesOf(value));
  value = static_cast<T>(number);
}

/// What data calls a value: "Duck".
template <class T>
  requires std::is_enum_v<T>
std::string NameOf(T value) {
  for (auto& [name, number] : ValuesOf(value).All())
    if (number == static_cast<int>(value)) return std::string(name);
  return std::to_string(static_cast<int>(value));
}

template <class T>
  requires FieldAccess::HasFields<T>
void Visit(FieldVisitor& visitor, T& record) {
  visitor.Record({&record, FieldAccess::VisitFields<T>});
}

template <class T>
void Visit(FieldVisitor& visitor, std::vector<T>& items) {
  struct List final : AnyList {
    explicit List(std::vector<T>& items) : items(items) {}
    std::size_t Size() const override { return items.size(); }
    void Resize(std::size_t size) override { items.resize(size); }
    AnyField Item(std::size_t index) override { return items[index]; }
    std::vector<T>& items;
  } list(items);
  visitor.List(list);
}

template <class K, class V>
void Visit(FieldVisitor& visitor, ListedDictionary<K, V>& entries) {
  struct Dictionary final : AnyList {
    explicit Dictionary(ListedDictionary<K, V>& entries) : entries(entries) {}
    std::size_t Size() const override { return entries.size(); }
    void Resize(std::size_t size) override { entries.resize(size); }
    AnyField Item(std::size_t index) override { return entries[index].second; }
    AnyField Key(std::size_t index) override { return entries[index].first; }
    ListedDictionary<K, V>& entries;
  } dictionary(entries);
  visitor.Dictionary(dictionary);
}

}  // namespace Engine
