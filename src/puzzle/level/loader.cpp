/*
 * Loading puts a level on the board from two sources: its record, which says what there is, and
 * the saved state, which says how far the play had got. A state of another level, or an outdated
 * one, is cleared first. `Builder` then creates the objects and applies the state to them, after
 * which collectables are placed or restored and the camera is fitted to the field. Unloading
 * empties the board again. If the level was given up, it keeps the places of the collectables for
 * the next attempt; otherwise it clears the state.
 */
#include "puzzle/level/build_level.h"
#include "puzzle/level/camera_setup.h"
#include "puzzle/level/collectable_placer.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "puzzle/level/level_store.h"
#include "puzzle/level/state.h"
#include "services/progress/game_data.h"
#include "services/progress/wardrobe.h"
#include "services/progress/won_level.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"
#include "stage/environment/environment.h"

namespace Vadirivu::VodavaVozazu::Gameplay::Loader {

using Pin::Connector::ConnectionState;
using Rubber::Point::Flags;

// The flags come from `GameData`, so they have to be set before this is called. A big level can be
// zoomed and scrolled, a long one is fitted to its width and scrolled, and others do neither.
void SetupCamera(Sprocklet::Camera::IProcessor& camera, const Engine::Bounds& bounds) {
  bool isBig = Has(GameData::LevelFlags, LevelFlags::Big),
       isLong = Has(GameData::LevelFlags, LevelFlags::Long);
  camera.Reset();
  auto& frame = *camera.bounds;
  frame.Activate();
  frame.bounds = bounds;
  frame.useZoom = isBig;
  frame.useScroll = isBig || isLong;
  frame.fitWidth = isLong;
  frame.fitHeight = false;
  frame.RefreshImmediately();
  // Set after the refresh, so the view begins unscrolled whatever the refresh worked out.
  frame.scroll = Vector2(0);
}

namespace {

/// Puts the objects of a record on the board, and brings them to where the saved state has them.
class Builder {
 public:
  // The record, the state and the level are kept by reference and have to outlive the builder.
  Builder(const LevelData& record, const State& state, Level::IProcessor& level)
      : _record(record), _state(state), _level(level) {}

  // The order matters. Bands and pins have to exist before a band is stretched over pins, and that
  // gives the pins the connectors that locks are put on. Points are restored before anything asks
  // whether a pin still holds a band, which decides about hiding it, its padlock, its path and its
  // track. Paths come after all three kinds of locks, since a locked pin must not set off.
  void Build() {
    for (auto& rubber : _record.Rubbers) AddRubber(rubber);
    for (auto& pin : _record.Pins) AddPin(pin);
    for (auto& rubber : _record.Rubbers)
      if (IsRubberActive(_state, rubber.ID)) Stretch(rubber);
    // This counts what `Stretch` has just put on pins, so a band that the state has as gone is
    // hidden here.
    for (auto& rubber : _level.rubbers)
      if (rubber->path->GetActivePointsCount() <= 1) rubber->view->material->Deactivate();
    ForEachPin(&Builder::LockByTarget);
    RestorePoints();
    RestoreLocks();
    for (auto& pin : _level.pins)
      if (!HoldsAny(*pin)) pin->animator->main->HideImmediately();
    for (auto& rubber : _level.rubbers) Refresh(*rubber);
    ForEachPin(&Builder::Block);
    ForEachPin(&Builder::LayPath);
    ForEachPin(&Builder::LayTrack);
    AddZones();
    AddTargets();
    AddZipItem();
  }

 private:
  // Having connectors isn't enough: a connector can still be listed when its point is inactive, as
  // the band has left.
  static bool HoldsAny(const Pin::IProcessor& pin) {
    return std::ranges::any_of(pin.Connectors(),
                               [](auto& connector) { return connector->point->IsActive(); });
  }

  void AddRubber(const RubberData& record) {
    auto& rubber = _level.CreateRubber(record.ID);
    rubber.animator->main->ShowImmediately();
    auto& view = *rubber.view;
    view.spline->SetTiltAngle(record.Tilt);
    // A neon band has a colour, too: that of its zone.
    auto collection = static_cast<Tornquil::Shop::CollectionType>(record.CollectionID);
    view.SetCollection(collection);
    view.collection->Set(Wardrobe::Worn(collection));
    // The special skin goes on after the normal collection and what is worn for it.
    if (Has(_record.Flags, LevelFlags::NeonRubbers)) view.SetSpecialSkin(record.SpecialCollectionID);
    view.highlight->Activate();
    rubber.targetsThatRubberCanHit.clear();
    for (int kind : record.HittableTargets)
      rubber.targetsThatRubberCanHit.push_back(static_cast<HittableTarget::SkinType>(kind));
  }

