/*
 * Builds a challenge course as JSON, publishes it and plays it by touching what the screen offers.
 * The constructor empties the sample's lessons; a test adds quizzes and may edit the shared
 * `course`, and Start() writes out a snapshot of it, so later edits count only for the next
 * Start(). From then on the helpers wait for a question, choose a move by whether it is right, and
 * tap the object on screen.
 */
#pragma once

#include "engine/io/Files.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "nimbra/challenge/base/WeeklyQuizBase.h"
#include "nimbra/course/Answers.h"
#include "nimbra/lesson/dialogs/PausePanel.h"
#include "tests/stage/nimbra/LessonTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {

// Plays the quizzes that a test names, on six words and the five pages of the sample challenge.
class QuizTest : public LessonTest {
 protected:
  using Code = E_DATA_TYPE;

  QuizTest() : course(ReadSample("lessons/weekly-challenge.json")) {
    course["config"]["lessons"] = Json::array();
    // The keys are "0", "1" and so on, so erasing size() - 1 takes the last word each time and
    // leaves "0" to "5".
    Json& words = course["config"]["words"];
    while (words.size() > 6) words.erase(std::to_string(words.size() - 1));
  }

  // One question with three options and five seconds, unless `more` says otherwise.
  void AddQuiz(const std::string& name, const Json& more = Json::object()) {
    Json quiz{
        {"session_name", name}, {"challenge_times", 1}, {"time_limit", 5}, {"option_count", 3}};
    // Equal keys are overwritten: {"challenge_times", 4} in `more` replaces the 1 above.
    quiz.update(more);
    course["config"]["lessons"].push_back(quiz);
  }
  void Start(const std::string& type = "3") {
    StartCourse(Publish("quizzes.json", WriteJson(course)) + "," + type);
  }

  static SceneObject* Shown(const std::string& name) {
    for (SceneObject* object : UIManager::S().object->Subtree(Among::Shown))
      if (object->name == name) return object;
    return nullptr;
  }
  static std::string TextOfShown(const std::string& name) {
    return Ref(Shown(name))->Get<Text>()->GetText();
  }
  void AwaitShown(const std::string& name) {
    // An object may be shown before it can be touched, so both are awaited.
    SecondsUntil([&] { return Shown(name) && ReachablePoint(*Shown(name)); }, 120);
  }
  void Touch(SceneObject* object) {
    ASSERT_TRUE(object && Service<Hand>().Tap(*object));
    AwaitHand();
  }

  static std::vector<Answers::Move> Offered() {
    Answers answers;
    for (const AsksChild* asker : UIManager::S().object->FindAllBelow<AsksChild>(Among::Shown))
      asker->ListAnswers(answers);
    return answers.moves;
  }
  std::vector<Answers::Move> AwaitQuestion() {
    SecondsUntil([] { return !Offered().empty(); });
    return Offered();
  }
  void Answer(bool right) {
    const std::vector<Answers::Move> moves = AwaitQuestion();
    const auto move = std::ranges::find(moves, right, &Answers::Move::right);
    ASSERT_NE(move, moves.end());
    Touch(move->object);
  }
  static void Skip() {
    WeeklyQuizBase::Current()->Pause();
    UIManager::TryGetUI<PausePanel>()->ForceNextModule();
  }

  // The right answers come first: {"0", "39"} means that none of 39 was right.
  Texts RightAndAsked() const { return Reported(Code::LessonStatus, "Value"); }

  Json course;
};

}  // namespace nimbra
