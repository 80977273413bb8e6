/*
 * Drives the link between the app and its host with scripted messages and checks that answers find
 * their caller, that bad data is named without harm to the next message, and that the log hides
 * secrets. Calls made through Platform() are recorded in host.calls; a test answers them with
 * Respond() or Send(). It then runs frames, in which the messages are handed on, and compares what
 * the callbacks wrote into heard with the errors and the log.
 */
#include <gmock/gmock.h>

#include "nimbra/host/HostLink.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/host/OwedAnswers.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;

class BridgeTest : public SystemTest {
 protected:
  void Ask(const std::string& api, const std::string& body = {}) {
    // Copies the name because the answer comes after Ask() has returned. With an empty body the
    // request goes out as GetRequest, otherwise as PostRequest.
    const auto note = [this, api](bool success, const std::string& response) {
      heard.push_back(api + (success ? " got " : " failed ") + response);
    };
    Platform().RequestAPI(api, {this, note}, body);
  }
  Callback<const std::string&> Note(const std::string& label) {
    return {this, [this, label](const std::string& text) { heard.push_back(label + text); }};
  }

  // Of a request that the host has heard. They count on from stage to stage.
  std::string Number(size_t call) const { return host.calls.at(call).Text(2); }

  std::vector<std::string> heard;
};

TEST_F(BridgeTest, RepliesReachTheirOwnRequestOnceInAnyOrder) {
  Ask("a");
  Ask("b", "{}");
  // Requests are numbered one after the other, whichever of the two kinds they are.
  const std::string next = std::to_string(std::stoi(Number(0)) + 1);
  ASSERT_THAT(host.calls, ElementsAre(HostCall{"GetRequest", {"a", "", Number(0)}},
                                      HostCall{"PostRequest", {"b", "{}", next}}));
  host.Respond(host.calls[1], "B");
  host.Respond(host.calls[0], "A", false);
  // The request was closed by its first answer, so this one reaches nobody and is logged as an
  // error.
  host.Respond(host.calls[1], "again");
  Frames();
  EXPECT_THAT(heard, ElementsAre("b got B", "a failed A"));
  EXPECT_THAT(errors, ElementsAre("No found UUID " + next + " for request b"));

  // What the host owed to a system that was closed is no answer to the next one.
  Restart(DefaultOptions());
  Ask("c");
  for (const HostCall& call : host.calls) host.Respond(call, call.Text(0));
  Frames();
  EXPECT_EQ(heard.back(), "c got c");
  EXPECT_EQ(heard.size(), 3u);
}

TEST_F(BridgeTest, AnAnswerThatTheHostOwesIsNamedOnce) {
  OwedAnswers& owed = Service<OwedAnswers>();
  Ask("a");
  Ask("b?token=SECRET", "{}");
  Platform().SendUserInfo();
  Platform().ResumeCourse(-1);
  for (const int type : {1, 2}) Platform().CourseEnd(type);
  host.Respond(host.calls[0], "A");
  Frames();
  EXPECT_EQ(Logged("Still waiting"), 0);
  // With no patience left, all that is still owed is overdue at the next frame. Three frames
  // follow to show that each is named a single time.
  owed.patience = {};
  Frames(3);
  // One line each for the request b, the user info and the end of the course. The two CourseEnd
  // calls share theirs, and ResumeCourse(-1) adds none.
  EXPECT_EQ(Logged("Still waiting"), 3);
  EXPECT_EQ(Logged("\"ResponseRequest\" with the uuid " + Number(1) +
                   ", the answer to PostRequest b?token=***"),
            1);
  EXPECT_EQ(Logged("\"SendUserJsonInfo\", the answer to SendUserInfo"), 1);
  EXPECT_EQ(Logged("\"LessonRecordUploaded\", the answer to CourseEnd"), 1);
}

