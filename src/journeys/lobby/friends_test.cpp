/*
 * Plays whole sessions of the game through its screen, then checks what can be seen, what the save
 * holds and at times what the local backend holds. Neighbour bundles the steps that several
 * friends and profile cases share, on top of the hands and eyes of Novice. Begins comes before any
 * touch and sets the level, the orders done and often a change to the save; from then on each step
 * relies on the window that the one before has left open. Some cases reach past the screen into
 * the save or the backend, to act for another player or another device.
 */
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "journeys/kit/board.h"
#include "journeys/kit/garden.h"
#include "journeys/kit/novice.h"
#include "journeys/kit/strikes.h"
#include "local/backend/backend.h"
#include "merge/shop/countdown.h"
#include "platform/content/terms.h"
#include "platform/draw/text/arabic.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/social/friends_data_local.h"
#include "social/common/guide_bubbles.h"

using namespace platform;
using namespace Vestra;
using namespace Journeys;

namespace {

// Has the signature of the save hook, so it can be handed to Begins as it stands or called inside
// a longer hook.
void KnowsFriends(UserData& save) { save.FriendsData->TryTutorial(FriendsTutorial::Done); }

struct Neighbour : Novice {
  // Needs the window with the name field open already; it neither opens it nor checks what comes
  // after Save, since that differs between the first name, a free change and a paid one.
  void Renames(std::string name) {
    Taps(Named("Me/Input"));
    Types(std::move(name));
    Taps("Save");
  }
  // For a player who has a name already, so that the list opens at once; without one, Introduces
  // has to be used.
  void OpensFriends() {
    Waits(2);  // the start has asked for their news
    Taps(Named("Social/Friends"));
    Sees("Gifts from friends");
  }
  // For the first opening, where the same button leads to the name field and the list of friends
  // comes only after Save.
  void Introduces(std::string name) {
    Taps(Named("Social/Friends"));
    Renames(std::move(name));
    Sees("Gifts from friends");
  }
  // The page is the name of the tab's object, and the window behind Content/Manage must be open.
  void TurnsTo(const std::string& page) {
    Taps(Named("Tabs/Row/" + page));
    Waits(1);
  }
  // Works on the page where friends are searched for and asks whoever stands in row 0, so the name
  // must bring the wanted player to the top. The button vanishing is the sign that the request was
  // taken.
  void Asks(const std::string& name) {
    Taps(Named("Find/Name"));
    Types(name);
    Waits(1);
    Taps(Named("FriendsItemView_0/Ask"));
    SeesNo(Named("FriendsItemView_0/Ask"));
  }
  void Closes() { Taps(Named("Panel/Close")); }
};

}  // namespace

