/*
 * Holds the data of disasters and of the repairs after them, and the handler that fills both from
 * the database. The collections are public and get their contents in DbInitialized, so they are
 * empty before it has run.
 */
#pragma once

#include "city/config/configs_lib/economy_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/goods/loot.h"
#include "city/config/table.h"

namespace Ostrel {

ENUM(DisasterType, fire, flood);

// Something that can happen to a building.
class DisasterData final : public platform::Counted {
 public:
  DisasterData(DisasterType type, const ConfigsLib::DbDisaster& row);

  int Id;
  // Written with its namespace, since the field has the same name as its type.
  Ostrel::DisasterType DisasterType;
  int RequiredBuilding;
  platform::TimeSpan ActiveTimeSec, MinDelayTimeSec, MaxDelayTimeSec;
  int DayLimit;
  platform::TimeSpan ProgressBarTime;
  Resources NeedResources;
  std::vector<Loot> Awards;
};

// What puts a building right again afterwards.
class RestorationData final : public platform::Counted {
 public:
  RestorationData(DisasterType type, const ConfigsLib::DbRestoration& row);

  DisasterType Type;
  platform::TimeSpan ProgressBarTime;
  Resources NeedResources;
};

class DisasterDB final : public ConfigDbHandler<ConfigsLib::DbDisastersRoot> {
 public:
  // A plain list, as several disasters can share a type. Restorations are found by type instead.
  std::vector<platform::Ptr<DisasterData>> DisastersData;
  Table<DisasterType, RestorationData> RestorationsData;

 protected:
  void DbInitialized(bool validate) override;
};

}  // namespace Ostrel
