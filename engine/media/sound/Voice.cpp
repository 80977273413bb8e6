/*
 * Plays samples through an OpenAL source with a queue of buffers. Each feeding turns its samples
 * into one stereo buffer, queues it and starts the source if it isn't playing. Played buffers are
 * freed on the next call that feeds or asks for the queued time, and `queuedFrames_` counts the
 * frames of those still in the queue.
 */
#include "engine/media/sound/Voice.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <vector>

#include "engine/core/Math.h"

namespace engine {
namespace {

constexpr int kStereoFrameSize = 2 * sizeof(float);

ALint Ask(ALuint source, ALenum property) {
  ALint value = 0;
  alGetSourcei(source, property, &value);
  return value;
}

}  // namespace

Voice::Voice(std::shared_ptr<const void> device, int rate, int channels)
    : device_(std::move(device)), rate_(rate), channels_(channels) {
  alGenSources(1, &source_);
}

Voice::~Voice() {
  // Stopping marks all queued buffers as played, so that they can be taken off and deleted.
  alSourceStop(source_);
  DropPlayed();
  alDeleteSources(1, &source_);
}

void Voice::Feed(std::span<const float> samples) {
  std::vector<float> stereo;
  for (size_t frame = 0; frame + channels_ <= samples.size(); frame += channels_) {
    // A single channel goes to both sides; of more than two, the first two are kept.
    stereo.insert(stereo.end(), {samples[frame], samples[frame + (channels_ > 1)]});
  }
  if (stereo.empty()) return;

  // Must come before the restart below: a stopped source begins again with the first buffer in its
  // queue, and would repeat what was heard.
  DropPlayed();
  ALuint buffer = 0;
  alGenBuffers(1, &buffer);
  alBufferData(buffer, AL_FORMAT_STEREO_FLOAT32, stereo.data(), stereo.size() * sizeof(float),
               rate_);
  alSourceQueueBuffers(source_, 1, &buffer);
  queuedFrames_ += stereo.size() / 2;
  if (Ask(source_, AL_SOURCE_STATE) != AL_PLAYING) alSourcePlay(source_);
}

double Voice::SecondsQueued() {
  DropPlayed();
  // The offset counts from the start of the queue. With 48000 frames queued, 12000 of them played,
  // and a rate of 48000, 0.75 seconds are left, at normal speed.
  return static_cast<double>(queuedFrames_ - Ask(source_, AL_SAMPLE_OFFSET)) / rate_;
}

bool Voice::HasPlayed() const { return Ask(source_, AL_SOURCE_STATE) != AL_INITIAL; }

void Voice::SetVolume(float volume) { alSourcef(source_, AL_GAIN, Clamp01(volume)); }

void Voice::SetSpeed(float speed) { alSourcef(source_, AL_PITCH, speed); }

void Voice::DropPlayed() {
  for (int played = Ask(source_, AL_BUFFERS_PROCESSED); played > 0; --played) {
    ALuint buffer = 0;
    ALint size = 0;
    alSourceUnqueueBuffers(source_, 1, &buffer);
    alGetBufferi(buffer, AL_SIZE, &size);
    alDeleteBuffers(1, &buffer);
    queuedFrames_ -= size / kStereoFrameSize;
  }
}

}  // namespace engine
