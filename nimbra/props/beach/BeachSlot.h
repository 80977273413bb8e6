#pragma once

#include "nimbra/props/DropTarget.h"
#include "nimbra/props/beach/BeachWord.h"

namespace nimbra {

// A word's place in the sentence. It is closed while a word lies on it.
class BeachSlot final : public DropTarget {
 public:
  std::string text;
  Ref<BeachWord> word;  // that belongs here; equal words may trade places
};

}  // namespace nimbra
