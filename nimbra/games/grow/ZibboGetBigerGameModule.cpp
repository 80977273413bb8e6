#include "nimbra/games/grow/ZibboGetBigerGameModule.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Palette.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int kPlanes = 3;
constexpr int kUnits = 3;  // for a word
constexpr float kUnitGrowth = 0.3f;
constexpr float kCompanionScale = 3.4f;
constexpr float kCompanionRest = 4;
constexpr float kHalfWaves = 7.5f, kWaveHeight = 20;  // of a flight
constexpr float kPopSeconds = 0.6f;
constexpr float kPulsed = 1.6f;
constexpr float kConfettiEvery = 1.215f;
constexpr Color kRed{1, 0, 0, 1};
constexpr char kPopSound[] = "AlbumSound/BGM_xiangce_BT";

Tween PopUp(SceneObject* thing) {
  return Tween::Scale(thing, 1.0f, kPopSeconds).With(Ease::OutElastic);
}

}  // namespace

void ZibboGetBigerGameModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("scaleRect", scaleRect)("Zibo", Zibo)("Red", Red)("EndFigure", EndFigure);
  fields("ZiboSpine", ZiboSpine)("RedSpine", RedSpine)("EndSpine", EndSpine);
  fields("EffectZibo", EffectZibo)("effectPoint", effectPoint);
  fields("Head", Head)("Mark", Mark);
  fields("FlyTime", FlyTime)("FlyRect", FlyRect)("PlaneText", PlaneText)("Blank", Blank);
  fields("_flyStartPos", _flyStartPos)("_flyToPos", _flyToPos)("_flyEndPos", _flyEndPos);
  fields("_StarRect", _StarRect)("StarStartPos", StarStartPos)("StarEndPos", StarEndPos);
  fields("StarS", StarS)("DownTimeBar", DownTimeBar)("DownTimePoint", DownTimePoint);
  fields("YellowColor", YellowColor);
}

void ZibboGetBigerGameModule::OnInit() {
  _allContent = WordsOfLesson();
  EndUnless(1, "word", _allContent.size(), Spoken::BothSentences);
  _defaultColor = DownTimePoint[0]->color;
  if (!EffectZibo) EffectZibo = ZiboSpine->object->Child(0);
  GameModule::OnInit();
}

void ZibboGetBigerGameModule::End() {
  GameModule::End();
  AudioManager::S().StopBGM(0.5f);  // it has no music of its own, and leaves none behind
}

std::vector<WordMess> ZibboGetBigerGameModule::WordsOfLesson() {
  const LESSON_TYPE type = COMPATIBILITY_MODULE_LESSON_TYPE();
  if (type == LESSON_TYPE::Vocabulary) return WordMess::OfLesson();
  if (type != LESSON_TYPE::Reading) {
    PrintWrongCourseType(ToString(type));
    return {};
  }
  std::vector<int> pages = PagePool({.coversInRange = true});
  if (!HasPagesRange()) std::ranges::reverse(pages);
  return WordMess::OfPages(pages);
}

void ZibboGetBigerGameModule::OnStartSentenceFinish() {
  FitToScreen(this, [this] { EndFigure->SetLocalScale(object->Size().x / scaleRect->Size().x); });
  Red->SetLocalScale(kCompanionScale);
  GameModule::OnStartSentenceFinish();
}

Routine ZibboGetBigerGameModule::Story() {
  const std::vector<WordMess> words = Shuffle(_allContent);
  const int planes = std::min<int>(kPlanes, words.size());
  for (int plane = 0; plane < planes; ++plane) {
    co_await BringWord(words[plane].Word, plane == 0);
    co_await Practise(words[plane], plane + 1 == planes);
    // The points are seen in the answer's colour only if the word comes again.
    DownTimeBar->SetActive(false);
    co_await PlaneFly(_flyToPos, _flyEndPos);
  }
  FlyRect->SetActive(false);  // or it would be seen again when the module slides away
  co_await Celebrate();
}

// --- A word comes ---

Routine ZibboGetBigerGameModule::BringWord(std::string word, bool first) {
  PlaneText->SetText(word);
  PlaneText->object->SetLocalScale(0);
  Blank->SetActive(true);
  StarIndex = 0;
  Dissolve(_StarRect);
  for (SceneObject* star : StarS) star->SetLocalScale(0);
  _StarRect->SetLocalPosition(StarStartPos->LocalPosition());

  const RoutineHandle entrance = first ? Tell(SpineIn()) : RoutineHandle();
  co_await PlaneFly(_flyStartPos, _flyToPos);
  StandAt(*FlyRect, *_flyToPos);
  entrance.Stop();
  if (first) {
    ZiboSpine->Play("speak", true);
    co_await PlaySound("ZiboRun_GameSound/ZibboBD_tishibianda", 0.5f);
    ZiboSpine->Play("idle", true);
  }

  PlaySound(kPopSound, 0.2f);
  Tween::Move(_StarRect, StarEndPos->Position(), kPopSeconds).With(Ease::OutElastic);
  Blank->SetActive(false);
  co_await Tween::Value(this, 0, 1, kPopSeconds, [this, most = MostScale()](float scale) {
    PlaneText->object->SetLocalScale(std::min(scale, most));
  }).With(Ease::OutElastic);
}

