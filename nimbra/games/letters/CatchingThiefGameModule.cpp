/*
 * Plays a chase in which a police car crashes and loses its wheels, which the child puts back by
 * matching letters. OnInit deals the letters to tiles and wheels once; Story then repeats the
 * chase GameTime times and ends with the arrest. In each chase the story waits until UpRightDeal
 * finds no wheel open and calls MakeMove. BgMoving runs beside the story and brings the road to
 * the speed that the other routines leave in _bgSpeed. Tiles, wheels and resting places belong
 * together by index, so their lists have to match in length.
 */
#include "nimbra/games/letters/CatchingThiefGameModule.h"

#include "engine/core/Fields.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/letters/LetterPlace.h"
#include "nimbra/games/letters/LetterTile.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/props/EndlessStrip.h"
#include "nimbra/props/InviteTouch.h"
#include "nimbra/props/MovePart_UI.h"

namespace nimbra {
namespace {

constexpr char kEngine[] = "ZiboRun_GameSound/BGM_ji_paobu";
constexpr float kWideScale = 1.3f;  // of the police car
constexpr float kNarrowInset = 155;
constexpr float kRestingScale = 1.8f;
constexpr int kMostTilt = 30;
constexpr float kWheelDegrees = 10;  // a frame

// To the eye: "A" is not "a", but a letter that the lesson has twice is on two wheels.
bool Fits(const LetterTile& tile, const LetterPlace& place) {
  return place.text->GetText() == tile.text->GetText();
}

}  // namespace

void CatchingThiefGameModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("BgMove", BgMove)("ThiefPart", ThiefPart)("ZibboPart", ZibboPart);
  fields("_thiefSpine", _thiefSpine)("ZibboSpine", ZibboSpine)("ObstacleObj", ObstacleObj);
  fields("DropPoint", DropPoint)("ThiefEndPlayPos", ThiefEndPlayPos)("PlainWheels", PlainWheels);
  fields("Drags", Drags)("Targets", Targets)("EndRects", EndRects)("GameTime", GameTime);
  fields("BigCOLOR", BigCOLOR)("SmalleCOLOR", SmalleCOLOR);
  fields("RestColor", RestColor)("TurnColor", TurnColor);
}

void CatchingThiefGameModule::OnInit() {
  GameModule::OnInit();
  for (LetterTile* tile : Drags) tile->FindText();
  ThiefPart->SetProgress(0);
  ZibboPart->SetProgress(0);
  Refs<SceneObject> drawn{ZibboPart->object, ZibboPart->StartPos, ZibboPart->EndPos};
  drawn.insert(drawn.end(), EndRects.begin(), EndRects.end());
  FitToScreen(this, drawn, [this] { FitCar(); });
  std::vector<int> letters = Shuffle(LessonContent().GetAllWordIndex());
  std::erase_if(letters, [](int word) { return CharacterCount(NameOf(word)) != 1; });
  EndUnless(1, "letter", letters.size(), Spoken::NoSentence);
  EndUnless(Targets.size(), "wheel", Drags.size(), Spoken::NoSentence);
  // SetItemMessage reads the last letter, so it must not be given an empty list.
  if (!letters.empty()) SetItemMessage(letters);
}

// Runs on each fit to the screen, even in the middle of a chase. The resting places are set in the
// car's own space, not the screen's.
void CatchingThiefGameModule::FitCar() {
  SceneObject& car = *ZibboPart->object;
  const bool wide = !OnPad();
  if (wide) {
    car.SetLocalScale(kWideScale);
    // Half of what the scale of 1.3 adds to the width, 0.3 / 2 = 0.15, so both ends of the drive
    // shift by as much as the car grows on one side.
    for (SceneObject* marker : Refs<SceneObject>{ZibboPart->StartPos, ZibboPart->EndPos})
      Shift(marker, {0.15f * car.Size().x, 0, 0});
  }

  // The wheels come to lie half way between the car and the bottom of the screen.
  const float below = (car.LocalPosition().y + object->Size().y / 2) / car.LocalScale().y;
  // Dividing by the car's scale gave the distance in the car's units. With the car at -100, a
  // screen 1000 high and a scale of 1, it is 400, and the wheels rest at 30 - 200 = -170.
  for (SceneObject* rest : EndRects) {
    const float x = rest->LocalPosition().x;
    // On a pad the inset pulls both sides towards the middle: 400 becomes 245 and -400 becomes
    // -245.
    rest->SetLocalPosition({x - std::copysign(wide ? 0 : kNarrowInset, x), 30 - below / 2, 0});
  }
  for (size_t wheel = 0; wheel < Drags.size(); ++wheel) {
    const LetterTile& tile = *Drags[wheel];
    // A tile that is held or already on its wheel stays where it is.
    if (tile.CanDrag && !tile.IsDraging())
      tile.object->SetLocalPosition(EndRects.at(wheel)->LocalPosition());
  }
}

