/*
 * Checks that MaskSecrets puts three stars in place of secret values in JSON and web addresses,
 * plain or escaped, and leaves the rest of the text as it was.
 */
#include <gtest/gtest.h>

#include "engine/core/Secrets.h"

namespace engine {
namespace {

TEST(SecretsTest, OnlyTheValuesAreMasked) {
  // The cases turn on where a value ends: an escaped quote belongs to it, but after an escaped
  // backslash the quote closes it. A value that is cut short is masked to the end of the text.
  // Names that merely contain a secret one, such as "monkey", stay.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"Token" : "a\"b", "n": 1})", R"({"Token" : "***", "n": 1})"},
      {R"({"phone":8613800,"n":1})", R"({"phone":***,"n":1})"},
      {R"({"r":"{\"token\":\"a\",\"n\":\"b\"}"})", R"({"r":"{\"token\":\"***\",\"n\":\"b\"}"})"},
      {R"(["http://v/a?X-Signature=abc&n=1"])", R"(["http://v/a?X-Signature=***&n=1"])"},
      {R"({"token":"cut sho)", R"({"token":"***)"},
      {R"({"token":"a\\","n":"b"})", R"({"token":"***","n":"b"})"},
      {R"({"word":"phone","phonemes":"f"})", R"({"word":"phone","phonemes":"f"})"},
      {"http://v/a?token=a,1;0 http://v/b?x=1&sig=b%2B&n=1",
       "http://v/a?token=***,1;0 http://v/b?x=1&sig=***&n=1"},
      {R"({"v":"v?X-Amz-Signature\u003dabc\/d\u0026n\u003d1","n":1})",
       R"({"v":"v?X-Amz-Signature\u003d***","n":1})"},
      {R"("{\"v\":\"v?Signature\\u003dabc\"}")", R"("{\"v\":\"v?Signature\\u003d***\"}")"},
      {"proxy?url=http%3A%2F%2Fv%3Fsign%3Dabc&n=1", "proxy?url=http%3A%2F%2Fv%3Fsign%3D***&n=1"},
      {"v/keys/sign.png?design=1&monkey=2", "v/keys/sign.png?design=1&monkey=2"},
  };
  for (const auto& [text, shown] : cases) EXPECT_EQ(MaskSecrets(text), shown);
}

}  // namespace
}  // namespace engine
