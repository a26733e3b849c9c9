/*
 * Plays one game on two devices that share a cloud and checks which save goes on. The phone is the
 * running game; the tablet is a bare save that the tests change, upload and compare by hand. Both
 * start from the same state, with one merged flower and no event coins, so flowers tell of the
 * phone's play and event coins of the tablet's. A journey usually lets the tablet upload first and
 * then wakes, restarts or reloads the phone, often with a slow backend in between. The fixture's
 * steps must begin with Arrives, which makes the tablet's copy.
 */
#include "app/last_deeds.h"
#include "app/main_controller.h"
#include "app/messages.h"
#include "backend/saves/nakama_storage_api.h"
#include "backend/session/nakama_session_api.h"
#include "city/offer_windows/billing_controller.h"
#include "core/collections/sequences.h"
#include "core/constants/settings.h"
#include "journeys/kit/board.h"
#include "journeys/kit/store.h"
#include "journeys/kit/strikes.h"
#include "merge/quests/quest_controller.h"
#include "merge/quests/quest_needs.h"
#include "merge/shop/shop_controller.h"
#include "platform/loop/waits.h"
#include "platform/net/http_service.h"
#include "platform/net/reachability.h"
#include "platform/scenes/application.h"
#include "platform/stream/broker.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_assistant.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/document/visits_local.h"
#include "savedata/player/reward_history_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/social/guild_local.h"
#include "savedata/tables/rows/shop.h"

namespace Journeys {
namespace {

using namespace platform;
using namespace Vestra;

// Holds the answer of a download. It is counted so that the running task can keep it, and save
// stays empty until the answer is there.
struct Cloud final : Counted {
  Ptr<UserData> save;
};

// The merge game's backend as it is from afar: each answer takes 0.7 seconds, and the first may take
// longer.
struct FarBackend final : HttpService {
  static constexpr float secondsOfAnswer = 0.7f;
  // The real backend answers in the end, so the state of the cloud is the same near and far.
  FarBackend(HttpService& real, float secondsOfFirst) : real_(real), seconds_(secondsOfFirst) {}
  void Serve(Ptr<HttpExchange> exchange) override {
    // The exchange hands out the first delay and leaves 0.7 for the later ones: with 60, the first
    // request waits 60 seconds and the second 0.7, so a later request can overtake the first. The
    // wait lies before the serving, so an upload changes the cloud only after it.
    InSeconds(std::exchange(seconds_, secondsOfAnswer), this, [this, exchange] { real_->Serve(exchange); });
  }
  void Welcome(Ptr<WebSocket> visitor, const std::string& target) override {
    // Sockets are not slowed down.
    real_->Welcome(visitor, target);
  }

 private:
  const Ref<HttpService> real_;
  float seconds_;
};

// The phone is played here. The tablet has begun with the phone's game as it was then.
struct TwoDevices : Player {
  // Not a second running game. What works on UserData::Instance concerns the phone and leaves this
  // one alone.
  Ptr<UserData> tablet;

