#pragma once

#include <string>

#include "nimbra/course/NeedDownloadScene.h"

namespace nimbra {

// Shows the questionnaire, and ends the course once that has loaded its next engine scene.
class QuestionnaireScene final : public NeedDownloadScene<QuestionnaireScene> {
 public:
  QuestionnaireScene() : NeedDownloadScene("Names") {}

 private:
  Routine Download() override;
  Routine EndAfter(std::string scene);
};

}  // namespace nimbra
