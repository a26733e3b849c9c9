// Offers, gifts and events whose time runs out.

#include "city/config/database/data_base_controller.h"
#include "city/economy/client_settings.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/economy/inventory.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/offer_windows/billing_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/kinds/award_sale_chain_promotion.h"
#include "city/promotions/kinds/offer_list_promotions.h"
#include "city/promotions/kinds/store_offer_promotions.h"
#include "city/promotions/lotteries/lottery_promotions.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/events/random_quest_promotion.h"
#include "city/quests/quest_manager.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/garden.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/store.h"
#include "journeys/kit/windows.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/dialogue_data_local.h"
#include "local/city/city.h"
#include "savedata/document/user_data.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;
using enum PromotionStatus;

namespace {

constexpr int kTheatre = 15234, kFairToken = 601, kFilmRoll = 610, kMuseum = 44, kCottage = 11;

// A player whose offers run out while he plays, is busy or is away. ComesTooLate notes in
// isPlacing and isListening what kept him busy, and FindsTimeForNews reads these flags to finish
// just that, so it has to come later in the same test.
struct Latecomer : Mayor {
  template <class Kind>
  static Kind& The() {
    // Takes the first promotion of the kind, so a test has to begin with one, and a second of the
    // same kind would not be reached.
    return *ThePromotions().GetPromotions<Kind>().at(0);
  }
  static PromotionStatus StatusOf(PromotionType type) {
    return ThePromotions().GetPromotionWithType(type)->Status();
  }

  void StartsAllOffers() {
    for (const Ptr<Promotion>& promotion : PromotionsController::List(ThePromotions().Promotions()))
      promotion->StartIfShown();
  }
  // The free step, and then two for five dollars, without the building that they bring.
  void TakesStep(int step) {
    // Step 0 is collected with GetStageAward; every later one runs the BuyAction of the offer with
    // the same index.
    auto& chain = The<AwardSaleChainPromotion>();
    if (step == 0) {
      chain.GetStageAward();
    } else {
      chain.Offers[step].Data->BuyAction->Execute();
    }
    // The stage counts the steps taken, so they must go in order from 0: after TakesStep(1) it has
    // to be 2, and Offers[2] comes next.
    WaitsUntil("the next step is free", [&] { return chain.CurrentStage() == step + 1; });
  }
  void BuysCard() {
    The<ScratchCardPromotion>().BuyCard({});
    // Card is empty until the purchase has gone through. After this wait a test may read the
    // card's awards.
    WaitsUntil("he has a card", [&] { return The<ScratchCardPromotion>().Card.has_value(); });
  }

  // After four days: with the game left open, or closed.
  void ComesTooLate() {
    // The framework runs the whole test anew for each SUBCASE, with a new fixture, so every run
    // meets one of these four ends and starts with both flags false.
    SUBCASE("online") { LetsPass(TimeSpan::Days(4)); }
    SUBCASE("online, with a house in his hand") {
      isPlacing = true;
      // The house is still in his hand when the time runs out. FindsTimeForNews puts it away with
      // the cancel button.
      TheMap().EntityPlaceManager->PlaceEntityFromShop(*TheDataBase().GetEntityData(kCottage));
      LetsPass(TimeSpan::Days(4));
    }
    SUBCASE("online, while somebody talks to him") {
      isListening = true;
      ClosesAllWindows(*this);
      GoesToGarden(*this);
      // Time may pass only when the talk has begun; otherwise the offers could end before he is
      // busy, and the subcase would be the same as the plain online one.
      WaitsUntil("somebody speaks", Vestra::DialogueController::IsProgress);
      LetsPass(TimeSpan::Days(4));
    }
    SUBCASE("away") {
      Waits(1);
      Restarts(TimeSpan::Days(4));
    }
  }
  void FindsTimeForNews() {
    // In the other two subcases nothing holds the news back, so its window may be open already and
    // the check below would fail.
    if (!isPlacing && !isListening) return;
    Waits(2);
    Looks("busy");
    // What has ended must not open a window over a house that is being placed or over a talk.
    CHECK_FALSE(TheWindows().IsAnyWindowOpen());
    if (isPlacing) Taps(Named("Buttons/Cancel"));
    if (!isListening) return;
    // The talk has to go on as usual after the offers have ended: an answer, a touch and the line
    // after it are tried before he hears the rest.
    Taps("Skip");
    Taps("Is it safe?");
    Sees(Named("Line/Next"));
    Taps(Named("Touch"));
    Sees("there are thorns");
    ListensToTheEnd(*this);
  }

