#include "city/net/requests/statistics_requests.h"

#include "city/profile/profile_controller.h"
#include "core/behaviours/game_load.h"
#include "telemetry/city/analytics.h"

namespace Ostrel::NetworkRequests {

using namespace platform;
using Statistics = NetworkRequestStatistics;

RequestPtr MobileSessionRequest(DateTime openTime, DateTime closeTime) {
  const auto& times = Vestra::GameLoad::Instance->TimeManager;
  return Call(Statistics::MobileSession, {{"open", times->ClientTimeToServerTimestampSec(openTime)},
                                          {"close", times->ClientTimeToServerTimestampSec(closeTime)},
                                          {"device_type", BaseRequest::GetDeviceType()}});
}

RequestPtr LogProcessPaymentRequest(std::string_view product_id, int step_id, std::string_view result) {
  return Call(Statistics::LogProcessPayment, {{"product_id", product_id},
                                              {"step_id", step_id},
                                              {"device_type", BaseRequest::GetDeviceType()},
                                              {"result", result}});
}

namespace {

void TellAnalytics(const CashSpent& spent, int level) {
  const auto text = [](int number) { return std::to_string(number); };
  Analytics::Instance->TrackCash(
      spent.Cash, NameOf(spent.Type),
      {{"promotion_id", text(spent.PromotionId)},
       {"quest_id", text(spent.QuestId)},
       {"exercise_id", text(spent.ExerciseIndex)},
       {"cash_spend_type", std::string(NameOf(spent.Type))},
       {"item_id", text(spent.ItemId)},
       {"building_id", text(spent.EntityId)},
       {"booster_id", text(spent.BoosterId.value_or(0))},
       {"level", text(level)},
       {"duplicates", text(spent.IsDuplicate ? 1 : 0)},
       {"type_quest", spent.QuestType ? ToText(*spent.QuestType) : std::string("null")}});
}

}  // namespace

RequestPtr QuestCashSpendRequest(const CashSpent& spent) {
  constexpr int noQuest = -1;
  const int level = TheProfile().Level->Value.Get();
  TellAnalytics(spent, level);
  return Call(Statistics::QuestCashSpend,
              {{"promotion_id", spent.PromotionId},
               {"quest_id", spent.QuestId},
               {"exercise_id", spent.ExerciseIndex},
               {"cash_spend_type", NameOf(spent.Type)},
               {"item_id", spent.ItemId},
               {"building_id", spent.EntityId},
               {"booster_id", spent.BoosterId.value_or(0)},
               {"cash", spent.Cash},
               {"level", level},
               {"duplicates", spent.IsDuplicate ? 1 : 0},
               {"type_quest", spent.QuestType ? static_cast<int>(*spent.QuestType) : noQuest}});
}

RequestPtr BankWindowClickRequest(std::string_view windowType, BankWindowClick::Event trackEvent, int level) {
  return Call(Statistics::BankWindowClick, {{"type", windowType},
                                            {"event", trackEvent == BankWindowClick::Event::Opened ? 1 : 0},
                                            {"level", level}});
}

RequestPtr SuperBucksConfirmationRequest(int gameId, int level, SuperBucksConfirmationEvent type, int price) {
  return Call(Statistics::SuperBucksConfirmation,
              {{"game_id", gameId}, {"level", level}, {"type", NameOf(type)}, {"price", price}});
}

RequestPtr ClientEventRequest(int gameId, int level, ClientEvent eventName, std::string_view param) {
  return Call(Statistics::ClientEvent,
              {{"game_id", gameId}, {"level", level}, {"name", NameOf(eventName)}, {"param", param}});
}

RequestPtr RateAppRequest(RateAppType type) {
  return Call(Statistics::RateApp, {{"type", static_cast<int>(type)}});
}

RequestPtr TrackZoneUnlockedRequest(std::string_view locationId, int zoneId) {
  return Call(Statistics::ZoneUnlocked, {{"location_id", locationId}, {"zone_id", zoneId}});
}

}  // namespace Ostrel::NetworkRequests
