#include "nimbra/modules/vocabulary/session/VocabTeachingSession_Lv0.h"

#include "engine/core/Random.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"

namespace nimbra {

VocabTeachingSession_Lv0::VocabTeachingSession_Lv0() {
  level_ = {.turnOverSeconds = 1,
            .dropInSeconds = 0.5f,
            .readsOverCard = false,
            .swapsPhoto = true,
            .teachesSounds = false,
            .sendsBestEarly = false,
            .readsAlone = false};
  cardShowScale = kScaleOfLargeCards;
}

void VocabTeachingSession_Lv0::InitCards() {
  const LessonAssetsUrlManager& words = LessonContent();
  if (words.GetWordsCount() == 0) return;
  std::vector<int> today = words.GetTodayWordIndex();
  _studiedList = words.GetStudiedWordIndex();
  ShuffleInPlace(today);
  _allWordsList = {today.front()};
  TotalStar = kStarsPerWord * std::ssize(today);

  // It has only the last three lists of slots: for one card, for two, and for more.
  const int cards = std::ssize(_studiedList) + std::ssize(today);
  Grid->InitCards(Slots[2 + std::min(cards, 3)], cards);
  // However many words the child knows, one card is left to turn.
  const int done = std::min(std::ssize(_studiedList), std::ssize(Grid->_cardList) - 1);
  for (int i = 0; i < done; ++i) {
    Grid->ShowAsDone(i, NameOf(_studiedList[i]), CardPicture(_studiedList[i]));
    if (const auto* word = words.FindWord(_studiedList[i])) Remember(Learnt::Of(*word));
  }
}

}  // namespace nimbra
