/*
 * Turns the database rows about fires and floods into the objects the game works with.
 * DbInitialized takes both tables, empties the old collections and fills them anew, and the two
 * constructors convert a single row. Nested parts are unwrapped by Given, which is handed their
 * name in the table.
 */
#include "city/config/prices/disaster_db.h"

namespace Ostrel {

using namespace platform;

// The type needs its namespace here, because inside the class the plain name means the field.
DisasterData::DisasterData(Ostrel::DisasterType type, const ConfigsLib::DbDisaster& row)
    : Id(row.Id),
      DisasterType(type),
      NeedResources(Resource::CreateAll(Given(row.NeedResources, "needResources"))),
      Awards(Loot::CreateAll(Given(row.Awards, "awards"))) {
  RequiredBuilding = Given(Given(row.Conditions, "conditions").HaveBuilding, "haveBuilding").BuildingId;
  const auto& options = Given(row.Options, "options");
  // The table holds its times as plain numbers of seconds.
  ActiveTimeSec = TimeSpan::Seconds(options.ActiveTime);
  MinDelayTimeSec = TimeSpan::Seconds(options.MinDelayTime);
  MaxDelayTimeSec = TimeSpan::Seconds(options.MaxDelayTime);
  DayLimit = options.DayLimit;
  ProgressBarTime = TimeSpan::Seconds(options.ProgressTime);
}

RestorationData::RestorationData(DisasterType type, const ConfigsLib::DbRestoration& row)
    : Type(type),
      ProgressBarTime(TimeSpan::Seconds(Given(row.Options, "options").ProgressTime)),
      NeedResources(Resource::CreateAll(Given(row.NeedResources, "needResources"))) {}

void DisasterDB::DbInitialized(bool) {
  const auto& disasters = Given(Db.DifferentDisasters, "disasters");
  const auto& restorations = Given(Db.DifferentRestorations, "restoration");
  // Rows are appended below, so without this a second loading would double the list.
  DisastersData.clear();
  const auto add = [&](DisasterType type, const std::vector<ConfigsLib::DbDisaster>& rows) {
    for (const ConfigsLib::DbDisaster& row : rows) DisastersData.push_back(New<DisasterData>(type, row));
  };
  // A type can have many disasters, and the list holds the fires before the floods.
  add(DisasterType::fire, Given(disasters.Fires, "fires").Disasters);
  add(DisasterType::flood, Given(disasters.Flooding, "flooding").Disasters);
  RestorationsData.clear();
  const auto restore = [&](DisasterType type, const ConfigsLib::DbRestoration& row) {
    RestorationsData.Add(type, New<RestorationData>(type, row));
  };
  // Restorations are kept by type, with one row for each.
  restore(DisasterType::fire, Given(restorations.Fires, "fires"));
  restore(DisasterType::flood, Given(restorations.Flooding, "flooding"));
}

}  // namespace Ostrel
