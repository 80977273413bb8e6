#pragma once

#include "nimbra/Engine.h"

namespace engine {
class RawImage;
class Text;
}  // namespace engine

namespace nimbra {

// One book of `BookSelectingUI`: its cover and its title.
class BookSelectingItem final : public Component {
 public:
  static constexpr float kFlightSeconds = 0.6f;
  static constexpr float kTitleSeconds = 0.65f;

  void Describe(Fields& fields) override;

  Ref<SceneObject> BookCoverGO, BookTitleGO;

  void InitItem(int index, Callback<int> onBookClick);
  void Shrink(float share);  // to so much of its room in the row
  void SetCoverAndTitle(int coverPage);
  void DropCover();  // lets its picture go

  void BookCoverTweenIn(bool read);
  void Hop();
  void TweenTitle(float share, bool chosen);  // the chosen one swells, another fades
  void BookTweenIn();                         // flies out

 private:
  Ref<RawImage> BookCover;
  Ref<Text> BookTitle;
  Ref<SceneObject> FirstPos, SecondPos;  // neighbours' titles take turns, so as not to overlap
  Ref<SceneObject> ReadMark;
  Refs<SceneObject> Dyes;  // other colours of the cover; neighbours differ

  Vec3 _titlePos{0}, _coverPos{0};
};

}  // namespace nimbra
