#pragma once

#include <map>

#include "city/config/configs_lib/map_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/table.h"
#include "core/geometry/vector2i.h"

namespace Ostrel {

using ConfigsLib::ExpansionData;
using VectorType = ConfigsLib::DbMap::VectorType;

ENUM(PathType, open, partial, close);

// A way for cars, trains and others.
using Route = std::vector<platform::Vector2>;
using Routes = platform::OrderedMap<VectorType, std::vector<Route>>;

// The ground of all locations: its pieces, where roads may run, and what moves over it.
class MapDB final : public ConfigDbHandler<ConfigsLib::DbMap> {
 public:
  // Between the cells of the table and those of the map that is shown; the map sets it.
  static inline int XIndent = 0;

  Routes Vectors;

  const std::vector<ExpansionData>& Expansions() const { return Db.Expansions; }
  const std::vector<ExpansionData>& GetExpansions(std::string_view location) const;
  const ExpansionData* GetExpansionData(int id) const;  // null when there is none

  bool CheckPathMapType(std::string_view location, int x, int y, PathType type) const;
  // May this stand right here, though nothing else may?
  bool CheckSpecialPositions(int id, Vestra::Vector2i pos, std::string_view location) const;

 protected:
  void DbInitialized(bool validate) override;

 private:
  using Position = ConfigsLib::DbMap::SpecPositonData;
  using Cells = std::map<std::pair<int, int>, std::vector<PathType>>;

  void AddPaths(const ConfigsLib::DbMap::PathData& path);

  platform::OrderedMap<int, ExpansionData> expansionsById;
  platform::OrderedMap<std::string, std::vector<ExpansionData>> expansionsByLocation;
  platform::OrderedMap<std::string, Cells> paths;  // a cell without an entry is open
  platform::OrderedMap<std::string, std::vector<Position>> specPositions;
};

}  // namespace Ostrel
