#pragma once

#include <any>
#include <memory>

#include "engine/assets/data.h"
#include "engine/core/ref.h"

namespace Engine {

/// A texture, a mesh or a material: made once, out of data or by code, and used by many. A missing one is
/// `None<T>()`.
///
/// In data, braces describe it in place and a text names its file. Whoever names the same file shares the
/// same thing.
template <class T>
class Shared {
 public:
  Shared() = default;
  Shared(std::shared_ptr<T> thing) : _thing(std::move(thing)) {}
  Shared(T thing) : _thing(std::make_shared<T>(std::move(thing))) {}

  explicit operator bool() const { return _thing != nullptr; }
  T& operator*() const { return _thing ? *_thing : None<T>(); }
  T* operator->() const { return &**this; }
  bool operator==(const Shared& other) const { return _thing == other._thing; }

  friend void Visit(FieldVisitor& visitor, Shared& value) {
    visitor.Link(&value, [](DataReader& reader, void* link) {
      if (!reader.Given()) return;
      static_cast<Shared*>(link)->_thing = T::FromData(reader);
    });
  }

 private:
  std::shared_ptr<T> _thing;
};

/// For the `FromData` of what is described by its `FIELDS`.
template <class T>
std::shared_ptr<T> ShareFromData(DataReader& reader) {
  auto* data = reader.Described();
  if (!data) return nullptr;
  if (!data->made.has_value()) {
    auto thing = std::make_shared<T>();
    data->made = thing;
    reader.ReadShared(*data, *thing);
  }
  auto* made = std::any_cast<std::shared_ptr<T>>(&data->made);
  if (!made) reader.Complain(*reader.Given(), "elsewhere this is read as something else");
  return made ? *made : nullptr;
}

/// The same from code: `LoadShared<Material>("materials/red.json")`. Throws a `DataError` when it is wrong.
template <class T>
Shared<T> LoadShared(const std::string& file) {
  Data name;
  name.kind = Data::Kind::Text;
  name.text = name.name = file;
  Shared<T> thing;
  DataReader reader;
  reader.Read(name, thing);
  reader.Finish();
  return thing;
}

}  // namespace Engine
