/*
 * Builds recipes from their rows and finds them by id, by the item they make and by the building
 * that makes it. DbInitialized refills all the maps in one pass, and they share the same recipe
 * objects. A separate list for each building keeps the items its recipes need.
 */
#include "city/config/goods/craft_db.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "core/time/time_manager.h"
#include "platform/text/texts.h"

namespace Ostrel {

using namespace platform;

CraftData::CraftData(const ConfigsLib::Db::DbCraftData& row)
    : Id(row.Id),
      EntityId(row.EntityId),
      Ingredients(Resource::CreateAll(Given(row.Items, "items"))),
      Production(ItemResource::Create(row.Production, Format("the result of recipe {}", row.Id))),
      Time(TimeSpan::Seconds(row.Time)),
      DateStartUtc(row.DateStart()),
      DateFinishUtc(row.DateFinish()),
      Level(row.Level) {
  if (!row.ProductionBonus.empty()) ProductionBonus = Resource::CreateAll(row.ProductionBonus);
}

bool CraftData::IsAvailable() const {
  if (!DateStartUtc && !DateFinishUtc) return true;
  const DateTime now = Vestra::TheTime().ServerNowUtc();
  // An empty optional compares as less than any date, so a missing start never blocks. A missing
  // finish would fail the comparison and needs its own test. Both ends belong to the period.
  return !(DateStartUtc > now) && (!DateFinishUtc || *DateFinishUtc >= now);
}

std::string CraftData::ToString() const {
  const std::string ingredients = Joined(Ingredients, ", ", [](const auto& one) { return one->ToString(); });
  return Format("CraftData {} Production: {} Ingredients: {}", Id, Production->ToString(), ingredients);
}

const Crafts* CraftDB::GetCraftByItemId(int itemId) const {
  const auto found = craftByItemId.find(itemId);
  return found == craftByItemId.end() ? nullptr : &found->second;
}
const Crafts& CraftDB::GetEntityCrafts(int entityId) const { return FindOrEmpty(craftsByEntityId, entityId); }
const std::vector<int>& CraftDB::GetIngredientsByEntityId(int entityId) const {
  return FindOrEmpty(ingredientsByEntityId, entityId);
}

bool CraftDB::IsCraftIngredient(int itemId) const {
  return std::ranges::any_of(ingredientsByEntityId,
                             [&](const auto& entity) { return Vestra::Contains(entity.second, itemId); });
}

void CraftDB::DbInitialized(bool) {
  craftById.clear();
  craftByItemId.clear();
  craftsByEntityId.clear();
  ingredientsByEntityId.clear();
  for (const auto& row : Db) {
    const auto craft = New<CraftData>(row);
    craftById.Add(craft->Id, craft);
    craftByItemId[craft->Production->ItemId].push_back(craft);
    craftsByEntityId[craft->EntityId].push_back(craft);
    // Makes the list even if the recipe needs no items, so such a building has an empty one.
    std::vector<int>& items = ingredientsByEntityId[craft->EntityId];
    for (const Ptr<Resource>& ingredient : craft->Ingredients) {
      const std::optional<int> item = ingredient->ResourceType().Id;
      // The type is tested first, since the id is read without a check and matters only for items.
      // Two recipes that both need item 102 list it once.
      if (ingredient->Type == AwardType::item && !Vestra::Contains(items, *item)) items.push_back(*item);
    }
  }
}

}  // namespace Ostrel
