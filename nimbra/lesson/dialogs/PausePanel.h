#pragma once

#include "nimbra/framework/UIPanel.h"

namespace engine {
class Animator;
class Text;
class Toggle;
}  // namespace engine

namespace nimbra {

// Go on, leave or skip; and for parents: how strictly speech is judged, how much of a book is
// read, and whether recordings start by themselves.
class PausePanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  void ShowUI(Callback<> onResume, Callback<> OnExit, Callback<> OnNext);

  void ResumeLesson();
  void RetryLesson();  // leaves
  void ForceNextModule();
  void OnEvalTgChanged(int level);  // -1 easy, 0 normal, 1 hard
  void OnReadOptionClick();
  void SetAllChildHide();

  // For developers.
  void testClick();
  void SwitchBlendshapesScale();

 private:
  void OnOpen() override;
  void OnStart() override;
  void SwitchRecordMode();
  void ShowSettings();
  void ShowInfo(Text* text, SceneObject* button);
  void OnInfoPointerExit();

  Ref<SceneObject> _contentTrans, QuitBg, debugGroup;
  Ref<Animator> showAnim;
  Ref<Toggle> _tgEasy, _tgNormal, _tgHard;
  Ref<SceneObject> _partGO, _wholeGO;
  Ref<SceneObject> Bg, MRecord, auto_img;  // the recording switch and its row
  Ref<SceneObject> EchoBtn, EvalBtn, WholeBookBtn, InfoTrans, MaskPanel;
  Ref<Text> EchoText, EvalText, WholeBookText, BlendshapesText;

  Callback<> OnResumeCallBack, OnExitCallBack, OnNextClick;
  bool showing_ = false;  // the toggles are being set by this panel, not by the child
};

}  // namespace nimbra
