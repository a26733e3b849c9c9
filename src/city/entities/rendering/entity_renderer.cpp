/*
 * Shows one entity on the map: loads its model under the view object and keeps visibility, sorting
 * and tint in step between the model, the footprint and the animation layers. A derived kind calls
 * LoadModel and, on arrival, swaps the model in, takes its parts, then calls UpdatePrefs and
 * LoadingDone. What was asked for while hidden loads with low priority and is asked for again once
 * it is to be seen. Animations sit in a counted object that moves on to the next renderer.
 */
#include "city/entities/rendering/entity_renderer.h"

#include <algorithm>

#include "city/config/entities/entity_data.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/rendering/animation_renderer.h"
#include "city/entities/rendering/placement_renderer.h"
#include "city/entities/surroundings.h"
#include "city/entities/views/entity_view.h"
#include "city/map/grid/culling.h"
#include "city/map/map_utils.h"
#include "core/graphics/building_models.h"
#include "core/resources/resources_manager.h"
#include "platform/draw/world/renderer.h"
#include "platform/files/key_value_file.h"
#include "platform/motion/film.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

// They pass from one renderer of an entity to the next.
class EntityRenderer::Animations final : public Counted {
 public:
  struct Layer {
    Ptr<AnimationRenderer> current, loading;
  };

  // Set anew by the constructor that takes the animations over, so a late answer reaches the
  // present renderer and not the one that asked.
  Ref<EntityRenderer> owner;
  std::array<Layer, static_cast<std::size_t>(AnimationLayer::All)> layers;

  Layer& operator[](AnimationLayer layer) { return layers.at(static_cast<std::size_t>(layer)); }

  template <class Deed>
  void ForEach(Deed deed) {
    for (const Layer& layer : layers) {
      if (layer.current) deed(*layer.current);
      if (layer.loading) deed(*layer.loading);
    }
  }

  // onLoad comes first, then the owner may release a model that waits for the animation. With no
  // animation onComplete follows at once, otherwise it is tied to the end of the film.
  void Answer(const AnimationWish& wish, const Ref<AnimationRenderer>& animation) {
    wish.onLoad(animation);
    owner->OnAnimationArrived();
    if (!wish.onComplete) return;
    if (!animation) return wish.onComplete();
    if (animation->Animation) animation->Animation->WhenCompleted(this, wish.onComplete);
  }
};

EntityRenderer::EntityRenderer(Ostrel::Entity& entity, SceneObject& parentViewGo, EntityRenderer* oldRenderer,
                               bool visible, bool colliderOnly)
    : Entity(entity),
      ViewObject(parentViewGo),
      ColliderOnly(colliderOnly),
      direction(entity.Direction()),
      visibleLoaded(visible) {
  if (oldRenderer) {
    color.a = oldRenderer->Alpha();
    cullingEnabled = oldRenderer->cullingEnabled;
    visibleLoaded = oldRenderer->visible;
    // With culling on, the old value is not taken: visible starts as true and the map corrects it
    // through OnCullingVisible.
    if (!cullingEnabled) this->visible = oldRenderer->visible;
    sortingLayerName = oldRenderer->sortingLayerName;
    sortingOrder = oldRenderer->sortingOrder;
    PlacementRenderer = oldRenderer->PlacementRenderer;
    // The old renderer gets an empty set in exchange, since its methods use animations_ without a
    // null check.
    animations_ = std::exchange(oldRenderer->animations_, New<Animations>());
    oldRenderer->Destroy();
  } else {
    PlacementRenderer = New<Ostrel::PlacementRenderer>(entity, parentViewGo);
    animations_ = New<Animations>();
  }
  animations_->owner = *this;
  animations_->ForEach([&](AnimationRenderer& animation) { animation.SetOwner(*this); });
}

EntityRenderer::~EntityRenderer() = default;

void EntityRenderer::Destroy() {
  if (std::exchange(destroyed_, true)) return;
  if (MapController::Instance && MapController::Instance->Map) TheMap().Culling->RemoveFromCulling(*this);
  destroySubject.Send({});
  destroySubject.Complete();
  RemoveBigCollider();
  if (const auto model = std::exchange(viewChild, nullptr)) model->Destroy();
  meshRenderer = nullptr;
}

