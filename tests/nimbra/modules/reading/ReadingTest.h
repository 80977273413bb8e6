#pragma once

#include <deque>

#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/book/BookModule.h"
#include "nimbra/lesson/book/PageView.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {

// A reading lesson whose child gets the scores that the test names.
class ReadingTest : public LessonTest {
 protected:
  using Ints = std::vector<int>;
  static constexpr float kSilence = -11;

  ReadingTest() {
    lesson["type"] = "reading";
    host.On("Eval", [this](const HostCall&) { GiveScore(); });
  }

  // Its pages have a slow reading too.
  void SetBook(int pages) {
    SetPageCount(pages);
    for (int page = 0; page <= pages; ++page) GiveSlowReading(page);
  }
  void AddReading(const std::string& module, Json content = Json::object()) {
    content["feedback_command"] = Lines({"again"});
    content["session_rule"] = Lines({"rule"});
    AddModule(module, std::move(content));
  }
  // The book that begins at `cover` gets the animations "1" and "2", of 4 s each. Page 1 also
  // lives.
  void AnimateBook(int cover) {
    const std::string name = Format("book{0}", cover);
    PageData(cover)["spine"] = {
        {"animation", Publish(name + ".json", R"({"bones": [{"name": "root"}], "animations": {
            "1": {"events": [{"time": 4, "name": "Sound"}]},
            "1-alive": {"events": [{"time": 3, "name": "turn"}]},
            "2": {"events": [{"time": 4, "name": "end"}]}}})")},
        {"rigging",
         Publish(name + ".atlas", name + ".png\nsize: 8,8\nbody\n  xy: 0,0\n  size: 8,8\n")},
        {"texture", Picture(name)},
        {"backgrounds", {Picture(name + "-1"), Picture(name + "-2")}}};
  }
  // For a child who has done it before, in a business line whose pages are numbered.
  void StartKnownLesson() {
    StartLesson("1");
    ASSERT_TRUE(PlayUntil([] { return LessonManager::IsCreated(); }));
    ApplicationManager::S().BusinessType = BUSSINESSTYPE::KALORI_read;
  }

  static PageView& View() { return dynamic_cast<BookModule&>(*Running()).PageUI->CurrentView(); }
  // "page2 2/3": the picture and the label that the child sees.
  static std::string Seen() {
    const std::string file = View().BookPageImage->texture->name;
    const std::string label = View().PageText->Enabled() ? View().PageText->GetText() : "";
    return Trim(Replace(Replace(file, "pictures___", ""), ".png", "") + " " + label);
  }
  // The animation that plays over the page's picture.
  static std::string Acting() {
    const SkeletonView* figures = View().Figures->FindBelow<SkeletonView>();
    return figures && figures->timeScale > 0 ? figures->Animation() : "";
  }
  // An argument of each such call, without the learner's folder and prefix.
  Texts Paths(const std::string& method, int argument) const {
    const UserDataManager& learner = UserDataManager::S();
    Texts paths;
    for (const HostCall& call : host.Heard(method))
      paths.push_back(Replace(Replace(call.Text(argument), learner.SavePath() + "/", ""),
                              "/" + learner.UserID() + "_", "/"));
    return paths;
  }
  // "turn/count" of each scored try.
  Texts Repetitions() const {
    Texts tries;
    for (const Json& event : Tracked("Repetition")) {
      tries.push_back(
          Format("{0}/{1}", event.value("repeat_turn", 0), event.value("repeat_count", 0)));
    }
    return tries;
  }

  std::deque<float> scores;  // 0.9 once they are used up
  bool answers = true;

 private:
  void GiveScore() {
    host.Send("DidStartRecording");
    if (!answers) return;
    const float score = scores.empty() ? 0.9f : scores.front();
    if (!scores.empty()) scores.pop_front();
    host.Send("DidDetectedSpeechStarted", "0");
    host.Send("DidStopRecording");
    host.Send("EvalReturn", WriteJson({{"finished", 1},
                                       {"status", score == kSilence ? -11 : 0},
                                       {"all", std::max(score, 0.0f)},
                                       {"details", Format("this:{0}", score)}}));
  }
};

}  // namespace nimbra
