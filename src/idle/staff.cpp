/*
 * Lets the player hire staff at posts, and runs the staff while their time lasts. Saved workers
 * are employed again first, then each post gets a Serve loop that waits out a cooldown, makes the
 * offer and calls Hire. Hire leads to Employ, which starts Work for a worker, and Work starts
 * Countdown beside itself. These two share the saved record of the worker's type: Countdown lowers
 * its time, and Work begins new runs while some is left.
 */
#include "idle/shop.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver_keys.h"
#include "services/saving/state_save_loader.h"

namespace Vadirivu::Idler {

namespace {

struct WorkerRecord {
  int type = -1, skin = 0;
  float WorkerAI_LifeTime = 0;
  FIELDS(type, skin, WorkerAI_LifeTime)
};
/// Who is hired, and how long still.
struct StaffRecord final : ToolKit::StateBase {
  std::vector<WorkerRecord> workersData;
  bool isCashierUnlocked = false;
  int Version() const override { return 0; }
  void OnReset() override {
    workersData.clear();
    isCashierUnlocked = false;
  }
  STATE_FIELDS(workersData, isCashierUnlocked)
};

struct Job {
  std::string title, text;  // of the offer
  Engine::Sprite icon;
  std::string sign;  // on the screen, as long as he works
  std::string idlePoint;
  ProductType rubber = ProductType::None;  // that he carries, with the toys made of it
  Engine::Shared<Engine::Material> clothes;
  int skin = 0;
  FIELDS(title, text, icon, sign, idlePoint, rubber, clothes, skin)
};

}  // namespace

/// Posts offer staff for a film. The cashier stays for good; workers carry goods for some minutes.
class Staff final : public Controller {
  void OnInit() override {
    _saved.LoadState();
    // Loops over a copy, because Employ erases from and appends to the same vector. A worker with
    // 42 seconds left comes back for those 42, not for a full term.
    for (auto& worker : std::vector(_saved.State.workersData)) {
      auto type = static_cast<CharacterType>(worker.type);
      if (IsWorker(type)) Employ(type, worker.WorkerAI_LifeTime);
    }
    if (_saved.State.isCashierUnlocked) Employ(CharacterType::Cashier, 0);
    for (auto& [id, post] : Shop().Numbers().workerUnlockers) Serve(Shop().Find(id), post, Token()).Forget();
  }

  // Posts.

  struct PostRecord final : ToolKit::StateBase {
    bool isUnlockerActive = false;
    float unlockerProgress = 0;
    int Version() const override { return 0; }
    // A reset record counts as a wait already served: Serve takes min(1e9, all), which is all, so
    // the post is ready at once.
    void OnReset() override { isUnlockerActive = false, unlockerProgress = 1e9f; }
    STATE_FIELDS(isUnlockerActive, unlockerProgress)
  };
  static std::string KeyOf(const Building& post) {
    return SaverKeys::IdlerBuildingsState + std::to_string(post.id);
  }

