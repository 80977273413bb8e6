/*
 * Checks helpers for text and chance: cleaning a sentence, drawing by weight and shuffling with an
 * exception. Results that hang on chance are checked by counts over many draws.
 */
#include <set>

#include "nimbra/framework/Extends.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using ExtendsTest = SystemTest;

TEST_F(ExtendsTest, ASentenceKeepsOnlyItsWords) {
  const std::pair<const char*, const char*> cases[] = {
      {"Hello,  world!", "Hello world"},
      {"\"It's a T-shirt.\"", "It's a T-shirt"},
      {"“Who’s there?”", "Who's there"},
      {"Splash—it’s – here - now…", "Splash it's here now"},
      {"?!", ""},
  };
  // Curly apostrophes become straight, and a hyphen stays only inside a word.
  for (const auto& [sentence, words] : cases) EXPECT_EQ(DealStringSymbol(sentence), words);
}

TEST_F(ExtendsTest, WhatHasNoWeightIsNeverDrawn) {
  const std::vector<char> items{'a', 'b', 'c'};
  std::multiset<char> drawn;
  for (int i = 0; i < 400; ++i) drawn.insert(RandomItem(items, {1, 0, 3}));
  EXPECT_EQ(drawn.count('b'), 0u);
  // Weights of 1 and 3 give about 100 and 300 of 400 draws, so twice as many leaves room for
  // chance.
  EXPECT_GT(drawn.count('c'), 2 * drawn.count('a'));
  EXPECT_GT(drawn.count('a'), 0u);
  EXPECT_EQ(RandomItem(std::vector<std::string>()), "");
}

TEST_F(ExtendsTest, AShuffleLeavesOutTheExceptionUnlessItIsAlone) {
  EXPECT_EQ(Shuffle<int>({1, 2}, 2), std::vector{1});
  EXPECT_EQ(Shuffle<int>({2}, 2), std::vector{2});
}

}  // namespace
}  // namespace nimbra
