/*
 * Asks for the missing first letter of one word after another. OnInit shuffles the words and deals
 * the first; Story deals the later ones, and FindRightTile loops over the child's moves until the
 * right tile is chosen. A release only reports the tile's Index as the move, and the loop judges
 * it. The right tile's flight is kept in `rightFlight_`, so the cheering can start while it is
 * under way, and Story awaits it before the card leaves. `_currentIndex` and `TheRightItem`, both
 * set when a word is dealt, tell the other steps which word and tile are meant.
 */
#include "nimbra/games/letters/SelectCorrectFirstLetterModule.h"

#include "engine/core/Fields.h"
#include "engine/core/InTurn.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/games/letters/LetterTile.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/CurtainCall.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/lesson/parts/FirstLetters.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/lesson/room/LessonRoom.h"

namespace nimbra {
namespace {

constexpr IdleHelp kIdleHelp{.remind = 4, .answer = 16};
constexpr float kPressedScale = 1.2f;
constexpr float kNearEnough = 0.05f;  // world units
constexpr float kSlideSeconds = 1;
constexpr float kPhotoSeconds = 0.9f;
constexpr float kTidySeconds = 0.3f;  // for a letter that wasn't wanted
constexpr float kBlockPitch = 178;
constexpr float kBetweenBlocks = 0.1f;

void SetAlpha(LetterTile& tile, float block, float letter) {
  tile.object->Get<Graphic>()->SetAlpha(block);
  tile.text->SetAlpha(letter);
}

}  // namespace

void SelectCorrectFirstLetterModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("_allitems", _allitems)("Picture", Picture)("WordText", WordText)("ThePos", ThePos);
  fields("Board", Board)("Wall", Wall)("Photos", Photos)("ContentGO", ContentGO);
  fields("Zibbo", Zibbo)("Block", Optional(Block));
  fields("ItemCurveLine", ItemCurveLine)("Speed", Speed);
}

void SelectCorrectFirstLetterModule::OnInit() {
  GameModule::OnInit();
  for (LetterTile* tile : _allitems) tile->FindText();
  _useIndexList = Shuffle(LessonContent().GetAllWordIndex());
  // Dealing takes the first letter of the name, so an empty one must not get there.
  std::erase_if(_useIndexList, [](int word) { return NameOf(word).empty(); });
  EndUnless(1, "word", _useIndexList.size(), Spoken::BothSentences);
  // Dealt before the story begins, which is why Story deals only from its second turn on.
  if (!_useIndexList.empty()) DealIndexAndContent(_useIndexList.front());

  for (int index = 0; LetterTile * tile : _allitems) {
    tile->Index = index++;
    tile->KeepWithin(object);
    tile->OnlyWhile = [this] { return TakesMoves(); };
    // Any release is the move, and not the press: a thumb may rest on one of them.
    tile->Pressed.Add(this, [this, tile] {
      RestartIdleClock();
      // The parent is the tile's home; as the last sibling it is drawn over the others while its
      // tile is dragged.
      tile->object->Parent()->MoveToLast();
      Tween::KillAll(tile->object);
      tile->object->SetLocalRotation(kNoRotation);
      tile->object->SetLocalScale(kPressedScale);
    });
    tile->Released.Add(this, [this, tile] {
      // A release that isn't taken as a move has nobody to judge it, so the tile goes home from
      // here.
      if (!MakeMove(tile->Index)) GoHome(tile);
    });
  }
}

Routine SelectCorrectFirstLetterModule::ZibboSpeak() {
  return ZibboSays("FirstLetterSound/FirstLetterIntroduce");
}

Routine SelectCorrectFirstLetterModule::Story() {
  Wall->SetActive(true);
  Tween::Scale(Wall, 0, kTidySeconds).From().With(Ease::OutBack);
  for (size_t turn = 0; turn < _useIndexList.size(); ++turn) {
    const int word = _useIndexList[turn];
    if (turn > 0) {
      DealIndexAndContent(word);
      co_await ContentMove(Board, 1, 0);
    }
    co_await SayWord(word);
    co_await FindRightTile();

    Zibbo->PlayThenLoop("happy", "idle");
    co_await PlaySound("WhoIsTrueSound/BGM_huanhu", 0.2f);
    const Turn praise = ReactTo(true);
    // The picture's bow lasts as long as the praise, which is awaited right after.
    CurtainCall::Of(*Picture, praise.seconds);
    co_await praise;
    LayBlocks();
    co_await SayWord(word);

    co_await rightFlight_;
    co_await Seconds(1);
    // Comes before the slide, because HangUp measures the card where it stands now.
    if (!Photos.empty()) HangUp(*InTurn(Photos, turn));
    const bool last = turn + 1 == _useIndexList.size();
    co_await ContentMove(last ? ContentGO : Board, 0, -1);  // the mascot leaves with the last word
    Picture->Clear();
    co_await Seconds(0.2f);
  }
  HideContentGO();  // or it would cross the screen again when the module leaves to the right
}

