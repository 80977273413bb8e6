/*
 * Runs the house in which the mascot walks between three rooms, changes costume, eats candy and
 * takes an exam. OnUpdate turns the pointer into petting or a tap, and Tap acts on the name of the
 * object hit. A walk goes through Goto, which opens the doors and three seconds later calls Enter
 * to switch light, music, camera and mascot together. CanTouch is the shared lock: a walk, the
 * costumes, the candy table and the exam turn it off, and their end turns it on again. Init has to
 * come first, as it makes the bodies and picks the current one.
 */
#include "nimbra/playground/home/ZibboHomeManager.h"

#include "engine/core/Fields.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/RawImage.h"
#include "engine/media/AudioSource.h"
#include "engine/model/Colliders.h"
#include "engine/model/ModelAnimation.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Input.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/playground/home/CandyDrag.h"
#include "nimbra/playground/home/HomeZibbo.h"
#include "nimbra/playground/home/ZibboHomeHUD.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

constexpr float kReach = 10;
// A press on him of less than 0.3 s is a tap, and one of more than 0.5 s becomes petting. In
// between, letting go just calls StopTouch.
constexpr double kLongestTap = 0.3;
constexpr double kSecondsToPetting = 0.5;
constexpr int kCandiesOfAKind = 10;
constexpr float kPaleness = 0.56f;  // of his likeness in the mirror

void Drive(Animator& car) {
  // A tap while the car is still on its way does nothing. Once it has arrived, the next tap sends
  // it the other way.
  if (car.NormalizedTime() >= 1) car.Play(car.IsIn("Go") ? "Back" : "Go");
}

// Behind a closed door a room is not drawn.
void Furnish(const ZibboHomeManager::Room& room, bool shown) {
  room.object->Find("Furniture")->SetActive(shown);
}

}  // namespace

void ZibboHomeManager::Describe(Fields& fields) {
  fields("LivingRoom", LivingRoom.object)("LivingRoomLight", LivingRoom.light);
  fields("CloakRoom", CloakRoom.object)("CloakRoomLight", CloakRoom.light);
  fields("CandyRoom", CandyRoom.object)("CandyRoomLight", CandyRoom.light);
  fields("LivingRoomMusic", LivingRoom.music)("CloakRoomMusic", CloakRoom.music);
  fields("CandyRoomMusic", CandyRoom.music);
  fields("LivingRoomDoor", LivingRoomDoor)("LivingRoomDoor2", LivingRoomDoor2);
  fields("CloakRoomDoor", CloakRoomDoor)("CandyRoomDoor", CandyRoomDoor);
  fields("HomeHud", HomeHud)("MainCamera", MainCamera)("ZibboGroup", ZibboGroup);
  fields("CostumePanel", CostumePanel)("CostumeScrollView", CostumeScrollView);
  fields("InfoPanel", InfoPanel)("ClassPanel", ClassPanel)("ClassZibbo", ClassZibbo);
  fields("Likeness", Likeness);
  fields("DoorAudioSource", DoorAudioSource)("PositiveZibboVoice", PositiveZibboVoice);
  fields("GuideZibboVoice", GuideZibboVoice)("Guide0ZibboVoice", Guide0ZibboVoice);
  fields("PassZibboVoice", PassZibboVoice)("FailZibboVoice", FailZibboVoice);
  fields("ZibboHP", ZibboHP)("isFirstClass", _isFirstClass);
  fields.Operation("OpenCloak", [this] { OpenCloak(); });
  fields.Operation("CloseCloak", [this] { CloseCloak(); });
  fields.Operation("CloseInfoPanel", [this] { CloseInfoPanel(); });
}

void ZibboHomeManager::Init(const Refs<SceneObject>& skins, const ModelAnimation& animator) {
  // Bodies are added in the order of the skins, so that an index in Zibbos means the same costume
  // as in CostumeCheck.
  for (const SceneObject* skin : skins) {
    const auto body = Instantiate("Home/Body", ZibboGroup);
    SceneObject* model = skin->Clone(&*body->Find("Stand"));
    ResetTRS(model);
    model->SetActive(true);
    model->GetOrAdd<ModelAnimation>()->clips = animator.clips;
    SetLayerRecursively(body, LayerNamed("Monster"));
    Zibbos.emplace_back(body->Get<HomeZibbo>());
  }
  // Stored before anything here moves the camera, since CameraFor builds the view of each room
  // from it.
  _defaultCameraPosition = MainCamera->object->LocalPosition();
  CanTouch = true;
  ShowZibbo(Zibbos.at(0));
  ShowLikeness();

  _candyCount.fill(kCandiesOfAKind);
  for (int kind = 0; kind < std::ssize(_candyCount); ++kind)
    HomeHud->SetCandyText(kind, kCandiesOfAKind);
  HomeHud->UpdateHpImage();
}

