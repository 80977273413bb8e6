/*
 * Plays up to five shuffled pages, one after the other. For each, the window gets the picture, the
 * words and two callbacks; then the teacher starts on the page, and the wave is sent without
 * waiting for her. The page is over a second after the window reports that the words are back.
 */
#include "nimbra/playground/games/beach/SandyBeachGameLobby.h"

#include "engine/io/Format.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr size_t GameCount = 5;

}  // namespace

Routine SandyBeachGameLobby::OnUpdate() {
  AudioManager::S().PlayBGM("shatan", 0.2f);
  Pages allPages = ShuffledPages();
  std::erase_if(allPages, [](const Lecture::BookPage* page) {
    return DealStringSymbol(page->line()).empty();
  });
  // Cut to five only after the empty pages are gone, so they do not use up a turn.
  for (const Lecture::BookPage* page : AtMost(GameCount, allPages)) co_await PlayPage(*page);
}

Routine SandyBeachGameLobby::PlayPage(const Lecture::BookPage& page) {
  ui->SetContent(page.pic(), Split(DealStringSymbol(page.line()), ' '),
                 {this, [this, &page](const std::string& word) { PointDownSpeak(page, word); }},
                 {this, [this](bool right) { CountTap(right); }});
  teacher().PlayPageNormalTime(page);
  co_await ui->SweepAndWait();
  co_await Seconds(1);
}

void SandyBeachGameLobby::PointDownSpeak(const Lecture::BookPage& page, const std::string& word) {
  const std::string id = LectureDataParser::GetPageWordAnimoji(page, word);
  // A word without a reading stays silent, but can still be dragged and dropped.
  if (const Lecture::Animoji* reading = LectureDataParser::TryGetAnimoji(Content(), id))
    (void)teacher().PlayPageNormalWord(*reading);
}

}  // namespace nimbra
