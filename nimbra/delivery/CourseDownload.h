#pragma once

#include <set>
#include <string>
#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/delivery/LoadUIType.h"
#include "nimbra/framework/UrlParser.h"

namespace google::protobuf {
class Message;
}

namespace nimbra {

class DownloadPanel;

// A scene's download phase, behind the loading screen. It lives in the scene's routine:
//
//   CourseDownload download;
//   co_await download.Show(LoadUIType::Pay);
//   download.Add(files);
//   co_await download.Fetch(CourseDownload::Measure::Files);
//   if (download.ExitIfFailed()) co_return;
//   co_await download.Hide();
class CourseDownload : public Object {
 public:
  // What the bar shows.
  enum class Measure {
    Progress,         // files and parts of files: the video classes, the wardrobe
    RoundedProgress,  // the same in steps of 0.1 %: lessons
    Files,            // whole files: the lobby, the weekly challenge, the quiz ranking
  };
  // It has failed when more than three files can't be had, and more than a tenth. The rest is then
  enum class OnFailure {
    BearAFew,  // given up at once
    GoOn,      // fetched all the same
  };

  CourseDownload();  // opens the loading screen, unless it is open

  Routine Show(LoadUIType type);  // until its picture is there
  // Fetches a course's JSON into an empty message. If that fails the course ends with the code
  // "-2", which destroys its scene: `if (!Alive()) co_return;`
  Routine Read(std::string url, google::protobuf::Message& course);
  void Add(const std::vector<UrlParser>& files);
  // Until nothing is queued any more; the bar is then full.
  Routine Fetch(Measure measure, OnFailure onFailure = OnFailure::BearAFew);
  bool Failed() const { return failed_; }
  bool ExitIfFailed() const;  // with the code "-3"
  Routine Hide();             // until the screen is black

 private:
  void SetProgress(float value);

  Ref<DownloadPanel> panel_;
  std::set<std::string> names_;  // of all its files, also of those that were cached
  size_t missing_ = 0;
  bool failed_ = false;
};

}  // namespace nimbra
