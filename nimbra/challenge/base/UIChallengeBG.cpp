#include "nimbra/challenge/base/UIChallengeBG.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/io/Format.h"
#include "engine/motion/Animator.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "nimbra/challenge/base/CDFill.h"
#include "nimbra/challenge/base/WeeklyQuizBase.h"
#include "nimbra/props/Confetti.h"
#include "nimbra/widgets/UIMouseClick.h"

namespace nimbra {
namespace {

// From the first right answer in a row to the fifth.
constexpr std::array kStreakColors{
    Color::FromBytes(0x87, 0xE3, 0x35), Color::FromBytes(0xC6, 0xE3, 0x35),
    Color::FromBytes(0xFF, 0xDD, 0x00), Color::FromBytes(0xFF, 0xC3, 0x00),
    Color::FromBytes(0xFF, 0xA3, 0x00)};
constexpr float kRestingButtonAlpha = 0.5f;
constexpr float kFull = 0.99f;
constexpr float kInSightSeconds = 0.35f;
constexpr float kFlightSeconds = 0.25f;
constexpr float kTrophyHop = 1.2f;
constexpr float kDuck = 540, kDuckSeconds = 0.15f;
constexpr float kPillarStays = 0.35f;
constexpr std::string_view kDances[] = {"Dance", "Parade", "Peep"};  // in turns

}  // namespace

void UIChallengeBG::InitTemplate() {
  Bind(backdrop_, "Image");
  Bind(bulbs_, "Bulbs");
  Bind(Weekly_rank_top_root, "Weekly_rank_top_root");
  Bind(lb_limit_time, "lb_limit_time");
  Bind(lb_scord, "lb_scord");
  Bind(sl_Socord, "sl_Socord");
  Bind(StartGet, "StartGet");
  Bind(lb_text, "lb_text");
  Bind(bt_pause, "bt_pause");
  Bind(FilldProgress, "FilldProgress");
  Bind(FillResult, "FillResult");
  Bind(fill, "FilldAuto");
  Bind(Icon, "Icon");
  Bind(quiz_start_icon, "quiz_start_icon");
  Bind(quiz_weekly_start_icon, "quiz_weekly_start_icon");
  Bind(bt_start, "bt_start");
  Bind(ZibboVoice, "ZibboVoice");
  Bind(bt_next, "bt_next");
  Bind(BgOff, "BgOff");
  Bind(musicFace_, "BgOff");
  Bind(musicOn_, "MusicOn");
  Bind(musicOff_, "MusicOff");
  Bind(mascot_, "Zibbo");
  Bind(troupe_, "Troupe");
  Bind(friends_, "Friends");
  Bind(wing_, "Wing");
  Bind(wall_, "Wall");
  Bind(pillar_, "Pillar");
  Bind(pillarLight_, "PillarLight");
  Bind(host_, "Host");
  Bind(trophy_, "Trophy");
  animator_ = Find<Animator>();
}

void UIChallengeBG::InitModel() {
  wing_->SetParent(object->Parent());
  fill->object->SetActive(false);
  ZibboVoice->SetActive(false);
  bt_start->onClick.Add(this, [this] { skip = true; });
  bt_pause->onClick.Add(this, [this] {
    if (Scene) Scene->Pause();
  });
  // It looks locked while the music is off, and must hear the tap all the same.
  OnMouseClick(BgOff, {this, [this] { ToggleMusic(); }});
}

void UIChallengeBG::OnOpen() {
  FilldProgress->SetValue(0);
  bt_next->SetActive(false);
  ShowResult(false);
  PlayShowType(ShowType::NONE);
  musicFace_->SetAlpha(kRestingButtonAlpha);
  ShowMusic();
}

void UIChallengeBG::OnUpdate() {
  const Clock& now = Now();
  const float stars = Lerp(sl_Socord->Value(), sl_progress, 5 * now.delta);
  sl_Socord->SetValue(old > kFull && sl_progress < 0.1f && stars < 0.01f ? 0 : stars);

  if (opened_) left_time = std::max(left_time - now.delta, 0.0f);
  lb_limit_time->SetText(Format("TIME:{0:0}", left_time));

  if (now.scale > 0) ZibboVoice->SetActive(line_.Sounding());
  mascot_->object->SetActive(!ZibboVoice->IsActive());

  const bool counts = endTime > now.time;
  if (!counts && fill->object->IsActive()) Dissolve(fill->object);
  fill->object->SetActive(counts);
  if (counts) fill->Value = 1 - (endTime - now.time) / total;
}

void UIChallengeBG::OnDestroy() {
  if (wing_) wing_->Destroy();
}

// They stand beside the start icon, and dance on the stage whenever one quiz has gone and the next
// is still on its way.
std::string_view UIChallengeBG::FriendsMove() const {
  if (!Scene) return "Clear";
  if (!opened_) {
    const bool leaves = !bt_start->object->IsActive() && Icon->LocalScale().x < kFull;
    return leaves ? "Clear" : "Greet";
  }
  return IsStageFree() ? "Dance" : "Clear";
}

bool UIChallengeBG::IsStageFree() const {
  return !AnyQuiz([](const SceneObject& quiz) {
    return std::abs(quiz.LocalPosition().x) <= quiz.Size().x / 2;
  });
}

bool UIChallengeBG::AnyQuiz(bool (*fits)(const SceneObject&)) const {
  const SceneObject& stage = *object->Parent();
  for (int i = object->SiblingIndex() + 1; i < stage.ChildCount(); ++i) {
    const SceneObject& window = *stage.Child(i);
    const bool isShown = window.IsActive() && window.LocalScale().x > 0;
    if (&window != wing_.Get() && isShown && fits(window)) return true;
  }
  return false;
}

void UIChallengeBG::OnLateUpdate() {
  if (wing_->SiblingIndex() + 1 < object->Parent()->ChildCount()) wing_->MoveToLast();
  pillarLight_->color = backdrop_->color;
  const std::string_view move = FriendsMove();
  if (std::exchange(friendsMove_, move) != move) {
    ducking_.Stop();
    troupe_->SetAnchoredPosition(Vec2(0));
    if (move == "Clear") {
      ducking_ = StartRoutine(Duck());
    } else {
      friends_->Play(move == "Dance" ? kDances[dances_++ % std::size(kDances)] : move);
    }
  }

  // A quiz leaves behind the pillar, and the friends' parade comes from there. They may fade there.
  const auto isBehind = [](const SceneObject& object) { return object.LocalPosition().x < 0; };
  if ((friends_->object->IsActive() && isBehind(*friends_->object)) || AnyQuiz(isBehind))
    pillarUntil_ = Now().time + kPillarStays;
  pillar_->SetActive(Now().time < pillarUntil_);
}

// Behind the boards, for a quiz that comes while they are there: it hangs in their place, and may
// bring them along.
Routine UIChallengeBG::Duck() {
  co_await Over(kDuckSeconds, [this](float share) {
    troupe_->SetAnchoredPosition({0, -kDuck * share * share});
  });
  friends_->Play("Clear");
}

void UIChallengeBG::PlayShowType(ShowType type) {
  ShowStartIcon(type);
  Weekly_rank_top_root->SetActive(type == ShowType::Rank);
  FilldProgress->object->SetActive(type == ShowType::Quiz);
  lb_text->SetActive(false);
}

void UIChallengeBG::ShowStartIcon(ShowType type) {
  quiz_start_icon->SetActive(type == ShowType::Quiz);
  quiz_weekly_start_icon->SetActive(type == ShowType::Rank);
}

void UIChallengeBG::SetCD(double timeEnd) {
  total = timeEnd - Now().time;
  endTime = timeEnd;
}

// --- The music button ---

void UIChallengeBG::ToggleMusic() {
  musicFace_->SetAlpha(1);
  DelayReal(1, [this] { musicFace_->SetAlpha(kRestingButtonAlpha); });
  if (WeeklyQuizBase* scene = WeeklyQuizBase::Current()) scene->SetOffBg(!scene->OffBg());
  ShowMusic();
}

void UIChallengeBG::ShowMusic() {
  const WeeklyQuizBase* scene = WeeklyQuizBase::Current();
  if (!scene) return;
  BgOff->interactable = !scene->OffBg();
  musicOn_->SetActive(!scene->OffBg());
  musicOff_->SetActive(scene->OffBg());
}

// --- The openings ---

Routine UIChallengeBG::ShowBegin(WeeklyQuizBase* scene, ShowType type) {
  Scene = scene;
  ShowStartIcon(type);
  quizTotal = quizCompleted = 0;
  for (const auto& module : scene->WeeklyChallenge.config().module())
    quizTotal += module.challengetimes();

  co_await animator_->Play("Icondisplay");
  co_await Greet("start_challenge");
  co_await EndOpening();
  FilldProgress->object->SetActive(type == ShowType::Quiz);
}

Routine UIChallengeBG::ShowRank(WeeklyQuizBase* scene) {
  Scene = scene;
  Weekly_rank_top_root->SetActive(false);
  StartGet->SetActive(false);
  bt_pause->object->SetActive(true);
  lb_text->SetActive(true);
  co_await NextFrame();

  co_await animator_->Play("showrank");
  co_await Greet("quiz_weekend_begin");
  Weekly_rank_top_root->SetActive(true);
  co_await animator_->Play("showbar");
  co_await EndOpening();
}

Routine UIChallengeBG::Greet(std::string sound) {
  Icon->SetAnchoredPosition(Vec2(0));
  const SoundHandle greeting = Scene->PlayZibboSound(sound, true);
  co_await UntilOrAfter(greeting.seconds + 0.2, [this] { return skip; });
  if (skip) greeting.Stop();
  bt_start->object->SetActive(false);
}

Routine UIChallengeBG::EndOpening() {
  co_await animator_->Play("Iconhide");
  Icon->SetActive(false);
  opened_ = true;
}

// --- An answer ---

void UIChallengeBG::ShowColor(ImageColor::ColorResult tye) {
  ImageColor::BeginColor(backdrop_, tye);
  if (tye != ImageColor::ColorResult::SUCCESS) return;
  PlayEffect();
  bulbs_->SetActive(false);  // they go on one by one whenever they are shown
  bulbs_->SetActive(true);
}

void UIChallengeBG::PlayEffect() { ThrowConfetti(wall_); }  // behind the bars and the quiz

void UIChallengeBG::ShowResult(bool isright) {
  right_count = isright ? right_count + 1 : 0;
  FillResult->color = kStreakColors[std::clamp<int>(right_count, 1, kStreakColors.size()) - 1];
}

void UIChallengeBG::React(bool right) { mascot_->PlayThenLoop(right ? "happy" : "sad", "idle"); }

void UIChallengeBG::KeepInSight(SceneObject& answer) {
  SceneObject* kept = answer.Clone(wing_, Keep::World);
  kept->GetOrAdd<CanvasGroup>()->raycast = false;
  kept->MoveToFirst();  // behind the curtain
  Tween::KillAll(&answer);
  answer.SetLocalScale(0);

  Tween::Scale(kept, 0.1f, kFlightSeconds).After(kInSightSeconds).With(Ease::InSine);
  Tween::Move(kept, trophy_->Position(), kFlightSeconds)
      .After(kInSightSeconds)
      .With(Ease::InSine)
      .Then(kept, [this, kept] {
        kept->Destroy();
        Tween::Scale(trophy_, kTrophyHop, kFlightSeconds / 2).PingPong(2);
      });
}

void UIChallengeBG::Celebrate() { mascot_->Play("dance", true); }

// --- The bars ---

void UIChallengeBG::CompletedOne() {
  ++quizCompleted;
  StartRoutine(GrowProgress(Clamp01(static_cast<float>(quizCompleted) / std::max(quizTotal, 1))));
}

Routine UIChallengeBG::GrowProgress(float to) {
  for (const double start = Now().time; Now().time - start <= 0.5;) {
    FilldProgress->SetValue(Lerp(FilldProgress->Value(), to, 15 * Now().delta));
    co_await NextFrame();
  }
  FilldProgress->SetValue(to);
}

void UIChallengeBG::HideProgress() {
  FilldProgress->object->SetActive(false);
  host_->SetActive(false);  // he holds the cup on the report
}

void UIChallengeBG::StarGetReach(float progress, bool full) {
  old = std::exchange(sl_progress, progress);
  if (progress <= kFull) return;

  Tween::Scale(StartGet, 1.25f, 0.3f).With(Ease::OutBack);
  Tween::Scale(StartGet, 1, 0.3f).With(Ease::OutBack).After(0.5f);
  if (!full) {
    lb_text->SetActive(true);
    DelayReal(1, [this] { lb_text->SetActive(false); });
  }
  StartGet->SetActive(true);
  // A quick child may be on the way to the next star by then.
  DelayReal(1.5, [this] {
    if (sl_progress > kFull) StarGetReach(0, false);
  });
}

void UIChallengeBG::ShowScord(int s) { lb_scord->SetText(Format("{0}", s)); }

}  // namespace nimbra
