#include "tools/course/Needs.h"

#include <algorithm>
#include <cctype>

namespace course {
namespace {

// For each word or page of the course, whether it is what the module needs.
std::vector<bool> Fitting(const Author& author, const Need& need, bool coversToo) {
  const std::string key = need.with.substr(0, need.with.find(':'));
  std::vector<bool> fits;
  if (need.thing == "page" || need.thing == "book") {
    for (const Outline& entry : author.source.children) {
      if (entry.key != "page" && entry.key != "book") continue;
      const bool isCover = fits.empty() || entry.key == "book";
      const bool hasWord = std::ranges::any_of(entry.children, [](const Outline& row) {
        return row.key.empty() && row.value.find('=') != std::string::npos;
      });
      // Games that need several read them to the child, and "..." can't be read.
      const bool isMute =
          need.least > 1 && !need.ofAll &&
          std::ranges::none_of(entry.value, [](unsigned char sign) { return std::isalnum(sign); });
      const bool isThing = need.thing == "book" ? isCover : coversToo || !isCover;
      fits.push_back(isThing && !isMute && (key.empty() || hasWord));
    }
  } else {
    for (const Word& word : author.words)
      fits.push_back((need.thing == "word" || word.name.size() == 1) &&
                     (key.empty() || word.row->Find(key)));
    // A challenge also asks for the learner's words of earlier lessons.
    const Outline* review = author.source.Find("review");
    if (review && author.source.Get("type").value == "challenge")
      fits.insert(fits.end(), review->children.size(), need.thing == "word");
  }
  return fits;
}

int Count(const Author& author, const Need& need, const Json& module) {
  const auto range = module.find("available_pages_range");
  if (range == module.end() && need.ofNamed) return 0;
  const bool isRanged = range != module.end() && !need.ofAll;
  const std::vector<bool> fits = Fitting(author, need, isRanged && !need.besidesCover);
  if (!isRanged) return static_cast<int>(std::ranges::count(fits, true));
  return static_cast<int>(std::ranges::count_if(*range, [&](const Json& number) {
    const size_t index = std::stoul(number.get<std::string>());
    return index < fits.size() && fits[index];
  }));
}

}  // namespace

std::string Lack(const Author& author, const std::vector<Need>& needs, const Outline& entry,
                 const Json& module) {
  std::string lacks;
  for (const Need& need : needs) {
    if (need.thing.empty()) {
      if (entry.Find(need.with.substr(0, need.with.find(':')))) return "";
      lacks += (lacks.empty() ? "\"" : " or \"") + need.with + "\"";
      continue;
    }
    const int least =
        need.counted.empty() ? need.least : std::stoi(module.at(need.counted).get<std::string>());
    const int found = Count(author, need, module);
    if (found >= least) return "";
    std::string text = need.text;
    if (!need.counted.empty()) text.replace(0, need.counted.size() + 2, std::to_string(least));
    std::erase(text, '`');
    lacks += (lacks.empty() ? "" : ", or ") + text + ", and finds " + std::to_string(found);
  }
  return lacks.empty() ? "" : entry.value + " needs " + lacks;
}

}  // namespace course
