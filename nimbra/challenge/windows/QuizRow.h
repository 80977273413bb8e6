#pragma once

#include "engine/core/Fields.h"
#include "nimbra/challenge/windows/QuizItem.h"

namespace nimbra {

// One option of a question, whatever it looks like.
class QuizRow : public Component {
 public:
  void Describe(Fields& fields) override {
    fields("button", button);
    fields.Operation("Tap", [this] { OnItemClick(); });
  }

  Ref<SceneObject> button;
  Callback<> OnItemClick;

  virtual void SetData(const QuizItem& item) = 0;  // unmarked and bright
  virtual void ShowResult(bool correct) = 0;
  virtual void SetAlpha(float alpha) = 0;
};

}  // namespace nimbra
