/*
 * Waits for animators by asking them whether they still play, and builds the awaitable hides of a
 * main animator on that.
 */
#include "framework/animator.h"

namespace Vadirivu {

Task<> WaitWhilePlaying(const IReadOnlyAnimator& animator, CancellationToken token) {
  co_await WaitUntil([&animator] { return !animator.IsPlaying(); }, token);
}

Task<> WaitWhilePlaying(std::span<const Ref<IReadOnlyAnimator>> animators, CancellationToken token,
                        Phase timing) {
  co_await WaitUntil([=] { return !HasPlayingAnimator(animators); }, token, timing);
}

bool HasPlayingAnimator(std::span<const Ref<IReadOnlyAnimator>> animators) {
  return std::ranges::any_of(animators, [](auto& animator) { return animator->IsPlaying(); });
}

// No coroutine, so `Hide` has already run when the task is returned.
Task<> AsyncHide(IMainAnimator& animator, CancellationToken token) {
  animator.Hide();
  return WaitWhilePlaying(animator, token);
}

Task<> AsyncHideInLoop(IMainAnimator& animator, CancellationToken token) {
  if (!SharedData::IsFirstLoop) co_return co_await AsyncHide(animator, token);
  // In the first loop it is hidden at once, without a wait.
  animator.HideImmediately();
}

}  // namespace Vadirivu
