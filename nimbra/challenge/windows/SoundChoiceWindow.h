#pragma once

#include "nimbra/challenge/windows/ChoiceWindow.h"

namespace nimbra {

// The options are sounds: a tap plays one and selects it, and the OK button gives it as the answer.
class SoundChoiceWindow : public ChoiceWindow {
 public:
  void Describe(Fields& fields) override;

  Routine ShowSelected(bool first, Question question) override;
  void ShowResult(std::optional<int> selected) override;
  void PlaySoundAni(float seconds) override { PlayAnim(question_.target, seconds); }
  SceneObject* TappedFor(int) const override { return bt_ok; }
  void ListAnswers(Answers& answers) const override;

 protected:
  using ChoiceWindow::ChoiceWindow;

 private:
  void InitModel() override;
  void ShowQuestion() override;
  void OnRowTapped(int option) override;
  void PlayAnim(int option, float seconds);

  Ref<SceneObject> bt_ok;
  std::optional<int> Selected;
};

}  // namespace nimbra
