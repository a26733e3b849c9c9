/*
 * Plays the animations that go with building: dust for a step, workers once or in a loop, and a
 * firework with a shine behind it at the end. Each of the three first asks NeedBoomAnim, then
 * builds a model name with GetName and stops if there is no such animation. They use separate
 * layers, so one can be removed without touching the others, and PlayOnce empties its layer when
 * it ends.
 */
#include "city/entities/views/build_process_helper.h"

#include "city/config/entities/entity_data.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/rendering/animation_renderer.h"
#include "city/entities/views/entity_view.h"
#include "city/entities/views/view_helper.h"
#include "city/map/map_utils.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

using namespace platform;
using enum AnimationLayer;

namespace {

// For the end of an animation, by which time the entity may have another renderer.
template <class Deed>
Vestra::Callback<> WithRendererOf(Entity& entity, Deed deed) {
  return {entity, [entity = &entity, deed] {
            if (entity->EntityBehaviour) deed(*entity->EntityBehaviour->EntityView->Renderer);
          }};
}

void PlayOnce(EntityRenderer& renderer, std::string model, AnimationLayer layer, Vestra::Callback<> then = {},
              EntityView::OnAnimation onLoad = {}) {
  const auto remove = [layer, then](EntityRenderer& present) {
    // The layer is emptied before the follow-up runs, so that one can put a new animation there.
    present.DestroyAnim(false, layer);
    then();
  };
  renderer.MakeAnim({.model = std::move(model),
                     .layer = layer,
                     .simpleModel = true,
                     .waitForLoad = true,
                     .onLoad = std::move(onLoad),
                     .onComplete = WithRendererOf(*renderer.Entity, remove)});
}

}  // namespace

bool BuildProcessHelper::NeedBoomAnim(const Entity& entity) {
  return entity.Data->BuildingData && !entity.Data->BuildingData->IsMapObject;
}

std::string BuildProcessHelper::GetName(std::string_view baseName, const Entity& entity,
                                        std::optional<int> step) {
  const Vestra::Vector2i size = entity.Data->MapData.Size;
  // For size 2 by 2 and step 0, a building that is not tall gives baseName_2_2_anim_01_x2; step 8
  // gives _09 and step 9 gives _10. The direction is in the name only when the sides differ.
  return Format("{}_{}_{}_anim{}{}{}_x2", baseName, size.x, size.y,
                entity.Data->ViewData.BuildingViewType == BuildingViewType::tall ? "_tall" : "",
                step ? Format("_{}{}", *step < 9 ? "0" : "", *step + 1) : "",
                size.x != size.y ? DirectionExt::To_Str(entity.Direction()) : "");
}

// The callback runs only after the dust has played: on the two early returns it is not called, and
// entityTweens does not advance.
void BuildProcessHelper::MakeStepAnim(EntityRenderer& renderer, EntityTweens& entityTweens,
                                      Vestra::Callback<> callback) {
  if (!NeedBoomAnim(*renderer.Entity)) return;
  renderer.DestroyAnim(false, Building_Dust);
  const std::string name = GetName("building_dust", *renderer.Entity);
  if (!ViewHelper::ExistStandartBuildAnim(name)) return;
  entityTweens.NextBuildStep();
  PlayOnce(renderer, name, Building_Dust, std::move(callback));
}

void BuildProcessHelper::MakeWorkersAnim(EntityRenderer& renderer, int step, bool loop) {
  if (!NeedBoomAnim(*renderer.Entity)) return;
  const std::string name = GetName("building_workfolk", *renderer.Entity, step);
  if (!ViewHelper::ExistStandartBuildAnim(name)) return;
  const auto again = [step](EntityRenderer& present) {
    // An empty layer ends the loop, so destroying this layer's animation is the way to stop the
    // workers.
    if (present.Animation(Building_FireFolk)) MakeWorkersAnim(present, step, true);
  };
  renderer.MakeAnim({.model = name,
                     .layer = Building_FireFolk,
                     .simpleModel = true,
                     .waitForLoad = true,
                     .onComplete = loop ? WithRendererOf(*renderer.Entity, again) : Vestra::Callback<>()});
}

void BuildProcessHelper::MakeFinishAnim(EntityRenderer& renderer, EntityTweens& entityTweens) {
  Entity& entity = *renderer.Entity;
  if (!NeedBoomAnim(entity) || !entity.As<BuildingEntity>()->IsBuildingFinished()) return;
  renderer.DestroyAnim(false, Building_FireWork);
  // The shine goes on this layer below, so what lies there is cleared too.
  renderer.DestroyAnim(false, UnderBase);
  const std::string name = GetName("building_firework", entity);
  if (!ViewHelper::ExistStandartBuildAnim(name)) return;
  entityTweens.NextBuildStep();
  PlayOnce(renderer, name, Building_FireWork);

  const int sides = entity.Data->MapData.Size.x + entity.Data->MapData.Size.y;
  const auto layBehind = [renderer = &renderer, sides](const Ref<AnimationRenderer>& shine) {
    if (!shine) return;
    // A 3 by 3 building has sides 6 and so scale 1; other sizes grow or shrink from there.
    const float scale = static_cast<float>(sides) / 6;
    shine->SetSortingOrder(renderer->SortingOrder() - 3);
    shine->ClipObject->SetLocalScale(Vector3::One * scale);
    // Half of sides decides the shift: 3 by 3 gives 3, which is odd, and no shift; 2 by 2 gives 2
    // and a shift of a third of TileHalfSizeY, as the scale is 4 / 6.
    shine->ClipObject->SetLocalPosition({0, sides / 2 % 2 == 0 ? MapUtils::TileHalfSizeY * scale / 2 : 0});
  };
  // This name does not depend on the size, which is why layBehind has to scale the shine.
  PlayOnce(renderer, "finishBack_se_x2", UnderBase, {}, {renderer, layBehind});
}

}  // namespace Ostrel
