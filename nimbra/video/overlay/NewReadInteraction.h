#pragma once

#include <limits>

#include "nimbra/video/overlay/NewVideoInteractionBase.h"

namespace nimbra {

// The child reads a text aloud. It ends with her score, not with its time.
class NewReadInteraction : public NewVideoInteractionBase {
 public:
  NewReadInteraction() : NewVideoInteractionBase("VideoReadSubject", 0) {}
  void Describe(Fields& fields) override;
  bool Listens() const override { return object->IsActive(); }  // … or shows what it has heard

  // So many seconds of video after its end it gives up waiting for a score.
  float patience = std::numeric_limits<float>::infinity();

 private:
  void Init() override;
  float EndTime() const override { return interactionInfo->InteractionEndTime + patience; }
  void RunOutOfTime() override;
  void Write(const std::string& line);
  void OnRequestReturn(float score);

  Ref<Text> WordText;
  Ref<SceneObject> WordPlate, RightImage;
  Ref<AudioSource> RightAudioSource;
};

}  // namespace nimbra
