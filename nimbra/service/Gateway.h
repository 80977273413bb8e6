#pragma once

#include <string>

#include "nimbra/framework/Settings.h"

namespace nimbra {

// Where the platform gateway keeps the texts of the page after a lesson; empty without a gateway.
inline std::string PostLessonSettingAddress() {
  const std::string gateway = Setting("PLATFORM_GATEWAY");
  if (gateway.empty()) return {};
  return gateway + "/zendaplatform_page_router/v1/router/config?id=365086225108828160";
}

}  // namespace nimbra
