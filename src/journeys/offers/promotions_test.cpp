/*
 * Plays promotions from the player's side: windows that open by themselves, buttons on the screen,
 * purchases, gifts and the passing of time. A case names the promotions that it wants in Begins,
 * walks through their windows with the helpers of the fixture, and then checks the purse, the
 * storehouse and the promotion's own status. Restarts and kills stand between the steps to show
 * that progress is kept and that nothing is paid twice. The two calendar cases at the end name no
 * promotions and watch which ones come as days or weeks go by.
 */
#include "city/config/languages/localization.h"
#include "city/config/progress/levels_db.h"
#include "city/economy/inventory.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/offer_windows/offers/level_pack_views.h"
#include "city/offer_windows/offers/offer_windows.h"
#include "city/offer_windows/offers/prop_gifts_window_button.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/hud/promotion_button.h"
#include "city/promotions/kinds/award_sale_chain_promotion.h"
#include "city/promotions/kinds/offer_list_promotions.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/events/cut_scenes.h"
#include "city/quests/quest_manager.h"
#include "city/windows/window_manager.h"
#include "core/constants/testing.h"
#include "journeys/kit/board.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/screen.h"
#include "journeys/kit/store.h"
#include "local/city/city.h"
#include "savedata/document/user_data.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;

namespace {

using Names = std::vector<std::string>;

struct Bargainer : Player {
  static int Has(AwardType type) { return TheProfile().GetCurrencyCount(type); }
  static int Holds(int itemId) { return TheInventory().GetItemCount(itemId); }
  // Counts windows that are still queued as well. Looking at open ones alone would report calm in
  // the gap between two.
  static bool IsAnyWindowUp() { return TheWindows().IsAnyWindowInQueueOrOpen(); }
  // The promotion must be present, since the result is dereferenced unchecked. Cases that restart
  // call this again instead of keeping the reference.
  static Promotion& The(PromotionType type) { return *ThePromotions().GetPromotionWithType(type); }

