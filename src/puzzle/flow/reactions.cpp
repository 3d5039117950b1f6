/*
 * Subscribes to events of each band and answers them by shaking lines. The shared Run hands each
 * band to Listen once, then stays until all are collected; subscriptions and followers carry its
 * token. A ring shakes the line that it hit, while a sliding point gets a task of its own that
 * watches it frame by frame.
 */
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "toolkit/geometry.h"

// Bands tremble when something touches them.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

class ReactionBase : public Loop {
 protected:
  virtual void Listen(const Ref<Rubber::IProcessor>& band, const CancellationToken& t) = 0;

 private:
  Task<> Run(AsyncTokenEXT t) final {
    for (auto& band : Board().rubbers) Listen(band, t);
    co_await WaitUntil([] { return LevelExtensions::AllRubbersCollected(Board()); }, t);
  }
};

/// A flying ring has hit a line.
class RubberCollideReaction final : public ReactionBase {
  void Listen(const Ref<Rubber::IProcessor>& band, const CancellationToken& t) override {
    band->provider->OnCollided.Subscribe(t,
                                         [band](int line) { band->animator->vibration->Play({line}, 3, 4); });
  }
};
static const NamedComponent<RubberCollideReaction> collideReaction("Puzzle.ReactToRings");

/// A point that slides to its neighbours plucks the lines that it passes.
class RubberFlewReaction final : public ReactionBase {
  void Listen(const Ref<Rubber::IProcessor>& band, const CancellationToken& t) override {
    band->animator->collapse->Played.Subscribe(t, [this, band, t](int pointId) {
      auto& point = band->path->Find(pointId);
      // Find's result counts only if it bears the ID that was asked for.
      if (point.GetID() == pointId) Follow(band, point, t).Forget();
    });
  }

  struct Crossing {
    Ref<Rubber::IProcessor> band;
    int line;
    Vector2 place;
  };
  /// With all lines that lie ahead of it.
  static std::vector<Crossing> FindCrossings(const Rubber::Point::IProcessor& point) {
    std::vector<Crossing> crossings;
    // Looks 100 units ahead along the point's forward, in the ZY plane.
    Vector2 from = ToZY(point.Position()), to = from + ToZY(point.forward) * 100.f, cross;
    for (auto& band : Board().rubbers) {
      auto lines = band->path->ToLines();
      for (int i = 0; i < std::ssize(lines); ++i)
        if (LineToLine(ToZY(lines[i].left->Position()), ToZY(lines[i].right->Position()), from, to, cross))
          crossings.push_back({band, i, cross});
    }
    return crossings;
  }

  Task<> Follow(Ref<Rubber::IProcessor> band, Ref<Rubber::Point::IProcessor> point, CancellationToken token) {
    // Found once, as the slide begins: lines that move meanwhile keep their first crossing.
    auto ahead = FindCrossings(*point);
    auto last = ToZY(point->Position());
    while (!ahead.empty() && band->animator->collapse->IsPlaying(point->GetID())) {
      co_await NextFrame(token);
      auto place = ToZY(point->Position()), movement = place - last;
      std::erase_if(ahead, [&](auto& crossing) {
        // last is the place one frame ago, so a line is plucked in the frame after it was passed.
        // With a crossing at 5, a step from 4 to 6 gives 1 * 2 and keeps it; the next, from 6 to
        // 8, gives -1 * 2 and plucks it. A point that stands still gives 0.
        if (glm::dot(crossing.place - last, movement) >= 0) return false;
        crossing.band->animator->vibration->Play({crossing.line}, 3, tension);
        return true;
      });
      last = place;
    }
  }

  float tension = 4;
  FIELDS(tension)
};
static const NamedComponent<RubberFlewReaction> flewReaction("Puzzle.ReactToSlides");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