  void Arrives() {
    // Six hua_01 make three pairs: one is merged here, and the tests merge up to two more. The
    // other items are for the journeys with the toolbox, the diamonds and the orders.
    Begins({.level = 4, .ordersUpTo = 1340, .save = [](UserData& save) {
              using enum ItemType;
              LayOut(save, {hua_01, hua_01, hua_01, hua_01, hua_01, hua_01, huayuan_gongjuxiang_04, Jewel_04,
                            Paint_03, Paint_02});
            }});
    GoesToBoard(*this);
    Merges();
    Restarts();
    // The way through JSON gives the tablet a copy of its own, so later changes on one device do
    // not show on the other.
    tablet = UserProfileSaveController::Load(ToJson(TheSave()));
  }
  void Merges() {
    // Counted before the drag, as the wait below looks for one flower more.
    const int flowers = Flowers();
    DragsFlower();
    WaitsUntil("they are one", [&] { return Flowers() == flowers + 1; });
  }
  void DragsFlower() {
    // Takes the first hua_01 and drags it onto the cell to its right, where another must lie. A
    // merge uses up both, so the next call finds the next pair.
    const Coord first = CellOf(ItemType::hua_01);
    Drags(At(first), At({first.x + 1, first.y}));
  }
  static constexpr float longerThanHisTouchWaits = 5.5f;
  // The result must be kept in a variable: thrown away, it would bring the near backend back at
  // once. It also holds the far backend, which therefore lives as long as it serves.
  auto GoesFarFromBackend(float secondsOfFirst = FarBackend::secondsOfAnswer) {  // until the result goes
    const std::string host = Settings::Get().ProductionEnv.ServerHost;
    const auto far = New<FarBackend>(*servers->backend, secondsOfFirst);
    ServeHost(host, *far);
    return Finally([this, host, far] { ServeHost(host, *servers->backend); });
  }
  void SeesPack() {
    const auto shop = ShopController::Instance;
    // Forgets an earlier offer of the pack, so that it can be shown as a new one.
    TheSave().Shop->RemoveAdvanced("GardenerPack_0");
    shop->ShowShopAdvancedPopup(GDEDataManager::Get<GDEShop_AdvancedData>("GardenerPack_0")).OwnedBy(shop);
    Sees("Green fingers");
  }
  static int Flowers() { return CountUsableItems(MergeBoardIdent::Main, ItemType::hua_02); }

