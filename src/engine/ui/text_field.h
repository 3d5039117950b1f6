#pragma once

#include "engine/core/signal.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"

namespace Engine {

/// A text that the player types, once he has touched it. The last one that was touched takes the letters.
class TextField final : public Component, public PointerListener {
 public:
  Ref<Label> label;
  /// The first letter replaces what was there: for numbers.
  bool replaces = false;
  FIELDS(label, replaces)

  Signal<> Begun;
  Signal<const std::string&> Entered;

  bool IsTyping() const;
  void Begin();
  /// The player is done; the enter key does it, too.
  void Enter();
  /// Back to how it was.
  void Leave();

 private:
  void PointerClick(const PointerEvent&) override { Begin(); }
  void OnDisable() override { Leave(); }
  void Take(const std::string& letters);
  void Show() const;

  std::string _before, _typed;
  bool _isFresh = false;
  CancellationSource _typing{Token()};
};

}  // namespace Engine
