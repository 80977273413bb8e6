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
// behind a key says that its "_array" is read, too. Below a heading, "For `type: TYPE`" says that
// the modules there are that type's alone.
class Guide {
 public:
  Guide(const std::filesystem::path& file, std::vector<std::filesystem::path>& sources);

  // Refuses a "module:" that isn't there or isn't for this type of course, and a key that it
  // doesn't read. A key that the course includes with others may stay if any module reads it.
  void Check(const Outline& module, const std::string& type) const;

  const std::set<std::string>& Keys() const { return allKeys_; }
  const std::set<std::string>& Keys(const std::string& module) const { return keys_.at(module); }

 private:
  std::string file_;
  std::map<std::string, std::set<std::string>> keys_;  // by module
  std::set<std::string> allKeys_;
  std::map<std::string, std::string> types_;  // of the modules that are one type's alone
};

}  // namespace course
