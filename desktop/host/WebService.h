#pragma once

#include <algorithm>
#include <filesystem>
#include <optional>
#include <string>

#include "desktop/host/Account.h"
#include "engine/io/Json.h"

namespace desktop {

// The app's web service for one learner. Every change is on the disk before it is answered.
class WebService {
 public:
  // A file PATH.json below `replies` replaces the service's own reply for that path.
  WebService(std::filesystem::path accountFile, std::filesystem::path samples,
             std::filesystem::path replies = {});

  // `api` is a path with its query. Nothing for a path that is not served.
  std::optional<std::string> Answer(const std::string& api, const std::string& body);
  // The day's stars can all be earned again, and there are tickets for as many games as at first.
  void BeginDay() {
    account_.day = 0;
    account_.tickets = std::max(account_.tickets, Account().tickets);
  }
  // Credits a finished lesson and gives its record. `rate` is its score, from 0 to 1, if anything
  // was said that could be scored. Played again, it brings only further stars.
  engine::Json RecordLesson(int stars, std::optional<double> rate, bool isFirstTime);
  int StarsEver() const { return account_.starsEver; }
  // Of a lesson that may still go on.
  int StarsSoFar(const std::string& lesson) const;
  void KeepStars(const std::string& lesson, int stars);

 private:
  using Json = engine::Json;

  // The endpoints; each gets the body's members and the query's in one object.
  Json Mapping(const Json&);
  Json SkinConfiguration(const Json&);
  Json VideoConfiguration(const Json&);
  Json Presign(const Json& request);
  Json GrowingStars(const Json&);
  Json Balance(const Json&);
  Json Skins(const Json& request);
  Json PurchaseSkin(const Json& request);
  Json ActivateSkin(const Json& request);
  Json Tickets(const Json&);
  Json EndGame(const Json&);
  Json AddEvent(const Json& request);
  Json FindEvent(const Json& request);
  Json NewYearActivity(const Json&);
  Json NewYearAward(const Json&);
  Json WordsToReview(const Json&);
  Json Quizzes(const Json&);
  Json PurchaseMascotSkin(const Json& request);
  Json ActivateMascotSkin(const Json& request);
  Json Login(const Json&);

  Json SkinsOf(const std::string& persona);

  std::filesystem::path accountFile_;
  std::filesystem::path samples_;
  std::filesystem::path replies_;
  Account account_;
};

}  // namespace desktop
