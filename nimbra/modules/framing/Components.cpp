/*
 * Adds the two panels that open a class to the component types passed in.
 */
#include "nimbra/Components.h"

#include "nimbra/modules/framing/ReadingClassOpenPanel.h"
#include "nimbra/modules/framing/VocabularyClassOpenPanel.h"

namespace nimbra {

void AddFramingComponents(ComponentTypes& types) {
  types.Add<ReadingClassOpenPanel, VocabularyClassOpenPanel>();
}

}  // namespace nimbra
