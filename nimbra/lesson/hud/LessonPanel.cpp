/*
 * Holds the lesson's frame around the running module: the split between module and teacher, the
 * star count, the voice waves with the microphone, the countdown and the buttons. Layout calls
 * return the seconds their movement takes, so that a caller can wait for it. Recording either
 * begins at once or keeps the caller's callback until the button is tapped. The button handlers
 * pass their work on to the running lesson or the room, and timed effects stop their predecessor
 * before they start again.
 */
#include "nimbra/lesson/hud/LessonPanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Display.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/Analytics.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/hud/FlashCardOfModuleEnding.h"
#include "nimbra/lesson/hud/LevelBars.h"
#include "nimbra/lesson/hud/MicrophoneSpot.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/room/RunningLesson.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/teacher/camera/StickerManager.h"

namespace nimbra {
namespace {

constexpr float kModuleShare = 0.75f;  // of the screen's width
constexpr float kWaveShare = 0.05f;
constexpr float kSplitSeconds = 0.5f;

Vec2 CanvasSize() { return UIManager::S().GetCanvas()->object->Size(); }

// An object that was never set or is gone counts as inactive.
bool IsActive(const SceneObject* object) { return object && object->IsActive(); }

}  // namespace

Ref<LessonPanel> LessonPanel::OfLesson() { return UIManager::TryGetUI<LessonPanel>(); }

void LessonPanel::Describe(Fields& fields) {
  fields("HudObject", HudObject)("LessonModuleRoot", LessonModuleRoot)("BGForPuzzle", BGForPuzzle);
  fields("LeftPanel", LeftPanel)("LeftPanelBg", LeftPanelBg)("RightPanel", RightPanel);
  fields("RightBefore", RightBefore);
  fields("rightPanelMask", _rightPanelMask)("warningIcon", _warningIcon);
  fields("StarText", StarText)("StarSpine", StarSpine)("FlashCardsRoot", FlashCardsRoot);
  fields("bt_record", bt_record)("recoding", recoding)("evalProgress", _evalProgress);
  fields("studentWave", _studentWave)("teacherWave", _teacherWave)("ListeningMark", ListeningMark);
  fields("ExitButton", ExitButton)("NextButton", NextButton);
  fields("RotateStuCrameBtn", RotateStuCrameBtn);
  fields("ModuleProgress", ModuleProgress)("ModuleProgressText", ModuleProgressText);
  fields("NextModuleBtn", NextModuleBtn)("LastModuleBtn", LastModuleBtn);
  fields("ResponseText", ResponseText)("EmotionText", EmotionText)("InterruptText", InterruptText);

  fields.Operation("OnPauseButtonClick", [this] { OnPauseButtonClick(); });
  fields.Operation("OnBackBtnClick", [this] { OnBackBtnClick(); });
  fields.Operation("OnNextBtcClick", [this] { OnNextBtcClick(); });
  fields.Operation("OnNextModuleBtnClick", [] { RunningLesson::Current().ForceNextModule(); });
  fields.Operation("OnLastModuleBtnClick", [] { RunningLesson::Current().ForceLastModule(); });
  fields.Operation("RotateStudentCrame", [] { LessonRoom::S().RotateStudentCrame(); });
}

void LessonPanel::OnOpen() {
  ResetState();
  // Until somebody sets other handlers, both buttons finish the course.
  BackBtnCall = NextBtnCall = {this, [this] { DoNextCourse(); }};
  bt_record->onClick.Add(this, [this] {
    recoding->SetRState(Recoding::State::Recording);
    // The callback is taken out before it runs, so a second tap doesn't start the same recording
    // again, and the callback may itself ask for another one.
    std::exchange(waitingToRecord_, nullptr)(recoding);
  });
  FitToScreen(this, [this] {
    // Each wave takes a twentieth of the canvas width: 96 of 1920. The student's gets the
    // teacher's scale, so both keep the same proportion.
    const float waveScale = kWaveShare * CanvasSize().x / _teacherWave->object->Size().x;
    _teacherWave->object->SetLocalScale(waveScale);
    _studentWave->object->SetLocalScale(waveScale);
  });
  Stage::Current().screenResized.Add(this, [this] {
    Delay(0, [this] { PlaceMicrophone(); });  // the module places its spot first
  });
  ResetRightMaskAlphaQuick();
  SetEvalProgressEnd();
  ShowStar();
}

// Volumes are listened to just while the panel is enabled; OnDisable removes both handlers under
// the same owner, so enabling it again doesn't double them.
void LessonPanel::OnEnable() {
  Platform().OnGetReadVolume.Add(this, [this](const std::string& level) {
    recoding->Value = _studentWave->Hear(level) / 100;
  });
  Platform().OnGetTeacherVolume.Add(
      this, [this](const std::string& level) { _teacherWave->Hear(level); });
}

void LessonPanel::OnDisable() {
  Platform().OnGetReadVolume.Remove(this);
  Platform().OnGetTeacherVolume.Remove(this);
}

void LessonPanel::BeginLesson() {
  ResetRightMaskAlphaQuick();
  HudObject->SetActive(true);
}

// --- Layout ---

float LessonPanel::FullScreen() {
  ModuleProgress->SetActive(false);
  return Split(true);
}

float LessonPanel::NormalScreen(const Progress& progress) {
  ShowModuleProgress(progress);
  return Split(false);
}

// Gives the module the whole width or three quarters of it, with the teacher in the rest. Returns
// 0 if the layout is already the wanted one, as nothing moves then.
float LessonPanel::Split(bool fullScreen) {
  if (std::exchange(isFullScreen_, fullScreen) == fullScreen) return 0;
  const float border = fullScreen ? 1 : kModuleShare;
  // Listeners get the change in the module's width while the old layout still stands: on a canvas
  // 1920 wide, 480 for the full screen and -480 for the way back.
  beforeSplit((fullScreen ? 1 : -1) * (1 - kModuleShare) * CanvasSize().x);
  LeftPanel->SetAnchors({0, 0}, {border, 1});
  RightPanel->SetAnchors({border, 0}, {1, 1});
  RightPanel->SetActive(!fullScreen);
  const Ref<SceneObject> cinema = LeftPanel->Find("Cinema");  // what the backdrop uncovers
  // Switched on in both directions, because the backdrop shows part of it while sliding. Back in
  // the normal layout it is switched off only when it is covered again.
  cinema->SetActive(true);
  Tween::MoveAnchored(LeftPanelBg, {fullScreen ? -LeftPanelBg->Size().x : 0, 0}, kSplitSeconds)
      .Then(this, [cinema, fullScreen] {
        cinema->SetActive(fullScreen);
        Print(fullScreen ? "FullScreenEnd" : "NormalScreenEnd");
      });
  return kSplitSeconds;
}

// Slides a still picture of the right side out, so that what is under it can change at once.
void LessonPanel::SlideRightAway() {
  RightBefore->texture = KeepPicture();
  SceneObject* before = RightBefore->object;
  // An earlier slide may still be running; it would go on moving the picture and hide it too soon.
  Tween::KillAll(before);
  // Without a picture the object stays hidden, as there is nothing to slide.
  before->SetActive(RightBefore->texture != nullptr);
  before->SetAnchoredPosition({0, 0});
  Tween::MoveAnchored(before, {before->Size().x, 0}, kSplitSeconds).Then(this, [this] {
    RightBefore->object->SetActive(false);
    // The picture is let go as soon as it is out of sight.
    RightBefore->texture = nullptr;
  });
}

void LessonPanel::ShowModuleProgress(const Progress& progress) {
  Print("ShowModuleProgress");
  ModuleProgress->SetActive(true);
  ModuleProgressText->SetText(progress.text);
  Print("DisplayModuleJumpBtns");
  NextModuleBtn->SetActive(progress.canForceNext);
  LastModuleBtn->SetActive(progress.canForceLast);
}

void LessonPanel::FadeRightMask(float from, float to) {
  _rightPanelMask->SetAlpha(from);
  Tween::Fade(_rightPanelMask, to, 1).With(Ease::Linear);
}

// Ends a fade that is under way first, or it would go on changing the alpha after it was set to 0.
void LessonPanel::ResetRightMaskAlphaQuick() {
  Tween::KillAll(_rightPanelMask->object);
  _rightPanelMask->SetAlpha(0);
}

void LessonPanel::SetRectScale(SceneObject* re, float wightPercent, float heightPercent,
                               bool left) const {
  // Takes off the rule of an earlier call for the same object, so that two sets of shares don't
  // compete when the screen changes.
  Stage::Current().screenResized.Remove(re);
  FitToScreen(re, [=, share = Vec2((left ? kModuleShare : 1) * wightPercent, heightPercent)] {
    // The smaller factor keeps the proportions and stays inside the box. With full shares on the
    // left of a 1920 by 1080 canvas the box is 1440 by 1080, so 1000 by 500 grows by 1.44 to 1440
    // by 720.
    const Vec2 size = re->Size(), box = CanvasSize() * share;
    // An object without a size yet is left alone, which also avoids dividing by zero.
    if (size.x > 0 && size.y > 0) re->SetSize(size * std::min(box.x / size.x, box.y / size.y));
  });
}

void LessonPanel::SetPageLocalPos(SceneObject* re, float wightPercent, float heightPercent) const {
  SetRectScale(re, wightPercent, heightPercent, true);
}

void LessonPanel::SetPageLocalPos(SceneObject* re, float wightPercent, float heightPercent,
                                  bool offsetRight, bool Up4) const {
  SetPageLocalPos(re, wightPercent, heightPercent);
  if (Up4) {
    // The size is kept and set again, since it can depend on the anchors.
    const Vec2 size = re->Size();
    re->SetAnchors({0.5f, 0.52f}, {0.5f, 0.52f});
    re->SetSize(size);
  } else {
    // A book that has come back to the middle stays there.
    FitToScreen(re, [re, offsetRight, put = std::make_shared<std::optional<Vec2>>()] {
      // The last position is shared between the runs of this rule. If the object is no longer
      // there, something else has moved it, and the rule leaves it alone.
      if (*put && re->AnchoredPosition() != **put) return;
      const Vec2 canvas = CanvasSize();
      // Never to the left: on a screen held upright the page's first letters lay beyond its edge.
      const float right = std::max(0.9f * canvas.x - canvas.y, 0.0f) / 10;
      // A canvas of 1920 by 1080 gives (1728 - 1080) / 10 = 64.8 to the right, one of 1440 by 1080
      // gives 21.6, and an upright one gives 0.
      re->SetLocalPosition({offsetRight ? right : 0, 0, 0});
      *put = re->AnchoredPosition();
    });
  }
}

// --- Stars ---

void LessonPanel::ShowStar() {
  const UserDataManager& learner = UserDataManager::S();
  // Of this lesson's stars, no more count than the day still allows: with 5 left, 8 earned and a
  // total of 100, the text says 105.
  const int today = std::min(learner.DayRemainStar, LessonStars::S().CurrentStar);
  Print("----star:{0},{1}", today, learner.StarTotal);
  // Added in 64 bits, so that a large total can't overflow the sum.
  StarText->SetText(std::to_string(int64_t{today} + learner.StarTotal));
}

// The number changes as the star's animation starts, not when the stars are awarded, so the delay
// can cover their flight.
Routine LessonPanel::CountStarAfter(float delay) {
  co_await Seconds(delay);
  StarSpine->Play("animation");  // its clip leads back to "Idle"
  ShowStar();
}

// --- Voices ---

// The module's own spot comes after the panel's.
void LessonPanel::PlaceMicrophone() {
  const auto spots = object->FindAllBelow<MicrophoneSpot>(Among::Shown);
  if (spots.empty()) return;
  // The listening mark and the record button share one place, so that one can take over from the
  // other without a jump. Without a shown spot both stay where they are.
  for (SceneObject* microphone : Refs<SceneObject>{ListeningMark, recoding->object->Parent()}) {
    microphone->SetPosition(spots.back()->object->Position());
    microphone->SetLocalScale(spots.back()->object->LocalScale().x);
  }
}

// In automatic mode the callback runs inside this call. Otherwise, and also when there is no room,
// it is kept until the button is tapped; a later call replaces one that is still waiting.
void LessonPanel::ShowRecord(Callback<Recoding*> callBack) {
  const LessonRoom* room = LessonRoom::TryGet();
  if (room) Analytics::RecordType(room->IsAuto());
  if (room && room->IsAuto()) {
    ResetState();
    callBack(recoding);
  } else {
    PlaceMicrophone();
    recoding->SetRState(Recoding::State::Begin);
    waitingToRecord_ = std::move(callBack);
  }
}

void LessonPanel::SetStudentSpeaker() {
  _studentWave->Show(true);
  PlaceMicrophone();
  // A child who has tapped the microphone sees that one.
  ShowSoftly(*ListeningMark, recoding->RState() == Recoding::State::NONE);
  // Starts from silence, so that a volume left from an earlier turn isn't taken for this one.
  LessonRoom::S().VoiceVolume = 0;
  StickerManager::S().ShowWaitingRecord3D();
}

// Takes back what SetStudentSpeaker has shown, apart from the record button, whose state is kept
// separately.
void LessonPanel::SetMicInactive() {
  _studentWave->Show(false);
  ShowSoftly(*ListeningMark, false);
  StickerManager::S().HideWaitingRecord3D();
}

void LessonPanel::SetTeacherSpeak(bool state) { _teacherWave->Show(state); }

void LessonPanel::OnTeacherVolumeChange(float v) { _teacherWave->Hear(v); }

void LessonPanel::SetEvalProgressStart(float time) {
  Print("SetEvalProgressStart:{0}", time);
  // One countdown at a time: an older one would go on setting the width and hide the bar at its
  // own end.
  _evalProgressCor.Stop();
  _evalProgressCor = StartRoutine(CountDown(time));
}

void LessonPanel::SetEvalProgressEnd() {
  _evalProgressCor.Stop();
  // A stopped routine doesn't reach its own last line, so the bar has to be hidden here.
  _evalProgress->SetActive(false);
}

Routine LessonPanel::CountDown(float time) {
  const float delay = Const::S().VAD_START_TIME;
  Print("_SetEvalProgressStart WaitForSeconds:{0}", delay);
  // The bar appears after this wait, and the given time is counted from then on.
  if (delay > 0) co_await Seconds(delay);

  // Half the width of the right side, shrinking evenly: on 480 the bar starts at 240 and is 120
  // long at half time.
  const float _barLength = _rightPanelMask->object->Size().x / 2;
  _evalProgress->SetActive(true);
  co_await Over(time, [&](float share) { _evalProgress->SetWidth((1 - share) * _barLength); });
  _evalProgress->SetActive(false);
}

// --- Word cards ---

void LessonPanel::InitFlashCardOfModuleEnding() {
  _wordCards = FlashCardsRoot->Get<FlashCardOfModuleEnding>();
  _wordCards->Init();
}

void LessonPanel::ShowFlashCardOnModulesEnding(Callback<> callBack, bool reviewCard) {
  FlashCardsRoot->SetActive(true);
  _wordCards->ShowCards(reviewCard, callBack);
}

// Pushes the whole pile out to the right within a second. The root then returns to its place, or
// the next deal would happen out of sight. The cards are destroyed after the move, and that reset
// also ends a deal that is still running.
void LessonPanel::HideFlashCardOnModulesEnding() {
  FlashCardsRoot->SetLocalPosition(Vec3(0));
  Tween::MoveLocal(FlashCardsRoot, {2500, 0, 0}, 1).With(Ease::InOutBack).Then(this, [this] {
    FlashCardsRoot->SetLocalPosition(Vec3(0));
    if (_wordCards) _wordCards->ResetCards();
  });
}

// --- Buttons ---

void LessonPanel::OnPauseButtonClick() {
  // While the exit or next button is up, a tap on pause does nothing.
  if (IsActive(ExitButton) || IsActive(NextButton)) return;
  RunningLesson::Current().OnPauseBtnClick();
}

void LessonPanel::DoNextCourse() { RunningLesson::Current().RetryLesson(RetryType::Finished); }

// --- For developers ---

void LessonPanel::TurnOutText() {
  // The application's flag follows this panel's own, so the two agree after each switch, and the
  // three texts go with them.
  ApplicationManager::S().ShowDebug = open = !open;
  for (Text* text : Refs<Text>{ResponseText, EmotionText, InterruptText})
    text->object->SetActive(open);
}

void LessonPanel::SetTestText(const std::string& text) { InterruptText->SetText(text); }

void LessonPanel::UpdateEmotion(const std::string& text) {
  EmotionText->SetText("Engagement: " + text);
}

void LessonPanel::ShowASRScore(const std::string& text) {
  const Const& rules = Const::S();
  // Puts the limits in force beside the score, so that a result can be judged on the spot.
  ResponseText->SetText(Format("{0} bar : {1} use word correction: {2} use phoneme correction: {3}",
                               text, rules.RIGHT_SCORE, rules.USING_WORD_CORRECTION,
                               rules.USING_PHONEME_CORRECTION));
}

}  // namespace nimbra
