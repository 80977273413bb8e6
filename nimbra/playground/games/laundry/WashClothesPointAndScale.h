#pragma once

#include <vector>

#include "engine/core/Fields.h"
#include "nimbra/Engine.h"

namespace nimbra {

// The places and scales at which a scene is shown, as if a camera moved over it.
class WashClothesPointAndScale final : public Component {
 public:
  void Describe(Fields& fields) override {
    fields("TheData", TheData)("RecordMessage", RecordMessage);
    fields("SetMessage", SetMessage)("SetMessageIndex", SetMessageIndex);
  }

  std::vector<Vec3> TheData;  // x, y and the scale

  Vec3 Shot() const { return {object->AnchoredPosition(), object->LocalScale().x}; }
  void Show(Vec3 shot) {
    object->SetAnchoredPosition(shot);
    object->SetLocalScale(shot.z);
  }

  // For whoever lays the scene out: each acts once, in the next frame.
  bool RecordMessage = false;  // adds the present shot
  bool SetMessage = false;     // shows shot `SetMessageIndex`
  int SetMessageIndex = 0;

 private:
  void OnUpdate() override {
    if (std::exchange(RecordMessage, false)) TheData.push_back(Shot());
    if (std::exchange(SetMessage, false)) Show(TheData.at(SetMessageIndex));
  }
};

}  // namespace nimbra
