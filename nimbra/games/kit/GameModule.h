#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "nimbra/course/Answers.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/IdleHelp.h"
#include "nimbra/props/GameLead.h"
#include "nimbra/sound/SoundHandle.h"

namespace engine {
class Texture;
}

namespace nimbra {

// The base of the games. A game is its screen and its story. This is a whole one, in which the
// child taps the picture of the page that the teacher reads; the tests play it as it stands here.
//
//   <Object anchor="fill">
//     <FindItModule ContentGO="Board" Cards="Left; Right" Music="BGM_Gallery" Sparkles="true"/>
//     <Object name="Board">
//       <RawImage name="Left" at="-350,0" size="640,408"><JustClickBase/></RawImage>
//       <RawImage name="Right" at="350,0" size="640,408"><JustClickBase/></RawImage>
//     </Object>
//   </Object>
//
//   #include "engine/core/Fields.h"
//   #include "engine/draw/RawImage.h"
//   #include "engine/motion/SkeletonView.h"
//   #include "nimbra/framework/Extends.h"
//   #include "nimbra/games/kit/GameModule.h"
//   #include "nimbra/lesson/content/Alike.h"
//   #include "nimbra/lesson/earned/LessonStars.h"
//   #include "nimbra/props/JustClickBase.h"
//
//   namespace nimbra {
//
//   class FindItModule final : public GameModule {
//    public:
//     void Describe(Fields& fields) override {
//       GameModule::Describe(fields);
//       fields("Cards", Cards)("Friend", Optional(Friend));  // any other link must be set
//     }
//     void ListAnswers(Answers& answers) const override {
//       if (!TakesMoves()) return;
//       for (const JustClickBase* card : Cards) answers.Tap(card->object, card->IsRight);
//     }
//
//    private:
//     void OnInit() override {
//       GameModule::OnInit();
//       pages_ = Shuffle(PagePool());
//       EndUnless(2, "page", pages_.size(), Spoken::BothSentences);
//       HasLead = HandBudget{"FindIt", 3}.Spend();
//       for (JustClickBase* card : Cards) {
//         card->CanClick = true;
//         card->ClickAction = {this, [this](JustClickBase* card) { MakeMove(card->IsRight); }};
//       }
//       if (pages_.size() >= 2) Deal(pages_[0]);  // it comes into view before the story begins
//     }
//
//     Routine Story() override {
//       for (const int page : pages_) {
//         if (page != pages_[0]) Deal(page);
//         co_await SayPage(page);
//         if (HasLead) TapHandOn(right_->object);
//         do {
//           co_await WaitForMove({.after = {.remind = 6}, .remind = [&] { SayPage(page); }});
//           co_await ReactTo(*Move());
//         } while (!*Move());
//         LessonStars::S().FlyStar(3);
//         if (Friend) Friend->Play("cheer");  // this screen has none
//         co_await PlayCheer();
//       }
//       HideContentGO();  // the mascot dances there, below what was learnt
//     }
//
//     void Deal(int page) {
//       std::vector<int> shown = WrongOnes(page, pages_, 1, PagesAreTwins);
//       shown.push_back(page);
//       ShuffleInPlace(shown);
//       for (size_t i = 0; i < shown.size(); ++i) {
//         Cards[i]->object->Get<RawImage>()->texture = PictureOf(shown[i]);
//         Cards[i]->IsRight = PagesAreTwins(shown[i], page);  // nobody could tell them apart
//         if (Cards[i]->IsRight) right_ = Cards[i];
//       }
//     }
//
//     Refs<JustClickBase> Cards;
//     Ref<SkeletonView> Friend;
//     Ref<JustClickBase> right_;
//     std::vector<int> pages_;
//   };
//
//   }  // namespace nimbra
class GameModule : public LessonModule, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  void StartLesson() override;
  void End() override;
  void ListAnswers(Answers&) const override {}  // for a game whose board lists them

  // --- What its screen may set, beside the entrance ---