  // Takes the data by value, since the coroutine outlives the loop in OnInit that starts it.
  Task<> Serve(Building& post, PostData data, CancellationToken token) {
    auto all = static_cast<float>(data.workerUnlockerCooldownSeconds);
    PostRecord record;
    ToolKit::Deserialize(record, Saver(), KeyOf(post));
    float passed = std::min(record.unlockerProgress, all);
    bool isGone = data.workerToUnlock == CharacterType::Cashier && _saved.State.isCashierUnlocked;
    if (isGone) post.Close();
    post.board->SetTitle(OmbKitWrapper::GetLocalizedString(jobs.Get(data.workerToUnlock).title));
    // For a cashier already hired this stays false, so the coroutine rests here until its token
    // ends it.
    co_await WaitUntil([&] { return !isGone && post.State() != BuildingState::Hidden; }, token);
    bool wasThere = false;
    for (int shown = -1;; co_await NextFrame(token)) {
      passed = std::min(passed + Engine::FrameLoop::Get().Delta(), all);
      // Shows and saves when the rounded-up rest changes, not every frame. Of 60 seconds, 12.3 and
      // 12.9 passed both leave 48, and 13.0 leaves 47. The -1 makes the first frame count as a
      // change.
      if (int second = static_cast<int>(std::ceil(all - passed)); std::exchange(shown, second) != second) {
        post.ShowCooldown(passed, all);
        record.isUnlockerActive = true;
        record.unlockerProgress = passed;
        ToolKit::Serialize(record, Saver(), KeyOf(post));
        Shop().SaveSoon();
      }
      // A player who already stands there when it gets ready has to come again.
      bool isThere = post.FirstZone().Meets(Shop().player->Place(), Ways::radius);
      bool hasCome = isThere && !std::exchange(wasThere, isThere);
      wasThere = isThere;
      if (!hasCome || passed < all) continue;
      // A refusal keeps passed and wasThere as they are: the post stays ready, but he must leave
      // the zone and return to be asked again.
      if (!co_await AsyncOfferAt(post.FirstZone(), OfferOf(data), token)) continue;
      Sound::PlaySound(SoundType::IdlerBonusItemCollect);
      Hire(data.workerToUnlock);
      if (data.workerToUnlock == CharacterType::Cashier) {
        post.Close();
        record.isUnlockerActive = false;
        ToolKit::Serialize(record, Saver(), KeyOf(post));
        Shop().SaveSoon();
        co_return;
      }
      passed = 0;
    }
  }

  /// Offers it once he stands still, and closes when he goes.
  Task<bool> AsyncOfferAt(Area zone, Offer offer, CancellationToken token) {
    auto& player = *Shop().player;
    auto isThere = [&player, zone] { return zone.Meets(player.Place(), Ways::radius); };
    co_await WaitUntil([&] { return !player.IsMoving() || !isThere(); }, token);
    if (!isThere()) co_return false;
    co_return co_await Shop().screen->AsyncOffer(std::move(offer), isThere, token) ==
        IdlerScreen::Answer::Yes;
  }
  Offer OfferOf(const PostData& post) const {
    auto job = jobs.Get(post.workerToUnlock);
    int seconds = Shop().Numbers().dataContainer.workerToItsLifetimeInSeconds.Get(post.workerToUnlock);
    return {job.title, job.text, "", job.icon, std::max(seconds, 0), post.rewarded};
  }

  // People.

  void Hire(CharacterType type) {
    // Keeps one person to a type, and replaces the time instead of adding to it: hiring for 180
    // with 40 left gives 180. The list is copied because Dismiss removes people from it.
    for (auto& person : std::vector(Shop().people))
      if (person->type == type) Dismiss(*person);
    if (type == CharacterType::Cashier) {
      _saved.State.isCashierUnlocked = true;
      Employ(type, 0);
    } else {
      Employ(type, static_cast<float>(Shop().Numbers().dataContainer.workerToItsLifetimeInSeconds.Get(type)));
    }
    _saved.SaveState();
  }

  // Serves new hires with the full time and loaded workers with the rest. The cashier gets no
  // record and no run, so seconds has no effect there.
  void Employ(CharacterType type, float seconds) {
    auto& person = Shop().CreatePerson(type, Shop().Points("WorkerEnterPoint")[0], workersSpawnRadius);
    auto job = jobs.Get(type);
    if (job.clothes) person.Wear(job.clothes);
    if (type == CharacterType::Cashier) {
      auto& counter = Shop().Find(BuildingType::CashRegister, ProductType::Money);
      auto place = counter.Point(PointID::CashierPoint);
      person.GoTo(place, place - Vector2(0, 1));
      return;
    }
    // Keeps one record to a type, also on loading, when the old one is still listed. The new
    // record must exist before Work starts, which reads a missing one as 0 seconds and would send
    // the worker straight to the exit.
    Forget(type);
    _saved.State.workersData.push_back({static_cast<int>(type), job.skin, seconds});
    Work(person, job, _runs.Start(&person)).Forget();
  }
  void Dismiss(Person& person) {
    Shop().screen->ShowBoost(jobs.Get(person.type).sign, -1);
    Forget(person.type);
    Shop().RemovePerson(person);
    // Records belong to a type, not a person. After a rehire, an old run left going would find the
    // new worker's record and count it down a second time.
    _runs.End(&person);
  }