// With fewer letters than wheels, the last one is on all the others.
void CatchingThiefGameModule::SetItemMessage(std::vector<int> letters) {
  // Letters B, K and M on four wheels become B, K, M, M; letters beyond the number of wheels are
  // cut off.
  letters.resize(Drags.size(), letters.back());
  for (int wheel = 0; wheel < std::ssize(Drags); ++wheel) {
    LetterTile* tile = Drags[wheel];
    const std::string letter = NameOf(letters[wheel]);
    tile->Index = Targets.at(wheel)->TheIndex = letters[wheel];
    tile->text->SetText(letter);
    Targets[wheel]->text->SetText(letter);
    // Looks at the first byte only, so a letter outside a to z and A to Z keeps the colour it has.
    if (letter[0] >= 'a' && letter[0] <= 'z') tile->text->color = SmalleCOLOR;
    if (letter[0] >= 'A' && letter[0] <= 'Z') tile->text->color = BigCOLOR;

    tile->KeepWithin(object, 2);
    // Only one tile can be held at a time, so the blinking wheels belong to a single letter.
    tile->OnlyWhile = [this] {
      return TakesMoves() &&
             std::ranges::none_of(Drags, [](const LetterTile* any) { return any->IsDraging(); });
    };
    tile->Pressed.Add(this, [this, wheel] { PickUp(wheel); });
    tile->Released.Add(
        this, [this, wheel, tile] { UpDeal(wheel, dynamic_cast<LetterPlace*>(tile->Target())); });
    tile->CutOff.Add(this, [this, wheel] { UpDeal(wheel, nullptr); });
  }
}

// --- The story ---

Routine CatchingThiefGameModule::Story() {
  Tell(BgMoving());
  Tell(InviteTouch(object, [this](int) -> Invitation {
    for (const LetterTile* tile : Drags)
      for (const LetterPlace* place : Targets)
        if (tile->CanBeTouched() && place->CanEnter && Fits(*tile, *place))
          return {tile->object, place->object};
    return {};
  }));
  for (int chase = 0; chase < GameTime; ++chase) {
    co_await (chase == 0 ? ThiefMove() : PlayAgin());
    co_await ZibboMove(chase);
    co_await LoseWheels(chase);

    co_await WaitForMove();
    // UpRightDeal starts the last letter's reading before it calls MakeMove; this lets it finish
    // before the cheer.
    co_await reading_;
    co_await PlayCheer(0.5f);
    co_await Seconds(0.2f);
    co_await ReactTo(true);
    ZibboSpine->Play("run", true);
  }
  co_await EndPlay();
}

// The road gathers speed at once, and loses it gently.
Routine CatchingThiefGameModule::BgMoving() {
  // The reference writes to the strip's own field. A target 10 or more above the speed is taken at
  // once, as from 0 to 300; otherwise the gap shrinks by a tenth each frame, as from 600 to 580 on
  // the way to 400.
  for (float& speed = BgMove->Speed;; co_await NextFrame())
    speed = _bgSpeed - speed < 10 ? Lerp(speed, _bgSpeed, 0.1f) : _bgSpeed;
}

// The thief comes, stops, leaves an obstacle on the road and drives off.
Routine CatchingThiefGameModule::ThiefMove() {
  jingCheSource = PlaySound("AlphabetSound/BGN_zxt_jingche", 0.05f, true);
  paoBuSource = PlaySound(kEngine, 0.1f, true);
  _bgSpeed = 300;
  _thiefSpine->Play("run", true);
  co_await ThiefPart->ComeIn(2);

  _bgSpeed = 0;
  paoBuSource.SetVolume(0);
  // The animation runs on while the obstacle is dropped. It is awaited further down, so the thief
  // does not drive off before it ends.
  const Completion stop = _thiefSpine->Play("stop");
  ObstacleObj->SetPosition(DropPoint->Position());
  co_await Seconds(3);
  PlaySound("AlphabetSound/BGN_zxt_heihei", 0.1f);
  co_await Seconds(0.7f);
  ObstacleObj->SetActive(true);
  co_await stop;

  paoBuSource.SetVolume(0.1f);
  _thiefSpine->Play("run", true);
  co_await ThiefPart->GoOut(2);
  paoBuSource.Stop();
}

