#include <gtest/gtest.h>

#include "engine/io/Format.h"
#include "engine/io/Json.h"

namespace engine {
namespace {

TEST(FormatTest, RoundsTheWrittenNumberWithHalvesAwayFromZero) {
  const struct {
    const char* pattern;
    double number;
    const char* text;
  } cases[] = {
      {"{0:0.0}", 0.25, "0.3"},          {"{0:0.0}", -0.25, "-0.3"}, {"{0:0.00}%", 1.005, "1.01%"},
      {"{0:F1}", 99.95, "100.0"},        {"{0:0.0}", -0.04, "0.0"},  {"{0:0.##}", 2.5, "2.5"},
      {"{0:N0}", 999999.5, "1,000,000"}, {"{0:0000}", -7, "-0007"},  {"{{{0}}} {1}", 3, "{3} {1}"},
  };
  for (const auto& [pattern, number, text] : cases) EXPECT_EQ(Format(pattern, number), text);
}

TEST(JsonTest, AKeyThatComesTwiceKeepsItsFirstPlaceAndItsLastValue) {
  for (const int size : {2, 40}) {  // big objects are built with an index
    std::string members;
    for (int i = 1; i < size; ++i) members += Format(R"(,"{0}":[{0}])", size - i);
    const std::optional<Json> tree = ParseJson(R"({"z":1)" + members + R"(,"z":{"z":2}})");
    ASSERT_TRUE(tree);
    EXPECT_EQ(WriteJson(*tree), R"({"z":{"z":2})" + members + "}");
  }
}

TEST(JsonTest, RefusesWhatIsTooDeepAndQuotesNothingOfABrokenText) {
  const auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
  EXPECT_TRUE(ParseJson(nested(kDeepestJson)));
  EXPECT_FALSE(ParseJson(nested(kDeepestJson + 1)));

  std::string error;
  EXPECT_FALSE(ParseJson(R"({"token": "secret)", &error));
  EXPECT_TRUE(Contains(error, "line 1")) << error;
  EXPECT_FALSE(Contains(error, "secret")) << error;
}

}  // namespace
}  // namespace engine
