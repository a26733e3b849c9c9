/*
 * Loads the tables of both games and holds their prices against each other: shops, bank, offers,
 * packs and promotions. To compare unlike things it turns goods into diamonds, by what the games
 * sell them for, and dollars into diamonds, by the bank's rate. The checks do not stop at a bad
 * entry but add a sentence to a list of problems, which the fixture reports when the case ends, so
 * that one run names them all. Some cases also feed wrong data to the checks, to show that they
 * notice it.
 */
#include <algorithm>
#include <cmath>

#include "city/config/database/testing.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/prices/bank_db.h"
#include "city/config/prices/market_data_db.h"
#include "city/config/prices/resource_exchange_db.h"
#include "city/config/prices/speed_up_cost_db.h"
#include "city/config/progress/actions_db.h"
#include "core/collections/sequences.h"
#include "platform/content/content.h"
#include "platform/data/faults.h"
#include "platform/data/json_object.h"
#include "savedata/shop/offer_conditions.h"
#include "savedata/tables/data_load.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/rows/items.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/rows/shop.h"
#include "savedata/tables/shop/data_shop.h"
#include "telemetry/analytics/events/story_events.h"

// What the shipped tables of both games ask and promise, read together: one good has one price, and no sign
// says more than is given.
using namespace platform;
using namespace Ostrel;
using namespace Vestra;

