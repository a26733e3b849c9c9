#include "city/config/database/data_base_controller.h"
#include "city/economy/client_settings.h"
#include "city/economy/inventory.h"
#include "city/hud/notifications/rate_app_controller.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_controller.h"
#include "city/quests/bingo_shop/bingo_shop_promotion.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "core/constants/testing.h"
#include "journeys/kit/board.h"
#include "journeys/player.h"
#include "merge/guide/guide_hand.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;

namespace {

constexpr int bingoToken = 160;

int BingoTokens() { return TheInventory().GetItemCount(bingoToken); }
int BingoDiamonds() { return TheProfile().GetCurrencyCount(AwardType::cash); }

Named InBingoSlot(int slot, std::string_view path) { return {Format("Slot{}/{}", slot, path)}; }

void ChoosesCard(Player& player) {
  player.Taps(Named("BingoButton"));
  player.Sees("Pick your lucky card");
  player.Waits(1);
  player.Looks("choice");
  player.Taps(Named("Cards/Right"));
  player.Sees(InBingoSlot(2, "Quest"));
}

// By handing it in, or else for diamonds.
void FinishesBingoQuest(Player& player, int slot) {
  player.WaitsUntil("the slot has a quest",
                    [&] { return TheBingo().SlotsController->GetSlot(slot).IsActive(); });
  const bool isReady = TheBingo().SlotsController->GetSlot(slot).CanComplete();
  player.Taps(InBingoSlot(slot, isReady ? "Quest/Complete/Collect" : "Quest/Process/Skip"));
  player.WaitsUntil("a number is drawn",
                    [&] { return !TheBingo().SlotsController->GetSlot(slot).IsActive(); });
}

}  // namespace

TEST_CASE_FIXTURE(Player, "bingo: a card is played to its prize, with a restart in every status") {
  Begins({.level = 5, .diamonds = 2000, .city = [](const JsonObject& city) {
            for (const char* item : {"101", "151", "152"}) city["inventory"].AsObject().Set(item, 100);
          }});
  Sees("New!");
  Taps(Named("LeftPanel/Setting"));
  SeesNo("New!");
  PressesBack();
  Sees("New!");  // a window has covered it, so it comes again
  ChoosesCard(*this);
  SeesNo("New!");
  Waits(4);
  Looks("card");
  const Ref<BaseWindow> old = TheWindows().CurrentWindow();
  TheBingo().UpdateData();  // as at the beginning of a fair
  WaitsUntil("the window has been made anew", [&] { return !old; });
  Sees(InBingoSlot(2, "Quest"));
  Taps(Named("Side/Rules"));
  Waits(0.5f);
  Taps(Named("Sheet/Next"));
  Sees("Each task draws a number");
  Waits(0.5f);
  Looks("rules");
  Taps("Let's play!");
  Taps(Named("Side/Prizes"));
  Taps(Named("Awards/BingoAwardElement(Clone)"));
  Sees("up to 30");
  Looks("prizes");
  PressesBack();

  FinishesBingoQuest(*this, 0);
  Waits(0.5f);
  Looks("ball");
  CHECK(BingoTokens() == 2);
  const int diamonds = BingoDiamonds();
  Restarts();
  CHECK(BingoTokens() == 2);
  CHECK(BingoDiamonds() == diamonds);
  Taps(Named("BingoButton"));
  Taps(InBingoSlot(0, "Rest/Info/SpeedUp"));
  Sees(InBingoSlot(0, "Quest"));
  CHECK(BingoDiamonds() == diamonds - 1);

  FinishesBingoQuest(*this, 0);
  Taps(Named("Side/Prizes"));
  LetsPass(TimeSpan::Seconds(61));
  Sees(InBingoSlot(0, "Quest"));
  Restarts();  // with the prizes before a new quest
  Taps(Named("BingoButton"));

  for (int slot = 0; TheBingo().MainBingoStatus() == MainBingoStatus::Playing; slot = (slot + 1) % 3) {
    if (TheBingo().SlotsController->GetSlot(slot).IsResting()) LetsPass(TimeSpan::Seconds(61));
    FinishesBingoQuest(*this, slot);
  }
  Sees("Collect");
  Waits(1);
  Looks("line");
  Restarts();
  const int tokens = BingoTokens();
  Taps(Named("BingoButton"));
  Taps("Collect");
  Sees("A reward!");
  Waits(3);
  Looks("prize");
  Restarts();
  CHECK(BingoTokens() >= tokens + 20);

  Taps(Named("ShopButton"));
  PressesBack();
  for (int moment = 0; moment < 20; ++moment, Waits(0.05f)) CHECK_FALSE(CanSee("#NO_TAG"));
  Taps(Named("BingoButton"));
  Sees("The next card comes in");
  Looks("wait");
  TheClientSettings().SetSuperBucksConfirmation(true);
  const Named noWait("HUDBingoWaitingObject(Clone)/SpeedUp");
  Taps(noWait);
  Sees("Spend diamonds?");
  TheBingo().UpdateData();
  SeesNo("Spend diamonds?");
  Taps(Named("BingoButton"));
  Taps(noWait);
  const int left = BingoDiamonds() - JsonValue(Reads(Named("Price"))).ToInt();
  LetsPass(TimeSpan::Minutes(50));  // it would be cheaper by now
  Taps(Named("Price"));
  Waits(1);
  Restarts();
  CHECK(TheBingo().MainBingoStatus() == MainBingoStatus::Choosing);
  CHECK(BingoDiamonds() == left);
}

