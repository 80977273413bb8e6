#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// Is told of events while its owner lives. Its copies are the same handler: keep one to take it
// off again.
template <class T>
class EventHandler {
 public:
  EventHandler() = default;
  EventHandler(const Object* owner, std::function<void(Object* sender, const T&)> function)
      : callback_(std::make_shared<Callback<Object*, const T&>>(owner, std::move(function))) {}

  explicit operator bool() const { return callback_ && *callback_; }
  bool operator==(const EventHandler&) const = default;
  void operator()(Object* sender, const T& arguments) const {
    if (callback_) (*callback_)(sender, arguments);
  }

 private:
  std::shared_ptr<const Callback<Object*, const T&>> callback_;
};

// Hands events to the handlers of their `Id()`, at once or later. Misuse throws.
template <class T>
class EventPool {
 public:
  using Handler = EventHandler<T>;

  int EventHandlerCount() const { return static_cast<int>(_eventHandlers.size()); }  // of ids
  int EventCount() const { return static_cast<int>(_events.size()); }
  int Count(int id) const { return static_cast<int>(HandlersOf(id).size()); }

  bool Check(int id, const Handler& handler) const {
    return std::ranges::count(HandlersOf(id), Valid(handler)) > 0;
  }

  void Rigister(int id, const Handler& handler) {
    Valid(handler);
    _eventHandlers[id].push_back(handler);
  }

  void UnRigister(int id, const Handler& handler) {
    // One whose owner is being destroyed may still be taken off.
    if (handler == Handler()) Valid(handler);
    const std::string event = "Event '" + std::to_string(id) + "' ";
    if (!_eventHandlers.contains(id)) throw std::logic_error(event + "not exists any handler.");
    std::vector<Handler>& handlers = _eventHandlers[id];
    const auto entry = std::ranges::find(handlers, handler);
    if (entry == handlers.end()) throw std::logic_error(event + " not exists specified handler.");
    handlers.erase(entry);
  }

  void SetDefaultHandler(Handler handler) { _defaultHandler = std::move(handler); }

  // Waits for `Update`.
  void Fire(Object* sender, std::shared_ptr<const T> arguments) {
    if (arguments) _events.push_back({sender, std::move(arguments)});
  }

  // Handlers may come and go meanwhile: one that went is not told, one that came is next time.
  void FireNow(Object* sender, const T& arguments) {
    const int id = arguments.Id();
    const std::vector<Handler> handlers = HandlersOf(id);
    if (handlers.empty()) _defaultHandler(sender, arguments);
    for (const Handler& handler : handlers) {
      if (std::ranges::count(HandlersOf(id), handler)) handler(sender, arguments);
    }
  }

  void Update() {
    while (!_events.empty()) {
      const Event event = std::move(_events.front());
      _events.pop_front();
      FireNow(event.Sender, *event.EventArgs);
    }
  }

  void Clear() { *this = {}; }

 private:
  struct Event {
    Ref<Object> Sender;
    std::shared_ptr<const T> EventArgs;
  };

  static const Handler& Valid(const Handler& handler) {
    if (!handler) throw std::logic_error("Event handler is invalid.");
    return handler;
  }

  std::vector<Handler> HandlersOf(int id) const {
    const auto entry = _eventHandlers.find(id);
    return entry == _eventHandlers.end() ? std::vector<Handler>() : entry->second;
  }

  std::map<int, std::vector<Handler>> _eventHandlers;
  std::deque<Event> _events;
  Handler _defaultHandler;
};

}  // namespace nimbra
