/*
 * Plays two kinds of game for the city: stamp draws and scratch cards. A purchase finds its
 * promotion's listing, uses a free turn or charges the price, and draws by weight from a pool kept
 * in that listing. The JSON objects are handles onto stored state, so a Set on a const object
 * changes the listing itself. Stamps pay out at once. A scratch card is first held in the listing
 * and pays only when its awards are collected, which also makes room for the next card.
 */
#include <algorithm>

#include "local/city_answers/promotions/listed_promotion.h"
#include "platform/object/random.h"

// The games of chance. Each keeps its state in its promotion's listing, where the game reads it at the start.
namespace Vestra {

using namespace platform;

namespace {

void ChargePrice(LocalCity& city, const JsonArray& price) {
  for (const JsonValue& element : price) {
    const JsonObject part = element.AsObject();
    city.Add(part.GetText("type"), -part.GetNonNullInt("count"), part.GetInt("itemId", 0));
  }
}

// One of the entries that have not dropped, by their "weight". None when all have.
std::optional<JsonObject> DrawFromPool(const JsonArray& pool) {
  // A single pass is enough: an entry replaces the one drawn before it with the chance weight /
  // total so far. With weights 1 and 3 the first is taken for certain, then the second replaces it
  // in 3 of 4 cases.
  std::optional<JsonObject> drawn;
  int total = 0;
  for (const JsonValue& element : pool) {
    const JsonObject entry = element.AsObject();
    const int weight = entry.GetBool("isDropped", false) ? 0 : entry.GetInt("weight", 1);
    total += weight;
    // The test of the weight comes first, so that no number is drawn from an empty range while
    // total is still 0.
    if (weight > 0 && RandomInt(0, total) < weight) drawn = entry;
  }
  return drawn;
}

// --- Stamps

// The game's midnight and ours may lie a moment apart, so the days are counted from the beginning.
void CountFreeDraw(const JsonObject& listing, const JsonObject& lottery) {
  constexpr int day = 86400;
  const int taken = lottery.GetInt("freeDraws", 0);
  // The difference is 0 on the first day, so one draw passes (0 > 0 is false) and a second is
  // refused (1 > 0). A day without a draw is not lost, since only the sum is compared. The 60
  // seconds let a draw just before midnight count for the next day.
  if (taken > (ServerSeconds() + 60) / day - listing.GetLong("from", ServerSeconds()) / day)
    Raise("The free draw of today has been taken");
  lottery.Set("freeDraws", taken + 1);
}

JsonObject BuyLotteryStamps(LocalCity& city, const JsonObject& question) {
  const JsonObject listing = ListedPromotion::Asked(city, question).Listing();
  const JsonObject lottery = listing["lottery_stamps"].AsObject();
  const JsonObject status = lottery["lotteryStampsStatus"].AsObject();
  const bool isFree = question.GetBool("is_free", false),
             isOne = isFree || question.GetBool("buy_once", true);
  if (isFree) {
    CountFreeDraw(listing, lottery);
  } else {
    ChargePrice(city, ListOf(status, isOne ? "priceOnce" : "priceTen"));
  }
  const JsonArray awards;
  int packet = 0;
  for (int left = isOne ? 1 : 10; left > 0; --left) {
    // Nothing is marked as dropped here, so one entry can come several times among ten. value()
    // throws when the pool has nothing to draw.
    const JsonObject entry = DrawFromPool(ListOf(status, "awardsStatuses")).value();
    packet = entry.GetNonNullInt("packetId");
    awards.Add(ListOf(entry, "awards")[0]);
  }
  city.AddAwards(awards);
  return {{"packet", packet}, {"awards", awards}, {"lotteryStampsStatus", status}};
}

// --- Scratch cards. A card has the id of its promotion, of which the player holds one at a time.

ListedPromotion ScratchPromotion(LocalCity& city, int lotteryId) {
  for (const ListedPromotion& promotion : ListedPromotion::All(city)) {
    if (promotion.Listing().Contains("scratch_cards") &&
        promotion.Parameters().GetInt("scratch_cards_lottery_id") == lotteryId)
      return promotion;
  }
  Raise("There are no scratch cards {}", lotteryId);
}

JsonArray HeldCards(const ListedPromotion& promotion) {
  // This is the stored list, not a copy: the Add and Clear of the callers change the listing.
  return ListOf(promotion.Listing()["scratch_cards"].AsObject(), "scratchCards");
}

// One slot always wins. The first prize of the pool is the jackpot.
JsonArray DrawSlots(const JsonObject& lottery, const JsonArray& pool) {
  const JsonArray slots;
  const int count = lottery.GetNonNullInt("slots"), sureSlot = RandomInt(0, count);
  for (int slot = 0; slot < count; ++slot) {
    const bool isBlank = slot != sureSlot && RandomInt(0, 100) < lottery.GetInt("blankPercent", 0);
    const auto prize = isBlank ? std::nullopt : DrawFromPool(pool);
    // The mark lands on the pool's own entry, so neither a later slot nor a later card can draw
    // this prize again. Once the pool is used up, slots get an empty list of awards.
    if (prize) prize->Set("isDropped", true);
    slots.Add(JsonObject{{"awards", prize ? ListOf(*prize, "awards") : JsonArray()},
                         {"isScratched", false},
                         {"isJackpot", prize && *prize == pool[0].AsObject()}});
  }
  return slots;
}

JsonObject BuyScratchCard(LocalCity& city, const JsonObject& question) {
  const ListedPromotion promotion = ScratchPromotion(city, question.GetNonNullInt("lotteryId"));
  const JsonObject lottery = promotion.Listing()["scratch_cards"].AsObject();
  const JsonObject status = lottery["lotteryStatus"].AsObject();
  // Refused before the free card or the price is taken.
  if (!HeldCards(promotion).IsEmpty()) Raise("The last scratch card has not been collected");
  if (const int free = status.GetInt("freeCardsLeft", 0); free > 0) {
    status.Set("freeCardsLeft", free - 1);
  } else {
    ChargePrice(city, ListOf(status, "cardPrice"));
  }
  const JsonObject card{{"scratchCardId", promotion.Id},
                        {"slots", DrawSlots(lottery, ListOf(status, "awardStatuses"))}};
  HeldCards(promotion).Add(card);
  return {{"scratchCard", card}, {"lotteryStatus", status}};
}

// A card's id is its promotion's id, so it leads straight to the listing without a search.
JsonArray AskedCards(LocalCity& city, const JsonObject& question) {
  return HeldCards({city, question.GetNonNullInt("scratchCardId")});
}

// Only notes that the slot has been opened. What it holds was settled at the purchase and is
// handed out by GetCardAwards.
JsonObject ScratchSlot(LocalCity& city, const JsonObject& question) {
  const JsonArray slots = ListOf(AskedCards(city, question)[0].AsObject(), "slots");
  slots[question.GetNonNullInt("slotIndex")].AsObject().Set("isScratched", true);
  return {};
}

// Pays for all slots, scratched or not. The list must be emptied afterwards, or BuyScratchCard
// would refuse the next card.
JsonObject GetCardAwards(LocalCity& city, const JsonObject& question) {
  const JsonArray cards = AskedCards(city, question);
  for (const JsonValue& slot : ListOf(cards[0].AsObject(), "slots"))
    city.AddAwards(ListOf(slot.AsObject(), "awards"));
  cards.Clear();
  return {};
}

const CityAnswers lotteryAnswers{{"Promotion\\BuyLotteryStamps", BuyLotteryStamps},
                                 {"ScratchCards\\BuyScratchCard", BuyScratchCard},
                                 {"ScratchCards\\ScratchSlot", ScratchSlot},
                                 {"ScratchCards\\GetCardAwards", GetCardAwards}};

}  // namespace
}  // namespace Vestra
