/*
 * Plays a round for each word listed under the lesson's letters: the first letter falls off the
 * caterpillar, the child drags it back, and a tap on the pupa brings out a butterfly.
 * ListLetterWords gathers the words before the story starts, and _gameTime is both the round and
 * the index of its word. A round waits twice for a move, first in WaitForLetter and then in
 * Pupate. ControlScale sets the sizes on each fit to the screen; SitOnLeaf, which it calls, also
 * runs for each new word.
 */
#include "nimbra/games/letters/CaterpillarGameModule.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/draw/Image.h"
#include "engine/io/Format.h"
#include "engine/motion/Animator.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/letters/Butterfly.h"
#include "nimbra/games/letters/LetterPlace.h"
#include "nimbra/games/letters/LetterTile.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/props/MovePart_UI.h"
#include "nimbra/props/PointingHand.h"
#include "nimbra/props/ShowAnew.h"

namespace nimbra {
namespace {

// On a pad, by the number of segments that a word leaves free.
constexpr float kBodyScales[] = {1, 1.1f, 1.2f, 1.2f};
constexpr float kHeadSegments = 1.2f;  // its head is as long as these
constexpr float kPressedScale = 1.06f;
constexpr int kLettersBesideSnail = 4;
constexpr float kClimbSeconds = 0.8f;  // until the letters have left the leaf

}  // namespace

void CaterpillarGameModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("AllItemS", AllItemS)("TargetItem", TargetItem)("DragItem", DragItem);
  fields("DownRect", DownRect)("HeadSpine", HeadSpine)("_caterpillarRect", _caterpillarRect);
  fields("CaterplillarAnimator", CaterplillarAnimator)("ColorList", ColorList);
  fields("NextRound_sprite", NextRound_sprite)("NextDragBG_sprite", NextDragBG_sprite);
  fields("OneItemDis", OneItemDis)("DownScale", DownScale)("Effect02", Effect02);
  fields("EggSpine", EggSpine)("HandClick", HandClick)("EffectTurn", EffectTurn);
  fields("TheButterfly", TheButterfly)("LeafSpine", LeafSpine)("ZibboSpine", ZibboSpine);
  fields("Snail", Snail)("_zibboPart", _zibboPart)("ScaleRect", ScaleRect);
  fields("LeftTree", LeftTree)("DownBG", DownBG);
  // The tap on the pupa comes in under this name and ends the wait in Pupate.
  fields.Operation("EggClick", [this] { MakeMove(); });
}

void CaterpillarGameModule::OnInit() {
  GameModule::OnInit();
  HasLead = HandBudget{"GameLead_Caterpillar", 5, 1}.Spend();
  ListLetterWords();
  EndUnless(1, "word that a letter begins", words_.size(), Spoken::NoSentence);
  // GrowTo takes its spacing from the last two segments and ListAnswers uses the second, so two
  // are the least that will do.
  EndUnless(2, "segment", AllItemS.size(), Spoken::NoSentence);
  // The number on the leaf stays as the scene has it, while letters_ follows the word. Both are
  // set before FitToScreen, because SitOnLeaf works with them.
  letters_ = segmentsOnLeaf_ = std::ssize(AllItemS);
  // Scale and height are captured as the scene has them, so a change from pad to phone proportions
  // can bring them back.
  FitToScreen(this, [this, zibbo = ZibboSpine->object->LocalScale(), ground = DownBG->Size().y] {
    ControlScale();
    ZibboSpine->object->SetLocalScale(isIpad ? Vec3(0.8f) : zibbo);
    DownBG->SetHeight(isIpad ? 263 : ground);
  });
  _zibboPart->SetProgress(0);

  DragItem->KeepWithin(object);
  DragItem->OnlyWhile = [this] { return TakesMoves(); };
  DragItem->Pressed.Add(this, [this] { PointDownDeal(); });
  DragItem->Released.Add(this, [this] { PointUpDeal(); });
}

