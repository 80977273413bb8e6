/*
 * Runs the tracing lesson from the list of words to the last cheer. OnInit collects the words
 * whose strokes can be used, and Story then takes them in order: it builds a LetterDraw for each
 * stroke, slides the sheet in and plays the rounds, each a TraceRound followed by ShowWritten and
 * the spoken word. CurrentWord is the shared position in that list; the colour and the strokes are
 * looked up through it, so Story advances it before anything else.
 */
#include "nimbra/modules/vocabulary/tracing/WriteItModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/Texture.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/modules/vocabulary/tracing/StrokeGuide.h"
#include "nimbra/props/Confetti.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr int kRounds = 2;
constexpr int kStarsPerWord = 3;
constexpr Vec3 kSlideFrom{14, 0, 0};

// From a list of texts "x,y"; empty when one of them can't be read.
LetterDraw::Points ParseWritePoints(const google::protobuf::ListValue& texts) {
  LetterDraw::Points points;
  for (const auto& text : texts.values()) {
    const std::vector<std::string> parts = Split(text.string_value(), ',');
    // Further parts are ignored: "120, 64, 9" gives (120, 64).
    if (parts.size() < 2) return {};
    const std::optional<int> x = ParseInt(Trim(parts[0])), y = ParseInt(Trim(parts[1]));
    if (!x || !y) return {};
    points.emplace_back(*x, *y);
  }
  return points;
}

}  // namespace

void WriteItModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("WriteLineWigth", WriteLineWigth)("LineShare", LineShare);
  fields("StrokesRoot", StrokesRoot)("WordImage", WordImage);
  fields("StrokeImage", StrokeImage)("DrawLetterRoot", DrawLetterRoot)("StarImage", StarImage);
  fields("MoveEndTransform", MoveEndTransform)("Friend", Friend)("Guide", Guide);
  fields("Meant", Meant)("MeantName", MeantName);
}

void WriteItModule::OnInit() {
  LessonModule::OnInit();
  for (int i = 0; i < LessonData->config().words_size(); ++i) ListWord(i);
  TotalStar = kStarsPerWord * std::ssize(_wordList);
  // One without strokes ends the story.
  const auto end =
      std::ranges::find_if(_wordList, &std::vector<Stroke>::empty, &WritableWord::strokes);
  Require(1, "word to trace", end - _wordList.begin());
  StrokeImage->object->SetActive(false);
}

void WriteItModule::ListWord(int index) {
  const Lecture::Word* word = RecordOf(index);
  if (!word || DataTransTool::IsSkipWord(*word) || !DataTransTool::SeqSpineExist(*word)) return;

  const int count = word->write_points_size();
  if (word->trigger_points_size() < count) {
    PrintError("The word {0} has fewer trigger points than strokes", word->name());
    // Listed without strokes, the word makes Story stop here. A word whose points can't be read,
    // or that has no strokes at all, is left out below instead, and the words after it still play.
    return _wordList.push_back({index, word});
  }

  std::vector<Stroke> strokes;
  for (int n = 0; n < count; ++n)
    strokes.push_back(
        {ParseWritePoints(word->write_points(n)), ParseWritePoints(word->trigger_points(n))});
  const auto isBroken = [](const Stroke& s) { return s.road.empty() || s.stars.empty(); };
  if (strokes.empty() || std::ranges::any_of(strokes, isBroken))
    return PrintError("The strokes of the word {0} can't be read", word->name());
  _wordList.push_back({index, word, std::move(strokes)});
}

void WriteItModule::SayStartSentence() {
  if (_wordList.empty()) return NextStep();
  // CurrentWord is still -1 here, so ShowPicture gets its word as an argument and must not ask for
  // the letter colour.
  ShowPicture(*_wordList.front().record);
  LessonModule::SayStartSentence();
}

Routine WriteItModule::ZibboSpeak() { return ZibboSays("WriteLetter/IntroduceWrite"); }

Routine WriteItModule::Story() {
  const Vec2 place = StrokesRoot->AnchoredPosition();
  for (const WritableWord& word : _wordList) {
    ReportPageStart(++CurrentWord);
    if (word.strokes.empty()) break;

    CreatDrawLatters(word.strokes);
    ShowPicture(*word.record);
    StrokesRoot->SetAnchoredPosition(place);  // the last one stays away while all fades
    // The first word already lies in its place, shown since the start sentence. Later ones slide
    // in from the side to where the sheet stands now, so it must have been put back before.
    if (CurrentWord > 0) {
      const Vec3 beside = StrokesRoot->Position() + kSlideFrom;
      co_await Tween::Move(StrokesRoot, beside, 0.5f).From().With(Ease::InOutSine);
    }

    // Both rounds use the same LetterDraw objects; TraceRound makes them ready again.
    for (int round = 1; round <= kRounds; ++round) {
      if (round > 1) co_await Seconds(0.1);
      co_await TraceRound(round == 1);
      co_await ShowWritten();
      co_await PlayWordNormal(*word.record);
      co_await ReactTo(true);
    }
    co_await Tween::Move(StrokesRoot, MoveEndTransform->Position(), 0.8f)
        .After(2)
        .With(Ease::InOutSine);
  }
  HideContentGO();
}

