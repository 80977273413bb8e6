/*
 * Adds the component types of the vocabulary modules to the ComponentTypes it is given, so that
 * one call covers the word cards, the teaching session, the picture book, the quiz, the review,
 * the tracing and the repeating parts. It keeps no state of its own.
 */
#include "nimbra/Components.h"

#include "nimbra/modules/vocabulary/model/WordModelPanel.h"
#include "nimbra/modules/vocabulary/picturebook/PointerCoordinateAdd.h"
#include "nimbra/modules/vocabulary/picturebook/WordTag.h"
#include "nimbra/modules/vocabulary/quiz/QuestionAswerOptionItem.h"
#include "nimbra/modules/vocabulary/quiz/SelectWordDragItem.h"
#include "nimbra/modules/vocabulary/repeat/PaintingBird.h"
#include "nimbra/modules/vocabulary/repeat/ThrownFlowers.h"
#include "nimbra/modules/vocabulary/review/CWVReviewWordItem.h"
#include "nimbra/modules/vocabulary/review/LearnedReview_CardItem.h"
#include "nimbra/modules/vocabulary/session/CardGrid.h"
#include "nimbra/modules/vocabulary/session/NextButton.h"
#include "nimbra/modules/vocabulary/session/PhonicsPanel.h"
#include "nimbra/modules/vocabulary/session/TeachingPictures.h"
#include "nimbra/modules/vocabulary/session/VocabTeachingCard.h"
#include "nimbra/modules/vocabulary/session/VocabTeachingLive.h"
#include "nimbra/modules/vocabulary/tracing/StrokeGuide.h"
#include "nimbra/modules/vocabulary/words/CardAnim.h"
#include "nimbra/modules/vocabulary/words/CardBearer.h"
#include "nimbra/modules/vocabulary/words/LetterPointer.h"
#include "nimbra/modules/vocabulary/words/Sketch.h"

namespace nimbra {

// A new vocabulary component needs its header above and its name in one of these lists.
// LearnedReview_TextItem has no include under its own name and comes in through one of the others.
// PicBookVocabModule is not listed here, though the PointerCoordinateAdd it refers to is.
void AddVocabularyComponents(ComponentTypes& types) {
  types.Add<VocabTeachingCard, VocabTeachingLive, CardAnim, Sketch, CardBearer, LetterPointer>();
  types.Add<CardGrid, TeachingPictures, NextButton, PhonicsPanel, WordModelPanel>();
  types.Add<PointerCoordinateAdd, WordTag, QuestionAswerOptionItem, SelectWordDragItem>();
  types.Add<CWVReviewWordItem, LearnedReview_CardItem, LearnedReview_TextItem, StrokeGuide>();
  types.Add<PaintingBird, ThrownFlowers>();
}

}  // namespace nimbra
