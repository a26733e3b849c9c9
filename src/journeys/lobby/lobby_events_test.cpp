#include <doctest/doctest.h>

#include "city/offer_windows/billing_controller.h"
#include "core/constants/settings.h"
#include "journeys/kit/board.h"
#include "journeys/kit/events.h"
#include "journeys/kit/garden.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/dialogue_data_local.h"
#include "lobby/events/booster/booster_views.h"
#include "lobby/events/lobby_event_controller.h"
#include "merge/economy/energy_controller.h"
#include "platform/data/encoding.h"
#include "platform/device/device.h"
#include "platform/files/cipher.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/rows/lobby.h"
#include "ui/popups/ui_view_controller.h"

namespace Journeys {
namespace {

using namespace platform;
using namespace Vestra;
using enum LobbyEvent;

struct Reveller : Player {
  static int Points(LobbyEvent event) { return LobbyEventController::Instance->GetEventPoint(event); }
  static void HasPoints(LobbyEvent event, int points) {
    TheSave().LobbyEventLocal->GetEventPoint(LobbyEventKey(event)).Set(points);
  }
  static bool StandsInGarden(std::string_view decoration) {
    const GDELobbyObjectData& row = *GDEDataManager::Get<GDELobbyObjectData>(decoration);
    const auto chosen = TheSave().MapData->GetChangeable(row.MapArea, row.ChangeableIndex);
    return chosen && TheSave().LobbyObjectData->HaveObject(decoration) &&
           GDEDataManager::Get<GDEChangeableObjectData>(chosen->DataKey)
                   ->NeedLobbyObjects.at(chosen->ImageIndex) == decoration;
  }
  static Named Good(int row, const char* part = "") {
    return {Format("LobbyEventShopItemView_{}{}", row, part)};
  }

