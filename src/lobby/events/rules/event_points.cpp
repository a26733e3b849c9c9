#include <algorithm>
#include <span>

#include "core/collections/sequences.h"
#include "core/time/time_util.h"
#include "lobby/events/first_view_controller.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/events/notices/end_popups.h"
#include "merge/economy/get_effect.h"
#include "merge/presses.h"
#include "platform/stream/broker.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/shop/shop_offers.h"
#include "scene/game_time.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;

namespace {

constexpr std::string_view mansionCompletePack = "sh_event_lobbymansioncomplete_0";

// Their points go to the event that their shop key names, whether or not it runs.
constexpr std::string_view productsOfOneEvent[] = {
    "sh_halloween_lobby_599",          "sh_halloween_lobby_999",
    "sh_halloween_brownpack_599",      "sh_event_lobbyfirstopen_0",
    "sh_event_lobbyfirstopen_1",       "sh_event_lobbymansionprogress_0",
    "sh_event_lobbymansionprogress_1", "sh_event_lobbyfountain_0",
    "sh_event_lobbyfountain_1",        mansionCompletePack,
    "sh_event_lobbyterrarium_0",       "sh_event_lobbyterrarium_1",
    "sh_piggybank_lobby_199",          "sh_piggybank_lobby_399",
    "sh_piggybank_lobby_599",          "sh_piggybank_lobby_799",
    "sh_piggybank_lobby_999",          "sh_package_lobby_299",
    "sh_package_lobby_1599",           "sh_package_lobby_1999",
    "sh_package_lobby_2999",           "sh_package_lobby_3999",
    "sh_package_lobby_5999",           "sh_package_lobby_9999"};

struct EventWord {
  std::string_view word;
  LobbyEvent event;
};
constexpr EventWord wordsThatPay[] = {{"Christmas", LobbyEvent::Christmas_0},
                                      {"Winter21", LobbyEvent::Christmas_0},
                                      {"Halloween", LobbyEvent::Halloween_0},
                                      {"Spring", LobbyEvent::Spring_0},
                                      {"Summer", LobbyEvent::Summer_0}};
constexpr EventWord wordsThatShow[] = {{"Christmas", LobbyEvent::Christmas_0},
                                       {"Halloween", LobbyEvent::Halloween_0},
                                       {"Summer", LobbyEvent::Summer_0}};

std::vector<std::string> EventNamedIn(std::string_view shopKey, std::span<const EventWord> words) {
  for (const auto& [word, event] : words) {
    if (shopKey.contains(word) && LobbyEventController::GetEventData(event)) return {LobbyEventKey(event)};
  }
  return {};
}

std::vector<std::string> EventsOfProduct(std::string_view productID, std::span<const EventWord> words) {
  return Contains(productsOfOneEvent, productID)
             ? EventNamedIn(DataShop::InappKeyToKey(productID), words)
             : LobbyEventController::GetCurrentEvents(EventPointEarnedCategory::Shop);
}

// The season that an offer belongs to, by its end or by its name.
std::vector<std::string> SeasonOfOffer(std::string_view productID) {
  const std::string shopKey = DataShop::InappKeyToKey(productID);
  const auto offer = GDEDataManager::Get<GDEShop_AdvancedData>(shopKey);
  if (offer && LobbyEventController::GetEventData(offer->LobbyEventEnd)) return {offer->LobbyEventEnd};
  return EventNamedIn(shopKey, wordsThatPay);
}

void PlayPointSound() { PlaySfx(SFX::xu_qingqiao_huoli); }

}  // namespace

int LobbyEventController::GetEventPoint(Key key) const { return Saved().GetEventPoint(key).Get(); }

void LobbyEventController::AddEventPoint(Key key, int value, int questID, const Place& fromPos,
                                         Source source) {
  const auto row = GetEventData(key);
  if (!row) return;
  const int from = GetEventPoint(key), gain = Multiplied(key, value);
  Saved().AddEventPoint(key, gain);
  AnalyticsController::LogEvent_EVENT_POINT_EARNED(key, gain, questID, source);

  if (row->EventType == LobbyEventType::EventPoint) {
    _getEffectManager->ShowText_LobbyEvent("EffetcText_" + key, std::to_string(gain), fromPos, true);
  } else if (row->EventType == LobbyEventType::EventPass && gain != 0) {
    _getEffectManager->ShowSlider_LobbyEvent(key, from, from + gain);
  } else {
    return;
  }
  Publish(LobbyEventPointEarnedMsg{key, row->EventType});
}

void LobbyEventController::AddCurrentEventPoint(int value, int questID, const Place& fromPos, Source source) {
  if (value == 0) return;
  const auto keys = GetCurrentEvents(source);
  for (const std::string& key : keys) AddEventPoint(key, value, questID, fromPos, source);
  if (!keys.empty()) PlayPointSound();
}

