#include <gmock/gmock.h>

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/learner/Analytics.h"
#include "nimbra/learner/EvalRecordUtil.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/schema/lecture.pb.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

class ReportsTest : public SystemTest {
 protected:
  // The one thing that the host has heard since: "code json" or "event json".
  void ExpectSent(const std::string& expected) {
    const std::vector<HostCall> calls = std::exchange(host.calls, {});
    ASSERT_EQ(calls.size(), 1u) << expected;
    const HostCall& call = calls[0];
    const bool isNamed = call.method == "EventTrack";
    EXPECT_EQ((isNamed ? call.Text(0) : std::to_string(call.Int(0))) + " " + call.Text(1),
              Replace(expected, "NOW", std::to_string(UnixMilliseconds())));
  }

  UserDataManager& user = UserDataManager::S();
};

// The host's side of the contract, spelled out.
TEST_F(ReportsTest, EveryReportHasItsCodeAndItsOrder) {
  user.SendUserInfo("a", "b", "c");
  ExpectSent(R"(1 {"Name":"a","Gender":"b","Age":"c"})");
  user.SendAppPause();
  ExpectSent(R"(2 {"Time":NOW})");
  user.SendAppResume();
  ExpectSent(R"(3 {"Time":NOW})");
  user.SendModuleStart("a");
  ExpectSent(R"(4 {"ModuleName":"a","Time":NOW})");
  user.SendSmallTalk(1);
  ExpectSent(R"(5 {"TalkID":1})");
  user.SendPageStart(1, "b");
  ExpectSent(R"(6 {"Page":1,"Time":NOW,"PageID":"b"})");
  user.SendVideo(1, 2, "c");
  ExpectSent(R"(7 {"StartTime":1,"EndTime":2,"VideoPath":"c"})");
  user.SendSelectPicture("w", "t");
  ExpectSent(R"(8 {"StartTime":NOW,"EndTime":NOW,"TargetWord":"t","Word":"w"})");
  user.SendBookFeedback(true);
  ExpectSent(R"(9 {"Time":NOW,"IsGood":true})");
  user.SendSentenceGame("w", 1, 2, true);
  ExpectSent(R"(10 {"Word":"w","StartTime":1,"EndTime":2,"IsCorrect":true})");
  user.SendPuzzleGameFillBlank(1, 2, 3, true);
  ExpectSent(R"(11 {"PartID":1,"StartTime":2,"EndTime":3,"IsCorrect":true})");
  user.SendPuzzleGameChange(1, 2, 3, 4, true, false);
  ExpectSent(R"(12 {"FirstPartID":1,"SecondPartID":2,"StartTime":3,"EndTime":4,)"
             R"("IsFirstCorrect":true,"IsSecondCorrect":false})");
  user.SendModuleEnd("a");
  ExpectSent(R"(13 {"ModuleName":"a","Time":NOW})");
  user.SendTeacherFeedback("a");
  ExpectSent(R"(14 {"FeedbackID":"a"})");
  user.SendLessonInfo("a", "b", "c", "d", "e");
  ExpectSent(R"(15 {"Hash":"a","Type":"b","Version":"c","CourseID":"d","CourseName":"e",)"
             R"("Time":NOW})");
  user.SendQuitLesson();
  ExpectSent(R"(16 {"Time":NOW})");
  user.SendStarOfPage(1);
  ExpectSent(R"(17 {"StarNumber":1})");
  user.SendStarOfModule(1);
  ExpectSent(R"(18 {"StarNumber":1})");
  user.SendFaceData(1, "b", "c", "d");
  ExpectSent(R"(19 {"Time":NOW,"FaceDataStr":"b","FaceAttr":"c","FaceAction":"d",)"
             R"("PictureIndex":1})");
  user.SendAnimationName("a", "b");
  ExpectSent(R"(20 {"AnimationID":"a","AnimationName":"b"})");
  user.SendTotalStar(1);
  ExpectSent(R"(22 {"StarNumber":1})");
  user.SendLessonStatus("a", 1);
  ExpectSent(R"(23 {"Eval":"a","Value":1})");
  user.SendWordInfo(1, "w", "c");
  ExpectSent(R"(33 {"Word":"w","WordIndex":1,"WordID":"c","Time":NOW})");
  user.SendStarOfSlowRead(1);
  ExpectSent(R"(34 {"StarNumber":1})");
  user.SendStarOfFastRead(1);
  ExpectSent(R"(35 {"StarNumber":1})");
  user.SendPickResult("w", "t");
  ExpectSent(R"(36 {"EndTime":NOW,"StartTime":NOW,"Word":"w","TargetWord":"t"})");
  user.SendMatchResult("w", "t", 1);
  ExpectSent(R"(38 {"StartTime":1,"EndTime":NOW,"Word":"w","TargetWord":"t"})");
  user.SendReview(1);
  ExpectSent(R"(39 {"IndexNumber":1})");
  user.SendTurnOverGameFirst(1);
  ExpectSent(R"(40 {"Time":NOW,"IndexNumber":1})");
  user.SendTurnOverGameSecond(1, true);
  ExpectSent(R"(41 {"Time":NOW,"IndexNumber":1,"IsCorrect":true})");
  user.SendSelectWordToTrain("w", "t", 1);
  ExpectSent(R"(42 {"StartTime":1,"EndTime":NOW,"TargetWord":"t","Word":"w"})");
  user.SendSelectWordToShip("w", "t", 1);
  ExpectSent(R"(43 {"StartTime":1,"EndTime":NOW,"TargetWord":"t","Word":"w"})");
  user.SendGallery("w", "t");
  ExpectSent(R"(44 {"StartTime":NOW,"EndTime":NOW,"TargetWord":"t","Word":"w"})");
  user.SendSelectWordToTruck("w", "t", 1);
  ExpectSent(R"(45 {"StartTime":1,"EndTime":NOW,"TargetWord":"t","Word":"w"})");
  user.SendZibboRunResult(1, 2, true, 3);
  ExpectSent(R"(47 {"SelectIndex":1,"TargetIndex":2,"ClickTime":3,"IsCorrect":true})");
  user.SendPhotoAlbumResult(1, 2, true, 3);
  ExpectSent(R"(48 {"SelectIndex":1,"TargetIndex":2,"ClickTime":3,"IsCorrect":true})");
  user.SendBubbleGameResult("w", "t");
  ExpectSent(R"(49 {"Word":"w","TargetWord":"t","StartTime":NOW,"EndTime":NOW})");
  user.SendGetBiggerSayResult("w", "t", true, 1);
  ExpectSent(R"(50 {"Word":"w","TargetWord":"t","IsCorrect":true,"time":1})");
  user.SendAlphabetResult("w", "t", 1);
  ExpectSent(R"(51 {"StartTime":1,"Word":"w","TargetWord":"t"})");
  user.SendCaterpillarResult("w", "t", 1);
  ExpectSent(R"(52 {"StartTime":1,"Word":"w","TargetWord":"t"})");
  user.SendWordDuringTime(2.5);
  ExpectSent(R"(53 {"duringTime":2.5})");
  user.SendReviewReadPickIt("w", "t", 1);
  ExpectSent(R"(60 {"StartTime":1,"EndTime":NOW,"Word":"w","TargetWord":"t"})");
  user.SendReviewWordSayIt("w", "t", 1);
  ExpectSent(R"(61 {"TargetWord":"t","Word":"w","StartTime":1,"EndTime":NOW})");
  user.SendReviewPickIt("w", "t", 1);
  ExpectSent(R"(62 {"EndTime":NOW,"StartTime":1,"Word":"w","TargetWord":"t"})");
  user.SendReviewMatchIt("w", "t", 1);
  ExpectSent(R"(63 {"StartTime":1,"EndTime":NOW,"Word":"w","TargetWord":"t"})");
  user.SendReviewSayIt("w", "t", 1);
  ExpectSent(R"(64 {"StartTime":1,"EndTime":NOW,"Word":"w","TargetWord":"t"})");
  user.SendSpellSubject("w", "t", 1);
  ExpectSent(R"(201 {"StartTime":1,"EndTime":NOW,"Word":"w","TargetWord":"t"})");
  user.SendReadSubject("w", "t", 1);
  ExpectSent(R"(202 {"StartTime":1,"EndTime":NOW,"Word":"w","TargetWord":"t"})");
  user.SendQuestionSubject("w", "t", 1);
  ExpectSent(R"(203 {"StartTime":1,"EndTime":NOW,"Word":"w","TargetWord":"t"})");
  user.SendSpellResult("w", "t", 1);
  ExpectSent(R"(204 {"StartTime":1,"EndTime":NOW,"Word":"w","TargetWord":"t"})");
  user.SendMatchingResult("w", "t", 1);
  ExpectSent(R"(205 {"StartTime":1,"EndTime":NOW,"Word":"w","TargetWord":"t"})");
  user.SendYesOrNoSubject("w", 1);
  ExpectSent(R"(206 {"StartTime":1,"EndTime":NOW,"Word":"w","TargetWord":"w"})");
  user.SendReadSentenceSubject("w", "t", 1);
  ExpectSent(R"(207 {"StartTime":1,"EndTime":NOW,"Word":"w"})");
  user.SendWrapEvent("{ }");
  ExpectSent("300 { }");
  user.SendSingleWordTimes("a", "w", 1);
  ExpectSent(R"(SingleWordTimes {"session_id":"a","Word":"w","Times":1})");
  user.SendDealAgainResult("a", "b", true);
  ExpectSent(R"(YesOrNoResult {"session_id":"a","deal_result":"b","button_show":true})");
  user.SendNewVideoClassInteraction("a", 1);
  ExpectSent(R"(NewVideoClassInteraction {"session_id":"a","deal_result":1})");
}

