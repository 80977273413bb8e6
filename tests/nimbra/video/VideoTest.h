/*
 * Gives video tests a published film, a class description to fill and short ways to play, touch
 * and listen. The constructor publishes the media and fills `content`; a test adds points with
 * AddPoint or AddExercise and then calls Start, which writes the description out, so later
 * additions do not reach that run. From there PlayTo and AwaitShown move the lesson on, the touch
 * helpers act on it, and Told sums up what the host has heard. The same points can run as a class
 * of its own or as a module inside a lesson.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/core/World.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/media/VideoPlayer.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "nimbra/video/player/InteractiveVideo.h"
#include "tests/stage/engine/MediaFiles.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {

// Plays a film of 10 s, 100 frames and 64 x 36 pixels with the points that the test writes.
class VideoTest : public LessonTest {
 protected:
  // kModule plays the points inside a lesson. The other two open the class directly and differ
  // only in the number behind its address, 7 for kClass and 4 for kOlder.
  enum Player { kClass, kModule, kOlder };

  VideoTest() {
    film = Publish("films/a.mp4", *ReadFile(MakeVideo(home.Path() / "a.mp4", 10, 10)));
    Sign(film);
    picture = TextOf(WordData(0)["pic-cartoon-choose"]);
    other = TextOf(WordData(1)["pic-cartoon-choose"]);
    const std::string sound = Publish("films/said.wav", Tone(0.5));
    content = {{"id", "class"}, {"type", "video"}, {"video", kVideo}};
    content["config"] = {{"lessons", Json::array()}};
    content["config"]["animojis"]["hi"] = {{"line", "Hi there."}, {"audio", sound}};
    // "dog" and "pup" share one picture, so a picture alone does not tell these two words apart.
    for (const auto& [word, pic] : {std::pair{"cat", picture}, {"dog", other}, {"pup", other}})
      content["config"]["words"][word] = {{"pic", pic}, {"audio", sound}};
    hint_ = sound;
  }

  // Sets the host's answer to a request for signed addresses. The name in it must equal the "key"
  // of kVideo.
  void Sign(const std::string& address) {
    host.Serve("vembos/download/presign_urls", WriteJson(Json::array({{{"a.mp4", address}}})));
  }

  // `more` are members, without their braces; "@" and "#" in them are two pictures' addresses.
  void AddPoint(const std::string& name, double from, double until, const std::string& more = {}) {
    Points().push_back({{"session_name", name},
                        {"event_time", from},
                        {"event_end_time", until},
                        {"video_session_config", Members(more)}});
  }
  // Unlike in AddPoint, the extra members go beside the name and time, not into
  // "video_session_config". A member called "directions" therefore replaces the one with the hint.
  void AddExercise(const std::string& name, double at, const std::string& more = {}) {
    Json entry{{"session_name", name}, {"event_time", at}, {"directions", {{"hint", hint_}}}};
    entry.update(Members(more));
    Points().push_back(entry);
  }
  Json& Points() { return content["config"]["lessons"]; }

  void Start(Player player) {
    // Forgets the exit code and calls of an earlier run, so one test can start several times and
    // Told reports the latest run only.
    standIn->exitCode.reset();
    host.calls.clear();
    if (player != kModule) {
      return StartCourse(Publish("class.json", WriteJson(content)) +
                         (player == kOlder ? ",4" : ",7"));
    }
    // Empties the lesson first, so that the video module is the only one in it.
    Config()["lessons"] = Json::array();
    AddModule("VideoClassModule",
              {{"video", kVideo}, {"sub_sessions", Points()}, {"end_sentence", Lines({"bye"})}});
    StartLesson();
  }

  // Null while no video exists in the current world. Film and Part dereference it unchecked, which
  // is why the waiting helpers test Video() first.
  static InteractiveVideo* Video() { return World::Current().Find<InteractiveVideo>(); }
  static VideoPlayer& Film() { return *Video()->ClassVideoPlayer; }
  static SceneObject& Part(const std::string& path) { return *Video()->object->Find(path); }

  // A failed assertion leaves only this helper; the calling test carries on unless it checks for
  // fatal failures itself.
  void PlayTo(double time) {
    ASSERT_TRUE(PlayUntil([&] { return Video() && Film().Time() >= time; }));
  }
  // Waits until the part can be reached by a touch, not merely until it exists. The path must
  // already lead to an object when the video appears, since Part dereferences what it finds.
  void AwaitShown(const std::string& path) {
    ASSERT_TRUE(PlayUntil([&] { return Video() && ReachablePoint(Part(path)); })) << path;
  }
  void Touch(const std::string& path) { Touch(ScreenCenter(Part(path))); }
  void Touch(Vec2 point) {
    Service<Hand>().Tap(point);
    AwaitHand();
  }
  void TouchBoth(const std::string& one, const std::string& other) {
    // Both centres are taken before the first press, so a reaction to one finger cannot shift the
    // other's target. The two presses then fall into the same frame.
    const Vec2 places[] = {ScreenCenter(Part(one)), ScreenCenter(Part(other))};
    for (const Finger finger : {0, 1}) Service<Input>().Press(places[finger], finger);
    Frames(2);
    for (const Finger finger : {0, 1}) Service<Input>().Release(places[finger], finger);
    Frames(2);
  }
  void Drag(Vec2 from, Vec2 to) {
    Service<Hand>().Drag(from, to);
    AwaitHand();
  }
  void PressBack() {
    Service<Input>().PressKey(Key::Escape);
    Frames(2);
  }

  // What the host has heard of the points, the stars and the end, in order and in short.
  Texts Told() const {
    Texts told;
    for (const HostCall& call : host.calls) {
      if (call.method == "CourseEnd") told.push_back(Format("CourseEnd {0}", call.Int(0)));
      if (call.method != "RecordNimbraEvent" && call.method != "EventTrack") continue;
      const Json data = ParseJson(call.Text(1)).value_or(Json());
      const auto text = [&](const char* key) { return TextOf(Member(data, key)); };
      if (call.method == "EventTrack") {
        if (call.Text(0) == "NewVideoClassInteraction")
          told.push_back("result " + text("deal_result"));
        continue;
      }
      using enum E_DATA_TYPE;
      const auto code = static_cast<E_DATA_TYPE>(call.Int(0));
      // Leaves out the video module's own events, so that the list holds those of the points.
      if (text("ModuleName") == "VideoClassModule") continue;
      if (code == ModuleStart) told.push_back("start " + text("ModuleName"));
      if (code == ModuleEnd) told.push_back("end " + text("ModuleName"));
      if (code == StarOfPage) told.push_back("stars " + text("StarNumber"));
      if (code == TotalStar) told.push_back("total " + text("StarNumber"));
      // Relies on the subject codes lying next to each other in the enum. The line starts with the
      // code itself, then the word given and the word wanted, as in "cat/dog".
      if (code >= SpellSubject && code <= ReadSentenceSubject) {
        told.push_back(Format("{0} {1}/{2}", call.Int(0), text("Word"), text("TargetWord")));
      }
    }
    return told;
  }

  const Json kVideo{{"bucket", "films"}, {"key", "a.mp4"}, {"qhd_id", "a"}};
  Json content;  // of a class
  std::string film, picture, other;

 private:
  Json Members(const std::string& text) const {
    // The quotes are added here, so a test writes a bare @ as a value: "pic": @ becomes a member
    // with the address as its string. Empty text gives an empty object, and text that is not valid
    // JSON must not be passed, as the result is dereferenced unchecked.
    const std::string filled = Replace(text, "@", '"' + picture + '"');
    return *ParseJson("{" + Replace(filled, "#", '"' + other + '"') + "}");
  }

  std::string hint_;
};

}  // namespace nimbra