namespace {

double Dollars(std::string_view product) { return MarketDataDb::Instance().GetProductionIapUSD(product); }

// --- One good, one price

struct Sale {
  std::string place;
  // In dollars or in diamonds; one list must keep to one of them, and the price may not be 0,
  // since Rate divides by it.
  double price;
  int count;
  double Rate() const { return count / price; }
};

// Who buys more at once may get more for each diamond, never less, and not twice as much.
Problems Unfair(std::vector<Sale> sales) {
  constexpr double rounding = 0.02, largestRebate = 1.7;
  Problems problems;
  // Sorting by price lets each sale be compared with just the next dearer one; a list of one or
  // none has no pair to compare.
  std::ranges::stable_sort(sales, {}, &Sale::price);
  for (std::size_t i = 1; i < sales.size(); ++i) {
    const Sale &less = sales[i - 1], &more = sales[i];
    // Prices within 2 % of each other, such as 100 and 101, count as the same, and then the counts
    // must be equal too.
    const bool isSamePrice = std::abs(more.price - less.price) < rounding * less.price;
    // The rate may not fall by more than the rounding: 100 pieces for 3 is a rate of 33.3, so 30
    // pieces for 10, a rate of 3, is reported.
    if (more.Rate() < less.Rate() * (1 - rounding) || (isSamePrice && more.count != less.count)) {
      problems.push_back(Format("{} gives {} for {}, but {} gives {} for {}", less.place, less.count,
                                less.price, more.place, more.count, more.price));
    }
  }
  // Holds the dearest sale against the cheapest: if the smallest gives 100 for each dollar, the
  // largest may give 170 at most.
  if (!sales.empty() && sales.back().Rate() > largestRebate * sales.front().Rate())
    problems.push_back(Format("{} costs too much beside {}", sales.front().place, sales.back().place));
  return problems;
}

std::vector<Sale> InShop(std::string_view good, Vestra::PurchaseType way) {
  std::vector<Sale> sales;
  for (const BaseShopData& entry : DataShop::GetAllDatas()) {
    // Only entries that sell this good and nothing else count, because the price of a mixed one
    // cannot be split among its goods.
    const bool isAlone = entry.ItemKey == std::vector{std::string(good)} && entry.PurchaseType == way;
    if (isAlone)
      sales.push_back({entry.Key, entry.IsInStore ? entry.InAppUSD : entry.Cost, entry.ItemCount[0]});
  }
  return sales;
}

// --- Signs

std::optional<double> ValueOf(const Resources& parts);

// What a piece costs in the shops of the city: by itself, as what it places, or in the cheapest pack.
std::optional<double> ShopPriceOf(const ItemData& item) {
  // The first price found wins, and the packs are searched only when neither the item nor what it
  // places has one. A price can itself be in items, in which case ValueOf comes back here; that
  // ends at a currency or at something sold nowhere.
  if (item.Price) return ValueOf({item.Price});
  const auto entity = item.EntityId ? TheDataBase().GetEntityData(*item.EntityId) : nullptr;
  if (entity && entity->ShopData && entity->ShopData->Price) return ValueOf(*entity->ShopData->Price);
  std::optional<double> least;
  for (const auto& [id, pack] : TheDataBase().GetAllActionsData()) {
    if (!pack->NeedResources || !pack->Awards || pack->Awards->size() != 1) continue;
    const auto* sold = dynamic_cast<const ItemResource*>(&*pack->Awards->at(0));
    if (!sold || sold->ItemId != item.Id) continue;
    // A pack of 5 for 40 diamonds makes 8 for each. Starting from the whole pack's price changes
    // nothing, since one piece of it costs no more than that.
    if (const auto price = ValueOf(*pack->NeedResources))
      least = std::min(least.value_or(*price), *price / sold->Count());
  }
  return least;
}

// In diamonds, as dear as the game sells it. None when it is sold nowhere.
std::optional<double> ValueOf(const Resource& part) {
  // So 250 coins are worth 2.5 diamonds, and 30 energy are worth 3.
  constexpr double coins = 100, goods = 10, energy = 10;  // for a diamond
  switch (part.Type) {
    case AwardType::cash:
      return part.Count();
    case AwardType::money:
      return part.Count() / coins;
    case AwardType::material:
      return part.Count() / goods;
    case AwardType::energy:
      return part.Count() / energy;
    case AwardType::item: {
      const auto item = TheDataBase().GetItemData(dynamic_cast<const ItemResource&>(part));
      const auto price = item ? ShopPriceOf(*item) : std::nullopt;
      return price ? std::optional(*price * part.Count()) : std::nullopt;
    }
    // Any other kind has no price, and this makes every bundle that holds one unpriced as well.
    default:
      return std::nullopt;
  }
}

std::optional<double> ValueOf(const Resources& parts) {
  double sum = 0;
  for (const Ptr<Resource>& part : parts) {
    const auto value = ValueOf(*part);
    // One part without a price leaves the whole unknown; counting it as 0 would make an offer look
    // worse than it is. An empty list, though, is worth 0.
    if (!value) return std::nullopt;
    sum += *value;
  }
  return sum;
}

// What the bank gives for as many dollars.
double DiamondsFor(double dollars) {
  const auto packs = TheDataBase().BankDB->Rates();
  double rate = 0;
  for (const auto& pack : packs) {
    // The last pack that costs no more than the sum sets the rate, which takes the packs to be
    // ordered by rising price. With 500 for 5 dollars and 1200 for 10, 8 dollars go by the first
    // and give 800. Below the cheapest pack the rate stays 0. The 0.001 lets equal prices match
    // despite rounding.
    if (Dollars(pack->IAP) <= dollars + 0.001) rate = pack->FinalPack() / Dollars(pack->IAP);
  }
  return rate * dollars;
}

// Per cent that the offer saves beside the bank, and beside the price that it strikes out. None when its
// goods are sold nowhere else.
std::optional<double> SavedBy(const ActionData& offer) {
  // Paying 30 for what usually costs 40 saves 25 %; the result is negative when the offer is the
  // dearer way.
  const auto saved = [](double paid, double usual) { return 100 * (1 - paid / usual); };
  const auto value = ValueOf(offer.Awards.value_or(Resources()));
  if (!value) return std::nullopt;
  // Without a store product the offer is paid in the game's own resources. One that asks for
  // nothing counts as paid with 0 and saves 100 %.
  if (offer.IAP().empty())
    return saved(ValueOf(offer.NeedResources.value_or(Resources())).value_or(0), *value);
  const double dollars = Dollars(offer.IAP()), beside = saved(DiamondsFor(dollars), *value);
  // The smaller saving counts, so that a sign has to be true by both measures: 60 % beside the
  // bank and 50 % beside the old price make 50.
  return offer.OldPrice().empty() ? beside : std::min(beside, saved(dollars, Dollars(offer.OldPrice())));
}

// Who paid the struck-out price at the bank could buy no more than the offer gives.
void CheckOldPrice(const ActionData& offer, Problems& problems) {
  if (offer.OldPrice().empty()) return;
  // Rounded down, since nobody can buy part of a diamond.
  const double former = std::floor(DiamondsFor(Dollars(offer.OldPrice())));
  const auto value = ValueOf(offer.Awards.value_or(Resources()));
  // Goods without a known value are reported too, as worth 0, because the old price cannot be
  // justified by them.
  if (!value || *value < former)
    problems.push_back(Format("offer {} is worth {}, not {}", offer.Id, value.value_or(0), former));
}

// Whoever buys its goods one by one pays no less.
void CheckBundle(const ActionData& offer, Problems& problems) {
  // A gift has no price to compare, and a single good is no bundle. Goods without a known price
  // pass as well, because SavedBy then gives none.
  const bool isSold = !offer.IAP().empty() || offer.NeedResources;
  if (!isSold || !offer.Awards || offer.Awards->size() < 2) return;
  const auto saved = SavedBy(offer);
  if (saved && *saved < 0)
    problems.push_back(Format("offer {} costs {:.0f} % more than its goods", offer.Id, -*saved));
}

// Reads the first award alone, so the action must exist and list its diamonds there; value()
// throws when it has no awards.
int DiamondsOf(int action) { return TheDataBase().GetActionData(action)->Awards.value().at(0)->Count(); }

void CheckDiscount(const std::string& name, int percent, int action, Problems& problems) {
  const auto saved = SavedBy(*TheDataBase().GetActionData(action));
  // A sign may say less than the offer saves, never more. A saving of 49.6 % rounds to 50 and
  // still bears out a sign of 50.
  if (!saved || std::round(*saved) < percent)
    problems.push_back(
        Format("{}: offer {} says -{} % and saves {:.0f} %", name, action, percent, saved.value_or(0)));
}

// Two things have to hold: the count shown as usual is what the bank gives for the offer's price,
// and the offer gives at least what is promised, rounded down.
void CheckBonus(const std::string& name, int usual, double promised, int action, Problems& problems) {
  const auto& offer = *TheDataBase().GetActionData(action);
  if (usual != std::round(DiamondsFor(Dollars(offer.IAP()))))
    problems.push_back(Format("{}: the bank does not give {} for offer {}", name, usual, action));
  if (DiamondsOf(action) < std::floor(promised))
    problems.push_back(Format("{}: offer {} gives {}, not {}", name, action, DiamondsOf(action), promised));
}

// A sign stands beside the offer that it belongs to, or over all offers of a promotion.
void CheckSigns(const std::string& name, const JsonObject& part, Problems& problems) {
  // A percentage without an action beside it is passed over here; CheckPromotion handles the one
  // that stands for all of a promotion's offers.
  if (const auto percent = part.GetInt("cornerSignDiscount"); percent && part.Contains("actionId"))
    CheckDiscount(name, *percent, part.GetNonNullInt("actionId"), problems);
  if (const auto former = part.GetInt("oldPrice")) {  // of a level, which is sold nowhere else
    const int price =
        TheDataBase().GetActionData(part.GetNonNullInt("offer"))->NeedResources.value().at(0)->Count();
    if (*former > price) problems.push_back(Format("{}: nobody ever paid {} diamonds", name, *former));
  }
  // The factor multiplies the old count: 3 beside 100 promises 300.
  if (const auto factor = part.GetInt("benefitTextValue")) {
    const int usual = part.GetNonNullInt("oldCount");
    CheckBonus(name, usual, usual * *factor, part.GetNonNullInt("actionId"), problems);
  }
  // This one is in per cent on top of the base: a bonus of 30 on 50 promises 65.
  if (const auto bonus = part.GetInt("bonus")) {
    const int usual = part.GetNonNullInt("baseValue");
    CheckBonus(name, usual, usual * (1 + *bonus / 100.0), part.GetNonNullInt("awardId"), problems);
  }
  // Signs can sit at any depth of objects, so the function calls itself for each object and for
  // each one directly inside an array.
  for (const JsonObject::Member& member : part) {
    if (member.value.Kind() == JsonKind::Object) CheckSigns(name, member.value.AsObject(), problems);
    if (member.value.Kind() != JsonKind::Array) continue;
    for (const JsonValue& entry : member.value.AsArray())
      if (entry.Kind() == JsonKind::Object) CheckSigns(name, entry.AsObject(), problems);
  }
}

void CheckPromotion(const std::string& name, const JsonObject& promotion, Problems& problems) {
  CheckSigns(name, promotion, problems);
  const JsonObject parameters = promotion.GetObject("parameters").value_or(JsonObject());
  // This percentage holds for each offer in "awards", whose entries must then be plain action ids.
  // Entries that are objects carry their own signs, which CheckSigns has already found.
  const auto percent = parameters.GetInt("cornerSignDiscount");
  for (const JsonValue& action : promotion.GetArray("awards").value_or(JsonArray()))
    if (percent) CheckDiscount(name, *percent, action.ToInt(), problems);
}

// What the board's own counter asks for one piece; none when it is sold nowhere.
std::optional<double> CounterPriceOf(std::string_view good) {
  // The diamond is the measure itself, so it needs no look-up.
  if (good == "Diamond") return 1;
  std::optional<double> least;
  // The cheapest way to one piece counts: 10 for 50 diamonds and 1 for 6 make a price of 5.
  for (const Sale& sale : InShop(good, Vestra::PurchaseType::Diamond))
    least = std::min(least.value_or(sale.price), sale.price / sale.count);
  return least;
}

// Beside their goods these open a pass or a place.
constexpr std::string_view openings[] = {DataShop::PeriodicalPass, "AreaMysteryIsland"};

// A pack gives what the bank would for the same money, or more. It may say how much it saves, and strike out
// a price that its goods would have.
void CheckPack(const BaseShopData& pack, Problems& problems) {
  const bool saysSo = pack.DiscountedRate != 0 || !pack.SalePriceKey.empty();
  // A pack that makes a claim is checked wherever it stands. One that makes none is checked only
  // if it is in the store, has goods and opens nothing besides.
  if (!saysSo && (!pack.IsInStore || pack.ItemKey.empty() || std::ranges::count(openings, pack.TabID) > 0))
    return;
  double worth = 0;
  for (std::size_t i = 0; i < pack.ItemKey.size(); ++i) {
    const auto price = CounterPriceOf(pack.ItemKey[i]);
    if (!price && !saysSo) return;  // it is the only way to that
    // A claim cannot be borne out when one of the goods has no price, so that is a problem in
    // itself.
    if (!price)
      return problems.push_back(Format("{}: {} has no price to save on", pack.Key, pack.ItemKey[i]));
    worth += *price * pack.ItemCount[i];
  }
  const double usual = DiamondsFor(pack.InAppUSD);
  if (worth < std::floor(usual))
    problems.push_back(Format("{} is worth {}, and the bank gives {:.0f}", pack.Key, worth, usual));
  if (!saysSo) return;
  // A rate above 100 cannot be a saving and is read as extra goods. For a pack worth 300 where the
  // bank gives 100, that is 200 % more, while the saving on the same pack is 67 %.
  const bool saysMore = pack.DiscountedRate > 100;
  const double gain = 100 * (saysMore ? worth / usual - 1 : 1 - usual / worth);
  if (std::round(gain) < pack.DiscountedRate)
    problems.push_back(Format("{} says {} % and brings {:.0f} %", pack.Key, pack.DiscountedRate, gain));
  if (pack.SalePriceKey.empty()) return;
  // The key names another product, whose price in dollars is the one struck out; the pack must be
  // worth what the bank gives for that.
  const double former = DiamondsFor(DataShop::GetDataByProductId(pack.SalePriceKey)->InAppUSD);
  if (worth < former) problems.push_back(Format("{} is worth {}, not {}", pack.Key, worth, former));
}

template <class Enum>
bool Has(const std::vector<int>& numbers, Enum value) {
  // The tables keep these lists as plain numbers, so the enum's value has to be cast before it is
  // looked for.
  return Vestra::Contains(numbers, static_cast<int>(value));
}

struct Prices : TablesWorld {
  Prices() {
    Load();
    DataLoad::InitFromResources();
    DataShop::SetAllDatas();
  }
  ~Prices() {
    // FAIL_CHECK notes a failure and goes on, which lets all problems be listed; a check that
    // throws would end the program from within a destructor.
    for (const std::string& problem : problems) FAIL_CHECK(problem);
  }
  void Add(const Problems& found) { problems.insert(problems.end(), found.begin(), found.end()); }

