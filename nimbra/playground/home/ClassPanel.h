#pragma once

#include <memory>
#include <vector>

#include "engine/media/CameraDevice.h"
#include "nimbra/Engine.h"

namespace engine {
class RawImage;
class Text;
}  // namespace engine

namespace nimbra {

// The reading exam: the child reads a small book aloud, and one poor page ends it.
class ClassPanel final : public Component {
 public:
  void Describe(Fields& fields) override;

  void StartExam();
  void ClosePanel();

 private:
  void OnEnable() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisable() override;

  void PutAway(SceneObject& page);
  void StartRead();
  void OnRequestReturn(float score);
  void NextPage();
  void FailExam();
  void PassExam();
  void ShowCloseButton() { CloseButton->SetActive(true); }

  Ref<RawImage> camRawImage;
  Ref<SceneObject> CoverObject, PassPanel, FailPanel, CloseButton;
  Refs<SceneObject> PageObject;
  Ref<Text> TempTimeText;

  std::unique_ptr<CameraFeed> webcamTexture;
  size_t _currentPage = 0;
  float _readTime = 0;  // seconds left
};

}  // namespace nimbra
