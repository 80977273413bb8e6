#pragma once

#include "nimbra/challenge/base/Challenge.h"
#include "nimbra/course/ExitCodes.h"
#include "nimbra/course/NeedDownloadScene.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/teacher/Classroom.h"

namespace nimbra {

class ChallengeRunner;
class UIChallengeBG;

// A course of quizzes: downloads it, runs one quiz at a time, tells the host and shows a report.
class WeeklyQuizBase : public NeedDownloadScene<WeeklyQuizBase> {
 public:
  using Words = std::vector<const Lecture::Word*>;

  std::string Url;
  Lecture::WeeklyChallenge WeeklyChallenge;
  std::vector<bool> Result;  // the answers so far; true is right

  // --- For the quizzes ---
  virtual Words ShuffleWord() const = 0;  // in the order in which they are to be asked
  void AddFilter(const std::string& key) { used.insert(key); }
  bool IsUsed(const std::string& key) const { return used.contains(key); }

  virtual void ShowProgress() {}  // one more question has begun
  void SetCD(double time);        // when the count-down runs out; a past time hides it
  virtual void ShowReportResult(bool tf, bool timeOut);
  void ResetBG();
  void KeepInSight(SceneObject& answer);  // for a moment, while its question leaves
  void AbandonQuestion();                 // its recording, its voice and its count-down end

  // --- Sounds: each tells its length, 0 when it is missing ---
  float PlayWordNormal(const Lecture::Word* word);
  float PlayPage(const Lecture::BookPage* page);
  float PlayAudio(const std::string& json, const std::string& audio);
  SoundHandle PlayZibboSound(const std::string& sound, bool showZibbo);
  // The music is silent between these two.
  float BeginRecord();
  void FinishRecord() { RestoreMusicLevel(); }
  bool OffBg() const { return is_off; }
  void SetOffBg(bool off);

  // --- The pause panel and its three ways on ---
  bool IsPaused() const override { return Paused; }
  void Pause();
  void OnResume();
  void OnNext();
  void OnExit();

 protected:
  explicit WeeklyQuizBase(CourseKind kind);

  virtual Routine RunQuiz() = 0;
  virtual Routine ShowReport(Proto::RecordLessonArgs message) = 0;
  virtual std::string WhyNothingIsAsked() const {
    return "The course has no question that can be asked";
  }

  Routine OpenFrame();  // and takes the loading screen away
  void RestoreMusicLevel();
  int Skipped() const { return skipped_; }  // how often the child has asked for the next quiz
  // Null, with a line in the log, for an unknown session type.
  std::unique_ptr<Challenge> CreateQuiz(const WeeklyChallengeModule& module);
  Routine PlayRuner(std::unique_ptr<Challenge> ch);

  // Until the child closes it, or has had time enough to look.
  template <class Report>
  Routine PresentReport(std::string farewell, std::function<void(Report&)> fill) {
    AnnounceReport();
    const auto load = UIManager::S().OpenUIPanelAsync<Report>(RenderType::AutoScale);
    co_await load;
    co_await NextFrame();
    ResetBG();
    const Ref<Report> report = load.Panel();
    fill(*report);
    co_await PlayZibboSound(farewell, false);
    co_await UntilOrAfter(kReportSeconds, [report] { return !report; });
  }

  Ref<UIChallengeBG> BgUI;

 private:
  static constexpr double kReportSeconds = 10;

  // The recorder's view of the course.
  struct QuizRoom : Classroom {
    explicit QuizRoom(const WeeklyQuizBase& scene) : scene(scene) {}
    bool IsWeeklyChallengeScene() const override {
      return scene.kind == CourseKind::WeeklyChallenge;
    }
    bool IsInterrupted() const override { return scene.Paused; }
    const WeeklyQuizBase& scene;
  };

  void PreLoad() override;
  void Unload() override;
  void OnPause(bool isPause) override;
  Routine Download() override;
  Routine Next();
  Routine SceneEnd();
  void LeaveWithoutContent();
  void FinishCourse(RetryType type);
  void AnnounceReport();

  QuizRoom room_{*this};
  Ref<ChallengeRunner> runner;
  std::set<std::string> used;  // the ids of the words that have been asked
  std::optional<Proto::RecordLessonArgs> message;
  std::optional<float> musicLevelBefore_;
  bool is_off = true;
  bool Paused = false;
  bool finished_ = false;
  int skipped_ = 0;
};

}  // namespace nimbra
