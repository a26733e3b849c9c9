/*
 * Turns the JSON descriptions of a promotion's triggers into objects that listen to the game.
 * ParseTrigger finds the type in a table, and the maker there passes the event to a constructor
 * that reads its fields. Watch then subscribes to a manager and, in some kinds, also tests the
 * present state, since what already holds raises no event. Handlers either call Trigger on a match
 * or give Evaluate the outcome of a test; the counting kinds keep their numbers in the ClientVars
 * they were given.
 */
#include "city/promotions/triggers/configured_triggers.h"

#include "city/economy/client_vars.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/entities/obstacle_entity.h"
#include "city/net/requests/wire_values.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/promotions/triggers/triggers.h"
#include "city/quests/quest_manager.h"
#include "core/time/time_manager.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

// Strict bounds become inclusive ones by a step of one: "> 3" gives Least 4 and "<= 9" gives Most
// 9, so 4 to 9 pass. No range at all leaves both defaults.
TriggerRange TriggerRange::Read(const std::optional<JsonObject>& range) {
  TriggerRange read;
  if (!range) return read;
  if (const auto from = range->GetObject("from")) {
    // Held in 64 bits, so that adding one to the largest int does not overflow; such a range then
    // simply contains no int.
    const std::int64_t value = (*from)["value"].ToLong();
    if (from->GetText("compare") == ">") read.Least = value + 1;
    if (from->GetText("compare") == ">=") read.Least = value;
  }
  if (const auto to = range->GetObject("to")) {
    const std::int64_t value = (*to)["value"].ToLong();
    if (to->GetText("compare") == "<") read.Most = value - 1;
    if (to->GetText("compare") == "<=") read.Most = value;
  }
  return read;
}

namespace {

using NetworkRequests::IntsOf;

int MayorsLevel() { return TheProfile().Level->Value.Get(); }
bool IsAmong(const std::vector<int>& numbers, int number) { return std::ranges::count(numbers, number) > 0; }

// --- The level

class InitializeTrigger final : public ITrigger {
 public:
  explicit InitializeTrigger(const JsonObject& event)
      : needTracking(event.GetBool("needTracking", false)),
        level(TriggerRange::Read(event["level"].AsObject())) {}

 private:
  void Watch() override {
    // Without needTracking the level is tested just once, when the watch begins.
    if (needTracking) TheProfile().Level->OnLevelChanged.Add(this, &InitializeTrigger::Check);
    Check();
  }
  void Check() { Evaluate(level.Contains(MayorsLevel())); }

  const bool needTracking;
  const TriggerRange level;
};

class LevelUpTrigger final : public ITrigger {
 public:
  explicit LevelUpTrigger(const JsonObject& event) : levels(IntsOf(event, "levels")) {}

 private:
  // Waits for a change of level: a player who already stands at a listed level when the watch
  // begins does not set it off.
  void Watch() override {
    TheProfile().Level->OnLevelChanged.Add(this, [this](int level) {
      if (IsAmong(levels, level)) Trigger();
    });
  }
  const std::vector<int> levels;
};

class LevelUpRangeTrigger final : public ITrigger {
 public:
  explicit LevelUpRangeTrigger(const JsonObject& event)
      : level(TriggerRange::Read(event["level"].AsObject())) {}

 private:
  void Watch() override {
    // Also waits for the first change, but reports a level outside the range to Evaluate too,
    // where LevelUpTrigger stays silent.
    TheProfile().Level->OnLevelChanged.Add(this, [this] { Evaluate(level.Contains(MayorsLevel())); });
  }
  const TriggerRange level;
};

// --- The player and his city

class CountriesTrigger final : public ITrigger {
 public:
  explicit CountriesTrigger(const JsonObject& event)
      : countries(event["countries"].AsArray()), blacklist(event.GetBool("blacklist", false)) {}

