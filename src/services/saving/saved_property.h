#pragma once

#include "services/saving/saver.h"
#include "toolkit/reactive.h"

namespace Vadirivu::ToolKit {

/// A reactive value that reaches the disk each time it is set:
/// `ReactiveSaveLoadProperty<int> hammers{saver, key, 0}`.
template <class T>
class ReactiveSaveLoadProperty final : public ReactiveProperty<T> {
 public:
  ReactiveSaveLoadProperty(ISaver& saver, std::string key, T defaultValue = {})
      : ReactiveProperty<T>(saver.Deserialize(key, defaultValue)), _saver(saver), _key(std::move(key)) {}

 private:
  void OnChanged() override {
    _saver.Serialize(this->Value(), _key);
    _saver.Save();
  }

  ISaver& _saver;
  std::string _key;
};

}  // namespace Vadirivu::ToolKit
