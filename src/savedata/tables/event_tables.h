#pragma once

#include "savedata/tables/reward_data.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/rows/lobby.h"

// What the tables of story events and passes answer. Needs are pairs of an item and a count.
namespace Vestra {

using ItemNeeds = std::vector<std::pair<ItemType, int>>;

namespace LocalEventData {
TableRows<GDELocalEventData> LocalEventDatas();
std::vector<platform::Ref<GDELocalEventData>> GetAllOpenedList();  // for the player's level
}  // namespace LocalEventData

namespace EventLevelData {
std::vector<platform::Ref<GDELocalEventLevelData>> GetAllItems(std::string_view key);
platform::Ref<GDELocalEventLevelData> GetData(std::string_view key, int level);
platform::Ref<GDELocalEventLevelData> GetDataNextLevel(std::string_view key, int level);  // or the last one
platform::Ref<GDELocalEventLevelData> GetDataByExp(std::string_view key, int exp);
int GetMaxLevel(std::string_view key);
}  // namespace EventLevelData

namespace EventQuestData {
// Only the lemon tree's board has them; asking for another one raises.
platform::Ref<GDEEventQuestLemonTreeData> GetData(MergeBoardIdent ident, int id);
ItemNeeds GetNeedItem(MergeBoardIdent ident, int id);
}  // namespace EventQuestData

namespace LocalEventDialogueQuestData {
ItemNeeds GetNeedItem(const platform::Ref<GDELocalEventDialogueQuestData>& row);
}

// The passes of the lobby's events. A pass without a step that the experience reaches raises.
namespace LobbyEventPassStepData {
platform::Ref<GDELobbyEventSeasonPassData> GetData(std::string_view key, int step);
std::vector<platform::Ref<GDELobbyEventSeasonPassData>> GetAllData(std::string_view key);
platform::Ref<GDELobbyEventSeasonPassData> GetDataByExp(std::string_view key, int exp);
platform::Ref<GDELobbyEventSeasonPassData> GetNextDataByExp(std::string_view key, int exp);
platform::Ref<GDELobbyEventSeasonPassData> GetMaxData(std::string_view key);
int GetMaxStep(std::string_view key);
// The gift for all, or that for those who bought the pass.
std::optional<RewardData> GetReward(std::string_view key, int step, bool isVip);
ItemNeeds GetNeedItem(std::string_view key, int step);
float GetStepRatio(std::string_view key, int exp);                     // of the way to the next step
std::pair<int, int> GetStepCurrentMax(std::string_view key, int exp);  // the same as two numbers, for a bar
}  // namespace LobbyEventPassStepData

// The pass of the season. The last row of its table is the present one.
namespace SeasonPassData {
platform::Ref<GDESeasonPassData> GetData();
}
namespace SeasonPassStepData {
platform::Ref<GDESeasonPassStepData> GetData(int step);
TableRows<GDESeasonPassStepData> GetAllData();
platform::Ref<GDESeasonPassStepData> GetDataByExp(int exp);
int GetMaxStep();
std::optional<RewardData> GetReward(int step, bool isVip);
ItemNeeds GetNeedItem(int step);
}  // namespace SeasonPassStepData
namespace SeasonPassSQuestData {
platform::Ref<GDESeasonPassQuestData> GetData(int id);
std::vector<RewardData> GetRewards(int id);
}  // namespace SeasonPassSQuestData

}  // namespace Vestra
