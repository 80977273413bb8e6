/*
 * Runs what the kinds of interaction share: showing a point, the time bar, loading pictures and
 * recording the child. Show() clears what an earlier point left behind and then hands over to the
 * derived BeginInteraction(), which uses the other helpers. A point that fails to begin, or that
 * WatchOver() gives up, is still reported to the video as finished.
 */
#include "nimbra/video/player/InteractionKind.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/media/AudioSource.h"
#include "engine/motion/Tween.h"
#include "nimbra/course/Standstill.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/delivery/FileDownLoader.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/lesson/hud/LevelBars.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {

void InteractionKind::Describe(Fields& fields) {
  fields("CountDownBar", CountDownBar)("CountDownFill", CountDownFill);
  fields("MicObject", Optional(MicObject))("SoundDots", Optional(SoundDots));
}

void InteractionKind::Show(const TimedPoint& point) {
  // Set before anything else, because FinishInteraction() and FlyStar() act on point_.
  point_ = &point;
  // Has to precede WatchOver() and BeginInteraction(), whose new routines it would otherwise stop.
  // It also ends the watch over the previous point.
  StopAllRoutines();
  Dissolve(object);
  object->SetActive(true);
  StartRoutine(WatchOver());
  try {
    HideCountDown();
    HideMicrophone();
    BeginInteraction(point);
  } catch (const std::exception& error) {
    LogException(error);
    object->SetActive(false);
    // The delay runs on the video, as this object has just been hidden. It carries the point
    // itself, since point_ may name a later one by then.
    video->Delay(0, [video = video, &point] { video->FinishInteraction(point); });
  }
}

// The film may wait for its end.
Routine InteractionKind::WatchOver() {
  co_await Standstill();
  PrintWarnning("The {0} is passed over: it has failed; the log says how", subject);
  FinishInteraction();
  object->SetActive(false);
}

void InteractionKind::OnDisable() {
  if (SoundDots) Platform().OnGetReadVolume.Remove(this);
}

// --- The time bar ---

void InteractionKind::RunCountDown(float seconds) {
  CountDownBar->SetActive(true);
  CountDownFill->SetLocalScale(1);
  GoOnCountingDown(seconds);
}

// Shrinks the bar from its present length, so it also serves to resume. For a point from 10 to 20
// s held at 14 s, the bar stands at 0.6 and gets the remaining 6 s, which is the same speed as
// before; this holds only with linear easing.
void InteractionKind::GoOnCountingDown(float seconds) {
  Tween::Scale(CountDownFill, Vec3(0, 1, 1), seconds).With(Ease::Linear);
}

void InteractionKind::HoldCountDown() { Tween::KillAll(CountDownFill); }

void InteractionKind::HideCountDown() {
  CountDownBar->SetActive(false);
  HoldCountDown();
}

// --- Pictures and sounds ---

Routine InteractionKind::Fetch(std::string url) {
  if (url.empty()) co_return;
  const Ref<FileDownLoader> worker = DownloadManager::S().TryDownloadOneFile(url);
  // The wait is over when the worker is gone, or at once if there was none. Success isn't
  // reported, so GetImage() looks into the cache again.
  co_await Until([worker] { return !worker; });
}

Routine InteractionKind::GetImage(Ref<Image> image, std::string url) {
  // Cleared first, so that no earlier picture shows during the download, or after one that failed.
  image->sprite = nullptr;
  std::shared_ptr<Texture> picture = DownloadManager::S().GetDownloadedImage(url);
  // A picture less than 2 pixels wide counts as not there. It is fetched once, and if that fails
  // the image is left without a sprite.
  if (picture->Width() < 2) {
    Print("Load url image: {0}", url);
    co_await Fetch(url);
    picture = DownloadManager::S().GetDownloadedImage(url);
  }
  if (image && picture->Width() >= 2) image->sprite = Sprite::Of(picture);
}

Wait InteractionKind::PlayClip(std::shared_ptr<AudioClip> clip) {
  // Without a clip the wait is an empty one, so callers needn't check for null.
  return clip ? Seconds(video->ClassAudioSource->Play(std::move(clip))) : Wait();
}

// --- The child's voice ---

void InteractionKind::BeginRecord(const std::string& text, std::function<void(float)> onScore,
                                  float stopTime) {
  const auto showMic = [this] { MicObject->SetActive(true); };
  showMic();
  if (SoundDots) {
    SoundDots->Show(true);
    // Removed before it is added, so that a second recording doesn't leave two listeners.
    Platform().OnGetReadVolume.Remove(this);
    Platform().OnGetReadVolume.Add(this,
                                   [this](const std::string& level) { SoundDots->Hear(level); });
  }
  // Stopping hides the microphone and the bar but not the sound dots; those go with
  // HideMicrophone().
  const auto stopRecord = [this] {
    MicObject->SetActive(false);
    HideCountDown();
  };
  const auto logScore = [onScore](float score) {
    Print("score : {0}", score);
    onScore(score);
  };
  RecordManager::S().StartEvalRecord({this, logScore}, text,
                                     {.fileName = video->rules.recordFolder + text,
                                      .forceStartTime = 0,
                                      .forceStopTime = stopTime,
                                      .onStart = {this, showMic},  // perhaps once more
                                      .onStop = {this, stopRecord}});
}

void InteractionKind::HideMicrophone() {
  if (MicObject) MicObject->SetActive(false);
  if (SoundDots) SoundDots->Show(false);
}

}  // namespace nimbra
