#pragma once

#include <optional>
#include <string>

#include "desktop/host/StandInHost.h"
#include "desktop/players/Child.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {

using desktop::ChildKind;
using desktop::kChildren;

// The system in the stand-in host, which answers all that the test's `host` leaves open.
//
//   EXPECT_EQ(PlayCourse("http://samples.test/lessons/animals.json,1", ChildKind::Silent), "0");
//   EXPECT_EQ(host.Count("SessionStart"), 7);
//
// The app starts with the first course. Without one, a module on the bare stage can be played too:
// seat a child and run frames.
class CourseTest : public SystemTest {
 protected:
  CourseTest();

  // Quits and starts again; cache, preferences and the web service's account stay.
  void Restart(const StageOptions& options);

  void Seat(ChildKind kind, uint64_t seed = 1);
  // Serves a file beside the samples and gives its address.
  std::string Publish(const std::string& path, const std::string& bytes);

  // `course` is "address,type;state", or a whole start-course record.
  void StartCourse(const std::string& course);
  // Gives the exit code, or "none" when none came within so many seconds.
  std::string PlayToExit(double seconds = 3600);
  std::string PlayCourse(const std::string& course, ChildKind kind, uint64_t seed = 1);

  std::optional<desktop::StandInHost> standIn;
  std::optional<desktop::Child> child;

 private:
  void Furnish();

  desktop::SampleServer published_;
  bool started_ = false;
};

}  // namespace nimbra
