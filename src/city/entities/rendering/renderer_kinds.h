#pragma once

#include "city/entities/rendering/entity_renderer.h"

// The kinds differ in how they name their model and in what they try when it is missing. Each is made first
// and then told by UpdateView what to show.
namespace platform {
class Canvas;
}

namespace Ostrel {

class CustomMapobjectHelper;
struct IPCArray;

// One template for a model and the way in which it joins its neighbours.
class PrefabMeshRenderer : public EntityRenderer {
 public:
  using EntityRenderer::EntityRenderer;

  void UpdateView(std::string_view modelPrefix, std::string_view model, bool isVisible,
                  std::string_view smartConectionDir = {});
  void SetDirection(Ostrel::Direction) override { UpdateView(); }

 private:
  void UpdateView() override { Load(true); }
  void Load(bool isVisible);

  std::string modelPrefix, smartConectionDir, shownName_;
};

class ObstacleRenderer final : public PrefabMeshRenderer {
 public:
  using PrefabMeshRenderer::PrefabMeshRenderer;
};

class RoadsMeshRenderer final : public PrefabMeshRenderer {
 public:
  using PrefabMeshRenderer::PrefabMeshRenderer;
};

// A template for each step and direction: buildings, decorations and fences.
class EntityChildrenMeshesRenderer : public EntityRenderer {
 public:
  struct Look {
    std::string model;
    ShownStep step = {};
    std::string smartConectionDir = {};
    bool colliderOnly = false;     // nothing is drawn: its animation is its picture
    bool waitForAnim = false;      // the earlier model stays until the animation is there too
    bool ignoreDirection = false;  // for what has only one
  };

  using EntityRenderer::EntityRenderer;

  static std::string AssetName(const Look& look, Ostrel::Direction direction);  // without "_pref"
  void UpdateView(Look look, bool isVisible = true);
  MinMax CullingBounds() const override;

 private:
  void UpdateView() override { SetMipMapView(true); }
  void OnAnimationArrived() override;
  void SetMipMapView(bool isVisible);
  void SetMipMapViewFailSE(bool isVisible);
  void SetMipMapViewGood(platform::SceneObject& model);
  void ShowOnlyCollider(const IPCArray* paths, const platform::Vector3& at);
  void ContinueLoad();

  Look look_;
  platform::Ref<platform::SceneObject> waitingChild_;  // hidden until the animation has come
  bool waitForAnim = false;
};

// With a canvas that lies on the entity.
class MapCanvasRenderer final : public EntityChildrenMeshesRenderer {
 public:
  MapCanvasRenderer(platform::Canvas& canvas, Ostrel::Entity& entity, platform::SceneObject& viewObject,
                    EntityRenderer* oldRenderer, bool visible);

 private:
  void ApplySorting() override;
  void SetVisibleInternal(bool value) override;

  platform::Ref<platform::Canvas> canvasRenderer;
};

// A model of several renderers, which are sorted and tinted together.
class Entity3DRenderer final : public EntityRenderer {
 public:
  using EntityRenderer::EntityRenderer;

  void UpdateView(std::string_view model, bool isVisible, ShownStep step);
  MinMax CullingBounds() const override;

 private:
  void UpdateView() override { UpdateView(std::string(Model), true, buildStepNumber); }
  void Show(platform::SceneObject& model);
  void ApplySorting() override;
  void SetVisibleInternal(bool value) override;
  void UpdateMaterial() override;

  platform::Ref<CustomMapobjectHelper> helper;
  ShownStep buildStepNumber;
};

// A model that walks about by itself, and so is never culled.
class CustomMapobjectMeshRenderer final : public EntityRenderer {
 public:
  using EntityRenderer::EntityRenderer;

  void UpdateView(std::string_view modelPrefix, std::string_view model, bool isVisible);
  void SetDirection(Ostrel::Direction) override { UpdateView(); }
  MinMax CullingBounds() const override;

 private:
  void UpdateView() override { Load(true); }
  void Load(bool isVisible);

  std::string modelPrefix;
};

// The scaffold that all buildings of one size share.
class BuildProcessRenderer final : public EntityRenderer {
 public:
  using EntityRenderer::EntityRenderer;

  void UpdateView(BuildStepNumber step);
  std::string MeshName(int step) const;  // with its folder

 private:
  void UpdateView() override { UpdateView(m_buildStep); }

  BuildStepNumber m_buildStep;
};

}  // namespace Ostrel
