#pragma once

#include "nimbra/lesson/book/UISubtitle.h"

namespace engine {
class Image;
}

namespace nimbra {

// The line under a book's picture: dots count down to it, and a hand follows the reading. Hand and
// dots lie in an object with the rectangle of the line's label; the hand is drawn for letters of
// the label's own size.
class UISubtitleWithHand final : public UISubtitle {
 public:
  void Describe(Fields& fields) override;

  Refs<Image> CDDots;
  Ref<SceneObject> DotsRoot;
  Ref<SceneObject> HandTrans;
  Ref<Text> DownText;  // a cover's author and illustrator

  void SetShowDots(bool show);  // whether hand and dots are used at all
  void SetText(const std::string& text, E_Sub_CDMode cdMode = E_Sub_CDMode::None) override;
  // `bookIndex` is 0 for the lesson's own book.
  void SetText_Cover(const std::string& text, int bookIndex, E_Sub_CDMode cdMode);
  void SetText_Content(const std::string& text, E_Sub_CDMode cdMode);
  void UpdateSubtitle(float percent, bool readTurnColor) override;

  Vec3 GetCharPos(int i) const;  // of its upper left corner
  Vec3 GetLineHeight() const;

 private:
  Routine CountDown(Color lit);
  void EndCountDown();
  void PointAt(Vec3 character);
  void PlaceDownText(const std::string& text, Color color, float height);

  bool ShowDots = false;
  RoutineHandle countDown_;
};

}  // namespace nimbra