  void ComesOnDay(int day, void (*save)(UserData&) = KnowsTheEvents, int level = 1) {
    Begins({.level = level, .ordersUpTo = 1060, .save = save, .joinsLobbyEvents = true, .joinsPasses = true});
    if (day > 0) Restarts(TimeSpan::Days(day));
  }
  void PutsUp(const Target& decoration) {
    Taps(decoration);
    Taps("Put it up");
    SeesNo(Named("Panel/Buy"));
    Waits(2);
  }
};

TEST_CASE_FIXTURE(Reveller, "lobby events: a notice comes once, and closes when its event begins") {
  ComesOnDay(9, [](UserData& save) {
    KnowsTheEvents(save);
    save.FirstViewTime.Remove("HalloweenNotice");
    save.FirstViewTime.Remove("HalloweenPoint");
  });
  Waits(2);
  CHECK_FALSE(CanSee(Named("HalloweenNotice")));  // it is summer
  Restarts(TimeSpan::Days(5));
  Sees("Something stirs");
  Sees("1d 13h");
  Looks("notice");
  Restarts(TimeSpan::Hours(25));
  Waits(2);
  CHECK_FALSE(CanSee("Something stirs"));
  Taps(Named("HalloweenNotice"));
  Sees("Something stirs");
  LetsPass(TimeSpan::Hours(13));
  SeesNo("Something stirs");

  Sees("There are sweets");
  HearsItOut(*this);
  Sees("Gather sweets on the board");
  Looks("points");
  Taps(Named("Content/Help"));
  Sees("How to gather sweets");
  Looks("help");
}

TEST_CASE_FIXTURE(Reveller,
                  "lobby events: Halloween's sweets are gathered, doubled, spent and at last exchanged") {
  using enum ItemType;
  ComesOnDay(24);
  TheSave().FirstViewTime.Remove("HalloweenEnd");
  LayOut(TheSave(),
         {wanshengjie_jingyanzhi_03, wanshengjie_jingyanzhi_03, huayuan_gongju_01, huayuan_gongju_01});
  Restarts();

  Sees(Named("SeasonMark(Clone)/Halloween"));
  Taps(Named("HalloweenShop"));
  for (int films = 1; films <= 4; ++films) {
    Taps(Named("More/Film"));
    WaitsUntil(
        "the film has paid",
        [&] {
          return LobbyEventController::Instance->GetMultipleEndTime(Halloween_0) >
                 DateTime::Now() + TimeSpan::Minutes(30 * films - 5);
        },
        20);
  }
  SeesNo(Named("More/Film"));
  Looks("shop");
  const DateTime doubledUntil = LobbyEventController::Instance->GetMultipleEndTime(Halloween_0);
  IsKilled();
  CHECK(LobbyEventController::Instance->GetMultipleEndTime(Halloween_0) == doubledUntil);
  GDEDataManager::Get<GDELobbyEventMissiongameEarnData>("Halloween_0")->MergeChance = 1;
  Waits(1);
  Sees(Named("SeasonMark(Clone)/Halloween"));
  CHECK_FALSE(CanSee(Named("SeasonMark(Clone)/Christmas")));

  GoesToBoard(*this);
  Drags(At(CellOf(huayuan_gongju_01)), At({3, 0}));
  Waits(1);
  CellOf(wanshengjie_jingyanzhi_01);
  Taps(At({0, 0}));
  Taps(At({0, 0}));
  CHECK(Points(Halloween_0) == 16);
  Waits(0.4f);
  Looks("sweets");

  Restarts();
  HasPoints(Halloween_0, 29);
  const int energy = TheSave().GetEnergy();
  Taps(Named("HalloweenShop"));
  Taps("Energy");
  Sees("You need more of these: Sweets");
  HasPoints(Halloween_0, 30);
  Taps("Energy");
  CHECK(Points(Halloween_0) == 0);
  CHECK(TheSave().GetEnergy() == energy + 25);
  Sees("Sold out");
  const auto isInStock = [] {
    return LobbyEventController::Instance->IsShopItemPurchasable(Halloween_0, "Halloween_0_Energy");
  };
  IsKilled();
  CHECK_FALSE(isInStock());
  LetsPass(TimeSpan::Days(1));
  CHECK(isInStock());

  HasPoints(Halloween_0, 1234);
  const int coins = TheSave().GetGold();
  Restarts(TimeSpan::Days(1));
  Sees("185");
  Looks("end");
  UIViewController::ShowView("TutorialHalloweenPoint");
  Taps("OK");
  Taps("Collect");
  Restarts();
  SeesNo(Named("SeasonMark(Clone)/Halloween"));
  CHECK(Points(Halloween_0) == 0);
  CHECK(TheSave().GetGold() == coins + 185);
  CHECK(TheSave().GetEnergy() == energy + 25 + 100);
  Ostrel::BillingController::Instance->InitiatePurchase("sh_halloween_lobby_599", 0, false);
  WaitsUntil("what the store delivers late is exchanged at once",
             [&] { return TheSave().GetGold() == coins + 185 + 45; });
  CHECK(Points(Halloween_0) == 0);
  GoesToBoard(*this);
  WaitsUntil("the sweets are coins", [] { return TypeAt({1, 0}) == Gold_03; });
}

TEST_CASE_FIXTURE(Reveller, "lobby events: a season's pack is not sold after the season") {
  ComesOnDay(25);
  Taps(Named("HalloweenPack"));
  Sees("Trick or treat");
  LetsPass(TimeSpan::Days(1));
  CHECK_FALSE(UIViewController::CheckView("HalloweenPack"));
}

TEST_CASE_FIXTURE(Reveller,
                  "lobby events: the gifts of one that is over come after the talk that opens the next") {
  ComesOnDay(55, [](UserData& save) {
    KnowsTheEvents(save);
    save.LobbyEventLocal->SetPassDialogue("Spring_0", 0);
  });
  HasPoints(Christmas_0, 100);
  Restarts(TimeSpan::Days(8));
  Sees("The first blossoms are out");
  CHECK(Points(Christmas_0) == 100);
  HearsItOut(*this);
  Sees("What you have left turns into coins");
  Taps("Collect");
  CHECK(Points(Christmas_0) == 0);
}

TEST_CASE_FIXTURE(Reveller, "lobby events: at Christmas one group leads to the next") {
  ComesOnDay(30, KnowsTheEvents, 14);  // he would begin with the mansion, had he restored it
  CHECK(TheSave().Level.Get() == 14);
  Sees("Let us begin at the gate");
  HearsItOut(*this);
  Taps(Named("ChristmasCalendar"));
  Taps("Fountain");
  Sees("It opens on April 12.");
  Holds(Named("B/Info"), 0.5f);
  Sees("Decorate Front gate");
  Looks("calendar");
  Taps(Named("Outside"));
  Taps("Front gate");
  Sees("The first decoration is my gift to you. Tap it!");
  Looks("shop");
  Taps("Free");
  Sees("Shall we put it up?");
  Looks("preview");
  UIViewController::Instance->HideAll();  // as the scene of an event does that begins at midnight
  Taps(Named("ChristmasCalendar"));
  Taps("Front gate");
  Taps("Free");
  Sees("Shall we put it up?");
  PressesBack();
  PutsUp("Free");
  CHECK(Points(Christmas_0) == 0);

  HasPoints(Christmas_0, 150);
  Restarts(TimeSpan::Days(3));
  const int energy = TheSave().GetEnergy();
  Taps(Named("ChristmasCalendar"));
  Taps("Front gate");
  PutsUp("60");
  CHECK(Points(Christmas_0) == 90);
  CHECK(TheSave().GetEnergy() == energy + 30);
  Restarts();
  Sees("The fountain has frozen");
  HearsItOut(*this);
  CHECK(TheSave().GetEnergy() == energy + 30);
  CHECK(StandsInGarden("Christmas_0_CentralRoad_Base"));
  CHECK(StandsInGarden("Christmas_0_FrontGate_Main"));
}

TEST_CASE_FIXTURE(Reveller,
                  "lobby events: in Christmas' last days snowflakes are spent, and none sold for later") {
  ComesOnDay(58);
  HearsItOut(*this);
  HasPoints(Christmas_0, 70);
  for (const char* price : {"Free", "60"}) {
    Taps(Named("ChristmasCalendar"));
    Taps("Front gate");
    PutsUp(price);
  }
  const DateTime end = GDEDataManager::Get<GDELobbyEventData>("Christmas_0")->GetShopEndDate();
  CHECK((TheSave().Shop->GetEndTime("ChristmasShopPack_0") - end).TotalHours() == 0);
}

TEST_CASE_FIXTURE(Reveller, "lobby events: nobody talks over the daily bonus when a group opens") {
  Begins({.ordersUpTo = 1060, .save = KnowsTheEvents, .getsDailyBonus = true, .joinsLobbyEvents = true});
  Restarts(TimeSpan::Days(30));
  Sees("Daily bonus");
  Waits(4);
  Looks("bonus");
  CHECK_FALSE(CanSee("Let us begin at the gate"));
  Taps("Collect");
  Sees("Let us begin at the gate");
}

TEST_CASE_FIXTURE(Reveller,
                  "lobby events: after two greetings the calendar waits until he has been on a board") {
  Begins({.ordersUpTo = 1060,
          .save =
              [](UserData& save) {
                KnowsTheEvents(save);
                save.FirstViewTime.Remove("ChristmasCalendar");
              },
          .getsDailyBonus = true,
          .joinsLobbyEvents = true});
  Restarts(TimeSpan::Days(30));
  Sees("Daily bonus");
  for (int i = 0; i < 2; ++i) {
    UIViewController::ShowView("TutorialChristmasPoint");
    Waits(1);
    PressesBack();
    Waits(1);
  }
  Taps("Collect");
  Sees("Let us begin at the gate");
  HearsItOut(*this);
  Waits(4);
  CHECK_FALSE(CanSee("More points for a film"));
  GoesToBoard(*this);
  Taps(Named("MoveToLobbyHUDButton"));
  Sees("More points for a film");
}

TEST_CASE_FIXTURE(Reveller, "lobby events: Alice tells who she is before she tells of the summer") {
  Begins({.ordersUpTo = 1050,
          .save = [](UserData& save) { save.DialogueData->CompletedOneTime.Clear(); },
          .joinsLobbyEvents = true});
  Waits(5);
  CHECK_FALSE(DialogueController::IsProgress());
  CHECK(UIViewController::Instance->IsEmpty());
  GoesToGarden(*this);
  Sees("There you are, neighbour");
  Taps("Skip");  // as far as the choice
  Taps("Let's wake it up!");
  Sees(Named("Line/Next"));
  Taps(Named("Touch"));
  ListensToTheEnd(*this);
  Sees("The sea has come to visit!");
}

TEST_CASE_FIXTURE(Reveller, "lobby events: an event's opening comes before all that is told of it") {
  Begins({.ordersUpTo = 1600,
          .save = [](UserData& save) { save.FirstViewTime.Remove("BoosterPack"); },
          .joinsLobbyEvents = true});
  Sees("A pedlar has left a parcel");
  HearsItOut(*this);
  Sees("The sea has come to visit!");
  Taps("Skip");
  Sees("pass for a lagoon");
}

TEST_CASE_FIXTURE(Reveller, "lobby events: who opens one himself is told its story first") {
  ComesOnDay(0, nullptr);
  TapsAtOnce(Named("SummerCalendar"));
  Sees("The sea has come to visit!");
  Taps("Skip");
  Sees("pass for a lagoon");
  Restarts(TimeSpan::Days(16));
  TapsAtOnce(Named("Right/HalloweenPoint"));
  Sees("There are sweets");
  HearsItOut(*this);
  Sees("Gather sweets on the board");
}

TEST_CASE_FIXTURE(Reveller, "lobby events: the summer opens by itself, unfolds its groups and has a stall") {
  ComesOnDay(0, nullptr);
  Sees("The sea has come to visit!");
  HearsItOut(*this);
  Sees("pass for a lagoon");
  HearsItOut(*this);
  Sees("The lagoon");
  Waits(1);
  Looks("calendar");
  Taps(Named("Panel/Close"));

  HasPoints(Summer_0, 250);
  Taps(Named("SummerCalendar"));
  Taps("The lagoon");
  Taps("Coins");
  CHECK(Points(Summer_0) == 210);
  Looks("group");
  Taps("60");
  Taps("Cancel");
  Sees("Coins");
  Taps("Back");
  Waits(1);
  Taps("The beach stall");
  const int diamonds = TheSave().GetJewel();
  Taps("150");
  Sees("Sold out");
  CHECK_FALSE(Reads(*Target("Sold out").Candidates().front()->Parent()).contains("left"));
  Looks("stall");
  CHECK(TheSave().GetJewel() == diamonds + 5);
  LetsPass(TimeSpan::Days(1));
  SeesNo("Sold out");
  LetsPass(TimeSpan::Days(14));
  SeesNo("The beach stall");
}

TEST_CASE_FIXTURE(Reveller, "lobby events: a newcomer is told what the first one waits for, in any month") {
  Begins({.ordersUpTo = 1010, .joinsLobbyEvents = true});
  GoesToGarden(*this);
  Taps(Named("SummerNotice"));
  Sees("The sea is here!");
  Waits(1);
  Looks("notice");
}

TEST_CASE_FIXTURE(Reveller, "lobby events: the booster is on with the event's flower in all beds") {
  ComesOnDay(62, [](UserData& save) {
    KnowsTheEvents(save);
    save.Quest->Completed.Add(LobbyEventChangeablesButton::FlowerGardenQuest);
  });
  const auto plant = [](int bed) {
    const std::string row = "Flowers_0";
    const auto& flowers = GDEDataManager::Get<GDEChangeableObjectData>(row)->NeedItemTypes;
    const auto look = std::ranges::find(flowers, "hua_yujinxiang_04") - flowers.begin();
    TheSave().MapData->SetChangeable("FlowerGardenCustom", bed, row, static_cast<int>(look));
  };
  for (int bed = 0; bed < 10; ++bed) plant(bed);
  Taps(Named("SpringBooster"));
  Sees("10/11");
  Waits(2);
  Looks("booster");
  plant(10);
  Restarts();
  Taps(Named("SpringBooster"));
  Sees("The booster is on!");
  CHECK(EnergyController::Instance->PossibleBooster.Get());
}

TEST_CASE_FIXTURE(Reveller, "lobby events: a link with a gift pays once") {
  Begins({.diamonds = 0});
  const auto opens = [&](std::string_view query) {
    const Settings& keys = Settings::Get();
    const std::string data = ToBase64(EncryptAes128(query, keys.rewardLinkKey, keys.rewardLinkVector));
    services->device->LinkOpened.Raise("https://town.example/gift?dldata=no!?dldata=" + data + "&from=forum");
  };
  opens("id=a&expired=2027-03-01&Diamond=50");
  Sees("has expired");
  Taps("OK");
  opens("id=a&expired=2027-03-10&Diamond=50");
  Sees("A gift for you");
  Waits(0.5f);
  Looks("gift");
  Taps("OK");
  opens("id=a&Diamond=50");
  Sees("taken this gift already");
  Taps("OK");
  CHECK(TheSave().GetJewel() == 50);

  opens("id=b&Energy=20");
  Taps("OK");
  Waits(0.2f);
  IsKilled(TimeSpan::Minutes(1));
  opens("id=b&Energy=20");
  Sees("taken this gift already");
}

}  // namespace
}  // namespace Journeys
