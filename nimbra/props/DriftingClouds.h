#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// Lets its children drift sideways while it is enabled. One that has wholly left its rectangle
// comes in again on the other side.
//
//   <DriftingClouds name="Sky" anchor="fill" Speeds="-15; -35">…</DriftingClouds>
class DriftingClouds final : public Component {
 public:
  void Describe(Fields& fields) override;

  // Units a second for each child, negative to the left; the last holds for all further ones.
  std::vector<float> Speeds{-30};

 private:
  void OnUpdate() override;
};

}  // namespace nimbra
