/*
 * Checks small rules on which promotions rest: the range of a trigger, the progress bar of gifts
 * for spending, the paths of the templates and the text of a tile's timer. Each case compares
 * results with values worked out by hand, and only the timer case runs inside the World fixture.
 */
#include "city/offer_windows/widgets/promotion_timers.h"
#include "city/promotions/kinds/total_pay_gift_promotion.h"
#include "city/promotions/promotion_ui_paths_resolver.h"
#include "city/promotions/triggers/configured_triggers.h"
#include "platform/loop/world.h"

namespace Ostrel {

using namespace platform;

TEST_CASE("a trigger's range compares in four ways, and any other lets all pass") {
  const auto passing = [](std::string_view json) {
    const TriggerRange range = TriggerRange::Read(JsonObject::Parse(json));
    // Collects those of the numbers 1 to 5 that pass, so "34" means that 3 and 4 alone are in the
    // range.
    std::string digits;
    for (int number = 1; number <= 5; ++number)
      digits += range.Contains(number) ? std::to_string(number) : "";
    return digits;
  };
  CHECK(passing("{}") == "12345");
  CHECK(passing(R"({"from": {"value": 2, "compare": ">"}, "to": {"value": 4, "compare": "<="}})") == "34");
  CHECK(passing(R"({"from": {"value": 2, "compare": ">="}, "to": {"value": 4, "compare": "<"}})") == "23");
  // Neither end limits here: "==" is not one of the four comparisons, and the other end names
  // none.
  CHECK(passing(R"({"from": {"value": 2, "compare": "=="}, "to": {"value": 4}})") == "12345");
  CHECK_THROWS(passing(R"({"from": {"compare": ">"}})"));
}

TEST_CASE("each gift for spending has the same stretch of the bar") {
  const std::vector<float> targets{10, 30, 60};
  CHECK(TotalPayGiftPromotion::ProgressOf(0, targets) == 0);
  CHECK(TotalPayGiftPromotion::ProgressOf(4, targets) == doctest::Approx(0.4 / 3));
  // The first third is full, and 20 lies halfway from 10 to 30, so (1 + 0.5) / 3 = 0.5.
  CHECK(TotalPayGiftPromotion::ProgressOf(20, targets) == doctest::Approx(0.5));
  CHECK(TotalPayGiftPromotion::ProgressOf(60, targets) == 1);
  // Equal targets are reached together: two of four stretches are full, which gives 0.5.
  CHECK(TotalPayGiftPromotion::ProgressOf(10, {10, 10, 20, 30}) == doctest::Approx(0.5));
}

TEST_CASE("only some kinds of promotions have a folder for each prefix") {
  using namespace PromotionUiPathsResolver;
  using enum PromotionType;
  CHECK(GetMainWindowPrefabPath(sale_chain, "P") == "Prefabs/UI/Windows/Promotions/SaleChain/P/PWindow");
  // Has a folder of its own but none for the prefix; come_back below has neither.
  CHECK(GetMainWindowPrefabPath(quest_chain, "P") == "Prefabs/UI/Windows/Promotions/QuestChain/PWindow");
  CHECK(GetMainWindowPrefabPath(come_back, "P") == "Prefabs/UI/Windows/Promotions/PWindow");
  CHECK(GetSideButtonPath(shop, "P") == "Prefabs/UI/HUD/PromotionsSideButtons/BingoShop/PButton");
}

TEST_CASE_FIXTURE(World, "a tile's timer shows its two largest units") {
  const auto timer = New<PromotionElementTimer>();
  timer->seperator = " ";
  CHECK(timer->FormatString(TimeSpan::Hours(29)) == "01D 05H");
  CHECK(timer->FormatString(TimeSpan::Minutes(125)) == "02:05");
  // The same text as for 125 minutes: the units shown are hours and minutes there, minutes and
  // seconds here.
  CHECK(timer->FormatString(TimeSpan::Seconds(125)) == "02:05");
}

}  // namespace Ostrel
