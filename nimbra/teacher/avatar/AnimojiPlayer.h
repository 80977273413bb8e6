#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "nimbra/framework/ShuffleBag.h"

namespace nimbra {

// The ways to say one sentence, by their utterance ids: each comes once before any comes again.
class AnimojiPlayer {
 public:
  explicit AnimojiPlayer(std::vector<std::string> ids) : AllAnimoji(ids), bag_(std::move(ids)) {}
  static AnimojiPlayer FromJson(const nlohmann::ordered_json& ids);

  std::string Next() { return bag_.Next(); }  // empty when there is no id

  std::vector<std::string> AllAnimoji;

 private:
  ShuffleBag<std::string> bag_;
};

}  // namespace nimbra
