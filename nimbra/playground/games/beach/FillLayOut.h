#pragma once

#include <span>
#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// Lays items out in its rectangle, at one and a half times their size: on one line, made smaller
// until they fit, and on two once they would be too small to read; or on as many lines as they
// need.
class FillLayOut final : public Component {
 public:
  enum class ChildAlignment { UpperLeft, UpperCenter, MiddleLeft, MiddleCenter };
  enum class LineControl { OneLine, TwoLine, Auto };  // `Auto` places nothing

  void Describe(Fields& fields) override;

  float LeftSpace = 0, RightSpace = 0, UpSpace = 0;
  Vec2 ItemSpace{0};  // between items, and between lines
  ChildAlignment Alignment = ChildAlignment::MiddleCenter;
  LineControl ControlLine = LineControl::OneLine;

  void RelayOut(const std::vector<SceneObject*>& items) const;

 private:
  using Line = std::span<SceneObject* const>;

  void OnOneLine(Line items) const;
  void OnTwoRows(Line items) const;
  void OnSeveralLines(Line items) const;
  float WidthOf(Line line, float scale) const;
  bool Fits(float width) const { return width + LeftSpace + RightSpace <= object->Size().x; }
  bool IsUpper() const { return Alignment <= ChildAlignment::UpperCenter; }
  void Place(Line line, float width, float y, float scale) const;
};

}  // namespace nimbra
