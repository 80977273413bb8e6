/*
 * Checks where objects end up under anchors, margins, new parents, rotations and nested layouts.
 * The tests build small trees, change one thing and compare places at once, without running a
 * frame, so a place must be up to date whenever it is read.
 */
#include "tests/stage/engine/StageTest.h"

namespace engine {
namespace {

using PlaceTest = StageTest;

testing::AssertionResult Near(Vec3 a, Vec3 b) {
  if (glm::distance(a, b) < 1e-2f) return testing::AssertionSuccess();
  return testing::AssertionFailure() << a.x << "," << a.y << "," << a.z;
}

// Puts the shown children in a row and takes their width.
struct Row : Component {
  void OnLayout() override {
    float x = 0;
    for (SceneObject* child : object->Children()) {
      if (!child->IsActive()) continue;
      child->SetAnchoredPosition({x, 0});
      x += child->Size().x;
    }
    object->SetWidth(x);
  }
};

// Places count from the parent's middle, with y upwards. The corner lies at (400, 300), so Corner
// is at (390, 280). The margins are left, bottom, right, top: Inner is 800-10-30 = 760 wide and
// its middle moves by (10-30)/2 = -10.
TEST_F(PlaceTest, AnchoredObjectsFollowTheirParent) {
  SceneObject* top = Screen(R"(
    <Object size="400,200" active="false">
      <Object name="Corner" anchor="top-right" pivot="top-right" at="-10,-20" size="50"/>
      <Object name="Inner" anchor="fill" margin="10,20,30,40"/>
    </Object>)");
  top->SetSize({800, 600});
  EXPECT_EQ(top->Find("Corner")->LocalPosition(), Vec3(390, 280, 0));
  EXPECT_EQ(top->Find("Inner")->Size(), Vec2(760, 540));
  EXPECT_EQ(top->Find("Inner")->LocalPosition(), Vec3(-10, -10, 0));
}

TEST_F(PlaceTest, ANewParentKeepsTheWorldPlaceOrTheLocalOne) {
  SceneObject* top = Screen(R"(
    <Object scale="0.01">
      <Object name="Turned" at="300,100" rotation="90" scale="2"/>
      <Object name="A" at="100,0"/>
      <Object name="B" at="100,0"/>
    </Object>)");
  SceneObject *a = top->Find("A"), *b = top->Find("B");
  a->SetParent(top->Find("Turned"), Keep::World);
  b->SetParent(top->Find("Turned"), Keep::Local);
  EXPECT_TRUE(Near(a->Position(), {1, 0, 0}));
  EXPECT_TRUE(Near(a->LocalScale(), Vec3(0.5f)));
  EXPECT_TRUE(Near(a->LocalEuler(), {0, 0, 270}));
  // B keeps its local (100, 0): turned by 90 degrees and doubled it is (0, 200), plus (300, 100)
  // gives (300, 300), times 0.01 gives 3 and 3.
  EXPECT_TRUE(Near(b->Position(), {3, 3, 0}));
  EXPECT_TRUE(Near(b->ToLocal(b->ToWorld({5, 6, 7})), {5, 6, 7}));
}

TEST_F(PlaceTest, AnglesComeBackAsTheyWereSet) {
  SceneObject* card = SceneObject::Make("Card");
  card->SetLocalEuler({0, 540, -10});
  EXPECT_EQ(card->LocalEuler(), Vec3(0, 540, -10));
  EXPECT_TRUE(Near(ToEuler(FromEuler({20, 200, 300})), {20, 200, 300}));
}

TEST_F(PlaceTest, NestedLayoutsAreRightWithoutAFrameAndStayWhenSwitchedOff) {
  SceneObject* outer = SceneObject::Make("Outer");
  outer->SetActive(false);
  Row* row = outer->Add<Row>();
  SceneObject* inner = SceneObject::Make("Inner", outer);
  inner->Add<Row>();
  SceneObject* last = SceneObject::Make("Last", outer);
  SceneObject::Make("First", inner)->SetWidth(30);
  SceneObject* second = SceneObject::Make("Second", inner);
  // Widths not set are 100, so Inner is 30 + 100 wide and Last begins at 130.
  EXPECT_EQ(last->AnchoredPosition().x, 130);

  second->SetActive(false);
  row->SetEnabled(false);
  inner->Destroy();
  // Hiding Second has still moved Last to 30. With its row switched off, Last then stays there,
  // though Inner is gone.
  EXPECT_EQ(last->AnchoredPosition().x, 30);
}

}  // namespace
}  // namespace engine
