/*
 * Shows the saucer by animations and sounds that follow the state of its UFOIsometricData. OnMade
 * subscribes to the state changes and, unless animationLoaded is already set, starts Preload,
 * which fetches the models one by one and then shows the flying saucer. SetAnimation turns a state
 * into a picture and a sound, and a light show runs beneath it through PlayLights, a chain in
 * which the end of one animation starts the next.
 */
#include "city/entities/ufo/ufo_view.h"

#include <set>

#include "city/entities/entity.h"
#include "city/entities/rendering/animation_renderer.h"
#include "city/entities/ufo/ufo_isometric_data.h"
#include "city/hud/audio/audio_components.h"
#include "city/tutorials/tutorial_controller.h"
#include "core/results/request_result.h"
#include "devtools/debug_controller.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view flyingAnimation = "fc_animations_047_ufo01_anim_se";
constexpr std::string_view heldAnimation = "fc_animations_047_ufo02_anim_se";
constexpr std::string_view sequenceToPlay[] = {
    "bluelight01",   "bluelight02",  "bluelight03",  "bluelight03",  "bluelight03",
    "bluelight03.5", "bluelight04",  "bluelight05",  "bluelight05",  "bluelight05",
    "greenlight01",  "greenlight02", "greenlight02", "greenlight02", "greenlight02"};

std::string LightAnimation(std::string_view light) {
  return Format("fc_animations_047_ufo_{}_anim_se", light);
}

}  // namespace

void UfoView::OnMade() {
  soundEmitter = AudioEmitter::CreateAndAttach(*ViewObject);
  EntityView::OnMade();
  HideUntilTutorialEnds();
  dynamic_cast<UFOIsometricData&>(Place()).OnChangeState.Add(this,
                                                             [this](UFOState state) { SetAnimation(state); });
  if (!animationLoaded) Preload().OwnedBy(this);
  soundEmitter->LoopWithInterval(AudioClipType::UfoIdleLoop, 30, 15);
}

void UfoView::HideUntilTutorialEnds() {
  // A finished tutorial or the debug switch leaves the view visible and needs no subscription.
  if (TheTutorials().firstStartTutorialFinished || DebugController::Instance->SkipTutorial) return;
  ViewObject->SetActive(false);
  TheTutorials().OnStartTutorFinished.Add(this, [this] { ViewObject->SetActive(true); });
}

Task<> UfoView::Preload() {
  std::set<std::string> models{std::string(flyingAnimation), std::string(heldAnimation)};
  // The set drops the repeats in sequenceToPlay: its 15 entries give 8 models, so with the two
  // saucers 10 are loaded.
  for (const std::string_view light : sequenceToPlay) models.insert(LightAnimation(light));
  for (const std::string& model : models) {
    const auto loaded = New<Vestra::RequestResult<>>();
    AnimationRenderer::GetAnimationAsyncPreload(model, {}, Direction::none, *ViewObject, true, {},
                                                {*loaded, [loaded = loaded.Get()] { loaded->OnResult(); }});
    co_await *loaded;
  }
  animationLoaded = true;
  SetAnimation(UFOState::flying);
}

bool UfoView::StartAnimation(const Ptr<EntityState>& newState, const OnAnimation& OnLoad) {
  // Refused until Preload is done or while the entity is preparing; false tells the caller that
  // nothing was started.
  if (!animationLoaded || (newState && newState->StateType == EntityStateType::Preparing)) return false;
  return StartAnimationInLocationBuildingWindow(OnLoad);
}

bool UfoView::StartAnimationInLocationBuildingWindow(const OnAnimation& onLoad) {
  SetAnimation(UFOState::flying, onLoad);
  return true;
}

void UfoView::SetAnimation(UFOState state, const OnAnimation& onLoad) {
  const bool isHeld = state == UFOState::controllingByUser;
  const auto sort = [this, onLoad](const Ref<AnimationRenderer>& animation) {
    SetSortingLayerName(SortingLayers::UFO);
    // One above the lights, which PlayLights puts at 0, so the saucer covers them.
    SetSortingOrder(1);
    onLoad(animation);
  };
  // Lights of an earlier show are cleared first, or they would remain beneath the new state.
  Renderer->DestroyAnim(false, AnimationLayer::UnderBase);
  // The held animation plays once and gives way to the flying one, even if the state is still
  // controllingByUser: only the picture changes here, and no event is raised.
  Renderer->MakeAnim({.model = std::string(isHeld ? heldAnimation : flyingAnimation),
                      .simpleModel = true,
                      .waitForLoad = true,
                      .onLoad = {this, sort},
                      .onComplete = isHeld
                                        ? Vestra::Callback<>(this, [this] { SetAnimation(UFOState::flying); })
                                        : Vestra::Callback<>()});
  if (isHeld) soundEmitter->Play(AudioClipType::UfoIdleLoop, false);
  if (state == UFOState::flying) soundEmitter->Play(AudioClipType::UfoMove, false);
  // During a show the saucer keeps its flying animation, and the lights are added on the layer
  // below.
  if (state == UFOState::lightShow || state == UFOState::stealingMap) PlayLights(0);
}

void UfoView::PlayLights(std::size_t lightsIndex) {
  // Index 15 is past the last entry: the layer is emptied and the chain ends.
  if (lightsIndex == std::size(sequenceToPlay))
    return Renderer->DestroyAnim(false, AnimationLayer::UnderBase);
  const auto layBehind = [](const Ref<AnimationRenderer>& light) {
    if (light) light->SetSortingOrder(0);
  };
  Renderer->MakeAnim({.model = LightAnimation(sequenceToPlay[lightsIndex]),
                      .layer = AnimationLayer::UnderBase,
                      .simpleModel = true,
                      .waitForLoad = true,
                      .onLoad = {this, layBehind},
                      .onComplete = {this, [this, lightsIndex] { PlayLights(lightsIndex + 1); }}});
}

}  // namespace Ostrel
