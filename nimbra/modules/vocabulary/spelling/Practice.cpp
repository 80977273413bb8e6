/*
 * Reads an evaluator's scores and picks the weakest name that may still be practised. Weakest only
 * looks; the caller must pass its choice to Count, or the limit of two would not take hold. Counts
 * are kept for each child, so one learner's practice doesn't use up another's.
 */
#include "nimbra/modules/vocabulary/spelling/Practice.h"

#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"

namespace nimbra {
namespace {

constexpr float kFullMarks = 1;
constexpr int kMostRepeats = 2;

std::string ThisChild() { return UserDataManager::S().UserID(); }

}  // namespace

std::vector<Practice::Scored> Practice::ReadScores(std::string_view pairs) {
  std::vector<Scored> scores;
  for (const std::string& pair : Split(pairs, ',')) {
    const std::vector<std::string> parts = Split(pair, ':');
    const std::optional<float> score = parts.size() > 1 ? ParseFloat(parts[1]) : std::nullopt;
    if (!score) PrintWarnning("The evaluation's \"{0}\" has no score", pair);
    scores.push_back({parts[0], score.value_or(kFullMarks)});
  }
  return scores;
}

std::string Practice::Weakest(const std::vector<Scored>& scores, float passMark,
                              const std::function<bool(const std::string&)>& allowed) const {
  // The cap keeps full marks from being chosen even under a higher pass mark.
  Scored weakest{"", std::min(passMark, kFullMarks)};
  const std::string child = ThisChild();
  for (const Scored& candidate : scores) {
    const auto chosen = timesChosen_.find({child, candidate.name});
    if (chosen != timesChosen_.end() && chosen->second >= kMostRepeats) continue;
    // Strictly lower, so the first of equals stays: at a pass mark of 0.6, "K:0.4,AE:0.2,T:0.2"
    // gives AE.
    if (candidate.score < weakest.score && !candidate.name.empty() && allowed(candidate.name))
      weakest = candidate;
  }
  return weakest.name;
}

void Practice::Count(const std::string& name) { ++timesChosen_[{ThisChild(), name}]; }

}  // namespace nimbra
