/*
 * Keeps the drawing of an entity in step with its state, its moves and the player's touches.
 * UpdateView chooses the kind of renderer and the picture, and reuses the present renderer when
 * the kind is the same. State changes go through OnEntityStateChanged for demolition and
 * disasters, and through StartAnimation for the base and work animations. A move puts the view on
 * the action layer and tints it by whether it fits; its end restores sorting, colour and culling.
 * Nearly all methods use the renderer, so UpdateView must have run before them.
 */
#include "city/entities/views/entity_view.h"

#include "city/config/goods/skins_db.h"
#include "city/config/prices/disaster_db.h"
#include "city/config/progress/events_db.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/buildings/disaster_container.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/rendering/animation_renderer.h"
#include "city/entities/rendering/placement_renderer.h"
#include "city/entities/rendering/renderer_kinds.h"
#include "city/entities/states/preparing_states.h"
#include "city/entities/states/timer_states.h"
#include "city/entities/surroundings.h"
#include "city/entities/views/build_process_helper.h"
#include "city/entities/views/view_helper.h"
#include "city/hud/effects/particle_controller.h"
#include "city/map/edit_mode/entity_edit_mode_controller.h"
#include "city/map/grid/culling.h"
#include "city/map/input/handlers/base_input_handler.h"
#include "city/map/map_sorting_data.h"
#include "city/map/map_utils.h"
#include "city/windows/widgets/progress_bar.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/shapes/collider.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

namespace {

constexpr Color refusedTint{1, 0.4f, 0.4f, 1}, selectedTint{0.55f, 1, 0.55f, 1};  // it still shows what it is
constexpr int actionOrder = 2;

// A skin, while the entity has one, replaces the model from its data.
std::string ModelOf(const Entity& entity) {
  return entity.SkinData() ? entity.SkinData()->Model() : entity.Data->ViewData.Model;
}

// One of mixed looks has a picture of its own for its last step.
bool ShowsScaffold(const BuildingEntity& building) {
  const BuildingViewType type = building.Data->ViewData.BuildingViewType;
  if (building.IsBuildingFinished() || type == BuildingViewType::none) return false;
  // With 3 steps a mixed building shows the scaffold at steps 0 and 1; step 2 is the last, so it
  // has its own picture.
  return type != BuildingViewType::mixed ||
         building.CurrentBuildStepNumber() < building.BuildStepsCount() - 1;
}

// The result is the picture's number and how many there are. A building without scaffold and with
// 3 steps has 4 pictures: step 1 gives 1 of 4, and finished gives 3 of 4. A mixed one has its last
// step as 0 of 1 and its finished look as 1 of 2. An empty result means a model without steps.
ShownStep OwnPictureOf(const BuildingEntity& building, bool asFinished) {
  const BuildingViewType type = building.Data->ViewData.BuildingViewType;
  const int steps = building.BuildStepsCount();
  if (steps == 0) return {};
  if (type == BuildingViewType::mixed) return asFinished ? BuildStepNumber{1, 2} : BuildStepNumber{0, 1};
  if (type != BuildingViewType::none) return {};
  return BuildStepNumber{asFinished ? steps : building.CurrentBuildStepNumber(), steps + 1};
}

}  // namespace

// The model is read from the parameter, because the entity member is declared after Model and is
// not set yet at that point. No renderer exists until OnMade.
EntityView::EntityView(EntityBehaviour& entityBehaviour, MoveEntityAction entityAction, bool visible)
    : ViewObject(entityBehaviour.Object().Child(0)),
      Model(ModelOf(*entityBehaviour.Entity)),
      entity(entityBehaviour.Entity),
      entityBehaviour(entityBehaviour),
      firstAction(entityAction),
      firstVisible(visible),
      entityTweens(New<EntityTweens>(*ViewObject)) {}

// UpdateView comes before the calls that follow because it creates the renderer they use. The
// state handler is then called by hand, since the entity may have been in its state long before
// this view was made.
void EntityView::OnMade() {
  entity->OnEntityStateChanged.Add(this, &EntityView::OnEntityStateChanged);
  UpdateView(firstAction, firstVisible);
  OnEntityStateChanged(entity->State());
  UpdateSortingOrder();
  Listen();
  // A move that is already under way began before Listen, so its start is handled here.
  if (Place().Action != MoveEntityAction::None) OnOnMoveActionStart(Place().Action);
  if (firstAction != MoveEntityAction::None || entity->StateAs<CooldownState>())
    StartAnimation(entity->State());
}

