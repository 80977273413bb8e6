#pragma once

#include <limits>
#include <vector>

#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"
#include "nimbra/course/Answers.h"

namespace nimbra {

class DrawImageGraphic;
class LetterStar;
class WriteItModule;

// One stroke of a word. The finger must pass its road points in order, and pops its stars on the
// way; when it strays or lifts, the stroke begins again. Its object shares the centre and the scale
// of the word's picture.
class LetterDraw : public Component, public AsksChild {
 public:
  // On a picture of 512 x 512, from its top left.
  using Points = std::vector<Vec2>;
  static constexpr float ImageWidth = 512;
  static constexpr float ImageHeight = 512;

  void Init(WriteItModule* module, const Points& road, const Points& stars);  // neither is empty
  Routine StarBlinkShow();  // its stars pop in, one after the other
  void Reset();             // the child may trace it, and has not slipped yet
  void ClearDraw();
  void DrawMiddle();  // of the stroke, in place of the child's track

  bool IsFinished() const { return _isFinish; }
  bool IsWaiting() const { return !_isFinish && _currentRoadPoint == 0; }  // for the child to begin
  bool WasWrittenOnce() const { return _writeOnce; }
  Points Road() const;  // as far as it is drawn, in its object's space
  Vec2 GetPosInRect(float xpercent, float ypercent) const;

  void ListAnswers(Answers& answers) const override;

  float ResetDistance = 250;      // from the next road point
  Ref<SceneObject> ArrowsParent;  // below the stars, and empty
  Ref<SceneObject> StarsParent;
  Ref<DrawImageGraphic> DrawGrphic;
  Refs<LetterStar> StarGoList;
  Refs<SceneObject> _colliderList;  // marks the road points

 private:
  static constexpr float kFar = std::numeric_limits<float>::max();

  void OnUpdate() override;
  void Place(SceneObject* marker, Vec2 point) const;
  Vec2 GetPos(const PointerEvent& finger) const;
  bool InRange(float distance) const;
  void Follow(Vec2 finger);
  Routine RunOut(Vec2 finger);
  void ChackStarPoint(Vec2 finger);
  void CheckRoadPoint(Vec2 finger);
  void DrawTrackImage(Vec2 finger);
  void Slip();
  void InitDraw();
  void FinishDraw();
  Routine Blink();

  Ref<WriteItModule> module_;
  Vec2 size_{0};
  float Radius = 50;
  Finger writer_ = kMouse;
  size_t _currentRoadPoint = 0;
  size_t _currentStarPoint = 0;
  float oldDis = kFar;  // from the star that was checked last, if the finger was near it
  bool _isFinish = true;
  bool _writeOnce = true;
  RoutineHandle firstBlink;
};

}  // namespace nimbra
