/*
 * Exercises the friend service against a simulated backend with two players, switching devices to
 * see both sides of a request, a gift or a block. The fixture signs both in and leaves Bert as the
 * current player; Request then lets him ask and returns what Annika finds, leaving her as the
 * current one. Since there is one service for both, it matters in each test who is signed in at
 * that moment. The last two cases need no players and test the inbox order and the time helpers
 * directly.
 */
#include <algorithm>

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
    // Bert comes second and so is the player with whom the tests begin.
    ben = Plays("device-2", "Bert");
  }

  Ptr<UserModel> Plays(std::string device, std::string name = {}) {
    // Logging out first empties the books and saved suggestions, so the next player starts from
    // what the backend knows. Without a name he just signs in; with one he also gets a profile
    // with image 3.
    TheFriendService().Logout();
    PlayOn(std::move(device));
    REQUIRE(Await(name.empty() ? TheFriendService().Authenticate() : TheFriendService().SetProfile(name, 3)));
    return TheFriendService().GetMyUserModel();
  }

  // Bert asks; Annika finds his request.
  Ptr<FriendRequestModel> Request() {
    REQUIRE(Await(TheFriendService().InviteFriend(ann)));
    // From here on Annika is the current player, also for the test that called this.
    Plays("device-1");
    const RequestList requests = Await(TheFriendService().GetRequestsList()).value();
    REQUIRE(requests.size() == 1);
    return dynamic_cast<FriendRequestModel&>(*requests[0]);
  }

  Ptr<UserModel> ann, ben;
};

TEST_CASE_FIXTURE(Acquaintances,
                  "suggestions are strangers, and the device forgets whom the player has asked") {
  const UserList strangers = Await(TheFriendService().GetRecommendedFriendsListAsync("")).value();
  const auto isAmongThem = [&](const UserModel& player) {
    return std::ranges::any_of(strangers, [&](const auto& stranger) { return stranger->Id == player.Id; });
  };
  CHECK(isAmongThem(*ann));
  CHECK_FALSE(isAmongThem(*ben));  // he is asking
  const UserList found = Await(TheFriendService().GetRecommendedFriendsListAsync(" NNIK ")).value();
  REQUIRE(found.size() == 1);
  CHECK(found[0]->Name == "Annika");
  CHECK(found[0]->Level == 1);
  CHECK(TheFriendService().ReadCachedSuggestions().at(0)->Id == ann->Id);
  CHECK(Await(TheFriendService().GetUserByTag(ann->Tag))->Id == ann->Id);

  CHECK(Await(TheFriendService().InviteFriend(found[0])));
  CHECK(TheFriendService().HasInviteBeenSent(ann));
  CHECK(TheFriendService().ReadCachedSuggestions().empty());
  CHECK(Await(TheFriendService().GetRecommendedFriendsListAsync("Annika"))->empty());
}

TEST_CASE_FIXTURE(Acquaintances, "only a friend gets a gift, one until midnight") {
  // Bert is signed in and Annika is no friend yet, so the backend refuses.
  CHECK(Await(TheFriendService().SendGiftToUser(ann)) == GiftErrorCode::ServerError);
  CHECK(Await(TheFriendService().RespondFriendRequest(Request(), FriendRequestResponseType::ACCEPT)));
  CHECK(TheFriendService().GetRequestCount() == 0);
  CHECK(TheFriendService().Book().GetFriendById(ben->Id)->ProfileImage == 3);

  CHECK(Await(TheFriendService().SendGiftToUser(ben)) == GiftErrorCode::Success);
  CHECK(Await(TheFriendService().SendGiftToUser(ben)) == GiftErrorCode::RecipientAlreadySent);
  CHECK(TheFriendService().HasUserBeenSentGift(ben));
  // One gift has gone out; the refused second one took nothing from the allowance of five.
  CHECK(TheFriendService().GetNumberOfGiftsLeftToSend() == 4);
  // Moves the clock to two seconds past the next midnight: at 22:00:00 it jumps 2 hours and 2
  // seconds. The recipients of the old day then no longer count.
  clock.Move(DateTime::Now().Date().AddDays(1) - DateTime::Now() + TimeSpan::Seconds(2));
  CHECK_FALSE(TheFriendService().HasUserBeenSentGift(ben));
  CHECK(TheFriendService().GetNumberOfGiftsLeftToSend() == 5);
  CHECK(TheFriendService().GetFormattedGiftCooldown() == "00:00:00");
  Plays("device-1");
  CHECK(Await(TheFriendService().SendGiftToUser(ben)) == GiftErrorCode::Success);
}

