#pragma once

#include <array>
#include <string>

#include "city/entities/direction.h"
#include "city/entities/rendering/build_step_number.h"
#include "city/entities/rendering/cullable.h"
#include "city/map/sorting_layers.h"
#include "core/results/callback.h"
#include "platform/object/math.h"
#include "platform/stream/stream.h"

namespace platform {
class Material;
class PolygonCollider;
class Renderer;
class SceneObject;
}  // namespace platform

namespace Ostrel {

class AnimationRenderer;
class Entity;
class IResourcesManager;
class PlacementRenderer;

ENUM(ResourceLoadingState, NeverLoadedBefore, Loaded, UnloadedByRequest);
ENUM(AnimationLayer, UnderBase, BaseAnim, WorkAnim, Building_Dust, Building_FireWork, Building_FireFolk,
     FireMan, Fire, All);

// An animation that is asked for.
struct AnimationWish {
  std::string model;
  AnimationLayer layer = AnimationLayer::BaseAnim;
  ShownStep step = {};
  bool simpleModel = false;  // its name has neither step nor direction
  bool waitForLoad = false;  // the one before it stays until it is there
  // With none when there is no such animation; it is complete at once then.
  Vestra::Callback<platform::Ref<AnimationRenderer>> onLoad = {};
  Vestra::Callback<> onComplete = {};
};

// Draws an entity: its model with colour, sorting and click area, and an animation on each layer. The kinds
// know which model that is.
class EntityRenderer : public platform::Counted, public ICullable {
 public:
  // It takes over from the old one, and destroys that.
  EntityRenderer(Ostrel::Entity& entity, platform::SceneObject& parentViewGo, EntityRenderer* oldRenderer,
                 bool visible, bool colliderOnly = false);
  ~EntityRenderer() override;

  const platform::Ref<Ostrel::Entity> Entity;
  const platform::Ref<platform::SceneObject> ViewObject;
  platform::Ptr<Ostrel::PlacementRenderer> PlacementRenderer;
  std::string Model;
  bool ColliderOnly;

  ResourceLoadingState LoadingState() const { return loadingState_; }
  bool IsLoaded() const { return loadingState_ == ResourceLoadingState::Loaded; }
  const platform::Ref<platform::PolygonCollider>& Collider() const { return collider; }
  const platform::Ref<platform::SceneObject>& ViewChild() const { return viewChild; }  // the model
  platform::Vector3 FootprintMiddle() const;  // in the space of the view

  // --- Visibility
  bool IsVisible() const { return visible; }
  void SetVisible(bool value);
  bool IsCullingEnabled() const { return cullingEnabled; }
  void SetCullingEnabled(bool value);
  void OnCullingVisible(bool value) override;
  MinMax CullingBounds() const override;

  // --- Sorting and facing
  SortingLayers SortingLayerName() const { return sortingLayerName; }
  void SetSortingLayerName(SortingLayers layer);
  int SortingOrder() const { return sortingOrder; }
  void SetSortingOrder(int order);
  Ostrel::Direction Direction() const { return direction; }
  virtual void SetDirection(Ostrel::Direction value);

  // --- Colour
  const platform::Color& Color() const { return color; }
  void SetColor(const platform::Color& value);
  float Alpha() const { return color.a; }
  void SetAlpha(float alpha) { SetColor(color.WithAlpha(alpha)); }
  float Brightness() const { return brightness; }
  void SetBrightness(float value);
  bool OutLine() const { return outLine; }
  void SetOutLine(bool value);
  platform::Color ModifiedColor() const;

  // --- Animations
  void MakeAnim(const AnimationWish& wish);
  void DestroyAnim(bool removeFromParent, AnimationLayer layer);
  platform::Ref<AnimationRenderer> Animation(AnimationLayer layer) const;  // once it is loaded

  // Small things are easier to hold while they are moved.
  void AddBigCollider();
  void RemoveBigCollider();

  void Destroy();  // the model; its animations stay for the next renderer
  bool Destroyed() const { return destroyed_; }
  platform::SignalStream DestroyObservable() const;  // also for who comes too late

 protected:
  using OnModel = Vestra::Callback<platform::Ref<platform::SceneObject>>;

  virtual void UpdateView() = 0;  // loads the model again
  virtual void SetVisibleInternal(bool value);
  virtual void ApplySorting();
  virtual void UpdateMaterial();
  virtual void OnAnimationArrived() {}

  // Only the last one that was asked for arrives, and none after the end.
  void LoadModel(const std::string& name, bool isVisible, OnModel onModel);
  void CancelLoad() { ++lastLoad_; }
  void ReplaceViewChild(platform::SceneObject& model, float fenceLift);
  void TakeBuildingParts(platform::SceneObject& model);
  void ReportMissing(std::string_view kind, std::string_view name);
  void Sort(platform::Renderer& part) const;
  void UpdatePrefs();
  void LoadingDone();

  Ostrel::Direction direction;
  platform::Ref<platform::SceneObject> viewChild;
  platform::Ref<platform::Renderer> meshRenderer;
  platform::Ref<platform::PolygonCollider> collider;
  bool visibleLoaded;  // it has been asked for as something that is seen

 private:
  class Animations;

  void HurryLoad();

  ResourceLoadingState loadingState_ = ResourceLoadingState::NeverLoadedBefore;
  platform::Ptr<Animations> animations_;
  platform::Color color;
  float brightness = 1;
  platform::Ptr<platform::Material> whiteMaterial, coloredMaterial;
  SortingLayers sortingLayerName = SortingLayers::Default;
  int sortingOrder = 0;
  platform::Ref<platform::SceneObject> movingCollider;
  platform::Subject<platform::Nothing> destroySubject;
  int lastLoad_ = 0;
  bool outLine = false, visible = true, cullingVisible = false, cullingEnabled = true, destroyed_ = false;
};

using IEntityRenderer = EntityRenderer;

}  // namespace Ostrel
