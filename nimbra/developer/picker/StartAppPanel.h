#pragma once

#include "nimbra/framework/UIPanel.h"

namespace engine {
class InputField;
}

namespace nimbra {

// The picker's first page: starts a typed course string, or leads to the test services.
class StartAppPanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  Ref<InputField> GoToUrl;
  Ref<InputField> cachePath;

 private:
  void OnOpen() override;

  void GoToTestUrl();
  void StartKestovoReleaseProject();
  void StartKestovoProject();
};

}  // namespace nimbra
