#include "tests/stage/nimbra/CourseTest.h"

#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "nimbra/app/App.h"

namespace nimbra {
namespace {

constexpr char kPublishedHost[] = "published.test";
constexpr double kPatience = 10;  // on a busy machine too, a download takes the same frames

}  // namespace

CourseTest::CourseTest() : published_(home.Path() / "published") { Furnish(); }

void CourseTest::Restart(const StageOptions& options) {
  child.reset();
  standIn.reset();
  SystemTest::Restart(options);
  Furnish();
}

void CourseTest::Furnish() {
  started_ = false;
  host.understudy =
      &standIn.emplace(desktop::StandInHost::Options{.data = home.Path(), .cache = CacheFolder()});
  RouteToLoopback(kPublishedHost, published_.Port());
  SetHttpPatience(kPatience);
}

void CourseTest::Seat(ChildKind kind, uint64_t seed) {
  child.emplace(standIn->microphone, kind, seed);
}

std::string CourseTest::Publish(const std::string& path, const std::string& bytes) {
  EXPECT_TRUE(WriteFile(home.Path() / "published" / path, bytes)) << path;
  return std::string("http://") + kPublishedHost + "/" + path;
}

void CourseTest::StartCourse(const std::string& course) {
  // The exchange yields the old value, so only the first course after Furnish starts the app.
  if (!std::exchange(started_, true)) StartApp();
  standIn->StartCourse(course.starts_with('{') ? course : desktop::StandInHost::RecordFor(course));
}

std::string CourseTest::PlayToExit(double seconds) {
  const bool ended = PlayUntil([this] { return standIn->exitCode.has_value(); }, seconds);
  return ended ? *standIn->exitCode : "none";
}

std::string CourseTest::PlayCourse(const std::string& course, ChildKind kind, uint64_t seed) {
  Seat(kind, seed);
  StartCourse(course);
  return PlayToExit();
}

}  // namespace nimbra
