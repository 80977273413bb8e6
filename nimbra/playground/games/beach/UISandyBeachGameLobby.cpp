/*
 * Shows a sentence on the beach, has a wave take its words and judges where the child drops each
 * one. SetContent must come before SweepAndWait, as it writes the words and hooks up their events.
 * From then on each release goes through ColorWordUpResult, which either places the word and
 * clears a piece of rubbish, or lets the word float back.
 */
#include "nimbra/playground/games/beach/UISandyBeachGameLobby.h"

#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/props/InviteTouch.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr BeachWord::Manner kColorWord{
    .heldScale = 1.2f, .flightSeconds = 0.8f, .fliesEvenly = true};
constexpr float kNearEnough = 100;

}  // namespace

void UISandyBeachGameLobby::InitTemplate() {
  Bind(Shore, "Beach");
  Bind(layOut, "fixWordPanel");
  Bind(theRubbish, "RubbishPanel");
}

void UISandyBeachGameLobby::InitModel() {
  Shore->Sea->Start();
  StartRoutine(InviteTouch(object, [this](int) -> Invitation {
    // Points from the first word that can be touched to that word's own slot, and gives an empty
    // invitation when there is none.
    for (const BeachWord* word : Shore->Words)
      if (word->CanBeTouched()) return {word->object, word->Slot->object};
    return {};
  }));
}

void UISandyBeachGameLobby::SetContent(const std::string& url,
                                       const std::vector<std::string>& words,
                                       Callback<const std::string&> pointDown,
                                       Callback<bool> clickRecord) {
  Shore->SetPicture(DownloadManager::S().GetDownloadedImage(url));
  Shore->Write(words, kColorWord,
               [this](const std::vector<SceneObject*>& slots) { layOut->RelayOut(slots); });
  for (BeachWord* word : Shore->Words) {
    word->Pressed.Add(this, [word, pointDown] { pointDown(word->text); });
    word->Released.Add(this, [this, word, clickRecord] { clickRecord(ColorWordUpResult(*word)); });
  }
  // One piece for each word, so that a right drop has something to clear, but no more than the sea
  // has points: 7 words and 5 points make 5 pieces. Drops beyond that clear nothing.
  theRubbish->CreatRubbish(std::min(words.size(), Shore->Sea->PointList.size()));
}

Routine UISandyBeachGameLobby::SweepAndWait() {
  co_await Shore->Sea->BigWave();
  Shore->WashOut(Shore->Words);
  // The exchange clears the flag as it reads it, so the sign comes up on the first sweep of this
  // window only.
  if (std::exchange(_firstSpeak, false))
    Shore->RaiseSign([] { return SoundHandle::Play("Playground/SandBeach_ClearIntro", 0.5f); });
  co_await Until([this] { return Shore->WordsAway() == 0; });
}

bool UISandyBeachGameLobby::ColorWordUpResult(BeachWord& word) {
  BeachSlot* slot = SlotFor(word);
  if (!slot) {
    word.FloatBack();
    return false;
  }
  Shore->Place(word, *slot);
  AudioManager::S().PlayAudioClip("SandBeach/shueipao");
  theRubbish->HidOneRubbish();
  return true;
}

// Any slot of its text will do if it is near enough. Where an equal word lies already, it goes to
// its own, or the sentence would keep a gap.
BeachSlot* UISandyBeachGameLobby::SlotFor(const BeachWord& word) const {
  if (BeachSlot* slot = word.EqualSlotUnderFinger()) return slot;
  // The first match in the order of the slots wins, even if a later one is nearer.
  for (BeachSlot* slot : Shore->Slots)
    if (slot->text == word.text && word.DistanceTo(*slot) < kNearEnough)
      return slot->CanEnter ? slot : &*word.Slot;
  return nullptr;
}

}  // namespace nimbra
