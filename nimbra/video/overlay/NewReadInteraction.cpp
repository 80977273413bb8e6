#include "nimbra/video/overlay/NewReadInteraction.h"

#include "engine/core/Fields.h"
#include "engine/media/AudioSource.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Const.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {

void NewReadInteraction::Describe(Fields& fields) {
  NewVideoInteractionBase::Describe(fields);
  fields("patience", patience)("WordText", WordText)("RightImage", RightImage);
  fields("RightAudioSource", RightAudioSource);
}

void NewReadInteraction::Init() {
  // The last reading may still be listened to. If it has timed out, its score may yet come: the
  // recorder is prepared for that, unless it is told to cancel.
  RecordManager& recorder = RecordManager::S();
  if (recorder.CurrentState() != RecordManager::State::Idle) recorder.CancelRecord();
  RightImage->SetActive(false);
  WordText->SetText(interactionInfo->InteractionReadText);
  BeginRecord(
      interactionInfo->InteractionReadText, [this](float score) { OnRequestReturn(score); },
      interactionInfo->InteractionEndTime - interactionInfo->InteractionTime);
}

void NewReadInteraction::OnRequestReturn(float score) {
  const bool right = score >= Const::S().RIGHT_SCORE;
  // It has waited long enough: the host still hears how she read, but nothing is paid any more.
  if (InteractionIsEnd) return Report(right ? kRight : kMissed);
  if (right) {
    FlyStar(3);
    if (object->IsShown()) RightAudioSource->Play();
    RightImage->SetActive(true);
    InteractionTimeIsUp(2);
    Report(kRight);
  } else {
    RunOutOfTime();
  }
  JumpToEndTime();
}

void NewReadInteraction::RunOutOfTime() {
  FlyStar(2);
  NewVideoInteractionBase::RunOutOfTime();
}

}  // namespace nimbra
