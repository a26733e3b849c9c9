#include "city/config/languages/localization.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/paying/energy_window.h"
#include "city/profile/features/share_link_controller.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/accounts/account_windows.h"
#include "city/social/mail/mail_managers.h"
#include "city/social/social_controller.h"
#include "city/social/windows/friend_elements.h"
#include "city/windows/widgets/snowfall_controller.h"
#include "city/windows/window_manager.h"
#include "core/constants/testing.h"
#include "journeys/kit/city.h"
#include "journeys/kit/translated.h"
#include "journeys/player.h"
#include "platform/device/services.h"
#include "ui/screens/attention.h"

using namespace platform;
using namespace Journeys;
using Ostrel::FriendStatus, Ostrel::Socials, Ostrel::TheSocial;

namespace {

constexpr int omar = 1004, lena = 1005, felix = 1006, energyDrink = 111;
constexpr const char *ann = "100000000000001", *ben = "100000000000002", *cleo = "100000000000003";

int Balance(Ostrel::AwardType type) { return Ostrel::TheProfile().GetCurrencyCount(type); }
int Gifts() { return Ostrel::TheProfile().GiftMessagesManager->MessagesCount(); }

std::optional<FriendStatus> StatusOf(int id) {
  const auto known = TheSocial().GetFriendById(id);
  return known ? std::optional(known->Status()) : std::nullopt;
}

void HasBusyFriends(const JsonObject& profile) { profile.Remove("social"); }

struct Neighbour : Player {
  const Vestra::PublishedGame published;
  void OpensFriends() { Taps(Named("LeftPanel/Friend")); }
  void OpensSettings() {
    Taps(Named("LeftPanel/Setting"));
    Taps(Named("SettingsTab"));
  }
  void Closes() {
    Taps(Named("Close"));
    WaitsUntil("the window has gone", [] { return !Ostrel::TheWindows().CurrentWindow(); });
  }
  void AsksForEnergy() {
    Ostrel::TheWindows().OpenWindowOnTop(Ostrel::EnergyWindowData(*Ostrel::TheProfile().Energy));
    Taps("Ask friends");
    Taps(Named("RequestHelpWindow(Clone)/Content/Buttons/Send"));
  }
  // The server hears of a deed with the next batch.
  void WaitsForAnswers(int seconds) {
    LetsPass(TimeSpan::Seconds(15));
    LetsPass(TimeSpan::Seconds(seconds));
    Waits(1.5f);
  }
  // A control in the row of that player.
  SceneObject& Beside(int playerId, std::string_view path) {
    Ref<SceneObject> found;
    WaitsUntil("he is listed", [&] {
      for (const auto& row :
           Ostrel::TheWindows().CurrentWindow()->Object().FindAllBelow<Ostrel::BaseFriendElement>())
        if (row->Friend && row->Friend->PlayerId == playerId) found = row->Object().FindChild(path);
      return static_cast<bool>(found);
    });
    return *found;
  }
  void SignsInAs(std::string person) {
    services->script->Plan("facebook.login", {.reason = std::move(person)});
    Taps(Named("Facebook/LogIn"));
  }
};

}  // namespace

TEST_CASE_FIXTURE(Neighbour, "friends: requests are answered, up to the limit, and friendships last") {
  Begins({.level = 6});
  OpensFriends();
  Sees("They have asked you");
  Taps("Accept");
  Sees("Friends now!");
  Taps(Named("FriendsTab"));
  Waits(1);
  CHECK(CanSee("Old friends"));  // in the lowest row of the view
  Taps(Named("SearchTab"));
  Looks("find");
  Taps(Beside(felix, "Add"));
  Taps(Beside(lena, "Add"));
  WaitsUntil("she is asked", [] { return StatusOf(lena) == FriendStatus::RequestedTo; }, 20);
  Taps(Named("RequestTab"));
  Looks("asked");
  WaitsForAnswers(20);
  CHECK(StatusOf(lena) == FriendStatus::Friend);
  CHECK_FALSE(StatusOf(felix));

  Taps("Search");
  PressesBack();
  Taps("Search");  // the list behind it is still there
  Taps(Named("Ask/Open"));
  Waits(0.3f);
  Looks("number");
  Taps(Named("Number/Clear"));
  Taps(Named("Ask/Open"));
  Waits(0.3f);
  Types("77");
  Sees("Nobody was found.");
  PressesBack();
  Taps("Search");
  Taps(Named("Ask/Open"));
  Waits(0.3f);
  Types("1009");
  Sees("Clara");
  Taps("Add");
  Sees("There is no room for more than 7 friends.", 20);
  Restarts();
  CHECK(StatusOf(omar) == FriendStatus::Friend);
  OpensFriends();
  Sees("Friends: 8");
  Looks("friends");
  Taps(Beside(1001, "Remove"));
  Taps("Yes");
  Sees("Friends: 7");
  Closes();
  LetsPass(TimeSpan::Minutes(5));
  CHECK(Vestra::Attention::IsOffersTurn());

  services->device->LinkOpened("https://town.example/get_friend/?id=riverbend");
  Sees("Riverbend", 20);
  Taps("Visit");
  Sees("Become friends?", 20);
  Looks("stranger");
  Taps(Named("FriendButton"));
  Sees("You have asked.", 20);
  WaitsUntil("nothing is open", [] { return Vestra::Attention::IsFree(); });
  CHECK_FALSE(Vestra::Attention::IsOffersTurn());  // nobody sells while he visits
}

