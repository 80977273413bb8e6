/*
 * Turns indented text of "key: value" and "- value" lines into a tree and answers questions about
 * it. Read goes through a file line by line, keeps a stack of the lines that can still receive
 * children, and calls itself for an "include:", whose lines join the siblings of the including
 * one. Each node remembers its own file and line, so that Fail can throw with the exact place when
 * a check or a lookup finds something wrong. The lookups scan children in source order, so the
 * first of several equal keys wins.
 */
#include "tools/course/Outline.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <cmath>
#include <fstream>
#include <set>
#include <sstream>
#include <stdexcept>

#include "tools/course/Names.h"

namespace course {
namespace {

constexpr size_t kNone = std::string::npos;
constexpr int kDeepestInclude = 16;
constexpr char kSigns[] =
    "\"'`#$&*;<>?^|";  // would part a file's name where the build tool reads it
constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
constexpr std::string_view kHardSpace = "\xC2\xA0";
constexpr std::string_view kDash = "\xE2\x80";  // begins all that editors make of a hyphen

std::string Trimmed(std::string_view text) {
  const size_t first = text.find_first_not_of(" \t\r");
  if (first == kNone) return {};
  return std::string(text.substr(first, text.find_last_not_of(" \t\r") + 1 - first));
}

// Word processors and web pages part words by hard spaces, too, and hide soft hyphens in them.
std::string AsTyped(std::string text) {
  // These marks are UTF-8 sequences of two or three bytes, so they are replaced as strings, not
  // letter by letter.
  constexpr std::pair<std::string_view, std::string_view> kMarks[] = {
      {kHardSpace, " "}, {"\u202F", " "}, {"\u2011", "-"}, {"\u00AD", ""}, {"\u200B", ""}};
  for (const auto& [mark, key] : kMarks) text = Replaced(std::move(text), mark, key);
  return text;
}

// Of one line. Letters of other encodings would reach the voice and the screen as rubbish.
bool IsUtf8(std::string_view text) {
  for (size_t at = 0; at < text.size();) {
    // The leading one bits tell how many bytes a letter has: 0 for ASCII, 2 to 4 for longer ones,
    // while 1 marks a byte that can only follow. A Latin-1 "é" is 0xE9 with three such bits, so it
    // fails unless two following bytes come behind it.
    const int ones = std::countl_one(static_cast<unsigned char>(text[at++]));
    if (ones == 1 || ones > 4) return false;
    for (int i = 1; i < ones; ++i, ++at) {
      if (at == text.size() || (text[at] & 0xC0) != 0x80) return false;
    }
  }
  return true;
}

// Takes a trimmed, non-empty line. Only the first colon divides, so "at: 9:30" has the value
// "9:30". An empty value passes behind a key, but a lone "-" fails, since trimming has taken the
// space behind it.
void Divide(const std::string& text, Outline& entry) {
  if (text.starts_with("- ")) {
    entry.value = Trimmed(text.substr(2));
    return;
  }
  if (text.starts_with('-') || text.starts_with(kDash))
    entry.Fail("a row begins with a plain hyphen and a space, as in \"- value\"");
  const size_t colon = text.find(':');
  entry.key = Trimmed(text.substr(0, colon));  // some put a space before each colon
  if (colon == kNone || entry.key.empty() || entry.key.find(' ') != kNone) {
    entry.Fail("a line is \"key: value\" or \"- value\"; does it lack its colon or its hyphen?");
  }
  entry.value = Trimmed(text.substr(colon + 1));
}

}  // namespace

Outline Outline::Read(const std::filesystem::path& file,
                      std::vector<std::filesystem::path>& sources, int depth) {
  Outline root{.file = file, .line = 1};
  sources.push_back(file);

  // A line to which others may belong, and how far in these stand.
  struct Owner {
    size_t least;
    Outline* entry;
    size_t indentation = 0;
  };
  // `least` is one more than a line's own indentation, so what remains after popping is the
  // nearest line above that stands further out. The root's 0 keeps the stack from running empty.
  std::vector<Owner> open{{0, &root}};
  std::istringstream lines(ReadText(file));
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    Outline entry{.file = file, .line = ++number};
    if (number == 1 && line.starts_with(kByteOrderMark)) line.erase(0, kByteOrderMark.size());
    if (!IsUtf8(line)) entry.Fail("this is no UTF-8; save the file in that encoding");
    const std::string text = Trimmed(AsTyped(line));
    if (text.empty() || text.starts_with('#')) continue;
    // Counted in `line`, since `text` has lost its indentation. That `text` isn't empty guarantees
    // a valid index here.
    const size_t indentation = line.find_first_not_of(' ');
    if (line[indentation] == '\t') entry.Fail("indent this line with spaces, not with a tab");
    if (line.substr(indentation).starts_with(kHardSpace))
      entry.Fail("indent this line with plain spaces; those that a web page gives are others");
    Divide(text, entry);

    while (open.back().least > indentation) open.pop_back();
    // After lines at 0 and 4, one at 2 drops the line at 4 and finds the one at 0, whose last
    // child stood at 4, so it fails.
    Owner& owner = open.back();
    if (indentation < owner.indentation)
      entry.Fail("this line doesn't begin right below its neighbours above; count its spaces");
    owner.indentation = indentation;
    // The root's key is empty as a row's is, hence the test for it. A "key: value" line may stand
    // below a row.
    if (entry.key.empty() && owner.entry != &root && owner.entry->key.empty())
      entry.Fail("this row stands further in than the one above it");
    std::vector<Outline>& siblings = owner.entry->children;
    if (entry.key == "include") {
      if (depth == kDeepestInclude) entry.Fail("these files include each other");
      // The included lines keep their own file and line, so messages about them point there.
      const Outline included = Read(entry.File(), sources, depth + 1);
      siblings.insert(siblings.end(), included.children.begin(), included.children.end());
    } else {
      // Growing `siblings` can move its elements, but the pops above have removed all pointers to
      // them and to what lies below them, so those left in `open` stay valid.
      open.emplace_back(indentation + 1, &siblings.emplace_back(std::move(entry)));
    }
  }
  return root;
}

