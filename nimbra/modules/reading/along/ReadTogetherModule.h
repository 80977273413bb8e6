#pragma once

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

  Ref<SceneObject> Readers;  // that both read now
  Ref<SkeletonView> Friend;  // who reads along
  Ref<SceneObject> Hearts;   // for a page that they have read
};

}  // namespace nimbra
