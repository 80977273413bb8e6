#include "nimbra/video/overlay/NewReadInteraction.h"

#include <algorithm>

#include "engine/core/Fields.h"
#include "engine/media/AudioSource.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Const.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {
namespace {

constexpr float kNarrowestPlate = 640, kWidestPlate = 1100;

}  // namespace

void NewReadInteraction::Describe(Fields& fields) {
  NewVideoInteractionBase::Describe(fields);
  fields("patience", patience)("WordText", WordText)("WordPlate", WordPlate);
  fields("RightImage", RightImage)("RightAudioSource", RightAudioSource);
}

void NewReadInteraction::Init() {
  // The last reading may still be listened to. If it has timed out, its score may yet come: the
  // recorder is prepared for that, unless it is told to cancel.
  RecordManager& recorder = RecordManager::S();
  if (recorder.CurrentState() != RecordManager::State::Idle) recorder.CancelRecord();
  RightImage->SetActive(false);
  Write(interactionInfo->InteractionReadText);
  BeginRecord(
      interactionInfo->InteractionReadText, [this](float score) { OnRequestReturn(score); },
      interactionInfo->InteractionEndTime - interactionInfo->InteractionTime);
}

// A longer line widens its plate before its letters shrink.
void NewReadInteraction::Write(const std::string& line) {
  WordText->SetText(line);
  const float margins = WordPlate->Size().x - WordText->object->Size().x;
  const float width = WordText->PreferredWidth() + margins + 1;
  WordPlate->SetWidth(std::clamp(width, kNarrowestPlate, kWidestPlate));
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
