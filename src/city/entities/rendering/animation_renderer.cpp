/*
 * Loads the film for an entity's model, build step and direction and shows it in the entity's view
 * object. The constructor only works out the paths; GetAnimationAsync starts the load, and
 * OnInstance places the hidden instance, finds its film, takes layer, order and visibility from
 * the EntityRenderer and runs the callbacks. An older renderer can stay on screen meanwhile and is
 * destroyed by the first SetVisible that finds a film.
 */
#include "city/entities/rendering/animation_renderer.h"

#include "city/config/entities/entity_data.h"
#include "city/entities/entity.h"
#include "core/behaviours/game_load.h"
#include "core/constants/city_game.h"
#include "core/resources/models/res_mapping.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/world/renderer.h"
#include "platform/motion/film.h"

namespace Ostrel {

using namespace platform;

namespace {

// Both callers switch the instance off first, so the search has to include inactive objects.
Ref<FilmPlayer> FilmIn(const SceneObject& instance, std::string_view path) {
  const Ref<FilmPlayer> player = instance.FindBelow<FilmPlayer>(Inactive::Include);
  if (player && player->GetFilm()) return player;
  Vestra::Report::Error(Format("AnimationRenderer: ReloadResource: no film in {}", path));
  return {};
}

}  // namespace

// path names the direction asked for, pathTex the one that ResMapping gives as pictured, so the
// two can differ. A simple model gets no direction in either.
AnimationRenderer::Pathes AnimationRenderer::MakePathes(std::string_view animationModel,
                                                        const ShownStep& buildStep, Direction direction,
                                                        bool simpleModel,
                                                        std::string_view stepAnimationModel) {
  std::string base(animationModel);
  if (simpleModel) return {base, base};
  std::string_view pictured;
  if (buildStep && !stepAnimationModel.empty()) {
    base = std::string(stepAnimationModel) +
           ResMapping::GetAnimationStepDirection(stepAnimationModel, buildStep->CurrentBuildStep, direction,
                                                 pictured);
  } else {
    pictured = ResMapping::GetAnimationDirection(animationModel, direction);
  }
  return {Format("{}{}", base, DirectionExt::To_Str(direction)), Format("{}{}", base, pictured)};
}

void AnimationRenderer::GetAnimationAsyncPreload(std::string_view animationModel,
                                                 const ShownStep& buildStepNumber, Direction direction,
                                                 SceneObject& holder, bool simpleModel,
                                                 std::string_view stepAnimationModel,
                                                 Vestra::Callback<> callBack) {
  const std::string path =
      MakePathes(animationModel, buildStepNumber, direction, simpleModel, stepAnimationModel).path;
  ResourcesManagerExt::TryInstantiatePrefabAsync(*ResourcesManager::Instance, path + "_pref", holder,
                                                 [path, callBack](const Ref<SceneObject>& instance) {
                                                   // callBack is not called when the prefab or its film
                                                   // is missing.
                                                   if (!instance) return;
                                                   instance->SetActive(false);
                                                   const Ref<FilmPlayer> player = FilmIn(*instance, path);
                                                   if (!player) return;
                                                   for (int i = 0; i < player->GetFilm()->Length(); ++i)
                                                     player->GetFilm()->Picture(i);
                                                   callBack();
                                                 });
}

// pathes_ is made from simpleModel and stepAnimationModel_, so the class has to declare it after
// them.
AnimationRenderer::AnimationRenderer(const AnimationWish& wish, EntityRenderer& renderer,
                                     Ptr<AnimationRenderer> old)
    : AnimationModel(wish.model),
      BuildStep(wish.step),
      renderer(renderer),
      simpleModel(wish.simpleModel),
      stepAnimationModel_(renderer.Entity->Data->ViewData.StepAnimationModel),
      pathes_(MakePathes(wish.model, wish.step, renderer.Direction(), simpleModel, stepAnimationModel_)) {
  if (!old) return;
  // The predecessor's own predecessor goes first, so at most one older renderer is kept.
  if (old->oldRenderer) std::exchange(old->oldRenderer, nullptr)->Destroy();
  // One that has not loaded has no film to bridge the wait with, and is destroyed at once.
  if (wish.waitForLoad && old->loaded) {
    oldRenderer = std::move(old);
  } else {
    old->Destroy();
  }
}

void AnimationRenderer::GetAnimationAsync() {
  const auto arrive = [this](const Ptr<Template>& found) {
    // The load can end after this renderer or its view is gone; the result is then dropped.
    if (!found || destroyed_ || !renderer || renderer->Destroyed() || !renderer->ViewObject) return;
    OnInstance(Instantiate(*found, renderer->ViewObject.Get()));
  };
  ResourcesManager::Instance->Animations->LoadAssetAsync<Template>(pathes_.path + "_pref", {*this, arrive},
                                                                   true, Priority::Low);
}

void AnimationRenderer::OnInstance(SceneObject& instance) {
  ClipObject = instance;
  instance.SetActive(false);
  instance.SetLocalPosition(renderer->FootprintMiddle());
  Animation = FilmIn(instance, pathes_.path);
  // Without a film the instance stays hidden, loaded stays false and the callbacks are not run.
  if (!Animation) return;
  loaded = true;
  SetSortingLayerName(renderer->SortingLayerName());
  SetSortingOrder(renderer->SortingOrder());
  SetVisible(renderer->IsVisible());
  // The list is emptied before the loop, so each callback runs once and may add another without
  // disturbing the loop.
  for (const auto& callback : std::exchange(callBackList, {})) callback(*this);
}

// Just stores it, so it has to be added before the film arrives.
void AnimationRenderer::AddCallback(Vestra::Callback<Ref<AnimationRenderer>> callback) {
  if (callback) callBackList.push_back(std::move(callback));
}

bool AnimationRenderer::CheckForUpdate(std::string_view animationModel, Direction dir,
                                       const ShownStep& buildStepNumber) const {
  const Pathes wished = MakePathes(animationModel, buildStepNumber, dir, simpleModel, stepAnimationModel_);
  return wished.path != pathes_.path || wished.pathTex != pathes_.pathTex;
}

void AnimationRenderer::Replay() {
  if (!Animation || Animation->Loops()) return;
  // A film of 12 pictures starts again only when picture 11 is showing; one that is still running
  // is left alone.
  if (Animation->Shown() == Animation->GetFilm()->Length() - 1) Animation->GoToAndPlay(0);
}

void AnimationRenderer::SetVisible(bool visible) {
  // Before the film arrives a call is ignored, as OnInstance asks the renderer for its visibility
  // then.
  if (destroyed_ || !Animation) return;
  ClipObject->SetActive(visible);
  if (visible) Animation->Play();
  // Also when visible is false: the successor has its film and takes over either way.
  if (oldRenderer) std::exchange(oldRenderer, nullptr)->Destroy();
}

Renderer& AnimationRenderer::Drawer() const { return *Animation->Object().Find<Renderer>(); }

void AnimationRenderer::SetSortingLayerName(SortingLayers layer) {
  if (Animation) Drawer().SetSortingLayer(Consts::GetSortingLayerName(layer));
}

void AnimationRenderer::SetSortingOrder(int order) {
  // Two above the number given: an order of 10 is drawn at 12.
  if (Animation) Drawer().SetSortingOrder(order + 2);
}

void AnimationRenderer::Destroy(bool removeFromParent) {
  // The flag is set even when there is no instance yet, so that GetAnimationAsync drops a load
  // still under way.
  if (std::exchange(destroyed_, true) || !ClipObject) return;
  ClipObject->SetActive(false);
  if (removeFromParent && Vestra::GameLoad::Instance)
    ClipObject->SetParent(&Vestra::GameLoad::Instance->Object(), Keep::Local);
  ClipObject->Destroy();
}

}  // namespace Ostrel