TEST_CASE_FIXTURE(Neighbour, "friends: a name, a first friend, and a present each way") {
  // The start stops one order short of 1170. Handing that one in here brings the button for
  // friends, which the cases starting from 1170 find at once.
  Begins({.level = 4, .ordersUpTo = 1160});
  GoesToBoard(*this);
  HandsIn(1170);
  Taps("Town");
  Sees(Named("ShopButton"));
  Taps(Named("ShopButton"));  // under it the button for friends appears
  Waits(4);
  CHECK_FALSE(CanSee(Named("Social/Friends")));
  Resizes(1920, 1080);  // which lays out its column anew
  Waits(0.5f);
  // Laying out the column anew must not bring its buttons back while the shop lies over the town.
  CHECK_FALSE(CanSee(Named("Left/Settings")));
  Resizes(540, 960);
  PressesBack();
  Sees("Garden with friends");
  Looks("lobby");
  Taps(Named("Social/Friends"));
  Sees("What shall your friends call you?");
  // Nothing has been typed yet, so the name is too short. The window has to stay open after the
  // refusal, for Renames goes on in it.
  Taps("Save");
  Sees("A name has 2 to 15 letters.");
  Waits(1);
  Looks("profile");
  Renames("Ann");

  Sees("Somebody would like to meet you");
  Waits(1);
  Looks("nobody");
  Taps(Named("Content/Manage"));
  Sees("Go over to your requests.");
  Waits(1);
  Looks("suggestions");
  // A swipe to the left turns from the suggestions to the requests, where TurnsTo would tap the
  // tab.
  Drags(Vector2(400, 400), Vector2(60, 400));
  Sees("Poppy wants to be your friend");
  Sees("They ask you: 1/20");
  Looks("requests");
  // Leaves in the middle of the lesson; the request must still be there and open to acceptance on
  // coming back.
  Closes();
  Taps(Named("Content/Manage"));
  Sees("Go over to your requests.");  // and nobody is pointed at here
  CHECK_FALSE(CanSee("Poppy wants to be your friend"));
  Drags(Vector2(400, 400), Vector2(60, 400));
  Sees("Poppy wants to be your friend");
  Taps("Accept");
  Sees("Nobody has asked yet.");
  TurnsTo("Remove");
  CHECK_FALSE(CanSee(Named("FakeFriendsItemView_0/Remove")));
  Looks("farewells");
  Closes();

  Sees("Poppy has sent you a gift");
  Looks("present");
  Taps(Named("Receive/Get"));
  Sees("Now give one back");
  Sees("1 / 3");
  Looks("give");
  Taps(Named("FakeFriendsItemView_0/Send"));
  Waits(0.6f);
  Looks("given");
  Taps("Sent");
  Sees("You have sent a gift already.");
  CHECK(TheSave().FriendsData->CurrentTutorialIndex.Get() == FriendsTutorial::Done);

  Taps(Named("Content/Manage"));
  Asks("tom");
  Restarts(TimeSpan::Hours(14.5));  // just after midnight
  OpensFriends();
  Waits(1);
  const auto presents = [] { return TheSave().FriendsData->GetPresentCount(); };
  // Must hold before the wait below, which would otherwise end at once with nothing taken.
  REQUIRE(presents() == 6);  // the town's friends have come along
  TapsAtOnce("Collect all");
  // The count is looked at again and again until it is 0. Finding 1 on the way would mean that one
  // present had been left behind by the others.
  WaitsUntil("his present and that of the scripted friend are taken together", [&] {
    CHECK(presents() != 1);
    return presents() == 0;
  });
  // One present was counted the day before and six come now. Of these seven, three fill the first
  // gauge and four are left for the next, which takes five.
  Sees("4 / 5");
  CHECK(Reads(Named("FakeFriendsItemView_5/Familiarity")) == "4");
}

TEST_CASE_FIXTURE(Neighbour, "friends: in Arabic, too, the lesson of the first gift stands on the screen") {
  // The save starts with the scripted friend accepted and the lesson at the receiving of the
  // present, which spares the case the whole meeting.
  Begins({.level = 4, .ordersUpTo = 1170, .save = [](UserData& save) {
            save.FriendsData->SetFakeFriendStatus(std::string(FriendsTutorial::FriendId),
                                                  FakeFriendStatus::Friend);
            save.FriendsData->TryTutorial(FriendsTutorial::ReceivePresentBtn);
          }});
  // Done before the language changes, because the steps of Introduces look for English texts.
  Introduces("Ann");
  Closes();
  // Set up before the switch, so that English returns even if a check ends the case early; the
  // language is global and would otherwise reach the next cases.
  const Finally back([] { Terms::SetLanguage("English"); });
  Terms::SetLanguage("Arabic");
  Waits(1);
  Taps(Named("Social/Friends"));
  Sees(Named("Point/Hand"));
  // The name is shaped before it is looked for, as the label on the screen holds joined letter
  // forms and not the letters as written here.
  Sees(ShapeArabic("بوبي"));  // Poppy
  Waits(1);
  Looks("lesson");
}

TEST_CASE_FIXTURE(Neighbour, "friends: those of the town come along, and all presents fill the gauge") {
  // No coins at the start, so that the 150 further down are the reward alone. Index 1 is the gauge
  // that takes five.
  Begins({.level = 4, .ordersUpTo = 1170, .coins = 0, .save = [](UserData& save) {
            KnowsFriends(save);
            save.FriendsData->CurrentPresentIndex.Set(1);
          }});
  Introduces("Ann");
  Taps(Named("Content/Manage"));
  Asks("Omar");
  Closes();
  Closes();

  LetsPass(TimeSpan::Minutes(11));
  OpensFriends();
  Sees("(6/20)");
  Waits(1);
  Looks("residents");
  Taps("Collect all");
  // Six presents were waiting: five fill the gauge and pay the reward, and one is left for the
  // next, which takes eight.
  Sees("1 / 8");
  CHECK(TheSave().GetGold() == 150);
  Taps(Named("Mine/GiveAll"));
  Sees(Named("Mine/AllGiven"));
  Taps(Named("Content/Manage"));
  TurnsTo("Requests");
  Sees("Lena");
  Taps(Named("FriendsItemView_2/Reject"));
  SeesNo("Lena");

  Restarts(TimeSpan::Hours(14));  // not a whole day, but another
  OpensFriends();
  Taps("Collect all");
  Taps(Named("Mine/GiveAll"));
  Sees(Named("Mine/AllGiven"));
  // One was left from the day before and six are new. Seven stay below eight, so no reward has
  // emptied the gauge and the count can be read as it is.
  CHECK(TheSave().FriendsData->CurrentPresentCount.Get() == 7);
  CHECK(Reads(Named("FriendsItemView_0/Familiarity")) == "6");
}

