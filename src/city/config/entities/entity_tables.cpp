/*
 * Turns the rows of three config files into EntityData and joins them into one table. Each
 * DbInitialized empties and refills the table of its own file, and PrepareEntities then puts the
 * entities of all three into EntitiesDB, checks them if asked, and takes out the hidden ones. It
 * has to run after the three tables are filled, and an id that already stands in EntitiesDB makes
 * it raise. The joined table holds the same objects as the tables of the files, so a change to an
 * entity here shows in both.
 */
#include "city/config/entities/entity_tables.h"

#include "city/config/database/data_base_controller.h"

namespace Ostrel {

using namespace platform;

namespace {

void Build(Entities& entities, const std::vector<ConfigsLib::DbEntity>& rows, EntityTable table) {
  entities.clear();
  for (const ConfigsLib::DbEntity& row : rows) {
    if (!entities.contains(row.Id)) entities[row.Id] = New<EntityData>(row, table);
  }
}

}  // namespace

void BuildingsDB::DbInitialized(bool) {
  BuildingsData.clear();
  for (const ConfigsLib::DbEntity& row : Db) {
    // Looked up before the row is read, so a repeated row is skipped and cannot fail the load.
    if (BuildingsData.contains(row.Id)) continue;
    try {
      BuildingsData[row.Id] = New<EntityData>(row, EntityTable::Buildings);
    } catch (const std::exception& error) {
      throw ValidateException(Format("Failed to create entity {}: {}", row.Id, error.what()));
    }
  }
}

void DecorDB::DbInitialized(bool) { Build(DecorData, Db, EntityTable::Decor); }

void MapObjectsDB::DbInitialized(bool) { Build(MapObjectsData, Db, EntityTable::MapObjects); }

namespace {

// The window of a boat station can show only items as needs.
bool HasOnlyItemNeeds(const EntityData& boatStation) {
  // A production without incoming resources counts as having no needs and passes.
  const Production& production = boatStation.BuildingData->Productions.Get(1);
  for (const Ptr<Resource>& need : production.Incoming.value_or(Resources())) {
    if (need->Type != AwardType::item) return false;
  }
  return true;
}

// Goes on after a fault, so one run logs all of them.
bool Check(const Entities& entities) {
  bool isValid = true;
  const auto fault = [&](std::string_view message, int id) {
    LogError("{}{}", message, id);
    isValid = false;
  };
  for (const auto& [id, entity] : entities) {
    const bool isBoatStation =
        entity->BuildingData && entity->BuildingData->Type == BuildingType::BoatStation;
    if (isBoatStation && !HasOnlyItemNeeds(*entity)) {
      fault(
          "Entity has no item resource in incoming resources for production. MultiProductionWindow can't "
          "show this resource. Entity id: ",
          id);
    }
    if (entity->ViewData.Model.empty()) fault("Entity has no model. Entity id: ", id);
  }
  return isValid;
}

// False when an upgrade leads nowhere.
bool LeaveOutHidden(Entities& entities) {
  bool isValid = true;
  std::vector<int> hidden;
  for (const auto& [id, entity] : entities) {
    if (entity->HiddenMobile) hidden.push_back(id);
    if (!entity->BuildingData || !entity->BuildingData->Upgrade) continue;
    const int target = entity->BuildingData->Upgrade->ToEntityId;
    const Ptr<EntityData> upgraded = entities.Find(target);
    if (!upgraded) {
      LogError("Entity {} upgrade references unexistant entity: {}", id, target);
      isValid = false;
    } else if (upgraded->HiddenMobile) {
      // An upgrade to a hidden entity is dropped without an error; only a missing target makes the
      // result false.
      entity->BuildingData->Upgrade.reset();
    }
  }
  // Erased after the loop, because erasing inside it would disturb the iteration and make upgrades
  // to hidden entities look like missing ones.
  for (const int id : hidden) entities.erase(id);
  return isValid;
}

}  // namespace

void EntitiesDbHandler::PrepareEntities(bool validate) {
  const Ref<DataBaseController> tables = DataBaseController::Instance;
  Entities& all = tables->EntitiesDB;
  const auto take = [&](const Entities& some, std::string_view file) {
    for (const auto& [id, entity] : some) {
      if (all.contains(id))
        throw ValidateException(Format("{}: another table has an entity {} too", file, id));
      all.Add(id, entity);
    }
  };
  take(tables->DecorDb->DecorData, "decor.xml");
  take(tables->BuildingsDb->BuildingsData, "buildings.xml");
  take(tables->MapObjectsDb->MapObjectsData, "mapobjects.xml");
  const bool isChecked = !validate || Check(all);
  // LeaveOutHidden stands before validate on purpose: it must run even without validation, or
  // hidden entities would stay in.
  if (!isChecked || (!LeaveOutHidden(all) && validate))
    throw ValidateException("Fix errors before continue.");
}

}  // namespace Ostrel
