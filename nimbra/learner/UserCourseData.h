#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "nimbra/learner/LESSON_TYPE.h"

namespace nimbra {

// A value for each page or word of each kind of lesson. What was never stored reads as 0.
template <class T>
class UserCourseData {
 public:
  void Save(LESSON_TYPE lessonType, int index, T value) {
    if (const int at = PlaceOf(lessonType, index); at < Length()) {
      entries_[at].value = value;
      return;
    }
    // A kind's entries stay together, in the order in which they came.
    const auto last =
        std::ranges::find(entries_.rbegin(), entries_.rend(), lessonType, &Entry::type);
    entries_.insert(last == entries_.rend() ? entries_.end() : last.base(),
                    {lessonType, index, value});
  }

  // Gives indexes 0 to count - 1 this value, unless that kind of lesson has entries already.
  void Init(LESSON_TYPE lessonType, int count, T value) {
    if (GetTypeCount(lessonType) > 0) return;
    for (int index = 0; index < count; ++index) entries_.push_back({lessonType, index, value});
  }

  T GetData(LESSON_TYPE lessonType, int index) const {
    const int at = PlaceOf(lessonType, index);
    return at < Length() ? entries_[at].value : T{};
  }

  int GetTypeCount(LESSON_TYPE lessonType) const {
    return static_cast<int>(std::ranges::count(entries_, lessonType, &Entry::type));
  }
  int Length() const { return static_cast<int>(entries_.size()); }

  // The values at 0, 1, 2 …, as many as the kind has entries.
  std::vector<T> GetTypeSerialValues(LESSON_TYPE lessonType) const {
    std::vector<T> values(GetTypeCount(lessonType));
    for (int index = 0; T & value : values) value = GetData(lessonType, index++);
    return values;
  }

  void Foreah(const std::function<void(LESSON_TYPE, int index, T value)>& action) const {
    if (!action) return;
    for (const Entry& entry : entries_) action(entry.type, entry.index, entry.value);
  }

 private:
  struct Entry {
    LESSON_TYPE type;
    int index;
    T value;
  };

  int PlaceOf(LESSON_TYPE type, int index) const {
    const auto found = std::ranges::find_if(
        entries_, [&](const Entry& entry) { return entry.type == type && entry.index == index; });
    return static_cast<int>(found - entries_.begin());
  }

  std::vector<Entry> entries_;
};

}  // namespace nimbra
