#include "engine/draw/Afterimage.h"

#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/gl/GlContext.h"
#include "engine/draw/gl/Renderer.h"

namespace engine {
namespace {

constexpr float kSeconds = 0.3f;
constexpr float kMostInAFrame = 0.05f;  // a slow one doesn't swallow it
constexpr float kArrival = 0.4f;        // of that time; until then the picture hides it whole
constexpr int kOverAll = 10'000;        // the sort order of a picture of the whole screen

// Null where nobody has seen anything yet.
Renderer* WhoShowsStage() {
  if (!Service<GlContext>().IsOpen()) return nullptr;
  Renderer& renderer = Service<GlContext>().GetRenderer();
  return renderer.ShowsStage() ? &renderer : nullptr;
}

// They are in a new picture. Without a part: all.
void EndAfterimages(const SceneObject* part) {
  for (const Afterimage* image : Afterimage::All(Service<Afterimage::All>()))
    if (!part || image->IsOf(*part)) image->object->Destroy();
}

}  // namespace

void Dissolve(SceneObject* part) {
  Renderer* renderer = part ? WhoShowsStage() : nullptr;
  if (!renderer || (part->Parent() && !part->Parent()->IsShown())) return;
  const Renderer::Part seen = renderer->TakePart(*part);
  EndAfterimages(part);
  SceneObject::Make("Afterimage")->Add<Afterimage>()->Replace(*part, seen.picture, seen.pixels);
}

void DissolveScreen() {
  Renderer* renderer = WhoShowsStage();
  const auto isNew = [](const Afterimage* image) { return image->CoversScreenSince(Now().frame); };
  // Nobody sees what one frame shows between two changes.
  if (!renderer || std::ranges::any_of(Service<Afterimage::All>(), isNew)) return;
  const auto picture = renderer->TakeSmallScreen();
  EndAfterimages(nullptr);
  SceneObject::Make("Afterimage")->Add<Afterimage>()->CoverScreen(picture);
}

void Afterimage::Replace(SceneObject& part, std::shared_ptr<Texture> picture, const Rect& pixels) {
  part_ = &part;
  parent_ = part.Parent();
  hasParent_ = parent_ && parent_->FindAbove<Canvas>();
  if (hasParent_) {
    const std::vector<SceneObject*> siblings = parent_->Children();
    followers_.assign(siblings.begin() + part.SiblingIndex() + 1, siblings.end());
  } else if (const Canvas* sheet = part.Get<Canvas>()) {
    Canvas* own = object->Add<Canvas>();
    own->sortOrder = sheet->sortOrder;
    own->SetCamera(sheet->GetCamera());
  }
  if (!picture) return;

  const SceneObject& space = hasParent_ ? *parent_ : *object;
  const View view = ViewOf(part);
  const auto low = view.ScreenToPlane(space, pixels.min),
             high = view.ScreenToPlane(space, pixels.max);
  const Vec3 scale = space.WorldScale();
  if (!low || !high || scale.x == 0 || scale.y == 0) return;
  SceneObject& laid = Lay(std::move(picture));
  laid.SetLocalPosition(space.ToLocal((*low + *high) / 2.0f));
  laid.SetLocalRotation(glm::conjugate(space.Rotation()));
  laid.SetLocalScale({1 / scale.x, 1 / scale.y, 1});
  laid.SetSize(*high - *low);
}

void Afterimage::CoverScreen(std::shared_ptr<Texture> picture) {
  coversScreenSince_ = Now().frame;
  object->persistent = true;  // the next scene, too
  object->Add<Canvas>()->sortOrder = kOverAll;
  SceneObject& laid = Lay(std::move(picture));
  laid.SetAnchors({0, 0}, {1, 1});
  laid.SetOffsets({0, 0}, {0, 0});
}

SceneObject& Afterimage::Lay(std::shared_ptr<Texture> picture) {
  picture_ = SceneObject::Make("Afterimage", object);
  RawImage* image = picture_->Add<RawImage>();
  image->texture = std::move(picture);
  image->raycast = false;
  return *picture_;
}

bool Afterimage::IsWithin(const SceneObject& ancestor) const {
  return IsOf(ancestor) || (parent_ && parent_->IsWithin(&ancestor));
}

bool Afterimage::LiesBefore(const SceneObject* next, const SceneObject& parent) const {
  if (!hasParent_ || parent_ != &parent) return false;
  const auto stays = [&](const ListedRef<SceneObject>& one) {
    return one && one->Parent() == &parent;
  };
  const auto first = std::ranges::find_if(followers_, stays);
  return next == (first == followers_.end() ? nullptr : first->Get());
}

float Afterimage::Arrival() const { return std::min(progress_ / kArrival, 1.0f); }

// What only the graphics card holds may be lost while the app is away, and a screen of another
// shape puts everything elsewhere.
void Afterimage::OnEnable() {
  Service<All>().push_back(this);
  Stage::Current().backgroundChanged.Add(this, [this](bool) { object->Destroy(); });
  Stage::Current().screenResized.Add(this, [this] { object->Destroy(); });
}

void Afterimage::OnDisable() { std::erase(Service<All>(), this); }

void Afterimage::OnUpdate() {
  progress_ += std::min(Now().realDelta, kMostInAFrame) / kSeconds;
  if (progress_ >= 1) return object->Destroy();
  // Two that are half seen would let the ground shine through a board that stays. A new screen is
  // there at once, and begins to show in the frame after the tap.
  const float whole = coversScreenSince_ < 0 ? kArrival : 0;
  if (picture_) picture_->Get<RawImage>()->SetAlpha(std::min((1 - progress_) / (1 - whole), 1.0f));
}

}  // namespace engine