void CaterpillarGameModule::ListLetterWords() {
  const LessonAssetsUrlManager& lesson = LessonContent();
  for (const int letter : lesson.GetAllWordIndex()) {
    // From the tree, since the record forgets their order.
    for (const Json& id : Member(lesson.GetWordJsonData(letter), "letterWords")) {
      // Decoded into whole characters, since each segment carries one. Empty texts are left out
      // because ShowWord takes the first letter.
      const std::u32string text = DecodeUtf8(lesson.GetAnimojiLine(TextOf(id)));
      if (!text.empty()) words_.push_back({letter, TextOf(id), text});
    }
  }
}

// On a pad the leaf fills the width; on a phone everything grows with the width.
void CaterpillarGameModule::ControlScale() {
  isIpad = OnPad();
  const Vec2 size = object->Size();
  const float leafWidth = LeafSpine->object->Size().x;
  const float factor = isIpad ? 0.95f * size.x / leafWidth : size.x / ScaleRect->Size().x;

  EggSpine->object->SetLocalScale(isIpad ? 0.9f : 1);
  TheButterfly->object->SetLocalScale(isIpad ? 1 : factor);
  DownRect->SetLocalScale(isIpad ? DownScale : 1.8f);
  for (SceneObject* part : Refs<SceneObject>{LeafSpine->object, Effect02})
    part->SetLocalScale(factor);
  // Must be set before SitOnLeaf, which multiplies it by the scale for the word's length.
  _caterpillarScale = factor;
  SitOnLeaf();
  LeftTree->SetLocalPosition({-factor * leafWidth / 2, 0, 0});
  LeftTree->SetLocalScale(size.y / ScaleRect->Size().y);
}

// --- The story ---

Routine CaterpillarGameModule::Story() {
  for (const LetterWord& word : words_) {
    ShowWord(word.text);
    ReportPageStart(_gameTime);
    const RoutineHandle looksAbout = Tell(HeadSpineAnim());
    co_await StartPlay();
    if (_gameTime == 0) co_await Introduce();
    co_await WaitForLetter();

    // Stopped first, or the endless looking about would put its next idle animation over the happy
    // one.
    looksAbout.Stop();
    HeadSpine->Play(_gameTime == 0 ? "happy_Green" : "happy_Blue", true);
    co_await SayUtterance(word.utterance);
    co_await Pupate();
    co_await Hatch();
    ++_gameTime;
  }
}

// The host is told of one page more than there were rounds.
void CaterpillarGameModule::SayEndSentence() {
  GameModule::SayEndSentence();
  ReportPageStart(_gameTime);
}

void CaterpillarGameModule::ShowWord(const std::u32string& word) {
  GrowTo(std::ssize(word));
  for (int i = 0; i < std::ssize(AllItemS); ++i) {
    const bool used = i < std::ssize(word);
    AllItemS[i]->SetActive(used);
    // The first segment gets no text here: its letter is on DragItem and TargetItem.
    if (i > 0 && used) AllItemS[i]->FindBelow<Text>()->SetText(GetWordColor(word[i], i));
    // Done in the second round for hidden segments too, so a longer word later on shows the same
    // sprites.
    if (_gameTime == 1)
      AllItemS[i]->Get<Image>()->sprite = i > 0 ? NextRound_sprite : NextDragBG_sprite;
  }
  if (_gameTime == 1) DragItem->object->FindBelow<Image>()->sprite = NextRound_sprite;
  TargetItem->text->SetText(EncodeUtf8(word.front()));
  DragItem->text->SetText(GetWordColor(word.front(), 0));

  letters_ = std::ssize(word);
  SitOnLeaf();
  Tween::Scale(Snail, letters_ <= kLettersBesideSnail ? 1 : 0, 0.3f);
}

void CaterpillarGameModule::SitOnLeaf() {
  // With six segments on the leaf, a word of four leaves 2 free, and on a pad the body grows to
  // 1.2. A word of eight gives -2 and shrinks it to (6 + 1.2) / (8 + 1.2), about 0.78.
  const int free = segmentsOnLeaf_ - letters_;
  if (!isIpad) {
    _theCaterpillarScale = 1;
  } else if (free >= 0 && free < std::ssize(kBodyScales)) {
    _theCaterpillarScale = kBodyScales[free];
  }
  const float scale = free >= 0 ? _theCaterpillarScale
                                : (segmentsOnLeaf_ + kHeadSegments) / (letters_ + kHeadSegments);
  _caterpillarRect->SetLocalScale(_caterpillarScale * scale);
  // A long one fills the leaf from end to end.
  const float shift = OneItemDis * free * (free < 0 ? _caterpillarScale * scale : 1);
  SceneObject& carrier = *_caterpillarRect->Parent();
  carrier.SetLocalPosition({shift, carrier.LocalPosition().y, 0});
}

