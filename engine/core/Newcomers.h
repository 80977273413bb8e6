#pragma once

#include <unordered_set>

namespace engine {

class Component;

// A service of the stage: what has come to life since the last frame was drawn, so that nobody can
// have seen it yet.
struct Newcomers final : std::unordered_set<const Component*> {};

}  // namespace engine
