// What the game tells and asks of its promotions.

#include "local/city_answers/promotions/listed_promotion.h"

namespace Vestra {

using namespace platform;

namespace {

// A question without a "value" removes the variable.
JsonObject SetPromotionVar(LocalCity& city, const JsonObject& question) {
  const JsonObject vars = ListedPromotion::Asked(city, question).Vars();
  const std::string name = question.GetNonEmptyString("name");
  if (const JsonValue* value = question.Find("value")) {
    vars.Set(name, *value);
  } else {
    vars.Remove(name);
  }
  return {};
}

// A variable that was never set is answered with an empty value, not with an error.
JsonObject GetPromotionVar(LocalCity& city, const JsonObject& question) {
  const JsonValue* value =
      ListedPromotion::Asked(city, question).Vars().Find(question.GetNonEmptyString("name"));
  return {{"var", value ? *value : JsonValue()}};
}

JsonObject SetPromotionState(LocalCity& city, const JsonObject& question) {
  ListedPromotion::Status state;
  // The name is checked before the promotion is looked up, so an unknown state changes nothing.
  if (!FromName(question.GetText("state"), state))
    Raise("A promotion cannot be {}", question.GetText("state"));
  ListedPromotion::Asked(city, question).Enter(state);
  return {};
}

// The whole section goes out as it is stored, with the records that the calendar and the offers
// keep in it.
JsonObject GetPromotions(LocalCity& city, const JsonObject&) { return city.Section("promotions"); }

// --- More time. The game keeps the new end in the promotion's variables.

JsonObject RestartPromotion(LocalCity& city, const JsonObject& question) {
  const auto promotion = ListedPromotion::Asked(city, question);
  promotion.RemoveItems("removeItemsOnRestart");
  promotion.JoinContest();
  return {};
}

JsonObject ProlongPromotion(LocalCity& city, const JsonObject& question) {
  const auto promotion = ListedPromotion::Asked(city, question);
  const JsonObject offer = promotion.Listing()["prolongations"].AsObject();
  const int time = offer.GetInt("time", 0), cost = offer.GetInt("cost", 0);
  // Counts from the later of now and the present end. With a time of 3600, a promotion that has
  // 600 seconds left ends 4200 seconds from now; one that ended long ago, or has no "endTime",
  // ends 3600 seconds from now.
  const std::int64_t end = std::max(ServerSeconds(), promotion.Vars().GetLong("endTime", 0)) + time;
  city.Add("cash", -cost);
  promotion.Vars().Set("endTime", end);
  promotion.JoinContest();
  return {{"prolonged_end_time", end}, {"next_prolongation_time", time}, {"next_prolongation_price", cost}};
}

// --- Items

bool IsFirstTime(const ListedPromotion& promotion, std::string_view flag) {
  // Asking uses up the first time, because the flag is set in the same call. Call it only where
  // the action follows at once. The flag lies in the listing and lasts as long as that does.
  const bool isDone = promotion.Listing().GetBool(flag, false);
  promotion.Listing().Set(flag, true);
  return !isDone;
}

JsonObject GiveStartGifts(LocalCity& city, const JsonObject& question) {
  const auto promotion = ListedPromotion::Asked(city, question);
  if (IsFirstTime(promotion, "isStartGiftsGiven")) city.AddAwards(ListOf(promotion.Listing(), "startGifts"));
  return {};
}

JsonObject RemoveItemsAtShowed(LocalCity& city, const JsonObject& question) {
  const auto promotion = ListedPromotion::Asked(city, question);
  if (IsFirstTime(promotion, "hasRemoveItemsAtShowed")) promotion.RemoveItems("removeItemsAtShowed");
  return {};
}

JsonObject ExchangeItems(LocalCity& city, const JsonObject& question) {
  const JsonArray awards;
  // The parameters map an item's id to a list whose first element is the award for one piece.
  // Three pieces at a count of 5 give a count of 15.
  for (const auto& [id, worth] : SectionOf(ListedPromotion::Asked(city, question).Parameters(), "items")) {
    const int pieces = city.Section("inventory").GetInt(id, 0);
    if (pieces == 0) continue;
    city.Add("item", -pieces, JsonValue(id).ToInt());
    // Going through text makes a copy of its own. Setting the count on the original would change
    // the promotion's parameters, and the next exchange would multiply an amount already
    // multiplied.
    const JsonObject award = JsonObject::Parse(worth.AsArray()[0].ToJson());
    award.Set("count", award.GetNonNullInt("count") * pieces);
    awards.Add(award);
  }
  return city.Give(awards);
}

// The clock of gifts for spending runs before he first looks at them, and what he pays then counts as well.
std::int64_t BeginningOfClock(LocalCity& city, std::int64_t firstLook) {
  std::int64_t beginning = firstLook;
  for (const ListedPromotion& gifts : ListedPromotion::All(city)) {
    // Only gifts that had not ended at the first look move the beginning, and only backwards. With
    // a first look at 1000 and a "from" of 400, an end at 2000 gives 400, while an end at 900
    // leaves 1000.
    if (gifts.Is(Ostrel::PromotionType::total_pay_gift) && firstLook < gifts.EndTime())
      beginning = std::min(beginning, gifts.Listing().GetLong("from", firstLook));
  }
  return beginning;
}

// Without a "time" the clock begins at 0, so payments of any age count. A payment made at the very
// second of the beginning counts too.
JsonObject GetPaymentSumByTime(LocalCity& city, const JsonObject& question) {
  const std::int64_t begin = BeginningOfClock(city, question.GetLong("time", 0));
  int dollars = 0;
  for (const auto& [_, value] : city.Section("transactions")) {
    const JsonObject payment = value.AsObject();
    if (payment.GetLong("time", 0) >= begin) dollars += payment.GetInt("dollars", 0);
  }
  return {{"count", dollars}};
}

const CityAnswers promotionAnswers{
    {"Promotion\\SetPromotionVar", SetPromotionVar},
    {"Promotion\\GetPromotionVar", GetPromotionVar},
    {"Promotion\\PromotionState", SetPromotionState},
    {"Promotion\\GetPromotions", GetPromotions},
    {"Promotion\\RestartPromotion", RestartPromotion},
    {"Promotion\\ProlongPromotion", ProlongPromotion},
    {"Promotion\\GiveStartGifts", GiveStartGifts},
    {"Promotion\\RemoveItemsAtShowed", RemoveItemsAtShowed},
    {"Promotion\\ExchangeItems", ExchangeItems},
    {"Promotion\\GetPaymentSumByTime", GetPaymentSumByTime},
};

}  // namespace
}  // namespace Vestra
