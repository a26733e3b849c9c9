/*
 * Answers the questions that place, buy, sell, strike, build and upgrade entities, and holds the
 * helpers that other answers share. An entity lives in the "entities" list, while its state lies
 * under its scene id in sections such as "notReadyBuildings" and "readyBuildings".
 * BeginConstruction clears the state and opens step 0, BuildBuilding moves on step by step, and
 * FinishBuilding turns the site into a ready building. JSON objects and lists taken from the city
 * are changed in place, so a Set on them needs no writing back.
 */
#include <algorithm>
#include <map>

#include "local/city/city_tables.h"
#include "local/city_answers/buildings/buildings.h"
#include "local/city_answers/quests/bingo_shop.h"
#include "local/city_answers/stickerbook_answers.h"
#include "local/shipped_table.h"

// What stands on the map: how it comes, is built, and goes.
namespace Vestra {

using namespace platform;
using namespace Buildings;
using ConfigsLib::DbEntity;
using ConfigsLib::DbResource;

namespace {

// Steps are counted from 0 here, and from 1 in the tables.
ConfigsLib::DbNeedStep StepOf(const DbEntity& row, int step) {
  // Step 0 looks for the row with Id 1. A step without a row gets an empty need, with neither wait
  // nor quest.
  const auto need = std::ranges::find(row.NeedStepResources, step + 1, &ConfigsLib::DbNeedStep::Id);
  return need == row.NeedStepResources.end() ? ConfigsLib::DbNeedStep() : *need;
}

// A step that is tapped begins with its wait; one of a quest ends with it.
void BeginStep(LocalCity& city, int sceneId, int step) {
  // The new record replaces that of the step before, and so drops its "cdTimeStep" as well.
  const JsonObject site{{"sceneId", sceneId}, {"currentBuildStep", step}};
  const auto need = StepOf(RowAt(city, sceneId), step);
  if (need.Cooldown && !need.Quest) site.Set("cdTimeStep", ServerSeconds() + *need.Cooldown);
  city.Section("notReadyBuildings").Set(std::to_string(sceneId), site);
}

void MarkBuilt(LocalCity& city, int sceneId) {
  // The ready record must be set before BeginRent, which adds "timeleft" to it; the other way
  // round the rent's end would be overwritten.
  city.Section("notReadyBuildings").Remove(std::to_string(sceneId));
  city.Section("readyBuildings").Set(std::to_string(sceneId), JsonObject{{"sceneId", sceneId}});
  BeginRent(city, sceneId);
}

// One that is new has been bought, or comes from an item.
JsonObject SaveEntity(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  const std::optional<JsonObject> known = FindIn(city.List("entities"), "sceneId", sceneId);
  const JsonObject entity = known.value_or(JsonObject());
  // Fields missing from the question keep their value, so a question with just a new x and y moves
  // the entity and leaves the rest alone.
  for (const char* name : {"entityId", "sceneId", "x", "y", "dir", "location", "stored"}) {
    if (const JsonValue* value = question.Find(name)) entity.Set(name, *value);
  }
  // A known entity was changed in place and keeps its building state. A new one must be in the
  // list before BeginConstruction, which finds its row through the scene id.
  if (known) return {};
  city.List("entities").Add(entity);
  BeginConstruction(city, sceneId);
  return {};
}

JsonObject BuyEntity(LocalCity& city, const JsonObject& question) {
  const DbEntity& row = CityTables::EntityRow(question.GetNonNullInt("entityId"));
  const JsonObject terms = BingoShopTermsOf(city, question);
  // A price in the shop's terms replaces that of the table; without one the second charge gets an
  // empty list and takes nothing. The items given on buying follow the same rule.
  if (!terms.Contains("price")) Charge(city, row.PriceResources);
  Charge(city, terms.GetArray("price").value_or(JsonArray()));
  SaveEntity(city, question);
  return city.Give(terms.GetArray("onBuyItems").value_or(CityTables::Drop(row.OnBuyItemsResources)));
}

// What an obstacle has still to give.
JsonArray BonusLeftIn(const JsonObject& entity, const DbEntity& row) {
  const auto adInfo = entity.GetObject("adInfo");
  const auto kept = adInfo ? adInfo->GetArray("destroyBonus") : std::nullopt;
  // A kept list counts even when it is empty, as it means that all has been paid out. The full
  // bonus of the table is for an entity without such a list.
  return kept ? *kept : CityTables::Drop(row.DestroyBonus);
}

JsonObject SellEntity(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  const auto entity = FindIn(city.List("entities"), "sceneId", sceneId);
  if (!entity) return city.Give({});
  // The row is looked up before the removal, since afterwards the scene id would lead to the empty
  // row.
  const DbEntity& row = RowAt(city, sceneId);
  Charge(city, row.DestroyPrice);
  Remove(city, sceneId);
  return city.Give(BonusLeftIn(*entity, row));
}

// A blow pays its share of what is left; the last one pays the rest.
JsonObject DamageEntity(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  const auto entity = FindIn(city.List("entities"), "sceneId", sceneId);
  if (!entity) return city.Give({});
  const DbEntity& row = RowAt(city, sceneId);
  // A copy, because the energy count is changed below and the shipped row must stay as it is.
  std::vector<DbResource> price = row.DestroyPrice;
  const auto energy = std::ranges::find(price, Ostrel::AwardType::expedition_energy, &DbResource::Type);
  const JsonObject adInfo = SectionOf(*entity, "adInfo");
  // Energy still needed: what earlier blows left, or the count of the table at the first blow. At
  // least 1, so that the division below holds.
  const int health = std::max(1, adInfo.GetInt("energyHealth", energy == price.end() ? 0 : energy->Count));
  const int blow = std::clamp(question.GetNonNullInt("energyCount"), 0, health);
  if (energy != price.end()) energy->Count = blow;
  Charge(city, price);

  const JsonArray paid, left;
  for (const JsonValue& bonus : BonusLeftIn(*entity, row)) {
    // With 10 coins, health 4 and a blow of 1, the share is 10 * 1 / 4 = 2 and 8 are left. A next
    // blow of 3 on health 3 pays 8 * 3 / 3 = 8, so rounding down loses nothing.
    const int whole = bonus.AsObject().GetInt("count", 0), share = whole * blow / health;
    for (const auto& [awards, count] : {std::pair(paid, share), std::pair(left, whole - share)}) {
      // Parsing the text again makes a separate object; otherwise both lists would share one award
      // and its count.
      const JsonObject award = JsonObject::Parse(bonus.AsObject().ToJson());
      award.Set("count", count);
      if (count > 0) awards.Add(award);
    }
  }
  adInfo.Set("energyHealth", health - blow);
  adInfo.Set("destroyBonus", left);
  if (blow == health) Remove(city, sceneId);
  const JsonObject answer = city.Give(paid);
  answer.Set("awards_left", left);
  return answer;
}

JsonObject BuildBuilding(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  const JsonObject site = SectionOf(city.Section("notReadyBuildings"), std::to_string(sceneId));
  const int step = site.GetInt("currentBuildStep", 0);
  const auto need = StepOf(RowAt(city, sceneId), step);
  const bool hasWaited = question.GetBool("isCooldownCompletion", false);
  // The first question about a quest step with a wait starts the clock and stays on the step. The
  // one that reports the wait as done goes on below.
  if (need.Quest && need.Cooldown && !hasWaited) {
    site.Set("cdTimeStep", ServerSeconds() + *need.Cooldown);
    return city.Give({});
  }
  // The site stays among the unfinished buildings whatever the step number; FinishBuilding is what
  // moves it out.
  BeginStep(city, sceneId, step + 1);
  return Reward(city);
}

JsonObject FinishBuilding(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  MarkBuilt(city, sceneId);
  const JsonObject answer = Reward(city);
  answer.Set("stickers", GrantBuildingStickers(city, RowAt(city, sceneId).Id));
  return answer;
}

JsonObject UpgradeBuilding(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  const auto building = FindIn(city.List("entities"), "sceneId", sceneId);
  if (!building) return {};
  // The new id must be set first, because BeginConstruction reads the steps from the row of the
  // entity as it then is. It also drops running productions and crafts.
  building->Set("entityId", question.GetNonNullInt("entityId"));
  BeginConstruction(city, sceneId);
  return {};
}

JsonObject UnlockBuilding(LocalCity& city, const JsonObject& question) {
  const int entityId = question.GetNonNullInt("id");
  city.Add("cash", -CityTables::EntityRow(entityId).UnlockCost.value_or(0));
  AddId(city.List("unlocks"), entityId);
  return {};
}

const CityAnswers entityAnswers{
    {"Entity\\SaveEntity", SaveEntity},
    {"Entity\\BuyEntity", BuyEntity},
    {"Entity\\SellEntity", SellEntity},
    {"Entity\\DamageEntity", DamageEntity},
    {"Building\\BuildBuilding", BuildBuilding},
    {"Building\\FinishBuilding", FinishBuilding},
    {"Building\\UpgradeBuilding", UpgradeBuilding},
    {"Building\\UnlockBuilding", UnlockBuilding},
};

}  // namespace

const DbEntity& Buildings::RowAt(LocalCity& city, int sceneId) {
  const auto entity = FindIn(city.List("entities"), "sceneId", sceneId);
  return CityTables::EntityRow(entity ? entity->GetInt("entityId", 0) : 0);
}

bool Buildings::IsFree(LocalCity& city, std::string_view location, int entityId, Vector2i cell) {
  const auto ground = [](int id, Vector2i at) {
    // Both take a square of their longer side, so turning changes nothing: a 2 by 3 building
    // claims 3 by 3. An entity without a size claims one cell.
    const int side = std::max({1, CityTables::EntityRow(id).Width, CityTables::EntityRow(id).Height});
    return IntRect::EntityRect({side, side}, at);
  };
  const IntRect wanted = ground(entityId, cell);
  return std::ranges::none_of(city.List("entities"), [&](const JsonValue& value) {
    const JsonObject other = value.AsObject();
    if (other.GetText("location") != location || other.GetBool("stored", false)) return false;
    const IntRect taken = ground(other.GetInt("entityId", 0), {other.GetInt("x", 0), other.GetInt("y", 0)});
    // Two rectangles overlap when they do so on both axes; equal bounds count as overlap.
    return taken.xmin <= wanted.xmax && wanted.xmin <= taken.xmax && taken.ymin <= wanted.ymax &&
           wanted.ymin <= taken.ymax;
  });
}

void Buildings::Charge(LocalCity& city, const std::vector<DbResource>& price) {
  for (const DbResource& part : price) city.Add(ToText(part.Type), -part.Count, part.ItemId);
}

void Buildings::Charge(LocalCity& city, const JsonArray& price) {
  for (const JsonValue& entry : price) {
    const JsonObject part = entry.AsObject();
    city.Add(part.GetText("type"), -part.GetInt("count", 0), part.GetInt("itemId", 0));
  }
}

JsonObject Buildings::Reward(LocalCity& city, const JsonArray& awards) {
  // The experience goes into the very list that was passed, so a caller should hand over one made
  // for this answer and not one kept in the city.
  awards.Add(JsonObject{{"type", "experience"}, {"count", 1}});
  return city.Give(awards);
}

void Buildings::Remove(LocalCity& city, int sceneId) {
  // The state goes along with the entity, or a later one with the same scene id would inherit it.
  // The loop ends at the first match, as the places behind it shift.
  Forget(city, sceneId);
  const JsonArray entities = city.List("entities");
  for (std::size_t place = 0; place < entities.Size(); ++place) {
    if (entities[place].AsObject().GetInt("sceneId") == sceneId) return entities.RemoveAt(place);
  }
}

void Buildings::Forget(LocalCity& city, int sceneId) {
  for (const char* states : {"readyBuildings", "notReadyBuildings", "productions", "craft"}) {
    city.Section(states).Remove(std::to_string(sceneId));
  }
}

void Buildings::BeginConstruction(LocalCity& city, int sceneId) {
  // Three ways from here: with steps it becomes a site at step 0, a building without steps is
  // ready at once, and anything else gets no state at all.
  Forget(city, sceneId);
  const DbEntity& row = RowAt(city, sceneId);
  if (row.BuildingSteps > 0) return BeginStep(city, sceneId, 0);
  if (row.BuildingType != Ostrel::BuildingType::None) MarkBuilt(city, sceneId);
}

bool Buildings::HurryCooldown(LocalCity& city, int sceneId) {
  const auto site = city.Section("notReadyBuildings").GetObject(std::to_string(sceneId));
  if (!site || !site->Contains("cdTimeStep")) return false;
  // A second in the past ends the wait, while the record keeps its step for the next
  // BuildBuilding.
  site->Set("cdTimeStep", ServerSeconds() - 1);
  return true;
}

}  // namespace Vestra
