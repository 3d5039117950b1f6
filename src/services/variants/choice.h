#pragma once

#include "services/progress/game_data.h"
#include "services/variants/ab_splitter.h"

// A part of which there are several variants. Its holder has a `Choice` where it would have a `Ref`:
//
//   Choice<Click::IProcessor> click;
//   FIELDS(click)
//   ...
//   click.Init();                        // starts all variants, and chooses
//   click->Play(1, 2);                   // of the chosen one
//   click.Reset();                       // resets all, and chooses anew
//
// Data names the only variant, or says by what one is chosen: what the level has, or the player's A/B
// variant.
//
//   "click": "Bob"
//   "click": { "elements": { "Majong": "Sink" }, "fallbackModule": "Bob" }
//   "lock": { "abKey": "lock_version", "modules": { "1": "Lock/V1", "2": "Lock/V2" },
//             "fallbackModule": "Lock/V0" }

namespace Vadirivu {

template <class T>
class Choice {
 public:
  T& operator*() const { return *_chosen; }
  T* operator->() const { return &*_chosen; }
  explicit operator bool() const { return static_cast<bool>(_chosen); }

  template <class... InData>
  void Init(const InData&... data) {
    ForEach([&](T& variant) { variant.Init(data...); });
    Begin();
  }
  void Reset() {
    ForEach([](T& variant) { variant.Reset(); });
    Begin();
  }
  /// For parts that live on from level to level. The newly chosen variant takes over: it is switched on if
  /// the last one was, and everything that the last one was playing is stopped.
  void Choose() {
    T &last = *_chosen, &next = Fitting();
    if (&last == &next) return;
    _chosen = next;
    if constexpr (std::derived_from<T, IActivatable>) {
      if (!last.IsActive()) return;
      last.Deactivate();
      next.Activate();
    } else if constexpr (requires { last.Stop(); }) {
      last.Stop();
    }
  }
  template <class Call>
  void ForEach(Call call) {
    for (auto& [flags, variant] : elements) call(*variant);
    for (auto& [number, variant] : modules) call(*variant);
    call(*fallbackModule);
  }

  friend void Visit(Engine::FieldVisitor& visitor, Choice& choice) {
    visitor.Link(&choice,
                 [](Engine::DataReader& reader, void* link) { static_cast<Choice*>(link)->Read(reader); });
  }

 private:
  void Begin() {
    _chosen = Fitting();
    if constexpr (std::derived_from<T, IActivatable>)
      ForEach([this](T& variant) {
        if (!(_chosen == variant)) variant.Deactivate();
      });
  }

  /// The first whose flags the level has all: the more specific ones are listed first.
  T& Fitting() {
    for (auto& [flags, variant] : elements)
      if (Has(VodavaVozazu::GameData::LevelFlags, flags)) return *variant;
    auto* variant = modules.empty() ? nullptr : modules.Find(GetABVariant(abKey));
    return variant ? **variant : *fallbackModule;
  }

  void Read(Engine::DataReader& reader) {
    auto* data = reader.Given();
    if (!data) return;
    if (data->Find("elements") || data->Find("modules"))
      return static_cast<Engine::FieldVisitor&>(reader).Record(
          {this, Engine::FieldAccess::VisitFields<Choice>});
    elements.clear(), modules.clear();  // of a template that this builds on
    Engine::ReadRef<T, T::isNeeded>(reader, &fallbackModule);
  }

  ListedDictionary<Sprackle::LevelFlags, Ref<T>> elements;
  std::string abKey;
  ListedDictionary<int, Ref<T>> modules;
  Ref<T> fallbackModule;
  FIELDS(elements, abKey, modules, fallbackModule)

  Ref<T> _chosen;
};

}  // namespace Vadirivu
