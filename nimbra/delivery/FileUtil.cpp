#include "nimbra/delivery/FileUtil.h"

#include "engine/io/Files.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"

namespace nimbra::FileUtil {

std::string GetTextFromStreamingAssets(const std::string& path) {
  const auto text = ReadFile(Below(Platform().GetStreamingPath(), path).value_or(""));
  if (!text) PrintError("Can't read the shipped file {0}", path);
  return std::string(WithoutByteOrderMark(text.value_or("")));
}

std::string FormateStr(std::string_view str) {
  constexpr std::string_view kSeparators = " \n.-~!@#$%^&*()+=|\\{}[]:;<,>?/\"";
  std::string words;
  for (const char c : str) {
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
