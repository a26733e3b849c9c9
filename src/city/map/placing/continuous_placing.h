#pragma once

#include <vector>

#include "city/config/resource.h"
#include "city/entities/placing/move_action.h"
#include "city/map/map_utils.h"
#include "platform/loop/task.h"
#include "platform/motion/tweens/tween.h"
#include "platform/stream/event.h"

namespace Ostrel {

class Entity;
class EntityPlaceManager;
class Grid;
class Map;

// Draws a row of road or fence. Its head, the core, leaves a piece on each cell that it leaves; the row is
// paid as a whole, as far as the warehouse does not have its pieces.
class ContinuousPlacing final : public platform::Counted {
 public:
  using Vector2i = Vestra::Vector2i;
  using Result = ContinuousPlacingResult;

  ContinuousPlacing(Map& map, EntityPlaceManager& entityPlaceManager);

  platform::Event<> OnStart, OnChange, OnAxisChange, OnEnd;
  platform::Ptr<Ostrel::Grid> Grid;  // the row, and those of its kind that stand already

  void Start(Entity& core);
  void Cancel();
  platform::Task<Result> Build();

  void BeginDrag();
  void ProcessDrag(const platform::Vector3& delta);
  void Up();
  void ProcessClick(Vector2i vector);
  // That of the present drag. The others tell on which side of the last piece the core stands.
  AxisToMove GetMoveAxis(float& lastDir, AxisToMove& lastAxis);

  Resources Price() const;
  int CountBuild() const;  // that are to be paid
  int WarehouseCountLeft() const;
  bool IsFromWarehouseOnly() const;
  bool IsBuyUp() const;   // the warehouse has some of them, and the shop the others
  bool CanPlace() const;  // there is another piece to be had
  bool IsCoreOnly() const { return placedEntities.empty(); }

 private:
  struct PlacedEntity {
    platform::Ptr<Ostrel::Entity> Entity;
    bool IsOnMap, CanBePlaced;

    Vector2i Position() const;
  };

  int TotalPotentialPlacedCount() const;
  int NewPiecesCount() const;
  bool IsCoreInShop() const;
  bool CoreCanBePlaced(bool checkGrid) const;
  const PlacedEntity* GetPlacedEntityAtPosition(Vector2i cell) const;

  void MoveCore(Vector2i to);
  void ProcessPositions(Vector2i oldPosition, Vector2i newPosition);
  void ProcessPosition(Vector2i position, Vector2i nextPosition, int dir);
  bool ClosesLoopAt(Vector2i position, int dir) const;
  void PlaceEntity(Vector2i position);

  void RemoveLastPlacedEntity();
  void UpdateLastDir(AxisToMove axis);
  void UpdatePlacingViews();
  static void ShowPiece(const Entity& piece, bool canBePlaced, bool toBeBought);
  void OnExpansionUnlocked();

  platform::Task<> BuildEntity(platform::Ptr<Entity> entity);
  static platform::Task<> FadeOut(std::vector<platform::Ptr<Entity>> entities);
  void EndRow();
  void HideGrid() const;

  platform::Ref<Map> map;
  platform::Ref<EntityPlaceManager> entityPlaceManager;
  platform::Ptr<Entity> coreEntity;
  std::vector<PlacedEntity> placedEntities;              // the newest last
  std::vector<platform::Ptr<Entity>> warehouseEntities;  // the next last
  int totalWarehouseEntitiesCount = 0;                   // with the core
  bool isBuilding = false;
  float lastPlacingDir = 0;
  AxisToMove moveAxis = AxisToMove::none, lastMoveAxis = AxisToMove::none;
  platform::Tween brightnessTween;
  platform::Ptr<platform::Counted> listening_;  // while a row is drawn
};

ContinuousPlacing& TheContinuousPlacing();

}  // namespace Ostrel