TEST_CASE_FIXTURE(Neighbour, "friends: whom he has just won stands among his friends") {
  Begins({.level = 12, .ordersUpTo = 1300, .save = KnowsFriends});
  // The window is opened from the garden here, which must offer the same button as the town.
  GoesToGarden(*this);
  Introduces("Ben");
  Taps(Named("Content/Manage"));
  TurnsTo("Find");
  // Asks the first one the page proposes by itself, with no name typed.
  Taps(Named("FriendsItemView_0/Ask"));
  Waits(15);  // the resident thinks about it
  PressesBack();
  // The full path means the player's own list, which lay under the window just closed. It must
  // have grown without being opened anew.
  Sees(Named("Mine/List/View/Content/FriendsItemView_0"));
}

TEST_CASE_FIXTURE(Neighbour, "friends: two players find each other, exchange presents and part") {
  // Both devices must talk to the same backend, or neither player could find the other.
  const Beginning beginning{.level = 4, .ordersUpTo = 1170, .save = KnowsFriends, .sharesBackend = true};
  Begins(beginning);
  Introduces("Annika");

  // The tablet is a second player with a save of its own, which the hook given to Begins has not
  // touched. So the lesson is marked as done by hand, and another restart lets the game begin from
  // there.
  ChangesDevice("tablet");
  Restarts();
  TheSave().FriendsData->TryTutorial(FriendsTutorial::Done);
  Restarts();
  Introduces("Bert");
  Taps(Named("Content/Manage"));
  Asks("Annika");

  ChangesDevice("phone");
  OpensFriends();
  Taps(Named("Content/Manage"));
  TurnsTo("Requests");
  Taps(Named("FriendsItemView_2/Accept"));
  Sees("They ask you: 1/20");
  Closes();
  Taps(Named("FriendsItemView_0/Send"));
  Sees("Sent");

  // The devices take turns: each one is left only after its present shows as sent, so that the
  // other finds it on opening the window.
  ChangesDevice("tablet");
  OpensFriends();
  Taps(Named("Receive/Get"));
  Taps(Named("FriendsItemView_0/Send"));
  Sees("Sent");

  ChangesDevice("phone");
  OpensFriends();
  Taps(Named("Receive/Get"));
  Sees("1 / 3");
  Taps(Named("Content/Manage"));
  TurnsTo("Remove");
  Taps(Named("FriendsItemView_0/Remove"));
  Sees("Do you want to remove Bert");
  Taps("OK");
  // Read from the save and waited for, since the removal need not be through as soon as OK is
  // tapped.
  WaitsUntil("they are friends no more", [] { return TheSave().FriendsData->MyList.IsEmpty(); });
  Sees("Friends (0/20)");
}

