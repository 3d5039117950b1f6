#pragma once

#include "ui/views/ui_main.h"

namespace Vadirivu {

/// A loop that works on one screen of the UI:
///
///   class Processor final : public ScreenLoopProcessorBase<IProcessor, LevelMenuScreen> {
///     Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
///       Screen().StartButton.OnClickEvent.Subscribe(ScreenToken(), [this] { Start(); });
///
/// Everything bound to `ScreenToken` goes on after the body has ended, until this class's `OnAfterLoop` has
/// run.
template <class IProcessor, class TScreen>
class ScreenLoopProcessorBase : public AsyncLoopProcessorBase<IProcessor> {
 protected:
  TScreen& Screen() const { return *_screen; }
  CancellationToken ScreenToken() const { return _source ? _source->Token() : CancellationToken(); }

  void BeforeOnInit() override { _screen = UIMain::Get().GetWindow<TScreen>(); }
  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    _source = std::make_unique<CancellationSource>(t);
    co_return;
  }
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    if (_source) _source->Cancel();
    co_return;
  }

 private:
  Ref<TScreen> _screen;
  std::unique_ptr<CancellationSource> _source;
};

}  // namespace Vadirivu