  std::string Music;  // below "Sound/BGM/", from its start to its end
  float MusicVolume = 0.2f;
  bool Sparkles = false;  // under a touch that nothing else takes, after the start sentence

  // --- Also for its boards and items, which run their routines through its `Tell` ---

  // They end with the game at the latest: `co_await PlaySound("GallerySpeak", 0.5f);`
  SoundHandle PlaySound(const std::string& name, float volume = 1, bool loop = false);
  using LessonModule::PlaySound;            // a word's
  SoundHandle PlayCheer(float volume = 1);  // one of the mascot's happy calls

  // The first move of a wait counts, and stops the hand. False, and nothing happens, for any other.
  bool MakeMove(int move = 0);
  bool TakesMoves() const { return !wait_.expired() && !move_ && !IsInPause; }
  void RestartIdleClock();

  bool HasLead = false;  // for the game to set: this play has the hand, by its `HandBudget`
  GameLead& Lead();      // made on first use
  // At once or after so many seconds, and then now and then until it is stopped.
  void TapHandOn(const SceneObject* item, float after = 0);  // goes along with the item
  void SlideHand(const SceneObject* from, const SceneObject* to, float after = 0);
  void StopHand();

  // One of a page's "words", as it is written or else in any case; silence if it lacks that.
  Turn SayPageWord(int page, const std::string& word);
  // One texture for all who show the page at the same time.
  std::shared_ptr<Texture> PictureOf(int page);

 protected:
  // --- Content ---

  // What the range names, in its order and with its repeats; without one, all but the covers.
  // What is no page or word is logged and left out.
  struct Pool {
    bool sorted = false;           // ascending, each once
    bool distinct = false;         // in its order, each once
    bool emptyRangeIsAll = false;  // one without a number; otherwise it gives nothing
    bool coversInRange = false;    // a cover that the range names stays
    bool needsWords = false;       // only pages with "picture_book_words"
    bool ignoresRange = false;
  };
  std::vector<int> PagePool(Pool rule);
  std::vector<int> WordPool(Pool rule);
  std::vector<int> PagePool() { return PagePool({}); }
  std::vector<int> WordPool() { return WordPool({}); }

  // `Require`, after which the content stays hidden and the story is not told.
  enum class Spoken { NoSentence, StartSentence, BothSentences };
  void EndUnless(int least, const std::string& thing, int found, Spoken spoken);

  // So many of the others to offer beside the right word or page. Those that are like it, or like
  // each other, come only when the rest don't suffice: then either is right.
  using Likeness = std::function<bool(int one, int other)>;  // `WordsReadAlike`, `PagesAreTwins`
  static std::vector<int> WrongOnes(int right, const std::vector<int>& pool, int count,
                                    const Likeness& alike);

  // --- The child's move ---

  // What is done for a child who does nothing. It runs beside the wait, so a move is taken at once.
  struct Help {
    IdleHelp after;
    bool heldWhileSheSpeaks = false;  // the clock
    std::function<void()> remind;     // of several steps: `[this] { HelpWith(Encourage()); }`
    std::function<void()> showHand;
    std::function<void()> answer;  // once; it should make the move
  };
  // Ends with a move, and has no limit. In a game that waits while the child is away, it goes on
  // after the child's return.
  Routine WaitForMove(Help help);
  Routine WaitForMove() { return WaitForMove({}); }
  std::optional<int> Move() const { return move_; }  // that ended the last wait
  void HelpWith(Routine help);  // replaces the help before; stopped when the wait ends

  // --- Its life; a game that overrides one of these calls it ---

  void SayStartSentence() override;
  void OnStartSentenceFinish() override;
  void OnDisable() override;

 private:
  void StopSounds();
  void StartHand(float after);

  std::optional<Spoken> cutShort_;
  std::weak_ptr<IdleClock> wait_;  // lives as long as the wait, however that ends
  std::optional<int> move_;
  RoutineHandle help_;
  Ref<GameLead> lead_;
  std::vector<SoundHandle> sounds_;
  std::map<int, std::weak_ptr<Texture>> pictures_;
};

}  // namespace nimbra
