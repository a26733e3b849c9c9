#pragma once

#include "city/config/database/config_db_handler.h"
#include "city/config/entities/entity_data.h"

namespace Ostrel {

using Entities = Table<int, EntityData>;

// The entities of one file. Of several rows with one id the first counts.
class BuildingsDB final : public ConfigDbHandler<ConfigsLib::BuildingsDbEntities> {
 public:
  Entities BuildingsData;
  platform::Ptr<EntityData> GetBuildingData(int entityId) const { return BuildingsData.Find(entityId); }

 protected:
  void DbInitialized(bool validate) override;
};

class DecorDB final : public ConfigDbHandler<ConfigsLib::DecorDbEntities> {
 public:
  Entities DecorData;

 protected:
  void DbInitialized(bool validate) override;
};

class MapObjectsDB final : public ConfigDbHandler<ConfigsLib::MapObjectsDbEntities> {
 public:
  Entities MapObjectsData;
  platform::Ptr<EntityData> GetMapObjectData(int id) const { return MapObjectsData.Find(id); }

 protected:
  void DbInitialized(bool validate) override;
};

namespace EntitiesDbHandler {
// Joins the three into the one table of entities, without those that phones do not have.
void PrepareEntities(bool validate);
}  // namespace EntitiesDbHandler

}  // namespace Ostrel
