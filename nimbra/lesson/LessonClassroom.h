#pragma once

#include <memory>

#include "nimbra/teacher/Classroom.h"

namespace nimbra {

class LessonManager;

// The running lesson, as the teacher sees it.
std::unique_ptr<Classroom> MakeLessonClassroom(LessonManager& lesson);

}  // namespace nimbra
