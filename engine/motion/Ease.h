#pragma once

#include <optional>
#include <string_view>

namespace engine {

struct FieldContext;

enum class Ease {
  Default,  // whatever `SetDefaultEase` has chosen
  Linear,
  Smooth,  // 3u² - 2u³
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  OutExpo,
  InBack,
  OutBack,
  InOutBack,
  OutElastic,
  OutBounce,
  Hold,  // stays at the start until the end
};

// How far a movement is after `share` of its time: 0 at 0 and 1 at 1, but it may swing beyond.
float Eased(Ease ease, float share);

// The easing of every later tween that names none; `OutExpo` at first.
Ease DefaultEase();
void SetDefaultEase(Ease ease);

// In files the names start in lower case: "inOutSine".
std::optional<Ease> EaseNamed(std::string_view name);
void ReadField(Ease& value, std::string_view text, const FieldContext&);

}  // namespace engine