TEST_CASE_FIXTURE(Neighbour, "friends: what is asked for comes by mail, and is paid once") {
  Begins({.energy = 0});
  AsksForEnergy();
  WaitsForAnswers(30);
  CHECK(Gifts() == 4);
  Taps("Ask friends");
  Sees("You have asked everybody.");
  PressesBack();

  OpensFriends();
  Taps(Named("FriendsTab"));
  Taps("Write to all");
  Taps(Named("FriendWakeUpWindow(Clone)/Yes"));
  Closes();
  WaitsForAnswers(60);
  CHECK(TheSocial().GetFriendById(1010)->IsActive());
  services->device->LinkOpened("https://town.example/get_gift/?id=welcome");
  WaitsUntil("the gift is there", [] { return Gifts() == 7; }, 20);
  const int coins = Balance(Ostrel::AwardType::money);
  Taps("You have mail.");
  Sees(Ostrel::Localization::LocEx("#NEWS_GIFTS", 7));
  Looks("mail");
  Taps("Collect all");
  Sees("No mail today.", 20);
  Restarts();
  CHECK(Gifts() == 0);
  CHECK(Balance(Ostrel::AwardType::money) == coins + 300 + 2 * 250);
  CHECK(Ostrel::TheInventory().GetItemCount(energyDrink) == 4);
}

TEST_CASE_FIXTURE(Neighbour, "friends: on the next day they can be asked again") {
  Begins({.energy = 0});
  AsksForEnergy();
  LetsPass(TimeSpan::Days(1));
  Waits(5);
  while (Ostrel::TheWindows().CurrentWindow()) PressesBack(), Waits(1);
  AsksForEnergy();
  WaitsForAnswers(30);
  CHECK(Gifts() >= 8);
}

TEST_CASE_FIXTURE(Neighbour, "friends: what they send waits for whoever has asked and left at once") {
  Begins({.energy = 0});
  AsksForEnergy();
  Waits(2);
  REQUIRE(Gifts() == 0);
  Restarts(TimeSpan::Days(6));
  WaitsUntil("the gifts are there", [] { return Gifts() >= 4; }, 20);
}

TEST_CASE_FIXTURE(Neighbour, "friends: they help and write by themselves") {
  Begins({.city = HasBusyFriends});
  CHECK(Gifts() == 1);
  CHECK(Ostrel::TheProfile().RequestMessagesManager->MessagesCount() == 2);
  Taps(Named("Body/Friend"));
  Sees("wants to help!");
  Looks("help");
  PressesBack();
  SeesNo("wants to help!");
  Taps(Named("Body/Friend"));
  Taps("Accept");
  OpensFriends();
  Taps(Named("MailTab"));
  Looks("questions");
  Taps("Hide list");
  SeesNo("Happy summer!");
  Taps("Show list");
  Sees("Happy summer!");
  Taps("Join");
  Sees("Your answer is on its way!");
  Taps("Help all");
  Sees("Your answer is on its way!");
  Sees("No requests");
  Closes();
  Waits(5);
  Restarts();
  CHECK(Ostrel::TheProfile().RequestMessagesManager->MessagesCount() == 0);
}

