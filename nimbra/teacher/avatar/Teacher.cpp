/*
 * Sets up a loaded teacher's camera and hair, then drives her during the lesson. A reaction
 * reaches face and voice through the lesson's callback or, without one, the face driver, and the
 * body through `Avatar`. Hiding has two steps: the camera is first moved far aside and later
 * switched off by `HideEffectCompleted`. `Initialize` needs the camera and the head bone to be set
 * before it, and leaves out the part for which one is missing.
 */
#include "nimbra/teacher/avatar/Teacher.h"

#include "engine/draw/Camera.h"
#include "engine/model/Colliders.h"
#include "engine/model/SpringBone.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/teacher/avatar/ZuvoAvatar.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"

namespace nimbra {
namespace {

constexpr Vec4 kViewport{0.75f, 0.5f, 1, 1};  // cut off to the upper half of the right quarter
constexpr Color kBackground{1, 0.9137255f, 0.7176471f};
constexpr float kFarAway = 10000;

// The ball that keeps her hair out of her head, from the head bone.
constexpr float kSkullRadius = 0.1f;
constexpr Vec3 kCorvanSkull{0.0002f, 0.0637f, -0.0159f};
constexpr Vec3 kTessilySkull{0.002f, 0.074f, -0.029f};

}  // namespace

void Teacher::Initialize(TEACHER_MODE mode) {
  // Set before the hair is loosened, since the place of the skull's ball depends on it.
  TeacherMode = mode;
  if (MainCamera) {
    MainCamera->viewport = kViewport;
    MainCamera->background = kBackground;
  }
  if (HeadBoneTransform) LoosenHair();
}

void Teacher::LoosenHair() {
  // Listed before the collider is made: its object becomes a child of the head bone too, and would
  // otherwise get a spring like a lock of hair.
  const std::vector<SceneObject*> locks = HeadBoneTransform->Children();
  SphereCollider* skull = SceneObject::Make("collider", HeadBoneTransform)->Add<SphereCollider>();
  skull->radius = kSkullRadius;
  skull->object->SetLocalPosition(TeacherMode == TEACHER_MODE::Corvan ? kCorvanSkull
                                                                      : kTessilySkull);
  for (SceneObject* lock : locks) {
    // A spring that the lock already has is kept, but takes on these settings.
    SpringBone& spring = *lock->GetOrAdd<SpringBone>();
    spring.colliders = {skull};
    spring.updateRate = 30;
    spring.damping = 0.5f;
    spring.elasticity = 0.6f;
    spring.stiffness = 0.5f;
  }
}

void Teacher::PlayAnimoji(const Proto::BrainConfig_Animoji& animoji) {
  Print("----PlayAnimoji:{0}", JsonTool::ToString(animoji));
  // A turn that ends at once may take the reaction's record with it.
  const std::string animation = animoji.animation();
  if (PlayTeacherBlend) {
    PlayTeacherBlend(animoji.jsonurl(), animoji.voiceurl());
  } else {
    TeacherBlendShapes->PlayBlendByUrl(animoji.jsonurl(), animoji.voiceurl());
  }
  if (!animation.empty()) PlayAnimation(animation);
}

void Teacher::PlayAnimation(const std::string& anim) {
  Print("----PlayAnimation:{0}", anim);
  // An empty name leaves the body with what it is playing.
  if (!anim.empty()) Avatar->Play(anim, false);
}

float Teacher::GetAnimojiTime() const {
  // Gives 0 while no face driver is set.
  return TeacherBlendShapes ? TeacherBlendShapes->GetAnimojiTime() : 0;
}

void Teacher::ShowEffect(float) { MoveCameraTo(0); }
void Teacher::HideEffect(float) { MoveCameraTo(kFarAway); }

void Teacher::ShowEffectCompleted() { Print("ShowEffectCompleted"); }

void Teacher::HideEffectCompleted() {
  Print("HideEffectCompleted");
  if (MainCamera) MainCamera->SetEnabled(false);
}

void Teacher::MoveCameraTo(float x) {
  if (!MainCamera) return;
  // Just x changes, so the height and distance that the camera had are kept.
  const Vec3 place = MainCamera->object->LocalPosition();
  MainCamera->object->SetLocalPosition({x, place.y, place.z});
}

}  // namespace nimbra
