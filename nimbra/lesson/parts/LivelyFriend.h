#pragma once

#include <string>

#include "nimbra/Engine.h"

namespace nimbra {

// For a figure that keeps the child company: it makes a move now and then, and another for each
// star. What else it is told to play it finishes.
//
//   <LivelyFriend Hop="cheer" Joy="cheer" Every="5"/>
class LivelyFriend final : public Component {
 public:
  void Describe(Fields& fields) override;

  std::string Hop = "happy";
  std::string Joy = "dance";
  float Every = 7;  // seconds of rest

  void Cheer();  // unless it makes a move already

 private:
  void OnEnable() override;
  void OnUpdate() override;

  int stars_ = 0;  // of the lesson, when it last looked
  float rested_ = 0;
};

}  // namespace nimbra
