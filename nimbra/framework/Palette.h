// The colours that lessons and games share.
#pragma once

#include "engine/core/Math.h"

namespace nimbra::COLOR_CONST {

inline constexpr auto Purple = engine::Color::FromBytes(0x9C, 0x7C, 0xE0);
inline constexpr auto Yellow = engine::Color::FromBytes(0xFB, 0xC4, 0x28);
inline constexpr auto Blue = engine::Color::FromBytes(0x0A, 0xCC, 0xCE);
inline constexpr auto Grey = engine::Color::FromBytes(0x54, 0x5F, 0x6C);
inline constexpr auto Pink = engine::Color::FromBytes(0xFF, 0x86, 0x94);
inline constexpr auto Brown = engine::Color::FromBytes(0xDC, 0xD2, 0xC0);
inline constexpr auto Transparent = engine::kWhite.WithAlpha(0);
inline constexpr auto ReadingConver = engine::Color::FromBytes(0xA7, 0xA7, 0xA7);
inline constexpr auto ReadingPage = engine::Color::FromBytes(0xD9, 0xD9, 0xD9);

}  // namespace nimbra::COLOR_CONST

// For the colour tags of rich text.
namespace nimbra::COLOR_CONST_STRING {

inline constexpr char Purple[] = "9C7CE0";
inline constexpr char Yellow[] = "FBC428";
inline constexpr char Blue[] = "00ACFF";  // a sky blue, where the colour above is turquoise
inline constexpr char Grey[] = "545F6C";
inline constexpr char Pink[] = "FF8694";
inline constexpr char Brown[] = "DCD2C0";

}  // namespace nimbra::COLOR_CONST_STRING
