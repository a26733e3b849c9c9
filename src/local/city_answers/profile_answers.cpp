#include "city/config/configs_lib/item_tables.h"
#include "city/config/configs_lib/scene_tables.h"
#include "local/city/city.h"
#include "local/city/city_tables.h"
#include "local/city_answers/buildings/collect_items.h"
#include "local/city_answers/quests/bingo_answers.h"
#include "local/shipped_table.h"

// The player's own things: balances, items, settings, names.
namespace Vestra {

using namespace platform;

namespace {

// The last change of each run of the merge game. It sends one again when it was stopped before it had the
// answer, maybe from another device.
JsonObject KnownPurseChanges(const LocalCity& city) { return city.Section("mergeChanges"); }

bool IsNewPurseChange(const LocalCity& city, std::string_view run, int number) {
  constexpr std::size_t rememberedRuns = 200;
  const JsonObject known = KnownPurseChanges(city);
  if (number <= known.GetInt(run, 0)) return false;
  known.Set(run, number);
  while (known.Size() > rememberedRuns) known.Remove(std::string(known.begin()->key));
  return true;
}

// The change was made in the game already, which also knows what it may not go below.
JsonObject ChangeBalance(LocalCity& city, const JsonObject& question) {
  city.Add(question.GetText("type"), question.GetInt("count", 0), question.GetInt("itemId", 0));
  return {};
}

JsonObject ChangePurse(LocalCity& city, const JsonObject& question) {
  const std::string run = question.GetText("run");
  const bool isKnown = !run.empty() && !IsNewPurseChange(city, run, question.GetNonNullInt("number"));
  return isKnown ? JsonObject() : ChangeBalance(city, question);
}

JsonObject Cheat(LocalCity& city, const JsonObject& question) {
  if (question.GetText("type") == "bingo") MarkWholeBingoCard(city);
  return ChangeBalance(city, question);
}

// Some items are things for the map: they stand there from now on. One that finds no building to work on
// stays with the player.
JsonObject UseItem(LocalCity& city, const JsonObject& question) {
  const int itemId = question.GetNonNullInt("itemId");
  const JsonArray result = WorkOnBuildings(city, itemId, ListOf(question, "burning"),
                                           question.GetObject("bonuses").value_or(JsonObject()));
  if (result.IsEmpty() && WorksOnBuildings(itemId)) return {{"result", result}, {"isKept", true}};
  city.Add("item", -1, itemId);
  if (const auto* item = CityTables::ItemRow(itemId)) city.AddAwards(CityTables::Drop(item->BonusResources));
  if (question.Contains("sceneId")) {
    const JsonObject entity = JsonObject::Parse(question.ToJson());
    entity.Set("method", "Entity\\SaveEntity");
    entity.Set("stored", false);
    AnswerInCity(city, entity);
  }
  return {{"result", result}};
}

constexpr const char* asksToPay = "payConfirm";
constexpr const char* hasChosenToPay = "payConfirmIsChosen";

// Whoever has not decided otherwise is asked before his diamonds are spent.
void AskToPayUnlessChosen(LocalCity& city) {
  const JsonObject settings = city.Section("settings");
  if (!settings.GetBool(hasChosenToPay, false)) settings.Set(asksToPay, 1);
}

// All settings come together, whichever has been changed.
JsonObject SaveSettings(LocalCity& city, const JsonObject& question) {
  const JsonObject settings = city.Section("settings");
  if (question.GetBool(asksToPay, false) != (settings.GetInt(asksToPay, 0) != 0))
    settings.Set(hasChosenToPay, true);
  for (const char* name : {"music", "sound", asksToPay})
    settings.Set(name, question.GetBool(name, false) ? 1 : 0);
  settings.Set("quality", question.GetInt("quality", 0));
  return {};
}

// The game grants a cut scene's awards by itself, and only tells that it was seen.
void PayCutScene(LocalCity& city, std::string_view variable) {
  for (const ConfigsLib::DbScene& scene : ShippedTable<ConfigsLib::DbScenes>()) {
    if (scene.AwardResources && variable == Format("CutScene_{}", scene.Id))
      city.AddAwards(CityTables::Drop(*scene.AwardResources));
  }
}

JsonObject SetClientVar(LocalCity& city, const JsonObject& question) {
  const JsonObject variables = city.Section("clientVars");
  const JsonValue* value = question.Find("value");
  const std::string name = question.GetNonEmptyString("name");
  if (value && !value->IsNull()) {
    if (!variables.Contains(name)) PayCutScene(city, name);
    variables.Set(name, *value);
  } else {
    variables.Remove(name);
  }
  return {};
}

JsonObject SetCityName(LocalCity& city, const JsonObject& question) {
  city.Player().Set("city_name", question.GetNonEmptyString("name"));
  return {};
}

JsonObject SetUserName(LocalCity& city, const JsonObject& question) {
  city.Player().Set("name", question["name"].AsText());
  return {};
}

JsonObject SetUserAvatar(LocalCity& city, const JsonObject& question) {
  city.Player().Set("user_avatar", question.GetNonEmptyString("avatar"));
  return {};
}

JsonObject SetGreetingMessage(LocalCity& city, const JsonObject& question) {
  city.Profile().Set("greetingMessage", question.GetText("message"));
  return {};
}

JsonObject Ping(LocalCity&, const JsonObject&) { return {{"success", true}}; }

JsonObject GetProtectEnergyInfo(LocalCity& city, const JsonObject&) {
  city.FollowClock();
  return {{"protectEnergy", SectionOf(city.Player(), "protectEnergy")}};
}

const SessionSteps settingsSteps{{"settings", AskToPayUnlessChosen}};
const CityAnswers profileAnswers{
    {"Merge", ChangePurse},
    {"Cheat", Cheat},
    {"UseItem", UseItem},
    {"SaveSettings", SaveSettings},
    {"SetClientVar", SetClientVar},
    {"SetCityName", SetCityName},
    {"SetUserName", SetUserName},
    {"SetUserAvatar", SetUserAvatar},
    {"SetGreetingMessage", SetGreetingMessage},
    {"Ping", Ping},
    {"GetProtectEnergyInfo", GetProtectEnergyInfo},
};

// So that the game sees that numbers are noted here.
const SessionSteps profileSteps{{"purse", [](LocalCity& city) { KnownPurseChanges(city); }}};

}  // namespace
}  // namespace Vestra
