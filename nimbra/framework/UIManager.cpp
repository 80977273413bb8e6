/*
 * Opens, finds, updates and closes the UI panels and sets up the canvases and cameras they are
 * shown with. Opening looks for a live panel of the class first; otherwise AddUI builds the screen
 * under the canvas for its type, lists the panel and calls its OnOpen. Closing runs OnClose and
 * destroys the panel's object, whose entry then reads null until the next AddUI clears it away. A
 * counter of sweeps lets CloseAll and CloseAllButNotices cancel openings still on their way.
 */
#include "nimbra/framework/UIManager.h"

#include "engine/core/Fields.h"
#include "engine/draw/Canvas.h"
#include "engine/screen/Screen.h"
#include "nimbra/framework/Curtain.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {
namespace {

constexpr float kWidestAspect = 2;  // beyond it the auto-scaled canvases keep their height

std::string_view NameOf(RenderType type) {
  // Indexed by the value of RenderType, so the order must agree.
  constexpr std::string_view kNames[] = {"NONE", "Nomarl", "AutoScale", "Notify",
                                         "AutoScaleNotify"};
  return kNames[static_cast<int>(type)];
}

std::string ScreenOf(const std::type_info& panel) { return "UI/" + TypeName(panel); }

}  // namespace

void UIManager::Describe(Fields& fields) {
  fields("UIMasked", Optional(UIMasked))("UICamera", UICamera)("TransCamera", TransCamera);
  fields("canvas", _canvas)("notify", _notify);
  fields("autoScale", _autoScale)("autoScaleNotify", _autoScaleNotify);
}

void UIManager::OnCreate() {
  XSingleton::OnCreate();
  FitToScreen(this, [this] {
    // 21:9 is 2.33 and matches the height; 16:9 is 1.78 and matches both.
    const bool isLong = UICamera->Aspect() > kWidestAspect;
    for (Canvas* canvas : Refs<Canvas>{_autoScale, _autoScaleNotify})
      canvas->SetMatch(isLong ? Canvas::Match::Height : Canvas::Match::Both);
  });
}

// The stage updates the panels that are shown.
void UIManager::OnUpdate() {
  // By index and with the size read anew, because a panel's OnUpdate may open another and so
  // change the list.
  for (size_t i = 0; i < panels_.size(); ++i) {
    UIPanel* panel = panels_[i].panel;
    if (panel && !panel->IsLive()) Guarded([panel] { panel->OnUpdate(); });
  }
}

// --- Opening ---

UIPanel* UIManager::Find(const std::type_info& type) const {
  for (const Entry& entry : panels_)
    if (*entry.type == type && entry.panel) return entry.panel;
  return nullptr;
}

UIPanel* UIManager::Open(Kind kind, RenderType type) {
  const std::string name = TypeName(*kind.type);
  if (UIPanel* open = Find(*kind.type)) {
    Print("Get UI By Name:{0} use type {1}", name, NameOf(type));
    // An open panel stays on the canvas it has; the type asked for only reaches the log.
    open->object->MoveToLast();
    return open;
  }

  Print("Open UI by name :{0} use Type:{1}", name, NameOf(type));
  if (ScreenExists(ScreenOf(*kind.type))) return AddUI(kind, type);
  LogError(name + " panel is null when opening");
  return nullptr;
}

void UIManager::OpenLater(Kind kind, RenderType type, Completion load,
                          std::function<void(UIPanel*)> opened) {
  DelayReal(0, [=, this, sweeps = sweeps_] {
    // All were closed since the request: whoever waits is released, but no panel opens and
    // `opened` is not called.
    if (sweeps != sweeps_) return load.Complete();
    UIPanel* panel = Find(*kind.type);
    if (panel) {
      panel->object->MoveToLast();
    } else if (ScreenExists(ScreenOf(*kind.type))) {
      Guarded([&] { panel = AddUI(kind, type); });
    } else {
      PrintError("Load UI res of {0} no found!", TypeName(*kind.type));
    }
    // Before the load completes, so that whoever awaited it finds the panel already filled in.
    if (panel) opened(panel);
    load.Complete();
  });
}

// Null if the screen is faulty, or if the panel throws or closes itself while it opens.
UIPanel* UIManager::AddUI(Kind kind, RenderType type) {
  const Ref<SceneObject> top = Instantiate(ScreenOf(*kind.type), ParentFor(type));
  if (!top) return nullptr;
  top->SetLocalScale(1);
  if (type == RenderType::NONE) top->GetOrAdd<Canvas>()->SetCamera(UICamera);

  const Ref<UIPanel> panel = kind.takeFrom(*top);
  if (!panel) return nullptr;
  std::erase_if(panels_, [](const Entry& entry) { return !entry.panel; });
  // Listed before OnOpen, so that a lookup made from there finds this panel instead of opening a
  // second one.
  panels_.push_back({kind.type, panel});
  try {
    panel->OnOpen();
  } catch (const std::exception& error) {
    LogException(error);
    CloseUIPanelEntity(panel);
  }
  // The Ref reads null if the panel was destroyed while it opened.
  return panel;
}

SceneObject* UIManager::ParentFor(RenderType type) const {
  switch (type) {
    case RenderType::NONE:
      return object;
    case RenderType::AutoScale:
      return _autoScale->object;
    case RenderType::Notify:
      return _notify->object;
    case RenderType::AutoScaleNotify:
      return _autoScaleNotify->object;
    default:
      return _canvas->object;
  }
}

// --- Closing ---

void UIManager::CloseUIPanelEntity(UIPanel* panel) {
  // Marked before OnClose runs, so that a close called from there returns at once.
  if (!panel || std::exchange(panel->closing_, true)) return;
  // Held apart from the panel, since OnClose may already destroy the object.
  const Ref<SceneObject> top = panel->object;
  Print("Close UI {0}", TypeName(typeid(*panel)));
  Guarded([panel] { panel->OnClose(); });
  if (top) top->Destroy();
}

void UIManager::CloseAll() {
  CloseAllButNotices();
  // Walks a copy, because OnClose may change the list; panels that have gone by then read null and
  // are skipped.
  for (const Entry& entry : std::vector(panels_)) CloseUIPanelEntity(entry.panel);
}

void UIManager::CloseAllButNotices() {
  // Openings on their way are dropped too, notices included.
  ++sweeps_;
  for (const Entry& entry : std::vector(panels_)) {
    // Only what hangs directly on the Notify canvas is spared; AutoScaleNotify panels close as
    // well.
    if (entry.panel && entry.panel->object->Parent() != _notify->object)
      CloseUIPanelEntity(entry.panel);
  }
}

// --- Mask, cameras and canvases ---

void UIManager::SetMasked(bool masked) {
  if (UIMasked) UIMasked->SetActive(masked);
}

void UIManager::ShowTransCam() {
  LogInfo("--显示过渡相机");
  // The curtain closes before the cameras change places, and HideTransCam opens it only after they
  // have changed back.
  Curtain::Current().Close();
  TransCamera->SetActive(true);
  UICamera->object->SetActive(false);
}

void UIManager::HideTransCam() {
  LogInfo("--隐藏过渡相机");
  TransCamera->SetActive(false);
  UICamera->object->SetActive(true);
  Curtain::Current().Open();
}

Canvas* UIManager::GetCanvas() const { return &*_canvas; }

float UIManager::GetCanvasScale() const { return _canvas->object->LocalScale().x; }

float UIManager::GetCanvasScaleFactor() const { return _canvas->ScaleFactor(); }

}  // namespace nimbra
