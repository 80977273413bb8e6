#pragma once

#include <array>
#include <memory>

#include "nimbra/Engine.h"
#include "nimbra/schema/Messages.h"

namespace engine {
class RawImage;
class Text;
class Texture;
class VideoPlayer;
}  // namespace engine

namespace nimbra {

// A word, its picture, and two short videos of a mouth that says it: from the front, then from the
// side. Modules use it as the part `<LessonModule.Parts.MouthShapePanel>`.
class MouthShapePanel : public Component {
 public:
  void Describe(Fields& fields) override;

  void ScaleContent();
  // Prepares both videos, also while it is hidden. False when the word lacks one of them.
  bool SetMouthShape(const Lecture::Word& word, const Lecture::Lesson& lesson);
  // Plays both, once it is shown; one that can't be had is passed over. Asked again meanwhile, it
  // only takes the new `action`.
  RoutineHandle PlayFront(Callback<> action = {});
  // For a story: it slides up, plays and slides down again, while `card` leaves upwards and comes
  // back to its parent's origin.
  Routine PlayInPlaceOf(Ref<SceneObject> card);
  // Videos take real time: a module passes its `PauseApp` and `ResumeApp` on.
  void Pause();
  void Resume();
  void GC();  // stops, and lets go of the videos

  void OnCreate() override;

 private:
  struct View {
    Ref<RawImage> place;
    Ref<VideoPlayer> player;
    std::shared_ptr<Texture> still;  // while its video does not play
  };

  void Rewind();
  static void TintCard(const View& view, Color color);
  Routine PlayBoth();
  Routine PlayVideo(View& view);

  Ref<Text> _wordText;
  Ref<RawImage> _wordTexture;
  std::array<View, 2> views_;
  Callback<> _vpLeftEnd;
  RoutineHandle playing_;
  bool paused_ = false;
  Ref<VideoPlayer> pausedPlayer_;
};

}  // namespace nimbra