Color WriteItModule::GetLetterColor() const {
  // Before Story has begun, the position -1 makes at() throw. A missing or unreadable colour gives
  // black, and alpha is 1 in either case.
  const std::string& text = _wordList.at(CurrentWord).record->word_color();
  return Color::FromHex(text).value_or(kBlack).WithAlpha(1);
}

void WriteItModule::ShowPicture(const Lecture::Word& word) {
  WordImage->texture = DownloadManager::S().GetDownloadedImage(word.write_sequence_bg());
  WordImage->texture->smooth = false;
  WordImage->SetEnabled(true);
  StrokeImage->texture = WordImage->texture;
  StrokeImage->object->SetActive(false);
  Meant->ShowStill(word);
  MeantName->SetText(word.name());
}

void WriteItModule::CreatDrawLatters(const std::vector<Stroke>& strokes) {
  const std::string& color = _wordList[CurrentWord].record->word_color();
  // Reported here, once for each word, because GetLetterColor is called for every stroke. An empty
  // colour is allowed.
  if (!color.empty() && !Color::FromHex(color)) PrintError("\"{0}\" is no word_color", color);

  // A share of 0.2 on a sheet 800 wide gives a line of 160. The strokes read the width when their
  // stars appear, so it has to be set by then.
  if (LineShare > 0) WriteLineWigth = LineShare * StrokesRoot->Size().x;
  DrawLetterRoot->DestroyChildren();
  LetterDrawList.clear();
  for (const Stroke& stroke : strokes) {
    const std::string name = Format("DrawLatter{0}", LetterDrawList.size());
    LetterDraw* draw = SceneObject::Make(name, DrawLetterRoot)->Add<LetterDraw>();
    draw->Init(this, stroke.road, stroke.stars);
    draw->object->SetActive(false);
    LetterDrawList.push_back(draw);
  }
}

Routine WriteItModule::TraceRound(bool isNew) {
  Dissolve(StrokesRoot);
  // Undoes what ShowWritten left from the round before: the dashed picture returns and the strokes
  // are hidden until their turn.
  StrokeImage->object->SetActive(false);
  WordImage->SetEnabled(true);
  for (LetterDraw* stroke : LetterDrawList) stroke->object->SetActive(false);
  co_await NextFrame();

  bool writeOnce = true;
  for (LetterDraw* stroke : LetterDrawList) {
    co_await stroke->StarBlinkShow();
    // A stroke counts as finished until Reset, so without this call the wait below would end at
    // once. It comes after the stars have popped in, which keeps the child from drawing too early.
    stroke->Reset();
    // The guide copies the stroke's pen, which StarBlinkShow has just set, and expects it to have
    // no line yet.
    Guide->Lead(stroke, isNew);
    co_await Until([stroke] { return stroke->IsFinished(); });
    // One slip in any stroke marks the whole round as not written at once. Finished strokes stay
    // active, so their tracks remain while the next is drawn.
    writeOnce &= stroke->WasWrittenOnce();
    co_await Seconds(0.5);
  }
  PlayEffect();
  UserDataManager::S().SendTurnOverGameSecond(CurrentWord, writeOnce);
}

// The neat letters take the place of the child's own, without the dashes that led the way.
Routine WriteItModule::ShowWritten() {
  WordImage->SetEnabled(false);
  StrokeImage->object->SetActive(true);
  StrokeImage->color = GetLetterColor().WithAlpha(0);
  co_await Tween::Fade(StrokeImage, 1, 0.2f).With(Ease::Linear);
  // Only after the fade, so that the child's full track covers the sheet until the neat letters
  // are there.
  for (LetterDraw* stroke : LetterDrawList) stroke->DrawMiddle();
  Tween::Scale(Meant->object->Parent(), 1.25f, 0.3f).With(Ease::OutSine).PingPong(4);
  co_await Seconds(0.2);
}

void WriteItModule::PlayEffect() {
  ThrowConfetti(object);
  if (Friend) Friend->Play("cheer");
}

}  // namespace nimbra
