#pragma once

#include <string>
#include <vector>

#include "nimbra/games/sentence/AroundWord.h"

namespace nimbra {

// Lays a line out on its rectangle's width: for each word a slot, and on it a piece.
class CreatWord final : public Component {
 public:
  void Describe(Fields& fields) override;

  // Up to the first full stop, which that of "Mr.", "a.m." or "9.30" isn't. Two spaces in a row
  // part an empty word.
  static std::vector<std::string> WordsOf(const std::string& sentence);

  // Replaces the line before. Gives the pieces that have a word, in order; a dash between words is
  // one only if there is nothing else.
  Refs<AroundWord> ShowSentence(const std::string& sentence);
  float ShownScale() const { return shownScale_; }  // 1, or less for a long sentence
  Vec3 TopOfPlate() const;                          // in the world

 private:
  struct Line {
    std::vector<AroundWord*> pieces;
    float length = 0;
  };

  AroundWord* DealWordText(const std::string& word);
  float RoomOf(const AroundWord& piece) const;
  std::vector<Line> Wrap(float width) const;
  void Place(const Line& line, float x, float y);

  Ref<SceneObject> StartPo;  // the left end of the first of three lines
  int LinesAtFullSize = 3;   // a longer sentence is made smaller
  Ref<Text> WordTextPrefab;  // hidden models of a slot and of a piece
  Ref<AroundWord> PiecePrefab;
  Ref<SceneObject> Plate;  // grows with the lines
  float space = 60;
  float LineHeight = 110;
  float MinWordSize = 100;
  float LayoutScale = AroundWord::kRestScale;  // the share of its width that a word takes
  bool KeepsEmptyWords = false;                // as gaps

  std::optional<Vec3> fullScale_;
  float shownScale_ = 1;
  Refs<AroundWord> MovingText;
};

}  // namespace nimbra
