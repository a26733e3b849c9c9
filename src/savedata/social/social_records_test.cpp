/*
 * Exercises the records of friends, guild and mail and the player's identifiers through their
 * public calls. The cases turn on what survives a change: a second list from the server, midnight,
 * another player or a restart. The clock is set by hand where a day's limit matters, so the result
 * does not depend on the hour of the run.
 */
#include "platform/data/json.h"
#include "platform/loop/world.h"
#include "savedata/document/identifiers.h"
#include "savedata/social/friends_data_local.h"
#include "savedata/social/guild_local.h"
#include "savedata/social/mail_data_local.h"
#include "scene/game_time.h"

namespace Vestra {
namespace {

using namespace platform;

Ptr<FriendData> Friend(std::string id, std::string name) {
  const auto made = New<FriendData>();
  made->UniqueID = std::move(id);
  made->Name = std::move(name);
  return made;
}

// The player's own id is left out of his friends. A friend who stays on the list keeps the same
// object, so the interactions noted on it survive a new name, while the received list is built
// anew each time.
TEST_CASE_FIXTURE(World, "what the server tells of friends") {
  UidController::Instance->SetId("me");
  const auto friends = New<FriendsDataLocal>();
  friends->SetMyList({Friend("me", "I"), Friend("a", "Ada"), Friend("b", "Bob")});
  CHECK(friends->MyList.Size() == 2);
  const Ref<FriendData> ada = *friends->MyList.Find("a");
  ada->InteractionDatas["PresentGive"] = 5;
  friends->SetMyList({Friend("a", "Countess")});
  CHECK(friends->MyList.Size() == 1);
  CHECK((*friends->MyList.Find("a")).operator->() == ada.Get());  // with its history
  CHECK(ada->Name == "Countess");

  friends->SetReceivedList({Friend("c", "Cem")});
  const Ref<FriendData> cem = *friends->ReceivedList.Find("c");
  friends->SetReceivedList({Friend("c", "Cem")});
  CHECK((*friends->ReceivedList.Find("c")).operator->() != cem.Get());
}

TEST_CASE_FIXTURE(World, "presents of friends") {
  // An hour before midnight: the present added below expires at 0:00 on May 2, not 24 hours later.
  clock.Set(DateTime(2024, 5, 1, 23, 0, 0));
  const auto friends = New<FriendsDataLocal>();
  friends->SetMyList({Friend("a", "Ada")});
  // Only presents from senders on the friends list count, so the stranger's is left out.
  friends->SetPresentList(
      {{.requestKey = "gift", .senderId = "a"}, {.requestKey = "gift", .senderId = "stranger"}});
  CHECK(friends->GetPresentCount() == 1);
  const auto scripted = New<FakeFriendData>();
  scripted->UniqueID = "-1";
  friends->AddPresent(*scripted);
  CHECK(DateTime(friends->GetPresent("-1")->expiredTime) == DateTime(2024, 5, 2));
  friends->SetPresentList({});
  CHECK(friends->PresentList.Size() == 1);  // the server knows nothing of scripted friends
}

TEST_CASE_FIXTURE(World, "each kind of interaction is allowed once a day") {
  clock.Set(DateTime(2024, 5, 1, 23, 59, 0));
  const auto friends = New<FriendsDataLocal>();
  CHECK(friends->CheckInteraction("b", "PresentGive"));
  friends->AddInteraction("b", "PresentGive");
  CHECK_FALSE(friends->CheckInteraction("b", "PresentGive"));
  friends->AddInteraction("a", "PresentReceive");
  CHECK_FALSE(friends->InteractionDatas.contains("b"));  // of another kind only
  // From 23:59 to 0:00: one minute is enough, as the limit goes by the date.
  clock.Move(TimeSpan::Minutes(1));
  CHECK(friends->CheckInteraction("a", "PresentReceive"));
  TakeErrors();  // the trace of the friends is written as errors
}

TEST_CASE_FIXTURE(World, "helps of the guild and collected mails") {
  // A null BingoData must not keep the rest of the record from loading.
  const auto guild = FromJson<Ptr<GuildLocal>>(R"({"ReceivedHelps": ["m#a"], "BingoData": null})");
  CHECK(guild->IsHelpReceived("m", "a"));
  CHECK_FALSE(guild->IsHelpReceived("m", "b"));
  guild->ResetHelpTime();
  const DateTime asked = guild->GetHelpTime();
  // An earlier time must not push the stored one back.
  guild->TrySetHelpTime(asked - TimeSpan::Hours(1));
  CHECK(guild->GetHelpTime() == asked);

  const auto mails = New<MailDataLocal>();
  const auto later = (AppUtils::GetGameTime() + TimeSpan::Hours(1)).Ticks();
  mails->AddMid(1, later);
  mails->AddMid(2, 5);
  CHECK(mails->ContainsMid(1));
  CHECK_FALSE(mails->ContainsMid(2));  // expired long ago
}

TEST_CASE_FIXTURE(World, "the player's identifiers outlast the program") {
  int updates = 0;
  UidController::UserIdUpdate::Receive().Subscribe(Process(), [&] { ++updates; });
  UidController::Instance->SetId("player");
  GuildIdController::Instance->SetId("his guild");
  // The same id again keeps the guild; a different one, as below, empties it.
  UidController::Instance->SetId("player");
  CHECK(GuildIdController::Instance->Id == "his guild");
  UidController::Instance->SetId("player 2");
  CHECK(GuildIdController::Instance->EmptyId());
  Frame();
  CHECK(updates == 1);
  GuildIdController::Instance->SetId("guild");
  // After the restart the player's id is back and the guild's is not, yet IsGuildJoined holds, and
  // setting an empty id does not take it back.
  Program().Untie();  // and starts again
  Sweep();
  CHECK(UidController::Instance->Id == "player 2");
  CHECK(GuildIdController::Instance->EmptyId());
  CHECK(GuildIdController::Instance->IsGuildJoined);
  GuildIdController::Instance->SetId("");
  CHECK(GuildIdController::Instance->IsGuildJoined);
}

}  // namespace
}  // namespace Vestra