  void AddPin(const PinData& record) {
    auto& pin = _level.CreatePin(record.ID);
    pin.animator->main->ShowImmediately();
    pin.root->SetPosition(record.Position);
    // Group 0 in the record means no group, for which the pin has -1. Otherwise all pins without a
    // group would share one.
    pin.SetGroupID(record.Group == 0 ? -1 : record.Group);
  }

  // A pin that isn't there is logged and skipped, and the band still goes on its other pins. If
  // the level has no pins at all, nothing is logged.
  void Stretch(const RubberData& record) {
    auto& rubber = LevelExtensions::FindRubber(_level, record.ID);
    for (int id : record.PinIDs) {
      auto pin = std::ranges::find_if(_level.pins, [=](auto& pin) { return pin->GetID() == id; });
      if (pin != _level.pins.end()) {
        (*pin)->TryRegister(rubber, record.Layer);
      } else if (!_level.pins.empty()) {  // else more than a pin is missing
        LogError("band {} wants pin {}, which the level doesn't have", record.ID, id);
      }
    }
  }

  /// With the record of each pin that holds bands, and what was saved of it.
  void ForEachPin(void (Builder::*call)(Pin::IProcessor&, const PinData&, const PinState*)) {
    // Pins, their records and their saved states are matched by index, not by id, so all three
    // have to be in the same order. The board must be empty before building, or the first pins
    // would be those of an earlier level. A pin beyond the end of the saved list gets null and
    // starts from its defaults.
    for (std::size_t i = 0; i < std::min(_record.Pins.size(), _level.pins.size()); ++i)
      (this->*call)(*_level.pins[i], _record.Pins[i], i < _state.Pins.size() ? &_state.Pins[i] : nullptr);
  }

  void LockByTarget(Pin::IProcessor& pin, const PinData& record, const PinState*) {
    int skin = record.PinLockTargetSkin;
    // A hit target of that kind has opened the lock for good, so a restored level doesn't close it
    // again.
    if (skin == -1 || pin.Connectors().empty() || IsTargetHitted(_state, skin)) return;
    pin.Connectors()[0]->SetHardLocked(true);
    pin.pinLockTarget->view->Activate();
    pin.pinLockTarget->view->SetSkin(skin);
    pin.pinLockTarget->input->Activate();
  }

  void RestorePoints() {
    // Points that the state doesn't list stay as `Stretch` left them, so with a cleared state this
    // does nothing.
    for (auto& saved : _state.Points) {
      auto& point = LevelExtensions::FindPoint(_level, saved.PointID);
      if (saved.IsActive) {
        point.Activate();
        point.SetPosition(saved.Position);
        point.SetFlags(static_cast<Flags>(saved.Flags));
        // Things that moved then don't move now.
        point.Set(Flags::Animated, false);
        point.Set(Flags::Busy, false);
      } else {
        point.Deactivate();
      }
    }
  }

  void RestoreLocks() {
    for (auto& saved : _state.Rubbers) {
      if (!saved.IsActive || !saved.IsLocked) continue;
      auto& rubber = LevelExtensions::FindRubber(_level, saved.RubberID);
      for (int id : saved.LockIDs) {
        auto& point = LevelExtensions::FindPoint(_level, id);
        // `FindPoint` returns a reference and so can't say that it found none. Comparing the id
        // keeps some other point from being locked.
        if (point.GetID() == id) rubber.provider->Lock(point);
      }
    }
  }

  static void Refresh(Rubber::IProcessor& rubber) {
    rubber.view->spline->Refresh();
    rubber.view->material->Refresh();
    rubber.view->highlight->Refresh();
    rubber.physics->Refresh();
  }

