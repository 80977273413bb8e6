#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace nimbra {

// A report's flat JSON object, as the host expects it: members in the order given, no white space,
// nothing but ASCII. `LearningEventPayload{{"Page", 3}, {"PageID", id}}`
class LearningEventPayload {
 public:
  using Value = std::variant<std::nullopt_t, bool, int64_t, double, std::string_view>;
  struct Member {
    std::string_view key;
    Value value;
  };

  LearningEventPayload() = default;
  LearningEventPayload(std::initializer_list<Member> members);

  void Add(const Member& member);
  std::string ToJson() const { return "{" + members_ + "}"; }
  // Another JSON object with these members at its end. What is no object comes back as it is.
  std::string AppendedTo(std::string object) const;

 private:
  std::string members_;
};

}  // namespace nimbra
