#pragma once

#include "city/entities/placing/move_action.h"
#include "city/map/input/map_object.h"
#include "city/map/sorting_layers.h"
#include "platform/scenes/component.h"

namespace Ostrel {

class BaseInputHandler;
class Entity;
class EntityTooltipTarget;
class EntityView;
class IEntityTooltipController;

// An entity on the map: what the player sees of it and touches. The first child of its object holds the view.
class EntityBehaviour final : public platform::Component, public IMapObject {
 public:
  static constexpr std::string_view Template = "Prefabs/Map/Entity";
  static void Describe(platform::Description<EntityBehaviour>);

  platform::Ptr<Ostrel::Entity> Entity;
  platform::Ptr<Ostrel::EntityView> EntityView;
  platform::Ptr<IEntityTooltipController> TooltipController;  // may be empty
  platform::Ptr<EntityTooltipTarget> TooltipHelper;

  // subLocation: it is shown in a window instead of on the map.
  void Initialize(Ostrel::Entity& entity, MoveEntityAction entityAction, bool visible,
                  bool subLocation = false);
  void Destroy();  // with its object

  platform::Ref<BaseInputHandler> InputHandler() const override { return inputHandler_; }
  SortingLayers SortingLayerName() const override;
  int SortingOrder() const override;

 private:
  void OnDestroy() override;

  platform::Ptr<BaseInputHandler> inputHandler_;
};

}  // namespace Ostrel
