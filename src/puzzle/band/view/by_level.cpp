/*
 * Passes calls for a band's highlight, shadow and material on to variants picked by the level's
 * flags. ByLevel holds the variants, starts and resets them together, and looks up the fitting one
 * anew for each call. Highlight and shadow forward to that one alone. The material sends key, skin
 * and refresh to all, and hands out properties that write to all but read from the fitting one.
 */
#include "puzzle/band/view/view.h"
#include "services/progress/game_data.h"
#include "services/variants/ab_splitter.h"

// What a level has may decide how its bands look. Each of these stands for the one that fits.
namespace Vadirivu::VodavaVozazu::Rubber::View {

/// All of them are started. Only the one that fits the level in which it is switched on, is on.
template <class IProcessor>
class ByLevel : public ActivatableProcessorBase<IProcessor> {
 protected:
  // Not kept between calls, so what is forwarded follows the flags as they are now, while which
  // variant is on was settled by the last OnActivate().
  IProcessor& Fitting() const { return *variants.Get(GameData::LevelFlags); }

  void OnInit() override { variants.Init(this->Data()); }
  // The others go off before the fitting one goes on, so a variant left on from a level with other
  // flags is put out here.
  void OnActivate() override {
    auto& fitting = Fitting();
    variants.ForEach([&](auto& variant) {
      if (!(variant == fitting)) variant->Deactivate();
    });
    fitting.Activate();
  }
  void OnDeactivate() override {
    variants.ForEach([](auto& variant) { variant->Deactivate(); });
  }
  void OnReset() override {
    variants.ForEach([](auto& variant) { variant->Reset(); });
    this->Deactivate();
  }

  using Variants = Splitters::LevelFlagsSplitter<Ref<IProcessor>>;
  // Mutable, so that the const Fitting() and Place() reach the variants as non-const.
  mutable Variants variants;

 private:
  friend struct Engine::FieldAccess;
  void VisitFields(Engine::FieldVisitor& visitor) {
    Engine::FieldAccess::VisitFields<Variants>(visitor, &variants);
  }
};

namespace Highlight::SharedFlagsSplitter {
class Processor final : public ByLevel<IProcessor> {
  float Intensity() const override { return Fitting().Intensity(); }
  float Width() const override { return Fitting().Width(); }
  View::Color Color() const override { return Fitting().Color(); }
  void Set(float intensity, float width, const View::Color& color) override {
    Fitting().Set(intensity, width, color);
    // Raised here for those who listen to this processor and not to the variant.
    Changed.Raise(intensity, width, color);
  }
  void Refresh() override { Fitting().Refresh(); }
};
static const NamedComponent<Processor> highlight("Rubber.View.Highlight.SharedFlagsSplitter");
}  // namespace Highlight::SharedFlagsSplitter

namespace Shadow::LevelFlagsSplitter {
class Processor final : public ByLevel<IProcessor> {
  int GetID() const override { return Fitting().GetID(); }
  void Refresh() override { Fitting().Refresh(); }
};
static const NamedComponent<Processor> shadow("Rubber.View.Shadow.LevelFlagsSplitter");
}  // namespace Shadow::LevelFlagsSplitter

namespace Material::LevelFlagsSplitter {

/// Lies over all variants, as whoever asked for it keeps it from level to level.
template <class T>
class Property final : public IProperty<T> {
 public:
  Property(std::vector<IProperty<T>*> all, std::function<std::size_t()> fitting)
      : _all(std::move(all)), _fitting(std::move(fitting)) {}

  // Reaches the variants that don't fit as well, so when the flags change, the one that then fits
  // already has the value.
  void SetValue(const T& value) override {
    this->_value = value;
    for (auto* property : _all) property->SetValue(value);
  }
  T RealValue() const override { return Fitting().RealValue(); }
  T InitialValue() const override { return Fitting().InitialValue(); }
  bool IsActive() const override { return Fitting().IsActive(); }
  void Activate() override {
    for (auto* property : _all) property->Activate();
  }
  void Deactivate() override {
    for (auto* property : _all) property->Deactivate();
  }

 private:
  // `_fitting` is Place(), so `_all` must have one entry for each variant, in the order of
  // ForEach.
  IProperty<T>& Fitting() const { return *_all[_fitting()]; }
  std::vector<IProperty<T>*> _all;
  std::function<std::size_t()> _fitting;
};

class Processor final : public ByLevel<IProcessor> {
  Transform& Root() const override { return Fitting().Root(); }
  ColorValue& MainColor() const override { return Fitting().MainColor(); }
  void SetKey(RubberViewType type) override {
    variants.ForEach([=](auto& variant) { variant->SetKey(type); });
  }
  void SetSkin(const Engine::Shared<Engine::Material>& skin) override {
    variants.ForEach([&](auto& variant) { variant->SetSkin(skin); });
  }
  void Refresh() override {
    variants.ForEach([](auto& variant) { variant->Refresh(); });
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

  // Asks each variant for a property of its own through the member pointer, so one body serves all
  // four getters. Each call makes a new property, even for a name asked for before.
  template <class T>
  IProperty<T>& Add(IProperty<T>& (IProcessor::*get)(std::string_view, int), std::string_view name,
                    int priority) {
    std::vector<IProperty<T>*> all;
    variants.ForEach([&](auto& variant) { all.push_back(&((*variant).*get)(name, priority)); });
    auto property = std::make_shared<Property<T>>(std::move(all), [this] { return Place(); });
    _properties.push_back(property);
    return *property;
  }
  /// Of the one that fits, among all of them.
  std::size_t Place() const {
    // With three variants of which the last fits, `place` runs 0, 1, 2 and `found` ends at 2. With
    // no match it stays 0.
    std::size_t place = 0, found = 0;
    variants.ForEach([&](auto& variant) {
      if (variant == Fitting()) found = place;
      ++place;
    });
    return found;
  }

  // Owns the properties that Add() gave out by reference, so they live as long as this processor.
  // A shared pointer to void still deletes the right type, so properties of different T fit in one
  // list.
  std::vector<std::shared_ptr<void>> _properties;
};
static const NamedComponent<Processor> material("Rubber.View.Material.LevelFlagsSplitter");
}  // namespace Material::LevelFlagsSplitter

}  // namespace Vadirivu::VodavaVozazu::Rubber::View
