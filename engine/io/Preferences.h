#pragma once

#include <filesystem>
#include <future>
#include <map>
#include <string>

#include "engine/core/Ref.h"

namespace engine {

// Small values that outlast the app, in the stage's home. Whole numbers, decimal numbers and texts
// are kept apart: what was set as one is not found as another.
//
// Changes are written at the end of their frame, all or none of them, and outlast the app's death
// from then on. Until the disk has them for good, which may take longer than a frame, the older
// state is there as well.
class Preferences : public Object {
 public:
  Preferences();
  ~Preferences() override;

  int GetInt(const std::string& key, int otherwise = 0) const;
  float GetFloat(const std::string& key, float otherwise = 0) const;
  std::string GetString(const std::string& key, const std::string& otherwise = {}) const;

  void SetInt(const std::string& key, int value);
  void SetFloat(const std::string& key, float value);
  void SetString(const std::string& key, const std::string& value);

  bool HasKey(const std::string& key) const;  // of any kind
  void DeleteAll();

  void Save();  // now, instead of at the end of the frame

 private:
  void Load();
  void Settle();  // waits for the disk

  std::filesystem::path file_, newer_;
  std::map<std::string, int> ints_;
  std::map<std::string, float> floats_;
  std::map<std::string, std::string> texts_;
  bool changed_ = false;
  std::future<bool> settling_;  // `newer_` takes the place of `file_`
  double nextTry_ = 0;          // after a failed write
};

Preferences& Prefs();

}  // namespace engine