void EntityView::Listen() {
  Place().OnPositionChanged.Add(this, &EntityView::OnPositionChanged);
  Place().OnDirectionChanged.Add(this, &EntityView::OnDirectionChanged);
  Place().OnMoveActionFinish.Add(this, &EntityView::OnActionFinished);
  Place().OnMoveActionStart.Add(this, &EntityView::OnOnMoveActionStart);
  if (Building()) Building()->OnBuildStepFinished.Add(this, &EntityView::OnBuildStepFinished);
  entity->OnDestroyEventView.Add(this, &EntityView::DestroyEntityView);
  // On Loot StartAnimation deals only with the base layer, so StopAnimation has to take away the
  // work animation left from the timer.
  entity->OnEntityStateChanged.Add(this, [this](const Ptr<EntityState>& state) {
    StartAnimation(state);
    StopAnimation(state);
  });

  BaseInputHandler& input = *entityBehaviour->InputHandler();
  input.OnLongClickProgressEvent.Add(this, &EntityView::OnLongClickProgress);
  input.OnDown.Add(this, &EntityView::OnDown);
  input.OnUp.Add(this, &EntityView::OnUp);
  // Only handlers that can be selected make the entity blink.
  if (auto* const selectable = dynamic_cast<ISelectable*>(&input)) {
    selectable->OnSelected.Add(this, [this] { MakeBlinking(); });
    selectable->OnUnSelected.Add(this, &EntityView::StopBlinking);
  }
}

void EntityView::DestroyEntityView() {
  // Tweens are stopped first, as they still write to the renderer.
  entityTweens->Destroy();
  RemoveFromCulling();
  Untie();
}

EntityIsometricData& EntityView::Place() const { return *entity->IsometricData; }
BuildingEntity* EntityView::Building() const { return entity->As<BuildingEntity>(); }
Stream<Ref<Entity>> EntityView::DestroyEntityViewObservable() const {
  return entity->DestroyViewObservable();
}

// Each receiver hears only later changes; the present state is not sent to it. A receiver that
// comes after the view is gone gets nothing.
Stream<Ptr<EntityState>> EntityView::ViewStateObservable() {
  return Stream<Ptr<EntityState>>::Make([self = Ref(*this)](Receiver<Ptr<EntityState>>& to) {
    if (self) self->OnViewStateChange.Add(to, [to = &to](const Ptr<EntityState>& state) { to->Next(state); });
  });
}

// --- The renderer

// And whether its model is needed at once.
template <class Kind>
std::pair<Kind&, bool> EntityView::RendererOfKind(bool visible) {
  // A renderer of the right kind is kept, and its model is wanted at once whatever the visible
  // flag says. A new one wants it only if it is visible.
  if (auto* const present = dynamic_cast<Kind*>(Renderer.Get())) return {*present, true};
  // The old renderer is handed to the new one, so it has to stay alive until the assignment below.
  const Ptr<Kind> made = New<Kind>(*entity, *ViewObject, Renderer.Get(), visible);
  Renderer = made;
  return {*made, visible};
}

// Runs again for a new skin, a build step or an arrival. The prefix is rebuilt from empty, so only
// obstacles have one after this.
void EntityView::UpdateView(MoveEntityAction entityAction, bool visible) {
  modelPrefix.clear();
  const auto& decor = entity->Data->DecorData;
  if (decor && decor->Type == DecorType::Obstacle) {
    modelPrefix = TheProfile().IsWinter ? "Entities/Obstacles/Winter/" : "Entities/Obstacles/";
    const auto [renderer, shown] = RendererOfKind<ObstacleRenderer>(visible);
    renderer.UpdateView(modelPrefix, Model, shown);
  } else {
    if (decor) {
      MakeChildrenMeshes({}, false, visible, {});
    } else {
      MakeBuilding(visible);
    }
    // Decorations placed in a row keep their colour, or they would flicker with the check of each
    // place.
    const bool isInRow = decor && IsContinuousPlacingAction(entityAction);
    if (entityAction != MoveEntityAction::None && !isInRow) CheckColorTint(Place().CanBePlaced());
  }
  // Needs the renderer chosen above, which may be a new one that culling does not know yet.
  AddtoCulling();
  if (Renderer->IsLoaded()) OnLoadedRenderer();
}

