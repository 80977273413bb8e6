#include "nimbra/widgets/FillWordLayOut.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using FillWordLayOutTest = SystemTest;

TEST_F(FillWordLayOutTest, TilesAreCentredWrappedAndShrunkUntilTheyFit) {
  const struct {
    const char* lines;
    std::vector<float> widths;
    float scale;
    std::vector<Vec2> places;
  } cases[] = {
      {"OneLine", {100, 200}, 1, {{-110, 0}, {60, 0}}},
      {"OneLine", {490, 490}, 0.5f, {{-127.5, 0}, {127.5, 0}}},
      {"TwoLine", {200, 200, 200}, 1, {{-110, 60}, {110, 60}, {0, -50}}},
      {"TwoLine", {300, 300, 300}, 0.8f, {{-128, 48}, {128, 48}, {0, -40}}},
      {"TwoLine", {900}, 1, {{0, 0}}},
  };
  for (const auto& [lines, widths, scale, places] : cases) {
    SceneObject* row =
        Screen(std::string(R"(<FillWordLayOut size="500,240" Speacing="20,10" LineEnum=")") +
               lines + "\"/>");
    FillWordLayOut& layout = *row->Get<FillWordLayOut>();
    for (const float width : widths) {
      SceneObject* tile = SceneObject::Make("Tile", row);
      tile->SetSize({width, 100});
      layout.AddChild(tile);
    }
    layout.ReLayout();
    for (int i = 0; i < row->ChildCount(); ++i) {
      EXPECT_FLOAT_EQ(row->Child(i)->LocalScale().x, scale);
      EXPECT_LT(glm::distance(Vec2(row->Child(i)->LocalPosition()), places[i]), 0.01f)
          << lines << i;
    }
  }
}

}  // namespace
}  // namespace nimbra