  bool isPlacing = false, isListening = false;
};

// Puts a gift among the available promotions of the city before the game begins. The id is both a
// field of the gift and, as text, its key, so 9001 and 9002 make two separate entries.
void ListGift(const JsonObject& city, int id) {
  const JsonObject gift = JsonObject::Parse(R"({
      "type": "simple_gift", "awards": [56000], "triggers": [], "backlog": false, "sort": 0, "restarted": 0,
      "parameters": {"prefabsPrefix": "Welcome", "headerKey": "#EVENT_WELCOME", "iconKey": "#EVENT_WELCOME_ICON",
                     "descKey": "#EVENT_WELCOME_TEXT"}})");
  gift.Set("id", id);
  Vestra::SectionOf(city["promotions"].AsObject(), "available").Set(std::to_string(id), gift);
}

}  // namespace

TEST_CASE_FIXTURE(Latecomer, "ends: what he has reached and not taken comes by itself, or waits for him") {
  Begins({.level = 14,
          .diamonds = 0,
          .city =
              [](const JsonObject& city) {
                // The museum stands and 15 film rolls are in his hands from the start, so there
                // are goals that he has reached without taking anything for them.
                Mayor::Add(city, kMuseum);
                Mayor::Give(city, kFilmRoll, 15);
              },
          .save = [](Vestra::UserData& save) { save.DialogueData->CompletedOneTime.Remove(100); },
          .promotions = {{"staircase", "thankYou", "scratchCards", "museum", "cinema"}}});
  StartsAllOffers();
  // All three steps are taken, but not the building at their end, so the theatre is still owed to
  // him when the time runs out.
  for (const int step : {0, 1, 2}) TakesStep(step);
  BuysCard();
  ClosesAllWindows(*this);
  Waits(5);
  // The prizes are read while the card still exists, because the sums expected after the end are
  // built from them.
  const Resources prizes = The<ScratchCardPromotion>().Card->Awards();
  const auto prizesOf = [&](AwardType type) {
    int count = 0;
    // A card may hold several prizes of one type: they are added up, and those of other types
    // count as 0.
    for (const Ptr<Resource>& prize : prizes) count += prize->Type == type ? prize->Count() : 0;
    return count;
  };
  // What he has now and what the card still owes him. With 100 diamonds and 10 on the card this is
  // 110, and 150 are expected after the end.
  const int diamonds = Has(AwardType::cash) + prizesOf(AwardType::cash),
            coins = Has(AwardType::money) + prizesOf(AwardType::money);

  ComesTooLate();
  // The 40 diamonds and 1500 coins come on top of the card's prizes, from the other offers that
  // settle themselves.
  Gets(AwardType::cash, diamonds + 40);
  Gets(AwardType::money, coins + 1500);
  // The goods are checked before FindsTimeForNews, so they have to be his even while he is too
  // busy to be told.
  CHECK(HasItem(kTheatre) == 1);
  FindsTimeForNews();
  Sees("These were still yours");
  Waits(1);
  Looks("what was due");
  ClosesAllWindows(*this);
  // These two are not paid out by themselves. They outlive their time and wait until he takes the
  // award.
  for (const PromotionType type : {PromotionType::build_entity, PromotionType::random_quests_chain})
    CHECK(StatusOf(type) == canTakeAward);

  // Another start must not pay the same things again, so the sums stay as they were.
  Restarts();
  CHECK(Has(AwardType::cash) == diamonds + 40);
  CHECK(HasItem(kTheatre) == 1);
}

