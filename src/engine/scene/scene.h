#pragma once

#include "engine/core/ref.h"
#include "engine/core/task.h"
#include "engine/core/vector.h"

namespace Engine {

class SceneObject;

/// A part of a scene object, which gives it data or behaviour. Data names its class and fills its `FIELDS`,
/// so its constructor is idle.
class Component : public Referable {
 public:
  Component();
  ~Component() override;
  SceneObject& Object() const;

  bool IsEnabled() const { return _isEnabled; }
  void SetEnabled(bool isEnabled);
  /// Whether it is switched on, and so are its object and all parents.
  bool IsLive() const { return _isLive; }

  /// Whether data must tie a `Ref` to it. A feature may be missing, and says so.
  static constexpr bool isNeeded = true;
  FIELDS()

 protected:
  /// Cancelled when the object is destroyed, before `OnDestroy`.
  CancellationToken Token() const { return _lifetime.Token(); }

  /// Once, before the first `OnEnable`: all fields are filled, also those of the whole template.
  virtual void OnCreate() {}
  /// It becomes live, or stops being live. Both run inside the call that switches it.
  virtual void OnEnable() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  /// Its object has moved to another place in the tree.
  virtual void OnNewParent() {}

  /// Ends it before its object. The object keeps its memory.
  void End();
  bool HasEnded() const { return _lifetime.Token().IsCancelled(); }

 private:
  friend class SceneObject;
  friend class TemplateReader;
  void SetLive(bool isLive);

  SceneObject* _object = nullptr;
  // Of another component, which describes this one in place.
  const Component* _holder = nullptr;
  std::string _field;
  bool _isEnabled = true, _isLive = false, _isCreated = false;
  CancellationSource _lifetime;
};

/// Where an object stands: as its parent sees it, and in the world.
class Transform final : public Component {
 public:
  const Vector3& LocalPosition() const { return _position; }
  const Quaternion& LocalRotation() const { return _rotation; }
  Vector3 LocalEuler() const { return ToEuler(_rotation); }
  const Vector3& LocalScale() const { return _scale; }
  void SetLocalPosition(const Vector3& position);
  void SetLocalRotation(const Quaternion& rotation);
  void SetLocalEuler(const Vector3& degrees) { SetLocalRotation(FromEuler(degrees)); }
  void SetLocalScale(const Vector3& scale);
  void SetLocalScale(float scale) { SetLocalScale(Vector3(scale)); }

  Vector3 Position() const { return ToWorld()[3]; }
  Quaternion Rotation() const;
  Vector3 Euler() const { return ToEuler(Rotation()); }
  Vector3 Scale() const;
  void SetPosition(const Vector3& position);
  void SetRotation(const Quaternion& rotation);
  void SetEuler(const Vector3& degrees) { SetRotation(FromEuler(degrees)); }

  Vector3 Right() const { return Rotation() * Vector3(1, 0, 0); }
  Vector3 Up() const { return Rotation() * Vector3(0, 1, 0); }
  Vector3 Forward() const { return Rotation() * Vector3(0, 0, 1); }
  /// Turn the shortest way.
  void SetUp(const Vector3& up) { SetRotation(FromTo(Up(), up) * Rotation()); }
  void SetForward(const Vector3& forward) { SetRotation(LookRotation(forward)); }

  const Matrix& ToWorld() const;
  Matrix FromWorld() const { return glm::inverse(ToWorld()); }
  Vector3 PointToWorld(const Vector3& point) const { return ToWorld() * Vector4(point, 1); }
  Vector3 PointFromWorld(const Vector3& point) const { return FromWorld() * Vector4(point, 1); }

  /// Changes whenever its place in the world has changed since the last look. So compare it before asking for
  /// `ToWorld`, and you miss nothing.
  int Version() const { return _version; }
  /// Of all transforms together: while it stays the same, so do all places that were looked at.
  static inline std::int64_t moves = 0;

 private:
  friend class SceneObject;
  void Moved();

