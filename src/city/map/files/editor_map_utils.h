#pragma once

#include "city/map/files/default_map_data.h"
#include "city/map/grid/cell_array.h"

// For the tools with which maps are made.
namespace Ostrel::EditorMapUtils {

// Expansions are counted in whole squares, and stand for their middle.
platform::Vector2 LogicToWorldPos(platform::Vector2 logicPos, bool isExpansion);
platform::Vector2 WorldToLogicPos(platform::Vector2 worldPos, bool isExpansion);

Vestra::Vector2i GetSize(const DefaultMapData::MapEntityData& entity);  // as it is turned
// Whether it would lie within the map. Only expeditions have such limits.
bool CheckPosition(const DefaultMapData::MapEntityData& entity, Vestra::Vector2i position,
                   const DefaultMapData& defaultMap);

constexpr bool FitInArray(Vestra::Vector2i pos, int mapSize, int indent = 0) {
  return pos.x >= indent && pos.y >= indent && pos.x < mapSize - indent && pos.y < mapSize - indent;
}

// With the row and the column of each array cell around one. A square that begins outside has none.
template <class Action>
void GetNearestAction(Vestra::Vector2i pos, Action action, int mapSize, int r) {
  if (pos.x < r || pos.y < r) return;
  ForEachCell({pos.x - r, pos.y - r, pos.x + r, pos.y + r}, [&](Vestra::Vector2i cell) {
    if (FitInArray(cell, mapSize)) action(cell.y, cell.x);
  });
}

}  // namespace Ostrel::EditorMapUtils
