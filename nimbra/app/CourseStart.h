#pragma once

#include "nimbra/framework/AppScene.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// The empty scene that shows while a course starts.
class EnterScene : public AppSceneOf<EnterScene> {
 public:
  EnterScene() : AppSceneOf("Null") {}
};

// Waits for the user record, fetches the course's JSON and what all courses share, and opens the
// course's scene, or ends the course with the exit code of what failed.
Routine WaitToStartCourse(Proto::StartCourseData record);

}  // namespace nimbra
