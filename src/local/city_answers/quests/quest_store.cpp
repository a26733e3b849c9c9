#include "local/city_answers/quests/quest_store.h"

#include <algorithm>

#include "local/city_answers/quests/quest_maker.h"
#include "local/city_answers/quests/skip_price.h"

namespace Vestra {

using namespace platform;

namespace {

std::string StateName(const JsonObject& questOrTask) {
  return SectionOf(questOrTask, "state").GetText("name");
}

SkippedTask AskedFor(const JsonObject& task) {
  auto type = Ostrel::ExerciseType::Unknown;
  FromName(task.GetText("type"), type);
  return {type,
          SectionOf(task, "parameters").GetInt("item_id", 0),
          task.GetNonNullInt("need"),
          {},
          UnitCostOf(task)};
}

}  // namespace

bool KeptQuest::IsOpen() const { return StateName(Json) == "Created"; }

bool KeptQuest::WasDropped() const { return StateName(Json) == "Deleted"; }

std::int64_t KeptQuest::EndedAt() const { return SectionOf(Json, "state").GetLong("time", 0); }

JsonObject KeptQuest::Task(int index) const {
  if (!IsOpen()) Raise("This quest has ended before");
  return ListOf(Json, "exercises")[index].AsObject();
}

void KeptQuest::HandIn(const JsonObject& task) const {
  if (StateName(task) == "Finished") return;
  SectionOf(task, "state").Set("name", "Finished");
  if (task.GetText("type") == "CollectItems")
    city_.Add("item", -task.GetNonNullInt("need"), SectionOf(task, "parameters").GetNonNullInt("item_id"));
}

void KeptQuest::Collect(int index, int count) const {
  const JsonObject task = Task(index);
  const int need = task.GetNonNullInt("need");
  task.Set("collected", std::clamp<std::int64_t>(task.GetLong("collected", 0) + count, 0, need));
  // What was produced waits until the player takes his award.
  if (task.GetInt("collected") == need && task.GetText("type") != "MakeProduction") HandIn(task);
}

void KeptQuest::SetUnitCost(int index, double cost) const {
  const JsonObject task = Task(index);
  task.Set("unit_cost", UnitCostToKeep(cost, AskedFor(task)));
}

void KeptQuest::Skip(int index, int cash, std::optional<int> booster) const {
  const JsonObject task = Task(index);
  if (booster) {
    PayWithPass(city_, *booster);
    return SectionOf(task, "state").Set("name", "Finished");
  }
  const int others = static_cast<int>(ListOf(Json, "exercises").Size()) - 1;
  city_.Add("cash", -PriceToSkip(cash, LeastPriceOfOne(city_, LeastPriceOf(city_, AskedFor(task)), others)));
  HandIn(task);
}

void KeptQuest::Complete() const {
  for (int i = 0; i < static_cast<int>(ListOf(Json, "exercises").Size()); ++i) HandIn(Task(i));
  End("Finished");
  city_.AddAwards(ListOf(Json, "awards"));
}

void KeptQuest::End(std::string_view state) const {
  if (!IsOpen()) Raise("This quest has ended before");
  Json.Set("state", JsonObject{{"name", state}, {"time", ServerSeconds()}});
}

// --- QuestStore

KeptQuest QuestStore::At(int slot) const {
  const auto quest = FindIn(quests_, slotKey_, slot);
  if (!quest) Raise("There is no quest with the {} {}", slotKey_, slot);
  return {city_, *quest};
}

JsonObject QuestStore::Give(int slot, const JsonObject& recipe) const {
  if (slot < 0) Raise("There is no slot {}", slot);
  if (FindIn(quests_, slotKey_, slot) && At(slot).IsOpen()) Raise("The slot {} holds a quest already", slot);
  const JsonObject quest = MakeQuest(city_, recipe, quests_);
  const JsonObject counter = city_.Section("madeQuests");
  counter.Set("last", counter.GetInt("last", 0) + 1);
  quest.Set("id", counter["last"]);
  quest.Set(slotKey_, slot);
  Forget(slot);
  quests_.Add(quest);
  // The game takes as many from the front as it has slots.
  std::ranges::sort(quests_, {}, [&](const JsonValue& one) { return one.AsObject().GetInt(slotKey_); });
  return quest;
}

void QuestStore::SpeedUp(int slot) const {
  const KeptQuest last = At(slot);
  if (last.IsOpen()) Raise("The slot {} does not rest", slot);
  const JsonObject timeouts = last.Json["timeouts"].AsObject();
  const bool wasDropped = last.WasDropped() && timeouts.Contains("remove");
  city_.Add("cash", -timeouts[wasDropped ? "remove" : "common"].AsObject().GetNonNullInt("skip_cost"));
  Forget(slot);
}

void QuestStore::Forget(int slot) const {
  for (std::size_t i = 0; i < quests_.Size(); ++i)
    if (quests_[i].AsObject().GetInt(slotKey_) == slot) return quests_.RemoveAt(i);
}

// --- Productions

void CountProduction(LocalCity& city, int entityId, int productionId) {
  for (const auto& [promotion, slots] : SectionOf(city.Section("promotions"), "promotion_quests")) {
    for (const JsonValue& saved : ListOf(slots.AsObject(), "quests")) {
      const KeptQuest quest(city, saved.AsObject());
      const JsonArray tasks = ListOf(quest.Json, "exercises");
      for (int i = 0; quest.IsOpen() && i < static_cast<int>(tasks.Size()); ++i) {
        const JsonObject asked = SectionOf(tasks[i].AsObject(), "parameters");
        if (asked.GetInt("entity_id") == entityId && asked.GetInt("production_id") == productionId)
          quest.Collect(i, 1);
      }
    }
  }
}

}  // namespace Vestra
