/*
 * Declares the base view of map entities and the interface of views that move. The view owns its
 * renderer and its tweens, and forwards visibility, sorting and colour to the renderer that is
 * current at the time of the call. The constructor only stores what it was made for; OnMade then
 * builds the renderer and connects the events. Subclasses change the look by overriding the
 * virtual steps that UpdateView and the event handlers call.
 */
#pragma once

#include "city/entities/placing/move_action.h"
#include "city/entities/rendering/edit_mode_applicable.h"
#include "city/entities/rendering/entity_renderer.h"
#include "city/entities/views/entity_tweens.h"
#include "core/geometry/vector2i.h"
#include "core/reactive/read_only_property.h"

namespace platform {
class Collider;
}

namespace Ostrel {

class BuildingEntity;
class EntityIsometricData;
class EntityState;
class ProgressBar;

// A view that moves by itself; tooltips and highlights follow it.
struct IMovingView {
  virtual Vestra::Vector2i Position() const = 0;
  virtual platform::Vector2 PixelPosition() const = 0;
  virtual platform::Vector2 BoundsCenter() const = 0;
  virtual platform::Vector2 BoundsSize() const = 0;
  virtual platform::Ref<platform::SceneObject> MovingTransform() const = 0;  // may be empty

 protected:
  // Protected, so a view cannot be deleted through this interface.
  ~IMovingView() = default;
};

// The look of an entity on the map. It follows the entity's state, its moves and the player's touches, until
// the entity destroys its view.
class EntityView : public platform::Counted, public IEditModeApplicable {
 public:
  using OnAnimation = Vestra::Callback<platform::Ref<AnimationRenderer>>;
  static constexpr std::string_view PATH_TRACTOR = "zuv_animations_tractor";

  EntityView(EntityBehaviour& entityBehaviour, MoveEntityAction entityAction, bool visible);

  const platform::Ref<platform::SceneObject> ViewObject;
  // Empty until OnMade has called UpdateView. Read it from the view each time, as a kept pointer
  // goes stale when the kind changes.
  platform::Ptr<EntityRenderer> Renderer;  // another one when the kind of drawing changes
  std::string Model;
  // Set by StartAnimation just before it is shown; the work animation overwrites the base one.
  std::string AnimationModel;  // empty: none
  const std::string& ModelPrefix() const { return modelPrefix; }
  // Refers into the current renderer, so do not keep it across UpdateView.
  const platform::Ref<platform::PolygonCollider>& Collider() const { return Renderer->Collider(); }
  Ostrel::PlacementRenderer& PlacementRenderer() const { return *Renderer->PlacementRenderer; }
  bool PlacementColliderEquals(const platform::Collider& collider) const;

  // Also raised with an empty state.
  platform::Event<platform::Ptr<EntityState>, platform::Ref<EntityBehaviour>> OnViewStateChange;
  platform::Stream<platform::Ptr<EntityState>> ViewStateObservable();
  platform::Stream<platform::Ref<Entity>> DestroyEntityViewObservable() const;
  // Sends once the workers have finished after a new entity was placed, not after later build
  // steps.
  platform::SignalStream OnWorkersAnimEndObservable() const { return OnWorkersAnimEndSubject; }
  Vestra::ReadOnlyRxProperty<bool> EditModeAppliedObservable() const {
    return Vestra::ReadOnlyRxProperty(editModeAppliedSubject);
  }

  // --- Visibility and sorting
  bool IsVisible() const { return Renderer->IsVisible(); }
  virtual void SetVisible(bool value) { Renderer->SetVisible(value); }
  virtual void SetCullingEnabled(bool value) { Renderer->SetCullingEnabled(value); }
  MinMax CullingBounds() const;
  void RemoveFromCulling();
  void UpdateEntityCullingSystem() { UpdateEntityCullingSystem(*Renderer); }
  // Does nothing while the entity is being moved.
  void UpdateEntityCullingSystem(EntityRenderer& renderer);
  SortingLayers SortingLayerName() const { return Renderer->SortingLayerName(); }
  void SetSortingLayerName(SortingLayers layer) { Renderer->SetSortingLayerName(layer); }
  int SortingOrder() const { return Renderer->SortingOrder(); }
  void SetSortingOrder(int order) { Renderer->SetSortingOrder(order); }
  virtual void UpdateSortingOrder();
  virtual void SetActionSortingOrder();  // above the whole map

