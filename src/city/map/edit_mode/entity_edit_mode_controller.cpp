/*
 * Follows entities as they are picked up, put down and set on the grid, and changes how the map
 * shows them. During a move a repeating task looks for what may hide the moved entity, and
 * SetOverlapped passes on only the changes since the last look. In the alpha mode that task does
 * not run, and footprints under placementsRoot hide the pictures instead. The footprints are built
 * on first use, then kept up to date by the grid's event. Init must run before moves and grid
 * changes are noticed, and Dispose ends the work.
 */
#include "city/map/edit_mode/entity_edit_mode_controller.h"

#include <algorithm>

#include "city/config/entities/entity_data.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/rendering/placement_renderer.h"
#include "city/entities/views/entity_view.h"
#include "city/hud/panels/hud_base.h"
#include "city/hud/tooltips/actions/action_tooltip.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/map/edit_mode/placement_view_model.h"
#include "city/map/ground/background.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/placing/entity_action_manager.h"
#include "platform/shapes/collider.h"
#include "ui/screens/lobby_hud_button.h"
#include "ui/screens/lobby_ui_controller.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

namespace {

constexpr std::string_view PLACEMENTS_KEY = "Placements";
constexpr float kSecondsBetweenLooks = .1f;

// Else something would lie over the buttons that put the thing down.
void ClearTheWay(bool isInHand) {
  if (const auto& hud = UIController::Instance->Hud()) hud->MakeWay(isInHand);
  const auto& land = TheActionTooltips().ExpansionTooltip();
  if (land && isInHand) land->Close();
  const auto& lobby = Vestra::LobbyUIController::Instance;
  if (!lobby) return;
  if (isInHand)
    lobby->Push(std::string(PLACEMENTS_KEY), Vestra::LobbyBtnType::Default);
  else
    lobby->Pop(std::string(PLACEMENTS_KEY));
}

// Only what stands before it or beside it can hide it.
bool IsOverlapped(const Entity& self, const Entity& other) {
  const Vestra::IntRect own = self.IsometricData->Footprint(), theirs = other.IsometricData->Footprint();
  // Both axes must hold: with own minimums of 5 and 5, another entity whose xmax is 4 does not
  // count, whatever its y.
  return own.xmin <= theirs.xmax && own.ymin <= theirs.ymax;
}

bool HasNeighbour(const Entity& entity, const Ref<Entity>& other) {
  const auto connection = entity.Data->MapData.SmartConnectionId;
  // An empty connection id joins nothing, so two unconnected decorations side by side stay
  // separate.
  return other && connection && other->Data->MapData.SmartConnectionId == connection &&
         other->IsometricData->Size() == Vector2i::one &&
         EntityEditModeController::RequirementsMet(*other->Data);
}

}  // namespace

// The inner root starts inactive, so footprints made under it hide no picture until the alpha mode
// switches it on. The outer root must be made first, being the parent of the inner one.
EntityEditModeController::EntityEditModeController()
    : placementsSuperRoot(SceneObject::Make(std::string(PLACEMENTS_KEY), &TheMap().Object())),
      placementsRoot(SceneObject::Make(std::string(PLACEMENTS_KEY), placementsSuperRoot.Get())) {
  placementsRoot->SetActive(false);
}

void EntityEditModeController::Init() {
  for (const Ptr<Entity>& entity : TheMap().Entities()) {
    if (!entity->Stored() && entity->EntityBehaviour && RequirementsMet(*entity->Data))
      entity->EntityBehaviour->EntityView->PlacementRenderer().PreloadPlacement();
  }
  const EntityActionManager& actions = TheEntityActions();
  actions.EntityStartMoveObservable().Subscribe(this, [this](const EntityMoveData& move) {
    ClearTheWay(true);
    OnMoveStart(move);
  });
  actions.EntityEndMoveObservable().Subscribe(this, [this](const EntityFinishMoveData& end) {
    ClearTheWay(false);
    EndWatch(!end.IsContinuousSelecting);
  });
  // A footprint takes its position only when it is created, so an entity set down anew gets a new
  // one. Before the first alpha mode there is nothing to keep up to date.
  TheMap().Grid->OnSetToPointEntity.Add(this, [this](Entity& entity, Vector2i, bool added) {
    RemovePlacement(entity);
    if (added && hasPlacements_) CreatePlacement(entity);
  });
}

void EntityEditModeController::Dispose() {
  Untie();
  // Gives the screen back even if the player still holds an entity.
  ClearTheWay(false);
  if (placementsSuperRoot) placementsSuperRoot->Destroy();
}

bool EntityEditModeController::RequirementsMet(const EntityData& data) {
  if (TheMap().IsExpedition() || data.IsNoTransparent) return false;
  // DecorData is read only for what is not a building, and must exist there.
  return data.Type == EntityType::Building || data.DecorData->Type == DecorType::Decor;
}

// --- Footprints in place of pictures

void EntityEditModeController::ActivateAlphaMode(bool enable) {
  // Repeating the current mode does nothing. As the mode starts off, the first call to get past
  // this line is one that enables it.
  if (std::exchange(alphaMode_, enable) == enable) return;
  if (enable) EndWatch(true);
  // Built while the root is still inactive; SetActive below then enables all footprints together,
  // and later switches reuse them.
  if (!std::exchange(hasPlacements_, true)) InitHideAllMode();
  placementsRoot->SetActive(enable);
  for (const auto& highway :
       TheMap().Background->Object().FindAllBelow<EditModeApplicable>(Inactive::Include)) {
    highway->ApplyEditMode(EditMode::HIDE_ALL, enable);
  }
}

