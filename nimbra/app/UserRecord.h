#pragma once

#include "nimbra/schema/Messages.h"

namespace nimbra {

// Keeps the host's user record and applies it: the child's name, the pass marks, the switches, the
// black lists and the session rules. One that can't be applied ends the course.
void SendUserJsonInfoHandle(const Lecture::AppUserData& record);

}  // namespace nimbra
