#pragma once

#include <string>
#include <vector>

#include "engine/io/Json.h"
#include "nimbra/video/player/TimedPoint.h"

namespace nimbra {

struct InteractionInfo : TimedPoint {
  // From an entry of the class's "lessons". What is missing or unreadable is empty.
  static InteractionInfo Read(const engine::Json& entry);

  std::string InteractionHint;  // a sound's address
  std::vector<std::string> InteractionWords;
  std::vector<std::string> InteractionSentences;  // utterances
  std::string InteractionAnswerWord;
  std::vector<int> SpellLettersIndex;  // in the first word; not checked
};

}  // namespace nimbra
