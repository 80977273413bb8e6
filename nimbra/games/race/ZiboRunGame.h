#pragma once

#include <array>
#include <string>
#include <vector>

#include "nimbra/games/race/ZiboRunMonster.h"
#include "nimbra/props/track/LaneButtons.h"

namespace nimbra {

class EndlessStrip;

// The field of the race: where runners appear, form up and stand in the two lanes, the roller that
// flattens one lane, and the finish line. What it names, but for the ground, shares its origin.
class ZiboRunGame final : public Component {
 public:
  // A lane fills from its inner line outwards, two runners to a line.
  struct Place {
    int line = 0, group = 0;
    bool operator==(const Place&) const = default;
  };

  void Describe(Fields& fields) override;

  Ref<EndlessStrip> Ground;
  float BGSpeed = 30;
  Refs<SceneObject> pointList;      // of the formation; the first is the mascot's
  Callback<int> ResultButon_Click;  // the module's

  void ResetMess() { lanes_ = {}; }
  void MonsterEnter(ZiboRunMonster& monster, Lane side);  // at the edge, for a new game
  RoutineHandle EnterLane(ZiboRunMonster& monster, Lane lane);
  Routine ErrorToDie(Lane wrong);
  Routine LastMove(Lane lane);  // the line comes, the ground stops, that lane's runners run off
  void resultClick(int index) const { ResultButon_Click(index); }

  Place DealIndex(Lane lane, Place from) const;  // the first free one from there on
  Place GetIndex(Lane lane) const { return DealIndex(lane, {0, 0}); }
  Vec2 GetLocalPos(Place place, Lane lane) const;
  void ClearDic(Lane lane) { GridOf(lane).clear(); }
  static std::string GetFalseWord(const std::string& word);  // with one letter wrong

 private:
  using Grid = Refs<ZiboRunMonster>;  // by place; a free one is empty

  void OnUpdate() override;
  Grid& GridOf(Lane lane) { return lanes_[static_cast<int>(lane)]; }
  SceneObject* GetParent(int line);

  float LaneWidth = 480;
  float OneHeight = 20;  // between the two places of a line
  RefArray<SceneObject, 2> StartPos;
  Ref<SceneObject> AiParent_parent;
  Refs<SceneObject> AllParentS;  // where each line is; the runners stand beside these, by depth
  Ref<SceneObject> Roller, DieEndPos;
  RefArray<SceneObject, 2> DieStartPos;
  Ref<SceneObject> DestinationMove, DestinationEndPos, Monster_OutEndPos;

  std::array<Grid, 2> lanes_;
};

}  // namespace nimbra
