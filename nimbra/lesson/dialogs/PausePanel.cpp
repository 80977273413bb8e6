/*
 * Halts the lesson's sounds and offers three ways on, each a callback that `ShowUI` has to store
 * before its button is pressed. The settings follow one path: a handler writes the new value to
 * the preferences or the room, then `ShowSettings` redraws the switches from what is stored. The
 * panel also works without a `LessonRoom`, so whatever touches the room tests for it first.
 */
#include "nimbra/lesson/dialogs/PausePanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/io/Preferences.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Curtain.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/learner/Analytics.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

void Click() { AudioManager::S().PlayAudioClip("PauseClick", 0.2f); }

// Only a stored 1 means the whole book; another number reads as a part.
bool ReadsWholeBook() { return Prefs().GetInt(Const::READ_WHOLE_BOOK_PLAYERPRF_STR) == 1; }

}  // namespace

void PausePanel::Describe(Fields& fields) {
  fields("content", _contentTrans)("QuitBg", QuitBg)("debugGroup", debugGroup);
  fields("showAnim", showAnim)("easy", _tgEasy)("normal", _tgNormal)("hard", _tgHard);
  fields("part", _partGO)("whole", _wholeGO)("Bg", Bg)("MRecord", MRecord)("auto_img", auto_img);
  fields("EchoBtn", EchoBtn)("EvalBtn", EvalBtn)("WholeBookBtn", WholeBookBtn);
  fields("EchoText", EchoText)("EvalText", EvalText)("WholeBookText", WholeBookText);
  fields("InfoTrans", InfoTrans)("MaskPanel", MaskPanel)("BlendshapesText", BlendshapesText);

  fields.Operation("ResumeLesson", [this] { ResumeLesson(); });
  fields.Operation("RetryLesson", [this] { RetryLesson(); });
  fields.Operation("ForceNextModule", [this] { ForceNextModule(); });
  fields.Operation<int>("OnEvalTgChanged", [this](int level) { OnEvalTgChanged(level); });
  fields.Operation("OnReadOptionClick", [this] { OnReadOptionClick(); });
  fields.Operation("SwitchRecordMode", [this] { SwitchRecordMode(); });
  fields.Operation("OnEchoInfoPointerEnter", [this] { ShowInfo(EchoText, EchoBtn); });
  fields.Operation("OnEvalInfoPointerEnter", [this] { ShowInfo(EvalText, EvalBtn); });
  fields.Operation("OnWholeBookInfoPointerEnter",
                   [this] { ShowInfo(WholeBookText, WholeBookBtn); });
  fields.Operation("OnInfoPointerExit", [this] { OnInfoPointerExit(); });
  fields.Operation("SetAllChildHide", [this] { SetAllChildHide(); });
  fields.Operation("testClick", [this] { testClick(); });
  fields.Operation("SwitchBlendshapesScale", [this] { SwitchBlendshapesScale(); });
  fields.Operation("SwitchMonster", [] {});  // no lesson shows the mascot
  // Wipes all stored preferences, not just the settings of this panel.
  fields.Operation("ClearPlayerPref", [] { Prefs().DeleteAll(); });
}

void PausePanel::ShowUI(Callback<> onResume, Callback<> OnExit, Callback<> OnNext) {
  OnResumeCallBack = std::move(onResume);
  OnExitCallBack = std::move(OnExit);
  OnNextClick = std::move(OnNext);
}

void PausePanel::OnOpen() {
  FitToScreen(this, [this] {
    const glm::ivec2 screen = Stage::Current().ScreenSize();
    // Enlarged from twice as wide as high: 2400 by 1080 gets 1.3, since 2400 is at least 2160, and
    // 1920 by 1080 stays at 1.
    _contentTrans->SetLocalScale(screen.x >= 2 * screen.y ? 1.3f : 1);
  });
  // Recording can only be switched in a room, so its row is hidden without one.
  Bg->SetActive(LessonRoom::IsCreated());
  debugGroup->SetActive(false);
  InfoTrans->SetActive(false);
  ShowSettings();
  showAnim->Play("PausePanelShow");
}

void PausePanel::OnStart() {
  if (LessonRoom* room = LessonRoom::TryGet()) room->ShowTeacherStudent();
  // Before the prompt, which would otherwise be stopped as well.
  AudioManager::S().StopAudibleEffects();
  AudioManager::S().PlayWhileShown(*object, "course/ask_exit");
}

// --- The three ways on ---

void PausePanel::ResumeLesson() {
  AudioManager::S().StopAudibleEffects();
  Click();
  // Unlike `ForceNextModule`, this does not close the panel; that is up to the callback.
  OnResumeCallBack();
}

