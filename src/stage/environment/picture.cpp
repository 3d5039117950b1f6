/*
 * Shows a picture that stands upright in the scenery, and lets it beat for attention or hop off
 * the wall. One module picks the sprite, one handles visibility and the fall, one plays the beat,
 * and the outer one places the whole and passes Init and Reset on to them. Place and size use the
 * world's z and y, because the picture faces along x. On reset both animations are killed before
 * the transforms they moved are put back.
 */
#include "stage/environment/picture.h"

#include "engine/render/renderer.h"
#include "engine/tween/tween.h"
#include "toolkit/geometry.h"

namespace Vadirivu::Sprocklet::Environment::Picture {

using Engine::Ease, Engine::Sequence;

namespace View::SpriteBased {

struct SkinInfo {
  Engine::Shared<Engine::Texture> Sprite;
  Color BaseColor;
  FIELDS(Sprite, BaseColor)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  int SkinID() const override { return _skinId; }
  void SetSkin(int id) override {
    auto* skin = skins.Find(id);
    // A listed skin without a sprite still gives its colour but counts as -1, as does an unknown
    // id, which takes the fallback look.
    _skinId = skin && skin->Sprite ? id : -1;
    auto& look = skin ? *skin : fallbackSettings;
    renderer->SetSprite(look.Sprite);
    renderer->SetColor(look.BaseColor);
  }
  Engine::Bounds Bounds() const override {
    Engine::Bounds bounds;
    if (renderer->GetSprite()) bounds = renderer->WorldBounds();
    bounds.center.x = 0;
    // Extents are half sizes, so half the offset goes on either side: 0.4 in y makes the whole 0.4
    // taller. The x part is set to 0 right after, so an offset there has no effect.
    bounds.extents += sizeOffset / 2.f;
    bounds.extents.x = 0;
    return bounds;
  }

 private:
  void OnReset() override { SetSkin(-1); }

  ListedDictionary<int, SkinInfo> skins;
  SkinInfo fallbackSettings;  // for unknown ones
  Ref<Engine::SpriteRenderer> renderer;
  Vector3 sizeOffset{0};
  FIELDS(skins, fallbackSettings, renderer, sizeOffset)
  int _skinId = -1;
};
static const NamedComponent<Processor> view("Picture.View");

}  // namespace View::SpriteBased

namespace Main::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return _isHopping; }
  bool IsVisible() const override { return _isVisible; }
  void Show() override { ShowImmediately(); }
  void ShowImmediately() override { Rest(true); }
  void HideImmediately() override { Rest(false); }
  /// It counts as playing only until it falls: nobody waits for the rest.
  void Hide() override {
    _isHopping = true;
    auto fall = Sequence::New();
    fall.Insert(0, Engine::LocalMoveTo(*root, {-1.7f, 2.45f, 0}, 0.2f).SetEase(Ease::OutQuad));
    fall.Insert(0, Engine::LocalRotateBy(*root, {0, 0, 10}, 0.2f).SetEase(Ease::OutSine));
    // From here IsPlaying is false, though the fall goes on for 1.2 seconds more. IsVisible stays
    // true until the very end.
    fall.Insert(0.2f, [this] { _isHopping = false; });
    // Relative to where the hop ended, so y goes from 2.45 to -16.35. The three tweens start
    // together at 0.2; the tumble is the longest and ends the sequence at 1.4 seconds.
    fall.Insert(0.2f, Engine::LocalMoveBy(*root, {0, -18.8f, 0}, 0.95f).SetEase(Ease::InSine));
    fall.Insert(0.2f, Engine::ScaleTo(*root, 0.5f, 1).SetEase(Ease::InSine));
    fall.Insert(0.2f, Engine::LocalRotateBy(*spriteRoot, {-144, 0, 0}, 1.2f).SetEase(Ease::InSine));
    // Hiding also puts the pose back, so the next Show doesn't start from the bottom of the fall.
    _fall = fall.OnComplete([this] { HideImmediately(); });
  }

 private:
  void OnInit() override { HideImmediately(); }
  void OnReset() override { HideImmediately(); }

  void Rest(bool isVisible) {
    // Must come first: a fall still running would go on moving the transforms, and its end would
    // hide a picture that has just been shown again.
    _fall.Kill();
    _isHopping = false;
    _isVisible = isVisible;
    ResetLocal(*root);
    ResetLocal(*spriteRoot);
    // Set after the reset, which would undo it. The quarter turn brings the sprite into the plane
    // of z and y.
    spriteRoot->SetLocalEuler({0, 90, 0});
    root->Object().SetActive(isVisible);
  }

  Ref<Transform> root, spriteRoot;
  FIELDS(root, spriteRoot)
  bool _isHopping = false, _isVisible = false;
  Engine::OwnedTween _fall{Token()};
};
static const NamedComponent<Processor> main("Picture.Main");

}  // namespace Main::Default

/// A flash and a beat.
namespace Attention {

class Processor final : public ModuleProcessorBase<IAnimatorProcessor<>> {
 public:
  bool IsPlaying() const override { return _beat.IsPlaying(); }
  void Play() override {
    auto beat = Sequence::New();
    beat.Join(Engine::TweenTo([this] { return renderer->GetColor(); },
                              [this](Color color) { renderer->SetColor(color); }, Color(), 0.14f));
    // Two loops of 0.18 seconds, up to 1.2 and back, so the beat lasts 0.36 seconds; the colour is
    // done after 0.14.
    beat.Join(
        Engine::ScaleTo(*root, 1.2f, 0.18f).SetEase(Ease::InOutSine).SetLoops(2, Engine::LoopKind::Yoyo));
    _beat = beat;
  }
  void Stop() override { _beat.Kill(); }

 private:
  void OnReset() override {
    Stop();
    // Stop can cut the beat off halfway and leave the scale above 1.
    root->SetLocalScale(1);
  }

  Ref<Transform> root;
  Ref<Engine::SpriteRenderer> renderer;
  FIELDS(root, renderer)
  Engine::OwnedTween _beat{Token()};
};
static const NamedComponent<Processor> attention("Picture.Attention");

}  // namespace Attention

namespace Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  Vector2 Position() const override { return {Root().Position().z, Root().Position().y}; }
  void SetPosition(const Vector2& place) override {
    // The flat x is the world's z, and the depth is kept: {2, 3} goes to z 2 and y 3.
    Root().SetPosition({Root().Position().x, place.y, place.x});
  }
  float Rotation() const override { return rotateRoot->LocalEuler().z; }
  void SetRotation(float degrees) override {
    auto angles = rotateRoot->LocalEuler();
    rotateRoot->SetLocalEuler({angles.x, angles.y, degrees});
  }
  Vector2 Size() const override { return {Root().LocalScale().z, Root().LocalScale().y}; }
  void SetSize(const Vector2& size) override { Root().SetLocalScale({1, size.y, size.x}); }

 private:
  // Place and size live on the module's own transform. The root in Main is reset at each show and
  // hide, so it has to be another one, or the place would be lost.
  Transform& Root() const { return Object().transform; }
  void OnInit() override {
    view->Init();
    main->Init();
    attention->Init();
  }
  void OnReset() override {
    view->Reset();
    main->Reset();
    attention->Reset();
  }

  Ref<Transform> rotateRoot;
  FIELDS(rotateRoot, view, main, attention)
};
static const NamedComponent<Processor> picture("Picture");

}  // namespace Default

}  // namespace Vadirivu::Sprocklet::Environment::Picture