HomeZibbo& ZibboHomeManager::CurrentZibbo() const { return *_currentZibbo; }

void ZibboHomeManager::ShowZibbo(HomeZibbo* zibbo) {
  // Hidden first and shown last, so that he stays visible if the same one is passed again.
  if (_currentZibbo) _currentZibbo->object->SetActive(false);
  _currentZibbo = zibbo;
  zibbo->object->SetActive(true);
}

void ZibboHomeManager::MoveCamera(Vec3 place) { Tween::MoveLocal(MainCamera->object, place, 0.3f); }

// --- Touches ---

SceneObject* ZibboHomeManager::Pointed() const {
  const auto hit = Raycast(MainCamera->GetView().ScreenRay(Service<Input>().Position()), kReach);
  return hit ? hit->collider->object : nullptr;
}

void ZibboHomeManager::OnUpdate() {
  if (!CanTouch) return;
  const Input& input = Service<Input>();
  const bool down = input.IsDown() || input.WentDown();
  // A press that a button has taken doesn't reach the house.
  SceneObject* hit = (down || input.WentUp()) && !input.Selected() ? Pointed() : nullptr;
  // An empty name means that he isn't pressed, which ends a running press when the finger lifts or
  // slides off him. This comes before Tap, which may turn touches off and so keep Pet from being
  // called.
  Pet(down && hit ? hit->name : "");
  if (hit && input.WentUp()) Tap(*hit);
}

void ZibboHomeManager::Pet(const std::string& part) {
  if (part == "Head" || part == "Body") {
    lastTouchName = part;
    if (beginTime < 0) beginTime = Now().time;
    // The time is tested first, so that the flag is set only when the half second is over. From
    // then on the flag keeps StartTouch to one call per press.
    if (Now().time - beginTime > kSecondsToPetting && !std::exchange(showTouch, true))
      _currentZibbo->StartTouch();
    return;
  }
  if (beginTime < 0) return;
  // The start goes back to -1 whichever way the press ends. Let go after 0.2 s, it is a tap on the
  // part touched last; after 0.4 s or 2 s, StopTouch follows.
  if (Now().time - std::exchange(beginTime, -1) < kLongestTap)
    return lastTouchName == "Head" ? _currentZibbo->PlayTouchHead()
                                   : _currentZibbo->PlayTouchBody();
  showTouch = false;
  _currentZibbo->StopTouch();
}

void ZibboHomeManager::Tap(SceneObject& hit) {
  // Objects are told apart by name alone, so one that is renamed in the scene no longer reacts.
  // Head and Body don't appear here because Pet deals with them.
  const std::string& name = hit.name;
  if (name == CandyRoomDoor->name) return GotoCandyRoom();
  if (name == CloakRoomDoor->name) return GotoCloakRoom();
  if (name == LivingRoomDoor->name) return GotoLivingRoom();
  if (name == LivingRoomDoor2->name) return GotoLivingRoom2();
  if (name == "prop") return OpenCloak();
  if (name == "book") return OpenInfoPanel();
  if (name == "candy_01") return HomeHud->OpenCandyTable();
  if (name == "bookcase") return StartLesson();
  if (name == "RightLeg" && !InCandyGame) return _currentZibbo->PlayTouchRLeg();
  if (name == "LeftLeg" && !InCandyGame) return _currentZibbo->PlayTouchLLeg();
  if (name == "car") return Drive(*hit.Get<Animator>());
  // Toggles between 1 and 1.5; the comparison with 1.1 leaves room for rounding.
  if (name.starts_with("photo")) return hit.SetLocalScale(hit.LocalScale().x > 1.1f ? 1 : 1.5f);
  if (name == "globe") hit.Get<Animator>()->Play("rotate");
}

