#pragma once

#include <typeinfo>

#include "engine/assets/data.h"
#include "engine/scene/scene.h"

namespace Engine {

/// "Vadirivu::Pin::IProcessor", for messages.
std::string NameOf(const std::type_info& type);

/// What the data reader must know about a class that data can name.
struct ComponentKind {
  const std::type_info& type;
  AnyField (*add)(SceneObject& object);
  AnyField (*fieldsOf)(Component& component);
  bool (*includes)(const Component& component);  // also more special ones
};
void NameComponent(const char* name, const ComponentKind& kind);

/// Lets data name a component. The .cpp of the feature ends with `static const NamedComponent<Processor>
/// pin("Pin");`. Nothing else refers to that file, so the libraries are linked whole.
template <class T>
struct NamedComponent {
  explicit NamedComponent(const char* name) {
    NameComponent(name,
                  {typeid(T), [](SceneObject& object) { return AnyField(object.Add<T>()); },
                   [](Component& component) { return AnyField(static_cast<T&>(component)); },
                   [](const Component& component) { return dynamic_cast<const T*>(&component) != nullptr; }});
  }
};

/// How a `Ref` of any type is tied to what data names.
struct RefLink {
  void* ref;
  const std::type_info& type;
  bool isNeeded;
  bool isTied;
  bool (*tie)(void* ref, Component& target);  // false when the target is no such type
};
void ReadRef(DataReader& reader, const RefLink& link);

template <class T, bool isNeeded>
void ReadRef(DataReader& reader, void* ref) {
  ReadRef(reader, {ref, typeid(T), isNeeded, static_cast<bool>(*static_cast<Ref<T>*>(ref)),
                   [](void* ref, Component& target) {
                     auto* found = dynamic_cast<T*>(&target);
                     if (found) *static_cast<Ref<T>*>(ref) = *found;
                     return found != nullptr;
                   }});
}

/// Data gives the path of an object that has a T, or describes a T in place.
template <class T>
void Visit(FieldVisitor& visitor, Ref<T>& ref) {
  visitor.Link(&ref, ReadRef<T, T::isNeeded>);
}

/// A `Ref` that data may leave out, even if its type is normally required.
template <class T>
struct OptionalRef : Ref<T> {
  using Ref<T>::Ref;
  OptionalRef(const Ref<T>& ref) : Ref<T>(ref) {}
};
template <class T>
void Visit(FieldVisitor& visitor, OptionalRef<T>& ref) {
  visitor.Link(static_cast<Ref<T>*>(&ref), ReadRef<T, false>);
}
/// Data gives the path of the object.
void Visit(FieldVisitor& visitor, Ref<SceneObject>& ref);

/// `prepare` sees the clone whole but asleep, before any of its hooks runs.
SceneObject& CloneTemplate(const Data& data, SceneObject& parent,
                           const std::function<void(SceneObject&)>& prepare = {});
void RefuseClone(SceneObject& clone, const Data& data, const std::type_info& needed);
void CheckTemplate(DataReader& reader, const Data& data,
                   void (*clone)(const Data& data, SceneObject& parent));

/// An object with all its components and children, as data describes it; one of its components is a T. What
/// it refers to lies inside it.
///
/// Data may build on another file and say only what differs: `{ "template": "pin.json", "components": {
/// "Pin": { "radius": 2 } }, "children": [{ "name": "Lock", "active": false }] }`. Components are met again
/// by their name, those described in place by their field and type, and children by their name; all else is
/// added. A more special kind takes the place of the template's: `"AdsButton": { "place": "Shop" }` of its
/// `"Button"`, and takes over that one's fields.
template <class T = SceneObject>
class Template {
 public:
  Template() = default;
  explicit Template(const Data& data) : _data(&data) {}
  explicit Template(const std::string& file) : _data(&LoadData(file)) {}

  explicit operator bool() const { return _data != nullptr; }

  /// Throws a `DataError` when the data is wrong; players get the missing T then. What a field holds was
  /// checked when the field was read.
  T& Clone(SceneObject& parent, const std::function<void(SceneObject&)>& prepare = {}) const {
    if (!_data) return None<T>();
    auto& clone = CloneTemplate(*_data, parent, prepare);
    if constexpr (std::same_as<T, SceneObject>) {
      return clone;
    } else {
      if (auto* found = clone.TryGet<T>()) return *found;
      RefuseClone(clone, *_data, typeid(T));
      return None<T>();
    }
  }

  friend void Visit(FieldVisitor& visitor, Template& value) {
    visitor.Link(&value,
                 [](DataReader& reader, void* value) { static_cast<Template*>(value)->Read(reader); });
  }

 private:
  void Read(DataReader& reader) {
    if (!reader.Given()) return;  // a feature may do without; it gets the missing T
    _data = reader.Described();
    if (_data)
      CheckTemplate(reader, *_data,
                    [](const Data& data, SceneObject& parent) { Template(data).Clone(parent); });
  }

  const Data* _data = nullptr;
};

}  // namespace Engine
