#pragma once

#include <memory>
#include <string>
#include <vector>

#include "nimbra/games/choice/PointRightPicModule.h"

namespace engine {
class Texture;
}  // namespace engine

namespace nimbra {

// The same game with letters. The screen's own letter pictures lie among the lesson's, and are all
// that lies beside a letter in both cases. Its entries are first those pictures, then the words.
class PointRightPicAlphabetModule final : public PointRightPicModule {
 public:
  void Describe(Fields& fields) override;

 private:
  void ListEntries() override;
  bool NextWord() override;
  std::vector<int> EntriesBeside(int asked) const override;
  bool AreAlike(int entry, int other) const override;
  bool SoundTheSame(int entry, int other) const override;
  int WordOf(int entry) const override;
  Shown ShownAs() const override;
  void ShowPicture(WordPicture& picture, int entry) const override;
  void Celebrate(WordPicture& found, float seconds) override;
  Routine LineUp(Ref<SceneObject> card, int word);
  void MakeRoomForRow();
  Routine ShowRow();

  std::vector<std::shared_ptr<Texture>> _optionTextures;
  std::vector<std::string> OptionLetters;  // what each of them shows

  Ref<WordPicture> Thing;   // that begins with the letter, on a card of its own
  Ref<SceneObject> Little;  // hidden; of its copies the row of the found letters is made

  std::vector<int> words_;
  std::vector<int> _bothUpperLower;  // entries
  Refs<WordPicture> row_;
  int linedUp_ = 0;
  RoutineHandle flight_;  // of the last one found
};

}  // namespace nimbra
