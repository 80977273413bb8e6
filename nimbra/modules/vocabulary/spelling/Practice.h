#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace nimbra {

// Chooses among the sounds or the words of an answer the one to say again, and keeps count, so that
// no child is asked for any more than twice.
class Practice {
 public:
  struct Scored {
    std::string name;
    float score;
  };

  // From the evaluator's "K:0.9,AE:0.2". A pair without a number keeps its place, with full marks.
  static std::vector<Scored> ReadScores(std::string_view pairs);

  // The first of the lowest below `passMark` that is `allowed` and not used up; else empty.
  std::string Weakest(const std::vector<Scored>& scores, float passMark,
                      const std::function<bool(const std::string&)>& allowed) const;
  void Count(const std::string& name);
  void Reset() { timesChosen_.clear(); }

 private:
  std::map<std::pair<std::string, std::string>, int> timesChosen_;  // by child and name
};

}  // namespace nimbra
