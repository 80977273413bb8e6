#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// An exception ends one hook or routine, and a story may wait for just that one. So whoever runs a
// story for the child has it watched, and passes it over when this is over:
//
//   co_await Standstill();
//
// It begins with the next exception. From then on it is over once nothing new has been asked, said
// or reported for a minute in which no film has played: what is asked again, as a reminder is, is
// not new. Without an exception it is never over, and a child may take all the time in the world.
Routine Standstill();

}  // namespace nimbra
