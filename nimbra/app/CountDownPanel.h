#pragma once

#include "nimbra/framework/UIPanel.h"

namespace engine {
class AudioSource;
class Text;
}  // namespace engine

namespace nimbra {

// Tells the child that a live class is about to begin, and ends the course when it does.
class CountDownPanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  // From 10 on the child is told aloud; 0 ends the course.
  void ShowNum(int seconds);

  Event<> OnCloseEvent;  // just before the exit

 private:
  Routine GiveTip();

  Ref<Text> text;
  Ref<Text> dialogText;
  Ref<AudioSource> call;
  bool isPlaySound_ = false;
};

}  // namespace nimbra
