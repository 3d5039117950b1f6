#pragma once

#include <span>

#include "framework/processor_di.h"

// An effect that is started and runs by itself. Starting it never waits; await it if you need its end.
//
//   animator->Play();                        // and it goes on alone
//   co_await AsyncPlay(*animator, token);    // until it plays no more
//   ShowInLoop(*animator);                   // shows it at once while the first loop builds the scene

namespace Vadirivu {

class IReadOnlyAnimator : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  virtual bool IsPlaying() const { return false; }
};

/// `TPlay` is what it plays with: the number to count to, the place to fly to. Most need nothing.
template <class... TPlay>
class IAnimator : public IReadOnlyAnimator {
 public:
  virtual void Play(TPlay...) {}
  /// Puts everything that it moves into its final place.
  virtual void PlayImmediately(TPlay...) {}
  virtual void Stop() {}
};

class IMainAnimator : public IReadOnlyAnimator {
 public:
  virtual void Show() {}
  virtual void ShowImmediately() {}
  virtual void Hide() {}
  virtual void HideImmediately() {}
};

template <class TInData = NoneData, class... TPlay>
using IAnimatorProcessor = IModuleProcessor<TInData, IAnimator<TPlay...>>;
template <class TInData = NoneData>
using IMainAnimatorProcessor = IModuleProcessor<TInData, IMainAnimator>;

/// Remembers whether it is shown: showing it again does nothing.
template <class... TShow>
class IShowHideAnimator : public IReadOnlyAnimator {
 public:
  virtual bool IsShown() const { return false; }
  virtual void Show(TShow...) {}
  virtual void ShowImmediately(TShow...) {}
  virtual void Hide() {}
  virtual void HideImmediately() {}
  Signal<> Showing, Hiding;
};

template <class TInData = NoneData, class... TShow>
using IShowHideAnimatorProcessor = IModuleProcessor<TInData, IShowHideAnimator<TShow...>>;

/// Starts hidden.
template <class IProcessor, class... TShow>
class ShowHideAnimatorProcessorBase : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsShown() const final { return _isShown; }
  void Show(TShow... value) final {
    if (StartShow()) OnShow(value...), this->Showing.Raise();
  }
  void ShowImmediately(TShow... value) final {
    if (StartShow()) OnShowImmediately(value...), this->Showing.Raise();
  }
  void Hide() final {
    if (StartHide()) OnHide(), this->Hiding.Raise();
  }
  void HideImmediately() final {
    if (StartHide()) OnHideImmediately(), this->Hiding.Raise();
  }

 protected:
  virtual void OnShow(TShow...) = 0;
  virtual void OnShowImmediately(TShow...) = 0;
  virtual void OnHide() = 0;
  virtual void OnHideImmediately() = 0;
  void AfterOnInit() override { OnHideImmediately(); }
  /// For movements that last as long as it is shown.
  CancellationToken ShowHideToken() const { return _shown.Token(); }

 private:
  bool StartShow() {
    if (std::exchange(_isShown, true)) return false;
    _shown.Restart();
    return true;
  }
  bool StartHide() {
    if (!std::exchange(_isShown, false)) return false;
    _shown.Cancel();
    return true;
  }

  bool _isShown = false;
  CancellationSource _shown{this->Token()};
};

Task<> WaitWhilePlaying(const IReadOnlyAnimator& animator, CancellationToken token);
/// The list must stay as long as the wait.
Task<> WaitWhilePlaying(std::span<const Ref<IReadOnlyAnimator>> animators, CancellationToken token,
                        Phase timing = Phase::Update);
bool HasPlayingAnimator(std::span<const Ref<IReadOnlyAnimator>> animators);

template <class... TPlay>
Task<> AsyncPlay(IAnimator<TPlay...>& animator, std::type_identity_t<TPlay>... value,
                 CancellationToken token) {
  animator.Play(value...);
  return WaitWhilePlaying(animator, token);
}
template <class... TShow>
Task<> AsyncShow(IShowHideAnimator<TShow...>& animator, std::type_identity_t<TShow>... value,
                 CancellationToken token) {
  animator.Show(value...);
  return WaitWhilePlaying(animator, token);
}
template <class... TShow>
Task<> AsyncHide(IShowHideAnimator<TShow...>& animator, CancellationToken token) {
  animator.Hide();
  return WaitWhilePlaying(animator, token);
}

Task<> AsyncHide(IMainAnimator& animator, CancellationToken token);
Task<> AsyncHideInLoop(IMainAnimator& animator, CancellationToken token);

inline void PlayInLoop(IAnimator<>& animator) {
  SharedData::IsFirstLoop ? animator.PlayImmediately() : animator.Play();
}
inline void ShowInLoop(IMainAnimator& animator) {
  SharedData::IsFirstLoop ? animator.ShowImmediately() : animator.Show();
}
inline void HideInLoop(IMainAnimator& animator) {
  SharedData::IsFirstLoop ? animator.HideImmediately() : animator.Hide();
}

}  // namespace Vadirivu