TEST_F(BridgeTest, AHostThatTakesANumberForATextIsToldWhere) {
  const HostCall call{"CourseEnd", {2}};
  EXPECT_EQ(call.Int(0), 2);
  EXPECT_THAT([&] { call.Text(0); },
              testing::ThrowsMessage<std::exception>("the argument 0 of CourseEnd is no text"));
  // An index behind the last argument fails with the same message as a wrong type.
  EXPECT_THAT([&] { call.Int(1); }, testing::ThrowsMessage<std::exception>(
                                        "the argument 1 of CourseEnd is no whole number"));
}

TEST_F(BridgeTest, AnUnreadableReplyFailsItsRequestWhereItsNumberShows) {
  for (const char* api : {"1", "2", "3", "4"}) Ask(api);
  // In turn: an unknown key, a number that is not a text, a message cut off after its number, one
  // cut off within it, and nothing. In the third the escaped number inside the response belongs to
  // another request and must not be taken for its own.
  for (const char* reply : {
           R"({"uuid": "<1>", "success": true, "response": "x", "extra": 0})",
           R"({"uuid": <2>, "success": true})",
           R"({"response": "{\"uuid\":\"<4>\"}", "uuid": "<3>", "succ)",
           R"({"uuid": "<4>)",  // it might have been longer
           "",
       }) {
    std::string text = reply;
    // The numbers go on from earlier stages, so the placeholders are filled from the recorded
    // calls.
    for (int i = 0; i < 4; ++i) text = Replace(text, Format("<{0}>", i + 1), Number(i));
    host.Send("ResponseRequest", text);
  }
  Frames();
  // The fourth request stays open, since its number may be incomplete, but all five replies are
  // logged as errors.
  EXPECT_THAT(heard, ElementsAre("1 failed ", "2 failed ", "3 failed "));
  EXPECT_EQ(errors.size(), 5u);
}

TEST_F(BridgeTest, ABadMessageChangesNothingAndTheNextOneArrives) {
  Platform().OnStartCourse.Add(this, [this](const auto& start) { heard.push_back(start.url()); });
  Platform().OnSendUserJsonInfo.Add(this, [this](const auto&) { heard.push_back("user"); });
  Platform().OnEvalReturn.Add(Note("eval "));
  host.Send("StartCourse", "{");
  // The inner text is broken while the message around it can be read, so the listener is still
  // called.
  host.Send("SendUserJsonInfo", R"({"is_reviewed": true, "review_data": "["})");
  host.Send("GetCamera", "nobody listens");
  host.Send("NoSuchMessage");
  // An unknown key does not hold a message back here, unlike in the reply to a request.
  host.Send("StartCourse", R"({"url": "u", "news": 1})");
  host.Send("EvalReturn", "{ as it is");
  Frames();
  EXPECT_THAT(heard, ElementsAre("user", "u", "eval { as it is"));
  EXPECT_EQ(errors.size(), 2u);
  EXPECT_EQ(Logged("JOSN:"), 1);
}

TEST_F(BridgeTest, AMisspeltKeyIsNamed) {
  Platform().OnLessonRecordUploaded.Add(this, [](const auto&) {});
  const char* record = R"({"savePath": "/a", "Name": "Mia", "name": "", "rate": 1})";
  for (const char* message : {"StartCourse", "SendUserJsonInfo", "LessonRecordUploaded"})
    host.Send(message, record);
  Frames();
  // The list is sorted with capitals first, and a key counts as known only in its exact spelling:
  // Name is a field of SendUserJsonInfo, name is not.
  EXPECT_EQ(Logged("StartCourse: unknown fields: Name, name, rate, savePath"), 1);
  EXPECT_EQ(Logged("SendUserJsonInfo: unknown fields: name, rate, savePath"), 1);
  EXPECT_EQ(Logged("LessonRecordUploaded: unknown fields: Name, name, savePath"), 1);
}

TEST_F(BridgeTest, ARateInPercentIsNamed) {
  Platform().OnLessonRecordUploaded.Add(
      this, [this](const auto& record) { heard.push_back(Format("{0}", record.rate())); });
  host.Send("LessonRecordUploaded", R"({"rate": 1})");
  // The value is handed on as it came; only the log remarks on it.
  host.Send("LessonRecordUploaded", R"({"rate": 90})");
  Frames();
  EXPECT_THAT(heard, ElementsAre("1", "90"));
  EXPECT_EQ(Logged("runs from 0 to 1"), 1);
}

TEST_F(BridgeTest, AFieldOfAWrongTypeIsNamedOnceAndLeftOut) {
  Platform().OnSendUserJsonInfo.Add(this, [this](const Lecture::AppUserData& user) {
    heard.push_back(user.name() + "," + user.age());
    for (const auto& [key, word] : user.reviewdata().error_words()) heard.push_back(word.id());
  });
  // The review is a JSON text inside the message and is read separately, which is why its errors
  // begin with review_data. Two words have the same misfit, yet it is named once.
  const char* review = R"({"error_words": {"0": {"id": "cat", "study_state": 1},
                                           "1": {"study_state": 1}}, "past_words": 7})";
  host.Send(
      "SendUserJsonInfo",
      WriteJson({{"Name", "Mia"}, {"Age", 6}, {"is_reviewed", true}, {"review_data", review}}));
  Frames();
  // A word whose field was left out still arrives, here with an empty id. The order is left open
  // because a protobuf map has none.
  EXPECT_THAT(heard, testing::UnorderedElementsAre("Mia,", "cat", ""));
  EXPECT_THAT(
      errors,
      ElementsAre("SendUserJsonInfo: Age: expected a text, found number; it is left out",
                  "review_data: error_words.0.study_state: expected a text, found number; "
                  "it is left out",
                  "review_data: past_words: expected an object, found number; it is left out"));
}

