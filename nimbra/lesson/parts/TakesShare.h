#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// For the page of a module's screen: it keeps its shape, and is as large as that share of the
// module's area allows.
//
//   <Object name="Content" anchor="0.5,0.52" size="1100,900"><TakesShare Width="0.82"
//   Height="0.84"/>
class TakesShare final : public Component {
 public:
  void Describe(Fields& fields) override;

  float Width = 1, Height = 1;
  bool OffsetRight = false;  // the further the wider the screen is

 private:
  void OnCreate() override;
};

}  // namespace nimbra
