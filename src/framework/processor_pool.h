#pragma once

#include <deque>

#include "framework/preload_queue.h"
#include "framework/processor.h"

// Objects that come and go in numbers are kept and used again:
//
//   ProcessorBehaviourPool<Pin::IProcessor> pins(settings->pinTemplate, Object(), {board});
//   auto& pin = pins.Pop();
//   pins.Push(pin);

namespace Vadirivu {

/// The last one that came is the first to go out again.
template <class T>
class PoolBase {
 public:
  virtual ~PoolBase() = default;
  Signal<T&> Pushed;

  T& Pop() {
    while (!_objects.empty()) {
      auto object = _objects.back();
      _objects.pop_back();
      if (!object) continue;  // somebody has destroyed it
      OnPop(*object);
      return *object;
    }
    return Create();
  }
  void Push(T& object) {
    if (!Ref<T>(object)) return;  // the missing one: the template is damaged
    assert(std::ranges::none_of(_objects, [&](auto& idle) { return idle && &*idle == &object; }) &&
           "two users would get the same object");
    _objects.push_back(object);
    Pushed.Raise(object);
  }
  /// Makes some in advance.
  void Reserve(int count) {
    for (; count > 0; --count) Push(Create());
  }

 protected:
  virtual T& Create() = 0;
  virtual void OnPop(T&) {}  // not of a new one

 private:
  std::vector<Ref<T>> _objects;
};

/// Clones of a template, under one parent. They are started once; a used one is reset when it goes out again.
template <class IProcessor>
class ProcessorBehaviourPool final : public PoolBase<IProcessor> {
 public:
  using InData = typename IProcessor::InData;
  ProcessorBehaviourPool(const Template<IProcessor>& pooled, SceneObject& root, const InData& data = {},
                         bool resets = true)
      : _template(pooled), _root(root), _data(data), _resets(resets) {}

  /// Clones so many ahead, from the next frames on. It starts none: that comes with its first use.
  void PreLoad(int count) {
    _missing += count;
    for (; count > 0; --count)
      PreLoadQueue::Get().Add(_life.Token(), [this, root = Ref<SceneObject>(_root)] {
        if (!root || _missing == 0) return;
        --_missing;
        _instances.push_back(_template.Clone(*root));
      });
  }

 private:
  IProcessor& Create() override {
    Ref<IProcessor> object;
    while (!object && !_instances.empty()) {
      object = _instances.front();
      _instances.pop_front();
    }
    if (!object) {
      object = _template.Clone(_root);
      if (_missing > 0) --_missing;  // it was wanted before its turn came
    }
    object->Init(_data);
    return *object;
  }
  void OnPop(IProcessor& object) override {
    if (_resets) object.Reset();
  }

  Template<IProcessor> _template;
  SceneObject& _root;
  InData _data;
  bool _resets;
  std::deque<Ref<IProcessor>> _instances;
  int _missing = 0;  // still to be cloned ahead
  CancellationSource _life;
};

}  // namespace Vadirivu
