/*
 * Lays a row of like pieces behind an entity, the core, while it is dragged or tapped over the
 * map, then prices the row and builds it. Start sets up the row; ProcessDrag and ProcessClick both
 * go through MoveCore, which lays a piece on each cell that the core leaves or takes back the last
 * one when the core returns. The pieces are kept in the order of laying, and a copy of the map's
 * grid records where they stand. A row ends through Cancel, which destroys it, or through Build,
 * which pays for it and places it.
 */
#include "city/map/placing/continuous_placing.h"

#include <algorithm>
#include <ranges>

#include "city/config/entities/entity_data.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/views/border_views.h"
#include "city/map/expansions/expansions.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/input/tutorial_gate.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/map/subscriptions.h"
#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

namespace {

constexpr int SignOfNumber(int number) { return (number > 0) - (number < 0); }
constexpr AxisToMove AxisBetween(Vector2i a, Vector2i b) {
  // Cells that differ in both directions give x, and equal cells give y.
  return a.x != b.x ? AxisToMove::x : AxisToMove::y;
}
constexpr AxisToMove Across(AxisToMove axis) { return axis == AxisToMove::x ? AxisToMove::y : AxisToMove::x; }

// The entity must already have its behaviour, as InitNewBehaviour sees to for new pieces.
EntityView& ViewOfPiece(const Entity& entity) { return *entity.EntityBehaviour->EntityView; }

}  // namespace

Vector2i ContinuousPlacing::PlacedEntity::Position() const { return Entity->IsometricData->Position(); }

ContinuousPlacing::ContinuousPlacing(Map& map, EntityPlaceManager& entityPlaceManager)
    : map(map), entityPlaceManager(entityPlaceManager) {}

void ContinuousPlacing::Start(Entity& core) {
  coreEntity = core;
  // The row is tried out on a copy, so the map's own grid does not learn of pieces that may yet be
  // taken back.
  Grid = New<Ostrel::Grid>();
  Grid->Init(*map->CurrentLocation, map->mapSize, map->XIndent);
  Grid->CopyFrom(*map->Grid, core.Id());
  placedEntities.clear();
  moveAxis = lastMoveAxis = AxisToMove::none;
  // The list is read anew at every step of the pulse, so pieces laid later join in, and those that
  // cannot stand do not pulse.
  brightnessTween = Animate(this, 1.f, 1.5f, .5f, [this](float brightness) {
                      for (const PlacedEntity& piece : placedEntities) {
                        if (piece.CanBePlaced) ViewOfPiece(*piece.Entity).SetBrightness(brightness);
                      }
                    }).Repeated(kEndless, Loop::ThereAndBack);
  if (core.Stored()) {
    warehouseEntities = OwnCity().Entities.Where(
        [&](const Entity& other) { return other.Stored() && other.Id() == core.Id() && &other != &core; });
  }
  // The core is one of the stored pieces itself, hence the one on top.
  totalWarehouseEntitiesCount = core.Stored() ? static_cast<int>(warehouseEntities.size()) + 1 : 0;

  listening_ = New<Subscriptions>();
  TutorialGate::Starts().Subscribe(listening_, [core = Ref(core)] { core->IsometricData->CancelAction(); });
  TheExpansions().OnExpansionUnlocked.Add(listening_, [self = Ref(*this)] { self->OnExpansionUnlocked(); });
  OnStart();
}

void ContinuousPlacing::Cancel() {
  // Without a core there is no row to undo, but the grid may still be showing.
  if (!coreEntity) return HideGrid();
  while (!placedEntities.empty()) RemoveLastPlacedEntity();
  const Ptr<Entity> core = coreEntity;
  core->Destroy();
  EndRow();
}

void ContinuousPlacing::EndRow() {
  std::exchange(listening_, nullptr)->Untie();
  brightnessTween.Kill();
  warehouseEntities.clear();
  coreEntity = nullptr;
  HideGrid();
  OnEnd();
}

void ContinuousPlacing::HideGrid() const {
  if (MapInput().InputMode() != InputMode::Building) map->Expansions->ShowGrid(false);
}

