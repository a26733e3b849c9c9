#pragma once

#include "city/config/resource_type.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Text;
}

namespace Ostrel {

class EntityData;
class LocalizationComponent;
class Production;

// What a building or decoration is good for, on a tile of the shop or the warehouse.
class EntityYields final : public platform::Component {
 public:
  static void Describe(platform::Description<EntityYields>);
  static constexpr std::string_view BONUS_ITEM_PREFAB_PATH = "Prefabs/UI/Windows/ShopWindow/BonusItem";
  static constexpr int MAX_BONUS_ITEMS_COUNT = 6;

  void UpdateReward(const EntityData& entity);

 private:
  void SetFactoryInfo(const EntityData& factory);
  void SetSimpleInfo(const Production& production);

  platform::Ref<platform::SceneObject> BonusLayout, ProductionLayout, ResourcesToStart;
  platform::Ref<LocalizationComponent> Time;
  platform::Ref<platform::Text> Population, PopulationLimit, DecorBonusText;
};

}  // namespace Ostrel
