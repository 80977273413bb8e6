/*
 * Recolours a mesh's vertices by where they lie along one axis. `ModifyMesh` turns each position
 * into a time, `Evaluate` looks up colour and alpha at that time in two separate key lists, and
 * `BlendColor` joins the result with the vertex's own colour.
 */
#include "nimbra/widgets/decorations/Gradient.h"

#include "engine/core/Fields.h"

namespace nimbra {

template <class T>
void ReadField(ColorGradient::Key<T>& key, std::string_view text, const FieldContext& context) {
  const std::vector<std::string_view> halves = SplitList(text, ':');
  if (halves.size() != 2) throw std::runtime_error("wants keys like \"time: value\"");
  engine::ReadField(key.time, halves[0], context);
  engine::ReadField(key.value, halves[1], context);
}

namespace {

template <class T>
T ValueAt(const std::vector<ColorGradient::Key<T>>& keys, float time, T withoutKeys) {
  if (keys.empty()) return withoutKeys;
  // The first key strictly later than `time`. With keys in rising order the one before it is not
  // later than `time`, so the divisor below is above 0. Keys at 0.2 and 0.6 give time 0.3 a share
  // of 0.1 / 0.4 = 0.25.
  const auto next = std::ranges::find_if(keys, [time](const auto& key) { return key.time > time; });
  if (next == keys.begin()) return next->value;
  const auto& before = next[-1];
  if (next == keys.end()) return before.value;
  return Lerp(before.value, next->value, (time - before.time) / (next->time - before.time));
}

}  // namespace

Color ColorGradient::Evaluate(float time) const {
  return ValueAt(colorKeys, time, kWhite).WithAlpha(ValueAt(alphaKeys, time, 1.0f));
}

void Gradient::Describe(Fields& fields) {
  fields.Choice("GradientType", GradientType, {"Horizontal", "Vertical"});
  fields.Choice("BlendMode", BlendMode, {"Override", "Add", "Multiply"});
  fields("Offset", Offset);
  fields("colors", EffectGradient.colorKeys)("alphas", EffectGradient.alphaKeys);
}

void Gradient::ModifyMesh(Mesh& mesh) const {
  const bool knownType = GradientType == Type::Horizontal || GradientType == Type::Vertical;
  if (!IsLive() || mesh.vertices.empty() || !knownType) return;
  // The enum's value is the axis: 0 reads x, 1 reads y.
  const auto along = [this](const Vertex& vertex) { return vertex.position[int(GradientType)]; };
  const auto [first, last] = std::ranges::minmax(mesh.vertices, {}, along);
  const float extent = along(last) - along(first);
  for (Vertex& vertex : mesh.vertices) {
    // From 10 to 50, a vertex at 30 with an offset of 0.1 gets 20 / 40 - 0.1 = 0.4. Without any
    // extent the division is skipped and the time is 0.
    const float time = extent > 0 ? (along(vertex) - along(first)) / extent - Offset : 0;
    const auto [r, g, b, a] = BlendColor(vertex.color, EffectGradient.Evaluate(time));
    // `Add` can pass 1: 0.8 + 0.5 is cut to 1.
    vertex.color = {Clamp01(r), Clamp01(g), Clamp01(b), Clamp01(a)};
  }
}

Color Gradient::BlendColor(Color own, Color gradient) const {
  if (BlendMode == Blend::Add) return own + gradient;
  return BlendMode == Blend::Multiply ? own * gradient : gradient;
}

}  // namespace nimbra