TEST_F(ReportsTest, PayloadsAreAsciiAndKeepTheirTypes) {
  user.SendTeacherFeedback("\"\\\b\t\n\f\r/\x01\x7f é语😀");
  ExpectSent(R"(14 {"FeedbackID":"\"\\\b\t\n\f\r/\u0001\u007F \u00E9\u8BED\uD83D\uDE00"})");
  user.SendPageStart(3, std::nullopt);
  ExpectSent(R"(6 {"Page":3,"Time":NOW,"PageID":null})");
  user.SendWordDuringTime(2);
  ExpectSent(R"(53 {"duringTime":2.0})");
  user.SendLoadingTime(5'000'000'000);
  ExpectSent(R"(401 {"LoadingTime":5000000000})");
  user.SendErrorInfo(USERERRORCODE::NIMBRA_RECORD_ERROR, {{"errorinfo", "语"}});
  ExpectSent(R"(301 {"errorinfo":"\u8BED"})");
  EXPECT_EQ(Logged("SendErrorInfo:NIMBRA_RECORD_ERROR,"), 1);
}

TEST_F(ReportsTest, ASpellingJoinsOneEvaluationAndLeavesItValid) {
  const std::pair<std::string, std::string> cases[] = {
      {R"({"all": 1})", R"({"all": 1,"spell":"a\"b"})"},
      {"{\"v\":{}}\n", "{\"v\":{},\"spell\":\"a\\\"b\"}\n"},
      {"{ }", R"({ "spell":"a\"b"})"},
      {"", ""},
      {"timeout", "timeout"},
  };
  for (const auto& [eval, spelled] : cases) {
    user.SetSpell("a\"b");
    user.SendEval(eval);
    ExpectSent("21 " + spelled);
    user.SendEval(eval);
    ExpectSent("21 " + eval);
  }
}