TEST_CASE_FIXTURE(Latecomer,
                  "ends: what he has paid counts, though it is credited only after the offer's end") {
  Begins({.level = 14, .diamonds = 0, .promotions = {{"staircase", "thankYou"}}});
  StartsAllOffers();
  for (const int step : {0, 1}) TakesStep(step);
  ClosesAllWindows(*this);
  // He began with no diamonds, so these 120 have come since. They are the base of the sum that
  // ownsAll expects.
  Gets(AwardType::cash, 120);
  // Runs the purchase of the third step without waiting for the next stage, as TakesStep would,
  // since here the credit comes only later.
  const auto pays = [] { The<AwardSaleChainPromotion>().Offers[2].Data->BuyAction->Execute(); };
  const auto paysAsGameEnds = [&] {
    BillingController::Instance->Clear();  // the purchase waits for the next start
    pays();
    Waits(1);
    IsKilled(TimeSpan::Days(4));
  };
  SUBCASE("he pays as the game ends") { paysAsGameEnds(); }
  SUBCASE("he pays as the game ends, and the store is out of reach when he is back") {
    // The failure is planned before the game is killed, so that it meets the next start. The
    // purchase then has to survive that start and be credited after the restart.
    services->script->Plan("store.start", {ServiceAnswer::Fail});
    paysAsGameEnds();
    Waits(2);
    Restarts();
  }
  SUBCASE("he pays as the offer ends") {
    // The payment is held back while four days pass, so its credit reaches an offer that is
    // already over.
    WillPayAfter(*this, 5);
    pays();
    LetsPass(TimeSpan::Days(4));
  }
  WaitsUntil("the building is there", [] { return HasItem(kTheatre) == 1; });
  // 560 in all: the 120 from before, and 440 that the last step and the end of the offers bring.
  const auto ownsAll = [] { return Has(AwardType::cash) == 120 + 400 + 40; };
  // Windows may follow one another, so they are closed after every second, for ten rounds at most.
  // The loop itself proves nothing; the check after it decides.
  for (int seconds = 0; seconds < 10 && !ownsAll(); ++seconds) {
    Waits(1);
    ClosesAllWindows(*this);
  }
  CHECK(ownsAll());
  // After one more start the sum must be exactly the same: neither lost nor credited twice.
  Restarts();
  Waits(2);
  CHECK(ownsAll());
  CHECK(HasItem(kTheatre) == 1);
}

TEST_CASE_FIXTURE(Latecomer, "ends: the quests of a fair that is over don't come back") {
  constexpr int kFirstQuest = 9401;
  Begins({.level = 8, .promotions = {{"tulipFair"}}});
  Taps("Start");
  Sees("Bulbs from afar");
  // Without this the last check would also pass if the quest had never begun.
  REQUIRE(TheQuests().IsQuestActive(kFirstQuest));
  servers->city->Section("promotions").Set("only", JsonArray());  // no other fair follows
  Waits(1);
  // The server ends one whose time the game has never told.
  SUBCASE("the game ends it") {}
  SUBCASE("the server ends it") {
    servers->city->Section("promotions")["vars"].AsObject()["300"].AsObject().Remove("endTime");
  }
  // Both changes to the city have to be made before this call, which lets the game learn of them
  // together.
  servers->city->HasChanged();
  Waits(1);
  Restarts(TimeSpan::Days(4));
  Waits(1);
  // The second start reads what the first one saved, so a quest that was written back would show
  // itself here.
  Restarts();
  CHECK_FALSE(TheQuests().IsQuestActive(kFirstQuest));
}

