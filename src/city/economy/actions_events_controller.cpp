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
  for (const auto& [id, count] : counts.value_or(JsonObject()).GetObject(period).value_or(JsonObject()))
    byId[JsonValue(id).ToInt()] = count.ToLong();
  return byId;
}

}  // namespace

ActionsEventsController::ActionsEventsController(const std::optional<JsonObject>& counts)
    : totals(BuildDictionary(counts, "total")), todays(BuildDictionary(counts, "today")) {}

bool ActionsEventsController::CanUse(int id) const {
  const Ptr<ActionData> action = DataBaseController::Instance->GetActionData(id);
  return action && FindOrEmpty(totals, id) < action->LimitTotal &&
         FindOrEmpty(todays, id) < action->LimitPerDay;
}

bool ActionsEventsController::CanUsePromotionTotal(const std::vector<int>& ids) const {
  return std::ranges::all_of(ids, [this](int id) { return CanUse(id); });
}

void ActionsEventsController::Use(int id) {
  ++totals[id];
  ++todays[id];
}

}  // namespace Ostrel
