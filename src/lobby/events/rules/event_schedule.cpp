#include <algorithm>

#include "core/collections/sequences.h"
#include "core/constants/environment.h"
#include "core/reactive/disposables.h"
#include "core/time/time_util.h"
#include "lobby/events/lobby_event_controller.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/quests/quest_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/game_time.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;

namespace {

using Events = LobbyEventController;
using EventRow = GDELobbyEventData;

constexpr DateTime unset;

bool IsNowBetween(DateTime start, DateTime end) { return TimeUtil::IsInside(GetGameTime(), start, end); }
bool AfterMinVersion(const EventRow& row) { return GlobalVars::VersionNumber() >= row.StartableVersion; }
bool TakesPart(const EventRow& row) { return Events::AfterFirstStartDate(row) && AfterMinVersion(row); }

bool IsOpenedEvent(Events::Key key) {
  return key.Is(LobbyEvent::Halloween_0) && TheSave().LobbyEventLocal->HasSeenHalloweenNotice;
}

// --- Some events last so many hours for each player, from the moment at which he is ready for them.

bool IsInOwnTime(const EventRow& row) {
  return row.ShopDuration != 0 && IsNowBetween(row.GetPointStartDate(), row.GetShopEndDate());
}

LobbyEventData& OwnTime(const EventRow& row, bool mayBegin) {
  LobbyEventData& saved = *TheSave().LobbyEventLocal->TryAddLobbyEventData(row.Key);
  if (mayBegin && saved.EventEndTime == unset)
    saved.SetEndTime(std::min(GetGameTime() + TimeSpan::Hours(row.ShopDuration), row.GetShopEndDate()));
  return saved;
}

bool IsShopDuration(const EventRow& row) {
  return TakesPart(row) &&
         !(IsInOwnTime(row) && OwnTime(row, Events::AreCompleted(row.StartQuest)).IsEventEnd());
}

bool IsEventPointDate(const EventRow& row) {
  return IsNowBetween(row.GetPointStartDate(), row.GetPointEndDate()) && IsShopDuration(row);
}
bool IsShopEventDate(const EventRow& row) {
  return IsNowBetween(row.GetShopStartDate(), row.GetShopEndDate()) && IsShopDuration(row);
}

template <class Test>
Events::Rows EventsWhere(Test test) {
  Events::Rows rows;
  for (EventRow& row : GDEDataManager::GetAllItems<EventRow>()) {
    if (row.Key != NameOf(LobbyEvent::Default) && test(row)) rows.push_back(row);
  }
  return rows;
}

template <class Test>
Events::Rows RunningWhere(Test test) {
  return EventsWhere([&](const EventRow& row) { return test(row) && Events::CanEarnEventPoint(row); });
}

Events::Rows WithOpenShop() {
  return EventsWhere([](const EventRow& row) { return Events::CanUseEventPoint(row.Key); });
}

std::vector<std::string> KeysOf(const Events::Rows& rows) {
  std::vector<std::string> keys;
  for (const auto& row : rows) keys.push_back(row->Key);
  return keys;
}

// None: any kind of event gives points for it.
std::optional<LobbyEventType> TypeThatRewards(LobbyEventEarnType deed) {
  using enum LobbyEventEarnType;
  if (deed == PlantingFlowers) return LobbyEventType::EventPass;
  static constexpr LobbyEventEarnType forShops[] = {QuestComplete,      ShopPurchase,       FriendsPresent,
                                                    FlowerFactoryQuest, LemonEventCustomer, CityManQuest};
  return Contains(forShops, deed) ? std::optional(LobbyEventType::EventPoint) : std::nullopt;
}

}  // namespace

LobbyEventController::LobbyEventController() { Instance = *this; }

void LobbyEventController::Initialize() {
  BeginYears();
  Occasions().Subscribe(_disposable, [this] { SetEventShopGroups(); });
  for (const auto& row : EventsWhere(IsInOwnTime)) {
    if (TakesPart(*row)) CorrectEndTime(*row);
  }
  const auto christmas = GetEventData(LobbyEvent::Christmas_0);
  if (christmas && GetGameTime() <= christmas->GetShopEndDate()) WatchOpenings();
}

// The table may have given the event more time since the player's own end was set. So have its offers then.
void LobbyEventController::CorrectEndTime(const Row& row) {
  LobbyEventData& saved = OwnTime(row, AreCompleted(row.StartQuest));
  const DateTime earliest = row.GetPointStartDate() + TimeSpan::Hours(row.ShopDuration);
  if (saved.EventEndTime == unset || saved.EventEndTime >= earliest) return;
  saved.SetEndTime(earliest);

  ShopLocal& shop = *_userData->Shop;
  for (const std::string& key : shop.GetAdvancedAppearedKeys()) {
    const auto offer = GDEDataManager::Get<GDEShop_AdvancedData>(key);
    const bool endsWithEvent = offer && offer->LobbyEventEnd == row.Key && offer->AppearedHours == 0;
    if (endsWithEvent && DataShop::GetData(key) && shop.GetAdvancedExpiredDate(key) < earliest)
      shop.SetJustAdvancedExpiredDate(key, earliest);
  }
}

LobbyEventLocal& LobbyEventController::Saved() const { return *_userData->LobbyEventLocal; }

// --- Which events run

Events::Rows LobbyEventController::GetAllEventDatas() {
  return EventsWhere([](const Row&) { return true; });
}

Ref<EventRow> LobbyEventController::GetEventData(Key key) {
  return key.Is(LobbyEvent::Default) ? nullptr : GDEDataManager::Get<Row>(key);
}

bool LobbyEventController::AfterFirstStartDate(const Row& row) {
  return TheSave().FirstAccessDate <= row.GetPointStartDateMin();
}

