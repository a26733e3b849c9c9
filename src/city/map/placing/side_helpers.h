#pragma once

#include <array>

#include "city/map/input/map_object.h"
#include "city/map/placing/continuous_selecting.h"
#include "platform/scenes/component.h"

namespace platform {
class SpriteRenderer;
}

// Signs on the map around the entity that the player has in his hand.
namespace Ostrel {

class ConnectedDecorEntityView;
class EntityRenderer;

class PlusMinusArrow final : public platform::Component {
 public:
  static void Describe(platform::Description<PlusMinusArrow>);

  void SetPlus(bool val);
  void Hide();
  void SetVisible(bool v);
  void SetSorting(SortingLayers layer, int order);

 private:
  platform::Ref<platform::SpriteRenderer> Plus, Minus, Arrow;
};

// Shows that it can be dragged. It steps aside while a row is drawn or selected.
class SideArrow final : public platform::Component {
 public:
  static void Describe(platform::Description<SideArrow>);
  static SideArrow& Create(Entity& entity);
  void Remove();

 private:
  void Init(Entity& entity);
  void OnDestroy() override { Remove(); }
  void Arrange();
  void OnRowStart();
  void OnSelectionEnd();
  void RemoveSideHelper();

  platform::Ref<PlusMinusArrow> LT, RT, RB, LB;
  platform::Ref<Entity> entity;
  platform::Ref<ConnectedDecorEntityView> connectedEntityView;
  bool destroyed = false;
};

// A plus or a minus on one side of a row's head: a tap adds a piece there, or takes one back.
class ContinuousSideElement final : public platform::Component, public IClickableObject {
 public:
  static constexpr float OFFSET = 5;
  static void Describe(platform::Description<ContinuousSideElement>);

  void Init(Entity& entity, EntitySide side);
  void Click() override;
  void Show(bool isPlus, bool visible);
  void SetSorting(SortingLayers layer, int order);
  const platform::Ptr<EntityRenderer>& Renderer() const { return entityRenderer; }  // none while selecting

 private:
  void OnDestroy() override;
  void MakeGhost();

  platform::Ref<platform::SceneObject> placing, selecting, rendererHolder;
  platform::Ref<platform::SpriteRenderer> plus, plusFence, minus, minusFence;
  platform::Ref<platform::SpriteRenderer> bigSelector, smallSelector, selectorPlus, selectorMinus;

  platform::Ref<Entity> entity;
  platform::Ptr<EntityRenderer> entityRenderer;  // the ghost of the next piece
  EntitySide side = EntitySide::RightTop;
  bool isFence = false;
};

class ContinuousSideHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<ContinuousSideHelper>);
  static ContinuousSideHelper& Create(Entity& entity);
  void Remove();
  std::array<platform::Ptr<EntityRenderer>, 4> Renderers() const;

 private:
  void Init(Entity& entity);
  ContinuousSideElement& On(EntitySide side) const;
  void Arrange();
  void UpdatePlacing();
  void OnSelectionChange(platform::Ref<Entity> last);
  void UpdateSelection();

  platform::Ref<ContinuousSideElement> rt, rb, lb, lt;
  platform::Ref<Entity> entity, lastSelectedEntity;
};

class ContinuousSelectItem final : public platform::Component {
 public:
  static void Describe(platform::Description<ContinuousSelectItem>);

  void UpdateView(EntitySide side, bool value);
  void UpdateOrder(SortingLayers layer, int parentOrder, bool isFence);

 private:
  platform::Ref<platform::SpriteRenderer> rt, rb, lb, lt, glow;
};

// The frame of a selected piece. It is open toward the other selected ones.
class ContinuousSelectHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<ContinuousSelectHelper>);
  static ContinuousSelectHelper& Create(Entity& entity);
  void Remove();

  void UpdateOrder();
  void UpdateView(EntitySide side, bool value) { activeSelector->UpdateView(side, value); }

 private:
  platform::Ref<ContinuousSelectItem> smallSelector, bigSelector, activeSelector;
  platform::Ref<Entity> entity;
};

}  // namespace Ostrel
