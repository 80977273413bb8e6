#include "nimbra/modules/vocabulary/words/WatchingModule.h"

#include "engine/core/Fields.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/props/GameLead.h"
#include "nimbra/props/TurnPageGuildArea.h"

namespace nimbra {
namespace {

constexpr float kSecondsUntilItLeaves = 3;

}  // namespace

void WatchingModule::Describe(Fields& fields) {
  WordPictureModule::Describe(fields);
  fields("GuildArea", GuildArea)("StartTrans", StartTrans)("EndTrans", EndTrans);
}

void WatchingModule::OnStartSentenceFinish() {
  _gameLead = GameLead::MakeSwipe(ContentGO, StartTrans, EndTrans);
  WordPictureModule::OnStartSentenceFinish();
}

Routine WatchingModule::AnimateAndTurnPage() {
  ResetMoveImage();
  co_await PlayWordAnimation();
  _nextPage = true;
  // It moves on without a word.
  MovedPicture->sounds = false;
  if (MovedPicture->IsAnimated()) MovedPicture->Loop();
  co_await UntilOrAfter(kSecondsUntilItLeaves, [this] { return !_nextPage; });
  MovedPicture->sounds = true;
  MovedPicture->Hold();
  _nextPage = false;
  _gameLead->StopLead();
  co_await MovedImageOut();
}

}  // namespace nimbra
