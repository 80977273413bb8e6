/*
 * Offers the games of one building as a row of cloned entries, has the mascot speak about the
 * selected one, and reports the player's choice through `PlayAction`. `SetMessage` has to come
 * first: it fills `theData` and `contentRectList` in the same order, so one index serves both.
 * `Index` carries the selection from a drag or a tap to `Play` and on to the loading sequence.
 * That sequence reuses the look that the first visit's hand gives to its entry.
 */
#include "nimbra/playground/lobby/PlayGroundGamePanel.h"

#include <numbers>

#include "engine/core/Assets.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/Texture.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/layout/LinearLayout.h"
#include "nimbra/playground/lobby/CarouselBase.h"
#include "nimbra/playground/lobby/LobbyMascot.h"
#include "nimbra/props/NowAndThen.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/widgets/UIMouseClick.h"

namespace nimbra {
namespace {

constexpr float kLoadingSeconds = 1.5f;
// The bar never gets narrower than this, even while the share is still near zero.
constexpr float kShortestBar = 55;

}  // namespace

void PlayGroundGamePanel::InitTemplate() {
  Bind(carousel, "CarouselPanel");
  Bind(buttonGroup, "ButtonPanel");
  Bind(GameTexture, "GameTexture");
}

void PlayGroundGamePanel::InitModel() {
  OnMouseClick(FindChild<Button>("BackButton"), {this, [this] {
                                                   if (TakesTaps()) Back();
                                                 }});
  OnMouseClick(FindChild<Button>("PlayButton"), {this, [this] {
                                                   if (TakesTaps()) Play();
                                                 }});
  // Taps are refused for as long as a drag lasts, so letting go over an entry doesn't start its
  // game. The faded buttons show the same state.
  carousel->BeginDrag = {this, [this] {
                           clickButonEnter = false;
                           buttonGroup->alpha = 0.5f;
                         }};
  carousel->EndDrag = {this, [this](int index) {
                         clickButonEnter = true;
                         buttonGroup->alpha = 1;
                         // This has to be asked before `Introduce`, which puts a new routine into
                         // `ZibboSpeak`.
                         if (ZibboSpeak.Running()) AudioManager::S().StopZibbo();
                         Introduce(index);
                       }};
}

void PlayGroundGamePanel::SetMessage(std::vector<SelectIconData> datas,
                                     const std::string& ticketNum, LobbyMascot& mascot,
                                     const std::vector<std::string>& newType,
                                     const std::string& leaderGame) {
  theData = std::move(datas);
  mascot_ = &mascot;
  FindChild<Text>("lb_ticket")->SetText(ticketNum);
  for (const char* part : {"BG", "Loadprogress"}) object->Find(part)->SetActive(false);

  for (const SelectIconData& data : theData) {
    SceneObject* entry = GameTexture->Clone(GameTexture->Parent());
    entry->name = data.GameConfig->type();
    entry->SetActive(true);
    entry->Find("Title")->FindBelow<Text>()->SetText(data.Icon);
    entry->FindBelow<RawImage>()->texture =
        BuiltIn().Get<Texture>("Texture/LobbyIcons/" + data.Icon);
    entry->Find("New")->SetActive(std::ranges::count(newType, entry->name) > 0);
    // Taken before the entry is pushed, so the first one gets 0 and matches `theData[0]`. The
    // handler keeps its own copy.
    const int index = static_cast<int>(contentRectList.size());
    entry->Get<Button>()->onClick.Add(this, [this, index] { ItemClick(index); });
    if (entry->name == leaderGame) leaderButton = entry;
    contentRectList.push_back(entry);
  }
  if (leaderButton) FirstEnterCor = StartRoutine(HandDeal(leaderButton));

  const float spacing = GameTexture->Parent()->Get<HorizontalLayout>()->spacing;
  // The second argument is the distance from one entry to the next: a width of 300 and a spacing
  // of 20 give 320.
  carousel->Init(contentRectList, GameTexture->Size().x + spacing, false);
  // A single game leaves nothing to drag to, so the carousel's image then takes no touches.
  carousel->object->Get<Image>()->raycast = theData.size() > 1;
  Introduce(0);
}

void PlayGroundGamePanel::Back() {
  // Copied first, so the call below doesn't depend on what `Close` does to this panel.
  const Callback<> closed = OnClickClose;
  DissolveScreen();
  Close();
  closed();
}

void PlayGroundGamePanel::ItemClick(int index) {
  if (!TakesTaps() || (leaderButton && leaderButton != contentRectList[index])) return;
  StopHand();
  Index = index;
  Play();
}

void PlayGroundGamePanel::Play() {
  // Set before `PlayAction` runs, so a second tap can't start another game. It holds until
  // `StayOpen`.
  enterGame = true;
  carousel->CanDrag = false;
  StopSpeak();
  PlayAction(*theData[Index].GameConfig);
}

void PlayGroundGamePanel::ListAnswers(Answers& answers) const {
  if (!TakesTaps()) return;
  for (SceneObject* entry : contentRectList) {
    if (!leaderButton || leaderButton == entry) answers.Tap(entry);
  }
}

void PlayGroundGamePanel::Introduce(int index) {
  Index = index;
  StopSpeak();
  ZibboSpeak = StartRoutine(PlayZibbo(theData[index].Sound));
}

// First speaks after 3 seconds, then again every 20, until the handle is stopped. `sound` comes by
// value because the routine outlives the call that started it.
Routine PlayGroundGamePanel::PlayZibbo(std::string sound) {
  co_await Seconds(3);
  while (true) {
    mascot_->PlayZibboState("playground_lesson", sound);
    co_await Seconds(20);
  }
}

// It glows, and the others lie in the shade.
void PlayGroundGamePanel::SingleOut(SceneObject& item) {
  // The layout goes off first, as it would otherwise rearrange the row when the children change
  // order. The shade then moves behind all entries in that order, and the item behind the shade,
  // so only the item lies above it.
  SceneObject* row = item.Parent();
  row->Get<HorizontalLayout>()->SetEnabled(false);
  const auto shade = object->Find("maskPanel");
  ShowSoftly(*shade, true);
  shade->SetParent(row, Keep::World);
  shade->MoveToLast();
  item.MoveToLast();
  for (SceneObject* entry : contentRectList) entry->Child(0)->SetActive(entry == &item);
}

Routine PlayGroundGamePanel::HandDeal(Ref<SceneObject> item) {
  // The frame's wait gives the new row time to be laid out before `SingleOut` switches its layout
  // off.
  co_await NextFrame();
  SingleOut(*item);
  co_await ShowNowAndThen(item->FindBelow<SkeletonView>(), "animation", 1);
}

void PlayGroundGamePanel::StopHand() {
  FirstEnterCor.Stop();
  if (leaderButton) leaderButton->FindBelow<SkeletonView>()->object->SetActive(false);
}

Routine PlayGroundGamePanel::ShowLoading() {
  StopHand();
  SingleOut(*contentRectList[Index]);
  object->Find("Introduce")->SetActive(false);
  buttonGroup->object->SetActive(false);
  const auto loading = object->Find("LoadingPanel");
  loading->SetActive(true);

  const Ref<Image> flash = contentRectList[Index]->Find("Flash")->Get<Image>();
  const Ref<SceneObject> bar = loading->Child(0);
  const float width = bar->Size().x;
  // The sine's argument is 30 times the share and stops at pi, so the flash is a single pulse: it
  // peaks at 0.3 after about 0.08 seconds and is gone after about 0.16. The clamp catches the tiny
  // negative sine of pi as a float.
  co_await Over(kLoadingSeconds, [=](float share) {
    flash->SetAlpha(0.3f * Clamp01(std::sin(
                               std::min(20 * share * kLoadingSeconds, std::numbers::pi_v<float>))));
    // With a full width of 600, a share of 0.05 would give 30, so 55 is shown. The bar starts to
    // grow at a share of about 0.09.
    bar->SetWidth(std::max(width * share, kShortestBar));
  });
}

}  // namespace nimbra
