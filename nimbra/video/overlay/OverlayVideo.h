#pragma once

#include <optional>
#include <string>

#include "engine/io/Json.h"
#include "nimbra/lesson/parts/VideoSubtitle.h"
#include "nimbra/schema/Messages.h"
#include "nimbra/video/player/InteractiveVideo.h"

namespace nimbra {

// A video that runs on under its points. It has subtitles, and may have a header and a tail.
class OverlayVideo : public InteractiveVideo {
 public:
  void Describe(Fields& fields) override;

  // The address of a video's subtitles, which the lesson keeps among its "videos"; or empty.
  static std::string GetVideoSrt(const Lecture::Lesson& lesson, const Lecture::LectureVideo& video);

  void SetHeaderUrl(const std::string& url);
  void SetTailUrl(const std::string& url);
  void BeginPrepareHeaderTail();
  void BeginPrepare(const std::string& url, const std::string& srtUrl);

  void ShowControlPanel() override;
  virtual void Back() = 0;  // the bar's button

 protected:
  using InteractiveVideo::InteractiveVideo;

  void OnCreate() override;
  void OnUpdate() override;

  void ReadPoints(const Json& points);
  bool CanBePaused() const;  // not in a header, a tail or while the first frames play
  void SkipHeader();
  void LeaveTail();
  void ReportUnshownAndRewind();

  virtual void FirstPictureComes() {}
  virtual void VideoFinish() = 0;

 private:
  bool PlayTail();  // false without one
  void PrepareCompleted() final;
  void EndReached() final { StartRoutine(EndWithItsPoints()); }
  Routine EndWithItsPoints();
  void HeadPrepareCompleted();
  void HeadEndReached();
  bool IsPastOrHeldBefore(int frame) const;

  Ref<VideoPlayer> HeaderVideoPlayer, TailVideoPlayer;
  Ref<AudioSource> HeaderVideoSource;
  Ref<Text> SubtitleText;
  std::optional<VideoSubtitle> _videoSubtitle;
  bool IsPrepareCompleted = false;
  bool headerBegan_ = false;
};

}  // namespace nimbra
