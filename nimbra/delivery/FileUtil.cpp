/*
 * Turns file locations into addresses and requests, reads shipped text, and reduces sentences to
 * words parted by spaces.
 */
#include "nimbra/delivery/FileUtil.h"

#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Typewritten.h"
#include "nimbra/host/IPlatformAdapter.h"

namespace nimbra::FileUtil {

std::string AddressOf(const std::filesystem::path& file) {
  std::error_code error;
  std::string address = "file://" + std::filesystem::absolute(file, error).string();
  // The percent sign has to come first: done later, it would also encode the signs just put in,
  // and "?" would end as "%253F".
  for (const auto [sign, code] :
       {std::pair{"%", "%25"}, {"?", "%3F"}, {"#", "%23"}, {",", "%2C"}}) {
    address = Replace(address, sign, code);
  }
  return address;
}

HttpRequest RequestFor(const std::string& location) {
  return {.url = Contains(location, "://") ? location : AddressOf(location), .allowFiles = true};
}

std::string GetTextFromStreamingAssets(const std::string& path) {
  const auto text = ReadFile(Below(Platform().GetStreamingPath(), path).value_or(""));
  if (!text) PrintError("Can't read the shipped file {0}", path);
  return std::string(WithoutByteOrderMark(text.value_or("")));
}

std::string FormateStr(std::string_view str) {
  constexpr std::string_view kSeparators = " \n.-~!@#$%^&*()+=|\\{}[]:;<,>?/\"";
  std::string words;
  for (const char c : Typewritten(std::string(str))) {
    // Dropped without a space, so that a contraction stays one word.
    if (c == '\'') continue;
    if (kSeparators.find(c) == kSeparators.npos) {
      // A run of separators gives one space, and one at the start gives a leading space: "(Hi)
      // you!" becomes " Hi you ".
      words += c;
    } else if (!words.ends_with(' ')) {
      words += ' ';
    }
  }
  return words;
}

}  // namespace nimbra::FileUtil
