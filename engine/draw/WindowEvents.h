#pragma once

struct SDL_Window;

namespace engine {

// Tells the present stage what has happened to its window: size, focus, pointer and keys.
// False once the user has closed it.
bool DeliverWindowEvents(SDL_Window* window);

}  // namespace engine
