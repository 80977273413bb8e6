// Every report with its code and its members. The host relies on names and orders, odd as some are.
#include <algorithm>

#include "nimbra/course/ApplicationManager.h"
#include "nimbra/learner/Analytics.h"
#include "nimbra/learner/EvalRecordUtil.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

using Code = E_DATA_TYPE;

// The members of a choice, in the orders that are in use.
constexpr std::string_view kUsual[] = {"StartTime", "EndTime", "Word", "TargetWord"};
// Each name in these lists must match a key built in `SendChoice`, letter for letter, because the
// search there takes a match for granted.
constexpr std::string_view kTargetFirst[] = {"StartTime", "EndTime", "TargetWord", "Word"};
constexpr std::string_view kEndFirst[] = {"EndTime", "StartTime", "Word", "TargetWord"};
constexpr std::string_view kTimesLast[] = {"Word", "TargetWord", "StartTime", "EndTime"};
constexpr std::string_view kTargetFirstTimesLast[] = {"TargetWord", "Word", "StartTime", "EndTime"};
// A payload built from this list has no `EndTime`, though `SendChoice` still reads the clock for
// it.
constexpr std::string_view kWithoutEnd[] = {"StartTime", "Word", "TargetWord"};
// Leaves `TargetWord` out, so the target handed to `SendChoice` with this list doesn't reach the
// payload.
constexpr std::string_view kWithoutTarget[] = {"StartTime", "EndTime", "Word"};

// Shared by the two games that report picks by index. The verdict stands before the time in the
// parameters but after it in the payload: `Click(2, 3, false, 1000)` gives `SelectIndex` 2,
// `TargetIndex` 3, `ClickTime` 1000 and `IsCorrect` false. `bool` and `int64_t` convert to each
// other, so swapped arguments may well compile.
LearningEventPayload Click(int selectIndex, int targetIndex, bool isCorrect, int64_t time) {
  return {{"SelectIndex", selectIndex},
          {"TargetIndex", targetIndex},
          {"ClickTime", time},
          {"IsCorrect", isCorrect}};
}

// The way out for the analytics events at the end: the payload leaves as JSON text under an event
// name, with no code of `E_DATA_TYPE` and without `SendDataToIOS`.
void Track(const std::string& event, const LearningEventPayload& payload) {
  Analytics::Track(event, payload.ToJson());
}

}  // namespace

// Builds the four possible members and copies those that `keys` names, so the list alone decides
// which are sent and in what order. With `kEndFirst`, the word cat, the target dog, a start of
// 1000 and a clock at 1500, the payload is `EndTime` 1500, `StartTime` 1000, `Word` cat,
// `TargetWord` dog.
void UserDataManager::SendChoice(E_DATA_TYPE id, std::span<const std::string_view> keys,
                                 const std::string& word, const std::string& target,
                                 int64_t start) {
  using Member = LearningEventPayload::Member;
  // `EndTime` is the moment of this call, so a choice has to be reported as soon as it is made; a
  // later call lengthens the measured time. `start` must come from the same clock as
  // `TimeStamp()`, or the difference means nothing.
  const Member members[] = {
      {"StartTime", start}, {"EndTime", TimeStamp()}, {"Word", word}, {"TargetWord", target}};
  LearningEventPayload payload;
  // Walks `keys` and not `members`, so that the members are added in the order of the list.
  for (const std::string_view key : keys)
    payload.Add(*std::ranges::find(members, key, &Member::key));
  SendDataToIOS(id, payload);
}

// --- The lesson ---

