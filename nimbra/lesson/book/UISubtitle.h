#pragma once

#include <string>
#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/framework/Palette.h"

namespace engine {
class Text;
}

namespace nimbra {

class WordMarker;

// Who reads after the count-down: the teacher in blue, the child in yellow.
enum class E_Sub_CDMode { None, Blue, Red };

// The line that is being read. It knows how far the reading has come, and colours its words.
class UISubtitle : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<Text> LineText;
  Ref<WordMarker> Marker;  // paints over what is said; there may be none

  virtual void SetText(const std::string& text, E_Sub_CDMode cdMode = E_Sub_CDMode::None);
  void SetDefaultText(const std::string& text, E_Sub_CDMode cdMode);  // in the label's own colour
  void Reset() { SetText(""); }
  void SetBestFit(bool bestFit);

  // --- Reading along ---

  virtual void UpdateSubtitle(float percent, bool readTurnColor);
  // Goes through the line in that time, unless a new line or `StopKaraoke` comes first.
  void StartKaraoke(float seconds, bool readTurnColor);
  void StopKaraoke();
  void MarkWords(float seconds);  // only that: the line has no position meanwhile

  // --- Colours; `details` is the evaluator's "word:score,…" ---

  void SetColor(const std::string& details);
  void ContinueSetColor(const std::string& details);  // the child still speaks: nothing is red
  float ShareRead = 0;  // by the child: up to the last word that has passed, in the end all of it
  // `line` in light grey, and `word`, which is in lower case, in black.
  void HighLightWord(const std::string& line, const std::string& word);
  // Also its plural; inside other words only if it stands nowhere by itself.
  void SetWhichWordColor(const std::string& word, const std::string& color);
  // Where `word` stands in `text`, in characters, from `start` on.
  static std::vector<size_t> GetIndex(const std::string& text, const std::string& word,
                                      size_t start = 0);

 protected:
  std::string _fillColor = COLOR_CONST_STRING::Blue;
  int _strIndex = 0;      // characters read
  bool _updated = false;  // the last `UpdateSubtitle` has moved it

 private:
  void OnCreate() override;
  std::string Piece(size_t from, size_t to = std::u32string::npos) const;
  std::string Unread(const std::string& text) const;
  void ColorByScores(const std::string& details, bool isFinal);

  std::u32string _currentText;
  bool isColored_ = false;  // the line, by reading or scores
  std::string _bgColor = COLOR_CONST_STRING::Grey;
  RoutineHandle karaoke_;
};

}  // namespace nimbra
