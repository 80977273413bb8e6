#include "engine/media/VideoPlayer.h"

#include <thread>

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/draw/Texture.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/media/Mixer.h"
#include "engine/media/sound/Voice.h"
#include "engine/media/video/VideoPictures.h"
#include "engine/media/video/VideoSound.h"
#include "engine/media/video/VideoStream.h"

namespace engine {
namespace {

constexpr float kHighestSpeed = 10;
constexpr float kHighestSpeedHeard = 2;
constexpr double kLongestStepWithoutSkipping = 0.25;
constexpr double kMostDrift = 0.07;  // seconds between sound and picture, beyond a frame's length
constexpr int kLongestDrift = 3;     // frames: a long one counts only from the next one on
constexpr double kHair = 1e-5;       // the time is a sum of frames

struct LibraryLoader {
  std::thread thread{Libav::Get};

  ~LibraryLoader() { thread.join(); }
};

}  // namespace

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() { CancelWaits(); }

void VideoPlayer::Describe(Fields& fields) {
  fields("url", url)("speed", speed)("volume", volume)("mute", mute)("loop", loop);
  fields("skipOnDrop", skipOnDrop)("prepareCompleted", prepareCompleted);
  fields("seekCompleted", seekCompleted)("loopPointReached", loopPointReached);
  fields("errorReceived", errorReceived);
  fields.Operation("Play", [this] { Play(); }).Operation("Pause", [this] { Pause(); });
  fields.Operation("Stop", [this] { Stop(); });
}

// --- Preparing ---

void VideoPlayer::LoadLibraryAhead() { Service<LibraryLoader>(); }

Completion VideoPlayer::Prepare() {
  if (active_ && url == openUrl_ && !failed_) return prepared_;
  Stop();
  active_ = true;
  openUrl_ = url;
  if (url.starts_with("http://") || url.starts_with("https://")) {
    file_.clear();
    if (Av().IsUsable()) stream_ = std::make_unique<VideoStream>(url);
  } else {
    file_ = url.starts_with("file://") ? url.substr(std::size("file://") - 1) : url;
  }
  // Not one of the component's own hooks: a video is often prepared before it is shown.
  Stage::Current().At(Phase::Motion).Add(this, [this] { Tick(); });
  return prepared_ = Completion::Pending();
}

void VideoPlayer::Open() {
  if (stream_ && !stream_->IsOpen()) {
    if (const std::string why = stream_->Error(); !why.empty()) Fail(why);
    return;
  }
  video_ = stream_ ? VideoPictures::Open(stream_->Pictures(), WithoutQuery(openUrl_))
                   : VideoPictures::Open(file_);
  if (!video_) return Fail(stream_ || FileExists(file_) ? "it is broken" : "there is no such file");
  if (!seek_.Ended()) GoTo(seekingTo_);
  const Completion prepared = prepared_;
  prepareCompleted();
  prepared.Complete();
}

void VideoPlayer::Fail(const std::string& why) {
  failed_ = true;
  const Completion prepared = prepared_;
  const std::string message = "Can't play the video " + WithoutQuery(openUrl_) + ": " + why;
  Close();
  LogError(message);
  errorReceived(message);
  prepared.Complete();
}

void VideoPlayer::Stop() {
  if (!active_) return;
  Stage::Current().At(Phase::Motion).Remove(this);
  Close();
  CancelWaits();
  active_ = failed_ = playing_ = false;
  time_ = 0;
  frame_ = -1;
}

void VideoPlayer::Close() {
  voice_.reset();
  sound_.reset();
  video_.reset();
  stream_.reset();
}

void VideoPlayer::CancelWaits() {
  for (const Completion& waited : {prepared_, seek_, end_}) waited.Cancel();
}

// --- Playing ---

Completion VideoPlayer::Play() {
  if (!failed_ || url != openUrl_) Prepare();
  if (video_ && time_ >= Length() && seek_.Ended()) GoTo({});
  playing_ = true;
  if (end_.Ended()) end_ = Completion::Pending();
  return end_;
}

void VideoPlayer::Pause() {
  playing_ = false;
  voice_.reset();
}

Completion VideoPlayer::SetTime(double seconds) { return Seek({.seconds = seconds}); }

Completion VideoPlayer::SetFrame(int frame) { return Seek({.frame = frame}); }

Completion VideoPlayer::Seek(Position to) {
  if (!failed_ || url != openUrl_) Prepare();
  seekingTo_ = to;
  if (video_) GoTo(to);
  seek_.Cancel();
  return seek_ = Completion::Pending();
}

void VideoPlayer::GoTo(Position to) {
  const double time = to.seconds + to.frame / video_->rate;
  time_ = time > 0 ? std::min(time, Length()) : 0;
  hasJumped_ = true;
  voice_.reset();
  if (HasArrived()) Show();
}

bool VideoPlayer::HasArrived() {
  if (stream_ && !stream_->HasArrived(time_)) return false;
  return !video_ || !hasJumped_ || video_->HasArrived(video_->FrameAt(time_));
}

// One thing a frame, for any listener may stop or change the player.
void VideoPlayer::Tick() {
  const bool awaited = playing_ || !prepared_.Ended() || !seek_.Ended();
  if (stream_) stream_->Update(awaited);

  if (!prepared_.Ended()) {
    Open();
  } else if (!HasArrived()) {
    voice_.reset();
    const std::string why = stream_ ? stream_->Error() : "";
    if (awaited && !why.empty()) Fail(why);
  } else if (!seek_.Ended()) {
    if (video_) Show();
    Completion(seek_).Complete();
    seekCompleted();
  } else if (playing_ && failed_) {
    ReachEnd();
  } else if (playing_) {
    Advance();
  }
}

void VideoPlayer::Advance() {
  // The frame that has just ended, in which a class may have opened, was no part of the film: its
  // first word would be cut.
  double step = std::exchange(hasJumped_, false) ? 0 : Now().realDelta;
  if (!skipOnDrop) step = std::min(step, kLongestStepWithoutSkipping);
  if (frame_ >= 0) time_ += step * std::clamp(speed, 0.0f, kHighestSpeed);
  time_ = std::min(time_, Length());
  if (!HasArrived()) return;
  if (time_ < Length() - kHair) {
    if (video_->FrameAt(time_) != frame_) Show();
    FeedVoice();
  } else if (loop) {
    GoTo({});
    loopPointReached();
  } else {
    time_ = Length();
    Show();
    ReachEnd();
  }
}

void VideoPlayer::ReachEnd() {
  Pause();
  Completion(end_).Complete();
  loopPointReached();
}

void VideoPlayer::Show() {
  frame_ = video_->FrameAt(time_);
  const std::shared_ptr<Texture> texture = Picture();
  if (texture == ownTexture_) texture->Resize(video_->size);
  video_->Show(frame_, *texture);
}

void VideoPlayer::FeedVoice() {
  const bool silent = mute || Service<Mixer>().Mutes();
  if (silent || speed <= 0 || speed > kHighestSpeedHeard) return voice_.reset();
  // Sound that has drifted from the picture joins it anew. What ran dry in a long frame does so in
  // the next one, for only that counts it.
  if (voice_ && !soundEnded_) {
    const double queued = voice_->SecondsQueued();
    if (queued <= 0) return voice_.reset();
    const double drift = std::abs(sound_->Time() - queued - time_);
    const bool drifted = drift > kMostDrift + Now().realDelta * speed;
    driftedFrames_ = drifted ? driftedFrames_ + 1 : 0;
    if (driftedFrames_ == kLongestDrift) voice_.reset();
  }
  if (!voice_) {
    voice_ = Service<Mixer>().NewVoice(VideoSound::kRate, VideoSound::kChannels);
    if (!voice_) return;
    if (!sound_) {
      sound_ = std::make_unique<VideoSound>(stream_ ? stream_->Sound()
                                                    : Track::Open(file_, AVMEDIA_TYPE_AUDIO));
    }
    sound_->Seek(time_);
    soundEnded_ = false;
    driftedFrames_ = 0;
  }
  voice_->SetVolume(volume);
  voice_->SetSpeed(speed);
  while (sound_->Time() < time_ + Voice::kLeadSeconds) {
    const std::vector<float> samples = sound_->Read();
    soundEnded_ = samples.empty();  // for now: a stream may bring more
    if (soundEnded_) break;
    voice_->Feed(samples);
  }
}

// --- Asking ---

int VideoPlayer::FrameCount() const { return video_ ? video_->frameCount : 0; }

double VideoPlayer::FrameRate() const { return video_ ? video_->rate : 0; }

double VideoPlayer::Length() const { return video_ ? video_->Length() : 0; }

glm::ivec2 VideoPlayer::Size() const { return video_ ? video_->size : glm::ivec2(0); }

std::shared_ptr<Texture> VideoPlayer::Picture() {
  if (targetTexture) return targetTexture;
  if (!ownTexture_) ownTexture_ = std::make_shared<Texture>();
  return ownTexture_;
}

}  // namespace engine