  Vector3 _position{0}, _scale{1};
  Quaternion _rotation{1, 0, 0, 0};
  mutable Matrix _toWorld{1};
  mutable bool _isStale = false;
  int _version = 0;
};

/// A place in the tree. It owns its components and its children.
class SceneObject final : public Referable {
 public:
  explicit SceneObject(std::string name = "None");

  Transform transform;
  int layer = 0;

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  std::string Path() const;  // "Level/Pins/Pin"

  /// Its own switch. With it off, nothing below is live, but tasks and tweens go on.
  bool IsActive() const { return _isActive; }
  void SetActive(bool isActive);
  bool IsActiveInTree() const { return _isActiveInTree; }

  SceneObject* Parent() const { return _parent; }
  /// By default it stays where it is in the world.
  void SetParent(SceneObject& parent, bool keepsPlace = true);
  int Place() const;  // among its siblings
  void SetPlace(int place);

  // Neither may change while somebody walks through it.
  const auto& Components() const { return _components; }
  const auto& Children() const { return _children; }

  SceneObject& AddChild(std::string name);
  /// By a path from here: "Skin/Ring", "../Lock", "." for itself. Nothing when there is none.
  SceneObject* Find(std::string_view path);
  /// The first of this name, itself or anywhere below. Nothing when there is none.
  SceneObject* FindDeep(std::string_view name);

  /// Takes it over.
  void Add(Component* component);
  template <class T>
  T& Add() {
    auto* component = new T;
    Add(component);
    return *component;
  }
  /// The first component that is a T, if there is one.
  template <class T>
  T* TryGet() const {
    for (auto& component : _components)
      if (auto* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
  }
  /// The same, but the missing T when there is none.
  template <class T>
  T& Get() const {
    auto* found = TryGet<T>();
    return found ? *found : None<T>();
  }
  /// The T here, or else the nearest further up.
  template <class T>
  T& Nearest() const {
    for (auto* object = this; object; object = object->_parent)
      if (auto* found = object->TryGet<T>()) return *found;
    return None<T>();
  }
  /// All here and below, from the top down.
  template <class T>
  std::vector<T*> All(bool withInactive = true) const {
    std::vector<T*> found;
    Collect(found, withInactive);
    return found;
  }

  /// For all references it is gone at once. The memory stays until its last task has ended.
  void Destroy();
  bool IsDestroyed() const { return _isDisposed; }
  bool HasRunningTasks() const override;

 private:
  friend class Scene;
  friend class TemplateReader;
  friend class Transform;
  friend class Component;
  template <class T>
  void Collect(std::vector<T*>& found, bool withInactive) const {
    if (!withInactive && !_isActiveInTree) return;
    for (auto& component : _components)
      if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    for (auto& child : _children) child->Collect(found, withInactive);
  }
  void RefreshActive();
  std::unique_ptr<SceneObject> Detach();
  void Dispose();
  friend struct FieldAccess;
  void VisitFields(FieldVisitor& visitor);  // in template.cpp

  std::string _name;
  SceneObject* _parent = nullptr;
  bool _isActive = true, _isActiveInTree = false, _isDisposed = false;
  bool _isRoot = false, _isBuilding = false;
  std::vector<std::unique_ptr<Component>> _components;
  std::vector<std::unique_ptr<SceneObject>> _children;
};

/// A tree that ends with this. There may be several, and `All` walks through them.
class Scene {
 public:
  explicit Scene(std::string name = "Scene");
  Scene(const Scene&) = delete;
  ~Scene();
  SceneObject& Root() { return *_root; }
  static const std::vector<Scene*>& All();

 private:
  std::unique_ptr<SceneObject> _root;
};

/// The first live T of all scenes, or the missing one.
template <class T>
T& FindLive() {
  for (auto* scene : Scene::All())
    for (auto* found : scene->Root().All<T>(false))
      if (found->IsLive()) return *found;
  return None<T>();
}

}  // namespace Engine
