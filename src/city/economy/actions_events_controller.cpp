/*
 * Counts the uses of each offer in two maps, total and today, and compares them with the limits in
 * the data base. The maps start from the server's counts and grow with Use. For a Renew the caller
 * keeps a copy of Uses from the moment of the server's counts and hands it back as then, so that
 * later uses are not lost.
 */
#include "city/economy/actions_events_controller.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/progress/actions_db.h"

namespace Ostrel {

using namespace platform;

namespace {

std::map<int, std::int64_t> BuildDictionary(const std::optional<JsonObject>& counts,
                                            std::string_view period) {
  std::map<int, std::int64_t> byId;
  // Missing counts or a missing period give an empty map.
  for (const auto& [id, count] : counts.value_or(JsonObject()).GetObject(period).value_or(JsonObject()))
    byId[JsonValue(id).ToInt()] = count.ToLong();
  return byId;
}

void AddSince(std::map<int, std::int64_t>& renewed, const std::map<int, std::int64_t>& now,
              const std::map<int, std::int64_t>& then) {
  for (const auto& [id, count] : now) {
    // With 7 now and 5 then, 2 are added to the server's count. Without the test for more than
    // zero, renewed[id] would create an entry of 0, and IsActionComplete, which only asks whether
    // the id is there, would take the offer as used.
    if (const std::int64_t since = count - FindOrEmpty(then, id); since > 0) renewed[id] += since;
  }
}

}  // namespace

ActionsEventsController::ActionsEventsController(const std::optional<JsonObject>& counts)
    : uses_{BuildDictionary(counts, "total"), BuildDictionary(counts, "today")} {}

void ActionsEventsController::Renew(const std::optional<JsonObject>& counts, const Counts& then) {
  Counts renewed{BuildDictionary(counts, "total"), BuildDictionary(counts, "today")};
  AddSince(renewed.total, uses_.total, then.total);
  AddSince(renewed.today, uses_.today, then.today);
  uses_ = std::move(renewed);
}

bool ActionsEventsController::CanUse(int id) const {
  const Ptr<ActionData> action = TheDataBase().GetActionData(id);
  // Strictly less: a limit of 1 allows the first use at count 0 and refuses the second. An unknown
  // action cannot be used.
  return action && FindOrEmpty(uses_.total, id) < action->LimitTotal &&
         FindOrEmpty(uses_.today, id) < action->LimitPerDay;
}

bool ActionsEventsController::CanUsePromotionTotal(const std::vector<int>& ids) const {
  // Each id is judged alone, so one listed twice needs room for only one use. An empty list
  // passes.
  return std::ranges::all_of(ids, [this](int id) { return CanUse(id); });
}

void ActionsEventsController::Use(int id) {
  ++uses_.total[id];
  ++uses_.today[id];
}

}  // namespace Ostrel