void UserDataManager::SendUserInfo(const std::string& name, const std::string& gender,
                                   const std::string& age) {
  // The name is also kept in the user data, if there is any; without it the report still goes out.
  // Gender and age are just reported.
  if (const auto& user = ApplicationManager::S().UserData) user->set_name(name);
  SendDataToIOS(Code::UserInfo, {{"Name", name}, {"Gender", gender}, {"Age", age}});
}
void UserDataManager::SendLessonInfo(const std::string& hash, const std::string& type,
                                     const std::string& version, const std::string& courseID,
                                     const std::string& courseName) {
  SendDataToIOS(Code::LessonInfo, {{"Hash", hash},
                                   {"Type", type},
                                   {"Version", version},
                                   {"CourseID", courseID},
                                   {"CourseName", courseName},
                                   {"Time", TimeStamp()}});
}
void UserDataManager::SendLoadingTime(int64_t milliseconds) {
  SendDataToIOS(Code::LoadingTime, {{"LoadingTime", milliseconds}});
}
// Pause and resume each carry their own moment. The length of a break is the difference: 1000 and
// 4000 give 3000, in the unit of `TimeStamp()`.
void UserDataManager::SendAppPause() { SendDataToIOS(Code::AppPause, {{"Time", TimeStamp()}}); }
void UserDataManager::SendAppResume() { SendDataToIOS(Code::AppResume, {{"Time", TimeStamp()}}); }
void UserDataManager::SendQuitLesson() { SendDataToIOS(Code::QuitLesson, {{"Time", TimeStamp()}}); }
// The start and end reports share nothing but the name, so both calls need the same `moduleName`
// to be matched up.
void UserDataManager::SendModuleStart(const std::string& moduleName) {
  SendDataToIOS(Code::ModuleStart, {{"ModuleName", moduleName}, {"Time", TimeStamp()}});
}
void UserDataManager::SendModuleEnd(const std::string& moduleName) {
  SendDataToIOS(Code::ModuleEnd, {{"ModuleName", moduleName}, {"Time", TimeStamp()}});
}
void UserDataManager::SendLessonStatus(const std::string& eval, int value) {
  SendDataToIOS(Code::LessonStatus, {{"Eval", eval}, {"Value", value}});
}
void UserDataManager::SendSmallTalk(int talkID) {
  SendDataToIOS(Code::SmallTalk, {{"TalkID", talkID}});
}
void UserDataManager::SendTeacherFeedback(const std::string& feedbackID) {
  SendDataToIOS(Code::TeacherFeedback, {{"FeedbackID", feedbackID}});
}
void UserDataManager::SendAnimationName(const std::string& id, const std::string& name) {
  SendDataToIOS(Code::AnimationName, {{"AnimationID", id}, {"AnimationName", name}});
}
void UserDataManager::SendVideo(int64_t startTime, int64_t endTime, const std::string& videoPath) {
  SendDataToIOS(Code::Video,
                {{"StartTime", startTime}, {"EndTime", endTime}, {"VideoPath", videoPath}});
}
void UserDataManager::SendFaceData(int index, const std::string& data, const std::string& attri,
                                   const std::string& action) {
  // The parameters and the members are ordered differently: `index` comes in first and leaves
  // last, as `PictureIndex`.
  SendDataToIOS(Code::FaceData, {{"Time", TimeStamp()},
                                 {"FaceDataStr", data},
                                 {"FaceAttr", attri},
                                 {"FaceAction", action},
                                 {"PictureIndex", index}});
}

// --- Pages and words ---

void UserDataManager::SendPageStart(int pageID, const std::optional<std::string>& uuid) {
  // Each page begins a new id in `EvalRecordUtil`, ahead of the report. `PageID` isn't taken from
  // there but from the `uuid` argument.
  EvalRecordUtil::NewUuid();
  // Without a `uuid` the member `PageID` is still listed, with an empty value, so the payload
  // keeps its three members. An empty string counts as given and is passed on as text.
  const auto id = uuid ? LearningEventPayload::Value(*uuid) : std::nullopt;
  SendDataToIOS(Code::PageStart, {{"Page", pageID}, {"Time", TimeStamp()}, {"PageID", id}});
}
void UserDataManager::SendWordInfo(int index, const std::string& word, const std::string& id) {
  // As for a page, a word begins a new id in `EvalRecordUtil`, while `WordID` is the caller's
  // `id`.
  EvalRecordUtil::NewUuid();
  SendDataToIOS(Code::WordInfo,
                {{"Word", word}, {"WordIndex", index}, {"WordID", id}, {"Time", TimeStamp()}});
}
void UserDataManager::SendReview(int index) {
  SendDataToIOS(Code::Review, {{"IndexNumber", index}});
}
void UserDataManager::SendWordDuringTime(float during) {
  // The key begins with a small letter and has to stay so for the host. Widening to `double` is
  // exact but shows the rounding of the `float`: 0.1f becomes about 0.100000001.
  SendDataToIOS(Code::WordDuringTime, {{"duringTime", double{during}}});
}
void UserDataManager::SendBookFeedback(bool isGood) {
  SendDataToIOS(Code::BookFeedback, {{"Time", TimeStamp()}, {"IsGood", isGood}});
}

// --- Stars ---

void UserDataManager::SendStarOfPage(int number) {
  // The five star reports have the same single member, so the code is what tells the host which
  // count it gets.
  SendDataToIOS(Code::StarOfPage, {{"StarNumber", number}});
}
void UserDataManager::SendStarOfModule(int number) {
  SendDataToIOS(Code::StarOfModule, {{"StarNumber", number}});
}
void UserDataManager::SendStarOfSlowRead(int number) {
  SendDataToIOS(Code::StarOfSlowRead, {{"StarNumber", number}});
}
void UserDataManager::SendStarOfFastRead(int number) {
  SendDataToIOS(Code::StarOfFastRead, {{"StarNumber", number}});
}
void UserDataManager::SendTotalStar(int number) {
  SendDataToIOS(Code::TotalStar, {{"StarNumber", number}});
}

