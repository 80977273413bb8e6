/*
 * Runs the map: it wakes the buildings that have games, guides a first visit to one of them, and
 * passes taps on to the owner. `Wire` puts one gate before every button, which stays shut until
 * `TakeTaps` and, during the guide, for all buttons but the target. `ShowArrow` has to run before
 * `DealFirstLeadMask`, which chooses from the types collected there. A building's `interactable`
 * flag also serves as the record that it has a game. `HasSelectGame` and `hasClickExit` hold back
 * further choices once one is made.
 */
#include "nimbra/playground/lobby/PlayGroundPanel.h"

#include <numbers>

#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Curtain.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/playground/Places.h"
#include "nimbra/props/DriftingClouds.h"
#include "nimbra/props/NowAndThen.h"
#include "nimbra/schema/MapOrder.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/widgets/FillWordLayOut.h"

namespace nimbra {
namespace {

// By `LobbyGameType`: the building, its arrow and its sleeping mark.
constexpr const char* kParts[][3] = {
    {"AriPort", "AriArrow", "ariPortRest"},  {"Fireman", "FireArrow", "FiremanRest"},
    {"Museum", "MuseumArrow", "MuseumRest"}, {"Stadium", "StadiumArrow", "StadiumRest"},
    {"Train", "TrainArrow", "TrainRest"},    {"SandBeach", "SandBeachArrow", "SandBeachRest"},
};

// Earlier entries win when the guide chooses its game.
constexpr std::string_view PriorityList[] = {
    "DrumGame",  "PuzzleGame",       "SandyBeach",  "SodaGame",  "ZibboRunGame",
    "PlaneGame", "FireFightingGame", "WashClothes", "GhostGame", "TrainGame"};

constexpr float kSpotlight = 0.08f;  // of the map's width: the radius that is fully lit
constexpr float kChipMargin = 40;

// Null for a type that isn't in the table, so callers have to check.
const Attraction* AttractionOf(std::string_view type) {
  const auto found = std::ranges::find(kAttractions, type, &Attraction::type);
  return found == kAttractions.end() ? nullptr : &*found;
}

}  // namespace

void PlayGroundPanel::InitTemplate() {
  // The rows of `kParts`, the slots of `buildings_` and the values of `LobbyGameType` share one
  // order. `TapBuilding` casts its index straight to the enum, so a change to one order has to be
  // made in all three.
  for (size_t i = 0; i < buildings_.size(); ++i) {
    Bind(buildings_[i].button, kParts[i][0]);
    Bind(buildings_[i].arrow, kParts[i][1]);
    Bind(buildings_[i].rest, kParts[i][2]);
  }
  Bind(MaskPanel, "MaskPanel");
  Bind(HandSpine, "HandSpine");
  ticketMesGo = object->Find("TicketMessagePanel")->Parent();
  titleMesGo = object->Find("TitleMaskPanel")->Parent();
}

void PlayGroundPanel::InitModel() {
  Wire("TitleImage", [this] { ContentPanelShow(true); });
  for (const char* name : {"BackButton", "TitleMaskPanel"})
    Wire(name, [this] { ContentPanelShow(false); });
  Wire("Tickets", [this] {
    // The second condition keeps the opening sound from playing again while the message is already
    // up.
    if (!hasClickExit && !ticketMesGo->IsActive()) ShowTicketMessage(true);
  });
  for (const char* name : {"TicketIntroduceExit", "TicketMessagePanel"})
    Wire(name, [this] { ShowTicketMessage(false); });
  Wire("Exit", [this] {
    hasClickExit = true;
    OnEixt();
  });
  for (const char* name : {"Zibbo", "bt_zibbo"}) {
    Wire(name, [this] {
      if (!hasClickExit && !HasSelectGame) GoZibboHome();
    });
  }
  Wire("bt_touchZibbo", [this] {
    if (!HasSelectGame) OnTouchZibbo();
  });
  for (int i = 0; i < std::ssize(buildings_); ++i)
    Wire(kParts[i][0], [this, i] { TapBuilding(i); });

  const auto sky = object->FindBelow<DriftingClouds>();
  // One round is the map's width plus a cloud's, so that a cloud can leave the picture entirely.
  // Dividing it keeps the durations the same on any width: a round of 2500 gives speeds of 25,
  // 16.7 and 20.
  const float round = object->Size().x + object->Find("MoveCloud01")->Size().x;
  sky->Speeds = {round / 100, round / 150, round / 125};
  StartRoutine(RunTrains());
}

void PlayGroundPanel::Wire(std::string_view name, std::function<void()> action) {
  const Ref<Button> button = FindChild<Button>(name);
  if (!button) return LogError("The map has no button " + std::string(name));  // the others work
  button->onClick.Add(this, [=, this] {
    // Both conditions are read at the tap, not at the wiring, so the guide can start and end later
    // without touching the handlers.
    if (takesTaps_ && (!leaderTarget || leaderTarget == button)) action();
  });
}

void PlayGroundPanel::OnOpen() {
  for (const Building& building : buildings_) {
    building.button->object->FindBelow<SkeletonView>()->PlayThenLoop("Idle00_to_Idle01", "Idle01");
  }
}

void PlayGroundPanel::OnClose() { AudioManager::S().StopBGM(0.5f); }

// --- What it shows ---

void PlayGroundPanel::SetMessage(const Lecture::LobbyLecture& data) {
  for (const char* name : {"Left_BookName", "BookName"})
    FindChild<Text>(name)->SetText(data.course_name());
  FindChild<Text>("LW")->SetText(
      Format("L{0}W{1}", data.book_meta().book_level(), data.book_meta().week()));
  const auto cover = FindChild<RawImage>("TheTexture");
  // Hidden until a picture is found; without a cover page that has one, it stays so.
  cover->object->SetActive(false);
  for (const auto& [key, page] : InOrder(data.config().book_pages())) {
    if (!LectureDataParser::IsCoverPage(&page) || page.pic().empty()) continue;
    cover->texture = DownloadManager::S().GetDownloadedImage(page.pic());
    cover->object->SetActive(true);
    break;
  }

  // This object serves as the pattern for the chips. Each gets its width from its own text before
  // it joins the row, and the row is laid out once, after the last.
  const auto blank = object->Find("Word");
  FillWordLayOut& row = *blank->Parent()->Get<FillWordLayOut>();
  row.Reset();
  for (const auto& [key, word] : InOrder(data.config().words())) {
    SceneObject* chip = blank->Clone(blank->Parent());
    chip->SetActive(true);
    const auto label = chip->FindBelow<Text>();
    label->SetText(word.word());
    chip->SetWidth(label->PreferredWidth() + kChipMargin);
    row.AddChild(chip);
  }
  row.ReLayout();
  titleMesGo->SetActive(false);
}

void PlayGroundPanel::ShowArrow(const Lecture::LobbyLecture& games,
                                const std::vector<std::string>& newtype) {
  Refs<SceneObject> arrows{object->Find("ZibboArrow")};
  for (const Lecture::GameConfig& game : games.config().games()) {
    // Unknown types are recorded as well; `DealFirstLeadMask` checks again whether its choice has
    // a building.
    allGame.push_back(game.type());
    const Attraction* attraction = AttractionOf(game.type());
    if (!attraction) {
      PrintWarnning("UnKnow Game   {0}", game.type());
      continue;
    }
    const Building& building = buildings_[static_cast<int>(attraction->building)];
    if (attraction->mayBeNew && std::ranges::count(newtype, game.type()) > 0)
      building.arrow->Child(0)->SetActive(true);
    // True from the second game of the same building on. Skipping it keeps the arrow from entering
    // the list twice, which would move it by two steps a frame. The mark for new games is handled
    // above this line, so a later game can still set it.
    if (std::exchange(building.button->interactable, true)) continue;
    building.rest->SetActive(false);
    arrows.push_back(building.arrow);
  }
  StartRoutine(BobArrows(std::move(arrows)));
}

void PlayGroundPanel::ShowExitInfo() {
  suggestsExit_ = true;
  object->Find("ExitInfo")->SetActive(true);
}

void PlayGroundPanel::SetTickData(int num) {
  FindChild<Text>("lb_ticket")->SetText(std::to_string(num));
}

void PlayGroundPanel::DealTitleImagePanel(bool showState) {
  object->Find("TitleImage")->SetActive(showState);
  // The hint returns with the title only if `ShowExitInfo` was called before.
  object->Find("ExitInfo")->SetActive(showState && suggestsExit_);
}

void PlayGroundPanel::ContentPanelShow(bool isShow) {
  DealTitleImagePanel(!isShow);
  titleMesGo->SetActive(isShow);
  OnShowPanelCallBack(isShow);
}

void PlayGroundPanel::ShowTicketMessage(bool show) {
  AudioManager::S().PlayAudioClip(show ? "Playground/BuildingClick" : "Playground/menuclose");
  ticketMesGo->SetActive(show);
}

// The list comes by value, since the routine runs on after `ShowArrow` has returned.
Routine PlayGroundPanel::BobArrows(Refs<SceneObject> arrows) {
  for (SceneObject* arrow : arrows) arrow->SetActive(true);
  for (float time = 0;; co_await NextFrame()) {
    time += Now().delta;
    // This is a step added to the position, not the position itself. The sine is positive during
    // the first second and negative during the next, so the arrows rise and sink in turn, with a
    // period of 2 seconds.
    const Vec3 step{0, 2 * std::sin(std::numbers::pi_v<float> * time), 0};
    for (SceneObject* arrow : arrows) Shift(arrow, step);
  }
}

Routine PlayGroundPanel::RunTrains() {
  const Ref<SceneObject> trains[] = {object->Find("Train01"), object->Find("Train02")};
  // Read before anything moves, because each train's goal is the other's starting place.
  const Vec3 ends[] = {trains[0]->LocalPosition(), trains[1]->LocalPosition()};
  // The trains take turns: 5 seconds of travel, 3 of rest, then the other one. Each sets out every
  // 16 seconds and is first put back to its own start.
  for (int i = 0;; i = 1 - i) {
    trains[i]->SetLocalPosition(ends[i]);
    co_await Tween::MoveLocal(trains[i], ends[1 - i], 5).With(Ease::Linear);
    co_await Seconds(3);
  }
}

// --- Buildings ---

void PlayGroundPanel::TapBuilding(int index) {
  // A tap that can't open anything still ends the guide and makes the building beat.
  const bool opens = !hasClickExit && !HasSelectGame;
  if (opens) DissolveScreen();  // with the guide's shade and the sleeping marks still in it
  EndGuide();
  buildings_[index].button->object->FindBelow<SkeletonView>()->PlayThenLoop("Beat", "Idle01");
  if (!opens) return;
  // Set before the callback, so that a `BackPlayGround` called from within it isn't overwritten.
  SelectGame(true);
  OnSelectedGame(static_cast<LobbyGameType>(index));
}

void PlayGroundPanel::GoZibboHome() {
  // Only the flag is set here: `SelectGame(true)` would also hide the sleeping marks, and they
  // would be missing from the held picture.
  HasSelectGame = true;
  Curtain::Current().HoldPicture();  // with the map still in it
  Close();
  AudioManager::S().PlayAudioClip("Playground/BuildingClick");
  OpenWardrobe(true);
}

void PlayGroundPanel::BackPlayGround() { SelectGame(false); }

void PlayGroundPanel::SelectGame(bool selected) {
  HasSelectGame = selected;
  // A sleeping mark needs both: no choice is open, and the building has no game.
  for (const Building& building : buildings_)
    building.rest->SetActive(!selected && !building.button->interactable);
}

void PlayGroundPanel::ListAnswers(Answers& answers) const {
  if (!takesTaps_ || HasSelectGame || hasClickExit) return;
  for (const Building& building : buildings_) {
    // During the guide only its target counts, otherwise every building with a game. If no
    // building has one, the exit is offered below.
    const bool open =
        leaderTarget ? leaderTarget == building.button : building.button->interactable;
    if (open) answers.Tap(building.button->object);
  }
  const auto hasGame = [](const Building& building) { return building.button->interactable; };
  if (std::ranges::none_of(buildings_, hasGame)) answers.Tap(object->Find("Exit"));
}

// --- The first visit's guide ---

void PlayGroundPanel::DealFirstLeadMask() {
  // Goes through `PriorityList` in order and takes the first type that the lecture has: with
  // "TrainGame" and "SodaGame" that is "SodaGame", whatever their order in the lecture. Without a
  // match `TargetName` keeps its earlier value.
  const auto first = std::ranges::find_first_of(PriorityList, allGame);
  if (first != std::end(PriorityList)) TargetName = *first;
  const Attraction* attraction = AttractionOf(TargetName);
  if (!attraction) return PrintWarnning("Game Leader Unknow;   Type is -   {0}", TargetName);

  // From here on `Wire` lets only this button through. It is set after the check above, so an
  // unknown type can't lock the map.
  leaderTarget = buildings_[static_cast<int>(attraction->building)].button;
  const Vec2 point = object->ToLocal(leaderTarget->object->Find("Image")->Position());
  Material& shade = MaskPanel->material;
  shade.holeCenter = point;
  // On a map 1000 wide the softness is 60 and the radius 80 + 60 = 140. That leaves 80 fully lit,
  // with the fade outside it.
  shade.holeSoftness = kSpotlight * object->Size().x * 0.75f;
  shade.holeRadius = kSpotlight * object->Size().x + shade.holeSoftness;
  MaskPanel->object->SetActive(true);
  HandSpine->object->SetLocalPosition({point + Vec2(100, -100), 0});
  HandSpine->object->SetActive(true);
  leaderCor = StartRoutine(PointNowAndThen(HandSpine));
}

void PlayGroundPanel::EndGuide() {
  // Gives the other buttons their taps back. `TapBuilding` calls this on every tap, whether a
  // guide runs or not.
  leaderTarget = nullptr;
  leaderCor.Stop();
  MaskPanel->object->SetActive(false);
  HandSpine->object->SetActive(false);
}

}  // namespace nimbra
