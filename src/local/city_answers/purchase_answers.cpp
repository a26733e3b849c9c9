/*
 * Sells items, drinks and resources for the game's currencies, and trades the offers of the action
 * table. Prices come from the shipped tables and the game's own classes, not from the question. An
 * offer passes through TradeOffer, which checks it, takes what it costs, counts the use and hands
 * out the awards. The counts lie in the city's "promotions" section, "today" beside "total";
 * "today" is emptied when a session starts on a new day and before each count.
 */
#include <algorithm>

#include "city/config/configs_lib/item_tables.h"
#include "city/config/configs_lib/quest_tables.h"
#include "city/config/goods/items_db.h"
#include "city/config/prices/resource_exchange_db.h"
#include "city/promotions/bank_sales/month_card_days.h"
#include "local/city/city_clock.h"
#include "local/city/city_tables.h"
#include "local/city_answers/offers.h"
#include "local/city_answers/promotions/listed_promotion.h"
#include "local/shipped_table.h"

// What the player buys with the game's own currencies, at the prices that the game itself works out.
namespace Vestra {

using namespace platform;

namespace {

// A row without a price in money or cash is refused like an unknown id.
const ConfigsLib::DbItem& ItemForSale(int id) {
  const ConfigsLib::DbItem* row = CityTables::ItemRow(id);
  if (!row || !(row->Money || row->Cash)) Raise("Item {} is not for sale", id);
  return *row;
}

void Charge(LocalCity& city, const Ostrel::Resource& price) { city.Add(NameOf(price.Type), -price.Count()); }

JsonObject BuyItems(LocalCity& city, const JsonObject& question) {
  // An id that stands twice in the list is bought and charged twice.
  for (const JsonValue& id : ListOf(question, "itemIds")) {
    const auto item = New<Ostrel::ItemData>(ItemForSale(id.ToInt()));
    Charge(city, *item->Price);
    city.Add("item", 1, item->Id);
  }
  return {};
}

// Of a drink the player may take just so many points as his pool lacks.
JsonObject BuyItemAndUse(LocalCity& city, const JsonObject& question) {
  const ConfigsLib::DbItem& row = ItemForSale(question.GetNonNullInt("itemId"));
  const auto drink = New<Ostrel::ItemData>(row);
  // With a "count" the price is that of the points, and only the item's first bonus resource is
  // credited. Without one, the full price brings all of its bonuses.
  if (const auto points = question.GetInt("count")) {
    // Refused before anything is charged.
    if (*points < 1) Raise("{} points of item {} were asked for", *points, row.Id);
    Charge(city, *New<Ostrel::Resource>(drink->Price->Type, drink->PriceOfPoints(*points)));
    city.Add(NameOf(row.BonusResources.at(0).Type), *points);
  } else {
    Charge(city, *drink->Price);
    city.AddAwards(CityTables::Drop(row.BonusResources));
  }
  return {};
}

// A pack, or as much as was missing.
JsonObject BuyResource(LocalCity& city, const JsonObject& question) {
  const std::string resource = question.GetNonEmptyString("resource");
  const Ostrel::AwardType type = Ostrel::ParseAwardType(resource);
  const auto exchange = ShippedHandler<Ostrel::ResourceExchangeDB>();
  // A "package_id" picks a fixed pack with its own price and contents, and "quantity" is then not
  // read.
  if (const auto id = question.GetInt("package_id")) {
    const auto& pack = exchange->GetExchangePackage(type).Get(*id);
    city.Add("cash", -pack.CashPrice->Count());
    city.Add(resource, pack.FinalPack());
    return {};
  }
  const int quantity = question.GetNonNullInt("quantity");
  city.Add("cash", -exchange->GetCurrencyPrice(type, quantity).Cash->Count());
  city.Add(resource, quantity);
  return {};
}

// --- Offers

JsonObject OfferUses(LocalCity& city) { return SectionOf(city.Section("promotions"), "awards"); }

void BeginDayOfOffers(LocalCity& city) {
  const JsonObject uses = OfferUses(city);
  // Days are whole multiples of 86400 seconds, so second 86399 belongs to day 0 and 86400 to day
  // 1. Only "today" is cleared. last_time is left as it is, since CountOffer sets it.
  if (uses.GetLong("last_time", 0) / 86400 != ServerSeconds() / 86400) SectionOf(uses, "today").Clear();
}

// The game notes it too, but only when it has heard of the award: it may have ended before.
void NoteDayOfMonthCard(LocalCity& city, int awardId) {
  const auto card = ListedPromotion::Running(city, Ostrel::PromotionType::cash_month_card);
  if (!card || card->Parameters().GetInt("dailyAwardId") != awardId) return;
  // The variable holds its state as text, so it is parsed, extended and written back whole.
  const JsonObject state = JsonObject::Parse(card->Vars().GetText("state", "{}"));
  const auto start = static_cast<double>(state.GetLong("start_time", 0) - ServerLead());
  const Ostrel::MonthCardDays days(DateTime::FromUnixSeconds(start),
                                   card->Parameters().GetInt("refreshInterval", 86400));
  ListOf(state, "claim_progress").Add(days.Today());
  card->Vars().Set("state", state.ToJson());
}

// The checks come before anything is taken, so a refused offer costs nothing. The award's question
// may name a promotion, which then counts the award as well.
JsonArray TradeOffer(LocalCity& city, int id, const JsonObject& question) {
  const auto& offers = ShippedTable<ConfigsLib::DbActions>();
  const auto offer = std::ranges::find(offers, id, &ConfigsLib::DbAction::Id);
  if (offer == offers.end()) Raise("There is no offer {}", id);
  // An offer of the store passes only when it also asks for resources that can be taken here.
  if (offer->Iap && offer->NeedResources.empty()) Raise("Offer {} is sold only in the store", id);
  const int uses = SectionOf(OfferUses(city), "total").GetInt(std::to_string(id), 0);
  // A LimitTotal of 0 means no limit. With a limit of 3, the fourth trade finds 3 uses and is
  // refused.
  if (offer->LimitTotal > 0 && uses >= offer->LimitTotal) Raise("Offer {} is used up", id);
  for (const ConfigsLib::DbResource& need : offer->NeedResources)
    city.Add(NameOf(need.Type), -need.Count, need.ItemId);
  CountOffer(city, id);
  // Drawn once, so that the answer shows just what the city received.
  const JsonArray awards = CityTables::Drop(offer->Awards);
  city.AddAwards(awards);
  NoteDayOfMonthCard(city, id);
  if (question.Contains("promotion_id"))
    ListedPromotion::Asked(city, question).CountAward(id, question.GetBool("stop", false));
  return awards;
}

JsonObject GetAward(LocalCity& city, const JsonObject& question) {
  return {{"awards", TradeOffer(city, question.GetNonNullInt("award_id"), question)}};
}

// Answers one list of awards for each id, in the order asked. A "promotion_id" in the question
// applies to every one of them.
JsonObject GetAwardList(LocalCity& city, const JsonObject& question) {
  const JsonArray lists;
  for (const JsonValue& id : ListOf(question, "award_ids")) lists.Add(TradeOffer(city, id.ToInt(), question));
  return {{"awards", lists}};
}

// Covers a day that changed between sessions; CountOffer covers a midnight within one.
const SessionSteps offerSteps{{"offers", BeginDayOfOffers}};

const CityAnswers purchaseAnswers{
    {"BuyItems", BuyItems}, {"BuyItemAndUse", BuyItemAndUse}, {"Bank\\BuyResource", BuyResource},
    {"GetAward", GetAward}, {"GetAwardList", GetAwardList},
};

}  // namespace

// The day must be begun before last_time is set. The other way round both times would fall on the
// same day, and yesterday's counts would stay in "today".
void CountOffer(LocalCity& city, int actionId) {
  BeginDayOfOffers(city);
  OfferUses(city).Set("last_time", ServerSeconds());
  for (const char* period : {"today", "total"}) {
    const JsonObject counts = SectionOf(OfferUses(city), period);
    counts.Set(std::to_string(actionId), counts.GetInt(std::to_string(actionId), 0) + 1);
  }
}

}  // namespace Vestra