// What the player is placing looks as it will when it is finished.
void EntityView::MakeBuilding(bool visible) {
  const BuildingEntity& building = *Building();
  const bool asFinished = building.IsBuildingFinished() || IsNewEntityAction(Place().Action);
  // A finished building, one being placed and one without scaffold show a picture of their own;
  // the rest show the scaffold.
  if (asFinished || !ShowsScaffold(building))
    return MakeChildrenMeshes(OwnPictureOf(building, asFinished), false, visible, {});
  // With 3 steps, step 1 is picture 1 of 4. The scaffold is made as visible whatever the caller
  // asked for.
  RendererOfKind<BuildProcessRenderer>(true).first.UpdateView(
      {building.CurrentBuildStepNumber(), building.BuildStepsCount() + 1});
}

void EntityView::MakeChildrenMeshes(ShownStep buildStepNumber, bool colliderOnly, bool visible,
                                    std::string_view smartConectionDir) {
  // The 3D kind takes neither the collider flag nor the wait for animations, so it leaves before
  // both.
  if (entity->Data->ViewData.RenderType == RenderType::render3d)
    return RendererOfKind<Entity3DRenderer>(visible).first.UpdateView(Model, visible, buildStepNumber);
  const bool waitForAnim = ViewHelper::CheckWaitForAnimations(entity->Id());
  const auto [renderer, shown] = RendererOfKind<EntityChildrenMeshesRenderer>(visible);
  renderer.UpdateView({.model = Model,
                       .step = buildStepNumber,
                       .smartConectionDir = std::string(smartConectionDir),
                       .colliderOnly = colliderOnly || ViewHelper::CheckColliderOnly(entity->Id()),
                       .waitForAnim = waitForAnim},
                      shown);
  // A mesh that waits for its animation needs one started here, because OnMade starts one only in
  // some cases.
  if (waitForAnim) StartAnimation(entity->State());
}

void EntityView::MakeRoadsRenderer(bool visible, std::string_view smartConectionDir) {
  const auto [renderer, shown] = RendererOfKind<RoadsMeshRenderer>(visible);
  renderer.UpdateView(modelPrefix, Model, shown, smartConectionDir);
}

void EntityView::MakeCustomMapobjectRenderer(std::string_view model, bool visible) {
  const auto [renderer, shown] = RendererOfKind<CustomMapobjectMeshRenderer>(visible);
  renderer.UpdateView(modelPrefix, model, shown);
}

// The model is replaced first, since UpdateView draws from it. The animation follows because a
// skin brings its own.
void EntityView::UpdateSkin() {
  Model = ModelOf(*entity);
  UpdateView(MoveEntityAction::None, true);
  StartAnimation(entity->State());
}

void EntityView::OnBuildStepFinished() {
  UpdateView(MoveEntityAction::None, true);
  if (!Building()->IsBuildingFinished() && !IsNewEntityAction(Place().Action))
    BuildProcessHelper::MakeStepAnim(*Renderer, *entityTweens);
  Renderer->DestroyAnim(false, AnimationLayer::WorkAnim);
  Renderer->DestroyAnim(false, AnimationLayer::Building_FireFolk);
  BuildProcessHelper::MakeFinishAnim(*Renderer, *entityTweens);
}

// --- Sorting and culling

void EntityView::UpdateSortingOrder() {
  using Connection = EntityMapData::SmartConnectionType;
  const auto connection = entity->Data->MapData.SmartConnectionId;
  const MoveEntityAction action = Place().Action;
  // Holds whether or not it is being moved, and leaves the order as it was.
  if (!connection && entity->Id() == EntityID::UFO_ID) return SetSortingLayerName(SortingLayers::UFO);
  // The layer stays as the start of the move set it, so a turn in mid-move does not drop the
  // entity back among the others.
  if (!connection && action != MoveEntityAction::None) return SetSortingOrder(actionOrder);
  SetSortingLayerName(connection == Connection::Road ? SortingLayers::Road
                      : connection == Connection::Sidewalk
                          ? SortingLayers::Sidewalk
                          : MapSortingData::GetOrder(Place().Position(), entity->Location));
  // The piece added while a row is being placed lies one above what already has that order.
  SetSortingOrder(MapSortingData::GetSortingOrder(*entity) +
                  (action == MoveEntityAction::ContinuousPlacingSub ? 1 : 0));
}

void EntityView::SetActionSortingOrder() {
  SetSortingLayerName(SortingLayers::ActionLayer);
  SetSortingOrder(actionOrder);
}

MinMax EntityView::CullingBounds() const { return Renderer->CullingBounds(); }

