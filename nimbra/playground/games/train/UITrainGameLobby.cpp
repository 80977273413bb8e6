/*
 * Stages the train, the scenery and the picture cards. Arrive empties the cars and sets
 * _currentTargetIndex back to the first; each right tap then sends its card to the car at that
 * index and moves the index on. So Arrive has to come before a station's first card, and no more
 * right taps may follow than there are cars.
 */
#include "nimbra/playground/games/train/UITrainGameLobby.h"

#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/props/FreightCard.h"
#include "nimbra/props/Pulse.h"
#include "nimbra/props/railway/Railway.h"
#include "nimbra/props/railway/TrainCar.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float BgTurnTime = 1;
constexpr float TrainMoveTime = 2;
constexpr float kCardSize = 270;
constexpr float Xoff = 150;

}  // namespace

void UITrainGameLobby::InitModel() {
  line_ = object->FindBelow<Railway>();
  // The map is gone already, so the land can't fade in over it.
  line_->FadeLand(Railway::Day, 1);
  // A card that flies into its car passes before those that stay in the row.
  object->Find("MoveImage")->MoveToLast();
}

// --- The train ---

Routine UITrainGameLobby::Arrive(int station) {
  _currentTargetIndex = 0;
  for (TrainCar* car : line_->Cars) {
    car->Empty();
    car->Slot->DestroyChildren();
  }
  // Not awaited, so the scenery changes while the train is still coming in.
  StartRoutine(ChangeScenery(station));
  return line_->TrainIn(TrainMoveTime);
}

Routine UITrainGameLobby::Leave() { return line_->TrainOut(TrainMoveTime); }

Routine UITrainGameLobby::ChangeScenery(int station) {
  if (station >= 2) return line_->TurnTo(station == 2 ? Railway::Noon : Railway::Night, BgTurnTime);
  if (station == 0)
    return Over(BgTurnTime, [this](float share) { line_->FadeSky(Railway::Day, share); });

  // Later in the same morning: the sun has gone half its way to the zenith.
  const Ref<SceneObject> morning = object->Find("Morning");
  const Vec3 from = morning->LocalPosition(), zenith = object->Find("Zenith")->LocalPosition();
  return Over(BgTurnTime, [=, this](float share) {
    // Half the share ends the move midway: from x = -400 to a zenith at 0, the sun stops at -200.
    morning->SetLocalPosition(Lerp(from, zenith, share / 2));
    line_->FadeSky(Railway::Day, 1);
  });
}

// --- The cards ---

void UITrainGameLobby::SetCardTexture(const std::vector<const Lecture::Word*>& options,
                                      const Lecture::Word& word) {
  word_ = word.word();
  line_->Row->DestroyChildren();
  for (size_t i = 0; i < options.size(); ++i) {
    // The right card is found by address, so the word must be the very object in the options; an
    // equal copy would leave no right card.
    FreightCard* card = AddCard(line_->Row, options[i]->pic_cartoon_choose(), options[i] == &word);
    card->object->SetSize(Vec2(kCardSize));
    // One step is 270 + 150 = 420, which leaves a gap of 150 between cards.
    card->object->SetLocalPosition(
        {FromMiddle(i, options.size()) * (kCardSize + Xoff), 0.6f * kCardSize, 0});
    card->Highlight->Start();
  }
}

Routine UITrainGameLobby::MoveRow(bool show) {
  const float width = line_->Width();
  // The row comes in from one side and leaves by the other, at a speed that crosses the width in
  // TrainMoveTime.
  co_await line_->SlideRow(show ? width : 0, show ? 0 : -width, width / TrainMoveTime);
  if (!show) co_return;
  AudioManager::S().PlayAudioClip("ZiboRun_GameSound/BT01", 0.2f);
  for (FreightCard* card : row_) Tween::Scale(card->object, 1.2f, 0.5f).With(Ease::OutElastic);
  co_await Seconds(0.5f);
}

void UITrainGameLobby::ClickItem(FreightCard& card) {
  line_->Train->PlayThenLoop(card.IsRight ? "excited" : "sad", "idle");
  if (!card.IsRight) return card.Dim(1);
  StartRoutine(FlyIntoCar(&card, line_->Cars.at(_currentTargetIndex++), word_));
}

Routine UITrainGameLobby::FlyIntoCar(Ref<FreightCard> card, Ref<TrainCar> car, std::string word) {
  // Under its new parent the card keeps its place on the screen, and it is no longer destroyed
  // with the row when the next word is set.
  card->object->SetParent(car->Slot, Keep::World);
  // Fits the card's height to the slot: a slot 135 high gives a scale of 0.5.
  Tween::Scale(card->object, car->Slot->Size().y / kCardSize, 0.5f).With(Ease::Linear);
  co_await Tween::MoveLocal(card->object, Vec3(0), 0.5f).With(Ease::OutQuad);
  AudioManager::S().PlayAudioClip("PutDown", 0.2f);
  card->Sparkle();
  car->Glow->Start();
  car->Write(word);
}

}  // namespace nimbra
