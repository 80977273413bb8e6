#include "nimbra/playground/wardrobe/UISkinManager.h"

#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Animator.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/course/ExitCodes.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/playground/Places.h"
#include "nimbra/playground/wardrobe/SkinPreview.h"
#include "nimbra/playground/wardrobe/ZibboHomeScene.h"
#include "nimbra/props/NowAndThen.h"
#include "nimbra/service/DataAPIManager.h"
#include "nimbra/service/NimbraApi.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/widgets/UICenterLayout.h"
#include "nimbra/widgets/UIMouseClick.h"

namespace nimbra {
namespace {

constexpr float kChosenScale = 1.15f;
constexpr double kHintSeconds = 4;
constexpr double kTryOnSeconds = 2.4;
constexpr AITeacher kPersonas[] = {AITeacher::Zibbo, AITeacher::Corvan, AITeacher::Tessily};
constexpr Color kUnlit{0.8f, 0.8f, 0.8f, 0.8f};

float ZibboSays(const std::string& line) {
  return AudioManager::S().PlayZibboAudio("MonsterSound/" + line, 0.3f);
}

// The owned ones first, in their configured order; then the others, the cheapest first.
std::vector<AISKin> Sorted(const Assetbundle::SkinList& list,
                           const RPC::RES_GetSkin::ResultData& own) {
  std::vector<AISKin> skins;
  for (int i = 0; i < list.skins_size(); ++i)
    skins.push_back(
        {i, list.skins(i), i == own.active(), std::ranges::count(own.purchased(), i) > 0});
  std::ranges::stable_sort(skins, {}, [](const AISKin& skin) {
    return std::pair(!skin.actived, skin.actived ? skin.Index : skin.Config.cost());
  });
  return skins;
}

}  // namespace

void UISkinManager::InitTemplate() {
  for (const AITeacher persona : kPersonas)
    Bind(buttons[static_cast<int>(persona)], ToString(persona));
  Bind(lb_level, "lb_level");
  Bind(lb_buy_prices, "lb_buy_prices");
  Bind(Bt_wear, "Bt_wear");
  Bind(BuyRoot, "BuyRoot");
  Bind(TicketIntroducePanel, "TicketIntroducePanel");
  Bind(StarHint, "StarHint");
  Bind(RoomShade, "RoomShade");
  Bind(Content, "Content");
  preview_ = Find<SkinPreview>();
  ContentTableManager.InitFromLayout(Content);
}

void UISkinManager::InitModel() {
  for (const AITeacher persona : kPersonas)
    Wire(ToString(persona), [=, this] { ShowTeach(persona); });
  Wire("Start_Top", [this] {
    if (!TicketIntroducePanel->IsActive()) ShowIntro(true);
  });
  for (const char* name : {"CloseTicketIntroButton", "TickIntroExit"})
    Wire(name, [this] { ShowIntro(false); });
  Wire("Bt_wear", [this] { Wear(); });
  Wire("buy_cancel", [this] { HideBuy(); });
  Wire("buy_OK", [this] {
    if (!buying_.Running()) buying_ = StartRoutine(Buy());
  });
  OnMouseClick(FindChild<Button>("bt_exit"), {this, [this] { Exit(); }});
  for (const auto& [name, step] : {std::pair{"bt_left", 1}, {"bt_right", -1}}) {
    OnMouseClick(FindChild<Button>(name),
                 {this, [this, step] { Content->SetIndex(Content->CenterIndex() + step); }});
  }
}

void UISkinManager::Wire(std::string_view name, std::function<void()> action) {
  const auto button = FindChild<Button>(name);
  if (!button) return LogError("The wardrobe has no button " + std::string(name));
  button->onClick.Add(this, std::move(action));
}

void UISkinManager::Exit() {
  if (leaving_.Running()) return;
  leaving_ = DelayReal(0.5, [] {
    const ZibboHomeScene* scene = ZibboHomeScene::Current();
    const bool fromMap = scene && scene->bType == ZibboHomeScene::BackType::LobbyScene;
    if (fromMap && ApplicationManager::S().Url.Type == "6") return OpenPlayground(true);
    ApplicationManager::ExitNimbra(ExitCode::Done);
  });
}

// --- A persona's skins ---

void UISkinManager::ShowTeach(AITeacher ai, int skin_idx) {
  wanted_ = ai;
  switching_.Stop();
  switching_ = StartRoutine(DoShowTeach(ai, skin_idx));
}

Routine UISkinManager::DoShowTeach(AITeacher aITeacher, int skin_idx) {
  const auto configs = ApplicationManager::S().SkinConfigs;
  const auto* list = configs ? DataTransTool::GetSkinByTeacher(*configs, aITeacher) : nullptr;
  const auto query = NimbraApi::nimbra_skin_get_skins::CreateQuery();
  co_await SendWithWait(query->AddParam("species_name", ToString(aITeacher)), DataAPIManager::S());
  AskForBalance();
  co_await NextFrame();
  if (!list || !query->QueryRespons || query->QueryRespons->code() != 0) {
    wanted_ = current;
    co_return;
  }

  const bool keeps = skin_idx == kChosen && selecteditem && current == aITeacher;
  if (skin_idx == kChosen) skin_idx = keeps ? selecteditem->Skin.Index : kWorn;
  // An open dialog would now buy another skin than it was opened for, or one that is bought.
  const auto& bought = query->QueryRespons->result().purchased();
  if (BuyRoot->IsActive() && (!keeps || std::ranges::count(bought, skin_idx) > 0)) HideBuy();
  current = aITeacher;
  preview_->Info = *list;
  LightPersona(current);
  selecteditem = nullptr;
  filling_.Stop();
  filling_ = StartRoutine(FillRows(Sorted(*list, query->QueryRespons->result()), skin_idx));
}

// An answer that comes late would bring back stars that have been spent since.
void UISkinManager::AskForBalance() {
  const auto answer = [this, question = ++balanceAsked_](const RPC::RES_GetTicket* reply) {
    if (reply && reply->code() == 0 && question > balanceKnown_) {
      balanceKnown_ = question;
      SetBalance(reply->result().star_num());
      // Unless they were spent just now, on what the dialog offers.
      const bool lacks = selecteditem && selecteditem->Skin.Config.cost() > UserTicket;
      if (lacks && BuyRoot->IsActive() && !buying_.Running()) HideBuy();
    }
    balanceHeard_ = std::max(balanceHeard_, question);
    if (std::exchange(wantsToBuy_, false)) Wear();
  };
  NimbraApi::nimbra_user_get_ticket::CreateQuery()
      ->SetCallBack(this, answer)
      ->SendRequest(DataAPIManager::S());
}

void UISkinManager::SetBalance(int stars) {
  UserTicket = stars;
  lb_level->SetText(std::to_string(stars));
  ShowHint();
}

// Where the stars don't suffice for the chosen skin, or else for the cheapest, a hand points at
// their counter: a tap tells how to earn some. It goes soon, and for good once the child knows.
void UISkinManager::ShowHint() {
  const AISKin* wanted = selecteditem ? &selecteditem->Skin : nullptr;
  for (auto& row : ContentTableManager)
    if (wanted && wanted->actived) wanted = &row.Model.Skin;
  StarHint->SetActive(balanceKnown_ > 0 && !guiding_ && !knowsStars_ && wanted &&
                      !wanted->actived && wanted->Config.cost() > UserTicket);
  hinting_.Stop();
  hinting_ = Delay(kHintSeconds, [this] { StarHint->SetActive(false); });
}

void UISkinManager::LightPersona(std::optional<AITeacher> persona) {
  for (const AITeacher each : kPersonas) {
    SceneObject* head = buttons[static_cast<int>(each)]->object;
    head->Get<Image>()->color = each == persona.value_or(each) ? kWhite : kUnlit;
    head->SetLocalScale(each == persona ? kChosenScale : 1);
  }
}

Routine UISkinManager::FillRows(std::vector<AISKin> skins, int skin_idx) {
  const int count = static_cast<int>(skins.size());
  ContentTableManager.SetCount(count);
  int selected = 0;
  for (int i = 0; i < count; ++i) {
    SkinRowModel& row = ContentTableManager[i]->Model;
    row.SetSkin(skins[i]);
    row.OnClick = {this, [this](SkinRowModel& clicked) { OnItemClick(clicked); }};
    if (skin_idx == kWorn ? skins[i].IsWear : skins[i].Index == skin_idx) selected = i;
  }
  co_await EndOfFrame();

  // The first row stands at the left, not in the middle of an empty half.
  Content->ReCalLayout();
  Content->SetIndex(count > 1 ? std::max(selected, 1) : 0, true);
  count > 0 ? OnItemClick(ContentTableManager[selected]->Model) : ShowSelected();
}

void UISkinManager::OnItemClick(SkinRowModel& row) {
  selecteditem = &row;
  wantsToBuy_ = false;
  Print("Cost:{0}", row.Skin.Config.cost());
  Preview(row.Skin);
  ShowSelected();
  for (auto& each : ContentTableManager) each.Model.Select(&each.Model == &row);
}

void UISkinManager::Preview(const AISKin& skin) {
  const Assetbundle::SkinConfig& config = skin.Config;
  preview_->DisplaySkin(
      {current, 0.1f, config.skin_id(), config.idle(), config.action(), config.prop(), true});
}

void UISkinManager::ShowSelected() {
  ShowHint();
  const bool show = selecteditem && !selecteditem->Skin.IsOn() && !BuyRoot->IsActive();
  if (show) {
    Bt_wear->SetActive(true);
    Bt_wear->FindBelow<Text>()->SetText(selecteditem->Skin.actived ? "Wear it" : "Buy it");
  }
  if (Bt_wear->IsActive()) Bt_wear->Get<Animator>()->Play(show ? "show" : "hide");
}

// --- Buying and wearing ---

void UISkinManager::Wear() {
  if (!selecteditem || selecteditem->Skin.IsOn()) return;
  if (!selecteditem->Skin.actived) return ShowBuy(selecteditem->Skin);

  RPC::RE_ActivateSkin request;
  request.set_name(ToString(current));
  request.set_skin_idx(selecteditem->Skin.Index);
  const auto worn = [this, persona = current](const RPC::RES_ActivateSkin* reply) {
    if (!reply || reply->code() != 0) return;
    Refresh(persona, reply->result().skin_idx());
    ZibboSays(Format("wear{0}", RandomInt(1, 4)));
    preview_->PlayAction();
  };
  NimbraApi::nimbra_skin_activate_skin::CreateQuery()->SendRequest(DataAPIManager::S(), request,
                                                                   {this, worn});
}

void UISkinManager::ShowBuy(const AISKin& skin) {
  // Nobody knows yet whether the stars suffice: the answer will show it.
  if (balanceKnown_ == 0 && balanceHeard_ < balanceAsked_) return void(wantsToBuy_ = true);
  if (skin.Config.cost() > UserTicket) {
    if (Now().time > nextTime) nextTime = Now().time + ZibboSays("start_not_enough");
    return;
  }
  Bt_wear->SetActive(false);
  BuyRoot->SetActive(true);
  preview_->SetPaused(true);
  lb_buy_prices->SetText(std::to_string(skin.Config.cost()));
  FindChild<RawImage>("buy_icon")->texture = selecteditem->Template->IconBody->texture;
}

void UISkinManager::HideBuy() {
  BuyRoot->SetActive(false);
  preview_->SetPaused(false);
  ShowSelected();
}

Routine UISkinManager::Buy() {
  if (!selecteditem) co_return;
  const AITeacher persona = current;
  RPC::RE_SkinPurchase request;
  request.set_name(ToString(persona));
  request.set_skin_idx(selecteditem->Skin.Index);
  const auto query = NimbraApi::nimbra_skin_purchase_skin::CreateQuery();
  co_await SendWithWait(query, DataAPIManager::S(), request);
  if (!query->QueryRespons || query->QueryRespons->code() != 0) {
    // It may be bought all the same, or the stars were spent elsewhere: only the service knows.
    co_return persona == wanted_ ? ShowTeach(persona, kChosen) : AskForBalance();
  }

  // The new list may be slow or never come, and the skin must not be for sale meanwhile.
  for (auto& row : ContentTableManager) {
    AISKin skin = row.Model.Skin;
    skin.actived |= persona == current && skin.Index == request.skin_idx();
    row.Model.SetSkin(skin);
    row.Model.Select(selecteditem == &row.Model);
  }
  ZibboSays("buy_success");
  balanceKnown_ = balanceAsked_;
  SetBalance(query->QueryRespons->result().star_num());
  Refresh(persona, query->QueryRespons->result().skin_idx());
  HideBuy();
}

// Unless the child has turned to somebody else since.
void UISkinManager::Refresh(AITeacher persona, int skin_idx) {
  if (persona == wanted_) ShowTeach(persona, skin_idx);
}

void UISkinManager::ShowIntro(bool show) {
  AudioManager::S().PlayAudioClip(show ? "Playground/BuildingClick" : "Playground/menuclose");
  TicketIntroducePanel->SetActive(show);
  preview_->SetPaused(show);
  knowsStars_ = true;
  ShowHint();
}

// One buys and wears what the stars allow, and leaves.
void UISkinManager::ListAnswers(Answers& answers) const {
  if (switching_.Running() || buying_.Running() || leaving_.Running()) return;
  if (BuyRoot->IsActive()) return answers.Tap(object->Find("buy_OK"));
  const auto affordable = [this](const AISKin& skin) {
    return !skin.actived && skin.Config.cost() <= UserTicket;
  };
  if (selecteditem && !selecteditem->Skin.IsOn() &&
      (selecteditem->Skin.actived || affordable(selecteditem->Skin)))
    return answers.Tap(Bt_wear);
  for (auto& row : ContentTableManager) {
    if (affordable(row.Model.Skin) &&
        std::abs(row.Root()->AnchoredPosition().x) < Content->CellMin.x * 1.5f)
      return answers.Tap(row.Root());
  }
  answers.Tap(object->Find("bt_exit"));
}

// --- The first visit's guide ---

void UISkinManager::FirstEnterSkin(bool first, Callback<> callBack) {
  if (first) StartRoutine(Guide(std::move(callBack)));
}

Routine UISkinManager::Guide(Callback<> callBack) {
  guiding_ = true;
  ShowHint();
  const Ref<AudioSource> line = AudioManager::S().PlaySoundEffect("Zibbo/TurnZibboClothes", 0.2f);
  const auto clip = line ? line->clip : nullptr;
  RoutineHandle trying = StartRoutine(TryOn());
  RoomShade->SetActive(true);
  co_await GuideStep("FirstPanel");
  RoomShade->SetActive(false);
  trying.Stop();
  if (selecteditem) Preview(selecteditem->Skin);

  if (clip) AudioManager::S().StopSoundEffect(clip);
  AudioManager::S().PlayAudioClip("Zibbo/TurnTeacherClothes", 0.2f);
  LightPersona({});
  co_await GuideStep("SecondPanel");

  LightPersona(AITeacher::Zibbo);
  guiding_ = false;
  ShowHint();
  callBack();
}

// While the hand points at the card in the middle, he puts that skin on and off again.
Routine UISkinManager::TryOn() {
  co_await Until([this] { return selecteditem && ContentTableManager.Count() > 1; });
  while (true) {
    co_await Seconds(kTryOnSeconds / 2);
    Preview(ContentTableManager[Content->CenterIndex()]->Model.Skin);
    co_await Seconds(kTryOnSeconds);
    Preview(selecteditem->Skin);
    co_await Seconds(kTryOnSeconds / 2);
  }
}

// Until the panel is clicked, its hand points and rests in turns.
Routine UISkinManager::GuideStep(std::string name) {
  const Ref<SceneObject> panel = object->Find(name);
  Wire(name, [panel] {
    DissolveScreen();
    panel->SetActive(false);
  });
  panel->SetActive(true);
  const auto hand = panel->FindBelow<SkeletonView>();
  hand->StartRoutine(PointNowAndThen(hand));
  co_await Until([panel] { return !panel->IsActive(); });
}

}  // namespace nimbra