// --- Choices ---

void UserDataManager::SendSelectPicture(const std::string& word, const std::string& target) {
  // No start is passed in, so the clock is read here and again in `SendChoice`: the two times
  // nearly coincide and don't tell how long the child took. The same holds for the next three
  // reports.
  SendChoice(Code::ChooseAndRead, kTargetFirst, word, target, TimeStamp());
}
void UserDataManager::SendPickResult(const std::string& word, const std::string& target) {
  SendChoice(Code::PickResult, kEndFirst, word, target, TimeStamp());
}
void UserDataManager::SendGallery(const std::string& word, const std::string& target) {
  SendChoice(Code::GalleryGame, kTargetFirst, word, target, TimeStamp());
}
void UserDataManager::SendBubbleGameResult(const std::string& word, const std::string& target) {
  SendChoice(Code::BubbleTouch, kTimesLast, word, target, TimeStamp());
}
void UserDataManager::SendMatchResult(const std::string& word, const std::string& target,
                                      int64_t start) {
  // Here the caller supplies `start`, so `EndTime` minus `StartTime` is the time the choice took,
  // for example 4500 - 3000 = 1500.
  SendChoice(Code::MatchResult, kUsual, word, target, start);
}
void UserDataManager::SendSelectWordToTrain(const std::string& word, const std::string& target,
                                            int64_t start) {
  // Train, ship and truck use the same list and differ in the code alone.
  SendChoice(Code::LoadIt, kTargetFirst, word, target, start);
}
void UserDataManager::SendSelectWordToShip(const std::string& word, const std::string& target,
                                           int64_t start) {
  SendChoice(Code::ShipIt, kTargetFirst, word, target, start);
}
void UserDataManager::SendSelectWordToTruck(const std::string& word, const std::string& target,
                                            int64_t start) {
  SendChoice(Code::LoadandShip, kTargetFirst, word, target, start);
}
void UserDataManager::SendAlphabetResult(const std::string& letter, const std::string& target,
                                         int64_t start) {
  // The letter travels under the key `Word`, as there is no key for letters.
  SendChoice(Code::Alphabet, kWithoutEnd, letter, target, start);
}
void UserDataManager::SendCaterpillarResult(const std::string& letter, const std::string& target,
                                            int64_t start) {
  SendChoice(Code::Caterpillar, kWithoutEnd, letter, target, start);
}

// --- Other games ---

void UserDataManager::SendSentenceGame(const std::string& word, int64_t startTime, int64_t endTime,
                                       bool isCorrect) {
  // Goes past `SendChoice`, which has no place for a verdict or for an end time from the caller.
  SendDataToIOS(
      Code::SentenceGame,
      {{"Word", word}, {"StartTime", startTime}, {"EndTime", endTime}, {"IsCorrect", isCorrect}});
}
void UserDataManager::SendPuzzleGameFillBlank(int partID, int64_t startTime, int64_t endTime,
                                              bool isCorrect) {
  SendDataToIOS(Code::PuzzleGameFillBlank, {{"PartID", partID},
                                            {"StartTime", startTime},
                                            {"EndTime", endTime},
                                            {"IsCorrect", isCorrect}});
}
void UserDataManager::SendPuzzleGameChange(int firstPartID, int secondPartID, int64_t startTime,
                                           int64_t endTime, bool isFirstCorrect,
                                           bool isSecondCorrect) {
  // One exchange moves two pieces, each with its own verdict: if the first is right and the second
  // wrong, true and false are sent.
  SendDataToIOS(Code::PuzzleGameChange, {{"FirstPartID", firstPartID},
                                         {"SecondPartID", secondPartID},
                                         {"StartTime", startTime},
                                         {"EndTime", endTime},
                                         {"IsFirstCorrect", isFirstCorrect},
                                         {"IsSecondCorrect", isSecondCorrect}});
}
void UserDataManager::SendTurnOverGameFirst(int index) {
  // The first card has nothing to be compared with yet, so its report has no `IsCorrect`; that of
  // the second has.
  SendDataToIOS(Code::FlipItFirst, {{"Time", TimeStamp()}, {"IndexNumber", index}});
}
void UserDataManager::SendTurnOverGameSecond(int index, bool result) {
  SendDataToIOS(Code::FlipItSecond,
                {{"Time", TimeStamp()}, {"IndexNumber", index}, {"IsCorrect", result}});
}
void UserDataManager::SendZibboRunResult(int selectIndex, int targetIndex, bool isCorrect,
                                         int64_t time) {
  SendDataToIOS(Code::ZibboRun, Click(selectIndex, targetIndex, isCorrect, time));
}
void UserDataManager::SendPhotoAlbumResult(int selectIndex, int targetIndex, bool isCorrect,
                                           int64_t time) {
  SendDataToIOS(Code::PhotoAlbum, Click(selectIndex, targetIndex, isCorrect, time));
}
void UserDataManager::SendGetBiggerSayResult(const std::string& selectWord,
                                             const std::string& targetWord, bool isCorrect,
                                             int64_t time) {
  // The verdict is taken as given and not worked out from the two words. The last key is `time`
  // with a small letter, unlike `Time` in other reports.
  SendDataToIOS(
      Code::GetBigger,
      {{"Word", selectWord}, {"TargetWord", targetWord}, {"IsCorrect", isCorrect}, {"time", time}});
}

