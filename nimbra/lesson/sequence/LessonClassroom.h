#pragma once

#include <memory>

#include "nimbra/teacher/Classroom.h"

namespace nimbra {

// The running lesson, as the teacher sees it.
std::unique_ptr<Classroom> MakeLessonClassroom();

// What she says of her own accord is a turn of the running module, if there is one.
void PlayTeacherBlend(const std::string& jsonUrl, const std::string& voiceUrl);

}  // namespace nimbra
