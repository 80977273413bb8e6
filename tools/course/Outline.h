#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace course {

// A line of a source, "key: value" or "- value", with the lines that are indented below it.
struct Outline {
  // The whole file, with "include: FILE" replaced by that file's lines. Appends to `sources` the
  // files that it has read.
  static Outline Read(const std::filesystem::path& file,
                      std::vector<std::filesystem::path>& sources, int depth = 0);

  [[noreturn]] void Fail(const std::string& why) const;  // throws, with file and line
  std::string At() const;                                // "FILE:LINE: "

  int Number() const;                               // fails unless the value is a whole number
  double NumberIn(const std::string& piece) const;  // of the value; fails unless it is one
  void HasNothingBelow() const;  // fails at the first line that is indented below

  const Outline* Find(std::string_view key) const;
  const Outline& Get(std::string_view key) const;
  const Outline& Get(std::string_view key, std::string_view value, const Outline& asker) const;
  std::filesystem::path File() const;  // which the value names, counted from this line's file

  std::string key;  // empty in a row, which starts with "-"
  std::string value;
  std::vector<Outline> children;
  std::filesystem::path file;
  int line = 0;
};

std::string ReadText(const std::filesystem::path& file);
// The pieces between any of the separators, trimmed; empty ones are left out.
std::vector<std::string> Pieces(std::string_view text, std::string_view separators);
std::string Replaced(std::string text, std::string_view piece, std::string_view by);
std::string Lower(std::string text);

}  // namespace course
