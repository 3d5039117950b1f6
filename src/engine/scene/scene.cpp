#include "engine/scene/scene.h"

#include <algorithm>
#include <cassert>

#include "engine/core/log.h"

namespace Engine {

Component::Component() = default;
Component::~Component() = default;
SceneObject& Component::Object() const {
  return _object ? *_object : None<SceneObject>();
}

void Component::SetEnabled(bool isEnabled) {
  _isEnabled = isEnabled;
  SetLive(_object && _object->IsActiveInTree());
}

void Component::SetLive(bool isLive) {
  isLive = isLive && _isEnabled;
  if (std::exchange(_isLive, isLive) == isLive) return;
  try {
    if (isLive && !std::exchange(_isCreated, true)) OnCreate();
    if (_isLive == isLive) isLive ? OnEnable() : OnDisable();  // `OnCreate` may have switched it off again
  } catch (const std::exception& error) {
    LogError("{}: {}", Object().Path(), error.what());
  }
}

void Component::End() {
  if (HasEnded()) return;
  SetEnabled(false);
  _lifetime.Cancel();
  OnDestroy();
  EndLife();
}

void Transform::Moved() {
  if (std::exchange(_isStale, true)) return;  // then all below are stale too
  ++_version, ++moves;
  for (auto& child : Object()._children) child->transform.Moved();
}

void Transform::SetLocalPosition(const Vector3& position) {
  if (_position == position) return;
  _position = position;
  Moved();
}
void Transform::SetLocalRotation(const Quaternion& rotation) {
  if (_rotation == rotation) return;
  _rotation = glm::normalize(rotation);
  Moved();
}
void Transform::SetLocalScale(const Vector3& scale) {
  if (_scale == scale) return;
  _scale = scale;
  Moved();
}

const Matrix& Transform::ToWorld() const {
  if (!std::exchange(_isStale, false)) return _toWorld;
  auto turned = glm::mat3_cast(_rotation);
  Matrix local(Vector4(turned[0] * _scale.x, 0), Vector4(turned[1] * _scale.y, 0),
               Vector4(turned[2] * _scale.z, 0), Vector4(_position, 1));
  auto* parent = Object().Parent();
  _toWorld = parent ? parent->transform.ToWorld() * local : local;
  return _toWorld;
}

Quaternion Transform::Rotation() const {
  auto rotation = _rotation;
  for (auto* parent = Object().Parent(); parent; parent = parent->Parent())
    rotation = parent->transform._rotation * rotation;
  return glm::normalize(rotation);
}

Vector3 Transform::Scale() const {
  auto& world = ToWorld();
  return {glm::length(Vector3(world[0])), glm::length(Vector3(world[1])), glm::length(Vector3(world[2]))};
}

void Transform::SetPosition(const Vector3& position) {
  auto* parent = Object().Parent();
  SetLocalPosition(parent ? parent->transform.PointFromWorld(position) : position);
}
void Transform::SetRotation(const Quaternion& rotation) {
  auto* parent = Object().Parent();
  SetLocalRotation(parent ? glm::inverse(parent->transform.Rotation()) * rotation : rotation);
}

SceneObject::SceneObject(std::string name) : _name(std::move(name)) {
  transform._object = this;
}

std::string SceneObject::Path() const {
  return _parent ? _parent->Path() + "/" + _name : _name;
}

void SceneObject::SetActive(bool isActive) {
  _isActive = isActive;
  RefreshActive();
}

/// Hooks may add, remove and switch objects: so the lists are walked by number, and each step looks anew.
void SceneObject::RefreshActive() {
  bool isActive = _isActive && !_isDisposed && !_isBuilding && (_parent ? _parent->_isActiveInTree : _isRoot);
  if (_isActiveInTree == isActive) return;
  _isActiveInTree = isActive;
  for (std::size_t i = 0; i < _components.size() && _isActiveInTree == isActive; ++i)
    _components[i]->SetLive(isActive);
  for (std::size_t i = 0; i < _children.size() && _isActiveInTree == isActive; ++i)
    _children[i]->RefreshActive();
}

SceneObject& SceneObject::AddChild(std::string name) {
  assert(!_isDisposed && "nothing may grow on what has ended");
  auto& child = *_children.emplace_back(std::make_unique<SceneObject>(std::move(name)));
  child._parent = this;
  child.layer = layer;
  child.transform._isStale = true;
  child.RefreshActive();
  return child;
}

std::unique_ptr<SceneObject> SceneObject::Detach() {
  auto self = std::ranges::find(_parent->_children, this, &std::unique_ptr<SceneObject>::get);
  auto detached = std::move(*self);
  _parent->_children.erase(self);
  return detached;
}

void SceneObject::SetParent(SceneObject& parent, bool keepsPlace) {
  if (&parent == _parent || this == &None<SceneObject>()) return;
  for (auto* object = &parent; object; object = object->_parent)
    assert(object != this && "nothing can hold itself");
  assert(_parent && !parent._isDisposed);
  auto position = transform.Position(), scale = transform.Scale();
  auto rotation = transform.Rotation();
  parent._children.push_back(Detach());
  _parent = &parent;
  transform.Moved();
  if (keepsPlace) {
    transform.SetPosition(position);
    transform.SetRotation(rotation);
    auto around = parent.transform.Scale();
    for (int i = 0; i < 3; ++i) scale[i] = around[i] > 1e-9f ? scale[i] / around[i] : scale[i];
    transform.SetLocalScale(scale);
  }
  for (auto& component : _components) component->OnNewParent();
  RefreshActive();
}

int SceneObject::Place() const {
  if (!_parent) return 0;
  return static_cast<int>(std::ranges::find(_parent->_children, this, &std::unique_ptr<SceneObject>::get) -
                          _parent->_children.begin());
}

void SceneObject::SetPlace(int place) {
  if (!_parent) return;
  auto& siblings = _parent->_children;
  auto self = Detach();
  place = std::clamp(place, 0, static_cast<int>(siblings.size()));
  siblings.insert(siblings.begin() + place, std::move(self));
}

SceneObject* SceneObject::Find(std::string_view path) {
  if (path.empty()) return this;
  auto name = path.substr(0, path.find('/'));
  auto rest = path.substr(std::min(name.size() + 1, path.size()));
  if (name == ".") return Find(rest);
  if (name == "..") return _parent ? _parent->Find(rest) : nullptr;
  for (auto& child : _children)
    if (child->_name == name) return child->Find(rest);
  return nullptr;
}

SceneObject* SceneObject::FindDeep(std::string_view name) {
  if (_name == name) return this;
  for (auto& child : _children)
    if (auto* found = child->FindDeep(name)) return found;
  return nullptr;
}

void SceneObject::Add(Component* component) {
  component->_object = this;
  _components.emplace_back(component);
  component->SetLive(_isActiveInTree);
}

void SceneObject::Destroy() {
  if (_isDisposed || this == &None<SceneObject>()) return;  // others still use the missing one
  Dispose();
  if (!_parent || _parent->_isDisposed) return;  // it goes with its parent
  FrameLoop::Get().LetGo(Detach());
}

/// From the top down, so that a feature still has its parts when it ends.
void SceneObject::Dispose() {
  if (std::exchange(_isDisposed, true)) return;
  RefreshActive();
  for (std::size_t i = 0; i < _components.size(); ++i) _components[i]->End();
  for (std::size_t i = 0; i < _children.size(); ++i) _children[i]->Dispose();
  transform.EndLife();
  EndLife();
}

bool SceneObject::HasRunningTasks() const {
  auto isBusy = [](auto& owned) { return owned->HasRunningTasks(); };
  return Referable::HasRunningTasks() || std::ranges::any_of(_components, isBusy) ||
         std::ranges::any_of(_children, isBusy);
}

/// Never freed, as a scene may end with the program.
static std::vector<Scene*>& Scenes() {
  static auto& scenes = *new std::vector<Scene*>;
  return scenes;
}
const std::vector<Scene*>& Scene::All() {
  return Scenes();
}

Scene::Scene(std::string name) : _root(std::make_unique<SceneObject>(std::move(name))) {
  Scenes().push_back(this);
  _root->_isRoot = true;
  _root->RefreshActive();
}

Scene::~Scene() {
  std::erase(Scenes(), this);
  _root->Dispose();
  FrameLoop::Get().LetGo(std::move(_root));
}

}  // namespace Engine