SignalStream EntityRenderer::DestroyObservable() const {
  return destroyed_ ? Constant(Nothing()) : destroySubject.Values();
}

// --- The model

void EntityRenderer::LoadModel(const std::string& name, bool isVisible, OnModel onModel) {
  // Each request takes a new number and an arrival with an older one is dropped: after requests 3
  // and 4, model 3 is ignored even if it comes last. A missing template is passed on as null, so
  // the kind can try another name.
  const auto arrive = [this, load = ++lastLoad_, onModel](const Ptr<Template>& model) {
    if (load != lastLoad_ || destroyed_ || !ViewObject) return;
    onModel(model ? Ref(Instantiate(*model, ViewObject.Get())) : nullptr);
  };
  ResourcesManager::Instance->Entities->LoadAssetAsync<Template>(
      name + "_pref", {*this, arrive}, true, isVisible ? Priority::Normal : Priority::Low);
}

Vector3 EntityRenderer::FootprintMiddle() const {
  // An odd side adds half a cell: 3 by 2 gives (0.5, 0) in cells before the change to pixels,
  // while even sides add nothing.
  const Vestra::Vector2i size = Entity->IsometricData->Size();
  return MapUtils::MakePixelsFromFloatIsometric(Vestra::Vector2i(size.x % 2, size.y % 2).ToVector2() / 2,
                                                false);
}

void EntityRenderer::ReplaceViewChild(SceneObject& model, float fenceLift) {
  if (viewChild) {
    viewChild->SetActive(false);
    viewChild->Destroy();
  }
  viewChild = model;
  // Keeps HurryLoad, which UpdatePrefs can reach before the state is Loaded, from asking for the
  // model again.
  visibleLoaded = true;
  const Ref<BuildingPrefabHelper> helper = model.Find<BuildingPrefabHelper>();
  // Centering wins over the fence lift, which is counted in half tile heights: 1 raises the model
  // by one, -1 lowers it.
  if (helper && helper->Centered) {
    model.SetLocalPosition(FootprintMiddle());
  } else if (Entity->Data->MapData.SmartConnectionId == EntityMapData::SmartConnectionType::Fence) {
    model.SetPosition(model.Position() + Vector3(0, fenceLift * MapUtils::TileHalfSizeY));
  }
}

void EntityRenderer::TakeBuildingParts(SceneObject& model) {
  const Ref<BuildingPrefabHelper> helper = model.Find<BuildingPrefabHelper>();
  if (!helper) Raise("the model {} has no BuildingPrefabHelper", model.Name());
  meshRenderer = helper->MeshRenderer;
  collider = helper->PolygonCollider2D ? helper->PolygonCollider2D : model.Find<PolygonCollider>();
  if (!collider) return;
  if (helper->PCArray()) helper->PCArray()->SetPaths(*collider);
  collider->SetEnabled(true);
}

void EntityRenderer::ReportMissing(std::string_view kind, std::string_view name) {
  Vestra::Report::Error(Format("{}: failed instantiate prefab: {}_pref", kind, name));
  PlacementRenderer->RequestShowLoading();
}

// Needs meshRenderer set. The tinted copy belongs to the former model, so it is dropped and made
// again from the new material when a tint or outline asks for it.
void EntityRenderer::UpdatePrefs() {
  whiteMaterial = meshRenderer ? meshRenderer->SharedMaterial() : nullptr;
  coloredMaterial = nullptr;
  ApplySorting();
  SetVisibleInternal(visible);
  UpdateMaterial();
}

void EntityRenderer::LoadingDone() {
  // The state changes before the culling is updated, because CullingBounds gives the model's own
  // bounds only once it is Loaded.
  loadingState_ = ResourceLoadingState::Loaded;
  PlacementRenderer->HideLoading();
  const Ref<EntityBehaviour> shown = Entity->EntityBehaviour;
  if (shown && shown->EntityView) shown->EntityView->UpdateEntityCullingSystem(*this);
}

