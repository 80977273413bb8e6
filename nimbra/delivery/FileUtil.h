#pragma once

#include <string>
#include <string_view>

namespace nimbra::FileUtil {

// A text file that the app ships with; empty, with a line in the log, without it.
std::string GetTextFromStreamingAssets(const std::string& path);

// A sentence without its punctuation, ready to be split into words at its spaces:
// "It's a dog." is "Its a dog ".
std::string FormateStr(std::string_view str);

}  // namespace nimbra::FileUtil
