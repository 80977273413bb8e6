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
constexpr std::string_view kTargetFirst[] = {"StartTime", "EndTime", "TargetWord", "Word"};
constexpr std::string_view kEndFirst[] = {"EndTime", "StartTime", "Word", "TargetWord"};
constexpr std::string_view kTimesLast[] = {"Word", "TargetWord", "StartTime", "EndTime"};
constexpr std::string_view kTargetFirstTimesLast[] = {"TargetWord", "Word", "StartTime", "EndTime"};
constexpr std::string_view kWithoutEnd[] = {"StartTime", "Word", "TargetWord"};
constexpr std::string_view kWithoutTarget[] = {"StartTime", "EndTime", "Word"};

LearningEventPayload Click(int selectIndex, int targetIndex, bool isCorrect, int64_t time) {
  return {{"SelectIndex", selectIndex},
          {"TargetIndex", targetIndex},
          {"ClickTime", time},
          {"IsCorrect", isCorrect}};
}

void Track(const std::string& event, const LearningEventPayload& payload) {
  Analytics::Track(event, payload.ToJson());
}

}  // namespace

void UserDataManager::SendChoice(E_DATA_TYPE id, std::span<const std::string_view> keys, Text word,
                                 Text target, int64_t start) {
  using Member = LearningEventPayload::Member;
  const Member members[] = {
      {"StartTime", start}, {"EndTime", TimeStamp()}, {"Word", word}, {"TargetWord", target}};
  LearningEventPayload payload;
  for (const std::string_view key : keys)
    payload.Add(*std::ranges::find(members, key, &Member::key));
  SendDataToIOS(id, payload);
}

// --- The lesson ---

