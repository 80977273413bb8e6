#pragma once

#include <memory>

#include "engine/draw/CanvasGroup.h"
#include "engine/draw/RawImage.h"
#include "nimbra/Engine.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// A picture that falls towards a drum. When it is done it hides, and can be used again.
class DrumCardItem final : public Component {
 public:
  const Lecture::Word* word = nullptr;

  // `finishMove` hears whether it was hit.
  void InitItem(float alltime, std::shared_ptr<Texture> cardTexture, Vec3 start, Vec3 end,
                Callback<bool> finishMove) {
    clickFinishMove = false;
    object->SetActive(true);
    object->FindBelow<RawImage>()->texture = std::move(cardTexture);
    StartRoutine(ItemMove(alltime, start, end, std::move(finishMove)));
  }
  void ClickStopMove() { clickFinishMove = true; }

 private:
  Routine ItemMove(float seconds, Vec3 start, Vec3 end, Callback<bool> finishMove) {
    const auto fade = [this](float share) {
      object->Get<CanvasGroup>()->alpha = 1 - share;
      object->SetLocalScale(1 + share / 2);
    };
    fade(0);
    for (float time = 0; time <= seconds && !clickFinishMove; time += Now().delta) {
      object->SetLocalPosition(Lerp(start, end, time / seconds));
      co_await NextFrame();
    }
    if (clickFinishMove) co_await Over(0.2f, fade);
    finishMove(clickFinishMove);
    object->SetActive(false);
  }

  bool clickFinishMove = false;
};

}  // namespace nimbra
