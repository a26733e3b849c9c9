#pragma once

#include <string_view>
#include <vector>

#include "core/constants/items.h"
#include "platform/device/event_values.h"
#include "platform/object/enum.h"

// Diamonds, coins and energy: where they come from and where they go.
namespace Vestra::AnalyticsController {

// --- Reasons, with the labels that events carry

ENUM(JewelEarnedBy, Purchased_with_Money XML("Purchased with Money") = 1,
     Object_Collection_Reward XML("Object Collection Reward"), Missiongame_Board XML("Missiongame Board"),
     LocalEvent, Friend, FlowerBoardQuest, LobbyEvent, Quest, SeasonPass, MailBox, Bingo,
     LotteryStamps XML("Lottery Stamps"), QuestPassCard XML("Quest Pass Card"),
     TotalPayGift XML("Total Pay Gift"), Citizen, LevelUp XML("Level Up"), DailyBonus XML("Daily Bonus"),
     GiveBuildingAwards XML("Give Building Awards"), SeaOrder XML("Sea Order"), ETC = 99);

ENUM(JewelSpent, Energy = 1, Object_Bubble_Unlock XML("Object Bubble Unlock"), Time_Skip XML("Time Skip"),
     Web_Unlock XML("Web Unlock"), Shop, ShopRefresh,
     FlowerGardenFactory_Unlock XML("FlowerGardenFactory Unlock"),
     FlowerBoardQuest_Refresh XML("FlowerBoardQuest Refresh"),
     MysteryIsland_ChestUnlock XML("MysteryIsland ChestUnlock"), SeasonPass XML("Season Pass"),
     PeriodicalPass XML("Periodical Pass"), CreateGuild XML("Create Guild"),
     BuyExpansion XML("Buy Expansion"), UnlockExpansion XML("Unlock Expansion"),
     EntityPlacing XML("Entity Placing"), EntityBuyUnlock XML("Entity Buy Unlock"),
     BuyBankMoney XML("Buy Bank Money"), Production, BuyProductionSpeedUp XML("Buy Production Speed Up"),
     BuyLotteryStamps XML("Buy Lottery Stamps"), BingoQuestBuyExercise XML("Bingo Quest Buy Exercise"),
     BingoQuestCooldownSpeedUp XML("Bingo Quest Cooldown Speed Up"),
     BingoQuestGetTableSpeedUp XML("Bingo Quest Get Table Speed Up"),
     CitizenBuyExercise XML("Citizen Buy Exercise"),
     CitizenQuestCooldownSpeedUp XML("Citizen Quest Cooldown Speed Up"),
     PassCardBuyExercise XML("Pass Card Buy Exercise"), BuyItem XML("Buy Item"),
     BuySeaOrderMissingItem XML("Buy Sea Order Missing Item"),
     SeaOrderQuestCooldownSpeedUp XML("Sea Order Quest Cooldown Speed Up"), Etc = 99);

ENUM(EnergySpent, ItemReachingProduct XML("ReachingProduct Item Product") = 1,
     ItemDisposableProduct XML("Disposable Item Product"),
     MysteryIsland_ChestUnlock XML("MysteryIsland Chest Unlock"), Cheat = 98, Etc);

ENUM(CoinEarnedBy, Purchased_with_Money XML("Purchased with Money") = 1,
     Object_Level_Reward XML("Object Level Reward"), Missiongame_Board XML("Missiongame Board"),
     Object_Sell XML("Object Sell"), LobbyAds, FlowerBoardQuest_Complete XML("FlowerBoardQuest Complete"),
     Purchased_with_Cash XML("Purchased with Cash"), Bingo, LotteryStamps XML("Lottery Stamps"),
     QuestPassCard XML("Quest Pass Card"), TotalPayGift XML("Total Pay Gift"), Citizen,
     LevelUp XML("Level Up"), DailyBonus XML("Daily Bonus"), GiveBuildingAwards XML("Give Building Awards"),
     SeaOrder XML("Sea Order"), ETC = 99);

ENUM(CoinSpent, Inventory = 1, Daily_Deals XML("Daily Deals"), Flash_Sale XML("Flash Sale"), Boxes,
     BuyExpansion XML("Buy Expansion"), EntityPlacing XML("Entity Placing"), Production,
     BuyLotteryStamps XML("Buy Lottery Stamps"), ETC = 99);

ENUM(CoinGenerated, Bubble = 1, Bank, Blue_Chest XML("Blue Chest"), Gold_Chest XML("Gold Chest"), ETC = 99);

ENUM(CurrencyUsed, Energy, Object_Bubble_Unlock XML("Object Bubble Unlock"), Time_Skip XML("Time Skip"),
     Web_Unlock XML("Web Unlock"), Shop, ShopRefresh, Inventory, Daily_Deals XML("Daily Deals"),
     Flash_Sale XML("Flash Sale"), Boxes, FlowerGardenFactory_Unlock XML("FlowerGardenFactory Unlock"),
     SeasonPass, PeriodicalPass XML("Periodical Pass"), CreateGuild XML("Create Guild"), ETC);

ENUM(EarnedBy, QuestReward, LobbyEventShopProgression, SeasonPassQuestReward, SeasonPassStepReward,
     FriendPresent, DeeplinkReward, MailBox, TollwickReward, ETC);

// --- Events. The balance has changed already, except for gains with delay.

using Details = std::vector<platform::EventValue>;

// The first detail says more of the reason.
void LogEvent_Currency_JewelEarned(int count, bool delay, JewelEarnedBy earnedBy, const Details& args = {});
// For Time_Skip the details go on with the seconds that were skipped, and those that had remained.
void LogEvent_Currency_JewelSpent(int count, std::string_view itemId, JewelSpent spent,
                                  const Details& args = {});
void LogEvent_Currency_CoinEarned(int count, CoinEarnedBy earnedBy, bool delay);
void LogEvent_Currency_CoinSpent(int count, CoinSpent spent, std::string_view itemId);

// Something was spent, and the balance is the same as before.
void LogEvent_NoConsume_JewelSpent_Ea(int count, JewelSpent spent);
void LogEvent_NoConsume_CoinSpent_Ea(int count, CoinSpent spent);
void LogEvent_NoConsume_EnergySpent_Ea(int count, EnergySpent spent);

void TryLogEvent_Currency_CoinGenerated(ItemType fromType, ItemType itemType);  // only when it is a coin
void LogEvent_Currency_CoinGenerated(int count, CoinGenerated generated);

// The player wanted more than he has: of what, how much, for what.
void LogEvent_CURRENCY_LACK(std::string_view resource, int amount, const Details& args = {});
void LogEvent_DeepLinkReward(std::string_view type, int amount);

// The first use of what a purchase in the store has brought.
void LogEvent_CURRENCY_USED_AFTER_PURCHASE(CoinSpent coinSpent, int used);
void LogEvent_CURRENCY_USED_AFTER_PURCHASE(JewelSpent jewelSpent, int used);

}  // namespace Vestra::AnalyticsController
