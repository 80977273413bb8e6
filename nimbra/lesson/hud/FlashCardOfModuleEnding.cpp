/*
 * Deals the lesson's first words as cards onto one pile and calls back once the pile is complete.
 * ShowCards clears the previous deal, makes the cards beside the spot that Init remembered, and
 * starts a routine that moves them one by one. Init has to run first, or the cards start out
 * beside the origin. The callback is taken out as it is called, so whichever way a deal ends, it
 * is used once.
 */
#include "nimbra/lesson/hud/FlashCardOfModuleEnding.h"

#include "engine/core/InTurn.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/widgets/decorations/FlashCard.h"

namespace nimbra {

void FlashCardOfModuleEnding::Describe(Fields& fields) {
  fields("Points", Points)("CardCount", CardCount);
}

void FlashCardOfModuleEnding::ShowCards(bool /*review*/, Callback<> callBack) {
  // Dropped before the reset, which ends the old deal through EndDeal; otherwise the previous
  // caller would be called back now.
  ShowCardCallBack = nullptr;
  ResetCards();
  ShowCardCallBack = std::move(callBack);
  const int count = std::min(CardCount, LessonContent().GetWordsCount());
  for (int word = 0; word < count; ++word) _cardList.push_back(MakeCard(word));
  if (!_cardList.empty()) Corou = StartRoutine(Deal(_cardList));
  if (!Corou.Running()) EndDeal();
}

SceneObject* FlashCardOfModuleEnding::MakeCard(int word) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  FlashCard& card = *Instantiate("UI/FlashCard", object)->Get<FlashCard>();
  card.CardPic->texture =
      DownloadManager::S().GetDownloadedImage(lesson.GetLessonWordCartoonPicUrl(word));
  card.Word->SetText(lesson.GetLessonWordName(word));
  card.object->SetPosition(_initPos - Vec3(10, 0, 0));
  card.object->SetLocalScale(0.65f);
  return card.object;
}

Routine FlashCardOfModuleEnding::Deal(Refs<SceneObject> cards) {
  for (size_t i = 0; i < cards.size(); ++i) {
    SceneObject* card = cards[i];
    if (!Points.empty()) {
      const SceneObject* point = InTurn(Points, i);
      card->SetPosition(point->Position());
      card->SetRotation(point->Rotation());
    }
    // The last card swings a little beyond the pile and settles, and no slide is heard after it
    // because no card follows.
    const bool last = i + 1 == cards.size();
    Tween::Move(card, object->Position(), 0.5f).With(last ? Ease::OutBack : Ease::InOutSine);
    Tween::Rotate(card, 0.0f, 0.4f).With(Ease::InOutSine);
    // The two waits add up to the half second of the move, so a card has landed before the next
    // one starts; six cards take about 3 seconds.
    co_await Seconds(0.4);
    if (!last) AudioManager::S().PlaySoundEffect("short_paper_slide");
    co_await Seconds(0.1);
  }
  EndDeal();
}

void FlashCardOfModuleEnding::ResetCards() {
  Corou.Stop();
  // The list is emptied before the cards go. Some may have been destroyed elsewhere, hence the
  // check.
  for (const auto& card : std::exchange(_cardList, {}))
    if (card) card->Destroy();
  EndDeal();
}

}  // namespace nimbra
