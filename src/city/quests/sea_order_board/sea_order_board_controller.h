#pragma once

#include "city/quests/slots/random_quest_manager.h"
#include "platform/loop/task.h"

namespace Ostrel {

namespace NetworkRequests::SeaJourneys {
struct State;
}

// The captain's orders. He has more slots for them as the city grows.
class SeaOrderBoardController final : public platform::Counted {
 public:
  using SlotTable = std::vector<SlotsCountPerLevel>;

  static platform::Task<platform::Ptr<SeaOrderBoardController>> Create();  // asks the server
  SeaOrderBoardController(const NetworkRequests::SeaJourneys::State& state,
                          platform::Ptr<IRandomQuestsApi> api);

  platform::Ptr<RandomQuestManager> OrdersManager;
  platform::Ptr<ICooldownDataProvider> CooldownDataProvider;
  const SlotTable SlotsCountPerLevels;
  const std::vector<ResourceType>& AwardItemsToShow() const { return awardItemsToShow; }  // that orders bring

  // Whenever its window opens: free slots get orders. A level without any slot raises.
  void Start();
  static int GetSlotCount(const SlotTable& table, int level);

  static void Log(std::string_view message);
  static void LogError(std::string_view message);

 private:
  void Subscribe();
  void FillFreeSlots() const;
  void OnLevelChanged(int level);
  void SetQuestData(const RandomPromotionQuest& quest);

  std::vector<ResourceType> awardItemsToShow;
  bool activated = false;
};

RandomQuestManager& TheSeaOrders();

}  // namespace Ostrel
