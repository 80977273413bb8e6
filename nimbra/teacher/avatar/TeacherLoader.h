#pragma once

#include <memory>
#include <string>
#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/schema/Messages.h"

namespace google::protobuf {
template <class Key, class Value>
class Map;
}
namespace Zuvo::Proto::Lecture {
class Teacher_RateClip;
}

namespace nimbra {

class Teacher;

// Builds a teacher below its own object, from her record and the bundles in the cache.
class TeacherLoader : public Component {
 public:
  using Animojis = google::protobuf::Map<std::string, Lecture::Animoji>;

  // When this has ended there is always a `CurrentTeacher`: without skin or scene, one who is only
  // heard. The arguments are read inside the call.
  RoutineHandle Load(const Lecture::Teacher& teacher, const Animojis& animojis, bool withStudent);
  Routine LoadStudent();

  SceneObject* Root() const { return object; }

  int TeacherLayer = 0;
  Ref<Teacher> CurrentTeacher;
  // What she does while the child speaks; null when her record has no such clips.
  std::shared_ptr<const Lecture::Teacher_RateClip> Mic;

 private:
  struct Plan;

  void OnCreate() override;
  Routine Build(Plan plan);
  Routine LoadScene(const Plan& plan);
  void Assemble(const Plan& plan, const SceneObject* skin, Refs<SceneObject> props);

  Ref<SceneObject> scene_;  // her room: lights, camera and the place where she stands
};

}  // namespace nimbra
