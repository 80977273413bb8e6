#pragma once

#include "nimbra/Engine.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// Throws without a stage, and if its resources are not the system's, saying where it looked.
void CheckResources();

// Starts the system on the present stage, once. The host should be connected to the stage's
// `HostLink` by then: it hears "InitApp" inside this call. Throws like
// `CheckResources`, and when the system runs already.
void StartApp();

// Obeys the host and the back key. It lives beside the `ApplicationManager`.
class App : public Component {
 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisable() override;

  void DoStartCourse(const Proto::StartCourseData& record);
  void TakeUserRecord(const Lecture::AppUserData& record);

  bool playing_ = false;        // from the end of a course's loading until it is left
  bool recordIsOwed_ = false;   // since this start asked for it
  bool earlierIsOwed_ = false;  // the start before it was still waiting for its own
  // The child of a refused record, until the host confirms one; "" for a guest.
  std::optional<std::string> claimed_;
  double lastTime_ = 0;  // the back key is deaf until then
};

}  // namespace nimbra