bool LobbyEventController::AreCompleted(const std::vector<int>& quests) {
  return std::ranges::all_of(quests, [](int id) { return TheSave().Quest->Completed.Contains(id); });
}

bool LobbyEventController::IsStarted(const Row& row) {
  return AreCompleted(row.StartQuest) || IsOpenedEvent(row.Key);
}

bool LobbyEventController::CanEarnEventPoint(const Row& row) {
  return IsEventPointDate(row) && IsStarted(row);
}

bool LobbyEventController::CanEarnEventPoint() {
  return !RunningWhere([](const Row&) { return true; }).empty();
}

bool LobbyEventController::CanEarnEventPoint(Key key) {
  const auto row = GetEventData(key);
  return row && CanEarnEventPoint(*row);
}

bool LobbyEventController::CanEarnEventPoint(LobbyEventType type, Key key) {
  return CanEarnEventPoint(key) && GetEventData(key)->EventType == type;
}

bool LobbyEventController::CanEarnEventPoint(Key key, LobbyEventEarnType earnType) {
  const auto type = TypeThatRewards(earnType);
  return type ? CanEarnEventPoint(*type, key) : CanEarnEventPoint(key);
}

std::optional<std::string> LobbyEventController::CanEarnEventPoint(LobbyEventType type) {
  const Rows rows = RunningWhere([type](const Row& row) { return row.EventType == type; });
  return rows.empty() ? std::nullopt : std::optional(rows.front()->Key);
}

bool LobbyEventController::CanUseEventPoint() { return !WithOpenShop().empty(); }

bool LobbyEventController::CanUseEventPoint(Key key) {
  const auto row = GetEventData(key);
  return row && IsShopEventDate(*row) && IsStarted(*row);
}

Events::Rows LobbyEventController::GetCurrentEventDatas(LobbyEventType mask) {
  return RunningWhere([mask](const Row& row) {
    return (std::to_underlying(row.EventType) & ~std::to_underlying(mask)) == 0;
  });
}

Events::Rows LobbyEventController::GetCurrentEventDatas(Source source) {
  return RunningWhere([source](const Row& row) {
    return row.EventType != LobbyEventType::JustEvent &&
           (source == Source::ETC || Contains(row.EarnPointType, std::to_underlying(source)));
  });
}

Events::Rows LobbyEventController::GetCurrentFlowerEvents() {
  return RunningWhere([](const Row& row) { return !row.FlowerItemKey.empty(); });
}

std::vector<std::string> LobbyEventController::GetCurrentEvents() { return GetCurrentEvents(Source::ETC); }
std::vector<std::string> LobbyEventController::GetCurrentEvents(LobbyEventType mask) {
  return KeysOf(GetCurrentEventDatas(mask));
}
std::vector<std::string> LobbyEventController::GetCurrentEvents(Source source) {
  return KeysOf(GetCurrentEventDatas(source));
}

// --- Until when

DateTime LobbyEventController::GetEventEndTime(Key key) {
  const auto row = GetEventData(key);
  if (!row || !IsStarted(*row)) return unset;
  if (row->ShopDuration == 0) return row->GetShopEndDate();
  return OwnTime(*row, GetGameTime() >= row->GetPointStartDate() && AfterMinVersion(*row)).EventEndTime;
}

DateTime LobbyEventController::GetEventEndTime() {
  const Rows rows = WithOpenShop();
  return rows.empty() ? unset : GetEventEndTime(rows.front()->Key);
}

DateTime LobbyEventController::TryGetEventEndTime(Key key) {
  const auto row = GetEventData(key);
  if (!row || !IsStarted(*row)) return unset;
  if (row->ShopDuration == 0) return row->GetShopEndDate();
  const auto saved = TheSave().LobbyEventLocal->GetLobbyEventData(key);
  return saved ? saved->EventEndTime : unset;
}

TimeSpan LobbyEventController::GetRemainTime(Key key) {
  return CanUseEventPoint(key) ? std::max(GetEventEndTime(key) - GetGameTime(), TimeSpan()) : TimeSpan();
}

TimeSpan LobbyEventController::GetRemainTime() {
  const Rows rows = WithOpenShop();
  return rows.empty() ? TimeSpan() : GetRemainTime(rows.front()->Key);
}

// --- For those who follow it

SignalStream LobbyEventController::Occasions() const {
  return Merge(_questManager->ObservableQuestOpenComplete(), TimeUtil::IntervalDay()).StartWith(Nothing());
}

Stream<bool> LobbyEventController::ObservableCanEarnEventPoint() const {
  return Occasions().Map([](Nothing) { return CanEarnEventPoint(); });
}
Stream<bool> LobbyEventController::ObservableCanEarnEventPoint(Key key, LobbyEventEarnType earnType) const {
  return Occasions().Map([key, earnType](Nothing) { return CanEarnEventPoint(key, earnType); });
}
Stream<bool> LobbyEventController::ObservableCanUseEventPoint() const {
  return Occasions().Map([](Nothing) { return CanUseEventPoint(); });
}
Stream<bool> LobbyEventController::ObservableCanUseEventPoint(Key key) const {
  return Occasions().Map([key](Nothing) { return CanUseEventPoint(key); });
}
Stream<bool> LobbyEventController::ObservableIsEventPointPeriod() {
  return TimeUtil::IntervalDay().Map([](Nothing) { return !EventsWhere(IsEventPointDate).empty(); });
}
Stream<bool> LobbyEventController::ObservableIsEventPeriod() {
  return TimeUtil::IntervalDay().Map([](Nothing) { return !EventsWhere(IsShopEventDate).empty(); });
}

}  // namespace Vestra
