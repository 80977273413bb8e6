#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Decoration.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/props/JustClickBase.h"

namespace nimbra {

class BookFigures;

// A page's picture on the wall, with a plate for its word and a tick. `Index` is the page.
class GalleryFrame final : public JustClickBase {
 public:
  void Describe(Fields& fields) override;

  // In any of its frames. Once it has its height, it shows the part of the page around that place,
  // or its middle; if figures act there, the part that they and the place need, and is as wide. A
  // picture that is no page's shape gives the frame its own.
  void Show(int page, std::shared_ptr<Texture> picture, std::string word,
            std::optional<Vec2> place);
  void SetHeight(float height);
  void Enliven(BookFigures& figures);  // the page's figures act in its picture, if they can
  void ShowWord(Color color = kWhite);
  void MarkFound(Color color = kWhite);  // its word, the tick, and flowers on its frame
  bool IsFound() const { return found_; }
  void CanPlay(bool isCanPlay) { CanClick = isCanPlay; }
  void SetColor(Color color);  // of frame and picture; a transparent one makes them pale

  // What a tap looks like. A pop is not cut short by the next.
  void Pop(float hold = 0);
  void Swell();
  // To point at it. Unlike one that grows, it needs no picture of twice the size.
  void Hop();

 private:
  // As it grows it leans away from the edge of the hall, which would cut it off.
  void OnLateUpdate() override;

  Rect PartAround(Vec2 place, Vec2 page) const;
  Routine Popping(float hold);

  std::vector<std::shared_ptr<Sprite>> Sprites;
  Ref<Image> Frame;  // holds the picture
  Ref<RawImage> Picture;
  Ref<Text> Word;  // on its plate
  Decoration<SceneObject> Tick;
  Decoration<SceneObject> Light;
  Decoration<SceneObject> Flowers;
  Decoration<SceneObject> Figures;  // lies over the picture
  Decoration<Image> Veil;           // over both
  Ref<SkeletonView> actors_;
  float width_ = 0;            // as it is drawn
  std::optional<Vec2> place_;  // of what the word names
  std::optional<Rect> acted_;  // the part of the page that its figures need
  RoutineHandle tapped_;
  bool found_ = false;
};

}  // namespace nimbra
