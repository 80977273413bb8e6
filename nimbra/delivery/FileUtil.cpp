#include "nimbra/delivery/FileUtil.h"

#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Typewritten.h"
#include "nimbra/host/IPlatformAdapter.h"

namespace nimbra::FileUtil {

HttpRequest RequestFor(std::string location) {
  if (!Contains(location, "://")) {
    std::error_code error;
    location = "file://" + std::filesystem::absolute(location, error).string();
    for (const auto [sign, code] : {std::pair{"%", "%25"}, {"?", "%3F"}, {"#", "%23"}}) {
      location = Replace(location, sign, code);
    }
  }
  return {.url = location, .allowFiles = true};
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
    if (c == '\'') continue;
    if (kSeparators.find(c) == kSeparators.npos) {
      words += c;
    } else if (!words.ends_with(' ')) {
      words += ' ';
    }
  }
  return words;
}

}  // namespace nimbra::FileUtil
