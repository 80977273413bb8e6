#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace nimbra {

// A download's address, its query and the name of its file in the cache. A text converts to one;
// one without a text stands for "no file".
class UrlParser {
 public:
  UrlParser() = default;
  UrlParser(std::string url, std::string abPath = {}, std::string md5forcheck = {});
  UrlParser(const char* url) : UrlParser(std::string(url)) {}

  bool IsEmpty() const { return orginUrl_.empty(); }

  const std::string& OrginURL() const { return orginUrl_; }  // as it was given
  const std::string& Url() const { return url_; }            // without its query
  const std::string& Path() const { return path_; }          // a bundle's mapping path
  const std::string& MD5() const { return md5_; }            // the digest that the file must have
  // "b___c.png" for ".../b/c.png?x=1"; "ab_a_b" for the path "a/b"; a digest if that is too long.
  const std::string& FileName() const { return fileName_; }
  std::string Name() const;  // "c" for ".../b/c.png"
  bool IsBadUrl() const;     // it holds neither "http://" nor "https://"

  // A key that is there already keeps its place. Nothing is escaped.
  UrlParser& AddParma(const std::string& key, const std::string& value);
  void AddParma(std::string_view keyAndValue);
  std::optional<std::string> TryGetKey(std::string_view key) const;

  bool MayBeEmpty = false;  // a file of no byte is what was asked for

  std::string ToUrl() const;  // with the query as it is now
  std::string SourceURL() const { return ToUrl(); }
  std::string ToString() const { return ToUrl(); }

  bool operator==(const UrlParser&) const = default;

 private:
  std::string orginUrl_;
  std::string url_;
  std::string path_;
  std::string md5_;
  std::string fileName_;
  std::vector<std::pair<std::string, std::string>> param_;
};

}  // namespace nimbra
