#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/playground/lobby/LobbyTeacher.h"
#include "nimbra/schema/Messages.h"
#include "nimbra/schema/lecture.pb.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class LobbyScene;

// A game of the playground. Its three routines run one after the other; the pause's exit breaks
// `OnUpdate` off. It gives no stars: the web service does, for finishing.
class LobbyGame : public Object {
 public:
  using Words = std::vector<const Lecture::Word*>;
  using Pages = std::vector<const Lecture::BookPage*>;

  // Null, with a line in the log, for an unknown type. An unknown version gives the plain one.
  // nimbra/playground/games/LobbyGames.cpp has the table.
  static std::shared_ptr<LobbyGame> GetLobbyGame(const Lecture::GameConfig& config,
                                                 LobbyScene& scene);

  virtual Routine OnEnter() = 0;
  virtual Routine OnUpdate() = 0;
  virtual Routine OnExit() = 0;  // the map lies over it again

  std::string ToString() const { return TypeName(typeid(*this)); }

  Ref<LobbyScene> Scene;
  Lecture::GameConfig Config;
  int RightClick = 0;
  int WrongClick = 0;

 protected:
  struct LeadIn {
    std::function<void()> dealSpine;  // as he begins to speak
    Ref<SkeletonView> mascot;         // if named, he first comes in, and then calls
    float volume = 0.5f;
    float overlap = 0;  // seconds of the sound during which the game goes on
  };

  const Lecture::LobbyConfig& Content() const;
  Pages ShuffledPages() const;  // but for the cover, and those marked to be skipped
  Words ShuffledWords() const;
  Words AudibleWords() const;        // of them, those that she can ask for: they have a recording
  Words DrawWords(int count) const;  // some twice if there are too few; none if there are none

  LobbyTeacher& teacher() const;
  Wait PlayAnimojiListRandom(const LectureDataParser::Ids& animojis) const;
  float PlayAnimojiByKey(const std::string& key) const { return teacher().PlayAnimojiTime(key); }
  RoutineHandle PlayAnimojiByList(const LectureDataParser::Ids& animojis) const {
    return teacher().PlayAnimojiByList(animojis);
  }

  // --- A round in which the child picks a word ---

  // She says the word again after 5 s without a tap, and from then on as this says.
  struct Reminders {
    float later = 5;
    bool afterSpeech = true;  // the seconds count from the end of what she says
    bool commentsOnMistakes = true;
  };
  // The word among others, as far as there are any that nobody could take for it.
  static Words OptionsFor(const Lecture::Word& word, int count, Words pool, Shown as);
  Words OptionsFor(const Lecture::Word& word, int count, Shown as = Shown::Drawing) const {
    return OptionsFor(word, count, ShuffledWords(), as);
  }
  // She says the word again after each such pause.
  Routine RepeatUntil(const Lecture::Word& word, float pause, std::function<bool()> done);
  void CountTap(bool right) { ++(right ? RightClick : WrongClick); }
  Routine SayWhile(const Lecture::Word& word, RoutineHandle meanwhile);  // until both are over
  Routine PraiseWhile(RoutineHandle meanwhile);
  // Has `tapped` tell it whether each tap is right, and counts them. It is the window that takes
  // no more taps after the right one.
  Routine WaitForRightTap(const Lecture::Word& word, Callback<bool>& tapped, Reminders reminders);

  // --- The mascot ---

  // He explains a game the first three times that it is played.
  bool LeadIsDue() const;
  Routine PlayZibboLead(std::string leadSound, LeadIn lead);
  Routine PlayZibboLead(std::string leadSound) { return PlayZibboLead(std::move(leadSound), {}); }
  static Routine EndZibboSpeak();  // his cheer
  Routine SayGoodbye();            // that, and her closing lines
};

// A game that is played in one window, `ui`. This is a whole one, with the window's screen
// "UI/UIFindIt.xml". The tests play it as it stands here.
//
//   <Image anchor="fill" color="#9fdcff">
//     <Kit.TextButton name="Left" at="-300,-100"/>
//     <Kit.TextButton name="Right" at="300,-100" color="green"/>
//   </Image>
//
//   #include "engine/ui/Button.h"
//   #include "engine/ui/Text.h"
//   #include "nimbra/course/Answers.h"
//   #include "nimbra/playground/lobby/LobbyGame.h"
//   #include "nimbra/widgets/UUIAutoGenWindow.h"
//
//   namespace nimbra {
//
//   class UIFindIt final : public UUIAutoGenWindow, public AsksChild {
//    public:
//     void SetContent(const Lecture::Word& word, const LobbyGame::Words& options) {
//       for (size_t i = 0; i < buttons_.size(); ++i) {
//         buttons_[i]->object->SetActive(i < options.size());
//         if (i == options.size()) break;
//         buttons_[i]->object->FindBelow<Text>()->SetText(options[i]->word());
//         if (options[i] == &word) right_ = i;
//       }
//     }
//     bool canTap = false;
//     Callback<bool> tapped;  // whether it was the right one
//
//     void ListAnswers(Answers& answers) const override {
//       for (size_t i = 0; canTap && i < buttons_.size(); ++i)
//         answers.Tap(buttons_[i]->object, i == right_);
//     }
//
//    private:
//     void InitModel() override {
//       buttons_ = object->FindAllBelow<Button>();
//       for (size_t i = 0; i < buttons_.size(); ++i)
//         buttons_[i]->onClick.Add(this, [this, i] { Tap(i); });
//     }
//     void Tap(size_t index) {
//       if (!canTap) return;
//       canTap = index != right_;
//       tapped(index == right_);
//     }
//
//     std::vector<Button*> buttons_;
//     size_t right_ = 0;
//   };
//
//   class FindIt final : public LobbyGameIn<UIFindIt> {
//     Routine OnUpdate() override {
//       for (const Lecture::Word* word : ShuffledWords()) {
//         ui->SetContent(*word, OptionsFor(*word, 2, Shown::Text));
//         co_await teacher().PlayWordNormal(*word);
//         ui->canTap = true;  // nobody would take notice of an earlier tap
//         co_await WaitForRightTap(*word, ui->tapped, {});
//         co_await PlayAnimojiListRandom(Config.feedback_positive());
//       }
//       co_await SayGoodbye();
//     }
//   };
//
//   }  // namespace nimbra
template <class Window>
class LobbyGameIn : public LobbyGame {
 public:
  Routine OnEnter() override { return Open<Window>(); }
  Routine OnExit() override {
    co_await NextFrame();
    if (ui) ui->Close();
  }

 protected:
  template <class Variant>
  Routine Open() {
    const auto opening = UIManager::S().OpenUIPanelAsync<Variant>(RenderType::AutoScale);
    co_await opening;
    ui = opening.Panel();
  }

  Ref<Window> ui;
};

}  // namespace nimbra