void SelectCorrectFirstLetterModule::DealIndexAndContent(int word) {
  _currentIndex = word;
  Picture->ShowStill(word);
  SetTextContent(false);
  for (SceneObject* block : blocks_) block->Destroy();
  blocks_.clear();

  const char32_t first = DecodeUtf8(NameOf(word)).front();
  // The others are widened byte by byte into char32_t, which is right for ASCII letters, where a
  // byte is a letter.
  const std::string others = OtherFirstLetters(NameOf(word));
  const auto letters = AmongOthers(first, {others.begin(), others.end()}, _allitems.size());
  for (size_t i = 0; i < _allitems.size(); ++i) {
    LetterTile& tile = *_allitems[i];
    if (letters[i] == first) TheRightItem = &tile;
    tile.text->SetText(EncodeUtf8(letters[i]));
    tile.CanDrag = true;
    // Undoes the last word: its unwanted tiles were shrunk to 0, and the right one was left
    // transparent on the blank.
    SetAlpha(tile, 1, 1);
    ResetTRS(tile.object);
  }
}

void SelectCorrectFirstLetterModule::SetTextContent(bool isAllWord) {
  const std::string word = NameOf(_currentIndex);
  // Set whole even when a blank is wanted, because the scale is measured on the full word: a box
  // of 600 and a word of 800 give 0.75.
  WordText->SetText(word);
  if (isAllWord) return;

  // A long word shrinks, with the place of its blank.
  WordText->object->SetLocalScale(
      std::min(1.0f, WordText->object->Size().x / WordText->PreferredWidth()));
  const std::string rest = EncodeUtf8(DecodeUtf8(word).substr(1));
  WordText->SetText(rest);
  // In a centred line this is the middle of the "_". If that is 60 wide and the rest 300, the line
  // runs from -180 to 180 and the "_" from -180 to -120; its middle is -150, half the rest's
  // width.
  ThePos->SetLocalPosition({-WordText->PreferredWidth() / 2, 0, 0});
  WordText->SetText("_" + rest);
}

Routine SelectCorrectFirstLetterModule::FindRightTile() {
  Completion doubt;
  for (;;) {
    // After 4 seconds the tiles shake and the word is said again; after 16 the right tile is
    // chosen for the child, by the same move as a release.
    co_await WaitForMove({.after = kIdleHelp,
                          .heldWhileSheSpeaks = true,
                          .remind = [this] { RemindOfWord(); },
                          .answer = [this] { MakeMove(TheRightItem->Index); }});
    const Ref<LetterTile> tile = _allitems[*Move()];
    if (tile == TheRightItem) break;

    // Not awaited, so the loop already listens for the next choice. `doubt` is kept so that it can
    // be cut short when the right tile comes.
    doubt = SetTeacherAnimoji("feedback_command");
    GoHome(tile);
  }
  if (!doubt.Ended()) LessonRoom::S().StopTeacherAnimoji();
  for (LetterTile* tile : _allitems) {
    // Before the shrinking and the flight, so that no finger still holds a tile that moves by
    // itself.
    TakeAway(*tile);
    if (tile != TheRightItem) Tween::Scale(tile->object, 0, kTidySeconds).With(Ease::InBack);
  }
  EffectManager::S().PlayEffect("LVxingxing", ThePos->Position(), 1);
  rightFlight_ = Tell(MoveToTran(TheRightItem, ThePos));
}

void SelectCorrectFirstLetterModule::RemindOfWord() {
  // A shake would pull a dragged tile against the finger.
  for (const LetterTile* tile : _allitems)
    if (!tile->IsDraging()) Tween::Shake(tile->object);
  SayWord(_currentIndex);
}

// Out of a hand that still rests on it, whose release would choose it for the next word.
void SelectCorrectFirstLetterModule::TakeAway(LetterTile& tile) {
  tile.CanDrag = false;
  PointerEvent lifted;
  tile.OnPointerUp(lifted);
}

void SelectCorrectFirstLetterModule::GoHome(LetterTile* tile) {
  Tell(MoveToTran(tile, tile->object->Parent()));
}

