#pragma once

#include <deque>
#include <set>
#include <string>
#include <vector>

#include "nimbra/framework/UrlParser.h"
#include "nimbra/framework/XSingleton.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// Fetches the next course's files, one at a time, while no scene is fetching its own and no film
// that streams needs the network. It gives up when the disk is full.
class PreLoaderManager : public XSingleton<PreLoaderManager> {
 public:
  // Reads the course that `data` names as the next one and queues its files for `RunTask`.
  RoutineHandle ProcessCourseData(const Proto::StartCourseData& data);

  void AddPreTask(const std::vector<UrlParser>& list);  // each file once
  UrlParser GetNextFile();
  int NeedToLoadCount() const { return static_cast<int>(tasker_.size()); }

  void RunTask();
  void PauseTask();  // the file under way goes to the end of the queue
  void ClearTask();

 private:
  void OnCreate() override;
  Routine AddCourseData(std::string nextUrl);
  Routine FetchQueuedFiles();

  std::deque<UrlParser> tasker_;
  std::set<std::string> taskerKeys_;  // their cache names
  RoutineHandle reader_;
  RoutineHandle runner_;
  UrlParser underWay_;
  bool running_ = false;  // from `RunTask` to `PauseTask`, also with nothing to fetch
};

}  // namespace nimbra
