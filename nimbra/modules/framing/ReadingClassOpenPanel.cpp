/*
 * Hands the picture, the line and the action to the base class's Present, then has Acting begin at
 * 0, whichever picture was passed in.
 */
#include "nimbra/modules/framing/ReadingClassOpenPanel.h"

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/book/ActingPage.h"

namespace nimbra {

void ReadingClassOpenPanel::Describe(Fields& fields) {
  ClassOpenPanel::Describe(fields);
  fields("_name", Optional(_name))("Acting", Acting);
}

void ReadingClassOpenPanel::SetBookInfo(std::shared_ptr<Texture> page, const std::string& info,
                                        const std::string& /*name*/, Callback<> action) {
  Present(std::move(page), info, std::move(action));
  Acting->Begin(0);
}

}  // namespace nimbra
