#pragma once

#include "nimbra/props/JustClickBase.h"

namespace engine {
class Text;
}

namespace nimbra {

class Pulse;
class TurningCard;
class WordPicture;

// One of the two cards of a word. Once it has been missed, its back says which word it is; a word
// that was found shows what it means.
class MemoryCard final : public JustClickBase {
 public:
  void Describe(Fields& fields) override;

  Ref<TurningCard> Card;
  Ref<MemoryCard> TheOtherCard;
  bool HasShow = false;  // the child has turned it up since the deal

  // Face up, with a fresh back, and closed to taps.
  void Deal(int word, bool asText);
  void PairWith(MemoryCard& other);
  void ShareTexturesOf(const MemoryCard& other);  // once both are dealt the same word
  float WordSize() const;                         // the largest in which its face holds the word
  void SetWordSize(float size);
  void Resect();  // blank and hidden
  void ShowSeenBack();
  void MarkFound();
  void SetBlink(bool blink);

 private:
  void OnCreate() override;
  void ShowMeaning();

  Ref<WordPicture> Picture;
  Ref<Text> FaceWord;
  float fullWordSize_ = 0;  // as its screen has it
  Ref<SceneObject> SeenBack;
  Ref<Text> BackWord;
  Ref<Pulse> Blink;
  Ref<WordPicture> Meaning;  // of a word that was found; its parent holds the name, too
  Ref<Text> MeaningWord;
  Ref<SceneObject> RightEffect;
};

}  // namespace nimbra
