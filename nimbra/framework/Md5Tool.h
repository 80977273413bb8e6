/*
 * Gives the MD5 digest of a text in hexadecimal and compares a text with such a digest.
 */
#pragma once

#include <string>
#include <string_view>

#include "engine/io/Format.h"
#include "engine/io/Md5.h"

namespace nimbra::Md5Tool {

// 32 hexadecimal digits.
inline std::string GetMd5Hash(std::string_view input, bool upperCase = false) {
  const std::string digest = engine::Md5Digest::Of(input);
  return upperCase ? engine::ToUpper(digest) : digest;
}

inline bool VerifyMd5Hash(std::string_view input, std::string_view hash) {
  // The hash may come in either letter case.
  return engine::EqualsIgnoringCase(GetMd5Hash(input), hash);
}

}  // namespace nimbra::Md5Tool