  void Block(Pin::IProcessor& pin, const PinData& record, const PinState*) {
    if (!record.IsBlocked || pin.Connectors().empty()) return;
    auto& top = *pin.Connectors()[0];
    // The padlock belongs to the band that is highest in the record, not to the highest one left.
    // If layers 1 and 2 were on the pin and the band of layer 2 has gone, the one of layer 1 isn't
    // locked in its place.
    if (top.GetID() != TopBandOn(record.ID) || !top.point->IsActive()) return;  // what it held has gone
    top.SetHardLocked(true);
    pin.animator->lock->ShowImmediately();
  }
  // With equal layers the band that comes first in the record wins, as only a higher one replaces
  // it. Without a band on the pin the result is -1.
  int TopBandOn(int pin) const {
    const RubberData* top = nullptr;
    for (auto& band : _record.Rubbers)
      if (std::ranges::count(band.PinIDs, pin) && (!top || band.Layer > top->Layer)) top = &band;
    return top ? top->ID : -1;
  }

  void LayPath(Pin::IProcessor& pin, const PinData& record, const PinState* saved) {
    auto& mover = *pin.pathMover;
    if (record.PathMovePoints.empty() || !HoldsAny(pin)) return mover.Reset();
    mover.SetPath(record.PathMovePoints, record.PathMoveType, record.PathMoveIsClosed);
    mover.SetProgress(saved ? saved->PathMoverProgress : 0);
    // One locked connector is enough to hold the pin still. Its path is shown all the same, and it
    // waits at the saved progress.
    bool isLocked = std::ranges::any_of(pin.Connectors(), [](auto& connector) {
      return connector->IsHardLocked() || connector->State() == ConnectionState::Locked;
    });
    isLocked ? mover.StopMove() : mover.StartMove();
    mover.Show();
  }

  // Unlike a path, a track doesn't depend on locks here: it is laid whenever the pin still holds a
  // band.
  void LayTrack(Pin::IProcessor& pin, const PinData& record, const PinState* saved) {
    auto& track = *pin.dragPath;
    if (record.DragPathPoints.empty() || !HoldsAny(pin)) return track.Reset();
    track.Activate();
    track.SetPath(record.DragPathPoints);
    track.SetPinInProgress(saved ? saved->DragPathProgress : 0);
    track.Show();
  }

  void AddZones() {
    for (auto& record : _record.BlackHoles) {
      auto& hole = _level.CreateZone(ZoneType::BlackHole, record.ID);
      Place(hole, record);
      Move(hole, record);
    }
    for (auto& record : _record.ColorZones) {
      auto& zone = _level.CreateZone(ZoneType::Color, record.ID);
      Place(zone, record);
      zone.view->SetSkin(record.ColorType);
      Move(zone, record);
    }
    for (auto& record : _record.Gates) {
      auto& gate = _level.CreateGate(record.ID);
      Place(gate, record);
      gate.SetMathOperation(static_cast<MathOperation>(record.MathOperation));
      gate.SetChangerNumber(record.ChangerNumber);
      Move(gate, record);
    }
  }
  template <class Zone, class Record>
  static void Place(Zone& zone, const Record& record) {
    zone.SetPosition(record.Position);
    zone.SetRotation(Engine::FromEuler(record.Rotation));
    zone.SetSize(record.Size);
  }
  // Called after `Place`. The mover of a zone that stands still isn't touched.
  template <class Zone, class Record>
  static void Move(Zone& zone, const Record& record) {
    if (!record.IsMoving) return;
    zone.mover->Setup({record.Waypoint.Speed, record.Waypoint.Ease, record.Waypoint.Waypoints});
    zone.mover->Activate();
  }

  void AddTargets() {
    for (auto& record : _record.HittableTargets) {
      auto& target = _level.CreateHittableTarget(record.ID);
      target.view->Activate();
      target.collider->Activate();
      target.view->SetSkin(record.Skin);
      target.SetPosition(record.Position);
      if (record.IsMoving) {
        target.path->Activate();
        target.input->Activate();
        target.path->SetupPath(record.PathLength, record.PathRotation);
      }
      // For a moving target, the record's position is the middle of its path, so the view is put
      // where the path begins for it. The path has to be set up before it is evaluated.
      target.view->SetPosition(record.IsMoving ? target.path->Evaluate(record.StartPathProgress)
                                               : record.Position);
      // A hit target is still created, but can't be seen, hit or dragged. The state knows targets
      // by skin, so a hit counts for all of that kind.
      if (!IsTargetHitted(_state, record.Skin)) continue;
      target.view->Deactivate();
      target.collider->Deactivate();
      target.input->Deactivate();
    }
  }

