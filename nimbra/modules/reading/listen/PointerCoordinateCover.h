#pragma once

#include <optional>
#include <vector>

#include "engine/ui/Pointer.h"
#include "nimbra/course/Answers.h"
#include "nimbra/lesson/parts/WordCardItem.h"

namespace nimbra {

class LessonModule;
class PageFinger;

// Lies over a page's picture and finds the place nearest to a tap. A page with a "position" is a
// cover: a finger points there until the child taps it or three seconds have passed. On any other,
// a tap on one of its words shows that word's card, and the teacher says it.
class PointerCoordinateCover final : public Component, public PressHandler, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

  Callback<bool> HideAction;  // the cover's end: true after a tap, false after the time-out
  Ref<LessonModule> lesson;
  bool _canShowCard = false;  // taps count

  void InitJsonData(int CurrentPage);
  void StartTimeOut() { _noActionBegin = true; }  // also for a cover that names no place
  void HId();                                     // taps no longer count, and the card goes
  void OnPageClick(Vec2 shares);                  // of the page, from its top left

 private:
  void OnPointerDown(PointerEvent& event) override;
  void OnUpdate() override;
  void ActionEnter(bool Click);
  void ShowCard(const WordCard& word);

  Ref<PageFinger> Finger;
  Ref<SceneObject> Spot;  // under the finger
  Ref<WordCardItem> _card;

  std::optional<Vec2> point_;  // a cover's
  std::vector<WordCard> _cardList;
  bool _noActionBegin = false;
  float _noActionTime = 0;
};

}  // namespace nimbra
