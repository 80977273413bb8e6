#pragma once

#include "nimbra/framework/WebRequestManager.h"
#include "nimbra/service/Gateway.h"

// A namespace of its own keeps so common a name out of everybody's way.
namespace nimbra::developer {

// Logs the configuration of the page after a lesson, as the platform gateway sends it.
class Test : public Component {
 private:
  void OnStart() override {
    const auto show = [](const HttpTransfer& reply) { LogInfo(":" + reply.Body()); };
    WebRequestManager::S().Get(PostLessonSettingAddress()).SendRequest({this, show});
  }
};

}  // namespace nimbra::developer
