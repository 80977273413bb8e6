// Who hears of the pointer: what a `Touch` tells and a `Hand` looks for.
#pragma once

#include <type_traits>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/draw/Graphic.h"
#include "engine/draw/Picking.h"
#include "engine/ui/Pointer.h"

namespace engine {

using Receivers = Refs<Component>;

inline SceneObject* ObjectAt(Vec2 screen, const Scenery& scenery = {}) {
  const Graphic* graphic = GraphicAt(screen, scenery);
  return graphic ? graphic->object : nullptr;
}

// The live components of an object that are that kind of handler and want its events now.
template <class Handler>
Receivers ReceiversOn(const SceneObject* object) {
  Receivers receivers;
  if (!object) return receivers;
  for (const auto& component : object->Components()) {
    const auto* handler = dynamic_cast<const Handler*>(component.get());
    if (!handler || !component->IsLive()) continue;
    if constexpr (std::is_same_v<Handler, PressHandler>) {
      if (!handler->TakesPresses()) continue;
    } else if constexpr (std::is_same_v<Handler, DragHandler>) {
      if (!handler->TakesDrags()) continue;
    }
    receivers.emplace_back(component.get());
  }
  return receivers;
}

// The nearest object with such receivers, from `object` upwards.
template <class Handler>
SceneObject* TakerFrom(SceneObject* object) {
  while (object && ReceiversOn<Handler>(object).empty()) object = object->Parent();
  return object;
}

// A receiver may destroy the others, so each is looked up only when its turn comes.
template <class Handler, class Parameter, class Argument>
void Tell(const Receivers& receivers, void (Handler::*hear)(Parameter), Argument& argument) {
  for (const Ref<Component>& receiver : receivers) {
    if (auto* handler = dynamic_cast<Handler*>(receiver.Get())) {
      Guarded([&] { (handler->*hear)(argument); });
    }
  }
}

}  // namespace engine
