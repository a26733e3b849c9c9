/*
 * Keeps the player's quests in three lists of the city: "active" and "failed" hold entries with
 * the progress of each task, "complete" holds only ids. Each answer builds an AskedQuest, which
 * ties the id in the request to its row in the shipped table and moves the entry between the
 * lists. Tasks are found by their index, so the stored progress and the row must keep the same
 * order. Payments to skip tasks are worked out from that progress before the tasks are marked as
 * finished.
 */
#include <algorithm>

#include "city/config/configs_lib/producer.h"
#include "city/config/configs_lib/quest_tables.h"
#include "city/config/database/shipped_tables.h"
#include "local/city/city.h"
#include "local/city/city_tables.h"
#include "local/city_answers/quests/skip_price.h"

// Which quests the player has, and how far he is with them. Whether a task is done, the game says.
namespace Vestra {

using namespace platform;
using ConfigsLib::DbQuest;
using Ostrel::ExerciseType;

namespace {

// Only NotStarted and InProgress are stored with a quest. The other three arrive as requests and
// decide which list it goes to or leaves.
constexpr int NotStarted = 0, InProgress = 1, Finished = 2, Failed = 3, Dropped = 4;
constexpr int TaskInProgress = 1, TaskFinished = 2;

std::map<int, DbQuest> ReadQuestRows() {
  using Table = ConfigsLib::DbQuests;
  const std::string& text = Ostrel::ShippedTables().at(std::string(Table::Config.ConfigFileName));
  std::map<int, DbQuest> rows;
  for (DbQuest& row : ConfigsLib::Producer::DbByContent<Table>(text, ".xml").Quests) {
    // Quests without a list of tasks are left out, so the code below may use Exercises without
    // asking whether it is there.
    if (!row.Exercises) continue;
    // The game does not count these when it numbers the tasks.
    std::erase_if(*row.Exercises, [](const auto& task) { return task.Type == ExerciseType::Deprecated; });
    rows[row.Id] = row;
  }
  return rows;
}

// What the player gives away for a task; no type when it is nothing that this server keeps.
std::string_view AskedBy(const DbQuest::DbExercise& task) {
  // Asked first, so the switch only has to know the tasks that take something other than items.
  if (TakesItems(task.Type)) return "item";
  switch (task.Type) {
    using enum ExerciseType;
    case CollectMoney:
      return "money";
    case CollectGoods:
      return "material";
    default:
      return {};
  }
}

// The quest that a request names.
class AskedQuest {
 public:
  // An unknown quest raises here, so every method can count on row_. The reference stays good
  // because RowOf's map is never changed after it is read.
  AskedQuest(LocalCity& city, const JsonObject& question)
      : city_(city), id_(question.GetNonNullInt("quest_id")), row_(RowOf(id_)) {}

  // From the beginning, whatever it was before. One that waits still knows how far it had come when it
  // failed: for the rest of its tasks it can be bought back.
  void Begin(int state) const {
    // Taken from both lists first, so that a quest never stands in them twice. A failed one keeps
    // its progress only if it goes back to waiting; begun as InProgress, it starts with fresh
    // tasks.
    TakeFrom("active");
    const auto failed = TakeFrom("failed");
    if (failed && state == NotStarted) {
      failed->Set("state", state);
      return List("active").Add(*failed);
    }
    const JsonObject quest{{"id", id_}, {"state", state}, {"exercises", JsonArray()}};
    for (std::size_t i = 0; i < row_.Exercises->size(); ++i)
      ListOf(quest, "exercises").Add(JsonObject{{"state", TaskInProgress}, {"collected", 0}});
    // The time runs only once the quest is in progress. One with a Time of 3600 expires an hour
    // from now; one that waits has no "expires".
    if (state == InProgress && row_.Time > 0) quest.Add("expires", ServerSeconds() + row_.Time);
    List("active").Add(quest);
  }

  JsonObject Complete() const {
    // Keeps the awards from being paid twice.
    if (std::ranges::count(List("complete"), JsonValue(id_)))
      Raise("Quest {} has been completed before", id_);
    TakeFrom("active");
    TakeFrom("failed");
    AddId(List("complete"), id_);
    const JsonArray awards =
        CityTables::Drop(row_.AwardResources.value_or(std::vector<ConfigsLib::DbResource>()));
    city_.AddAwards(awards);
    return {{"awards", awards}};
  }

