/*
 * Turns word and page numbers into what a module needs: spoken turns, sounds, lists to play and
 * reports to the host. The speaking methods look up the record, remember it as learnt and return a
 * turn for the story to await; turns for pages are also announced to `PageReading`. The lists of
 * words and pages come from the study states or from `AvailablePages`, which has to be loaded
 * before it is asked for.
 */
#include "nimbra/lesson/module/LessonModule.h"

#include "engine/core/Fields.h"
#include "engine/io/Format.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/ContentRules.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/module/ContentTally.h"
#include "nimbra/lesson/module/PageReading.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/sound/SoundHandle.h"

namespace nimbra {
namespace {

constexpr float kAfterWordSound = 0.5f;

struct Running {
  Ref<LessonModule> module;
};

// Announces the page with the turn's length before the turn is handed on, so `seconds` has to be
// known by then. A page number without a record still gives a turn, but is not announced.
Turn TellOf(Turn reading, const Lecture::BookPage* page) {
  if (page) PageReading::S().onBegin(*page, reading.seconds);
  return reading;
}

}  // namespace

void ReadField(LessonModule::StudyWordState& value, std::string_view text, const FieldContext&) {
  // In the order of the enumerators, because the position found is cast to the state: "otherAll"
  // at 2 is `OtherAll`. A new state has to go in at the same place in both.
  constexpr std::string_view kNames[] = {"today", "studied", "otherAll", "all"};
  const auto found = std::ranges::find(kNames, text);
  if (found == std::end(kNames)) throw std::runtime_error("is no study state");
  value = static_cast<LessonModule::StudyWordState>(found - kNames);
}

void LessonModule::Describe(Fields& fields) {
  ModuleLife::Describe(fields);
  fields("CurrentStudyWordsState", CurrentStudyWordsState)("MinMaxCharCount", MinMaxCharCount);
}

// --- What it is ---

LessonModule* LessonModule::Current() { return Service<Running>().module; }

void LessonModule::MakeCurrent() { Service<Running>().module = this; }

LESSON_TYPE LessonModule::COMPATIBILITY_MODULE_LESSON_TYPE() const {
  const LESSON_TYPE type = LessonRoom::S().LessonType();
  if (type != LESSON_TYPE::Mix) return type;
  return LessonData->config().book_pages().empty() ? LESSON_TYPE::Vocabulary : LESSON_TYPE::Reading;
}

// Counts up to this module in the lesson's order, passing over the framing ones: in opening, A, B,
// closing it is 2 for B. A framing module gets 0, since it is skipped before its name is compared,
// and a name that occurs twice gets its first place.
int LessonModule::LessonIndex_All() const {
  int count = 0;
  for (const Lecture::LessonModule& module : LessonData->config().module()) {
    if (ModuleRegistry::S().HasMark(module.session_name(), kFraming)) continue;
    ++count;
    if (module.session_name() == ModuleName) return count;
  }
  return 0;
}

bool LessonModule::GetModuleIsHaveLivePic() const {
  return Member(CurrentJsonData, "use_real_picture") == true;
}

// --- What the teacher says ---

Turn LessonModule::SayWord(int word) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  if (const auto* record = lesson.FindWord(word)) Remember(Learnt::Of(*record));
  return SetTeacherAnimoji(lesson.GetLessonWordNormalJsonUrl(word),
                           lesson.GetLessonWordNormalAudioUrl(word));
}

Turn LessonModule::SayWordSlowly(int word) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  const std::string voice = lesson.GetLessonWordSlowAudioUrl(word);
  // `SayWord` remembers the word itself, so this leaves before doing it here.
  if (voice.empty()) return SayWord(word);  // a child waits for it
  if (const auto* record = lesson.FindWord(word)) Remember(Learnt::Of(*record));
  return SetTeacherAnimoji(lesson.GetLessonWordSlowJsonUrl(word), voice);
}

Turn LessonModule::SayPage(int page) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  const Lecture::BookPage* record = lesson.FindPage(page);
  if (record) Remember(Learnt::Of(*record));
  return TellOf(
      SetTeacherAnimoji(lesson.GetStoryPageAnimojiUrl(page), lesson.GetStoryPageSoundUrl(page)),
      record);
}

Turn LessonModule::SayPageSlowly(int page) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  const Lecture::BookPage* record = lesson.FindPage(page);
  if (record) Remember(Learnt::Of(*record));
  return TellOf(SetTeacherAnimoji(lesson.GetStoryPageSlowAnimojiUrl(page),
                                  lesson.GetStoryPageSlowSoundUrl(page)),
                record);
}

