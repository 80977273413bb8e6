/*
 * Checks the registry that keeps configuration tables by row type. The registry asks its loader
 * for a table when a type is first needed, merges rows that share an ID and answers lookups from
 * what it holds. The loader here counts its calls and can be made to fail, which shows when the
 * registry asks again.
 */
#include <gmock/gmock.h>

#include "nimbra/developer/config/ExcelToJSONConfigManager.h"
#include "tests/stage/engine/StageTest.h"

namespace Zuvo::config {
namespace {

using testing::ElementsAre;

struct Prize : JSONConfigBase {
  Prize(int id, int stars) : stars(stars) { ID = id; }
  int stars;
  static constexpr ConfigFileAttribute<Prize> ConfigFile{"prizes.json", "Prizes"};
  [[maybe_unused]] static constexpr std::tuple Columns{
      ExcelConfigColIndexAttribute{1, &Prize::stars}};
};
// Inherits the ConfigFile member, but that one is typed for Prize, so this class counts as having
// neither a file name nor rows.
struct BigPrize : Prize {};

struct Loader : IConfigLoader {
  Rows Deserialize(std::type_index rowClass) override {
    // Counted before the failure, so that failed calls show up too.
    ++calls;
    if (broken) throw std::runtime_error("broken table");
    if (rowClass != typeid(Prize)) return {};
    // ID 7 comes twice: the registry has to keep the row with 9 stars, in the place of the one
    // with 1.
    return {std::make_shared<Prize>(7, 1), std::make_shared<Prize>(2, 5),
            std::make_shared<Prize>(7, 9), std::make_shared<Prize>(4, 3)};
  }
  int calls = 0;
  bool broken = false;
};

class ConfigRegistryTest : public engine::StageTest {
 protected:
  std::vector<int> Stars(const ExcelToJSONConfigManager::FindCondition<Prize>& condition = {}) {
    std::vector<int> stars;
    for (const auto& prize : registry.GetConfigs(condition)) stars.push_back(prize->stars);
    return stars;
  }

  // Declared ahead of the registry, which is built from it; members are initialized in this order.
  const std::shared_ptr<Loader> loader = std::make_shared<Loader>();
  ExcelToJSONConfigManager registry{loader};
};

TEST_F(ConfigRegistryTest, ALaterRowTakesThePlaceOfTheFirstWithItsId) {
  const auto few = [](const Prize& prize) { return prize.stars < 6; };
  EXPECT_THAT(Stars(), ElementsAre(9, 5, 3));
  EXPECT_THAT(Stars(few), ElementsAre(5, 3));
  // Row 7 once had 1 star, but its replacement has 9 and fails the condition, so the first match
  // is ID 2.
  EXPECT_EQ(registry.FirstConfig<Prize>(few)->ID, 2);
  EXPECT_EQ(registry.GetConfigByID<Prize>(7)->stars, 9);
  EXPECT_FALSE(registry.GetConfigByID<Prize>(8));
  EXPECT_FALSE(registry.GetConfigByID<BigPrize>(7));
  // One call for Prize and one for BigPrize. The unknown ID 8 causes no further call.
  EXPECT_EQ(loader->calls, 2);
}

TEST_F(ConfigRegistryTest, ATableThatFailedIsAskedForAgain) {
  loader->broken = true;
  // The exception reaches the caller and no empty table is kept in its place, or the next read
  // would find no rows.
  EXPECT_THROW(Stars(), std::runtime_error);
  loader->broken = false;
  EXPECT_THAT(Stars(), ElementsAre(9, 5, 3));
}

TEST_F(ConfigRegistryTest, AFileNameIsNotInherited) {
  EXPECT_EQ(ExcelToJSONConfigManager::GetFileName<Prize>(), "prizes.json");
  EXPECT_EQ(ExcelToJSONConfigManager::GetFileName<BigPrize>(), "");
  EXPECT_EQ(ExcelToJSONConfigManager::GetFileName<JSONConfigBase>(), "");
}

TEST_F(ConfigRegistryTest, TheCurrentOneNeverDangles) {
  EXPECT_EQ(ExcelToJSONConfigManager::Current(), &registry);
  { const ExcelToJSONConfigManager later(loader); }
  // Once the later registry is destroyed there is no current one, even though the first still
  // lives.
  EXPECT_FALSE(ExcelToJSONConfigManager::Current());
}

}  // namespace
}  // namespace Zuvo::config
