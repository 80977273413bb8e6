/*
 * Sets up the room for a pad or a phone, fits the board to the screen and directs the mascot.
 * MakeBoard has to run first, because IntroduceGame and Celebrate look for the Jigsaw that it puts
 * into the room. It also leaves a callback with FitToScreen, which scales the content and moves
 * the board's parts if the screen turns out to be of the other kind. ReportDrop stands apart from
 * the room and sends the result of a drop.
 */
#include "nimbra/games/puzzle/PuzzleRoom.h"

#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/props/PictureShape.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

constexpr float kAwaySeconds = 0.4f, kToMiddleSeconds = 0.6f;
constexpr float kDancing = 1.5f;  // in his usual size

}  // namespace

void PuzzleRoom::Describe(Fields& fields) {
  fields("PuzzleParent_ipad", PuzzleParent_ipad)("PuzzleParent_iphone", PuzzleParent_iphone);
  fields("ZibboSpine", ZibboSpine)("EffectGo", EffectGo)("EmptyTray", EmptyTray);
  fields("Line", Optional(Line));
}

SceneObject* PuzzleRoom::MakeBoard(GameModule& game, const std::string& screen) {
  // Remembered as the kind the board was made for; the callback below compares it with what OnPad
  // says later.
  const bool pad = OnPad();
  const Ref<SceneObject> parent = pad ? PuzzleParent_ipad : PuzzleParent_iphone;
  (pad ? PuzzleParent_iphone : PuzzleParent_ipad)->SetActive(false);
  game.ContentGO = parent;
  const std::string phoneScreen = screen + "_iphone";
  const Ref<SceneObject> board = Instantiate(pad ? screen : phoneScreen, parent);
  // Beside a picture of another shape the room's own tray would be seen.
  board->FindBelow<Jigsaw>()->Reshaped.Add(this, [this] { ShowSoftly(*EmptyTray, false); });

  // Screens need not have all four named parts, and those that are absent are left out.
  Refs<SceneObject> parts{parent};
  for (const char* name : {"Cuts", "Whole", "Picture", "Hint"})
    if (SceneObject* part = parent->Find(name)) parts.emplace_back(part);
  FitToScreen(board, parts, [=, this] {
    // Asked again on purpose. A board made on a phone that now finds a pad takes its measures from
    // PuzzleParent_ipad and its places from the screen without "_iphone".
    SceneObject* room = OnPad() ? PuzzleParent_ipad : PuzzleParent_iphone;
    parent->SetLocalScale(GetBestFitScale(object, room, {1, 1}));
    if (OnPad() != pad) TakePlaces(parts, pad ? phoneScreen : screen, room);
  });
  return &*board;
}

// The pieces stay as they are. Its twin for the other device shows where the parts belong.
void PuzzleRoom::TakePlaces(const Refs<SceneObject>& parts, const std::string& screen,
                            SceneObject* room) {
  // The twin is made only to be measured, and has to stay until the loop has read its parts.
  const auto twin = Instantiate(screen, room);
  for (SceneObject* part : parts) {
    const SceneObject* model = room->Find(part->name);
    // A part without a namesake in that room keeps its place and size.
    if (!model) continue;
    part->SetPivot(model->Pivot());
    part->SetAnchoredPosition(model->AnchoredPosition());
    // Makes the part as wide as its model. A model 600 wide at scale 1 and a part drawn 300 wide
    // give a scale of 2. Height is not compared, since pictures differ in shape.
    part->SetLocalScale(model->LocalScale() * model->Size().x / SizeAsDrawn(*part).x);
  }
  twin->Destroy();
}

Routine PuzzleRoom::IntroduceGame(Ref<GameModule> game) {
  ZibboSpine->object->SetActive(true);
  co_await ZibboSpine->Play("ruchang");
  // The clip is not awaited here, so that the cuts and the sound run along with it. Both the sound
  // and the clip must end before the cuts stop, whichever takes longer.
  const Completion calling = ZibboSpine->Play("jiaohua");
  const RoutineHandle show = game->Tell(object->FindBelow<Jigsaw>()->ShowCuts());
  co_await game->PlaySound("Zibbo/BMG_pintu", 0.5f);
  co_await calling;
  show.Stop();
  ZibboSpine->Play("Idle", true);
}

void PuzzleRoom::Rejoice() { ZibboSpine->PlayThenLoop("excited", "Idle"); }

void PuzzleRoom::Celebrate(GameModule& game) {
  ZibboSpine->Play("excited", true);
  EmptyTray->SetActive(false);
  // Measured before the content starts to shrink. The position is turned into the room's own
  // coordinates, which the moves below use.
  const float middle = object->ToLocal(object->FindBelow<Jigsaw>()->object->Position()).x;
  if (Line) Line->Row->SetLocalPosition({middle, 0, 0});
  Tween::Scale(game.ContentGO, 0, kAwaySeconds).With(Ease::InSine);
  SceneObject* zibbo = ZibboSpine->object;
  // He waits until the board has gone: it shrinks for 0.4 seconds, then he grows and moves for
  // 0.6, and stands in place after one second. Nothing is awaited, so the caller goes on at once.
  Tween::Scale(zibbo, kDancing, kToMiddleSeconds).After(kAwaySeconds);
  const Vec3 place{middle, zibbo->LocalPosition().y, 0};
  Tween::MoveLocal(zibbo, place, kToMiddleSeconds).After(kAwaySeconds);
}

void ReportDrop(const Jigsaw::Drop& drop) {
  const JigsawPiece& piece = drop.piece;
  // With a second piece the drop was a swap, and the result of both is sent. Otherwise an empty
  // slot was filled. The times are those of the dragged piece in either case.
  if (drop.other) {
    UserDataManager::S().SendPuzzleGameChange(piece.PieceIndex, drop.other->PieceIndex,
                                              piece.StartTime, piece.EndTime, drop.right,
                                              drop.otherRight);
  } else {
    UserDataManager::S().SendPuzzleGameFillBlank(piece.PieceIndex, piece.StartTime, piece.EndTime,
                                                 drop.right);
  }
}

}  // namespace nimbra
