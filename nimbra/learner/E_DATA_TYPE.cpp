#include "nimbra/learner/E_DATA_TYPE.h"

#include "engine/io/Format.h"
#include "nimbra/schema/eventtrack.pb.h"

namespace nimbra {

std::string ToString(E_DATA_TYPE code) {
  const int number = static_cast<int>(code);
  const auto* value = Zuvo::Proto::EventTrack::E_DATA_TYPE_descriptor()->FindValueByNumber(number);
  return value ? engine::Replace(value->name(), "_", "") : std::to_string(number);
}

std::string ToString(USERERRORCODE code) {
  if (code == USERERRORCODE::NIMBRA_RECORD_ERROR) return "NIMBRA_RECORD_ERROR";
  return std::to_string(static_cast<int>(code));
}

}  // namespace nimbra