 private:
  void Watch() override {
    const bool isListed = std::ranges::count(countries, JsonValue(ProfileController::GetCountry())) > 0;
    // Passes when the country is listed and the list is a whitelist, or unlisted and it is a
    // blacklist. An empty list therefore lets no country pass, or every one if blacklist is set.
    Evaluate(isListed != blacklist);
  }
  const JsonArray countries;
  const bool blacklist;
};

class CurrencyCountTrigger final : public ITrigger {
 public:
  explicit CurrencyCountTrigger(const JsonObject& event)
      : currencyType(CurrencyNamed(event.GetText("currencyType"))),
        currency(TriggerRange::Read(event["currency"].AsObject())) {}

 private:
  // Any other name, unknown ones included, means money.
  static AwardType CurrencyNamed(std::string_view name) {
    if (name == "cash") return AwardType::cash;
    return name == "material" ? AwardType::material : AwardType::money;
  }
  void Watch() override {
    TheCurrencies().OnCurrencyCountChanged.Add(this, [this](AwardType type, int count) {
      // The event comes for other currencies as well, and their counts must not be held against
      // this range.
      if (type == currencyType) Evaluate(currency.Contains(count));
    });
    // The balance may lie in the range already, with no change to tell of it.
    Evaluate(currency.Contains(TheProfile().GetCurrencyCount(currencyType)));
  }
  const AwardType currencyType;
  const TriggerRange currency;
};

class EntityUnlockedTrigger final : public ITrigger {
 public:
  explicit EntityUnlockedTrigger(const JsonObject& event) : entityId(event["entityId"].ToInt()) {}

 private:
  void Watch() override {
    // Only the event is followed, so an entity unlocked before the watch began goes unnoticed.
    OwnCity().OnEntityUnlocked.Add(this, [this](int id) {
      if (id == entityId) Trigger();
    });
  }
  const int entityId;
};

class TutorStepEndTrigger final : public ITrigger {
 public:
  explicit TutorStepEndTrigger(const JsonObject& event) : tutorStep(event["tutorStep"].ToInt()) {}

 private:
  void Watch() override {
    TheEvents().OnTutorStepEnd.Add(this, [this](TrackCode code) {
      if (static_cast<int>(code) == tutorStep) Trigger();
    });
  }
  const int tutorStep;
};

class QuestStatusTrigger final : public ITrigger {
 public:
  explicit QuestStatusTrigger(const JsonObject& event)
      : quests(IntsOf(event, "quests")), status(event.GetText("status")) {}

 private:
  void Watch() override {
    // A status that matches none of the three watches nothing, and the trigger stays silent.
    if (status == "active") WatchFor(&QuestManager::OnQuestStarted, &QuestManager::IsQuestActive);
    if (status == "completed") WatchFor(&QuestManager::OnQuestFinished, &QuestManager::IsQuestFinished);
    if (status == "failed") WatchFor(&QuestManager::OnQuestFailed, &QuestManager::IsQuestFailed);
  }
  // Takes the event that tells of a change and the query that tells whether it has already
  // happened. Both are needed, as a quest may have got there before the watch began; one quest of
  // the list is enough.
  void WatchFor(Event<int> QuestManager::* change, bool (QuestManager::*isSo)(int) const) {
    QuestManager& manager = TheQuests();
    (manager.*change).Add(this, [this](int id) {
      if (IsAmong(quests, id)) Trigger();
    });
    if (std::ranges::any_of(quests, [&](int id) { return (manager.*isSo)(id); })) Trigger();
  }
  const std::vector<int> quests;
  const std::string status;
};

// --- Deeds that are counted

class CountingTrigger : public ITrigger {
 public:
  // The count is optional, unlike the ranges other kinds read with AsObject: without it any number
  // passes.
  CountingTrigger(const JsonObject& event, ClientVars& vars)
      : vars(vars), count(TriggerRange::Read(event.GetObject("count"))) {}

