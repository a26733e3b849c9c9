/*
 * Translates between map cells and the ids of the squares that land is sold in, and keeps the
 * picture of the shown location in step with what is unlocked. The id functions are arithmetic and
 * database lookups, so they also work for a location that is not shown. Reuse starts the rest: it
 * drops the old location, subscribes to the profile, picks a manager, fills the cell flags and
 * builds tiles, overlays, signs and grids. Tile borders and signs both depend on the unlocked
 * flags, which must be up to date before either is refreshed.
 */
#include "city/map/expansions/expansions.h"

#include <algorithm>
#include <cmath>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/ground/locations_db.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/ground/ground_parts.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "city/map/map_utils.h"
#include "city/map/subscriptions.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using Vestra::IntRect;
using Vestra::Vector2i;

DESCRIBE(Expansions) {
  BASE(Component);
  FIELDS(Borders, Grid, LockedExpansions);
}

namespace {

// The place in this list is part of an id: place times 10000 is added to the number on the spiral,
// so the middle of the second location is 10001. Moving an entry would hand its ids to another
// location.
constexpr std::string_view locationsInOrder[] = {LocationData::def, LocationData::winter, LocationData::nagor,
                                                 LocationData::valley, LocationData::peski};
constexpr std::string_view AVAILABLE_BORDERS_PREFAB_PATH = "Prefabs/Other/ExpansionBorders/AvailableBorders";
constexpr std::string_view GRID_PREFAB_PATH = "Prefabs/Map/Grid/Grid";

// Rounds down and not towards zero: cell -1 belongs to square -1, while integer division would put
// it in square 0.
int TileOf(int cell) {
  return static_cast<int>(std::floor(cell / static_cast<double>(Expansions::EXPANSION_SIZE)));
}

Ref<SceneObject> MakeOnSquare(std::string_view path, int id, SceneObject& parent) {
  const auto made =
      ResourcesManagerExt::TryInstantiatePrefab(*ResourcesManager::Instance, path, &parent, true);
  if (made) made->SetLocalPosition(MapUtils::MakePixelsFromIsometric(Expansions::GetExpansionPosition(id)));
  return made;
}

bool IsOnMapOf(const LocationData& location, Vector2i position) {
  // The pair is the side of the array and the indent that turns a map cell into an index. With a
  // side of 60 and an indent of 30, cells -30 to 29 are on the map.
  const auto [size, indent] = Map::GetMapArrayDimensions(location);
  const Vector2i cell = position + Vector2i(indent, indent);
  return std::min(cell.x, cell.y) >= 0 && std::max(cell.x, cell.y) < size;
}

}  // namespace

// --- The spiral. Ring c holds the 4 c squares with |X| + |Y| = c, and begins at (0, -c).

Vector2i Expansions::GetExpansionPosition(int id) {
  const int n = id % EXPANSIONS_LIMIT_PER_LOCATION;
  if (n <= 1) return {};
  // The rings inside c hold 2c(c - 1) squares besides the middle, and m is the place within ring
  // c. For 9, the root of 15 gives c = 2 and m = 3, so x = 4 - 3 = 1 and y = 3 - 2 = 1, which is
  // cell (12, 12).
  const int c = static_cast<int>((std::sqrt(2 * n - 3) + 1) / 2), m = n - 2 - 2 * c * (c - 1);
  // x climbs to c, falls to -c and returns towards 0, while y climbs from -c to c and then falls.
  // The numbers 2 to 5 are thus (0, -1), (1, 0), (0, 1) and (-1, 0).
  const int x = m <= c ? m : m <= 3 * c ? 2 * c - m : m - 4 * c;
  const int y = m <= 2 * c ? m - c : 3 * c - m;
  return Vector2i(x, y) * EXPANSION_SIZE;
}

int Expansions::GetExpansionIdByPosition(Vector2i position, std::string_view location) {
  const int x = TileOf(position.x), y = TileOf(position.y), ring = std::abs(x) + std::abs(y);
  // 2 * ring * ring + 2 is the number of the square (0, ring). Squares with x >= 0 count back from
  // it and the others forward: (1, 1) gives 10 - 1 = 9 and (-1, 1) gives 10 + 1 = 11.
  const int n = ring == 0 ? 1 : 2 * ring * ring + 2 + (x >= 0 ? y - ring : ring - y);
  return GetLocationOrderId(location) * EXPANSIONS_LIMIT_PER_LOCATION + n;
}

