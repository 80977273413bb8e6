/*
 * Shows loading progress, picture, speed and sound, and covers the change to the lesson with a
 * fade through black. ShowType begins a phase and SetProgress sets its target, towards which
 * OnUpdate eases the bar. Twice a second OnUpdate also compares the download manager's byte total
 * with the last one, and a long silence swaps the picture for a network warning until bytes return
 * or the download is over. ShowHide ends it all, and the panel closes itself once the black has
 * cleared.
 */
#include "nimbra/delivery/screens/DownloadPanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Curtain.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kWindowSeconds = 0.5f;  // over which the speed is measured
constexpr int kEmptyWindowsBeforeWarning = 11;
constexpr float kStartSoundSeconds = 4;
constexpr float kFadeSeconds = 0.5f;
constexpr int kPictureFadeFrames = 10;
constexpr float kBarEasing = 5;  // shares of the gap a second

std::shared_ptr<Sprite> Icon(const std::string& name) {
  return BuiltIn().Get<Sprite>("Texture/LoadingIcons/" + name);
}

std::shared_ptr<Sprite> IconFor(LoadUIType type) {
  if (ApplicationManager::S().BusinessType != BUSSINESSTYPE::TUVANE) {
    Print("---BusinessType:KALORI");
    return Icon("ai_kl_loading");
  }
  Print("---BusinessType:1v1");
  return Icon(type == LoadUIType::FreeTrial ? "ai_trial_loading" : "ai_pay_loading");
}

void PlayLoadingMusic() { AudioManager::S().PlayBGM("loadingBGM", 0.5f, 1, true); }

}  // namespace

DownloadPanel* DownloadPanel::Open() {
  return UIManager::S().OpenUIPanel<DownloadPanel>(RenderType::AutoScaleNotify);
}

void DownloadPanel::Describe(Fields& fields) {
  fields("bodyRoot", bodyRoot)("side", side)("MaskedAll", MaskedAll)("LoadIcon", LoadIcon);
  fields("Waiting", Waiting);
  fields("text", text)("DownloadSpeedText", DownloadSpeedText);
  fields.Operation("Exit", [this] { Exit(); });
}

void DownloadPanel::OnCreate() {
  offsetBase_ = side->object->OffsetMax();
  // Starts from the present total, so that bytes loaded before this panel do not count as speed.
  lastDownloadedBytes_ = DownloadManager::S().totalBytes;
}

void DownloadPanel::OnOpen() {
  LoadIcon->sprite = nullptr;
  LoadIcon->object->SetActive(false);
  ShowWhatApplies();
  UIManager::S().HideTransCam();
}

void DownloadPanel::Exit() { ApplicationManager::ExitNimbra(ExitCode::LeftEarly); }

RoutineHandle DownloadPanel::ShowType(LoadUIType type) {
  isStartCourseSoundPlayed_ = false;
  emptyWindows_ = 0;
  SetProgress(0);
  Print("Show Type:{0}", type);
  // After unpacking, the bar drops to zero at once instead of sliding back from full.
  if (std::exchange(type_, type) == LoadUIType::UnZip) shownProgress_ = 0;
  text->SetText("");
  // Two picture fades at once would both set the icon's colour, so the earlier one is stopped.
  worker_.Stop();
  return worker_ = StartRoutine(ShowTypeProcess());
}

Routine DownloadPanel::ShowTypeProcess() {
  Print("--ShowTypeProcess，type--{0}", type_);
  // This phase has no picture, but still takes a frame before its handle ends.
  if (type_ == LoadUIType::UnZip) co_return co_await NextFrame();

  // The warning has to go before the new picture is set, or hiding it later would bring back the
  // picture of the earlier phase.
  if (networkError_) HideNetworkError();
  LoadIcon->sprite = IconFor(type_);
  if (!LoadIcon->sprite) Print("LoadIcon Error:no picture");
  for (int frame = 1; frame <= kPictureFadeFrames; ++frame) {
    co_await NextFrame();
    LoadIcon->object->SetActive(LoadIcon->sprite != nullptr);
    LoadIcon->color = kWhite.WithAlpha(static_cast<float>(frame) / kPictureFadeFrames);
  }
}