TEST_F(ReportsTest, AFailingHostDoesNotStopTheCaller) {
  host.On("RecordNimbraEvent", [](const HostCall&) { throw std::runtime_error("host is down"); });
  EXPECT_NO_THROW(user.SendEval("{}"));
  EXPECT_EQ(Logged("host is down"), 1);
}

TEST_F(ReportsTest, AnalyticsEventsWriteEveryField) {
  Analytics::RecordType(false);
  ExpectSent(R"(RecordType {"is_auto":false})");
  Analytics::ThreWeight(-1);
  ExpectSent(R"(ThreWeight {"thre_weight":1})");
  Analytics::PlayGroundStayInfo(5);
  ExpectSent(R"(PlayGroud_StayInfo {"entertime":"5","lefttime":"NOW"})");
  Analytics::CosplayStayInfo(true, 5);
  ExpectSent(R"(Cos_StayInfo {"type":0,"entertime":"5","lefttime":"NOW"})");
  Analytics::PlaygroundGameInfo("Drum", false, 5, 2, 0);
  ExpectSent(R"(PlayGroud_GameInfo {"session_id":"Drum","finished":0,"entertime":"5",)"
             R"("lefttime":"NOW","rightclick":2,"wrongclick":0})");
}

TEST_F(ReportsTest, TriesAtOneWordShareAnIdAndCountWithoutTheDifficulty) {
  Const::S().EVAL_LV_PLAYERPRF = -1;
  const auto repeat = [&] {
    EvalRecordUtil::SendRecord("cat", 1, 2, 0.5f);
    return *ParseJson(host.Heard("EventTrack").back().Text(1));
  };
  EvalRecordUtil::NewModule("WhatIsThisModule");
  user.SendWordInfo(0, "cat", "w0");
  const Json first = repeat();
  EXPECT_EQ(first["module_name"], "WhatIsThisModule");
  EXPECT_EQ(first["score"], 0.4);
  EXPECT_THAT(TextOf(first["repetition_id"]), testing::MatchesRegex("[0-9a-f-]{36}"));
  EXPECT_EQ(repeat(), first);
  user.SendPageStart(1, "p1");
  EXPECT_NE(repeat()["repetition_id"], first["repetition_id"]);

  user.VideoGenerate("dir", "w0", "pic", "cat", 0.5f, "");
  EXPECT_FLOAT_EQ(std::get<float>(host.Heard("VideoGenerate").at(0).arguments[4]), 0.4f);
}

