#include "local/city_answers/quests/skip_price.h"

#include <algorithm>
#include <cmath>

#include "city/config/configs_lib/item_tables.h"
#include "city/config/goods/items_db.h"
#include "city/config/prices/resource_exchange_db.h"
#include "city/config/prices/skip_costs_db.h"
#include "city/config/quests/exercise_description.h"
#include "local/city/city_tables.h"
#include "local/city_answers/promotions/listed_promotion.h"
#include "local/shipped_table.h"

namespace Vestra {

using namespace platform;
using Ostrel::AwardType;
using Ostrel::ExerciseType;

namespace {

Ptr<Ostrel::SkipCostsDB> Costs() { return ShippedHandler<Ostrel::SkipCostsDB>(); }

float LeastItemPrice(int id) {
  const ConfigsLib::DbItem* row = CityTables::ItemRow(id);
  if (!row) return 0;
  switch (row->Source) {
    using enum Ostrel::ItemSource;
    case Ask:
      return Costs()->AskItemPrice;
    case FriendDrop:
      return Costs()->FriendItemPrice;
    case Drop:
    case Ticket:
      return Costs()->EnergyPrice;  // and the time that it takes to make them
    default: {
      const auto price = New<Ostrel::ItemData>(*row)->Price;
      return price ? static_cast<float>(price->Count()) : 0;
    }
  }
}

int RoundedUp(float price) {
  return static_cast<int>(std::ceil(std::clamp(price, 0.f, static_cast<float>(dearestTask))));
}

// What a task asks for is not worth less than this, whoever owns which buildings.
float LeastUnitCost(const SkippedTask& task) {
  if (TakesItems(task.type)) return LeastItemPrice(task.itemId);
  if (task.type == ExerciseType::MakeProduction) return Costs()->EnergyPrice;
  return static_cast<float>(task.cash.value_or(0)) / static_cast<float>(std::max(task.need, 1));
}

}  // namespace

bool TakesItems(ExerciseType type) {
  return Ostrel::AsksForItem(type) || type == ExerciseType::CollectWending;
}

std::optional<float> UnitCostOf(const JsonObject& task) {
  const JsonValue* cost = task.Find("unit_cost");
  if (!cost || cost->IsNull()) return {};
  return static_cast<float>(cost->AsNumber());
}

double UnitCostToKeep(double given, const SkippedTask& task) {
  const float cost = static_cast<float>(given), least = LeastUnitCost(task);
  if (cost >= least) return given;
  LogError("The game values a task at {} diamonds a piece instead of {}", cost, least);
  return least;
}

int LeastPriceOf(const LocalCity& city, const SkippedTask& task) {
  const auto wholePrice = [&task](AwardType type) {
    return Costs()->PriceOfCurrency(type, task.need, *ShippedHandler<Ostrel::ResourceExchangeDB>());
  };
  if (task.type == ExerciseType::CollectMoney) return wholePrice(AwardType::money);
  if (task.type == ExerciseType::CollectGoods) return wholePrice(AwardType::material);
  const int held = TakesItems(task.type) ? city.Holds(task.itemId) : std::max(task.need - 1, 0);
  const int missing = std::max(task.need - held, 0);
  return RoundedUp(task.unitCost.value_or(LeastUnitCost(task)) * static_cast<float>(missing));
}

int PriceToSkip(int asked, int least) {
  if (asked >= least) return asked;
  LogError("The game pays {} diamonds for tasks that cost {}", asked, least);
  return least;
}

static double ShareInSale(LocalCity& city) {
  double share = 1;
  for (const ListedPromotion& sale : ListedPromotion::All(city)) {
    const JsonValue* discount =
        sale.Is(Ostrel::PromotionType::quest_discount) ? sale.Parameters().Find("discount") : nullptr;
    if (discount) share = std::min(share, discount->AsNumber());
  }
  return share;
}

int LeastPriceOfAll(LocalCity& city, int sumOfTasks) {
  return RoundedUp(static_cast<float>(ShareInSale(city)) * static_cast<float>(sumOfTasks));
}

int LeastPriceOfOne(LocalCity& city, int price, int others) {
  return ShareInSale(city) < 1 ? std::max(LeastPriceOfAll(city, price) - others, 0) : price;
}

void PayWithPass(const LocalCity& city, int itemId) {
  const ConfigsLib::DbItem* row = CityTables::ItemRow(itemId);
  if (!row || !row->Boost || row->Boost->Type != Ostrel::BoostItemType::SkipQuest)
    Raise("Item {} skips no task", itemId);
  city.Add("item", -1, itemId);
}

}  // namespace Vestra