// Each further segment continues the row, behind the one before it.
void CaterpillarGameModule::GrowTo(int letters) {
  while (std::ssize(AllItemS) < letters) {
    const Ref<SceneObject> last = AllItemS.back(), beforeLast = AllItemS[AllItemS.size() - 2];
    SceneObject* next = last->Clone(last->Parent());
    next->MoveToFirst();
    // Repeats the last gap: segments at 200 and 300 put the next at 400. The height comes from the
    // one before the last, so a row that alternates between two heights goes on doing so.
    next->SetLocalPosition({2 * last->LocalPosition().x - beforeLast->LocalPosition().x,
                            beforeLast->LocalPosition().y, 0});
    AllItemS.emplace_back(next);
  }
}

// The first letter stands out in the first two rounds, which swap their colours.
std::string CaterpillarGameModule::GetWordColor(char32_t letter, int position) const {
  // In the first round the first letter takes entry 0 and the others entry 1; in the second it is
  // the other way round. From the third round on all are white.
  const std::string color =
      _gameTime > 1 ? "ffffff" : ColorList[(position > 0) != (_gameTime == 1)];
  return Format("<color=#{0}>{1}</color>", color, EncodeUtf8(letter));
}

Routine CaterpillarGameModule::HeadSpineAnim() {
  for (int look = 0;; ++look) {
    HeadSpine->Play(Format(_gameTime == 0 ? "Idle0{0}" : "Idle{0}", look % 3 + 1));
    // Gives the new animation a frame before IsComplete is asked about it.
    co_await NextFrame();
    co_await Until([this] { return HeadSpine->IsComplete(); });
  }
}

// It lands on the leaf, which shakes its first letter off.
Routine CaterpillarGameModule::StartPlay() {
  CaterplillarAnimator->SetTrigger("Play");
  co_await Seconds(1 / 6.0);
  if (_gameTime < 2) HeadSpine->Play(_gameTime == 0 ? "Idle03" : "Idle3", true);
  LeafSpine->Play("Leaf");
  co_await Seconds(7 / 12.0);

  PlaySound("AlbumSound/BGM_xiangce_BT", 0.2f);
  // Changes the parent without a jump on the screen, so the fall to the new parent's origin starts
  // from the caterpillar.
  DragItem->object->SetParent(DownRect, Keep::World);
  co_await DragItem->FallTo(Vec3(0), 1, Ease::Linear, Ease::InSine);
  DragItem->Halo->Start();
  TargetItem->BlinkImage->Start();
}

// The mascot runs up to have a look, steps aside, and asks for help.
Routine CaterpillarGameModule::Introduce() {
  ZibboSpine->Play("Appear_L", true);
  co_await _zibboPart->ComeIn(isIpad ? 0.2f : 0.3f);
  co_await ZibboSpine->Play("Stop_L");
  ZibboSpine->Play("Appear_R", true);
  co_await _zibboPart->GoOut(isIpad ? 0.1f : 0.2f);
  co_await ZibboSpine->Play("Stop_R");
  ZibboSpine->Play("Introduce", true);
  co_await PlaySound("CaterpillarSound/BGM_cc_jieshao", 0.5f);
  ZibboSpine->Play("Idle", true);
}

Routine CaterpillarGameModule::WaitForLetter() {
  // With the lead on, the hand shows the way in every round, not just the first, until
  // PointDownDeal takes it away.
  if (HasLead) {
    Lead().SetHandScale(3);
    SlideHand(DragItem->object, TargetItem->object);
  }
  co_await WaitForMove();
  DragItem->Halo->Stop();
  TargetItem->BlinkImage->Stop();
}

