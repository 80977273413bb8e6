#pragma once

#include "nimbra/challenge/windows/QuizItem.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace engine {
class RawImage;
class SkeletonView;
class Text;
}  // namespace engine

namespace nimbra {

class SoundVolume;

// A word or a line to read aloud, with its picture, which may be covered until the answer.
class ReadingWindow : public UUIAutoGenWindow {
 public:
  void Describe(Fields& fields) override;

  PlayCallBack OnPlayVoice;  // the play button works once for each card

  Routine ShowCard(bool first, QuizItem item, bool covered, bool showPlay);
  void ShowMic(bool on);
  void BeginRecord(Callback<> callback);  // for a recording that waits for the microphone button
  void HidePlay();
  void Show(std::optional<bool> right);  // none hides the mark
  Routine RotateShow();                  // turns the cover over

 protected:
  enum class Reads { Words, Pages };
  explicit ReadingWindow(Reads reads) : reads_(reads) {}

 private:
  void InitTemplate() override;
  void OnOpen() override;
  void OnPlayTapped();
  void Cover(bool covered);

  Reads reads_;
  Ref<SceneObject> card, HideImage, Bt_read, tip_reading, mic_bt;
  Ref<RawImage> picture;
  Ref<Text> RootText;
  Ref<SkeletonView> result_spine;
  Ref<SoundVolume> sound;
  Callback<> RecordCallBack;
  double playsUntil_ = 0;
};

}  // namespace nimbra
