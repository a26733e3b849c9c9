/*
 * Views of entities that need more than the common one: a model that changes on completion, parts
 * sorted apart from the main picture, and a crop that changes colour over time. Each hooks into
 * the base view's update and teardown and leaves the rest to it. The sorted parts are extra
 * renderers made once the building is finished; they take their state from the main renderer at
 * birth and follow it through the overridden setters. The farm keeps itself going with a timer
 * that is set anew at every stage.
 */
#include "city/entities/views/view_kinds.h"

#include <cmath>

#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/rendering/renderer_kinds.h"
#include "city/entities/states/timer_states.h"
#include "city/entities/surroundings.h"
#include "city/map/grid/culling.h"
#include "city/map/map_sorting_data.h"
#include "core/resources/resources_manager.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;
using Part = EntityViewWithMultipleRenderers::Part;

DESCRIBE(NessyView) { BASE(Component); }

// --- The liner

void LinerView::UpdateView(MoveEntityAction entityAction, bool visible) {
  const CityUserData& looks = entity->Data->UserData.value();
  // Chosen before the base update runs, so that the base already works with the right model.
  Model = Building()->IsBuildingFinished() ? looks.baseModel : looks.alternateModel;
  EntityView::UpdateView(entityAction, visible);
}

void LinerView::MakeChildrenMeshes(ShownStep step, bool colliderOnly, bool visible, std::string_view suffix) {
  // A finished liner has a model of its own and is built with the default step, whatever step the
  // caller passes.
  EntityView::MakeChildrenMeshes(Building()->IsBuildingFinished() ? ShownStep() : step, colliderOnly, visible,
                                 suffix);
}

bool LinerView::StartAnimation(const Ptr<EntityState>& newState, const OnAnimation& OnLoad) {
  const bool isFinished = Building()->IsBuildingFinished();
  // The last step ends while it is still preparing, and the new model waits for its animation.
  if (newState && newState->StateType == EntityStateType::Preparing && !isFinished) return false;
  const CityUserData& looks = entity->Data->UserData.value();
  // Follows the same test as Model in UpdateView, so that picture and animation belong to the same
  // condition of the ship.
  AnimationModel = isFinished ? looks.baseAnimModel : looks.alternateAnimModel;
  Renderer->MakeAnim({.model = AnimationModel, .onLoad = OnLoad});
  return true;
}

// --- Parts that are sorted apart

void EntityViewWithMultipleRenderers::SetVisible(bool value) {
  EntityView::SetVisible(value);
  for (const auto& part : additionalRenderers) part->SetVisible(value);
}

void EntityViewWithMultipleRenderers::SetAlpha(float alpha) {
  EntityView::SetAlpha(alpha);
  for (const auto& part : additionalRenderers) part->SetAlpha(alpha);
}

void EntityViewWithMultipleRenderers::SetCullingEnabled(bool value) {
  EntityView::SetCullingEnabled(value);
  for (const auto& part : additionalRenderers) part->SetCullingEnabled(value);
}

void EntityViewWithMultipleRenderers::UpdateView(MoveEntityAction entityAction, bool visible) {
  EntityView::UpdateView(entityAction, visible);
  if (!Building()->IsBuildingFinished()) return;
  // All parts are made with the same model, so the first one tells whether they are up to date.
  // With an empty list the parts are asked for again at each update.
  if (!additionalRenderers.empty() && additionalRenderers.front()->Model == Renderer->Model) return;
  RemoveRenderers();
  for (const Part& part : PartsWhenFinished()) AddRenderer(part, visible);
}

void EntityViewWithMultipleRenderers::AddRenderer(const Part& part, bool visible) {
  const auto renderer = New<EntityChildrenMeshesRenderer>(*entity, *ViewObject, nullptr, visible);
  additionalRenderers.push_back(renderer);
  renderer->SetSortingLayerName(part.layer);
  renderer->SetSortingOrder(part.order);
  renderer->UpdateView({.model = Model, .step = part.picture}, visible);
  // The setters reach only parts already in the list, so a new one has to copy the present state
  // of the main renderer here.
  renderer->SetAlpha(Renderer->Alpha());
  renderer->SetCullingEnabled(Renderer->IsCullingEnabled());
  renderer->SetVisible(Renderer->IsVisible());
  TheMap().Culling->AddToCulling(*renderer);
}

void EntityViewWithMultipleRenderers::RemoveRenderers() {
  // The list is emptied before the first part is destroyed, so it never holds a destroyed
  // renderer.
  for (const auto& part : std::exchange(additionalRenderers, {})) part->Destroy();
}

void EntityViewWithMultipleRenderers::DestroyEntityView() {
  RemoveRenderers();
  EntityView::DestroyEntityView();
}

