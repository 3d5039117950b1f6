/*
 * Turns parsed data into a tree of scene objects. `Clone` adds an empty object, `Describe` reads
 * the data into it, and the field visits lead back into `TemplateReader` for the base template,
 * the components, the children and the references. The reader carries the state: the object and
 * component being filled, and how many components were there before the current list. Each nested
 * read exchanges these and puts them back. References by path are tied last, when the tree they
 * point into is whole.
 */
#include "engine/scene/template.h"

#include <cxxabi.h>

#include <algorithm>
#include <cassert>
#include <map>
#include <typeindex>

namespace Engine {

/// Made on first use: components are named before `main`, in any order.
static std::map<std::string_view, ComponentKind>& NamedComponents() {
  static std::map<std::string_view, ComponentKind> components;
  return components;
}
// Points into the nodes of `NamedComponents`, which a `std::map` leaves in place when more names
// are added.
static std::map<std::type_index, const ComponentKind*>& ComponentTypes() {
  static std::map<std::type_index, const ComponentKind*> types;
  return types;
}

// True when `component` is of the class of `plain` or derives from it. A class that was never
// named includes nothing.
static bool Includes(const Component& plain, const Component& component) {
  auto kind = ComponentTypes().find(typeid(plain));
  return kind != ComponentTypes().end() && kind->second->includes(component);
}

void NameComponent(const char* name, const ComponentKind& kind) {
  auto [named, isNewName] = NamedComponents().emplace(name, kind);
  [[maybe_unused]] bool isNewType = ComponentTypes().emplace(kind.type, &named->second).second;
  assert(isNewName && "two components have the same name");
  assert(isNewType && "two files define a class of the same name: the linker would silently keep only one");
}

std::string NameOf(const std::type_info& type) {
  // The demangled name is allocated with `malloc`, hence `std::free` as the deleter.
  std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                              std::free);
  return name.get();
}

/// Fills objects from data. An object that builds on a template is read twice: first the template, then what
/// it says itself, which meets the components and children that are there by then.
class TemplateReader {
 public:
  /// Where the data of a component describes this one in place: "locks/2". Empty for the object's own;
  /// nothing in a list, where several of a kind may stand.
  static std::optional<std::string> FieldOf(const DataReader& reader, const Data& data) {
    // Walks up from the data to that of the current component, putting each name in front. With
    // `"skin": { "ring": { "Ring": {} } }` it gets "ring/", then "skin/ring/".
    std::string field;
    if (!reader.current.component) return field;
    for (auto* around = data.parent; around && around != reader.current.data; around = around->parent) {
      if (around->kind == Data::Kind::List) return {};
      field = around->name + "/" + field;
    }
    return field;
  }

  /// What a member like `"Pin": { ... }` describes. One that a template has made in the same field is met
  /// again, also when one of them is a more special kind: that stays.
  static Component* ReadComponent(DataReader& reader, const Data& data) {
    auto named = NamedComponents().find(data.name);
    if (named == NamedComponents().end()) {
      reader.Complain(data, "there is no component of this name");
      return nullptr;
    }
    auto& kind = named->second;
    auto field = FieldOf(reader, data);
    auto& components = reader.object->_components;
    // Looks only at the first `inherited` components, so two entries of the same list never merge.
    // Holder and field must match too. It returns the slot rather than the component, as `Replace`
    // has to swap what the slot owns.
    auto find = [&](auto isMet) -> std::unique_ptr<Component>* {
      for (std::size_t i = 0; i < reader.inherited && field; ++i)
        if (auto& known = *components[i];
            known._holder == reader.current.component && known._field == *field && isMet(known))
          return &components[i];
      return nullptr;
    };
    // The exact type goes first: with a "Button" and an "AdsButton" in the template, data for
    // "Button" must not land in the special one.
    auto* known = find([&](auto& component) { return typeid(component) == kind.type; });
    if (!known) known = find(kind.includes);
    if (known) {
      auto& component = **known;  // which stays in its place while its parts are added
      ReadFields(reader, data, component, kind.fieldsOf(component));
      return &component;
    }
    // `add` appends, so the new component is the last. Holder and field are set before its fields
    // are read, because a later reading finds it by them.
    auto fields = kind.add(*reader.object);
    auto& component = *components.back();
    component._holder = reader.current.component;
    if (field) component._field = *field;
    // Now the other way round: an inherited component that is plainer than the new one. Its old
    // data is read into the new one first, and the data at hand after that, so the latter wins.
    known = find([&](auto& plain) { return Includes(plain, component); });
    if (known) Replace(reader, *known, fields);
    ReadFields(reader, data, component, fields);
    return &component;
  }

