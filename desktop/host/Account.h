#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace desktop {

// All that the web service knows of the one learner.
struct Account {
  struct Wardrobe {
    int active = 0;
    std::set<int> purchased{0};
  };

  // A new account where the file is missing. A damaged one is set aside, with a line in the log.
  static Account Load(const std::filesystem::path& file);
  void Save(const std::filesystem::path& file) const;

  int StarsLeftToday() const;
  int Earn(int wanted);  // gives the stars that today's limit lets through

  int stars = 0;  // to spend
  int starsEver = 0;
  int day = 0;  // since 1970: when the last star was earned
  int starsThatDay = 0;
  int tickets = 3;  // for the playground
  int experience = 0;
  std::map<std::string, Wardrobe> wardrobes;  // by persona
  std::vector<std::string> events;            // first visits
  std::map<std::string, int> unfinished;      // by the lesson's address: its stars so far
};

}  // namespace desktop