  /// Also takes the item of the last level away. Its zips are blocked until the bands are down.
  void AddZipItem() {
    _level.CreateZipItem(_record.ZipItem);
    std::vector<float> progress;
    for (auto& zip : _state.ZipItemState.ZipStateData) progress.push_back(zip.Progress);
    // The saved progress is handed over in the order of the zips. Blocking comes afterwards and
    // covers restored zips too.
    if (_state.ZipItemState.Id >= 0) _level.zipItem->Restore(progress);
    for (auto& zip : _level.zipItem->zips) zip->Block();
  }

  const LevelData& _record;
  const State& _state;
  Level::IProcessor& _level;
};

}  // namespace

void BuildLevel(const LevelData& record, const State& state, Level::IProcessor& level) {
  Builder(record, state, level).Build();
}

namespace Default {

struct Settings {
  // The order of the entries decides: if a level matches both the first and the third, it gets the
  // blender of the first.
  ListedDictionary<LevelFlags, int> cameraBlenders;  // the first whose flags the level has
  int fallbackBlenderId = 0;
  FIELDS(cameraBlenders, fallbackBlenderId)

  int GetBlenderID(LevelFlags level) const {
    for (auto& [flags, blender] : cameraBlenders)
      if (Has(level, flags)) return blender;
    return fallbackBlenderId;
  }
};

class Processor final : public LoaderProcessorBase<IProcessor> {
  void OnInit() override {
    _info = SharedData::DI().TryResolve<Game::Info::IProcessor>();
    _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>();
    _environment = SharedData::DI().TryResolve<Sprocklet::Environment::IProcessor>();
    _converter = SharedData::DI().TryResolve<Game::Converter::IProcessor>();
  }

  Task<> OnAsyncLoad(int id, AsyncTokenEXT) override {
    OnLoadImmediately(id);
    co_return;
  }
  void OnLoadImmediately(int id) override {
    ToolKit::Deserialize(_state, Saver(), SaverKeys::PuzzleGameplayState);
    // `exchange` gives the old value, so the first load since the start asks `WonLevel` what was
    // left behind, and later loads take an empty answer.
    auto left = std::exchange(_hasLoaded, true) ? LeftLevel() : WonLevel::Left();
    if (_state.GameplayID != id || left.isOutdated) {
      ToolKit::Clear(_state, Saver(), SaverKeys::PuzzleGameplayState);
      Saver().Save();
    }
    bool isFound = false;
    // For an unknown id this is the record of the first level, while `_loadedID` keeps the id that
    // was asked for.
    auto& record = LevelSettings::Load().GetLevelData(id, isFound);
    // Set before the board is built and the camera is set up, as `SetupCamera` reads the flags
    // from here.
    GameData::LevelFlags = record.Flags;
    GameData::CompositeLevelParts = record.CompositeLevelParts;
    _loadedID = id;
    // Has to come before building, as it changes the state that the builder reads. The zips follow
    // after building, because they don't exist until then and are blocked when they are made.
    if (left.isWon) Solve(record);

    BuildLevel(record, _state, *Data().level);
    if (left.isWon)
      for (auto& zip : Data().level->zipItem->zips) zip->Restore(1);
    _state.HasCollectables ? RestoreCollectables() : PlaceCollectables(record);
    // The field is refreshed once everything is placed, so that the bounds the camera gets below
    // are those of this level.
    Data().field->Refresh();
    _camera->SetBlendType(settings->GetBlenderID(record.Flags));
    SetupCamera(*_camera, Data().field->Bounds());
    constexpr float roomForCounter = 3.5f;  // above several boards
    // Added after `SetupCamera`, which resets the camera, and followed by another refresh so that
    // it takes effect.
    if (!record.CompositeLevelParts.empty()) _camera->bounds->boundsOffset += roomForCounter;
    _camera->bounds->RefreshImmediately();
    _camera->Blender().RefreshImmediately();
    _environment->background->cameraFollower->Play();
  }

  /// It comes back as it was when the game was closed behind the win.
  void Solve(const LevelData& record) {
    _state.Points.clear();
    _state.Rubbers.clear();
    // Each band is listed as inactive rather than left out: a new level also has no bands in its
    // state, and there they are all stretched.
    for (auto& band : record.Rubbers) _state.Rubbers.push_back({band.ID, false, false, {}});
    _state.HittableTargets.clear();
    for (auto& target : record.HittableTargets) _state.HittableTargets.push_back({true, target.Skin});
    // Those that the state still lists are restored as they were, and if it was cleared there are
    // none.
    _state.HasCollectables = true;  // no new ones
  }

