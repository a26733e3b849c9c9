/*
 * Answers what can be known of entity pictures before they load, and starts some loads early. The
 * names of the standard building site animations are generated once from a table of footprints and
 * then only looked up. Preloading goes two ways: a fixed handful of site animations, held by the
 * game loader's object, and the coming step of those buildings in a list whose model and animation
 * change together.
 */
#include "city/entities/views/view_helper.h"

#include <set>

#include "city/config/bundles/bundle_manager.h"
#include "city/config/bundles/bundle_preparer.h"
#include "city/config/entities/entity_data.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/rendering/animation_renderer.h"
#include "city/entities/views/entity_view.h"
#include "core/behaviours/game_load.h"
#include "core/constants/city_game.h"

namespace Ostrel {

using namespace platform;

namespace {

// Each footprint gives dust, firework and numbered workfolk names: {4, 3, 3} yields
// building_dust_4_3_anim_se_x2 and, among others, building_workfolk_4_3_anim_03_sw_x2.
std::set<std::string, std::less<>> StandardAnimations() {
  struct Site {
    int x, y, workerVariants;
  };
  static constexpr Site sites[] = {{2, 2, 2}, {3, 2, 3},  {3, 3, 3}, {4, 3, 3}, {4, 4, 5}, {4, 5, 3},
                                   {5, 4, 3}, {5, 5, 12}, {5, 6, 3}, {6, 4, 0}, {6, 6, 6}, {6, 7, 9},
                                   {6, 8, 0}, {6, 9, 5},  {7, 7, 5}, {8, 8, 0}, {8, 10, 3}};
  std::set<std::string, std::less<>> names;
  for (const auto& [x, y, workerVariants] : sites) {
    const std::string size = Format("{}_{}_anim{}", x, y, x == 2 ? "_tall" : "");
    // Square footprints carry no facing, so both passes make the same names and the set keeps one
    // of each.
    for (const char* facing : {x == y ? "" : "_se", x == y ? "" : "_sw"}) {
      names.insert(Format("building_dust_{}{}_x2", size, facing));
      names.insert(Format("building_firework_{}{}_x2", size, facing));
      // A count of 0 adds no workfolk at all, as for 6 by 4.
      for (int variant = 1; variant <= workerVariants; ++variant)
        names.insert(
            Format("building_workfolk_{}_{}{}{}_x2", size, variant < 10 ? "0" : "", variant, facing));
    }
  }
  // The loop can only count without gaps, so the one number missing between 01 and 12 is taken out
  // afterwards.
  names.erase("building_workfolk_5_5_anim_11_x2");
  return names;
}

}  // namespace

bool ViewHelper::ExistStandartBuildAnim(std::string_view name) {
  // Built on the first call and kept. The transparent std::less<> lets a string_view be looked up
  // without making a string.
  static const auto building_standart_animations = StandardAnimations();
  return building_standart_animations.contains(name);
}

bool ViewHelper::CheckColliderOnly(int id) {
  return id == EntityID::DEER_ID || id == EntityID::YETI_ID || id == EntityID::FOREST_SPIRIT_ID;
}

bool ViewHelper::CheckWaitForAnimations(int id) {
  return id == EntityID::GLASS_SHAR_SANTA || id == EntityID::GLASS_SHAR_SNOWMAN || id == EntityID::SHIP_ID ||
         id == EntityID::NESSY_ID;
}

// Where the server names no such bundle, the animations ship with the program.
Task<> ViewHelper::PreparePreloadAnimations() {
  constexpr std::string_view bundle = "Entity/building.asbd";
  if (!BundleManager::Instance->FindBundleItem(bundle)) co_return;
  const Ptr<BundlePreparer> preparer = BundleManager::Instance->PrepareBundle(bundle);
  co_await *preparer;
}

// All building sites share their pictures, so one of each kind is enough.
Ptr<Vestra::RequestResult<>> ViewHelper::PreloadAnimations() {
  const std::string_view models[] = {EntityView::PATH_TRACTOR, "building_dust_2_2_anim_tall_x2",
                                     "building_firework_2_2_anim_tall_x2",
                                     "building_workfolk_2_2_anim_tall_01_x2", "finishBack_se_x2"};
  SceneObject& holder = Vestra::GameLoad::Instance->Object();
  for (const std::string_view model : models)
    AnimationRenderer::GetAnimationAsyncPreload(model, {}, Direction::none, holder, true, {});
  // This result is made at once and is not tied to the loads started above, so it does not tell
  // when they end.
  return New<Vestra::RequestResult<>>(Nothing());
}

void ViewHelper::PreloadForLocationBuildingWindow(const std::vector<Ptr<Entity>>& list, SceneObject& parent) {
  for (const Ptr<Entity>& entity : list) {
    const auto* const building = entity->As<BuildingEntity>();
    // The cast is tested first, so BuildingData is read only for buildings.
    if (!building || !entity->Data->BuildingData->IsMapObject || !CheckWaitForAnimations(entity->Id()))
      continue;
    const EntityViewData& view = entity->Data->ViewData;
    // At step 2 with a step count of 4 this asks for {3, 5}, the picture that follows the present
    // one.
    const BuildStepNumber next{building->CurrentBuildStepNumber() + 1, building->BuildStepsCount() + 1};
    AnimationRenderer::GetAnimationAsyncPreload(view.AnimationModel, next, Direction::se, parent, false,
                                                view.StepAnimationModel);
  }
}

}  // namespace Ostrel
