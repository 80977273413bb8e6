#pragma once

#include <string>
#include <string_view>

struct evp_md_ctx_st;

namespace engine {

// The MD5 digest of bytes that come piece by piece. It finds damage; it is no proof against
// forgery.
class Md5Digest {
 public:
  Md5Digest();
  Md5Digest(const Md5Digest&) = delete;
  ~Md5Digest();

  void Add(std::string_view bytes);
  std::string Finish();  // 32 lower-case hexadecimal digits

  static std::string Of(std::string_view bytes);

 private:
  evp_md_ctx_st* context_;
};

}  // namespace engine
