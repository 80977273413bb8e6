/*
 * Plays one film in parts and has the child dub it. `OnInit` reads the parts' starts and prepares
 * the film before `Story` walks through them: each part is shown with its sound, then again
 * without, dubbed by the teacher or the child. `PlayVideo` starts each showing and puts its handle
 * in `playing_`, which `Listen` watches to end the child's turn and `ResumeApp` checks before it
 * goes on. The score reaches `ChildDubs` through `score_`, which the recorder's callback fills.
 */
#include "nimbra/modules/reading/VoiceActingModule.h"

#include <algorithm>

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/RawImage.h"
#include "engine/media/VideoPlayer.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/book/UISubtitle.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/module/ContentTally.h"
#include "nimbra/lesson/room/LessonRoom.h"

namespace nimbra {
namespace {

// Also the stars for a pass at the first try; a pass at the second earns 2, at the third 1.
constexpr int kTries = 3;
constexpr Vec2 kLargestPicture{2100, 1180};
constexpr float kPictureShift = 310;
constexpr Vec2 kFullBar{1000, 43};

}  // namespace

void VoiceActingModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("Subtitle", Subtitle)("MTVvideoImage", MTVvideoImage)("Window", Window);
  fields("MTVvideoPlayer", MTVvideoPlayer)("ProgressFillBar", ProgressFillBar);
  fields("TeacherMark", TeacherMark)("ChildMark", ChildMark)("EndCard", EndCard);
  fields.Operation("PlayMTV", [this] { PlayMTV(); });
  fields.Operation("PauseMTV", [this] { PauseMTV(); });
  fields.Operation("SpeedUpMTV", [this] { SpeedUpMTV(); });
}

void VoiceActingModule::OnInit() {
  LessonModule::OnInit();
  DownloadManager::DropWhatFails(*MTVvideoPlayer);
  ReadTimeline();
  Require(1, "part to speak", starts_.size());
  // One of its values is the film's key, whatever their order.
  const Json& video = Member(CurrentJsonData, "video");
  const auto film = std::find_if(video.begin(), video.end(), [this](const Json& value) {
    return LectureDataParser::TryGetVideo(*LessonData, TextOf(value));
  });
  // If no value names a video, the first is handed on all the same, so that the error in `SetMTV`
  // shows it.
  SetMTV(TextOf(film == video.end() ? Element(video, 0) : *film));
}

void VoiceActingModule::ReadTimeline() {
  for (const Json& entry : Member(CurrentJsonData, "input_timeline")) {
    const std::optional<float> start = ParseFloat(TextOf(entry));
    // A bad entry ends the list instead of being left out: a part's index is also its page's, so a
    // gap would give later parts the wrong lines. The parts before it are kept.
    if (!start || std::ssize(starts_) == LessonContent().GetBookPagesCount())
      return PrintError("Part {0} of {1} has no start or no page", starts_.size(), ModuleName);
    starts_.push_back(*start);
  }
}

// --- The player ---

void VoiceActingModule::SetMTV(const std::string& key) {
  const Lecture::LectureVideo* video = LectureDataParser::TryGetVideo(*LessonData, key);
  if (!video)
    return PrintError("{0} names the video \"{1}\", which the lesson lacks", ModuleName, key);
  MTVvideoPlayer->url = DataTransTool::GetPlayURL(*video);
  MTVvideoPlayer->Prepare().Then(this, [this] {
    MTVvideoPlayer->SetFrame(0);  // the window is not black when it comes
    FitToScreen(this, [this] { FitPicture(); });
  });
}

// The picture is as wide as the screen's shape asks; its holder brings it into the window.
void VoiceActingModule::FitPicture() {
  // The film's size and picture are read below, so there is nothing to fit before it is prepared.
  if (!MTVvideoPlayer->IsPrepared()) return;
  const Vec2 screen = Stage::Current().ScreenSize();
  // A screen of 1024 x 768 gives a width of 1024 * 1180 / 768, about 1573. One of 2400 x 1080
  // would give 2622 and is held at 2100.
  const Vec2 size{std::min(screen.x * kLargestPicture.y / screen.y, kLargestPicture.x),
                  kLargestPicture.y};
  SceneObject& picture = *MTVvideoImage->object;
  picture.SetSize(size);
  picture.SetLocalPosition({-kPictureShift, 0, 0});
  MTVvideoImage->texture = MTVvideoPlayer->Picture();
  MTVvideoImage->SetEnabled(true);

  if (!Window) return;
  const Vec2 film = MTVvideoPlayer->Size();
  // The film's fit in the window over its fit in the picture; if both boxes have the same size,
  // this is 1 and the holder is not scaled.
  const float scale = ScaleToFit(film, Window->Size()) / ScaleToFit(film, size);
  picture.Parent()->SetLocalScale(scale);
  // Takes back the picture's shift, which the holder's scale has changed too: at 0.5 the shift
  // counts as -155, and the holder moves by 155.
  picture.Parent()->SetAnchoredPosition({kPictureShift * scale, 0});
}

void VoiceActingModule::PlayMTV() { MTVvideoPlayer->Play(); }

void VoiceActingModule::PauseMTV() { MTVvideoPlayer->Pause(); }

// The same value goes to the film and to the teacher, so that she is not left behind by a part she
// dubs.
void VoiceActingModule::SpeedUpMTV() { SetTeacherSpeed(MTVvideoPlayer->speed = 10); }

void VoiceActingModule::PauseApp() { PauseMTV(); }

