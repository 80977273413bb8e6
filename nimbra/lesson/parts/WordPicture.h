#pragma once

#include <memory>
#include <string>
#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/schema/Messages.h"

namespace engine {
class Graphic;
class RawImage;
class Skeleton;
class SkeletonView;
}  // namespace engine

namespace nimbra {

// Shows one word of the running lesson: as a still picture, or as its animation before that
// animation's background. Screens use it as the part `LessonModule.Parts.WordPicture`.
//
//   picture->Show(word);        // stands on its first frame
//   co_await picture->Play();   // over at once for a still picture
class WordPicture : public Component {
 public:
  enum class Kind { Cartoon, Line, Choose, Live };  // of the still picture
  enum class Shape { Rectangular, Square };         // of the animation

  void Describe(Fields& fields) override;

  Ref<RawImage> Picture;
  Ref<SkeletonView> Animation;
  Refs<Graphic> Corners;
  Kind kind = Kind::Cartoon;
  Shape shape = Shape::Rectangular;
  float drawnWidth = 0;  // of the animation in its own units; 0 is the usual one of its shape
  bool sounds = false;   // the animation's "sound" events play the word's sound

  // The animation, held on its first frame; the still picture when the word has none that works.
  void Show(int word);
  void ShowStill(int word);
  // A record from elsewhere, such as a word to review. It must last as long as it is shown.
  void Show(const Lecture::Word& word);
  void ShowStill(const Lecture::Word& word);
  void Clear();  // shows nothing, and lets the textures go

  int Word() const { return word_; }  // -1 when it shows nothing, or a record
  bool IsAnimated() const;

  // From the first frame. Hiding the picture ends these.
  Completion Play();
  void Loop();
  void Hold();  // as it stands

  // Call it before a card tilts whose animation is over: a tilted mask costs a texture as large as
  // the screen, so it goes without one if nothing reaches beyond its edges.
  void PrepareToTilt();

  // Outlasts a change of word. It dyes the corners too, so dye the card below alike.
  void SetColor(Color color);

 private:
  void OnCreate() override;
  void OnLayout() override { FitAnimation(); }
  void Put(const std::string& pictureUrl, std::shared_ptr<Skeleton> skeleton = nullptr);
  Completion Start(bool loop);
  void FitAnimation();
  void SetMasked(bool masked);

  int word_ = -1;
  const Lecture::Word* record_ = nullptr;
};

}  // namespace nimbra
