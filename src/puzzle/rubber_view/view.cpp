/*
 * Puts together what a band shows and swaps its view type, collection, special skin and shadow.
 * Each setter looks up the wanted part and does nothing if it is missing or already in use.
 * Otherwise it replaces the current part, and all but the special skin then raise an event. OnInit
 * prepares the parts before it chooses the defaults, and later changes of the path refresh the
 * spline.
 */
#include "puzzle/rubber_view/view.h"

namespace Vadirivu::VodavaVozazu::Rubber::View::Default {

using Shadow::ShadowType;

/// What a band shows as one of its view types.
struct ViewTypeData {
  Ref<Spline::IProcessor> spline;
  Ref<Highlight::IProcessor> highlight;
  FIELDS(spline, highlight)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  RubberViewType ViewType() const override { return _viewType; }
  void SetViewType(RubberViewType type) override {
    auto* next = infos.Find(type);
    if (!next || type == _viewType) return;
    material->SetKey(type);
    highlightMaterial->SetKey(type);
    // Before the first view type is set there is no spline, so nothing is carried over. Later the
    // highlight and the tilt must move on before the members below are replaced.
    if (spline) {
      highlight->CopyTo(*next->highlight);
      next->spline->SetTiltAngle(spline->TiltAngle());
    }
    spline = next->spline;
    highlight = next->highlight;
    _viewType = _skinsOf = type;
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

  int SpecialSkinId() const override { return _specialSkin->GetID(); }
  /// Those of the current view type: after it has changed, the same number is another skin.
  void SetSpecialSkin(int id) override {
    // Looks in the list of _skinsOf, which can differ from _viewType after a reset. A type without
    // a list, or an unknown number, leaves the skin as it is.
    auto* skins = specialSkins.Find(_skinsOf);
    auto* next = skins ? Find(*skins, id) : nullptr;
    if (!next || *next == _specialSkin) return;
    _specialSkin->Deactivate();
    _specialSkin = *next;
    _specialSkin->Activate();
  }

  void SetShadow(ShadowType type) override {
    auto* next = Find(shadows, static_cast<int>(type));
    if (!next || *next == shadow) return;
    shadow->Deactivate();
    shadow = *next;
    shadow->Activate();
    ShadowChanged.Raise(*shadow);
  }

  void Refresh() override {
    meshGenerator->Refresh();
    spline->Refresh();
    material->Refresh();
    highlightMaterial->Refresh();
    highlight->Refresh();
  }

 private:
  ListedDictionary<RubberViewType, ViewTypeData> infos;
  RubberViewType defaultType = RubberViewType::Optimised;
  std::vector<Ref<Shadow::IProcessor>> shadows;
  ShadowType defaultShadowType = ShadowType::Fake;
  std::vector<Ref<Collection::IProcessor>> collections;
  CollectionType defaultCollection = CollectionType::Red;
  int defaultSkinId = 0;
  ListedDictionary<RubberViewType, std::vector<Ref<Skin::IProcessor>>> specialSkins;
  FIELDS(meshGenerator, material, highlightMaterial, infos, defaultType, shadows, defaultShadowType,
         collections, defaultCollection, defaultSkinId, specialSkins)

  template <class T>
  static Ref<T>* Find(std::vector<Ref<T>>& parts, int id) {
    // Found by GetID, not by its place in the list, so the IDs of shadows and collections must
    // equal the values of their enums. The pointer leads into the vector and holds only while that
    // is unchanged.
    auto part = std::ranges::find(parts, id, [](auto& part) { return part->GetID(); });
    return part == parts.end() ? nullptr : &*part;
  }

  void OnInit() override {
    path = Data().path;
    meshGenerator->Init({*this});
    material->Init();
    highlightMaterial->Init();
    for (auto& [type, info] : infos) info.spline->Init({*this});
    // Comes after the Init of the splines because it refreshes the chosen one. The highlights can
    // wait, as this first call copies none.
    SetViewType(defaultType);
    for (auto& [type, info] : infos) info.highlight->Init({*this});
    for (auto& part : shadows) part->Init({*this});
    for (auto& part : collections) part->Init({*this});
    for (auto& [type, skins] : specialSkins)
      for (auto& skin : skins) skin->Init({*this});
    SetCollection(defaultCollection);
    // SetCollection hands on the skin number of the collection before it, and at first there is
    // none, so the default number has to follow.
    collection->Set(defaultSkinId);
    SetShadow(defaultShadowType);
    // Reads the member at each change, so it refreshes whichever spline is current by then.
    path->Changed.Subscribe(Token(), [this] { spline->Refresh(); });
  }

  void OnReset() override {
    shadow->Reset();
    material->Reset();
    highlightMaterial->Reset();
    highlight->Reset();
    for (auto& [type, info] : infos) info.spline->Reset();
    for (auto& part : collections) part->Reset();
    // With these two forgotten, setting the same collection or special skin again is not skipped
    // as already in use.
    collection = {};
    _specialSkin = {};
    _skinsOf = RubberViewType::Optimised;  // in which it will be seen next
  }

  // The -1 equals no real view type, so the first SetViewType in OnInit is not taken for a
  // repetition.
  RubberViewType _viewType = static_cast<RubberViewType>(-1), _skinsOf = RubberViewType::Optimised;
  Ref<Skin::IProcessor> _specialSkin;
};

static const NamedComponent<Processor> view("Rubber.View");

}  // namespace Vadirivu::VodavaVozazu::Rubber::View::Default
