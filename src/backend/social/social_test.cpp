/*
 * Plays the friend, guild and chat code against a backend that runs inside the test, with two
 * players who take turns on one simulated machine. Neighbours makes both accounts, and PlayAsAnn
 * and PlayAsBen sign in as one or the other, so each call speaks for whoever played last. The
 * steps of a test build on each other: an invitation has to be sent before its id can be read, and
 * a member accepted before he can be promoted. Chat messages and waiting helps are tested without
 * that backend, the helps also through the save.
 */
#include "backend/social/chat_extensions.h"
#include "backend/social/guild_help_list_controller.h"
#include "backend/testing.h"
#include "platform/net/reachability.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/social/guild_local.h"
#include "savedata/testing.h"

namespace Vestra {
namespace {

using namespace platform;

// Index 0 is Ann and index 1 is Ben in both ids and tags. Ben is created last, so every test
// starts with him signed in.
struct Neighbours : BackendWorld {
  Neighbours() {
    for (const auto& [device, name] : {std::pair("device-1", "Ann"), std::pair("device-2", "Ben")}) {
      PlayOn(device);
      // PlayOn has signed in by now, which both the profile and the account's id below need.
      tags.push_back(*Await(NakamaFriendApi::Instance->CreateProfile(name, 3, "")));
      ids.push_back(Session().Account->id);
    }
  }
  void PlayAsAnn() { PlayOn("device-1"); }
  void PlayAsBen() { PlayOn("device-2"); }