// --- Counting

int ContinuousPlacing::TotalPotentialPlacedCount() const {
  return static_cast<int>(std::ranges::count_if(placedEntities, &PlacedEntity::CanBePlaced)) +
         CoreCanBePlaced(true);
}

bool ContinuousPlacing::CoreCanBePlaced(bool checkGrid) const {
  if (!coreEntity) return false;
  const Vector2i cell = coreEntity->IsometricData->Position();
  // The map knows nothing of the row, so a core that stands on one of its own pieces is found out
  // by the grid copy alone.
  return map->CanBePlacedHere(*coreEntity, cell) && (!checkGrid || Grid->CanBePlacedHere(*coreEntity, cell));
}

bool ContinuousPlacing::IsCoreInShop() const {
  return !coreEntity || coreEntity->Data->ShopData.value().ShopView != ShopView::hidden;
}

// As the server counts them: each new one that is built.
int ContinuousPlacing::NewPiecesCount() const {
  return static_cast<int>(std::ranges::count_if(
             placedEntities,
             [](const PlacedEntity& piece) { return piece.CanBePlaced && !piece.Entity->Stored(); })) +
         (CoreCanBePlaced(true) && !coreEntity->Stored());
}

bool ContinuousPlacing::IsFromWarehouseOnly() const {
  return coreEntity && coreEntity->Stored() && NewPiecesCount() == 0;
}

bool ContinuousPlacing::IsBuyUp() const {
  return coreEntity && coreEntity->Stored() && IsCoreInShop() && !IsFromWarehouseOnly();
}

bool ContinuousPlacing::CanPlace() const {
  // IsCoreInShop is true without a core, so the core is not touched when there is none. Laying
  // stops for a stored core whose kind is hidden in the shop once the warehouse has run out.
  return IsCoreInShop() || !coreEntity->Stored() || !warehouseEntities.empty();
}

int ContinuousPlacing::CountBuild() const {
  // Say the warehouse holds three, core included, and the shop sells more. A row of five that can
  // all stand uses up the three and counts the two new ones. A row of two, core included, counts
  // both, costs nothing and leaves one in the warehouse.
  return IsBuyUp() ? NewPiecesCount() : TotalPotentialPlacedCount();
}

int ContinuousPlacing::WarehouseCountLeft() const {
  return IsFromWarehouseOnly() ? totalWarehouseEntitiesCount - TotalPotentialPlacedCount() : 0;
}

Resources ContinuousPlacing::Price() const {
  if (!coreEntity) return {};
  const int pieces = IsFromWarehouseOnly() ? 0 : CountBuild();
  Resources price =
      entityPlaceManager->CurrentPrice().value_or(New<EntityPlaceShopOffer>(*coreEntity->Data)->Price());
  // With no pieces to pay for, the parts remain in the price with a count of zero.
  for (Ptr<Resource>& part : price) part = Resource::Create(part->ResourceType(), part->Count() * pieces);
  return price;
}

// --- Drawing the row

// From the middle of its cell: from the corner, the least tremble toward the back would lay a piece.
void ContinuousPlacing::BeginDrag() {
  coreEntity->IsometricData->ResetPixelsPosition();
  coreEntity->IsometricData->MoveToVector({0, MapUtils::TileHalfSizeY});
}

void ContinuousPlacing::Up() {
  // The next drag is free to choose its axis, while the old one is kept for GetMoveAxis.
  lastMoveAxis = std::exchange(moveAxis, AxisToMove::none);
  OnAxisChange();
}

void ContinuousPlacing::ProcessClick(Vector2i vector) {
  if (isBuilding || !coreEntity) return;
  moveAxis = AxisToMove::none;  // a sign is tapped between drags
  MoveCore(coreEntity->IsometricData->Position() + vector);
  Up();
}