// --- The weekly challenge ---

void UserDataManager::SendReviewReadPickIt(const std::string& word, const std::string& target,
                                           int64_t start) {
  SendChoice(Code::ReviewReadPickIt, kUsual, word, target, start);
}
void UserDataManager::SendReviewWordSayIt(const std::string& word, const std::string& target,
                                          int64_t start) {
  // The one report that uses this order: target, word, start, end.
  SendChoice(Code::ReviewWordSayIt, kTargetFirstTimesLast, word, target, start);
}
void UserDataManager::SendReviewPickIt(const std::string& word, const std::string& target,
                                       int64_t start) {
  SendChoice(Code::ReviewPickIt, kEndFirst, word, target, start);
}
void UserDataManager::SendReviewMatchIt(const std::string& word, const std::string& target,
                                        int64_t start) {
  SendChoice(Code::ReviewMatchIt, kUsual, word, target, start);
}
void UserDataManager::SendReviewSayIt(const std::string& word, const std::string& target,
                                      int64_t start) {
  // The code is `ReviewReadSayIt`, which differs from the method's name; the host knows the report
  // by the code.
  SendChoice(Code::ReviewReadSayIt, kUsual, word, target, start);
}
void UserDataManager::SendWrapEvent(const std::string& json) {
  // The caller's text is handed on as it is, with no member or time added here, so it must already
  // be complete JSON.
  SendDataToIOS(Code::WrapEvent, json);
}

// --- Video classes ---

void UserDataManager::SendSpellSubject(const std::string& word, const std::string& target,
                                       int64_t start) {
  // This and the next five reports share `kUsual` with the match and some review reports, so a
  // change to that list reaches them all.
  SendChoice(Code::SpellSubject, kUsual, word, target, start);
}
void UserDataManager::SendReadSubject(const std::string& word, const std::string& target,
                                      int64_t start) {
  SendChoice(Code::ReadSubject, kUsual, word, target, start);
}
void UserDataManager::SendQuestionSubject(const std::string& word, const std::string& target,
                                          int64_t start) {
  SendChoice(Code::QuestionSubject, kUsual, word, target, start);
}
void UserDataManager::SendSpellResult(const std::string& word, const std::string& target,
                                      int64_t start) {
  SendChoice(Code::SpellResult, kUsual, word, target, start);
}
void UserDataManager::SendMatchingResult(const std::string& word, const std::string& target,
                                         int64_t start) {
  SendChoice(Code::MatchingResult, kUsual, word, target, start);
}
void UserDataManager::SendYesOrNoSubject(const std::string& word, int64_t start) {
  // There is no separate target, so the word fills both members: yes is sent as `Word` yes and
  // `TargetWord` yes. Comparing the two says nothing about whether the answer was right.
  SendChoice(Code::YesOrNoSubject, kUsual, word, word, start);
}
void UserDataManager::SendReadSentenceSubject(const std::string& word, const std::string& target,
                                              int64_t start) {
  // `target` is accepted as in the neighbouring reports, but the list drops it: the host gets
  // start, end and word.
  SendChoice(Code::ReadSentenceSubject, kWithoutTarget, word, target, start);
}

// --- As analytics events ---

void UserDataManager::SendSingleWordTimes(const std::string& session, const std::string& word,
                                          int times) {
  Track("SingleWordTimes", {{"session_id", session}, {"Word", word}, {"Times", times}});
}
void UserDataManager::SendDealAgainResult(const std::string& lessonName, const std::string& result,
                                          bool buttonShow) {
  // The event is called `YesOrNoResult`, which differs from the method's name, and the lesson's
  // name fills `session_id`. Look for these events by that string.
  Track("YesOrNoResult",
        {{"session_id", lessonName}, {"deal_result", result}, {"button_show", buttonShow}});
}
void UserDataManager::SendNewVideoClassInteraction(const std::string& session, int result) {
  // `deal_result` is a number here but a text in `YesOrNoResult`, so whoever reads the key must
  // look at the event first.
  Track("NewVideoClassInteraction", {{"session_id", session}, {"deal_result", result}});
}

}  // namespace nimbra
