#include "city/feature_windows/locations/location_preview.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/ufo/ufo_view.h"
#include "city/entities/views/view_helper.h"
#include "city/hud/tooltips/states/tooltip_base.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/map/expansions/expansions.h"
#include "city/map/expansions/expansions_helper.h"
#include "city/map/grid/grid.h"
#include "city/map/ground/background.h"
#include "city/map/map.h"
#include "city/map/map_utils.h"
#include "platform/draw/world/camera.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr int saucerId = 3013;

void SetTooltipVisible(const Entity& entity) {
  if (!entity.EntityBehaviour) return;
  const auto tooltip = TooltipController::Instance->GetTooltip(*entity.EntityBehaviour);
  if (!tooltip) return;
  tooltip->RemoveFromCulling();
  if (const auto& renderer = tooltip->CullingRenderer()) renderer->OnCullingVisible(true);
}

// The map's camera does not see it, and would hide it.
void Reveal(const Entity& entity) {
  entity.EntityBehaviour->EntityView->RemoveFromCulling();
  entity.EntityBehaviour->EntityView->SetVisible(true);
  SetTooltipVisible(entity);
}

}  // namespace

bool LocationPreview::IsInArea(Vestra::Vector2i way) {
  const int distance = std::abs(way.x) + std::abs(way.y);
  return distance < LOCATION_LITTLE_IMAGE_SIZE || (distance < LOCATION_IMAGE_SIZE && way.x * way.y > 0);
}

LocationPreview::LocationPreview(BuildingEntity& building, Ptr<Texture> target, SceneObject& window)
    : building_(building) {
  if (building.Id() == saucerId)
    building.IsometricData->SetPosition(TheMap().GetCamCenterPosition(building.Location));
  middle_ = building.Id() == saucerId ? TheMap().GetCamCenterPosition(building.Location)
                                      : building.IsometricData->Position();
  ShowEntities(window);
  ShowGround();

  constexpr float halfHeight = 330, overFoot = 40;
  camera_ = SceneObject::Make("PreviewCamera", &TheMap().Object());
  camera_->SetPosition(MapUtils::MakePixelsFromIsometric(middle_) + pivot + Vector3(0, overFoot, -1000));
  Camera& camera = camera_->Add<Camera>();
  camera.SetSize(halfHeight);
  camera.SetRoots({TheMap().Object()});
  camera.SetTarget(std::move(target));

  building.OnEntityStateChanged.Add(this, [this] { SetTooltipVisible(*building_); });
  building.OnBuildStepFinished.Add(this, [this] {
    if (building_->EntityBehaviour) Reveal(*building_);
  });
}

std::vector<Vestra::Vector2i> LocationPreview::Area() const {
  std::vector<Vestra::Vector2i> cells;
  for (int x = -LOCATION_IMAGE_SIZE; x < LOCATION_IMAGE_SIZE; ++x) {
    for (int y = -LOCATION_IMAGE_SIZE; y < LOCATION_IMAGE_SIZE; ++y) {
      if (IsInArea({x, y})) cells.push_back(middle_ + Vestra::Vector2i(x, y));
    }
  }
  return cells;
}

void LocationPreview::ShowEntities(SceneObject& window) {
  entities = OwnCity().Entities.Where([&](const Entity& entity) {
    return entity.Location == building_->Location && !entity.Stored() && !entity.EntityBehaviour &&
           IsInArea(entity.IsometricData->Position() - middle_);
  });
  ViewHelper::PreloadForLocationBuildingWindow(entities, window);
  grid_ = New<Grid>();
  grid_->Init(*TheDataBase().GetLocationData(building_->Location));
  TheMap().ShowEntitiesSubLocation(entities, *grid_);
  for (const Ptr<Entity>& entity : entities) {
    if (!entity->EntityBehaviour) continue;
    if (entity->Id() == saucerId) entity->IsometricData->Disable();
    Lift(*entity);
    if (entity.Get() == building_.Get()) {
      Animate();
    } else {
      entity->EntityBehaviour->EntityView->StartAnimation(entity->State());
    }
  }
}

void LocationPreview::Lift(Entity& entity) {
  SceneObject& object = entity.EntityBehaviour->Object();
  const Vector3 place =
      entity.Id() == saucerId ? MapUtils::MakePixelsFromIsometric(middle_) : object.Position();
  object.SetPosition(place.XY() + pivot.XY());
  Reveal(entity);
}

void LocationPreview::Animate() {
  EntityView& view = *building_->EntityBehaviour->EntityView;
  const EntityView::OnAnimation onLoad(this, [this] { waitsForAnimation_ = false; });
  auto* saucer = dynamic_cast<UfoView*>(&view);
  waitsForAnimation_ = true;
  if (!(saucer ? saucer->StartAnimationInLocationBuildingWindow(onLoad)
               : view.StartAnimation(building_->State(), onLoad)))
    waitsForAnimation_ = false;
}

Task<> LocationPreview::WaitForAnimation() const {
  co_await Until([&] { return !waitsForAnimation_; });
}

void LocationPreview::ShowGround() {
  background =
      TheMap().Background->LocationBuildingWindowLoadBackground(building_->Location, pivot, Area(), {});
  expansionGo = ExpansionsHelper::CreateExpansions(
      *TheDataBase().GetLocationData(building_->Location), middle_, pivot,
      {this, [this](Ptr<MapExpansionsData> data) { expansionData = std::move(data); }});
  expansionGo->SetParent(&*background, Keep::World);
}

void LocationPreview::Remove() {
  Untie();
  camera_->Destroy();
  for (const Ptr<Entity>& entity : entities) entity->DestroyView();
  Expansions::CloseLocationBuildingWindow(*expansionGo, *expansionData);
  TheMap().Background->CloseLocationBuildingWindow(*background);
}

}  // namespace Ostrel