TEST_CASE_FIXTURE(Acquaintances, "the gifts of all friends are there at once") {
  Plays("device-1");
  NakamaFriendService::Notifications gifts;
  // The ids differ because the inbox drops a key it already holds, and gift_id is filled because a
  // gift without one is discarded.
  for (int i = 0; i < 18; ++i)
    gifts.push_back(
        {.id = std::to_string(i), .code = 10, .senderId = ben->Id, .content = R"({"gift_id":"0"})"});
  CHECK(Await(TheFriendService().ParseNotifications(gifts)));
  // Parsing has just stamped the inbox as fresh, so this list comes from memory without a fetch.
  CHECK(Await(TheFriendService().GetRequestsList())->size() == gifts.size());
}

// The case runs anew for each branch. Both answer by Bert's id and not by the request object, so
// the service has to find his notifications by their sender.
TEST_CASE_FIXTURE(Acquaintances, "a request that was answered leaves the inbox, whichever way") {
  Request();
  SUBCASE("yes") { CHECK(Await(TheFriendService().AcceptFriend(ben->Id))); }
  SUBCASE("no") { CHECK(Await(TheFriendService().RemoveFriend(ben->Id))); }
  CHECK(TheFriendService().GetRequestCount() == 0);
}

TEST_CASE_FIXTURE(Acquaintances, "another account of the same run has its own profile and inbox") {
  Request();
  // The device changes without a Logout, so the service has to notice by itself that the account
  // is another one and forget the first player's books.
  PlayOn("device-3");
  CHECK(Await(TheFriendService().GetRequestsList())->empty());
  CHECK_FALSE(TheFriendService().GetMyUserModel()->IsCreated());
  PlayOn("device-1");
  CHECK(Await(TheFriendService().GetRequestsList())->size() == 1);
}

TEST_CASE_FIXTURE(Acquaintances, "who is blocked is not found by his tag among the friends") {
  CHECK(
      Await(TheFriendService().RespondFriendRequest(Request(), FriendRequestResponseType::REJECT_AND_BLOCK)));
  // The new fetch brings Bert back as a friend marked blocked. That is why a search by tag finds
  // him when blocked ones are included, and not otherwise.
  CHECK(Await(TheFriendService().UpdateFriends()));
  CHECK_FALSE(TheFriendService().Book().GetFriendByTag(ben->Tag, false));
  CHECK_FALSE(TheFriendService().Book().GetFriendByTag(ben->Tag, true)->ShouldAppear(false));
  CHECK(Await(TheFriendService().UnblockPlayer(ben)));
  CHECK(Await(TheFriendService().GetFriendLists())->empty());
}

TEST_CASE_FIXTURE(Acquaintances, "the fourth invitation earns the reward, once") {
  for (int sent = 0; sent < 4; ++sent) {
    // The claim is tried with 0, 1, 2 and 3 invitations sent and must fail each time; after the
    // loop there are four.
    CHECK_FALSE(Await(TheFriendService().TryClaimSocialTortoise()));
    CHECK(Await(TheFriendService().SocialInviteSent()));
  }
  CHECK(Await(TheFriendService().TryClaimSocialTortoise()));
  // Signing in again loads the counts from the backend, so this shows that the claim was recorded
  // there and not just in memory.
  Plays("device-2");
  CHECK_FALSE(TheFriendService().CanClaimSocialTortoise());
}

TEST_CASE_FIXTURE(World, "a gift is not hidden behind requests that nobody answers") {
  NotificationsBook inbox;
  // Null users will do here, since GetList looks at the type of an entry and not at its people.
  for (const char* key : {"a", "b", "c"}) inbox.Add(New<FriendRequestModel>(nullptr, nullptr, key));
  inbox.Add(New<GiftRequestModel>(nullptr, nullptr, "gift", FriendPayload::Gift()));
  const RequestList shown = inbox.GetList(2);
  REQUIRE(shown.size() == 2);
  CHECK(shown[0]->RequestKey == "gift");
  CHECK(shown[1]->RequestKey == "a");
}

TEST_CASE_FIXTURE(World, "the clocks and days of the social features") {
  using Social::Date, Social::Timer;
  // The sign and the fraction are dropped: 3725 seconds are 1 hour, 2 minutes and 5 seconds.
  CHECK(Timer::GetDisplayString(-3725.9, false) == "01:02:05");
  // The fraction is cut, not rounded, so this stays below the hour; the hours appear from 3600 on.
  CHECK(Timer::GetEnergyCountDownString(3599.9) == "59:59");
  CHECK(Timer::GetEnergyCountDownString(3600) == "01:00:00");
  Timer timer(3.0f);
  // Five seconds off a timer of three leave zero, not minus two.
  timer.Update(5, true);
  CHECK(timer.TimeLeft() == 0);

  Preferences().Set("day", "nonsense");
  // A saved day that can't be read counts as a past one. The call also saves today, so asking
  // again at once gives false.
  CHECK(Date::IsNextDay("day"));
  CHECK_FALSE(Date::IsNextDay("day"));
  clock.Move(TimeSpan::Days(1));
  CHECK(Date::IsNextDay("day"));
}

}  // namespace
}  // namespace Vestra
