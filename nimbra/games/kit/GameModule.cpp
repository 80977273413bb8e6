#include "nimbra/games/kit/GameModule.h"

#include <set>

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/io/Format.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/lesson/parts/TouchSparkle.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/sound/Cheer.h"

namespace nimbra {
namespace {

constexpr float kMusicIn = 1;
constexpr float kMusicOut = 0.5f;

std::vector<int> Arranged(std::vector<int> items, bool sorted, bool distinct) {
  if (sorted) std::ranges::sort(items);
  std::set<int> seen;
  if (sorted || distinct) std::erase_if(items, [&](int item) { return !seen.insert(item).second; });
  return items;
}

}  // namespace

void GameModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("Music", Music)("MusicVolume", MusicVolume)("Sparkles", Sparkles);
}

// --- Its life ---

void GameModule::StartLesson() {
  if (!Music.empty() && cutShort_ != Spoken::NoSentence)
    AudioManager::S().PlayBGM(Music, MusicVolume, kMusicIn);
  LessonModule::StartLesson();
}

void GameModule::SayStartSentence() {
  if (cutShort_ != Spoken::NoSentence) return LessonModule::SayStartSentence();
  if (IconObject) IconObject->SetActive(false);
  Delay(0, [this] { OnEndSentenceFinish(); });  // the lesson is still busy starting it
}

void GameModule::OnStartSentenceFinish() {
  if (cutShort_ == Spoken::BothSentences) return SayEndSentence();
  if (cutShort_) return OnEndSentenceFinish();
  if (Sparkles) object->GetOrAdd<TouchSparkle>();
  LessonModule::OnStartSentenceFinish();
}

void GameModule::End() {
  StopSounds();
  if (!Music.empty()) AudioManager::S().StopBGM(kMusicOut);
}

// It has been skipped, or the lesson has been left.
void GameModule::OnDisable() {
  StopSounds();
  StopHand();
}

// --- Content ---

std::vector<int> GameModule::PagePool(Pool rule) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  LoadAvailablePagesRangeUnSort();
  std::vector<int> pages = AvailableBookPages();
  if (rule.ignoresRange || (rule.emptyRangeIsAll && AvailablePages.empty())) {
    pages = Indexes(lesson.GetBookPagesCount());
    rule.coversInRange = false;
  }
  std::erase_if(pages, [&](int page) {
    return (!rule.coversInRange && lesson.IsCoverPage(page)) ||
           (rule.needsWords && !lesson.ContainsWords(page));
  });
  return Arranged(std::move(pages), rule.sorted, rule.distinct);
}

std::vector<int> GameModule::WordPool(Pool rule) {
  LoadAvailablePagesRangeUnSort();
  if (rule.ignoresRange) return LessonContent().GetAllWordIndex();
  if (HasPagesRange() && AvailablePages.empty() && !rule.emptyRangeIsAll) return {};
  return Arranged(AvailableWords(), rule.sorted, rule.distinct);
}

void GameModule::EndUnless(int least, const std::string& thing, int found, Spoken spoken) {
  if (!Require(least, thing, found)) cutShort_ = spoken;
}

std::vector<int> GameModule::WrongOnes(int right, const std::vector<int>& pool, int count,
                                       const Likeness& alike) {
  return WrongFirst(right, DrawDistinct(pool, std::ssize(pool), {right}), alike, count);
}

std::shared_ptr<Texture> GameModule::PictureOf(int page) {
  std::shared_ptr<Texture> picture = pictures_[page].lock();
  if (picture) return picture;
  const std::string url = LessonContent().GetStoryPagePicFinalUrl(page);
  pictures_[page] = picture = DownloadManager::S().GetDownloadedImage(url);
  return picture;
}

Turn GameModule::SayPageWord(int page, const std::string& word) {
  const Lecture::BookPage* record = LessonContent().FindPage(page);
  if (!record) return {};
  // A page may have both "Polish" and "polish".
  const auto exact = record->words().find(word);
  const std::string id = exact != record->words().end()
                             ? exact->second
                             : LectureDataParser::GetPageWordAnimoji(*record, word);
  return id.empty() ? Turn() : SayUtterance(id);
}

// --- The child's move ---

Routine GameModule::WaitForMove(Help help) {
  auto idle = std::make_shared<IdleClock>(help.after);
  wait_ = idle;
  move_.reset();
  for (; !move_; co_await NextFrame()) {
    if (IsInPause || StopIfAway()) continue;
    if (help.heldWhileSheSpeaks && IsTeacherSpeaking()) continue;
    const IdleClock::Due due = idle->Tick();
    if (due.remind && help.remind) help.remind();
    if (due.showHand && help.showHand) help.showHand();
    if (due.answer && help.answer) std::exchange(help.answer, nullptr)();
  }
  idle.reset();
  help_.Stop();
}

bool GameModule::MakeMove(int move) {
  if (!TakesMoves()) return false;
  move_ = move;
  help_.Stop();
  StopHand();
  return true;
}

void GameModule::RestartIdleClock() {
  if (const std::shared_ptr<IdleClock> idle = wait_.lock()) idle->Reset();
}

void GameModule::HelpWith(Routine help) {
  help_.Stop();
  help_ = Tell(std::move(help));
}

// --- The hand ---

GameLead& GameModule::Lead() {
  if (!lead_) lead_ = GameLead::Make(object);
  return *lead_;
}

void GameModule::TapHandOn(const SceneObject* item, float after) {
  Lead().Follow(item);
  StartHand(after);
}

void GameModule::SlideHand(const SceneObject* from, const SceneObject* to, float after) {
  Lead().InitPos(from, to, true);
  StartHand(after);
}

void GameModule::StartHand(float after) {
  Lead().object->MoveToLast();
  after > 0 ? Lead().StartTimeing(after) : Lead().StartLead();
}

void GameModule::StopHand() {
  if (lead_) lead_->StopLead();
}

// --- Sounds ---

SoundHandle GameModule::PlaySound(const std::string& name, float volume, bool loop) {
  std::erase_if(sounds_, [](const SoundHandle& sound) { return !sound.Playing(); });
  return sounds_.emplace_back(SoundHandle::Play(name, volume, loop));
}

SoundHandle GameModule::PlayCheer(float volume) { return PlaySound(AnyCheer(), volume); }

void GameModule::StopSounds() {
  for (const SoundHandle& sound : std::exchange(sounds_, {})) sound.Stop();
}

}  // namespace nimbra
