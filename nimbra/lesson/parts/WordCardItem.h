#pragma once

#include <string>

#include "nimbra/Engine.h"

namespace engine {
class Text;
}

namespace nimbra {

// A word that can be tapped on a page of a picture book.
struct WordCard {
  Vec2 Position{0};  // on a page of 1880 x 1200
  std::string FaceTracking;
  std::string Audio;
  std::string Word;
  std::string Illustration;  // the line that explains it
};

// The card that pops up for such a word: the part `LessonModule.Parts.WordCardItem`.
class WordCardItem : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<Text> Word;
  Ref<Text> Illustration;

  virtual Vec3 Offset() const;  // from the word's point on the page to the card's place
  virtual void SetWord(const std::string& word, const std::string& illustration);
};

// One that shows only the word, and is as wide as that needs.
class WordCardItemAutoScale : public WordCardItem {
 public:
  void Describe(Fields& fields) override;

  float offset = 150;  // the room beside the word, and above the card

  Vec3 Offset() const override;
  void SetWord(const std::string& word, const std::string& illustration) override;
};

}  // namespace nimbra
