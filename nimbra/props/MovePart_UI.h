#pragma once

#include <optional>
#include <vector>

#include "nimbra/Engine.h"

namespace engine {
class Graphic;
class Text;
}  // namespace engine

namespace nimbra {

// A part that its owner moves between markers and recolours, by a progress from 0 to 1.
//
//   co_await Car->ComeIn(1);
class MovePart_UI : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> Rect;  // what moves, if anything; the markers share its parent
  Ref<SceneObject> StartPos, EndPos, OutPos;
  Refs<Graphic> TheImage;
  Color StartColor = kWhite.WithAlpha(0);
  Color EndColor = kWhite;
  Refs<Text> TheText;  // they keep their hue, and take only the alpha of these:
  Color Start_TextColor = kWhite.WithAlpha(0);
  Color End_TextColor = kWhite;
  Refs<SceneObject> Rotate;  // turned by `Angle` at each `SetProgress`
  float Angle = 0;

  void SetProgress(float pro, bool isPrev = false);  // start to end; `isPrev` moves the other way
  void SetOutProgress(float pro);                    // end to out; the texts fade again
  void SetLoopProgress(float pro);                   // start to out
  Routine ComeIn(float seconds);                     // all of `SetProgress`, evenly
  Routine GoOut(float seconds);                      // … and of `SetOutProgress`
  // Its markers have moved. It starts at the first; once something else has moved it, it stays.
  void Follow();

 private:
  struct Placement {
    Ref<SceneObject> from, to;
    float progress = 0;
    Vec2 at{0};
  };

  void OnCreate() override;
  void Place(const Ref<SceneObject>& from, const Ref<SceneObject>& to, float pro);
  void FadeTexts(float pro);

  std::optional<Placement> last_;
};

}  // namespace nimbra
