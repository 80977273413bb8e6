/*
 * Warns about disturbances around the child and, if they last, interrupts the lesson. Signals from
 * the host go through `Notice` into a check's `holds`; a check that may interrupt warns for three
 * seconds and, if it still holds, hands over to the mascot. `OnUpdate` ends the warning or the
 * interruption once the cause is gone. A lost face has no check and goes through `FaceLose` and
 * `FaceFound` instead. Both ways share `_currentMode`, so a new disturbance has to wait until
 * `ResetMode` has set it back to `None`.
 */
#include "nimbra/lesson/interrupt/InterruptManager.h"

#include <numeric>

#include "engine/core/Fields.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Image.h"
#include "engine/io/Preferences.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/dialogs/PausePanel.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/interrupt/InterruptPanel.h"
#include "nimbra/lesson/mascot/LittleMonsterManager.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/teacher/brain/FaceDetectInput.h"
#include "nimbra/teacher/camera/StickerManager.h"
#include "nimbra/teacher/camera/UISequenceFrame.h"

namespace nimbra {
namespace {

constexpr float kWarningSeconds = 3;
constexpr float kRestSeconds = 10;
constexpr float kNoiseWindowSeconds = 5;
constexpr float QUIT_TIME = 0.5f;  // real seconds before the quit button shows
constexpr char KEY_FACE_LOST[] = "KEY_FACE_LOST";

// The child's view as x and height, and how far it grows in a frame.
constexpr Vec2 kCornerView{0.75f, 0.5f};
constexpr Vec2 kFullView{0, 1};
// From the corner to the full view, x needs 0.75 / 0.06 steps and the height 0.5 / 0.04, both
// 12.5, so the two arrive together on the thirteenth.
constexpr Vec2 kViewStep{0.06f, 0.04f};

int Today() { return static_cast<unsigned>(DateTimeUtil::DateOf(DateTimeUtil::LocalNow()).day()); }

// Logs a text that is no number and gives nothing, so that the callers leave their check as it was
// instead of reading a level of 0.
std::optional<float> Signal(const std::string& text) {
  const std::optional<float> value = ParseFloat(text);
  if (!value) PrintError("The host's signal \"{0}\" is no number", text);
  return value;
}

}  // namespace

std::array<InterruptManager::Check, InterruptManager::kCheckCount> InterruptManager::AllChecks() {
  using enum InterrupMode;
  using enum MonsterStateType;
  // The checks are addressed by `CheckName`, so the order of the rows has to match it. The sitting
  // check has no icon, which makes `MildBlink` show the head mask instead.
  return {{
      {light, mild_Light, "mild_Light", "icn_guangxian", LIGHT_DIM, "KEY_LIGHT"},
      {moreFace, mild_MoreFace, "mild_MoreFace", "icn_touxiang", MORE_FACE, "KEY_MORE_FACE"},
      {sittingPosture, mild_SittingPosture, "mild_SittingPosture", {}, FACE_CLOSE, "KEY_SITTING"},
      {noise, mild_Noise, "mild_Noise", "icn_shengyin", NOISE, "KEY_NOISE"},
      {shake, mild_Shake, "mild_Shake", "icn_yaohuang", SHAKE, "KEY_SHAKE"},
  }};
}

void InterruptManager::Describe(Fields& fields) {
  fields("LightNum", LightNum)("NoiseNum", NoiseNum);
  fields("FaceDis_Ipad", FaceDis_Ipad)("FaceDis_Iphone", FaceDis_Iphone);
  fields("StudentCamera", Optional(StudentCamera))("FaceBackMask", Optional(FaceBackMask));
  fields("WarningSprite", Optional(WarningSprite));
}

void InterruptManager::OnCreate() {
  XSingleton::OnCreate();
  // `ForceQuit` stores the day under the check's key, so a check that was given up earlier that
  // day starts disabled.
  for (Check& check : checks_) check.enabled = Prefs().GetInt(check.key) != Today();
  ShowWarning(0);

  PauseLatch& latch = PauseLatch::S();
  latch.OnInterrupt.Add(this, [this] { FullScreen(); });
  latch.OnResume.Add(this, [this] { OnResume(); });
  latch.OnNextLesson.Add(this, [this] {
    // A module may have called for the child while a panel held the lesson.
    if (_callUser || (LessonRoom::LessonPause() && !PauseLatch::S().HasPanel())) EndInterruption();
  });
}

void InterruptManager::OnEnable() {
  IPlatformAdapter& host = Platform();
  host.OnGetBrightness.Add(this, [this](const std::string& text) { GetBrightness(text); });
  host.OnGetNoiseSize.Add(this, [this](const std::string& text) { GetNoiseSize(text); });
  host.OnGetFaceDistice.Add(this, [this](const std::string& text) { GetFaceDistice(text); });
  host.OnShakeDetected.Add(this, [this](const std::string&) { ShakeDetected(); });
  host.OnShakeRecovered.Add(this, [this](const std::string&) { Notice(kShake, false); });
}

void InterruptManager::OnDisable() {
  IPlatformAdapter& host = Platform();
  for (auto* signal : {&host.OnGetBrightness, &host.OnGetNoiseSize, &host.OnGetFaceDistice,
                       &host.OnShakeDetected, &host.OnShakeRecovered}) {
    signal->Remove(this);
  }
}

void InterruptManager::OnUpdate() {
  // A warning is simply dropped, but a full interruption has to leave through the mascot. Its mode
  // stays set until `EndInterruption`, so `OutInterrupt` can be called again in the following
  // frames.
  if (Check* check = CurrentCheck(); check && !check->holds)
    _currentMode == check->full ? OutInterrupt() : ResetMode();
  if (_startUpdateViewPort) UpdateScreen();

  const bool interrupted = LessonRoom::LessonPause() && !PauseLatch::S().HasPanel() &&
                           _currentMode != InterrupMode::None && !UIManager::TryGetUI<PausePanel>();
  // `_hintPanelOpened` limits this to one attempt per interruption; `EndInterruption` clears it
  // for the next.
  if (interrupted && !_hintPanelOpened && Now().realTime - _intoInterruptTime > QUIT_TIME) {
    _hintPanelOpened = true;
    const auto panel = UIManager::S().OpenNoticeUI<InterruptPanel>();
    panel ? panel->ShowQuitBtn() : ForceQuit();  // nobody else could end it in a dark room
  }

  if (_noiseEnter && RecordNoiseEnd >= kNoiseWindowSeconds) CloseCheckNoise();
  RecordNoiseEnd += Now().delta;
  if (ApplicationManager::S().ShowDebug) ShowReadout();
}

void InterruptManager::ShowReadout() const {
  const Ref<LessonPanel> panel = LessonPanel::OfLesson();
  if (!panel) return;
  panel->SetTestText(
      Format("Current state: {0}; CD: {1:F2};brightnes: {2}；face_Count： {3}；noise： {4:F2}; \n "
             "face_Dis:{5};  no_talk_Count: {6}； Shake Resoult : {7}",
             _currentMode, _testCD, _testLightNum, _testFaceNum, _testNoiseNum, _testFaceDis,
             recordCount, checks_[kShake].holds));
}

// --- Signals ---

void InterruptManager::GetBrightness(const std::string& text) {
  const std::optional<float> brightness = Signal(text);
  if (!brightness) return;
  _testLightNum = *brightness;
  Notice(kLight, *brightness < LightNum);
}

void InterruptManager::GetFaceCount(const std::string& text) {
  const std::optional<float> faces = Signal(text);
  if (!faces) return;
  _testFaceNum = *faces;
  // Stored even when `Notice` is skipped: after the first full interruption for several faces no
  // further one is begun, but `OnUpdate` still needs the current value to end the one that is
  // running.
  checks_[kMoreFace].holds = *faces > 1;
  if (!moreFaceEndter) Notice(kMoreFace, *faces > 1);
}

void InterruptManager::GetFaceDistice(const std::string& text) {
  const std::vector<std::string> fields = Split(text, ',');
  // Of "3,42" the second field, 42, is compared. The check holds above the limit, not below it,
  // and pads have a limit of their own.
  const std::optional<float> distance = Signal(fields.size() > 1 ? fields[1] : "");
  if (!distance) return;
  _testFaceDis = *distance;
  const bool isPad = OnPad();
  Notice(kSitting, *distance > (isPad ? FaceDis_Ipad : FaceDis_Iphone));
}

void InterruptManager::GetNoiseSize(const std::string& text) {
  const std::optional<float> level = _noiseEnter ? Signal(text) : std::nullopt;
  if (!level) return;
  // The array is a ring of the latest levels. The sum is divided by its full size, so places not
  // yet filled since `StartCheckNoise` count as 0: with n places, a first level of 50 averages 50
  // / n, and one loud moment is damped.
  _noiseArray[_noiseCount++ % _noiseArray.size()] = *level;
  _testNoiseNum = std::reduce(_noiseArray.begin(), _noiseArray.end()) / _noiseArray.size();
  const bool loud = _testNoiseNum >= NoiseNum;
  if (loud && !CanInterrupt()) {
    Print("{0} - {1} - {2} - {3} - {4} - {5}", !LessonRoom::LessonPause(), StartDetect,
          !PauseLatch::S().HasPanel(), ModuleCanInterrupt(), _currentMode == InterrupMode::None,
          _currentMode);
  }
  Notice(kNoise, loud);
}

void InterruptManager::ShakeDetected() {
  // A shake that comes while nothing may be interrupted is dropped and leaves `holds` unchanged,
  // whereas the recovery is always passed on to `Notice`.
  if (CanInterrupt()) Notice(kShake, true);
}

void InterruptManager::StartCheckNoise() {
  Print("StartCheckNoise");
  _noiseEnter = true;
  RecordNoiseEnd = 0;
  _noiseCount = 0;
  _noiseArray = {};
}

void InterruptManager::CheckNoiseEnter() {
  if (_noiseEnter) CloseCheckNoise();
}

void InterruptManager::CloseCheckNoise() {
  Print("CloseCheckNoise");
  Platform().CloseNoiseCheck();
  _noiseEnter = false;
  // If the noise check is the current one, this makes the next `OnUpdate` end its warning or
  // interruption, so neither outlasts the listening window.
  checks_[kNoise].holds = false;
}

void InterruptManager::DecideThreeNoSpeak(float score) {
  // With a `RIGHT_SCORE` of 60, the scores 20, 10 and 25 count up to 3 and send the status, and a
  // fourth low one sends it again. A score of 30 sets the count back to 0, as does `OnResume`.
  recordCount = score < Const::S().RIGHT_SCORE / 2 ? recordCount + 1 : 0;
  if (recordCount >= 3) UserDataManager::S().SendLessonStatus("NoSpeak", 1);
}

// --- Warnings ---

void InterruptManager::Notice(CheckName name, bool holds) {
  Check& check = checks_[name];
  if (!check.enabled) return;
  // Recorded even when no interruption may begin, because `OnUpdate` and `DetermineInterrupt` read
  // it later. A disabled check keeps its last value.
  check.holds = holds;
  if (holds && CanInterrupt()) EnterMildInterrupt(check);
}

bool InterruptManager::ModuleCanInterrupt() {
  const LessonModule* module = LessonModule::Current();
  return module && !module->HasMark(kNoInterrupt);
}

bool InterruptManager::CanInterrupt() const {
  return StartDetect && !LessonRoom::LessonPause() && _currentMode == InterrupMode::None &&
         ModuleCanInterrupt();
}

InterruptManager::Check* InterruptManager::CurrentCheck() {
  for (Check& check : checks_)
    if (_currentMode == check.mild || _currentMode == check.full) return &check;
  return nullptr;
}

void InterruptManager::EnterMildInterrupt(Check& check) {
  // A check that was reset at second 100 rests until 110. A report at 104 finds 6 seconds left and
  // returns with the mode still `None`, so another check may warn meanwhile.
  _testCD = static_cast<float>(std::max(check.restsUntil - Now().time, 0.0));
  if (_testCD > 0) return Print("{0} EnterMildInterrupt CD{1}", check.name, _testCD);

  Print("MildInterruptEnter - {0}", check.name);
  _currentMode = check.mild;
  // Gives the listening window back the time that the warning takes. A warning begun at second 4
  // would otherwise meet the window's end at 5, and `holds` would be cleared before
  // `DetermineInterrupt` reads it. Now the count drops to 1 and is back at 4 when the warning
  // ends.
  if (check.mild == InterrupMode::mild_Noise) RecordNoiseEnd -= kWarningSeconds;
  Corou_Blink = StartRoutine(MildBlink(check));
}

Routine InterruptManager::MildBlink(Check& check) {
  if (check.icon) {
    _iconSprite = BuiltIn().Get<Sprite>(std::string("Texture/ReminderUI/") + check.icon);
    // The sine's argument runs up to 3 x 3.14 x 3, about nine times pi, so its absolute value
    // gives nine pulses, three a second. Afterwards the icon stays fully visible.
    co_await Over(kWarningSeconds, [this](float share) {
      ShowWarning(std::abs(std::sin(share * kWarningSeconds * 3.14f * 3)));
    });
    ShowWarning(1);
  } else {
    _iconSprite = nullptr;
    ShowHeadMask(true);
    co_await Seconds(kWarningSeconds);
    ShowHeadMask(false);
  }
  // A pause may have begun in this very frame.
  co_await Until([] { return !LessonRoom::LessonPause(); });
  DetermineInterrupt(check);
}

void InterruptManager::DetermineInterrupt(Check& check) {
  Print("DetermineInterrupt {0}", _currentMode);
  // Meanwhile a module may have begun that must not be stopped.
  if (!check.holds || !ModuleCanInterrupt()) return ResetMode();
  _currentMode = check.full;
  // Set here and not at the warning, so that a warning about several faces which passes by itself
  // can come again.
  if (check.full == InterrupMode::moreFace) moreFaceEndter = true;
  SetMonsterInterruptState(check.state, false);
}

void InterruptManager::ResetMode() {
  // Has to come before the mode is cleared, because `CurrentCheck` finds the check by the mode.
  // The rest is counted from the end of a warning or interruption, not from its start; a lost face
  // has no check and gets none.
  if (Check* check = CurrentCheck()) check->restsUntil = Now().time + kRestSeconds;
  _currentMode = InterrupMode::None;
  ShowWarning(0);
  ShowHeadMask(false);
  // Without this, a warning cut short would go on blinking and reach `DetermineInterrupt` after
  // the mode was reset.
  Corou_Blink.Stop();
}

void InterruptManager::ShowWarning(float alpha) {
  const LessonPanel* panel = UIManager::TryGetUI<LessonPanel>();
  for (const auto& image : Refs<Image>{panel ? panel->_warningIcon : nullptr, WarningSprite}) {
    if (!image) continue;
    image->sprite = _iconSprite;
    image->SetAlpha(alpha);
  }
}

void InterruptManager::ShowHeadMask(bool show) {
  if (!FaceBackMask) return;
  FaceBackMask->SetActive(show);
  if (const auto frames = FaceBackMask->Get<UISequenceFrame>()) frames->IsStartPlay = show;
}

// --- Interruptions ---

void InterruptManager::FullScreen() {
  StickerManager::S().HideAll();
  Print("FullScreen");
  // Only requests the change: `UpdateScreen` enlarges the picture over the next frames and opens
  // the panel when it has arrived.
  wantsFullView_ = _startUpdateViewPort = true;
  // Raised before the picture grows, and lowered in `UpdateScreen` only after it has shrunk, so
  // both movements run at the same depth.
  if (StudentCamera) StudentCamera->depth = 1;
  LessonRoom::S().AimStudentCamera();
  _intoInterruptTime = Now().realTime;
  if (LittleMonsterManager* mascot = Mascot()) mascot->ChangeToPauseDepth(false);
}

void InterruptManager::OnResume() {
  Print("ResumeLesson CurrentMode - {0}", _currentMode);
  if (LessonPanel* panel = UIManager::TryGetUI<LessonPanel>(); panel && StartDetect)
    panel->object->SetActive(true);
  recordCount = 0;
  EndInterruption();
}

// The mascot takes its leave first, and then resumes the lesson. Where the pause panel has come
// meanwhile, the child does that.
void InterruptManager::OutInterrupt() {
  if (UIManager::TryGetUI<PausePanel>()) return;
  if (!LessonRoom::LessonPause())
    return Print("OutInterrupt: _pauseEnter - {0}", LessonRoom::LessonPause());
  if (_currentMode == InterrupMode::None)
    return Print("OutInterrupt: CurrentMode - {0}", _currentMode);
  if (LittleMonsterManager* mascot = Mascot()) mascot->SetMonsterExitInterrupt(false);
}

void InterruptManager::EndInterruption() {
  _hintPanelOpened = _callUser = false;
  if (LittleMonsterManager* mascot = Mascot()) mascot->DropInterrupt();
  UIManager::TryClose<InterruptPanel>();
  // Shrinks the picture only if it was enlarged or still growing; a second call finds the flag
  // cleared and starts nothing.
  if (std::exchange(wantsFullView_, false)) _startUpdateViewPort = true;

  // Must precede `ResetMode`, which would wipe out the mode that is tested here.
  if (_currentMode == InterrupMode::faceLose) LessonRoom::S().CancelFaceLost();
  LessonModule* module = LessonModule::Current();
  if (module && module->IsInPause) module->OnUserBack();
  ResetMode();
}

void InterruptManager::ForceQuit() {
  // Quitting turns off the cause as well, or the next report could interrupt the lesson again. The
  // mode is left as it is, since `EndInterruption` still needs it.
  if (Check* check = CurrentCheck()) {
    check->enabled = false;
    Prefs().SetInt(check->key, Today());
  } else if (_currentMode == InterrupMode::faceLose) {
    // A lost face is treated as found from here on: the module and the room get the same calls as
    // in `FaceFound`, although no face has been reported.
    _canIntoFaceLoseState = false;
    Prefs().SetInt(KEY_FACE_LOST, Today());
    ShowHeadMask(false);
    FaceHasFindAction();
  }
  if (LittleMonsterManager* mascot = Mascot()) mascot->SetMonsterExitInterrupt(true);
}

void InterruptManager::UpdateScreen() {
  const Vec2 target = wantsFullView_ ? kFullView : kCornerView;
  if (StudentCamera) {
    Vec4& viewport = StudentCamera->viewport;
    const Vec2 now(viewport.x, viewport.w);
    // Moves at most one step towards the target: x goes from 0.75 to 0.69 and so on to about 0.03,
    // and then exactly to 0. The clamp prevents overshooting, which is why the plain comparison
    // below can tell that the view has arrived.
    const Vec2 next = glm::clamp(target, now - kViewStep, now + kViewStep);
    viewport = {next.x, 0, 1, next.y};
    if (next != target) return;
  }

  // Reached on arrival, or at once when there is no camera, so the panel opens in both cases.
  _startUpdateViewPort = false;
  if (wantsFullView_) {
    if (UIManager::TryGetUI<PausePanel>()) return;  // its buttons would lie below this one
    if (const auto panel = UIManager::S().OpenNoticeUI<InterruptPanel>())
      panel->SetIcon(_iconSprite);
  } else if (StudentCamera) {
    StudentCamera->depth = -1;
  }
}

// --- A child who has gone away ---

void InterruptManager::CallUserBack() {
  // Tells `FaceFound` to leave through the mascot, and lets `OnNextLesson` end the interruption
  // even while a panel holds the lesson. `EndInterruption` clears it.
  _callUser = true;
  SetMonsterInterruptState(MonsterStateType::CALL_KID_BACK, false);
}

void InterruptManager::FaceLose() {
  if (!_canIntoFaceLoseState || !CanInterrupt()) return;
  UserDataManager::S().SendLessonStatus("FaceLost", 1);
  // Otherwise `UpdateScreen` would give the panel the icon of an earlier warning.
  _iconSprite = nullptr;
  FaceDetectInput::S().IsPresentStatus = false;
  _currentMode = InterrupMode::faceLose;
  ShowHeadMask(true);
  FaceHasLostAction();
}

void InterruptManager::FaceHasLostAction() {
  if (LessonModule* module = LessonModule::Current()) module->LostUserFace();
}

void InterruptManager::FaceHasFindAction() {
  if (LessonModule* module = LessonModule::Current()) module->FindUserFace();
  LessonRoom::S().CancelFaceLost();
}

void InterruptManager::FaceFound() {
  if (_currentMode != InterrupMode::faceLose) return;
  FaceDetectInput::S().IsPresentStatus = true;
  ShowHeadMask(false);
  FaceHasFindAction();
  // Once the child has been called, the mascot has to end the interruption, and the mode stays
  // `faceLose` until then. A face that returns before the call needs no farewell, so the mode is
  // reset at once.
  _callUser ? OutInterrupt() : ResetMode();
  Print("Face is found!");
}

}  // namespace nimbra