TEST_CASE_FIXTURE(Latecomer, "ends: who has taken part hears that it is over, and what he has won") {
  // These values serve the run without a gift, and each other subcase changes one of them. The
  // words are also a switch: only the text that ends in 1 makes him win a gift below.
  std::string event = "cinema", words = "not enough for a gift";
  SUBCASE("no gift") {}
  SUBCASE("one gift") { words = "Gifts that you have won: 1"; }
  SUBCASE("he could have bought another day") { event = "fair"; }
  // Both kinds of token are given whichever event runs, so one setup serves all three subcases.
  // Five are too few for a gift.
  const auto ownsTokens = [](const JsonObject& city) {
    Mayor::Give(city, kFilmRoll, 5);
    Mayor::Give(city, kFairToken, 5);
  };
  Begins({.level = 14, .city = ownsTokens, .promotions = {{event}}});
  The<RandomQuestChainPromotion>().StartIfShown();
  if (words.ends_with('1')) {
    // With the 5 from the start he has been given 20 rolls, enough to take the first gift, and
    // Stage goes from 0 to 1.
    TheProfile().AddResources({New<ItemResource>(kFilmRoll, 15)});
    The<RandomQuestChainPromotion>().GetAward();
    WaitsUntil("the gift is his", [&] { return The<RandomQuestChainPromotion>().Stage == 1; });
  }
  ClosesAllWindows(*this);
  Waits(1);
  Restarts(TimeSpan::Days(5));
  Sees(words);
  Waits(1);
  Looks("it is over");
  ClosesAllWindows(*this);
  Waits(1);
  // The news is told once: after the next start the same words must be gone.
  Restarts();
  Waits(1);
  CHECK_FALSE(CanSee(words));
}

TEST_CASE_FIXTURE(Latecomer, "ends: who looks at an event while it ends is told, whoever ignores it is not") {
  Begins({.level = 14, .promotions = {{"cinema"}}});
  Taps("I'll help");
  Sees("Collect these until the bar is full.");
  PressesBack();
  // Time runs out here while the event's window is open, so he is told and has to answer. In the
  // two other subcases no such window is open, and nothing may appear.
  SUBCASE("he looks at it") {
    LetsPass(TimeSpan::Days(4));
    Sees("not enough for a gift");
    Taps("OK");
  }
  SUBCASE("he looks at his town") {
    ClosesAllWindows(*this);
    LetsPass(TimeSpan::Days(4));
    Waits(3);
  }
  SUBCASE("he is away") {
    Restarts(TimeSpan::Days(4));
    Waits(3);
  }
  SeesNoWindow();
  CHECK_FALSE(CanSee("Cinema"));
}

TEST_CASE_FIXTURE(Latecomer, "ends: the way to a journey that is over is closed") {
  const auto opensTheWay = [](const JsonObject& city) {
    // These quests count as complete before the game begins, so that the way to the journey is
    // already offered to him.
    for (const int id : {9320, 9321, 430, 431, 432})
      Vestra::ListOf(city["quests"].AsObject(), "complete").Add(id);
  };
  Begins({.level = 12, .city = opensTheWay, .promotions = {{"sandsJourney"}}});
  // The way must be seen open first, or its absence at the end would prove nothing.
  Sees("Let's go");
  Waits(1);
  LetsPass(TimeSpan::Days(3));
  SeesNo("Let's go");
}

TEST_CASE_FIXTURE(Latecomer, "ends: an offer's time begins with its showing, and its button goes with it") {
  Begins({.level = 7, .diamonds = 0, .promotions = {{"cashSale"}}});
  // These two days pass before the offer is shown and must not count: afterwards more than 23
  // hours are left, and one more day ends it.
  LetsPass(TimeSpan::Days(2));
  BankWindow::bankClose()(false);
  BankWindow::bankClose()(false);
  REQUIRE(The<CashSalePromotion>().IsActive());
  CHECK(The<CashSalePromotion>().Timer()->TimeLeft() > TimeSpan::Hours(23));
  ClosesAllWindows(*this);
  Sees("Bonus");
  LetsPass(TimeSpan::Days(1));
  SeesNo("Bonus");
}

TEST_CASE_FIXTURE(Latecomer, "ends: gifts that he never takes keep no offer away") {
  Begins({.level = 12,
          .city =
              [](const JsonObject& city) {
                for (const int id : {9001, 9002}) ListGift(city, id);
              },
          .promotions = {}});
  // Counts what could still be shown to him: active, allowed to open by itself, and not merely
  // waiting for him to take an award.
  const auto countNews = [] {
    return std::ranges::count_if(ThePromotions().Promotions(), [](const Ptr<Promotion>& one) {
      return one->IsActive() && one->Status() != canTakeAward && one->IsAutoShowEnabled;
    });
  };
  // Two absences of 30 days each. The gifts still wait after both, and even so there has to be
  // something new for him.
  for (int visit = 0; visit < 2; ++visit) {
    ClosesAllWindows(*this);
    Waits(1);
    Restarts(TimeSpan::Days(30));
    for (const int id : {9001, 9002}) REQUIRE(ThePromotions().GetPromotion(id)->Status() == canTakeAward);
  }
  CHECK(countNews() > 0);
}

