#pragma once

#include "nimbra/modules/framing/ClassOpenPanel.h"

namespace nimbra {

// The cover of a reading lesson: the book's first page with its line.
class ReadingClassOpenPanel : public ClassOpenPanel {
 public:
  void SetBookInfo(std::shared_ptr<Texture> page, const std::string& info,
                   const std::string& /*name*/, Callback<> action) {
    Present(std::move(page), info, {0.8f, 0.7f}, std::move(action));
  }
};

}  // namespace nimbra
