#pragma once

#include <memory>
#include <string>
#include <vector>

#include "nimbra/framework/UIPanel.h"
#include "nimbra/framework/XSingleton.h"

namespace engine {
class Camera;
class Canvas;
}  // namespace engine

namespace nimbra {

// Where a panel hangs. From the bottom up: Nomarl, AutoScale, AutoScaleNotify, Notify. A panel of
// type NONE brings a canvas of its own.
enum class RenderType { NONE, Nomarl, AutoScale, Notify, AutoScaleNotify };

// Owns the canvases and the open panels, at most one of each class.
class UIManager : public XSingleton<UIManager> {
 public:
  // A panel on its way: await it, then read `Panel()`, which is null if its screen is missing.
  template <class T>
  class LoadUIResourcesAsync : public Completion {
   public:
    Found<T> Panel() const { return Found(panel_->Get()); }

   private:
    friend class UIManager;
    LoadUIResourcesAsync() : Completion(Pending()) {}
    std::shared_ptr<Ref<T>> panel_ = std::make_shared<Ref<T>>();
  };

  void Describe(Fields& fields) override;

  // The open panel of that class or a new one, on top of its siblings; null without its screen.
  template <class T>
  Found<T> OpenUIPanel(RenderType type = RenderType::Nomarl) {
    return Found(static_cast<T*>(Open(KindOf<T>(), type)));
  }
  template <class T>
  Found<T> OpenNoticeUI() {
    return OpenUIPanel<T>(RenderType::Notify);
  }
  template <class T>
  Found<T> OpenWithCanvas() {
    return OpenUIPanel<T>(RenderType::NONE);
  }
  template <class T>
  LoadUIResourcesAsync<T> OpenUIPanelAsync(RenderType type = RenderType::Nomarl,
                                           Callback<T*> callback = {}) {
    const LoadUIResourcesAsync<T> load;
    OpenLater(KindOf<T>(), type, load, [load, callback](UIPanel* panel) {
      *load.panel_ = static_cast<T*>(panel);
      callback(load.Panel());
    });
    return load;
  }

  template <class T>
  Found<T> GetUIPanel() const {
    return Found(static_cast<T*>(Find(typeid(T))));
  }
  template <class T>
  void CloseUIPanel() {
    CloseUIPanelEntity(GetUIPanel<T>());
  }
  void CloseUIPanelEntity(UIPanel* panel);
  void CloseAll();  // those on their way never open
  void CloseAllButNotices();

  // These never make a manager.
  template <class T>
  static Found<T> TryGetUI() {
    return IsCreated() ? S().GetUIPanel<T>() : nullptr;
  }
  template <class T>
  static bool TryGetUIPanel(T*& panel) {
    return (panel = TryGetUI<T>());
  }
  template <class T>
  static void TryClose() {
    if (IsCreated()) S().CloseUIPanel<T>();
  }

  // The mask takes every tap while a scene changes.
  void SetMasked(bool masked);
  // The transition camera stands in for the UI's while a course starts.
  void ShowTransCam();
  void HideTransCam();

  Canvas* GetCanvas() const;
  float GetCanvasScale() const;        // world units for one canvas unit
  float GetCanvasScaleFactor() const;  // pixels for one canvas unit

  Ref<SceneObject> UIMasked;
  Ref<Camera> UICamera;
  Ref<SceneObject> TransCamera;

 private:
  struct Kind {
    const std::type_info* type;
    UIPanel* (*takeFrom)(SceneObject& top);
  };
  struct Entry {
    const std::type_info* type;
    Ref<UIPanel> panel;
  };

  template <class T>
  static Kind KindOf() {
    return {&typeid(T), [](SceneObject& top) -> UIPanel* { return top.GetOrAdd<T>(); }};
  }

  void OnCreate() override;
  void OnUpdate() override;
  UIPanel* Find(const std::type_info& type) const;
  UIPanel* Open(Kind kind, RenderType type);
  void OpenLater(Kind kind, RenderType type, Completion load, std::function<void(UIPanel*)> opened);
  UIPanel* AddUI(Kind kind, RenderType type);
  SceneObject* ParentFor(RenderType type) const;

  Ref<Canvas> _canvas;
  Ref<Canvas> _notify;
  Ref<Canvas> _autoScale;
  Ref<Canvas> _autoScaleNotify;
  std::vector<Entry> panels_;  // in the order in which they were opened
  int sweeps_ = 0;             // how often all were closed
};

}  // namespace nimbra
