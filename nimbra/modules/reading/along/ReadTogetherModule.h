#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/modules/reading/along/ReadAlongModule.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// The teacher reads each page slowly, and the child reads with her.
class ReadTogetherModule final : public ReadAlongModule {
 public:
  ReadTogetherModule() : ReadAlongModule("MonsterSound/ReadTogether") {}
  void Describe(Fields& fields) override;

  // Has the child's reading along scored. The story asks for none; a screen may.
  void BeginRecord();
  void StopRecord();

 private:
  void OnInit() override;
  Routine Story() override;
  Routine ReadPage() override;
  Routine LeavePage() override;
  void OnRequestReturn(float score) override;
  void ShowReaders(bool reading);

  Decoration<SceneObject> Readers;  // that both read now
  Decoration<SkeletonView> Friend;  // who reads along
  Decoration<SceneObject> Hearts;   // for a page that they have read
};

}  // namespace nimbra
