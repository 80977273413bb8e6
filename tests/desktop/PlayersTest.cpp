/*
 * Seats simulated children before small screens and checks what they tap, stroke and say. `Quiz`
 * and `Slate` tell a child through `ListAnswers` what can be answered at the moment, and the tests
 * read the taps or the trail back. Speech goes through `RecordManager`, whose results arrive later
 * by callback, so the helpers play on until one is there.
 */
#include <gmock/gmock.h>

#include "desktop/players/Person.h"
#include "engine/core/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Input.h"
#include "nimbra/teacher/speech/RecordManager.h"
#include "tests/stage/nimbra/CourseTest.h"

namespace desktop {
namespace {

using namespace nimbra;
using testing::Contains;
using testing::ElementsAre;

// Asks for "Cat" until it has been tapped, then shows the way on.
struct Quiz : Component, AsksChild {
  // The list follows the state: once solved it is empty, and what is left to tap is the way on.
  // "Covered" is offered as right but shares its place with "Dog", which comes later on the
  // screen, and no exact list of taps below contains it.
  void ListAnswers(Answers& answers) const override {
    if (solved) return;
    answers.Tap(object->Find("Covered"));
    answers.Tap(object->Find("Cat"));
    answers.Tap(object->Find("Dog"), false);
  }
  bool solved = false;
};

// Wants a stroke round a corner, and keeps where the finger has been.
struct Slate : Component, AsksChild {
  void ListAnswers(Answers& answers) const override {
    if (trail.empty()) answers.Stroke(object, {{-300, 0}, {300, 0}, {300, 300}});
  }
  void OnUpdate() override {
    if (Service<Input>().IsDown()) trail.push_back(Service<Input>().Position());
  }
  std::vector<Vec2> trail;
};

class PlayersTest : public CourseTest {
 protected:
  // What is tapped until the way on is.
  std::vector<std::string> PlayQuiz(ChildKind kind, bool solved = false, double seconds = 60) {
    SceneObject* screen = Screen(R"(<Canvas>
        <Image name="Covered" at="300,0"><Button/></Image>
        <Image name="Cat" at="-300,0"><Button/></Image>
        <Image name="Dog" at="300,0"><Button/></Image>
        <Image name="Quit" at="0,300"><Button/><WayOut/></Image>
        <Image name="Next" at="0,-300" active="false"><Button/><WayOn/></Image>
      </Canvas>)");
    Quiz* quiz = screen->Add<Quiz>();
    std::vector<std::string> tapped;
    for (Button* button : screen->FindAllBelow<Button>()) {
      button->onClick.Add(this, [&tapped, button] { tapped.push_back(button->object->name); });
    }
    Seat(kind);
    // Running out of time is no failure here: a silent child may not have tapped yet, and a random
    // one never sees "Next" and plays for all the seconds.
    std::ignore = PlayUntil(
        [&] {
          quiz->solved = solved || std::ranges::count(tapped, "Cat") > 0;
          screen->Find("Next")->SetActive(quiz->solved && kind != ChildKind::Random);
          return !tapped.empty() && tapped.back() == "Next";
        },
        seconds);
    screen->Destroy();
    return tapped;
  }

