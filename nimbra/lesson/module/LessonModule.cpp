#include "nimbra/lesson/module/LessonModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/io/Preferences.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/learner/EvalRecordUtil.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/hud/Applause.h"
#include "nimbra/lesson/hud/Herald.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/hud/PlaysIn.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/room/RunningLesson.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/brain/BrainExtends.h"
#include "nimbra/teacher/brain/BrainProxy.h"

namespace nimbra {
namespace {

constexpr Vec3 kSlide{15, 0, 0};  // the icon leaves to the left
constexpr float kSlideSeconds = 1;
constexpr float kAfterWordSound = 0.5f;

struct Running {
  Ref<LessonModule> module;
};

}  // namespace

void ReadField(LessonModule::StudyWordState& value, std::string_view text, const FieldContext&) {
  constexpr std::string_view kNames[] = {"today", "studied", "otherAll", "all"};
  const auto found = std::ranges::find(kNames, text);
  if (found == std::end(kNames)) throw std::runtime_error("is no study state");
  value = static_cast<LessonModule::StudyWordState>(found - kNames);
}

void LessonModule::Describe(Fields& fields) {
  fields("ContentGO", ContentGO)("TurnPageParent", TurnPageParent)("LessonText", LessonText);
  fields("EntranceDistance", EntranceDistance)("EntranceSeconds", EntranceSeconds);
  fields("EntranceEase", EntranceEase);
  fields("IconImageName", IconImageName)("LinkName", LinkName);
  fields("CurrentStudyWordsState", CurrentStudyWordsState);
  fields("PageSpeed", PageSpeed)("MinMaxCharCount", MinMaxCharCount);
}

// --- What it is ---

LessonModule* LessonModule::Current() { return Service<Running>().module; }

void LessonModule::MakeCurrent() { Service<Running>().module = this; }

void LessonModule::SetJsonData(Json data, std::shared_ptr<const Lecture::Lesson> lesson,
                               const Lecture::LessonModule& mDat) {
  CurrentJsonData = std::move(data);
  LessonData = std::move(lesson);
  ModuleData = &mDat;
}

LESSON_TYPE LessonModule::COMPATIBILITY_MODULE_LESSON_TYPE() const {
  const LESSON_TYPE type = LessonRoom::S().LessonType();
  if (type != LESSON_TYPE::Mix) return type;
  return LessonData->config().book_pages().empty() ? LESSON_TYPE::Vocabulary : LESSON_TYPE::Reading;
}

int LessonModule::LessonIndex_All() const {
  int count = 0;
  for (const Lecture::LessonModule& module : LessonData->config().module()) {
    if (ModuleRegistry::S().HasMark(module.session_name(), kFraming)) continue;
    ++count;
    if (module.session_name() == ModuleName) return count;
  }
  return 0;
}

// The message's name, not the tree's: that one was checked to be fit for a folder.
std::string LessonModule::GetModuleName() const { return ModuleData->session_name(); }

bool LessonModule::GetModuleIsHaveLivePic() const {
  return Member(CurrentJsonData, "use_real_picture") == true;
}

bool LessonModule::IsNewIcon() const {
  const bool isNew = ModuleRegistry::S().HasMark(ModuleName, kTallIcon);
  PrintProgress(Severity::Error, "-- {0} IsNewIcon:{1}", ModuleName, isNew ? "true" : "false");
  return isNew;
}

// --- Its life ---

void LessonModule::Init() {
  if (LessonText) LessonText->SetText(LinkName);
  OnInit();
  BrainConfig = std::make_shared<Proto::BrainConfig>(BrainExtends::CreateConfig());
  BrainExtends::InitAnimojis(*BrainConfig->mutable_action_config(), *ModuleData, *LessonData);
  BrainProxy::S().UpdateConfig(*BrainConfig);
}

void LessonModule::OnInit() { HideContentGO(); }

void LessonModule::StartLesson() {
  MakeIcon();
  UserDataManager::S().SendModuleStart(GetModuleName());
  EvalRecordUtil::NewModule(GetModuleName());
  LessonRoom::S().SendIOSModuleStart();
  IconObject ? ShowIcon() : Herald::OfLesson().Leave();
  NextStep();
}

void LessonModule::MakeIcon() {
  std::string name = ModuleData->icon_image_name();
  if (name.empty() && IconImageName.size() > 2) name = IconImageName;
  if (name.empty()) return;

  // Better no icon than a white square.
  std::shared_ptr<Sprite> picture = BuiltIn().Get<Sprite>("Texture/OpenImage/" + name);
  if (!picture) return;
  if (IconObject) IconObject->SetActive(false);
  IconObject = Instantiate("UI/Icon", object);
  IconObject->Child(0)->Get<Image>()->sprite = std::move(picture);
}

void LessonModule::ShowIcon() {
  SceneObject* picture = IconObject->Child(0);
  const bool isNew = IsNewIcon();
  if (isNew) picture->Get<Image>()->SetNativeSize();
  LessonPanel::OfLesson()->SetRectScale(picture, 0.872f, isNew ? 0.872f : 0.69f, true);
  SetDefaultEase(Ease::InOutSine);
  Tween::Scale(IconObject, 0.0f, 0.5f).From();
  Herald::OfLesson().PlayAround(picture);
}

void LessonModule::PlayZibboModuleStart() { SetMonsterState(MonsterStateType::MODULE_START); }

void LessonModule::PlayZibboModuleStartEnd() {
  SetMonsterState(MonsterStateType::MODULE_START_END);
}

void LessonModule::OnStartSentenceFinish() { Tell(OpenContent()); }

Routine LessonModule::OpenContent() {
  if (CanZibboSpeak()) co_await ZibboSpeak();
  if (IconObject) {
    IconObject->SetActive(true);
    Herald::OfLesson().MakeWay(*object);
    co_await Tween::MoveBy(IconObject, -kSlide, kSlideSeconds).With(Ease::InOutSine);
    Herald::OfLesson().LeaveTo(object);
  }
  ContentFadeIn();
}

bool LessonModule::CanZibboSpeak() {
  const std::string key = UserDataManager::S().UserID() + ModuleName;
  const int count = Prefs().GetInt(key);
  if (count >= Const::ZIBBO_SPEAK_COUNT) return false;
  Prefs().SetInt(key, count + 1);
  return true;
}

Routine LessonModule::ZibboSays(std::string clip) {
  co_await Seconds(AudioManager::S().PlayZibboAudio(clip, 0.5f));
}

Routine LessonModule::ZibboSpeak() { co_return; }

void LessonModule::ContentFadeIn() {
  if (IconObject) IconObject->SetActive(false);
  if (!ContentGO) return NextStep();
  ContentGO->SetActive(true);
  TweenContentGO();
}

void LessonModule::TweenContentGO() {
  if (EntranceSeconds <= 0) return NextStep();
  Tween::Move(ContentGO, ContentGO->Position() + Vec3(EntranceDistance, 0, 0), EntranceSeconds)
      .From()
      .With(EntranceEase)
      .Then(this, [this] { NextStep(); });
}

void LessonModule::HideContentGO() {
  if (ContentGO) ContentGO->SetActive(false);
}

Routine LessonModule::Story() { co_return; }

Routine LessonModule::TellStory() {
  co_await Story();
  IfAway({});
  PlaysIn* place = object->Get<PlaysIn>();
  if (place) place->CloseShow();
  const float string = place ? place->HangAt : 0;
  if (place && place->OwnCheer) {
    if (string > 0) {
      Garland& garland = Garland::Across(object, string);
      garland.delay = place->HangAfter;
      garland.Hang(Named());
    }
  } else if (!HasMark(kClosing)) {
    Applaud(object, Named(), place ? place->CheerAt : Vec2(0), string,
            place ? place->HangWidth : 0);
  }
  SayEndSentence();
}

void LessonModule::OnEndSentenceFinish() { RunningLesson::Current().NextModule(); }

void LessonModule::ShowWordCardOnModulesEnding(bool review) {
  const Ref<LessonPanel> panel = LessonPanel::OfLesson();
  CardShowing = panel;
  if (panel) panel->ShowFlashCardOnModulesEnding({this, [this] { CardShowing = false; }}, review);
}

void LessonModule::HideWordCardOnModulesEnding() {
  if (const Ref<LessonPanel> panel = LessonPanel::OfLesson()) panel->HideFlashCardOnModulesEnding();
}

void LessonModule::Abandon() {
  abandoned_ = true;
  CardShowing = false;
  SetEnabled(false);
  object->GetOrAdd<CanvasGroup>()->raycast = false;
  StopAllRoutines();
}

void LessonModule::StopModule() {
  UserDataManager::S().SendModuleEnd(GetModuleName());
  LessonRoom::S().SendIOSModuleEnd();
  CurrentStep = 0;
  heldTurn_.Cancel();
  object->Destroy();
  RecordManager::S().ClearRecordAction();
}

RoutineHandle LessonModule::PlaySound(int word) {
  return LessonRoom::S().StartRoutine(PlayWordSound(LessonContent().GetLessonSoundAudioUrl(word)));
}

RoutineHandle LessonModule::PlaySound(const Lecture::Word& word) {
  return LessonRoom::S().StartRoutine(PlayWordSound(word.sound()));
}

Routine LessonModule::PlayWordSound(std::string url) {
  Print("PlaySound url: {0}", url);
  const Ref<LessonModule> asker = Current();
  if (!url.empty()) {
    const AudioManager::Clip clip = DownloadManager::S().GetDownloadedAudio(url);
    if (clip) AudioManager::S().PlaySoundEffect(clip);
    co_await Seconds(clip ? clip->Length() : kAfterWordSound);
  }
  co_await RealSeconds(kAfterWordSound);
  if (asker) asker->Attempt([&] { asker->PlaySoundFinish(); });
}

// --- Steps ---

void LessonModule::UpdateStep() {
  if (CurrentStep == 1) {
    SayStartSentence();  // which may lead on at once
  } else if (CurrentStep == 2) {
    Tell(TellStory());
  }
}

void LessonModule::NextStep() {
  ++CurrentStep;
  IfAway({});
  Attempt([this] { UpdateStep(); });
}

void LessonModule::SetStep(int step) {
  Print("--SetStep - {0}", step);
  CurrentStep = step;
  IfAway({});
  Attempt([this] { UpdateStep(); });
}

// --- Words and pages ---

void LessonModule::LoadAvailablePagesRangeUnSort() {
  AvailablePages.clear();
  for (const std::string& entry : ModuleData->available_pages_range()) {
    if (const std::optional<int> page = ParseInt(entry)) {
      AvailablePages.push_back(*page);
    } else {
      PrintError("{0} of {1} holds \"{2}\", which is no number", Available_Pages_Range, ModuleName,
                 entry);
    }
  }
}

void LessonModule::LoadAvailablePagesRange() {
  LoadAvailablePagesRangeUnSort();
  const std::set<int> distinct(AvailablePages.begin(), AvailablePages.end());
  AvailablePages.assign(distinct.begin(), distinct.end());
}

std::vector<int> LessonModule::GetCurrentStateWordsIndex(std::vector<StudyWordState> inputState) {
  if (!inputState.empty()) CurrentStudyWordsState = std::move(inputState);
  const LessonAssetsUrlManager& lesson = LessonContent();

  std::vector<int> words;
  for (const StudyWordState state : CurrentStudyWordsState) {
    if (state == StudyWordState::OtherAll && CurrentStudyWordsState.size() > 1) {
      PrintError("The ClassModule _{0}_ StudyState is Error", object->name);
      return lesson.GetAllWordIndex();
    }
    std::vector<int> some = state == StudyWordState::Today     ? lesson.GetTodayWordIndex()
                            : state == StudyWordState::Studied ? lesson.GetStudiedWordIndex()
                                                               : lesson.GetAllWordIndex();
    if (state == StudyWordState::OtherAll) {
      for (const int today : lesson.GetTodayWordIndex()) std::erase(some, today);
    }
    words.insert(words.end(), some.begin(), some.end());
  }
  return words;
}

std::vector<int> LessonModule::AvailableWords() const {
  const LessonAssetsUrlManager& lesson = LessonContent();
  if (AvailablePages.empty()) return lesson.GetAllWordIndex();

  std::vector<int> words;
  for (const int word : AvailablePages) {
    if (word >= 0 && word < lesson.GetWordsCount()) {
      words.push_back(word);
    } else {
      PrintError("{0} of {1} holds {2}, which is no word", Available_Pages_Range, ModuleName, word);
    }
  }
  return words;
}

std::vector<int> LessonModule::AvailableBookPages() const {
  const LessonAssetsUrlManager& lesson = LessonContent();
  std::vector<int> pages;
  if (!HasPagesRange()) {
    for (int page = 0; page < lesson.GetBookPagesCount(); ++page)
      if (!lesson.IsCoverPage(page)) pages.push_back(page);
    return pages;
  }
  for (const int page : AvailablePages) {
    if (LectureDataParser::TryGetBookPage(*LessonData, page)) {
      pages.push_back(page);
    } else {
      PrintError("{0} of {1} holds {2}, which is no page", Available_Pages_Range, ModuleName, page);
    }
  }
  return pages;
}

std::string LessonModule::NameOf(const Lecture::Word& word) {
  return word.word().empty() ? word.name() : word.word();
}

std::string LessonModule::NameOf(int word) { return LessonContent().GetLessonWordName(word); }

std::shared_ptr<Skeleton> LessonModule::CreateWordSDA(int wordIndex) {
  return LessonContent().CreateWordSDA(wordIndex);
}

std::shared_ptr<Skeleton> LessonModule::CreateWordSquareSDA(int wordIndex) {
  return LessonContent().CreateWordSquareSDA(wordIndex);
}

const Lecture::Word* LessonModule::RecordOf(int word) const {
  return LectureDataParser::TryGetWord(*LessonData, std::to_string(word));
}

std::string LessonModule::LineOf(int page) { return LessonContent().GetStoryPageLineUrl(page); }

void LessonModule::ReportPageStart(int page) const {
  const Lecture::BookPage* record = LectureDataParser::TryGetBookPage(*LessonData, page);
  UserDataManager::S().SendPageStart(page, record ? std::optional(record->id()) : std::nullopt);
}

void LessonModule::ReportWord(int word) {
  if (const auto* record = LessonContent().FindWord(word)) Remember(Garland::Item::Of(*record));
  UserDataManager::S().SendWordInfo(word, NameOf(word), LessonContent().GetWordID(word));
}

void LessonModule::ReportWord(int position, const Lecture::Word& word) {
  Remember(Garland::Item::Of(word));
  UserDataManager::S().SendWordInfo(position, NameOf(word), word.id());
}

int LessonModule::CalculateTextFontSize(const std::string& line, int maxFontSize,
                                        int minFontSize) const {
  const auto [shortest, longest] = MinMaxCharCount;
  const float share = float(CharacterCount(line) - shortest) / std::max(longest - shortest, 1);
  return static_cast<int>(Lerp<float>(maxFontSize, minFontSize, share));
}

}  // namespace nimbra
