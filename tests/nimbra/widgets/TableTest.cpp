#include <gmock/gmock.h>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/widgets/GridCenterLayout.h"
#include "nimbra/widgets/UIMouseClick.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"
#include "nimbra/widgets/UUITableManager.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;

struct CardWindow : UUIAutoGenWindow {
  struct CardsTableTemplate : TableItemTemplate {
    void InitTemplate() override { Bind(Word, "Word"); }
    Ref<Text> Word;
  };
  struct CardsTableModel : TableItemModel<CardsTableTemplate> {
    void InitModel() override {
      Template->Word->SetText("new");
      OnMouseClick(Template->Word, {this, [this] {
                                      OnSelected();
                                      Template->Word = nullptr;
                                    }});
    }
    Callback<> OnSelected;
  };

  void InitTemplate() override {
    Bind(Cards, "Cards");
    Bind(Exit, "Exit");
    CardsTableManager.InitFromGrid(Cards);
  }
  void InitModel() override { CardsTableManager.SetCount(3); }

  Ref<GridLayout> Cards;
  Ref<Button> Exit;  // its screen lacks it
  UUITableManager<AutoGenTableItem<CardsTableTemplate, CardsTableModel>> CardsTableManager;
};

class TableTest : public OnCanvas<SystemTest> {
 protected:
  TableTest() {
    Show(R"(<Object name="Window">
              <GridCenterLayout name="Cards" size="1000,200">
                <Object name="Card" scale="0.5"><Text name="Word" anchor="fill"/></Object>
              </GridCenterLayout>
            </Object>)");
    window = Named("Window").Add<CardWindow>();
  }

  auto& Table() { return window->CardsTableManager; }
  // All below the container: hidden ones in brackets.
  std::string Rows() {
    std::string rows;
    for (SceneObject* row : Named("Cards").Children())
      rows += row->IsActive() ? " " + row->name : "[" + row->name + "]";
    return rows;
  }
  std::vector<std::string> Words() {
    std::vector<std::string> words;
    for (auto& row : Table()) words.push_back(row.Template.Word->GetText());
    return words;
  }

  Ref<CardWindow> window;
};

TEST_F(TableTest, AWindowBindsWhatIsThereAndItsRowsStandInPlaceAtOnce) {
  EXPECT_FALSE(window->Exit);
  EXPECT_EQ(Rows(), "[Card] Card_0000 Card_0001 Card_0002");
  EXPECT_EQ(Table()[2]->Root()->LocalScale(), Vec3(1));
  EXPECT_TRUE(Near(Table()[2]->Root()->LocalPosition(), {100, 0}));
  EXPECT_FALSE(Table()[3] || Table()[-1]);
  EXPECT_TRUE(errors.empty());
}

TEST_F(TableTest, SurplusRowsGoUnlessTheyAreCached) {
  for (auto& row : Table()) row.Template.Word->SetText("old");
  Table().Cached = true;
  Table().SetCount(1);
  Table().SetCount(2);
  EXPECT_EQ(Rows(), "[Card] Card_0000 Card_0001[Card_0002]");
  EXPECT_THAT(Words(), ElementsAre("old", "old"));

  Table().Cached = false;
  Table().SetCount(1);
  Table().SetCount(2);
  EXPECT_EQ(Rows(), "[Card] Card_0000 Card_0001");
  EXPECT_THAT(Words(), ElementsAre("old", "new"));
  Table().SetCount(-1);
  EXPECT_EQ(Rows(), "[Card]");
}

TEST_F(TableTest, ARowOutlivesTheClickThatEmptiesItsTable) {
  const Ref<UUITableItem> row = Table()[1];
  Table()[1]->Model.OnSelected = {this, [&] {
                                    Table().SetCount(0);
                                    EXPECT_TRUE(row);
                                  }};
  Tap("Card_0001");
  EXPECT_FALSE(row);
}

TEST_F(TableTest, NeedsATemplate) {
  UUITableManager<UUITableItem> table;
  EXPECT_THAT([&] { table.SetCount(1); },
              testing::ThrowsMessage<std::exception>("Try to manage a not init table."));
  EXPECT_THAT([&] { table.Init(&Named("Word")); },
              testing::ThrowsMessage<std::exception>("Can't init table from a empty root!"));
}

}  // namespace
}  // namespace nimbra
