/*
 * Counts tasks by what the player owns, earns or makes. Holding items or currency keeps no sum:
 * Count reads the inventory or the purse afresh, and the listeners only pass on that it moved.
 * Earning and production keep a sum that events raise through SetCount. A merge quest is simply
 * met or not, as the merge board says. StartTracking of items and currency looks first whether the
 * need is met already, and listens only if it did not finish there.
 */
#include "city/quests/exercises/economy_exercises.h"

#include <algorithm>
#include <cmath>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/prices/resource_exchange_db.h"
#include "city/config/prices/skip_costs_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/buildings/building_entity.h"
#include "city/profile/profile_controller.h"
#include "city/quests/exercises/collect_items_skip_cost.h"
#include "core/behaviours/game_load.h"
#include "merge/quests/merge_quest_controller.h"

namespace Ostrel {

using namespace platform;
using Vestra::MergeQuestController;

// --- CollectItems

void CollectItems::StartTracking() {
  // Items that must be handed in wait for Remove even when enough are held, and a trigger waits
  // for a change in the inventory.
  if (FinishIf(!Description->IsTrigger && !Description->Remove && Count() >= Need())) return;
  Listen(TheInventory().OnItemCountChanged, [this](int item, int held, int difference) {
    // The amount before the change is held minus difference. With a need of 5 and a rise from 4 to
    // 6, CountChanged gets 4, finds that the need was not met before and is now, and tells
    // OnCanRemove.
    if (item == ItemId() && !FinishIf(!Description->Remove && held >= Need()))
      CountChanged(held - difference);
  });
}

std::optional<int> CollectItems::Count() const {
  return std::clamp(TheInventory().GetItemCount(ItemId()), 0, Need());
}

void CollectItems::RemoveCurrentCount() {
  // Count stops at the need, so a surplus stays with the player: of 8 held for a need of 5, 5 are
  // taken.
  TheCurrencies().UseResource(*New<ItemResource>(ItemId(), *Count()));
}

Ptr<ItemResource> CollectItems::TryGetNeededItem() const {
  return IsFinished() ? nullptr : New<ItemResource>(ItemId(), Description->Value.value_or(0));
}

bool CollectItems::DisableBoosterSkip() const {
  const Ptr<ItemData> item = TheDataBase().GetItemData(ItemId());
  return item && item->Source == ItemSource::ExpeditionDrop;
}

// Cash only buys what is missing; a booster stands for all of it.
void CollectItems::ProcessSkip(std::optional<int> boosterId) {
  Exercise::ProcessSkip(boosterId);
  if (!boosterId) RemoveCurrentCount();
}

std::optional<float> CollectItems::CalculateItemPrice() const {
  return CollectItemsSkipCost::GetItemPrice(ItemId(), Need());
}

// --- CollectCurrency

int CollectCurrency::Balance() const { return TheProfile().GetCurrencyCount(currencyType); }

std::optional<int> CollectCurrency::Count() const {
  return Earn ? Exercise::Count() : std::clamp(Balance(), 0, Need());
}

void CollectCurrency::StartTracking() {
  if (FinishIf((Earn || !Description->Remove) && Count() >= Need())) return;
  Listen(TheCurrencies().OnCurrencyCountChanged, [this](AwardType type, int balance, int difference) {
    if (type == currencyType) OnBalanceChanged(balance, difference);
  });
}

void CollectCurrency::OnBalanceChanged(int balance, int difference) {
  if (Earn) {
    // Spending does not undo what was earned: only a rise adds to the sum.
    if (difference > 0 && !Description->Remove) SetCount(Count().value_or(0) + difference);
  } else if (Description->Remove) {
    CountChanged(balance - difference);
  } else {
    Changed(balance >= Need());
    OnCountVusialChanged();
  }
}

std::optional<int> CollectCurrency::SkipCost() const {
  const ExerciseType type = Description->Type;
  const bool isHeld = type == ExerciseType::CollectGoods || type == ExerciseType::CollectMoney;
  const bool isEarned = type == ExerciseType::EarnGoods || type == ExerciseType::EarnMoney;
  if (!Description->CanSkip || !(isHeld || isEarned)) return {};

  const DataBaseController& tables = TheDataBase();
  const int whole = tables.SkipCostsDB->PriceOfCurrency(currencyType, Need(), *tables.ResourceExchangeDB);
  // Held currency costs the price of the whole need, whatever the balance; earned currency costs
  // the share still missing, rounded down but at least 1. With a need of 100, 40 earned and a
  // whole price of 30 it is 60 * 30 / 100 = 18.
  return std::max(isHeld ? whole : (Need() - ActualCount()) * whole / Need(), 1);
}

// --- MakeProduction

MakeProduction::MakeProduction(const ExerciseOrigin& origin)
    : Exercise(origin, Tally::Kept),
      EntityId(Production::GetBuildingIdFromProductionId(ItemId())),
      ProductionId(Production::GetItemIdFromProductionId(ItemId())) {}

void MakeProduction::StartTracking() {
  Listen(TheEvents().OnProductionEnd, [this](int entity, int production) {
    if (entity == EntityId && production == ProductionId) CountOne();
  });
}

std::optional<float> MakeProduction::CalculateItemPrice() const {
  const EntityData& row = TheDataBase().EntitiesDB.Get(EntityId);
  const TimeSpan run = row.BuildingData.value().Productions.Get(ProductionId).Time;
  int atWork = 0;
  for (const auto& entity : OwnCity().Entities) {
    const auto* building = entity->As<BuildingEntity>();
    atWork += building && building->Id() == EntityId && building->IsBuildingFinished() && !building->Stored();
  }
  atWork = std::max(atWork, 1);
  // Rounded up, as a last round that is only partly needed still takes its full time: 7 runs in 3
  // buildings take (7 + 2) / 3 = 3 rounds.
  const int rounds = (Need() + atWork - 1) / atWork;
  return CollectItemsSkipCost::PriceByTime(TimeSpan::Seconds(run.TotalSeconds() * rounds), Need());
}

// --- CompleteMergeQuest. The city's quests are read before the merge game has loaded.

// The board has given its items away and saved that; a game that was cut off just then has not told the city.
void CompleteMergeQuest::StartTracking() {
  auto& game = *Vestra::GameLoad::Instance;
  if (game.IsGameLoaded) return;
  Listen(game.OnGameLoaded, [this] {
    if (IsFinished()) HandedIn();
  });
}

// The need is a row's id, so the count is that id or 0, and comparing it with the need only
// answers yes or no.
std::optional<int> CompleteMergeQuest::Count() const {
  const auto board = MergeQuestController::Instance;
  return board && board->IsQuestComplete(Need()) ? Need() : 0;
}

bool CompleteMergeQuest::IsFinished() const {
  const auto board = MergeQuestController::Instance;
  return Exercise::IsFinished() || (board && board->IsQuestClear(Need()));
}

void CompleteMergeQuest::Remove() {
  if (MergeQuestController::Instance->CompleteQuest(Need())) HandedIn();
}

void CompleteMergeQuest::HandedIn() {
  // The server must hear of it too: at the next start it is asked before the merge game is there.
  OnFinishedByRemove(New<Resource>(AwardType::unknown, Need()));
  Changed(true);
}

}  // namespace Ostrel