void ContinuousPlacing::ProcessDrag(const Vector3& delta) {
  if (isBuilding || !coreEntity) return;
  EntityIsometricData& head = *coreEntity->IsometricData;
  const Vector2i way = head.MoveToVectorRestriction(delta, moveAxis) - head.Position();
  AxisToMove axis = moveAxis;
  // Until the core has moved, the longer side of the drag decides, and a tie goes to x: a way of
  // {2, -3} moves the core three cells back along y.
  if (axis == AxisToMove::none) axis = std::abs(way.x) < std::abs(way.y) ? AxisToMove::y : AxisToMove::x;
  MoveCore(head.Position() + StepAlong(axis, Along(axis, way)));
}

void ContinuousPlacing::MoveCore(Vector2i to) {
  EntityIsometricData& head = *coreEntity->IsometricData;
  const Vector2i from = head.Position();
  head.Move(to, false);
  // The position is read back because the core need not have reached the wanted cell. A drag that
  // did not move it leaves the axis open.
  if (head.Position() == from) return;
  if (moveAxis == AxisToMove::none) moveAxis = AxisBetween(from, head.Position());
  ProcessPositions(from, head.Position());
  UpdateLastDir(moveAxis);
  UpdatePlacingViews();
  OnChange();
  OnAxisChange();
}

void ContinuousPlacing::ProcessPositions(Vector2i oldPosition, Vector2i newPosition) {
  const int size = Along(moveAxis, coreEntity->IsometricData->Size());
  const int way = Along(moveAxis, newPosition - oldPosition), dir = SignOfNumber(way);
  // The row advances by whole pieces. With a size of 2 and a way of -4 from x = 10, the core goes
  // from 10 to 8 and from 8 to 6, leaving pieces at 10 and 8.
  const Vector2i step = StepAlong(moveAxis, size * dir);
  for (int i = 0; i < std::abs(way) / size; ++i) {
    ProcessPosition(oldPosition + step * i, oldPosition + step * (i + 1), dir);
  }
  // With no more pieces to be had, the core waits right after the last one.
  if (!CanPlace() && !IsCoreOnly())
    coreEntity->IsometricData->Move(placedEntities.back().Position() + step, false);
}

// The core leaves one cell for the next.
void ContinuousPlacing::ProcessPosition(Vector2i position, Vector2i nextPosition, int dir) {
  const PlacedEntity* ahead = GetPlacedEntityAtPosition(nextPosition);
  // Stepping back onto the last piece undoes it. Otherwise the cell left behind gets a piece,
  // unless it has one or the core is merely walking back over its row.
  if (ahead && ahead == &placedEntities.back()) return RemoveLastPlacedEntity();
  if (!GetPlacedEntityAtPosition(position) && (!ahead || ClosesLoopAt(position, dir))) PlaceEntity(position);
}

// The core runs into its own row: whether it comes round a corner or straight on, rather than backward.
bool ContinuousPlacing::ClosesLoopAt(Vector2i position, int dir) const {
  // Two pieces are sure to exist here: the caller has found one ahead that is not the last.
  const Vector2i last = placedEntities.back().Position(), before = placedEntities.end()[-2].Position();
  const bool cameAcross = (last.x != before.x) == (moveAxis == AxisToMove::y);
  // The core turns at this cell, so the last two pieces must lie across the new direction. With
  // pieces at {0, 0} and {0, 1} and the core at {0, 2}, a move along x comes round a corner.
  if (Along(moveAxis, position - last) == 0) return cameAcross;
  return Along(Across(moveAxis), position - last) == 0 &&
         SignOfNumber(Along(moveAxis, position - last)) == dir;
}

const ContinuousPlacing::PlacedEntity* ContinuousPlacing::GetPlacedEntityAtPosition(Vector2i cell) const {
  const auto found = std::ranges::find(placedEntities, cell, &PlacedEntity::Position);
  return found == placedEntities.end() ? nullptr : &*found;
}