using LearnerTest = SystemTest;

TEST_F(LearnerTest, TheIdIsTheEndOfTheSavePath) {
  EXPECT_EQ(UserDataManager::S().SavePath(), ScratchFolder());
  auto& record = ApplicationManager::S().UserData = std::make_shared<Lecture::AppUserData>();
  for (const auto& [path, id] : {std::pair("/data/u/123", "123"), {"123", "123"}, {"/data/", ""}}) {
    record->set_savepath(path);
    EXPECT_EQ(UserDataManager::S().UserID(), id);
    EXPECT_EQ(UserDataManager::S().SavePath(), path);
  }
}

TEST_F(LearnerTest, TheCanvasTellsPadFromPhone) {
  EXPECT_EQ(UserDataManager::S().DeviceId(), 0);
  UIManager::S();
  for (const auto& [width, height, pad] :
       {std::tuple(1024, 768, 1), {1280, 720, 0}, {1600, 1100, 1}, {1610, 1100, 0}}) {
    stage->SetScreenSize({width, height});
    EXPECT_EQ(UserDataManager::S().DeviceId(), pad) << width;
  }
}

TEST_F(LearnerTest, QueuesTheNamingFilesThatThereAre) {
  ApplicationManager::S().NamingData = Json::parse(R"({"man_audio": {"audio": ""},
      "woman_audio": {"audio": "http://c.test/n/a.mp3", "facetracking": "http://c.test/n/f.json"}})");
  UserDataManager::S().DownloadNamingResource();
  EXPECT_EQ(DownloadManager::S().GetNeedDownloadFileCount(), 2);
}

}  // namespace
}  // namespace nimbra
