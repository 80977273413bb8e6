#include "nimbra/Components.h"

#include "nimbra/modules/vocabulary/model/WordModelPanel.h"
#include "nimbra/modules/vocabulary/session/CardGrid.h"
#include "nimbra/modules/vocabulary/session/NextButton.h"
#include "nimbra/modules/vocabulary/session/PhonicsPanel.h"
#include "nimbra/modules/vocabulary/session/TeachingPictures.h"
#include "nimbra/modules/vocabulary/session/VocabTeachingCard.h"
#include "nimbra/modules/vocabulary/session/VocabTeachingLive.h"
#include "nimbra/modules/vocabulary/words/CardAnim.h"

namespace nimbra {

void AddVocabularyComponents(ComponentTypes& types) {
  types.Add<VocabTeachingCard, VocabTeachingLive, CardAnim>();
  types.Add<CardGrid, TeachingPictures, NextButton, PhonicsPanel, WordModelPanel>();
}

}  // namespace nimbra
