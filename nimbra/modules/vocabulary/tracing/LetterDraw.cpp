/*
 * Lets a finger trace one stroke of a word. Init turns road and star points into marker objects;
 * in each round StarBlinkShow shows the stars and Reset then opens the stroke for drawing. From
 * there OnUpdate picks the finger, and Follow pops stars, advances along the road and paints the
 * track, until FinishDraw closes the stroke or Slip starts it again. Progress along road and stars
 * is counted separately, and the road alone decides when the stroke is finished. The module's
 * CanotDraw and HasUpAndClick are shared by all its strokes.
 */
#include "nimbra/modules/vocabulary/tracing/LetterDraw.h"

#include "engine/core/Stage.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Input.h"
#include "nimbra/modules/vocabulary/tracing/DrawImageGraphic.h"
#include "nimbra/modules/vocabulary/tracing/LetterStar.h"
#include "nimbra/modules/vocabulary/tracing/WriteItModule.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kNear = 100;  // what counts at a stroke's end, and as passing its first star
constexpr float kTrackStep = 20;
// Shorter than the half second the module waits after a stroke, so the paint arrives before the
// next one begins.
constexpr float kRunOutSeconds = 0.15f;
constexpr int kCapVertices = 10;
constexpr float kMiddle = 0.6f;  // of a stroke's width

float DistanceOf(const SceneObject* marker, Vec2 finger) {
  return glm::distance(Vec2(marker->LocalPosition()), finger);
}

// Rises from 0 to 1 at half the period and falls back to 0 at its end.
float Swell(float seconds, float period) {
  return std::abs(std::sin(glm::radians(180 * seconds / period)));
}

}  // namespace

void LetterDraw::Init(WriteItModule* module, const Points& road, const Points& stars) {
  module_ = module;
  size_ = module->WordImage->object->Size();
  // On a picture 600 wide, a road point is passed within 60.
  Radius = 0.1f * size_.x;

  ArrowsParent = SceneObject::Make("ArrowsParent", object);
  StarsParent = SceneObject::Make("StarsParent", object);
  DrawGrphic = SceneObject::Make("DrawTrack", StarsParent)->Add<DrawImageGraphic>();

  for (const Vec2 point : stars) {
    SceneObject* star = module->StarImage->Clone(StarsParent);
    star->name = Format("Star_0{0}", StarGoList.size());
    star->SetActive(true);
    star->SetLocalScale(0);
    // Each star goes below those before it and below the track, which was made first.
    star->MoveToFirst();
    Place(star, point);
    StarGoList.push_back(star->Add<LetterStar>());
  }
  for (const Vec2 point : road) {
    _colliderList.push_back(
        SceneObject::Make(Format("Point_0{0}", _colliderList.size()), StarsParent));
    Place(_colliderList.back(), point);
  }
}

void LetterDraw::Place(SceneObject* marker, Vec2 point) const {
  marker->SetLocalPosition({GetPosInRect(point.x / ImageWidth, point.y / ImageHeight), 0});
}

// Moves the origin from the top left to the centre and turns y upwards: on a picture of 1024 x
// 1024, the point (128, 128) has the shares 0.25 and 0.25 and lands at (-256, 256).
Vec2 LetterDraw::GetPosInRect(float xpercent, float ypercent) const {
  return Vec2(xpercent - 0.5f, 0.5f - ypercent) * size_;
}

Routine LetterDraw::StarBlinkShow() {
  // Also drops the narrow line that DrawMiddle left in the round before.
  DrawGrphic->InitDate(module_->WriteLineWigth, kCapVertices, module_->GetLetterColor());
  object->SetActive(true);
  for (LetterStar* star : StarGoList) {
    star->BackState();
    // Must follow BackState, which sets a star that has burst before to full size.
    star->object->SetLocalScale(0);
    Tween::Scale(star->object, 1, 0.3f).With(Ease::OutElastic);
    co_await Seconds(0.2);
  }
}

void LetterDraw::Reset() {
  _writeOnce = true;
  InitDraw();
}

void LetterDraw::ClearDraw() { DrawGrphic->ClearImage(); }

void LetterDraw::DrawMiddle() {
  // InitDate starts an empty line, so the child's track is gone before the road is added.
  DrawGrphic->InitDate(kMiddle * module_->WriteLineWigth, kCapVertices, DrawGrphic->color);
  for (const Vec2 point : Road()) DrawGrphic->add(point);
}

// The last road point may lie beyond the stroke's end, where its last star is.
LetterDraw::Points LetterDraw::Road() const {
  Points road;
  for (size_t i = 0; i + 1 < _colliderList.size(); ++i)
    road.push_back(_colliderList[i]->LocalPosition());
  road.push_back(StarGoList.back()->object->LocalPosition());
  return road;
}

void LetterDraw::ListAnswers(Answers& answers) const {
  if (_isFinish) return;
  Points road;
  // Uses the markers and not Road(), since CheckRoadPoint measures to the last marker even where
  // the line is drawn only to the last star.
  for (const SceneObject* marker : _colliderList) road.push_back(marker->LocalPosition());
  answers.Stroke(object, road);
  road.resize(road.size() / 2);
  // A road of one point has no first half.
  if (!road.empty()) answers.Stroke(object, road, false);
}

