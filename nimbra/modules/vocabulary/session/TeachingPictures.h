#pragma once

#include "engine/motion/Tween.h"
#include "nimbra/Engine.h"

namespace nimbra {

class CardGrid;
class GameLead;
class NextButton;
class VocabTeachingLive;
class WordPicture;

// What takes the picked card's place in the session: first the photo, then the cartoon picture.
// Both rest at the origin.
class TeachingPictures : public Component {
 public:
  void Describe(Fields& fields) override;

  // With `swaps` a drag changes photo for card and back. `onTap` hears of taps on either.
  void Init(bool hasPhotos, bool swaps, Callback<> onTap);
  void InitLead(const SceneObject* start);  // makes the guide hand tap there instead of swiping
  void GC();

  Tween ShiftCard(int word);  // the photo comes; over when the card has left
  void ResetLiveDrag();       // card and photo take touches
  void Tick();
  void MakeInert();  // until that call, so that nothing stops them on their way
  Routine CartoonIn(int word);
  Tween CartoonOut(float seconds);  // the card drops back in; over when it has

  Ref<SceneObject> CartoonImageGO;
  Ref<SceneObject> LiveImageGO;

 private:
  void DragCard(bool left);
  void DragLiveCard(bool left);
  void BeginSwap();
  void ShiftComplete();

  Ref<CardGrid> Grid;
  Ref<NextButton> NextStepButton;
  Ref<WordPicture> CartoonImage;
  Ref<WordPicture> LiveImage;
  Ref<VocabTeachingLive> Live;
  Ref<SceneObject> StartTrans;  // the guide hand's way
  Ref<SceneObject> EndTrans;

  Ref<GameLead> _gameLead;
  bool isHaveLivePic = false;
  bool swaps_ = false;
  bool _canLiveDrag = false;
  bool _dragHint = false;
  float _dragRecord = 0;
};

}  // namespace nimbra