  // Its tasks stay: they make the price for which it can be bought back.
  void Fail() const {
    // Does nothing when the quest is not active. State and expiry are dropped; Begin sets the
    // state again if the quest returns.
    if (const auto quest = TakeFrom("active"))
      List("failed").Add(JsonObject{{"id", id_}, {"exercises", ListOf(*quest, "exercises")}});
  }

  // Gives back the entry it removed, so that the caller can move it to another list, or nothing
  // when the quest is not there.
  std::optional<JsonObject> TakeFrom(std::string_view name) const {
    const JsonArray list = List(name);
    for (std::size_t i = 0; i < list.Size(); ++i) {
      const JsonObject quest = list[i].AsObject();
      if (quest.GetInt("id") != id_) continue;
      list.RemoveAt(i);
      return quest;
    }
    return {};
  }

  // total is the whole sum so far, not an addition. For a task of 5, a total of 3 is only noted,
  // while 5 finishes it and, if the task takes its goods away, removes them from the city.
  void Collect(int index, int total) const {
    const DbQuest::DbExercise& task = row_.Exercises->at(index);
    const JsonObject progress = Progress(index);
    // A repeated request ends here, so the goods are not taken a second time.
    if (progress.GetInt("state") == TaskFinished) return;
    progress.Set("collected", total);
    if (total < task.Value.value_or(1)) return;
    progress.Set("state", TaskFinished);
    if (task.Remove && !AskedBy(task).empty()) city_.Add(AskedBy(task), -total, task.ItemId);
  }

  int LeastPrice(int index) const {
    const DbQuest::DbExercise& task = row_.Exercises->at(index);
    const JsonObject progress = Progress(index);
    return progress.GetInt("state") == TaskFinished ? 0 : LeastPriceOf(city_, AskedFor(task, progress));
  }
  std::size_t TaskCount() const { return row_.Exercises->size(); }
  // Finished tasks add 0, and the sum is raised to at least 1, so buying the end of a quest is
  // never free.
  int LeastPriceOfRest() const {
    int price = 0;
    for (int i = 0; i < std::ssize(*row_.Exercises); ++i) price += LeastPrice(i);
    return std::max(price, 1);
  }

  // The cost noted earlier goes into the reckoning too, since AskedFor reads it from the same
  // progress.
  void SetUnitCost(int index, double cost) const {
    const JsonObject progress = Progress(index);
    progress.Set("unit_cost", UnitCostToKeep(cost, AskedFor(row_.Exercises->at(index), progress)));
  }

  // Once paid for. Cash has bought the items that are missing, and those that the player has go with them.
  void Skip(int index, bool withPass = false) const {
    const DbQuest::DbExercise& task = row_.Exercises->at(index);
    if (!task.CanSkip.value_or(true)) Raise("Task {} of quest {} must be done", index, id_);
    Progress(index).Set("state", TaskFinished);
    if (withPass || AskedBy(task) != "item") return;
    // For a task of 10 items, a player with 4 loses those 4, and one with 12 loses 10 and keeps 2.
    // With a pass, nothing is taken.
    const int held = city_.Holds(task.ItemId);
    city_.Add("item", -std::min(held, task.Value.value_or(1)), task.ItemId);
  }

  // The game finds a task by its place in the list.
  JsonObject Progress(int index) const {
    // A failed quest is looked up as well, because its tasks set the price for buying it back.
    auto quest = FindIn(List("active"), "id", id_);
    if (!quest) quest = FindIn(List("failed"), "id", id_);
    if (!quest) Raise("Quest {} has not been begun", id_);
    const JsonArray tasks = ListOf(*quest, "exercises");
    // An entry with fewer tasks than the table is filled up with untouched ones: with 2 stored and
    // 3 in the table, one is added. The result is a handle, so what callers set on it is stored.
    while (tasks.Size() < row_.Exercises->size())
      tasks.Add(JsonObject{{"state", TaskInProgress}, {"collected", 0}});
    return tasks[index].AsObject();
  }

 private:
  static SkippedTask AskedFor(const DbQuest::DbExercise& task, const JsonObject& progress) {
    return {task.Type, task.ItemId, task.Value.value_or(1), task.Cash, UnitCostOf(progress)};
  }
  static const DbQuest& RowOf(int id) {
    // Read once, at the first request about a quest, and shared by all later ones.
    static const std::map<int, DbQuest> rows = ReadQuestRows();
    const auto found = rows.find(id);
    if (found == rows.end()) Raise("There is no quest {}", id);
    return found->second;
  }
  JsonArray List(std::string_view name) const { return ListOf(city_.Section("quests"), name); }

