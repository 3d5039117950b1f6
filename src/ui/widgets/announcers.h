#pragma once

#include "engine/ui/label.h"
#include "toolkit/containers.h"
#include "ui/views/view.h"

// Words and pictures that come over the board and go by themselves.
//
//   "TextAnnouncer": { "spawnRoot": "SpawnRoot", "fontSize": 128, "settings": "ui/announcers/praise.json" }
//
//   hud.textAnnouncer->Show(place);                       // "Great!", at an anchored position of `spawnRoot`

namespace Vadirivu {

/// One of them: a copy of a template.
class AnnouncerText : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  /// Keeps its height.
  void SetSprite(const Engine::Sprite& sprite);
  /// By the key of its text.
  void SetWord(const std::string& key);
  void SetFontSize(float size);
  void SetHeight(float height);
  float GetHeight() const { return Rect().Height(); }

  Engine::Rectangle& Rect() const { return Object().Get<Engine::Rectangle>(); }
  Engine::CanvasGroup& Group() const { return Object().Get<Engine::CanvasGroup>(); }

  FIELDS(image, word)

 private:
  Ref<Engine::Image> image;
  Ref<Engine::Label> word;
};

/// How it moves: it flies up while it comes, stays and fades.
struct AnnouncerFlight {
  float moveHeight = 0.5f, moveDuration = 1;  // of its own height
  Engine::Ease moveEase = Engine::Ease::OutQuad;
  float showDuration = 0;  // 0 is there at once
  Engine::Ease showEase = Engine::Ease::OutBack;
  float waitingDuration = 0.6f;
  float hideDuration = 0.4f;
  Engine::Ease hideEase = Engine::Ease::InExpo;
  FIELDS(moveHeight, moveDuration, moveEase, showDuration, showEase, waitingDuration, hideDuration, hideEase)
};

/// What is drawn, and how. Announcers that share a file don't repeat each other's words either.
struct TextAnnouncerSettings {
  Template<AnnouncerText> announcerTemplate;
  std::vector<std::string> words;  // keys of texts
  std::vector<Engine::Sprite> sprites;
  bool eliminateRepeat = true;  // not the same twice, as long as there is another one
  float announcerHeight = 180;
  Vector2 rotationRandomRange{-8, 8};                       // degrees
  Vector2 heightRandomPosition{0}, widthRandomPosition{0};  // from and to, in heights
  AnnouncerFlight flight;
  mutable int lastWord = -1, lastSprite = -1;  // that somebody has drawn
  FIELDS(announcerTemplate, words, sprites, eliminateRepeat, announcerHeight, rotationRandomRange,
         heightRandomPosition, widthRandomPosition, flight)
};

class TextAnnouncer : public View {
 public:
  void Show(const Vector2& position) { Show(position, fontSize); }
  void Show(const Vector2& position, float size);
  void ShowInSpawnPoint();
  /// What was said last there goes at once.
  void Dismiss();
  using View::Show;

  FIELDS_OF(View, spawnRoot, spawnPoint, useWords, fontSize, settings)

 protected:
  /// What was said before the board was begun anew isn't meant for the new one.
  void OnBeforeShow() override;

 private:
  AnnouncerText& Spawn() const;
  void Draw(AnnouncerText& text, float size) const;
  void Scatter(AnnouncerText& text, const Vector2& position) const;
  void Fly(AnnouncerText& text) const;

  Ref<Engine::Rectangle> spawnRoot;
  Engine::OptionalRef<Engine::Rectangle> spawnPoint;
  bool useWords = true;
  float fontSize = 128;
  Asset<TextAnnouncerSettings> settings;
};

/// Shows one of several things by chance, whenever it is shown.
///
///   "ContainerAnnouncerView": { "containers": ["Variant1", "Variant2"], "startAnchoredPos": [0, 380] }
class ContainerAnnouncerView : public View {
 public:
  int LastPlayedID = 0;         // which it was
  std::vector<int> ExcludeIDs;  // those that the next show avoids

  FIELDS_OF(View, containers, useRandomList, startAnchoredPos, startAnchoredPosOffset,
            updatePositionBeforeShow)

 protected:
  void OnInit() override;
  void OnBeforeShow() override;

 private:
  int Pick() const;

  std::vector<Ref<SceneObject>> containers;
  bool useRandomList = false;  // each once before any comes again
  Vector2 startAnchoredPos{0}, startAnchoredPosOffset{0};
  bool updatePositionBeforeShow = true;
  RandomList<int> _bag;
};

/// Shows some views one after the other, round and round.
///
///   "CheerAnnouncerView": { "cheers": ["Word1", "Word2"], "period": 1 }
class CheerAnnouncerView : public View {
 public:
  FIELDS_OF(View, cheers, period)

 protected:
  void OnBeforeShow() override;
  void OnAfterHide() override;

 private:
  std::vector<Ref<View>> cheers;
  float period = 1;
  Engine::OwnedTween _loop{Token()};
};

}  // namespace Vadirivu