TEST_CASE_FIXTURE(Neighbour, "friends: each present is taken and given once, whatever comes between") {
  constexpr int townFriends = 5;
  Begins({.level = 4, .ordersUpTo = 1170, .save = [](UserData& save) {
            KnowsFriends(save);
            // Five presents stay below eight, so the count reads 5 and not what a filled gauge
            // leaves over.
            save.FriendsData->CurrentPresentIndex.Set(2);  // whose gauge takes eight
          }});
  Introduces("Ann");
  Closes();
  LetsPass(TimeSpan::Minutes(11));
  OpensFriends();
  Sees("Collect all");
  Waits(1);
  const auto taken = [] { return TheSave().FriendsData->CurrentPresentCount.Get(); };
  // Ends only when the save has counted the presents, not when the button has been tapped; a kill
  // may thus fall anywhere between the two.
  const auto takesIt = [&] {
    Taps("Collect all");
    WaitsUntil("it counts", [&] { return taken() == townFriends; });
  };
  SUBCASE("a kill") {
    IsKilledThroughout(*this, takesIt, [&] {
      OpensFriends();
      Waits(1);
      // With 0 the kill came before the presents counted, so they must still be there to take.
      // With 5 they have counted, and the button must be gone lest they count again.
      if (taken() == 0) takesIt();
      SeesNo("Collect all");
      CHECK(taken() == townFriends);
    });
  }
  SUBCASE("another device of his") {
    // Empties the player's notifications in the backend as if another device had collected them,
    // while this game still offers the button. The tap must clear the button and count nothing.
    servers->backend->Section("notifications").Set(UidController::Instance->Id, JsonArray());
    Taps("Collect all");
    SeesNo("Collect all");
    CHECK(taken() == 0);
  }
  SUBCASE("presents from another device of his") {
    takesIt();
    LocalBackend& backend = *servers->backend;
    // Gives to each friend in the player's own name, but past the running game, whose rows
    // therefore still offer to send.
    for (const auto& [id, friendly] : TheSave().FriendsData->MyList) {
      BackendFunctions::Find("send_gift")(backend, backend.Users()[UidController::Instance->Id].AsObject(),
                                          {{"user_id", id}, {"gift_id", "0"}});
    }
    // The backend has this present already; the row must still end as sent instead of staying
    // stuck.
    Taps(Named("FriendsItemView_0/Send"));
    Sees("Sent");
  }
}

TEST_CASE_FIXTURE(Neighbour, "friends: who has changed his mind meanwhile is none") {
  Begins({.level = 4, .ordersUpTo = 1170, .save = KnowsFriends});
  Introduces("Ann");
  LocalBackend& backend = *servers->backend;
  // Bert has no game of his own here. He is a record in the backend, and the calls below act in
  // his name.
  backend.Users().Set("bert", JsonObject::Parse(R"({"id": "bert", "username": "Bert",
      "metadata": {"tag": "bert", "level": 7, "save_timestamp": 1804672800}})"));
  const auto does = [&](const char* deed) {
    BackendOperations::Find(deed)(backend, backend.Users()["bert"].AsObject(),
                                  {{"ids", JsonArray::Of(UidController::Instance->Id)}});
  };
  const FriendsDataLocal& saved = *TheSave().FriendsData;
  does("friends/add");
  LetsPass(TimeSpan::Seconds(11));
  Taps(Named("Content/Manage"));
  TurnsTo("Requests");
  Sees("Bert");
  // Bert withdraws while his row still stands on the screen. Accepting it can't make a friend any
  // more and becomes a request to him, so the id lands in RequestList and not in MyList.
  does("friends/delete");
  Taps(Named("FriendsItemView_2/Accept"));
  Sees("Your request is on its way.");
  CHECK(saved.MyList.IsEmpty());
  CHECK(saved.RequestList.Contains("bert"));

  // The player's own request is still standing, so Bert's makes them friends with no further tap.
  does("friends/add");
  LetsPass(TimeSpan::Seconds(11));
  Closes();
  Closes();
  OpensFriends();
  Sees("Bert");
  // Two presents are sent before Bert ends the friendship; they are the 2 in the gauge below.
  for (int day = 0; day < 2; ++day) {
    const JsonObject bert = backend.Users()["bert"].AsObject();
    BackendFunctions::Find("send_gift")(backend, bert,
                                        {{"user_id", UidController::Instance->Id}, {"gift_id", "0"}});
    bert.Remove("gifts");  // he remembers those of one day
  }
  does("friends/delete");
  Taps(Named("FriendsItemView_0/Send"));
  Sees("You are no longer friends.");
  CHECK_FALSE(CanSee("Bert"));

  Restarts();
  OpensFriends();
  Sees("2 / 3");  // his gifts
  // The second restart shows that the presents were counted once: taking them again would make it
  // 4.
  Restarts();
  CHECK(TheSave().FriendsData->CurrentPresentCount.Get() == 2);
}

