#include "city/profile/features/daily_roll.h"

#include "city/economy/client_vars.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "city/profile/profile_controller.h"
#include "core/behaviours/game_load.h"
#include "core/collections/sequences.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using DailyBonus::CASINO_MAX;
using DailyBonus::CHIPS_ENTITY_BONUS;
using Vestra::GameLoad;
using Vestra::TheTime;

namespace {

constexpr ChipsEntityBonusData casino{EntityID::CASINO, ItemID::CASINO_ID, ActionAwardId::DAILY_BONUS};

// On the map, in the warehouse, or still an item.
int CopiesOf(int entityId, int itemId) {
  const ProfileController& player = TheProfile();
  return player.EntityController->GetEntityCount(entityId, false, false) +
         player.Inventory->GetItemCount(itemId);
}
int CopiesOfBonus(const ChipsEntityBonusData& bonus) { return CopiesOf(bonus.EntityID, bonus.ItemID); }

}  // namespace

DailyRoll::DailyRoll(const DailyRollAutoApi& data)
    : EndRollDateTime(TheTime()
                          .ServerTimestampToClientTime(data.DailyRollStartTime.value())
                          .OfKind(DateKind::Unspecified)
                          .AddDays(DaysTotal - 1)),
      DaySessionStarted(data.CurrentDay.value()) {}

bool DailyRoll::canHaveMoreBonus(int entityID, int itemID) { return CopiesOf(entityID, itemID) < CASINO_MAX; }
bool DailyRoll::CanHaveMoreCasino() { return canHaveMoreBonus(casino.EntityID, casino.ItemID); }

bool DailyRoll::CanHaveMoreBonusEntity() {
  return CanHaveMoreCasino() ||
         CopiesOfBonus(std::ranges::min(CHIPS_ENTITY_BONUS, {}, CopiesOfBonus)) < CASINO_MAX;
}

ChipsEntityBonusData DailyRoll::GetEnableEntityBonusData() {
  if (CanHaveMoreCasino()) return casino;
  if (!CanHaveMoreBonusEntity()) Raise("The player has all buildings of the daily bonus");
  ClientVars& variables = TheClientVars();
  const int remembered = variables.GetInt(CurrentDailyEntity, 0);
  const ChipsEntityBonusData chosen = Vestra::FirstOr(
      CHIPS_ENTITY_BONUS,
      [&](const auto& bonus) { return bonus.EntityID == remembered && CopiesOfBonus(bonus) < CASINO_MAX; },
      std::ranges::min(CHIPS_ENTITY_BONUS, {}, CopiesOfBonus));
  variables.SaveVar(CurrentDailyEntity, chosen.EntityID);
  return chosen;
}

std::string DailyRoll::DebugSetCurrentDailyEntity(int id) {
  if (!Vestra::Contains(CHIPS_ENTITY_BONUS, id, &ChipsEntityBonusData::EntityID)) return "找不到建筑";
  TheClientVars().SaveVar(CurrentDailyEntity, id);
  return "OK";
}

// --- Free expedition energy

DESCRIBE(DayliExpeditionFreeEnergyAutoApi) {
  FIELD(NextFreeEnergyTime).Named("next_free_energy_time");
  FIELD(AwardEnergyCount).Named("award_energy_count");
  FIELD(HaveAwardEnergy).Named("have_award_energy");
}

DayliExpeditionFreeEnergy::DayliExpeditionFreeEnergy(const DayliExpeditionFreeEnergyAutoApi& data)
    : HaveAwardEnergy(data.HaveAwardEnergy), AwardEnergyCount(data.AwardEnergyCount) {
  if (!HaveAwardEnergy) WaitUntil(data.NextFreeEnergyTime);
}

void DayliExpeditionFreeEnergy::WaitUntil(std::int64_t serverTime) {
  const GameLoad& load = *GameLoad::Instance;
  HaveAwardEnergy = false;
  if (NextFreeenergyTimer) NextFreeenergyTimer->Cancel();
  NextFreeenergyTimer =
      load.TimerManager->MakeTimer(load.TimeManager->ServerTimestampToClientTime(serverTime));
  NextFreeenergyTimer->OnTimer.Add(this, [this] { HaveAwardEnergy = true; });
}

void DayliExpeditionFreeEnergy::GetFreeEnergy() {
  if (!std::exchange(HaveAwardEnergy, false)) Vestra::Report::Error("no free expedition energy");
  const auto take = [this](const JsonObject& answer) {
    WaitUntil(answer["next_free_energy_time"].ToLong());
    taken_.Send(NetworkRequests::AwardsOf(answer));
  };
  NetworkController::Instance->SendRequest(NetworkRequests::ExpeditionGetFreeEnergy({this, take}));
}

}  // namespace Ostrel
