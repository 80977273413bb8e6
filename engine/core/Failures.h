#pragma once

namespace engine {

// How many exceptions have ended a hook, a routine or a callback on this stage. Each has its line
// in the log.
int FailureCount();

}  // namespace engine