TEST_F(BridgeTest, EachVideoGetsItsOwnProxyAddress) {
  // Until the system version is set below, the address comes straight back and the host is not
  // asked, hence three calls at the end and not four.
  Platform().VideoProxy("old", Note("at once "));
  host.answers["getSystemVersion"] = "29";
  Platform().VideoProxy("a", Note("a "));
  Platform().VideoProxy("b", {});
  Platform().VideoProxy("c", Note("c "));
  // The addresses carry no number and are matched by order. B is used up by the request without a
  // callback, and the fourth finds nobody waiting.
  for (const char* address : {"A", "B", "C", "stray"}) host.Send("VideoProxyReturn", address);
  Play(5);
  EXPECT_THAT(heard, ElementsAre("at once old", "a A", "c C"));
  EXPECT_EQ(host.Count("VideoProxy"), 3);
}

TEST_F(BridgeTest, ALateProxyAddressForWhoHasLeftIsNotTheNextOnes) {
  host.answers["getSystemVersion"] = "29";
  for (const bool answersTheFirst : {true, false}) {
    {
      // The owner of the callback is gone at the end of this block, while the host may still send
      // the address for it.
      const Object left;
      Platform().VideoProxy("a", {&left, [](const std::string&) {}});
    }
    Platform().VideoProxy("b", Note("b "));
    Platform().VideoProxy("c", Note("c "));
    if (answersTheFirst) host.Send("VideoProxyReturn", "A");
    Play(1);
    for (const char* address : {"B", "C"}) host.Send("VideoProxyReturn", address);
    Frames();
    // Once A has come, B and C are surely for the two who wait. Without it B might be the late
    // answer to the first request, so both are held back until no third one follows.
    EXPECT_EQ(heard.empty(), !answersTheFirst) << "another address may follow";
    Play(5);
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("b B", "c C"));
  }
}

