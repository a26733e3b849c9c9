#pragma once

#include "city/entities/views/entity_view.h"
#include "core/time/timer_manager.h"

namespace Ostrel {

class MayorHouseView final : public EntityView {
 public:
  using EntityView::EntityView;
};

// A wreck until it is finished.
class LinerView final : public EntityView {
 public:
  using EntityView::EntityView;

  void UpdateView(MoveEntityAction entityAction, bool visible) override;
  bool StartAnimation(const platform::Ptr<EntityState>& newState, const OnAnimation& OnLoad = {}) override;

 private:
  void MakeChildrenMeshes(ShownStep step, bool colliderOnly, bool visible, std::string_view suffix) override;
};

// Some parts of it stand before what passes through it, and so are sorted apart.
class EntityViewWithMultipleRenderers : public EntityView {
 public:
  using EntityView::EntityView;

  void SetVisible(bool value) override;
  void SetAlpha(float alpha) override;
  void SetCullingEnabled(bool value) override;
  void UpdateView(MoveEntityAction entityAction, bool visible) override;

  struct Part {
    BuildStepNumber picture;  // the parts are pictures of steps beyond the last one
    SortingLayers layer;
    int order;
  };

 protected:
  virtual std::vector<Part> PartsWhenFinished() const = 0;
  Part PartAt(Vestra::Vector2i offset, BuildStepNumber picture) const;
  void DestroyEntityView() override;

 private:
  void AddRenderer(const Part& part, bool visible);
  void RemoveRenderers();

  std::vector<platform::Ptr<EntityRenderer>> additionalRenderers;
};

class BrigeEntityView final : public EntityViewWithMultipleRenderers {
 public:
  using EntityViewWithMultipleRenderers::EntityViewWithMultipleRenderers;

  void UpdateSortingOrder() override;

 private:
  std::vector<Part> PartsWhenFinished() const override;
};

class GateEntityView final : public EntityViewWithMultipleRenderers {
 public:
  using EntityViewWithMultipleRenderers::EntityViewWithMultipleRenderers;

  void UpdateSortingOrder() override;

 private:
  std::vector<Part> PartsWhenFinished() const override;
};

class RoadStationEntityView final : public EntityViewWithMultipleRenderers {
 public:
  using EntityViewWithMultipleRenderers::EntityViewWithMultipleRenderers;

 private:
  std::vector<Part> PartsWhenFinished() const override;
};

// Its crop ripens stage by stage, from pale to its full colours.
class FarmView final : public EntityView {
 public:
  using EntityView::EntityView;

  // Until the crop looks different again, with a second to spare.
  static platform::TimeSpan TimeToNextStage(platform::TimeSpan whole, platform::TimeSpan left,
                                            int progressFrames);

 private:
  void OnMade() override;
  void DestroyEntityView() override;
  void FollowGrowth();

  platform::Ptr<Vestra::TimerManager::ITimer> timer;
};

// Marks the template of the lake's monster; all that it does comes from that template.
class NessyView final : public platform::Component {
 public:
  static void Describe(platform::Description<NessyView>);
};

}  // namespace Ostrel
