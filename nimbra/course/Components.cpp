/*
 * Registers the frame rate component, WayOn and WayOut with the given registry.
 */
#include "nimbra/Components.h"

#include "nimbra/course/Answers.h"
#include "nimbra/course/FrameRateManager.h"

namespace nimbra {

void AddCourseComponents(ComponentTypes& types) { types.Add<FrameRateManager, WayOn, WayOut>(); }

}  // namespace nimbra
