#pragma once

#include "nimbra/modules/framing/ClassOpenPanel.h"

namespace nimbra {

// The cover of a lesson of words: the first word's picture, but not yet the word.
class VocabularyClassOpenPanel : public ClassOpenPanel {
 public:
  void SetBookInfo(std::shared_ptr<Texture> page, const std::string& /*info*/, Callback<> action) {
    Present(std::move(page), "", std::move(action));
  }
};

}  // namespace nimbra
