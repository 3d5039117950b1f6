#pragma once

#include "older/data/rows.h"
#include "services/progress/purse.h"
#include "ui/views/ui_main.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/counters.h"
#include "ui/widgets/filler.h"
#include "ui/widgets/roulette.h"

// Screens over the older game's levels. Each ends when the player has closed it.
namespace Vadirivu::Older {

/// After a burst: how far the player is on his way to the next theme.
class FinishScreen final : public ScreenView {
 public:
  /// The gems that the counter doesn't show yet fly when the player goes on. `lit` are the stars that he has kept, or -1 when
  /// nobody knows any more.
  Task<> Play(int level, std::optional<Purse::Flying>& unseen, int lit, CancellationToken token);
  FIELDS_OF(ScreenView, title, filler, reward, getMore, next, transporter, sparkles, rays, starRow, stars)

 private:
  Task<> Fill(float to);

  Ref<Engine::Label> title, reward;
  Ref<Filler> filler;
  Ref<AdsButton> getMore;
  Ref<ButtonView> next;
  Ref<GemsTransporter> transporter;
  Ref<Engine::ParticleSystem> sparkles;  // when the next theme is reached
  Ref<Rays> rays;                        // then, too
  Ref<SceneObject> starRow;
  std::vector<Ref<Engine::Image>> stars;  // that are left
};

/// A row of majong levels is offered.
class RowOffer final : public ScreenView {
 public:
  /// Starts it, unless the player would rather not. From the list it costs a film.
  Task<bool> Play(Row& row, bool isForFilm, CancellationToken token);
  FIELDS_OF(ScreenView, name, reward, icon, start, film, skip)

 private:
  Ref<Engine::Label> name, reward;
  Ref<Engine::Image> icon;
  Ref<ButtonView> start, skip;
  Ref<AdsButton> film;
};

/// It is won: a pointer runs over multipliers of its gems.
class RowWon final : public ScreenView {
 public:
  /// The gems are saved at once, before the show.
  Task<> Play(const RowEntry& row, CancellationToken token);
  FIELDS_OF(ScreenView, name, reward, roulette, get, cancel, transporter)

 private:
  Ref<Engine::Label> name, reward;
  Ref<Roulette> roulette;
  Ref<ButtonView> get, cancel;
  Ref<GemsTransporter> transporter;
};

/// All rows: locked, open or done.
class RowList final : public ScreenView {
 public:
  /// The one that the player chooses, or none.
  Task<Row*> Play(Rows& rows, CancellationToken token);
  FIELDS_OF(ScreenView, cells, close, beside)

 private:
  struct Cell {
    Ref<ButtonView> button;
    Ref<Engine::Label> name;
    Ref<Engine::Image> icon;
    Ref<SceneObject> locked, complete;
    FIELDS(button, name, icon, locked, complete)
  };
  std::vector<Cell> cells;
  Ref<ButtonView> close, beside;  // a touch anywhere else closes it, too
};

/// Things that lay in the levels.
class CollectionPanel final : public ScreenView {
 public:
  Task<> Play(CancellationToken token);
  /// Something was found that the player hasn't seen here.
  static bool HasNews();
  static bool HasAny();
  FIELDS_OF(ScreenView, cells, rays, close, prize, paid, transporter, beside)

 private:
  Task<> PayPrize(CancellationToken token);

  std::vector<Ref<Engine::Image>> cells;
  std::vector<Ref<SceneObject>> rays;  // behind what was found
  Ref<ButtonView> close, beside;       // a touch anywhere else closes it, too
  Ref<SceneObject> prize, paid;        // for all of them; a tick in its place
  Ref<GemsTransporter> transporter;
};

}  // namespace Vadirivu::Older