IntRect Expansions::GetExpansionCells(int id) {
  const Vector2i top = GetExpansionPosition(id);
  // Both corners belong to the square: id 1 covers 0 to 11 on each axis.
  return {top.x, top.y, top.x + EXPANSION_SIZE - 1, top.y + EXPANSION_SIZE - 1};
}

std::optional<int> Expansions::GetExistingExpansionIdByPosition(Vector2i position,
                                                                std::string_view location) {
  const int id = GetExpansionIdByPosition(position, location);
  return IsExpansionEnabled(id) ? std::optional(id) : std::nullopt;
}

std::string_view Expansions::GetLocation(int id) {
  const auto order = static_cast<std::size_t>(id / EXPANSIONS_LIMIT_PER_LOCATION);
  return order < std::size(locationsInOrder) ? locationsInOrder[order] : LocationData::def;
}

int Expansions::GetLocationOrderId(std::string_view location) {
  const auto found = std::ranges::find(locationsInOrder, location);
  return found == std::end(locationsInOrder) ? 0 : static_cast<int>(found - locationsInOrder);
}

bool Expansions::IsExpansionEnabled(int id) {
  return IsExpansionEnabled(TheDataBase().MapDB->GetExpansionData(id));
}

bool Expansions::IsExpansionEnabled(const ExpansionData* expansionData) {
  if (!expansionData) return false;
  const auto type = static_cast<ExpansionType>(expansionData->Group);
  return type != ExpansionType::Disabled && type != ExpansionType::Temporary;
}

bool Expansions::IsExpansionOnMap(Vector2i position) {
  return IsOnMapOf(*TheMap().CurrentLocation, position);
}

Vector2i Expansions::GetProbe(int id, ExpansionBorder side) {
  constexpr int middle = EXPANSION_SIZE / 2;
  // One cell outside the middle of each edge, in the order of IndexOf. For id 1 they are (-1, 6),
  // (6, -1), (12, 6) and (6, 12).
  constexpr Vector2i probes[] = {
      {-1, middle}, {middle, -1}, {EXPANSION_SIZE, middle}, {middle, EXPANSION_SIZE}};
  return GetExpansionPosition(id) + probes[IndexOf(side)];
}

std::optional<int> Expansions::GetNeighbourId(int id, ExpansionBorder side) {
  return GetExistingExpansionIdByPosition(GetProbe(id, side), GetLocation(id));
}

std::vector<int> Expansions::GetNeighbors(int expansionId) {
  using enum ExpansionBorder;
  const Ptr<LocationData> home = TheDataBase().GetLocationData(GetLocation(expansionId));  // not always shown
  std::vector<int> ids;
  for (const ExpansionBorder side : {RightTop, LeftBottom, LeftTop, RightBottom}) {
    const std::optional<int> id = GetNeighbourId(expansionId, side);
    if (id && IsOnMapOf(*home, GetProbe(expansionId, side))) ids.push_back(*id);
  }
  return ids;
}

// A step is nine cells, with half a step added: before the conversion to whole cells, i = -1, 0
// and 1 give offsets of -4.5, 4.5 and 13.5.
Vector2i Expansions::GetNeighborPosition(Vector2i expansionPosition, int i, int j) {
  return Vector2i(expansionPosition.ToVector2() +
                  (Vector2i(i, j).ToVector2() + Vector2(.5f, .5f)) * .75f * EXPANSION_SIZE);
}

// --- Loading

void Expansions::Reuse(const std::string& location, bool isFriend, const Ref<SceneObject>& background) {
  // Clear goes first because Subscribe replaces listening_, through which the old subscriptions
  // are untied.
  Clear();
  Subscribe();
  currentLocation = location;
  // The manager may be a friend's, but Subscribe listens to the player's own profile in either
  // case. That is why OnExpansionUnlocked turns back while a friend's city is shown.
  if (isFriend) {
    expansionsManager = FriendProfileController::Instance->ExpansionsManager;
  } else {
    expansionsManager = TheProfile().ExpansionsManager;
  }
  const Map& map = TheMap();
  expansionsUnlockedMap =
      ExpansionsHelper::InitUnlockedMap(location, *expansionsManager, map.mapSize, map.XIndent);
  expansionsDisabledMap =
      ExpansionsHelper::InitDisabledMap(location, *expansionsManager, map.mapSize, map.XIndent);
  expansionData = New<MapExpansionsData>();
  ExpansionsHelper::AddBackground(background, *expansionData, *expansionsManager, expansionsUnlockedMap);
  LoadLockedExpansions();
}