  // The pointer leads into the vector, so an append or erase can void it. Look it up again after
  // each co_await.
  WorkerRecord* RecordOf(CharacterType type) {
    auto& records = _saved.State.workersData;
    auto record = std::ranges::find(records, static_cast<int>(type), &WorkerRecord::type);
    return record == records.end() ? nullptr : &*record;
  }
  void Forget(CharacterType type) {
    std::erase_if(_saved.State.workersData,
                  [=](auto& record) { return record.type == static_cast<int>(type); });
  }

  /// From one machine or shelf to another.
  struct Run {
    Building& giver;
    ProductHolderID from;
    Building& getter;
    ProductHolderID into;
    // A giver that is working counts even while empty, because Carry waits there for the goods.
    bool IsPossible() const {
      return giver.IsUnlocked() && getter.IsUnlocked() && !getter.HolderOf(into).IsFull() &&
             (!giver.HolderOf(from).IsEmpty() || giver.isWorking);
    }
  };

  // Looks at the time between runs, so a run under way is finished even if the countdown reaches 0
  // in the middle.
  Task<> Work(Person& worker, Job job, CancellationToken token) {
    using enum ProductHolderID;
    auto toy = Shop().Numbers().settings.ToyOf(job.rubber);
    auto &spawner = Shop().Find(BuildingType::Spawner, job.rubber),
         &rubbers = Shop().Find(BuildingType::Shelf, job.rubber),
         &factory = Shop().Find(BuildingType::Factory, toy), &toys = Shop().Find(BuildingType::Shelf, toy);
    Run restock{spawner, Main, rubbers, Main}, deliver{factory, Output, toys, Main},
        feed{spawner, Main, factory, Input};
    Countdown(worker, job, token).Forget();
    while (TimeOf(worker) > 0) {
      // With 3 customers at the rubber shelf and 1 at the toy shelf, restocking goes first if
      // possible. With equal numbers, finished toys go first, then rubber for the factory, then
      // rubber for its shelf.
      bool areMoreForBands = rubbers.CustomersCount() > toys.CustomersCount();
      auto* run = areMoreForBands && restock.IsPossible() ? &restock
                  : deliver.IsPossible()                  ? &deliver
                  : feed.IsPossible()                     ? &feed
                  : restock.IsPossible()                  ? &restock
                                                          : nullptr;
      if (run) {
        co_await Carry(worker, *run, token);
      } else if (auto idle = Shop().Points(job.idlePoint)[0]; worker.TargetPoint() != idle) {
        worker.GoTo(idle, idle - Vector2(0, 1));
        co_await worker.WaitWhileMovingOrRotating(token);
      }
      // Without this the loop would spin inside one frame when no run is possible and he already
      // stands at the idle point.
      co_await NextFrame(token);
    }
    auto exit = Shop().Points("WorkerExitPoint")[0];
    worker.GoTo(exit, exit - Vector2(1, 0));
    co_await worker.WaitWhileMovingOrRotating(token);
    Dismiss(worker);
    _saved.SaveState();
  }

