/*
 * Steps through a list of scene objects like the pages of a flip book and reports a move in or out
 * through BG_Move. Each update first flips to the next page while `play` is set, then advances the
 * move towards the state that IsStartPlay asks for. Playing goes on during the move out and ends
 * when that move is complete, which also hides the pages.
 */
#include "nimbra/teacher/camera/UISequenceFrame.h"

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/ui/Input.h"

namespace nimbra {

void UISequenceFrame::Describe(Fields& fields) {
  fields("FrameObject", FrameObject)("FrameInterval", FrameInterval);
  fields("IngoreTimeScale", IngoreTimeScale)("IsStartPlay", IsStartPlay)("play", play);
  fields("BG_Move", BG_Move)("moveTime", moveTime);
}

void UISequenceFrame::OnCreate() {
  // For trying one out at a keyboard.
  Service<Input>().typed.Add(this, [this](const std::string& key) {
    if (IsLive() && (key == "0" || key == "9")) IsStartPlay = key == "0";
  });
}

void UISequenceFrame::Reset() {
  currentFrame_ = 0;
  currentTime_ = 0;
  if (play) ShowOnly(0);
}

void UISequenceFrame::OnUpdate() {
  if (play) Flip();
  if (IsStartPlay) play = true;
  Move();
}

void UISequenceFrame::Flip() {
  // When the time scale is ignored, each update counts as 0.033 s, whatever its real length.
  currentTime_ += IngoreTimeScale ? 0.033f : Now().delta;
  if (currentTime_ <= FrameInterval) return;
  // The overshoot is dropped, so a long update still advances by one page.
  currentTime_ = 0;
  if (++currentFrame_ >= std::ssize(FrameObject)) currentFrame_ = 0;
  ShowOnly(currentFrame_);
}

void UISequenceFrame::Move() {
  if (IsStartPlay == movedIn_) {
    // A move that was called off snaps back.
    if (std::exchange(recordMoveTime_, 0) != 0) BG_Move(movedIn_);
    return;
  }
  // With a moveTime of 0 this is false at once, so the division below is not reached.
  if (recordMoveTime_ < moveTime) {
    const float share = recordMoveTime_ / moveTime;
    BG_Move(IsStartPlay ? share : 1 - share);
    recordMoveTime_ += Now().delta;
    return;
  }
  recordMoveTime_ = 0;
  play = movedIn_ = IsStartPlay;
  BG_Move(movedIn_);
  if (!movedIn_) ShowOnly(-1);
}

void UISequenceFrame::ShowOnly(int frame) {
  for (int i = 0; i < std::ssize(FrameObject); ++i) {
    if (FrameObject[i]) FrameObject[i]->SetActive(i == frame);
  }
}

}  // namespace nimbra