// The police car falls behind, the thief comes into sight, and drops another obstacle at speed.
Routine CatchingThiefGameModule::PlayAgin() {
  // ZibboMove silenced the siren at the crash but did not stop it, so raising its volume is
  // enough.
  jingCheSource.SetVolume(0.1f);
  _thiefSpine->Play("run", true);
  _bgSpeed = 600;
  co_await Drive(ZibboPart->object, ZibboPart->StartPos->LocalPosition(), 1.5f);

  paoBuSource = PlaySound(kEngine, 0.1f, true);
  co_await Over(1.5f, [this](float share) {
    ThiefPart->SetOutProgress(1 - share);
    _bgSpeed = Lerp(600.0f, 400.0f, share);
  });
  ObstacleObj->SetPosition(DropPoint->Position());
  _thiefSpine->PlayThenLoop("run2", "run");
  co_await Seconds(1.27f);

  ObstacleObj->SetActive(true);
  // Stops the strip directly as well, because BgMoving would slow it over many frames while the
  // obstacle already stands still on the screen.
  BgMove->Speed = _bgSpeed = 0;
  co_await ThiefPart->GoOut(2);
  paoBuSource.Stop();
}

Routine CatchingThiefGameModule::ZibboMove(int chase) {
  ReportPageStart(chase);
  ZibboPart->object->SetActive(true);
  ZibboSpine->Play("run", true);
  co_await Over(2 / 1.2f, [this](float share) {
    // Rises from 0.05 and is held at 0.1 from an eighth of the way on, since 0.05 + 0.4 * 0.125 =
    // 0.1.
    jingCheSource.SetVolume(std::min(0.05f + 0.4f * share, 0.1f));
    ZibboPart->SetProgress(share);
    TurnWheels();
  });

  jingCheSource.SetVolume(0);
  const Completion boom = ZibboSpine->Play("boom");
  PlaySound("AlphabetSound/BGN_zxt_zhuangche", 0.2f);
  ObstacleObj->SetActive(false);
  SceneObject* car = ZibboPart->object;
  co_await Drive(car, car->LocalPosition() * Vec3(0, 1, 1), 1, Ease::OutSine);
  co_await boom;
}

Routine CatchingThiefGameModule::LoseWheels(int chase) {
  for (SceneObject* wheel : PlainWheels) wheel->SetActive(false);
  // Changes which resting place belongs to which wheel, so it has to come before the tiles fall.
  // UpDeal and FitCar look the place up by the same index afterwards.
  ShuffleInPlace(EndRects);
  for (size_t wheel = 0; wheel < Drags.size(); ++wheel) {
    LetterPlace& place = *Targets[wheel];
    place.object->SetActive(true);
    place.CanEnter = true;
    place.text->object->SetLocalEuler({0, 0, RandomInt(-kMostTilt, kMostTilt)});

    LetterTile& tile = *Drags[wheel];
    tile.object->SetActive(true);
    tile.DyeHalo(RestColor);
    tile.Halo->Start();
    Tell(BringToRest(wheel, tile.FallTo(EndRects.at(wheel)->LocalPosition(), kRestingScale,
                                        Ease::OutSine, Ease::Linear)));
  }
  ZibboSpine->Play("boom1", true);
  co_await PlaySound(chase == 0 ? "AlphabetSound/Fix_wheel" : "AlphabetSound/BGM_zxt_2", 0.5f);
  ZibboSpine->Play("Idle", true);
}

// Its place has moved if the screen was turned on the way.
Routine CatchingThiefGameModule::BringToRest(int wheel, Routine way) {
  co_await std::move(way);
  Drags[wheel]->object->SetLocalPosition(EndRects[wheel]->LocalPosition());
}