void UserDataManager::SendUserInfo(Text name, Text gender, Text age) {
  if (const auto& user = ApplicationManager::S().UserData) user->set_name(name);
  SendDataToIOS(Code::UserInfo, {{"Name", name}, {"Gender", gender}, {"Age", age}});
}
void UserDataManager::SendLessonInfo(Text hash, Text type, Text version, Text courseID,
                                     Text courseName) {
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
void UserDataManager::SendAppPause() { SendDataToIOS(Code::AppPause, {{"Time", TimeStamp()}}); }
void UserDataManager::SendAppResume() { SendDataToIOS(Code::AppResume, {{"Time", TimeStamp()}}); }
void UserDataManager::SendQuitLesson() { SendDataToIOS(Code::QuitLesson, {{"Time", TimeStamp()}}); }
void UserDataManager::SendModuleStart(Text moduleName) {
  SendDataToIOS(Code::ModuleStart, {{"ModuleName", moduleName}, {"Time", TimeStamp()}});
}
void UserDataManager::SendModuleEnd(Text moduleName) {
  SendDataToIOS(Code::ModuleEnd, {{"ModuleName", moduleName}, {"Time", TimeStamp()}});
}
void UserDataManager::SendLessonStatus(Text eval, int value) {
  SendDataToIOS(Code::LessonStatus, {{"Eval", eval}, {"Value", value}});
}
void UserDataManager::SendSmallTalk(int talkID) {
  SendDataToIOS(Code::SmallTalk, {{"TalkID", talkID}});
}
void UserDataManager::SendTeacherFeedback(Text feedbackID) {
  SendDataToIOS(Code::TeacherFeedback, {{"FeedbackID", feedbackID}});
}
void UserDataManager::SendAnimationName(Text id, Text name) {
  SendDataToIOS(Code::AnimationName, {{"AnimationID", id}, {"AnimationName", name}});
}
void UserDataManager::SendVideo(int64_t startTime, int64_t endTime, Text videoPath) {
  SendDataToIOS(Code::Video,
                {{"StartTime", startTime}, {"EndTime", endTime}, {"VideoPath", videoPath}});
}
void UserDataManager::SendFaceData(int index, Text data, Text attri, Text action) {
  SendDataToIOS(Code::FaceData, {{"Time", TimeStamp()},
                                 {"FaceDataStr", data},
                                 {"FaceAttr", attri},
                                 {"FaceAction", action},
                                 {"PictureIndex", index}});
}

// --- Pages and words ---

void UserDataManager::SendPageStart(int pageID, const std::optional<std::string>& uuid) {
  EvalRecordUtil::NewUuid();
  const auto id = uuid ? LearningEventPayload::Value(*uuid) : std::nullopt;
  SendDataToIOS(Code::PageStart, {{"Page", pageID}, {"Time", TimeStamp()}, {"PageID", id}});
}
void UserDataManager::SendWordInfo(int index, Text word, Text id) {
  EvalRecordUtil::NewUuid();
  SendDataToIOS(Code::WordInfo,
                {{"Word", word}, {"WordIndex", index}, {"WordID", id}, {"Time", TimeStamp()}});
}
void UserDataManager::SendReview(int index) {
  SendDataToIOS(Code::Review, {{"IndexNumber", index}});
}
void UserDataManager::SendWordDuringTime(float during) {
  SendDataToIOS(Code::WordDuringTime, {{"duringTime", double{during}}});
}
void UserDataManager::SendBookFeedback(bool isGood) {
  SendDataToIOS(Code::BookFeedback, {{"Time", TimeStamp()}, {"IsGood", isGood}});
}

// --- Stars ---

void UserDataManager::SendStarOfPage(int number) {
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

void UserDataManager::SendSelectPicture(Text word, Text target) {
  SendChoice(Code::ChooseAndRead, kTargetFirst, word, target, TimeStamp());
}
void UserDataManager::SendPickResult(Text word, Text target) {
  SendChoice(Code::PickResult, kEndFirst, word, target, TimeStamp());
}
void UserDataManager::SendGallery(Text word, Text target) {
  SendChoice(Code::GalleryGame, kTargetFirst, word, target, TimeStamp());
}
void UserDataManager::SendBubbleGameResult(Text word, Text target) {
  SendChoice(Code::BubbleTouch, kTimesLast, word, target, TimeStamp());
}
void UserDataManager::SendMatchResult(Text word, Text target, int64_t start) {
  SendChoice(Code::MatchResult, kUsual, word, target, start);
}
void UserDataManager::SendSelectWordToTrain(Text word, Text target, int64_t start) {
  SendChoice(Code::LoadIt, kTargetFirst, word, target, start);
}
void UserDataManager::SendSelectWordToShip(Text word, Text target, int64_t start) {
  SendChoice(Code::ShipIt, kTargetFirst, word, target, start);
}
void UserDataManager::SendSelectWordToTruck(Text word, Text target, int64_t start) {
  SendChoice(Code::LoadandShip, kTargetFirst, word, target, start);
}
void UserDataManager::SendAlphabetResult(Text letter, Text target, int64_t start) {
  SendChoice(Code::Alphabet, kWithoutEnd, letter, target, start);
}
void UserDataManager::SendCaterpillarResult(Text letter, Text target, int64_t start) {
  SendChoice(Code::Caterpillar, kWithoutEnd, letter, target, start);
}

// --- Other games ---

void UserDataManager::SendSentenceGame(Text word, int64_t startTime, int64_t endTime,
                                       bool isCorrect) {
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
  SendDataToIOS(Code::PuzzleGameChange, {{"FirstPartID", firstPartID},
                                         {"SecondPartID", secondPartID},
                                         {"StartTime", startTime},
                                         {"EndTime", endTime},
                                         {"IsFirstCorrect", isFirstCorrect},
                                         {"IsSecondCorrect", isSecondCorrect}});
}
void UserDataManager::SendTurnOverGameFirst(int index) {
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
void UserDataManager::SendGetBiggerSayResult(Text selectWord, Text targetWord, bool isCorrect,
                                             int64_t time) {
  SendDataToIOS(
      Code::GetBigger,
      {{"Word", selectWord}, {"TargetWord", targetWord}, {"IsCorrect", isCorrect}, {"time", time}});
}

// --- The weekly challenge ---

void UserDataManager::SendReviewReadPickIt(Text word, Text target, int64_t start) {
  SendChoice(Code::ReviewReadPickIt, kUsual, word, target, start);
}
void UserDataManager::SendReviewWordSayIt(Text word, Text target, int64_t start) {
  SendChoice(Code::ReviewWordSayIt, kTargetFirstTimesLast, word, target, start);
}
void UserDataManager::SendReviewPickIt(Text word, Text target, int64_t start) {
  SendChoice(Code::ReviewPickIt, kEndFirst, word, target, start);
}
void UserDataManager::SendReviewMatchIt(Text word, Text target, int64_t start) {
  SendChoice(Code::ReviewMatchIt, kUsual, word, target, start);
}
void UserDataManager::SendReviewSayIt(Text word, Text target, int64_t start) {
  SendChoice(Code::ReviewReadSayIt, kUsual, word, target, start);
}
void UserDataManager::SendWrapEvent(Text json) { SendDataToIOS(Code::WrapEvent, json); }

// --- Video classes ---

void UserDataManager::SendSpellSubject(Text word, Text target, int64_t start) {
  SendChoice(Code::SpellSubject, kUsual, word, target, start);
}
void UserDataManager::SendReadSubject(Text word, Text target, int64_t start) {
  SendChoice(Code::ReadSubject, kUsual, word, target, start);
}
void UserDataManager::SendQuestionSubject(Text word, Text target, int64_t start) {
  SendChoice(Code::QuestionSubject, kUsual, word, target, start);
}
void UserDataManager::SendSpellResult(Text word, Text target, int64_t start) {
  SendChoice(Code::SpellResult, kUsual, word, target, start);
}
void UserDataManager::SendMatchingResult(Text word, Text target, int64_t start) {
  SendChoice(Code::MatchingResult, kUsual, word, target, start);
}
void UserDataManager::SendYesOrNoSubject(Text word, int64_t start) {
  SendChoice(Code::YesOrNoSubject, kUsual, word, word, start);
}
void UserDataManager::SendReadSentenceSubject(Text word, Text target, int64_t start) {
  SendChoice(Code::ReadSentenceSubject, kWithoutTarget, word, target, start);
}

// --- As analytics events ---

void UserDataManager::SendSingleWordTimes(Text session, Text word, int times) {
  Track("SingleWordTimes", {{"session_id", session}, {"Word", word}, {"Times", times}});
}
void UserDataManager::SendDealAgainResult(Text lessonName, Text result, bool buttonShow) {
  Track("YesOrNoResult",
        {{"session_id", lessonName}, {"deal_result", result}, {"button_show", buttonShow}});
}
void UserDataManager::SendNewVideoClassInteraction(Text session, int result) {
  Track("NewVideoClassInteraction", {{"session_id", session}, {"deal_result", result}});
}

}  // namespace nimbra
