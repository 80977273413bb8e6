#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "engine/io/Http.h"
#include "nimbra/Engine.h"
#include "nimbra/delivery/RetryRule.h"
#include "nimbra/framework/UrlParser.h"

namespace nimbra {

// One file that was asked for, and its place in the cache.
class DownloadFile {
 public:
  // A cached bundle that has not the expected digest is an older copy, or deleted if it is broken.
  explicit DownloadFile(UrlParser url);

  // The side file that spares reading a bundle to learn its digest.
  static std::filesystem::path Md5PathOf(const std::filesystem::path& file);

  bool IsExisitLocal() const;
  // Whether what came is this file; says in the log what differs.
  bool Accepts(const HttpTransfer& transfer);
  bool SaveFile(const HttpTransfer& transfer);
  void Completed();  // raises `OnLoaded`, once

  UrlParser URLParser;                   // a picture's asks the server to shrink it
  const std::filesystem::path SavePath;  // empty when the address names no file
  int TryCount = 0;                      // attempts that have failed
  double askedAt = 0;                    // real time of the last attempt
  RetryRule retries;
  // What has come while its connections broke, and its share of the file.
  const std::shared_ptr<HttpPartial> partial = NewHttpPartial();
  float shareKept = 0;
  bool Load = false;  // it is in the cache
  bool IsLoading = false;
  bool IsImage = false;
  Event<> OnLoaded;
  // A release may name a bundle before the server has it: until the new one has come, an older copy
  // serves.
  std::optional<std::string> olderDigest;

 private:
  void CheckMD5(const std::string& md5);
  bool IsMeant(const HttpTransfer& bundle);

  std::string unexpected_;  // the digest that came last in place of the expected one
  int arrivals_ = 0;        // … and how often in a row
};

}  // namespace nimbra
