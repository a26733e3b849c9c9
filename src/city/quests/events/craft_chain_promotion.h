#pragma once

#include "city/config/configs_lib/enums.h"
#include "city/entities/direction.h"
#include "city/quests/events/random_quest_promotion.h"
#include "core/geometry/vector2i.h"
#include "platform/stream/event.h"

namespace Ostrel {

class Entity;

struct CreateEntityData {
  explicit CreateEntityData(const platform::JsonObject& json);
  bool IsOf(BuildingType type) const;

  int Id;
  std::string Location;
  Vestra::Vector2i Position;
  Ostrel::Direction Direction = Direction::none;
};

// A chain that puts a workshop and an order board on the map: the orders pay what the workshop needs, and the
// workshop makes what the citizens ask for.
class CraftChainPromotion final : public RandomQuestChainPromotion {
 public:
  explicit CraftChainPromotion(const PromotionSource& source);
  ~CraftChainPromotion() override;
  static platform::Ptr<CraftChainPromotion> Of(const Entity& entity);  // empty unless one has placed it

  platform::Ptr<Ostrel::CooldownDataProvider> OrdersCooldownDataProvider;
  platform::Ptr<RandomQuestManager> OrdersManager;
  platform::Ptr<CharactersController> OrdersCharacters;

  // The stages of the board are listed after those of the citizens.
  int OrderboardStage() const { return Stage + static_cast<int>(Awards.size()); }
  bool IsCraftUnlocked(int craftId) const;
  int GetEntityId(BuildingType type) const;  // 0 when it has none
  int CraftEntityId() const { return GetEntityId(BuildingType::Craft); }
  bool IsWorkshopOpen() const;  // its window is, or waits for its turn

  void FillBundles(BundleSet& bundleSet) const override;
  platform::Event<>& OnNeedsUpdated() override { return onNeedsUpdated_; }
  const std::vector<NeededItem>& NeededItems() const override { return needs_.Items; }
  const std::vector<NeededProduction>& NeededProductions() const override { return needs_.Productions; }

 private:
  void MakeOrders(const PromotionSource& source);
  void UpdateNeeds();
  void SetState(PromotionStatus state, bool initial) override;
  bool IsWindowOpen() const override { return IsWorkshopOpen() || RandomQuestChainPromotion::IsWindowOpen(); }
  void OnNewStage(bool onNewStage) override;
  void SetUpOrders();
  void OnOrderSlotFree(int slotIndex);
  void OnOrderboardQuestFinished(const QuestEventData& finished);

  std::vector<platform::Ptr<Entity>> PlacedEntities() const;
  void PlaceEntities();
  void LinkEntities() const;
  void RemoveEntities();

  std::vector<CreateEntityData> entities;
  std::vector<int> placedEntities;  // scene ids
  std::vector<int> ordersCountByStage;
  std::map<int, int> craftUnlockStagesById;
  const platform::Ptr<RandomQuestPromoApi> ordersApi_;
  const platform::Ptr<NeedItemsConsumer> ordersConsumer_;
  platform::Event<> onNeedsUpdated_;
  Needs needs_;
  bool hasOrders_ = false;
};

}  // namespace Ostrel