 protected:
  // The new number is stored before it is tested, so it is already in place for whatever Evaluate
  // sets off. From 2, it saves 3 and tests 3.
  void CountUp(std::string_view counter, int from) {
    vars->SaveVar(counter, from + 1);
    Evaluate(count.Contains(from + 1));
  }
  void CountUp(std::string_view counter) { CountUp(counter, vars->GetInt(counter)); }

  const Ptr<ClientVars> vars;
  const TriggerRange count;
};

class BuyExpansionTriggle final : public CountingTrigger {
 public:
  using CountingTrigger::CountingTrigger;

 private:
  void Watch() override {
    TheExpansions().OnExpansionUnlocked.Add(this, [this] { CountUp("Area_Buy_Times"); });
  }
};

class CleanBlockTriggle final : public CountingTrigger {
 public:
  using CountingTrigger::CountingTrigger;

 private:
  void Watch() override { OwnCity().OnEntityRemoved.Add(this, &CleanBlockTriggle::Triggle); }

  // Only what has cost more than energy counts.
  void Triggle(Entity& entity) {
    const auto* obstacle = entity.As<ObstacleEntity>();
    // Removing another kind of entity answers false and leaves the counter as it was.
    if (!obstacle) return Evaluate(false);
    const auto isEnergy = [](const Ptr<Resource>& part) { return part->Type == AwardType::energy; };
    // An empty price ends here too. The counter is not touched and 0 is tested in its place, so a
    // range that includes 0 passes. A price of energy and money goes on to be counted.
    if (std::ranges::all_of(obstacle->DestroyPrice(), isEnergy)) return Evaluate(count.Contains(0));
    CountUp("Block_Clean_Times");
  }
};

// Counts how often the player has left the bank today without buying.
class BankExitTriggle final : public CountingTrigger {
 public:
  using CountingTrigger::CountingTrigger;

 private:
  static constexpr std::string_view EXIT_CURRENT_DAY = "Bank_Exit_CurrentDay", EXIT_TIMES = "Bank_Exit_times";

  void Watch() override { BankWindow::bankClose().Add(this, &BankExitTriggle::Triggle); }

  void Triggle(bool hasBought) {
    // A purchase answers false but resets neither the day nor the count.
    if (hasBought) return Evaluate(false);
    const std::string today = Analytics::GetTodayString();
    // A stored day implies at least one exit, hence the default of 1 if the count is missing. The
    // first exit of a day saves 1, the second 2.
    if (vars->GetText(EXIT_CURRENT_DAY) == today) return CountUp(EXIT_TIMES, vars->GetInt(EXIT_TIMES, 1));
    // A new day starts from 0, so after four exits yesterday the first one today counts as 1.
    vars->SaveVar(EXIT_CURRENT_DAY, today);
    CountUp(EXIT_TIMES, 0);
  }
};

// --- A second chance after another promotion has failed

class FailedAfterTriggle final : public ITrigger {
 public:
  explicit FailedAfterTriggle(const JsonObject& event)
      : promotionId(event["promotion"].ToInt()), deltaTime(TimeSpan::Seconds(event["deltaTime"].ToInt())) {}

 private:
  void Watch() override {
    ThePromotions().OnPromotionStatusChanged.Add(this, &FailedAfterTriggle::Check);
    Check();
  }
  // Runs when the watch begins and at each status change of any promotion, until the awaited one
  // is found to have failed.
  void Check() {
    Triggered = false;
    const auto failedAt = ThePromotions().GetFailedPromotionTimestamp(promotionId);
    if (!failedAt) return;
    // Once the failure is known only the clock matters, so the listening ends before the timer is
    // set.
    StopTracking();
    // Counted from the failure, not from this check, and kept once worked out. A failure at server
    // second 1000 with a deltaTime of 600 is due at 1600, put on the client's clock; a time
    // already past is handed on as it is.
    if (!dueTime) dueTime = Vestra::TheTime().ServerTimestampToClientTime(*failedAt) + deltaTime;
    TriggerAt(*dueTime);
  }
  const int promotionId;
  const TimeSpan deltaTime;
  std::optional<DateTime> dueTime;
};

class FailedAfterByLevelTrigger final : public ITrigger {
 public:
  explicit FailedAfterByLevelTrigger(const JsonObject& event)
      : promotionId(event["promotion"].ToInt()),
        levelsGained(TriggerRange::Read(event["level"].AsObject())) {}