TEST_CASE_FIXTURE(Neighbour, "profile: the third name costs diamonds, and a level brings a picture") {
  // Picture 2 is taken out of the save, so that reaching level 8 has something to bring.
  Begins({.level = 7, .ordersUpTo = 1060, .diamonds = 60, .save = [](UserData& save) {
            save.ProfileData->ProfileImageList.Remove(2);
          }});
  const auto opensProfile = [&] { Taps(Named("Player/Picture")); };
  Taps(Named("Left/Settings"));
  // Two names, as the first two cost nothing: the diamonds must still be 60 after the loop. The
  // second is a row of wide letters, which tries the room for it in the settings.
  for (const char* name : {"Ann", "WWWWWWWWWWWWWWW"}) {
    LetsPass(TimeSpan::Hours(2));  // his session has run out
    opensProfile();
    Sees(Named("ProfileImageRowItemView_0"));
    Taps(*platform::Scenes::FindObject("ProfileImageRowItemView_0")->Children()[1]);
    Renames(name);
    Sees(Named("Player/Picture"));
  }
  CHECK(TheSave().GetJewel() == 60);
  CHECK(Ostrel::TheProfile().AvatarName == "yonghu_tupian_35");  // he looks the same in the town
  Looks("settings");

  opensProfile();
  Renames("Annie");
  Sees("Another change has its price.");
  Looks("price");
  Taps("50");
  Sees(Named("Player/Picture"));
  // The third name costs 50 of the 60.
  CHECK(TheSave().GetJewel() == 10);
  CHECK(TheSave().ProfileData->NickName.Get() == "Annie");
  Closes();

  TheSave().Level.Set(8);
  Sees("You have a new picture: The baker");
  Waits(1);
  Looks("new_picture");
  Taps("Choose");
  Taps(Named("ProfileImageRowItemView_1/ProfileImageItemView(Clone)"));
  Taps("Save");
  Sees(Named("Left/Settings"));
  Restarts();
  CHECK(TheSave().ProfileData->Profile.Get() == 1);
  CHECK(Ostrel::TheProfile().AvatarName == "profile_avatar_02");
  // Ann, the wide name and Annie make three. The last Save changed the picture alone and must not
  // count as a fourth.
  CHECK(TheSave().ProfileData->nickNameChangeCount.Get() == 3);
}

TEST_CASE_FIXTURE(Neighbour, "profile: a picture for an item is his as soon as he has made it") {
  // Static, so that the hook below can use it without a capture.
  static constexpr int bee = 12;
  Begins({.level = 7, .ordersUpTo = 1160, .save = [](UserData& save) {
            save.ProfileData->ProfileImageList.Remove(bee);
            // hua_06 is made unknown again and two hua_05 are laid side by side. Dragging one onto
            // the other makes the item that the picture waits for.
            save.CollectionItems.erase(ItemType::hua_06);
            LayOut(save, {ItemType::hua_05, ItemType::hua_05});
          }});
  GoesToBoard(*this);
  Drags(At({0, 0}), At({1, 0}));
  Taps("Town");
  Taps(Named("Left/Settings"));
  Taps(Named("Player/Picture"));
  Waits(1);
  CHECK(TheSave().ProfileData->ContainsProfileImage(bee));
}

TEST_CASE_FIXTURE(Neighbour, "profile: he pays for the name that others see, whenever the game is killed") {
  // With two changes behind him the next name has its price, which is what the kill is to
  // interrupt.
  Begins({.level = 7, .ordersUpTo = 1060, .diamonds = 60, .save = [](UserData& save) {
            save.ProfileData->NickName.Set("Ann");
            save.ProfileData->nickNameChangeCount.Set(2);
          }});
  Taps(Named("Left/Settings"));
  Taps(Named("Player/Picture"));
  Renames("Annie");
  const auto pays = [&] {
    Taps("50");
    Sees(Named("Player/Picture"));
  };
  IsKilledThroughout(*this, pays, [&] {
    Waits(2);
    // The name in the backend is what others see, so it decides. Annie must have cost 50 and left
    // 10, and Ann must have left all 60; a mixture of the two would be a name for nothing or a
    // payment for none.
    const std::string seen =
        servers->backend->Users()[UidController::Instance->Id].AsObject().GetText("username");
    CHECK(TheSave().ProfileData->NickName.Get() == (seen == "Annie" ? "Annie" : "Ann"));
    CHECK(TheSave().GetJewel() == (seen == "Annie" ? 10 : 60));
  });
}