TEST_CASE_FIXTURE(Player, "bingo: a newcomer is led to his first card, its rules and its prizes") {
  Begins({.level = 5, .unseenTutorials = {"KEY_BINGO_SHOW_TUTOR"}});
  Sees("Look, a game of luck has come to town!");
  Waits(0.6f);
  Looks("invited");
  Taps(Named("BingoButton"));
  Sees("Choose a card.");
  Waits(0.6f);
  Looks("choose");
  Taps(Named("Cards/Left"));
  Sees("How to play");
  Waits(0.6f);
  Looks("rules");
  Taps("Let's play!");
  Sees("Finish its tasks to win this.");
  Waits(0.6f);
  Looks("prizes");
  Taps(Named("Side/Prizes"));
  Sees("What a line can win");
  WaitsUntil("he is let go", [] { return !TheTutorials().IsActive(); });
  Restarts();
  Waits(2);
  CHECK_FALSE(TheTutorials().IsActive());
}

TEST_CASE_FIXTURE(Player, "bingo: whoever has picked a card before he was invited is not led there") {
  Begins({.level = 5, .unseenTutorials = {"KEY_BINGO_SHOW_TUTOR"}});
  Taps(Named("BingoButton"));
  Waits(1.5f);
  Taps(Named("Cards/Right"));
  Waits(5);
  PressesBack();
  Waits(5);
  CHECK_FALSE(TheTutorials().IsActive());
}

TEST_CASE_FIXTURE(Player, "bingo: whoever is invited while he merges finds the hand in the city") {
  Begins({.level = 5});
  GoesToBoard(*this);
  TheTutorials().StartBingoShowTutorial();
  Waits(4);
  Taps("Town");
  WaitsUntil("the hand points", Vestra::GuideHandClick::IsShow);
  Taps(Named("BingoButton"));
  Sees("Choose a card.");
}

TEST_CASE_FIXTURE(Player,
                  "bingo: who has won something for his town is led to its place, and asked for a rating") {
  constexpr int balloons = 131, cottage = 11;
  std::optional<Vestra::PublishedGame> published;
  SUBCASE("as long as there is a store to rate it in") { published.emplace(); }
  SUBCASE("and to nothing in a game without a store page") {}
  Begins({.level = 5, .city = [](const JsonObject& city) { city["inventory"].AsObject().Set("131", 1); }});
  RateAppController::Instance->Check({New<ItemResource>(balloons, 1)});
  Sees("Something new for your town!");
  Waits(0.6f);
  Looks("warehouse");
  Taps(Named("WarehouseButton"));
  Sees("Your prize waits in storage. Put it up!");
  Waits(0.6f);
  Looks("prize");
  Taps("Place");
  Waits(3);  // the camera goes there
  Looks("placing");
  Taps(Named("Buttons/Ok"));
  WaitsUntil("the tutorial is over", [] { return !TheTutorials().IsActive(); });
  TheMap().EntityPlaceManager->PlaceEntityFromShop(*TheDataBase().GetEntityData(cottage));
  Waits(3);
  Taps(Named("Buttons/Cancel"));  // no question has taken it out of his hand
  if (published) return Sees("Enjoying your town?");
  Waits(5);
  CHECK_FALSE(TheWindows().IsAnyWindowOpen());
}

