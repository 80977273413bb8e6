#include "nimbra/Components.h"

#include "nimbra/modules/vocabulary/session/VocabTeachingCard.h"
#include "nimbra/modules/vocabulary/session/VocabTeachingLive.h"
#include "nimbra/modules/vocabulary/words/CardAnim.h"

namespace nimbra {

void AddVocabularyComponents(ComponentTypes& types) {
  types.Add<VocabTeachingCard, VocabTeachingLive, CardAnim>();
}

}  // namespace nimbra
