#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "puzzle/hud/hud.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

// Words about zones, gates and zips, shown where the player looks.

static Vadirivu::VodavaVozazu::Losses losses;

Vadirivu::VodavaVozazu::Losses Vadirivu::VodavaVozazu::CurrentLosses() {
  return losses.level == Puzzle().info->CurrentLevelNumber ? losses : Losses();
}

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// Shows a word where a band has flown into a zone or through a gate.
class JudgeAim final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    losses = {Puzzle().info->CurrentLevelNumber, static_cast<int>(Board().rubbers.size())};
    // A board that was left in its middle knows what it has lost.
    if (PlayedLevel::Current().HasMoved()) losses.lost = Saver().Deserialize(SaverKeys::BandsLostOnLevel, 0);
    Saver().Serialize(losses.lost, SaverKeys::BandsLostOnLevel);
    for (auto& band : Board().rubbers)
      band->provider->Collected.Subscribe(t, [](auto, int count, const auto&) {
        losses.lost += count <= 0;
        Saver().Serialize(losses.lost, SaverKeys::BandsLostOnLevel);
      });
    t.OnCancel([] {
      for (auto& word : {Hud().DoubleAnnouncer, Hud().WrongZoneAnnouncer, Hud().CorrectGateAnnouncer})
        HideInLoop(*word);
    });
    for (auto& zone : Board().zones)
      zone->collider->RubberCollectableCollided.Subscribe(
          t, [this, zone](Rubber::ICollectable& band, Engine::Body& ring) { OnZone(*zone, band, ring); });
    for (auto& gate : Board().gates)
      gate->collider->RubberCollectableCollided.Subscribe(t, [this, gate](auto&, Engine::Body& ring) {
        int change = Gate::GetRubbersTranslateValue(*gate, 1);
        if (change != 0)
          Show(change > 0 ? *Hud().CorrectGateAnnouncer : Miss(), ring.Object().transform.Position());
      });
    co_await WaitForLastBand(t);
    co_await _hiding.WaitForEnd(t);
  }

  static constexpr Vector3 overHole{0, 0.8f, 0};  // the word lets one see how the band is drawn in
  void OnZone(const Zone::IProcessor& zone, const Rubber::ICollectable& band, const Engine::Body& ring) {
    if (zone.Type() == ZoneType::BlackHole) return Show(Miss(), zone.Position() + overHole);
    if (zone.Type() != ZoneType::Color) return;
    bool isHome = zone.view->SkinID() == band.CollectionID();
    Show(isHome ? *Hud().DoubleAnnouncer : Miss(true), ring.Object().transform.Position());
  }

  /// Only zones have a colour that can be the wrong one: that word is the last.
  static ContainerAnnouncerView& Miss(bool isColor = false) {
    auto& word = *Hud().WrongZoneAnnouncer;
    word.ExcludeIDs = isColor ? std::vector<int>{} : std::vector<int>{1};
    return word;
  }

  /// Never two words: the last one makes room.
  void Show(ContainerAnnouncerView& word, const Vector3& place) {
    if (Hud().levelCompleteText->IsVisible()) return;
    HideAll(*Hud().DoubleAnnouncer, *Hud().WrongZoneAnnouncer, *Hud().CorrectGateAnnouncer);
    auto seen = MainCamera().WorldToViewportPoint(place);
    seen.x = std::clamp(seen.x, border, 1 - border);
    word.HideImmediately();
    word.Rect->SetAnchoredPosition(Vector2(ViewportToWidthScreenPos(seen, Hud().Rect->Width())));
    word.Show();
    _hiding = Engine::DelayedCall(duration, [shown = Ref(word)] { shown->Hide(); });
  }

  float border = 0.31f;   // of the screen's width, free on either side
  float duration = 0.9f;  // that a word stays
  FIELDS(border, duration)
  Engine::OwnedTween _hiding{Token()};
};
static const NamedComponent<JudgeAim> judgeAim("Hud.JudgeAim");

/// For a thing under the bands: praises each zip that opens, and says why another one doesn't yet.
class JudgeZips final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    auto& zips = Board().zipItem->zips;
    if (zips.empty()) co_return;
    Hud().TextAnnouncer->ShowImmediatelySafe();
    ShowUntil(*Hud().WrongZipAnnouncer, t);
    for (auto& zip : zips) {
      zip->BlockedPressed.Subscribe(t, [this](ZipPuzzle::Zip::ZipLock& held) { OnHeld(held); });
      zip->Unlocked.Subscribe(t, [this] {
        if (!PlayedLevel::Current().IsSolved())
          Hud().TextAnnouncer->Show(Place(), fontSize);  // the last has its own word
      });
    }
    CancellationSource locked(t);
    BeckonWhenIdle(locked.Token()).Forget();
    co_await WaitUntil([] { return !LevelExtensions::HasLockedZips(Board()); }, t);
  }

  /// Behind the last band nothing else tells what to do.
  Task<> BeckonWhenIdle(CancellationToken t) {
    auto now = [] { return Engine::FrameLoop::Get().Now(); };
    for (double next = now() + firstBeckon;;) {
      co_await WaitUntil(
          [&] {
            if (LevelExtensions::HasActiveRubbers(Board()) || Engine::Input::Get().IsAnyBusy())
              next = now() + firstBeckon;
            return now() > next;
          },
          t);
      ZipPuzzle::Zip::BeckonNext(Board().zipItem->zips);
      next = now() + nextBeckon;
    }
  }

  void OnHeld(ZipPuzzle::Zip::ZipLock& zip) {
    Hud().WrongZipAnnouncer->Show(Place(), fontSize);
    for (auto& band : Board().rubbers) band->animator->badAttention->Play();
    Sound::PlaySound(SoundType::RubberCollision);
    Haptics::Play(HapticType::MediumImpact);
    // Quick taps never open it: as long as it is nudged, it keeps the place where it rested.
    if (!_nudge.IsPlaying() || _held != zip) _rest = zip.Progress();
    _held = zip;  // the level may end meanwhile
    float rest = _rest, pulled = std::min(rest + 0.02f, 1.f);
    _nudge = Engine::Sequence::New()
                 .Append([held = _held, pulled] { held->SetProgress(pulled, 0.2f, Engine::Ease::OutBack); })
                 .AppendInterval(0.2f)
                 .Append([held = _held, rest] { held->SetProgress(rest, 0.2f, Engine::Ease::OutBack); })
                 .AppendInterval(0.2f);
  }
  Vector2 Place() const { return Vector2(ViewportToWidthScreenPos({textPosition, 0}, Hud().Rect->Width())); }

  Vector2 textPosition{0.5f, 0.72f};  // parts of the screen, from its lower left corner
  float fontSize = 110;
  float firstBeckon = 6, nextBeckon = 4;  // seconds without a touch
  FIELDS(textPosition, fontSize, firstBeckon, nextBeckon)
  Engine::OwnedTween _nudge{Token()};
  Ref<ZipPuzzle::Zip::ZipLock> _held;
  float _rest = 0;
};
static const NamedComponent<JudgeZips> judgeZips("Hud.JudgeZips");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