  Problems problems;
};

}  // namespace

TEST_CASE_FIXTURE(Prices, "coins, energy and diamonds cost the same at every counter of both games") {
  std::vector<Sale> coins = InShop("Coin", Vestra::PurchaseType::Diamond);
  // The city's packs join the board's entries in one list, so that Unfair compares across the
  // games and not only within each.
  for (const auto& [id, pack] : tables.ResourceExchangeDB->GetExchangePackage(AwardType::money))
    coins.push_back({pack->PackageName, double(pack->CashPrice->Count()), pack->FinalPack()});
  Add(Unfair(coins));

  std::vector<Sale> energy = InShop("Energy", Vestra::PurchaseType::Diamond);
  for (const auto& item : tables.ItemsDB->GetAllItems(ItemSource::Buy)) {
    // Only an item that has a price and whose first bonus is energy belongs in this comparison.
    const bool isDrink = item->Price && item->Bonus && item->Bonus->at(0)->Type == AwardType::energy;
    if (isDrink)
      energy.push_back(
          {Format("item {}", item->Id), double(item->Price->Count()), item->Bonus->at(0)->Count()});
  }
  Add(Unfair(energy));

  // These are bought with money, so the prices in this list are dollars, unlike the two before.
  std::vector<Sale> diamonds = InShop("Diamond", Vestra::PurchaseType::InApp);
  for (const auto& pack : tables.BankDB->Rates())
    diamonds.push_back({pack->IAP, Dollars(pack->IAP), pack->FinalPack()});
  Add(Unfair(diamonds));

  // Shows that Unfair notices both faults: different counts for the same price, and a larger
  // purchase with a worse rate.
  CHECK(Unfair({{"bank", 100, 13000}, {"shop", 100, 2100}}).size() == 1);
  CHECK(Unfair({{"small", 3, 100}, {"large", 10, 30}}).size() == 1);
}

