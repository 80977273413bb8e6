/*
 * Feeds bytes to an OpenSSL digest context, which each object owns from constructor to destructor,
 * and writes the result as text.
 */
#include "engine/io/Md5.h"

#include <openssl/evp.h>

#include <array>

namespace engine {

Md5Digest::Md5Digest() : context_(EVP_MD_CTX_new()) {
  EVP_DigestInit_ex(context_, EVP_md5(), nullptr);
}

Md5Digest::~Md5Digest() { EVP_MD_CTX_free(context_); }

void Md5Digest::Add(std::string_view bytes) {
  EVP_DigestUpdate(context_, bytes.data(), bytes.size());
}

// Ends the context, so neither Add nor Finish may follow. Each byte gives two digits, high half
// first: 0xA7 becomes "a7".
std::string Md5Digest::Finish() {
  constexpr char kDigits[] = "0123456789abcdef";
  std::array<unsigned char, 16> digest{};
  EVP_DigestFinal_ex(context_, digest.data(), nullptr);
  std::string text;
  for (const unsigned char byte : digest) text += {kDigits[byte >> 4], kDigits[byte & 15]};
  return text;
}

std::string Md5Digest::Of(std::string_view bytes) {
  Md5Digest digest;
  digest.Add(bytes);
  return digest.Finish();
}

}  // namespace engine
