/*
 * Answers questions about story events, lobby passes and the season's pass from the static tables.
 * Rows are found either directly, by a number or a key such as "Spring_2", or by scanning for
 * those of one event or pass. Progress is found by searching backwards for the last row whose
 * required experience is reached. Lobby steps are sorted before such a search, whereas event
 * levels and season steps rely on the order of their tables. Single lookups of a missing row give
 * an empty reference, which the needs and rewards turn into empty results.
 */
#include "savedata/tables/event_tables.h"

#include <algorithm>

#include "platform/object/errors.h"
#include "savedata/document/user_data.h"
#include "savedata/tables/items/data_item.h"

namespace Vestra {

using namespace platform;

namespace {

// Rows must be keyed this way in the tables: "Spring" and 2 look for "Spring_2".
std::string StepKey(std::string_view key, int step) { return Format("{}_{}", key, step); }

// The log tells of items that are not known.
ItemNeeds NeedsOf(const std::vector<std::string>& names, const std::vector<int>& counts) {
  ItemNeeds needs;
  for (std::size_t i = 0; i < names.size(); ++i) {
    // An unknown item keeps its place as None with its count, so the needs stay as many as the
    // names. Fewer counts than names makes at() throw.
    const auto item = DataItem::GetDataByName(names[i]);
    needs.emplace_back(item ? item->ItemType() : ItemType::None, counts.at(i));
  }
  return needs;
}

ItemNeeds NeedsOfStep(const Ref<GDESeasonPassStepData>& step) {
  ItemNeeds needs;
  if (!step) return needs;
  // Unlike NeedsOf, this stops at the shorter list, so a name without a count is left out.
  for (std::size_t i = 0; i < std::min(step->NeedItem.size(), step->NeedItemCount.size()); ++i) {
    needs.emplace_back(DataItem::GetItemType(step->NeedItem[i]), step->NeedItemCount[i]);
  }
  return needs;
}

std::optional<RewardData> RewardOfStep(const Ref<GDESeasonPassStepData>& step, bool isVip) {
  if (!step) return {};
  // A step has a single gift for each kind of player, so one-element lists go to the parser and
  // the first result is taken. If nothing comes out, there is no reward.
  const auto rewards = isVip ? RewardData::Parse({step->RewardVip}, {step->RewardVipCount})
                             : RewardData::Parse({step->Reward}, {step->RewardCount});
  return rewards.empty() ? std::optional<RewardData>() : rewards.front();
}

}  // namespace

// --- Levels and orders of story events

TableRows<GDELocalEventData> LocalEventData::LocalEventDatas() { return {}; }

std::vector<Ref<GDELocalEventData>> LocalEventData::GetAllOpenedList() {
  std::vector<Ref<GDELocalEventData>> opened;
  for (GDELocalEventData& event : LocalEventDatas()) {
    // An event opens on reaching its level, not after it: one that opens at 5 is listed for a
    // player at 5.
    if (event.OpenedLevel <= TheSave().Level.Get()) opened.push_back(event);
  }
  return opened;
}

std::vector<Ref<GDELocalEventLevelData>> EventLevelData::GetAllItems(std::string_view key) {
  std::vector<Ref<GDELocalEventLevelData>> levels;
  // Without this, an empty key would match rows that have no event key.
  if (key.empty()) return levels;
  for (GDELocalEventLevelData& row : GDEDataManager::GetAllItems<GDELocalEventLevelData>()) {
    if (row.EventKey == key) levels.push_back(row);
  }
  return levels;
}

Ref<GDELocalEventLevelData> EventLevelData::GetData(std::string_view key, int level) {
  return GDEDataManager::Get<GDELocalEventLevelData>(StepKey(key, level));
}

Ref<GDELocalEventLevelData> EventLevelData::GetDataNextLevel(std::string_view key, int level) {
  // When the next row is missing, the event's last row in table order stands in. This also happens
  // at a gap in the levels, and an unknown event gives an empty reference.
  if (const auto next = GetData(key, level + 1)) return next;
  const auto levels = GetAllItems(key);
  return levels.empty() ? nullptr : levels.back();
}

Ref<GDELocalEventLevelData> EventLevelData::GetDataByExp(std::string_view key, int exp) {
  const auto levels = GetAllItems(key);
  if (levels.empty()) return {};
  // Searches from the end, so the rows of an event must stand in rising order of experience. With
  // levels at 5 and 20, an experience of 20 gives the second and 19 the first. Below 5 no row
  // fits, and the last one is returned.
  const auto reached =
      std::find_if(levels.rbegin(), levels.rend(), [exp](const auto& row) { return row->Exp <= exp; });
  return reached == levels.rend() ? levels.back() : *reached;
}

int EventLevelData::GetMaxLevel(std::string_view key) {
  const auto levels = GetAllItems(key);
  const auto highest = std::ranges::max_element(levels, {}, [](const auto& row) { return row->Level; });
  // An event without rows counts as having one level. The highest is searched for, so here the
  // order of the table doesn't matter.
  return highest == levels.end() ? 1 : (*highest)->Level;
}

Ref<GDEEventQuestLemonTreeData> EventQuestData::GetData(MergeBoardIdent ident, int id) {
  if (ident != MergeBoardIdent::LemonTree) Raise("ident: the board {} has no event quests", ToText(ident));
  return GDEDataManager::Get<GDEEventQuestLemonTreeData>(id);
}

ItemNeeds EventQuestData::GetNeedItem(MergeBoardIdent ident, int id) {
  const auto quest = GetData(ident, id);
  // An unknown id means no needs, but a board other than the lemon tree's raises in GetData.
  return quest ? NeedsOf(quest->NeedItem, quest->NeedItemCount) : ItemNeeds();
}

ItemNeeds LocalEventDialogueQuestData::GetNeedItem(const Ref<GDELocalEventDialogueQuestData>& row) {
  return row ? NeedsOf(row->NeedItem, row->NeedItemCount) : ItemNeeds();
}

// --- Passes of the lobby's events

namespace {

using PassSteps = std::vector<Ref<GDELobbyEventSeasonPassData>>;

// Whatever the order of the table.
PassSteps RisingSteps(std::string_view key) {
  PassSteps steps = LobbyEventPassStepData::GetAllData(key);
  // Sorted by step, while the searches compare NeedXP, so the required experience has to rise
  // along with the steps.
  std::ranges::sort(steps, {}, [](const auto& row) { return row->Step; });
  return steps;
}

}  // namespace

Ref<GDELobbyEventSeasonPassData> LobbyEventPassStepData::GetData(std::string_view key, int step) {
  return GDEDataManager::Get<GDELobbyEventSeasonPassData>(StepKey(key, step));
}

PassSteps LobbyEventPassStepData::GetAllData(std::string_view key) {
  PassSteps steps;
  for (GDELobbyEventSeasonPassData& row : GDEDataManager::GetAllItems<GDELobbyEventSeasonPassData>()) {
    if (row.DataKey == key) steps.push_back(row);
  }
  return steps;
}

Ref<GDELobbyEventSeasonPassData> LobbyEventPassStepData::GetDataByExp(std::string_view key, int exp) {
  const PassSteps steps = RisingSteps(key);
  const auto reached =
      std::find_if(steps.rbegin(), steps.rend(), [exp](const auto& row) { return row->NeedXP <= exp; });
  if (reached == steps.rend()) Raise("the pass {} has no step for the experience {}", key, exp);
  return *reached;
}

Ref<GDELobbyEventSeasonPassData> LobbyEventPassStepData::GetNextDataByExp(std::string_view key, int exp) {
  const PassSteps steps = RisingSteps(key);
  // Strictly more, the counterpart of GetDataByExp: at exactly 100 the step at 100 is already
  // reached and the one at 250 is next. Past the end the last step is returned, so callers get a
  // row for any known pass.
  const auto next = std::ranges::find_if(steps, [exp](const auto& row) { return row->NeedXP > exp; });
  return next == steps.end() ? GetMaxData(key) : *next;
}

Ref<GDELobbyEventSeasonPassData> LobbyEventPassStepData::GetMaxData(std::string_view key) {
  const PassSteps steps = RisingSteps(key);
  if (steps.empty()) Raise("there is no pass {}", key);
  return steps.back();
}

int LobbyEventPassStepData::GetMaxStep(std::string_view key) { return GetMaxData(key)->Step; }

std::optional<RewardData> LobbyEventPassStepData::GetReward(std::string_view key, int step, bool isVip) {
  return RewardOfStep(GetData(key, step), isVip);
}

ItemNeeds LobbyEventPassStepData::GetNeedItem(std::string_view key, int step) {
  return NeedsOfStep(GetData(key, step));
}

float LobbyEventPassStepData::GetStepRatio(std::string_view key, int exp) {
  // The next step is looked up by number, so steps must be numbered without gaps.
  const auto current = GetDataByExp(key, exp), next = GetData(key, current->Step + 1);
  if (!next) return 0;
  // The next step is not reached yet, or GetDataByExp would have returned it, so the divisor is
  // above zero. From 100 to 250, an experience of 130 gives 30 / 150 = 0.2.
  return static_cast<float>(exp - current->NeedXP) / static_cast<float>(next->NeedXP - current->NeedXP);
}

std::pair<int, int> LobbyEventPassStepData::GetStepCurrentMax(std::string_view key, int exp) {
  auto current = GetDataByExp(key, exp), next = GetData(key, current->Step + 1);
  // Here the last step differs from GetStepRatio, which gives 0: the bar goes back one step, and
  // the first number may exceed the second.
  if (!next) {  // the way to the last step stays on the bar
    next = current;
    current = GetData(key, current->Step - 1);
  }
  return {exp - current->NeedXP, next->NeedXP - current->NeedXP};
}

// --- The season's pass

Ref<GDESeasonPassData> SeasonPassData::GetData() {
  return GDEDataManager::GetAllItems<GDESeasonPassData>().Last();
}

Ref<GDESeasonPassStepData> SeasonPassStepData::GetData(int step) {
  return GDEDataManager::Get<GDESeasonPassStepData>(step);
}

// A default TableRows stands for the whole table, not for an empty list; GetDataByExp and
// GetMaxStep read their rows through it.
TableRows<GDESeasonPassStepData> SeasonPassStepData::GetAllData() { return {}; }

Ref<GDESeasonPassStepData> SeasonPassStepData::GetDataByExp(int exp) {
  const auto steps = GetAllData();
  // The test comes before the decrement, so the unsigned index runs from the last row down to 0
  // without wrapping. Of steps with equal NeedXP the later one wins.
  for (std::size_t i = steps.size(); i-- > 0;) {
    if (steps[i].NeedXP <= exp) return steps[i];
  }
  Raise("the season's pass has no step for the experience {}", exp);
}

// Takes the last row of the table, not the highest number, so the steps must be listed in rising
// order.
int SeasonPassStepData::GetMaxStep() { return GetAllData().Last()->Step; }

std::optional<RewardData> SeasonPassStepData::GetReward(int step, bool isVip) {
  return RewardOfStep(GetData(step), isVip);
}

ItemNeeds SeasonPassStepData::GetNeedItem(int step) { return NeedsOfStep(GetData(step)); }

Ref<GDESeasonPassQuestData> SeasonPassSQuestData::GetData(int id) {
  return GDEDataManager::Get<GDESeasonPassQuestData>(id);
}

std::vector<RewardData> SeasonPassSQuestData::GetRewards(int id) {
  const auto quest = GetData(id);
  // All the quest's rewards are returned, while a pass step gives just its first.
  return quest ? RewardData::Parse(quest->Reward, quest->RewardCount) : std::vector<RewardData>();
}

}  // namespace Vestra
