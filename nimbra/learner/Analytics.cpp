#include "nimbra/learner/Analytics.h"

#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/eventtrack.pb.h"

namespace nimbra::Analytics {
namespace {

namespace Events = Proto::EventTrack;

void Send(const std::string& event, const google::protobuf::Message& message) {
  Track(event, JsonTool::ToJson(message));
}

template <class Stay>
Stay StaySince(int64_t enterTime) {
  Stay stay;
  stay.set_entertime(enterTime);
  stay.set_lefttime(UserDataManager::TimeStamp());
  return stay;
}

}  // namespace

void Track(const std::string& event, const std::string& json) {
  Guarded([&] { Platform().EventTrack(event, json); });
}

void RecordType(bool isAuto) {
  Events::RecordType event;
  event.set_isauto(isAuto);
  Send("RecordType", event);
}

void ThreWeight(int level) {
  Events::ThreWeight event;
  event.set_threweight(level + 2);  // the host counts from 1
  Send("ThreWeight", event);
}

void PlayGroundStayInfo(int64_t enterTime) {
  Send("PlayGroud_StayInfo", StaySince<Events::PlayGroundStayInfo>(enterTime));
}

void PlaygroundGameInfo(const std::string& game, bool finished, int64_t enterTime, int rightClicks,
                        int wrongClicks) {
  auto event = StaySince<Events::PlaygroundGameInfo>(enterTime);
  event.set_session_id(game);
  event.set_finished(finished ? 1 : 0);
  event.set_rightclick(rightClicks);
  event.set_wrongclick(wrongClicks);
  Send("PlayGroud_GameInfo", event);
}

void CosplayStayInfo(bool fromPlayground, int64_t enterTime) {
  auto event = StaySince<Events::CosplayStayInfo>(enterTime);
  event.set_type(fromPlayground ? 0 : 1);
  Send("Cos_StayInfo", event);
}

}  // namespace nimbra::Analytics
