#include "local/city/city.h"
#include "platform/object/random.h"

// The wheel of fortune.
namespace Vestra {

using namespace platform;

namespace {

JsonObject WheelSettings(LocalCity& city) { return SectionOf(city.Section("luckyWheel"), "settings"); }

// The game adds a gift itself when it has shown it, so the profile that announces it must not hold it yet.
void CreditWheelGift(LocalCity& city) {
  const JsonObject wheel = city.Section("luckyWheel");
  if (const auto gift = wheel.GetObject("awards")) city.AddAwards(ListOf(*gift, "imessage"));
  wheel.Remove("awards");
}

// Who has a wheel and comes back after some days gets a spin.
void WelcomeBack(LocalCity& city) {
  constexpr int secondsAway = 3 * 86400;
  CreditWheelGift(city);
  const JsonObject wheel = city.Section("luckyWheel"), settings = WheelSettings(city);
  const bool wasAway = ServerSeconds() - wheel.GetLong("lastVisit", ServerSeconds()) >= secondsAway;
  wheel.Set("lastVisit", ServerSeconds());
  if (!wasAway || !FindIn(city.List("entities"), "entityId", settings.GetInt("entity_id", 0))) return;
  const JsonObject coupon{{"type", "item"}, {"itemId", SectionOf(settings, "cost")["item"]}, {"count", 1}};
  wheel.Set("awards", JsonObject{{"imessage", JsonArray::Of(coupon)}});
}

JsonObject GetWheel(LocalCity& city, const JsonObject&) {
  CreditWheelGift(city);
  return city.Section("luckyWheel");
}

JsonObject SpinWheel(LocalCity& city, const JsonObject& question) {
  CreditWheelGift(city);
  const JsonObject cost = SectionOf(WheelSettings(city), "cost");
  if (question.GetText("spin_method") == "item") {
    city.Add("item", -1, cost.GetNonNullInt("item"));
  } else {
    city.Add("cash", -cost.GetInt("cash", 0));
  }
  const JsonObject wheel = SectionOf(city.Section("luckyWheel"), "wheel");
  const JsonArray sectors = ListOf(wheel, "sectors");
  const int stop = RandomInt(0, static_cast<int>(sectors.Size()));
  const JsonObject answer =
      city.Give(sectors.IsEmpty() ? JsonArray() : ListOf(sectors[stop].AsObject(), "awards"));
  wheel.Set("isFirstWheel", false);
  answer.Set("sector_id", stop + 1);
  answer.Set("wheel", wheel);
  return answer;
}

const SessionSteps wheelSteps{{"wheel", WelcomeBack}};
const CityAnswers wheelAnswers{{"LuckyWheel\\GetWheel", GetWheel}, {"LuckyWheel\\SpinWheel", SpinWheel}};

}  // namespace
}  // namespace Vestra
