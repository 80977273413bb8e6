/*
 * Plays clips written inline in XML on a small screen and checks what they do to it. The fixture
 * defines the clip set before it builds the screen that names it. The tests then let time pass
 * with Play and read the card's pose, the bell's count and the animator's state, so the numbers
 * they expect follow from the key times in the XML.
 */
#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Clip.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {
namespace {

struct Bell : Component {
  void Describe(Fields& fields) override {
    fields.Operation<int>("Ring", [this](int times) { rings += times; });
  }
  int rings = 0;
};

class AnimatorTest : public StageTest {
 protected:
  AnimatorTest() {
    BuiltIn().Define("Clips.xml", R"xml(
      <Clips start="Show">
        <Clip name="Show" next="Idle">
          <Keys of="Card" x="0: 0; 1: 100 linear" alpha="0: 0; 0.5: 1" active="0: false; 0.2: true"/>
        </Clip>
        <Clip name="Idle" loop="true" length="1"><Cue time="0" do="Ring(1)"/></Clip>
        <Clip name="Fly"><Keys of="Card" y="0: 0; 2: 200 linear"/></Clip>
        <Trigger name="Go" from="Idle" to="Fly"/>
      </Clips>)xml");
    top = Screen(R"(<Object><Animator clips="Clips"/><Object name="Card"/></Object>)");
    animator = top->Get<Animator>();
    card = top->Find("Card");
    bell = top->Add<Bell>();
  }

  SceneObject* top;
  SceneObject* card;
  Animator* animator;
  Bell* bell;
};

TEST_F(AnimatorTest, RunsThroughItsStatesWithCuesAndTriggers) {
  EXPECT_FALSE(card->IsActive()) << "the first pose is there before the first frame";
  animator->SetTrigger("Other");
  Play(0.5);
  EXPECT_TRUE(card->IsActive());
  EXPECT_NEAR(card->LocalPosition().x, 50, 1e-2);
  EXPECT_NEAR(card->Get<CanvasGroup>()->alpha, 1, 1e-3);
  Play(3);
  EXPECT_TRUE(animator->IsIn("idle"));
  // Show ends at 1 s and 3.5 s have passed, so Idle began a round at 1, 2 and 3 s, with one ring
  // each.
  EXPECT_EQ(bell->rings, 3);

  top->SetActive(false);
  top->SetActive(true);
  // Switching off and on has started Show again. Go is taken only from Idle, so it is still
  // pending at 0.9 s and has fired by 1.1 s.
  animator->SetTrigger("Go");
  Play(0.9);
  EXPECT_EQ(animator->State(), "Show");
  Play(0.2);
  EXPECT_EQ(animator->State(), "Fly") << "the trigger has waited for a state that takes it";
  EXPECT_TRUE(errors.empty());
}

TEST_F(AnimatorTest, PlaysBackwardsHoldsWhileOffAndLetsGoAtItsEnd) {
  animator->speed = -1;
  // The 1 is a share of the clip and not a second: y is 200 at the end of Fly but would be 100
  // after one second.
  const Completion done = animator->Play("Fly", 1);
  EXPECT_EQ(card->LocalPosition().y, 200);
  Play(0.5);
  animator->SetEnabled(false);
  Play(1);
  EXPECT_NEAR(animator->NormalizedTime(), 0.75, 1e-3);
  animator->SetEnabled(true);
  Play(1.5);
  EXPECT_TRUE(done.Completed());
  EXPECT_LE(animator->NormalizedTime(), 0);

  card->SetLocalPosition({0, 7, 0});
  Frames(2);
  EXPECT_EQ(card->LocalPosition().y, 7);
}

TEST_F(AnimatorTest, NobodyWaitsForWhatIsMissingOrBroken) {
  EXPECT_TRUE(animator->Play("Nothing").Completed());
  EXPECT_EQ(animator->NormalizedTime(), 1);

  for (std::string fault :
       {R"(<Clip name="A"><Keys wobble="0: 1"/></Clip>)", R"(<Clip name="A" next="B"/>)",
        R"(<Clip name="A"><Keys x="1: 0; 0: 1"/></Clip>)", R"(<Clip name="A"><Keys x="3"/></Clip>)",
        R"(<Clip name="A"><Keys x="0: 1 jerky"/></Clip>)", "<Clap/>"}) {
    log.clear();
    BuiltIn().Define("Broken.xml", "<Clips>\n" + fault + "</Clips>");
    EXPECT_FALSE(BuiltIn().Get<ClipSet>("Broken")) << fault;
    EXPECT_EQ(Logged("Broken.xml:2"), 1) << fault;
  }
}

}  // namespace
}  // namespace engine
