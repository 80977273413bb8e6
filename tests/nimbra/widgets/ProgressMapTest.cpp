#include "nimbra/widgets/map/EachLine.h"
#include "nimbra/widgets/map/EachProgress.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

class ProgressMapTest : public OnCanvas<SystemTest> {
 protected:
  ProgressMapTest() {
    Show(
        R"(<Map.Lesson name="First"/><Map.Lesson name="Next" at="500,0"/><Map.Step name="Step"/>)");
    first = &Named<EachProgress>("First");
    next = &Named<EachProgress>("Next");
    first->Init(3, false);
    next->Init(4, true);
    first->SetLinePoint(next->GetLinePoint());
  }

  Ref<EachProgress> first, next;
};

TEST_F(ProgressMapTest, ShowsNumbersAndCounts) {
  EXPECT_EQ(next->LessonNum->GetText(), "5");
  EXPECT_FALSE(next->Line->object->IsActive());
  first->SetStarNum(2);
  for (EachProgress* node : Refs<EachProgress>{first, next}) node->ResetStarNum();
  EXPECT_EQ(first->StarNum->GetText() + next->StarNum->GetText(), "20");

  EachLine& step = Named<EachLine>("Step");
  step.StartHide();
  EXPECT_FALSE(step.StartImage->IsActive());
  step.ShowStart("Read", 3);
  EXPECT_TRUE(step.StartCount->object->IsShown());
  EXPECT_EQ(step.LineProgress->fillAmount, 1);
  EXPECT_TRUE(errors.empty());
}

TEST_F(ProgressMapTest, TheLineFollowsItsEndsOnlyOnceTheyMove) {
  SceneObject& line = *first->Line->object;
  const Vec2 given = line.Size();
  Frames(3);
  EXPECT_EQ(line.Size(), given);

  for (const auto& [place, angle] :
       {std::pair{Vec2(0, 300), 90}, {{0, -300}, 270}, {{300, 0}, 360}, {{-300, 300}, 135}}) {
    next->object->SetAnchoredPosition(place);
    Frames();
    EXPECT_NEAR(line.LocalEuler().z, angle, 0.05);
    EXPECT_TRUE(Near(line.Size(), {glm::length(place), given.y}));
  }
}

TEST_F(ProgressMapTest, ANodeRisesWithItsNumberAndItsLine) {
  const float number = first->LessonNum->object->LocalPosition().y;
  first->SetStarAnim(30);
  Play(0.2);
  EXPECT_NEAR(first->GetLinePoint()->LocalPosition().y, 12, 2.1);
  EXPECT_GT(first->GetLinePoint()->LocalScale().x, 1.1);
  Play(0.5);
  EXPECT_EQ(first->GetLinePoint()->LocalPosition().y, 30);
  EXPECT_EQ(first->LessonNum->object->LocalPosition().y, number + 30);

  const SceneObject& line = *first->Line->object;
  EXPECT_TRUE(Near(line.Position(), first->GetLinePoint()->Position(), 1e-3));
  EXPECT_TRUE(Near(line.ToWorld({line.Size().x, 0, 0}), next->GetLinePoint()->Position(), 1e-3));
}

}  // namespace
}  // namespace nimbra