void VoiceActingModule::ResumeApp() {
  // When no part is running, for instance before the first one, the film must stay still.
  if (!playing_.Running()) return;
  // A child who had not begun to speak is asked again, and has the whole part for it.
  const bool asksAgain = RecordManager::S().CurrentState() == RecordManager::State::Held;
  // `PlayVideo` replaces `playing_`, and `Listen` looks at that member in each check, so its wait
  // goes on with the new run.
  asksAgain ? void(PlayVideo(part_, ChildMark)) : PlayMTV();
}

// A module that is skipped stays for its way out.
void VoiceActingModule::OnDisable() {
  if (MTVvideoPlayer) PauseMTV();
}

RoutineHandle VoiceActingModule::PlayVideo(int part, const SceneObject* dubber) {
  // Two runs at once would both move the bar, and the older one would pause the film at its own
  // end.
  playing_.Stop();
  // Kept for `ResumeApp`, which may have to start the same part again.
  part_ = part;
  TeacherMark->SetActive(dubber == TeacherMark);
  ChildMark->SetActive(dubber == ChildMark);
  MTVvideoPlayer->mute = dubber != nullptr;
  return playing_ = Tell(Playing(part));
}

Routine VoiceActingModule::Playing(int part) {
  VideoPlayer& player = *MTVvideoPlayer;
  const int frames = player.FrameCount();
  // A part ends where the next begins, and the last one at the film's end. At 24 frames a second a
  // start of 4.5 seconds is frame 108; a start beyond the film is held at its last count.
  const auto frameOf = [&](size_t i) {
    return i < starts_.size() ? int(std::clamp<double>(starts_[i] * player.FrameRate(), 0, frames))
                              : frames;
  };
  const int first = frameOf(part), end = frameOf(part + 1);
  Subtitle->SetText(LineOf(part));
  PauseMTV();
  // Starts that are equal, out of order or beyond the film leave nothing to play. The line is set
  // by then, and the caller goes on at once.
  if (first >= end) co_return;

  Dissolve(MTVvideoImage->object);  // back to the part's begin, or on to the next scene
  co_await player.SetFrame(first);
  // The words take as long as the part: frames 108 to 204 at 24 a second make 4 seconds.
  Subtitle->StartKaraoke((end - first) / player.FrameRate(), true);
  const Completion filmEnd = player.Play();
  // The lesson may have been paused while the frame was sought, and `Play` would run on in spite
  // of it.
  if (LessonRoom::LessonPause()) PauseMTV();
  // The film's own end counts as well, since the last part ends at the frame count, which the
  // current frame may never reach.
  while (player.Frame() < end && !filmEnd.Ended()) {
    // The bar shows the share of the whole film: frame 300 of 1200 gives a width of 250. `first`
    // is the least, in case the player still reports a frame from before the jump.
    ProgressFillBar->SetSize({kFullBar.x * std::max(player.Frame(), first) / frames, kFullBar.y});
    co_await NextFrame();
  }
  PauseMTV();
}

// --- The story ---

Routine VoiceActingModule::Story() {
  // `OnInit` does not wait for the film, so it may still be loading here.
  if (!MTVvideoPlayer->url.empty()) co_await MTVvideoPlayer->Prepare();
  // The loop below then has no turn, and the story goes straight to its end card.
  if (!MTVvideoPlayer->IsPrepared())
    ContentTally::OfLesson().PassOver(*this, "can't play its film");
  for (int part = 0; part < std::ssize(starts_) && MTVvideoPlayer->IsPrepared(); ++part) {
    co_await PlayVideo(part);
    // Parts 0, 2, 4 are the teacher's and 1, 3, 5 the child's. A child's part whose page has no
    // line is only shown with its sound.
    if (part % 2 == 0) {
      // Not awaited, so that her voice runs along with the muted film; the film decides when the
      // part is over.
      SayPage(part);
      co_await PlayVideo(part, TeacherMark);
    } else if (HasLine(part)) {
      co_await SetTeacherAnimoji("command_sentence");
      co_await ChildDubs(part);
    }
  }
  // A part may still run if the last score came before its end.
  playing_.Stop();
  MTVvideoPlayer->Stop();
  Subtitle->Reset();
  Subtitle->object->SetActive(false);  // with the marks
  ProgressFillBar->SetSize(kFullBar);
  EndCard->SetActive(true);
}

Routine VoiceActingModule::ChildDubs(int part) {
  // `stars` also counts the tries left. After the third failure it is 0, and the part ends without
  // a star and without another command.
  for (int stars = kTries;;) {
    co_await Listen(part);
    // No score at all counts as 0 and so as a failed try.
    if (score_.value_or(0) >= Const::S().RIGHT_SCORE) {
      // Begun before the star and awaited after it, so that the star flies during the praise.
      const Turn praise = SetTeacherAnimoji("feedback_positive");
      LessonStars::S().FlyStar(stars);
      co_return co_await praise;
    }
    co_await SetTeacherAnimoji("feedback_negative");
    if (--stars == 0) break;
    co_await SetTeacherAnimoji("feedback_command");
  }
}

// The part's end is also the end of the child's turn, and what it has said until then is scored.
Routine VoiceActingModule::Listen(int part) {
  RecordManager& recorder = RecordManager::S();
  // A score left from the last try would end both waits at once.
  score_.reset();
  recorder.StartEvalRecord({this, [this](float score) { score_ = score; }}, LineOf(part),
                           {.fileName = Format("VoiceActing_{0}", part)});
  PlayVideo(part, ChildMark);
  // Whichever comes first. An early score leaves the part running until the next `PlayVideo` or
  // the end of the story stops it.
  co_await Until([this] { return score_ || !playing_.Running(); });
  if (!score_) recorder.EndRecording();
  // The score may come some time after the recording has ended; once the recorder expects no
  // answer, `score_` stays empty.
  co_await Until([&] { return score_ || !recorder.MayAnswer(); });
}

}  // namespace nimbra