TEST_CASE_FIXTURE(Neighbour, "settings: switches, news, letters and the community's gift") {
  Begins({.level = 4, .unseenTutorials = {"News"}});
  const int diamonds = Balance(Ostrel::AwardType::cash);
  Restarts();
  Sees("Your neighbours have noticed");
  Waits(1);
  Drags(AsRead({450, 500}), AsRead({80, 500}));
  Sees("Our stickerbook is here!");
  Waits(1);
  Looks("news");
  Taps(Named("SettingsTab"));
  Taps(Named("Music/Switch"));
  Looks("settings");
  Taps("Language");
  Sees("English");
  Looks("languages");
  Taps(Named("CommunityTab"));
  Looks("community");
  Taps(Named("Page/Button"));
  WaitsUntil("the gift has come",
             [] { return Ostrel::TheWindows().CurrentWindow()->Object().Name() != "SettingsWindow(Clone)"; });
  Restarts();
  CHECK_FALSE(Ostrel::TheClientSettings().Music());
  CHECK(Balance(Ostrel::AwardType::cash) == diamonds + 5);

  Taps(Named("AwardMail"));
  Taps("5");  // the letter with the diamonds
  Taps("Collect");
  Waits(2);
  Restarts();
  CHECK(Balance(Ostrel::AwardType::cash) == diamonds + 10);

  Taps(Named("AwardMail"));
  Taps("Shops and");
  Taps("Show");
  Sees("Ice-cream kiosk");  // he has no café yet, and this one stands beside it in the shop
}

TEST_CASE_FIXTURE(Neighbour, "settings: snow lies on the city in winter, and need not fall") {
  Begins();
  Restarts(TimeSpan::Days(30));  // his first winter
  Waits(4);
  Looks("winter");
  OpensSettings();
  Looks("switches");
  Taps(Named("Snow/Switch"));
  Closes();
  Restarts();
  CHECK_FALSE(Ostrel::SnowfallController::IsSnowOn());
}

TEST_CASE_FIXTURE(Neighbour, "accounts: a free one is linked, and one with a city lets the player choose") {
  Begins();
  OpensSettings();
  SignsInAs(ann);
  Sees("How should your friends see you?", 20);
  Taps(Named("Content/Account"));
  WaitsUntil("he has the picture", [] { return Ostrel::TheProfile().AvatarName == "facebook"; });
  CHECK(TheSocial().GetFriendById(1008));
  Looks("signed in");
  Closes();
  OpensFriends();
  Taps(Named("SearchTab"));
  Taps(Named("Invite/Button"));
  WaitsUntil("the link is sent", [] { return !Ostrel::TheProfile().ShareLinkController->Sharing; }, 20);
  Looks("invite");
  Closes();
  OpensSettings();
  Taps("Sign out");
  Taps("Yes");

  SignsInAs(ben);
  Sees(Ostrel::ChooseProfileWindow::TimeAgoText(TimeSpan::Days(16)), 20);
  Taps(Named("ProfileWindow(Clone)/Close"));
  WaitsUntil("it is given up", [] { return !TheSocial().IsBusy(Socials::Facebook); });
  CHECK_FALSE(services->facebook->IsLoggedIn());

  SignsInAs(cleo);
  WaitsUntil("it is hers", [] { return TheSocial().IsLoggedIn(Socials::Facebook); }, 20);
  Taps(Named("ChooseAvatarWindow(Clone)/Close"));
  Taps("Sign out");
  Taps("Yes");

  SignsInAs(ben);
  Taps(Named("Other/Choose"));
  Taps("Yes");
  WaitsUntil(
      "the other city is open",
      [] { return Ostrel::ProfileController::Instance && Ostrel::TheProfile().CityName == "Old Harbour"; },
      30);
  Waits(3);
  Restarts();
  CHECK(Ostrel::TheProfile().Level->Value.Get() == 8);
  WaitsUntil("he is signed in", [] { return TheSocial().IsLoggedIn(Socials::Facebook); }, 20);
}

TEST_CASE_FIXTURE(Neighbour, "accounts: the present city can be kept, and achievements are reported") {
  Begins();
  const std::string city = Ostrel::TheProfile().CityName;
  OpensSettings();
  SignsInAs(ben);
  Taps(Named("Own/Choose"));
  Taps("Yes");
  WaitsUntil("he is signed in", [] { return TheSocial().IsLoggedIn(Socials::Facebook); }, 20);
  Taps(Named("ChooseAvatarWindow(Clone)/Close"));
  Restarts();
  CHECK(Ostrel::TheProfile().CityName == city);

  OpensSettings();
  Taps("Sign out");
  Taps("Yes");
  services->script->Plan("play.login", {.reason = ann});
  Taps(Named("PlayGames/LogIn"));
  Sees("Sign out", 20);
  Waits(0.5f);
  services->script->TakeJournal();
  for (int i = 0; i < 3; ++i) Ostrel::TheEvents().HelpFriend(1);
  Waits(0.5f);
  CHECK(services->script->TakeJournal().back() == "play.report id=help_friends, percent=30");
}
