/*
 * Rolls whether a merge or a generator brings an extra item of an event, and tells which event
 * such an item belongs to, whether it is in season and what replaces it. A roll starts from the
 * events that can still give points. For each, Draw tries the special row of chances before the
 * usual one, GetRatioFromEarnData finds the chance and GetItemType picks the item. Nothing is
 * stored between rolls.
 */
#include "lobby/events/mission_game_event_manager.h"

#include "core/collections/sequences.h"
#include "lobby/events/lobby_event_controller.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/chance.h"

namespace Vestra {

using namespace platform;

namespace {

// Names and their chances stand in two lists.
template <class Name>
std::optional<float> ChanceOf(const Name& name, const std::vector<Name>& names,
                              const std::vector<float>& chances) {
  // A name that isn't listed gives names.size() as its place, which fails the check below. The
  // shorter list sets the limit: with three names and two chances, the third name counts as
  // unlisted.
  const auto place = static_cast<std::size_t>(std::ranges::find(names, name) - names.begin());
  return place < std::min(names.size(), chances.size()) ? std::optional(chances[place]) : std::nullopt;
}

// A category's number is the base of its items, so level 3 is base + 3. Nothing here checks that
// such an item exists: callers look it up or keep the level in range.
ItemType ItemOfChain(ItemCategory chain, int level) {
  return static_cast<ItemType>(std::to_underlying(chain) + level);
}

}  // namespace

std::vector<LobbyEvent> MissionGameEventManager::Candidates() const {
  using enum LobbyEvent;
  std::vector<LobbyEvent> events;
  for (const LobbyEvent event : {Halloween_0, Christmas_0, Spring_0, Easter_0, Summer_0}) {
    // An event at its last step is left out, as more points would bring it nothing. The order of
    // the list matters, because GetRandomCreate takes the front one.
    if (LobbyEventController::CanEarnEventPoint(event) && !_lobbyEventManager->IsMaxStep(event))
      events.push_back(event);
  }
  return events;
}

std::vector<ItemType> MissionGameEventManager::GetRandomCreates(CreateType createType, ItemType fromType,
                                                                ItemType newItemType) const {
  std::vector<ItemType> items;
  // The rolls don't affect one another, so the result may hold anything from no item to one for
  // each candidate.
  for (const LobbyEvent event : Candidates()) {
    if (const auto item = Draw(event, createType, fromType, newItemType)) items.push_back(*item);
  }
  return items;
}

std::optional<ItemType> MissionGameEventManager::GetRandomCreate(CreateType createType, ItemType fromType,
                                                                 ItemType newItemType) const {
  const auto events = Candidates();
  return events.empty() ? std::nullopt : Draw(events.front(), createType, fromType, newItemType);
}

std::optional<ItemType> MissionGameEventManager::Draw(LobbyEvent event, CreateType createType,
                                                      ItemType fromType, ItemType newItemType) {
  const GDELobbyEventData& row = *LobbyEventController::GetEventData(event);
  const auto made = DataItem::GetData(newItemType);
  // Something made that is itself worth event points on a tap brings no extra, so event items
  // don't multiply by being merged.
  const bool hasMergedPoints = made && made->ItemTap && made->ItemTap->LobbyEventXP > 0;
  // Without a usual row the special one isn't tried either.
  if (!row.MissiongameEarnType || hasMergedPoints) return {};
  // The usual row is rolled only if the special one is missing or fails. With chances of 0.1 and
  // 0.2 an item comes in 0.1 + 0.9 * 0.2 = 0.28 of the cases.
  for (const Ref<Chances>& data : {row.MissiongameSpecialEarnType.Get(), row.MissiongameEarnType.Get()}) {
    if (data &&
        AppUtils::RandomRange(0.0f, 1.0f) < GetRatioFromEarnData(createType, fromType, newItemType, *data))
      return GetItemType(createType, newItemType, *data);
  }
  return {};
}

float MissionGameEventManager::GetRatioFromEarnData(CreateType createType, ItemType fromType,
                                                    ItemType newItemType, const Chances& data) {
  const std::string chain = ToText(DataItem::GetCategory(fromType));
  // The narrowest entry wins: the generator's own, then its category's, then the usual chance of
  // the create type.
  const auto ofGenerator = [&](float usual) {
    return ChanceOf(ToText(fromType), data.SpecificProductList, data.SpecificProductChanceList)
        .value_or(ChanceOf(chain, data.CategoryProductList, data.CategoryProductChanceList).value_or(usual));
  };
  switch (createType) {
    case CreateType::Merge: {
      // An empty category list lets the level chances apply to every chain. A chain left out of a
      // filled list still has the flat MergeChance, as has a level without an entry.
      const bool goesByLevel =
          DataItem::GetData(newItemType) &&
          (data.MergeCategoryProductList.empty() || Contains(data.MergeCategoryProductList, chain));
      if (!goesByLevel) return data.MergeChance;
      return ChanceOf(DataItem::GetLevel(newItemType), data.MergeLevelList, data.MergeLevelChanceList)
          .value_or(data.MergeChance);
    }
    case CreateType::Product:
      return ofGenerator(data.ProductChance);
    case CreateType::FlowerMysteryPouchProduct:
      return ofGenerator(data.FlowerMysteryPouchProductChance);
    case CreateType::FlowerPouchProduct:
      return ofGenerator(data.FlowerPouchProductChance);
    case CreateType::SelfProduct:
      return data.SelfProductChance;
  }
  return 0;
}

// High merges may bring a higher item of the chain.
ItemType MissionGameEventManager::GetItemType(CreateType createType, ItemType newItemType,
                                              const Chances& data) {
  // The mystery pouch's own item skips the draw of a level; without one the pouch goes on like the
  // others.
  if (createType == CreateType::FlowerMysteryPouchProduct && data.FlowerMysterySpawnItem)
    return data.FlowerMysterySpawnItem->ItemType();
  const ItemType usual = data.SpawnItem->ItemType();
  // The drawn index comes from the chances but is used on the levels, so lists of unequal length
  // are not drawn from at all.
  const bool drawsLevel =
      !data.SpawnLevel.empty() && data.SpawnLevel.size() == data.SpawnLevelChanceList.size() &&
      DataItem::GetData(newItemType) && DataItem::GetLevel(newItemType) >= data.SpawnLevelStartMergeLevel;
  if (!drawsLevel) return usual;
  const int level = data.SpawnLevel[AppUtils::RandomWeightedList(data.SpawnLevelChanceList)];
  const ItemType drawn = ItemOfChain(DataItem::GetCategory(usual), level);
  // A level that the chain doesn't have falls back to the usual item.
  return DataItem::GetData(drawn) ? drawn : usual;
}

std::optional<LobbyEvent> MissionGameEventManager::GetEventFromItem(ItemType itemType) {
  return GetEventFromItemCategory(DataItem::GetCategory(itemType));
}

std::optional<LobbyEvent> MissionGameEventManager::GetEventFromItemCategory(ItemCategory itemCategory) {
  static constexpr std::pair<ItemCategory, LobbyEvent> chains[] = {
      {ItemCategory::wanshengjie_jingyanzhi, LobbyEvent::Halloween_0},
      {ItemCategory::dongtian_21_jingyanzhi, LobbyEvent::Christmas_0},
      {ItemCategory::chuntian_22_jingyanzhi, LobbyEvent::Spring_0},
      {ItemCategory::fuhuojie_22_jingyanzhi, LobbyEvent::Easter_0}};
  for (const auto& [chain, event] : chains) {
    if (chain == itemCategory) return event;
  }
  return {};
}

ItemType MissionGameEventManager::GetExpireReplace(ItemType itemType) {
  const int level = DataItem::GetLevel(itemType);
  // Level 3 becomes the third gold item; a level outside 1 to 5 becomes Gold_06.
  return level >= 1 && level <= 5 ? ItemOfChain(ItemCategory::Gold, level) : ItemType::Gold_06;
}

bool MissionGameEventManager::IsOutOfSeason(ItemType itemType) {
  const auto row = DataItem::GetData(itemType);
  // An item without a row or without a tap belongs to no event, and so is never out of season.
  const std::string event = row && row->ItemTap ? row->ItemTap->LobbyEventKey : "";
  return !event.empty() && !LobbyEventController::CanEarnEventPoint(event);
}

}  // namespace Vestra