Turn LessonModule::PlayWordNormal(const Lecture::Word& word) {
  Remember(Learnt::Of(word));
  return SetTeacherAnimoji(word.normal_json(), word.normal_audio());
}

Turn LessonModule::PlayWordSlow(const Lecture::Word& word) {
  if (word.slow_audio().empty()) return PlayWordNormal(word);
  Remember(Learnt::Of(word));
  return SetTeacherAnimoji(word.slow_json(), word.slow_audio());
}

Turn LessonModule::PlayPageNormal(const Lecture::BookPage& page) {
  Remember(Learnt::Of(page));
  return TellOf(SetTeacherAnimoji(page.read_json(), page.read_sound()), &page);
}

RoutineHandle LessonModule::PlaySound(int word) {
  // The room runs it, so a module that stops all its routines does not cut the sound off.
  return LessonRoom::S().StartRoutine(PlayWordSound(LessonContent().GetLessonSoundAudioUrl(word)));
}

RoutineHandle LessonModule::PlaySound(const Lecture::Word& word) {
  return LessonRoom::S().StartRoutine(PlayWordSound(word.sound()));
}

// The URL comes by value because the routine outlives the call that started it. An empty one waits
// 0.5 s in all, a clip that was not found 1 s, and a clip of 2 s takes 2.5 s.
Routine LessonModule::PlayWordSound(std::string url) {
  Print("PlaySound url: {0}", url);
  // Noted now, because another module may be current when the sound ends; the one that asked is
  // told, if it is still there.
  const Ref<LessonModule> asker = Current();
  if (!url.empty()) {
    const AudioManager::Clip clip = DownloadManager::S().GetDownloadedAudio(url);
    if (clip) AudioManager::S().PlaySoundEffect(clip);
    co_await Seconds(clip ? clip->Length() : kAfterWordSound);
  }
  co_await RealSeconds(kAfterWordSound);
  if (asker) asker->Attempt([&] { asker->PlaySoundFinish(); });
}

// --- What a module may write ---

void LessonModule::OnInit() { HideContentGO(); }

Routine LessonModule::ZibboSays(std::string clip) { co_await SoundHandle::Say(clip, 0.5f); }

Routine LessonModule::ZibboSpeak() { co_return; }

Routine LessonModule::Story() { co_return; }

// --- Words and pages ---

bool LessonModule::Require(int least, std::string thing, int found) {
  if (found >= least) return true;
  // "page with a line", "pages with a line"
  if (least != 1) thing.insert(std::min(thing.find(' '), thing.size()), "s");
  const LessonModuleAttribute* kind = ModuleRegistry::S().Find(ModuleName);
  const bool isReview = kind && kind->CheckType != CheckReviewExisted::NONE;  // of earlier words
  if (!isReview)
    ContentTally::OfLesson().PassOver(*this, Format("needs {0} {1}, has {2}", least, thing, found));
  return false;
}

// An empty one is none.
bool LessonModule::HasPagesRange() const {
  return ContentRules::HoldsSomething(Member(CurrentJsonData, Available_Pages_Range));
}

// Reads the range afresh in its written order, repeats included. An entry that is no number is
// logged and left out, so the list can be shorter than the range.
void LessonModule::LoadAvailablePagesRangeUnSort() {
  AvailablePages.clear();
  for (int at = 0; std::string entry : ModuleData->available_pages_range()) {
    // `at` moves on with each entry, even a bad one, so that the message and the JSON stay in
    // step.
    const Json& written = Element(Member(CurrentJsonData, Available_Pages_Range), at++);
    if (entry.empty()) entry = TextOf(written);  // the message takes no numbers
    if (const std::optional<int> page = ParseInt(entry)) {
      AvailablePages.push_back(*page);
    } else {
      PrintError("{0} of {1} holds \"{2}\", which is no number", Available_Pages_Range, ModuleName,
                 entry);
    }
  }
}

void LessonModule::LoadAvailablePagesRange() {
  LoadAvailablePagesRangeUnSort();
  // The set sorts and drops repeats: 5, 2, 5 becomes 2, 5.
  const std::set<int> distinct(AvailablePages.begin(), AvailablePages.end());
  AvailablePages.assign(distinct.begin(), distinct.end());
}

