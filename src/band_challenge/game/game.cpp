/*
 * Finds the things of the challenge and runs its stage. At the start, the files of the items
 * folder are matched with the names from the remote config, and the resulting list goes to info,
 * which derives the next thing and its goal from it. Load then prepares the stage for a visit, and
 * Unload clears it, at once or after a short wait that a new visit calls off. CreateItem clones
 * things from the templates found at the start.
 */
#include "band_challenge/game/game.h"

#include "band_challenge/blocks/board.h"
#include "services/remote/remote_config.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"
#include "ui/views/ui_main.h"

namespace Vadirivu::RubberChallenge::Game::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override {
    // The order matters: ReadItems looks up names in what FindItems has found, and info clamps its
    // saved index to the length of the list that ReadItems fills.
    FindItems();
    ReadItems();
    info->Init();
    gameplay->Init();
    backdrop.Init();
    SharedData::DI().Register<IProcessor>(*this);
    auto show = [](ScreenView& screen) { UIMain::Get().Register(screen); };
    show(*screen);
    scrollScreen.ForEach(show);
    offerScreen.ForEach(show);
    show(*hands);
    scrollScreen.Init();
    offerScreen.Init();
  }
  void OnDispose() override { Unload(); }

  /// Each file of the folder is a thing. The publisher's list knows it by the name that the file gives it.
  void FindItems() {
    for (auto& file : Engine::AssetsIn("band_challenge/items")) {
      if (!file.ends_with(".json")) continue;
      try {
        auto* name = Engine::LoadData(file).Find("name");
        _items.Add(name ? name->text : "", Template<Item>(file));
      } catch (const Engine::DataError& error) {
        Engine::TellDamage(error.what());
      }
    }
  }

  /// A name without a thing is left out, and so is its goal.
  void ReadItems() {
    using namespace Tornquil::RemoteConfig;
    auto& sequences = RemoteConfig::GetConfig<RemoteSequencesConfig>();
    auto& goals = sequences.RubberChallengeColorBlocksConditions;
    // Here i also counts names that are left out, so goals stay paired: if the second of three
    // names has no file, the third still gets goals[2], though it becomes items[1].
    for (std::size_t i = 0; i < sequences.RubberChallengeItemsSequence.size(); ++i) {
      auto& item = sequences.RubberChallengeItemsSequence[i];
      if (!_items.Find(item.Name)) {
        Engine::LogWarning("no file in band_challenge/items has the name \"{}\", so it is left out",
                           item.Name);
        continue;
      }
      info->items.push_back(
          {item.Name, std::max(item.RubbersForExplosion, 1), std::max(item.HammersReward, 0),
           i < goals.size() ? goals[i] : ColorBlocks::Linear::RemoteLinearColorBlocksConditions()});
    }
    for (auto i = sequences.RubberChallengeItemsSequence.size(); i < goals.size(); ++i)
      info->laterConditions.push_back(goals[i]);
    if (info->items.empty())
      for (auto& [name, item] : _items) info->items.push_back({name, 0, 0, {28, {}, 14}});
  }

  Item& CreateItem(int index) override {
    if (info->items.empty()) return None<Item>();
    auto last = static_cast<int>(info->items.size()) - 1;
    auto& name = info->items[static_cast<std::size_t>(std::clamp(index, 0, last))].Name;
    auto& item = _items.Get(name).Clone(gameplay->Object());
    // The ID keeps the index that was asked for, even where the clamp chose another thing: with
    // five things, index 7 clones the fifth and gives it ID 7.
    item.SetID(index);
    return item;
  }

  void ReadItem() override {
    if (_read < info->items.size()) CreateItem(static_cast<int>(_read++)).Object().Destroy();
  }

  void Load() override {
    Unload();
    info->TakeBalance();
    auto& di = SharedData::DI();
    gameplay->UpdateScaleAndPosition(CameraRig().bounds->bounds);
    gameplay->Activate();
    backdrop.Choose();
    backdrop->Show(info->ItemIndex < 0);
    for (auto& prop : di.Resolve<Sprocklet::Environment::IProcessor>().background->props) prop->main->Hide();
  }
  void Unload() override {
    // This comes before the check for an active stage, so that a clearing still due from
    // UnloadLater is called off in either case. Otherwise it could empty the stage of a visit that
    // Load has just begun.
    _leaving.Restart();
    if (!gameplay->IsActive()) return;
    gameplay->Reset();
    gameplay->ResetScaleAndPosition();
    backdrop->Hide();
    for (auto* board : Object().All<ColorBlocks::Board>()) board->Reset();
  }
  void UnloadLater() override {
    Engine::DelayedCall(0.7f, [this] { Unload(); }).Until(_leaving.Token());
  }

  FIELDS(info, gameplay, screen, offerScreen, scrollScreen, hands, backdrop, clearBoard, loops, presets,
         bridges)
  ListedDictionary<std::string, Template<Item>> _items;
  std::size_t _read = 0;
  CancellationSource _leaving{Token()};
};

static const NamedComponent<Processor> game("BandChallenge.Game");

}  // namespace Vadirivu::RubberChallenge::Game::Default
