#pragma once

#include <string>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/games/race/RunningGame.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class ZiboRunGame;
class ZiboRunMonster;

// The mascot races a field of others. In each round the child chooses his lane, and a roller
// flattens whoever is in the wrong one. Enough right answers in a row win; a wrong one loses the
// game and one of three lives.
class ZibboRunGameModule : public RunningGame {
 public:
  void Describe(Fields& fields) override;

  void ButonClick_Speak();  // the word that was missed, once more
  // Any word but the one that is asked; `num` becomes its position among those others.
  std::string BackOtherWord(int& num) const;

 protected:
  struct Mode {
    bool IsOnly_V;  // the word is written and the buttons show pictures; else it is said
    const char* leadKey;
    const char* introSound;
    const char* introAnimation;
  };
  explicit ZibboRunGameModule(Mode mode) : mode_(mode) {}

 private:
  void OnInit() override;
  void OnStartSentenceFinish() override;
  Routine Story() override;

  Routine MonsterSRandom(bool isNextGame);
  void LineUpOthers();
  Routine AIMove(bool playerMove);

  Routine PlayRounds();
  bool AreAlike(int word, int other) const override;
  bool AsksByEar() const override { return !mode_.IsOnly_V; }
  void ShowContent(int word, std::optional<int> other);
  void ShowOn(TrackCard& card, int word);
  Routine AskFor(int word);
  Routine ListMoveOrNot();
  Routine RunLane(int word, int other);

  Routine LoseGame();
  Routine PopLives();
  void ShowLives(int lives);
  Routine GameEnd();
  std::shared_ptr<Texture> PictureOfWord(int word) const;  // none where the words are said

  const Mode mode_;
  Ref<ZiboRunGame> ZiboGame;
  Ref<ZiboRunMonster> Player;
  std::vector<std::string> AllPrefabS;  // the screens of the other runners
  int AICount = 0;
  Ref<Text> WordText;  // above the track; its parent is its sign
  Color NoSelectColor_word, SelectColor_plate;
  Ref<SceneObject> NewGameRect, MiddleRect;  // the lives, and the missed word
  Decoration<Text> floodText;                // if not given, the first label of the lives
  Refs<Graphic> Hearts;                      // one for each life
  Decoration<TrackCard> Missed, MissedAtLast;
  Decoration<SkeletonView> CryZibbo;
  Decoration<SceneObject> Tears, Comfort;  // before and after she has encouraged him
  Ref<SceneObject> _resultGO;
  Decoration<SceneObject> Effect_win;
  Refs<SkeletonView> Friends;  // beside him at the finish

  int ShowWordCardCount = 0;  // right answers that win
  int UserFlood = 3;          // lives
  int errorIndex = -1;        // the word that lost the last game
  float monsterScale = 1;
  std::vector<int> WordUseIndexList;  // asked in this game
  Refs<ZiboRunMonster> AllAIList;
  Refs<ZiboRunMonster> moveList;  // those of them who are still in the game
};

}  // namespace nimbra