void Outline::Fail(const std::string& why) const { throw std::runtime_error(At() + why); }

std::string Outline::At() const { return file.string() + ":" + std::to_string(line) + ": "; }

int Outline::Number() const {
  // Nine digits fit into an int of 32 bits, so std::stoi can't overflow.
  constexpr size_t kMostDigits = 9;
  if (value.empty() || value.size() > kMostDigits || value.find_first_not_of("0123456789") != kNone)
    Fail("\"" + value + "\" is no whole number");
  return std::stoi(value);
}

double Outline::NumberIn(const std::string& piece) const {
  double number = 0;
  const char* end = piece.data() + piece.size();
  const auto [rest, error] = std::from_chars(piece.data(), end, number);
  // "60%" fails because its last sign is left over; "inf" is read to its end, but isn't finite.
  if (error != std::errc() || rest != end || !std::isfinite(number))
    Fail("\"" + piece + "\" is no plain number, such as 60 or 8.5");
  return number;
}

void Outline::HasNothingBelow() const {
  if (!children.empty())
    children.front().Fail(
        "this line belongs to nothing: does it stand too far in, or the one above it too far out?");
}

std::filesystem::path Outline::File() const {
  namespace fs = std::filesystem;
  std::string plain = value;
  std::ranges::replace(plain, '\\', '/');  // as Windows parts folders
  const fs::path named = (file.parent_path() / plain).lexically_normal();
  if (const size_t sign = plain.find_first_of(kSigns); sign != kNone && fs::exists(named))
    Fail(std::string("rename this file: the build can't follow a name with ") + plain[sign] +
         " in it");
  if (fs::is_regular_file(named)) return named;
  std::set<std::string> others;
  std::error_code noFolder;
  // A bare name has no parent path until it is made absolute. If the folder can't be opened, the
  // walk is empty and the message below still comes.
  for (const auto& entry : fs::directory_iterator(fs::absolute(named).parent_path(), noFolder)) {
    const std::string other = *others.insert(entry.path().filename()).first;
    // The value has lost its hard spaces.
    if (AsTyped(other) == named.filename()) return named.parent_path() / other;
  }
  Fail("there is no file " + value + Nearest(named.filename(), others, /*many=*/true));
}

const Outline* Outline::Find(std::string_view key) const {
  const auto child = std::ranges::find(children, key, &Outline::key);
  return child == children.end() ? nullptr : &*child;
}

const Outline& Outline::Get(std::string_view key) const {
  const Outline* child = Find(key);
  if (!child) Fail("\"" + std::string(key) + ":\" is missing");
  return *child;
}

const Outline& Outline::Get(std::string_view key, std::string_view value,
                            const Outline& asker) const {
  std::set<std::string> known;
  for (const Outline& child : children) {
    if (child.key != key) continue;
    if (child.value == value) return child;
    known.insert(child.value);
  }
  const std::string name(value);
  // Fails at the line that asks for the name, not at this one, which only holds the choices.
  asker.Fail(
      "there is no \"" + std::string(key) + ": " + name + "\"" +
      (known.empty() ? ", nor any other; is an \"include:\" missing?" : Nearest(name, known)));
}

std::string ReadText(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) throw std::runtime_error("can't read " + file.string());
  std::ostringstream text;
  text << in.rdbuf();
  return std::move(text).str();
}

std::vector<std::string> Pieces(std::string_view text, std::string_view separators) {
  std::vector<std::string> pieces;
  for (size_t start = 0; start < text.size();) {
    const size_t end = std::min(text.find_first_of(separators, start), text.size());
    pieces.push_back(Trimmed(text.substr(start, end - start)));
    start = end + 1;
  }
  std::erase(pieces, "");
  return pieces;
}

std::string Replaced(std::string text, std::string_view piece, std::string_view by) {
  // Goes on behind the inserted text, so that this is never replaced again. `piece` must not be
  // empty: it would be found everywhere, without end.
  for (size_t at = 0; (at = text.find(piece, at)) != kNone; at += by.size())
    text.replace(at, piece.size(), by);
  return text;
}

std::string Lower(std::string text) {
  for (char& letter : text)
    letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  return text;
}

}  // namespace course
