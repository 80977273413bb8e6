/*
 * Compares pictures taken just before and just after the GL context is replaced, for several
 * courses and for places opened in the playground. Each case restarts the app with a real window
 * on SDL's offscreen driver, starts its course and repeats the comparison at four moments.
 */
#include <SDL2/SDL.h>

#include "engine/draw/Background.h"
#include "engine/draw/Display.h"
#include "engine/draw/WindowEvents.h"
#include "engine/draw/gl/GlContext.h"
#include "nimbra/app/CourseTypes.h"
#include "nimbra/playground/Places.h"
#include "tests/stage/nimbra/CourseTest.h"

namespace nimbra {
namespace {

class LostContextTest : public CourseTest {
 protected:
  // A strand of hair may move.
  static double ShareThatChanged(const Pixels& before, const Pixels& after) {
    double count = 0;
    // Both pictures need the same size and at least one pixel, since the indexes and the divisor
    // come from the first.
    for (size_t i = 0; i < before.data.size(); ++i) {
      const Rgba a = before.data[i], b = after.data[i];
      // Sums the differences of the three colours: 8 + 8 + 8 = 24 still passes as equal, 8 + 8 + 9
      // = 25 counts as changed.
      count += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 24;
    }
    return count / before.data.size();
  }

  // As on a phone's way back: the old context has gone with all that was in it, and SDL has made
  // another.
  static void LoseContext() {
    SDL_Window* const window = Service<GlContext>().Window();
    SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
    ASSERT_TRUE(SDL_GL_CreateContext(window)) << SDL_GetError();
    SDL_Event reset{.type = SDL_RENDER_DEVICE_RESET};
    // The test swaps the context itself, so it also has to queue the event that announces the
    // loss.
    SDL_PushEvent(&reset);
    ASSERT_TRUE(DeliverWindowEvents(window));
  }
};

TEST_F(LostContextTest, EverythingThatWasSeenComesBack) {
  const struct {
    std::string course;
    void (*place)() = nullptr;
  } cases[] = {{"animals.json,1"},
               {"my-ball.json,1"},
               {"rabbit-film.json,7"},
               {"weekly-challenge.json,3"},
               {"playground.json,6;0", [] { OpenPlayground(); }},
               {"playground.json,6;0", [] { OpenWardrobe(); }},
               {"playground.json,6;0", OpenMascotHome}};
  for (const auto& [course, place] : cases) {
    SCOPED_TRACE(course);
    Restart(DefaultOptions());
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    Service<GlContext>().OpenWindow("Nimbra");
    // Added before the course starts, so that the place is ready to be opened; cases without one
    // show the course alone.
    if (place) NothingOpened().Add(this, place);
    Seat(ChildKind::Right);
    StartCourse("http://samples.test/lessons/" + course);
    for (int moment = 1; moment <= 4; ++moment) {
      Play(11);
      Service<Background>().Set(true);
      TakePicture();  // the first after a while moves the teacher's hair
      const Pixels before = TakePicture();
      LoseContext();
      const Pixels after = TakePicture();
      // Fewer than one pixel in a thousand may differ.
      EXPECT_LT(ShareThatChanged(before, after), 0.001) << moment;
      Service<Background>().Set(false);
      Shot(course + std::to_string(moment));
    }
  }
}

}  // namespace
}  // namespace nimbra
