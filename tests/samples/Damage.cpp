#include "tests/samples/Damage.h"

#include <cstring>
#include <vector>

#include "engine/io/Format.h"

namespace nimbra {
namespace {

using namespace engine;
using namespace std::string_view_literals;

constexpr uint32_t kEdgeWords[] = {0,          1,          0x1000,     0x00100000, 0x0000ffff,
                                   0x03000000, 0x7f7fffff, 0x7fffffff, 0x80000000, 0xffffffff};
constexpr const char* kEdgeNumbers[] = {"0",     "-1",         "1",           "3",    "0.00001",
                                        "1e-38", "65536",      "50000000",    "1e20", "3e38",
                                        "-3e38", "2147483647", "-2147483648", "1e300"};
constexpr const char* kEdgeValues[] = {"null",
                                       "true",
                                       "[]",
                                       "{}",
                                       "[[]]",
                                       "[null]",
                                       R"("")",
                                       R"("../escaped")",
                                       R"("http://samples.test/../escaped")",
                                       R"("http://samples.test/x/..")",
                                       R"("file:///etc/passwd")"};
constexpr std::string_view kOddPieces[] = {"<color=#ff0000>",
                                           "<color=#12345678>",
                                           "<color=>",
                                           "<color=#",
                                           "</color>",
                                           "<",
                                           "{0}",
                                           "\n",
                                           " ",
                                           "\t",
                                           "-",
                                           "\0"sv,
                                           "\xff",
                                           "\xe4\xb8",
                                           "\xed\xa0\x80",
                                           "\xf4\x8f\xbf\xbf",
                                           "\u0301",
                                           "\u200d",
                                           "\u202e",
                                           "\ufeff",
                                           "猫",
                                           "，",
                                           "（",
                                           "😀",
                                           "ﷺ",
                                           "cat",
                                           "ffi",
                                           "Donaudampfschifffahrt"};

uint32_t WordAt(const std::string& file, size_t at) {
  uint32_t word = 0;
  std::memcpy(&word, &file[at], sizeof word);
  return word;
}

std::string BytesOf(uint32_t word) { return {reinterpret_cast<const char*>(&word), sizeof word}; }

uint32_t Crc32(std::string_view bytes) {
  uint32_t crc = ~0u;
  for (const uint8_t byte : bytes) {
    crc ^= byte;
    for (int bit = 0; bit < 8; ++bit) crc = crc >> 1 ^ (crc & 1 ? 0xedb88320 : 0);
  }
  return ~crc;
}

void Gather(Json& node, std::vector<Json*>& all) {
  all.push_back(&node);
  if (!node.is_structured()) return;
  // Long rows of numbers would draw all the blows.
  const bool isRow = node.is_array() && !node.empty() && node[0].is_number();
  for (int taken = 0; Json & child : node) {
    if (!isRow || ++taken <= 3) Gather(child, all);
  }
}

}  // namespace

std::string Damage::Bytes(std::string file) {
  for (int left = Blows(); left > 0 && !file.empty(); --left) {
    const size_t at = Below(Below(2) ? file.size() : std::min<size_t>(file.size(), 64));
    const uint32_t word = OneOf(kEdgeWords);
    const int kind = Below(10);
    if (kind < 4) {
      file[at] ^= static_cast<char>(1 << Below(8));
    } else if (kind < 8) {
      file.replace(at & ~size_t{1}, sizeof word,
                   BytesOf(kind % 2 ? word : __builtin_bswap32(word)));
    } else if (kind == 8) {
      file.insert(at, file.substr(Below(file.size()), 200));
    } else {
      file.resize(at);
    }
  }
  return file;
}

std::string Damage::Png(std::string file) {
  file = Bytes(std::move(file));
  for (size_t at = 8; at + 12 <= file.size();) {
    const size_t length = __builtin_bswap32(WordAt(file, at));
    if (length > file.size() - at - 12) break;
    const uint32_t crc = Crc32(std::string_view(file).substr(at + 4, length + 4));
    file.replace(at + 8 + length, sizeof crc, BytesOf(__builtin_bswap32(crc)));
    at += length + 12;
  }
  return file;
}

std::string Damage::Words(std::string file) {
  for (int left = 2 * Blows(); left > 0; --left) {
    const size_t from = Below(file.size());
    const int kind = Below(12);
    if (kind < 10) {
      const size_t at = file.find_first_of("0123456789", from);
      if (at == file.npos) continue;
      const size_t start = file.find_last_not_of("-.0123456789", at) + 1;
      if (start > 0 && std::isalnum(static_cast<uint8_t>(file[start - 1]))) continue;
      if (start > 0 && file[start - 1] == '#') continue;
      file.replace(start, file.find_first_not_of(".0123456789", at) - start, OneOf(kEdgeNumbers));
    } else if (const size_t value = file.find("=\"", from); kind == 10 && value != file.npos) {
      file.replace(value + 2, file.find('"', value + 2) - value - 2,
                   Replace(OddText(), "<", "&lt;"));
    } else {
      std::vector<std::string> lines = Split(file, '\n');
      const std::string line = OneOf(lines);
      OneOf(lines) = line;
      file = Join(lines, "\n");
    }
  }
  return file;
}

std::string Damage::Tree(const std::string& file) {
  Json tree = ParseJson(file).value();
  for (int left = Blows(); left > 0; --left) {
    std::vector<Json*> nodes;
    Gather(tree, nodes);
    Json& node = *OneOf(nodes);
    const int kind = Below(node.is_number() ? 12 : 6);
    if (kind == 0 && Count(node) > 0) {
      node.erase(std::next(node.begin(), Below(node.size())));
    } else if (kind <= 1) {
      node = Json(*OneOf(nodes));
    } else if (kind <= 3) {
      node = Json::parse(OneOf(kEdgeValues));
    } else if (kind == 4) {
      node = OddText();
    } else {
      const std::string number = OneOf(kEdgeNumbers);
      node = node.is_string() ? Json(number) : Json::parse(number);
    }
  }
  return WriteJson(tree);
}

std::string Damage::Glb(const std::string& file) {
  constexpr size_t kTextStart = 20;
  std::string text = file.substr(kTextStart, WordAt(file, 12));
  std::string buffer = file.substr(kTextStart + text.size() + 8);
  if (Below(4)) {
    text = Tree(text);
  } else {
    buffer = Bytes(buffer);
  }
  text.append(-text.size() % 4, ' ');
  buffer.append(-buffer.size() % 4, '\0');
  const std::string chunks =
      BytesOf(text.size()) + "JSON" + text + BytesOf(buffer.size()) + "BIN" + '\0' + buffer;
  return file.substr(0, 8) + BytesOf(12 + chunks.size()) + chunks;
}

std::string Damage::OddText() {
  std::string text;
  for (int left = 1 + Below(12); left > 0; --left) {
    const std::string_view piece = OneOf(kOddPieces);
    for (int times = Below(16) ? 1 : 300; times > 0; --times) text += piece;
  }
  return text;
}

}  // namespace nimbra
