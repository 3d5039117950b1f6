#pragma once

#include "services/variants/ab_splitter.h"

namespace Vadirivu::Splitters {

/// A loop that stands in a sequence for one of several others. Ending it ends the loop that runs in its
/// place, even if another one would be chosen by now.
template <class IProcessor, class TSplitter>
class SplitterLoopBase : public AsyncLoopProcessorBase<IProcessor> {
 protected:
  virtual IProcessor& Choose() = 0;

  TSplitter AB;
  FIELDS(AB)

 private:
  void OnInit() override { AB.Init(this->Data()); }
  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    _chosen = Choose();
    return _chosen->AsyncRun();
  }
  void OnFail() override { _chosen->Fail(); }
  void OnCancel() override { _chosen->Cancel(); }

  Ref<IProcessor> _chosen;
};

/// By what a level has.
template <class IProcessor>
using LevelLoopBase = SplitterLoopBase<IProcessor, LevelFlagsSplitter<Ref<IProcessor>>>;

/// By a question.
template <class IProcessor>
struct TwoLoops {
  Ref<IProcessor> special, usual;
  template <class InData>
  void Init(const InData& data) {
    special->Init(data);
    usual->Init(data);
  }
  FIELDS(special, usual)
};
template <class IProcessor>
class QuestionLoopBase : public SplitterLoopBase<IProcessor, TwoLoops<IProcessor>> {
  virtual bool IsSpecial() const = 0;
  IProcessor& Choose() final { return IsSpecial() ? *this->AB.special : *this->AB.usual; }
};

/// By the player's variant.
template <class IProcessor>
class RemoteLoop final : public SplitterLoopBase<IProcessor, ABSplitter<Ref<IProcessor>>> {
  IProcessor& Choose() override { return *this->AB.Get(); }
};

}  // namespace Vadirivu::Splitters
