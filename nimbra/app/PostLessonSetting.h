#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Brings the texts of the page after a lesson into `Const`: from the platform gateway at most once
// an hour, otherwise from the preferences. The reply is dropped if `owner` goes first.
void TryGetPostLessonSetting(const Object* owner);

}  // namespace nimbra