  static void ReadComponents(DataReader& reader, const Data& data) {
    // With two components from the template and three entries here, only those two can be met
    // again. A nested object counts its own and then restores this number.
    auto outer = std::exchange(reader.inherited, reader.object->_components.size());
    for (auto& item : data.items) ReadComponent(reader, item);
    reader.inherited = outer;
  }

  static void ReadFields(DataReader& reader, const Data& data, Component& component, AnyField fields) {
    // `current` tells components described inside these fields who holds them. `described`
    // remembers the data, in reading order, in case `Replace` must read it again.
    auto outer = std::exchange(reader.current, {&component, &data});
    reader.described.push_back(reader.current);
    reader.Read(data, fields);
    reader.current = outer;
  }

  /// The last component replaces a plainer one, and takes over its parts and fields.
  static void Replace(DataReader& reader, std::unique_ptr<Component>& place, AnyField fields) {
    auto& components = reader.object->_components;
    // [Button, Skin, AdsButton] becomes [AdsButton, Skin, Button], then loses its last. The order
    // stays, and so does the number of inherited components.
    std::swap(place, components.back());
    auto& component = *place;
    std::shared_ptr<Component> plain = std::move(components.back());
    components.pop_back();
    // Parts are found by their holder. Without the new one, reading the old data again would add
    // each a second time.
    for (auto& part : components)
      if (part->_holder == plain.get()) part->_holder = &component;
    reader.Drop(*plain);
    // Walks through a copy, since `ReadFields` appends to `described`.
    for (auto& [described, data] : std::vector(reader.described))
      if (described == plain.get()) ReadFields(reader, *data, component, fields);
    // `described` still lists the old address, and a new component there would be mistaken for the
    // old one.
    reader.Afterwards([plain] {});  // until then, no other has its address
  }

  static void Describe(DataReader& reader, const Data& data, SceneObject& object) {
    // `around` is the stack of data being read right now. Two siblings may build on the same
    // template, but one that leads back to itself would never end.
    if (std::ranges::count(reader.around, &data)) return reader.Complain(data, "this contains itself");
    reader.around.push_back(&data);
    auto* outer = std::exchange(reader.object, &object);
    reader.Read(data, object);
    reader.object = outer;
    reader.around.pop_back();
  }

  static void ReadChildren(DataReader& reader) {
    auto* data = reader.Given(Data::Kind::List, "a list");
    if (!data) return;
    auto known = reader.object->_children.size();  // from the template
    for (auto& item : data->items) {
      auto* name = item.Find("name");
      // Only children from the template are met by name; of several with the same name, the last.
      // One without a name is always added. "Object" stands until the data's own name is read.
      SceneObject* child = nullptr;
      for (std::size_t i = 0; i < known && name; ++i)
        if (reader.object->_children[i]->Name() == name->text) child = reader.object->_children[i].get();
      Describe(reader, item, child ? *child : reader.object->AddChild("Object"));
    }
  }

  static SceneObject& Clone(const Data& data, SceneObject& parent,
                            const std::function<void(SceneObject&)>& prepare) {
    if (&parent == &None<SceneObject>()) return parent;
    auto& object = parent.AddChild("Object");
    // Raised before any component is added, and lowered only after `prepare`, so that the last
    // `RefreshActive` finds a complete object.
    object._isBuilding = true;
    object.RefreshActive();
    try {
      DataReader reader;
      Describe(reader, data, object);
      reader.Finish();
    } catch (const DataError&) {
      // The parent must not keep a half-read child. This covers mistakes found in `Finish` as
      // well.
      object.Destroy();
      throw;
    }
    if (prepare) prepare(object);
    object._isBuilding = false;
    object.RefreshActive();
    return object;
  }
};

// Data may leave the reference out, describe one component in braces, or give a path. Braces are
// tied at once, as the component exists by then; a path waits until all is read.
void ReadRef(DataReader& reader, const RefLink& link) {
  auto* data = reader.Given();
  if (!data) {
    if (link.isNeeded && !link.isTied) {
      // A template that this builds on may have named it, and ties it only when all is read.
      reader.Afterwards([&reader, isTied = link.isTied, record = reader.RecordData(),
                         name = reader.FieldName(), type = &link.type, ref = link.ref, tied = reader.Tied()] {
        if (!isTied && !tied->contains(ref))
          reader.Complain(*record,
                          std::string(name) + " is missing, expected the path of a " + NameOf(*type));
      });
    }
  } else if (!reader.object) {
    reader.Complain(*data, "what many share cannot refer to one object");
  } else if (data->kind == Data::Kind::Object && data->items.size() == 1) {
    auto* component = TemplateReader::ReadComponent(reader, data->items[0]);
    reader.Tied()->insert(link.ref);
    if (component && !link.tie(link.ref, *component))
      reader.Complain(*data, "this is no " + NameOf(link.type));
  } else if (data->kind != Data::Kind::Text) {
    reader.Expected("the path of a " + NameOf(link.type) + ", or one component in braces");
  } else {
    // Noted before the tie is made, so a wrong path is not reported as missing too.
    reader.Tied()->insert(link.ref);
    // The target may be a child that is read later. The object is captured now, because the reader
    // will have moved on, and the path starts from it.
    reader.Afterwards([&reader, link, data, object = reader.object] {
      auto* target = object->Find(data->text);
      auto tie = [&](auto& component) { return link.tie(link.ref, *component); };
      if (!target) {
        reader.Complain(*data, object->Path() + " has no \"" + data->text + "\"");
      } else if (!link.tie(link.ref, target->transform) && std::ranges::none_of(target->Components(), tie)) {
        reader.Complain(*data, target->Path() + " has no " + NameOf(link.type));
      }
    });
  }
}

