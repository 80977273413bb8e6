/*
 * Keeps what the teacher says during a puzzle in order: an interjection silences the reminders,
 * and its end allows them again.
 */
#include "nimbra/games/puzzle/PuzzleHost.h"

#include "engine/core/Fields.h"

namespace nimbra {

void PuzzleHost::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields.Operation("OnHintBtnClick", [this] { OnHintBtnClick(); });
}

void PuzzleHost::Remind(const std::string& key) {
  if (watches_) Interject(SetTeacherAnimoji(key));
}

void PuzzleHost::Interject(Turn turn) {
  // This comes first, so that an earlier interjection cannot end in the middle of the new one and
  // switch reminders on.
  StopWatching();
  interjection_ = Tell(WatchAfter(std::move(turn)));
}

Routine PuzzleHost::WatchAfter(Turn turn) {
  co_await turn;
  Watch();
}

void PuzzleHost::StopWatching() {
  interjection_.Stop();
  watches_ = false;
}

}  // namespace nimbra
