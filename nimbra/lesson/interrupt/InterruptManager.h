#pragma once

#include <array>
#include <memory>
#include <string>

#include "nimbra/framework/XSingleton.h"
#include "nimbra/lesson/mascot/MonsterStateType.h"

namespace engine {
class Camera;
class Image;
struct Sprite;
}  // namespace engine

namespace nimbra {

// A mild mode is a warning, the full one beside it an interruption.
enum class InterrupMode {
  None,
  light,
  mild_Light,
  moreFace,
  mild_MoreFace,
  speak,
  sittingPosture,
  mild_SittingPosture,
  noise,
  mild_Noise,
  faceLose,
  shake,
  mild_Shake,
  JumpOut,
};

// Watches the child's situation. A trouble first blinks a warning for 3 s; if it still holds, the
// lesson stops and the child sees itself until it is over. Each check then rests for 10 s.
class InterruptManager : public XSingleton<InterruptManager> {
 public:
  InterruptManager() { NotDestroy = false; }
  void Describe(Fields& fields) override;

  bool StartDetect = false;
  float LightNum = 0;  // darker than this is too dark
  float NoiseNum = 1;
  // The host's "distance" grows as the face comes nearer.
  float FaceDis_Ipad = 0.6f;
  float FaceDis_Iphone = 0.8f;
  bool _canIntoFaceLoseState = false;  // no lesson looks for a lost face at present
  Ref<Camera> StudentCamera;
  Ref<SceneObject> FaceBackMask;  // shows where the head belongs
  Ref<Image> WarningSprite;       // a second warning icon, if the scene has one

  InterrupMode CurrentMode() const { return _currentMode; }

  void ForceQuit();  // ends the interruption, and its check for today
  void ResetMode();

  // --- What others notice ---

  void CallUserBack();
  void FaceLose();
  void FaceFound();
  void FaceHasLostAction();  // tells the module
  void FaceHasFindAction();
  void DecideThreeNoSpeak(float score);
  void GetFaceCount(const std::string& text);
  void StartCheckNoise();  // listens to the room for 5 s
  void CheckNoiseEnter();  // … or until a recording starts

 private:
  struct Check {
    InterrupMode full, mild;
    const char* name;
    const char* icon;  // null: the head mask
    MonsterStateType state;
    const char* key;  // of the day on which it was dismissed

    bool enabled = true;
    bool holds = false;
    double restsUntil = 0;
  };
  enum CheckName { kLight, kMoreFace, kSitting, kNoise, kShake, kCheckCount };
  static std::array<Check, kCheckCount> AllChecks();

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

  void GetBrightness(const std::string& text);
  void GetFaceDistice(const std::string& text);
  void GetNoiseSize(const std::string& text);
  void ShakeDetected();
  void CloseCheckNoise();
  void Notice(CheckName name, bool holds);

  static bool ModuleCanInterrupt();
  bool CanInterrupt() const;
  Check* CurrentCheck();
  void EnterMildInterrupt(Check& check);
  Routine MildBlink(Check& check);
  void DetermineInterrupt(Check& check);
  void ShowWarning(float alpha);
  void ShowHeadMask(bool show);
  void FullScreen();
  void OnResume();
  void OutInterrupt();
  void EndInterruption();
  void UpdateScreen();
  void ShowReadout() const;

  std::array<Check, kCheckCount> checks_ = AllChecks();
  InterrupMode _currentMode = InterrupMode::None;
  RoutineHandle Corou_Blink;
  std::shared_ptr<Sprite> _iconSprite;
  double _intoInterruptTime = 0;
  bool _hintPanelOpened = false;
  bool moreFaceEndter = false;  // a second face stops a lesson only once
  bool _callUser = false;
  int recordCount = 0;  // low scores in a row

  bool wantsFullView_ = false;
  bool _startUpdateViewPort = false;

  bool _noiseEnter = false;
  float RecordNoiseEnd = 0;
  std::array<float, 30> _noiseArray{};
  int _noiseCount = 0;

  // The last values seen, for developers.
  float _testLightNum = -1, _testFaceDis = -1, _testNoiseNum = -1, _testFaceNum = -1, _testCD = -1;
};

}  // namespace nimbra
