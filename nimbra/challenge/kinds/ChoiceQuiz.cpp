/*
 * Runs a quiz in which one of several options is the answer, on rules and clues handed in from
 * outside. OnUpdate gathers the items, gives up when there are too few, and passes them in turn to
 * Deal, which picks the options, and to Ask, which plays the question through. Ask calls Reach at
 * three fixed moments, and the flow decides what happens at which. AwaitChoice leaves its outcome
 * in `selected`, which Ask reads for the report, the display and the score, so it must run before
 * them.
 */
#include "nimbra/challenge/kinds/ChoiceQuiz.h"

#include "engine/io/Format.h"
#include "nimbra/challenge/base/WeeklyQuizBase.h"
#include "nimbra/challenge/windows/Quiz_Ani_Config.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/parts/DrawDistinct.h"

namespace nimbra {
namespace {

constexpr float kGlideSeconds = 0.8f;

}  // namespace

Routine ChoiceQuiz::OnUpdate() {
  const std::vector<QuizItem> written = Written(rules_.flow.items);
  const int options = rules_.options(ModuleData.optioncount());
  // With kOnePerOption and 4 options, three words are too few and nothing is asked. The count is
  // taken before Askable drops items without files.
  const int least = rules_.leastWords == Rules::kOnePerOption ? options : rules_.leastWords;
  if (std::ssize(written) < least)
    co_return PrintWarnning("{0} needs {1} words", QuizType(), least);

  const std::vector<QuizItem> pool = Askable(written, rules_.offers, variant_.clues);
  for (int i = 0, questions = QuestionsFor(pool); i < questions; ++i) {
    if (pool[i].word) Scene->AddFilter(pool[i].id);
    co_await Ask(i, Deal(pool, pool[i], options));
  }
}

ChoiceQuiz::Choices ChoiceQuiz::FromPool(std::vector<QuizItem> pool, const QuizItem& target) {
  return {target, std::move(pool)};
}

// Two items without a picture are no twins for that. Letters have none, and under a picture clue
// they would otherwise all count as the same option.
bool ChoiceQuiz::AreTwins(const QuizItem& item, const QuizItem& other) const {
  return ReadAlike(item.text, other.text) ||
         (ShowsPictures() && !item.picture.empty() && item.picture == other.picture);
}

ChoiceQuiz::Question ChoiceQuiz::Deal(std::vector<QuizItem> pool, const QuizItem& asked,
                                      int options) const {
  // This also takes the asked item itself out of the pool, since Ask must not offer it twice.
  std::erase_if(pool, [&](const QuizItem& item) {
    return AreTwins(item, asked) || (item.page && item.page->group_id() != asked.page->group_id());
  });
  const auto hasItsFigure = [&](const QuizItem& item) {
    return HaveOneFigure(item.word, asked.word);
  };
  if (ShowsPictures()) pool = ApartByEye(pool, hasItsFigure);
  const bool byEar = (rules_.offers | variant_.clues) & kClueVoice;
  const auto soundsLikeIt = [&](const QuizItem& item) { return SoundAlike(item.word, asked.word); };
  if (byEar) pool = ApartByEar(pool, 1, soundsLikeIt);
  Choices choices = rules_.flow.deal(std::move(pool), asked);
  const auto alike = [this](const QuizItem& one, const QuizItem& other) {
    return AreTwins(one, other);
  };
  // One place belongs to the answer, so 4 options ask for 3 others. The max keeps a count of 0
  // from asking for -1.
  std::vector<QuizItem> offered =
      UnlikeFirst(Shuffle(std::move(choices.others)), alike, std::max(options, 1) - 1);
  // With 3 others the answer may go to places 0 to 3, where 3 is behind the last.
  const int target = RandomInt(0, std::ssize(offered) + 1);
  offered.insert(offered.begin() + target, std::move(choices.answer));
  return {asked, variant_.clues, std::move(offered), target};
}

Routine ChoiceQuiz::Ask(int index, Question question) {
  const Flow& flow = rules_.flow;
  const QuizItem& target = question.asked;
  const bool spoken = variant_.clues & kClueVoice;

  // The button would otherwise still play the previous question's target while the new one is
  // dealt.
  ui->OnPlay = nullptr;
  ResetBG();
  Reach(Moment::BeforeDeal, index, target);
  co_await ui->ShowSelected(index == 0, question);
  ui->OnPlayOption = [quiz = Ref(this), options = question.options](int option) {
    return quiz->Play(options[option]);
  };
  co_await Guide(index);

  Reach(Moment::AfterDeal, index, target);
  if (spoken) {
    co_await Say(target, !flow.buttonMovesAfter);
    if (flow.buttonMovesAfter) ui->PlaySoundAni(0);
  } else if (rules_.pause > 0) {
    co_await Seconds(rules_.pause);
  }

  Reach(Moment::AnswerTime, index, target);
  co_await AwaitChoice(question.target);
  ui->OnPlayOption = nullptr;
  if (flow.heardOnce) ui->OnPlay = nullptr;

  const bool right = selected == question.target;
  flow.report(question, selected, startTime);
  // After a time-out `selected` is empty. It is passed on like that if the flow dims the target,
  // else the target's own index takes its place.
  ui->ShowResult(selected || flow.timeOutDimsTarget ? selected : question.target);
  if (right) Scene->KeepInSight(*ui->Option(question.target));
  co_await ReportResult(right, !selected && !flow.timeOutIsAnswer);
  if (!right && !flow.heardOnce) co_await Say(target, true);
  ResetBG();
}

void ChoiceQuiz::Reach(Moment moment, int index, const QuizItem& target) {
  const Flow& flow = rules_.flow;
  if (moment == flow.progress) Scene->ShowProgress();
  if (moment == flow.clock) startTime = UserDataManager::TimeStamp();
  if (moment == flow.announce) Announce(index, target);
  if (moment == rules_.playable && (variant_.clues & kClueVoice))
    ui->OnPlay = [quiz = Ref(this), target] { return quiz->Play(target); };
}

// The sound starts with the call, and the wait returned covers its length, which is 0 for a
// missing sound.
Wait ChoiceQuiz::Say(const QuizItem& target, bool animated) {
  const float length = Play(target);
  if (animated) ui->PlaySoundAni(length);
  return Seconds(length);
}

// The first tap counts; none is selected after a time-out.
Routine ChoiceQuiz::AwaitChoice(int target) {
  const double endTime = Now().time + rules_.seconds(ModuleData.timelimit());
  selected.reset();
  // value_or keeps the first tap: after option 2, a tap on option 0 leaves 2.
  ui->OnSelected = {this, [this](int option) { selected = selected.value_or(option); }};
  Scene->SetCD(endTime);
  co_await Until([&] { return selected || endTime < Now().time; });
  ui->OnSelected = nullptr;
  Scene->SetCD(-1);

  // A tap can arrive in the very frame in which the time is up. Here it is dropped, so the
  // question counts as timed out.
  if (rules_.flow.timeOutWins && endTime < Now().time) selected.reset();
  if (!selected) ui->SetTimeOut();
  if (selected == target)
    EffectManager::S().PlayEffect("quiz_click_cfx", ui->object,
                                  ui->object->ToLocal(ui->TappedFor(target)->Position()));
}

Routine ChoiceQuiz::OnExit() {
  if (!ui) co_return;
  // A skipped question has left them bound.
  ui->OnSelected = nullptr;
  // From here on a tap starts no more sounds while the window moves out.
  ui->OnPlay = nullptr;
  ui->OnPlayOption = nullptr;

  if (rules_.glidesOut) {
    co_await Tween::MoveLocal(ui->object, {-2000, 0, 0}, kGlideSeconds);
  } else {
    co_await Quiz_Ani_Config::MoveOut(ui->object);
  }
  if (rules_.lingers > 0) co_await Seconds(rules_.lingers);
  ui->Close();
}

}  // namespace nimbra
