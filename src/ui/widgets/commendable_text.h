#pragma once

#include "engine/tween/tween.h"
#include "framework/module.h"

// Prepared words of praise, one of which pops in, stays and shrinks away:
//
//   "CommendableText": { "settings": { "waitingDuration": 0.8 } }        // those below it are its texts
//
//   praise->Show();                       // one by chance
//   praise->Show("NewCollectible");       // by its name

namespace Vadirivu {

struct CommendableTextSettings {
  float showDuration = 0.3f;
  Engine::Ease showEase = Engine::Ease::OutBack;
  float waitingDuration = 0.8f;
  float hideDuration = 0.3f;
  Engine::Ease hideEase = Engine::Ease::InBack;
  FIELDS(showDuration, showEase, waitingDuration, hideDuration, hideEase)
};

/// 0 takes the value of the settings.
struct CommendableTimes {
  float show = 0, hold = 0, hide = 0;
};

class CommendableTextObject : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  const std::string& Name() const { return name.empty() ? Object().Name() : name; }
  void Init(const Asset<CommendableTextSettings>& settings);
  void Show(const CommendableTimes& times = {});
  void Hide(float seconds = 0);
  void HideImmediate();
  void StopAnimation() { _animation.Kill(); }

  FIELDS(name)

 protected:
  /// It doesn't hang there when its screen comes again.
  void OnDisable() override {
    StopAnimation();
    Object().transform.SetLocalScale(0);
  }

 private:
  std::string name;  // or else that of its object
  Asset<CommendableTextSettings> _settings;
  Engine::OwnedTween _animation{Token()};
};

class CommendableText : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  /// Without a name, one by chance. With an unknown one, none.
  virtual void Show(const std::string& name = {}, const CommendableTimes& times = {});

  FIELDS(settings, textObjects, startRandomRange, endRandomRange)

 protected:
  void OnCreate() override;

 private:
  Asset<CommendableTextSettings> settings;
  std::vector<Ref<CommendableTextObject>> textObjects;  // by themselves, all below it
  int startRandomRange = 0, endRandomRange = 0;         // which may come by chance; 0 is all
};

/// Praises only sometimes.
class AnnouncersCommendableText : public CommendableText {
 public:
  void Show(const std::string& name = {}, const CommendableTimes& times = {}) override;
  /// Decides at random.
  bool CanShow() const;
  /// The next praise needn't wait.
  void StopCooldownTimer() { _readyAt = 0; }

  float cooldown = 5, showChance = 0.5f;
  FIELDS_OF(CommendableText, cooldown, showChance)

 private:
  double _readyAt = 0;
};

}  // namespace Vadirivu
