#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Graphic.h"
#include "engine/ui/Alignment.h"
#include "engine/ui/layout/Measurable.h"

namespace engine {

class Paragraph;

// Shows UTF-8 text in its rectangle; what does not fit reaches beyond it. Between
// "<color=#RRGGBB[AA]>" and "</color>" the tag's colour replaces the label's, whose alpha still
// counts. Every measure is in the object's own units and right at any moment, drawn or not.
class Text : public Graphic, public Measurable {
 public:
  Text();
  ~Text() override;
  void Describe(Fields& fields) override;

  Alignment align;
  float outline = 0;  // the width of a rim around the letters
  Color outlineColor = kWhite;

  const std::string& GetText() const { return text_; }
  void SetText(std::string text);
  float FontSize() const { return fontSize_; }
  void SetFontSize(float size);
  void SetBold(bool bold);
  void SetWrap(bool wrap);  // at blanks, after hyphens, between Chinese characters
  void SetRichText(bool richText);

  // Best fit shrinks the text from `FontSize` until it fits its rectangle, down to `MinFontSize`.
  void SetBestFit(bool bestFit) { bestFit_ = bestFit; }
  float MinFontSize() const { return minFontSize_; }

  // At `FontSize`: the width without wrapping; the height when wrapped to the present width.
  float PreferredWidth() const;
  float PreferredHeight() const;
  Vec2 PreferredSize() const override { return {PreferredWidth(), PreferredHeight()}; }

  // As it is shown, after best fit.
  float ShownFontSize() const;
  Vec2 ShownSize() const;
  int LineCount() const;
  float LineHeight() const;  // the same for every line

  // Characters count from 0, without the tags. A cursor stands before its character, at the top of
  // the line; one more stands after the last, and indexes beyond the ends give the nearest.
  int CharacterCount() const;
  Vec2 CursorPosition(int index) const;
  int CursorNearest(Vec2 point) const;

  // Lifts some of its characters, by a share of the font size.
  struct Lift {
    int first = 0, count = 0;
    float height = 0;
  } lift;

  void BuildMesh(Mesh& mesh) override;

 private:
  struct Cache;
  struct Setting;

  template <class T>
  void Change(T& member, T value);
  const Paragraph& Shaped() const;
  Setting Typeset(float fontSize, float width) const;
  Setting Fit(Vec2 room) const;
  const Setting& Shown() const;
  Vec2 LineStart(int line) const;
  void AddGlyphs(Mesh& mesh, float rim) const;

  std::string text_;
  float fontSize_ = 48;
  float minFontSize_ = 10;
  float lineSpacing_ = 1;
  bool bold_ = false;
  bool wrap_ = true;
  bool bestFit_ = false;
  bool richText_ = true;
  std::unique_ptr<Cache> cache_;
};

}  // namespace engine
