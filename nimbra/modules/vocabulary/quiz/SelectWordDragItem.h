#pragma once

#include <string>

#include "nimbra/props/TouchItem.h"

namespace engine {
class Text;
}

namespace nimbra {

class SelectSpellingModule;

// A tile with a written word, which fills its parent. The child drags it onto the slot, or taps it.
// Until it is `Movable` it takes only taps.
class SelectWordDragItem final : public TouchItem {
 public:
  void Describe(Fields& fields) override;

  int Index = 0;  // of its word in the lesson
  Ref<Text> SelfText;
  Ref<Text> TargetText;  // the slot's label, which holds the right word

  void SetText(SelectSpellingModule& module, const std::string& content, int index);
  void BackState();
  bool IsRight() const;

 private:
  void OnPressed(PointerEvent&) override;
  void OnReleased() override;
  void OnTapped() override;
  void OnCutOff() override { GoHome(); }

  void Report() const;
  void Place();
  void Reject();
  void GoHome();

  int DefoultSize = 105;
  int TurnSize = 140;  // in the slot

  Ref<SelectSpellingModule> selectWordToPic;
  bool starDown = false;  // this press has cost its star
};

}  // namespace nimbra
