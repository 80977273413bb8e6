/*
 * Loads the next scene while a bar fills and a small animation moves along with it.
 */
#include "nimbra/playground/names/DownLoading.h"

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/screen/Scenes.h"
#include "nimbra/framework/Curtain.h"

namespace nimbra {

void DownLoading::Describe(Fields& fields) {
  fields("ScenceName", ScenceName)("Progress", Progress)("AnimRec", AnimRec)("Anim", Anim);
}

void DownLoading::StartLoad() {
  DissolveScreen();
  object->SetActive(true);
  StartRoutine(Load());
}

Routine DownLoading::Load() {
  // The travel is the bar's width less the figure's: 600 and 100 give 500, so at half the load it
  // has moved 250 along y.
  const float wight = Progress->object->Size().x - AnimRec->Size().x;
  const Vec3 pos1 = AnimRec->LocalPosition(), pos2(pos1.x, pos1.y + wight, 0);
  const SceneLoad load = Service<Scenes>().Load(ScenceName);
  for (size_t index = 1; load.Progress() <= 0.995f; ++index, co_await NextFrame()) {
    Progress->fillAmount = load.Progress();
    // Exactly one picture is active: with four of them, index 5 shows number 1. The index advances
    // once a frame.
    for (size_t frame = 0; frame < Anim.size(); ++frame)
      Anim[frame]->SetActive(frame == index % Anim.size());
    AnimRec->SetLocalPosition(Lerp(pos1, pos2, load.Progress()));
    // The next scene is bare, and stays in sight until the host takes over.
    if (load.Progress() > 0) Curtain::Current().HoldPicture();
  }
}

}  // namespace nimbra
