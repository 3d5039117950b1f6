#include "quests/quest.h"

#include "framework/module.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::Quests {

static Shared::Saver::IProcessor& Saver() {
  return SharedData::DI().TryResolve<Shared::Saver::IProcessor>();
}

std::string Quest::Key(const char* slot) const {
  return std::to_string(data.id) + SaverKeys::QuestState + slot;
}
void Quest::Load() {
  ToolKit::Deserialize(_state, Saver(), Key("Main"));
  Judge();
}
void Quest::Write() {
  ToolKit::Serialize(_state, Saver(), Key("Main"));
}

void Quest::Judge() {
  bool isDone = _state.Count >= data.target;
  if (!isDone) {
    _state.Progress = Progress::InProgress;
  } else if (_state.Progress != Progress::Collected) {
    _state.Progress = Progress::Completed;
  }
}

void Quest::Add(int amount) {
  if (_state.Progress == Progress::Collected) return;
  _state.Count += amount;
  Judge();
  Write();
}

bool Quest::Claim() {
  if (_state.Progress != Progress::Completed) return false;
  _state.Progress = Progress::Collected;
  Write();
  return true;
}

void Quest::Restart() {
  _state.Reset();
  Write();
  EndAttempt();
}

void Quest::BeginAttempt() {
  auto backup = Key("Backup");
  if (_state.Progress != Progress::Collected && Saver().Has<std::string>(backup)) {
    ToolKit::Deserialize(_state, Saver(), backup);
    Judge();
    Write();
  }
  ToolKit::Serialize(_state, Saver(), backup);
}
void Quest::EndAttempt() {
  Saver().Clear<std::string>(Key("Backup"));
}

}  // namespace Vadirivu::Quests
