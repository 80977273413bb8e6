/*
 * Leads an exercise from the film's stop to the child's turn. BeginInteraction shows the halted
 * picture, lets the subclass set itself up through Init and starts Story. Story has the mascot
 * give the hint, sends him to his corner, uncovers Content and passes on to the subclass's
 * HintFinish. Sounds and pictures are found by word or sentence id in VideoClassUrlManager, and
 * sounds are played from the download cache.
 */
#include "nimbra/video/older/VideoInteractionBase.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/video/older/VideoClassUrlManager.h"
#include "nimbra/video/player/FilmFrame.h"

namespace nimbra {
namespace {

constexpr float kSecondsOfAMissingHint = 2;

std::shared_ptr<AudioClip> Cached(const std::string& url) {
  return DownloadManager::S().GetDownloadedAudio(url);
}

std::string FileOf(const std::string& word, const char* key) {
  return TextOf(Member(VideoClassUrlManager::S().GetWordJsonData(word), key));
}

}  // namespace

void VideoInteractionBase::Describe(Fields& fields) {
  InteractionKind::Describe(fields);
  fields("BeginAnimation", BeginAnimation)("IconObject", IconObject)("HintSign", HintSign);
  fields("LastPicture", LastPicture)("Owl", Owl)("Content", Content)("Corner", Corner);
}

void VideoInteractionBase::BeginInteraction(const TimedPoint& point) {
  interactionInfo = static_cast<const InteractionInfo*>(&point);
  IconObject->SetActive(false);
  HintSign->SetActive(false);
  LastPicture->texture = video->videoRender->texture;
  // A film of unusual shape keeps its proportions and may not fill the screen, so Ground is shown
  // along with it.
  LastPicture->preserveAspect = !HasUsualShape(LastPicture->texture->Size());
  HintSign->Find("Ground")->SetActive(LastPicture->preserveAspect);
  Content->SetActive(false);
  if (Init()) {
    StartRoutine(Story());
  } else {
    PrintError("The {0} at {1} s lacks its words", subject, point.InteractionTime);
    // Even an exercise that can't be set up has to finish, since the film waits for that before it
    // goes on.
    FinishAfter(0);
  }
}

Routine VideoInteractionBase::Story() {
  SceneObject* mascot = BeginAnimation->object;
  // The last exercise left the mascot with the anchors, place and scale of Corner. A move still
  // under way would carry him off again, so it is stopped before he is put back in the middle.
  Tween::KillAll(mascot);
  mascot->SetAnchors(Vec2(0.5f), Vec2(0.5f));
  mascot->SetLocalPosition(Vec3(0));
  mascot->SetLocalScale(1);
  BeginAnimation->PlayThenLoop("intro", "speak").Then(this, [this] {
    IconObject->SetActive(true);
    // If the hint is over before the intro, Content is already up, and the sign must not come
    // back.
    HintSign->SetActive(!Content->IsActive());
  });
  co_await PlayHint();

  ShowSoftly(*HintSign, false);
  IconObject->SetActive(true);
  BeginAnimation->Play("idle", true);
  // New anchors would shift him at once. His position is taken before the change and put back
  // after it, so the move starts from where he stands.
  const Vec3 middle = mascot->Position();
  mascot->SetAnchors(Corner->AnchorMin(), Corner->AnchorMax());
  mascot->SetPosition(middle);
  Tween::Move(mascot, Corner->Position(), 0.3f).With(Ease::OutQuad);
  Tween::Scale(mascot, Corner->LocalScale(), 0.3f).With(Ease::OutQuad);
  ShowSoftly(*Content, true);
  co_await HintFinish();
}

// An answer ends the wait but not the bar, which the subclass has to take away, as
// YesOrNoInteraction does with HideCountDown.
Wait VideoInteractionBase::CountDown(float seconds, std::function<bool()> answered) {
  RunCountDown(seconds);
  return UntilOrAfter(seconds, std::move(answered));
}

void VideoInteractionBase::FinishAfter(float seconds) {
  Delay(seconds, [this] { FinishInteraction(); });
}

void VideoInteractionBase::React(SkeletonView& view, const char* animation) {
  view.object->SetActive(true);
  view.Play(animation);
}

void VideoInteractionBase::ShareFeeling(bool right) {
  BeginAnimation->PlayThenLoop(right ? "happy" : "sad", "idle");
  if (right) Owl->PlayThenLoop("cheer", "idle");
}

// --- Sounds and pictures ---

Routine VideoInteractionBase::PlayHint() {
  const std::string url = interactionInfo->InteractionHint;
  if (!Cached(url)) {
    Print("Load url hint: {0}", url);
    co_await Fetch(url);
  }
  // Asked once more, since the fetch may have brought nothing. A pause of 2 s then takes the place
  // of the clip, and the exercise goes on without its hint.
  const std::shared_ptr<AudioClip> hint = Cached(url);
  co_await (hint ? PlayClip(hint) : Seconds(kSecondsOfAMissingHint));
}

// The word is taken by value, because the routine may still need it when the caller's string is
// gone.
Routine VideoInteractionBase::PlayWordAudio(std::string word) {
  const std::string url = FileOf(word, "audio");
  if (!Cached(url)) {
    Print("Play url audio: {0}", word);
    co_await Fetch(url);
  }
  co_await PlayClip(Cached(url));
}

// Unlike the hint and the words, a sentence isn't fetched here; it has to be in the cache already,
// where VideoClassScene::ListFiles asks for it to be put.
Routine VideoInteractionBase::PlaySentenceAudio(std::string id) {
  co_await PlayClip(Cached(VideoClassUrlManager::S().GetSentenceAudioUrl(id)));
}

std::string VideoInteractionBase::PictureOf(const std::string& word) { return FileOf(word, "pic"); }

void VideoInteractionBase::ShowPicture(Image* image, const std::string& word) {
  StartRoutine(GetImage(image, PictureOf(word)));
}

}  // namespace nimbra