void Expansions::Clear() {
  if (listening_) std::exchange(listening_, nullptr)->Untie();
  for (const Ref<SceneObject>& holder : {LockedExpansions, Borders, Grid}) {
    for (const Ptr<SceneObject>& child : holder->Children()) child->Destroy();
  }
  saleSigns.clear();
  expansionsGrids.clear();
  expansionsBorders.clear();
  expansionsUnlockedMap = expansionsDisabledMap = {};
  isGridActive = false;
}

void Expansions::Subscribe() {
  listening_ = New<Subscriptions>();
  const ProfileController& profile = TheProfile();
  const Ref<Expansions> self = *this;
  profile.ExpansionsManager->OnExpansionUnlocked.Add(listening_,
                                                     [self](int id) { self->OnExpansionUnlocked(id); });
  profile.Level->OnLevelChanged.Add(listening_, [self] { self->UpdateExpansions(); });
  profile.EventManager->OnBuildingFinished.Add(listening_, [self](BuildingEntity& building) {
    if (building.Data->BuildingData->IsMapObject) self->UpdateExpansions();
  });
}

// Unlocked squares get a grid, the others an overlay and perhaps a sign. The signs are merely
// collected in the loop; UpdateExpansions decides at the end which are seen.
void Expansions::LoadLockedExpansions() {
  const Ref<SceneObject> overlays =
      Ground::Instantiate(currentLocation, Ground::kOverlays, *LockedExpansions);
  const Ref<SceneObject> signs = Ground::Instantiate(currentLocation, Ground::kSigns, *Borders);
  for (const ExpansionData& row : TheDataBase().MapDB->GetExpansions(currentLocation)) {
    if (expansionsManager->IsExpansionUnlocked(row.Id)) {
      CreateGrid(row.Id);
      continue;
    }
    expansionData->ShowOverlay(overlays, row.Id);
    if (const auto sign = ExpansionsHelper::FindInSet(signs, "Signs", row.Id)) saleSigns[row.Id] = sign;
  }
  UpdateExpansions();
}

// A checkerboard: the cells take turns between the two halves of its picture.
void Expansions::CreateGrid(int id) {
  // Loading and unlocking both come here, so a square that has its grid is left alone. A prefab
  // that fails leaves no entry, and a later call can try again.
  if (expansionsGrids.contains(id)) return;
  const Ref<SceneObject> grid = MakeOnSquare(GRID_PREFAB_PATH, id, *Grid);
  if (!grid) return;
  const auto mesh = New<Mesh>();
  ForEachCell(GetExpansionCells(id), [&](Vector2i cell) {
    if (Ground::IsClosed(currentLocation, cell)) return;
    const Vector2 within = (cell - GetExpansionPosition(id)).ToVector2();
    // The mesh is relative to the square, whose object already stands at the top cell. An odd
    // negative sum leaves -1 and not 1, so the test is against 0: cell (-1, 0) rightly takes the
    // second half.
    Ground::AddCells(*mesh, {within.x, within.y, 1, 1}, {0, (cell.x + cell.y) % 2 == 0 ? 0 : .5f, 1, .5f});
  });
  mesh->RecalculateBounds();
  grid->Find<MeshFilter>()->SetSharedMesh(mesh);
  grid->SetActive(isGridActive);
  expansionsGrids[id] = grid;
}

// A sign stands only on what can be bought now, next to what the player has.
void Expansions::UpdateExpansions() {
  for (const auto& [id, sign] : saleSigns) {
    sign->SetActive(IsExpansionEnabled(id) && expansionsManager->CanUnlock(id) &&
                    HaveUnlockedExpansionNear(id));
  }
}

void Expansions::OnExpansionUnlocked(int expansionId) {
  if (GetLocation(expansionId) != currentLocation || TheMap().IsFriend) return;
  // Forced, so the frame goes even while others hold it; a release that comes later finds no entry
  // and does nothing.
  DestroyExpansionBorder(expansionId, true);
  expansionData->TryRemoveExpansion(expansionId);
  CreateGrid(expansionId);
  // Set before UnlockTile, which draws the neighbours' borders from these flags, and before
  // UpdateExpansions, as squares beside this one may now qualify for a sign.
  expansionsUnlockedMap.Fill(expansionId, true);
  UnlockTile(expansionId);
  UpdateExpansions();
}

