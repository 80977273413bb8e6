/*
 * Turns SDL's queued events into calls on the present stage and its services.
 * `DeliverWindowEvents` first starts or stops text input to suit the editor, then empties the
 * queue. Window events go to `DeliverWindowEvent`, and `DeliverInput` picks out pointer, finger,
 * key and text events. The drawable size is stored last, so positions in one batch are scaled by
 * the size known before it.
 */
#include "engine/draw/WindowEvents.h"

#include <SDL.h>

#include "engine/core/Stage.h"
#include "engine/draw/Background.h"
#include "engine/draw/gl/GlContext.h"
#include "engine/ui/Input.h"

namespace engine {
namespace {

// A phone's back button counts as Escape. Keys that are not listed are ignored here; typed
// characters arrive as text events.
constexpr std::pair<SDL_Keycode, Key> kKeys[] = {
    {SDLK_ESCAPE, Key::Escape},  {SDLK_AC_BACK, Key::Escape},      {SDLK_RETURN, Key::Enter},
    {SDLK_KP_ENTER, Key::Enter}, {SDLK_BACKSPACE, Key::Backspace}, {SDLK_DELETE, Key::Delete},
    {SDLK_LEFT, Key::Left},      {SDLK_RIGHT, Key::Right},         {SDLK_HOME, Key::Home},
    {SDLK_END, Key::End}};

// A window counts from its top left, and on a dense display not in pixels.
Vec2 ToScreen(SDL_Window* window, int x, int y) {
  // The half aims at the middle of a unit, and y is turned to count from the bottom. In a window
  // of 100 x 100 units drawn at 200 x 200 pixels, (0, 0) becomes (1, 199). The lower limit of 1
  // avoids dividing by an empty window.
  glm::ivec2 size;
  SDL_GetWindowSize(window, &size.x, &size.y);
  return Vec2(x + 0.5f, size.y - y - 0.5f) / Vec2(glm::max(size, 1)) *
         Vec2(Stage::Current().ScreenSize());
}

// A finger on a pad beside the screen only moves the mouse.
void DeliverFinger(const SDL_TouchFingerEvent& event) {
  const SDL_TouchDeviceType device = SDL_GetTouchDeviceType(event.touchId);
  if (device == SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE) return;
  if (device == SDL_TOUCH_DEVICE_INDIRECT_RELATIVE) return;

  Input& input = Service<Input>();
  // SDL gives finger positions as shares of the window from the top left, so y 0.25 lies at 0.75
  // of the height.
  const Vec2 place = Vec2(event.x, 1 - event.y) * Vec2(Stage::Current().ScreenSize());
  if (event.type == SDL_FINGERDOWN) input.Press(place, event.fingerId);
  if (event.type == SDL_FINGERMOTION) input.Move(place, event.fingerId);
  if (event.type == SDL_FINGERUP) input.Release(place, event.fingerId);
}

void DeliverKey(const SDL_KeyboardEvent& event) {
  for (const auto& [code, key] : kKeys) {
    // A held key repeats, as for deleting or moving through text, but holding Escape counts once.
    if (code != event.keysym.sym || (event.repeat && key == Key::Escape)) continue;
    Service<Input>().PressKey(key);
  }
}

void DeliverInput(SDL_Window* window, const SDL_Event& event) {
  Input& input = Service<Input>();
  // Has a meaning only for the two mouse button events, the only cases that read it.
  const bool primary = event.button.button == SDL_BUTTON_LEFT;
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
      if (primary) input.Press(ToScreen(window, event.button.x, event.button.y));
      break;
    case SDL_MOUSEBUTTONUP:
      if (primary) input.Release(ToScreen(window, event.button.x, event.button.y));
      break;
    case SDL_MOUSEMOTION:
      return input.Move(ToScreen(window, event.motion.x, event.motion.y));
    case SDL_MOUSEWHEEL:
      return input.TurnWheel({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return DeliverFinger(event.tfinger);
    case SDL_KEYDOWN:
      return DeliverKey(event.key);
    case SDL_TEXTINPUT:
      return input.Type(event.text.text);
  }
}

void ShowKeyboardWhileEditing() {
  if (!SDL_HasScreenKeyboardSupport()) return;  // real keys type at any time
  const bool editing = Service<Input>().editor;
  // SDL is called only when the state has to change.
  if (editing == bool(SDL_IsTextInputActive())) return;
  editing ? SDL_StartTextInput() : SDL_StopTextInput();
}

void DeliverWindowEvent(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      return Stage::Current().focusChanged(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
      return Stage::Current().focusChanged(false);
    case SDL_WINDOWEVENT_MINIMIZED:
      return Service<Background>().Set(true);
    case SDL_WINDOWEVENT_RESTORED:
    // A minimized window can also come back maximized, so either event ends the background state.
    case SDL_WINDOWEVENT_MAXIMIZED:
      return Service<Background>().Set(false);
  }
}

}  // namespace

bool IsMinimized(SDL_Window* window) { return SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED; }

bool DeliverWindowEvents(SDL_Window* window) {
  ShowKeyboardWhileEditing();
  // On a phone the poll after "minimized" lasts until the app is back.
  for (SDL_Event event; SDL_PollEvent(&event);) {
    // Leaves at once: later events stay queued and the size is not updated.
    if (event.type == SDL_QUIT) return false;
    // Delivered before the next poll, because that poll may block and the stage must know by then
    // that it is in the background.
    if (event.type == SDL_WINDOWEVENT) DeliverWindowEvent(event.window);
    if (event.type == SDL_RENDER_DEVICE_RESET) Service<GlContext>().Renew();
    DeliverInput(window, event);
  }
  // The drawable size is in pixels, unlike the window size that `ToScreen` divides by.
  glm::ivec2 size;
  SDL_GL_GetDrawableSize(window, &size.x, &size.y);
  Stage::Current().SetScreenSize(size);
  return true;
}

}  // namespace engine