void LobbyEventController::AddCurrentEventPoint(int value, Key targetEvent, const Place& fromPos,
                                                Source source) {
  if (value == 0) return;
  PlayPointSound();
  if (Contains(GetCurrentEvents(source), std::string(targetEvent)))
    AddEventPoint(targetEvent, value, 0, fromPos, source);
}

void LobbyEventController::AddCurrentFlowerEventPoint(int value, int count, ItemType itemType, int questID,
                                                      const Place& fromPos, Source source) {
  PlayPointSound();
  for (const auto& row : GetCurrentEventDatas(source)) {
    const bool isOwnFlower = row->FlowerItemPoint > 0 && row->FlowerItemKey == ToText(itemType);
    AddEventPoint(row->Key, count * (isOwnFlower ? row->FlowerItemPoint : value), questID, fromPos, source);
  }
}

void LobbyEventController::AddCurrentFriendEventPoint(int presents, const Place& fromPos) {
  for (const auto& row : GetCurrentEventDatas(LobbyEventType::EventPoint)) {
    if (row->PresentObtainedPoint > 0)
      AddEventPoint(row->Key, presents * row->PresentObtainedPoint, 0, fromPos, Source::Get_Gift);
  }
}

void LobbyEventController::JustAddCurrentEventPoint(std::string_view productID, int value) {
  const bool isMultiplied = IsApplyMultiple(productID) && !Contains(productsOfOneEvent, productID);
  std::vector<std::string> events = EventsOfProduct(productID, wordsThatPay);
  // What was paid for in the season's last moments may come when nothing takes points any more.
  if (events.empty() && value > 0) events = SeasonOfOffer(productID);
  for (const std::string& key : events) {
    Saved().AddEventPoint(key, isMultiplied ? Multiplied(key, value) : value);
    Publish(LobbyEventPointEarnedMsg{key, GetEventData(key)->EventType});
    // The store may deliver after the event's end has been settled, which comes only once.
    const DateTime end = TryGetEventEndTime(key);
    if (end != DateTime() && GetGameTime() > end && SeenMarkers::Has(GetEventData(key)->EndPopupName))
      LobbyEventEndPopup::ExchangePoints(key);
  }
}

void LobbyEventController::ShowEventPointAddFX(int value, std::string_view productID, const Place& fromPos,
                                               Source source) {
  if (value == 0) return;
  for (const std::string& key : EventsOfProduct(productID, wordsThatShow)) {
    const bool isMultiplied = IsMultiplying(key) && IsApplyMultiple(productID);
    const int gain = isMultiplied ? Multiplied(key, value) : value;
    AnalyticsController::LogEvent_EVENT_POINT_EARNED(key, gain, productID, source);
    _getEffectManager->ShowText_LobbyEvent("EffetcText_" + key, std::to_string(gain), fromPos, isMultiplied);
  }
}

bool LobbyEventController::UseEventPoint(Key key, int value, std::string_view shopItem,
                                         EventPointSpentCategory category) {
  if (!Saved().HasEventPoint(key, value)) return false;
  Saved().UseEventPoint(key, value);
  AnalyticsController::LogEvent_EVENT_POINT_SPENT(key, value, shopItem, category);
  return true;
}

// --- The multiplier

DateTime LobbyEventController::GetMultipleEndTime(Key key) const { return Saved().GetMultipleEndTime(key); }
bool LobbyEventController::IsMultiplying(Key key) const { return GetMultipleEndTime(key) >= GetGameTime(); }

int LobbyEventController::Multiplied(Key key, int value) const {
  if (!IsMultiplying(key)) return value;
  return static_cast<int>(GetEventData(key)->MultipleValue * static_cast<float>(value));
}

bool LobbyEventController::IsApplyMultiple(std::string_view productID) {
  return !productID.empty() && (productID == mansionCompletePack || !Contains(productsOfOneEvent, productID));
}

bool LobbyEventController::CanMultiplePoint(Key key) {
  const auto row = GetEventData(key);
  return row && row->MultipleStartDate != 0 &&
         TimeUtil::IsInside(GetGameTime(), row->GetMultipleStartDate(), row->GetMultipleEndDate()) &&
         IsStarted(*row);
}

bool LobbyEventController::CanMultiplePoint() {
  return std::ranges::any_of(GetAllEventDatas(), [](const auto& row) { return CanMultiplePoint(row->Key); });
}

MultipleType LobbyEventController::GetCurrentMultipleType(Key key) const {
  if (!IsMultiplying(key)) return MultipleType::Free;
  const Row& row = *GetEventData(key);
  const TimeSpan room = TimeSpan::Minutes(row.MaxMultipleTime - row.AddedMultipleTime);
  return GetMultipleEndTime(key) <= GetGameTime() + room ? MultipleType::FreePlus : MultipleType::Full;
}

Ref<GDELobbyEventData> LobbyEventController::IsBoosterFlower(ItemType itemType) {
  const auto isIts = [itemType](const auto& row) { return row->FlowerItemKey == ToText(itemType); };
  return FirstOr(GetCurrentFlowerEvents(), isIts, nullptr);
}

}  // namespace Vestra