Part EntityViewWithMultipleRenderers::PartAt(Vestra::Vector2i offset, BuildStepNumber picture) const {
  // The layer comes from the entity's own cell, but the order from the shifted one: at {10, 10} an
  // offset of {0, 2} sorts the part as if it stood at {10, 12}.
  const Vestra::Vector2i cell = Place().Position();
  return {picture, MapSortingData::GetOrder(cell, entity->Location),
          MapSortingData::GetSortingOrder(cell + offset, Place().Size(), Place().Direction())};
}

void BrigeEntityView::UpdateSortingOrder() {
  // The bridge itself has a fixed place among the roads; only its two parts are sorted by cells,
  // two to either side of its own along y.
  SetSortingLayerName(SortingLayers::Road);
  SetSortingOrder(100);
}

std::vector<Part> BrigeEntityView::PartsWhenFinished() const {
  return {PartAt({0, 2}, {4, 6}), PartAt({0, -2}, {5, 6})};
}

void GateEntityView::UpdateSortingOrder() {
  // Sorts the gate as if it stood three cells back on both axes, {7, 7} for {10, 10}. Only layer
  // and order are used, so the picture stays empty.
  const Part behind = PartAt({-3, -3}, {});
  SetSortingLayerName(behind.layer);
  SetSortingOrder(behind.order);
}

std::vector<Part> GateEntityView::PartsWhenFinished() const {
  const int step = Building()->CurrentBuildStepNumber();
  // With the current step at 3 the near part is {4, 6}, while the gate itself is {3, 4}.
  const Part close = PartAt({0, 2}, {step + 1, step + 3});
  // Without a picture of its own, the name falls back to that of the gate itself.
  const auto nameOf = [&](BuildStepNumber picture) {
    return EntityChildrenMeshesRenderer::AssetName({.model = Model, .step = picture}, Place().Direction());
  };
  const std::string name = nameOf(close.picture);
  // A gate whose near part has no name or no asset of its own stays in one piece.
  if (name == nameOf({step, step + 1}) || !ResourcesManager::Instance->IsAssetExist(name + "_pref"))
    return {};
  return {close};
}

std::vector<Part> RoadStationEntityView::PartsWhenFinished() const {
  // With the current step at 3 the part is picture {4, 4}. Two locations use a fixed layer and
  // order instead of those derived from the cell.
  const int step = Building()->CurrentBuildStepNumber() + 1;
  if (entity->Location == "def") return {{{step, step}, SortingLayers::delimiter_b, 24000}};
  if (entity->Location == "valley") return {{{step, step}, SortingLayers::delimiter_2, -15000}};
  return {PartAt({1, 1}, {step, step})};
}

// --- The farm

TimeSpan FarmView::TimeToNextStage(TimeSpan whole, TimeSpan left, int progressFrames) {
  // The time is split into progressFrames - 2 stages, and into at least one. The whole must be
  // longer than zero, since the elapsed time is divided by the stage.
  const double stage = whole.TotalSeconds() / std::max(progressFrames - 2, 1);
  const double elapsed = (whole - left).TotalSeconds();
  // For 100 seconds, 6 frames and 70 seconds left, a stage is 25 and 30 have passed: 25 * 2 - 30 +
  // 1 gives 21, one second past the boundary at 50.
  return TimeSpan::Seconds(stage * (std::floor(elapsed / stage) + 1) - elapsed + 1);
}

void FarmView::OnMade() {
  EntityView::OnMade();
  entity->OnEntityStateChanged.Add(this, &FarmView::FollowGrowth);
  // The event tells only of later changes, so the present state is taken up here.
  FollowGrowth();
}

void FarmView::FollowGrowth() {
  constexpr Color sprouting{.62f, .9f, .55f, 1};
  // Reached from state changes as well as from the timer, so the old timer goes first and no two
  // run side by side.
  if (timer) timer->Cancel();
  const ProductionState* const growing = entity->StateAs<ProductionState>();
  const Ptr<Production> crop =
      growing ? entity->Data->BuildingData->Productions.Find(growing->CurrentProductionId) : nullptr;
  const bool grows = crop && growing->TimeLeft() > TimeSpan();
  // While the farm is being moved or placed its colour is left alone, but the timer below is still
  // set.
  if (Place().Action == MoveEntityAction::None) {
    // The share of time left sets the tint: 1 is full sprouting, 0.5 gives {.81, .95, .775}, and
    // 0, also used when nothing grows, is white.
    const double left = grows ? growing->TimeLeft().TotalSeconds() / crop->Time.TotalSeconds() : 0;
    Renderer->SetColor(Lerp(Color::White, sprouting, static_cast<float>(left)).WithAlpha(Renderer->Alpha()));
  }
  if (!grows) return;
  timer = TheProfile().TimerManager->MakeTimer(
      TimeToNextStage(crop->Time, growing->TimeLeft(), crop->ProgressFrames));
  timer->OnTimer.Add(this, &FarmView::FollowGrowth);
}

void FarmView::DestroyEntityView() {
  // Cancelled before the base takes the view apart, so that no later tick recolours it.
  if (timer) timer->Cancel();
  EntityView::DestroyEntityView();
}

}  // namespace Ostrel
