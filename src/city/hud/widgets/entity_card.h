#pragma once

#include "city/hud/lists/data_views.h"
#include "platform/scenes/component.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class EntityData;
class LocalizationComponent;
class ResourceElement;

// A building or a decoration of the tables: how it looks and what it brings.
class EntityCard final : public platform::Component, public IDataView<EntityData> {
 public:
  static void Describe(platform::Description<EntityCard>);
  void SetData(const EntityData& entityData) override;

 private:
  void SetPicture(const EntityData& kind);
  void SetBuildingInfo(const EntityData& kind);
  void SetRecipes(const EntityData& kind);
  void SetTillDate(const EntityData& kind);

  platform::Ref<platform::Image> icon;
  platform::Ref<platform::Text> title, decorDescription;
  platform::Ref<LocalizationComponent> buildingDescription, tillDateText;
  platform::Ref<platform::SceneObject> productionLayout;
  platform::Ref<ResourceElement> productionElement;  // the pattern, outside the layout
};

}  // namespace Ostrel
