#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/course/Answers.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/VideoSubtitle.h"

namespace engine {
class RawImage;
class VideoPlayer;
}  // namespace engine

namespace nimbra {

class UISubtitle;

// Plays the lesson's song, a video, between the start and the end sentence. Below it each word of
// the line lights up as it is sung, and friends dance, who jump when they are tapped.
class MTVWordModule : public LessonModule, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void StartLesson() override;
  void PauseApp() override { PauseMTV(); }
  void ResumeApp() override;

  void SetMTV(const std::string& index);  // a key of the lesson's videos
  void PlayMTV();
  void PauseMTV();
  void SpeedUpMTV();

  Decoration<SceneObject> Theatre;  // all that is seen only with the song
  Decoration<SceneObject> Holder;   // of the video; it is scaled to fit the module's area
  Decoration<SceneObject> Below;    // what lies at its lower edge; it has the same anchor
  Ref<RawImage> MTVvideoImage;
  Ref<VideoPlayer> MTVvideoPlayer;
  Ref<SceneObject> ProgressFillBar;
  Ref<UISubtitle> Lyrics;

 private:
  void OnInit() override;
  Routine Story() override;
  void FitTheatre();
  void ShowProgress();
  void ShowLyrics();

  Completion song_;
  VideoSubtitle lyrics_;
  const SubtitleInfo* line_ = nullptr;  // the one that was sung last
  std::u32string letters_;              // of that
};

}  // namespace nimbra
