#include "nimbra/modules/reading/BooksReview.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/book/LivelyPage.h"
#include "nimbra/lesson/book/PageFinger.h"
#include "nimbra/lesson/book/WordMarker.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/modules/reading/MusicButton.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kShortestReading = 2.5f;
constexpr float kAfterReading = 2;
constexpr float kPopSeconds = 0.3f;
constexpr int kLongestSingleLine = 50;  // better a little smaller than one word on a second line
constexpr float kMusicLevel = 0.3f;

const Lecture::BookPage& ReadingOf(int page) { return *LessonContent().FindPage(page); }

}  // namespace

void BooksReview::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("page", page)("rawImage", rawImage)("rotation", rotation)("root", root);
  fields("Figures", Figures)("Finger", Optional(Finger))("Marker", Marker)("BgOff", BgOff);
}

void BooksReview::OnInit() {
  LessonModule::OnInit();
  BgOff->onSwitch = {this, [this](bool on) { SwitchMusic(on); }};
  ChoosePages();
  if (Require(1, "page besides the cover", Pages.size())) ShowPage(Pages.front());
}

// Those of the module's range, which counts the cover; else all but the cover.
void BooksReview::ChoosePages() {
  LoadAvailablePagesRangeUnSort();
  Pages = AvailablePages;
  const auto recordOf = [this](int page) {
    return LectureDataParser::TryGetBookPage(*LessonData, page);
  };
  const auto unknown = std::ranges::find(Pages, nullptr, recordOf);
  if (unknown != Pages.end()) {
    PrintError("{0} names page {1}, which the book does not have", ModuleName, *unknown);
    Pages.clear();
  }
  if (!Pages.empty()) return;
  for (int page = 0; page < LessonContent().GetBookPagesCount(); ++page)
    if (recordOf(page) && !LectureDataParser::IsCoverPage(recordOf(page))) Pages.push_back(page);
}

// --- The story ---

void BooksReview::SayStartSentence() {
  StartMusic();
  ModuleBuilder::Play(*ModuleData, "StartSentence", *this);
}

Routine BooksReview::Story() {
  if (Pages.empty()) co_return;
  for (size_t turn = 0; turn < Pages.size(); ++turn) {
    if (turn > 0) BringPage(Pages[turn]);  // the first has just slid in
    co_await ReadPage(Pages[turn]);
  }
  KeepLastPage(kPopSeconds);  // it makes room for all of them, on a string
  root->SetActive(false);
}

void BooksReview::SayEndSentence() {
  EndMusic();
  BgOff->object->SetActive(false);  // it has nothing left to switch
  ModuleBuilder::Play(*ModuleData, "EndSentence", *this);
}

void BooksReview::BringPage(int next) {
  KeepLastPage(kPopSeconds);
  ShowPage(next);
  root->SetLocalScale(0.1f);
  Tween::Scale(root, 1, kPopSeconds);
}

Routine BooksReview::ReadPage(int shown) {
  const Lecture::BookPage& record = ReadingOf(shown);
  const Turn turn = PlayPageNormal(record);
  Marker->Follow(record.line(), turn.seconds - kSilenceAfterLine);
  const float reading = std::max(turn.seconds - 0.1f, kShortestReading);
  rotation->SetLocalEuler({0, 0, -1});
  Tween::Rotate(rotation, 3.0f, reading - 0.2f);
  co_await Seconds(reading);
  LivelyPage* life = Figures->Get<LivelyPage>();
  if (life && Finger && std::exchange(_firstPage, false)) Tell(life->ShowTouch(Finger));
  co_await Seconds(kAfterReading);
}

// It slides away to the left, under the next one, which grows.
void BooksReview::KeepLastPage(float seconds) {
  const Ref<SceneObject> last = root->Clone(ContentGO);
  last->name = "LastPage";
  last->MoveToFirst();
  Tween::MoveBy(last, {-15, 0, 0}, seconds).With(Ease::OutSine);
  Delay(seconds, [last] {
    if (last) last->Destroy();
  });
}

void BooksReview::ShowPage(int next) {
  const Lecture::BookPage& record = ReadingOf(next);
  const std::string& line = record.line();
  Marker->Clear();
  page->SetText(line);
  page->SetFontSize(CalculateTextFontSize(line, 90, 43));
  page->SetWrap(CharacterCount(line) > kLongestSingleLine);
  rawImage->texture = DownloadManager::S().GetDownloadedImage(record.pic());
  Figures->DestroyChildren();
  if (Figures) figures_.Enliven(*rawImage, *Figures, next);
}

// --- The music ---

void BooksReview::StartMusic() {
  AudioManager& audio = AudioManager::S();
  bgV = std::exchange(audio.BgmVolume, kMusicLevel);
  audio.PlayBGM("book_review", kMusicLevel);
}

// It comes back as loud as it was under her voice.
void BooksReview::SwitchMusic(bool on) {
  if (!bgV) return;
  const float level = on ? kMusicLevel : 0;
  AudioManager::S().SetBgmVolume(level * kMusicLevel);
  AudioManager::S().BgmVolume = level;  // which a fade that still runs goes by
}

void BooksReview::EndMusic() {
  const std::optional<float> level = std::exchange(bgV, std::nullopt);
  AudioManager* audio = AudioManager::TryGet();
  if (!level || !audio) return;
  // Only the level: music that the child has switched off must not come back for its fade.
  audio->BgmVolume = *level;
  audio->SetNextMusicName("");  // in case it has yet to begin
  audio->StopBGM();
}

}  // namespace nimbra