void EntityView::AddtoCulling() {
  if (entity->Data->ViewData.RenderType == RenderType::render3d) return;
  // An arriving entity is not in the culling yet, so it is shown by hand; it is added once no move
  // is going on.
  if (IsArrivingAction(Place().Action)) Renderer->OnCullingVisible(true);
  if (Place().Action == MoveEntityAction::None) TheMap().Culling->AddToCulling(*Renderer);
}

void EntityView::OnLoadedRenderer() { TheMap().Culling->UpdateCulling(*Renderer, true); }
void EntityView::RemoveFromCulling() { TheMap().Culling->RemoveFromCulling(*Renderer); }

// What the player holds would vanish when its old place leaves the screen.
void EntityView::UpdateEntityCullingSystem(EntityRenderer& renderer) {
  if (Place().Action == MoveEntityAction::None) TheMap().Culling->UpdateCulling(renderer, false);
}

// --- Colours

void EntityView::SetColorTint(bool canBePlaced) {
  Renderer->SetColor(canBePlaced ? Color::White : refusedTint);
}

// Outside a move the colour is white even if the place counts as taken. During continuous placing
// or selecting the colour is left alone.
void EntityView::CheckColorTint(bool canBePlacedHere) {
  const MoveEntityAction action = Place().Action;
  if (IsContinuousPlacingAction(action) || action == MoveEntityAction::ContinuousSelecting) return;
  SetColorTint(canBePlacedHere || action == MoveEntityAction::None);
}

void EntityView::SetSelected(bool value, bool isContainingExpansionUnlocked) {
  Renderer->SetColor(!value ? Color::White : isContainingExpansionUnlocked ? selectedTint : refusedTint);
}

Tween EntityView::AnimatedDestroy(Vestra::Callback<> action, float duration) {
  return entityTweens->HideInAlpha(std::move(action), duration, *Renderer);
}

void EntityView::ApplyEditMode(EditMode mode, bool apply) {
  // Without its behaviour the entity is not edited, and no change is told.
  if (!entity->EntityBehaviour) return;
  // Hiding comes before culling is switched off, so that culling cannot show the entity again. On
  // leaving, nothing here makes it visible; culling is only switched back on.
  if (mode == EditMode::HIDE_ALL) {
    PlacementRenderer().EnableCollider(apply);
    if (apply) SetVisible(false);
    SetCullingEnabled(!apply);
  } else {
    PlacementRenderer().ShowPlacement(apply);
    SetAlpha(apply ? Consts::AlphaInEditMode : 1);
  }
  // Told last, when the view already has its new look.
  editModeAppliedSubject.SetAndTell(apply);
}

bool EntityView::PlacementColliderEquals(const platform::Collider& collider) const {
  // Entities that can be edited are hit by their placement collider, others by the collider of
  // their model. Both are compared by identity, not by shape.
  if (EntityEditModeController::RequirementsMet(*entity->Data))
    return PlacementRenderer().ColliderEquals(collider);
  return Collider().Get() == &collider;
}

// --- States

void EntityView::OnEntityStateChanged(const Ptr<EntityState>& newState) {
  OnViewStateChange.Raise(newState, entityBehaviour);
  if (!newState) return;
  const bool isOwn = !TheMap().IsFriend;
  auto* const preparing = dynamic_cast<PreparingState*>(newState.Get());
  if (isOwn && preparing && preparing->PreparingType == PreparingType::Demolishing) {
    if (!TheMap().IsExpedition())
      Renderer->MakeAnim({.model = std::string(PATH_TRACTOR), .simpleModel = true});
  } else if (preparing) {
    // The wait may have begun with a tint, which goes when it ends.
    preparing->OnPrepared.Add(this, [this] { Renderer->SetColor(Color::White); });
  }
  if (isOwn) CheckForDisaster(*newState);
}

