/*
 * Pops prepared texts in and out by their scale: from 0 to 1, a pause, and back to 0, which is
 * also how they rest. `CommendableText` gives its settings to its texts when it is created, and
 * passes each call on to one of them, by name or by chance. The subclass puts a cooldown and a
 * throw of the dice before that.
 */
#include "ui/widgets/commendable_text.h"

namespace Vadirivu {

static const NamedComponent<CommendableTextObject> textObject("CommendableTextObject");
static const NamedComponent<CommendableText> commendable("CommendableText");
static const NamedComponent<AnnouncersCommendableText> announcers("AnnouncersCommendableText");

static float Or(float seconds, float otherwise) {
  return seconds == 0 ? otherwise : seconds;
}

void CommendableTextObject::Init(const Asset<CommendableTextSettings>& settings) {
  _settings = settings;
  HideImmediate();
}

void CommendableTextObject::Show(const CommendableTimes& times) {
  // Ends a show that still runs, so that the text grows from 0 and not from a size halfway.
  HideImmediate();
  auto& settings = *_settings;
  auto& transform = Object().transform;
  _animation =
      Engine::Sequence::New()
          .Append(
              Engine::ScaleTo(transform, 1, Or(times.show, settings.showDuration)).SetEase(settings.showEase))
          .AppendInterval(Or(times.hold, settings.waitingDuration))
          .Append(Engine::ScaleTo(transform, 0, Or(times.hide, settings.hideDuration))
                      .SetEase(settings.hideEase));
}

void CommendableTextObject::Hide(float seconds) {
  _animation = Engine::ScaleTo(Object().transform, 0, Or(seconds, _settings->hideDuration))
                   .SetEase(_settings->hideEase);
}

void CommendableTextObject::HideImmediate() {
  StopAnimation();
  Object().transform.SetLocalScale(0);
}

void CommendableText::OnCreate() {
  // Texts listed in data are kept as they are; the search is for an empty list.
  if (textObjects.empty())
    for (auto* text : Object().All<CommendableTextObject>()) textObjects.push_back(*text);
  for (auto& text : textObjects) text->Init(settings);
}

void CommendableText::Show(const std::string& name, const CommendableTimes& times) {
  int count = static_cast<int>(textObjects.size());
  if (count == 0) return;
  if (name.empty()) {
    int picked = Random::Get().Int(startRandomRange, endRandomRange > 0 ? endRandomRange : count);
    // Keeps a range that is larger than the list inside it: with 3 texts, a pick of 5 shows index
    // 2.
    return textObjects[static_cast<std::size_t>(std::clamp(picked, 0, count - 1))]->Show(times);
  }
  for (auto& text : textObjects)
    if (text->Name() == name) return text->Show(times);
}

void AnnouncersCommendableText::Show(const std::string& name, const CommendableTimes& times) {
  auto now = Engine::FrameLoop::Get().Now();
  // A lost throw doesn't start the cooldown, so the next call may try again. After praise at
  // second 10 with a cooldown of 5, calls before 15 are dropped.
  if (now < _readyAt || !CanShow()) return;
  _readyAt = now + cooldown;
  CommendableText::Show(name, times);
}

bool AnnouncersCommendableText::CanShow() const {
  return Random::Get().Float() < showChance;
}

}  // namespace Vadirivu
