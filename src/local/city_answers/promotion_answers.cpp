/*
 * Keeps the variables and states of promotions for the game and reads them back. The answers work
 * on the city's "promotions" section, with the promotion's id as text for the key. ListedPromotion
 * reads the same places, so a variable set here, such as "stage" or "canTakeAward", also steers
 * what it does.
 */
#include "local/city.h"

// What the promotions remember of the player.
namespace Vestra {

using namespace platform;

namespace {

std::string Id(const JsonObject& question) { return std::to_string(question.GetNonNullInt("promotion_id")); }

JsonObject Variables(LocalCity& city, const JsonObject& question) {
  return SectionOf(SectionOf(city.Section("promotions"), "vars"), Id(question));
}

JsonObject SetPromotionVar(LocalCity& city, const JsonObject& question) {
  const std::string name = question.GetNonEmptyString("name");
  // A question without "value" removes the variable. A null that is sent counts as a value and is
  // stored, unlike in SetClientVar.
  if (const JsonValue* value = question.Find("value")) {
    Variables(city, question).Set(name, *value);
  } else {
    Variables(city, question).Remove(name);
  }
  return {};
}

JsonObject GetPromotionVar(LocalCity& city, const JsonObject& question) {
  const JsonValue* value = Variables(city, question).Find(question.GetNonEmptyString("name"));
  return {{"var", value ? *value : JsonValue()}};
}

// A promotion is in one state. The failed ones have the time of their failure.
JsonObject SetPromotionState(LocalCity& city, const JsonObject& question) {
  // The id leaves each of the four sections before it enters one, so it never stands in two. With
  // an empty state it stays in none, which ListedPromotion::State reads as waitToStart.
  const JsonObject states = SectionOf(city.Section("promotions"), "states");
  for (const char* state : {"showed", "started", "finished", "failed"})
    SectionOf(states, state).Remove(Id(question));
  const std::string state = question.GetText("state");
  if (state == "waitToStart" || state == "canTakeAward" || state.empty()) return {};
  SectionOf(states, state).Set(Id(question), ServerSeconds());
  return {};
}

JsonObject GetPromotions(LocalCity& city, const JsonObject&) { return city.Section("promotions"); }

JsonObject GetPaymentSum(LocalCity& city, const JsonObject&) {
  return {{"count", city.Profile().GetNumber("paymentSum", 0)}};
}

const CityAnswers answers{
    {"Promotion\\SetPromotionVar", SetPromotionVar},  {"Promotion\\GetPromotionVar", GetPromotionVar},
    {"Promotion\\PromotionState", SetPromotionState}, {"Promotion\\RestartPromotion", SetPromotionState},
    {"Promotion\\GetPromotions", GetPromotions},      {"Promotion\\GetPaymentSumByTime", GetPaymentSum},
};

}  // namespace
}  // namespace Vestra
