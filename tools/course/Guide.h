#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace course {

struct Outline;

// What a module can't do without. The table says "4 words", "1 word with `parts:`", "3 pages in
// all" (whatever `only` names), "4 pages named in `only:`" (none without it), "1 page besides the
// cover" (even if `only` names that), "`option_count` words" or, for a key of its own, "`video:`".
struct Need {
  int least = 1;
  std::string counted;  // the key that says how many, if one does
  std::string thing;    // "word", "letter", "page" or "book"; none for a key of the module's own
  std::string with;     // a key that the thing must have, or "= WORD"; or that key
  bool ofAll = false;
  bool ofNamed = false;
  bool besidesCover = false;
  std::string text;  // as the table has it
};

// The modules that a course may name, and the keys that each of them reads: the rows of a table in
// Markdown, with the name in the first column and the keys in the third, in backticks. A star
// behind a key says that its "_array" is read, too. Below a heading, "For `type: TYPE`" says that
// the modules there are that type's alone, and a row, "Not in a `mix`." Where there are five
// columns, the fourth says what the module needs.
class Guide {
 public:
  Guide(const std::filesystem::path& file, std::vector<std::filesystem::path>& sources);

  // Refuses a "module:" that isn't there or isn't for this type of course, and a key that it
  // doesn't read. A key that the course includes with others may stay if any module reads it.
  void Check(const Outline& module, const std::string& type) const;

  // Any one of these will do.
  const std::vector<Need>& Needs(const std::string& module) const { return needs_.at(module); }

  const std::set<std::string>& Keys() const { return allKeys_; }
  const std::set<std::string>& Keys(const std::string& module) const { return keys_.at(module); }

 private:
  std::string file_;
  std::map<std::string, std::set<std::string>> keys_;  // by module
  std::map<std::string, std::vector<Need>> needs_;
  std::set<std::string> allKeys_;
  std::map<std::string, std::string> types_;  // of the modules that are one type's alone
  std::set<std::string> notInAMix_;
};

}  // namespace course
