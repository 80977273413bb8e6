/*
 * Builds a player from a JSON list, turning each entry into text; an empty list gives no ids.
 */
#include "nimbra/teacher/avatar/AnimojiPlayer.h"

#include "engine/io/Json.h"

namespace nimbra {

AnimojiPlayer AnimojiPlayer::FromJson(const nlohmann::ordered_json& ids) {
  std::vector<std::string> texts;
  for (const auto& id : ids) texts.push_back(engine::TextOf(id));
  return AnimojiPlayer(std::move(texts));
}

}  // namespace nimbra
