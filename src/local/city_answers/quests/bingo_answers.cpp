#include "local/city_answers/quests/bingo_answers.h"

#include <algorithm>

#include "city/config/prices/speed_up_cost_db.h"
#include "city/quests/bingo/bingo_table.h"
#include "local/city_answers/quests/quest_store.h"
#include "local/shipped_table.h"
#include "platform/object/random.h"

// The player's bingo card, its three quests, and the numbers that they draw.
namespace Vestra {

using namespace platform;
using Ostrel::BingoLetters;
using Ostrel::BingoTable;

namespace {

constexpr int bingoSlots = 3;

JsonObject BingoRules() { return ServerContent("bingo.json"); }
int BingoSetting(std::string_view name) { return BingoRules()["settings"].AsObject().GetNonNullInt(name); }

JsonArray BingoQuestList(LocalCity& city) { return ListOf(city.Section("bingo"), "quests"); }
QuestStore BingoQuests(LocalCity& city) { return {city, BingoQuestList(city), "id"}; }
KeptQuest BingoQuestOf(LocalCity& city, const JsonObject& question) {
  return BingoQuests(city).At(question.GetNonNullInt("quest_id"));
}

// Its marks, by letter and number, from the top.
JsonObject MarksOfCard(LocalCity& city) {
  const auto card = city.Section("bingo").GetObject("card");
  if (!card) Raise("The player has no bingo card");
  return (*card)["data"].AsObject();
}

// Until when a slot waits after its last quest; none while that runs.
std::optional<std::int64_t> WaitOfSlot(LocalCity& city, int slot) {
  if (!FindIn(BingoQuestList(city), "id", slot)) return {};
  const KeptQuest last = BingoQuests(city).At(slot);
  if (last.IsOpen()) return {};
  return last.EndedAt() + BingoSetting(last.WasDropped() ? "DELETE_QUEST_TIMEOUT" : "FINISH_QUEST_TIMEOUT");
}

// The player saw his price a moment ago, when there was more to wait.
void ChargeForNotWaiting(LocalCity& city, std::int64_t until, const JsonObject& question) {
  const auto left = TimeSpan::Seconds(static_cast<double>(until - ServerSeconds()));
  const int least =
      ShippedHandler<Ostrel::SpeedUpCostDB>()->GetSpeedUpCost(left, Ostrel::SpeedUpCostType::bingo);
  city.Add("cash", -std::max(question.GetInt("cash", 0), least));
}

JsonObject GetBingo(LocalCity& city, const JsonObject&) {
  const JsonObject kept = city.Section("bingo"), rules = BingoRules();
  const JsonArray waits;
  for (int slot = 0; slot < bingoSlots; ++slot) waits.Add(WaitOfSlot(city, slot));
  const std::int64_t nextCard = kept.GetLong("nextCard", 0);
  const JsonObject timeouts{{"quests", waits},
                            {"card", nextCard > ServerSeconds() ? JsonValue(nextCard) : JsonValue()}};
  const JsonObject answer{{"settings", rules["settings"]},
                          {"awards", rules["awards"]},
                          {"questAwards", rules["quest"].AsObject()["awards"]},
                          {"timeouts", timeouts},
                          {"quests", BingoQuestList(city)}};
  if (const auto card = kept.GetObject("card")) answer.Add("card", *card);
  return answer;
}

// --- The card

JsonObject GiveCard(LocalCity& city, const JsonObject& question) {
  const JsonObject kept = city.Section("bingo"), marks;
  if (city.Player().GetInt("level", 1) < BingoSetting("UNLOCK_LEVEL")) Raise("The bingo is not open yet");
  if (kept.Contains("card")) Raise("The player has a bingo card already");
  for (const auto& [letter, numbers] : question["card"].AsObject()) {
    for (const JsonValue& number : numbers.AsArray())
      SectionOf(marks, letter).Add(std::to_string(number.ToInt()), false);
  }
  if (New<BingoTable>(marks)->CheckIsBingo()) Raise("A new bingo card cannot have won");
  kept.Set("card", JsonObject{{"data", marks}});
  return {{"card", kept["card"]}};
}

// All that is sure, and one of the rest.
JsonArray DrawCardAwards() {
  const JsonArray possible = BingoRules()["awards"].AsArray(), won;
  std::vector<JsonObject> prizes;
  for (const JsonValue& entry : possible) {
    const JsonObject award = entry.AsObject(), range = award["count"].AsObject();
    award.Set("count", RandomInt(range.GetNonNullInt("from"), range.GetNonNullInt("to") + 1));
    if (award.Remove("prize")) {
      prizes.push_back(award);
    } else {
      won.Add(award);
    }
  }
  if (!prizes.empty()) won.Add(prizes[RandomInt(0, static_cast<int>(prizes.size()))]);
  return won;
}

JsonObject CompleteCard(LocalCity& city, const JsonObject&) {
  if (!New<BingoTable>(MarksOfCard(city))->CheckIsBingo()) Raise("The bingo card has no full line");
  const JsonObject kept = city.Section("bingo");
  kept.Clear();
  kept.Set("nextCard", ServerSeconds() + BingoSetting("FINISH_CARD_TIMEOUT"));
  return city.Give(DrawCardAwards());
}

JsonObject SpeedUpCard(LocalCity& city, const JsonObject& question) {
  ChargeForNotWaiting(city, city.Section("bingo").GetLong("nextCard", 0), question);
  city.Section("bingo").Remove("nextCard");
  return {};
}

// --- Its quests

JsonObject GiveBingoQuest(LocalCity& city, const JsonObject& question) {
  const int slot = question.GetNonNullInt("quest_id");
  if (slot >= bingoSlots) Raise("The bingo has no slot {}", slot);
  MarksOfCard(city);
  if (question.GetBool("speed_up", false))
    ChargeForNotWaiting(city, WaitOfSlot(city, slot).value_or(0), question);
  const JsonObject quest = BingoQuests(city).Give(slot, BingoRules()["quest"].AsObject());
  quest.Set("category", NameOf(BingoLetters[RandomInt(0, static_cast<int>(std::size(BingoLetters)))]));
  return {{"quest", quest}};
}

// When two quests were on their way for the last cell of a column, the second draws a marked one.
JsonObject CompleteBingoQuest(LocalCity& city, const JsonObject& question) {
  const KeptQuest quest = BingoQuestOf(city, question);
  const JsonObject column = MarksOfCard(city)[quest.Json.GetText("category")].AsObject();
  quest.Complete();
  std::vector<std::string> free;
  for (const auto& [number, isMarked] : column)
    if (number != "0" && !isMarked.AsBool()) free.push_back(number);
  const std::string drawn =
      free.empty() ? column.begin()->key : free[RandomInt(0, static_cast<int>(free.size()))];
  column.Set(drawn, true);
  return {{"number", JsonValue(drawn).ToInt()}};
}

JsonObject SkipBingoQuest(LocalCity& city, const JsonObject& question) {
  BingoQuestOf(city, question)
      .Skip(0, question.GetNonNullInt("skip_cash"), question.GetInt("skip_booster_id"));
  return CompleteBingoQuest(city, question);
}

JsonObject RemoveBingoQuest(LocalCity& city, const JsonObject& question) {
  BingoQuestOf(city, question).End("Deleted");
  return {};
}

const CityAnswers bingoAnswers{
    {"Bingo\\GetBingo", GetBingo},
    {"Bingo\\GiveCard", GiveCard},
    {"Bingo\\CompleteCard", CompleteCard},
    {"Bingo\\SpeedUpCard", SpeedUpCard},
    {"Bingo\\GiveQuest", GiveBingoQuest},
    {"Bingo\\CompleteQuest", CompleteBingoQuest},
    {"Bingo\\SkipQuest", SkipBingoQuest},
    {"Bingo\\RemoveQuest", RemoveBingoQuest},
    {"Bingo\\CollectExercise", CollectTask<BingoQuestOf>},
    {"Bingo\\UnitCostExercise", PriceTask<BingoQuestOf>},
};

}  // namespace

void MarkWholeBingoCard(LocalCity& city) {
  for (const auto& [letter, column] : MarksOfCard(city))
    for (auto& [number, isMarked] : column.AsObject()) isMarked = true;
}

}  // namespace Vestra
