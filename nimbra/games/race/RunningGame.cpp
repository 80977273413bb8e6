/*
 * Supplies the races with their words, a fitting wrong answer, the wait for a lane and the replay
 * of words. Lane buttons and word cards both answer through MakeMove, so waitsForLane_ decides
 * whether a card's tap counts: WaitForLane sets it and ListenAgain clears it.
 */
#include "nimbra/games/race/RunningGame.h"

#include "engine/core/Fields.h"
#include "nimbra/course/CourseCategory.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/Alike.h"

namespace nimbra {
namespace {

constexpr int kNoWord = -1;

}  // namespace

void RunningGame::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("BG_Parent", BG_Parent)("Buttons", Buttons)("Results", Results);
  fields("Speaker", Optional(Speaker));
}

std::vector<WordMess> RunningGame::WordsOfCourse() {
  const E_COURSE_TYPE type = CourseCategory::S().CourseType;
  if (type == E_COURSE_TYPE::Vocabulary) return WordMess::OfLesson();
  if (type != E_COURSE_TYPE::Reading) {
    PrintWrongCourseType(ToString(type));
    return {};
  }
  if (HasPagesRange()) return WordMess::OfPages(PagePool({.coversInRange = true}));
  PrintError("currse module dont has _available_pages_range_");
  return {};
}

std::vector<int> RunningGame::AllIndex() const { return Indexes(words_.size()); }

std::vector<int> RunningGame::WordsToAsk() const {
  std::vector<int> words = AllIndex();
  if (AsksByEar()) std::erase_if(words, [&](int word) { return words_[word].SoundUrl.empty(); });
  return words;
}

std::optional<int> RunningGame::BackOtherIndex(int word) const {
  std::vector<int> others = AllIndex();
  // The candidates come from AllIndex, not WordsToAsk, so a word without a recording may still be
  // considered for the wrong lane.
  std::erase_if(others, [&](int other) { return other == word || AreAlike(word, other); });
  if (AsksByEar()) {
    others = ApartByEar(others, 1, [&](int other) {
      return SoundAlike(words_[word].Record, words_[other].Record);
    });
  } else {
    others = ApartByEye(others, [&](int other) {
      return HaveOneFigure(words_[word].Record, words_[other].Record);
    });
  }
  if (others.empty()) return std::nullopt;
  return RandomItem(others);
}

// The buttons are read, and two pages may have the same word.
bool RunningGame::AreAlike(int word, int other) const {
  return ReadAlike(words_[word].Word, words_[other].Word);
}

Turn RunningGame::Say(int word) {
  return saying_ = SetTeacherAnimoji(words_[word].AnimUrl, words_[word].SoundUrl);
}

void RunningGame::OnUpdate() {
  if (Speaker) Speaker->SetActive(!saying_.Ended());
}

Routine RunningGame::WaitForLane(Help help) {
  waitsForLane_ = true;
  // The move carries no value; callers read the lane from Buttons->Choice() afterwards.
  Buttons->OnChoice = {this, [this] { MakeMove(); }};
  Buttons->Open();
  return WaitForMove(std::move(help));
}

Routine RunningGame::Repeat(int word, float first, float later) {
  // This never ends by itself, so whoever starts it must have it stopped. With 4 and 3 she speaks
  // after four seconds, then three seconds after each time she has finished.
  for (float rest = first;; rest = later) {
    co_await Seconds(rest);
    co_await Say(word);
  }
}

void RunningGame::OfferAgain(TrackCard& card, int word) {
  card.CanClick = true;
  card.ClickAction = {this, [this, word](JustClickBase*) { ResultButon_Click(word); }};
  card.object->SetActive(true);
}

void RunningGame::ResultButon_Click(int index) {
  // The range check also keeps a card from passing kNoWord, which ListenAgain takes as its end.
  if (!waitsForLane_ && index >= 0 && index < std::ssize(words_)) MakeMove(index);
}

Routine RunningGame::ListenAgain(float seconds) {
  waitsForLane_ = false;
  for (;;) {
    // Silence is turned into a move of its own, kNoWord. A tapped word is spoken to its end before
    // the wait starts afresh with its full length.
    co_await WaitForMove({.after = {.answer = seconds}, .answer = [this] { MakeMove(kNoWord); }});
    if (Move().value_or(kNoWord) == kNoWord) co_return;
    co_await Say(*Move());
  }
}

}  // namespace nimbra
