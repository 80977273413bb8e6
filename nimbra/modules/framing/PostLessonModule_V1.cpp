/*
 * Fills the closing screen from the host's record of the lesson, then takes the child out of it.
 * OnInit has to run before Show, because Show places the rewards by the position stored there.
 * Show may come more than once, so each call sets both outcomes of every choice instead of relying
 * on what the last call left. Story runs a timer beside the base class's story, so the farewell
 * does not depend on the wave alone.
 */
#include "nimbra/modules/framing/PostLessonModule_V1.h"

#include "engine/core/Fields.h"
#include "engine/io/Format.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/lesson/room/RunningLesson.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/props/ShowDigit.h"
#include "nimbra/schema/data.pb.h"

namespace nimbra {
namespace {

constexpr int kFullScore = 100;
constexpr int kFullStars = 3;
constexpr float kAloneScale = 1.3f;  // of the rewards

// Cut off, not rounded; but a float holds 0.53 as a hair less.
int ScoreOf(float rate) {
  // The hair lifts 52.99999 to 53, but leaves 52.9 at 52. A rate of zero or less gives 0, and one
  // above 1 gives 100.
  constexpr float kHair = 1e-3f;
  return rate > 0 ? static_cast<int>(std::min(rate, 1.0f) * kFullScore + kHair) : 0;
}

void ShowPlace(SceneObject& place, int digit, bool wanted) {
  place.SetActive(wanted);
  ShowDigit(place, wanted ? std::optional(digit) : std::nullopt);
}

}  // namespace

void PostLessonModule_V1::Describe(Fields& fields) {
  ClosingModule::Describe(fields);
  fields("EndStartS", EndStartS)("scord", scord);
  fields("lvl", lvl)("exp", exp)("ticketNum", ticketNum)("starNum", starNum);
  fields("LongestWaveWait", LongestWaveWait)("Grade", Grade)("Rewards", Rewards);
}

Routine PostLessonModule_V1::Story() {
  AskTeacherToWave();
  // Set before the base story is awaited, so that the seconds count from its start and not from
  // its end.
  Delay(LongestWaveWait, [this] { TeacherWaves(); });
  object->Get<Animator>()->SetEnabled(true);
  SetMonsterState(MonsterStateType::POST_LESSON_START);
  co_await ClosingModule::Story();
}

Routine PostLessonModule_V1::AfterTeacherWaves() {
  co_await ClosingModule::AfterTeacherWaves();
  co_await Seconds(kLingerSeconds);
  // The same way out as a tap on the button, for a child who has not tapped it.
  OnBackBtnClick();
}

std::string PostLessonModule_V1::ClosingSentence() const {
  const std::string byTheHour = TimeOfDaySentence();
  // Not every time of day need have a sentence; kEndLesson stands in where there is none.
  return ExistSentence(byTheHour) ? byTheHour : kEndLesson;
}

void PostLessonModule_V1::Leave() { RunningLesson::Current().RetryLesson(RetryType::Finished); }

void PostLessonModule_V1::OnInit() {
  ClosingModule::OnInit();
  belowGrade_ = Rewards->LocalPosition();
}

// Again, if the record comes after the empty one that stood in for it.
void PostLessonModule_V1::Show(const Proto::RecordLessonArgs& message) {
  ShowScord(ScoreOf(message.rate()));
  const bool hasGrade = message.rate() > 0;
  Grade->SetActive(hasGrade);
  Rewards->SetLocalPosition(hasGrade ? belowGrade_ : Grade->LocalPosition());
  Rewards->SetLocalScale(hasGrade ? 1 : kAloneScale);
  ShowAnew(*Rewards);
  ShowReward(*starNum, "+{0}", message.earned_star());
  ShowReward(*ticketNum, "+{0}", message.earned_playground_ticket());
  ShowReward(*exp, "+{0}", message.exp());
  ShowReward(*lvl, "{0}", message.level());
  // A part of a star counts as a whole one: a rate of 0.5 gives 1.5, which lights stars 0 and 1.
  for (int i = 0; i < std::ssize(EndStartS); ++i)
    EndStartS[i]->SetActive(i < message.rate() * kFullStars);
  ClosingModule::Show(message);
}

// What is nothing is not shown.
void PostLessonModule_V1::ShowReward(Text& text, const char* form, int amount) const {
  text.SetText(Format(form, amount));
  PlateOf(*text.object).SetActive(amount != 0);
}

void PostLessonModule_V1::ShowScord(int s) {
  const int score = std::clamp(s, 0, kFullScore);
  // The names follow the order of the array, which does not start with the hundreds. A score of
  // 100 shows 1, 0, 0; 53 shows 5 and 3; 7 shows the units alone, and 0 still shows a "0".
  const auto& [tens, units, hundreds] = scord;
  ShowPlace(*hundreds, score / 100, score >= 100);
  ShowPlace(*tens, score / 10 % 10, score >= 10);
  ShowPlace(*units, score % 10, true);
}

}  // namespace nimbra
