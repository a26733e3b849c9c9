/*
 * Rearranges the ground table for quick questions: pieces by id and by location, limits on roads
 * by location and cell, special positions by location, and routes by kind. DbInitialized clears
 * and refills each of these in turn. A location that has no entry yields an empty list or false,
 * not an error.
 */
#include "city/config/ground/map_db.h"

#include <algorithm>

#include "core/collections/sequences.h"

namespace Ostrel {

using namespace platform;
using ConfigsLib::DbMap;

void MapDB::DbInitialized(bool) {
  expansionsById.clear();
  expansionsByLocation.clear();
  for (const ExpansionData& expansion : Db.Expansions) {
    // Ids must be unique over all locations, not just within one.
    if (expansionsById.contains(expansion.Id)) Raise("expansion {} is there twice", expansion.Id);
    expansionsById[expansion.Id] = expansion;
    expansionsByLocation[expansion.Location].push_back(expansion);
  }
  paths.clear();
  for (const DbMap::PathData& path : Db.PathDatas) AddPaths(path);
  specPositions.clear();
  for (const Position& position : Db.SpecPositions) specPositions[position.Location].push_back(position);
  Vectors.clear();
  for (const DbMap::VectorData& way : Db.VectorDatas) {
    Route& route = Vectors[way.Type].emplace_back();
    for (const auto& point : way.Vectors)
      route.push_back({static_cast<float>(point.X), static_cast<float>(point.Y)});
  }
}

void MapDB::AddPaths(const DbMap::PathData& path) {
  if (paths.contains(path.Location)) Raise("location {} has two sets of paths", path.Location);
  Cells& cells = paths[path.Location];
  const auto enter = [&](const std::vector<DbMap::LinePathData>& lines, PathType type) {
    for (const DbMap::LinePathData& line : lines) {
      for (std::size_t i = 0; i < line.Start.size(); ++i)
        for (int x = line.Start[i]; x <= line.Finish[i]; ++x) cells[std::pair(x, line.Line)].push_back(type);
    }
  };
  enter(path.ClosePaths, PathType::close);
  // A cell in both lists keeps both types, and a check for either succeeds.
  if (path.PartialPaths) enter(*path.PartialPaths, PathType::partial);
}

const std::vector<ExpansionData>& MapDB::GetExpansions(std::string_view location) const {
  return FindOrEmpty(expansionsByLocation, location);
}

const ExpansionData* MapDB::GetExpansionData(int id) const {
  const auto found = expansionsById.find(id);
  // Points into the map, so it must not be kept over the next DbInitialized.
  return found == expansionsById.end() ? nullptr : &found->second;
}

bool MapDB::CheckPathMapType(std::string_view location, int x, int y, PathType type) const {
  const Cells& cells = FindOrEmpty(paths, location);
  // One indent serves both axes: with 10, the shown cell (13, 15) is (3, 5) in the table. Only
  // close and partial are entered, so asking for open gives false.
  return Vestra::Contains(FindOrEmpty(cells, std::pair(x - XIndent, y - XIndent)), type);
}

bool MapDB::CheckSpecialPositions(int id, Vestra::Vector2i pos, std::string_view location) const {
  return std::ranges::any_of(FindOrEmpty(specPositions, location), [&](const Position& position) {
    return position.Id == id && position.X == pos.x && position.Y == pos.y;
  });
}

}  // namespace Ostrel
