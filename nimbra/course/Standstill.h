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
// not new. But a child who thinks loses nothing: while something right is on offer that a finger
// can reach, the minute begins only when the child has tried it in vain. Without an exception it is
// never over.
Routine Standstill();

}  // namespace nimbra
