#pragma once

#include <string>

#include "nimbra/video/player/InteractiveVideo.h"

namespace nimbra {

class VideoCourse;

// The video of the older video class, which stands still while an exercise is shown.
class VideoClassManager : public InteractiveVideo {
 public:
  VideoClassManager() : InteractiveVideo(kOlderVideoClassRules) {}
  void Describe(Fields& fields) override;

  void Init(int coins);                        // reads the points
  void SetURL(const std::string& courseName);  // once the files are there

  void ContinueClass(bool goOn);
  void ShowExitPanel();
  void HideExitPanel();
  void FinishClass();  // for developers

 private:
  void OnCreate() override;
  void PrepareCompleted() override;
  void BrokenOff() override { SaveProgress(); }
  void CountStars(int count) override;
  void SaveProgress();
  void Begin();
  bool MayPlay() const override;
  void PointReached() override;
  void FinishCurrentInteraction(const std::string& point) override;
  void EndReached() override;
  void ShowEnd(SceneObject* panel);
  void ShowWhatIsLeft();
  SceneObject* ExitQuestion() const;

  Ref<VideoCourse> course_;
  Ref<SceneObject> NoInteractionExitPanel, CoinObject, GreatObject, PointGroupTransform;
  Ref<Text> CoinText;
  int coins_ = 0;
};

}  // namespace nimbra
