/*
 * Makes dictionary keys out of the ids in the city's database, such as #BUILDING_21, and sentences
 * that contain them. Some methods return a key for a later lookup and others a finished text, and
 * the name does not tell which: GetItem returns a key, GetEntityName a text. Mixing them works
 * because a lookup leaves a text without # as it stands. The database must be loaded before
 * entities, items or characters are asked for, and GetNeedTag reads the player's profile as well.
 */
#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/inflections.h"
#include "city/config/languages/localization.h"
#include "city/config/quests/characters_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/population.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"

// The texts of the city name things by their ids.
namespace Ostrel {

using namespace platform;

namespace {

std::string Numbered(std::string_view prefix, int id) { return Format("{}{}", prefix, id); }

bool IsRoad(int entityId) {
  // An unknown entity, or one without decor data, counts as no road and so gets the key of a
  // decoration.
  const Ptr<EntityData> entity = TheDataBase().GetEntityData(entityId);
  return entity && entity->DecorData && entity->DecorData->Type == DecorType::Road;
}

}  // namespace

std::string Localization::GetEntityNameTag(int entityId) {
  const auto isBetween = [&](int first, int last) { return first <= entityId && entityId <= last; };
  // The kind follows from the range of the id: 999 gives #BUILDING_999, 1500 gives #DECOR_1500 or
  // #ROAD_1500, 3500 gives #MAPOBJECT_3500. Ids from 4000 to 29999 and from 40000 to 41999 have no
  // prefix and come back as a bare number, which a lookup shows unchanged.
  if (entityId < 1000 || entityId > 41999) return Numbered("#BUILDING_", entityId);
  if (isBetween(1000, 2999) || isBetween(30000, 39999)) {
    return Numbered(IsRoad(entityId) ? "#ROAD_" : "#DECOR_", entityId);
  }
  if (isBetween(3000, 3999)) return Numbered("#MAPOBJECT_", entityId);
  return std::to_string(entityId);
}
std::string Localization::GetEntityName(int entityId) { return Loc(GetEntityNameTag(entityId)); }

std::string Localization::GetItem(int itemDataId) { return Numbered("#CONSUME_", itemDataId); }
std::string Localization::GetSkin(int skinDataId) { return Numbered("#SKIN_", skinDataId); }

std::string Localization::GetCharacterNameTag(std::string_view characterId) {
  // An unknown character gives an empty tag.
  const Ptr<CharacterData> character = TheDataBase().CharactersDB->GetCharacterData(characterId);
  return character ? character->FirstName : "";
}

namespace {

// The entity that an item places.
std::optional<int> PlacedBy(std::optional<int> itemId) {
  // Nothing comes back without an id, for an unknown item, or for an item that places no entity.
  // The callers then name the item itself.
  const Ptr<ItemData> item = itemId ? TheDataBase().GetItemData(*itemId) : Ptr<ItemData>();
  return item ? item->EntityId : std::nullopt;
}

}  // namespace

std::string Localization::GetResourceTag(AwardType type, std::optional<int> id) {
  switch (type) {
    case AwardType::money:
      return "#MONEY";
    case AwardType::material:
      return "#MATERIAL";
    case AwardType::experience:
      return "#EXPERIENCE";
    case AwardType::cash:
      return "#CASH";
    case AwardType::energy:
      return "#ENERGY";
    case AwardType::item:
      // An item that places a building goes by the name of the building: if item 12 places entity
      // 21 the key is #BUILDING_21, otherwise #CONSUME_12. Without an id the number is 0.
      if (const std::optional<int> entity = PlacedBy(id)) return GetEntityNameTag(*entity);
      return GetItem(id.value_or(0));
    case AwardType::skin:
      return GetSkin(id.value_or(0));
    case AwardType::collection_score:
      return "#MOBILE_COLLECTION_SCORE";
    case AwardType::expedition_energy:
      return "#EXPEDITION_ENERGY";
    default:
      return "";
  }
}

std::string Localization::GetResourceTag(const ResourceType& res) {
  if (res.Type == AwardType::item) {
    // Unlike the overload above, this one returns the looked-up name of a placed entity and not
    // its key.
    if (const std::optional<int> entity = PlacedBy(res.Id)) return GetEntityName(*entity);
  }
  return GetResourceTag(res.Type, res.Id);
}

std::string Localization::GetResourceLoc(const ResourceType& res, int count) {
  // Any count but 1 takes the plural form, 0 included. The count itself does not appear in the
  // text.
  return count == 1 ? Loc(GetResourceTag(res)) : LocEx(GetResourceTag(res), {}, Inflections::FORM_PLURAL);
}

std::string Localization::LocItem(int itemId, int count) {
  // The item goes in as a key, and LocEx looks it up while it fills the place.
  return LocEx("#OBJECT_COUNT",
               JsonObject{{"count", count}, {"object", GetResourceTag(AwardType::item, itemId)}});
}
std::string Localization::LocItem(const ItemResource& r) { return LocItem(r.ItemId, r.Count()); }

std::string Localization::GetTillDate(DateTime date) {
  // The month is handed over as a key too, so March arrives as #MONTH_3.
  return LocEx("#TILL_DATE", JsonObject{{"day", date.Day()}, {"month", Numbered("#MONTH_", date.Month())}});
}

namespace {

std::string NeededBuilding(int building, bool hint) {
  const Ptr<EntityData> entity = TheDataBase().GetEntityData(building);
  // Buildings of special events have a sentence of their own under their id, and the hint makes no
  // difference for them.
  if (entity && entity->BuildingData && entity->BuildingData->Type == BuildingType::SpecialEvent) {
    return Localization::Loc(Numbered("#NEED_BUILDING_", building));
  }
  return Localization::LocEx(hint ? "#NEED_BUILDING_HINT" : "#NEED_BUILDING",
                             Localization::GetEntityNameTag(building));
}

}  // namespace

// Returns the first condition that the player does not meet, in the order population, level,
// building, quest. When nothing is lacking the text is empty but the title is still filled, so a
// caller has to look at the text.
Localization::NeedTag Localization::GetNeedTag(const EntityData& data, bool hint) {
  const EntityUnlockData& needed = data.UnlockData;
  const ProfileController& player = TheProfile();
  const std::string title = Loc("#NEED");

  if (needed.NeedPopulation && !player.Population->HavePopulation(*needed.NeedPopulation)) {
    const JsonObject counts{{"count", player.Population->Current()}, {"total", *needed.NeedPopulation}};
    return {LocEx("#MOBILE_NEED_POPULATION", counts), title};
  }
  // An empty optional compares as less than any number, so an entity without a level passes here
  // and the level is read just when there is one.
  if (needed.Level > player.Level->Value.Get()) {
    return {LocEx("#NEED_LEVEL", *needed.Level), title};
  }
  if (needed.NeedBuilding && !player.EntityController->HaveEntity(*needed.NeedBuilding, true)) {
    return {NeededBuilding(*needed.NeedBuilding, hint), title};
  }
  if (needed.Quest && !player.QuestManager->IsQuestFinished(*needed.Quest)) {
    return {Loc(Format("#QUEST_{}_NAME", *needed.Quest)), Loc("#MOBILE_NEED_QUEST_SHORT_HINT")};
  }
  return {"", title};
}

}  // namespace Ostrel
