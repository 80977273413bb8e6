// Every quiz that a challenge can name.

#include "engine/io/Format.h"
#include "nimbra/challenge/base/WeeklyQuizBase.h"
#include "nimbra/challenge/kinds/ChoiceQuiz.h"
#include "nimbra/challenge/kinds/ReadingQuiz.h"
#include "nimbra/challenge/windows/QuizWindows.h"
#include "nimbra/challenge/windows/UIChallengeChooseInitial.h"
#include "nimbra/challenge/windows/UIReadPickIt.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/parts/FirstLetters.h"

namespace nimbra {
namespace {

using enum ChoiceQuiz::Moment;
using enum ItemQuiz::Items;
using Flow = ChoiceQuiz::Flow;
using Question = ChoiceQuiz::Question;
using Choice = ChoiceQuiz::Rules;
using Reading = ReadingQuiz::Rules;

// The base is fixed to ChoiceWindow, so that the function for each window fits the one pointer
// type of Rules::open.
template <class Window>
constexpr auto kChoosesIn = ItemQuiz::Open<Window, ChoiceWindow>;
template <class Window>
constexpr auto kReadsIn = ItemQuiz::Open<Window, ReadingWindow>;

// The small margin catches a float that is nearly 0: 0, 0.01 and negative limits become 10, while
// 0.5 stays.
float TenIfUnset(float given) { return given <= 0.01f ? 10 : given; }

// The sender is a template argument, so each use is a plain function without state, as
// Flow::report demands.
template <auto kSend>
void Report(const Question& question, std::optional<int> selected, int64_t start) {
  // `selected` is an index into the options as they were shown. Even where the options are
  // pictures or voices, it is their text that is sent.
  const std::string chosen = selected ? question.options[*selected].text : "TimeOut";
  (UserDataManager::S().*kSend)(chosen, question.asked.text, start);
}

// --- A word's first letter ---

ChoiceQuiz::Choices FirstLetters(std::vector<QuizItem>, const QuizItem& word) {
  // A leading blank would otherwise become the answer. The text must not be empty, for its first
  // character is read below.
  const std::string text = Trim(word.text);
  std::vector<QuizItem> others;
  // The other options don't come from the pool, so even a quiz with a single word can fill its
  // places. They carry nothing but a text.
  for (const char letter : OtherFirstLetters(text)) others.push_back({std::string(1, letter)});
  // The text is decoded first, so that a letter of several bytes, such as é, stays whole. Only the
  // answer becomes a letter: the question keeps the word as `asked`, for the voice and the report.
  return {{EncodeUtf8(DecodeUtf8(text)[0])}, std::move(others)};
}

// Sends the word in place of the tapped letter when the answer is right. A wrong letter and a
// time-out send the same thing, so this report doesn't tell them apart.
void ReportFirstLetter(const Question& question, std::optional<int> selected, int64_t start) {
  const std::string word = ToLower(question.asked.text);
  UserDataManager::S().SendReviewPickIt(selected == question.target ? word : "", word, start);
}

// clang-format off

// --- The course of a question ---

constexpr Flow kCards{.progress = AfterDeal, .announce = AnswerTime, .clock = AnswerTime,
                      .report = Report<&UserDataManager::SendReviewPickIt>, .timeOutDimsTarget = true};
// The clock starts before the options appear, so the reported time includes dealing them, the
// guide and the target's voice. A tap in the frame in which the time is up is lost.
constexpr Flow kWords{.announce = AfterDeal, .clock = BeforeDeal,
                      .report = Report<&UserDataManager::SendReviewMatchIt>, .timeOutWins = true};
// The clock starts before the word is heard, so its voice is part of the reported time. A time-out
// goes to ReportResult as a plain wrong answer, and the word isn't repeated after a mistake.
constexpr Flow kLetters{.announce = AfterDeal, .clock = AfterDeal,
                        .report = ReportFirstLetter, .deal = FirstLetters, .timeOutDimsTarget = true,
                        .timeOutIsAnswer = true, .heardOnce = true, .buttonMovesAfter = true};
// The host hears of the page before the options appear, but the reported time begins with the
// answer time and leaves the voice out.
constexpr Flow kLines{.items = Pages, .announce = BeforeDeal, .clock = AnswerTime,
                      .report = Report<&UserDataManager::SendReviewReadPickIt>};
// Differs from kLines in the time-out alone: the window is then told of no selection, not of the
// target.
constexpr Flow kPagePictures{.items = Pages, .announce = BeforeDeal, .clock = AnswerTime,
                             .report = Report<&UserDataManager::SendReviewReadPickIt>, .timeOutDimsTarget = true};

// --- The kinds ---

constexpr Choice ChallengeChooseCardListen{
    .open = kChoosesIn<UIChallengeChooseCardListen>, .flow = kCards, .offers = kCluePicture,
    .leastWords = 4, .glidesOut = true};
// The module's own numbers are used as they are, so an "option_count" of 5 needs five words.
constexpr Choice ChallengeChooseCardLook{
    .open = kChoosesIn<UIChallengeChooseCardLook>, .flow = kCards, .offers = kCluePicture,
    .leastWords = Choice::kOnePerOption};
// The default comes first and the least number of words follows from it: a count of 0 becomes 4
// options, so four words are needed.
constexpr Choice ChallengeChooseCardLookListen{
    .open = kChoosesIn<UIChallengeChooseCardLookListen>, .flow = kCards, .offers = kCluePicture,
    .options = [](int given) { return given == 0 ? 4 : given; },
    .seconds = TenIfUnset, .leastWords = Choice::kOnePerOption};

// A single option would be no choice, so 1 becomes 3 as well as 0. Unlike TenIfUnset, a limit of
// 0.005 seconds is kept here.
constexpr Choice ChallengeChooseWordListen{
    .open = kChoosesIn<UIChallengeChooseWordListen>, .flow = kWords,
    .options = [](int given) { return given <= 1 ? 3 : given; },
    .seconds = [](float given) { return given <= 0 ? 10 : given; }};
// Nothing stands in for a count or a limit of 0 here, so the module has to give both.
constexpr Choice ChallengeChooseWordLook{
    .open = kChoosesIn<UIChallengeChooseWordLook>, .flow = kWords};
// A count of 0 becomes 2, but 1 is kept and leaves the target alone. The play button works only
// once the target's voice has played through.
constexpr Choice ChallengeChooseWordLookListen{
    .open = kChoosesIn<UIChallengeChooseWordLookListen>, .flow = kWords,
    .options = [](int given) { return given <= 0 ? 2 : given; },
    .seconds = TenIfUnset, .playable = AnswerTime};
constexpr Choice ChallengeFindWord{
    .open = kChoosesIn<UIChallengeFindWord>, .flow = kWords, .lingers = 0.8f};

// The options are texts, so a word needs no more files than one of its clues.
constexpr Choice ChallengeChooseInitial{
    .open = kChoosesIn<UIChallengeChooseInitial>, .flow = kLetters, .playable = AnswerTime};
// With the voice as offer, each word in the pool must have its sound file, and Deal also sorts out
// words by ear. Its session types have no voice as a clue, so the answer time follows the dealing
// at once, after any guide.
constexpr Choice ChallengeChooseWordSoundLook{
    .open = kChoosesIn<UIChallengeChooseWordSoundLook>, .flow = kWords, .offers = kClueVoice,
    .lingers = 0.8f};
// The pause applies in both of its session types, since neither has a voice as a clue.
constexpr Choice ChallengeChooseTextSoundLook{
    .open = kChoosesIn<UIChallengeChooseTextSoundLook>, .flow = kLines, .offers = kClueVoice,
    .pause = 0.5f, .lingers = 0.8f};

// The module's limit is ignored: it is always 10 seconds. The pause takes effect in the session
// type without a voice, as Ask waits for the voice in the others.
constexpr Choice ChallengeReadPickIt{
    .open = kChoosesIn<UIReadPickIt>, .flow = kPagePictures, .offers = kCluePicture,
    .options = [](int given) { return given == 0 ? 3 : given; },
    .seconds = [](float) { return 10.0f; }, .pause = 0.3f};
constexpr Choice QuziChooseText{
    .open = kChoosesIn<UIChallengeChooseText>, .flow = kLines, .pause = 0.5f};

// Its margin for an unset limit is narrower than in TenIfUnset: 0.005 is kept.
constexpr Reading ChallengeReadSayIt{
    .open = kReadsIn<UIReadSayIt>, .items = Pages,
    .seconds = [](float given) { return given <= 0.001f ? 10 : given; }};
constexpr Reading ChallengeReadWord{
    .open = kReadsIn<UIChallengeReadWord>, .items = Words, .seconds = TenIfUnset};
// The limit is used as given. The child gets a breath before the first recording too, and that
// breath is part of the count-down.
constexpr Reading ChallengerReadCoveredWord{
    .open = kReadsIn<UIChallengeReadCoveredWord>, .items = Words,
    .playButton = false, .takesBreath = true, .revealsFirst = true};

// --- The session types ---

template <const auto& kRules>
std::unique_ptr<Challenge> Make(ItemQuiz::Variant variant) {
  // The quiz keeps a reference to its rules, not a copy, so they must be constants that outlive
  // it, like those above.
  return std::make_unique<typename std::decay_t<decltype(kRules)>::Quiz>(kRules, variant);
}

struct QuizSessionType {
  std::string_view name;
  std::unique_ptr<Challenge> (*make)(ItemQuiz::Variant);
  ItemQuiz::Variant variant;
};

constexpr unsigned kPicture = kCluePicture, kText = kClueText, kVoice = kClueVoice;

// The names are compared letter by letter with the module's session type, so their spelling must
// stay as it is. Rows may share a kind and differ in clues or guide, as "PickIt" does from
// "ChooseCardLookListen". Where text is among the clues, a word without a voice is still asked,
// since one clue is enough.
constexpr QuizSessionType kSessionTypes[] = {
    {"ChooseCardListen",        Make<ChallengeChooseCardListen>,     {kVoice}},
    {"ChooseCardLook",          Make<ChallengeChooseCardLook>,       {kText}},
    {"ChooseCardLookListen",    Make<ChallengeChooseCardLookListen>, {kText | kVoice, "select_correct_picture"}},
    {"PickIt",                  Make<ChallengeChooseCardLookListen>, {kText | kVoice}},
    {"ChooseWordListen",        Make<ChallengeChooseWordListen>,     {kVoice}},
    {"ChooseWordLook",          Make<ChallengeChooseWordLook>,       {kPicture}},
    {"ChooseWordLookListen",    Make<ChallengeChooseWordLookListen>, {kPicture | kVoice}},
    {"MatchIt",                 Make<ChallengeChooseWordLookListen>, {kPicture | kVoice}},
    {"FindWord",                Make<ChallengeFindWord>,             {kText, "word_spell_intro"}},
    {"ChooseInitailListen",     Make<ChallengeChooseInitial>,        {kVoice}},
    {"ChooseInitailLook",       Make<ChallengeChooseInitial>,        {kPicture}},
    {"ChooseInitailListenLook", Make<ChallengeChooseInitial>,        {kPicture | kVoice}},
    {"ChooseWordSoundLook",     Make<ChallengeChooseWordSoundLook>,  {kPicture}},
    {"ChooseWordSoundLookText", Make<ChallengeChooseWordSoundLook>,  {kText}},
    {"ChooseTextSoundLookPic",  Make<ChallengeChooseTextSoundLook>,  {kPicture}},
    {"ChooseTextSoundLookText", Make<ChallengeChooseTextSoundLook>,  {kText}},
    {"ReadPickIt",              Make<ChallengeReadPickIt>,           {kText | kVoice}},
    {"ChoosePicLookListen",     Make<ChallengeReadPickIt>,           {kText | kVoice}},
    {"ChoosePicLook",           Make<ChallengeReadPickIt>,           {kText}},
    {"ChoosePicListen",         Make<ChallengeReadPickIt>,           {kVoice}},
    {"ChooseTextLook",          Make<QuziChooseText>,                {kPicture}},
    {"ChooseTextListen",        Make<QuziChooseText>,                {kVoice}},
    {"ChooseTextLookListen",    Make<QuziChooseText>,                {kPicture | kVoice}},
    {"ReadSayIt",               Make<ChallengeReadSayIt>,            {kPicture | kText}},
    {"ReadText",                Make<ChallengeReadSayIt>,            {kPicture | kText}},
    {"ReadCoveredText",         Make<ChallengeReadSayIt>,            {kText}},
    {"WordSayIt",               Make<ChallengeReadWord>,             {kPicture | kText}},
    {"ReadWord",                Make<ChallengeReadWord>,             {kPicture | kText, "word_reading"}},
    {"ReadCoveredWord",         Make<ChallengerReadCoveredWord>,     {kText}},
};

// clang-format on

}  // namespace

// Finds the row for the module's session type and makes its quiz. The scene and the module are set
// after construction, so no constructor of a quiz may use them; OnEnter and what follows can.
std::unique_ptr<Challenge> Challenge::Create(WeeklyQuizBase* scene,
                                             const WeeklyChallengeModule& module) {
  const auto* type = std::ranges::find(kSessionTypes, module.sessiontype(), &QuizSessionType::name);
  // The caller must be ready for null, which stands for a name that isn't in the table.
  if (type == std::end(kSessionTypes)) return nullptr;
  std::unique_ptr<Challenge> quiz = type->make(type->variant);
  quiz->Scene = scene;
  quiz->ModuleData = module;
  return quiz;
}

}  // namespace nimbra