  std::vector<std::string> ids, tags;
};

// doctest runs the body anew for each SUBCASE, with a fresh fixture, so accepting and declining
// both start from an open invitation.
TEST_CASE_FIXTURE(Neighbours, "how neighbours find each other, become friends and part") {
  const auto ann = Await(NakamaFriendApi::Instance->FindUser(tags[0]));
  REQUIRE(ann);
  CHECK(ann->Id == ids[0]);
  CHECK(ann->ProfileImage == 3);
  CHECK_FALSE(Await(NakamaFriendApi::Instance->FindUser("nobody")));
  CHECK(Await(NakamaFriendApi::Instance->FindSuggestions("Ann"))->front()->Id == ids[0]);
  // Two models go in, Ann's and an empty one, and one comes back.
  CHECK(Await(NakamaFriendApi::Instance->CheckFriend({ann, New<UserModel>()}))->size() == 1);
  CHECK(Await(NakamaFriendApi::Instance->GetUsers(ids))->size() == 2);
  CHECK(Await(NakamaFriendApi::Instance->VisitFriend(ids[0])));
  CHECK_FALSE(Await(NakamaFriendApi::Instance->VisitFriend("nobody")));

  CHECK(Await(NakamaFriendApi::Instance->AddFriend(ids[0])));
  PlayAsAnn();
  const auto invitations = Await(NakamaFriendApi::Instance->GetNotifications(100, ""));
  REQUIRE(invitations->notifications.size() == 1);
  // Accepting and declining both need this id together with the sender.
  const std::string invitation = invitations->notifications[0].id;
  SUBCASE("accepted") {
    CHECK(Await(NakamaFriendApi::Instance->AcceptInvitation(ids[1], invitation)));
    // State 0 is what a friend has after accepting; a blocked player shows up in the same list
    // with state 3, as below.
    CHECK(Await(NakamaFriendApi::Instance->GetFriends())->front().state == 0);
    CHECK(Await(NakamaFriendApi::Instance->GetNotifications(100, ""))->notifications.empty());
    CHECK(Await(NakamaFriendApi::Instance->SendGift(ids[1], "energy")).status_code == 0);
    // A second gift to the same friend is refused with -4, and the recipients still list him just
    // once.
    CHECK(Await(NakamaFriendApi::Instance->SendGift(ids[1], "energy")).status_code == -4);
    CHECK(Await(NakamaFriendApi::Instance->GetMetadata()).gifts.recipients == std::vector{ids[1]});
    PlayAsBen();
    CHECK(Await(NakamaFriendApi::Instance->SendGift(ids[0], "energy")).status_code == 0);
    TakeErrors();  // gifts are noted in the log
    PlayAsAnn();
    CHECK(Await(NakamaFriendApi::Instance->RemoveFriend(ids[1])));
    CHECK(Await(NakamaFriendApi::Instance->GetFriends())->empty());
    const auto gifts = [this] {
      return Await(NakamaFriendApi::Instance->GetNotifications(100, ""))->notifications;
    };
    // Gifts outlast the friendship: each player keeps the one he got, and Ann's refused second
    // gift has added none for Ben.
    CHECK(gifts().size() == 1);
    PlayAsBen();
    CHECK(gifts().size() == 1);
  }
  // Declining without a block leaves no entry in the list, while declining with one leaves Ben
  // there with state 3. The same invitation is declined twice, and the second call has to succeed
  // as well.
  SUBCASE("declined by tag, or by id") {
    const bool block = true;
    CHECK(Await(NakamaFriendApi::Instance->DeclineInvitation(tags[1], invitation, !block)));
    CHECK(Await(NakamaFriendApi::Instance->GetFriends())->empty());
    CHECK(Await(NakamaFriendApi::Instance->DeclineInvitation(ids[1], invitation, block)));
    CHECK(Await(NakamaFriendApi::Instance->GetFriends())->front().state == 3);
    CHECK(Await(NakamaFriendApi::Instance->UnblockUser(ids[1])));
    CHECK(Await(NakamaFriendApi::Instance->BlockUser(ids[1])));
  }
}

TEST_CASE_FIXTURE(Neighbours, "a profile of one's own") {
  CHECK(Await(NakamaFriendApi::Instance->CheckUserName("Cleo")) == "Cleo");
  CHECK(Await(NakamaFriendApi::Instance->UpdateInfo("Cleo", 5, "")));
  CHECK(Await(NakamaFriendApi::Instance->UpdateStats({.best_level = "b", .score = 9})));
  // Ben finds himself by the tag he got at creation, although he was renamed to Cleo above, so a
  // tag must survive a change of name.
  CHECK(Await(NakamaFriendApi::Instance->FindUser(tags[1]))->Score == 9);
  // No result counts as 0 here, so it fails just like an empty one.
  CHECK(Await(NakamaFriendApi::Instance->SendSocialNetworkInvite()).value_or(0) > 0);
  CHECK(Await(NakamaFriendApi::Instance->ClaimSocialReward()));
  const auto invites = Await(NakamaFriendApi::Instance->GetMetadata()).invite;
  // Claiming sets the sent invites back to 0 and counts one reward.
  CHECK(invites.invites_sent == 0);
  CHECK(invites.rewards_claimed == 1);

  CHECK_FALSE(Await(NakamaFriendApi::Instance->CreateProfile("", 0, "")));
  // Taking the errors also empties the list, so the count after the offline call below covers that
  // call alone.
  CHECK(TakeErrors().size() == 2);
  SetNetworkReachable(false);
  CHECK_FALSE(Await(NakamaFriendApi::Instance->AddFriend(ids[0])));
  const std::vector<std::string> errors = TakeErrors();
  REQUIRE(errors.size() == 1);
  CHECK(errors.front().contains("[Nakama] add friend failed: "));
  // The network has to be back before the next call, which needs the backend to sign in again.
  SetNetworkReachable(true);
  Session().Invalidate();
  CHECK(Await(NakamaFriendApi::Instance->GetFriends()));  // signs in by itself
}

TEST_CASE_FIXTURE(Neighbours, "the life of a guild") {
  // The guild is not open, so joining it only files a request that Ben has to accept.
  const CreateGuildRequest bakers{.name = "Bakers", .open = false, .meta = {.logo = 4}};
  const auto made = Await(NakamaGuildApi::Instance->CreateGuildAsync(bakers));
  REQUIRE(made);
  CHECK(made->error_code == EnumErrorCode::SUCCESS);
  const std::string guild = made->guild_id;
  // A name is taken even for the player who already uses it.
  CHECK(Await(NakamaGuildApi::Instance->CreateGuildAsync(bakers))->error_code ==
        EnumErrorCode::GUILD_NAME_IN_USE);
  CHECK(TakeErrors().size() == 1);
  const auto changed =
      Await(NakamaGuildApi::Instance->ModifyGuildAsync(guild, "Bread", GuildType::Type_Private, 6, 5));
  CHECK(changed->data.desc == "Bread");
  CHECK(changed->data.meta.min_level == 6);
  CHECK(changed->data.type == GuildType::Type_Private);
  Await(NakamaGuildApi::Instance->ModifyGuildAsync(guild, "Bread", GuildType::Type_Private, 1,
                                                   5));  // Ann is a beginner

  PlayAsAnn();
  // Finds the guild by a part of "Bakers" and takes the first hit, which works while it is the
  // only guild. The status is that of the signed-in player, so this is called only while Ann
  // plays.
  const auto status = [&] {
    return Await(NakamaGuildApi::Instance->SearchGuildAsync("ake", 30))->data.front().join_status;
  };
  CHECK(status() == GuildJoinStatus::NONE);
  CHECK(Await(NakamaGuildApi::Instance->JoinGuildAsync(guild)));
  CHECK(status() == GuildJoinStatus::REQUEST);
  PlayAsBen();
  const auto requests = Await(NakamaGuildApi::Instance->GetGuildNotifications());
  REQUIRE(requests->Data.size() == 1);
  CHECK(requests->Data[0].Sender_Id == ids[0]);
  // Times in milliseconds since 1970 are this large; the same moment in seconds has only ten
  // digits and would fail.
  CHECK(requests->Data[0].Key() > 1'000'000'000'000);
  const auto members = [&] { return Await(NakamaGuildApi::Instance->GuildInfoAsync({guild}))->member_list; };
  // A request alone does not make Ann a member.
  CHECK(members().size() == 1);
  CHECK(Await(NakamaGuildApi::Instance->GuildAcceptJoinUserAsync(guild, ids[0])));
  CHECK(Await(NakamaGuildApi::Instance->GuildSetUserCoLeaderAsync(guild, ids[0])));
  // Ben, who made the guild, comes first in the list, and Ann second.
  CHECK(members()[1].type == GuildMemberType::SubLeader);
  // The picture is the 3 that her profile was created with.
  CHECK(members()[1].user_pic == 3);
  CHECK(Await(NakamaGuildApi::Instance->GuildSetUserNormalAsync(guild, ids[0])));
  CHECK(members()[1].type == GuildMemberType::Member);
  PlayAsAnn();
  CHECK(status() == GuildJoinStatus::ACCEPT);
  CHECK(Await(NakamaGuildApi::Instance->LeaveGuildAsync(guild, true)) ==
        EnumErrorCode::UNKNOWN);  // only leaders end it
  CHECK(TakeErrors().size() == 1);
  CHECK(Await(NakamaGuildApi::Instance->LeaveGuildAsync(guild, false)) == EnumErrorCode::SUCCESS);
  PlayAsBen();
  // Ann has left already, and yet rejecting and banning her must both succeed.
  CHECK(Await(NakamaGuildApi::Instance->GuildRejectJoinUserAsync(guild, ids[0])));
  CHECK(Await(NakamaGuildApi::Instance->GuildBanUserAsync(guild, ids[0])));
  // The flag that failed for Ann ends the guild when its leader passes it: afterwards the list is
  // empty and the guild's info is gone.
  CHECK(Await(NakamaGuildApi::Instance->LeaveGuildAsync(guild, true)) == EnumErrorCode::SUCCESS);
  CHECK(Await(NakamaGuildApi::Instance->ListGuildAsync(30))->data.empty());
  CHECK_FALSE(Await(NakamaGuildApi::Instance->GuildInfoAsync({guild})));
}

TEST_CASE_FIXTURE(World, "what a message of a guild says") {
  const auto kind = [](std::string content) {
    return ChatExtensions::GetChatMessageData({.content = std::move(content)}).MessageType;
  };
  // The type may be written as a name or as a number, and both give the same value.
  CHECK(kind(R"({"MessageType":"HELP_ENERGY"})") == ChatMessageType::HELP_ENERGY);
  CHECK(kind(R"({"MessageType":101})") == ChatMessageType::HELP_ENERGY);
  // Content that is no JSON object throws instead of giving some default type.
  CHECK_THROWS(kind("null"));
  CHECK_THROWS(kind("hello"));
  // The key is the creation time in milliseconds: two seconds after the start of 1970 make 2000.
  CHECK(ChatExtensions::GetKey(BackendNotification{.createTime = "1970-01-01T00:00:02Z"}) == 2000);
  CHECK_THROWS(ChatExtensions::GetCreateTime({.createTime = "yesterday"}));
}

TEST_CASE_FIXTURE(World, "helps wait until the player takes them") {
  UidController::Instance->SetId("a player");
  using Helps = GuildHelpListController;
  // Two helpers answer the same request, so message and time are equal and only the sender tells
  // the entries apart.
  Helps::AddGetHelpMembers({.message_id = "a", .request_timestamp = 5, .sender_uid = "ann"});
  Helps::AddGetHelpMembers({.message_id = "a", .request_timestamp = 5, .sender_uid = "ben"});
  CHECK(Helps::GetReqHelpList() == std::vector<std::string>{"5:ann", "5:ben"});
  // Ben's entry is taken out, and Ann's stays although it shares his message and time.
  Helps::RemoveGetHelpMembers(GuildEnergyData(Helps::GetHelps()[1]));
  CHECK(Helps::GetHelps()[0].sender_uid == "ann");
  // Empty data matches no entry and removes nothing.
  Helps::RemoveGetHelpMembers({});
  CHECK(Helps::GetHelpCnt().Get() == 1);
  UidController::Instance->SetId("another player");
  // The count is read only after a frame has run with the new player's id.
  Frame();
  CHECK(Helps::GetHelpCnt().Get() == 0);
}

TEST_CASE_FIXTURE(SaveWorld, "helps that wait come with the save, also with that of another device") {
  const auto here = UserProfileSaveController::InitUserData();
  CHECK(GuildHelpListController::GetHelpCnt().Get() == 0);
  const auto elsewhere = FromJson<Ptr<UserData>>("{}");
  // The helps are put in before Init, as they would be in a save that was just read; after it the
  // controller counts one.
  elsewhere->Guild->WaitingHelps = {{.message_id = "a", .request_timestamp = 5, .sender_uid = "ann"}};
  elsewhere->Init();
  CHECK(GuildHelpListController::GetHelpCnt().Get() == 1);
}

}  // namespace
}  // namespace Vestra