void ContinuousPlacing::PlaceEntity(Vector2i position) {
  if (!CanPlace()) return;
  const bool canBePlaced = map->CanBePlacedHere(*coreEntity, position);
  // A stored piece is not spent where it cannot stand, as long as the shop has others.
  Ptr<Entity> piece;
  if (!warehouseEntities.empty() && (canBePlaced || !IsCoreInShop())) {
    piece = warehouseEntities.back();
    warehouseEntities.pop_back();
    piece->IsometricData->SetPosition(position);
  } else {
    piece = entityPlaceManager->CreateEntity(coreEntity->Id(), position, Direction::se, false);
  }
  // On a taken cell the piece is left off the grid copy, and the flag keeps RemoveLastPlacedEntity
  // from clearing what stands there.
  const bool isOnMap = !Grid->GetEntity(position);
  if (isOnMap) Grid->SetOnMap(*piece, position);
  entityPlaceManager->InitNewBehaviour(*piece);
  piece->IsometricData->Action = MoveEntityAction::ContinuousPlacingSub;
  ViewOfPiece(*piece).UpdateSortingOrder();
  placedEntities.push_back({piece, isOnMap, canBePlaced});
}

void ContinuousPlacing::RemoveLastPlacedEntity() {
  // A copy, since the entry itself is gone after pop_back.
  const PlacedEntity piece = placedEntities.back();
  placedEntities.pop_back();
  if (piece.IsOnMap) Grid->RemoveFromMap(*piece.Entity);
  piece.Entity->IsometricData->Action = MoveEntityAction::None;
  piece.Entity->Destroy();
  if (piece.Entity->Stored()) warehouseEntities.push_back(piece.Entity);
}

void ContinuousPlacing::UpdateLastDir(AxisToMove axis) {
  if (IsCoreOnly()) return;
  const Vector2i lead = coreEntity->IsometricData->Position() - placedEntities.back().Position();
  // If the core is level with the last piece on this axis, the other one tells the direction: a
  // core at {3, 5} after a piece at {3, 7} gives -1 for x as well.
  lastPlacingDir =
      static_cast<float>(SignOfNumber(Along(Along(axis, lead) == 0 ? Across(axis) : axis, lead)));
}

AxisToMove ContinuousPlacing::GetMoveAxis(float& lastDir, AxisToMove& lastAxis) {
  // Between drags the axis is worked out from where the core stands next to the last piece.
  if (!IsCoreOnly() && moveAxis == AxisToMove::none) {
    lastMoveAxis = AxisBetween(coreEntity->IsometricData->Position(), placedEntities.back().Position());
    UpdateLastDir(lastMoveAxis);
  }
  lastDir = lastPlacingDir;
  lastAxis = lastMoveAxis;
  return moveAxis;
}

// Red pieces cannot stand; green ones are those that the warehouse does not have.
void ContinuousPlacing::UpdatePlacingViews() {
  const Vector2i head = coreEntity->IsometricData->Position();
  // The core is on the grid copy just while the views are refreshed. If it stayed, PlaceEntity
  // would find its cell taken when the core moves on. It is removed only if it was put there here.
  const bool joinsRow = !Grid->GetEntity(head);
  if (joinsRow) Grid->SetOnMap(*coreEntity, head);

  // The core stands for one of the pieces to buy, so the row shows one fewer, counted from its
  // end. With two to buy and a core that can stand, the core and the last laid piece turn green.
  int toBuy = IsBuyUp() ? NewPiecesCount() - CoreCanBePlaced(true) : 0;
  for (const PlacedEntity& piece : placedEntities | std::views::reverse) {
    ShowPiece(*piece.Entity, piece.CanBePlaced, toBuy-- > 0);
  }
  ShowPiece(*coreEntity, CoreCanBePlaced(false), IsBuyUp());

  if (joinsRow) Grid->RemoveFromMap(*coreEntity);
}

void ContinuousPlacing::ShowPiece(const Entity& piece, bool canBePlaced, bool toBeBought) {
  EntityView& view = ViewOfPiece(piece);
  view.UpdateView(MoveEntityAction::Placing, true);
  if (canBePlaced && toBeBought) return view.SetSelected(true, true);
  view.SetColorTint(canBePlaced);
}

void ContinuousPlacing::OnExpansionUnlocked() {
  for (PlacedEntity& piece : placedEntities)
    piece.CanBePlaced = map->CanBePlacedHere(*piece.Entity, piece.Position());
  UpdatePlacingViews();
  OnChange();
}

