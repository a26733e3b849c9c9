/*
 * Follows rewards from their names to popup lines: how Parse sorts them, which additional row wins
 * for an order, what a link brings and until when, and which pictures belong to which amounts. The
 * tests on names and pictures load the game's own tables through DataLoad, while the one on
 * additional rows brings its own. The link test moves the World's clock to set the present.
 */
#include "savedata/tables/reward_data.h"

#include "core/resources/atlas_config.h"
#include "merge/economy/rewards_info_data.h"
#include "platform/loop/world.h"
#include "platform/object/errors.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/testing.h"

namespace Vestra {

using namespace platform;

TEST_CASE_FIXTURE(World, "names of rewards are told apart") {
  DataLoad::InitFromResources();
  // The counts stop after four, so "left over" has none and is dropped. The other names come in an
  // order and a case that Parse has to put right.
  const auto rewards =
      RewardData::Parse({"Fountain", "XP_01", "HUOLI_wuqiong", "coin", "left over"}, {4, 1, 3, 2});
  REQUIRE(rewards.size() == 4);
  CHECK(rewards[0] ==
        RewardData{.RewardType = RewardType::Currency, .Count = 2, .Currency = Currencies::Coin});
  CHECK(rewards[1] ==
        RewardData{.RewardType = RewardType::MissionGameItem, .Count = 1, .Item = ItemType::XP_01});
  CHECK(rewards[2] == RewardData{.RewardType = RewardType::huoli_wuqiong, .Count = 3});
  CHECK(rewards[3] == RewardData{.RewardType = RewardType::LobbyItem, .Count = 4, .LobbyItem = "Fountain"});
  std::string names;
  for (const RewardData& reward : rewards) names += reward.GetRewardStr() + " ";
  // The currency was given as "coin" but is named by its enum value, hence "Coin".
  CHECK(names == "Coin XP_01 huoli_wuqiong Fountain ");
}

TEST_CASE_FIXTURE(World, "the last row for an order gives its further items") {
  const GivenTables tables(R"({
    "Item": {"31": {"Type": 30, "Level": 1, "Name": "Gold_01"}, "61": {"Type": 60, "Level": 1, "Name": "XP_01"}},
    "AdditionalItemReward": {
      "1": {"Id": 1, "ConditionQuestId": 5, "RewardItems": ["Gold_01"], "RewardCount": [1]},
      "2": {"Id": 2, "ConditionQuestId": 5, "RewardItems": ["XP_01", "Gold_01", "XP_01"], "RewardCount": [2, 1]}
  }})");
  CHECK(AdditionalItemRewardData::GetDataByQuestId(5)->Id == 2);
  CHECK_FALSE(AdditionalItemRewardData::GetDataByQuestId(6));
  // The second XP_01 in row 2 has no count and adds nothing; the two here come from the first
  // one's count of 2.
  CHECK(AdditionalItemRewardData::GetReward(2) ==
        std::vector{ItemType::XP_01, ItemType::XP_01, ItemType::Gold_01});
}

TEST_CASE_FIXTURE(World, "a link brings its first currency until the end of its last day") {
  // Diamond stands before coin, so its 30 are the reward and the 5 coins are ignored.
  const DeepLinkdRewardInfo link({{"id", "7"}, {"diamond", "30"}, {"coin", "5"}, {"expired", "2024-05-01"}});
  CHECK(link.Id() == "7");
  CHECK(link.Reward()->Currency == Currencies::Diamond);
  CHECK(link.Reward()->Count == 30);
  CHECK_FALSE(DeepLinkdRewardInfo({{"id", "7"}}).Reward());
  // One value for each refusal: trailing text, zero, a negative number, and one that fits an int
  // but exceeds the link's limit.
  for (const char* count : {"5x", "0", "-1000000", "2000000000"})
    CHECK_THROWS_AS(DeepLinkdRewardInfo({{"coin", count}}).Reward(), Error);

  const auto isExpired = [&](DateTime now, std::string lastDay) {
    // Moves by the difference, so each call lands on the given moment wherever the clock stood
    // before.
    clock.Move(now - DateTime::Now());
    return DeepLinkdRewardInfo({{"expired", std::move(lastDay)}}).IsExpired;
  };
  CHECK_FALSE(isExpired(DateTime(2024, 5, 1, 23, 59, 59), "2024-05-01"));
  CHECK(isExpired(DateTime(2024, 5, 2, 0, 0, 1), "2024-05-01"));
  CHECK_FALSE(isExpired(DateTime(2024, 5, 2), ""));
  // No error so far shows that an empty day is accepted silently, and leaves the count below to
  // "yesterday" alone.
  CHECK(TakeErrors().empty());
  CHECK_FALSE(isExpired(DateTime(2024, 5, 2), "yesterday"));
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(World, "pictures of currencies grow with the amount") {
  DataLoad::InitFromResources();
  const auto atlases = New<AtlasConfig>();
  // Has to be set before the first picture is asked for, as GetIcon goes through this instance.
  AtlasConfig::Instance = atlases;
  using namespace CurrenciesData;
  // 1590 is the last amount with the first picture; one coin more brings the second.
  CHECK(GetCoinShopIcon(1590)->Name() == "yingbi_dengji_1");
  CHECK(GetCoinShopIcon(1591)->Name() == "yingbi_dengji_2");
  CHECK(GetDiamondShopIcon(99999)->Name() == "zuanshi_dengji_6");
  CHECK(GetDiamondIcon(9)->Name() == "prize_diamonds_4");
  CHECK(GetEnergyIcon(1)->Name() == "prize_energy_1");
  // A currency without a picture gives an empty pointer.
  CHECK_FALSE(GetCurrencyIcon(Currencies::LobbyEventPoint, 5));
  for (const auto& icon :
       {GetCoinShopIcon(1), GetDiamondShopIcon(1), GetEventCoinShopIcon(), Gethuoli_wuqiongIcon(),
        GetCoinIcon(50), GetDiamondIcon(1), GetXPIcon(9), GetEnergyIcon(30)}) {
    CHECK(HasPicture(icon->Name()));
  }

  CHECK(RewardItemInfo("Gold_02", 1).GetIcon()->Name() == "Gold_02");
  CHECK(RewardItemInfo("Coin", 5).item == "Coin");
  CHECK(RewardItemInfo("Coin", 5).GetIcon());

  const auto shown = RewardDataAssistant::ToRewardsInfoData(RewardData::Parse({"Coin", "XP_01"}, {5, 2}));
  CHECK(shown->Type(1) == ItemType::XP_01);
  CHECK((*shown)[0].first->Name() == "yingbi_dengji_1");
  CHECK((*shown)[1].second == 2);
}

}  // namespace Vestra