// A disaster plays two layers, the fire or flood and the fireman. Resolving it changes only the
// fireman, so the flames stay. Preparing leaves both as they are, and any other state removes
// them.
void EntityView::CheckForDisaster(EntityState& state) {
  const auto play = [this](std::string_view model, AnimationLayer layer) {
    // In tiles, so a size of 4 along y gives the corner (-1, 2). It is turned into pixels only
    // when the clip has loaded, as there is no clip object to move before that.
    const Vector2 corner(-1, static_cast<float>(Place().Size().y / 2));
    const auto place = [corner](const Ref<AnimationRenderer>& animation) {
      if (animation)
        animation->ClipObject->SetLocalPosition(MapUtils::MakePixelsFromFloatIsometric(corner, false));
    };
    if (!model.empty())
      Renderer->MakeAnim(
          {.model = std::string(model), .layer = layer, .simpleModel = true, .onLoad = {this, place}});
  };
  if (const auto* disaster = dynamic_cast<DisasteringState*>(&state)) {
    const bool isUnderWater = disaster->GetData().data->DisasterType == DisasterType::flood;
    play(DisasterContainer::FIRE_MAN_0, AnimationLayer::FireMan);
    play(isUnderWater ? DisasterContainer::FLOOD : DisasterContainer::FIRE, AnimationLayer::Fire);
  } else if (const auto* resolving = dynamic_cast<ResolvingDisasterState*>(&state)) {
    play(DisasterContainer::GetFireManModel(resolving->DisasterId), AnimationLayer::FireMan);
  } else if (state.StateType != EntityStateType::Preparing) {
    Renderer->DestroyAnim(false, AnimationLayer::Fire);
    Renderer->DestroyAnim(false, AnimationLayer::FireMan);
  }
}

// --- Animations

bool EntityView::StartAnimation(const Ptr<EntityState>& newState, const OnAnimation& OnLoad) {
  const auto is = [&](EntityStateType type) { return newState && newState->StateType == type; };
  if (is(EntityStateType::Disastering)) return false;
  if (is(EntityStateType::Building)) return StartBuildingAnimation(*newState, OnLoad);
  if (is(EntityStateType::Preparing)) {
    // While preparing, the workers play once instead of looping, and the entity's own animations
    // are not touched.
    if (Building() && ShowsScaffold(*Building()))
      BuildProcessHelper::MakeWorkersAnim(*Renderer, Building()->CurrentBuildStepNumber(), false);
    return false;
  }

  const auto& skin = entity->SkinData();
  AnimationModel = skin ? skin->AnimationModel() : entity->Data->ViewData.AnimationModel;
  const bool isShown = TryShowAnimation(AnimationLayer::BaseAnim, {}, OnLoad);
  const std::string work = is(EntityStateType::Timer) ? WorkAnimation(*newState) : "";
  if (work.empty()) return isShown;
  AnimationModel = work;
  return TryShowAnimation(AnimationLayer::WorkAnim, {}, OnLoad);
}

// During a cooldown a building with scaffold shows looping workers in place of its own animations.
// Otherwise it plays the step animation, numbered one ahead of the current step: step 1 of 3 gives
// 2 of 4.
bool EntityView::StartBuildingAnimation(const EntityState& state, const OnAnimation& OnLoad) {
  const BuildingEntity& building = *Building();
  if (building.IsBuildingFinished()) return false;
  const int step = building.CurrentBuildStepNumber();
  if (dynamic_cast<const CooldownState*>(&state) && ShowsScaffold(building)) {
    Renderer->DestroyAnim(false, AnimationLayer::BaseAnim);
    BuildProcessHelper::MakeWorkersAnim(*Renderer, step, true);
    return false;
  }
  Renderer->DestroyAnim(false, AnimationLayer::Building_FireFolk);
  AnimationModel = entity->Data->ViewData.StepAnimationModel;
  // Without a step animation the base layer is cleared here, and TryShowAnimation clears the work
  // layer and answers false.
  if (AnimationModel.empty()) Renderer->DestroyAnim(false, AnimationLayer::BaseAnim);
  return TryShowAnimation(AnimationLayer::WorkAnim, BuildStepNumber{step + 1, building.BuildStepsCount() + 1},
                          OnLoad);
}

// Only clubs and factories have one.
std::string EntityView::WorkAnimation(const EntityState& state) const {
  const auto* const party = dynamic_cast<const EventState*>(&state);
  const auto* const running = dynamic_cast<const ProductionState*>(&state);
  if (!party && !(running && entity->Data->BuildingData->Type == BuildingType::Factory)) return {};
  // The skin wins even if its work animation is empty; then there is none.
  if (entity->SkinData()) return entity->SkinData()->WorkAnimationModel();
  if (party) return party->ClubEvent->Animation;
  // Only a running factory gets this far, so running is not null. A production that cannot be
  // found gives no animation.
  const Ptr<Production> production =
      entity->Data->BuildingData->Productions.Find(running->CurrentProductionId);
  return production ? production->Animation : "";
}

// An empty model clears the layer, so an animation from an earlier state does not stay on.
bool EntityView::TryShowAnimation(AnimationLayer layer, ShownStep step, const OnAnimation& OnLoad) {
  if (AnimationModel.empty()) {
    Renderer->DestroyAnim(false, layer);
    return false;
  }
  Renderer->MakeAnim({.model = AnimationModel, .layer = layer, .step = step, .onLoad = OnLoad});
  return true;
}

