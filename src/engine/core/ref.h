#pragma once

#include <memory>

#include "engine/core/frame_loop.h"

namespace Engine {

/// What a `Ref` can point to.
class Referable : public TaskOwner {
 public:
  Referable();
  ~Referable() override;
  std::weak_ptr<void> Life() const;

 protected:
  void EndLife();

 private:
  template <class T>
  friend T& None();
  mutable std::shared_ptr<void> _life;  // made when somebody asks
  mutable bool _hasEnded = false;
};

/// The missing T, so that nobody has to ask whether there is one. It is never freed: others may still use it
/// when the program ends. A `Ref` to it knows that it points to nothing.
template <class T>
T& None() {
  static T& none = []() -> T& {
    auto& made = *new T;
    if constexpr (std::derived_from<T, Referable>) static_cast<const Referable&>(made)._hasEnded = true;
    return made;
  }();
  return none;
}

/// What refs of all types have in common, so that it is compiled only once: the game is full of them.
class AnyRef {
 public:
  AnyRef() = default;
  explicit AnyRef(const Referable& target);
  AnyRef(const AnyRef& other);
  AnyRef(AnyRef&& other) noexcept;
  AnyRef& operator=(const AnyRef& other);
  AnyRef& operator=(AnyRef&& other) noexcept;
  ~AnyRef();

  explicit operator bool() const { return !_life.expired(); }

 private:
  std::weak_ptr<void> _life;
};

/// Points to a scene object or component, and to the missing one as soon as that is destroyed.
template <class T>
class Ref : public AnyRef {
 public:
  Ref() = default;
  Ref(T& target) : AnyRef(target), _target(&target) {}

  T& operator*() const { return *this ? *_target : None<T>(); }
  T* operator->() const { return &**this; }
  bool operator==(const T& other) const { return &**this == &other; }
  bool operator==(const Ref& other) const { return &**this == &*other; }

 private:
  T* _target = nullptr;
};

}  // namespace Engine
