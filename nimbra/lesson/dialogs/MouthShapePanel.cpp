/*
 * Shows a word with its mouth videos, front view first, and a still picture wherever no video is
 * playing. `SetMouthShape` loads a word; `PlayFront` then starts one round, in which `PlayBoth`
 * runs `PlayVideo` for each view in turn. `playing_` tells whether a round is under way, while
 * `paused_` and `pausedPlayer_` let a pause hold both the player and the waiting routine. `Rewind`
 * brings everything back to the stills, before a new word and before the videos are let go.
 */
#include "nimbra/lesson/dialogs/MouthShapePanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/media/VideoPlayer.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/course/VideoReinitManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr double kLongestPreparing = 8;  // seconds
constexpr float kOffScreen = 2000;
constexpr Color kSpeaking = Color::FromBytes(0xff, 0x86, 0x94);

std::string AddressOf(const Lecture::Lesson& lesson, const std::string& id) {
  // An empty string stands for a missing video; `SetMouthShape` tests for it.
  const Lecture::LectureVideo* video = LectureDataParser::TryGetVideo(lesson, id);
  return video ? video->presignurl() : "";
}

}  // namespace

void MouthShapePanel::Describe(Fields& fields) {
  // The order in the array is the order of playing.
  auto& [front, left] = views_;
  fields("wordText", _wordText)("wordTexture", _wordTexture);
  fields("frontVideo", front.place)("vpFront", front.player)("frontSprite", front.still);
  fields("leftVideo", left.place)("vpLeft", left.player)("leftSprite", left.still);
}

void MouthShapePanel::OnCreate() {
  for (const View& view : views_) DownloadManager::DropWhatFails(*view.player);
}

void MouthShapePanel::ScaleContent() {
  FitToScreen(this, [this] { object->SetLocalScale(ScaleFromPad(1.5f)); });
}

bool MouthShapePanel::SetMouthShape(const Lecture::Word& word, const Lecture::Lesson& lesson) {
  // Ends a round of the previous word before its players get new addresses.
  Rewind();
  _wordText->SetText(word.name());
  _wordTexture->texture = DownloadManager::S().GetDownloadedImage(word.pic_cartoon_select());

  const std::string urls[] = {AddressOf(lesson, word.front_mouth_shape_video_id()),
                              AddressOf(lesson, word.left_mouth_shape_video_id())};
  // The text and picture are already those of the new word, even when the result is false.
  if (urls[0].empty() || urls[1].empty()) return false;
  if (!views_[0].still || !views_[1].still) return false;
  for (size_t i = 0; i < views_.size(); ++i) {
    VideoPlayer& player = *views_[i].player;
    // Made once at the size of the still, then kept for later words until `GC`.
    if (!player.targetTexture) {
      player.targetTexture = std::make_shared<Texture>(views_[i].still->Size());
    }
    player.url = DataTransTool::GetURL(urls[i]);
    player.Prepare();
    // A presigned address carries its signature in the query, so the log leaves that out.
    Print("VideoURL: {0}", WithoutQuery(urls[i]));
  }
  return true;
}

void MouthShapePanel::Rewind() {
  playing_.Stop();
  // Forgotten here, so that a later `Resume` does not start a player that was stopped. `paused_`
  // stays as it is: a round begun during a pause waits for its end.
  pausedPlayer_ = nullptr;
  for (View& view : views_) {
    view.player->Stop();
    view.place->texture = view.still;
    TintCard(view, kWhite);
  }
}

RoutineHandle MouthShapePanel::PlayFront(Callback<> action) {
  _vpLeftEnd = std::move(action);
  if (!playing_.Running()) playing_ = StartRoutine(PlayBoth());
  return playing_;
}

Routine MouthShapePanel::PlayInPlaceOf(Ref<SceneObject> card) {
  const auto slide = [](SceneObject* what, float y) {
    return Tween::MoveLocal(what, {0, y, 0}, 0.5f).With(Ease::Linear);
  };
  object->SetActive(true);
  object->SetLocalPosition({0, -kOffScreen, 0});
  // Not awaited, so the card leaves while the panel arrives; both take half a second.
  slide(card, kOffScreen);
  co_await slide(object, 0);
  co_await PlayFront();
  slide(card, 0);
  co_await slide(object, -kOffScreen);
  object->SetActive(false);
}

// Shows which of the two speaks.
void MouthShapePanel::TintCard(const View& view, Color color) {
  for (Image* part : view.place->object->Parent()->FindAllBelow<Image>())
    Tween::Tint(part, color, 0.3f);
}

Routine MouthShapePanel::PlayBoth() {
  for (View& view : views_) co_await PlayVideo(view);
  playing_ = {};  // the action may ask for another round
  // Emptied before it is called, so an action that calls `PlayFront` can store the next one
  // without losing it.
  std::exchange(_vpLeftEnd, nullptr)();
}

Routine MouthShapePanel::PlayVideo(View& view) {
  VideoPlayer& player = *view.player;
  const Completion prepared = player.Prepare();
  // A video that is not ready in time fails the test below and leaves the still in place.
  co_await UntilOrAfter(kLongestPreparing, [prepared] { return prepared.Ended(); });
  // `Pause` only finds players that are playing, so a pause during the preparation is held here.
  co_await Until([this] { return !paused_; });
  if (player.IsPrepared()) {
    view.place->texture = player.Picture();
    TintCard(view, kSpeaking);
    co_await VideoReinitManager::S().PlayVideo(&player);
    // A paused player is not playing either; without `paused_` a pause would end the video.
    co_await Until([&] { return !player.IsPlaying() && !paused_; });
    TintCard(view, kWhite);
  }
  player.Stop();
  view.place->texture = view.still;
  // Its last frame would keep the decoder alive.
  if (player.targetTexture) player.targetTexture->SetSource(view.still->Size(), nullptr);
}

void MouthShapePanel::Pause() {
  paused_ = true;
  for (View& view : views_) {
    if (!view.player->IsPlaying()) continue;
    view.player->Pause();
    pausedPlayer_ = view.player;
  }
}

void MouthShapePanel::Resume() {
  paused_ = false;
  if (pausedPlayer_ && playing_.Running()) pausedPlayer_->Play();
  pausedPlayer_ = nullptr;
}

void MouthShapePanel::GC() {
  // The players are stopped before they lose their textures. `SetMouthShape` makes new ones.
  Rewind();
  for (View& view : views_) view.player->targetTexture = nullptr;
}

}  // namespace nimbra
