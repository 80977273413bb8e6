#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

class WordAnim;

// For a friend that shows how a word is spelt: it hops to below each letter or group that lights
// up, waits behind the word, and goes home when the word's plate does.
class LetterPointer final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<WordAnim> Word;
  float Scale = 1;  // on the word

 private:
  void OnCreate() override;
  void OnLateUpdate() override;
  void HopTo(int letter, int length);
  void GoHome();
  void Hop();
  Vec3 Goal() const;

  bool away_ = false;
  int letter_ = 0, length_ = 0;
  Vec2 home_{0};  // as its screen anchors it
  float homeScale_ = 1;
  Vec3 from_{0};  // where the present hop began
  float fromScale_ = 1;
  double start_ = -1;
};

}  // namespace nimbra