// --- Building it

Task<ContinuousPlacing::Result> ContinuousPlacing::Build() {
  // Held for the whole task: the row may end during a wait, and comparing with coreEntity
  // afterwards shows whether it is still the same one.
  const Ptr<Entity> core = coreEntity;
  const Resources price = Price();
  const SignalStream rowEnds = core->IsometricData->MoveFinishObservable().Signal();
  const auto offer = TheCurrencies().TryToBuyResIfNotEnough(price, true, rowEnds);
  const CanPayResult means = co_await *offer;
  if (means == CanPayResult::NotEnoughStartTutor) co_return Result::CancelAction;
  if (means != CanPayResult::EnoughResources || coreEntity != core) co_return Result::DoNothing;

  std::vector<Ptr<Entity>> potentialEntities, erroredEntities;
  for (const PlacedEntity& piece : placedEntities) {
    (piece.CanBePlaced ? potentialEntities : erroredEntities).push_back(piece.Entity);
  }
  // Building goes from the piece laid last back to the first, with the core at the very end.
  std::ranges::reverse(potentialEntities);
  const bool coreCanBePlaced = CoreCanBePlaced(true);
  if (coreCanBePlaced) potentialEntities.push_back(core);

  isBuilding = true;  // the row that is paid for is the one that was priced
  const Finally done([&] { isBuilding = false; });
  // Payment comes last, so nothing is charged when the obstacles stay or the row has ended
  // meanwhile.
  if (!co_await EntityIsometricData::CheckAndDemolishObstaclesUnderBuilding(potentialEntities) ||
      coreEntity != core || !co_await EntityPlaceManager::PayInShop(price, rowEnds)) {
    co_return Result::DoNothing;
  }
  // The pieces are paid for now, and a Cancel during the waits below must not find them in the
  // list and destroy them.
  placedEntities.clear();
  warehouseEntities.clear();
  brightnessTween.Kill();
  for (const Ptr<Entity>& piece : potentialEntities) co_await BuildEntity(piece);
  co_await FadeOut(std::move(erroredEntities));
  // The row is not ended here, as the core has not been built and is still set.
  if (!coreCanBePlaced) co_return Result::CancelAction;
  if (coreEntity == core) EndRow();
  co_return Result::ApplyAction;
}

Task<> ContinuousPlacing::BuildEntity(Ptr<Entity> entity) {
  if (entity->Stored()) {
    OwnCity().ApplyBuildFromWarehouse(*entity);
  } else {
    OwnCity().ApplyBuild(*entity);
  }
  if (entity == coreEntity) {
    entity->IsometricData->Action = MoveEntityAction::None;
  } else {
    co_await entity->IsometricData->ApplyAction()->Returned();
  }
  EntityView& view = ViewOfPiece(*entity);
  view.SetSelected(false, true);
  // The pulse may have been stopped at any brightness from 1 to 1.5.
  view.SetBrightness(1);
  view.UpdateSortingOrder();
  view.UpdateView(MoveEntityAction::None, true);
  for (const Ptr<Entity>& neighbour : map->Grid->CheckNearestBuildings(*entity)) {
    // A neighbour without a behaviour has no view to refresh.
    if (!neighbour->Data->MapData.SmartConnectionId || !neighbour->EntityBehaviour) continue;
    ViewOfPiece(*neighbour).UpdateView(MoveEntityAction::None, true);
  }
}

Task<> ContinuousPlacing::FadeOut(std::vector<Ptr<Entity>> entities) {
  for (const Ptr<Entity>& entity : entities) {
    // The pieces fade one after the other within half a second in all: five of them take 0.1 s
    // each. An empty list never gets as far as the division.
    co_await ViewOfPiece(*entity).AnimatedDestroy({}, .5f / static_cast<float>(entities.size())).Ended();
    entity->IsometricData->Action = MoveEntityAction::None;
    entity->Destroy();
  }
}

ContinuousPlacing& TheContinuousPlacing() { return *MapController::Instance->ContinuousPlacing; }

}  // namespace Ostrel
