/*
 * Turns JSON text into a tree by recursive descent. Finished values wait on one stack and keys on
 * another; when a bracket closes, the container takes what lies above the place where it began and
 * is pushed as a single value, so a whole text leaves exactly one. The steps return false at the
 * first fault and leave position, depth and count as they are, and Fault derives its message from
 * these. The text must outlive the reader.
 */
#include <charconv>
#include <unordered_map>
#include <vector>

#include "engine/core/Number.h"
#include "engine/io/Format.h"
#include "engine/io/Json.h"

namespace engine {
namespace {

// Keys count, too. A packed file of some KB can hold many empty lists, which take 50 bytes each; a
// face that is recorded for seven minutes has as many values.
constexpr size_t kMostValues = 3'000'000;

// Reads a text in one pass. The library's own reader takes twice as long, which is seen as a
// long frame where a screen opens: it copies each character, searches an object for each new key,
// and asks the device's language how numbers are written.
class JsonReader {
 public:
  explicit JsonReader(std::string_view text)
      : begin_(text.data()), at_(begin_), end_(begin_ + text.size()) {}

  std::optional<Json> Read() {
    // Only white space may follow the value, so `1 2` is a fault.
    if (!ReadValue() || (SkipSpace(), at_ != end_)) return {};
    return std::move(values_.back());
  }

  // The text that stands there may be a secret.
  std::string Fault() const {
    // A container that fails is not closed, so depth_ still shows the level that was too deep.
    if (depth_ > kDeepestJson) return "nested too deeply";
    if (count_ > kMostValues) return "too many values";
    const std::string_view read(begin_, at_);
    const size_t line = std::ranges::count(read, '\n');
    return Format("no JSON at line {0}, column {1}", line + 1, read.size() - read.rfind('\n'));
  }

 private:
  void SkipSpace() {
    while (at_ != end_ && (*at_ == ' ' || *at_ == '\n' || *at_ == '\r' || *at_ == '\t')) ++at_;
  }

  bool Skip(char sign) { return at_ != end_ && *at_ == sign && (++at_, true); }
  bool SkipAfterSpace(char sign) { return SkipSpace(), Skip(sign); }
  bool SkipWord(std::string_view word) {
    return std::string_view(at_, end_).starts_with(word) && (at_ += word.size(), true);
  }
  bool SkipDigits() {
    const char* first = at_;
    while (at_ != end_ && *at_ >= '0' && *at_ <= '9') ++at_;
    return at_ != first;
  }

  template <class Value>
  bool Put(Value&& value) {
    values_.emplace_back(std::forward<Value>(value));
    return ++count_ <= kMostValues;
  }

  bool ReadValue() {
    SkipSpace();
    switch (at_ == end_ ? '\0' : *at_) {
      case '{':
        return ReadObject();
      case '[':
        return ReadArray();
      case '"':
        return ReadText() && Put(std::move(text_));
      case 't':
        return SkipWord("true") && Put(true);
      case 'f':
        return SkipWord("false") && Put(false);
      case 'n':
        return SkipWord("null") && Put(nullptr);
      default:
        return ReadNumber();
    }
  }

  bool ReadArray() {
    // An index, not an iterator, since values_ may move its storage while the elements are read.
    const size_t first = values_.size();
    if (!Skip('[') || ++depth_ > kDeepestJson) return false;
    if (!SkipAfterSpace(']')) {
      do {
        if (!ReadValue()) return false;
      } while (SkipAfterSpace(','));
      if (!SkipAfterSpace(']')) return false;
    }
    const auto elements = std::make_move_iterator(values_.begin() + first);
    return Close(first, Json::array_t(elements, std::make_move_iterator(values_.end())));
  }

  bool ReadObject() {
    const size_t first = values_.size();
    if (!Skip('{') || ++depth_ > kDeepestJson) return false;
    if (!SkipAfterSpace('}')) {
      do {
        if (SkipSpace(); !ReadText()) return false;
        keys_.push_back(std::move(text_));
        // With this, `{"a":1}` adds 3 to the count: key, number and object.
        ++count_;
        if (!SkipAfterSpace(':') || !ReadValue()) return false;
      } while (SkipAfterSpace(','));
      if (!SkipAfterSpace('}')) return false;
    }
    return Close(first, TakeMembers(values_.size() - first));
  }

