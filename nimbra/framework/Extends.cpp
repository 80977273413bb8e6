/*
 * Gathers free helpers for scene objects, model animation, fitting sizes, text, JSON and random
 * choice. They keep no state between calls, and most stand alone; the two `Play` routines are a
 * pair, in which the one that takes a name finds the clip and leaves the playing to the other.
 */
#include "nimbra/framework/Extends.h"

#include <algorithm>
#include <limits>
#include <numeric>

#include "engine/io/Format.h"
#include "engine/model/ModelAnimation.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Typewritten.h"

namespace nimbra {

void ActiveSelfObject(Component* component, bool active) { component->object->SetActive(active); }

void ResetTRS(SceneObject* object) {
  object->SetLocalPosition(Vec3(0));
  object->SetLocalEuler(Vec3(0));
  object->SetLocalScale(1);
}

void Shift(SceneObject* object, Vec3 offset) {
  object->SetLocalPosition(object->LocalPosition() + offset);
}

void SetLayer(SceneObject* object, int layer) {
  object->layer = layer;
  // Skips hidden children together with everything below them; `SetLayerRecursively` makes no such
  // check.
  for (SceneObject* child : object->Children())
    if (child->IsActive()) SetLayer(child, layer);
}

void SetLayerRecursively(SceneObject* object, int layer) {
  for (SceneObject* each : object->Subtree()) each->layer = layer;
}

void SetWord(Component* button, const std::string& word) {
  if (Text* label = FindChild<Text>(button->object, "Text")) label->SetText(word);
}

// Gives back the delay even when there is nothing to call, so a caller can add up times either
// way.
float DelayCall(Component* owner, std::function<void()> call, float delay) {
  if (call) owner->DelayReal(delay, std::move(call));
  return delay;
}

ModelAnimation::Clip ClipOf(const SceneObject* carrier) {
  const ModelAnimation* animation = carrier ? carrier->Get<ModelAnimation>() : nullptr;
  return animation ? animation->clip : nullptr;
}

Routine Play(Ref<ModelAnimation> animation, std::string clipName, bool useTimeScale) {
  const ModelAnimation::Clip clip = animation ? animation->Find(clipName) : nullptr;
  // An unknown clip ends the routine at once. Only the animation's own default clip can loop;
  // others play once.
  if (clip)
    co_await Play(animation, clip, useTimeScale, animation->loops && clip == animation->clip);
}

// Works in two ways. With `useTimeScale` the engine plays the clip and the routine merely waits;
// without it the routine moves the clip itself by real time, frame by frame.
Routine Play(Ref<ModelAnimation> animation, std::shared_ptr<const ModelClip> clip,
             bool useTimeScale, bool loops) {
  animation->CrossFade(clip, useTimeScale && animation->IsPlaying() ? 0.3f : 0, loops);
  if (useTimeScale) {
    // Ends 0.2 seconds early, while the clip is still running, so a following one can fade in from
    // it. A clip of 1 second is waited for 0.8 seconds, one of 0.1 not at all.
    co_await Seconds(std::max(clip->length - 0.2f, 0.0f));
    co_return;
  }

  float progress = 0;
  // Checked anew each frame, because the animation may be destroyed or given another clip during
  // the wait. With `loops` those are the only ways out.
  for (bool playing = true; playing && animation && animation->Current() == clip;) {
    animation->Seek(progress);
    progress += Now().realDelta;
    if (progress >= clip->length) {
      // Shows the exact last pose, as the step usually overshoots the end.
      animation->Seek(clip->length);
      progress = 0;
      playing = loops;
    }
    co_await EndOfFrame();
  }
}

std::pair<Vec3, Vec3> GetRangPoints(SceneObject* parent, SceneObject* drag, float scale) {
  // Half the room left over, so that the dragged object stays inside its parent: widths of 1000
  // and 200 at scale 1 give 400, hence points at -400 and 400 from the middle.
  const Vec3 reach((parent->Size() - drag->Size() * scale) / 2.0f, 0);
  return {parent->ToWorld(-reach), parent->ToWorld(reach)};
}

// The tighter side decides: 200 by 100 in a room of 100 by 100 gives 0.5. Neither side of `size`
// may be 0.
float ScaleToFit(Vec2 size, Vec2 room) { return std::min(room.x / size.x, room.y / size.y); }

float GetBestFitScale(SceneObject* parent, SceneObject* fit, Vec2 range) {
  const Vec2 room = range * parent->LocalScale().x * parent->Size();
  // The present scale is counted in, so the result is a factor on top of it, not a new scale. The
  // x scale stands for both axes.
  const Vec2 need = fit->LocalScale().x * fit->Size();
  if (need.x == 0 || need.y == 0) return 1;
  return ScaleToFit(need, room);
}

std::string DealStringSymbol(std::string_view sentence) {
  std::u32string kept;
  for (const char32_t character : DecodeUtf8(Typewritten(std::string(sentence)))) {
    if (IsWordCharacter(character) || std::u32string_view(U"'(-)").find(character) != kept.npos) {
      kept += character;
    } else {
      // A space rather than nothing, so that "one,two" becomes two words and not one.
      kept += ' ';
    }
  }
  // A dash between two words is no word.
  std::vector<std::string> words = Split(EncodeUtf8(kept), ' ');
  // Also removes the empty words that neighbouring spaces leave: "one, two - three" becomes "one
  // two three".
  std::erase_if(words, [](const std::string& word) {
    return std::ranges::none_of(DecodeUtf8(word), IsWordCharacter);
  });
  return Join(words, " ");
}

const Json& TryGet(const Json& json, std::initializer_list<std::string_view> keys) {
  // Static because a reference is returned, which must stay valid after the call.
  static const Json kNone;
  for (const std::string_view key : keys)
    if (Has(json, key)) return Member(json, key);
  return kNone;
}

std::vector<int> Indexes(int count) {
  std::vector<int> indexes(count);
  std::iota(indexes.begin(), indexes.end(), 0);
  return indexes;
}

int RandomIndexByWeight(std::span<const int> weights) {
  int64_t total = 0;
  for (const int weight : weights) total += weight;
  // Summed in 64 bits and then clamped, so that large weights cannot overflow the int range.
  const int drawn = RandomInt(0, std::clamp<int64_t>(total, 0, std::numeric_limits<int>::max()));

  int64_t before = 0;
  // Each index owns a stretch as long as its weight: with weights 1 and 3, a drawn 0 picks index
  // 0, and 1 to 3 pick index 1. A weight of 0 is never picked here.
  for (size_t i = 0; i < weights.size(); before += weights[i++])
    if (before <= drawn && drawn < before + weights[i]) return i;
  // Reached when no stretch matches, as with no weights or only zeros. For an empty list 0 is no
  // valid index, so callers have to check that first.
  return 0;
}

}  // namespace nimbra