// On the way to its blank a tile loses its block, and then becomes a part of the word.
Routine SelectCorrectFirstLetterModule::MoveToTran(Ref<LetterTile> tile, Ref<SceneObject> target) {
  tile->CanDrag = false;
  tile->object->SetLocalScale(1);
  const bool right = target == ThePos;
  const Vec3 start = tile->object->Position();
  const Color letter = tile->text->color;
  // Time follows the distance, so tiles fly equally fast on average. A tile that is practically
  // there skips the flight and is just set in place below.
  if (const float way = glm::distance(start, target->Position()); way > kNearEnough) {
    co_await Over(way / Speed, [&](float share) {
      // The target is asked anew at each step, so the tile also arrives if that moves.
      tile->object->SetPosition(Lerp(start, target->Position(), ItemCurveLine.Evaluate(share)));
      if (!right) return;
      SetAlpha(*tile, 1 - share, 1);
      tile->text->color = Lerp(letter, WordText->color, share);  // to be seen on the card
    });
  }
  tile->object->SetPosition(target->Position());
  tile->CanDrag = true;
  if (!right) co_return;
  // The full word appears in the same step in which the tile turns transparent, so the letter is
  // neither missing nor seen twice.
  SetTextContent(true);
  // The flight blended it towards the word's colour; the next word needs the tile's own again.
  tile->text->color = letter;
  SetAlpha(*tile, 0, 0);
  Picture->Show(_currentIndex);  // the whole word comes to life
  if (Picture->IsAnimated()) Picture->Loop();
}

// While she says the word, its letters come to where the choice was, the found one in its colour.
void SelectCorrectFirstLetterModule::LayBlocks() {
  if (!Block) return;
  const std::u32string letters = DecodeUtf8(NameOf(_currentIndex));
  // A row too long for its parent moves closer together: 10 letters in a width of 1000 get a pitch
  // of 100 instead of 178, and blocks of scale 0.56.
  const float pitch = std::min(kBlockPitch, Block->Parent()->Size().x / letters.size());
  for (size_t i = 0; i < letters.size(); ++i) {
    // Leaves a gap, since a space still counts in the pitch and in `i`.
    if (letters[i] == ' ') continue;
    SceneObject* block = Block->Clone(Block->Parent());
    block->SetActive(true);
    // Centred on the parent: three letters at 178 stand at -178, 0 and 178.
    block->SetLocalPosition({pitch * (i - (letters.size() - 1) / 2.0f), 0, 0});
    block->Get<Graphic>()->color =
        InTurn(_allitems, TheRightItem->Index + i)->object->Get<Graphic>()->color;
    // The colour is copied from a tile, and the right one's block may be fading in its flight.
    block->Get<Graphic>()->SetAlpha(1);
    block->FindBelow<Text>()->SetText(EncodeUtf8(letters[i]));
    block->SetLocalScale(pitch / kBlockPitch);
    // From() ends at the scale that the block has now, so that had to be set first. Each block
    // waits 0.1 seconds longer than the one before.
    Tween::Scale(block, 0, kTidySeconds).From().With(Ease::OutBack).After(kBetweenBlocks * i);
    blocks_.emplace_back(block);
  }
}

// In widths of the module, from its middle.
Routine SelectCorrectFirstLetterModule::ContentMove(Ref<SceneObject> content, float from,
                                                    float to) {
  co_await Over(kSlideSeconds, [&](float share) {
    content->SetLocalPosition({object->Size().x * Lerp(from, to, share), 0, 0});
  });
}

// It stays behind when its card leaves, and flies to the wall.
void SelectCorrectFirstLetterModule::HangUp(WordPicture& photo) {
  SceneObject& card = *Picture->object;
  photo.ShowStill(_currentIndex);
  const Vec3 middle = card.ToWorld(Vec3(card.LocalRect().Center(), 0));
  // Runs backwards from the card's middle to where the photo hangs, so the photo's own place and
  // scale in the scene are its goal.
  Tween::Move(photo.object, middle, kPhotoSeconds).From().With(Ease::InOutSine);
  // Makes the photo start as wide as the card: 600 over 150 gives 4.
  const float grown = card.Size().x / photo.object->Size().x;
  Tween::Scale(photo.object, grown, kPhotoSeconds).From().With(Ease::InOutSine);
}

void SelectCorrectFirstLetterModule::ListAnswers(Answers& answers) const {
  for (const LetterTile* tile : _allitems)
    if (tile->CanBeTouched()) answers.Tap(tile->object, tile == TheRightItem);
}

}  // namespace nimbra
