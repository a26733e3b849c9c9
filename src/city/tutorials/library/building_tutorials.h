#pragma once

#include "city/tutorials/tutorial_step.h"

// The ways to a building: where it stands, how it is bought, collected from, and set to work. One that finds
// nothing to show has no steps.
namespace Ostrel {

class Entity;
class EntityData;
enum class AwardType;
enum class ShopPage;

class BaseBuildingTutorial : public BaseTutorial {
 protected:
  bool TryFindInPromotions(int entityId);  // whether a promotion that sells it has taken over
  void AddShopSteps(ShopPage page, std::optional<int> entityId);
};

struct BuildBuildingTutorial final : BaseBuildingTutorial {
  BuildBuildingTutorial(int entityId, bool canCheckUpgradesFrom);
};

struct BuildPlacedBuildingTutorial final : BaseTutorial {
  explicit BuildPlacedBuildingTutorial(int entityId);
  explicit BuildPlacedBuildingTutorial(Entity& entity);
};

struct ShowBuildingTutorial final : BaseTutorial {
  explicit ShowBuildingTutorial(const platform::Ptr<Entity>& entity, bool mergeHandClick = false);
  explicit ShowBuildingTutorial(int entityId);
};

struct ShowInWarehouseTutorial final : BaseTutorial {
  explicit ShowInWarehouseTutorial(const Entity& entity);
};

struct GetEntityFromWarehouseTutorial final : BaseTutorial {
  explicit GetEntityFromWarehouseTutorial(const EntityData& entityData);
};

struct ShowBuildingsForPopulationTutorial final : BaseBuildingTutorial {
  ShowBuildingsForPopulationTutorial();
};

// For both, 0 stands for any.
struct CollectFromBuildingTutorial final : BaseBuildingTutorial {
  explicit CollectFromBuildingTutorial(int entityId);
};

struct CollectFromHousesTutorial final : BaseTutorial {
  explicit CollectFromHousesTutorial(int id);
};

struct ProduceEarnTutorial final : BaseTutorial {
  explicit ProduceEarnTutorial(AwardType type);
  explicit ProduceEarnTutorial(int id);
};

struct ProductionWithHelpTutorial final : BaseTutorial {
  ProductionWithHelpTutorial(int entityId, int productId);
};

// With isComplete, a building that is at work on it already is hurried.
struct StartProduction final : BaseTutorial {
  StartProduction(int entityId, int productId, bool isComplete);
};

ENUM(EntityClass, Simple, Business, Club, Production);

struct ShowAnyEntityTutorial final : BaseBuildingTutorial {
  ShowAnyEntityTutorial(EntityClass type, bool finished, bool canBeMapObject);
};

struct EntityShowTutorial final : BaseTutorial {
  explicit EntityShowTutorial(int id, std::optional<bool> existing = {},
                              std::optional<std::string> location = {}, bool mergeHandClick = false);
};

}  // namespace Ostrel
