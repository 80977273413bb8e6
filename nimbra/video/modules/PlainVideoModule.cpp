#include "nimbra/video/modules/PlainVideoModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/Texture.h"
#include "engine/io/Format.h"
#include "engine/media/VideoPlayer.h"
#include "nimbra/course/VideoReinitManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/dialogs/PausePanel.h"
#include "nimbra/lesson/module/ContentTally.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/show/Cast.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/video/controls/VideoPlayerPanel.h"
#include "nimbra/video/player/FilmFrame.h"

namespace nimbra {
namespace {

constexpr float kFloor = -324;  // before the screen
constexpr float kCurtainSeconds = 0.8f;

}  // namespace

void PlainVideoModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("view", view)("Ground", Ground)("Player", Player)("pictureSize", pictureSize);
  fields("VideoControlUtils", VideoControlUtils);
  fields.Operation("ShowControlPanel", [this] {
    if (watching_) VideoControlUtils->Show();
  });
}

void PlainVideoModule::OnInit() {
  LessonModule::OnInit();
  VideoControlUtils->rules = {.logPrefix = "--- Video Slider ---", .isPlain = true};
  VideoControlUtils->mayPlay = [this] { return watching_; };

  view->texture = Player->targetTexture = std::make_shared<Texture>(pictureSize, kBlack);
  Player->url = DataTransTool::GetPlayURL(ModuleData->video());
  Player->skipOnDrop = false;
  DownloadManager::DropWhatFails(*Player);
  Player->errorReceived.Add(this, [this](const std::string&) {
    PrintError("error received:{0}", WithoutQuery(Player->url));
  });
  prepared_ = Player->Prepare();
  prepared_.Then(this, [this] { KeepShape(); });
  Player->SetFrame(0);  // so that it comes in with its first picture
  Print("VideoURL: {0}", WithoutQuery(Player->url));
}

void PlainVideoModule::KeepShape() {
  const Vec2 film(Player->Size());
  if (!Player->IsPrepared() || HasUsualShape(film)) return;
  Player->targetTexture->Resize(film * ScaleToFit(film, pictureSize));
  view->preserveAspect = true;
  Ground->SetActive(true);
}

void PlainVideoModule::StartLesson() {
  LessonRoom::S().SetIsReviewModule(true);
  LessonModule::StartLesson();
}

Routine PlainVideoModule::Story() {
  view->color = kWhite;
  if (!prepared_.Ended()) Print("ClassVideoPlayer.isPrepared - False");
  co_await prepared_;
  co_await Until([] { return !LessonRoom::LessonPause(); });
  if (!Player->IsPrepared()) ContentTally::OfLesson().PassOver(*this, "can't play its film");
  if (Player->IsPrepared()) co_await Watch();

  LessonRoom::S().SetIsReviewModule(false);
  Celebrate();
}

Routine PlainVideoModule::Watch() {
  watching_ = true;
  VideoControlUtils->ShowLength();
  VideoControlUtils->ShowPlaying(true);
  Print("ClassVideoPlayer played. URL: {0}", WithoutQuery(Player->url));
  Print("ALPHABET_VIDEO_REINIT_DELAY: {0}", Const::S().ALPHABET_VIDEO_REINIT_DELAY);
  co_await VideoReinitManager::S().PlayVideo(Player);
  const Completion end = Player->Play();  // it plays already: this only gives its end
  co_await Until([this, end] { return end.Ended() || !Player->IsPrepared(); });
  watching_ = false;
  VideoControlUtils->Hide();
  Player->Stop();
}

void PlainVideoModule::LetWordsBow() {
  std::vector<Learnt> today;
  for (const int word : LessonContent().GetTodayWordIndex())
    if (const Lecture::Word* record = RecordOf(word)) today.push_back(Learnt::Of(*record));
  Cast& words = *SceneObject::Make("Bows", object)->Add<Cast>();
  words.object->SetLocalPosition({0, kFloor, 0});
  words.delay = kCurtainSeconds;
  words.Enter(today);
}

// Who goes on with the lesson by hand wants to see the film, though it had paused that before. An
// interruption ends by itself, and the child may have gone.
void PlainVideoModule::PauseApp() {
  goesOn_ = Player->IsPlaying() || UIManager::TryGetUI<PausePanel>();
  if (Player->IsPlaying()) VideoControlUtils->PauseVideo();
}

void PlainVideoModule::ResumeApp() {
  if (goesOn_) VideoControlUtils->ResumeVideo();
}

// A module that is skipped gets no end sentence.
void PlainVideoModule::End() { LessonRoom::S().SetIsReviewModule(false); }

void PlainVideoModule::OnDisable() {
  watching_ = false;
  if (Player) Player->Stop();
}

}  // namespace nimbra
