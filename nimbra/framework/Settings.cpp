#include "nimbra/framework/Settings.h"

#include <cstdlib>
#include <map>
#include <nlohmann/json.hpp>

#include "engine/core/Assets.h"
#include "engine/core/Stage.h"

namespace nimbra {
namespace {

struct Fallbacks : std::map<std::string, std::string> {};

}  // namespace

std::string Setting(const std::string& name) {
  if (const char* value = std::getenv(("NIMBRA_" + name).c_str())) return value;

  const std::string text = engine::BuiltIn().Read("Settings.json").value_or("");
  const auto settings = nlohmann::json::parse(text, nullptr, /*allow_exceptions=*/false);
  const auto entry = settings.find(name);
  const bool isSet = entry != settings.end() && entry->is_string() && *entry != "";
  return isSet ? entry->get<std::string>() : engine::Service<Fallbacks>()[name];
}

void SetFallbackSetting(const std::string& name, std::string value) {
  engine::Service<Fallbacks>()[name] = std::move(value);
}

}  // namespace nimbra
