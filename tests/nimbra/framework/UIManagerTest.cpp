/*
 * Opens and closes small panels through UIManager, both at once and over several frames. Panels
 * are made by the manager, so they report through a shared Diary service instead of to the test.
 * The text there shows which calls came, how often and in what order, and the log shows which path
 * the manager took.
 */
#include "engine/draw/Canvas.h"
#include "engine/screen/ComponentTypes.h"
#include "nimbra/framework/UIManager.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

struct Diary {
  std::string text;
};

struct Note : UIPanel {
  void OnCreate() override { Service<Diary>().text += "create "; }
  void OnOpen() override { Service<Diary>().text += "open "; }
  void OnClose() override { Service<Diary>().text += "close "; }
};
// Closes another panel and then itself from within its own closing, so the manager's list changes
// while CloseAll is at work.
struct Cover : UIPanel {
  void OnClose() override {
    UIManager::TryClose<Note>();
    Close();
  }
};
// Sets its turn to 1 and then 2 as it comes to life. Radio writes 7 in its OnCreate, and that
// lasts only if the knob has been through both steps before.
struct Knob : Component {
  void OnCreate() override { turn = 1; }
  void OnEnable() override { turn = 2; }
  int turn = 0;
};
struct Radio : UIPanel {
  void OnCreate() override { FindChild<Knob>("Knob")->turn = 7; }
  void OnUpdate() override { ++updates; }
  int updates = 0;
};
struct Unwritten : UIPanel {};
struct Jammed : UIPanel {
  void OnOpen() override { throw std::runtime_error("no button"); }
};

class UIManagerTest : public SystemTest {
 protected:
  UIManagerTest() {
    BuiltIn().Define("UI/Note.xml", "<Object/>");
    BuiltIn().Define("UI/Cover.xml", "<Object/>");
  }
  UIManager& ui = UIManager::S();
  // A reference, so it shows what panels write later.
  const std::string& diary = Service<Diary>().text;
};

TEST_F(UIManagerTest, AnOpenPanelComesToTheTopButStaysOnItsCanvas) {
  Note* note = ui.OpenUIPanel<Note>();
  ui.OpenUIPanel<Cover>();
  // The panel is asked for on another canvas but is already open. It stays where it is, moves from
  // index 0 to 1 above Cover, and is not opened a second time.
  EXPECT_EQ(ui.OpenNoticeUI<Note>(), note);
  EXPECT_EQ(note->object->Parent(), ui.GetCanvas()->object);
  EXPECT_EQ(note->object->SiblingIndex(), 1);
  EXPECT_EQ(diary, "create open ");
  EXPECT_EQ(Logged("Open UI by name :Note use Type:Nomarl"), 1);
  EXPECT_EQ(Logged("Get UI By Name:Note use type Notify"), 1);
}

TEST_F(UIManagerTest, APanelSetsUpAFinishedScreenAndIsUpdatedOnceAFrameShownOrHidden) {
  // The screen names these types as elements, so they must be known before it is built.
  Service<ComponentTypes>().Add<Knob, Radio>();
  BuiltIn().Define("UI/Radio.xml", "<Radio><Knob name='Knob'/></Radio>");
  Radio* radio = ui.OpenUIPanel<Radio>();
  EXPECT_EQ(radio->FindChild<Knob>("Knob")->turn, 7);
  Frames(3);
  radio->object->SetActive(false);
  Frames(3);
  // Three frames shown and three hidden: a panel whose object is inactive is still updated, and
  // opening it adds no extra update.
  EXPECT_EQ(radio->updates, 6);
}

TEST_F(UIManagerTest, EachPanelClosesOnceAlsoWhenOneClosesAnother) {
  ui.OpenUIPanel<Cover>();
  ui.OpenUIPanel<Note>();
  ui.CloseAll();
  // Cover has closed Note already, CloseAll may come to it again, and this call asks once more.
  // Note still writes "close " only once.
  ui.CloseUIPanel<Note>();
  EXPECT_EQ(diary, "create open close ");
  EXPECT_EQ(Logged("Close UI"), 2);
  EXPECT_EQ(ui.GetCanvas()->object->ChildCount(), 0);
}

TEST_F(UIManagerTest, APanelDestroyedFromOutsideIsNotHandedOut) {
  // The object dies without a close, so the diary holds no "close " and the next open makes a new
  // panel.
  ui.OpenUIPanel<Note>()->object->Destroy();
  EXPECT_EQ(ui.GetUIPanel<Note>(), nullptr);
  EXPECT_NE(ui.OpenUIPanel<Note>(), nullptr);
  EXPECT_EQ(diary, "create open create open ");
}

TEST_F(UIManagerTest, TwoOpensOnTheirWayGiveOnePanel) {
  int told = 0;
  const auto first = ui.OpenUIPanelAsync<Note>(RenderType::AutoScale);
  // Asked for while the first load is still under way. Both share the one panel, and the second
  // still gets its callback.
  const auto second = ui.OpenUIPanelAsync<Note>(RenderType::Nomarl, {this, [&](Note*) { ++told; }});
  EXPECT_FALSE(first.Ended());
  Frames(2);
  ASSERT_NE(first.Panel(), nullptr);
  EXPECT_EQ(second.Panel(), first.Panel());
  EXPECT_EQ(told, 1);
  EXPECT_EQ(diary, "create open ");
}

TEST_F(UIManagerTest, APanelOnItsWayDoesNotOpenOnceAllWereClosed) {
  const auto dropped = ui.OpenUIPanelAsync<Note>(RenderType::AutoScale);
  // Drops the load that is under way but not those asked for later: Cover still opens.
  ui.CloseAll();
  const auto later = ui.OpenUIPanelAsync<Cover>();
  Frames(2);
  EXPECT_TRUE(dropped.Ended());
  EXPECT_EQ(diary, "");
  EXPECT_NE(later.Panel(), nullptr);
}

TEST_F(UIManagerTest, APanelThatThrowsWhileItOpensIsNotOpened) {
  BuiltIn().Define("UI/Jammed.xml", "<Object/>");
  EXPECT_EQ(ui.OpenUIPanel<Jammed>(), nullptr);
  const auto load = ui.OpenUIPanelAsync<Jammed>();
  Frames(2);
  EXPECT_TRUE(load.Ended());
  EXPECT_EQ(load.Panel(), nullptr);
  // The screen that was built before OnOpen threw must not stay on the canvas.
  EXPECT_EQ(ui.GetCanvas()->object->Find("Jammed"), nullptr);
  EXPECT_EQ(Logged("Exception: no button"), 2);
}

TEST_F(UIManagerTest, AMissingScreenGivesNoPanelAndEndsTheWait) {
  // No screen is defined for this panel. The direct call gives null at once, and the waiting one
  // must end too, or its caller would wait for ever.
  EXPECT_EQ(ui.OpenUIPanel<Unwritten>(), nullptr);
  const auto load = ui.OpenUIPanelAsync<Unwritten>();
  Frames(2);
  EXPECT_TRUE(load.Ended());
  EXPECT_EQ(load.Panel(), nullptr);
  EXPECT_EQ(Logged("Unwritten panel is null when opening"), 1);
  EXPECT_EQ(Logged("Load UI res of Unwritten no found!"), 1);
}

}  // namespace
}  // namespace nimbra
