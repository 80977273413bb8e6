#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// Puts tiles on one line, or on several centred ones, and shrinks them until they fit its
// rectangle. For each row: `Reset`, `AddChild` for every tile, `ReLayout`.
class FillWordLayOut final : public Component {
 public:
  enum class LayLine { OneLine, TwoLine, Auto };  // `Auto` places nothing
  enum class Alignment { UpperCenter, SecondLeft, MiddleUpper, MiddleCenter };

  void Describe(Fields& fields) override;

  int Left = 0, Right = 0, Top = 0;
  Vec2 Speacing{0};                                    // between tiles, and between lines
  Alignment ChildAlignment = Alignment::MiddleCenter;  // `MiddleUpper` hangs the lines from the top
  LayLine LineEnum = LayLine::OneLine;

  void Reset() { tiles_.clear(); }
  void AddChild(SceneObject* tile) { tiles_.push_back(tile); }
  // With `notMove` the tiles get their scale, but their places go to `PositionList`.
  void ReLayout(bool notMove = false);

  std::vector<Vec3> PositionList;
  float ItemScale() const { return _itemScale; }  // that the last layout gave every tile

 private:
  struct Line {
    std::vector<SceneObject*> tiles;
    float width = 0;  // unscaled, with the margins
  };

  std::vector<Line> Wrap(float widest) const;
  void ReLayOut_OneLine(bool notMove);
  void ReLayOut_TwoLine(bool notMove);
  void Place(const Line& line, float y, bool notMove);

  Refs<SceneObject> tiles_;
  float _itemScale = 1;
};

}  // namespace nimbra