Routine CatchingThiefGameModule::EndPlay() {
  jingCheSource.SetVolume(0.1f);
  _thiefSpine->Play("run", true);
  _bgSpeed = 600;
  SceneObject* thief = ThiefPart->object;
  const Vec3 caught = ThiefEndPlayPos->LocalPosition();
  // Put at the final height first, so that the drive to the catch is level.
  thief->SetLocalPosition({thief->LocalPosition().x, caught.y, 0});
  co_await Drive(thief, caught, 2);

  _bgSpeed = 0;
  ZibboSpine->PlayThenLoop("Arrest", "Idle2");
  _thiefSpine->PlayThenLoop("Fear", "Idle");
  co_await PlaySound("AlphabetSound/Arrest", 0.5f);
}

// Whichever car moves on the screen, the police car is rolling.
Routine CatchingThiefGameModule::Drive(SceneObject* car, Vec3 to, float seconds, Ease ease) {
  const Vec3 from = car->LocalPosition();
  co_await Over(seconds, [&](float share) {
    car->SetLocalPosition(Lerp(from, to, Eased(ease, share)));
    TurnWheels();
  });
}

void CatchingThiefGameModule::TurnWheels() {
  // The turn is a fixed step that ignores the frame's length, so without this test the wheels
  // would go on turning while time stands still.
  if (Now().delta == 0) return;
  const Quat turn = FromEuler({0, 0, kWheelDegrees});
  for (SceneObject* wheel : PlainWheels) wheel->SetLocalRotation(wheel->LocalRotation() * turn);
  for (LetterTile* tile : Drags) tile->Turn(tile->object->LocalRotation() * turn);
}

// --- The repair ---

void CatchingThiefGameModule::PickUp(int wheel) {
  const LetterTile& tile = *Drags[wheel];
  tile.DyeHalo(TurnColor);
  for (LetterPlace* place : Targets)
    if (place->CanEnter && Fits(tile, *place)) place->BlinkImage->Start();

  // A reading under way goes on if it is at normal speed or slowly reads this same letter. Only a
  // slow reading of another letter is cut off: taking K during a slow B starts K.
  if (!reading_.Ended() && slowLetter_.value_or(tile.Index) == tile.Index) return;
  slowLetter_ = tile.Index;
  reading_ = SayWordSlowly(tile.Index);
}

void CatchingThiefGameModule::UpDeal(int wheel, LetterPlace* place) {
  LetterTile& tile = *Drags[wheel];
  tile.DyeHalo(RestColor);
  for (LetterPlace* any : Targets) any->BlinkImage->Stop();
  const Vec3 rest = EndRects[wheel]->LocalPosition();
  // A tile dropped beside the wheels goes back without a report; one dropped on a wheel is
  // reported below, right or wrong.
  if (!place) return tile.object->SetLocalPosition(rest);

  if (Fits(tile, *place)) {
    UpRightDeal(tile, *place);
  } else {
    Tell(BringToRest(wheel, tile.HopTo(rest)));
  }
  UserDataManager::S().SendAlphabetResult(tile.text->GetText(), place->text->GetText(),
                                          tile.StartTime);
}

void CatchingThiefGameModule::UpRightDeal(LetterTile& tile, LetterPlace& place) {
  EffectManager::S().PlayEffect("Puzzle_1", tile.object->Position(), 1);
  // Both are closed before the search for an open wheel; otherwise the last one would still count
  // as open and the story would wait on.
  tile.CanDrag = place.CanEnter = false;
  tile.Halo->Stop();
  tile.object->SetPosition(place.object->Position());
  tile.object->SetLocalScale(1);
  slowLetter_.reset();
  reading_ = SayWord(tile.Index);

  const bool done = std::ranges::none_of(Targets, [](LetterPlace* any) { return any->CanEnter; });
  // A return to Idle still pending from the previous wheel would break into the new happy
  // animation.
  ZibboCor.Stop();
  ZibboSpine->Play("happy", done);
  if (done) {
    MakeMove();
  } else {
    ZibboCor = Delay(1.5f, [this] { ZibboSpine->Play("Idle", true); });
  }
}

// Lists each touchable tile with each open wheel, wrong pairs too, and marks by Fits which are
// right.
void CatchingThiefGameModule::ListAnswers(Answers& answers) const {
  for (const LetterTile* tile : Drags) {
    if (!tile->CanBeTouched()) continue;
    for (const LetterPlace* place : Targets)
      if (place->CanEnter) answers.Drag(tile->object, place->object, Fits(*tile, *place));
  }
}

}  // namespace nimbra
