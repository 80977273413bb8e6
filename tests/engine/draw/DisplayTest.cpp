/*
 * Checks how a display runs frames, fetches textures, paces time and passes window events on to
 * the stage. The tests put pictures on a screen of 80 by 80 pixels, drive the display frame by
 * frame and count fetches or read the pixels back as letters. A display can draw to a window, draw
 * offscreen or draw nothing, and several tests compare these kinds. Window tests choose SDL's
 * offscreen driver before they make the display, so they need no real screen.
 */
#include <SDL2/SDL.h>

#include <thread>

#include "engine/draw/RawImage.h"
#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "engine/ui/Button.h"
#include "tests/engine/draw/DrawTest.h"
#include "tests/stage/engine/WebServer.h"

namespace engine {
namespace {

using DisplayTest = DrawTest;

TEST_F(DisplayTest, PixelsAreFetchedOnlyToBeSeenAndOnlyOnce) {
  int fetches = 0;
  // The screen is 80 pixels wide, so at 500 the image lies wholly beside it.
  RawImage* image = Show("<RawImage name='A' size='40' at='500,0'/>")->FindBelow<RawImage>();
  image->texture = std::make_shared<Texture>();
  image->texture->SetSource({kCell, kCell}, [&] { return ++fetches, Picture("R"); });
  const auto run = [](Display::Kind kind) {
    Display display({.kind = kind, .paced = false});
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(display.Frame());
  };

  // Each run makes a display of its own for three frames. The count stays 0 while the image is out
  // of sight or nothing is drawn, and the last run fetches once for all its three frames.
  run(Display::Kind::Offscreen);
  EXPECT_EQ(fetches, 0) << "beside the screen";
  image->object->SetAnchoredPosition({0, 0});
  run(Display::Kind::None);
  EXPECT_EQ(fetches, 0) << "not drawn";
  run(Display::Kind::Offscreen);
  EXPECT_EQ(fetches, 1);
}

TEST_F(DisplayTest, AHiddenPictureIsKeptIfItIsSmallAndFetchedAgainIfItIsLarge) {
  Display display({.kind = Display::Kind::Offscreen, .paced = false});
  // After being hidden for three frames, the picture of 80 pixels a side is still there, while the
  // one of 1200 must be fetched a second time.
  for (const auto [side, expected] : {std::pair{80, 1}, {1200, 2}}) {
    int fetches = 0;
    RawImage* image = Show("<RawImage name='A' anchor='fill'/>")->FindBelow<RawImage>();
    image->texture = std::make_shared<Texture>();
    // The picture is two letters wide, so a cell of half the side gives exactly the size that was
    // announced.
    image->texture->SetSource({side, side}, [&] { return ++fetches, Picture("RG/BY", side / 2); });
    for (bool shown : {true, false, true}) {
      image->object->SetActive(shown);
      Frames(3);
    }
    EXPECT_EQ(Seen(), "RRGG/RRGG/BBYY/BBYY");
    EXPECT_EQ(fetches, expected) << side;
  }
}

TEST_F(DisplayTest, AScreenFullOfLargePicturesComesInOverAFewFramesButIsSavedWhole) {
  constexpr int kSide = 800;
  stage->SetScreenSize(glm::ivec2(2 * kSide));
  Display display({.kind = Display::Kind::Offscreen, .paced = false});
  int fetches = 0;
  const auto show = [&](const std::string& letters) {
    const std::vector<RawImage*> shown = Show(R"(
        <RawImage name='A' size='800,800' at='-400,400'/><RawImage name='B' size='800,800' at='400,400'/>
        <RawImage name='C' size='800,800' at='-400,-400'/><RawImage name='D' size='800,800' at='400,-400'/>)")
                                             ->FindAllBelow<RawImage>();
    fetches = 0;
    for (size_t i = 0; i < letters.size(); ++i) {
      shown[i]->texture = std::make_shared<Texture>();
      // The letter is copied into the function, because the fetch comes in a later frame, when the
      // loop has moved on.
      shown[i]->texture->SetSource(glm::ivec2(kSide), [&fetches, letter = letters.substr(i, 1)] {
        return ++fetches, Picture(letter, kSide);
      });
    }
  };

  show("RGBY");
  std::vector<int> afterEachFrame;
  for (int i = 0; i < 4; ++i) {
    display.Frame();
    afterEachFrame.push_back(fetches);
  }
  // The first two frames fetch one picture each and the third brings the remaining two.
  EXPECT_EQ(afterEachFrame, (std::vector{1, 2, 4, 4}));

  // With new textures and no frame in between, the saved picture must fetch all four itself rather
  // than show gaps.
  show("WYGR");
  EXPECT_EQ(Seen(), "WWYY/WWYY/GGRR/GGRR");
  EXPECT_EQ(fetches, 4);
}

// The camera fills the lowest quarter with white. Shape has a hole at its top right, so the mask
// cuts the green quarter out of Four: "RR.." above "BBYY".
TEST_F(DisplayTest, AWindowShowsWhatAPictureDoes) {
  DefinePicture("Four", "RG/BY");
  DefinePicture("Shape", "W_/WW");
  Screen(R"(<Object>
    <Camera name='Low' viewport='0,0,1,0.25' background='#fff'/>
    <Canvas name='Canvas' match='pixels'>
      <Image name='A' anchor='0,0.5,1,1' sprite='Shape'>
        <Mask showGraphic='false'/><Image name='B' anchor='fill' sprite='Four'/>
      </Image>
    </Canvas></Object>)");
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
  Display({.paced = false}).Frame();
  Pixels window(stage->ScreenSize());
  // Framebuffer 0 is the window itself.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
  // OpenGL counts rows from the bottom and Pixels from the top, so row 0 is written to the last
  // row.
  for (int y = 0; y < window.size.y; ++y) {
    glReadPixels(0, y, window.size.x, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                 &window.At(0, window.size.y - 1 - y));
  }
  EXPECT_EQ(Letters(window), "RR../BBYY/..../WWWW");
  EXPECT_EQ(Letters(window), Seen());
}

TEST_F(DisplayTest, PacedFramesDoNotRunAheadOfTheWallClock) {
  const auto start = std::chrono::steady_clock::now();
  Display display({.kind = Display::Kind::None});
  for (int i = 0; i < 4; ++i) display.Frame();
  const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
  // The app's clock may be ahead by one frame at most, with a millisecond of slack.
  EXPECT_LE(Now().realTime, passed.count() + kFrameSeconds + 1e-3);
}

// A busy machine only makes frames longer, and who waits for the transfer does so for 10 s.
TEST_F(DisplayTest, APacedFrameCountsAsLongAsItTookAndWaitsForNoTransfer) {
  constexpr std::chrono::milliseconds kSlow{60};
  constexpr double kHair = 1e-6;
  WebServer server;
  SetHttpPatience(10);
  // The reply is held back so that the transfer is still under way during all twenty frames. If
  // frames waited for it, the loop would run into the limit of 10 s below.
  const HttpTransfer transfer =
      HttpGet(server.On("/never", [](const auto&) { return WebServer::Reply{.delay = 600}; }));
  stage->At(Phase::Update).Add(this, [=] {
    if (Now().frame < 10) std::this_thread::sleep_for(kSlow);
  });

  const auto start = std::chrono::steady_clock::now();
  Display display({.kind = Display::Kind::None});
  for (int i = 0; i < 20; ++i) {
    display.Frame();
    const double length = Now().realDelta;
    // A frame's length tells how long the one before it took, so the first has no sleep to show
    // yet.
    if (i > 0 && i < 10) EXPECT_GE(length, 0.06 - kHair) << i;
    // A frame counts either as exactly the nominal length or as clearly more, over 4 percent;
    // small jitter is not handed on to the app.
    EXPECT_TRUE(std::abs(length - kFrameSeconds) < kHair || length > 1.04 * kFrameSeconds)
        << length;
  }
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
  EXPECT_FALSE(transfer.Ended());
}

TEST_F(DisplayTest, AWindowHandsOnItsClicksItsFocusAndItsEnd) {
  int clicks = 0;
  Show("<Image name='A' anchor='0,0.5,0.5,1'><Button/></Image>")
      ->FindBelow<Button>()
      ->onClick.Add(this, [&] { ++clicks; });
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
  Display display({.paced = false});
  display.Frame();
  bool focused = true;
  stage->focusChanged.Add(this, [&](bool gained) { focused = gained; });
  // Returns what the frame returns, which is false once the app is to end.
  const auto send = [&](SDL_Event event) {
    SDL_PushEvent(&event);
    return display.Frame();
  };
  const auto click = [&](uint8_t button, int y) {
    for (uint32_t type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
      send({.button = {.type = type, .button = button, .x = 10, .y = y}});
    }
  };

  // The button covers the upper left quarter, up to pixel 40 each way. A left click at y 70 misses
  // it, and a right click on it does not count.
  click(SDL_BUTTON_LEFT, 70);
  click(SDL_BUTTON_RIGHT, 10);
  EXPECT_EQ(clicks, 0);
  click(SDL_BUTTON_LEFT, 10);
  EXPECT_EQ(clicks, 1);
  // Finger positions are shares of the window: 0.1 is pixel 8, on the button. Finger 5 goes down
  // and up while finger 0 has touched elsewhere first, and its tap still counts.
  for (uint32_t type : {SDL_FINGERDOWN, SDL_FINGERUP}) {
    send({.tfinger = {.type = type, .fingerId = 0, .x = 0.9f, .y = 0.9f}});
    send({.tfinger = {.type = type, .fingerId = 5, .x = 0.1f, .y = 0.1f}});
  }
  EXPECT_EQ(clicks, 2);
  EXPECT_TRUE(send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}}));
  EXPECT_FALSE(focused);

  // A phone's app hears of its way into the background and out of it in one frame.
  std::vector<bool> away;
  stage->backgroundChanged.Add(this, [&](bool isAway) { away.push_back(isAway); });
  // All four events wait for the same frame. Being maximized and restored reports nothing; a
  // restore counts once the window was minimized.
  for (const SDL_WindowEventID id : {SDL_WINDOWEVENT_MAXIMIZED, SDL_WINDOWEVENT_RESTORED,
                                     SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED}) {
    SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = static_cast<uint8_t>(id)}};
    SDL_PushEvent(&event);
  }
  display.Frame();
  EXPECT_EQ(away, (std::vector{true, false}));
  EXPECT_FALSE(send({.type = SDL_QUIT}));
}

TEST_F(DisplayTest, APictureIsSavedOrItsFailureTold) {
  Show("<Image name='A' anchor='0,0.5,0.5,1' color='#f00'/>");
  const std::filesystem::path file = home.Path() / "shots" / "a.png";
  ASSERT_TRUE(SavePicture(file));
  EXPECT_EQ(Letters(DecodePicture(ReadFile(file).value()).value()), "RR../RR../..../....");
  // A file cannot serve as a folder, so saving below it must return false and log one error.
  EXPECT_FALSE(SavePicture(file / "below a file.png"));
  EXPECT_EQ(errors.size(), 1u);
}

TEST_F(DisplayTest, TheKitLoadsAndDrawsWithoutComplaint) {
  ASSERT_TRUE(Screen("<Canvas><UI.Kit/></Canvas>"));
  stage->SetScreenSize({1280, 720});
  Play(1);
  Seen();
  Shot("phone");
  // Comparing with an empty list, not just its size, makes a failure print the messages.
  EXPECT_EQ(errors, std::vector<std::string>());
}

}  // namespace
}  // namespace engine
