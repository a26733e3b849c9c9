#pragma once

#include "local/city/city.h"

namespace Vestra {

// A quest that the server has made up. What is done to one that has ended raises.
class KeptQuest {
 public:
  KeptQuest(LocalCity& city, platform::JsonObject quest) : Json(quest), city_(city) {}

  const platform::JsonObject Json;

  bool IsOpen() const;
  bool WasDropped() const;
  std::int64_t EndedAt() const;

  // A task that reaches its need is done, and what it asks to be handed in is taken.
  void Collect(int task, int count) const;
  void SetUnitCost(int task, double cost) const;
  // Cash buys the items that are missing, and those that the player has go with them.
  void Skip(int task, int cash, std::optional<int> booster) const;
  // Takes what is still to be handed in, and pays the awards.
  void Complete() const;
  void End(std::string_view state) const;

 private:
  platform::JsonObject Task(int index) const;
  void HandIn(const platform::JsonObject& task) const;

  LocalCity& city_;
};

// The answers about single tasks read alike for all kinds of quests.
using QuestOfQuestion = KeptQuest (*)(LocalCity& city, const platform::JsonObject& question);

template <QuestOfQuestion quest>
platform::JsonObject CollectTask(LocalCity& city, const platform::JsonObject& question) {
  quest(city, question).Collect(question.GetNonNullInt("exercise_id"), question.GetNonNullInt("collect"));
  return {};
}

template <QuestOfQuestion quest>
platform::JsonObject PriceTask(LocalCity& city, const platform::JsonObject& question) {
  quest(city, question).SetUnitCost(question.GetNonNullInt("exercise_id"), question["unit_cost"].AsNumber());
  return {};
}

template <QuestOfQuestion quest>
platform::JsonObject SkipTask(LocalCity& city, const platform::JsonObject& question) {
  quest(city, question)
      .Skip(question.GetNonNullInt("exercise_id"), question.GetNonNullInt("skip_cash"),
            question.GetInt("skip_booster_id"));
  return {};
}

// The quests of one row of slots, one for each. One that has ended stays for the rest of its slot.
class QuestStore {
 public:
  QuestStore(LocalCity& city, platform::JsonArray quests, std::string_view slotKey = "slot_id")
      : city_(city), quests_(quests), slotKey_(slotKey) {}

  KeptQuest At(int slot) const;  // an empty slot raises
  // Makes one up, by a recipe of quest_maker.h. A slot that holds an open one raises.
  platform::JsonObject Give(int slot, const platform::JsonObject& recipe) const;
  void SpeedUp(int slot) const;  // for the price that its last quest names
  void Forget(int slot) const;

 private:
  LocalCity& city_;
  const platform::JsonArray quests_;
  const std::string_view slotKey_;
};

// Something that a building has made was taken out of it. The game tells this of no promotion's task.
void CountProduction(LocalCity& city, int entityId, int productionId);

}  // namespace Vestra
