#include "local/city/city_clock.h"
#include "local/city_answers/quests/quest_maker.h"
#include "local/city_answers/quests/quest_store.h"

// The small quests that the citizens bring. The game says who brings them, and keeps to their limits.
namespace Vestra {

using namespace platform;

namespace {

constexpr std::int64_t secondsOfQuestDay = 86400;

JsonArray RegularList(LocalCity& city) { return ListOf(city.Section("regularQuests"), "quests"); }
QuestStore RegularQuests(LocalCity& city) { return {city, RegularList(city), "unique_id"}; }
KeptQuest RegularQuest(LocalCity& city, const JsonObject& question) {
  return RegularQuests(city).At(question.GetNonNullInt("unique_id"));
}

JsonObject CountersOfToday(LocalCity& city) {
  const JsonObject daily = SectionOf(city.Section("regularQuests"), "daily");
  if (ServerSeconds() >= daily.GetLong("beginning_next_day", 0)) {
    daily.Set("expires_quests", 0);
    daily.Set("beginning_next_day", StartOfDay(DayOf(ServerSeconds()) + 1));
  }
  return daily;
}

// A timed one that has ended is kept for the wait after it, which is never as long as a day.
void BringRegularQuestsUpToDate(LocalCity& city) {
  CountersOfToday(city);
  for (const JsonValue& saved : JsonArray::From(RegularList(city))) {
    const KeptQuest quest(city, saved.AsObject());
    KeepSavingsInReach(city, quest.Json);
    if (!quest.IsOpen() && quest.EndedAt() + secondsOfQuestDay < ServerSeconds())
      RegularQuests(city).Forget(quest.Json.GetNonNullInt("unique_id"));
  }
  city.HasChanged();
}

JsonObject GiveRegularQuest(LocalCity& city, const JsonObject& question) {
  const bool isTimed = question.GetBool("get_timed", false);
  const JsonObject recipe = ServerContent("regular_quests.json")[isTimed ? "timed" : "simple"].AsObject();
  if (const auto replaced = question.GetInt("unique_id_replace")) RegularQuests(city).Forget(*replaced);

  const JsonObject section = city.Section("regularQuests");
  section.Set("lastId", section.GetInt("lastId", 0) + 1);
  const JsonObject quest = RegularQuests(city).Give(section.GetNonNullInt("lastId"), recipe);
  quest.Set("id", recipe["id"]);
  quest.Set("character", question.GetNonEmptyString("character"));
  quest.Set("phrases_id", question.GetNonNullInt("phrases_id"));
  if (isTimed) {
    quest.Set("expires", ServerSeconds() + recipe.GetNonNullInt("seconds"));
    const JsonObject daily = CountersOfToday(city);
    daily.Set("expires_quests", daily.GetInt("expires_quests", 0) + 1);
  }
  return {{"quest", quest}};
}

JsonObject CompleteRegularQuest(LocalCity& city, const JsonObject& question) {
  const KeptQuest quest = RegularQuest(city, question);
  quest.Complete();
  if (!quest.Json.Contains("expires")) RegularQuests(city).Forget(question.GetNonNullInt("unique_id"));
  return {};
}

JsonObject FailRegularQuest(LocalCity& city, const JsonObject& question) {
  RegularQuest(city, question).End("Failed");
  return {};
}

const SessionSteps regularSteps{{"regular quests", BringRegularQuestsUpToDate}};

const CityAnswers regularAnswers{
    {"Regular\\GiveQuest", GiveRegularQuest},
    {"Regular\\CompleteQuest", CompleteRegularQuest},
    {"Regular\\FailQuest", FailRegularQuest},
    {"Regular\\CollectExercise", CollectTask<RegularQuest>},
    {"Regular\\UnitCostExercise", PriceTask<RegularQuest>},
    {"Regular\\SkipExercise", SkipTask<RegularQuest>},
};

}  // namespace
}  // namespace Vestra