Routine ZibboGetBigerGameModule::PlaneFly(Ref<SceneObject> from, Ref<SceneObject> to) {
  return Over(FlyTime, [=, this](float percent) {
    const float wave = std::sin(percent * std::numbers::pi_v<float> * kHalfWaves) * kWaveHeight;
    FlyRect->SetLocalPosition({Lerp(from->LocalPosition().x, to->LocalPosition().x, percent),
                               _flyToPos->LocalPosition().y + wave, 0});
  });
}

Routine ZibboGetBigerGameModule::SpineIn() {
  PlaySound(kPopSound, 0.2f);
  Zibo->SetActive(true);
  Red->SetActive(true);
  const Completion mascot = ZiboSpine->PlayThenLoop("in", "idle");
  co_await RedSpine->PlayThenLoop("in", "idle");
  co_await mascot;
  Tell(redLoop());
  Tell(Measure());
}

Routine ZibboGetBigerGameModule::Measure() {
  Mark->SetActive(true);
  for (;; co_await NextFrame()) {
    const Vec3 place = Mark->Position();
    Mark->SetPosition({place.x, Head->Position().y, place.z});
  }
}

Routine ZibboGetBigerGameModule::redLoop() {
  for (;;) {
    co_await Seconds(kCompanionRest);
    co_await RedSpine->PlayThenLoop("Idle01", "idle");
  }
}

// --- The child says it ---

Routine ZibboGetBigerGameModule::Practise(WordMess word, bool isLast) {
  std::vector<std::string> allWords;
  for (const WordMess& one : _allContent) allWords.push_back(one.Word);

  for (bool firstAnswer = true;; firstAnswer = false) {
    co_await SetTeacherAnimoji(word.AnimUrl, word.SoundUrl);
    const RoutineHandle countDown = Tell(DownTime());
    const std::string text = co_await Recognise(allWords, {}, word.Word);
    countDown.Stop();

    const bool right = text == word.Word || ReadAlike(text, word.Word);
    const bool done = right || !firstAnswer;
    DyePoints(done ? COLOR_CONST::Blue : kRed);
    Tell(ZiboSpine_Big(done ? kUnits - StarIndex : 1, done && !isLast));
    UserDataManager::S().SendGetBiggerSayResult(text, word.Word, right,
                                                UserDataManager::TimeStamp());
    if (done) co_return;
    co_await Seconds(0.3f);
  }
}

Routine ZibboGetBigerGameModule::DownTime() {
  DyePoints(_defaultColor);
  DownTimeBar->SetActive(true);
  for (Image* point : DownTimePoint) {
    point->color = YellowColor;
    co_await Seconds(1);
  }
}

void ZibboGetBigerGameModule::DyePoints(Color color) {
  for (Image* point : DownTimePoint) point->color = color;
}

Routine ZibboGetBigerGameModule::ZiboSpine_Big(int bigNum, bool speak) {
  PlaySound("ZiboRun_GameSound/Big/ZibboBD_zhangda", 0.2f);
  for (int unit = 0; unit < bigNum; ++unit) PopUp(StarS[StarIndex++]);
  if (StarIndex == kUnits) {
    PlaySound("ZiboRun_GameSound/Big/ZibboBD_daduei", 0.2f);
    ShowAnew(*EffectZibo);
  }
  Tell(PlaneTurnText(0.5f));

  const Completion stretched = ZiboSpine->Play("bigger");
  co_await Seconds(0.2f);
  Tween::Scale(Zibo, Zibo->LocalScale() + bigNum * kUnitGrowth, 0.3f);
  co_await stretched;
  if (speak) {
    ZiboSpine->Play("fankui", true);
    co_await PlayCheer(0.5f);
  }
  ZiboSpine->Play("idle", true);
}

Routine ZibboGetBigerGameModule::PlaneTurnText(float time) {
  co_await Tween::Scale(PlaneText->object, MostScale(), time / 2).With(Ease::Linear);
  co_await Tween::Scale(PlaneText->object, 1.0f, time / 2).With(Ease::Linear);
}

// Of the word, which stays on the banner, beside its pole.
float ZibboGetBigerGameModule::MostScale() const {
  const float room = PlaneText->object->Size().x;
  return std::clamp(room / PlaneText->ShownSize().x, 1.0f, kPulsed);
}

// --- The end ---

Routine ZibboGetBigerGameModule::Celebrate() {
  co_await Until([this] { return RedSpine->IsComplete(); });
  Zibo->SetActive(false);
  EndFigure->SetActive(true);
  const Completion landed = EndSpine->Play("jump");
  co_await Seconds(2);
  PlaySound("ZiboRun_GameSound/Big/ZibboBD_NO", 0.5f);
  co_await landed;
  PlaySound("ZiboRun_GameSound/Big/GameWin", 0.5f);
  co_await EndSpine->PlayThenLoop("excited_01", "excited_02");
  Tell(ThrowConfetti());
  co_await Seconds(3 * kConfettiEvery);
}

Routine ZibboGetBigerGameModule::ThrowConfetti() {
  for (;; co_await Seconds(kConfettiEvery)) {
    for (int handful = 0; handful < 2; ++handful)
      EffectManager::S().PlayEffect("FX_sahua", object, effectPoint->LocalPosition());
  }
}

}  // namespace nimbra
