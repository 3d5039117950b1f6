/*
 * Waits for each jigsaw part on the board to be collected, then sends a copy of its image across
 * the screen into the slot. Run sets a Follow going for each such part, and Follow awaits Fly.
 * They share _flying, the number of flights not yet ended: the last one hides the slot, and Run
 * ends only when the level is won and the count is back at zero.
 */
#include "services/progress/jigsaws.h"

#include "engine/core/at_end.h"
#include "puzzle/hud/hud.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// A part of a picture that is found on the board flies to its place on the screen, which is seen only then.
class CollectJigsaws final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    using namespace Tornquil::RemoteConfig;
    if (RemoteConfig::GetConfig<LevelConfig>().JigsawVersion != 1) co_return;
    // A flight that was cut off doesn't reach its decrement, and an old count would keep this run
    // waiting at its end.
    _flying = 0;
    // After a kill the level goes on with the part that was found, and can still take it back.
    if (std::ranges::none_of(Board().collectables, IsFound)) Album().Refresh();
    t.OnCancel([] { HideInLoop(Slot()); });
    Board().CollectableCreated.Subscribe(t, [this, t](auto& piece) { Watch(piece, t); });
    for (auto& piece : Board().collectables) Watch(*piece, t);
    co_await WaitForWin(t);
    co_await WaitUntil([this] { return _flying == 0; }, t);
  }

  static bool IsFound(const Ref<Collectable::IProcessor>& piece) {
    return piece->Type() == CollectableType::Jigsaw && piece->IsCollected();
  }
  void Watch(Collectable::IProcessor& piece, const CancellationToken& t) {
    // A part collected before this run is left out: its wait would end at once, and it would fly a
    // second time.
    if (piece.Type() == CollectableType::Jigsaw && !piece.IsCollected()) Follow(piece, t).Forget();
  }
  // Nobody awaits this, so piece and token are taken by value: references might not outlive the
  // caller.
  Task<> Follow(Ref<Collectable::IProcessor> piece, CancellationToken t) {
    co_await WaitUntil([piece] { return piece->IsCollected(); }, t);
    piece->animator->main->Hide();
    if (!Album().GetUnlockedPartData()) co_return;  // he has all pictures
    ++_flying;
    co_await Fly(piece->Position(), Album().GetUnlockedPart()->jigImage, t);
    // With two in flight the first finds 2 here, leaves the slot open and counts down to 1; the
    // second hides it. Counting down after the hiding makes Run wait for that too.
    if (_flying == 1) co_await HideInLoop(Slot()).WaitForEnd(t);
    --_flying;
  }

  Task<> Fly(Vector3 from, Engine::Sprite sprite, CancellationToken t) {
    Ref<Engine::Image> copy = flyingPiece.Clone(*Hud().FlyingJigs);
    // Runs on every way out, also when t cancels the flight.
    Engine::AtEnd drop([&copy] {
      if (copy) copy->Object().Destroy();
    });
    ShowInLoop(Slot());
    Slot().SetupImage(sprite);
    Slot().Reset();
    copy->sprite = sprite;
    Vector2 place{0};
    UIMain::Get().Canvas().ToLocal(Hud().FlyingJigs->Get<Engine::Rectangle>(),
                                   Vector2(MainCamera().WorldToScreenPoint(from)), place);
    auto& flown = copy->Object().transform;
    copy->Object().Get<Engine::Rectangle>().SetAnchoredPosition(place);
    co_await Engine::Sequence::New()
        .Append(
            Engine::MoveTo(flown, Slot().JigMovePoint->Object().transform, moveDuration).SetEase(moveEase))
        .Join(Engine::TurnTo(flown, targetRotation, moveDuration).SetEase(rotationEase))
        .Append(Engine::PunchScale(flown, Vector3(scalePower), bounceDuration, 1))
        .WaitForEnd(t);
    co_await Slot().ShowLast(0.25f).WaitForEnd(t);
  }

  static JigsawView& Slot() { return *Hud().JigsawView; }
  static VodavaVozazu::UI::JigsawCollectionData& Album() {
    return VodavaVozazu::UI::JigsawCollectionData::I();
  }

  Template<Engine::Image> flyingPiece;
  float moveDuration = 1.3f, bounceDuration = 0.25f, scalePower = 0.25f;
  Vector3 targetRotation{0, 0, 360};
  Engine::Ease moveEase = Engine::Ease::InOutSine, rotationEase = Engine::Ease::InOutSine;
  FIELDS(flyingPiece, moveDuration, bounceDuration, scalePower, targetRotation, moveEase, rotationEase)

  int _flying = 0;
};
static const NamedComponent<CollectJigsaws> collectJigsaws("Hud.CollectJigsaws");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
