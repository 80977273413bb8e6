#pragma once

#include "nimbra/Engine.h"

namespace engine {
class Text;
}

namespace nimbra {

// Gives the end panel the texts of the business line that has its own.
class FinishUIManager : public Component {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnEnable() override;

  Ref<Text> FinalDes, FinalBtnDes;
};

}  // namespace nimbra