void EntityView::StopAnimation(const Ptr<EntityState>& newState) {
  if (!newState || newState->StateType != EntityStateType::Loot) return;
  const BuildingType type = entity->Data->BuildingData->Type;
  if (type == BuildingType::Club || type == BuildingType::Factory)
    Renderer->DestroyAnim(false, AnimationLayer::WorkAnim);
}

// --- Moves

void EntityView::OnOnMoveActionStart(MoveEntityAction) {
  SetActionSortingOrder();
  // The start can be handled twice, from OnMade and from the event. The earlier watch is cut so
  // that there is never more than one.
  if (expansionWatch_) expansionWatch_->Cut();
  expansionWatch_ = TheExpansions().OnExpansionUnlocked.Add(this, &EntityView::OnExpansionUnlocked);
  entityTweens->MoveActionStart(*Renderer);
  CheckColorTint(Place().CanBePlaced());
  // Undone by OnActionFinished.
  Renderer->AddBigCollider();
}

// The ground under a held entity may just have become free to build on, so the tint is checked
// again without a move.
void EntityView::OnExpansionUnlocked() { CheckColorTint(Place().CanBePlaced()); }

// At rest the order follows the new place. During continuous placing the layer is set again at
// each position, since the start of the move chose the action layer.
void EntityView::OnPositionChanged(bool canBePlacedHere) {
  if (Place().Action == MoveEntityAction::None) UpdateSortingOrder();
  if (IsContinuousPlacingAction(Place().Action)) SetSortingLayerName(SortingLayers::UFO);
  CheckColorTint(canBePlacedHere);
}

void EntityView::OnDirectionChanged(Direction direction, bool canBePlacedHere) {
  Renderer->SetDirection(direction);
  // Asked for again after the renderer has turned.
  StartAnimation(entity->State());
  UpdateSortingOrder();
  CheckColorTint(canBePlacedHere);
}

// Called for applied and cancelled moves alike. The effects are stopped first, and the sorting is
// restored last.
void EntityView::OnActionFinished(bool applied, MoveEntityAction action) {
  entityTweens->ActionFinished();
  Renderer->RemoveBigCollider();
  // While it was being placed a building looked finished; now it gets the look of its real step.
  if (applied && IsArrivingAction(action)) UpdateView(action, true);
  if (applied && IsNewEntityAction(action))
    BuildProcessHelper::MakeStepAnim(*Renderer, *entityTweens,
                                     {this, [this] { OnWorkersAnimEndSubject.Send({}); }});
  if (action == MoveEntityAction::Moving) {
    SetColorTint(true);  // a cancelled move may have ended where it could not stand
    SpawnParticles();
  }
  // A cancelled placement is left out, as that entity does not stay on the map.
  if (applied || action == MoveEntityAction::Moving) UpdateEntityCullingSystem();
  // The field is emptied before the cut, so it is never left pointing at a watch that has ended.
  if (expansionWatch_) std::exchange(expansionWatch_, nullptr)->Cut();
  // Ends the brightness that the pulse of the move may have left.
  Renderer->SetBrightness(1);
  if (action != MoveEntityAction::ContinuousPlacingCore) UpdateSortingOrder();
}

// --- Touches

void EntityView::OnDown() {
  // A bounce during a move would cut short the scaling that the move started.
  if (Place().Action == MoveEntityAction::None) entityTweens->Down();
}

void EntityView::OnUp(bool isDragging) {
  // A drag moves the map or the entity and is not a tap, so it makes no particles.
  if (!isDragging) SpawnParticles();
}

void EntityView::SpawnParticles() const {
  ParticleController::Instance->Spawn(Model, Vestra::Vector2i(entityBehaviour->Object().Position().XY()));
}

void EntityView::OnLongClickProgress(float progress) {
  if (TheMap().IsFriend) return;
  // The bar is made at the first progress of a press. Its callback empties the field when it is
  // done, so the next press makes a new one.
  if (!progressBar) {
    progressBar = ResourcesManagerExt::InstantiatePrefab<ProgressBar>(
        *ResourcesManager::Instance, ProgressBar::GetPrefabPath(*entity), &entityBehaviour->Object());
    progressBar->Init({this, [this] { progressBar = nullptr; }});
  }
  progressBar->SetProgress(progress);
}

}  // namespace Ostrel
