/*
 * Keeps an entity's object in the scene and its entry in the map in step. EditorEntity works on a
 * copy of the entry, and CheckValid, which ends both Attach and UpdatePosition, stores that copy
 * back. Attach must come first, since it supplies the data and the renderer.
 */
#include "city/map/files/editor_parts.h"

#include <cmath>

#include "city/map/files/editor_map_utils.h"
#include "city/map/map_sorting_data.h"
#include "city/map/map_utils.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

DESCRIBE(EditorEntity) {
  BASE(Component);
  FIELDS(Offset);
}
DESCRIBE(LocationPrefabHelper) {
  BASE(Component);
  FIELDS(namesList, vectorsList);
}

void EditorEntity::Attach(const DefaultMapData::MapEntityData& entityData, DefaultMapData& mapData) {
  Data = entityData;
  MeshRenderer = Object().FindBelow<Renderer>();
  CheckValid(mapData);
}

void EditorEntity::CheckValid(DefaultMapData& mapData) {
  Data.valid = EditorMapUtils::CheckPosition(Data, Data.position, mapData);
  // Stored even when the place is not allowed: the map keeps the entity, and saving skips it while
  // `valid` is off.
  mapData.SetEntity(Data);
  if (MeshRenderer)
    MeshRenderer->OwnMaterial().SetColor("_Color", Data.valid ? Color::White : Color::Hex(0xFF0000));
}

void EditorEntity::UpdatePosition(DefaultMapData& mapData) {
  // The offset comes off before the cell is sought and goes back on after snapping; otherwise the
  // object would be measured from the wrong point.
  const Vector2 cell = EditorMapUtils::WorldToLogicPos((Object().Position() - Offset).XY(), false);
  // Rounds before the conversion to whole numbers, so that 2.7 gives cell 3.
  Data.position = Vector2i(Vector2(std::rint(cell.x), std::rint(cell.y)));
  Object().SetPosition(EditorMapUtils::LogicToWorldPos(Data.position.ToVector2(), false) + Offset.XY());
  CheckValid(mapData);
}

void EditorEntity::UpdateSorting(std::string_view loc) {
  if (!MeshRenderer) return;
  const Vector2i cell = MapUtils::MakeIsometricFromPixels((Object().Position() - Offset).XY());
  MeshRenderer->SetSortingOrder(MapSortingData::GetSimpleSortingOrder(cell.ToVector2()));
  MeshRenderer->SetSortingLayer(NameOf(MapSortingData::GetOrder(cell, loc)));
}

// The position becomes a float vector before the division, so an expansion that does not begin on
// a whole square keeps its fraction.
ExpansionsData::ExpansionsData(int id, Expansions::ExpansionType type, bool extraData, int cash, int money,
                               int level)
    : Location(Expansions::GetLocation(id)),
      Id(id),
      Extra(extraData),
      Cash(cash),
      Money(money),
      Level(level),
      Type(type),
      LogicPos(Expansions::GetExpansionPosition(id).ToVector2() / Expansions::EXPANSION_SIZE) {}

}  // namespace Ostrel
