/*
 * Keeps one quest's count and its stage, saved under a key made from the quest's id, with a second
 * copy for taking back an abandoned attempt.
 */
#include "quests/quest.h"

#include "framework/module.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::Quests {

using enum Shared::Saver::Save;

Quest::Quest(const QuestData& data) : data(data), _saved(std::to_string(data.id) + SaverKeys::QuestState) {
  _saved.LoadState();
  Judge();
}

void Quest::Judge() {
  bool isDone = _saved.State.Count >= data.target;
  if (!isDone) {
    _saved.State.Progress = Progress::InProgress;
  } else if (_saved.State.Progress != Progress::Collected) {
    // A collected quest is left out, or it could be claimed again.
    _saved.State.Progress = Progress::Completed;
  }
}

void Quest::Add(int amount) {
  if (_saved.State.Progress == Progress::Collected) return;
  _saved.State.Count += amount;
  Judge();
  _saved.WriteState();
}

bool Quest::Claim() {
  if (_saved.State.Progress != Progress::Completed) return false;
  _saved.State.Progress = Progress::Collected;
  _saved.WriteState();
  return true;
}

void Quest::Restart() {
  _saved.State.Reset();
  _saved.ClearAllSaves();
}

void Quest::BeginAttempt() {
  // A backup that is still there means the last attempt didn't reach EndAttempt: with 5 in the
  // backup and 8 now, the count returns to 5.
  if (_saved.State.Progress != Progress::Collected && _saved.HasSave(Backup)) {
    _saved.LoadState(Backup);
    Judge();
    _saved.WriteState();
  }
  _saved.WriteState(Backup);
}
void Quest::EndAttempt() {
  _saved.ClearSave(Backup);
}

}  // namespace Vadirivu::Quests
