#include "nimbra/teacher/avatar/AnimojiPlayer.h"

#include <nlohmann/json.hpp>

namespace nimbra {

AnimojiPlayer AnimojiPlayer::FromJson(const nlohmann::ordered_json& ids) {
  std::vector<std::string> texts;
  for (const auto& id : ids) texts.push_back(id.is_string() ? id.get<std::string>() : id.dump());
  return AnimojiPlayer(std::move(texts));
}

}  // namespace nimbra
