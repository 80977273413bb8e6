#include "nimbra/Components.h"

#include "nimbra/course/Answers.h"

namespace nimbra {

void AddCourseComponents(ComponentTypes& types) { types.Add<WayOn, WayOut>(); }

}  // namespace nimbra