 private:
  void Watch() override {
    // The failure and the rise in level are both needed and either may come last, so both events
    // lead to the same test.
    ThePromotions().OnPromotionStatusChanged.Add(this, &FailedAfterByLevelTrigger::Compare);
    TheProfile().Level->OnLevelChanged.Add(this, &FailedAfterByLevelTrigger::Compare);
    Compare();
  }
  void Compare() {
    const auto failure = ThePromotions().GetFailedPromotionLog(promotionId);
    // A failure without a log answers false, as there is no level to count from. Failed at level
    // 12 and now at 15, the player has gained 3, and that is what the range is asked about.
    Evaluate(ThePromotions().IsPromotionFailed(promotionId) && failure &&
             levelsGained.Contains(MayorsLevel() - failure->Level));
  }
  const int promotionId;
  const TriggerRange levelsGained;
};

// --- By their names

template <class Kind>
Ptr<ITrigger> MakeTrigger(const JsonObject& event, ClientVars& vars) {
  // Gives all kinds the same signature, so that the table can hold plain function pointers; only
  // the counting kinds take the variables.
  if constexpr (std::derived_from<Kind, CountingTrigger>) {
    return New<Kind>(event, vars);
  } else {
    return New<Kind>(event);
  }
}

Ptr<ITrigger> MakeStatusTrigger(const JsonObject& event, ClientVars&) {
  PromotionStatus status;
  // Raises on an unknown name before the status, which has no initial value, can be used.
  if (!FromName(event["status"].AsText(), status))
    Raise("{} is no status of a promotion", event["status"].ToJson());
  return New<PromotionStatusTrigger>(IntsOf(event, "promotions"), status);
}

// Names must match "type" exactly, case included. A new kind needs a row here, or ParseTrigger
// gives none for it.
constexpr std::pair<std::string_view, Ptr<ITrigger> (*)(const JsonObject&, ClientVars&)> triggerKinds[] = {
    {"EntityUnlocked", MakeTrigger<EntityUnlockedTrigger>},
    {"CleanBlock", MakeTrigger<CleanBlockTriggle>},
    {"Countries", MakeTrigger<CountriesTrigger>},
    {"QuestStatus", MakeTrigger<QuestStatusTrigger>},
    {"FailedAfter", MakeTrigger<FailedAfterTriggle>},
    {"TutorStepEnd", MakeTrigger<TutorStepEndTrigger>},
    {"BuyExpansion", MakeTrigger<BuyExpansionTriggle>},
    {"CurrencyCount", MakeTrigger<CurrencyCountTrigger>},
    {"Initialize", MakeTrigger<InitializeTrigger>},
    {"BankExit", MakeTrigger<BankExitTriggle>},
    {"LevelUp", MakeTrigger<LevelUpTrigger>},
    {"LevelUpRange", MakeTrigger<LevelUpRangeTrigger>},
    {"FailedAfterByLevel", MakeTrigger<FailedAfterByLevelTrigger>},
    {"PromotionStatus", MakeStatusTrigger},
};

}  // namespace

Ptr<ITrigger> ParseTrigger(const JsonObject& description, ClientVars& vars) {
  const std::string type = description.GetText("type");
  for (const auto& [name, make] : triggerKinds) {
    // The event is read only after the name has matched, so an unknown type without an event gives
    // none instead of raising.
    if (name == type) return make(description["event"].AsObject(), vars);
  }
  return {};
}

}  // namespace Ostrel
