#pragma once

#include "city/net/objects/quest_data.h"
#include "city/net/requests/wire_values.h"

// Calls about quests. What is collected is told step by step.
namespace Ostrel::NetworkRequests {

// Those of the story, and of buildings.
namespace Quest {
RequestPtr GiveQuestRequest(int questId, bool setStateInProgress);
RequestPtr SetQuestStateRequest(int questId, QuestState state);
RequestPtr CollectExerciseRequest(int questId, int exerciseId, int collect, int total);
RequestPtr UnitCostExerciseRequest(int questId, int exerciseId, float itemPrice);
RequestPtr SkipExerciseRequest(int questId, int exerciseId, int skipCost, std::optional<int> boosterId);
RequestPtr SkipQuestRequest(int questId, const std::vector<int>& exerciseIds,
                            const std::vector<int>& skipCostList);
RequestPtr CompleteQuestRequest(int questId, std::optional<int> cashSkipCost = {});
RequestPtr FailQuestRequest(int questId);
}  // namespace Quest

// Those that citizens bring. The server numbers each of them.
namespace RegularRNDQuest {
struct Given {
  platform::JsonObject Quest;
  std::optional<platform::DateTime> Expires;  // in the time of this device
};
RequestPtr GiveQuestRequest(bool timed, std::string_view character, int phrases_id,
                            std::optional<int> uniqueIdReplace, Callback<Given> callback);
RequestPtr CollectExerciseRequest(int unique_id, int exerciseId, int collect, int total);
RequestPtr UnitCostExerciseRequest(int unique_id, int exerciseId, float itemPrice);
RequestPtr SkipExerciseRequest(int uniqueId, int exerciseId, int skipCost, std::optional<int> boosterId);
RequestPtr CompleteQuestRequest(int unique_id);
RequestPtr FailQuestRequest(int unique_id);
}  // namespace RegularRNDQuest

namespace Bingo {
RequestPtr BingoRemoveQuestRequest(int questId);
RequestPtr UnitCostExerciseRequest(int questId, int exerciseId, float itemPrice);
}  // namespace Bingo

// Those of the port. They sit in numbered slots.
namespace SeaJourneys {
struct State {
  static void Describe(platform::Description<State>);
  std::vector<Ostrel::SlotsCountPerLevel> SlotsCountPerLevel;
  std::vector<int> AwardItemsToShow;
  std::vector<RandomPromotionQuestData> Quests;
  void PostProcess(const platform::JsonObject& json);
};
platform::Ptr<JsonRequest<State>> SeaJourneysGetStateRequest();
platform::Ptr<JsonRequest<RandomPromotionQuestData>> SeaJourneysGiveQuestRequest(int slotId, int stage,
                                                                                 bool speedUp);
RequestPtr SeaJourneysCompleteQuestRequest(int slotId);
RequestPtr SeaJourneysRemoveQuestRequest(int slotId);
RequestPtr SeaJourneysSkipQuestCooldownRequest(int slotId);
}  // namespace SeaJourneys

}  // namespace Ostrel::NetworkRequests
