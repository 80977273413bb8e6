/*
 * Gives the playground's games their shared steps: drawing words and pages from the scene's
 * config, a round in which the child must tap the right word, and the mascot's opening and closing
 * lines. The drawn lists hold pointers into the scene's LobbyData, so they last no longer than
 * that data stays in place. RightClick and WrongClick add up over the whole game, so a round
 * compares them with their values at its start. Speech goes through the scene's teacher, and the
 * lengths that she gives back set the waits.
 */
#include "nimbra/playground/lobby/LobbyGame.h"

#include "engine/io/Format.h"
#include "engine/io/Preferences.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/playground/lobby/LobbyScene.h"
#include "nimbra/schema/MapOrder.h"
#include "nimbra/sound/Cheer.h"
#include "nimbra/sound/SoundHandle.h"

namespace nimbra {
namespace {

constexpr int kLeadIns = 3;
constexpr float kFirstReminder = 5;

}  // namespace

const Lecture::LobbyConfig& LobbyGame::Content() const { return Scene->LobbyData.config(); }

LobbyTeacher& LobbyGame::teacher() const { return *Scene->teacher; }

LobbyGame::Pages LobbyGame::ShuffledPages() const {
  Pages pages;
  for (const auto& [key, page] : InOrder(Content().book_pages()))
    if (!LectureDataParser::IsCoverPage(&page) && !page.skip()) pages.push_back(&page);
  return Shuffle(std::move(pages));
}

LobbyGame::Words LobbyGame::ShuffledWords() const {
  Words words;
  for (const auto& [key, word] : InOrder(Content().words())) words.push_back(&word);
  return Shuffle(std::move(words));
}

LobbyGame::Words LobbyGame::AudibleWords() const {
  Words words = ShuffledWords();
  std::erase_if(words, [](const Lecture::Word* word) { return word->normal_audio().empty(); });
  return words;
}

// Every word comes once before one is repeated: for a count of 5 and 3 words, all 3 come shuffled,
// and then 2 random picks from them. Without words the loop is skipped, as there is nothing to
// pick from.
LobbyGame::Words LobbyGame::DrawWords(int count) const {
  const Words all = ShuffledWords();
  Words words(all.begin(), all.begin() + std::min<int>(count, all.size()));
  while (!all.empty() && std::ssize(words) < count) words.push_back(RandomItem(all));
  return words;
}

Wait LobbyGame::PlayAnimojiListRandom(const LectureDataParser::Ids& animojis) const {
  return teacher().PlayAnimoji(RandomItem(animojis));
}

// --- A round in which the child picks a word ---

LobbyGame::Words LobbyGame::OptionsFor(const Lecture::Word& word, int count, Words pool, Shown as) {
  return AmongOthers(&word, OthersBeside(word, std::move(pool), as), count);
}

Routine LobbyGame::RepeatUntil(const Lecture::Word& word, float pause, std::function<bool()> done) {
  // The first wait is the pause alone, for `spoken` starts at 0. The loop's step says the word
  // after `done` was found false, and its length adds to the next wait: a 2 s word and a 5 s pause
  // give waits of 5, 7 and 7 s.
  for (float spoken = 0;; spoken = teacher().PlayWordNormalTime(word)) {
    co_await UntilOrAfter(spoken + pause, done);
    if (done()) co_return;
  }
}

Routine LobbyGame::SayWhile(const Lecture::Word& word, RoutineHandle meanwhile) {
  co_await teacher().PlayWordNormal(word);
  co_await meanwhile;
}

Routine LobbyGame::PraiseWhile(RoutineHandle meanwhile) {
  co_await PlayAnimojiListRandom(Config.feedback_positive());
  co_await meanwhile;
}

// With the default reminders and a 2 s word, she repeats it after 5 s, and then after 7 s more
// each time. A wrong tap cuts the wait short; she then comments on it, and the next wait is 5 s
// plus the length of the comment.
Routine LobbyGame::WaitForRightTap(const Lecture::Word& word, Callback<bool>& tapped,
                                   Reminders reminders) {
  const int rightBefore = RightClick;
  tapped = {this, [this](bool right) { CountTap(right); }};
  for (float patience = kFirstReminder;;) {
    const int wrongBefore = WrongClick;
    co_await UntilOrAfter(patience,
                          [&] { return RightClick > rightBefore || WrongClick > wrongBefore; });
    // Looked at before the mistakes, so a right tap ends the round even if a wrong one fell into
    // the same wait.
    if (RightClick > rightBefore) co_return;

    const bool erred = WrongClick > wrongBefore;
    float spoken = erred ? 0 : teacher().PlayWordNormalTime(word);
    if (erred && reminders.commentsOnMistakes)
      spoken = PlayAnimojiByKey(RandomItem(Config.feedback_negative()));
    patience = (erred ? kFirstReminder : reminders.later) + (reminders.afterSpeech ? spoken : 0);
  }
}

// --- The mascot ---

bool LobbyGame::LeadIsDue() const { return Prefs().GetInt(Config.type()) < kLeadIns; }

Routine LobbyGame::PlayZibboLead(std::string leadSound, LeadIn lead) {
  if (!LeadIsDue()) co_return;
  if (lead.mascot) {
    lead.mascot->object->SetActive(true);
    co_await lead.mascot->PlayThenLoop("ruchang", "jiaohua");
  }
  const SoundHandle line = SoundHandle::Play(leadSound, lead.volume);
  co_await Until([&] { return line.HasBegun(); });
  if (lead.dealSpine) lead.dealSpine();
  // For a line of 6 s and an overlap of 1, the routine goes on after 5 s while he still speaks.
  // The count is raised after this, so a lead that is broken off will be played again.
  co_await Seconds(line.seconds - lead.overlap);
  Prefs().SetInt(Config.type(), Prefs().GetInt(Config.type()) + 1);
}

Routine LobbyGame::EndZibboSpeak() { co_await SoundHandle::Play(AnyCheer(), 0.5f); }

Routine LobbyGame::SayGoodbye() {
  co_await EndZibboSpeak();
  co_await PlayAnimojiByList(Config.end_sentence());
}

}  // namespace nimbra
