#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "desktop/host/Microphone.h"
#include "desktop/host/SampleServer.h"
#include "desktop/host/WebService.h"
#include "engine/core/Stage.h"
#include "nimbra/host/Host.h"

namespace desktop {

// Does for the present stage all that the real app would. Connect it to the stage's `HostLink`, or
// let another host pass calls on to it.
class StandInHost : public nimbra::Host {
 public:
  static constexpr char kAppVersion[] = "1.0.0";

  struct Options {
    std::filesystem::path data;  // for the service's state and the learner's recordings
    std::filesystem::path cache;
    std::filesystem::path samples = engine::InstallFolder() / "samples";
    std::filesystem::path replies;  // see `WebService`
  };

  explicit StandInHost(const Options& options);

  // The start-course record for "address,type;state".
  static std::string RecordFor(const std::string& course);
  void StartCourse(const std::string& record);
  void BeginDay() { service_.BeginDay(); }
  int StarsEver() const { return service_.StarsEver(); }
  // A real host has a dictionary, and knows its learner's past. A sample brings both, and the start
  // of one calls this.
  void Learn(const engine::Json& sample);

  void Call(const nimbra::HostCall& call) override;
  std::string Ask(const std::string& method) override;

  // JSON; at first that of a new learner. Unless it has review words, a sample lends it its own.
  std::string userRecord;
  std::string courseName;               // of a sample; else its address
  std::optional<std::string> exitCode;  // once the course has given the screen back
  Microphone microphone;

 private:
  void SendUserInfo(const nimbra::HostCall&);
  void Request(const nimbra::HostCall& call);
  void VideoProxy(const nimbra::HostCall& call);
  void ResumeCourse(const nimbra::HostCall& call);
  void SessionStart(const nimbra::HostCall&);
  void RecordNimbraEvent(const nimbra::HostCall& call);
  void CourseEnd(const nimbra::HostCall& call);
  void ExitCourse(const nimbra::HostCall&);  // the next one may come without `StartCourse`
  void NimbraToNative(const nimbra::HostCall& call) { exitCode = call.Text(0); }

  void DropOldFilms() const;
  void ReadSample(const std::string& address);
  std::string UserRecordForTheCourse() const;

  std::filesystem::path cache_;
  std::filesystem::path samples_;
  engine::Json review_;  // the last sample's
  SampleServer server_;
  WebService service_;
  std::string address_;           // of the running course
  int stars_ = 0;                 // … as are these
  std::optional<int> paidStars_;  // the most of them, once it has been finished
  std::optional<int> rankingStars_;
  int starsBefore_ = 0;  // of the modules before the break, in a lesson that goes on
  int moduleStars_ = 0;  // … and of those that have ended since
  std::vector<double> scores_;
};

}  // namespace desktop