TEST_CASE_FIXTURE(Prices, "a wait on the board costs no more than the same wait in the city") {
  const auto check = [&](std::string_view name, int seconds, int price) {
    // The city works out its price from the length of the wait, while the board's tables state
    // theirs, so each row is asked about with its own seconds.
    const int usual =
        tables.SpeedUpCostDB->GetSpeedUpCost(TimeSpan::Seconds(seconds), SpeedUpCostType::craft);
    if (price > usual) problems.push_back(Format("{}: {} s cost {}, not {}", name, seconds, price, usual));
  };
  for (const auto& row : GDEDataManager::GetAllItems<GDEReachingProductData>()) {
    // The two lists belong together by index: the price at i is for the wait at i.
    for (std::size_t i = 0; i < row.SpeedUpJewel.size(); ++i)
      check(row.Name, row.ChargeTime[i], row.SpeedUpJewel[i]);
  }
  for (const auto& row : GDEDataManager::GetAllItems<GDEChestData>())
    check(row.Name, row.OpenTime, row.SpeedUpJewel);
  for (const auto& row : GDEDataManager::GetAllItems<GDEDisposableProductData>())
    check(row.Name, row.ChargeTime, row.SpeedUpJewel);
}

TEST_CASE_FIXTURE(Prices, "what an event's shop sells brings fewer points than it costs") {
  for (const auto& sold : GDEDataManager::GetAllItems<GDELobbyEventShopData>()) {
    const auto event = GDEDataManager::Get<GDELobbyEventData>(sold.LobbyEvent);
    // Only the event's own item, sold alone, is looked at here.
    if (!event || sold.ItemKey != std::vector{event->FlowerItemKey}) continue;
    // With 5 pieces of 10 points and a multiple of 2, the sale brings 100 points and must cost at
    // least 101. A multiple below 1 counts as 1.
    const int points =
        sold.ItemCount[0] * event->FlowerItemPoint * std::max(1, static_cast<int>(event->MultipleValue));
    // Equal is already too much, because the purchase would then pay for itself again and again.
    if (points >= sold.Cost)
      problems.push_back(Format("{} costs {} and brings {}", sold.Key, sold.Cost, points));
  }
}

