#pragma once

#include <string>

#include "nimbra/framework/UIPanel.h"
#include "nimbra/lesson/hud/Recoding.h"

namespace engine {
class Animator;
class Button;
class Image;
class RawImage;
class Text;
}  // namespace engine

namespace nimbra {

class FlashCardOfModuleEnding;
class LevelBars;

// The screen of a running lesson: the module on the left, the teacher and the child on the right.
class LessonPanel : public UIPanel {
 public:
  // How far the lesson has come, and whether the child may jump.
  struct Progress {
    std::string text;
    bool canForceNext = false, canForceLast = false;
  };

  static Ref<LessonPanel> OfLesson();  // empty when none is open
  void Describe(Fields& fields) override;

  Ref<SceneObject> LessonModuleRoot;
  Ref<Image> BGForPuzzle;   // the puzzles keep their pieces inside it
  Ref<Image> _warningIcon;  // of the attention checks
  Ref<Recoding> recoding;

  void BeginLesson();

  // --- Layout ---

  // These give the seconds that the change takes: 0 when there is none.
  float FullScreen();
  float NormalScreen(const Progress& progress);
  bool IsFullScreen() const { return isFullScreen_; }
  // What the right quarter shows at this moment slides off what it is about to show.
  void SlideRightAway();
  Event<float> beforeSplit;  // how much wider the module's area becomes

  // A white sheet over the teacher and the child.
  void SetRightMaskAlpha() { FadeRightMask(0, 1); }
  void ResetRightMaskAlpha() { FadeRightMask(1, 0); }
  void ResetRightMaskAlphaQuick();

  // Gives `re` the largest size of its shape within those shares of the module's area, or of the
  // whole screen.
  void SetRectScale(SceneObject* re, float wightPercent, float heightPercent, bool left) const;
  void SetPageLocalPos(SceneObject* re, float wightPercent, float heightPercent) const;
  // … and then puts it a little above the middle, a little to the right of it, or on it.
  void SetPageLocalPos(SceneObject* re, float wightPercent, float heightPercent, bool offsetRight,
                       bool Up4) const;

  // --- Stars ---

  void ShowStar();
  void PlayStarAnimation(float delay) { StartRoutine(CountStarAfter(delay)); }

  // --- Voices ---

  // Calls back when the recording is to begin: at once, or when the child taps the microphone.
  void ShowRecord(Callback<Recoding*> callBack);
  void ResetState() { recoding->SetRState(Recoding::State::NONE); }
  void SetStudentSpeaker();
  void SetMicInactive();
  void SetTeacherSpeak(bool state);
  void OnTeacherVolumeChange(float v);
  void SetEvalProgressStart(float time);  // the bar that shows how long the child may speak
  void SetEvalProgressEnd();

  // --- Word cards at a module's end ---

  void InitFlashCardOfModuleEnding();
  void ShowFlashCardOnModulesEnding(Callback<> callBack, bool reviewCard);
  void HideFlashCardOnModulesEnding();

  // --- Buttons ---

  Callback<> BackBtnCall, NextBtnCall;  // each works once

  void OnPauseButtonClick();
  void OnBackBtnClick() { std::exchange(BackBtnCall, nullptr)(); }
  void OnNextBtcClick() { std::exchange(NextBtnCall, nullptr)(); }
  void DoNextCourse();
  void DisplayEndBt() {}  // where the end of a lesson would get a button of its own

  // --- For developers ---

  void TurnOutText();  // shows or hides these texts
  void SetTestText(const std::string& text);
  void ShowASRScore(const std::string& text);
  void UpdateEmotion(const std::string& text);

 private:
  void OnOpen() override;
  void OnEnable() override;
  void OnDisable() override;
  float Split(bool fullScreen);
  void ShowModuleProgress(const Progress& progress);
  void FadeRightMask(float from, float to);
  void PlaceMicrophone();
  Routine CountStarAfter(float delay);
  Routine CountDown(float time);

  Ref<SceneObject> HudObject;
  Ref<SceneObject> LeftPanel, LeftPanelBg, RightPanel;
  Ref<RawImage> RightBefore;
  Ref<Image> _rightPanelMask;
  Ref<Text> StarText;
  Ref<Animator> StarSpine;
  Ref<Button> bt_record;
  Ref<LevelBars> _studentWave, _teacherWave;
  Ref<SceneObject> ListeningMark;  // shown while the microphone is open
  Ref<SceneObject> _evalProgress;
  Ref<SceneObject> FlashCardsRoot;
  Ref<SceneObject> ExitButton, NextButton;  // while one of them is shown there is no pausing
  Ref<SceneObject> RotateStuCrameBtn;
  Ref<SceneObject> ModuleProgress, NextModuleBtn, LastModuleBtn;
  Ref<Text> ModuleProgressText;
  Ref<Text> ResponseText, EmotionText, InterruptText;

  Ref<FlashCardOfModuleEnding> _wordCards;
  Callback<Recoding*> waitingToRecord_;
  RoutineHandle _evalProgressCor;
  bool isFullScreen_ = false;
  bool open = false;  // the developers' texts
};

}  // namespace nimbra
