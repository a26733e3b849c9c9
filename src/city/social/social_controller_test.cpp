#include "city/social/social_controller.h"

#include "city/net/testing.h"
#include "city/social/friend.h"

namespace Ostrel {

using namespace platform;

namespace {

JsonObject RecordOf(int id, int level = 1, int daysAway = 0) {
  return {{"player_id", id},  {"experience", 0},
          {"level", level},   {"maxPopulation", 0},
          {"city_name", "A"}, {"lastActivity", Vestra::ServerSeconds() - daysAway * 86400}};
}

std::string StatusesOf(const FriendList& list) {
  std::string text;
  for (const auto& one : list) text += Format("{}:{} ", one->PlayerId, NameOf(one->Status()));
  return text;
}

}  // namespace

TEST_CASE_FIXTURE(PlayedCity, "a log-in is shared while it runs, and brings the friends") {
  Begin();
  SocialController& social = *profile->SocialController;
  const auto result = social.Init();
  CHECK(social.LogIn(Socials::Default, false, true) == result);
  CHECK(social.GetSocialStatus(Socials::Default) == SocialStatus::LoggingIn);
  Run(0.2f);
  REQUIRE(result->Result);
  CHECK(StatusesOf(social.Friends()) ==
        "1000:Friend 1001:Friend 1002:Friend 1003:Friend 1010:Friend 1011:Friend 1004:RequestedFrom "
        "1005:Recommended 1006:Recommended 1007:Recommended ");
  CHECK(social.GetHelpableFriend()->Name() == "Rosa");

  const auto apple = social.LogIn(Socials::Apple, true, false);
  CHECK(apple->Done);
  CHECK_FALSE(apple->Result);
  CHECK(social.GetSocialStatus(Socials::Apple) == SocialStatus::None);

  // Strangers are fetched once, and stay although the next list lacks them.
  CHECK_FALSE(social.FetchPlayers({1001, 1009, 77})->Done);
  Run(0.2f);
  CHECK(social.GetFriendById(1009)->Status() == FriendStatus::Other);
  CHECK(social.FetchPlayers({1001, 1009})->Done);
  social.UpdateData();
  Run(0.2f);
  CHECK(social.Friends().size() == 11);
}

TEST_CASE_FIXTURE(PlayedCity, "each other player is listed once, with the first status that he has") {
  FriendList list{New<Friend>(RecordOf(1), FriendStatus::Friend)};
  const JsonObject answer = JsonObject::Parse(R"({"recommended": [2, 6, 7], "requests": {
      "incoming": {"1": 0, "2": 0}, "outgoing": {"3": "accepted", "4": "declined", "5": 9}}})");
  const JsonObject info;
  for (int id = 1; id <= 6; ++id) info.Set(std::to_string(id), RecordOf(id));
  answer.Set("info", info);
  DefaultSocial::ParseRecommendedFriends(list, answer);
  CHECK(StatusesOf(list) == "1:Friend 2:RequestedFrom 3:Friend 4:DeclinedFrom 5:RequestedTo 6:Recommended ");
}

TEST_CASE_FIXTURE(PlayedCity, "a friendship follows what the server reports") {
  using enum FriendStatus;
  constexpr struct {
    FriendStatus before, reported, after;
  } cases[] = {{RequestedTo, Friend, Friend},
               {RequestedTo, DeclinedFrom, Removed},
               {DeclinedTo, RequestedFrom, RequestedFrom},
               {DeclinedTo, Friend, Other},
               {IncomingRequestCancelled, Friend, IncomingRequestCancelled},
               {IncomingRequestCancelled, Other, Other},
               {Recommended, Friend, Recommended}};
  for (const auto& [before, reported, after] : cases) {
    const auto other = New<Ostrel::Friend>(RecordOf(5), before);
    other->Update(reported);
    CHECK(ToText(other->Status()) == ToText(after));
    CHECK(other->CanBeHelped() == (after == Friend));
  }
}

TEST_CASE_FIXTURE(PlayedCity, "the bot stands first, then who has helped, then the active by their level") {
  const JsonObject bot = RecordOf(1, 1, 99), helper = RecordOf(2);
  bot.Set("bot", nullptr);
  helper.Set("assistance", JsonObject{{"left", 2}, {"lastReceived", Vestra::ServerSeconds()}});
  const JsonObject records[] = {bot, helper, RecordOf(3, 9), RecordOf(4, 2, 4), RecordOf(5, 30, 6)};
  for (std::size_t i = 1; i < std::size(records); ++i) {
    const auto earlier = New<Friend>(records[i - 1], FriendStatus::Friend);
    const auto later = New<Friend>(records[i], FriendStatus::Friend);
    CHECK((Friend::SortFunc(*earlier, *later) < 0 && Friend::SortFunc(*later, *earlier) > 0));
  }
}

}  // namespace Ostrel
