#include "engine/draw/Display.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using FrameRateManagerTest = SystemTest;

// A busy machine can only make a frame longer, so the rate asked for is a lower one.
TEST_F(FrameRateManagerTest, ASceneSetsTheLengthOfTheFrames) {
  Screen(R"(<Object><FrameRateManager frameRate="2"/></Object>)");
  Display({.kind = Display::Kind::None, .paced = true}).Frame();
  EXPECT_GE(Now().realDelta, 0.5);
}

}  // namespace
}  // namespace nimbra
