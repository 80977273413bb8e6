/*
 * Runs the field of a two-lane race: runners enter at an edge, take numbered places in a lane, and
 * end either under the roller or by running off past the finish line. The grids in lanes_ are the
 * shared state: EnterLane fills them, DealIndex looks for free places, ErrorToDie empties one and
 * LastMove walks one. The runners move by their own routines; this code works out their targets
 * and waits on the handles. Siblings are put in a new order on update, since runners change height
 * all the time.
 */
#include "nimbra/games/race/ZiboRunGame.h"

#include <algorithm>
#include <limits>

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/io/Format.h"
#include "nimbra/lesson/parts/Misspell.h"
#include "nimbra/props/EndlessStrip.h"
#include "nimbra/props/track/RunAt.h"

namespace nimbra {
namespace {

constexpr int kPerLine = 2;
constexpr float kDieSpeedScale = 4;  // the roller's speed, in the ground's
constexpr float kOutSpeedScale = 2;

// Where the nearest runner of an object stands, or else the object itself.
float Foot(SceneObject* of) {
  float foot = std::numeric_limits<float>::max();
  for (const ZiboRunMonster* runner : of->FindAllBelow<ZiboRunMonster>())
    foot = std::min(foot, runner->object->Position().y);
  return foot < std::numeric_limits<float>::max() ? foot : of->Position().y;
}

// Siblings side by side in the tree: the lower one stands, the nearer it is, and so in front.
void DrawNearestLast(const std::vector<SceneObject*>& siblings) {
  // The key is the negative height, so an ascending sort puts the highest first: feet at 50 and 20
  // give -50 and -20, and the one at 20 is drawn last. Equal heights keep their order and don't
  // flicker.
  std::vector<std::pair<float, SceneObject*>> byDepth;
  int first = std::numeric_limits<int>::max();
  for (SceneObject* one : siblings) {
    byDepth.emplace_back(-Foot(one), one);
    first = std::min(first, one->SiblingIndex());
  }
  std::ranges::stable_sort(byDepth, {}, &std::pair<float, SceneObject*>::first);
  for (const auto& [depth, one] : byDepth) one->SetSiblingIndex(first++);
}

}  // namespace

void ZiboRunGame::Describe(Fields& fields) {
  fields("Ground", Ground)("BGSpeed", BGSpeed)("pointList", pointList)("StartPos", StartPos);
  fields("LaneWidth", LaneWidth)("OneHeight", OneHeight);
  fields("AiParent_parent", AiParent_parent)("AllParentS", AllParentS);
  fields("Roller", Roller)("DieStartPos", DieStartPos)("DieEndPos", DieEndPos);
  fields("DestinationMove", DestinationMove)("DestinationEndPos", DestinationEndPos);
  fields("Monster_OutEndPos", Monster_OutEndPos);
  fields.Operation<int>("resultClick", [this](int index) { resultClick(index); });
}

void ZiboRunGame::OnUpdate() {
  DrawNearestLast(AiParent_parent->Children());
  // The lanes' parent competes as one block, at the height of its lowest runner, with the
  // formation points and the roller.
  std::vector<SceneObject*> places(pointList.begin(), pointList.end());
  places.insert(places.end(), {&*AiParent_parent, &*Roller});
  DrawNearestLast(places);
}

// --- Places ---

void ZiboRunGame::MonsterEnter(ZiboRunMonster& monster, Lane side) {
  SceneObject* area = StartPos[static_cast<int>(side)];
  const float reach = area->Size().y / 2;
  monster.object->SetParent(area);
  monster.object->SetLocalPosition({0, RandomFloat(-reach, reach), 0});
}

RoutineHandle ZiboRunGame::EnterLane(ZiboRunMonster& monster, Lane lane) {
  // Both lanes are cleared of this runner before a place is sought, so one that changes sides
  // doesn't hold two places.
  for (Grid& grid : lanes_)
    for (Ref<ZiboRunMonster>& one : grid)
      if (one == &monster) one = nullptr;

  const Place place = GetIndex(lane);
  Grid& grid = GridOf(lane);
  grid.resize(std::max<int>(grid.size(), (place.line + 1) * kPerLine));
  grid[place.line * kPerLine + place.group] = &monster;
  const Vec2 line = GetParent(place.line)->LocalPosition();
  return monster.TurnPos(AiParent_parent, line + GetLocalPos(place, lane));
}

ZiboRunGame::Place ZiboRunGame::DealIndex(Lane lane, Place from) const {
  const Grid& grid = lanes_[static_cast<int>(lane)];
  int free = from.line * kPerLine + from.group;
  while (free < std::ssize(grid) && grid[free]) ++free;
  return {free / kPerLine, free % kPerLine};
}

Vec2 ZiboRunGame::GetLocalPos(Place place, Lane lane) const {
  const float middleCenter = object->Size().x / 2 - LaneWidth;
  const float x = middleCenter + (place.line == 0 ? 1 : 3) * LaneWidth / 4;
  return {lane == Lane::Left ? -x : x, OneHeight * place.group};
}

SceneObject* ZiboRunGame::GetParent(int line) {
  while (std::ssize(AllParentS) <= line) {
    const std::string name = Format("ParentS_{0}", AllParentS.size());
    AllParentS.emplace_back(SceneObject::Make(name, AiParent_parent))->MoveToFirst();
  }
  return AllParentS[line];
}

// --- The roller and the finish ---

Routine ZiboRunGame::ErrorToDie(Lane wrong) {
  // The lane is emptied before the first wait, so the places are free while its old runners are
  // still being flattened.
  const Grid doomed = std::exchange(GridOf(wrong), {});
  for (const auto& runner : doomed)
    if (runner) runner->SetAnimation("run_cry", true);

  const float speed = BGSpeed * kDieSpeedScale;
  Roller->SetLocalPosition(DieStartPos[static_cast<int>(wrong)]->LocalPosition());
  Roller->SetActive(true);
  const RoutineHandle rolling =
      StartRoutine(RunToHeight(speed, Roller, DieEndPos->LocalPosition().y));
  co_await Until([this] { return Roller->Position().y >= AiParent_parent->Position().y; });

  for (size_t i = 0; i < doomed.size(); ++i) {
    if (doomed[i]) doomed[i]->DieDeal(BGSpeed);
    // The time the roller needs to climb OneHeight, after each pair: 20 / 120, a sixth of a
    // second, with the default values. Empty places count too, which keeps the pace.
    if ((i + 1) % kPerLine == 0) co_await Seconds(OneHeight / speed);
  }
  co_await rolling;
  Roller->SetActive(false);
}

Routine ZiboRunGame::LastMove(Lane lane) {
  DestinationMove->SetActive(true);
  co_await RunToHeight(BGSpeed, DestinationMove, DestinationEndPos->LocalPosition().y);
  Ground->Speed = 0;

  // The runners set off in one pass at the same speed, so the handle of the last one stands for
  // the group.
  RoutineHandle last;
  for (const auto& runner : GridOf(lane))
    if (runner) last = runner->RunOut(BGSpeed * kOutSpeedScale, *Monster_OutEndPos);
  co_await last;
  DestinationMove->SetActive(false);
}

std::string ZiboRunGame::GetFalseWord(const std::string& word) { return Misspell(word, 'z'); }

}  // namespace nimbra