  float TimeOf(const Person& worker) {
    auto* record = RecordOf(worker.type);
    return record ? record->WorkerAI_LifeTime : 0;
  }
  Task<> Countdown(Person& worker, Job job, CancellationToken token) {
    for (int shown = -1; TimeOf(worker) > 0; co_await NextFrame(token)) {
      auto* saved = RecordOf(worker.type);
      if (!saved) co_return;
      saved->WorkerAI_LifeTime = std::max(saved->WorkerAI_LifeTime - Engine::FrameLoop::Get().Delta(), 0.f);
      int second = static_cast<int>(std::ceil(saved->WorkerAI_LifeTime));
      // Limits display and saving to once a second: 12.4 and 12.1 both round up to 13, and 12.0
      // gives 12.
      if (std::exchange(shown, second) == second) continue;
      Shop().screen->ShowBoost(job.sign, saved->WorkerAI_LifeTime);
      _saved.WriteState();
      Shop().SaveSoon();
    }
    Shop().screen->ShowBoost(job.sign, -1);
  }

  // Each stop has a block of its own, so its standing place and token source are gone before he
  // walks on. A finished trip leaves the stack empty, as the next one counts whatever lies on it.
  Task<> Carry(Person& worker, Run run, CancellationToken token) {
    auto &source = run.giver.HolderOf(run.from), &target = run.getter.HolderOf(run.into);
    auto& stack = *worker.stack;
    {
      auto standing = run.giver.JoinAt(worker, PointID::GiveProductPoint);
      worker.GoTo(standing.Place(), {standing.Place().x, run.giver.Middle().y});
      co_await worker.WaitWhileMovingOrRotating(token);
      if (target.IsFull()) co_return;
      // Limits what he takes to what fits on arrival: with room for 2 he leaves with 2, even if he
      // could hold more.
      int room = target.Room();
      CancellationSource taking(token);
      RunTransport(*Shop().items, {source, stack, {}, MoveType::ProductBuildingCharacter, 0.01f, 0, room},
                   taking.Token())
          .Forget();
      // An empty giver that still works keeps him waiting. Once it stops, he goes with what he
      // has, or ends the trip with nothing.
      co_await WaitUntil(
          [&] {
            return stack.IsFull() || stack.Count() >= room || (!run.giver.isWorking && source.IsEmpty());
          },
          token);
    }
    if (stack.IsEmpty()) co_return;
    {
      auto standing = run.getter.JoinAt(worker, PointID::GetProductPoint);
      worker.GoTo(standing.Place(), {standing.Place().x, run.getter.Middle().y});
      co_await worker.WaitWhileMovingOrRotating(token);
      CancellationSource giving(token);
      RunTransport(*Shop().items, {stack, target, {}, MoveType::ProductCharacterBuilding, 0.01f},
                   giving.Token())
          .Forget();
      // A target that is full gets 5 seconds for space to open before the rest goes to the bin.
      co_await WaitUntil([&] { return stack.IsEmpty() || target.IsFullForSeconds(5); }, token);
    }
    if (!stack.IsEmpty()) co_await ThrowAway(worker, token);
  }

  Task<> ThrowAway(Person& worker, CancellationToken token) {
    auto& bin = Shop().Find(BuildingType::TrashBin, ProductType::None);
    auto standing = bin.JoinAt(worker, PointID::GiveProductPoint);
    worker.GoTo(standing.Place(), bin.Middle());
    co_await worker.WaitWhileMovingOrRotating(token);
    while (auto* item = worker.stack->Find({}, true)) {
      worker.stack->Remove(*item);
      // The flight runs on the token of Staff, not of the run, so dismissing the worker doesn't
      // end it.
      Shop()
          .items->FlyAway(*item, bin.Object().transform, MoveType::ProductCharacterTrashBin, Token())
          .Forget();
      co_await Delay(0.02f, token);
    }
  }

  ListedDictionary<CharacterType, Job> jobs;
  float workersSpawnRadius = 0;
  FIELDS(jobs, workersSpawnRadius)

  Shared::Saver::StateSaveLoader<StaffRecord> _saved{SaverKeys::IdlerCharacterControllerState};
  Subscriptions<> _runs{Token()};
};
static const NamedComponent<Staff> staff("Idle.Staff");

}  // namespace Vadirivu::Idler
