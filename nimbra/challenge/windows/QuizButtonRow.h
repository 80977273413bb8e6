#pragma once

#include "engine/draw/Image.h"
#include "nimbra/challenge/windows/QuizRow.h"

namespace nimbra {

// An option on a white button, which takes the colour of its judgement.
class QuizButtonRow : public QuizRow {
 public:
  void Describe(Fields& fields) override {
    QuizRow::Describe(fields);
    fields("tick", Optional(tick))("sad", Optional(sad))("lit", Optional(lit_))("looks", looks_);
  }

  void SetData(const QuizItem&) override {
    for (int i = 0; i < std::ssize(looks_); ++i)
      looks_[i]->SetActive(i == object->SiblingIndex() % std::ssize(looks_));
    ShowMarks(false, false);
    Face().color = kWhite;
  }
  void ShowResult(bool correct) override {
    ShowMarks(correct, !correct);
    Face().color =
        correct ? Color::FromBytes(0x24, 0xE6, 0x0B) : Color::FromBytes(0xFF, 0xCF, 0x00);
  }
  void SetAlpha(float alpha) override {
    Face().SetAlpha(alpha);
    if (lit_) lit_->SetAlpha(alpha);
  }

 protected:
  void HideLooks() {
    for (SceneObject* look : looks_) look->SetActive(false);
  }
  Image& Face() const { return *button->Get<Image>(); }

 private:
  void ShowMarks(bool right, bool wrong) {
    if (tick) tick->SetActive(right);
    if (sad) sad->SetActive(wrong);
    if (lit_) lit_->object->SetActive(right);
  }

  Ref<SceneObject> tick, sad;  // a letter has none
  Ref<Image> lit_;             // keeps white letters readable on the right answer's light green
  Refs<SceneObject> looks_;    // each row wears another, so that a child can tell them apart
};

}  // namespace nimbra
