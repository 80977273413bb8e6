#pragma once

#include <string>

#include "nimbra/Engine.h"
#include "nimbra/course/ExitCodes.h"
#include "nimbra/teacher/Classroom.h"

namespace engine {
class RawImage;
}  // namespace engine

namespace nimbra {

class InteractiveVideo;

// Stands beside a video that is a course: its panels, its ways out and its saved progress.
class VideoCourse : public Component {
 public:
  void Describe(Fields& fields) override;

  std::string CourseName;
  std::string VideoClassID;  // empty: a save of it is never found
  Ref<SceneObject> FinishPanel, NotFinishPanel, ExitPanel, PausePanel, ContinuePanel;
  Ref<RawImage> LastPicture;  // in the end panel, of the film

  // Something lies over the film: the exit question, or what the app has to tell the child.
  bool IsHeld() const;
  bool IsOver() const;  // and says so
  void HoldForNotice(bool held);
  bool AskToLeave(SceneObject* question);  // false if it does so already, or there is nothing left
  // For a child who can't read it.
  static void Announce(const SceneObject& panel, const std::string& sound);

  // --- The end ---

  void ShowEnd(SceneObject* panel, int stars);  // clears the save and tells the host
  void Reopen();                                // the end will be told again
  void DoExitClass(bool force);
  Event<> leaving;

  // --- Saved progress ---

  bool HasSaveData() const;
  // There is one save for all classes, and one that has no stars yet leaves another's stars alone.
  bool MayReplaceSave() const;
  void SaveClass();
  void LoadClass();
  void InitSaveData();  // … of this class

  // --- The pause panel, which nothing opens ---

  void ResumeClass();

 private:
  // The recorder's view of the class.
  struct ClassRoom : Classroom {
    explicit ClassRoom(const VideoCourse& course) : course(course) {}
    bool IsInterrupted() const override { return course.IsHeld(); }
    const VideoCourse& course;
  };

  void OnCreate() override;
  void CouresEnd(RetryType type);
  int FrameToGoOnFrom() const;
  int StarsSaved() const;  // of whichever class
  Routine GoOnFrom(int frame);
  std::string Key(const std::string& name) const;

  std::string keyPrefix;  // of the saved progress, after the user's id
  ClassRoom room_{*this};
  Ref<InteractiveVideo> video_;
  bool heldForNotice_ = false;
  bool isEnd = false;
  bool needReinitSound = false;
};

}  // namespace nimbra
