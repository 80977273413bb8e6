/*
 * Keeps the learner's account as a JSON file and hands out stars up to a daily limit. Earn changes
 * only the account in memory; Save has to follow for the stars to last.
 */
#include "desktop/host/Account.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/io/Files.h"

namespace desktop {

// Keys that the file lacks keep their default values, so a field can be added without spoiling
// saved accounts.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Account::Wardrobe, active, purchased)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Account, stars, starsEver, day, starsThatDay,
                                                tickets, experience, wardrobes, events, unfinished)

namespace {

using namespace engine;

constexpr int kStarsADay = 500;

// The offset is added before dividing, so days change at local midnight: 23:30 UTC with an offset
// of 3600 seconds is already the next day.
int Today() { return static_cast<int>((UnixMilliseconds() / 1000 + UtcOffsetSeconds()) / 86'400); }

}  // namespace

Account Account::Load(const std::filesystem::path& file) {
  const std::optional<std::string> text = ReadFile(file);
  if (!text) return {};
  try {
    return nlohmann::json::parse(*text).get<Account>();
  } catch (const nlohmann::json::exception& error) {
    const std::string aside = file.string() + ".damaged";
    LogError("Can't read the account, which is kept as " + aside + ": " + error.what());
    WriteFile(aside, *text);
    return {};
  }
}

void Account::Save(const std::filesystem::path& file) const {
  if (!WriteFile(file, nlohmann::json(*this).dump(2))) LogError("Can't write " + file.string());
}

int Account::StarsLeftToday() const {
  return std::max(kStarsADay - (day == Today() ? starsThatDay : 0), 0);
}

int Account::Earn(int wanted) {
  const int earned = std::clamp(wanted, 0, StarsLeftToday());
  // This has to come before the day is updated, as the old day decides whether the count starts
  // again. With 480 stars today, a wish for 50 gives 20.
  starsThatDay = (day == Today() ? starsThatDay : 0) + earned;
  day = Today();
  stars += earned;
  starsEver += earned;
  return earned;
}

}  // namespace desktop