  // The members are moved in once all are known: an object that grows copies them.
  Json::object_t TakeMembers(size_t count) {
    constexpr size_t kWorthAnIndex = 16;
    Json::object_t members;
    // This also keeps the strings in place: `places` holds views of the keys in `members`, which
    // would dangle if the vector grew.
    members.reserve(count);
    std::unordered_map<std::string_view, size_t> places;
    if (count >= kWorthAnIndex) places.reserve(count);

    for (size_t left = count; left > 0; --left) {
      members.emplace_back(std::move(keys_.end()[-left]), std::move(values_.end()[-left]));
      const std::string& key = members.back().first;
      const auto first =
          count < kWorthAnIndex
              ? members.find(key)
              : members.begin() + places.try_emplace(key, members.size() - 1).first->second;
      // In `{"a":1,"b":2,"a":3}` the third member finds the first one at place 0, hands over its 3
      // and is removed, which leaves a = 3 before b = 2.
      if (first + 1 == members.end()) continue;
      first->second = std::move(members.back().second);
      members.pop_back();
    }
    keys_.resize(keys_.size() - count);
    return members;
  }

  template <class Container>
  bool Close(size_t first, Container container) {
    values_.resize(first);
    --depth_;
    return Put(std::move(container));
  }

  bool ReadNumber() {
    const char* first = at_;
    const bool negative = Skip('-');
    // No digits may follow a leading 0: of `01` only the 0 is read, and the 1 then fails as a
    // stray character.
    if (!Skip('0') && !SkipDigits()) return false;
    bool whole = true;
    if (Skip('.')) {
      if (!SkipDigits()) return false;
      whole = false;
    }
    if (Skip('e') || Skip('E')) {
      if (!Skip('-')) Skip('+');
      if (!SkipDigits()) return false;
      whole = false;
    }
    // Whole numbers stay exact as long as 64 bits hold them: 18446744073709551615 does, and one
    // more falls through to double.
    if (whole && (negative ? PutExact<int64_t>(first) : PutExact<uint64_t>(first))) return true;
    const std::optional<double> number = ParseNumber<double>({first, at_});
    return number && Put(*number);
  }

  template <class Number>
  bool PutExact(const char* first) {
    Number number;
    return std::from_chars(first, at_, number).ec == std::errc() && Put(number);
  }

  // Into `text_`.
  bool ReadText() {
    text_.clear();
    if (!Skip('"')) return false;
    unsigned char seen = 0;
    while (at_ != end_) {
      const char* first = at_;
      // Compared as unsigned, bytes from 0x80 on pass. A bare control character ends the run and
      // then fails, being neither quote nor backslash.
      while (at_ != end_ && *at_ != '"' && *at_ != '\\' && static_cast<unsigned char>(*at_) >= ' ')
        seen |= *at_++;
      text_.append(first, at_);
      // `seen` gathers the bits of all unescaped bytes, so plain ASCII skips the costly check.
      // Other text must come through decoding and encoding unchanged, which is how broken UTF-8 is
      // turned down.
      if (Skip('"')) return seen < 0x80 || EncodeUtf8(DecodeUtf8(text_)) == text_;
      if (!Skip('\\') || !ReadEscape()) return false;
    }
    return false;
  }

  bool ReadEscape() {
    constexpr std::string_view kSigns = R"("\/bfnrt)", kMeanings = "\"\\/\b\f\n\r\t";
    if (at_ == end_) return false;
    // The two strings run in parallel: `n` is at place 5 of kSigns, and place 5 of kMeanings is
    // the line break.
    if (const size_t sign = kSigns.find(*at_); sign != kSigns.npos) {
      text_ += kMeanings[sign];
      ++at_;
      return true;
    }
    std::optional<char32_t> character = ReadCode();
    if (character && *character >= 0xD800 && *character < 0xDC00) {  // the first half of a pair
      const std::optional<char32_t> second = Skip('\\') ? ReadCode() : std::nullopt;
      if (!second || *second < 0xDC00 || *second > 0xDFFF) return false;
      // D83D and DE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600.
      character = 0x10000 + ((*character - 0xD800) << 10) + (*second - 0xDC00);
    } else if (character && *character >= 0xDC00 && *character < 0xE000) {
      return false;
    }
    if (character) text_ += EncodeUtf8(*character);
    return character.has_value();
  }

  // "u" and four digits.
  std::optional<char32_t> ReadCode() {
    uint16_t code = 0;
    if (!Skip('u') || end_ - at_ < 4) return {};
    // from_chars stops at the first character that is no hexadecimal digit, so the end pointer
    // proves that there were four.
    if (std::from_chars(at_, at_ + 4, code, 16).ptr != at_ + 4) return {};
    at_ += 4;
    return code;
  }

  const char* begin_;
  const char* at_;
  const char* end_;
  int depth_ = 0;
  size_t count_ = 0;  // of values and keys so far
  std::string text_;
  // The finished values and the keys of all open containers.
  std::vector<Json> values_;
  std::vector<std::string> keys_;
};

}  // namespace

std::optional<Json> ParseJson(std::string_view text, std::string* error) {
  JsonReader reader(WithoutByteOrderMark(text));
  std::optional<Json> tree = reader.Read();
  if (!tree && error) *error = reader.Fault();
  return tree;
}

}  // namespace engine