// All that is in a room, and then its doors.
void ZibboHomeManager::ListAnswers(Answers& answers) const {
  if (!_currentZibbo) return;
  for (const CandyDrag* candy : object->FindAllBelow<CandyDrag>(Among::Shown))
    answers.TryOut(candy->object, _currentZibbo->object->Find("Head"));
  for (const Button* costume : CostumeScrollView->FindAllBelow<Button>(Among::Shown))
    answers.TryOut(costume->object);
  // OnUpdate ignores the house now, so the list ends with the candies and costumes.
  if (!CanTouch) return;

  const std::array doors{CloakRoomDoor, CandyRoomDoor, LivingRoomDoor, LivingRoomDoor2};
  for (const BoxCollider* thing : object->FindAllBelow<BoxCollider>(Among::Shown)) {
    if (std::ranges::count(doors, Ref(thing->object)) == 0) answers.TryOut(thing->object);
  }
  for (SceneObject* door : doors) answers.TryOut(door);
}

// --- Rooms ---

void ZibboHomeManager::GotoLivingRoom() { Goto(LivingRoom, LivingRoomDoor, CloakRoomDoor, true); }
void ZibboHomeManager::GotoLivingRoom2() {
  Goto(LivingRoom, LivingRoomDoor2, CandyRoomDoor, false);
}
// The rooms lie in a row: cloak room on the left, living room in the middle, candy room on the
// right. The last argument says whether he walks to the right.
void ZibboHomeManager::GotoCloakRoom() { Goto(CloakRoom, CloakRoomDoor, LivingRoomDoor, false); }
void ZibboHomeManager::GotoCandyRoom() { Goto(CandyRoom, CandyRoomDoor, LivingRoomDoor2, true); }

// A doorway has a door on either side of its wall. Both open the way he walks.
void ZibboHomeManager::Goto(const Room& room, SceneObject* door, SceneObject* pairedDoor,
                            bool right) {
  if (!CanTouch || room.light->IsActive()) return;
  for (SceneObject* leaf : Refs<SceneObject>{door, pairedDoor})
    Tween::RotateBy(leaf, right ? -55.0f : 55.0f, 0.5f);
  right ? _currentZibbo->GotoRightDoor() : _currentZibbo->GotoLeftDoor();
  DoorAudioSource->Play();
  // Enter has hidden the furniture of the rooms he isn't in; it must be back before the open door
  // shows it.
  Furnish(room, true);
  CanTouch = false;
  CloseDoor();
  if (CloakRoom.light->IsActive()) Tween::Fade(Likeness, 0, 0.5f).After(1);  // he has passed it
  // The reference outlives the delay because the rooms passed in are members of this object. Until
  // Enter runs, the old room keeps its light, and the test above relies on that.
  Delay(3, [this, &room] {
    DissolveScreen();
    Enter(room);
  });
}

void ZibboHomeManager::CloseDoor() {
  // The doors start to close at 2.3 s and are shut at 2.5 s, before the change of room at 3 s. The
  // angle is absolute, so it undoes a turn in either direction.
  Delay(2.3, [this] {
    for (SceneObject* door :
         Refs<SceneObject>{LivingRoomDoor, LivingRoomDoor2, CloakRoomDoor, CandyRoomDoor})
      Tween::Rotate(door, Vec3(-90, 0, 0), 0.2f);
  });
}

void ZibboHomeManager::Enter(const Room& room) {
  // Rooms are compared by address, so the argument must be one of these three members and not a
  // copy.
  for (const Room* each : {&LivingRoom, &CloakRoom, &CandyRoom}) {
    each->light->SetActive(each == &room);
    Furnish(*each, each == &room);
    each == &room ? void(each->music->Play()) : each->music->Stop();
  }
  MainCamera->object->SetLocalPosition(CameraFor(room));
  _currentZibbo->object->SetLocalPosition(
      &room == &LivingRoom ? Vec3(0.17f, 0, -0.17f) : Vec3(room.object->LocalPosition().x, 0, 0));
  _currentZibbo->SetIdle();
  Likeness->SetAlpha(&room == &CloakRoom ? kPaleness : 0);
  CanTouch = true;
  HomeHud->UpdateHUD();
}

