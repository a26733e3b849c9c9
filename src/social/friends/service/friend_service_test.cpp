#include "backend/testing.h"
#include "social/common/timer.h"
#include "social/friends/service/nakama_friend_service.h"

namespace Vestra {
namespace {

using namespace platform;

struct Acquaintances : BackendWorld {
  Acquaintances() {
    object.Add<NakamaFriendService>();
    ann = Plays("device-1", "Annika");
    ben = Plays("device-2", "Bert");
  }

  static NakamaFriendService& Service() { return *NakamaFriendService::Instance; }

  Ptr<UserModel> Plays(std::string device, std::string name = {}) {
    Service().Logout();
    PlayOn(std::move(device));
    REQUIRE(Await(name.empty() ? Service().Authenticate() : Service().SetProfile(name, 3)));
    return Service().GetMyUserModel();
  }

  // Bert asks; Annika finds his request.
  Ptr<FriendRequestModel> Request() {
    REQUIRE(Await(Service().InviteFriend(ann)));
    Plays("device-1");
    const RequestList requests = Await(Service().GetRequestsList()).value();
    REQUIRE(requests.size() == 1);
    return dynamic_cast<FriendRequestModel&>(*requests[0]);
  }

  Ptr<UserModel> ann, ben;
};

TEST_CASE_FIXTURE(Acquaintances,
                  "suggestions are strangers, and the device forgets whom the player has asked") {
  CHECK(Await(Service().GetRecommendedFriendsListAsync(""))->size() == 13);
  const UserList found = Await(Service().GetRecommendedFriendsListAsync("NNIK")).value();
  REQUIRE(found.size() == 1);
  CHECK(found[0]->Name == "Annika");
  CHECK(found[0]->Level == 1);
  CHECK(Service().ReadCachedSuggestions().at(0)->Id == ann->Id);
  CHECK(Await(Service().GetUserByTag(ann->Tag))->Id == ann->Id);

  CHECK(Await(Service().InviteFriend(found[0])));
  CHECK(Service().HasInviteBeenSent(ann));
  CHECK(Service().ReadCachedSuggestions().empty());
  CHECK(Await(Service().GetRecommendedFriendsListAsync("Annika"))->empty());
}

TEST_CASE_FIXTURE(Acquaintances, "only a friend gets a gift, one until midnight") {
  CHECK(Await(Service().SendGiftToUser(ann)) == GiftErrorCode::ServerError);
  CHECK(Await(Service().RespondFriendRequest(Request(), FriendRequestResponseType::ACCEPT)));
  CHECK(Service().GetRequestCount() == 0);
  CHECK(Service().Book().GetFriendById(ben->Id)->ProfileImage == 3);

  CHECK(Await(Service().SendGiftToUser(ben)) == GiftErrorCode::Success);
  CHECK(Await(Service().SendGiftToUser(ben)) == GiftErrorCode::RecipientAlreadySent);
  CHECK(Service().HasUserBeenSentGift(ben));
  CHECK(Service().GetNumberOfGiftsLeftToSend() == 4);
  clock.Move(DateTime::Now().Date().AddDays(1) - DateTime::Now() + TimeSpan::Seconds(2));
  CHECK_FALSE(Service().HasUserBeenSentGift(ben));
  CHECK(Service().GetNumberOfGiftsLeftToSend() == 5);
  CHECK(Service().GetFormattedGiftCooldown() == "00:00:00");
  Plays("device-1");
  CHECK(Await(Service().SendGiftToUser(ben)) == GiftErrorCode::Success);
  for (const std::string& line : TakeErrors()) CHECK(line.starts_with("[Friend_log]"));
}

TEST_CASE_FIXTURE(Acquaintances, "a request that was answered leaves the inbox, whichever way") {
  Request();
  SUBCASE("yes") { CHECK(Await(Service().AcceptFriend(ben->Id))); }
  SUBCASE("no") { CHECK(Await(Service().RemoveFriend(ben->Id))); }
  CHECK(Service().GetRequestCount() == 0);
}

TEST_CASE_FIXTURE(Acquaintances, "another account of the same run has its own profile and inbox") {
  Request();
  PlayOn("device-3");
  CHECK(Await(Service().GetRequestsList())->empty());
  CHECK_FALSE(Service().GetMyUserModel()->IsCreated());
  PlayOn("device-1");
  CHECK(Await(Service().GetRequestsList())->size() == 1);
}

TEST_CASE_FIXTURE(Acquaintances, "who is blocked is not found by his tag among the friends") {
  CHECK(Await(Service().RespondFriendRequest(Request(), FriendRequestResponseType::REJECT_AND_BLOCK)));
  CHECK(Await(Service().UpdateFriends()));
  CHECK_FALSE(Service().Book().GetFriendByTag(ben->Tag, false));
  CHECK_FALSE(Service().Book().GetFriendByTag(ben->Tag, true)->ShouldAppear(false));
  CHECK(Await(Service().UnblockPlayer(ben)));
  CHECK(Await(Service().GetFriendLists())->empty());
}

TEST_CASE_FIXTURE(Acquaintances, "the fourth invitation earns the reward, once") {
  for (int sent = 0; sent < 4; ++sent) {
    CHECK_FALSE(Await(Service().TryClaimSocialTortoise()));
    CHECK(Await(Service().SocialInviteSent()));
  }
  CHECK(Await(Service().TryClaimSocialTortoise()));
  Plays("device-2");
  CHECK_FALSE(Service().CanClaimSocialTortoise());
}

TEST_CASE_FIXTURE(World, "a gift is not hidden behind requests that nobody answers") {
  NotificationsBook inbox;
  for (const char* key : {"a", "b", "c"}) inbox.Add(New<FriendRequestModel>(nullptr, nullptr, key));
  inbox.Add(New<GiftRequestModel>(nullptr, nullptr, "gift", FriendPayload::Gift()));
  const RequestList shown = inbox.GetList(2);
  REQUIRE(shown.size() == 2);
  CHECK(shown[0]->RequestKey == "gift");
  CHECK(shown[1]->RequestKey == "a");
}

TEST_CASE_FIXTURE(World, "the clocks and days of the social features") {
  using Social::Date, Social::Timer;
  CHECK(Timer::GetDisplayString(-3725.9, false) == "01:02:05");
  CHECK(Timer::GetEnergyCountDownString(3599.9) == "59:59");
  CHECK(Timer::GetEnergyCountDownString(3600) == "01:00:00");
  Timer timer(3.0f);
  timer.Update(5, true);
  CHECK(timer.TimeLeft() == 0);

  Preferences().Set("day", "nonsense");
  CHECK(Date::IsNextDay("day"));
  CHECK_FALSE(Date::IsNextDay("day"));
  clock.Move(TimeSpan::Days(1));
  CHECK(Date::IsNextDay("day"));
}

}  // namespace
}  // namespace Vestra
