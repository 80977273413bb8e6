#pragma once

#include <string>

namespace nimbra {

// The "status" of the host's results.
enum class NPLStatus {
  None = 0,
  EMPTY_AUDIO = -11,  // nothing usable was heard
  EVAL_Error_ANSWER = -13,
  EVAL_SERVER_ERROR = -22,
};

// The score of an evaluation in which nothing usable was heard.
inline constexpr float kEmptyAudioScore = static_cast<float>(NPLStatus::EMPTY_AUDIO);

// The member's name, which is what a failed recognition answers; empty for other numbers.
inline std::string ToString(NPLStatus status) {
  switch (status) {
    case NPLStatus::None:
      return "None";
    case NPLStatus::EMPTY_AUDIO:
      return "EMPTY_AUDIO";
    case NPLStatus::EVAL_Error_ANSWER:
      return "EVAL_Error_ANSWER";
    case NPLStatus::EVAL_SERVER_ERROR:
      return "EVAL_SERVER_ERROR";
  }
  return {};
}

// Whether a recognition's answer stands for a failure, and not for words of the child.
inline bool IsStatusName(const std::string& answer) {
  using enum NPLStatus;
  for (const NPLStatus status : {EMPTY_AUDIO, EVAL_Error_ANSWER, EVAL_SERVER_ERROR})
    if (answer == ToString(status)) return true;
  return false;
}

}  // namespace nimbra
