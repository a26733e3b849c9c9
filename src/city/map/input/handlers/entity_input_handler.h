#pragma once

#include <string_view>

#include "city/map/input/handlers/base_input_handler.h"
#include "city/map/input/map_object.h"

namespace Ostrel {

class Entity;
class ISelectDirector;
class ObstacleEntity;
enum class ActionTooltipType;

// Any entity: a long press or a tap in the building mode lifts it, and then it follows drags.
class EntityInputHandler : public BaseInputHandler, public IBuildingModeClickHandler {
 public:
  explicit EntityInputHandler(Entity& entity);

  void Up(bool isDragging) override;
  void OnClick() override;
  bool Interact() override;
  void OnLongClick(float progress) override;
  bool OnDragBegin() override;
  void OnDrag(const platform::Vector3& delta) override;
  void OnBuildingModeClick() override;

 protected:
  bool IsAtRest() const;
  void Say(std::string_view key) const;  // floats up over it
  void OpenTooltip(ActionTooltipType type) const;

  const platform::Ref<Entity> entity;

 private:
  bool CanMove() const;
  bool IsUfo() const;

  bool isSelectionDrag = false;
};

class DecorInputHandler final : public EntityInputHandler {
 public:
  using EntityInputHandler::EntityInputHandler;

  bool Interact() override;
  void Up(bool isDragging) override;
};

// The first tap shows what it costs to clear it away, and the second one does it.
class ObstacleInputHandler final : public EntityInputHandler, public ISelectable {
 public:
  explicit ObstacleInputHandler(ObstacleEntity& entity);
  static platform::Ref<ISelectable> Of(const Entity& obstacle);  // raises for what has another handler

  bool Select() override;
  void SelectAgain() override;
  void UnSelect(UnselectReason reason) override;
  void OnLongClick(float progress) override;
  std::string ToString() const;

 private:
  ObstacleEntity& Obstacle() const;

  const platform::Ptr<ISelectDirector> director;
};

// In a friend's city nothing moves, and a tap is an offer of help.
class FriendInputHandler final : public EntityInputHandler {
 public:
  using EntityInputHandler::EntityInputHandler;

  bool Interact() override;
  void OnLongClick(float) override {}
  void OnLongClickCancel() override {}
  bool OnDragBegin() override { return false; }
};

}  // namespace Ostrel