// It watches the fingers itself, so it must overlook the touches that are meant for the pause
// panel. Once a stroke is on its way, no other finger can spoil it.
void LetterDraw::OnUpdate() {
  if (_isFinish || module_->CanotDraw || Now().scale == 0) return;
  if (!firstBlink.Running()) firstBlink = StartRoutine(Blink());

  const Input& input = Service<Input>();
  const Touch* writer = _currentRoadPoint > 0 ? input.TouchOf(writer_) : nullptr;
  const Touch& finger = writer ? *writer : input.Latest();
  writer_ = finger.event.finger;
  // A new press counts at once; a finger still down from the last stroke has to lift first.
  if (finger.wentDown) module_->HasUpAndClick = true;
  // The place of the lift is followed too, as it may be what finishes the stroke. Only if it
  // doesn't is the lift a slip.
  if (module_->HasUpAndClick && (finger.isDown || finger.wentUp)) Follow(GetPos(finger.event));
  if (!finger.isDown) module_->HasUpAndClick = true;
  if (finger.wentUp && !_isFinish) Slip();
}

// All points within reach are passed at once, or a quick finger would outrun slow frames.
void LetterDraw::Follow(Vec2 finger) {
  do {
    ChackStarPoint(finger);
    // With points at 0, 40 and 80 on a line, a radius of 60 and the finger at 30, all three are
    // passed in one frame. The loop must end when the stroke is finished, because the road counter
    // is then past the last marker; after a slip the counter is 0, which ends it too.
    CheckRoadPoint(finger);
  } while (!_isFinish && _currentRoadPoint > 0 &&
           InRange(DistanceOf(_colliderList[_currentRoadPoint], finger)));
  if (_currentRoadPoint >= 1) DrawTrackImage(finger);
  if (_isFinish) StartRoutine(RunOut(finger));
}

// A stroke is finished before the finger has reached its end; the paint runs on to it.
Routine LetterDraw::RunOut(Vec2 finger) {
  const Vec2 end = StarGoList.back()->object->LocalPosition();
  co_await Over(kRunOutSeconds, [&](float share) { DrawGrphic->add(Lerp(finger, end, share)); });
}

Vec2 LetterDraw::GetPos(const PointerEvent& finger) const {
  // Finger and markers can be compared only because this object shares the picture's centre and
  // scale. Without a local point, the centre stands in.
  return finger.LocalPoint(*module_->WordImage->object).value_or(Vec2(0));
}

// The reach hangs on the road counter even when the distance is to a star: it is Radius on the
// way, and kNear once only the last road point is left.
bool LetterDraw::InRange(float distance) const {
  return distance < (_currentRoadPoint + 1 == _colliderList.size() ? kNear : Radius);
}

// A finger that begins beside the first star pops it by moving on.
void LetterDraw::ChackStarPoint(Vec2 finger) {
  if (_currentStarPoint >= StarGoList.size()) return;
  LetterStar* star = StarGoList[_currentStarPoint];
  const float distance = DistanceOf(star->object, finger);
  // With a radius of 60, a finger at 80 pops nothing, but 80 is kept in oldDis, and moving on to
  // 85 pops the first star. From 120 to 130 nothing happens, since oldDis stayed at kFar.
  if (InRange(distance) || (_currentStarPoint == 0 && distance > oldDis)) {
    star->StarBomb();
    ++_currentStarPoint;
  }
  oldDis = distance < kNear ? distance : kFar;
}

void LetterDraw::CheckRoadPoint(Vec2 finger) {
  const float distance = DistanceOf(_colliderList[_currentRoadPoint], finger);
  if (InRange(distance)) {
    if (++_currentRoadPoint == _colliderList.size()) FinishDraw();
  } else if (distance > ResetDistance) {
    Slip();
  }
}

void LetterDraw::DrawTrackImage(Vec2 finger) {
  const std::vector<Vec2>& track = DrawGrphic->points.Points;
  // The spacing also keeps coinciding points out of the track, which would have no direction to
  // take a side from.
  if (track.empty() || glm::distance(track.back(), finger) > kTrackStep) DrawGrphic->add(finger);
}

void LetterDraw::Slip() {
  _writeOnce = false;
  InitDraw();
}

void LetterDraw::InitDraw() {
  ClearDraw();
  // Needs the old star counter, so the counters are cleared only afterwards.
  for (size_t i = 0; i < _currentStarPoint; ++i) {
    StarGoList[i]->BackState();
    StarGoList[i]->object->MoveToFirst();
  }
  _currentRoadPoint = _currentStarPoint = 0;
  oldDis = kFar;
  _isFinish = module_->CanotDraw = false;
}

void LetterDraw::FinishDraw() {
  module_->HasUpAndClick = false;
  _isFinish = module_->CanotDraw = true;
  // The blinking and the scale tweens have to stop first, or they would make the hidden stars
  // visible again.
  firstBlink.Stop();
  AudioManager::S().PlayAudioClip("PutDown", 0.2f);
  for (LetterStar* star : StarGoList) {
    Tween::KillAll(star->object, Tween::Property::Scale);
    star->object->SetLocalScale(0);
  }
}

// The first star grows; from then on the one to reach next pulses, above the track.
Routine LetterDraw::Blink() {
  SceneObject* target = StarGoList.front()->object;
  co_await Over(0.3f, [target](float share) { target->SetLocalScale(1 + 0.5f * Swell(share, 2)); });

  size_t index = 0;
  // The growth ends at 1.5, and half a second into the pulse its scale is 1.4 + 0.1 as well, so
  // the star doesn't jump.
  for (float seconds = 0.5f;; co_await NextFrame()) {
    // True once after each change of the counter, also when a slip takes it back to 0. When no
    // star is left, the last target is kept.
    if (std::exchange(index, _currentStarPoint) != _currentStarPoint) {
      target->SetLocalScale(1);
      if (index < StarGoList.size()) target = StarGoList[index]->object;
      target->MoveToLast();
      seconds = 0;
    }
    seconds += Now().delta;
    target->SetLocalScale(1.4f + 0.1f * Swell(seconds, 1));
  }
}

}  // namespace nimbra
