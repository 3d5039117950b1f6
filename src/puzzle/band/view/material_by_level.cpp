/*
 * Stands in for one material processor and passes its calls to several variants, of which
 * `variants` picks one. Key, skin, refresh and property values go to all of them, while root, main
 * colour, activation and reads go to the chosen one. Add() ties the two together: it collects a
 * property from each variant, and Place() later tells which of those to read.
 */
#include "puzzle/band/view/view.h"

namespace Vadirivu::VodavaVozazu::Rubber::View::Material::LevelFlagsSplitter {

/// A modifier of all variants, as its owner keeps it from level to level.
template <class T>
class Property final : public IProperty<T> {
 public:
  Property(std::vector<IProperty<T>*> all, std::function<std::size_t()> chosen)
      : _all(std::move(all)), _chosen(std::move(chosen)) {}

  void SetValue(const T& value) override {
    this->_value = value;
    for (auto* property : _all) property->SetValue(value);
  }
  // The place is asked for at each read, so a property that its owner keeps reads from whichever
  // variant is chosen then.
  T RealValue() const override { return _all[_chosen()]->RealValue(); }
  T InitialValue() const override { return _all[_chosen()]->InitialValue(); }
  bool IsActive() const override { return _all[_chosen()]->IsActive(); }
  void Activate() override {
    for (auto* property : _all) property->Activate();
  }
  void Deactivate() override {
    for (auto* property : _all) property->Deactivate();
  }

 private:
  std::vector<IProperty<T>*> _all;
  std::function<std::size_t()> _chosen;
};

/// The look of a band, chosen by the flags of the level. All variants are kept up to date; the chosen one is
/// seen.
class Processor final : public ActivatableProcessorBase<IProcessor> {
  Transform& Root() const override { return variants->Root(); }
  ColorValue& MainColor() const override { return variants->MainColor(); }
  void SetKey(RubberViewType type) override {
    variants.ForEach([=](auto& variant) { variant.SetKey(type); });
  }
  void SetSkin(const Engine::Shared<Engine::Material>& skin) override {
    variants.ForEach([&](auto& variant) { variant.SetSkin(skin); });
  }
  void Refresh() override {
    variants.ForEach([](auto& variant) { variant.Refresh(); });
  }

  IProperty<Color>& GetColor(std::string_view name, int priority) override {
    return Add<Color>(&IProcessor::GetColor, name, priority);
  }
  IProperty<float>& GetFloat(std::string_view name, int priority) override {
    return Add<float>(&IProcessor::GetFloat, name, priority);
  }
  IProperty<Vector4>& GetVector(std::string_view name, int priority) override {
    return Add<Vector4>(&IProcessor::GetVector, name, priority);
  }
  IProperty<std::vector<Vector4>>& GetVectorArray(std::string_view name, int priority) override {
    return Add<std::vector<Vector4>>(&IProcessor::GetVectorArray, name, priority);
  }

  // `all` is filled in the order of ForEach, in which Place() counts too. The two must stay the
  // same, or reads would go to the wrong variant.
  template <class T>
  IProperty<T>& Add(IProperty<T>& (IProcessor::*get)(std::string_view, int), std::string_view name,
                    int priority) {
    std::vector<IProperty<T>*> all;
    variants.ForEach([&](auto& variant) { all.push_back(&(variant.*get)(name, priority)); });
    auto property = std::make_shared<Property<T>>(std::move(all), [this] { return Place(); });
    // Keeps the property alive as long as this processor, as the caller gets only a reference.
    _properties.push_back(property);
    return *property;
  }
  /// Of the chosen one, among all of them.
  std::size_t Place() {
    std::size_t place = 0, found = 0;
    variants.ForEach([&](auto& variant) {
      // Compares addresses, so it finds the chosen object itself. If that is the second of three,
      // `found` is 1.
      if (&variant == &*variants) found = place;
      ++place;
    });
    return found;
  }

  bool GetBaseActiveState() const override { return true; }
  void OnInit() override { variants.Init(); }
  // Only the chosen one goes on, unlike Activate() of a property, which reaches all.
  void OnActivate() override { variants->Activate(); }
  void OnDeactivate() override { variants->Deactivate(); }
  void OnReset() override {
    variants.Reset();
    ResetActiveState();
  }

  Choice<IProcessor> variants;
  FIELDS(variants)

  std::vector<std::shared_ptr<void>> _properties;
};

static const NamedComponent<Processor> material("Rubber.View.Material.LevelFlagsSplitter");

}  // namespace Vadirivu::VodavaVozazu::Rubber::View::Material::LevelFlagsSplitter