void PausePanel::RetryLesson() {
  QuitBg->SetActive(true);
  if (LessonRoom* room = LessonRoom::TryGet()) room->HideTeacherStudent();
  // Comes before the click, or the click would be silenced too.
  AudioManager::S().StopAllSoundEffect();
  Click();
  // On the manager's behalf: the child has left, also if something closes this panel meanwhile.
  UIManager::S().DelayReal(0.8, [panel = Ref(this), exit = std::exchange(OnExitCallBack, nullptr)] {
    // The panel may have gone during the 0.8 seconds; `exit` was moved out of it and runs in
    // either case.
    if (panel) {
      Curtain::Current().HoldPicture();  // or what was left would be seen again
      panel->Close();
    }
    exit();
  });
}

void PausePanel::ForceNextModule() {
  // A copy, because the member may be gone with the panel after `Close`.
  const Callback<> next = OnNextClick;
  Close();
  next();
}

// --- Settings ---

void PausePanel::ShowSettings() {
  // Setting a toggle can report a change just as a tap does. `OnEvalTgChanged` returns early while
  // this is true, or each redraw would store levels, click and redraw again.
  showing_ = true;
  const int level = Prefs().GetInt(Const::EVAL_LV_PLAYERPRF_STR);
  _tgEasy->SetOn(level == -1);
  _tgHard->SetOn(level == 1);
  // Anything but -1 and 1 counts as normal, so an odd stored number still leaves one toggle on.
  _tgNormal->SetOn(level != -1 && level != 1);
  showing_ = false;

  _partGO->SetActive(!ReadsWholeBook());
  _wholeGO->SetActive(ReadsWholeBook());

  // Without a room the switch shows automatic recording.
  const bool manual = LessonRoom::IsCreated() && !LessonRoom::S().IsAuto();
  auto_img->SetActive(!manual);
  if (SceneObject* mark = MRecord->Find("Checkmark")) mark->SetActive(manual);

  const bool adjusts = LessonRoom::IsCreated() && LessonRoom::S().IsAdjustBlendshapes();
  BlendshapesText->SetText(adjusts ? "Adjust BS On" : "Adjust BS Off");
}

void PausePanel::OnEvalTgChanged(int level) {
  if (showing_) return;
  // Set on each tap, also when the stored level is the same.
  Const::S().EVAL_LV_PLAYERPRF = level;
  // A tap on the level that is chosen already is no news.
  if (level != Prefs().GetInt(Const::EVAL_LV_PLAYERPRF_STR)) {
    Prefs().SetInt(Const::EVAL_LV_PLAYERPRF_STR, level);
    // The log counts from 1: easy is 1, normal 2 and hard 3. Analytics gets the level as it is,
    // from -1 to 1.
    Print("EventTrack - ThreWeight: {0}", level + 2);
    Analytics::ThreWeight(level);
  }
  // Redrawn even when nothing has changed, so that the toggles agree with the stored level after
  // any tap.
  ShowSettings();
  Click();
}

void PausePanel::OnReadOptionClick() {
  // The flipped bool is stored as 1 or 0, which is what `ReadsWholeBook` compares with.
  Prefs().SetInt(Const::READ_WHOLE_BOOK_PLAYERPRF_STR, !ReadsWholeBook());
  ShowSettings();
}

void PausePanel::SwitchRecordMode() {
  LessonRoom* room = LessonRoom::TryGet();
  if (!room) return;
  room->SetIsAuto(!room->IsAuto());
  room->SaveSetting();
  ShowSettings();
  Click();
}

void PausePanel::ShowInfo(Text* text, SceneObject* button) {
  // One box serves all three buttons: only the text asked for stays enabled.
  for (Text* each : Refs<Text>{EchoText, EvalText, WholeBookText}) each->SetEnabled(each == text);
  const Vec3 place = InfoTrans->Position();
  // Only the height follows the button: a box at (300, 0, 0) goes to (300, 120, 0) for a button at
  // height 120.
  InfoTrans->SetPosition({place.x, button->Position().y, place.z});
  InfoTrans->SetActive(true);
  MaskPanel->SetActive(true);
  Click();
}

void PausePanel::OnInfoPointerExit() {
  Click();
  MaskPanel->SetActive(false);
  InfoTrans->SetActive(false);
}

void PausePanel::SetAllChildHide() {
  // The panel's own object stays active, so the component goes on working while nothing of it is
  // drawn.
  for (SceneObject* child : object->Children()) child->SetActive(false);
  if (Image* shade = object->Get<Image>()) shade->SetEnabled(false);
}

// --- For developers ---

void PausePanel::testClick() {
  if (LessonPanel* panel = UIManager::TryGetUI<LessonPanel>()) panel->TurnOutText();
}

void PausePanel::SwitchBlendshapesScale() {
  if (LessonRoom* room = LessonRoom::TryGet())
    room->SetIsAdjustBlendshapes(!room->IsAdjustBlendshapes());
  // Also without a room, where the text then reads "Adjust BS Off".
  ShowSettings();
}

}  // namespace nimbra
