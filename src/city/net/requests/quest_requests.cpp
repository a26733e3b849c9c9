#include "city/net/requests/quest_requests.h"

#include "city/net/objects/rows.h"
#include "platform/object/described.h"

namespace Ostrel::NetworkRequests {

using namespace platform;

namespace {

JsonObject Collected(const std::string& questKey, int quest, int exerciseId, int collect, int total) {
  return {{questKey, quest}, {"exercise_id", exerciseId}, {"collect", collect}, {"total", total}};
}
JsonObject Priced(const std::string& questKey, int quest, int exerciseId, float itemPrice) {
  return {{questKey, quest}, {"exercise_id", exerciseId}, {"unit_cost", itemPrice}};
}
JsonObject Skipped(const std::string& questKey, int quest, int exerciseId, int skipCost,
                   std::optional<int> boosterId) {
  return With({{questKey, quest}, {"exercise_id", exerciseId}, {"skip_cash", skipCost}}, "skip_booster_id",
              boosterId);
}

}  // namespace

namespace Quest {
using enum NetworkRequestQuest;

RequestPtr GiveQuestRequest(int questId, bool setStateInProgress) {
  return Call(GiveQuest, {{"quest_id", questId}, {"in_progress", setStateInProgress}});
}
RequestPtr SetQuestStateRequest(int questId, QuestState state) {
  return Call(SetQuestState, {{"quest_id", questId}, {"state", static_cast<int>(state)}});
}
RequestPtr CollectExerciseRequest(int questId, int exerciseId, int collect, int total) {
  return Call(CollectExercise, Collected("quest_id", questId, exerciseId, collect, total));
}
RequestPtr UnitCostExerciseRequest(int questId, int exerciseId, float itemPrice) {
  return Call(UnitCostExercise, Priced("quest_id", questId, exerciseId, itemPrice));
}
RequestPtr SkipExerciseRequest(int questId, int exerciseId, int skipCost, std::optional<int> boosterId) {
  return Call(SkipExercise, Skipped("quest_id", questId, exerciseId, skipCost, boosterId));
}
RequestPtr SkipQuestRequest(int questId, const std::vector<int>& exerciseIds,
                            const std::vector<int>& skipCostList) {
  return Call(SkipQuest, {{"quest_id", questId},
                          {"exercise_ids", JsonArray::From(exerciseIds)},
                          {"skip_cash", JsonArray::From(skipCostList)}});
}
RequestPtr CompleteQuestRequest(int questId, std::optional<int> cashSkipCost) {
  return AtOnce(Call(CompleteQuest, With({{"quest_id", questId}}, "skip", cashSkipCost)));
}
RequestPtr FailQuestRequest(int questId) { return Call(FailQuest, {{"quest_id", questId}}); }

}  // namespace Quest

namespace RegularRNDQuest {
using enum NetworkRequestRegularQuest;

RequestPtr GiveQuestRequest(bool timed, std::string_view character, int phrases_id,
                            std::optional<int> uniqueIdReplace, Callback<Given> callback) {
  const JsonObject data{{"get_timed", timed}, {"character", character}, {"phrases_id", phrases_id}};
  return Ask(GiveQuest, With(data, "unique_id_replace", uniqueIdReplace), callback,
             [callback](const JsonObject& answer) {
               const JsonObject quest = answer["quest"].AsObject();
               callback({.Quest = quest, .Expires = ReadServerTime(quest, "expires")});
             });
}
RequestPtr CollectExerciseRequest(int unique_id, int exerciseId, int collect, int total) {
  return Call(CollectExercise, Collected("unique_id", unique_id, exerciseId, collect, total));
}
RequestPtr UnitCostExerciseRequest(int unique_id, int exerciseId, float itemPrice) {
  return Call(UnitCostExercise, Priced("unique_id", unique_id, exerciseId, itemPrice));
}
RequestPtr SkipExerciseRequest(int uniqueId, int exerciseId, int skipCost, std::optional<int> boosterId) {
  return Call(SkipExercise, Skipped("unique_id", uniqueId, exerciseId, skipCost, boosterId));
}
RequestPtr CompleteQuestRequest(int unique_id) {
  return AtOnce(Call(CompleteQuest, {{"unique_id", unique_id}}));
}
RequestPtr FailQuestRequest(int unique_id) { return Call(FailQuest, {{"unique_id", unique_id}}); }

}  // namespace RegularRNDQuest

namespace Bingo {

RequestPtr BingoRemoveQuestRequest(int questId) {
  return AtOnce(Call(NetworkRequestBingo::RemoveQuest, {{"quest_id", questId}}));
}
RequestPtr UnitCostExerciseRequest(int questId, int exerciseId, float itemPrice) {
  return Call(NetworkRequestBingo::UnitCostExercise, Priced("quest_id", questId, exerciseId, itemPrice));
}

}  // namespace Bingo

namespace SeaJourneys {
using enum NetworkRequestSeaJourneys;

DESCRIBE(State) {
  FIELD(SlotsCountPerLevel).Named("slot_limits");
  FIELD(AwardItemsToShow).Named("award_items_to_show");
}

void State::PostProcess(const JsonObject& json) {
  for (const JsonValue& quest : json["quests"].AsArray()) {
    ReadRow("quests", quest,
            [&] { Quests.push_back(RandomPromotionQuestData::OrderBoardParse(quest.AsObject())); });
  }
}

Ptr<JsonRequest<State>> SeaJourneysGetStateRequest() {
  return New<JsonRequest<State>>(GetState, JsonObject(), &ReadContract<State>);
}

Ptr<JsonRequest<RandomPromotionQuestData>> SeaJourneysGiveQuestRequest(int slotId, int stage, bool speedUp) {
  const JsonObject data{{"stage_id", stage}, {"quest_id", slotId}, {"slot_id", slotId}};
  return New<JsonRequest<RandomPromotionQuestData>>(
      GiveQuest, WithTrue(data, "speed_up", speedUp), [](const JsonObject& answer) {
        Log("debug: Get Sea Orderboard: Give Quest response {}", answer.ToJson());
        return RandomPromotionQuestData::OrderBoardParse(answer);
      });
}

RequestPtr SeaJourneysCompleteQuestRequest(int slotId) { return Call(CompleteQuest, {{"slot_id", slotId}}); }
RequestPtr SeaJourneysRemoveQuestRequest(int slotId) { return Call(RemoveQuest, {{"slot_id", slotId}}); }
RequestPtr SeaJourneysSkipQuestCooldownRequest(int slotId) {
  return Call(SpeedUpQuest, {{"slot_id", slotId}});
}

}  // namespace SeaJourneys

}  // namespace Ostrel::NetworkRequests
