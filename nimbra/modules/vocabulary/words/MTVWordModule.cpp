/*
 * Plays the song and keeps the picture, the bar and the lyrics in step with it. SetMTV() chooses
 * the video and its subtitles; Story() then starts the player and, once a frame, lets
 * ShowProgress() and ShowLyrics() read the player's own frame and time, so a pause or a faster
 * speed needs no extra care. The song's end is known from song_, which PlayMTV() renews at each
 * start.
 */
#include "nimbra/modules/vocabulary/words/MTVWordModule.h"

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/media/VideoPlayer.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/lesson/book/UISubtitle.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/module/ContentTally.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/props/TapFigure.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr float kVideoHeight = 1180;
constexpr float kWidestVideo = 2100;
constexpr float kVideoOffset = 310;
constexpr Vec2 kShareOfArea{0.7f, 0.53f};
constexpr Vec2 kFullBar{1000, 43};
constexpr float kFastForward = 10;

// Up to the end of the word that is sung when that share of the line's time is over.
float WithWholeWords(const std::u32string& letters, float share) {
  // In "we all sing", 11 letters long, a share of 0.3 starts the search at 3 and finds the space
  // at 6, which gives 6.5 / 11, about 0.59. The half puts the limit inside the space, clear of the
  // letters beside it. In the last word, or in an empty line, no space is found and the result is
  // 1.
  const size_t end = letters.find(U' ', size_t(share * letters.size()));
  return end == letters.npos ? 1 : (end + 0.5f) / letters.size();
}

}  // namespace

void MTVWordModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("Theatre", Theatre)("Holder", Holder)("Below", Below)("ProgressFillBar", ProgressFillBar);
  fields("Lyrics", Lyrics)("MTVvideoImage", MTVvideoImage)("MTVvideoPlayer", MTVvideoPlayer);
  fields.Operation("PlayMTV", [this] { PlayMTV(); });
  fields.Operation("PauseMTV", [this] { PauseMTV(); });
  fields.Operation("SpeedUpMTV", [this] { SpeedUpMTV(); });
}

void MTVWordModule::OnInit() {
  DownloadManager::DropWhatFails(*MTVvideoPlayer);
  SetMTV(TextOf(Member(CurrentJsonData, "mtv")));
  FitToScreen(this, [this] {
    const Vec2 screen = Stage::Current().ScreenSize();
    // A screen of 1600 by 1200 gives a width of 1573; one of 2400 by 1080 would give 2622 and is
    // held at 2100.
    const Vec2 size(std::min(screen.x * kVideoHeight / screen.y, kWidestVideo), kVideoHeight);
    MTVvideoImage->object->SetSize(size);
    MTVvideoImage->object->SetLocalPosition({-size.x / 2 - kVideoOffset, 0, 0});
  });
}

void MTVWordModule::StartLesson() {
  LessonModule::StartLesson();
  if (IconObject && LessonRoom::S().LessonType() == LESSON_TYPE::Talk) IconObject->SetActive(false);
}

void MTVWordModule::SetMTV(const std::string& index) {
  const Lecture::LectureVideo* video = LectureDataParser::TryGetVideo(*LessonData, index);
  // An address that comes with the video's record goes first; without one, the path of the
  // downloaded file is used.
  MTVvideoPlayer->url =
      video && !video->presignurl().empty()
          ? DataTransTool::GetPlayURL(*video)
          : DownloadManager::GetFilePath(LessonContent().GetMtvUrl(index)).string();
  if (video && !video->en_srt_url().empty())
    lyrics_.Init(DownloadManager::GetFilePath(video->en_srt_url()));
}