void EntityEditModeController::CheatTriggerHideAllMode() {
  EntityEditModeController& shown = *TheMap().EntityEditModeController;
  shown.ActivateAlphaMode(!shown.IsAlphaModeActivated());
}

void EntityEditModeController::InitHideAllMode() {
  const Ref<EntityBehaviour>& inHand = TheEntityActions().SelectedEntity();
  for (const Ptr<Entity>& entity : TheMap().Entities()) {
    // The entity in hand gets its footprint from the grid's event once it is set down.
    if (!entity->Stored() && entity->EntityBehaviour != inHand) CreatePlacement(*entity);
  }
}

// Expects no footprint for this entity yet: the map entry would be overwritten and the older
// object left in the scene.
void EntityEditModeController::CreatePlacement(Entity& entity) {
  if (RequirementsMet(*entity.Data))
    placements_[&entity] = PlacementViewModel::Create(entity, *placementsRoot);
}

void EntityEditModeController::RemovePlacement(const Entity& entity) {
  const auto placement = placements_.extract(&entity);
  // Destroyed at once, since disabling a footprint shows the picture again, and that must come
  // before a replacement hides it. An entity without a footprint yields an empty node and is
  // passed over.
  if (placement && placement.mapped()) placement.mapped()->Object().DestroyNow();
}

PlacementData EntityEditModeController::GetPlacementData(const Entity& entity) {
  if (entity.IsometricData->Size() != Vector2i::one) return EntityPlacementUtil::STANDALONE_PLACEMENT;
  const auto at = [&](int dx, int dy) {
    return HasNeighbour(entity,
                        TheMap().Grid->GetEntity(entity.IsometricData->Position() + Vector2i(dx, dy)));
  };
  // The order is that of the fields in PlacementData: from the left top down the left side, then
  // round by the bottom and the right to the top.
  return {at(-1, 1), at(-1, 0), at(-1, -1), at(0, -1), at(1, -1), at(1, 0), at(1, 1), at(0, 1)};
}

// --- What hides the entity in the player's hand

void EntityEditModeController::OnMoveStart(const EntityMoveData& move) {
  if (alphaMode_) return;
  // In continuous selecting the pale ones stay pale, and the new watch compares its first look
  // with them, so they do not flicker between two entities.
  EndWatch(!move.IsContinuousSelecting);
  watch_ = WatchOverlaps(move.EntityBehaviour).OwnedBy(this);
}

Task<> EntityEditModeController::WatchOverlaps(Ref<EntityBehaviour> moved) {
  // Has no end of its own; EndWatch stops it. Waiting comes first in each round, so that the
  // continue below cannot spin without a pause.
  while (true) {
    co_await Seconds(kSecondsBetweenLooks);
    if (!moved || !moved->EntityView || !moved->EntityView->Collider()) continue;
    // The moved entity may itself have been made pale while another was in hand.
    moved->EntityView->ApplyEditMode(EditMode::HIDE_OVERLAP, false);
    SetOverlapped(QueryCollidingEntities(*moved));
  }
}

void EntityEditModeController::SetOverlapped(const Applicables& overlapped) {
  const Applicables before = std::exchange(oldOverlapped, overlapped);
  // With {A, B} before and {B, C} now, the first pass makes C pale, the second restores A, and B
  // is left alone.
  for (const auto& [some, others, apply] :
       {std::tuple(&overlapped, &before, true), {&before, &overlapped, false}}) {
    for (const Ref<IEditModeApplicable>& one : *some) {
      if (one && !std::ranges::count(*others, one)) one->ApplyEditMode(EditMode::HIDE_OVERLAP, apply);
    }
  }
}

void EntityEditModeController::EndWatch(bool release) {
  if (watch_) watch_->Stop();
  if (release) SetOverlapped({});
}

EntityEditModeController::Applicables EntityEditModeController::QueryCollidingEntities(
    const EntityBehaviour& self) {
  // One look takes in 50 colliders at most. The caller has already made sure that the view and its
  // collider exist.
  std::array<Ref<Collider>, 50> buffer;
  Applicables results;
  for (const auto& collider :
       std::span(buffer).first(CollidersTouching(*self.EntityView->Collider(), buffer))) {
    Ref<IEditModeApplicable> found;
    // A collider below an entity stands for that entity alone: if the entity does not count, no
    // other applicable object is looked for above it.
    if (const auto other = collider->Object().FindAbove<EntityBehaviour>()) {
      const Entity& entity = *other->Entity;
      const bool counts = other.Get() != &self && !entity.Stored() && RequirementsMet(*entity.Data);
      if (counts && IsOverlapped(*self.Entity, entity)) found = other->EntityView;
    } else {
      found = collider->Object().FindAbove<EditModeApplicable>();
    }
    // Several colliders may lead to the same object, which must be listed once.
    if (found && !std::ranges::count(results, found)) results.push_back(found);
  }
  return results;
}

}  // namespace Ostrel