  float Read(const std::string& text) {
    std::optional<float> score;
    RecordManager::S().StartEvalRecord({this, [&](float got) { score = got; }}, text);
    EXPECT_TRUE(PlayUntil([&] { return score.has_value(); }));
    return score.value_or(0);
  }
  std::string YesOrNo() {
    std::optional<std::string> answer;
    RecordManager::S().StartAsrRecord("yes", {this, [&](const auto& got) { answer = got; }},
                                      {"no", "yes", "maybe"});
    EXPECT_TRUE(PlayUntil([&] { return answer.has_value(); }));
    return answer.value_or("");
  }
};

TEST_F(PlayersTest, EachChildTapsInItsOwnWay) {
  EXPECT_THAT(PlayQuiz(ChildKind::Right), ElementsAre("Cat", "Next"));
  EXPECT_THAT(PlayQuiz(ChildKind::Wrong), ElementsAre("Dog", "Dog", "Dog", "Cat", "Next"));
  // The silent child's first tap falls between 69 and 80 seconds while the question is open, but
  // within the default 60 once only the way on is left.
  EXPECT_THAT(PlayQuiz(ChildKind::Silent, false, 69), ElementsAre());
  EXPECT_THAT(PlayQuiz(ChildKind::Silent, false, 80), ElementsAre("Cat", "Next"));
  EXPECT_THAT(PlayQuiz(ChildKind::Silent, true), ElementsAre("Next"));
  EXPECT_THAT(PlayQuiz(ChildKind::Random),
              testing::AllOf(Contains("Cat"), Contains("Dog"), testing::Not(Contains("Quit"))));
}

TEST_F(PlayersTest, AStrokePassesEveryPointInSmallSteps) {
  const Slate* slate = Screen(R"(<Canvas><Image name="Slate" size="800,800"/></Canvas>)")
                           ->Find("Slate")
                           ->Add<Slate>();
  Seat(ChildKind::Right);
  Play(3);
  ASSERT_GT(slate->trail.size(), 10u);
  const Vec2 first = slate->trail.front(), last = slate->trail.back();
  // The stroke runs 600 across and then 300 up, so at any even scale of the screen x changes by
  // twice as much as y. The corner has the x of the end and the y of the start.
  EXPECT_NEAR(last.x - first.x, 2 * std::abs(last.y - first.y), 1);
  const auto isCorner = [&](Vec2 at) { return glm::distance(at, Vec2(last.x, first.y)) < 1; };
  EXPECT_TRUE(std::ranges::any_of(slate->trail, isCorner));
}

TEST_F(PlayersTest, TheWrongChildGetsAWordButForOneSoundAtTheThirdTry) {
  Seat(ChildKind::Wrong);
  standIn->microphone.Learn(
      *ParseJson(R"([{"name": "Cat", "phonemes": [[["c", ["K"]], ["at", ["AE", "T"]]]]}])"));
  // At the third try T rises from 0.15 to 0.92 and K alone stays low; the word's score is then
  // 0.5.
  const std::pair<float, const char*> tries[] = {{0.15f, "K:0.15,AE:0.92,T:0.15"},
                                                 {0.15f, "K:0.15,AE:0.92,T:0.15"},
                                                 {0.5f, "K:0.15,AE:0.92,T:0.92"}};
  for (const auto& [expected, phonemes] : tries) {
    EXPECT_FLOAT_EQ(Read("cat"), expected);
    EXPECT_EQ(RecordManager::S().PhonemesString, phonemes);
  }
}

TEST_F(PlayersTest, TheRandomChildLetsTheCourseRunBetweenItsPauses) {
  SceneObject* screen = Screen(R"(<Canvas>
      <Image name="Pause"><Button/></Image>
      <Image name="Resume" active="false"><Button/></Image>
    </Canvas>)");
  int pauses = 0;
  for (Button* button : screen->FindAllBelow<Button>()) {
    // `pause` counts as 1 or 0, so a tap on "Resume" leaves the count alone, and it also decides
    // whether scaled time stands still.
    button->onClick.Add(this, [&, pause = button->object->name == "Pause"] {
      pauses += pause;
      SetTimeScale(pause ? 0 : 1);
      screen->Find("Resume")->SetActive(pause);
    });
  }
  Seat(ChildKind::Random);
  Play(100);
  EXPECT_EQ(pauses, 2);
}

TEST_F(PlayersTest, TheRecorderUnderstandsEachChild) {
  const std::tuple<ChildKind, float, const char*> cases[] = {
      {ChildKind::Right, 0.92f, "yes"},
      {ChildKind::Wrong, 0.15f, "no"},
      {ChildKind::Silent, -11, "EMPTY_AUDIO"}};
  for (const auto& [kind, score, answer] : cases) {
    Seat(kind);
    EXPECT_FLOAT_EQ(Read("I see a cat."), score);
    EXPECT_EQ(YesOrNo(), answer);
  }
  // Silence has results of its own, -11 and "EMPTY_AUDIO", and they too must come without a forced
  // end.
  EXPECT_EQ(Logged("force end"), 0) << "the system had to make a result up";
}

TEST_F(PlayersTest, APersonSpeaksByKeyWhileTheHintShows) {
  const Person person(standIn->microphone);
  std::string key;
  // Types the key of the moment at the end of each frame in which the hint is there. `key` is
  // captured by reference, so an assignment below counts for the recording after it.
  stage->At(Phase::EndOfFrame).Add(this, [&] {
    if (World::Current().Find("KeyHint")) Service<Input>().Type(key);
  });
  key = " ";
  EXPECT_GT(Read("cat"), 0.6f);
  key = "X";
  EXPECT_THAT(Read("cat"), testing::FloatNear(0.2f, 0.19f));
  // Digits pick from the offered words, counted from 1: "3" is "maybe", and "4" lies past the
  // three of them.
  key = "3";
  EXPECT_EQ(YesOrNo(), "maybe");
  key = "4";
  EXPECT_EQ(YesOrNo(), "EMPTY_AUDIO");
  EXPECT_FALSE(World::Current().Find("KeyHint"));
}

}  // namespace
}  // namespace desktop
