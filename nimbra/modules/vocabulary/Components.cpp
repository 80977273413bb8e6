#include "nimbra/Components.h"

namespace nimbra {

void AddVocabularyComponents(ComponentTypes& types) { types.Add<>(); }

}  // namespace nimbra