TEST_F(BridgeTest, WhoLeavesTwoCoursesInARowGetsNoneOfTheirFilms) {
  host.answers["getSystemVersion"] = "29";
  for (const char* course : {"a", "b"}) {
    const Object left;
    Platform().VideoProxy(course, {&left, [](const std::string&) {}});
  }
  host.Send("VideoProxyReturn", "A");
  Play(5);
  Platform().VideoProxy("c", Note("c "));
  // Two courses were left but one address came, so B may still belong to the second. The second
  // between the addresses lets C arrive in time to replace it.
  for (const char* address : {"B", "C"}) host.Send("VideoProxyReturn", address), Play(1);
  EXPECT_THAT(heard, ElementsAre("c C"));
}

TEST_F(BridgeTest, TheCachePathIsAskedForUntilThereIsOne) {
  // An empty path is not kept and the host is asked again. The first real one stays, even when the
  // host would now answer otherwise.
  for (const auto& [answer, kept] : {std::pair{"", ""}, {"/a", "/a"}, {"/b", "/a"}}) {
    host.answers["getCachePath"] = answer;
    EXPECT_EQ(Platform().GetCachePath(), kept);
  }
}

TEST_F(BridgeTest, TheFaceDetectorGetsWholeImagesOnly) {
  struct Detector : ScriptedHost {
    void DetectFace(const uint8_t* image, ImagePara&, FaceData& result) override {
      // Reads the sixth and last byte of a 3 x 2 image as the number of faces, so a shorter image
      // must not get here.
      result = {.faceNum = image[5], .distance = 31.26f};
    }
  } detector;
  Service<HostLink>().Connect(&detector);
  Platform().OnGetFaceCount.Add(Note("count "));
  Platform().OnGetFaceDistice.Add(Note("distance "));
  Platform().OnGetCamera.Add(this, [this](const CameraWH& size) { heard.push_back(size.Width); });
  Platform().OnSetIsFaceDetected.Add(this, [this](bool is) { heard.push_back(is ? "yes" : "no"); });
  const auto detect = [](const std::vector<uint8_t>& image) {
    ImagePara para{.width = 3, .height = 2};
    FaceData result;
    Platform().FaceDetect(para, result, image);
    Platform().GetCameraWH();
    Platform().GetFaceAction();
  };

  // Five bytes are fewer than 3 * 2, so neither a count nor a width is passed on; only the
  // question about the face is answered.
  detect({0, 0, 0, 0, 0});
  EXPECT_THAT(std::exchange(heard, {}), ElementsAre("yes"));
  detect({0, 0, 0, 0, 0, 0});
  EXPECT_THAT(std::exchange(heard, {}), ElementsAre("count 0", "3", "no"));
  detect({0, 0, 0, 0, 0, 2});
  // The distance is rounded to one decimal, 31.26 to 31.3, and is told only when there is a face.
  EXPECT_THAT(heard, ElementsAre("count 2", "distance 1,31.3", "3", "yes"));
}

TEST_F(BridgeTest, TheLogShowsNoSecretButTheHostGetsThem) {
  const std::string login = R"({"phone":"SECRET1","sms_code":"SECRET2"})";
  Ask("login?token=SECRET3", login);
  host.Respond(host.calls.at(0), R"({"user":{"token":"SECRET4"}})");
  host.Send("SendUserJsonInfo", R"({"Token": "SECRET5", "Name": "Mia"})");
  // Cut off, so it cannot be parsed, and the token must be hidden all the same; the next two carry
  // it as a number and within an address.
  host.Send("SendUserJsonInfo", R"({"Token": "SECRET6)");
  host.Send("SendUserJsonInfo", R"({"Token": 777777})");
  host.Send("SendUserJsonInfo", R"({"review_data": "http://a/b?Signature=SECRET8"})");
  Frames();
  EXPECT_EQ(host.calls[0].Text(1), login);
  EXPECT_EQ(Logged("SECRET") + Logged("777777"), 0);
  // Only the secret values are hidden: the name in the same message still shows in the log.
  EXPECT_EQ(Logged("Mia"), 1);
}

}  // namespace
}  // namespace nimbra
