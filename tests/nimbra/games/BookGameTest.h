#pragma once

#include <gmock/gmock.h>

#include "engine/io/Format.h"
#include "engine/ui/Hand.h"
#include "nimbra/games/kit/GameModule.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {

// A lesson with a book, for the games that are played with its pages.
class BookGameTest : public LessonTest {
 protected:
  // A cover and so many pages. Page 2 is read as "page2", and its word is said as "word2".
  void SetBook(int pages) {
    Json& book = Config()["book_pages"];
    const Json model = book["1"];
    book = {{"0", book["0"]}};
    for (int i = 1; i <= pages; ++i) {
      const std::string id = Format("page{0}", i), word = Format("word{0}", i);
      Lines({id, word});
      Json& page = book[std::to_string(i)] = model;
      page.update({{"id", id},
                   {"line", Format("This is page {0}.", i)},
                   {"pic", Picture(id)},
                   {"read_json", Config()["animojis"][id]["facetracking"]},
                   {"picture_book_words", {{"0", {{"word", word}, {"pronunciation", word}}}}}});
    }
  }

  void Add(const std::string& name, const std::optional<Texts>& range = {}) {
    Json content = {{"feedback_encourage", Lines({"courage"})}};
    if (range) content["available_pages_range"] = *range;
    AddGame(name, content);
  }

  // Plays until such a move is on offer and within reach, and makes it.
  void Make(bool right) {
    GameModule& game = Reach<GameModule>();
    SecondsUntil([&] {
      Answers answers;
      game.ListAnswers(answers);
      return std::ranges::any_of(answers.moves, [&](const Answers::Move& move) {
        if (move.right != right) return false;
        Hand& hand = Service<Hand>();
        return move.onto ? hand.Drag(*move.object, *move.onto) : hand.Tap(*move.object);
      });
    });
    AwaitHand();
  }

  // Plays until the game waits for a move, and gives the clip that asked for it.
  std::string AwaitQuestion() {
    GameModule& game = Reach<GameModule>();
    SecondsUntil([&] { return game.TakesMoves(); });
    return Heard().back();
  }

  Texts HeardLike(std::string_view start) const {
    Texts clips = Heard();
    std::erase_if(clips, [&](const std::string& clip) { return !clip.starts_with(start); });
    return clips;
  }

  static std::string LineOf(const std::string& clip) {
    return Format("This is page {0}.", clip.substr(4));
  }

  bool HandShows() const {
    return std::ranges::any_of(Running()->object->FindAllBelow<GameLead>(), [](GameLead* lead) {
      return lead->object->Find("HandParent")->IsShown();
    });
  }
};

}  // namespace nimbra