void DownloadPanel::SetProgress(float value) {
  const bool filesAreQueued = DownloadManager::S().AwaitedFileCount() > 0;
  // With nothing queued, a value below 1 leaves the mark as it was; only a full bar clears it.
  if (filesAreQueued || value >= 1) isDownload_ = filesAreQueued;
  // The flag is set only once files are queued, so the greeting plays at most once after each
  // ShowType.
  if (filesAreQueued && !std::exchange(isStartCourseSoundPlayed_, true)) {
    Announce("Loading/start_course");
    // This must follow Announce, which stops any music that is due.
    musicDue_ = DelayReal(kStartSoundSeconds, PlayLoadingMusic);
  }

  object->MoveToLast();
  targetValue_ = Clamp01(value);
  const char* prefix = type_ == LoadUIType::UnZip ? "课程资源解压中" : "";
  text->SetText(Format("{0}{1:0.00}%", prefix, targetValue_ * 100));
}

void DownloadPanel::Announce(const std::string& sound) {
  musicDue_.Stop();
  AudioManager::S().StopBGM(0);
  announcement_ = SoundHandle::Play(sound);
}

void DownloadPanel::OnUpdate() {
  ShowWhatApplies();
  EaseBar();
  WatchNetwork();
}

void DownloadPanel::ShowWhatApplies() {
  const bool waits = !LoadIcon->object->IsActive();
  if (waits != Waiting->IsActive()) Dissolve(Waiting);  // the picture is still pale
  Waiting->SetActive(waits);
}

void DownloadPanel::EaseBar() {
  // A frame of 0.02 seconds closes a tenth of the gap: from 0 towards 1 the bar goes to 0.1, then
  // 0.19.
  shownProgress_ = Lerp(shownProgress_, targetValue_, kBarEasing * Now().delta);
  SceneObject& bar = *side->object;
  // The right edge moves from its original offset to zero: with -400 at the start, half the
  // progress gives -200.
  bar.SetOffsets(bar.OffsetMin(), {Lerp(offsetBase_.x, 0.0f, shownProgress_), offsetBase_.y});
}

void DownloadPanel::WatchNetwork() {
  if ((updateTime_ += Now().delta) < kWindowSeconds) return;
  updateTime_ = 0;
  const int64_t total = DownloadManager::S().totalBytes;
  const int64_t bytes = total - std::exchange(lastDownloadedBytes_, total);
  // Bytes in half a second, doubled and divided by 1024, are bytes / 512: 51200 give 100 KB/s.
  DownloadSpeedText->SetText(Format("{0:N0} KB/s", bytes / 512));

  // Any byte, or the end of downloading, starts the count anew. Eleven empty windows make about
  // 5.5 seconds before the warning.
  emptyWindows_ = bytes == 0 && isDownload_ ? emptyWindows_ + 1 : 0;
  if (emptyWindows_ >= kEmptyWindowsBeforeWarning && !networkError_) ShowNetworkError();
  if (emptyWindows_ == 0 && networkError_) {
    HideNetworkError();
    // The warning had stopped the music; it comes back unless the panel is already fading out.
    if (!fading_) PlayLoadingMusic();
  }
}

void DownloadPanel::ShowNetworkError() {
  networkError_ = true;
  Announce("Loading/network_error");
  // The phase's picture, which may be none, is kept aside for HideNetworkError to put back.
  spriteTemp_ = std::exchange(LoadIcon->sprite, Icon("network_error"));
  LoadIcon->object->SetActive(true);  // also where the phase has no picture of its own
}

void DownloadPanel::HideNetworkError() {
  networkError_ = false;
  LoadIcon->sprite = std::move(spriteTemp_);
  LoadIcon->object->SetActive(LoadIcon->sprite != nullptr);
}

RoutineHandle DownloadPanel::ShowHide() {
  // Music that is still to start would play on into the lesson.
  fading_ = true;
  musicDue_.Stop();
  announcement_.FadeOut(kFadeSeconds);
  return StartRoutine(FadeToBlack());
}

Routine DownloadPanel::FadeMask(Color from, Color to) {
  MaskedAll->object->SetActive(true);
  return Over(kFadeSeconds, [=, this](float share) { MaskedAll->color = Lerp(from, to, share); });
}

Routine DownloadPanel::FadeToBlack() {
  Curtain::Current().Close();
  co_await FadeMask(kTransparent, kBlack);
  bodyRoot->SetActive(false);
  // Started apart and not awaited, so the handle from ShowHide ends when the screen is black and
  // its holder can go on while the rest clears.
  StartRoutine(ClearAndClose());
}

Routine DownloadPanel::ClearAndClose() {
  // From here an idle network is expected and must not raise the warning.
  isDownload_ = false;
  AudioManager::S().StopBGM(0);
  co_await NextFrame();  // in which the scene starts its content, unseen
  Curtain::Current().Open();
  co_await FadeMask(kBlack, kTransparent);
  Close();
}

}  // namespace nimbra
