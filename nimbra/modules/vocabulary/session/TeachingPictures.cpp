/*
 * Slides the photo and the cartoon on and off the screen while the card grid moves the card to
 * match. A swap runs from a drag through BeginSwap, which shuts out touches and locks the next
 * button, to ShiftComplete, which opens both again once the one on its way out has gone. Drags
 * swap nothing until ResetLiveDrag has been called, and that call also restarts the wait for the
 * swipe hint.
 */
#include "nimbra/modules/vocabulary/session/TeachingPictures.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "nimbra/lesson/parts/ShowPhoto.h"
#include "nimbra/modules/vocabulary/session/CardGrid.h"
#include "nimbra/modules/vocabulary/session/NextButton.h"
#include "nimbra/modules/vocabulary/session/VocabTeachingLive.h"
#include "nimbra/props/GameLead.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kSlideSeconds = 0.5f;
constexpr float kSecondsUntilHint = 4;

Vec3 OffScreen(bool left) { return {left ? -2000 : 2000, 0, 0}; }

void SlideIn(SceneObject* picture, bool fromLeft) {
  picture->SetActive(true);
  picture->SetLocalPosition(OffScreen(fromLeft));
  Tween::MoveLocal(picture, Vec3(0), kSlideSeconds).With(Ease::InOutSine);
}

Tween SlideOut(SceneObject* picture, bool left) {
  return Tween::MoveLocal(picture, OffScreen(left), kSlideSeconds)
      .After(0.1f)
      .With(Ease::InOutSine);
}

}  // namespace

void TeachingPictures::Describe(Fields& fields) {
  fields("Grid", Grid)("NextStepButton", NextStepButton);
  fields("CartoonImage", CartoonImage)("CartoonImageGO", CartoonImageGO);
  fields("LiveImage", LiveImage)("LiveImageGO", LiveImageGO)("VocabTeachingLive", Live);
  fields("StartTrans", StartTrans)("EndTrans", EndTrans);
}

void TeachingPictures::Init(bool hasPhotos, bool swaps, Callback<> onTap) {
  isHaveLivePic = hasPhotos;
  swaps_ = swaps;
  GC();
  const auto clickLiveCard = [this, onTap] {
    NextStepButton->ChildIsBusy();
    // A tap on the photo is passed on like one on the card, but it also gives the child the
    // button's longer wait.
    onTap();
  };
  Live->Init({this, clickLiveCard}, {this, [this](bool left) { DragLiveCard(left); }});
  Grid->onIdleTap = onTap;
  Grid->onDrag = {this, [this](bool left) { DragCard(left); }};
  _gameLead = GameLead::MakeSwipe(object, StartTrans, EndTrans);
}

void TeachingPictures::InitLead(const SceneObject* start) {
  _gameLead->InitPos(start, start, false);
}

void TeachingPictures::GC() {
  CartoonImage->Clear();
  LiveImage->Clear();
  CartoonImageGO->SetActive(false);
  LiveImageGO->SetActive(false);
}

Tween TeachingPictures::ShiftCard(int word) {
  ShowPhotoOrDrawing(*LiveImage, word, true);
  SlideIn(LiveImageGO, false);
  // The photo slides for 0.5 s, so the sound comes 0.1 s before it is at rest.
  Delay(0.4, [] { AudioManager::S().PlaySoundEffect("VocabTeachingSession/ShowPicture", 0.5f); });
  return Grid->Leave(true);
}

Routine TeachingPictures::CartoonIn(int word) {
  // Comes first, so that no drag can start a swap while the cartoon takes over.
  MakeInert();
  _gameLead->StopLead();
  CartoonImage->Show(word);
  CartoonImage->Loop();  // alive for as long as the word is spelt and repeated
  SlideIn(CartoonImageGO, false);

  // What a swap has sent away to the right does not cross the screen again.
  if (Grid->PickedIsInView()) Grid->Leave(true);
  // The photo leaves on the side where it already is: from x = 0 or -2000 it heads for -2000,
  // while one at 2000 stays there.
  if (isHaveLivePic) co_await SlideOut(LiveImageGO, LiveImageGO->LocalPosition().x < 1);
}

Tween TeachingPictures::CartoonOut(float seconds) {
  // A cartoon that leaves in less than 0.3 s also dissolves, since the eye could not follow the
  // slide alone.
  if (seconds < CardGrid::kTooQuickToFollow) Dissolve(CartoonImageGO);
  Tween::MoveLocal(CartoonImageGO, OffScreen(true), seconds).With(Ease::InOutSine);
  return Grid->DropIn(seconds);
}

// --- Changing photo for card ---

void TeachingPictures::ResetLiveDrag() {
  Grid->Picked().ResetDragState();
  Live->ResetDragState();
  // At a level without swaps this stays false, which also keeps the swipe hint from coming.
  _canLiveDrag = swaps_;
  _dragHint = true;
  _dragRecord = 0;
}

void TeachingPictures::MakeInert() {
  _canLiveDrag = false;
  Grid->Picked().MakeInert();
  Live->MakeInert();
}

// The hand shows the swipe to a child who has no next button to go on with.
void TeachingPictures::Tick() {
  if (!_canLiveDrag || NextStepButton->object->IsActive()) return;
  _dragRecord += Now().delta;
  // The exchange lets the hand come once for each reset. A finished swap resets too, so four more
  // idle seconds bring it again.
  if (_dragRecord >= kSecondsUntilHint && std::exchange(_dragHint, false)) _gameLead->StartLead(5);
}

void TeachingPictures::DragCard(bool left) {
  // With no photo there is nothing to swap, so the card is made ready for the next drag at once.
  if (!isHaveLivePic) return ShiftComplete();
  if (!_canLiveDrag) return;
  BeginSwap();
  SlideIn(LiveImageGO, !left);
  Grid->Leave(left).Then(this, [this] { ShiftComplete(); });
}

void TeachingPictures::DragLiveCard(bool left) {
  if (!_canLiveDrag) return;
  NextStepButton->ChildIsBusy();
  BeginSwap();
  Grid->Return(!left);
  // The end hangs on the photo's way out, which takes 0.1 + 0.5 = 0.6 s with its delay.
  SlideOut(LiveImageGO, left).Then(this, [this] { ShiftComplete(); });
}

void TeachingPictures::BeginSwap() {
  MakeInert();
  // Otherwise the button could press itself in the middle of the swap and the story would go on
  // with both pictures still moving.
  NextStepButton->Lock(true);
}

void TeachingPictures::ShiftComplete() {
  ResetLiveDrag();
  NextStepButton->Lock(false);
}

}  // namespace nimbra
