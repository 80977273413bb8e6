#include "nimbra/framework/Settings.h"

#include <cstdlib>
#include <nlohmann/json.hpp>

#include "engine/core/Assets.h"

namespace nimbra {

std::string Setting(const std::string& name) {
  if (const char* value = std::getenv(("NIMBRA_" + name).c_str())) return value;

  const std::string text = engine::BuiltIn().Read("Settings.json").value_or("");
  const auto settings = nlohmann::json::parse(text, nullptr, /*allow_exceptions=*/false);
  const auto entry = settings.find(name);
  return entry != settings.end() && entry->is_string() ? entry->get<std::string>() : "";
}

}  // namespace nimbra