void CaterpillarGameModule::PointDownDeal() {
  DragItem->object->SetLocalScale(kPressedScale);
  StopHand();
  if (!slowReading_.Ended()) return;
  slowReading_ = SayWordSlowly(words_[_gameTime].letter);
}

void CaterpillarGameModule::PointUpDeal() {
  // A miss only sends the letter back: nothing is reported, and the round goes on.
  if (DragItem->Target() != TargetItem) {
    DragItem->GoBack();
    return;
  }
  DragItem->CanDrag = false;
  // As a child of TargetItem the letter moves along with it. Position and scale are set
  // afterwards, since they count from the new parent.
  DragItem->object->SetParent(TargetItem->object);
  DragItem->object->SetLocalPosition(Vec3(0));
  DragItem->object->SetLocalScale(1);
  EffectManager::S().PlayEffect("Puzzle_1", TargetItem->object->Position(), 1);
  // The host gets the letter with its colour tags, as the letter and as its target.
  const std::string& letter = DragItem->text->GetText();
  UserDataManager::S().SendCaterpillarResult(letter, letter, DragItem->StartTime);
  MakeMove();
}

// Ends when the child taps the pupa.
Routine CaterpillarGameModule::Pupate() {
  co_await PlaySound("CaterpillarSound/BGM_cc_xiexie", 0.2f);
  ShowAnew(*Effect02);
  co_await Seconds(0.35f);

  CaterplillarAnimator->SetTrigger("ToUp");
  // Into the pupa, which hangs above the middle of the leaf.
  SceneObject* carrier = _caterpillarRect->Parent();
  // Not awaited, so the climb runs together with the pupa's fade. It also takes back the sideways
  // shift from SitOnLeaf, which ShowWord sets anew for the next word.
  Tween::MoveLocal(carrier, {0, carrier->LocalPosition().y, 0}, kClimbSeconds)
      .With(Ease::InOutSine);
  HeadSpine->Play(_gameTime == 0 ? "tou2" : "tou2_Blue", true);
  EggSpine->object->SetActive(true);
  EggSpine->Play(_gameTime == 0 ? "yong_1" : "yong_2", true);
  Tween::Fade(EggSpine, 0, 0.6f).From().With(Ease::InQuad);
  ZibboSpine->Play("Surprised", true);
  SoundHandle invitation;
  if (_gameTime == 0) invitation = PlaySound("CaterpillarSound/BGM_cc_bianyong", 0.2f);
  RoutineHandle pointing = Delay(kClimbSeconds, [this] { HandClick->ShowLead(true); });
  co_await WaitForMove();
  // A tap within the first 0.8 seconds comes before the hand; without this stop the hand would
  // still appear afterwards.
  pointing.Stop();
  HandClick->StopLead();
  invitation.Stop();
}

Routine CaterpillarGameModule::Hatch() {
  // Rounds beyond the number of effects go without one.
  if (_gameTime < std::ssize(EffectTurn)) ShowAnew(*EffectTurn[_gameTime]);
  co_await Seconds(0.3f);
  EggSpine->object->SetActive(false);
  ZibboSpine->Play("happy", true);
  // The first butterfly is red in any case; from the second round on chance decides.
  TheButterfly->Hatch(_gameTime > 0 && RandomInt(0, 2) ? Butterfly::Blue : Butterfly::Red);
  co_await PlayCheer(0.2f);
  co_await Seconds(1.5f);

  PlaySound("CaterpillarSound/BGM_cc_baibai", 0.2f);
  co_await TheButterfly->SayGoodbye();
  // Awaited, so the next word does not start before the butterfly is hidden and back at its
  // starting place.
  co_await TheButterfly->FlyAway();
  ZibboSpine->Play("Idle", true);
}

void CaterpillarGameModule::ListAnswers(Answers& answers) const {
  if (!TakesMoves()) return;
  // A letter that can no longer be dragged is in place, which leaves only the pupa to tap.
  if (!DragItem->CanDrag) return answers.Tap(EggSpine->object);
  answers.Drag(DragItem->object, TargetItem->object);
  answers.Drag(DragItem->object, AllItemS[1], false);
}

}  // namespace nimbra
