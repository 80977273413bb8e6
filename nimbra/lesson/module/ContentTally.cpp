/*
 * Records the modules that could not be played, with the reason, in a list kept apart from the
 * tally, so that it outlasts the lesson; a new tally empties it.
 */
#include "nimbra/lesson/module/ContentTally.h"

#include "nimbra/course/ExitCodes.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

struct Missed {
  std::vector<PassedOver> modules;
};

}  // namespace

const std::vector<PassedOver>& ContentTally::AllPassedOver() { return Service<Missed>().modules; }

void ContentTally::OnCreate() { Service<Missed>().modules.clear(); }

void ContentTally::PassOver(const std::string& module, const std::string& why) {
  if (!lost) lost = ExitCode::BadModules;
  Service<Missed>().modules.push_back({module, why});
  PrintWarnning("{0} is passed over: it {1}", module, why);
}

void ContentTally::PassOver(const LessonModule& module, const std::string& why) {
  if (HasPassedOver(module)) return;
  unplayable_ = &module;
  // Set before the other overload runs, which fills in `BadModules` only where no code stands yet.
  if (module.ModuleData->has_video()) lost = ExitCode::MissingFiles;
  PassOver(module.ModuleName, why);
}

}  // namespace nimbra
