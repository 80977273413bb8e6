/*
 * Defines the interface of an event bus and the singleton behind it, which passes its calls to an
 * `EventPool`. Handlers are registered under an integer id, and `Fire` runs those whose id equals
 * the `Id()` of the arguments before it returns. When the singleton is destroyed, all
 * registrations go with it.
 */
#pragma once

#include "nimbra/effects/EventPool.h"
#include "nimbra/framework/XSingleton.h"

namespace nimbra {

class EventArguments {
 public:
  virtual ~EventArguments() = default;
  virtual int Id() const = 0;
};

class IEventManager {
 public:
  using Handler = EventHandler<EventArguments>;

  virtual ~IEventManager() = default;
  // Counts ids, not handlers. An id whose last handler was taken off still counts, as its empty
  // list stays in the map.
  virtual int EventHandlerCount() const = 0;
  virtual int EventCount() const = 0;
  virtual int Count(int id) const = 0;
  virtual bool Check(int id, const Handler& handler) const = 0;
  // Duplicates are kept: a handler registered twice for an id is called twice per event. An empty
  // handler throws.
  virtual void Rigister(int id, const Handler& handler) = 0;
  // Takes off one registration, the first that matches; throws if the id or the handler is not
  // registered.
  virtual void UnRigister(int id, const Handler& handler) = 0;
  // Called only for events whose id has no handler at the time of firing.
  virtual void SetDefaultHandler(Handler handler) = 0;
  virtual void Fire(Object* sender, const EventArguments& arguments) = 0;
};

// The app's event bus. What is fired is handled at once.
class EventManager : public XSingleton<EventManager>, public IEventManager {
 public:
  int EventHandlerCount() const override { return _eventPool.EventHandlerCount(); }
  int EventCount() const override { return _eventPool.EventCount(); }
  int Count(int id) const override { return _eventPool.Count(id); }
  bool Check(int id, const Handler& handler) const override {
    return _eventPool.Check(id, handler);
  }
  void Rigister(int id, const Handler& handler) override { _eventPool.Rigister(id, handler); }
  void UnRigister(int id, const Handler& handler) override { _eventPool.UnRigister(id, handler); }
  void SetDefaultHandler(Handler handler) override { _eventPool.SetDefaultHandler(handler); }
  // The arguments are not stored, so they need to live only as long as this call.
  void Fire(Object* sender, const EventArguments& arguments) override {
    _eventPool.FireNow(sender, arguments);
  }

 private:
  void OnUpdate() override { _eventPool.Update(); }
  void OnDestroy() override { _eventPool.Clear(); }

  EventPool<EventArguments> _eventPool;
};

}  // namespace nimbra
