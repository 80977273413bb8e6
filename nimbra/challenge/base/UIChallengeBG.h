#pragma once

#include "nimbra/sound/SoundHandle.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"
#include "nimbra/widgets/decorations/ImageColor.h"

namespace engine {
class Animator;
class Button;
class SkeletonView;
class Slider;
class Text;
}  // namespace engine

namespace nimbra {

class CDFill;
class WeeklyQuizBase;

// The stage behind all quizzes: the opening, the bars, the mascot, and the pause and music buttons.
class UIChallengeBG final : public UUIAutoGenWindow {
 public:
  enum class ShowType { NONE, Quiz, Rank };

  void PlayShowType(ShowType type);
  // The two openings; the start button cuts the mascot's greeting short.
  Routine ShowBegin(WeeklyQuizBase* scene, ShowType type);
  Routine ShowRank(WeeklyQuizBase* scene);

  // --- Times are on the scaled clock ---
  void SetCD(double timeEnd);
  void ShowZibboVoice(SoundHandle line) { line_ = std::move(line); }  // while it sounds

  // --- An answer ---
  void ShowColor(ImageColor::ColorResult tye);
  void ShowResult(bool isright);  // the stage's edge glows the warmer, the longer the streak
  void PlayEffect();
  void React(bool right);
  // It stays where its question leaves, and then flies to the trophy: a copy, so that the question
  // can show it again when it deals the next options.
  void KeepInSight(SceneObject& answer);
  void Celebrate();

  // --- The weekly challenge ---
  void CompletedOne();
  void HideProgress();

  // --- The ranking ---
  void StarGetReach(float progress, bool full);  // `full`: no more stars count today
  void ShowScord(int s);
  void ShowTimeLimit(float seconds) { left_time = seconds; }

 private:
  void InitTemplate() override;
  void InitModel() override;
  void OnOpen() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDestroy() override;
  void ShowStartIcon(ShowType type);
  void ToggleMusic();
  void ShowMusic();
  std::string_view FriendsMove() const;
  Routine Duck();  // the friends do
  bool IsStageFree() const;
  bool AnyQuiz(bool (*fits)(const SceneObject&)) const;  // … that is shown
  Routine Greet(std::string sound);
  Routine EndOpening();
  Routine GrowProgress(float to);

  Ref<WeeklyQuizBase> Scene;
  bool skip = false;
  bool opened_ = false;  // the quizzes come, and the ranking's time runs
  int quizTotal = 0;
  int quizCompleted = 0;
  int right_count = 0;  // in a row
  float left_time = 0;
  double total = -1;  // the count-down's length
  double endTime = -1;
  SoundHandle line_;
  float sl_progress = 0;  // where the star bar is going
  float old = 0;          // … and where it went before
  std::string_view friendsMove_ = "Clear";
  int dances_ = 0;
  RoutineHandle ducking_;
  double pillarUntil_ = 0;

  Ref<Animator> animator_, friends_;
  Ref<Image> backdrop_, pillarLight_, FillResult, musicFace_;
  Ref<SceneObject> wall_, wing_, pillar_, host_, troupe_, Weekly_rank_top_root, StartGet, lb_text,
      Icon, quiz_start_icon, quiz_weekly_start_icon, ZibboVoice, bt_next, musicOn_, musicOff_,
      bulbs_, trophy_;
  Ref<Text> lb_limit_time, lb_scord;
  Ref<Slider> sl_Socord, FilldProgress;
  Ref<Button> bt_pause, bt_start, BgOff;
  Ref<CDFill> fill;
  Ref<SkeletonView> mascot_;  // while it does not speak
};

}  // namespace nimbra
