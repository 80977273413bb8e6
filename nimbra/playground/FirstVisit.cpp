/*
 * Asks the web service about an event and, if the reply holds no data for it, records it before
 * answering true.
 */
#include "nimbra/playground/FirstVisit.h"

#include "nimbra/framework/Logger.h"
#include "nimbra/service/DataAPIManager.h"
#include "nimbra/service/NimbraApi.h"

namespace nimbra {

// The name is taken by value, so the coroutine keeps its own copy across the waits.
RoutineOf<bool> IsFirstVisit(std::string event) {
  const auto query = NimbraApi::nimbra_playground_misc_event_get::CreateQuery();
  co_await SendWithWait(query->AddParam("event_type", event), DataAPIManager::S());
  if (!query->QueryRespons)
    PrintWarnning("{0} nimbra_playground_misc_event_get  No NetWork", event);
  const bool isFirst = query->QueryRespons && !query->QueryRespons->has_data();
  // A failed recording is only logged, so the answer stays true.
  if (isFirst) co_await RecordVisit(event);
  co_return isFirst;
}

Routine RecordVisit(std::string event) {
  RPC::RE_PlaygroundMiscEventAdd request;
  request.set_event_type(event);
  const auto query = NimbraApi::nimbra_playground_misc_event_add::CreateQuery();
  co_await SendWithWait(query, DataAPIManager::S(), request);
  if (!query->QueryRespons) {
    PrintWarnning("{0} nimbra_playground_misc_event_add  No NetWork", event);
  } else if (!query->QueryRespons->has_data()) {
    PrintWarnning("{0} nimbra_playground_misc_event_add Dont Get Back Message", event);
  }
}

}  // namespace nimbra
