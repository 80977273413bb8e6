/*
 * Shows one card at a time to be read aloud: ShowCard moves the old card out, sets the cover,
 * picture and text, clears the mark and moves the window in. The caller then goes on through
 * ShowMic, BeginRecord, Show and RotateShow. What the window reads, words or pages, decides when
 * the play button appears and whether the text is tinted while the microphone is on.
 */
#include "nimbra/challenge/windows/ReadingWindow.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/challenge/windows/Quiz_Ani_Config.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/sound/SoundVolume.h"

namespace nimbra {
namespace {

constexpr float kFlipSeconds = 0.5f;
constexpr float kTintSeconds = 0.35f;
constexpr Color kListeningBlue = Color::FromBytes(0, 172, 255);

}  // namespace

void ReadingWindow::Describe(Fields& fields) {
  fields("card", card)("picture", picture);
  fields.Operation("Hear", [this] { OnPlayTapped(); });
  fields.Operation("Record", [this] { RecordCallBack(); });
}

void ReadingWindow::InitTemplate() {
  Bind(HideImage, "HideImage");
  Bind(Bt_read, "Bt_read");
  Bind(RootText, "RootText");
  Bind(result_spine, "result_spine");
  Bind(tip_reading, "tip_reading");
  Bind(mic_bt, "mic_bt");
  Bind(sound, "SoundDot");
}

void ReadingWindow::OnOpen() {
  if (reads_ == Reads::Pages) {
    const auto content = object->Child(0);
    // The content is scaled and not the root, whose scale belongs to the moving in and would be
    // overwritten there.
    content->SetLocalScale(GetBestFitScale(object, content, Vec2(0.96f)));
  }
  object->SetLocalScale(0);
  HidePlay();
  ShowMic(false);
  Show(std::nullopt);
  tip_reading->SetActive(false);
  // A level that can't be parsed counts as silence.
  Platform().OnGetReadVolume.Add(
      this, [this](const std::string& level) { sound->Value = ParseFloat(level).value_or(0); });
}

Routine ReadingWindow::ShowCard(bool first, QuizItem item, bool covered, bool showPlay) {
  if (!first) co_await Quiz_Ani_Config::MoveOut(object);
  Cover(covered);
  picture->texture = DownloadManager::S().GetDownloadedImage(item.picture);
  RootText->SetText(Trim(item.text));
  // Undoes the blue that ShowMic may have left on the last card's words.
  RootText->color = kBlack;
  mic_bt->SetActive(true);
  Show(std::nullopt);
  // For words this hides the button until the window has grown in; the line after MoveIn then
  // decides.
  Bt_read->SetActive(showPlay && reads_ == Reads::Pages);
  co_await Quiz_Ani_Config::MoveIn(object);
  if (reads_ == Reads::Words) Bt_read->SetActive(showPlay);
}

void ReadingWindow::OnPlayTapped() {
  if (Now().time < playsUntil_) return;
  const float length = OnPlayVoice ? OnPlayVoice() : 0;
  playsUntil_ = Now().time + length;
  Bt_read->SetActive(false);
  mic_bt->SetActive(false);  // the sign takes its place
  tip_reading->SetActive(true);
  DelayReal(length, [this] { tip_reading->SetActive(false); });
}

void ReadingWindow::HidePlay() {
  Bt_read->SetActive(false);
  // Without the callback a later OnPlayTapped gets a length of 0, so a new one must be set before
  // the next sound.
  OnPlayVoice = nullptr;
}

void ReadingWindow::ShowMic(bool on) {
  if (!on) Dissolve(sound->object);
  sound->object->SetActive(on);
  // The button goes whether the microphone is turned on or off; ShowCard and BeginRecord bring it
  // back.
  mic_bt->SetActive(false);
  if (on && reads_ == Reads::Words) Tween::Tint(RootText, kListeningBlue, kTintSeconds);
}

void ReadingWindow::BeginRecord(Callback<> callback) {
  RecordCallBack = std::move(callback);
  mic_bt->SetActive(true);
}

void ReadingWindow::Show(std::optional<bool> right) {
  result_spine->object->SetActive(right.has_value());
  if (right) result_spine->Play(*right ? "1" : "2");
}

void ReadingWindow::Cover(bool covered) {
  card->SetActive(!covered);
  // The cover is optional here, but RotateShow needs a screen that has one.
  if (HideImage) HideImage->SetActive(covered);
}

Routine ReadingWindow::RotateShow() {
  return Over(kFlipSeconds, [this](float share) {
    // The angle rises and falls again: 0 degrees at the start, 45 at a quarter, 90 at half, 45 at
    // three quarters and 0 at the end. Cover and card change places at 90 degrees, when both are
    // seen edge-on, and neither ends up mirrored.
    const Vec3 turn{0, 90 * (1 - std::abs(2 * share - 1)), 0};
    card->SetLocalEuler(turn);
    HideImage->SetLocalEuler(turn);
    Cover(share < 0.5f);
  });
}

}  // namespace nimbra
