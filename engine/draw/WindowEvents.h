#pragma once

struct SDL_Window;

namespace engine {

bool IsMinimized(SDL_Window* window);

// Tells the present stage what has happened to its window: size, focus, pointer and keys.
// False once the user has closed it.
bool DeliverWindowEvents(SDL_Window* window);

}  // namespace engine
