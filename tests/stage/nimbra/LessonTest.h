#pragma once

#include <string>
#include <vector>

#include "engine/io/Format.h"
#include "engine/io/Json.h"
#include "nimbra/learner/E_DATA_TYPE.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "tests/stage/nimbra/CourseTest.h"

namespace nimbra {

// Plays a small lesson that the test writes, from the host's start to its exit code.
//
//   AddModule("WhatIsThisModule", {{"command_sentence", Lines({"what"})}});
//   Seat(ChildKind::Wrong);
//   EXPECT_EQ(PlayLesson(), "0");
//   EXPECT_EQ(Stars(), (std::vector{1, 1, 1}));
class LessonTest : public CourseTest {
 protected:
  using Texts = std::vector<std::string>;

  LessonTest();

  // --- Writing ---

  // A vocabulary lesson without modules. Its words are "cat", "dog" and "fish", each with all
  // pictures and clips of 1 s; its book has a cover and two pages.
  Json lesson;

  Json& Config() { return lesson["config"]; }
  void SetWords(const Texts& names);
  void SetWordCount(int count);  // "cat", "dog", "fish", "bird", "pig", "cow", "duck", "horse" …
  Json& WordData(int word) { return Config()["words"][std::to_string(word)]; }
  // Gives a word both its animations and their backgrounds. They last 2 s and sound after 1 s.
  void Animate(int word);
  void GiveSound(int word);

  void SetPages(const Texts& lines);  // a cover, and a page for each line
  void SetPageCount(int count);       // … for "This is page 1." and so on
  Json& PageData(int page) { return Config()["book_pages"][std::to_string(page)]; }
  void GiveSlowReading(int page);  // heard as "page1-slow"
  void GivePageWords(int page);    // "words": each of its line's, heard as "word-this" …
  // One more entry of "picture_book_words", heard likewise.
  void AddBookWord(int page, const std::string& word, const std::string& position = "940,600");

  // These publish a file and give its address.
  std::string FaceClip(const std::string& name, float seconds);
  std::string Voice(const std::string& name);
  std::string Picture(const std::string& name);

  // Adds utterances with these ids, and gives the list of them.
  Json Lines(const Texts& ids, float seconds = 1);
  void AddModule(const std::string& sessionName, Json content = Json::object());
  // She says "start" and "end", and reacts with "good" or "oops", unless `more` says otherwise.
  void AddGame(const std::string& sessionName, const Json& more = Json::object());
  void WelcomeAfterAbsence();  // she says "welcome" to a child who has come back
  // Registers a module of the test's own, with a screen that holds nothing else.
  template <class Module>
  void Define(unsigned marks = 0, const LessonModuleAttribute& attribute = {}) {
    ModuleRegistry::S().Add<Module>(marks, attribute);
    BuiltIn().Define("LessonModule/" + TypeName<Module>() + ".xml",
                     "<" + TypeName<Module>() + "/>");
  }

  // --- Playing; nobody answers unless a child is seated ---

  void StartLesson(const std::string& state = {});  // what follows the ";" of the course's address
  std::string PlayLesson();                         // gives the exit code
  // Starts the lesson unless it runs, and plays until such a module has started. Throws if none
  // does.
  template <class Module = LessonModule>
  Module& Reach() {
    const auto found = [] { return dynamic_cast<Module*>(Running()); };
    Await([&] { return found(); });
    return *found();
  }
  static LessonModule* Running();
  static SceneObject& Part(const std::string& path) { return *Running()->object->Find(path); }
  template <class T>
  static std::vector<T*> AllShown() {
    return Running()->object->FindAllBelow<T>(Among::Shown);
  }
  // Plays until that clip is the last of `Heard`, and gives the seconds that it took.
  double AwaitClip(const std::string& name);
  void Tap(const std::string& path);  // as `SceneObject::Find` takes it; fails if out of reach
  // These also give the module two frames to answer.
  void Touch(const SceneObject& thing);
  void Drag(const SceneObject& thing, const SceneObject& onto);
  // The host gives these scores in turn, the last one for good. "0.5 T" has that sound weak.
  void Score(Texts scores);
  void AwaitMicrophone();
  void FinishWith(ChildKind kind);  // who must bring it to a good end
  void GoAway();  // the child's face has been lost for long: modules stop at their next boundary
  void ComeBack();

  // --- What came of it ---

  Texts Said() const;  // the ids of the utterances, in order
  // All her clips: utterances and reactions by id, words as "cat-slow" or "cat-normal", "page1".
  Texts Heard() const;
  std::string Transcript() const { return Join(Heard(), " "); }
  int TimesHeard(const std::string& clip) const { return std::ranges::count(Heard(), clip); }
  std::vector<Json> Reports(E_DATA_TYPE code) const;
  // One member of each such report; any value can be had as a text.
  template <class T = std::string>
  std::vector<T> Reported(E_DATA_TYPE code, const std::string& key) const {
    std::vector<T> values;
    for (const Json& report : Reports(code)) {
      if constexpr (std::is_same_v<T, std::string>) {
        values.push_back(TextOf(report.at(key)));
      } else {
        values.push_back(report.at(key));
      }
    }
    return values;
  }
  std::vector<int> PageStarts() const { return Reported<int>(E_DATA_TYPE::PageStart, "Page"); }
  Texts ReportedWords() const { return Reported(E_DATA_TYPE::WordInfo, "Word"); }
  std::vector<Json> Tracked(const std::string& event) const;  // by the analytics
  std::vector<int> Stars() const;                             // each award
  // A review tops earlier stars up to three, and reports all three. This many it has not added.
  int StarsReportedAgain() const;
  static bool TopsStarsUp(const std::string& module) {
    return module.ends_with("ReviewReadingModule");
  }
  Texts StartedModules() const;

 private:
  void Await(const std::function<bool()>& test);

  bool begun_ = false;
};

}  // namespace nimbra
