/*
 * Names the picker's scene and hooks into three stages of its life: before loading, once loaded
 * and on unloading.
 */
#pragma once

#include "nimbra/framework/AppScene.h"

namespace nimbra {

// The developers' lesson picker.
class SelectLessonsScene : public AppSceneOf<SelectLessonsScene> {
 public:
  SelectLessonsScene() : AppSceneOf("SelectLessons") {}

 private:
  void PreLoad() override;
  void Loaded() override;
  void Unload() override;
};

}  // namespace nimbra