  void RestoreCollectables() {
    for (auto& saved : _state.Collectables)
      Place(static_cast<CollectableType>(saved.Type), saved.Position, saved.IsCollected);
  }
  /// Each kind has levels of its own. Where gems are what the level is about, there is nothing else.
  void PlaceCollectables(const LevelData& record) {
    // Cleared before the early returns, so no level starts with the value of an earlier one.
    Saver().Clear<int>(SaverKeys::KeysBeforeLevel);
    if (_info->IsChallengeOpened()) return;
    if (record.HasGems()) {
      if (_info->IsFirstTimeLevelPass())
        for (auto& gem : record.Gems) Place(static_cast<CollectableType>(gem.Type), gem.Position, false);
      return;
    }
    // Needs the finished board. The kinds share this list and each takes places from its end, so
    // no two get the same one, and gems come before keys and jigsaws when places run out.
    auto places = FindFreePlaces(*Data().level);
    auto placeSome = [&](CollectableType type, int count, float chance) {
      // Each of the `count` tries is rolled for itself, and a failed one is used up. With a count
      // of 3 and a chance of 0.5, anything from none to three can appear.
      for (; count > 0 && !places.empty(); --count)
        if (Random::Get().Float() <= chance) {
          Place(type, places.back(), false);
          places.pop_back();
        }
    };
    placeSome(CollectableType::Gem, _info->GemsCount(), _info->GemSpawnChance());
    // Levels with gates or a zip item get gems at most.
    if (record.HasGates() || record.HasZipItem()) return;
    placeSome(CollectableType::Key, _info->KeysCount(), _info->KeySpawnChance());
    using namespace Tornquil::RemoteConfig;
    if (RemoteConfig::GetConfig<LevelConfig>().JigsawVersion == 1)
      placeSome(CollectableType::Jigsaw, _info->JigsawCount(), 1);
  }
  /// First its place: it keeps that when it is collected.
  void Place(CollectableType type, const Vector3& place, bool isCollected) {
    auto& collectable = Data().level->CreateCollectable(type);
    collectable.SetPosition(place);
    collectable.SetCollected(isCollected);
    isCollected ? collectable.animator->main->HideImmediately()
                : collectable.animator->main->ShowImmediately();
  }

  Task<> OnAsyncUnload(AsyncTokenEXT) override {
    OnUnloadImmediately();
    co_return;
  }
  void OnUnloadImmediately() override {
    auto& level = *Data().level;
    // A solved level, or one that is no longer the current one, leaves no state behind.
    bool isCurrent = _converter->level->ToGameplayID(_info->CurrentLevelNumber) == _loadedID;
    if (isCurrent && !LevelExtensions::IsSolved(level)) {
      // Has to run before the level is reset below, as it reads the collectables from the board.
      KeepCollectables(level);
    } else {
      ToolKit::Clear(_state, Saver(), SaverKeys::PuzzleGameplayState);
    }
    Saver().Save();
    Data().input->Reset();
    level.Reset();
    Data().field->Reset();
  }

  /// The level was given up. The next attempt finds them where they were, and what was taken is given back.
  /// The state is written first, as giving things back saves.
  void KeepCollectables(Level::IProcessor& level) {
    // Bands, points and hit targets are dropped, so the next attempt starts with a full board.
    // With the id and `HasCollectables` set, the next load accepts this state and restores the
    // collectables instead of rolling for new ones.
    _state.Reset();
    _state.GameplayID = _loadedID;
    _state.HasCollectables = true;
    for (auto& collectable : level.collectables) {
      _state.Collectables.push_back(
          {static_cast<int>(collectable->Type()), false, collectable->SmartPosition()});
    }
    ToolKit::Serialize(_state, Saver(), SaverKeys::PuzzleGameplayState);
    for (auto& collectable : level.collectables)
      if (collectable->IsCollected()) collectable->Revert();
  }

  Asset<Settings> settings;
  FIELDS(settings)

  Loader::State _state;
  // The id that the state is saved under when the level is given up; -1 until a level has been
  // loaded.
  int _loadedID = -1;
  bool _hasLoaded = false;  // what has been saved since then is of this build
  Ref<Game::Info::IProcessor> _info;
  Ref<Game::Converter::IProcessor> _converter;
  Ref<Sprocklet::Camera::IProcessor> _camera;
  Ref<Sprocklet::Environment::IProcessor> _environment;
};

static const NamedComponent<Processor> loader("Puzzle.Loader");

}  // namespace Default
}  // namespace Vadirivu::VodavaVozazu::Gameplay::Loader
