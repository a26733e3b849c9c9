#include "local/city_answers/promotions/event_answers.h"
#include "local/city_answers/quests/quest_store.h"

// The quests that sit in the slots of promotions and of the harbour's order board.
namespace Vestra {

using namespace platform;

namespace {

int SlotOf(const JsonObject& question) { return question.GetNonNullInt("slot_id"); }

// --- Promotions. Each of their "quests_stages" is the recipe of that stage's quests.

std::string PromotionKey(const JsonObject& question) {
  return std::to_string(question.GetNonNullInt("promotion_id"));
}

QuestStore PromotionSlots(LocalCity& city, const JsonObject& question) {
  const JsonObject all = SectionOf(city.Section("promotions"), "promotion_quests");
  return {city, ListOf(SectionOf(all, PromotionKey(question)), "quests")};
}

KeptQuest PromotionQuest(LocalCity& city, const JsonObject& question) {
  return PromotionSlots(city, question).At(SlotOf(question));
}

JsonObject GivePromotionQuest(LocalCity& city, const JsonObject& question) {
  const JsonObject promotion =
      SectionOf(city.Section("promotions"), "available")[PromotionKey(question)].AsObject();
  const JsonObject recipe =
      promotion["quests_stages"].AsArray()[question.GetNonNullInt("stage_id")].AsObject();
  return {{"quest", PromotionSlots(city, question).Give(SlotOf(question), recipe)}};
}

JsonObject CompletePromotionQuest(LocalCity& city, const JsonObject& question) {
  const KeptQuest quest = PromotionQuest(city, question);
  quest.Complete();
  ScoreInEvent(city, ListedPromotion::Asked(city, question), ListOf(quest.Json, "awards"));
  return {};
}

// --- The harbour

QuestStore SeaSlots(LocalCity& city, const JsonObject&) { return {city, city.List("seaOrders")}; }

JsonObject GetSeaOrders(LocalCity& city, const JsonObject&) {
  const JsonObject board = ServerContent("sea_orders.json");
  return {{"quests", city.List("seaOrders")},
          {"slot_limits", board["slot_limits"]},
          {"award_items_to_show", board["award_items_to_show"]}};
}

JsonObject GiveSeaOrder(LocalCity& city, const JsonObject& question) {
  return SeaSlots(city, question)
      .Give(SlotOf(question), ServerContent("sea_orders.json")["order"].AsObject());
}

// --- Both

using SlotsOf = QuestStore (*)(LocalCity& city, const JsonObject& question);

template <SlotsOf slots>
JsonObject CompleteInSlot(LocalCity& city, const JsonObject& question) {
  slots(city, question).At(SlotOf(question)).Complete();
  return {};
}

template <SlotsOf slots>
JsonObject RemoveFromSlot(LocalCity& city, const JsonObject& question) {
  slots(city, question).At(SlotOf(question)).End("Deleted");
  return {};
}

template <SlotsOf slots>
JsonObject SpeedUpSlot(LocalCity& city, const JsonObject& question) {
  slots(city, question).SpeedUp(SlotOf(question));
  return {};
}

const CityAnswers slotAnswers{
    {"Promotion\\GiveQuest", GivePromotionQuest},
    {"Promotion\\CollectExercise", CollectTask<PromotionQuest>},
    {"Promotion\\UnitCostExercise", PriceTask<PromotionQuest>},
    {"Promotion\\SkipExercise", SkipTask<PromotionQuest>},
    {"Promotion\\CompleteQuest", CompletePromotionQuest},
    {"Promotion\\RemoveQuest", RemoveFromSlot<PromotionSlots>},
    {"Promotion\\SpeedUpQuest", SpeedUpSlot<PromotionSlots>},
    {"SeaJourneys\\GetState", GetSeaOrders},
    {"SeaJourneys\\GiveQuest", GiveSeaOrder},
    {"SeaJourneys\\CompleteQuest", CompleteInSlot<SeaSlots>},
    {"SeaJourneys\\RemoveQuest", RemoveFromSlot<SeaSlots>},
    {"SeaJourneys\\SpeedUpQuest", SpeedUpSlot<SeaSlots>},
};

}  // namespace
}  // namespace Vestra
