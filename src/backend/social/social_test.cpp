#include "backend/social/chat_extensions.h"
#include "backend/social/guild_help_list_controller.h"
#include "backend/testing.h"
#include "savedata/document/identifiers.h"

namespace Vestra {
namespace {

using namespace platform;

NakamaFriendApi& Friends() { return *NakamaFriendApi::Instance; }
NakamaGuildApi& Guilds() { return *NakamaGuildApi::Instance; }

struct Neighbours : BackendWorld {
  Neighbours() {
    for (const auto& [device, name] : {std::pair("device-1", "Ann"), std::pair("device-2", "Ben")}) {
      PlayOn(device);
      tags.push_back(*Await(Friends().CreateProfile(name, 3, "")));
      ids.push_back(Session().Account->id);
    }
  }
  void PlayAsAnn() { PlayOn("device-1"); }
  void PlayAsBen() { PlayOn("device-2"); }

  std::vector<std::string> ids, tags;
};

TEST_CASE_FIXTURE(Neighbours, "how neighbours find each other, become friends and part") {
  const auto ann = Await(Friends().FindUser(tags[0]));
  REQUIRE(ann);
  CHECK(ann->Id == ids[0]);
  CHECK(ann->ProfileImage == 3);
  CHECK_FALSE(Await(Friends().FindUser("nobody")));
  CHECK(Await(Friends().FindSuggestions("Ann"))->front()->Id == ids[0]);
  CHECK(Await(Friends().CheckFriend({ann, New<UserModel>()}))->size() == 1);
  CHECK(Await(Friends().GetUsers(ids))->size() == 2);
  CHECK(Await(Friends().VisitFriend(ids[0])));
  CHECK_FALSE(Await(Friends().VisitFriend("nobody")));

  CHECK(Await(Friends().AddFriend(ids[0])));
  PlayAsAnn();
  const auto invitations = Await(Friends().GetNotifications(100, ""));
  REQUIRE(invitations->notifications.size() == 1);
  const std::string invitation = invitations->notifications[0].id;
  SUBCASE("accepted") {
    CHECK(Await(Friends().AcceptInvitation(ids[1], invitation)));
    CHECK(Await(Friends().GetFriends())->front().state == 0);
    CHECK(Await(Friends().GetNotifications(100, ""))->notifications.empty());
    CHECK(Await(Friends().SendGift(ids[1], "energy")).status_code == 0);
    CHECK(Await(Friends().SendGift(ids[1], "energy")).status_code == -4);
    CHECK(Await(Friends().GetMetadata()).gifts.recipients == std::vector{ids[1]});
    TakeErrors();  // gifts are noted in the log
    CHECK(Await(Friends().RemoveFriend(ids[1])));
    CHECK(Await(Friends().GetFriends())->empty());
  }
  SUBCASE("declined by tag, or by id") {
    const bool block = true;
    CHECK(Await(Friends().DeclineInvitation(tags[1], invitation, !block)));
    CHECK(Await(Friends().GetFriends())->empty());
    CHECK(Await(Friends().DeclineInvitation(ids[1], invitation, block)));
    CHECK(Await(Friends().GetFriends())->front().state == 3);
    CHECK(Await(Friends().UnblockUser(ids[1])));
    CHECK(Await(Friends().BlockUser(ids[1])));
  }
}

TEST_CASE_FIXTURE(Neighbours, "a profile of one's own") {
  CHECK(Await(Friends().CheckUserName("Cleo")) == "Cleo");
  CHECK(Await(Friends().UpdateInfo("Cleo", 5, "")));
  CHECK(Await(Friends().UpdateStats({.best_level = "b", .score = 9})));
  CHECK(Await(Friends().FindUser(tags[1]))->Score == 9);
  CHECK(Await(Friends().SendSocialNetworkInvite()).value_or(0) > 0);
  CHECK(Await(Friends().ClaimSocialReward()));
  const auto invites = Await(Friends().GetMetadata()).invite;
  CHECK(invites.invites_sent == 0);
  CHECK(invites.rewards_claimed == 1);

  CHECK_FALSE(Await(Friends().CreateProfile("", 0, "")));
  CHECK(TakeErrors().size() == 2);
  Session().Invalidate();
  CHECK_FALSE(Await(Friends().AddFriend(ids[0])));
  CHECK(TakeErrors().front().contains("[Nakama] add friend failed: "));
  CHECK(Await(Friends().GetFriends()));  // signs in by itself
}

TEST_CASE_FIXTURE(Neighbours, "the life of a guild") {
  const CreateGuildRequest bakers{.name = "Bakers", .open = false, .meta = {.logo = 4}};
  const auto made = Await(Guilds().CreateGuildAsync(bakers));
  REQUIRE(made);
  CHECK(made->error_code == EnumErrorCode::SUCCESS);
  const std::string guild = made->guild_id;
  CHECK(Await(Guilds().CreateGuildAsync(bakers))->error_code == EnumErrorCode::GUILD_NAME_IN_USE);
  CHECK(TakeErrors().size() == 1);
  const auto changed = Await(Guilds().ModifyGuildAsync(guild, "Bread", GuildType::Type_Private, 6, 5));
  CHECK(changed->data.desc == "Bread");
  CHECK(changed->data.meta.min_level == 6);
  CHECK(changed->data.type == GuildType::Type_Private);
  Await(Guilds().ModifyGuildAsync(guild, "Bread", GuildType::Type_Private, 1, 5));  // Ann is a beginner

  PlayAsAnn();
  const auto status = [&] { return Await(Guilds().SearchGuildAsync("ake", 30))->data.front().join_status; };
  CHECK(status() == GuildJoinStatus::NONE);
  CHECK(Await(Guilds().JoinGuildAsync(guild)));
  CHECK(status() == GuildJoinStatus::REQUEST);
  PlayAsBen();
  const auto requests = Await(Guilds().GetGuildNotifications());
  REQUIRE(requests->Data.size() == 1);
  CHECK(requests->Data[0].Sender_Id == ids[0]);
  CHECK(requests->Data[0].Key() > 1'000'000'000'000);
  const auto members = [&] { return Await(Guilds().GuildInfoAsync({guild}))->member_list; };
  CHECK(members().size() == 1);
  CHECK(Await(Guilds().GuildAcceptJoinUserAsync(guild, ids[0])));
  CHECK(Await(Guilds().GuildSetUserCoLeaderAsync(guild, ids[0])));
  CHECK(members()[1].type == GuildMemberType::SubLeader);
  CHECK(members()[1].user_pic == 3);
  CHECK(Await(Guilds().GuildSetUserNormalAsync(guild, ids[0])));
  CHECK(members()[1].type == GuildMemberType::Member);
  PlayAsAnn();
  CHECK(status() == GuildJoinStatus::ACCEPT);
  CHECK(Await(Guilds().LeaveGuildAsync(guild, true)) == EnumErrorCode::UNKNOWN);  // only leaders end it
  CHECK(TakeErrors().size() == 1);
  CHECK(Await(Guilds().LeaveGuildAsync(guild, false)) == EnumErrorCode::SUCCESS);
  PlayAsBen();
  CHECK(Await(Guilds().GuildRejectJoinUserAsync(guild, ids[0])));
  CHECK(Await(Guilds().GuildBanUserAsync(guild, ids[0])));
  CHECK(Await(Guilds().LeaveGuildAsync(guild, true)) == EnumErrorCode::SUCCESS);
  CHECK(Await(Guilds().ListGuildAsync(30))->data.empty());
  CHECK_FALSE(Await(Guilds().GuildInfoAsync({guild})));
}

TEST_CASE_FIXTURE(World, "what a message of a guild says") {
  const auto kind = [](std::string content) {
    return ChatExtensions::GetChatMessageData({.content = std::move(content)}).MessageType;
  };
  CHECK(kind(R"({"MessageType":"HELP_ENERGY"})") == ChatMessageType::HELP_ENERGY);
  CHECK(kind(R"({"MessageType":101})") == ChatMessageType::HELP_ENERGY);
  CHECK_THROWS(kind("null"));
  CHECK_THROWS(kind("hello"));
  CHECK(ChatExtensions::GetKey(BackendNotification{.createTime = "1970-01-01T00:00:02Z"}) == 2000);
  CHECK_THROWS(ChatExtensions::GetCreateTime({.createTime = "yesterday"}));
}

TEST_CASE_FIXTURE(World, "helps wait until the player takes them") {
  UidController::Instance->SetId("a player");
  using Helps = GuildHelpListController;
  Helps::AddGetHelpMembers({.message_id = "a", .request_timestamp = 5, .sender_uid = "ann"});
  Helps::AddGetHelpMembers({.message_id = "a", .request_timestamp = 5, .sender_uid = "ben"});
  CHECK(Helps::GetReqHelpList() == std::vector<std::string>{"5:ann", "5:ben"});
  Helps::RemoveGetHelpMembers(GuildEnergyData(Helps::GetHelps()[1]));
  CHECK(Helps::GetHelps()[0].sender_uid == "ann");
  Helps::RemoveGetHelpMembers({});
  CHECK(Helps::GetHelpCnt().Get() == 1);
  UidController::Instance->SetId("another player");
  Frame();
  CHECK(Helps::GetHelpCnt().Get() == 0);
}

}  // namespace
}  // namespace Vestra