  LocalCity& city_;
  const int id_;
  const DbQuest& row_;
};

JsonObject GiveQuest(LocalCity& city, const JsonObject& question) {
  AskedQuest(city, question).Begin(question.GetBool("in_progress", false) ? InProgress : NotStarted);
  return {};
}

JsonObject CompleteQuest(LocalCity& city, const JsonObject& question) {
  const AskedQuest quest(city, question);
  // The price must be worked out before Complete, which takes the quest off the lists where its
  // progress is looked up. Without a "skip" nothing is charged.
  if (const auto price = question.GetInt("skip"))
    city.Add("cash", -PriceToSkip(*price, quest.LeastPriceOfRest()));
  return quest.Complete();
}

JsonObject FailQuest(LocalCity& city, const JsonObject& question) {
  AskedQuest(city, question).Fail();
  return {};
}

JsonObject SetQuestState(LocalCity& city, const JsonObject& question) {
  const int state = question.GetNonNullInt("state");
  const AskedQuest quest(city, question);
  if (state == Finished) return quest.Complete();
  if (state == Failed) quest.Fail();
  // A dropped quest leaves no trace, while a failed one keeps its tasks in "failed".
  if (state == Dropped) quest.TakeFrom("active");
  if (state == NotStarted || state == InProgress) quest.Begin(state);
  return {};
}

JsonObject CollectExercise(LocalCity& city, const JsonObject& question) {
  AskedQuest(city, question).Collect(question.GetNonNullInt("exercise_id"), question.GetNonNullInt("total"));
  return {};
}

JsonObject UnitCostExercise(LocalCity& city, const JsonObject& question) {
  AskedQuest(city, question)
      .SetUnitCost(question.GetNonNullInt("exercise_id"), question["unit_cost"].AsNumber());
  return {};
}

JsonObject SkipExercise(LocalCity& city, const JsonObject& question) {
  const AskedQuest quest(city, question);
  const int task = question.GetNonNullInt("exercise_id"), price = question.GetNonNullInt("skip_cash");
  const auto pass = question.GetInt("skip_booster_id");
  if (pass) {
    PayWithPass(city, *pass);
  } else {
    // LeastPrice has to be asked before Skip, since a finished task costs 0.
    city.Add("cash", -PriceToSkip(price, quest.LeastPrice(task)));
  }
  quest.Skip(task, pass.has_value());
  return {};
}

// One payment covers several tasks. All the least prices are added up before the first task is
// skipped, as skipping would bring them to 0.
JsonObject SkipQuest(LocalCity& city, const JsonObject& question) {
  const AskedQuest quest(city, question);
  const JsonArray tasks = question["exercise_ids"].AsArray(), prices = question["skip_cash"].AsArray();
  if (tasks.Size() > quest.TaskCount() || prices.Size() != tasks.Size())
    Raise("{} prices for {} of {} tasks", prices.Size(), tasks.Size(), quest.TaskCount());
  int asked = 0, least = 0;
  // Each price is held within 0 and dearestTask, so a negative one cannot lower the sum: -5 and 8
  // count as 0 and 8 if dearestTask is at least 8. With no more tasks than the quest has, the sum
  // stays bounded too.
  for (const JsonValue& price : prices) asked += std::clamp(price.ToInt(), 0, dearestTask);
  for (const JsonValue& task : tasks) least += quest.LeastPrice(task.ToInt());
  city.Add("cash", -PriceToSkip(asked, LeastPriceOfAll(city, least)));
  for (const JsonValue& task : tasks) quest.Skip(task.ToInt());
  return {};
}

const CityAnswers questAnswers{
    {"Quest\\GiveQuest", GiveQuest},
    {"Quest\\SetQuestState", SetQuestState},
    {"Quest\\CompleteQuest", CompleteQuest},
    {"Quest\\FailQuest", FailQuest},
    {"Quest\\CollectExercise", CollectExercise},
    {"Quest\\UnitCostExercise", UnitCostExercise},
    {"Quest\\SkipExercise", SkipExercise},
    {"Quest\\SkipQuest", SkipQuest},
};

}  // namespace
}  // namespace Vestra