Vec3 ZibboHomeManager::CameraFor(const Room& room) const {
  Vec3 place = _defaultCameraPosition;
  // Only x differs: a room at x = 5 is seen from x = 5, with the default y and z.
  if (&room != &LivingRoom) place.x = room.object->LocalPosition().x;
  return place;
}

// --- Costumes ---

void ZibboHomeManager::OpenCloak() {
  CanTouch = false;
  MoveCamera({1.45f, 0.25f, 0.9f});
  CostumePanel->SetActive(true);
  HomeHud->DisplayWaysOut(false);
  SlideIn(*CostumeScrollView, {-700, 0});
}

void ZibboHomeManager::CloseCloak() {
  CanTouch = true;
  MoveCamera(CameraFor(CloakRoom));
  ShowSoftly(*CostumePanel, false);
  HomeHud->DisplayWaysOut(true);
}

void ZibboHomeManager::SelectCostume(int index) {
  // An index out of range and the costume he already wears both lead to 0. With 2 worn, choosing 2
  // takes it off; with 0 worn, nothing changes.
  if (index < 0 || index >= std::ssize(Zibbos) || index == _currentSelect) index = 0;
  if (index == _currentSelect) return;
  // Both calls go by _currentSelect, so the old mark must be cleared before the index changes.
  ShowCheck(false);
  _currentSelect = index;
  ShowCheck(true);
  ShowZibbo(Zibbos[index]);
  ShowLikeness();
  _currentZibbo->object->SetLocalPosition({CloakRoom.object->LocalPosition().x, 0, 0});
  _currentZibbo->PlayChangeCostume();
}

void ZibboHomeManager::ShowCheck(bool shown) {
  if (_currentSelect > 0 && _currentSelect < std::ssize(CostumeCheck))
    CostumeCheck[_currentSelect]->SetActive(shown);
}

// The mirror has the picture of what he wears.
void ZibboHomeManager::ShowLikeness() {
  // Without any skins there is one body but no card, and so no picture to take.
  if (_currentSelect >= std::ssize(CostumeCheck)) return;
  Likeness->texture = CostumeCheck[_currentSelect]->Parent()->FindBelow<RawImage>()->texture;
  Likeness->object->SetActive(Likeness->texture != nullptr);
}

void ZibboHomeManager::ShowInfo(bool shown) { ShowSoftly(*InfoPanel, shown); }

// --- The exam ---

void ZibboHomeManager::ShowExam(bool shown) {
  ShowSoftly(*HomeHud->object, !shown);  // behind the book
  ShowSoftly(*ClassPanel, shown);
}

void ZibboHomeManager::StartLesson() {
  ShowExam(true);
  // Taken before ShowZibbo replaces him, as ClassZibbo is to wear what he wore. EndLesson leaves
  // ClassZibbo as the current one, so a second lesson in a row has nothing to take over.
  const HomeZibbo& before = *_currentZibbo;
  ShowZibbo(ClassZibbo);
  if (&before != ClassZibbo) ClassZibbo->WearWhat(before);
  ClassZibbo->GotoClassPostion();
  Animator& car = *LivingRoom.object->Find("car")->Get<Animator>();
  if (car.IsIn("Go")) car.Play("Back");  // he reads where it has driven to
  CanTouch = false;
  (_isFirstClass ? Guide0ZibboVoice : GuideZibboVoice)->Play();
}

void ZibboHomeManager::EndLesson() {
  ShowExam(false);
  CanTouch = true;
  _currentZibbo->GotoDefaultPostion();
}

// --- Candy ---

void ZibboHomeManager::ZibboOpenMouth() { _currentZibbo->PlayOpenMouth(); }
void ZibboHomeManager::ZibboCloseMouth() { _currentZibbo->PlayCloseMouth(); }

void ZibboHomeManager::ZibboEatCandy(int index) {
  int& left = _candyCount.at(index);
  // None left: he shuts his mouth, and neither the count nor his fullness changes.
  if (left < 1) return ZibboCloseMouth();
  HomeHud->SetCandyText(index, --left);
  _currentZibbo->PlayEatCandy();
  // Kind 0 fills him by 4, kind 3 by 10. From 95, kind 1 would lead to 101 and is cut to 100.
  ZibboHP = std::min(ZibboHP + 2 * index + 4, 100);
  Print("ZibboHP: {0}", ZibboHP);
  HomeHud->UpdateHpImage();
}

}  // namespace nimbra
