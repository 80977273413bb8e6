#include "nimbra/learner/EvalRecordUtil.h"

#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/Guid.h"
#include "nimbra/learner/Analytics.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/eventtrack.pb.h"

namespace nimbra::EvalRecordUtil {
namespace {

struct RepetitionGroup {
  std::string module;
  std::string uuid;
};

}  // namespace

void NewModule(const std::string& module) { Service<RepetitionGroup>().module = module; }

void NewUuid() { Service<RepetitionGroup>().uuid = NewGuid(); }

void SendRecord(const std::string& text, int turn, int count, float score) {
  const RepetitionGroup& group = Service<RepetitionGroup>();
  Proto::EventTrack::Repetition event;
  event.set_uuid(group.uuid);
  event.set_module(group.module);
  event.set_text(text);
  event.set_repeatturn(turn);
  event.set_repeatcount(count);
  event.set_score(ApplicationManager::RevertEvalSocre(score));
  Analytics::Track("Repetition", JsonTool::ToJson(event));
}

}  // namespace nimbra::EvalRecordUtil