TEST_CASE_FIXTURE(Neighbour, "profile: he may quit in the middle of his name, and of a friend's") {
  Begins({.level = 4, .ordersUpTo = 1170, .save = KnowsFriends});
  // Restarts while the field is still being typed in. The game has to come up again and let the
  // next steps go on.
  const auto quitsIn = [this](const char* field) {
    Taps(Named(field));
    hand_.Types("An");
    Waits(0.5f);
    Restarts();
  };
  Taps(Named("Social/Friends"));
  quitsIn("Me/Input");
  // Passes only if the field for the first name is shown again, so the half-typed one was not
  // kept.
  Introduces("Ann");
  Taps("Find friends");
  quitsIn("Find/Name");
}

TEST_CASE_FIXTURE(Neighbour, "profile: a name that can't be paid is not taken; new pictures come together") {
  // One diamond short of the price of 50, and two pictures missing, so that a single jump in level
  // brings both.
  Begins({.level = 7, .ordersUpTo = 1060, .diamonds = 49, .save = [](UserData& save) {
            save.ProfileData->NickName.Set("Ann");
            save.ProfileData->nickNameChangeCount.Set(2);
            for (const int picture : {2, 3}) save.ProfileData->ProfileImageList.Remove(picture);
          }});
  TheSave().Level.Set(12);
  Sees("Choose");
  Waits(1);
  Looks("new_pictures");
  Taps("Choose");
  Renames("Annie");
  Taps("50");
  SeesNo("Another change has its price.");
  Sees("Diamonds needed");
  Waits(1);
  Looks("too_poor");
  CHECK(TheSave().GetJewel() == 49);
  // The name is looked up after a restart, to see what was really kept and not what the window
  // last showed.
  Restarts();
  CHECK(TheSave().ProfileData->NickName.Get() == "Ann");
}

TEST_CASE_FIXTURE(Neighbour, "friends: the hint to them stays in the town") {
  const std::string hint = "Garden with friends!";
  Begins({.level = 12, .ordersUpTo = 1200, .city = [](const JsonObject& city) {
            for (const int quest : {9300, 9301, 9302, 9320, 9321})
              city["quests"].AsObject()["complete"].AsArray().Add(quest);
          }});
  Sees(hint);
  CHECK_FALSE(CanSee(Named("Left/Orders")));  // it opens no more than it speaks of
  Taps(Named("MapWindowButton"));
  Taps(Named("Sands/Island"));
  Taps("Go there");
  // IsLoaded alone may still hold for the town that is being left, so the map must also be an
  // expedition.
  WaitsUntil(
      "the sands are there", [] { return Ostrel::TheMap().IsLoaded && Ostrel::TheMap().IsExpedition(); }, 30);
  Taps("Collect");  // for his first quest there
  Waits(3);
  Looks("sands");
  CHECK_FALSE(CanSee(hint));
  Taps(Named("HomeButton"));
  Sees(hint);
}

TEST_CASE_FIXTURE(Neighbour, "mail: a letter is taken once for good, and another runs out") {
  // Starts without coins, so that the 200 below come from the first letter alone.
  Begins({.level = 4, .ordersUpTo = 1060, .coins = 0});
  CHECK(Reads(Named("Mail/Count")) == "4");
  Taps(Named("Social/Mail"));
  Sees("[4/50]");
  Sees(RemainTimeText(TimeSpan::Days(6) + TimeSpan::Hours(23), TimeForm::Starter));
  Waits(1);
  Looks("mailbox");
  Taps(Named("DetailedMailItemViewBox_0/Open"));
  Waits(1);
  Looks("letter");
  Taps("Thank you!");
  CHECK(TheSave().GetGold() == 200);
  Taps(Named("DetailedMailItemViewBox_3/Open"));
  Taps("Thank you!");

  // Eight days outlast the time shown above. Two of the four letters are gone, and of the two left
  // one still counts as unread.
  Restarts(TimeSpan::Days(8));
  CHECK(Reads(Named("Mail/Count")) == "1");
  Taps(Named("Social/Mail"));
  Sees("[2/50]");
  Taps(Named("DetailedMailItemViewBox_0/Open"));
  Waits(1);
  TapsAtOnce("Thank you!");
  Waits(1);
  // Still 200, so the coins of the first letter have not been paid a second time.
  CHECK(TheSave().GetGold() == 200);
}
