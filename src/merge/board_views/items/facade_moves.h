#pragma once

#include "merge/board_views/items/item_facade.h"
#include "platform/ui/layout/rect_transform.h"

// How the view of an item comes, travels and swells.
namespace Vestra {

class BoardEffectController;
class BoardSlotController;
struct EffectItemActivation;

// On its way a view is drawn over all that rest.
class MonoFacadeMove final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeMove>);

  void PlaceAt(Coord coord);
  void RestIn(platform::SceneObject& parent);
  void Lift();
  void LinerMove(Coord coord, float duration);
  void JumpMove(Coord coord);  // it can't be touched until it has landed
  void StopMove();

 private:
  void OnDisable() override { StopMove(); }
  void OnMoveComplete();
  void SetTouch(bool takesTouches);

  platform::Need<BoardSlotController> _boardSlotManager;
  platform::Need<platform::RectTransform> _mergeItemParent{ZenId::MergeItemParent},
      _mergeItemMoveParent{ZenId::MergeItemMoveParent};
};

// Each animation first brings the one before to its end.
class FacadeScaleAnim final : public FacadePart {
 public:
  static void Describe(platform::Description<FacadeScaleAnim>);

  void ScaleIn(float seconds = 1);
  void ScaleUnhidden() { ScaleIn(1.5f); }
  void ScaleMerge(ItemType from, ItemType merged);
  void HandlerDispose() override;
};

// Brings the view to its cell in a way that tells where the item came from.
class FacadeSpawn final : public FacadePart {
 public:
  static void Describe(platform::Description<FacadeSpawn>);

  void Initialize(ItemContent& item, const ItemSpawnInfo& info) override;

 private:
  void JumpFrom(const platform::Vector3& place, Coord cell);

  platform::Need<BoardEffectController> _boardEffectManager;
  platform::Need<BoardSlotController> _boardSlotManager;
  platform::NeedIfAny<platform::RectTransform> _transformStackButton{ZenId::StackButton};
};

class MonoFacadeSpawnEffect final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeSpawnEffect>);

  void Initialize(ItemContent&, const ItemSpawnInfo& info) override;
  void FireJump() { _goJump->SetActive(true); }

 private:
  platform::Ref<platform::SceneObject> _goJump, _goInventoryDrop, _goMerge;
};

// An item that skips time sends a wave over the board.
class FacadeEffectActivation final : public FacadePart {
 public:
  static void Describe(platform::Description<FacadeEffectActivation>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;

 private:
  void Bump(const EffectItemActivation& activation);
};

}  // namespace Vestra