Routine MTVWordModule::Story() {
  FitToScreen(this, [this] { FitTheatre(); });
  Theatre->SetActive(true);

  // The teacher speaks during the song only when she misses the child, and that ends it.
  bool calls = false;
  for (PlayMTV(); !song_.Ended() && !(calls && !IsTeacherSpeaking()); co_await NextFrame()) {
    // Kept for the next test of the loop, which thereby notices the frame in which her speech is
    // over.
    calls = IsTeacherSpeaking();
    ShowProgress();
    ShowLyrics();
  }
  ShowSoftly(*Lyrics->object, false);
  ShowSoftly(PlateOf(*ProgressFillBar), false);
  // A player that isn't ready even now has shown nothing, so the tally is told.
  if (!MTVvideoPlayer->IsPrepared())
    ContentTally::OfLesson().PassOver(*this, "can't play its song");
  for (const int word : LessonContent().GetAllWordIndex())  // it sang of them
    if (const Lecture::Word* record = RecordOf(word)) Remember(Learnt::Of(*record));
}

// The frame lies around what is seen of the film.
void MTVWordModule::FitTheatre() {
  const Vec2 room = MTVvideoImage->object->Size();
  // Until the film's size is known, it is taken to fill its room.
  const Vec2 film = MTVvideoPlayer->IsPrepared() ? Vec2(MTVvideoPlayer->Size()) : room;
  Holder->SetSize(film * ScaleToFit(film, room));
  const float scale = ScaleToFit(Holder->Size(), object->Size() * kShareOfArea);
  Holder->SetLocalScale(scale);
  // Half the scaled height: a holder 1000 high at scale 0.6 puts this at -300.
  Below->SetAnchoredPosition({0, -Holder->Size().y * scale / 2});
}

void MTVWordModule::ShowProgress() {
  const int frames = MTVvideoPlayer->FrameCount(), shown = MTVvideoPlayer->Frame() + 1;
  // No frame has been decoded yet, so there is neither a picture to show nor a length to divide
  // by.
  if (frames == 0 || shown == 0) return;
  MTVvideoImage->texture = MTVvideoPlayer->Picture();
  // True at the first picture only: the film's real size is known now, and the frame is fitted to
  // it before it appears.
  if (!MTVvideoImage->Enabled()) FitTheatre();
  MTVvideoImage->SetEnabled(true);
  // Counting from 1 fills the bar at the last frame: of 100 frames, number 49 gives 500 and number
  // 99 gives 1000.
  ProgressFillBar->SetSize({kFullBar.x * shown / frames, kFullBar.y});
}

// A line stays until the next one.
void MTVWordModule::ShowLyrics() {
  const double time = MTVvideoPlayer->Time();
  const SubtitleInfo* line = nullptr;
  // The last cue that has begun wins, which relies on their being in order of time.
  for (const SubtitleInfo& cue : lyrics_.subtitleInfos)
    if (cue.StartTime <= time) line = &cue;
  // The text is decoded and set only when the line changes, not in every frame.
  if (std::exchange(line_, line) != line) {
    const std::string text = line ? line->SubtitleText : "";
    letters_ = DecodeUtf8(text);
    Lyrics->SetText(text);
  }
  Lyrics->object->SetActive(line);
  if (!line) return;
  // A cue from 10 to 14 s gives 0.25 at 11 s. Past its end the share is 1, and a cue without
  // length never reaches the division.
  const float share =
      time < line->EndTime ? (time - line->StartTime) / (line->EndTime - line->StartTime) : 1;
  Lyrics->UpdateSubtitle(WithWholeWords(letters_, share), true);
}

void MTVWordModule::ListAnswers(Answers& answers) const {
  for (TapFigure* dancer : Theatre->FindAllBelow<TapFigure>(Among::Shown))
    answers.TryOut(dancer->object);
}

void MTVWordModule::ResumeApp() {
  // A song that has ended mustn't start again when the app comes back.
  if (!song_.Ended()) PlayMTV();
}

void MTVWordModule::PlayMTV() { song_ = MTVvideoPlayer->Play(); }

void MTVWordModule::PauseMTV() { MTVvideoPlayer->Pause(); }

void MTVWordModule::SpeedUpMTV() {
  MTVvideoPlayer->speed = kFastForward;
  SetTeacherSpeed(kFastForward);
}

}  // namespace nimbra
