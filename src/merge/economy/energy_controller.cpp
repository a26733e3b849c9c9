#include "merge/economy/energy_controller.h"

#include <algorithm>

#include "city/economy/energy.h"
#include "city/profile/profile_controller.h"
#include "lobby/events/lobby_event_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/economy/energy_buff_local.h"
#include "merge/economy/invalidate.h"
#include "merge/shop/piggy_bank/piggy_bank_controller.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/player/reward_history_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_time.h"
#include "telemetry/analytics/events/story_events.h"

namespace Vestra {

using namespace platform;
using Ostrel::TheProfile;

namespace {

// Only the end is asked for: the clock may stand back for a moment.
bool IsOn(DateTime start, DateTime end, DateTime now) {
  return start != DateTime() && end != DateTime() && now <= end;
}

// What is left of the running time is kept.
DateTime Prolonged(DateTime end, DateTime now, int minutes) {
  return std::max(end, now) + TimeSpan::Minutes(minutes);
}

// None unless the bed holds this flower, and only for a time.
std::optional<DateTime> WitheringOf(const Ref<ChangeableObjData>& bed, std::string_view flower) {
  const auto row = bed ? GDEDataManager::Get<GDEChangeableObjectData>(bed->DataKey) : nullptr;
  if (!row) return {};
  const auto look = static_cast<std::size_t>(bed->ImageIndex);
  if (look >= row->ItemDurations.size() || look >= row->NeedItemTypes.size()) return {};
  if (row->ItemDurations[look] == 0 || row->NeedItemTypes[look] != flower) return {};
  return bed->SaveTime + TimeSpan::Hours(row->ItemDurations[look]);
}

}  // namespace

EnergyController::EnergyController() {
  Instance = *this;
  const DateTime boosterEnd = SetEnergyBooster();
  PossibleBooster.Subscribe(this, &EnergyController::NoteBooster);
  if (_userData->Shop->CheckEnergyBooster()) EnergyChargeTime.Set(BoosterChargeMinute);
  Checkhuoli_wuqiong();
  CheckEnergyIncMax();
  const bool ranWhileAway =
      boosterEnd != DateTime(9999, 12, 31) && _userData->LastEnergyChargeTime.Get() < boosterEnd;
  CheckEnergy(ranWhileAway ? 1 + EventSpeedUpBooster : 1);
}

int EnergyController::Energy() const { return _userData->GetEnergy(); }
int EnergyController::MaxEnergy() const { return TheProfile().Energy->MaxEnergy(); }

bool EnergyController::EnoughEnergy(int value) const {
  return EnergyInfinite.Get() || TheProfile().Energy->HaveEnergy(value);
}

bool EnergyController::UseEnergy(int value, AnalyticsController::EnergySpent spent) {
  if (!EnoughEnergy(value)) return false;
  PiggyBankController::Instance->AddAmount(value, PiggyBankController::PointEarnType::ConsumeEnergy);
  if (IsFree()) return true;
  const int before = Energy();
  _userData->AddEnergy(-value);
  Invalidate::Publish(Invalidate::TargetType::Energy);
  if (value != 0 && Energy() == before) AnalyticsController::LogEvent_NoConsume_EnergySpent_Ea(value, spent);
  if (const MergeBoardIdent board = MergeBoardController::Current(); board != MergeBoardIdent::None) {
    _userData->AppEventData->AddEnergyConsumeCount(board, value);
  }
  return true;
}

void EnergyController::AddEnergy(int energy) {
  _userData->AddEnergy(energy);
  _userData->RewardHistory->AddEnergyAddedHistory(energy);
}

void EnergyController::FullCharge() { _userData->AddEnergy(std::max(0, MaxEnergy() - Energy())); }

void EnergyController::FixedStep(float) {
  CheckEnergy(SpeedUp());
  Checkhuoli_wuqiong();
  CheckEnergyIncMax();
}

// --- Boosters

DateTime EnergyController::NextEnergyChargeTime() const {
  return _userData->LastEnergyChargeTime.Get() + TimeSpan::Minutes(EnergyChargeTime.Get() / SpeedUp());
}

TimeSpan EnergyController::LeftToBoosterPoint() const {
  const double perMinute = SpeedUp() / EnergyChargeTime.Get() - 1.0 / DefaultChargeMinute;
  if (perMinute < 0.001) return TimeSpan::Days(1);
  return _userData->LastEnergyChargeTime.Get() + TimeSpan::Minutes(1 / perMinute) - DateTime::Now();
}

// The city recovers by itself, so this clock pays only what the boosters add to that.
void EnergyController::CheckEnergy(float speed) {
  constexpr double secondsOfPoint = DefaultChargeMinute * 60, secondsWhenBoosted = BoosterChargeMinute * 60;
  Property<DateTime>& last = _userData->LastEnergyChargeTime;
  const DateTime now = DateTime::Now();
  if (last.Get() == DateTime()) return last.Set(now);
  const double seconds = (now - last.Get()).TotalSeconds();
  if (seconds < 0) return last.Set(now);
  if (TheProfile().Energy->IsBehind()) return;  // its own points come first, and both end at the limit
  if (seconds < secondsWhenBoosted) return;     // no booster brings a point sooner
  const DateTime boosterEnd = _userData->Shop->GetEnergyBoosterExpiredTime();  // maybe while he was away
  const double boosted = std::clamp<double>((boosterEnd - last.Get()).TotalSeconds(), 0, seconds);
  const double recovered = boosted / secondsWhenBoosted + (seconds - boosted) / secondsOfPoint;
  const double points = speed * recovered - seconds / secondsOfPoint;
  const bool isGrowing = speed > 1 || boosterEnd > now;
  if (isGrowing ? points < 1 : seconds < secondsOfPoint) return;
  last.Set(now);
  if (points < 1) return;
  _userData->AddEnergy(static_cast<int>(std::clamp<double>(MaxEnergy() - Energy(), 0, points)));
  Invalidate::Publish(Invalidate::TargetType::Energy);
}

std::string EnergyController::FlowerEvent() const {
  const auto running = LobbyEventController::GetCurrentFlowerEventsForce();
  if (!running.empty()) return running.front()->Key;
  return _userData->LobbyEventLocal->GetOnBoosterEvent().value_or("");
}

DateTime EnergyController::SetEnergyBooster() {
  const std::string event = FlowerEvent();
  DateTime end;
  PossibleBooster.Set(!event.empty() && IsEnergyBooster(event, end));
  return end;
}

bool EnergyController::IsEnergyBooster(std::string_view eventKey, DateTime& finalEndTime) const {
  constexpr int beds = 11;
  finalEndTime = DateTime(9999, 12, 31);
  const auto event = GDEDataManager::Get<GDELobbyEventData>(eventKey);
  if (!event) return false;
  for (int bed = 0; bed < beds && finalEndTime != DateTime(); ++bed) {
    const auto end =
        WitheringOf(_userData->MapData->GetChangeable("FlowerGardenCustom", bed), event->FlowerItemKey);
    finalEndTime = std::min(finalEndTime, end.value_or(DateTime()));
  }
  return finalEndTime > AppUtils::GetGameTime();
}

void EnergyController::NoteBooster(bool on) {
  const std::string event = FlowerEvent();
  LobbyEventLocal& events = *_userData->LobbyEventLocal;
  if (event.empty() || on == events.GetBooster(event)) return;
  if (!on) return events.SetBoosterOnOff(event, false);
  events.AddBoosterCount(event);
  AnalyticsController::LogEvent_EVENT_FLOWER_BOOSTER(event);
}

// --- Times

void EnergyController::Checkhuoli_wuqiong() {
  EnergyBuffLocal& times = *_userData->EnergyBuff;
  EnergyInfinite.Set(IsOn(times.huoli_wuqiongStart.Get(), times.huoli_wuqiongEnd.Get(), times.Clock.Now()));
}

void EnergyController::Sethuoli_wuqiongTime(DateTime start, DateTime end) {
  _userData->EnergyBuff->huoli_wuqiongStart.Set(start);
  _userData->EnergyBuff->huoli_wuqiongEnd.Set(end);
  Checkhuoli_wuqiong();
}

void EnergyController::Addhuoli_wuqiongTime(int minutes) {
  EnergyBuffLocal& times = *_userData->EnergyBuff;
  const DateTime now = times.Clock.Now();
  Sethuoli_wuqiongTime(now, Prolonged(times.huoli_wuqiongEnd.Get(), now, minutes));
}

TimeSpan EnergyController::GetLefthuoli_wuqiongTime() const {
  EnergyBuffLocal& times = *_userData->EnergyBuff;
  return EnergyInfinite.Get() ? times.huoli_wuqiongEnd.Get() - times.Clock.Now() : TimeSpan();
}

bool EnergyController::IsFree() const {
  return EnergyInfinite.Get() || TheProfile().ProtectEnergy->ProtectEnergyIsActive.Get();
}

Stream<bool> EnergyController::ObservableIsFree() const {
  return CombineLatest([](bool isEndless, bool isProtected) { return isEndless || isProtected; },
                       EnergyInfinite.Values(), TheProfile().ProtectEnergy->ProtectEnergyIsActive.Values());
}

TimeSpan EnergyController::GetLeftFreeTime() const {
  return std::max({GetLefthuoli_wuqiongTime(), TheProfile().ProtectEnergy->GetDuration(), TimeSpan()});
}

void EnergyController::CheckEnergyIncMax() {
  const EnergyBuffLocal& times = *_userData->EnergyBuff;
  EnergyIncMax.Set(
      IsOn(times.EnergyIncMaxCountStart.Get(), times.EnergyIncMaxCountEnd.Get(), DateTime::Now()));
}

void EnergyController::SetEnergyIncMax(DateTime start, DateTime end) {
  _userData->EnergyBuff->EnergyIncMaxCountStart.Set(start);
  _userData->EnergyBuff->EnergyIncMaxCountEnd.Set(end);
  CheckEnergyIncMax();
}

void EnergyController::ProlongEnergyIncMax(DateTime start, DateTime end) {
  if (!EnergyIncMax.Get() || end > _userData->EnergyBuff->EnergyIncMaxCountEnd.Get())
    SetEnergyIncMax(start, end);
}

// --- The buff of production

const Property<float>& ProductBuffController::Buff() const { return _userData->ProductBuff->BuffPer; }

void ProductBuffController::SetBuff(DateTime start, DateTime end, float buffPer) {
  ProductBuffLocal& buff = *_userData->ProductBuff;
  buff.BuffPer.Set(buffPer);
  buff.ProductBuffStart.Set(start);
  buff.ProductBuffEnd.Set(end);
  CheckBuff();
}

void ProductBuffController::ProlongBuff(DateTime start, DateTime end, float buffPer) {
  if (Buff().Get() == 0 || end > _userData->ProductBuff->ProductBuffEnd.Get()) SetBuff(start, end, buffPer);
}

void ProductBuffController::AddBuff(int minutes, float buffPer) {
  const DateTime now = DateTime::Now();
  SetBuff(now, Prolonged(_userData->ProductBuff->ProductBuffEnd.Get(), now, minutes), buffPer);
}

void ProductBuffController::CheckBuff() {
  ProductBuffLocal& buff = *_userData->ProductBuff;
  const DateTime start = buff.ProductBuffStart.Get(), end = buff.ProductBuffEnd.Get();
  if (start == DateTime() || end == DateTime(9999, 12, 31)) return buff.BuffPer.Set(0);
  if (!IsOn(start, end, DateTime::Now())) ClearBuff();
}

void ProductBuffController::ImmediatelyIncreaseProduct(float per) {
  const auto raised = [per](int amount) { return static_cast<int>((per + 1) * amount); };
  const auto raiseAll = [&](const auto& items) {
    for (const Ptr<MergeItemLocal>& item : items) {
      if (!item) continue;
      if (const auto& part = item->ReachingItemProduct)
        part->ProductAmount.Set(raised(part->ProductAmount.Get()));
      if (const auto& part = item->DisposableItemProduct)
        part->ProductAmount = part->ProductAmount.transform(raised);
      if (const auto& part = item->Chest) part->ProductAmount = part->ProductAmount.transform(raised);
    }
  };
  raiseAll(_userData->Inventory);
  for (const auto& [ident, board] : _userData->DictBoardLocals) {
    raiseAll(board->Stack);
    for (const auto& column : board->BoardItems) raiseAll(column);
  }
}

}  // namespace Vestra
