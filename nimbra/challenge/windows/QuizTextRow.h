#pragma once

#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "nimbra/challenge/windows/QuizButtonRow.h"

namespace nimbra {

// A written letter, word or line.
class QuizTextRow final : public QuizButtonRow {
 public:
  void Describe(Fields& fields) override {
    QuizButtonRow::Describe(fields);
    fields("text", text_);
  }

  void SetData(const QuizItem& item) override {
    QuizButtonRow::SetData(item);
    text_->SetText(Trim(item.text));
    text_->color = kBlack;
  }
  void ShowResult(bool correct) override {
    QuizButtonRow::ShowResult(correct);
    HideLooks();  // its colour would show through the rim
    if (correct) text_->color = kWhite;
  }

 private:
  Ref<Text> text_;
};

}  // namespace nimbra
