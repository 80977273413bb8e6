#include "nimbra/modules/vocabulary/repeat/VocabReviewReadingModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/media/AudioClip.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/CaptureImages.h"
#include "nimbra/lesson/parts/CurtainCall.h"
#include "nimbra/lesson/parts/Reviewing.h"
#include "nimbra/lesson/parts/StarRule.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/modules/vocabulary/repeat/ThrownFlowers.h"
#include "nimbra/modules/vocabulary/spelling/WordTakes.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int kTooNarrow = 256;  // pixels of a photo
constexpr float kCardSeconds = 0.4f;

}  // namespace

void VocabReviewReadingModule::Describe(Fields& fields) {
  StarReview::Describe(fields);
  fields("cardRoot", _cardRoot)("Card", Card)("CardImage", CardImage)("CardText", CardText);
  fields("MovedCard", MovedCard)("MoveImage", MoveImage)("MoveText", MoveText);
  fields("MoveEndTransform", MoveEndTransform)("CaptureImage", CaptureImage)("Radio", Radio);
  fields("Stars", Stars)("Parrot", Parrot)("Flowers", Flowers);
  fields("TitleWithoutVoice", TitleWithoutVoice);
}

void VocabReviewReadingModule::OnInit() {
  LessonModule::OnInit();
  Require(1, "word", LessonContent().GetWordsCount());
  for (SceneObject* part : Refs<SceneObject>{Card, MovedCard, CaptureImage}) part->SetActive(false);
  Stars->SetActive(false);
  const auto hasTake = [this](int word) { return HasTake(word); };
  if (std::ranges::none_of(LessonContent().GetAllWordIndex(), hasTake) && LessonText)
    LessonText->SetText(TitleWithoutVoice);
}

void VocabReviewReadingModule::End() {
  CardImage->Clear();
  MoveImage->Clear();
  AudioManager::S().StopBGM(0.5f);
}

// --- The story ---

Routine VocabReviewReadingModule::Story() {
  const int count = LessonContent().GetWordsCount();
  while (_currentPage < count) {
    ShowCard();
    co_await Seconds(SayWord(_currentPage).seconds);
    co_await PlayBack(false);
    if (StoredStars() < kFullStars) co_await ReadAgain();
    co_await FlyAway(_currentPage == count - 1);
    co_await WaitForFace();

    ReportPageStart(++_currentPage);
  }
  HideContentGO();
  Flowers->MakeWreath();  // for the mascot, who has the stage now
  EndReview();
}

void VocabReviewReadingModule::ShowCard() {
  UserDataManager::S().SendReview(_currentPage);
  Card->SetActive(true);
  Tween::Scale(Card, 0.4f, kCardSeconds).From().With(Ease::OutBack);
  ShowSoftly(*Stars, true);
  CardImage->ShowStill(_currentPage);
  MovedCard->SetActive(false);
  MovedCard->SetLocalPosition(Card->LocalPosition());
  for (Text* label : Refs<Text>{CardText, MoveText}) label->SetText(NameOf(_currentPage));
  MarkStars(StoredStars());
}

Routine VocabReviewReadingModule::PlayBack(bool reviewAgain) {
  if (reviewAgain || HasTake(_currentPage)) co_await PlayTake(reviewAgain);
  Flowers->Throw(reviewAgain ? kFullStars - StoredStars() : StoredStars());
}

bool VocabReviewReadingModule::HasTake(int word) const {
  const auto& takes = SaveLessonManager::S().Recordings;
  const auto take = takes.find(GetCaptureImageFolder(*this, word, false));
  if (take == takes.end()) return false;
  const Lecture::Word* record = RecordOf(word);  // whose spelling is read in place of its name
  return take->second == NameOf(word) || (record && take->second == record->spell());
}

Routine VocabReviewReadingModule::PlayTake(bool reviewAgain) {
  const LessonRoom& room = LessonRoom::S();
  const std::string file =
      Format("{0}/{1}{2}{3}.wav", UserDataManager::S().SavePath(),
             GetCaptureImageFolder(*this, _currentPage, reviewAgain),
             reviewAgain ? room.CurrentPrefix : room.ReviewPrefix, WordTakeFile(_currentPage));
  AudioManager::S().PlatformPlayAudio(file);

  std::shared_ptr<AudioClip> clip;
  co_await DownloadManager::S().LoadRecord(
      file, {this, [&clip](std::shared_ptr<AudioClip> loaded) { clip = std::move(loaded); }});
  Print("Play Record:{0}", clip ? file : "");
  if (!clip) clip = BuiltIn().Get<AudioClip>("Sound/get_star");  // only for its length

  Parrot->object->SetActive(true);
  Parrot->Play("cheer", true);
  Radio->Play("play", true);
  co_await ReplayFrames(clip->Length(), reviewAgain);
  Radio->Play("idle", true);
  Parrot->Play("idle", true);
}

Routine VocabReviewReadingModule::ReplayFrames(float seconds, bool reviewAgain) {
  DownloadManager& files = DownloadManager::S();
  RawImage& view = *CaptureImage->FindBelow<RawImage>();
  const int count = GetCaptureImageIndex(_currentPage, seconds);
  const int first =
      files.GetFirstCaptureIndex(GetCaptureImageFolder(*this, _currentPage, reviewAgain));

  const bool filmed = first != DownloadManager::kNoCapture;

  int shown = -1;
  for (float time = 0; time < seconds; co_await NextFrame(), time += Now().delta) {
    const int frame = GetCaptureImageIndex(_currentPage, time);
    if (!filmed || frame >= count || std::exchange(shown, frame) == frame) continue;
    auto photo =
        files.GetCaptureImage(GetCaptureImageUrl(*this, _currentPage, first + frame, reviewAgain));
    if (photo->Size().x <= kTooNarrow) continue;
    view.texture = std::move(photo);
    ShowSoftly(*CaptureImage, true);
  }
  ShowSoftly(*CaptureImage, false);
  view.texture = nullptr;
}

Routine VocabReviewReadingModule::ReadAgain() {
  co_await NextFrame();
  co_await MascotAsks(MonsterStateType::REVIEW_COMMAND_WORD, "MonsterSound/review_command_word");
  const Turn reading = SayWord(_currentPage);
  const Take take{.text = LessonContent().GetLessonWordForASR(_currentPage),
                  .folder = GetCaptureImageFolder(*this, _currentPage, true),
                  .file = WordTakeFile(_currentPage),
                  .byButton = false};
  const float score = co_await takes_.Record(take, reading.seconds - Const::S().VAD_START_TIME);

  // Any better rating fills the word's stars up.
  const StarRule::Verdict verdict = StarRule().Judge(score);
  if (verdict.stars > StoredStars()) LessonStars::S().FlyStar(kFullStars, StoredStars());
  if (verdict.passed) co_await MascotPraises(this);
  Print("AfterZibboSpeak:{0}", verdict.passed ? "True" : "False");
  if (!verdict.passed) co_return;

  MarkStars(kFullStars);
  co_await PlayBack(true);
}

Routine VocabReviewReadingModule::FlyAway(bool isLast) {
  ShowSoftly(*Stars, false);
  Card->SetActive(false);
  MovedCard->SetActive(true);
  MoveImage->Show(_currentPage);
  const Completion played = MoveImage->Play();
  CurtainCall::Of(*MoveImage, MoveImage->Animation->Duration(), MoveText);
  co_await played;
  if (!isLast) Tween::Move(MovedCard, MoveEndTransform->Position(), 0.6f);
  co_await Seconds(1);
}

}  // namespace nimbra
