/*
 * Takes an address apart once, in the constructor: the query goes into a list of pairs, and the
 * last steps of the address, or the bundle path if there is one, give the cache file's name. Later
 * changes to the query show up in `ToUrl` alone, so the file name stays as it was first worked
 * out.
 */
#include "nimbra/framework/UrlParser.h"

#include <algorithm>
#include <filesystem>

#include "engine/io/Format.h"
#include "nimbra/framework/Md5Tool.h"

namespace nimbra {

using engine::Contains;
using engine::Replace;
using engine::Split;

namespace {

constexpr size_t kLongestFileName = 251;  // with ".md5", what a file system takes
constexpr size_t kLongestEnding = 8;

// Of the same kind, for its ending may tell that.
std::string DigestFor(const std::string& fileName) {
  // The ending includes its dot, so ".png" counts as 4 of the 8 characters.
  const std::string ending = std::filesystem::path(fileName).extension();
  return Md5Tool::GetMd5Hash(fileName) + (ending.size() <= kLongestEnding ? ending : "");
}

}  // namespace

// `url_` copies `orginUrl_`, so it has to stay declared after it: members are set in the order of
// their declaration.
UrlParser::UrlParser(std::string url, std::string abPath, std::string md5forcheck)
    : orginUrl_(std::move(url)),
      url_(orginUrl_),
      path_(std::move(abPath)),
      md5_(std::move(md5forcheck)) {
  // With a second '?' there are more than two pieces: then `url_` keeps the whole text and no pair
  // is read.
  if (const std::vector<std::string> halves = Split(orginUrl_, '?'); halves.size() == 2) {
    url_ = halves[0];
    for (const std::string& piece : Split(halves[1], '&')) AddParma(piece);
  }

  // Caches of earlier versions hold files under these names.
  if (!path_.empty()) {
    fileName_ = "ab_" + Replace(path_, "/", "_");
  } else if (const std::vector<std::string> steps = Split(url_, '/'); steps.size() >= 2) {
    // An address of a single step, without a path, leaves the file name empty.
    fileName_ = steps.end()[-2] + "___" + steps.back();
  }
  if (fileName_.size() > kLongestFileName) fileName_ = DigestFor(fileName_);
}

std::string UrlParser::Name() const {
  const size_t slash = orginUrl_.rfind('/');
  if (slash == std::string::npos || orginUrl_.starts_with('/'))
    return Replace(orginUrl_, "\\", "/");
  const std::string file = orginUrl_.substr(slash + 1);
  // Without a dot `rfind` gives `npos`, which keeps the whole name.
  return file.substr(0, file.rfind('.'));
}

bool UrlParser::IsBadUrl() const {
  return !Contains(orginUrl_, "http://") && !Contains(orginUrl_, "https://");
}

UrlParser& UrlParser::AddParma(const std::string& key, const std::string& value) {
  const auto known = std::ranges::find(param_, key, [](const auto& pair) { return pair.first; });
  if (known == param_.end()) {
    param_.emplace_back(key, value);
  } else {
    known->second = value;
  }
  return *this;
}

void UrlParser::AddParma(std::string_view keyAndValue) {
  if (keyAndValue.empty()) return;
  // Only the first '=' divides: "x=a=b" gives the key "x" and the value "a=b". A piece without one
  // becomes a key with an empty value.
  const size_t equals = keyAndValue.find('=');
  AddParma(std::string(keyAndValue.substr(0, equals)),
           std::string(equals == keyAndValue.npos ? "" : keyAndValue.substr(equals + 1)));
}

std::optional<std::string> UrlParser::TryGetKey(std::string_view key) const {
  for (const auto& [name, value] : param_)
    if (name == key) return value;
  return {};
}

std::string UrlParser::ToUrl() const {
  std::string url = url_;
  char separator = '?';
  // `exchange` yields '?' for the first pair and '&' from then on.
  for (const auto& [key, value] : param_) url += std::exchange(separator, '&') + key + '=' + value;
  return url;
}

}  // namespace nimbra
