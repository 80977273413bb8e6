#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/core/Completion.h"
#include "engine/core/Component.h"
#include "engine/core/Math.h"

namespace engine {

class Texture;
class VideoPictures;
class VideoSound;
class VideoStream;
class Voice;

// Plays a video into a texture. Like sound it takes real time, and hiding its object stops it.
// Events and completions never come inside the call that causes them.
//
//   player.url = file;
//   picture.texture = player.Picture();
//   co_await player.Play();
//
// A video that can't be had gives a line in the log and `errorReceived`; whoever waits goes on, and
// playing it ends at once. A stream stands still while its next seconds are missing; when they
// stay away, it ends in the same way.
class VideoPlayer final : public Component {
 public:
  VideoPlayer();
  ~VideoPlayer() override;
  void Describe(Fields& fields) override;

  std::string url;  // a file, or an http(s) address, which is streamed
  // Gets the pictures, stretched to its size; players may share one. See `Picture`.
  std::shared_ptr<Texture> targetTexture;
  float speed = 1;  // 0..10
  float volume = 1;
  bool mute = false;
  bool loop = false;
  bool skipOnDrop = true;  // false: after a long frame it goes on where it was, not by the clock

  Event<> prepareCompleted;
  Event<> seekCompleted;
  Event<> loopPointReached;  // the end, also of each round of a loop
  Event<const std::string&> errorReceived;

  // Loads the video library in the background; else the first video's frame waits for that.
  static void LoadLibraryAhead();

  Completion Prepare();
  // Prepares if need be; goes on after a pause, and starts again after the end. Gives the end.
  Completion Play();
  void Pause();
  void Stop();  // closes the file; the last picture stays

  // The position is there at once, or as soon as the video is prepared; the picture follows when a
  // stream has brought it, and when it is decoded, for which no paced frame stands still. Of
  // several seeks under way the last completes.
  Completion SetTime(double seconds);
  Completion SetFrame(int frame);

  bool IsPrepared() const { return video_ != nullptr; }
  bool IsPlaying() const { return playing_ && video_; }
  double Time() const { return time_; }
  int Frame() const { return frame_; }  // from 0; -1 before the first is shown

  // 0 until it is prepared.
  int FrameCount() const;
  double FrameRate() const;
  double Length() const;
  glm::ivec2 Size() const;

  // The target texture, or else the player's own, which takes the video's size.
  std::shared_ptr<Texture> Picture();

 private:
  struct Position {
    double seconds = 0;
    int frame = 0;
  };

  void OnDisable() override { Stop(); }
  void Tick();
  void Open();
  void Close();
  void CancelWaits();
  void Fail(const std::string& why);
  Completion Seek(Position to);
  void GoTo(Position to);
  bool HasArrived();
  void Advance();
  void ReachEnd();
  void Show();
  void FeedVoice();

  std::string openUrl_;
  std::filesystem::path file_;
  std::unique_ptr<VideoStream> stream_;  // in place of the file
  std::shared_ptr<VideoPictures> video_;
  std::shared_ptr<Texture> ownTexture_;
  std::unique_ptr<VideoSound> sound_;
  std::unique_ptr<Voice> voice_;

  bool active_ = false;  // from `Prepare` to `Stop`
  bool failed_ = false;
  bool playing_ = false;
  bool soundEnded_ = false;
  bool hasJumped_ = false;  // and not yet gone on
  int driftedFrames_ = 0;   // in a row
  double time_ = 0;
  int frame_ = -1;
  Position seekingTo_;
  Completion prepared_, seek_, end_;
};

}  // namespace engine