void EntityRenderer::SetDirection(Ostrel::Direction value) {
  if (std::exchange(direction, value) != value) UpdateView();
}

// --- Visibility

MinMax EntityRenderer::CullingBounds() const {
  // Until the model is there the entity supplies the bounds; a loaded one without a mesh answers
  // Zero and so is not culled.
  if (!IsLoaded()) return Entity->MakeCullingBounds();
  return meshRenderer ? MinMax(meshRenderer->Bounds()) : MinMax::Zero;
}

void EntityRenderer::SetVisible(bool value) {
  if (value != visible) SetVisibleInternal(value);
}

void EntityRenderer::OnCullingVisible(bool value) {
  // Remembered even while culling is off, for SetCullingEnabled to apply later.
  cullingVisible = value;
  if (cullingEnabled) SetVisible(value);
  // Called here too because SetVisible does nothing when the value is the same, as with a first
  // true while visible still has its default of true.
  if (value) HurryLoad();
}

void EntityRenderer::SetCullingEnabled(bool value) {
  cullingEnabled = value;
  if (value) SetVisible(cullingVisible);
}

// What was asked for while nobody saw it is needed now.
void EntityRenderer::HurryLoad() {
  // The flag lets this pass once; the new request then outdates the low priority one through its
  // load number.
  if (IsLoaded() || std::exchange(visibleLoaded, true)) return;
  PlacementRenderer->RequestShowLoading();
  UpdateView();
}

void EntityRenderer::SetVisibleInternal(bool value) {
  visible = value;
  if (value) HurryLoad();
  if (meshRenderer) meshRenderer->SetEnabled(value);
  animations_->ForEach([&](AnimationRenderer& animation) { animation.SetVisible(value); });
}

// --- Sorting

void EntityRenderer::SetSortingLayerName(SortingLayers layer) {
  sortingLayerName = layer;
  ApplySorting();
}

void EntityRenderer::SetSortingOrder(int order) {
  sortingOrder = order;
  ApplySorting();
}

void EntityRenderer::Sort(Renderer& part) const {
  part.SetSortingLayer(Consts::GetSortingLayerName(sortingLayerName));
  part.SetSortingOrder(sortingOrder);
}

void EntityRenderer::ApplySorting() {
  // The footprint lies one below: at order 10 it gets 9 and the model 10.
  PlacementRenderer->SetSorting(sortingLayerName, sortingOrder - 1);
  if (meshRenderer) Sort(*meshRenderer);
  animations_->ForEach([&](AnimationRenderer& animation) {
    animation.SetSortingLayerName(sortingLayerName);
    animation.SetSortingOrder(sortingOrder);
  });
}

// --- Colour

void EntityRenderer::SetColor(const platform::Color& value) {
  color = value;
  UpdateMaterial();
}

void EntityRenderer::SetBrightness(float value) {
  brightness = value;
  UpdateMaterial();
}

void EntityRenderer::SetOutLine(bool value) {
  if (std::exchange(outLine, value) != value) UpdateMaterial();
}

// Brightness changes the colour but not the alpha: at alpha 0.5 and brightness 2 the result still
// has 0.5.
Color EntityRenderer::ModifiedColor() const { return (color * brightness).WithAlpha(color.a); }

// All that are not tinted share one material.
void EntityRenderer::UpdateMaterial() {
  if (!meshRenderer || !whiteMaterial) return;
  if (!outLine && ModifiedColor() == platform::Color::White)
    return meshRenderer->SetSharedMaterial(whiteMaterial);
  // Copied once per model and reused, so that a tint does not change the shared material. The
  // shader name starts from the white one, so switching the outline off on a tinted model restores
  // the plain shader.
  if (!coloredMaterial) coloredMaterial = whiteMaterial->Copy();
  coloredMaterial->SetShader(whiteMaterial->ShaderName() + (outLine ? "Outline" : ""));
  coloredMaterial->SetColor(AlphaShader::Tint, ModifiedColor());
  meshRenderer->SetSharedMaterial(coloredMaterial);
}