TEST_CASE_FIXTURE(Latecomer, "ends: with its sale the price for a whole quest leaves the quest's page") {
  const auto hasATaskWithAPrice = [](const JsonObject& city) {
    for (const int id : {1001, 1002, 201, 101, 102, 118, 103, 104, 105, 119, 106, 107, 120, 108, 121,
                         126,  109,  110, 122, 401, 402, 403, 404, 405, 406, 407, 408, 409, 451})
      Vestra::ListOf(city["quests"].AsObject(), "complete").Add(id);
  };
  Begins({.level = 8, .city = hasATaskWithAPrice, .promotions = {{"questSale"}}});
  ClosesAllWindows(*this);
  Taps(Named("QuestButton"));
  Waits(1);
  Taps(Named("Marks/More"));
  Taps(Named("Reward/All"));
  Sees("Do you want to pay for what is missing?");
  Waits(1);
  // The sale ends while its question is open, so both the question and the button under it have to
  // go.
  LetsPass(TimeSpan::Days(1));
  SeesNo("Do you want to pay for what is missing?");
  SeesNo(Named("Reward/All"));
}

TEST_CASE_FIXTURE(Latecomer, "ends: the question about a price goes with the offer, and costs nothing") {
  int diamonds = 0;
  std::string question;
  // Each subcase sets the balance and the words that must appear: with 5000 diamonds he is asked
  // to confirm, with 0 he is led to the bank. In both the balance has to stay as it was.
  SUBCASE("who can pay is asked whether he will") { diamonds = 5000, question = "Spend diamonds?"; }
  SUBCASE("who can't is offered the bank") { question = "Not now"; }
  Begins({.level = 8, .diamonds = diamonds, .promotions = {{"landSale", "pantrySale", "lottery"}}});
  ClosesAllWindows(*this);
  StartsAllOffers();
  // The question to the rich player depends on this setting, so it is switched on before he tries
  // to buy.
  TheClientSettings().SetSuperBucksConfirmation(true);

  const auto asksFor = [&](auto buy) {
    buy();
    Sees(question);
    Waits(1);
  };
  const auto& land = *TheProfile().ExpansionsManager;
  // The pieces are kept in a variable because piece is an iterator into them and is used until the
  // last line.
  const auto pieces = land.GetExpansions("def");
  const auto piece = std::ranges::find_if(pieces, [&](const auto& one) { return land.CanUnlock(one.Id); });
  asksFor([&] {
    // Half of the listed diamonds is the price during the sale: 100 become 50, and an odd number
    // is rounded down.
    const int price = land.GetExpansionCostData(piece->Id)->Cash / 2;
    TheCurrencies().TryToBuyExpansion(piece->Id, New<Resource>(AwardType::cash, price),
                                      PayConfirmType::WindowMode);
  });
  // The pack and the lottery are looked up now and held by the lambdas, because both are used
  // again after the offers have ended, when a new search might not find them.
  const auto buysPack = [pack = The<SaleChainPromotion>().Offers.at(0)] { pack->BuyAction->Execute(); };
  const auto draws = [lottery = Ptr(The<LotteryStampsPromotion>())] {
    lottery->BuyLotteryStamps(true, false, {});
  };
  asksFor(buysPack);
  asksFor(draws);
  LetsPass(TimeSpan::Days(4));
  SeesNo(question);
  buysPack();  // in windows that are still closing
  draws();
  Waits(1);
  CHECK_FALSE(CanSee(question));
  CHECK(Has(AwardType::cash) == diamonds);
  CHECK_FALSE(land.IsExpansionUnlocked(piece->Id));
}
