/*
 * Shows a model whose walkers move by themselves, and keeps the sorting and the reported position
 * in step with them. The quest state and the build step choose the model; a new questholder with
 * the right id makes it again. On each update the walkers' heights decide their sorting layers,
 * and the position and bounds are computed from the mother's place whenever they are asked for.
 */
#include "city/entities/monster/godzilla_view.h"

#include "city/entities/buildings/building_entity.h"
#include "city/entities/surroundings.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map_utils.h"
#include "city/quests/quest_manager.h"
#include "core/behaviours/game_load.h"
#include "platform/draw/world/renderer.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

namespace {

constexpr float CROSSROAD_Y = -3200, CENTER_Y = -4700, DUZID_HEIGHT = 200;
constexpr Vector2 DUZID_BOUNDS{150, 275};
constexpr int DUZID_ORDER = 30000;

// Below CROSSROAD_Y the walker is in delimiter_b: -3500 gives delimiter_b, while -3200 itself
// gives delimiter_a.
SortingLayers LayerOfWalker(const SceneObject& walker) {
  return walker.Position().y < CROSSROAD_Y ? SortingLayers::delimiter_b : SortingLayers::delimiter_a;
}

void SortWalker(const SceneObject& walker) {
  const std::string_view layer = Consts::GetSortingLayerName(LayerOfWalker(walker));
  for (const Ref<Renderer>& part : walker.FindAllBelow<Renderer>()) {
    // This runs on each update, so a layer is set only where it differs.
    if (part->SortingLayer() != layer) part->SetSortingLayer(layer);
  }
}

}  // namespace

std::string GodzillaView::ModelName(bool isStarted, int buildStep) {
  // Before the start it is step 0, then one more than the build step, up to 6: build step 0 gives
  // 1, and both 5 and 6 give 6.
  return Format("SuperzillaStep{}", !isStarted ? 0 : buildStep == 6 ? 6 : buildStep + 1);
}

void GodzillaView::OnMade() {
  QuestManager& quests = TheQuests();
  // Both values are set before the base's OnMade, so that a MakeBuilding called from there picks
  // the right model.
  questholderId = quests.GetQuestholderId(entity->Id());
  isStarted = quests.IsQuestActiveOrCanActivateQuestHolder(questholderId);
  EntityView::OnMade();
  Vestra::GameLoad::Instance->OnUpdate.Add(this, &GodzillaView::SetSortingLayer);
  quests.OnNewQuestHolder.Add(this, &GodzillaView::OnNewQuestholder);
}

void GodzillaView::MakeBuilding(bool) {
  modelPrefix = DUZID_PATH;
  MakeCustomMapobjectRenderer(ModelName(isStarted, Building()->CurrentBuildStepNumber()), true);
  // It is always drawn.
  Renderer->OnCullingVisible(true);
  Renderer->SetCullingEnabled(false);
}

void GodzillaView::OnNewQuestholder(int questId) {
  if (questId != questholderId) return;
  isStarted = true;
  MakeBuilding(true);
}

Ref<SceneObject> GodzillaView::PartOfModel(std::string_view name) const {
  // Empty while there is no model or it lacks such a part; callers have to check.
  return Renderer->ViewChild() ? Renderer->ViewChild()->FindChild(name) : nullptr;
}

void GodzillaView::SetSortingLayer() {
  const Ref<SceneObject> momzilla = PartOfModel("momzilla");
  if (!momzilla) return;
  SetSortingLayerName(LayerOfWalker(*momzilla));
  SetSortingOrder(DUZID_ORDER);
  SortWalker(*momzilla);
  // The child is sorted by its own position, so the two can be in different layers while one of
  // them has passed the crossroad.
  if (const Ref<SceneObject> vodiraze = PartOfModel("vodiraze")) SortWalker(*vodiraze);
}

Vector2 GodzillaView::PixelPosition() const {
  const Ref<SceneObject> momzilla = PartOfModel("momzilla");
  // Without the mother in the model, a fixed point stands in for her.
  return momzilla ? momzilla->Position().XY() + Vector2(0, DUZID_HEIGHT) : Vector2(0, CENTER_Y);
}

Vestra::Vector2i GodzillaView::Position() const { return MapUtils::MakeIsometricFromPixels(PixelPosition()); }

Vector2 GodzillaView::BoundsCenter() const {
  // Half of the height is taken off again, scaled with the camera. With the mother at y -4000 and
  // a factor of 1, PixelPosition is -3800 and the center -3900.
  return PixelPosition() - Vector2(0, DUZID_HEIGHT / 2) * TheCamera().ScaleFactor();
}

Vector2 GodzillaView::BoundsSize() const { return DUZID_BOUNDS * TheCamera().ScaleFactor(); }

}  // namespace Ostrel