// Joins the lists state by state without removing repeats, so a word in two of them comes twice.
// States passed in replace the remembered ones and hold for later calls too.
std::vector<int> LessonModule::GetCurrentStateWordsIndex(std::vector<StudyWordState> inputState) {
  if (!inputState.empty()) CurrentStudyWordsState = std::move(inputState);
  const LessonAssetsUrlManager& lesson = LessonContent();

  std::vector<int> words;
  for (const StudyWordState state : CurrentStudyWordsState) {
    // `OtherAll` has to stand by itself. Next to another state it gives all words, and what was
    // gathered before it is dropped.
    if (state == StudyWordState::OtherAll && CurrentStudyWordsState.size() > 1) {
      PrintError("The ClassModule _{0}_ StudyState is Error", object->name);
      return lesson.GetAllWordIndex();
    }
    std::vector<int> some = state == StudyWordState::Today     ? lesson.GetTodayWordIndex()
                            : state == StudyWordState::Studied ? lesson.GetStudiedWordIndex()
                                                               : lesson.GetAllWordIndex();
    if (state == StudyWordState::OtherAll) {
      // With words 0 to 4 and today's 1 and 3, this leaves 0, 2 and 4.
      for (const int today : lesson.GetTodayWordIndex()) std::erase(some, today);
    }
    words.insert(words.end(), some.begin(), some.end());
  }
  return words;
}

// An empty list means all words, but a list with nothing but bad numbers gives none. In a lesson
// of 5 words, 4 is the last valid number; 5 is logged and left out.
std::vector<int> LessonModule::AvailableWords() const {
  const LessonAssetsUrlManager& lesson = LessonContent();
  if (AvailablePages.empty()) return lesson.GetAllWordIndex();

  std::vector<int> words;
  for (const int word : AvailablePages) {
    if (word >= 0 && word < lesson.GetWordsCount()) {
      words.push_back(word);
    } else {
      PrintError("{0} of {1} holds {2}, which is no word", Available_Pages_Range, ModuleName, word);
    }
  }
  return words;
}

std::vector<int> LessonModule::AvailableBookPages() const {
  const LessonAssetsUrlManager& lesson = LessonContent();
  std::vector<int> pages;
  // Asks the JSON for a range, not `AvailablePages`: with a range that has not been loaded yet the
  // result is empty, not the whole book.
  if (!HasPagesRange()) {
    for (int page = 0; page < lesson.GetBookPagesCount(); ++page)
      if (!lesson.IsCoverPage(page)) pages.push_back(page);
    return pages;
  }
  for (const int page : AvailablePages) {
    if (LectureDataParser::TryGetBookPage(*LessonData, page)) {
      pages.push_back(page);
    } else {
      PrintError("{0} of {1} holds {2}, which is no page", Available_Pages_Range, ModuleName, page);
    }
  }
  return pages;
}

std::string LessonModule::NameOf(const Lecture::Word& word) {
  return word.word().empty() ? word.name() : word.word();
}

std::string LessonModule::NameOf(int word) { return LessonContent().GetLessonWordName(word); }

std::shared_ptr<Skeleton> LessonModule::CreateWordSDA(int wordIndex) {
  return LessonContent().CreateWordSDA(wordIndex);
}

std::shared_ptr<Skeleton> LessonModule::CreateWordSquareSDA(int wordIndex) {
  return LessonContent().CreateWordSquareSDA(wordIndex);
}

const Lecture::Word* LessonModule::RecordOf(int word) const {
  return LectureDataParser::TryGetWord(*LessonData, std::to_string(word));
}

std::string LessonModule::LineOf(int page) { return LessonContent().GetStoryPageLineUrl(page); }

bool LessonModule::HasLine(int page) { return !DealStringSymbol(LineOf(page)).empty(); }

void LessonModule::ReportPageStart(int page) const {
  const Lecture::BookPage* record = LectureDataParser::TryGetBookPage(*LessonData, page);
  // The page is reported even without a record, only then with no id.
  UserDataManager::S().SendPageStart(page, record ? std::optional(record->id()) : std::nullopt);
}

void LessonModule::ReportWord(int word) {
  if (const auto* record = LessonContent().FindWord(word)) Remember(Learnt::Of(*record));
  UserDataManager::S().SendWordInfo(word, NameOf(word), LessonContent().GetWordID(word));
}

void LessonModule::ReportWord(int position, const Lecture::Word& word) {
  Remember(Learnt::Of(word));
  UserDataManager::S().SendWordInfo(position, NameOf(word), word.id());
}

int LessonModule::CalculateTextFontSize(const std::string& line, int maxFontSize,
                                        int minFontSize) const {
  const auto [shortest, longest] = MinMaxCharCount;
  // Where the line stands between the shortest and the longest count: with 20 and 76, 48
  // characters give 28 / 56 = 0.5, so sizes 40 and 20 give 30. The divisor is at least 1, for
  // bounds that are equal.
  const float share = float(CharacterCount(line) - shortest) / std::max(longest - shortest, 1);
  return static_cast<int>(Lerp<float>(maxFontSize, minFontSize, share));
}

}  // namespace nimbra
