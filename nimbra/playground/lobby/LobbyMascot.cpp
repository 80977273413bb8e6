/*
 * Brings the mascot onto the map, animates him there and takes him off again. ShowZibbo loads the
 * worn skin and sets `current`, on which the other methods depend: while it is null, they play
 * nothing. Each state falls back to the idle when it ends, except the leaving one, which destroys
 * him. While he leaves, `leaving_` keeps other states from cutting in.
 */
#include "nimbra/playground/lobby/LobbyMascot.h"

#include "engine/draw/Camera.h"
#include "engine/model/ModelAnimation.h"
#include "engine/screen/Screen.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/mascot/ABStateMachine.h"
#include "nimbra/lesson/mascot/LittleMonster.h"
#include "nimbra/schema/assetbundle.pb.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int kTapsToTickle = 5;

}  // namespace

Routine LobbyMascot::ShowZibbo() {
  const ApplicationManager& app = ApplicationManager::S();
  const Assetbundle::SkinConfig* skin = app.WearSkinByTeacher(AITeacher::Zibbo);
  const auto loader = skin ? AssetBundleManager::S().GetLoaderByPath(skin->path()) : nullptr;
  if (!loader) co_return;
  const auto request = loader->LoadAssetAsync();
  co_await request;
  if (!request.Asset()) co_return;

  // The former mascot goes only now that the new skin has loaded, so a failed load leaves him
  // standing.
  DestroyZibbo();
  zibboobj = Instantiate("Playground/Mascot");
  zibboobj->SetActive(false);
  const Ref<SceneObject> model = request.Asset()->Clone(&*zibboobj->Find("Stand"));
  model->SetActive(true);
  const auto machine = std::make_shared<ABStateMachine>(app.SkinConfigs->config(),
                                                        model->GetOrAdd<ModelAnimation>());
  co_await machine->Init({});

  zibboobj->SetActive(true);
  Instantiate("ZibboShadow", model);
  SetLayer(zibboobj, LayerNamed("Monster"));
  current = zibboobj->FindBelow<LittleMonster>();
  current->SetAnimator(machine, zibboobj->FindBelow<Camera>());
}

Routine LobbyMascot::PlayGameHideZibbo() {
  if (!current) co_return;
  leaving_ = true;
  const Callback<> gone{this, [this] { DestroyZibbo(); }};
  // If the animation does not start, `gone` is called by hand; else he would stay and the wait
  // below would not end.
  if (!current->PlayAnimation("playground_out", ZibboAncherType::ZibboLobby, gone)) gone();
  co_await Until([this] { return !current; });
}

void LobbyMascot::DestroyZibbo() {
  if (zibboobj) zibboobj->Destroy();
  leaving_ = false;
}

float LobbyMascot::PlayZibboState(const std::string& name, const std::string& sound) {
  // Another animation would take the place of his leaving, for which a game waits.
  if (!current || leaving_) return 0;
  // The idle ends in this same callback, so it starts itself over and over until another state
  // takes its place.
  current->PlayAnimation(name, ZibboAncherType::ZibboLobby,
                         {this, [this] { PlayZibboState("playground_idle"); }});
  return sound.empty() ? 0 : AudioManager::S().PlayZibboAudio("Playground/" + sound, 0.5f);
}

// Taps 1 to 4 play the small reaction and block further taps for 0.3 s. The fifth wraps the count
// to 0, plays the big one and blocks for 2 s. A tap during the block is not counted.
void LobbyMascot::TouchZibbo() {
  if (Now().time < cdTime) return;
  touchCount = (touchCount + 1) % kTapsToTickle;
  cdTime = Now().time + (touchCount == 0 ? 2 : 0.3);
  PlayZibboState(touchCount == 0 ? "playground_idle_touch_02" : "playground_idle_touch_01");
}

}  // namespace nimbra
