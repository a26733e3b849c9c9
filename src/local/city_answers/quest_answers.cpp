#include "local/city.h"
#include "local/city_tables.h"

// Which quests the player has, and how far he is with them. What a quest wants, the game knows.
namespace Vestra {

using namespace platform;

namespace {

constexpr int NotStarted = 0, InProgress = 1, Finished = 2, Failed = 3, Dropped = 4;
constexpr int TaskInProgress = 1, TaskFinished = 2;

JsonArray Quests(LocalCity& city, std::string_view list) { return ListOf(city.Section("quests"), list); }

JsonObject ActiveQuest(LocalCity& city, const JsonObject& question) {
  const int id = question.GetNonNullInt("quest_id");
  const JsonArray active = Quests(city, "active");
  if (const auto found = FindIn(active, "id", id)) return *found;
  const JsonObject quest{{"id", id}, {"state", NotStarted}, {"exercises", JsonArray()}};
  active.Add(quest);
  return quest;
}

void EndQuest(LocalCity& city, const JsonObject& question) {
  const int id = question.GetNonNullInt("quest_id");
  const JsonArray active = Quests(city, "active");
  for (std::size_t i = active.Size(); i-- > 0;) {
    if (active[i].AsObject().GetInt("id") == id) active.RemoveAt(i);
  }
}

JsonObject Task(LocalCity& city, const JsonObject& question, int id) {
  const JsonArray tasks = ListOf(ActiveQuest(city, question), "exercises");
  if (const auto found = FindIn(tasks, "id", id)) return *found;
  const JsonObject task{{"id", id}, {"state", TaskInProgress}, {"collected", 0}};
  tasks.Add(task);
  return task;
}

JsonObject GiveQuest(LocalCity& city, const JsonObject& question) {
  ActiveQuest(city, question).Set("state", question.GetBool("in_progress", false) ? InProgress : NotStarted);
  return {};
}

JsonObject CompleteQuest(LocalCity& city, const JsonObject& question) {
  EndQuest(city, question);
  const int quest = question.GetNonNullInt("quest_id");
  AddId(Quests(city, "complete"), quest);
  const JsonArray awards = CityTables::Drop(CityTables::QuestAwards(quest));
  city.AddAwards(awards);
  return {{"awards", awards}};
}

JsonObject FailQuest(LocalCity& city, const JsonObject& question) {
  EndQuest(city, question);
  Quests(city, "failed").Add(JsonObject{{"id", question.GetNonNullInt("quest_id")}});
  return {};
}

JsonObject SetQuestState(LocalCity& city, const JsonObject& question) {
  const int state = question.GetNonNullInt("state");
  if (state == Finished) return CompleteQuest(city, question);
  if (state == Failed) return FailQuest(city, question);
  if (state == Dropped) return EndQuest(city, question), JsonObject();
  ActiveQuest(city, question).Set("state", state);
  return {};
}

JsonObject CollectExercise(LocalCity& city, const JsonObject& question) {
  Task(city, question, question.GetNonNullInt("exercise_id"))
      .Set("collected", question.GetNonNullInt("total"));
  return {};
}

JsonObject SkipExercise(LocalCity& city, const JsonObject& question) {
  Task(city, question, question.GetNonNullInt("exercise_id")).Set("state", TaskFinished);
  return {};
}

JsonObject SkipQuest(LocalCity& city, const JsonObject& question) {
  for (const JsonValue& id : ListOf(question, "exercise_ids"))
    Task(city, question, id.ToInt()).Set("state", TaskFinished);
  return {};
}

JsonObject GetBingo(LocalCity& city, const JsonObject&) { return city.Section("bingo"); }

const CityAnswers answers{
    {"Quest\\GiveQuest", GiveQuest},
    {"Quest\\SetQuestState", SetQuestState},
    {"Quest\\CompleteQuest", CompleteQuest},
    {"Quest\\FailQuest", FailQuest},
    {"Quest\\CollectExercise", CollectExercise},
    {"Quest\\SkipExercise", SkipExercise},
    {"Quest\\SkipQuest", SkipQuest},
    {"Bingo\\GetBingo", GetBingo},
};

}  // namespace
}  // namespace Vestra
