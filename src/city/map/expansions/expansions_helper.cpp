/*
 * Turns the manager's answers about expansions into cell flags and applies them to tiles, borders
 * and overlays. The Init functions make the flag arrays, GetUnlockedExpansionsNear reads them just
 * outside a square, and UpdateExpansionBorders turns the result into borders. Overlays and signs
 * are found in their sets by a name built from the square's position. CreateExpansions goes
 * through the same steps on its own, under a new root object.
 */
#include "city/map/expansions/expansions_helper.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/map/expansions/expansions.h"
#include "city/map/ground/ground_parts.h"
#include "city/map/map.h"
#include "core/time/step_timing.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

void MapExpansionsData::ShowOverlay(const Ref<SceneObject>& set, int id) {
  const Ref<SceneObject> overlay = ExpansionsHelper::FindInSet(set, "Expansion", id);
  if (!overlay) return;
  overlay->SetActive(true);
  expansionsById[id] = overlay;
}

// The entry is taken out of the map and its overlay hidden, not destroyed. For an id without an
// overlay the extracted node is empty and nothing happens.
void MapExpansionsData::TryRemoveExpansion(int id) {
  if (const auto overlay = expansionsById.extract(id)) overlay.mapped()->SetActive(false);
}

bool ExpansionCells::operator[](Vector2i position) const {
  // With a side of 60, index -3 reads as 1 and 75 as 59; index 0 also reads as 1. The inner max
  // keeps the upper bound from falling below the lower, for which std::clamp is undefined.
  const auto within = [&](int index) { return std::clamp(index, 1, std::max(flags.Side() - 1, 1)); };
  return flags[{within(position.x + indent.x), within(position.y + indent.y)}];
}

void ExpansionCells::Fill(int expansionId, bool value) {
  // The squares are in map cells and the array counts from 0: with an indent of 30, id 1 fills the
  // indices 30 to 41.
  flags.Fill(Expansions::GetExpansionCells(expansionId).Offset(indent.x, indent.y), value);
}

namespace ExpansionsHelper {
namespace {

const std::vector<ExpansionData>& RowsOf(std::string_view location) {
  return TheDataBase().MapDB->GetExpansions(location);
}

}  // namespace

ExpansionCells InitUnlockedMap(std::string_view location, IExpansionsManager& manager, int mapSize,
                               int indent) {
  // Cells that belong to no expansion keep the starting value, so they count as locked.
  ExpansionCells cells{CellArray<bool>(mapSize, false), {indent, indent}};
  for (const ExpansionData& row : RowsOf(location)) cells.Fill(row.Id, manager.IsExpansionUnlocked(row.Id));
  return cells;
}

ExpansionCells InitDisabledMap(std::string_view location, IExpansionsManager& manager, int mapSize,
                               int indent) {
  // Here the starting value is true: land without an expansion counts as disabled.
  ExpansionCells cells{CellArray<bool>(mapSize, true), {indent, indent}};
  for (const ExpansionData& row : RowsOf(location)) cells.Fill(row.Id, manager.IsExpansionDisabled(row.Id));
  return cells;
}

int GetUnlockedExpansionsNear(int id, const ExpansionCells& unlocked) {
  int sides = 0;
  for (const ExpansionBorder side : kExpansionBorders) {
    // Each side has a bit of its own, so the sum tells them apart. If the square reaches the edge
    // of the array, the probe beyond it is pulled back inside and reads the square's own flag.
    if (unlocked[Expansions::GetProbe(id, side)]) sides |= static_cast<int>(side);
  }
  return sides;
}

void AddBackground(const Ref<SceneObject>& background, MapExpansionsData& expansionData,
                   IExpansionsManager& manager, const ExpansionCells& unlocked) {
  using enum ExpansionTile::ExpansionState;
  expansionData.background = background;
  if (!background) return;
  const Vestra::SimpleLogProfiler timing("Expansions: AddBackground");
  for (const Ptr<SceneObject>& child : background->Children()) {
    const Ref<ExpansionTile> tile = child->Find<ExpansionTile>();
    if (!tile) continue;
    if (!expansionData.tilesById.emplace(tile->Id, tile).second) {
      Raise("{} has two tiles for the expansion {}", background->Name(), tile->Id);
    }
    // The state is set before the borders, because UpdateExpansionBorders skips a Clean tile. It
    // only adds borders, so old ones have to be removed first.
    tile->ChangeState(manager.IsExpansionUnlocked(tile->Id) ? Clean : Wild,
                      Expansions::GetLocation(tile->Id));
    tile->RemoveBorders();  // a friend's city is shown on the same tiles
    UpdateExpansionBorders(*tile, unlocked);
  }
}

void UpdateExpansionBorders(ExpansionTile& tile, const ExpansionCells& unlocked) {
  if (tile.State == ExpansionTile::ExpansionState::Clean) return;
  const int sides = GetUnlockedExpansionsNear(tile.Id, unlocked);
  for (const ExpansionBorder side : kExpansionBorders) {
    if (sides & static_cast<int>(side)) tile.AddBorder(side, Expansions::GetLocation(tile.Id));
  }
}

std::string NameInSet(std::string_view prefix, int id) {
  // Id 5 with the prefix "Signs" gives "Signs_-12_0". So does 10005, since the position leaves out
  // the location; the set must therefore come from the right one.
  const Vector2i position = Expansions::GetExpansionPosition(id);
  return Format("{}_{}_{}", prefix, position.x, position.y);
}

Ref<SceneObject> FindInSet(const Ref<SceneObject>& set, std::string_view prefix, int id) {
  return set ? set->FindChild(NameInSet(prefix, id)) : nullptr;
}

SceneObject& CreateExpansions(const LocationData& location, Vector2i entityPosition, const Vector3& pivot,
                              Vestra::Callback<Ptr<MapExpansionsData>> handler) {
  constexpr int kInSight = 19;  // cells
  SceneObject& root = SceneObject::Make("Expansions");
  root.SetPosition(pivot);
  IExpansionsManager& manager = TheExpansions();
  const auto data = New<MapExpansionsData>();
  const Ref<SceneObject> overlays = Ground::Instantiate(location.Id, Ground::kOverlays, root);
  for (const ExpansionData& row : RowsOf(location.Id)) {
    const Vector2i way = Expansions::GetExpansionPosition(row.Id) - entityPosition;
    // Measured on the longer axis to the square's top cell: from (10, 10), the square at (24, 24)
    // is 14 away and shown, the one at (-12, 0) is 22 away and left out.
    const bool isNear = std::max(std::abs(way.x), std::abs(way.y)) <= kInSight;
    if (isNear && !manager.IsExpansionUnlocked(row.Id)) data->ShowOverlay(overlays, row.Id);
  }
  const Vector2i dimensions = Map::GetMapArrayDimensions(location);
  // Unlike the overlays, the tiles are not limited to what is near. The handler gets the finished
  // data before the caller gets the root.
  AddBackground(Ground::Instantiate(location.Id, Ground::kTiles, root), *data, manager,
                InitUnlockedMap(location.Id, manager, dimensions.x, dimensions.y));
  handler(data);
  return root;
}

}  // namespace ExpansionsHelper
}  // namespace Ostrel
