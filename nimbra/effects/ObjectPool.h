#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "engine/core/Log.h"

namespace nimbra {

// Keeps released things for reuse, the last one first. It makes none. T is a handle of some kind.
template <class T>
class ObjectPool {
 public:
  using Action = std::function<void(const T&)>;

  explicit ObjectPool(Action onGet = {}, Action onRelease = {})
      : m_ActionOnGet(std::move(onGet)), m_ActionOnRelease(std::move(onRelease)) {}

  int countInactive() const { return static_cast<int>(m_Stack.size()); }
  void AddObject(const T&) {}  // what is handed out is not counted

  // Of an empty pool: the empty value.
  T Get() {
    if (m_Stack.empty()) return {};
    T element = std::move(m_Stack.back());
    m_Stack.pop_back();
    if (m_ActionOnGet) m_ActionOnGet(element);
    return element;
  }

  void Release(T element) {
    if (!m_Stack.empty() && m_Stack.back() == element) {
      engine::LogError(
          "Internal error. Trying to destroy object that is already released to pool.");
      return;
    }
    if (m_ActionOnRelease) m_ActionOnRelease(element);
    m_Stack.push_back(std::move(element));
  }

 private:
  std::vector<T> m_Stack;
  Action m_ActionOnGet;
  Action m_ActionOnRelease;
};

}  // namespace nimbra