void Visit(FieldVisitor& visitor, Ref<SceneObject>& ref) {
  visitor.Link(&ref, [](DataReader& reader, void* ref) {
    auto* data = reader.Given(Data::Kind::Text, "the path of an object");
    if (!data) return;
    if (!reader.object) return reader.Complain(*data, "what many share cannot refer to one object");
    reader.Afterwards([&reader, ref, data, object = reader.object] {
      auto* target = object->Find(data->text);
      if (target) *static_cast<Ref<SceneObject>*>(ref) = *target;
      if (!target) reader.Complain(*data, object->Path() + " has no \"" + data->text + "\"");
    });
  });
}

// Holds nothing. Its type merely picks the `Visit` below, which reads the template into the same
// object instead of a new one.
struct BaseTemplate {};
static void Visit(FieldVisitor& visitor, BaseTemplate& base) {
  visitor.Link(&base, [](DataReader& reader, void*) {
    if (auto* data = reader.Described()) TemplateReader::Describe(reader, *data, *reader.object);
  });
}

static void Visit(FieldVisitor& visitor, std::vector<std::unique_ptr<Component>>& components) {
  visitor.Link(&components, [](DataReader& reader, void*) {
    auto* data = reader.Given(Data::Kind::Object, "an object");
    if (data) TemplateReader::ReadComponents(reader, *data);
  });
}

static void Visit(FieldVisitor& visitor, std::vector<std::unique_ptr<SceneObject>>& children) {
  visitor.Link(&children, [](DataReader& reader, void*) { TemplateReader::ReadChildren(reader); });
}

/// What an object says itself goes over what it takes from a template.
void SceneObject::VisitFields(FieldVisitor& visitor) {
  BaseTemplate base;
  visitor.Fields("template", {base});
  // Copied after the template was read, so whatever the data leaves out keeps the template's
  // value.
  auto position = transform._position, rotation = transform.LocalEuler(), scale = transform._scale;
  const auto before = rotation;
  visitor.Fields("name, active, layer, position, rotation, scale",
                 {_name, _isActive, layer, position, rotation, scale});
  transform.SetLocalPosition(position);
  // Going through Euler angles and back may alter a quaternion slightly. If the template turns by
  // 90 degrees and the data gives only a position, the rotation stays untouched.
  if (rotation != before) transform.SetLocalEuler(rotation);
  transform.SetLocalScale(scale);
  visitor.Fields("components, children", {_components, _children});
}

SceneObject& CloneTemplate(const Data& data, SceneObject& parent,
                           const std::function<void(SceneObject&)>& prepare) {
  return TemplateReader::Clone(data, parent, prepare);
}

// For a clone that lacks the needed type: it is destroyed, then strict reading throws. Forgiving
// reading reports it, or stays silent if the data is marked `lacksFile`.
void RefuseClone(SceneObject& clone, const Data& data, const std::type_info& needed) {
  if (&clone == &None<SceneObject>()) return;  // its parent is missing
  clone.Destroy();
  auto mistake = data.Place() + ": this has no " + NameOf(needed);
  if (!DataReader::isForgiving) throw DataError(mistake);
  if (!data.lacksFile) TellDamage(mistake);
}

// Tries the template out by cloning it once, so mistakes show when the field is read and not at
// the first real clone. Ten fields with the same data cost one trial, even if it fails.
void CheckTemplate(DataReader& reader, const Data& data, void (*clone)(const Data&, SceneObject&)) {
  if (data.made.has_value()) return;
  data.made = true;  // first, as a template may hold itself
  try {
    // Owns the trial clone, which goes with it at the end of the block.
    SceneObject asleep("Check");  // not part of any scene: nothing in it wakes up
    clone(data, asleep);
  } catch (const DataError& mistakes) {
    reader.Complain(mistakes.what());
  }
}

}  // namespace Engine