// --- Animations

void EntityRenderer::MakeAnim(const AnimationWish& wish) {
  // With animations switched off, a model that waits for one must still be released.
  if (Preferences().GetInt(Consts::ANIMATIONS, 1) == 0) return OnAnimationArrived();
  Animations& all = *animations_;
  Animations::Layer& layer = all[wish.layer];
  const auto fits = [&](const Ptr<AnimationRenderer>& animation) {
    return animation && !animation->Destroyed() &&
           !animation->CheckForUpdate(wish.model, direction, wish.step);
  };
  if (fits(layer.current)) {
    if (layer.loading) std::exchange(layer.loading, nullptr)->Destroy();
    layer.current->Replay();
    return all.Answer(wish, layer.current);
  }
  // Bound to the set of animations, not to this renderer, so it survives a change of renderer.
  const Vestra::Callback<Ref<AnimationRenderer>> answer(
      all, [all = &all, wish](const Ref<AnimationRenderer>& animation) { all->Answer(wish, animation); });
  if (fits(layer.loading)) return layer.loading->AddCallback(answer);

  const auto pathes = AnimationRenderer::MakePathes(wish.model, wish.step, direction, wish.simpleModel,
                                                    Entity->Data->ViewData.StepAnimationModel);
  if (!ResourcesManager::Instance->IsAssetExist(pathes.path + "_pref")) return all.Answer(wish, nullptr);
  const auto made = New<AnimationRenderer>(wish, *this, layer.loading ? layer.loading : layer.current);
  layer.loading = made;
  // Goes into the list before the answer, so that onLoad finds the new animation as current.
  made->AddCallback({all, [layer = &layer] {
                       if (layer->current) layer->current->Destroy();
                       layer->current = std::exchange(layer->loading, nullptr);
                     }});
  made->AddCallback(answer);
  // Started last: the layer and both callbacks must be ready in case it arrives at once.
  made->GetAnimationAsync();
}

void EntityRenderer::DestroyAnim(bool removeFromParent, AnimationLayer which) {
  for (Animations::Layer& layer : animations_->layers) {
    if (which != AnimationLayer::All && &layer != &(*animations_)[which]) continue;
    if (layer.current) layer.current->Destroy(removeFromParent);
    if (layer.loading) layer.loading->Destroy(removeFromParent);
    layer = {};
  }
}

Ref<AnimationRenderer> EntityRenderer::Animation(AnimationLayer layer) const {
  return (*animations_)[layer].current;
}

// --- While it is moved

void EntityRenderer::AddBigCollider() {
  RemoveBigCollider();
  const Ref<BuildingPrefabHelper> helper = viewChild ? viewChild->Find<BuildingPrefabHelper>() : nullptr;
  if (!helper || !helper->PCArray() || !collider) return;
  const Rect own = collider->Bounds();
  if (own.width <= 0 || own.height <= 0) return;
  const Vector2 half(.5f, .5f);
  // Aims at one and a half tiles along each axis, with a factor of 0.5 as the least: a shape 2
  // half tiles wide gets 3 / 2 = 1.5, one of 6 or more gets 0.5. When both factors are 0.5 the
  // shape is large enough as it is.
  const Vector2 scale = Max(Vector2(MapUtils::TileHalfSizeX, MapUtils::TileHalfSizeY) * 3 / own.Size(), half);
  if (scale == half) return;

  movingCollider = SceneObject::Make("collider", ViewObject.Get());
  PolygonCollider& big = movingCollider->Add<PolygonCollider>();
  helper->PCArray()->SetPaths(big);
  movingCollider->SetLocalScale({scale, 1});
  // Measured after the paths and the scale are set, since both move the centre that has to meet
  // that of the click area.
  movingCollider->SetLocalPosition(own.Center() - big.Bounds().Center());
}

void EntityRenderer::RemoveBigCollider() {
  if (const auto big = std::exchange(movingCollider, nullptr)) big->Destroy();
}

}  // namespace Ostrel
