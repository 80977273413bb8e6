/*
 * Looks a setting up in the environment, then in the built-in Settings.json, then among the
 * fallbacks set by the host.
 */
#include "nimbra/framework/Settings.h"

#include <cstdlib>
#include <map>

#include "engine/core/Assets.h"
#include "engine/core/Stage.h"
#include "engine/io/Json.h"

namespace nimbra {
namespace {

struct Fallbacks : std::map<std::string, std::string> {};

}  // namespace

std::string Setting(const std::string& name) {
  // A variable that is set but empty still wins.
  if (const char* value = std::getenv(("NIMBRA_" + name).c_str())) return value;

  const std::string text = engine::BuiltIn().Read("Settings.json").value_or("");
  const engine::Json entry = engine::Member(engine::ParseJson(text).value_or(nullptr), name);
  // A missing or broken file, an entry that is no string and an empty one all lead to the
  // fallback.
  return entry.is_string() && entry != "" ? engine::TextOf(entry)
                                          : engine::Service<Fallbacks>()[name];
}

void SetFallbackSetting(const std::string& name, std::string value) {
  engine::Service<Fallbacks>()[name] = std::move(value);
}

}  // namespace nimbra
