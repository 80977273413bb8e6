#pragma once

#include <string>

#include "nimbra/Engine.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace nimbra {

// The label of one part of a word, as wide as its letters need. Screens use it as the part
// `LessonModule.Parts.PhonicsText`.
class PhonicsText final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<Text> text;
  Ref<Image> image;  // its background
  float Gap = 80;    // beside the letters, both sides together

  float SetText(const std::string& letters);  // gives its new width
};

}  // namespace nimbra
