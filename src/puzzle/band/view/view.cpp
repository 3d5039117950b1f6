/*
 * Switches a band between outlines, colours, shadows and special skins. The setters for view type,
 * colour and shadow look up the wanted part, return early if it is missing or already current,
 * replace the reference that the rest of the band reads, and raise their signal last, so listeners
 * find the new part in place. Initialisation readies the parts of each kind before it picks the
 * default among them. The material's fall-backs answer with None objects, so callers get a
 * reference even where a look has no such property.
 */
#include "puzzle/band/view/view.h"

#include "puzzle/band/view/skin.h"

namespace Vadirivu::VodavaVozazu::Rubber::View::Material {

ColorValue& IProcessor::MainColor() const {
  return None<ColorValue>();
}
IProperty<Color>& IProcessor::GetColor(std::string_view, int) {
  return None<IProperty<Color>>();
}
IProperty<float>& IProcessor::GetFloat(std::string_view, int) {
  return None<IProperty<float>>();
}
IProperty<Vector4>& IProcessor::GetVector(std::string_view, int) {
  return None<IProperty<Vector4>>();
}
IProperty<std::vector<Vector4>>& IProcessor::GetVectorArray(std::string_view, int) {
  return None<IProperty<std::vector<Vector4>>>();
}

}  // namespace Vadirivu::VodavaVozazu::Rubber::View::Material

namespace Vadirivu::VodavaVozazu::Rubber::View::Default {

using Shadow::ShadowType;

struct Settings {
  CollectionType defaultCollection = CollectionType::Red;
  int defaultSkinId = 0;
  ShadowType defaultShadowType = ShadowType::Fake;
  ListedDictionary<RubberViewType, Skin::List> specialSkins;
  FIELDS(defaultCollection, defaultSkinId, defaultShadowType, specialSkins)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  RubberViewType ViewType() const override { return _viewType; }
  void SetViewType(RubberViewType type) override {
    auto* next = splines.Find(type);
    if (!next || type == _viewType) return;
    material->SetKey(type);
    // The tilt passes to the next outline, so that a band of two points doesn't turn as it
    // switches. On the first call there is no outline to take it from.
    if (spline) (*next)->SetTiltAngle(spline->TiltAngle());
    spline = *next;
    _viewType = _skinsOf = type;
    // Comes before the signal, so that listeners read the lines of the new outline.
    spline->Refresh();
    ViewTypeChanged.Raise(type);
  }

  /// A band keeps the number of its skin from colour to colour.
  void SetCollection(CollectionType type) override {
    auto* next = Find(collections, static_cast<int>(type));
    if (!next || *next == collection) return;
    collection->Deactivate();
    (*next)->Set(collection->GetSkinID());
    collection = *next;
    collection->Activate();
    CollectionChanged.Raise(*collection);
  }

  int SpecialSkinId() const override { return _specialSkin ? _specialSkin->id : -1; }
  /// Those of the current view type: after it has changed, the same number is another skin.
  void SetSpecialSkin(int id) override {
    auto* skins = settings->specialSkins.Find(_skinsOf);
    auto* skin = skins ? Skin::Find(*skins, id) : nullptr;
    // Skins are compared by address, not by number: skin 3 of another view type's list is put on
    // even if a skin 3 is worn already. An unknown id stops at the first test and leaves the
    // remembered skin alone.
    if (skin && std::exchange(_specialSkin, skin) != skin) Skin::Wear(*skin, true, *this);
  }

  void SetShadow(ShadowType type) override {
    auto* next = Find(shadows, static_cast<int>(type));
    if (!next || shadow == **next) return;
    shadow->Deactivate();
    shadow = **next;
    shadow->Activate();
    ShadowChanged.Raise(*shadow);
  }

  void Refresh() override {
    spline->Refresh();
    material->Refresh();
    highlight->Refresh();
  }

 private:
  Asset<Settings> settings;
  ListedDictionary<RubberViewType, Ref<Spline::IProcessor>> splines;
  RubberViewType defaultType = RubberViewType::Optimised;
  std::vector<Choice<Shadow::IProcessor>> shadows;
  std::vector<Ref<Collection::IProcessor>> collections;
  FIELDS(settings, meshGenerator, material, highlight, splines, defaultType, shadows, collections)

  template <class Part>
  static Part* Find(std::vector<Part>& parts, int id) {
    auto part = std::ranges::find(parts, id, [](auto& part) { return part->GetID(); });
    return part == parts.end() ? nullptr : &*part;
  }

  void OnInit() override {
    path = Data().path;
    meshGenerator->Init({*this});
    material->Init();
    for (auto& [type, part] : splines) part->Init({*this});
    // Goes through for whichever type is the default, since _viewType starts at -1. The parts
    // initialised below then find a current outline.
    SetViewType(defaultType);
    highlight.Init(PartInData{*this});
    for (auto& part : shadows) part.Init(PartInData{*this});
    for (auto& part : collections) part->Init({*this});
    SetCollection(settings->defaultCollection);
    // Has to follow SetCollection, which hands the new collection the skin number of the one
    // before and would overwrite this one.
    collection->Set(settings->defaultSkinId);
    SetShadow(settings->defaultShadowType);
    // A change of the path redraws only the outline; material and highlight wait for Refresh.
    path->Changed.Subscribe(Token(), [this] { spline->Refresh(); });
  }

  void OnReset() override {
    for (auto& part : shadows) part.Reset();
    SetShadow(settings->defaultShadowType);
    material->Reset();
    highlight.Reset();
    for (auto& [type, part] : splines) part->Reset();
    for (auto& part : collections) part->Reset();
    // With no current collection, SetCollection acts even on the colour that the band had before
    // the reset. Clearing the special skin does the same for SetSpecialSkin.
    collection = {};
    _specialSkin = nullptr;
    _skinsOf = RubberViewType::Optimised;  // in which it will be seen next
  }

  RubberViewType _viewType = static_cast<RubberViewType>(-1), _skinsOf = RubberViewType::Optimised;
  const Skin::Settings* _specialSkin = nullptr;
};

static const NamedComponent<Processor> view("Rubber.View");

}  // namespace Vadirivu::VodavaVozazu::Rubber::View::Default