void Expansions::UnlockTile(int id) {
  const auto& tiles = expansionData->tilesById;
  if (const auto tile = tiles.find(id); tile != tiles.end()) {
    tile->second->ChangeState(ExpansionTile::ExpansionState::Clean, currentLocation);
    tile->second->RemoveBorders();
  }
  for (const int neighbour : GetNeighbors(id)) {
    if (tiles.contains(neighbour))
      ExpansionsHelper::UpdateExpansionBorders(*tiles.at(neighbour), expansionsUnlockedMap);
  }
}

// --- Questions

bool Expansions::IsOpenExpansionByPosition(int x, int y, std::string_view location) const {
  // Asks the manager by id and not the cell flags, which would answer for a place outside the
  // array from its edge.
  const std::optional<int> id = GetExistingExpansionIdByPosition({x, y}, location);
  return id && expansionsManager->IsExpansionUnlocked(*id);
}

bool Expansions::HaveUnlockedExpansionNear(int id) const {
  return ExpansionsHelper::GetUnlockedExpansionsNear(id, expansionsUnlockedMap) != 0;
}

bool Expansions::IsMeadow(Vector2i point) const {
  if (!expansionData || TheMap().IsExpedition()) return false;
  const Vector2i cell = MapUtils::MakeIsometricFromPixels(point.ToVector2());
  const auto tile = expansionData->tilesById.find(GetExpansionIdByPosition(cell, currentLocation));
  return tile != expansionData->tilesById.end() && tile->second &&
         tile->second->ExpColor == ExpansionTile::ExpansionColor::Secondary;
}

// Gives the locked ids under the footprint, each once; empty means that no cell is locked. The
// lock is read from the shown location's flags but the id from entity.Location, so the entity
// should stand in the shown location.
std::vector<int> Expansions::IsExpansionUnlockedByEntity(const Entity& entity) const {
  std::vector<int> locked;
  ForEachCell(entity.IsometricData->Footprint(), [&](Vector2i cell) {
    const int id = GetExpansionIdByPosition(cell, entity.Location);
    if (!IsExpansionUnlockedByPosition(cell) && !std::ranges::count(locked, id)) locked.push_back(id);
  });
  return locked;
}

// --- Marks

void Expansions::ShowGrid(bool show, Ref<Entity> entity) {
  // A call that changes nothing ends here, even with an entity, and so adds no further
  // subscription.
  if (std::exchange(isGridActive, show) == show) return;
  for (const auto& [id, grid] : expansionsGrids) grid->SetActive(show);
  if (!entity) return;
  entity->IsometricData->MoveFinishObservable().First().Subscribe(this, [this](const MoveFinishEvent& end) {
    // Just the first finished move is heard. If placing goes on after it, the grid stays until
    // another call hides it.
    const bool goesOn = end.MoveAction == MoveEntityAction::ContinuousPlacingCore ||
                        MapInput().InputMode() == InputMode::Building;
    if (!goesOn) ShowGrid(false);
  });
}

Ref<SceneObject> Expansions::GetExpansionBorder(int id) {
  Frame& frame = expansionsBorders[id];
  // The first taker makes the frame and later ones share it. If the prefab fails, they get null
  // but are counted all the same.
  if (frame.count++ == 0) frame.object = MakeOnSquare(AVAILABLE_BORDERS_PREFAB_PATH, id, *Borders);
  return frame.object;
}

void Expansions::DestroyExpansionBorder(int id, bool force) {
  const auto frame = expansionsBorders.find(id);
  // After two takes, one release leaves a count of 1 and the frame stays; the second brings it to
  // 0 and destroys it.
  if (frame == expansionsBorders.end() || (--frame->second.count > 0 && !force)) return;
  if (frame->second.object) frame->second.object->Destroy();
  expansionsBorders.erase(frame);
}

void Expansions::CloseLocationBuildingWindow(SceneObject& expansionGo, MapExpansionsData& nExpansionData) {
  expansionGo.Destroy();
  if (nExpansionData.background) nExpansionData.background->Destroy();
}

void Expansions::InitExpeditionBackground(const SceneObject& background, std::string_view loc) {
  for (const Ptr<SceneObject>& child : background.Children()) {
    if (const auto tile = child->Find<ExpansionTile>())
      tile->ChangeState(ExpansionTile::ExpansionState::Clean, loc);
  }
}

}  // namespace Ostrel