  // --- Colour
  virtual void SetAlpha(float alpha) { Renderer->SetAlpha(alpha); }
  void SetOutLine(bool value) { Renderer->SetOutLine(value); }
  void SetBrightness(float val) { Renderer->SetBrightness(val); }
  void SetColorTint(bool canBePlaced);
  virtual void SetSelected(bool value, bool isContainingExpansionUnlocked);
  // Endless until StopBlinking; a call while it runs returns the same tween.
  platform::Tween MakeBlinking() { return entityTweens->SetBrightness(*Renderer); }
  // StopBlinking does not end this one: keep the result and kill it.
  platform::Ptr<ExtraBlinking> MakeExtraBlinking() { return entityTweens->SetExtraBrightness(*Renderer); }
  void StopBlinking() { entityTweens->UnSelect(*Renderer); }
  platform::Tween AnimatedDestroy(Vestra::Callback<> action, float duration);  // fades out
  void ApplyEditMode(EditMode mode, bool apply) override;

  // --- Model and animations
  virtual void UpdateView(MoveEntityAction entityAction, bool visible);
  void UpdateSkin();
  // Whether there is one for this state.
  virtual bool StartAnimation(const platform::Ptr<EntityState>& newState, const OnAnimation& OnLoad = {});
  void StopAnimation(const platform::Ptr<EntityState>& newState);
  void DestroyAnim(bool removeFromParent) { Renderer->DestroyAnim(removeFromParent, AnimationLayer::All); }

 protected:
  void OnMade() override;
  virtual void OnLoadedRenderer();
  virtual void OnDown();
  virtual void MakeBuilding(bool visible);
  // An empty step means a model that has no steps.
  virtual void MakeChildrenMeshes(ShownStep buildStepNumber, bool colliderOnly, bool visible,
                                  std::string_view smartConectionDir);
  virtual void OnOnMoveActionStart(MoveEntityAction moveEntityAction);
  virtual void DestroyEntityView();

  void MakeRoadsRenderer(bool visible, std::string_view smartConectionDir);
  void MakeCustomMapobjectRenderer(std::string_view model, bool visible);
  EntityIsometricData& Place() const;
  // Also null-checked before build events are connected, so new code that uses it for any entity
  // must do the same.
  BuildingEntity* Building() const;  // null for decorations

  const platform::Ptr<Entity> entity;
  const platform::Ref<EntityBehaviour> entityBehaviour;
  // Kept because OnMade needs it after the constructor has ended.
  const MoveEntityAction firstAction;  // what it was made for
  const bool firstVisible;
  // Rebuilt by UpdateView before the renderer is given its model.
  std::string modelPrefix;

 private:
  template <class Kind>
  std::pair<Kind&, bool> RendererOfKind(bool visible);
  void Listen();
  void AddtoCulling();
  void CheckColorTint(bool canBePlacedHere);
  void OnEntityStateChanged(const platform::Ptr<EntityState>& newState);
  void CheckForDisaster(EntityState& state);
  bool StartBuildingAnimation(const EntityState& state, const OnAnimation& OnLoad);
  std::string WorkAnimation(const EntityState& state) const;
  bool TryShowAnimation(AnimationLayer layer, ShownStep step, const OnAnimation& OnLoad);
  void OnPositionChanged(bool canBePlacedHere);
  void OnDirectionChanged(Direction direction, bool canBePlacedHere);
  void OnExpansionUnlocked();
  void OnActionFinished(bool applied, MoveEntityAction action);
  void OnBuildStepFinished();
  void OnUp(bool isDragging);
  void OnLongClickProgress(float progress);
  void SpawnParticles() const;

  // Changes after the edit mode has been applied to the renderer.
  platform::Property<bool> editModeAppliedSubject;
  platform::Ptr<EntityTweens> entityTweens;
  // Empty when no long press is being shown.
  platform::Ref<ProgressBar> progressBar;
  platform::Subject<platform::Nothing> OnWorkersAnimEndSubject;
  // Set from the start of a move to its end. While it is there, an unlocked expansion makes the
  // tint be checked again.
  platform::Ptr<platform::Tie> expansionWatch_;
};

}  // namespace Ostrel
