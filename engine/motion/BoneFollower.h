#pragma once

#include <string>

#include "engine/core/Component.h"

namespace engine {

// Keeps its object, a child of a skeleton view's, on one of the bones: a word on a swinging sign.
class BoneFollower : public Component {
 public:
  void Describe(Fields& fields) override;

  std::string bone;
  bool turns = true;
  bool scales = false;

 private:
  void OnLateUpdate() override;
};

}  // namespace engine
