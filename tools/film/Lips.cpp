// The sixteen positions of a mouth, and which sounds take them.
#include "tools/film/Lips.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <string_view>

namespace film {
namespace {

// These values are the row numbers of kFront, kSide and kTongue, so a new shape needs a row at the
// same place in all three. kShapes is their count and must stay last.
enum Shape { kRest, kM, kF, kTh, kT, kL, kS, kSh, kR, kK, kEe, kEh, kA, kAh, kOh, kOo, kShapes };

// clang-format off
constexpr FrontView kFront[kShapes] = {
    //    opening          its edges       lips    chin  teeth    bite  tongue      tip  cheeks
    {62, 272, 287, 288, 30, 30,  0,  0,  8, 12,  0, 294, 306, 0, 44, 30, 350,  0,   0,  0},  // rest
    {50, 281, 287, 288, 30, 30,  0,  0, 10, 12,  0, 294, 306, 0, 44, 30, 350,  0,   5,  2},  // m
    {58, 280, 267, 292, 36, 36,  6,  6,  9, 20,  3, 294, 306, 8, 44, 30, 350,  0,   0,  0},  // f
    {66, 280, 266, 320, 40, 40, 10, 22,  8, 12, 10, 290, 303, 0, 44, 30, 350, 40,   0,  0},  // th
    {64, 280, 266, 320, 40, 40, 10, 18,  8, 12,  8, 292, 310, 0, 56, 44, 284,  0,   0,  0},  // t
    {62, 280, 266, 346, 38, 38, 10, 34,  8, 12, 16, 292, 334, 0, 40, 18, 284,  0,   0,  0},  // l
    {72, 278, 268, 314, 48, 48,  8, 16,  8, 12,  3, 291, 295, 0, 44, 30, 350,  0,   5,  5},  // s
    {40, 290, 264, 318, 28, 28, 20, 20, 17, 18,  5, 291, 296, 0, 44, 30, 350,  0,  -7,  0},  // sh
    {36, 292, 272, 314, 22, 22, 14, 14, 15, 16,  7, 286, 312, 0, 44, 30, 350,  0,  -6,  0},  // r
    {62, 280, 266, 338, 38, 38, 10, 30,  8, 12, 13, 292, 335, 0, 50, 34, 305,  0,   0,  0},  // k
    {88, 270, 270, 316, 56, 56,  5, 26,  8, 12,  6, 292, 306, 0, 60, 48, 296,  0,   9,  9},  // ee
    {70, 278, 266, 342, 42, 42,  8, 32,  8, 12, 14, 292, 340, 0, 52, 38, 316,  0,   2,  2},  // eh
    {84, 272, 264, 364, 54, 54,  8, 50,  8, 12, 24, 292, 368, 0, 60, 46, 334,  0,   7,  5},  // a
    {72, 276, 262, 386, 44, 44, 10, 62,  8, 12, 32, 292, 390, 0, 54, 40, 350,  0,   0,  0},  // ah
    {44, 310, 266, 356, 28, 28, 26, 28, 14, 15, 20, 280, 360, 0, 40, 28, 334,  0,  -7, -2},  // oh
    {20, 294, 279, 309, 12, 12,  9,  9, 20, 20,  6, 270, 320, 0, 30, 20, 320,  0, -11, -2},  // oo
};

// The rows end before the last member, the tongue, which is zero here until Standing fills it from
// kTongue.
constexpr SideView kSide[kShapes] = {
    // jaw, teeth, corner, edges in front,  lips,   sag
    { 0, 299, 344, 273, 406, 284, 405, 285, 14, 15,  9,  9},  // rest
    { 0, 299, 358, 279, 399, 285, 399, 286, 12, 13,  4,  5},  // m
    { 4, 312, 366, 278, 408, 272, 393, 294, 14, 15, -2,  5},  // f
    {15, 315, 372, 280, 406, 276, 399, 311, 14, 15,  0,  6},  // th
    {14, 312, 374, 280, 406, 276, 399, 307, 14, 15,  0,  6},  // t
    {24, 324, 368, 280, 406, 276, 396, 323, 14, 15,  0, 11},  // l
    { 3, 299, 368, 278, 403, 276, 400, 308, 13, 14,  1,  7},  // s
    { 5, 299, 369, 285, 425, 276, 422, 303, 19, 20, -5, 14},  // sh
    {12, 310, 382, 288, 418, 279, 414, 306, 17, 18, -2,  6},  // r
    {21, 326, 362, 279, 406, 276, 397, 326, 14, 15,  1,  9},  // k
    { 9, 306, 334, 268, 401, 275, 397, 310, 13, 14,  6, 11},  // ee
    {25, 332, 350, 276, 405, 275, 395, 332, 14, 15,  3, 10},  // eh
    {31, 350, 332, 273, 403, 273, 391, 340, 14, 15,  4, 14},  // a
    {38, 366, 342, 278, 405, 273, 389, 352, 14, 15,  2, 14},  // ah
    {28, 342, 374, 297, 418, 275, 408, 332, 18, 19, -6, 10},  // oh
    {10, 312, 402, 291, 432, 282, 430, 299, 20, 21, -3,  3},  // oo
};

// The middle line of the tongue.
constexpr double kTongue[kShapes][10] = {
    {297, 351, 280, 317, 304, 289, 338, 287, 364, 296},  // rest
    {297, 351, 280, 317, 304, 289, 338, 287, 364, 296},  // m
    {297, 351, 280, 317, 304, 289, 338, 287, 364, 296},  // f
    {297, 355, 280, 320, 305, 296, 354, 296, 408, 305},  // th
    {297, 355, 280, 320, 304, 297, 337, 293, 358, 273},  // t
    {297, 361, 278, 330, 302, 314, 338, 309, 358, 273},  // l
    {297, 349, 278, 313, 302, 286, 336, 281, 362, 289},  // s
    {295, 349, 275, 312, 293, 281, 326, 274, 352, 287},  // sh
    {293, 353, 273, 318, 293, 298, 328, 301, 345, 275},  // r
    {297, 356, 273, 312, 289, 272, 328, 299, 361, 320},  // k
    {300, 351, 283, 312, 311, 276, 345, 276, 366, 301},  // ee
    {297, 361, 278, 330, 304, 305, 338, 305, 364, 320},  // eh
    {299, 378, 278, 346, 302, 318, 338, 322, 362, 344},  // a
    {299, 380, 275, 351, 292, 330, 326, 332, 354, 346},  // ah
    {293, 361, 269, 325, 287, 294, 323, 306, 352, 329},  // oh
    {293, 355, 269, 317, 287, 281, 323, 293, 354, 313},  // oo
};

// The phonemes are a list with a blank before and behind each, also at both ends. Of searches with
// these blanks, so "t" is not found in " th dh ".
struct Sound {
  std::string_view phonemes;
  Shape from, to;
  double share = 0;  // of the way from one to the other; a glide goes all of it
};
// Lies outside 0 to 1, so it can't be mistaken for a real share.
constexpr double kGlide = -1;
// Where both shapes are the same, the share has no effect. "ih" stands still halfway between kEe
// and kEh: half widths of 88 and 70 give 79.
constexpr Sound kSounds[] = {
    {" m b p ",       kM,  kM},          {" iy y ",    kEe, kEe},
    {" f v ",         kF,  kF},          {" ih ",      kEe, kEh, 0.5},
    {" th dh ",       kTh, kTh},         {" eh ah ax ", kEh, kEh},
    {" t d n ",       kT,  kT},          {" ae ",      kA,  kA},
    {" l ",           kL,  kL},          {" aa ",      kAh, kAh},
    {" s z ",         kS,  kS},          {" ao ",      kOh, kOh},
    {" sh zh ch jh ", kSh, kSh},         {" uw w ",    kOo, kOo},
    {" r er ",        kR,  kR},          {" uh ",      kOo, kEh, 0.5},
    {" k g ng ",   kK,  kK},
    {" ey ", kEh, kEe, kGlide},  {" ay ", kAh, kEe, kGlide},  {" oy ", kOh, kEe, kGlide},
    {" aw ", kAh, kOo, kGlide},  {" ow ", kOh, kOo, kGlide},
};
// clang-format on

// All members of a view are numbers.
template <class View>
View Between(const View& from, const View& to, double share) {
  // The view is taken as a plain row of doubles, the tongue's points included, so a new member is
  // blended without a change here. It must be a double, though: the bits of another type would be
  // read as part of one.
  auto numbers = std::bit_cast<std::array<double, sizeof(View) / sizeof(double)>>(from);
  const auto others = std::bit_cast<decltype(numbers)>(to);
  // A share of 0 gives exactly `from` and 1 exactly `to`; one outside that range would overshoot
  // the shapes.
  for (size_t i = 0; i < numbers.size(); ++i) numbers[i] = std::lerp(numbers[i], others[i], share);
  return std::bit_cast<View>(numbers);
}

// Gathers a shape's rows from the three tables. The tongue's ten numbers are five points, each x
// before y, from the root to the tip.
Lips Standing(Shape shape) {
  Lips lips{kFront[shape], kSide[shape]};
  std::ranges::copy(kTongue[shape], lips.side.tongue[0]);
  return lips;
}

}  // namespace

// The first entry that lists the phoneme decides. An unknown or empty phoneme matches none and
// gets the mouth at rest.
Lips Lips::Of(const std::string& phoneme, double share) {
  for (const Sound& sound : kSounds) {
    if (sound.phonemes.find(' ' + phoneme + ' ') == std::string_view::npos) continue;
    // Only a glide follows the time that has passed. A quarter into "ay", the half width is 76, on
    // the way from 72 to 88; "ih" ignores the argument and keeps its 0.5.
    return Standing(sound.from)
        .Towards(Standing(sound.to), sound.share == kGlide ? share : sound.share);
  }
  return Standing(kRest);
}

Lips Lips::Silent() { return Standing(kRest); }

// Both views move by the same share, so front and side show the same moment. The result is a new
// mouth, and neither of the two is changed.
Lips Lips::Towards(const Lips& other, double share) const {
  return {Between(front, other.front, share), Between(side, other.side, share)};
}

}  // namespace film