TEST_CASE_FIXTURE(Prices, "a golden ticket has a gift for every step") {
  const auto checkStep = [&](std::string_view pass, int step, std::string_view golden) {
    // Step 0 is left out and may lack a gift.
    if (step > 0 && golden.empty()) problems.push_back(Format("{}: step {} has no golden gift", pass, step));
  };
  for (const auto& row : GDEDataManager::GetAllItems<GDESeasonPassStepData>())
    checkStep("the winter market", row.Step, row.RewardVip);
  for (const auto& row : GDEDataManager::GetAllItems<GDELobbyEventSeasonPassData>())
    checkStep(row.DataKey, row.Step, row.RewardVip);
}

TEST_CASE_FIXTURE(Prices, "a piggy bank is sold while an event takes its points, and loses none") {
  for (const auto& offer : GDEDataManager::GetAllItems<GDEShop_AdvancedData>()) {
    const auto bank = GDEDataManager::Get<GDEShop_PiggyBankData>(offer.ShopKey);
    // An advanced offer without a row of this kind is no piggy bank and is passed over.
    if (!bank) continue;
    const auto event = GDEDataManager::Get<GDELobbyEventData>(offer.LobbyEventEnd);
    const auto opening = GDEDataManager::Get<GDEShop_AdvancedConditionData>(offer.ShopKey + "_0");
    // Two things are needed: the event counts points from the shop, and the offer's first
    // condition, the one ending in "_0", ties it to that same event.
    const bool isTaken =
        event && Has(event->EarnPointType, AnalyticsController::EventPointEarnedCategory::Shop);
    const bool waitsForIt = event && opening &&
                            Has(opening->ConditionAnd, ShopAdvancedCondition::LobbyEventKeyList) &&
                            Vestra::Contains(opening->LobbyEventKeyList, event->Key);
    if (!isTaken || !waitsForIt) problems.push_back(Format("{}: no event takes its points", offer.ShopKey));
    // Energy is mostly spent one by one, and what is left of a point is cut off.
    for (const float points : bank->EarnPointRatioList) {
      if (points != std::trunc(points))
        problems.push_back(Format("{}: {} points for one energy", offer.ShopKey, points));
    }
  }
}

