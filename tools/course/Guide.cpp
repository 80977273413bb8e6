/*
 * Reads a table in Markdown into sets by module name, and checks the modules of a course against
 * them. The constructor goes through the file line by line: Cells splits a row, Quoted takes the
 * names in backticks, ReadNeeds takes the demands, and a type that has been named holds until the
 * next "## " heading. Check then only looks things up, and fails at the outline's line at fault.
 */
#include "tools/course/Guide.h"

#include <algorithm>
#include <regex>
#include <sstream>

#include "tools/course/Names.h"
#include "tools/course/Outline.h"

namespace course {
namespace {

constexpr std::string_view kForType = "For `type: ";
constexpr char kNotInAMix[] = "Not in a `mix`.";

// The first bar leaves an empty cell in front, while a closing bar adds none: "| a | b |" gives
// three cells.
std::vector<std::string> Cells(const std::string& line) {
  std::vector<std::string> cells;
  std::istringstream row(line);
  for (std::string cell; std::getline(row, cell, '|');) cells.push_back(cell);
  return cells;
}

// What stands in backticks, and before a star also with "_array" behind it.
std::set<std::string> Quoted(const std::string& cell) {
  std::set<std::string> names;
  for (size_t end, start = 0; (start = cell.find('`', start)) != cell.npos; start = end + 1) {
    end = cell.find('`', start + 1);
    if (end == cell.npos) break;
    const std::string name = cell.substr(start + 1, end - start - 1);
    names.insert(name);
    if (cell.compare(end + 1, 1, "*") == 0) names.insert(name + "_array");
  }
  return names;
}

std::vector<Need> ReadNeeds(const std::string& cell) {
  static const std::regex kNeed(
      "(?:(?:([0-9]+)|`([a-z_]+)`) (word|letter|page|book)s?(?: with )?)?(?:`([^`]+)`)?( in all)?"
      "( named in `only:`)?( besides the cover)?");
  std::vector<Need> needs;
  for (std::sregex_iterator match(cell.begin(), cell.end(), kNeed), end; match != end; ++match) {
    const std::smatch& found = *match;
    // Every piece of the pattern is optional, so it also matches nothing at all between two needs.
    if (found.length() == 0) continue;
    // "1 word with `parts:`" becomes least 1, thing "word" and with "parts:", colon included;
    // "`video:`" alone has no thing, and least 1.
    needs.push_back({.least = found[1].matched ? std::stoi(found[1]) : 1,
                     .counted = found[2],
                     .thing = found[3],
                     .with = found[4],
                     .ofAll = found[5].matched,
                     .ofNamed = found[6].matched,
                     .besidesCover = found[7].matched,
                     .text = found.str()});
  }
  return needs;
}

}  // namespace

Guide::Guide(const std::filesystem::path& file, std::vector<std::filesystem::path>& sources)
    : file_(file.filename()) {
  std::istringstream lines(ReadText(sources.emplace_back(file)));
  std::string type;
  for (std::string line; std::getline(lines, line);) {
    if (line.starts_with("## ")) type.clear();
    if (line.starts_with(kForType))
      type = line.substr(kForType.size(), line.find('`', kForType.size()) - kForType.size());
    const std::vector<std::string> cells = Cells(line);
    // A module's row has a backtick right behind its first bar; this skips prose and the table's
    // own heading and rule.
    if (!line.starts_with("| `") || cells.size() < 4) continue;
    const std::set<std::string> keys = Quoted(cells[3]);
    const std::string name = *Quoted(cells[1]).begin();
    keys_[name] = keys;
    constexpr size_t kWithNeeds = 6;  // before the first column stands an empty cell
    needs_[name] = cells.size() < kWithNeeds ? std::vector<Need>() : ReadNeeds(cells[4]);
    if (!type.empty()) types_[name] = type;
    if (cells[2].find(kNotInAMix) != std::string::npos) notInAMix_.insert(name);
    allKeys_.insert(keys.begin(), keys.end());
  }
  if (keys_.empty()) throw std::runtime_error(file.string() + " names no module");
}

void Guide::Check(const Outline& module, const std::string& type) const {
  const auto found = keys_.find(module.value);
  if (found == keys_.end())
    module.Fail(file_ + " has no module " + module.value + Nearest(module.value, keys_));
  const auto only = types_.find(module.value);
  // A type with modules of its own takes only those: once a row stands below "For `type:
  // playground`", a playground refuses the general modules. A type without any takes the general
  // ones.
  const bool isForOne =
      std::ranges::count(types_, type, &std::pair<const std::string, std::string>::second) > 0;
  if ((only != types_.end() ? only->second != type : isForOne) ||
      (type == "mix" && notInAMix_.contains(module.value)))
    module.Fail(module.value + " is not for a course of type " + type);
  for (const Outline& entry : module.children) {
    if (entry.key.empty() || found->second.contains(entry.key)) continue;
    const bool isShared = entry.file != module.file;
    if (isShared && allKeys_.contains(entry.key)) continue;
    const auto& known = isShared ? allKeys_ : found->second;
    entry.Fail(module.value + " reads no \"" + entry.key + ":\"" + Nearest(entry.key, known));
  }
}

}  // namespace course
