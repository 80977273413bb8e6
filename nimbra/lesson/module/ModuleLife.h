#pragma once

#include <memory>
#include <string>

#include "engine/motion/Ease.h"
#include "nimbra/lesson/module/SpeakingModule.h"

namespace engine {
class Text;
}

namespace nimbra {

// How a module comes, tells its story and goes: `OnInit`, `StartLesson`, the start sentence (step
// 1), the icon leaves and the content comes, its own `Story` (step 2), the end sentence, `End`,
// `StopModule`. Only one that opens or closes in a way of its own needs what is written here.
class ModuleLife : public SpeakingModule {
 public:
  void Describe(Fields& fields) override;

  // --- What its screen may set ---

  Ref<SceneObject> ContentGO;  // hidden until the start sentence is over
  // It comes from so far to the right; with no seconds it is there at once.
  float EntranceDistance = 15, EntranceSeconds = 1;
  Ease EntranceEase = Ease::InOutSine;
  Ref<Text> LessonText;       // shows `LinkName`
  std::string IconImageName;  // below "Texture/OpenImage/"
  std::string LinkName;       // the title that it shows
  Ref<SceneObject> TurnPageParent;
  float PageSpeed = 130;

  // --- What the lesson gives it, beside the content ---

  int lessonIndex = 0;
  const Lecture::LessonModule* ModuleData = nullptr;  // lies in `LessonData`

  void SetJsonData(Json data, std::shared_ptr<const Lecture::Lesson> lesson,
                   const Lecture::LessonModule& mDat);
  static void ManagerInit(ModuleLife& module) { module.Init(); }
  void Init();

  // --- What the lesson tells it ---

  virtual void StartLesson();
  virtual void End() {}
  virtual void StopModule();  // destroys it
  virtual void PauseApp() {}
  virtual void ResumeApp() {}
  virtual void LostUserFace() {}
  virtual void FindUserFace() {}
  virtual void PlaySoundFinish() {}  // after `LessonModule::PlaySound`
  void Abandon();                    // the child has skipped it: it keeps still until it is gone

  // --- What the lesson reads ---

  int TotalStar = 0;         // the most that it can give, if it says so; the lesson does without
  bool CardShowing = false;  // the next module waits for the word cards
  // Of a review, which waits between two items: the face is lost; the next item is held back.
  bool pauseModule = false;
  bool hasPauseModule = false;

  std::string GetModuleName() const;
  std::string GetModuleSaveFolder() const { return GetModuleName() + "/"; }
  void HideWordCardOnModulesEnding();

  // --- Steps: 0 before its start, 1 in the start sentence, 2 in its story ---

  int CurrentStep = 0;
  void NextStep();
  void SetStep(int step);

 protected:
  virtual void OnInit() = 0;
  virtual void SayStartSentence() = 0;
  virtual Routine Story() = 0;
  virtual void SayEndSentence() = 0;
  virtual Routine ZibboSpeak() = 0;

  virtual void UpdateStep();  // begins what the step is for
  void PlayZibboModuleStart() override;
  void PlayZibboModuleStartEnd() override;
  void OnStartSentenceFinish() override;
  void HideContentGO();
  // The plate or frame that a title, a bar or a picture lies on, to hide both. Where that has none,
  // itself: the module and its content are hidden by nobody.
  SceneObject& PlateOf(SceneObject& thing) const;
  // The mascot's dance and all that goes with it. It comes once the story is told, or before, while
  // the last of the content is `leaving`: for a module that is over with its story.
  void PlayFinale(const SceneObject* leaving = nullptr);
  virtual void ContentFadeIn();
  virtual void TweenContentGO();  // ends in `NextStep`
  void OnEndSentenceFinish() override;
  void ShowWordCardOnModulesEnding(bool review);
  // For further modules; those of ours need neither.
  virtual void SetForceStopTime() {}
  virtual void ResetForceStopTime() {}

  Ref<SceneObject> IconObject;
  bool IsNewIcon() const;
  bool CanZibboSpeak();  // and counts this time

 private:
  Routine TellStory();
  void MakeIcon();
  void ShowIcon();
  Routine OpenContent();

  bool finalePlayed_ = false;
};

}  // namespace nimbra
