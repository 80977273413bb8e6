#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace course {

struct Outline;

// The modules that a course may name, and the keys that each of them reads: the rows of a table in
// Markdown, with the name in the first column and the keys in the third, in backticks. A star
// behind a key says that its "_array" is read, too.
class Guide {
 public:
  Guide(const std::filesystem::path& file, std::vector<std::filesystem::path>& sources);

  // Refuses a "module:" that isn't there, and a key that it doesn't read. A key that the course
  // includes with others may stay if any module reads it.
  void Check(const Outline& module) const;

  const std::set<std::string>& Keys() const { return allKeys_; }
  const std::set<std::string>& Keys(const std::string& module) const { return keys_.at(module); }

 private:
  std::string file_;
  std::map<std::string, std::set<std::string>> keys_;  // by module
  std::set<std::string> allKeys_;
};

}  // namespace course