  // It is there with the phone's game, as the cloud has it.
  void StartsTablet() {
    const auto cloud = New<Cloud>();
    // The holder is a parameter because a coroutine keeps its parameters in its own frame; a
    // capture would live only as long as the lambda.
    const auto download = [](Ref<Cloud> cloud) -> Task<> {
      cloud->save = (co_await NakamaStorageApi::Instance->LoadUserData()).save;
    };
    download(cloud).OwnedBy(cloud);
    WaitsUntil("it has the cloud's game", [&] { return cloud->save; });
    bool isDecided = false;
    // Decides as a starting device would, between its own game and the cloud's. The check fails if
    // the two had to be put before the player.
    std::tie(tablet, isDecided) = UserProfileAssistant::LatestComparison(tablet, cloud->save);
    CHECK(isDecided);
  }
  int ItsFlowers() const {
    return MergeBoardLocalExtensions::GetNormalItemCount(*tablet->DictBoardLocals.Find(MergeBoardIdent::Main),
                                                         ItemType::hua_02);
  }
  void PlaysOnTablet() {
    // Seven event coins are the mark by which the tests recognise the tablet's game. The noted
    // deed goes with it, so that the game counts as played and not as merely opened.
    tablet->EventCoin.Set(7);
    tablet->Visits->NoteDeed();
  }
  void ClosesTablet(TimeSpan after = TimeSpan::Hours(1)) {
    // The time passes before the upload, so after is the distance between what was done before the
    // call and the tablet's closing.
    LetsPass(after);
    // Not as the phone does, which would have seen it then.
    const auto upload = [](Ptr<UserData> save) -> Task<> {
      const JsonObject data{{std::string(NakamaStorageApi::SAVE_UPLOAD_KEY),
                             NakamaStorageApi::GetPlayerDataStringCompressed(*save)}};
      co_await NakamaSessionApi::Instance->CallFunction("set_user_data", JsonObject{{"data", data}}.ToJson());
    };
    const Ptr<Job> uploading = upload(tablet).OwnedBy(Process());
    WaitsUntil("the cloud has it", [&] { return !uploading->Running(); });
  }
  // And is asked which of the games goes on.
  void PlaysOnBoth() {
    // Both games have moved on from the same state: the phone has two flowers and no event coins,
    // the tablet one flower and seven coins. Neither contains the other, so the player must be
    // asked.
    Arrives();
    GoesToBoard(*this);
    Merges();
    PlaysOnTablet();
    ClosesTablet();
    Publish(ReloadMain());
    Sees("Which game is yours?", 30);
  }
};

}  // namespace

TEST_CASE_FIXTURE(TwoDevices, "two devices: the one on which the game only lay open overwrites nothing") {
  // doctest runs the whole case again for each innermost subcase, so each begins with a fresh
  // arrival.
  Arrives();
  SUBCASE("the phone was played") {
    GoesToBoard(*this);
    Merges();
    // The tablet's unplayed game reaches the cloud while the phone is still open; in the next
    // subcase it comes after the phone has been closed.
    SUBCASE("and is closed last") { ClosesTablet(); }
    SUBCASE("and is closed first") {
      Restarts();
      ClosesTablet();
    }
    Restarts();
    // One flower from the arrival and one from here. A single one would mean that the tablet's
    // idle copy had won.
    CHECK(Flowers() == 2);
  }
  SUBCASE("the tablet was played") {
    GoesToBoard(*this);
    PlaysOnTablet();
    ClosesTablet();
    Restarts(TimeSpan::Hours(1));
    CHECK(TheSave().EventCoin.Get() == 7);
  }
}

TEST_CASE_FIXTURE(TwoDevices, "two devices: what was only bought on one is there on the other") {
  Arrives();
  GoesToBoard(*this);
  Taps("Bag");
  Taps(Named("Content/Buy"));
  const int places = TheSave().InventoryAmount.Get();
  // Stops here if nothing was bought, as the comparison at the end would then prove nothing.
  REQUIRE(places == Define::BagDefaultAmount + 1);
  Restarts();
  // The tablet fetches the phone's purchase before it plays on. The last restart must therefore
  // show both, the seven coins and the additional place.
  StartsTablet();
  PlaysOnTablet();
  ClosesTablet();
  Restarts();
  CHECK(TheSave().EventCoin.Get() == 7);
  CHECK(TheSave().InventoryAmount.Get() == places);
}

TEST_CASE_FIXTURE(TwoDevices,
                  "two devices: who closes the game right after the connection is back loses no time") {
  Arrives();
  GoesToBoard(*this);
  IsUsedToError("there is no network");
  // Set up before the line is cut, so the network comes back even if a check ends the test early.
  const Finally backOnTheLine([] { SetNetworkReachable(true); });
  SetNetworkReachable(false);
  Merges();
  SaveEverywhere();
  // Leaves time for the upload to fail while there is no network.
  Waits(3);
  SetNetworkReachable(true);
  // Follows the return of the network without a wait, as when the game is closed at that moment.
  // The second flower can be in the cloud only if this call sends it.
  SendLastDeeds();
  StartsTablet();
  CHECK(ItsFlowers() == 2);
}

TEST_CASE_FIXTURE(TwoDevices, "two devices: coins that the city has not booked yet are not lost on the way") {
  Arrives();
  const int coins = TheSave().GetGold();
  // Fifty coins that are noted in the phone's save but not booked yet. The tablet's copy was made
  // earlier and knows nothing of them.
  const auto earned = New<PurseChangeLocal>();
  earned->Run = "one that was killed";
  earned->Number = 1;
  earned->Count = 50;
  TheSave().RewardHistory->Purse->Unbooked.Add(earned);
  tablet->UDID = "the tablet's city";
  PlaysOnTablet();
  ClosesTablet();
  Restarts();
  CHECK(TheSave().EventCoin.Get() == 7);
  // The tablet's game has won, yet the fifty coins have come along from the phone's.
  CHECK(TheSave().GetGold() == coins + 50);
}

TEST_CASE_FIXTURE(TwoDevices, "two devices: a game that was left open goes on from the other device") {
  Arrives();
  GoesToBoard(*this);
  PlaysOnTablet();
  ClosesTablet();
  // Begins after the tablet's upload, which is thus not slowed down; what the phone asks from here
  // on is.
  const auto far = GoesFarFromBackend();
  // Not Merges, which would wait for a flower that may go with the replaced game.
  SUBCASE("he merges") { DragsFlower(); }
  SUBCASE("he opens a toolbox") {
    for (int tap = 0; tap < 3; ++tap) TapsAtOnce(At(CellOf(ItemType::huayuan_gongjuxiang_04)));
  }
  SUBCASE("he collects diamonds") {
    for (int tap = 0; tap < 2; ++tap) TapsAtOnce(At(CellOf(ItemType::Jewel_04)));
  }
  SUBCASE("he looks away at once, and comes back soon") {
    const Target flower = At(CellOf(ItemType::hua_01));
    TapsAtOnce(flower);
    Minimises(TimeSpan::Seconds(10));
    TapsAtOnce(flower);
  }
  SUBCASE("he hands an order in") { TapsAtOnce(Named("Order/Deliver")); }
  SUBCASE("he hands one in after he has only just looked away") {
    Minimises(TimeSpan::Seconds(10));
    TapsAtOnce(Named("Order/Deliver"));
  }
  SUBCASE("he wants a film to double what the order brings") { TapsAtOnce(Named("Order/Double")); }
  // There is no save while the game reloads, so the instance is tested before it is read.
  WaitsUntil("it begins anew", [] { return UserData::Instance && TheSave().EventCoin.Get() == 7; }, 40);
  CHECK_FALSE(CanSee("Which game is yours?"));
}

TEST_CASE_FIXTURE(TwoDevices, "two devices: a change within three minutes replaces nothing in the cloud") {
  Arrives();
  GoesToBoard(*this);
  // The second of the three pairs; the third is left for the subcases.
  Merges();
  Minimises(TimeSpan::Seconds(1));  // the cloud has it
  StartsTablet();
  PlaysOnTablet();
  const auto far = GoesFarFromBackend();
  SUBCASE("the phone was put away") {
    // The phone sleeps while the tablet plays and uploads, and learns of it when it wakes.
    Application::Pause(true);
    ClosesTablet(TimeSpan::Minutes(2));
    Application::Pause(false);
    DragsFlower();
  }
  SUBCASE("the phone lay open") {
    ClosesTablet(TimeSpan::Minutes(1));
    DragsFlower();
  }
  SUBCASE("the phone lay open, and he hands an order in") {
    ClosesTablet(TimeSpan::Minutes(1));
    TapsAtOnce(Named("Order/Deliver"));
  }
  // Here both have really played, so the question is right and he answers it with the tablet's
  // game.
  SUBCASE("he plays on both at once") {
    ClosesTablet(TimeSpan::Seconds(1));
    Merges();
    SaveEverywhere();
    Sees("Which game is yours?", 30);
    Taps("Cloud");
    Taps("Play");
  }
  WaitsUntil(
      "the tablet's game goes on", [] { return UserData::Instance && TheSave().EventCoin.Get() == 7; }, 40);
  // Looks into the cloud once more: the phone's late change must not have replaced the tablet's
  // game there.
  StartsTablet();
  CHECK(tablet->EventCoin.Get() == 7);
}

TEST_CASE_FIXTURE(TwoDevices,
                  "two devices: the first touch after a rest waits for the cloud, but not for long") {
  Arrives();
  GoesToBoard(*this);
  // Half a second stands for a cloud that answers, sixty for one that doesn't. The order must be
  // handed in within six seconds either way, so the touch can't be waiting for the answer alone.
  float answer = 0.5f;
  SUBCASE("that answers") {}
  SUBCASE("that doesn't") { answer = 60; }
  const auto far = GoesFarFromBackend(answer);
  LetsPass(TimeSpan::Hours(1));
  TapsAtOnce(Named("Order/Deliver"));
  WaitsUntil("the order is handed in", [] { return TheOrders().IsQuestClear(1360); }, 6);
}

TEST_CASE_FIXTURE(TwoDevices, "two devices: a merge before a slow cloud has answered is there soon") {
  Arrives();
  GoesToBoard(*this);
  LetsPass(TimeSpan::Hours(1));
  const auto far = GoesFarFromBackend(longerThanHisTouchWaits);
  Merges();
  // Longer than the 5.5 seconds of the first answer and the 0.7 of the next, so the merge can have
  // reached the cloud.
  Waits(9);
  StartsTablet();
  CHECK(ItsFlowers() == 2);
}

TEST_CASE_FIXTURE(
    TwoDevices,
    "two devices: a pack bought before a slow cloud has answered comes to the game that goes on") {
  // How long the store takes to pay. This alone decides at which stage of the change of games the
  // payment arrives.
  float seconds = 0;
  SUBCASE("paid before the cloud has answered") { seconds = 0.1f; }
  SUBCASE("paid as the game is left") { seconds = 1.5f; }
  SUBCASE("paid as it is loaded") { seconds = 3; }
  Arrives();
  SeesPack();
  PlaysOnTablet();
  ClosesTablet();
  // Counted in the phone's game but compared with the tablet's. Both come from the same arrival,
  // so 350 more is what the pack has brought.
  const int diamonds = TheSave().GetJewel();
  const auto far = GoesFarFromBackend(longerThanHisTouchWaits);
  WillPayAfter(*this, seconds);
  Taps(Named("Content/Buy"));
  WaitsUntil(
      "the tablet's game goes on", [] { return UserData::Instance && TheSave().EventCoin.Get() == 7; }, 40);
  WaitsUntil("the pack is there", [&] { return TheSave().GetJewel() == diamonds + 350; });
  CHECK_FALSE(CanSee("Which game is yours?"));
  // The diamonds are seen first; the purchase gets another second to be noted.
  Waits(1);
  CHECK(TheSave().Shop->HasBought("GardenerPack_0"));
}

TEST_CASE_FIXTURE(TwoDevices,
                  "two devices: a pack that arrives late comes to the game that has gone on elsewhere") {
  Arrives();
  SeesPack();
  Waits(3);  // the device's store starts meanwhile
  const int diamonds = TheSave().GetJewel();
  SUBCASE("the store's own sheet covers a game left open") {
    PlaysOnTablet();
    ClosesTablet();
    // Lasts until the end of this subcase; the one below then takes its place for what follows.
    const auto far = GoesFarFromBackend(longerThanHisTouchWaits);
    WillPayAfter(*this, 0.6f);
    TapsAtOnce(Named("Content/Buy"));
    Waits(5.2f);
    Minimises(TimeSpan::Seconds(10));
  }
  SUBCASE("he has changed devices within half a minute") {
    PlaysOnTablet();
    ClosesTablet(TimeSpan::Seconds(20));
    WillPayAfter(*this, 0.6f);
    TapsAtOnce(Named("Content/Buy"));
  }
  SUBCASE("the store answers after an hour") {
    WillPayAfter(*this, 8);
    // He buys first and the hour passes afterwards, so the payment is still open when the tablet's
    // game reaches the cloud.
    Taps(Named("Content/Buy"));
    PlaysOnTablet();
    ClosesTablet();
  }
  const auto far = GoesFarFromBackend();
  WaitsUntil(
      "the tablet's game goes on", [] { return UserData::Instance && TheSave().EventCoin.Get() == 7; }, 40);
  WaitsUntil("the pack is there", [&] { return TheSave().GetJewel() == diamonds + 350; });
  Waits(1);
  CHECK(TheSave().Shop->HasBought("GardenerPack_0"));
}

TEST_CASE_FIXTURE(TwoDevices, "two devices: what he does elsewhere while he is asked counts too") {
  PlaysOnBoth();
  // Eight instead of seven tells this game from the one about which he was asked.
  tablet->EventCoin.Set(8);
  tablet->Visits->NoteDeed();
  ClosesTablet();
  SUBCASE("he chooses that game") {}
  SUBCASE("he chooses the other, and is asked again") {
    // The cloud has changed since the question was put, so his answer does not settle it: he is
    // asked anew, with nothing chosen beforehand.
    Taps("This device");
    Taps("Play");
    Waits(3);
    Sees("Which game is yours?");
    CHECK_FALSE(CanSee(Named("Toggle/Chosen")));
  }
  Taps("Cloud");
  Taps("Play");
  WaitsUntil("it goes on", [] { return UserData::Instance && TheSave().EventCoin.Get() == 8; }, 40);
  CHECK_FALSE(CanSee("Which game is yours?"));
}

TEST_CASE_FIXTURE(TwoDevices, "two devices: who has played on both chooses, and is asked once") {
  PlaysOnBoth();
  Waits(1);
  Looks("question");
  // What the phone's game has; the tablet's has one flower and seven coins.
  int eventCoins = 0, flowers = 2;
  SUBCASE("the phone's") { Taps("This device"); }
  SUBCASE("the tablet's") {
    Taps("Cloud");
    eventCoins = 7, flowers = 1;
  }
  Taps("Play");
  // Waits for the loading itself, because the phone's game has no mark that would set it apart
  // from before.
  WaitsUntil(
      "the game has loaded",
      [] { return MainController::Instance && MainController::Instance->IsGameLoaded; }, 40);
  // The first pass checks his choice. The tablet then uploads its old game again, and the second
  // pass checks that neither this nor the restart has undone the choice.
  for (int start = 0; start < 2; ++start) {
    CHECK(Flowers() == flowers);
    CHECK(TheSave().EventCoin.Get() == eventCoins);
    ClosesTablet();
    Restarts();
  }
}

TEST_CASE_FIXTURE(TwoDevices, "two devices: what he has paid for comes along once, whichever game goes on") {
  const auto bagPlaces = [] { return TheSave().InventoryAmountStarterPack.Get(); };
  const auto toolboxes = [] {
    return std::ranges::count((*TheSave().DictBoardLocals.Find(MergeBoardIdent::Main))->Stack.Get(),
                              ItemType::yuanyi_he_01, [](const auto& item) { return item->ItemType; });
  };
  Arrives();
  std::string answer;
  const PackageReqVerifyor untold{"GuildPack_0", "his guild has not heard of it"};
  SUBCASE("he bought it on the phone, and plays the tablet's") {
    TheSave().Guild->UntoldPacks = {untold};
    Ostrel::BillingController::Instance->InitiatePurchase("sh_starter_pack", 0, false);
    WaitsUntil("he has it", [&] { return bagPlaces() == UserData::StarterPackSlots; });
    answer = "Cloud";
  }
  SUBCASE("he bought it on the tablet, and plays the phone's") {
    GoesToBoard(*this);
    Merges();
    // Written straight into the tablet's save, as a purchase made there of which the phone knows
    // nothing.
    tablet->Shop->StorePurchases.push_back({"paid there", "StarterPack_0"});
    tablet->Guild->UntoldPacks = {untold};
    answer = "This device";
  }
  const int diamonds = TheSave().GetJewel();
  PlaysOnTablet();
  ClosesTablet();
  Publish(ReloadMain());
  Sees("Which game is yours?", 30);
  Taps(answer);
  Taps("Play");
  const auto isDue = [] {
    // Waits until the game that goes on has a purchase still to be handed out, whichever device it
    // was paid on.
    return UserData::Instance && Contains(TheSave().Shop->StorePurchases, true, &StorePurchase::IsDue);
  };
  WaitsUntil("it goes on", isDue, 40);
  CHECK(TheSave().Guild->UntoldPacks.size() == 1);
  UserProfileSaveController::Save(TheSave(), true);  // else a kill brings the question back
  // Waits for the first sign of the pack and then another second, so that a second delivery would
  // show up in the numbers.
  const auto hasItOnce = [&] {
    WaitsUntil("the pack is there", [&] { return bagPlaces() > 0; }, 40);
    Waits(1);
    CHECK(bagPlaces() == UserData::StarterPackSlots);
    CHECK(toolboxes() == 2);
    CHECK(TheSave().GetJewel() == diamonds);
  };
  // The same check serves both times: wherever the game is killed, the pack must be there once.
  IsKilledThroughout(*this, hasItOnce, hasItOnce);
  // The tablet's old save comes up once more, and must neither take the pack away nor bring it
  // again.
  ClosesTablet();
  Restarts();
  hasItOnce();
}

}  // namespace Journeys
