/*
 * Runs a house through its round: a timer state that ends in a loot state, with a rent bonus from
 * the decorations near by. The link between house and decoration is kept twice, here and in the
 * decoration's own list. OnDecorAdded and OnDecorRemoved change only the house's side, so their
 * caller has to see to the other one.
 */
#include "city/entities/buildings/simple_entity.h"

#include <algorithm>

#include "city/entities/decor_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/timer_states.h"
#include "city/entities/surroundings.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

namespace {

int PercentOf(const DecorEntity& decor) { return decor.Data->DecorData->BonusData->Percent; }

}  // namespace

void SimpleEntity::Init(const EntityOrigin& origin) {
  Entity::Init(origin);
  IsometricData->OnMoveActionFinish.Add(this, [this](bool applied) {
    if (applied) UpdateBonus();
  });
}

void SimpleEntity::InitSimple(DateTime endTime) {
  // An end time that has passed, or is just now, gives loot at once, without a timer.
  if (DateTime::Now() < endTime) return MakeTimerState(endTime);
  MakeLootState();
}

void SimpleEntity::SetFirstState() { MakeTimerState(EndOf(Data->BuildingData->Productions.Find(1)->Time)); }

void SimpleEntity::MakeTimerState(DateTime endTime) {
  const auto running = New<TimerState>(endTime, EntityStateType::Timer);
  running->OnTimer.Add(this, [this] { MakeLootState(); });
  SetState(running);
}

void SimpleEntity::NetworkSendLoot(Answered callback) {
  CityServer().ClickBuilding(SceneId, totalBonus, callback);
}

void SimpleEntity::Looted() {
  TheEvents().CollectFromHouse(Id());
  BuildingEntity::Looted();
}

void SimpleEntity::Destroy() {
  Entity::Destroy();
  ClearBonus();
}

// --- The bonus

bool SimpleEntity::CanGetBonusFromDecor() const {
  return Data->ShopData && Data->ShopData->ShopPage == ShopPage::houses;
}

bool SimpleEntity::IsAffectedBy(const DecorEntity& decor) const {
  return std::ranges::any_of(closestDecorWithBonus, [&](const auto& one) { return one.Get() == &decor; });
}

// Every reference must be alive, as none is tested here. The sum is cut at the top only: 300 and
// 250 make 550, which comes back as 500.
int SimpleEntity::SumOfBonuses(const std::vector<Ref<DecorEntity>>& decorations) {
  int sum = 0;
  for (const auto& decor : decorations) sum += PercentOf(*decor);
  return std::min(sum, MAX_PERCENT_BONUS);
}

int SimpleEntity::GetCurrentSimpleEntityBonus() {
  return CanGetBonusFromDecor() ? SumOfBonuses(TheMap().GetClosestDecorWithBonus(*this)) : 0;
}

void SimpleEntity::UpdateBonus() {
  if (!CanGetBonusFromDecor()) return;
  const auto near = TheMap().GetClosestDecorWithBonus(*this);
  // OnDecorRemoved erases from closestDecorWithBonus, so the loop has to run over a copy.
  for (const Ref<DecorEntity>& decor : std::vector(closestDecorWithBonus)) {
    if (!decor || std::ranges::any_of(near, [&](const auto& one) { return &*one == &*decor; })) continue;
    OnDecorRemoved(*decor);
    decor->RemoveFromAffectedList(*this);
  }
  for (const auto& decor : near) {
    // One already in the list is passed over by OnDecorAdded, and AddToAffectedList takes the
    // house out before adding it, so repeated updates count a decoration once.
    OnDecorAdded(*decor);
    decor->AddToAffectedList(*this);
  }
}

void SimpleEntity::OnDecorAdded(DecorEntity& decor) {
  if (!CanGetBonusFromDecor() || IsAffectedBy(decor)) return;
  closestDecorWithBonus.push_back(decor);
  totalBonus = std::clamp(totalBonus + PercentOf(decor), 0, MAX_PERCENT_BONUS);
}

void SimpleEntity::OnDecorRemoved(DecorEntity& decor) {
  // Nothing erased means that its percent is not in the total, so it must not be subtracted.
  if (std::erase(closestDecorWithBonus, &decor) == 0) return;
  totalBonus = std::clamp(totalBonus - PercentOf(decor), 0, MAX_PERCENT_BONUS);
}

void SimpleEntity::ClearBonus() {
  for (const Ref<DecorEntity>& decor : std::exchange(closestDecorWithBonus, {})) {
    if (decor) decor->RemoveFromAffectedList(*this);
  }
  totalBonus = 0;
}

}  // namespace Ostrel
