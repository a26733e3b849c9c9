/*
 * Converts between world positions and map cells or expansions, and decides whether an entity fits
 * on an expedition's map.
 */
#include "city/map/files/editor_map_utils.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/map/expansions/expansions.h"
#include "city/map/map.h"
#include "city/map/map_utils.h"

namespace Ostrel::EditorMapUtils {

using namespace platform;
using Vestra::Vector2i;

Vector2 LogicToWorldPos(Vector2 logicPos, bool isExpansion) {
  // The half moves the point from the corner of the expansion to its middle: expansion 2 becomes
  // 2.5 times the size in cells. WorldToLogicPos does not take it off again.
  if (isExpansion) logicPos = (logicPos + Vector2(.5f, .5f)) * Expansions::EXPANSION_SIZE;
  return MapUtils::MakePixelsFromFloatIsometric(logicPos).XY();
}

Vector2 WorldToLogicPos(Vector2 worldPos, bool isExpansion) {
  return MapUtils::MakeFloatIsometricFromPixels(worldPos) / (isExpansion ? Expansions::EXPANSION_SIZE : 1);
}

Vector2i GetSize(const DefaultMapData::MapEntityData& entity) {
  const Vector2i size = TheDataBase().EntitiesDB.Get(entity.entityId).MapData.Size;
  // Any direction but se swaps the sides, none included: 2 by 3 becomes 3 by 2.
  return entity.dir == Direction::se ? size : Vector2i(size.y, size.x);
}

// The map's ArrayDimensions must be set before this, as their indent places the entity in the
// array. One cell outside is enough to fail.
bool CheckPosition(const DefaultMapData::MapEntityData& entity, Vector2i position,
                   const DefaultMapData& defaultMap) {
  if (!defaultMap.currentExpedition) return true;
  const Vector2i squares = defaultMap.GetMapDimensions();
  const Vector2i inArray = Map::LogicToVisual(position, defaultMap.ArrayDimensions.y);
  return AllCells(Vestra::IntRect::EntityRect(GetSize(entity), inArray), [&](Vector2i cell) {
    return DefaultMapData::CheckIfTileInSquareZone(cell.y, cell.x, squares.x, squares.y, true, 0);
  });
}

}  // namespace Ostrel::EditorMapUtils
