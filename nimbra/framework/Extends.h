// Small operations that the whole system shares.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Random.h"
#include "engine/io/Json.h"
#include "nimbra/Engine.h"

namespace engine {
class ModelAnimation;
struct ModelClip;
}  // namespace engine

namespace nimbra {

// --- Objects ---

void ActiveSelfObject(Component* component, bool active);
void ResetTRS(SceneObject* object);
void Shift(SceneObject* object, Vec3 offset);              // in its parent's units
void SetLayer(SceneObject* object, int layer);             // it and what is active below it
void SetLayerRecursively(SceneObject* object, int layer);  // hidden objects too
void SetWord(Component* button, const std::string& word);  // on its child "Text", if it has one

template <class T>
T* TryToCreate(SceneObject* object) {
  return object->GetOrAdd<T>();
}

// The T of the first object of that name, at or below `object`.
template <class T>
Found<T> FindChild(SceneObject* object, std::string_view name) {
  const auto found = object->Find(name);
  return found ? found->Get<T>() : nullptr;
}

// Calls after so many real seconds, unless `owner` goes first. Gives the delay back.
float DelayCall(Component* owner, std::function<void()> call, float delay);

// Plays a model's clip; a missing one ends at once. With the time scale it fades over from what
// plays and ends 0.2 s early, so that the next clip can do the same. Without, it moves in a pause
// too, and a clip that loops never ends.
Routine Play(Ref<ModelAnimation> animation, std::string clipName, bool useTimeScale);
Routine Play(Ref<ModelAnimation> animation, std::shared_ptr<const ModelClip> clip,
             bool useTimeScale, bool loops);
// The clip that a bundle's object carries; null without the object or the clip.
std::shared_ptr<const ModelClip> ClipOf(const SceneObject* carrier);

// --- Rectangles ---

// How far the centre of `drag` may go inside `parent`: lower left and upper right, in the world.
std::pair<Vec3, Vec3> GetRangPoints(SceneObject* parent, SceneObject* drag, float scale = 1);
// The scale at which something of that size just fits into the room.
float ScaleToFit(Vec2 size, Vec2 room);
// The scale at which `fit` fills the share `range` of `parent`'s width or height.
float GetBestFitScale(SceneObject* parent, SceneObject* fit, Vec2 range);
// How many places the item at `index` lies to the right of the middle of a row of `count`.
inline float FromMiddle(int index, int count) { return index - (count - 1) / 2.0f; }

// --- Texts ---

// Only the words of a sentence, one space apart; apostrophes, hyphens and parentheses stay.
std::string DealStringSymbol(std::string_view sentence);

// --- JSON trees ---

// The value of the first of these keys that the object has, also when that value is null.
const Json& TryGet(const Json& json, std::initializer_list<std::string_view> keys);
inline int AsInt(const Json& json) { return IntOf(json); }

// --- Lists ---

std::vector<int> Indexes(int count);  // 0, 1, 2 …

template <class T>
[[nodiscard]] std::vector<T> AtMost(size_t count, std::vector<T> items) {
  if (items.size() > count) items.resize(count);
  return items;
}

// --- Chance ---

template <class T>
[[nodiscard]] std::vector<T> Shuffle(std::vector<T> items) {
  ShuffleInPlace(items);
  return items;
}

// Leaves out `except`, unless it is the only item.
template <class T>
[[nodiscard]] std::vector<T> Shuffle(std::vector<T> items, const std::type_identity_t<T>& except) {
  ShuffleInPlace(items);
  if (items.size() >= 2) std::erase(items, except);
  return items;
}

// No item stays in its place, unless it is the only one: they all move on in one round.
template <class T>
[[nodiscard]] std::vector<T> Derange(std::vector<T> items) {
  for (int i = std::ssize(items) - 1; i > 0; --i) std::swap(items[i], items[RandomInt(0, i)]);
  return items;
}

// Of no items: the empty value.
template <class List>
typename List::value_type RandomItem(const List& items) {
  const int count = static_cast<int>(items.size());
  if (count == 0) return {};
  return items[count == 1 ? 0 : RandomInt(0, count)];
}

// A position drawn by weight; the first one when no weight counts.
int RandomIndexByWeight(std::span<const int> weights);

template <class List>
typename List::value_type RandomItem(const List& items, const std::vector<int>& weights) {
  const size_t count = items.size();
  if (count != weights.size() || count < 2) return RandomItem(items);
  return items[RandomIndexByWeight(weights)];
}

template <class T>
struct RateItem {
  T Value;
  int Rate;
};

template <class T>
T RandomByRate(const std::vector<RateItem<T>>& items) {
  if (items.empty()) return {};
  std::vector<int> weights;
  for (const RateItem<T>& item : items) weights.push_back(item.Rate);
  return items[RandomIndexByWeight(weights)].Value;
}

}  // namespace nimbra
