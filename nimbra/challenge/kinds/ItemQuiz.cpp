/*
 * Prepares the words or pages that the quizzes ask for, and offers them the shared steps of a
 * question. A quiz takes the list from Written, narrows it with Askable and limits its loop with
 * QuestionsFor. Announce and Play then choose between page and word by whether the item has a
 * page.
 */
#include "nimbra/challenge/kinds/ItemQuiz.h"

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "nimbra/challenge/base/WeeklyQuizBase.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/schema/MapOrder.h"

namespace nimbra {
namespace {

// Null when it can be asked.
const char* LackOf(const QuizItem& item, unsigned needs, unsigned clues) {
  // A picture or voice counts only when its file is on the device, so a failed download is a lack
  // like an empty address.
  const auto has = [](const std::string& url) {
    return !url.empty() && FileExists(DownloadManager::GetFilePath(url));
  };
  unsigned there = kClueText;
  if (has(item.picture)) there |= kCluePicture;
  if (has(item.page ? item.page->read_sound() : item.word->normal_audio())) there |= kClueVoice;
  // One clue is enough. With picture and voice as clues and only the voice there, just `needs`
  // must be met. With neither there, both clues are lacking and the item is dropped. Text always
  // counts as there.
  const unsigned lacks = (there & clues ? needs : needs | clues) & ~there;
  return lacks & kCluePicture ? "picture" : lacks ? "voice" : nullptr;
}

}  // namespace

std::vector<QuizItem> ItemQuiz::Written(Items items) const {
  std::vector<QuizItem> pool;
  if (items == Items::Words) {
    for (const Lecture::Word* word : Scene->ShuffleWord())
      pool.push_back({word->word(), word->id(), word->pic_cartoon_choose(), word});
  } else {
    // A page whose id is its group's stands for the whole book.
    for (const auto& [key, page] : InOrder(Scene->WeeklyChallenge.config().book_pages())) {
      if (page.group_id() != page.id() && !page.skip())
        pool.push_back({page.line(), page.id(), page.pic(), nullptr, &page});
    }
    // Words come from the scene in the order for asking, but pages come in book order and are
    // mixed here.
    ShuffleInPlace(pool);
  }
  std::erase_if(pool, [this](const QuizItem& item) {
    return PassesOver(item, DealStringSymbol(item.text).empty() ? "text" : nullptr);
  });
  return pool;
}

std::vector<QuizItem> ItemQuiz::Askable(std::vector<QuizItem> items, unsigned needs,
                                        unsigned clues) const {
  std::erase_if(items,
                [&](const QuizItem& item) { return PassesOver(item, LackOf(item, needs, clues)); });
  return items;
}

bool ItemQuiz::PassesOver(const QuizItem& item, const char* lack) const {
  if (lack) PrintWarnning("{0} passes over {1}, which has no {2}", QuizType(), item.id, lack);
  return lack != nullptr;
}

int ItemQuiz::QuestionsFor(const std::vector<QuizItem>& pool) const {
  // Callers index the pool up to this number, so it must not exceed the pool: 5 questions from 3
  // items become 3.
  if (ModuleData.challengetimes() <= std::ssize(pool)) return ModuleData.challengetimes();
  PrintWarnning("{0} has only {1} things to ask for", QuizType(), pool.size());
  return std::ssize(pool);
}

void ItemQuiz::Announce(int index, const QuizItem& item) const {
  if (item.page) return UserDataManager::S().SendPageStart(index, item.id);
  UserDataManager::S().SendWordInfo(index, item.text, item.id);
}

float ItemQuiz::Play(const QuizItem& item) const {
  return item.page ? Scene->PlayPage(item.page) : Scene->PlayWordNormal(item.word);
}

Routine ItemQuiz::Guide(int index) {
  if (index == 0 && variant_.guide) co_await PlayZibboGuide(variant_.guide);
}

}  // namespace nimbra
