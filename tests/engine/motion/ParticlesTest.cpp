/*
 * Lets emitters run for a given time and counts the particles that are alive. Emitter builds a
 * separate screen for each call, so several can run side by side in one test. The expected numbers
 * follow from rate, burst, delay and lifetime.
 */
#include "engine/motion/ParticleEmitter.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {
namespace {

class ParticlesTest : public StageTest {
 protected:
  ParticleEmitter* Emitter(const std::string& fields) {
    return Screen("<Object><ParticleEmitter " + fields + "/></Object>")->Get<ParticleEmitter>();
  }
};

TEST_F(ParticlesTest, ABurstFliesFallsEndsAndComesAgainWhenShownAgain) {
  ParticleEmitter* emitter = Emitter(
      R"(burst="5" delay="1" lifetime="2" direction="0" spread="0" speed="100" gravity="0,-50")");
  Play(0.5);
  EXPECT_TRUE(emitter->IsPlaying());
  EXPECT_TRUE(emitter->Particles().empty());
  Play(1.5);
  ASSERT_EQ(emitter->Particles().size(), 5u);
  // The burst comes at 1 s, so at 2 s each particle has flown 1 s: 100 across and 50 / 2 = 25
  // down.
  EXPECT_NEAR(glm::distance(emitter->Particles()[4].position, {100, -25}), 0, 0.01);
  Play(1.1);
  EXPECT_FALSE(emitter->IsPlaying());
  emitter->object->SetActive(false);
  emitter->object->SetActive(true);
  EXPECT_TRUE(emitter->IsPlaying());
}

TEST_F(ParticlesTest, ALoopGoesOnUntilItIsStoppedAndThenDiesOut) {
  ParticleEmitter* stream =
      Emitter(R"(rate="10" burst="3" duration="0.5" loop="true" lifetime="1")");
  Play(600.2);
  // Within one lifetime fall 10 particles from the rate and two bursts of 3, one for each round of
  // 0.5 s.
  EXPECT_NEAR(stream->Particles().size(), 16, 1);
  stream->Stop();
  Play(0.5);
  EXPECT_TRUE(stream->IsPlaying());
  EXPECT_NEAR(stream->Particles().size(), 8, 1);
  Play(0.6);
  EXPECT_FALSE(stream->IsPlaying());
}

TEST_F(ParticlesTest, StandStillInAPauseUnlessInRealTimeAndLeaveTheLessonsChanceAlone) {
  // This is a copy, so it stays behind if an emitter draws from the stage's own source, and the
  // last check would then differ.
  RandomSource untouched = stage->random;
  ParticleEmitter* scaled = Emitter(R"(burst="50" maxParticles="20" speed="1,9")");
  ParticleEmitter* real = Emitter(R"(burst="5" realTime="true")");
  SetTimeScale(0);
  Play(2);
  EXPECT_EQ(scaled->Particles().size(), 20u);
  EXPECT_FALSE(real->IsPlaying());
  EXPECT_EQ(RandomInt(0, 1 << 30), untouched.Int(0, 1 << 30));
}

TEST_F(ParticlesTest, OfTooManyEmittersTheLastAreLeftOutUntilOthersAreOver) {
  std::vector<ParticleEmitter*> emitters;
  for (int i = 0; i < 12; ++i) emitters.push_back(Emitter(R"(burst="9999" maxParticles="9999")"));
  const auto drawnByTheLast = [&] {
    Frames();
    size_t count = 0;
    for (const ParticleEmitter* emitter : emitters) count = emitter->Particles().size();
    return count;
  };
  EXPECT_EQ(drawnByTheLast(), 0u);
  for (int i = 0; i < 2; ++i) emitters[i]->Clear();
  // Ten emitters of 9999 make 99990 particles, which fit; with all twelve nothing was left for the
  // last.
  EXPECT_EQ(drawnByTheLast(), 9999u);
}

}  // namespace
}  // namespace engine
