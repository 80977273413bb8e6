#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {
struct HttpRequest;
}

namespace nimbra::FileUtil {

// Of a file of this device, also as a course's, behind which a comma begins the type.
std::string AddressOf(const std::filesystem::path& file);
// The unsent request for such a file, given by its path or by an address.
engine::HttpRequest RequestFor(const std::string& location);

// A text file that the app ships with; empty, with a line in the log, without it.
std::string GetTextFromStreamingAssets(const std::string& path);

// A sentence without its punctuation, ready to be split into words at its spaces:
// "It's a dog." is "Its a dog ".
std::string FormateStr(std::string_view str);

}  // namespace nimbra::FileUtil