TEST_CASE_FIXTURE(Player,
                  "bingo: a pass skips a task; one that is given up leaves its slot empty for five minutes") {
  constexpr int pass = 112;
  Begins({.level = 5, .city = [](const JsonObject& city) {
            city["inventory"].AsObject().Clear();
            city["inventory"].AsObject().Set(std::to_string(pass), 1);
          }});
  ChoosesCard(*this);
  Waits(4);
  Looks("pass");
  Taps(InBingoSlot(1, "Quest/Process/Booster"));
  Sees(InBingoSlot(1, "Rest"));
  CHECK(TheInventory().GetItemCount(pass) == 0);
  CHECK(BingoDiamonds() == 50);
  Taps(InBingoSlot(2, "Quest/Hint"));
  Waits(0.5f);
  Looks("hint");
  Taps(InBingoSlot(0, "Quest/Process/Remove"));
  Sees("00:05:00");
  Looks("question");
  Taps("Give up");
  Sees(InBingoSlot(0, "Rest"));
  Restarts(TimeSpan::Minutes(4));
  CHECK(TheBingo().SlotsController->GetSlot(0).IsResting());
  LetsPass(TimeSpan::Minutes(1));
  CHECK(TheBingo().SlotsController->Quests().size() == 3);

  Taps(Named("BingoButton"));
  Taps(Named("Side/Wonders"));
  Waits(1);
  Looks("wonders");
  PressesBack();
  Taps(Named("BingoButton"));
  Taps(InBingoSlot(2, "Quest/Process/Show"));
  WaitsUntil("he is led there", [] { return TheTutorials().Hole->Object().IsActive(); });
  Waits(2);
  Looks("led");
}

TEST_CASE_FIXTURE(Player, "bingo shop: the free chest brings out an offer, and tokens buy it") {
  Begins({.level = 5,
          .city = [](const JsonObject& city) { city["inventory"].AsObject().Set("160", 60); },
          .promotions = {{"bingoFair"}}});
  Taps("Tokens");
  Sees("Tokens buy everything here");
  Waits(1);
  Looks("hint");
  CHECK_FALSE(CanSee(Named("Entity1021")));
  Taps(Vector2(270, 80));
  Waits(1);
  Looks("led to the chest");
  Taps(Named("Chest11/Buy"));
  Sees("It's yours!");
  Waits(0.8f);
  Looks("chest");
  SeesNo("It's yours!");
  CHECK(BingoTokens() == 60);
  Waits(1);
  Looks("shop");

  Taps(Named("Award52001/Buy"));
  Sees("It's yours!");
  SeesNo("It's yours!");
  CHECK(BingoTokens() == 35);
  Taps(Named("Award52002/Buy"));
  Sees("Thank you!");
  Waits(1);
  Looks("purchase");
  Taps("Collect");
  Taps(Named("Entity1021/Buy"));
  Waits(1);
  Taps(Named("Buttons/Ok"));
  Waits(3);
  Restarts();
  CHECK(BingoTokens() == 85);
  CHECK(BingoShopPromotion::Started()->GetBoughtCount(OfferType::Entity, 1021) == 1);

  Taps("Tokens");
  Taps("?");
  Taps("Play bingo");
  Waits(1);
  Looks("led to the bingo");
  Taps(Named("BingoButton"));
  Taps(Named("Cards/Center"));
  Sees("What a line can win");
  Waits(4);
  Looks("bingo of the fair");
}

TEST_CASE_FIXTURE(Player,
                  "flower stall: it opens with its window, and sells for coins what its limits allow") {
  Begins({.level = 8, .coins = 5000, .promotions = {{"flowerStall"}}});
  Sees("The gardener sells");
  Waits(1);
  Looks("hint");
  Taps(Vector2(270, 80));
  SeesNo("The gardener sells");
  Waits(0.5f);
  Looks("stall");
  Taps(Named("Award52003/Buy"));
  Sees("It's yours!");
  SeesNo("It's yours!");
  Taps(Named("Entity1018/Buy"));
  Waits(1);
  Taps(Named("Buttons/Ok"));
  Waits(3);
  CHECK(TheProfile().GetCurrencyCount(AwardType::money) == 5000 - 600 - 1600);
  Restarts();
  Taps("Flowers");
  Sees(Named("Entity1017"));
  CHECK_FALSE(CanSee(Named("Entity1018")));
  CHECK_FALSE(BingoShopPromotion::Started());

  for (int basket = 2; basket <= 3; ++basket) {
    Taps(Named("Award52003/Buy"));
    Sees("It's yours!");
    SeesNo("It's yours!");
  }
  SeesNo(Named("Award52003"));
  Restarts(TimeSpan::Days(4));
  Restarts();
  Sees("The gardener sells");
  Waits(1);
  Taps(Vector2(270, 80));
  SeesNo("The gardener sells");
  Taps(Named("Award52003/Buy"));  // the next stall has new baskets
  Sees("It's yours!");
  SeesNo("It's yours!");
  WaitsUntil("it was paid",
             [] { return TheProfile().GetCurrencyCount(AwardType::money) == 5000 - 4 * 600 - 1600; });
}
