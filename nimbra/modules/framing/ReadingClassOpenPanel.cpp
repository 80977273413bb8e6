#include "nimbra/modules/framing/ReadingClassOpenPanel.h"

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"

namespace nimbra {

void ReadingClassOpenPanel::Describe(Fields& fields) {
  ClassOpenPanel::Describe(fields);
  fields("_name", _name);
}

}  // namespace nimbra