TEST_CASE_FIXTURE(Prices, "an offer gives as much as the bank, and as its signs promise") {
  const JsonObject calendar = JsonObject::Parse(*ReadContent("local/promotions.json"));
  // The calendar only lists file names; each of those files holds several promotions by name,
  // which are checked one by one.
  for (const JsonValue& file : calendar["files"].AsArray()) {
    const JsonObject entries = JsonObject::Parse(*ReadContent("local/promotions/" + file.AsText()));
    for (const JsonObject::Member& entry : entries)
      CheckPromotion(std::string(entry.key), entry.value.AsObject()["promotion"].AsObject(), problems);
  }
  for (const BaseShopData& pack : DataShop::GetAllDatas()) CheckPack(pack, problems);
  for (const auto& [id, offer] : tables.GetAllActionsData()) {
    CheckOldPrice(*offer, problems);
    CheckBundle(*offer, problems);
  }

  // A list of its own, so that the faults made on purpose below do not reach the fixture's report.
  Problems found;
  CheckPromotion("billiards",
                 JsonObject::Parse(R"({"awards": [{"actionId": 51035, "cornerSignDiscount": 90}]})"), found);
  CheckPromotion("bank", JsonObject::Parse(R"({"baseValue": 50, "bonus": 300, "awardId": 54030})"), found);
  // A copy, so the changes below leave the shop's table as it is.
  BaseShopData pack = DataShop::EntryOf("GardenerPack_0");
  pack.DiscountedRate = 150;
  CheckPack(pack, found);
  // Without a rate and a struck-out price the pack claims nothing, and what remains is the
  // comparison with the bank, which only 10 of its first good must fail.
  pack.DiscountedRate = 0;
  pack.SalePriceKey = "";
  pack.ItemCount[0] = 10;
  CheckPack(pack, found);
  CHECK(found.size() == 4);
}
