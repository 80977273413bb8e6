#pragma once

#include "nimbra/video/older/CardsInteraction.h"

namespace nimbra {

// The child drags the missing letters into a word.
class SpellInteraction : public CardsInteraction {
 public:
  SpellInteraction() : CardsInteraction("SpellSubject") {}
  void Describe(Fields& fields) override;

 private:
  bool Init() override;
  Routine HintFinish() override;
  void Tried(const ExerciseCard& card, const Slot& slot) override;
  void Done() override;
  void TimeUp() override;

  std::vector<int> MissingLetters() const;
  void LayOutWord();
  static void Open(Slot& slot, bool open);

  Ref<Image> WordImage;
  Ref<SceneObject> CardContent, SpellCardContent;  // of the slots, and of the cards
};

}  // namespace nimbra
