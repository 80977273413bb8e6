/*
 * Checks number formatting against fixed texts and JSON reading against both fixed rules and a
 * second parser. The JSON tests write a parsed tree back to text, so order and values are compared
 * in one go. The last one damages a sample at random and demands that ParseJson and Json::parse
 * agree on whether it is valid and on what it holds.
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/io/Format.h"
#include "engine/io/Json.h"

namespace engine {
namespace {

// Rounding goes by the decimal digits: 1.005 is stored slightly too low as a double, yet gives
// 1.01. A number that rounds to zero loses its minus, and the minus of -7 does not count towards
// the four digits. Doubled braces stand for one, and {1} stays as it is because there is no second
// argument.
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
    // The keys run downwards, from 39 to 1 for the larger size, so sorting them would be noticed
    // as well.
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
  // The string is never closed. The message has to give the place by its line without repeating
  // the value.
  EXPECT_FALSE(ParseJson(R"({"token": "secret)", &error));
  EXPECT_TRUE(Contains(error, "line 1")) << error;
  EXPECT_FALSE(Contains(error, "secret")) << error;
}

TEST(JsonTest, ReadsAndRefusesWhatTheStandardDoes) {
  // Holds numbers at the edges: the largest unsigned and the smallest signed 64-bit integer, one
  // too long for either, and one too small for a double.
  const std::string sample = R"( {"a": [1, -2, 3.25, -0, 1e3, 2E-7, 0.1, 18446744073709551615],
    "b": {"c\n\u00e9\ud83d\ude00": "看é😀\\\"", "d": null}, "e": [true, false, [], {}, ""],
    "f": -9223372036854775808, "g": 1e-400, "h": 123456789012345678901234567890})";
  // The fixed seed lets a failure be repeated.
  std::mt19937 chance(7);
  const auto below = [&](size_t end) { return chance() % end; };
  for (int i = 0; i < 50'000; ++i) {
    std::string text = sample;
    // Every fourth text stays unchanged. Three changes remove at most 9 bytes of the much longer
    // sample, so below is never asked for a place in an empty text, which would divide by zero.
    for (int changes = i % 4; changes > 0; --changes) {
      const size_t place = below(text.size());
      switch (below(3)) {
        case 0:
          text.erase(place, 1 + below(3));
          break;
        case 1:
          // Any byte may come in here, so broken UTF-8 is tried too.
          text[place] = static_cast<char>(below(256));
          break;
        default:
          text.insert(place, sample, below(sample.size()), 1 + below(8));
      }
    }
    // The last argument turns exceptions off; a refused text comes back as a discarded value.
    const Json expected = Json::parse(text, nullptr, false);
    const std::optional<Json> tree = ParseJson(text);
    ASSERT_EQ(tree.has_value(), !expected.is_discarded()) << text;
    if (tree) ASSERT_EQ(WriteJson(*tree), WriteJson(expected)) << text;
  }
}

}  // namespace
}  // namespace engine
