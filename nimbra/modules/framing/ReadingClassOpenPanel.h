#pragma once

#include "nimbra/modules/framing/ClassOpenPanel.h"

namespace nimbra {

class ActingPage;

// The cover of a reading lesson: the book's first page with its line.
class ReadingClassOpenPanel : public ClassOpenPanel {
 public:
  void Describe(Fields& fields) override;

  Ref<Text> _name;  // a line for the screen to fill; may be empty

  void SetBookInfo(std::shared_ptr<Texture> page, const std::string& info,
                   const std::string& /*name*/, Callback<> action);

 private:
  Ref<ActingPage> Acting;  // over the page
};

}  // namespace nimbra
