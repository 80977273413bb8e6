/*
 * Converts between UTF-8 and Java's UTF-16 by way of whole characters, splitting those beyond 16
 * bits into pairs and joining them again.
 */
#include "android/jni/JavaText.h"

#include <vector>

#include "engine/io/Format.h"

namespace android {
namespace {

// A character beyond 16 bits is written as two units of 10 bits each.
constexpr char32_t kFirstPaired = 0x10000;
constexpr jchar kHigh = 0xD800, kLow = 0xDC00, kTenBits = 0x3FF;
constexpr char32_t kReplacement = 0xFFFD;

bool Is(jchar half, jchar unit) { return (unit & ~kTenBits) == half; }

}  // namespace

jstring ToJava(JNIEnv& java, const std::string& text) {
  std::u16string units;
  for (const char32_t character : engine::DecodeUtf8(text)) {
    // U+1F600 less 0x10000 is 0xF600: its upper bits 0x3D give 0xD83D, its lower ten 0x200 give
    // 0xDE00. The low half needs no subtraction, as 0x10000 has none of those bits.
    if (character >= kFirstPaired) units += kHigh | ((character - kFirstPaired) >> 10);
    units += character < kFirstPaired ? character : kLow | (character & kTenBits);
  }
  return java.NewString(reinterpret_cast<const jchar*>(units.data()), units.size());
}

std::string FromJava(JNIEnv& java, jstring text) {
  if (!text) return {};
  std::vector<jchar> units(java.GetStringLength(text));
  java.GetStringRegion(text, 0, units.size(), units.data());

  std::u32string characters;
  for (size_t i = 0; i < units.size(); ++i) {
    const jchar unit = units[i];
    if (Is(kHigh, unit) && i + 1 < units.size() && Is(kLow, units[i + 1])) {
      characters += kFirstPaired + ((unit & kTenBits) << 10 | (units[++i] & kTenBits));
    } else {
      // A half without its partner, such as a high one at the very end, is no character and has no
      // UTF-8 form.
      characters += Is(kHigh, unit) || Is(kLow, unit) ? kReplacement : unit;
    }
  }
  return engine::EncodeUtf8(characters);
}

}  // namespace android