  void Gets(AwardType type, int count) {
    // Waits for exactly this count, so a reward that is paid twice or is too large fails as surely
    // as a missing one.
    WaitsUntil(Format("he has {} {}", count, ToText(type)), [=] { return Has(type) == count; });
  }
  void Finds(const std::string& words) {
    Sees(words);
    // Lets the window come to rest before Looks.
    Waits(1);
    Looks(words);
  }
  void SeesNoWindow() {
    WaitsUntil("all windows are closed", [] { return !IsAnyWindowUp(); });
    Waits(0.5f);
  }
  void ClosesWindow() {
    WaitsUntil("a window opens", [] { return TheWindows().IsAnyWindowOpen(); });
    // The Ref becomes empty when this window is destroyed, and the last wait watches that. Asking
    // whether any window is open would not do, as the next one in the queue may already have taken
    // its place.
    const Ref<BaseWindow> window = TheWindows().CurrentWindow();
    Waits(0.5f);
    window->Close();
    WaitsUntil("the window has gone", [&] { return !window; });
  }
  void HearsAllOffers() {  // one after the other
    // Waits before the first look and again after each window, because offers come with a pause
    // between them. It ends once four seconds have passed without one.
    for (Waits(4); IsAnyWindowUp(); Waits(4)) ClosesWindow();
  }
  void RisesOneLevel() {
    Ostrel::Level& level = *TheProfile().Level;
    // TotalExpToNextLevel is a total, so what he has is subtracted. The rest lifts him exactly one
    // level, and the server is told the same amount.
    const int missing = *level.CurrentLevelData()->TotalExpToNextLevel - level.Exp.Get();
    CityServer().DoCheat(CheatType::experience, missing);
    level.AddExperience(missing);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Bargainer, "come-back: a parcel comes with level 5, takes four hours, and pays once") {
  // Has to live until the end of the case. The two cases that hold one are also the two that are
  // asked to rate the game.
  const Vestra::PublishedGame published;
  Begins({.level = 4, .diamonds = 0, .promotions = Names{"comeBack"}});
  CHECK(The(PromotionType::come_back).Status() == PromotionStatus::waitToStart);
  RisesOneLevel();
  Taps(Named("Foot/Ok"));
  Finds("It is on its way");
  PressesBack();
  Taps(Named("Question/No"));  // to rating the game
  Taps(Named("Foot/Ok"));
  Finds("Parcel");

  Waits(3);
  // Three of the four hours pass while the game is closed, and the last one while it runs. The
  // parcel must count both.
  Restarts(TimeSpan::Hours(3));
  CHECK_FALSE(IsAnyWindowUp());
  const int diamonds = Has(AwardType::cash);
  LetsPass(TimeSpan::Hours(1));
  Finds("Collect");
  Taps("Collect");
  Gets(AwardType::cash, diamonds + 15);
  SeesNo("Parcel");
  // The second start must neither list the promotion again nor add another 15.
  Restarts();
  CHECK(ThePromotions().Promotions().empty());
  CHECK(Has(AwardType::cash) == diamonds + 15);
}

TEST_CASE_FIXTURE(Bargainer, "single offers: each outlasts a cancelled purchase, and ends with a real one") {
  const Names offers{"magnetDeal",  "supplyCrate", "bowlingNight", "squareMakeover", "energyBoost",
                     "courierDeal", "picnic",      "forYou",       "balloonFair",    "cherryBlossom"};
  Begins({.level = 12, .diamonds = 0, .promotions = offers});
  // Of each kind only one shows at a time.
  for (int start = 0; start < 4; ++start) {
    HearsAllOffers();
    for (const Ptr<Promotion>& offer : PromotionsController::List(ThePromotions().Promotions())) {
      for (int bought = 0; offer->IsActive(); ++bought) {
        // An offer may be bought more than once before it ends. This stops the loop if one stays
        // active after three purchases.
        REQUIRE(bought < 3);
        Taps(Localization::Loc(offer->IconKey));
        if (bought == 0) {
          Finds(Localization::Loc(offer->HeaderKey));
          // The first purchase is cancelled, and the same window must still be open for the tap on
          // Buy that follows.
          WillCancel(*this);
          Taps(Named("Content/Buy"));
        }
        Taps(Named("Content/Buy"));
        Sees("Thank you!");
        Waits(1);  // the reward is opening
        Taps("Collect");
        SeesNoWindow();
      }
    }
    Waits(3);
    // The next start brings offers that had to wait for another of their kind.
    Restarts();
  }
  CHECK(ThePromotions().Promotions().empty());
  // Comes to 1115 diamonds, so an offer that was skipped or credited twice shows up here.
  CHECK(Has(AwardType::cash) == 120 + 80 + 3 * 95 + 150 + 100 + 2 * 100 + 180);
  CHECK(Holds(100031) == 10);
}

TEST_CASE_FIXTURE(Bargainer, "single offers: what was paid for is there, also when the storehouse is full") {
  static constexpr int goods[] = {101, 102, 103, 104}, bought[] = {20, 20, 20, 10}, full = 200;
  const auto fills = [](const JsonObject& city) {
    // Fills the four goods to 200 before the game begins, so the crate has no free room to go to.
    for (const int id : goods) Mayor::Give(city, id, full);
  };
  Begins({.level = 12, .city = fills, .promotions = Names{"supplyCrate"}});
  Finds("Supply crate");
  Taps(Named("Content/Buy"));
  Sees("Thank you!");
  Waits(1);  // the reward is opening
  Taps("Collect");
  SeesNoWindow();
  const auto hasAll = [&] {
    // Expects 220, 220, 220 and 210: what was paid for goes beyond the limit instead of being cut
    // off.
    return std::ranges::all_of(std::views::iota(0, 4),
                               [](int i) { return Holds(goods[i]) == full + bought[i]; });
  };
  WaitsUntil("all of it has come", hasAll);
  IsKilled();
  CHECK(hasAll());
  // Goes from 220 to 215, still above the 200. Taking some out must not pull the count down to the
  // limit.
  TheInventory().CheatSetItemCount(goods[0], 215);  // what is taken is all that goes
  CHECK(Holds(goods[0]) == 215);
}

TEST_CASE_FIXTURE(Bargainer,
                  "single offers: the plain window of bonus items opens once, whoever asks for it") {
  Begins({.level = 12, .promotions = Names{"supplyCrate"}});
  Finds("Supply crate");
  ClosesWindow();
  // Clears the button by hand. The taps on Supplies below must nevertheless open the window, and
  // do so twice in a row.
  ShownWithName("PropGiftsButton(Clone)").at(0)->Find<PropGiftsWindowButton>()->CleanButton();
  for (int tap = 0; tap < 2; ++tap) {
    Taps("Supplies");
    Sees("Supply crate");
    CHECK(TheWindows().IsWindowOpen(PropGiftsWindowButton::PREFAB_PATH));
    ClosesWindow();
  }
  // Asked for twice, it may open only once: after a single close no window is left in the queue
  // either.
  SingleOfferWindow::Open();
  SingleOfferWindow::Open();
  Sees("Supply crate");
  ClosesWindow();
  SeesNoWindow();
  SingleOfferWindow::OpenTargeted();  // nothing was picked for him
  SeesNoWindow();
}

TEST_CASE_FIXTURE(Bargainer, "first payment: it is credited also when its window has closed") {
  Begins({.level = 6, .diamonds = 0, .promotions = Names{"firstPayment"}});
  Finds("Your first diamonds");
  WillPayAfter(*this, 3);
  Taps(Named("Content/Buy"));
  // The window is gone before the payment arrives three seconds later, so the crediting must not
  // depend on it.
  PressesBack();
  Gets(AwardType::cash, 300);
  CHECK(ThePromotions().IsPromotionFinished(5));
}

TEST_CASE_FIXTURE(Bargainer, "starter packs: all three can be had, and then they end") {
  Begins({.level = 6, .diamonds = 0, .promotions = Names{"newbie"}});
  Finds("Starter packs");
  PressesBack();
  Sees("Starter");
  const auto packs = ThePromotions().GetActivePromotion<NewbieOfferPromotion>();
  // Starts with the last pack, as no pack may depend on another. The promotion must still be
  // active before each purchase and go only after the third.
  for (const int index : {2, 0, 1}) {
    CHECK(packs->IsActive());
    // Hands the chosen offer to the window as its data, so each pack is bought from a window of
    // its own.
    TheWindows().OpenWindowOnTop(NoviceSpecialStoreWindow::PREFAB_PATH, packs->Offers[index]);
    Finds(Localization::Loc(packs->Offers[index]->TitleLocKey));
    Taps(Named("Content/Buy"));
    SeesNoWindow();
  }
  Gets(AwardType::cash, 700);
  SeesNo("Starter");
}

TEST_CASE_FIXTURE(Bargainer,
                  "level pack: it is picked by the purse, and waits again when it has been bought") {
  const Vestra::PublishedGame published;
  Begins({.level = 6, .coins = 0, .diamonds = 100, .promotions = Names{"levelPack"}});
  RisesOneLevel();
  Sees("A pack for your new level");
  Waits(2);
  Finds("70");
  Taps(Named("Foot/Ok"));
  Taps(Named("Question/No"));  // to rating the game
  Taps(Named("Foot/Ok"));
  Taps("Pack");
  Finds("12000");
  // The window is already open, and asking again must not queue a second one. SeesNoWindow below
  // would otherwise never come to an end.
  LevelPackSaleWindow::Open();  // it is there already
  Taps(Named("Pack/Buy"));
  SeesNoWindow();
  // At least 12000, since the new level may have brought coins of its own.
  WaitsUntil("the coins have come", [] { return Has(AwardType::money) >= 12000; });
  CHECK(The(PromotionType::level_pack_sale).Status() == PromotionStatus::waitToStart);
  // Buying sends it back to waiting instead of ending it, and counts one restart.
  CHECK(The(PromotionType::level_pack_sale).RestartedCount == 1);
  Waits(3);

  for (int level = 8; level <= 10; ++level) {
    RisesOneLevel();
    Sees(Named("Foot/Ok"));
    // It first came with level 7 and returns only with level 10, so levels 8 and 9 must pass
    // without it.
    CHECK(CanSee("A pack for your new level") == (level == 10));
    for (; IsAnyWindowUp(); Waits(0.5f)) ClosesWindow();
  }
  Taps("Pack");
  // The purse is smaller now than the 100 diamonds he began with, so a pack of 3000 coins is
  // picked instead of 12000.
  Finds("3000");
}

TEST_CASE_FIXTURE(Bargainer, "sale chains: a purchase closes the window, and what is sold out leaves it") {
  Begins({.level = 12, .coins = 0, .diamonds = 100, .promotions = Names{"pantrySale", "showcase"}});
  Finds("Market day");
  // Paid with 30 of his 100 diamonds, which leaves the 70 checked at the end. The purchase also
  // closes this window, so that the next one can come.
  Taps("30");
  Finds("Rare buildings");
  Taps("$2.99");
  Gets(AwardType::money, 9000);
  SeesNoWindow();

  Taps("Market");
  for (const int page : {1, 2, 3}) {
    Taps(ShownWithName("Content/Dots").at(0)->Child(page + 1));
    Waits(1);
    Looks(Format("page {}", page));
  }
  PressesBack();
  Restarts();
  Taps("Rarities");
  Sees("$3.99");
  // After the restart the piece that was sold is missing from the list, while the dearer one is
  // still for sale.
  CHECK_FALSE(CanSee("$2.99"));
  CHECK(Has(AwardType::cash) == 70);
}

TEST_CASE_FIXTURE(Bargainer, "step by step: a gift, two purchases and the building, in this order") {
  Begins({.level = 12, .diamonds = 0, .promotions = Names{"staircase"}});
  Finds("Step by step");
  Taps("Free");
  SeesNoWindow();
  Taps("Steps");
  Taps(Named("Stage2/Buy"));
  Gets(AwardType::cash, 120);
  // The chain must go on at the third step and show the second as bought, not begin again with the
  // gift.
  Restarts();
  Taps("Steps");
  Finds("Bought");
  Taps(Named("Stage3/Buy"));
  // Opens without a tap once the last purchase is through. The building itself is handed over only
  // by Take.
  Finds("It is yours");  // by itself
  Taps(Named("Final/Take"));
  WaitsUntil("he has the theatre", [] { return Holds(15234) == 1; });
  SeesNo("Steps");
}

TEST_CASE_FIXTURE(Bargainer, "step by step: a gift that was taken as the game ended counts as taken") {
  Begins({.level = 12, .diamonds = 0, .promotions = Names{"staircase"}});
  const auto stage = [] {
    // Fetched from the controller each time, because the promotion he had before the kill is not
    // the one he has after it.
    return The(PromotionType::award_sale_chain).As<AwardSaleChainPromotion>().CurrentStage();
  };
  Taps("Free");
  WaitsUntil("it has come", [&] { return stage() == 1; });
  // Killed as soon as the stage has moved on, with no wait that would let a later save cover it.
  IsKilled();
  CHECK(stage() == 1);
  Taps("Steps");
  Taps(Named("Stage2/Buy"));
  Gets(AwardType::cash, 120);
  CHECK(stage() == 2);
}

TEST_CASE_FIXTURE(Bargainer, "gifts for spending: five dollars unlock two, and each is taken once") {
  Begins({.level = 12, .coins = 0, .promotions = Names{"thankYou", "patron"}});
  Finds("Thank-you gifts");
  Sees("Only $1 more");
  // Hints, rules and plans open on top of the window. Each is closed by a tap on the title, by
  // Back or by OK before the next one is tried.
  Taps(Named("Main/Hint"));
  Finds("Fountain");
  Taps(Named("Title"));
  Taps(Named("Content/Rules"));
  Finds("Everything that you buy");
  PressesBack();
  Finds("Patron of the town");
  Taps(Named("Hero/Hint"));
  Finds("Magic theatre");
  Taps(Named("Title"));
  Taps(Named("Hero/Blueprint"));
  Waits(1);
  Looks("plans");
  Taps(Named("Title"));
  Taps(Named("Content/Rules"));
  Finds("How it works");
  Taps("OK");
  ClosesWindow();

  BillingController::Instance->InitiatePurchase("cash_pack_2", 0, false);
  Sees(Named("Gift"));
  Restarts();
  Taps("Thanks");
  Finds("Collect");
  Sees("Only $5 more");
  Taps("Collect");
  Gets(AwardType::money, 1500);
  Restarts();
  Taps("Thanks");
  Finds("Taken");
  // The second gift holds no coins. The 1500 at the end therefore show that the first gift was not
  // paid again.
  Taps("Collect");
  SeesNoWindow();
  Waits(3);
  CHECK(Has(AwardType::money) == 1500);
}

TEST_CASE_FIXTURE(Bargainer,
                  "gifts for spending: who pays before his first look is shown what he has reached") {
  const auto hasJustHadAnOffer = [](Vestra::UserData& save) {
    // Marks an offer as just seen, so that no promotion window opens before he has left for the
    // board.
    save.FirstViewTime.Set("Offer", DateTime::Now());
  };
  Begins({.level = 12,
          .coins = 0,
          .save = hasJustHadAnOffer,
          .getsOffers = true,
          .promotions = Names{"thankYou"}});
  // He leaves the town before the gifts were ever shown to him, and then pays there. Their window
  // must hold back until he is home.
  GoesToBoard(*this);
  BillingController::Instance->InitiatePurchase("cash_pack_2", 0, true);
  Taps("Collect");
  Waits(3);
  CHECK_FALSE(IsAnyWindowUp());
  SUBCASE("he comes home") { Taps("Town"); }
  SUBCASE("the game ends before he comes home") { IsKilled(); }
  SUBCASE("he comes back when their time is over") {
    // Two days are longer than the gifts last. What he had reached is still paid out, in a window
    // of its own, and the steps below no longer apply, hence the early return.
    IsKilled(TimeSpan::Days(2));
    Sees("These were still yours");
    return Gets(AwardType::money, 1500);
  }
  Finds("Thank-you gifts");
  Sees("Only $5 more");
  Taps("Collect");
  Gets(AwardType::money, 1500);
  Waits(3);
  CHECK_FALSE(IsAnyWindowUp());  // the other gift has its button
  Taps("Thanks");
  Taps("Collect");
  SeesNoWindow();
}

TEST_CASE_FIXTURE(Bargainer, "quest chain: its prize waits over a restart, and its tickets are bought back") {
  Begins({.level = 8, .coins = 600, .diamonds = 0, .promotions = Names{"tulipFair", "fairTickets"}});
  Finds("The tulip fair");
  Taps("Start");
  for (const char* quest : {"Bulbs from afar", "Stalls for the fair", "Cake for everybody"}) {
    // The next quest may open by itself. If it does not, the button of the fair leads to it.
    if (!CanSee(quest)) {
      SeesNoWindow();
      Taps("Tulips");
      Taps("Show");
    }
    Finds(quest);
    Taps("Hand in");
    Taps("Collect");
    Waits(1);
  }
  // Five days are well past the end of the fair, but a prize that was earned must still be there
  // to collect.
  Restarts(TimeSpan::Days(5));
  Finds("Collect");
  Taps("Collect");
  WaitsUntil("he has the bowling alley", [] { return Holds(15256) == 1; });
  Gets(AwardType::cash, 10);

  Restarts();
  Finds("The fair is over");
  Taps("Exchange");
  Sees("Start");  // of the next fair
  ClosesWindow();
  // The tickets left over bring 7 diamonds on top of the 10 from the prize, and none of them may
  // remain.
  Gets(AwardType::cash, 17);
  CHECK(Holds(5107) == 0);
}

TEST_CASE_FIXTURE(Bargainer, "quest chain: when its time runs out its quests go") {
  Begins({.level = 8, .promotions = Names{"tulipFair"}});
  Taps("Start");
  Sees("Bulbs from afar");
  // After two days the quest is still on. The third day passes while the game runs, and that has
  // to end it without a restart.
  Restarts(TimeSpan::Days(2));
  CHECK(TheQuests().IsQuestActive(9401));
  LetsPass(TimeSpan::Days(1));
  CHECK_FALSE(TheQuests().IsQuestActive(9401));
  CHECK(ThePromotions().GetFailedPromotionLog(300)->Level == 8);
  SeesNo("Tulips");

  Restarts();
  Sees("Start");
  // A new round of the same entry has an id higher by 1000, here 300 + 1000. The calendar case
  // below counts rounds by this rule.
  CHECK(The(PromotionType::quest_chain).Id == 1300);
  ClosesWindow();
}

TEST_CASE_FIXTURE(Bargainer, "journey to the sands: its quests begin on arrival, and bring home a prize") {
  const auto opensTheWay = [](const JsonObject& city) {
    city["inventory"].AsObject().Set("101", 6);
    // These quests are entered as done beforehand, so that the journey is open to him from the
    // start.
    for (const int id : {9320, 9321, 430, 431, 432})
      Vestra::ListOf(city["quests"].AsObject(), "complete").Add(id);
  };
  Begins({.level = 12, .coins = 3000, .city = opensTheWay, .promotions = Names{"sandsJourney"}});
  Finds("Journey to the sands");
  Taps(Named("Content/Help"));
  Sees("On the sands");
  Waits(1);
  Looks("help");
  Taps("OK");
  Taps("Let's go");
  WaitsUntil("he has arrived", [] { return TheQuests().IsQuestActive(9411); }, 30);
  Taps("Journey");
  Finds("You are here");
  Taps("Let's go");
  Sees("Pitching camp");
  Taps("Hand in");
  Taps("Collect");
  // The quests differ in how they end: the next is skipped and the last is handed in. Each time
  // the way leads over the button again.
  for (const Target& deed : {Target(Named("Buttons/Skip")), Target("Hand in")}) {
    SeesNoWindow();
    Taps("Journey");
    Taps("Let's go");
    Taps(deed);
    Taps("Collect");
  }
  Sees("Collect");
  Waits(1);
  Looks("prize");
  Taps("Collect");
  // The 3000 coins he began with have gone on the way, so 750 + 4000 is all he holds.
  Gets(AwardType::money, 4750);  // the quests paid 750, and the prize is 4000
}

TEST_CASE_FIXTURE(Bargainer, "small windows: the discounts, the friends and the museum say what they offer") {
  Begins({.level = 12, .promotions = Names{"connect", "museum", "landSale", "questSale"}});
  for (const char* words : {"Play with friends", "Finish the museum", "50% off", "for 80% of the price"}) {
    Finds(words);
    ClosesWindow();
  }
  Finds("Museum");
  // This is the factor left to pay, not the part taken off: 0.8 stands for 80% of the price.
  CHECK(Quest::Discount() == 0.8f);
}

TEST_CASE_FIXTURE(Bargainer, "museum: the way leads to its site") {
  const auto addSite = [](const JsonObject& city) {
    Mayor::Add(city, 44);
    const std::string id = std::to_string(Mayor::addedId);
    // Turns the finished museum into a site: its id leaves the ready buildings and comes back
    // among the unready ones at build step 0. The id is known only after Add.
    city["readyBuildings"].AsObject().Remove(id);
    Vestra::SectionOf(city, "notReadyBuildings")
        .Set(id, JsonObject{{"sceneId", Mayor::addedId}, {"currentBuildStep", 0}});
  };
  Begins({.level = 12, .city = addSite, .promotions = Names{"museum"}});
  Taps("Show");
  SeesNoWindow();
  Waits(2);
  Looks("site");
}

TEST_CASE_FIXTURE(Bargainer, "museum: who has built it takes its gift once") {
  const auto addMuseum = [](const JsonObject& city) { Mayor::Add(city, 44); };
  Begins({.level = 12, .diamonds = 0, .city = addMuseum, .promotions = Names{"museum"}});
  Finds("A home for treasures");
  Taps("Collect");
  Gets(AwardType::cash, 30);
  SeesNo("Museum");
  Restarts();
  CHECK(Has(AwardType::cash) == 30);
  // Finished must hold after the restart as well, or the gift could be taken a second time.
  CHECK(ThePromotions().IsPromotionFinished(7));
}

TEST_CASE_FIXTURE(Bargainer, "small windows: each leads to what it tells of") {
  // The pair is deduced as two const char pointers, so the subcase can put in texts of another
  // length. It must do so before Begins reads the name.
  std::pair way{"museum", "The town can grow by 200"};
  SUBCASE("to the building in the shop") {}
  SUBCASE("to the quests") { way = {"questSale", "A plan for the town"}; }
  Begins({.level = 12, .promotions = Names{way.first}});
  Taps("Show");
  Finds(way.second);
}

TEST_CASE_FIXTURE(Bargainer, "calendar: in sixty days every entry has its turn, and never too many at once") {
  Begins({.level = 14, .promotions = {}});
  std::map<int, int> starts;  // at which each round was on
  for (int day = 0; day < 60; ++day) {
    INFO("day ", day);
    int windows = 0;
    std::string opened;
    // The window is closed in the loop's step, after the body has read it, so the reference is
    // never used on a closed window.
    for (; IsAnyWindowUp(); ClosesWindow()) {
      const BaseWindow& window = *TheWindows().CurrentWindow();
      // A picture and the window of its event, to which it leads on, are one.
      windows += !dynamic_cast<const StaticCutSceneWindow*>(&window) &&
                 !dynamic_cast<const CutSceneWindow*>(&window);
      opened += " " + window.Object().Name();
    }
    // Two windows a day are the limit. On failure the collected names tell which ones came.
    CHECK_MESSAGE(windows <= 2, opened);
    for (const Ptr<Promotion>& promotion : ThePromotions().Promotions()) {
      const bool waitsForPlayer = promotion->Status() == PromotionStatus::canTakeAward;
      // Counts the daily starts at which a round was running. A prize that waits for the player
      // may stay past the round's end, so it is left out.
      if (promotion->IsActive() && !waitsForPlayer) ++starts[promotion->Id];
    }
    Restarts(TimeSpan::Days(1));
  }
  for (const JsonValue& file : Vestra::ServerContent("promotions.json")["files"].AsArray()) {
    for (const auto& [name, entry] : Vestra::ServerContent("promotions/" + file.AsText())) {
      const int id = entry.AsObject()["id"].ToInt(), days = entry.AsObject().GetInt("days", 60);
      // Entries with a queue, and the one named pass, must have come up at least once. Others may
      // have conditions that this player never meets.
      if (entry.AsObject().Contains("queue") || name == "pass") CHECK_MESSAGE(starts.contains(id), name);
      // Follows the rounds id, id + 1000 and so on up to the first that never ran. One extra start
      // is allowed, because a round of 3 days that begins right at one start can still be on at
      // the fourth.
      for (int round = id; starts.contains(round); round += 1000)
        CHECK_MESSAGE(starts[round] <= days + 1, name);
    }
  }
}

TEST_CASE_FIXTURE(Bargainer, "calendar: who comes once a week meets each season's pass, too") {
  Begins({.level = 14, .promotions = {}});
  std::set<int> passes;
  for (int week = 0; week < 8; ++week) {
    while (IsAnyWindowUp()) ClosesWindow();
    // The set keeps each id once, so a pass met in several weeks counts as one. Eight looks,
    // spread over 49 days, must find at least three.
    for (const Ptr<Promotion>& promotion : ThePromotions().Promotions())
      if (promotion->Type == PromotionType::quests_passcard) passes.insert(promotion->Id);
    Restarts(TimeSpan::Days(7));
  }
  CHECK(passes.size() >= 3);
}
