/*
 * Plays life in a guild through the screens against the local backend: finding and founding one,
 * talk, ranks, energy, shared packs, bans, kills and lost connections. The other members act
 * through GroupRules, BackendOperations or messages told by hand. Some cases write to the group's
 * JSON instead, and then reopen the guild, send the message themselves or let his next tap run
 * into the change. Results are read from the screen, the save and the controllers, and an expected
 * error is announced before the step that causes it.
 */
#include <doctest/doctest.h>

#include <algorithm>

#include "backend/social/guild_help_list_controller.h"
#include "journeys/kit/guild_member.h"
#include "journeys/kit/screen.h"
#include "journeys/kit/strikes.h"
#include "local/backend/groups.h"
#include "local/local_servers.h"
#include "merge/economy/energy_controller.h"
#include "platform/net/reachability.h"
#include "platform/ui/graphics/text.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/document/visits_local.h"
#include "savedata/social/guild_local.h"
#include "social/guilds/bingo/bingo_popup.h"
#include "social/guilds/chat/chat_controller.h"
#include "social/guilds/guild_controller.h"

namespace Journeys {

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(GuildMember, "guilds: he finds one, talks, and is still in it after a restart") {
  Arrives();
  Sees(Named("Guild/Guide"));
  Looks("lobby");
  NamesHimself("Ann");
  Taps("Find a guild");
  Sees("Tea Circle");
  Taps(Named("Page/Guide"));
  SeesNo(Named("Page/Guide"));
  CHECK(GuildTutorialStep() == GuildTutorialType::CreateGuild);
  Taps("Ranking");
  Sees("The ranking opens soon.");
  Taps(Named("GuildItemView_2/Show"));
  Taps("Join");
  Sees("Your level is too low for this guild.");
  Closes();
  Taps("Search by name");
  Taps(Named("Content/Name"));
  // A small letter at the start and a space at the end must not keep the search from finding
  // Sunflowers.
  Types("sun ");
  Taps("Search");
  Sees("Sunflowers");
  SeesNo("Tea Circle");
  Looks("search");
  // The number is a place in the list on the screen: after the search, 0 is Sunflowers.
  AsksToJoin(0);
  Sees("Welcome! Make yourself at home.");
  const std::string twoRows =
      "Good morning everybody, my name is Leah Co and my friend is Lio Levy from the river";
  Writes(twoRows);
  Sees("Hello! How is your town coming along?");
  // The line is long enough to wrap. Its box must be as high as the wrapped text wants to be, or
  // the second row would be cut off or run into the next message.
  const Ref<Text> written = ShownWithWords(twoRows).front()->Find<Text>();
  CHECK(RectTransform::Of(written->Object()).Height() ==
        doctest::Approx(written->Wish(Axis::Vertical).preferred));
  Taps(Named("Buttons/Emoticon"));
  Looks("emoticons");
  Taps(Named("Box/B"));
  WaitsUntil("it is shown", [&] { return CanSee(Named("EmojiBox_2(Clone)/Face")); });
  Sees("Nice to hear from you!");
  Looks("chat");
  Taps("Write");
  Waits(0.5f);
  // CanSee looks at this very moment, while Sees waits, so the half second before it lets the
  // input open first.
  CHECK(CanSee("Hello! How is your town coming along?"));  // what he answers
  CHECK_FALSE(CanSee("Once a day you can ask your guild for energy."));
  PressesBack();
  Picks("Our guild");
  // Five members with him, out of thirty places. As a plain member he gets no button to edit.
  Sees("5/30");
  Sees("Ann");
  SeesNo("Edit");
  Looks("members");
  Taps(Named("Page/Roles"));
  Sees("Hands in items for the bingo");
  Looks("roles");
  Picks("Leader");
  Sees("Appoints and dismisses sub-leaders");
  Closes();

  Restarts();
  Sees(Named("Guild/Logo"));
  OpensGuild();
  Sees("Nice to hear from you!");
}

TEST_CASE_FIXTURE(GuildMember, "guilds: a closed one lets him in after a while") {
  Arrives();
  NamesHimself("Ann");
  Taps("Find a guild");
  // The second guild in the list is closed: asking leaves him without a guild id until he is let
  // in.
  AsksToJoin(1);
  Sees("You have asked");
  CHECK(PlayerGuildId() == "");
  Taps(Named("GuildItemView_0/Show"));  // those that he has asked come first
  Taps("Join");
  Sees("You have asked this guild already.");
  // The next case only waits for the answer; here he taps Join again after the minute, and the tap
  // that was turned down before now brings him in.
  LetsPass(TimeSpan::Minutes(1));
  Taps("Join");
  Sees("has joined");
  Picks("Our guild");
  Taps("Leave");
  Taps("Yes, leave");
  Sees("Search by name");
  // Leaving also resets the logo that is kept for his guild, not just its id.
  CHECK(GuildIdController::Instance->Logo == 0);
}

TEST_CASE_FIXTURE(GuildMember, "guilds: who is let in learns it while he looks on, or founds another") {
  Arrives();
  NamesHimself("Ann");
  Taps("Find a guild");
  AsksToJoin(1);
  Sees("You have asked");
  LetsPass(TimeSpan::Minutes(1));
  Sees("has joined");
  Picks("Our guild");
  Taps("Leave");
  Taps("Yes, leave");
  Sees("Search by name");

  Picks("Create");
  LocalBackend& backend = *servers->backend;
  // He is let in behind the open page for founding. The backend then refuses to found Bakers, he
  // ends up in Sunflowers, and the price must not have been taken.
  GroupRules::Admit(backend, backend.Groups()["guild-sunflowers"].AsObject(),
                    backend.Users()[PlayerUid()].AsObject(), GroupRules::Added);
  ExpectsError("has a group already");
  Founds("Bakers", true);
  CHECK(GuildController::Instance->Guild().Name == "Sunflowers");
  CHECK(TheSave().GetJewel() == diamonds);
}

TEST_CASE_FIXTURE(GuildMember, "guilds: one that refuses him says why") {
  Arrives();
  // A JsonObject is a handle on shared content: members and rules reach into group, and group is
  // put among the guilds below. Writing through them therefore changes what the backend sees at
  // once, although the handles are const.
  const JsonObject guilds = servers->backend->Groups(), users = servers->backend->Users(),
                   group{{"id", "bakers"}, {"name", "Bakers"}}, members = GroupRules::MembersOf(group),
                   rules = SectionOf(group, "metadata");
  // Starts from an empty list, so the guild has exactly count members afterwards: fill(1) makes
  // room again after fill(mostMembers). The + 0 passes the rank as a plain number.
  const auto fill = [&](int count) {
    members.Clear();
    for (int i = 0; i < count; ++i) {
      const std::string id = Format("user-{}", i);
      users.Set(id, JsonObject{{"id", id}, {"username", id}});
      members.Set(id, GroupRules::Member + 0);
    }
  };
  fill(1);
  NamesHimself("Ann");
  guilds.Set("bakers", group);
  Taps("Find a guild");
  // Needs the question that asks() leaves open. The rule is changed between the two, so the game
  // has let him through already and the refusal comes from the backend; he must then be back at
  // the list.
  const auto isRefused = [&](const char* error, const char* reason) {
    ExpectsError(error);
    Taps("Yes, join");
    Sees(reason);
    Sees("Search by name");
  };
  // Bakers is the fourth entry, behind the three guilds that are there from the start.
  const auto asks = [&] {
    Taps(Named("GuildItemView_3/Show"));
    Taps("Join");
    Sees("Yes, join");
  };
  asks();
  rules.Set("min_level", 20);
  isRefused("level of this player", "Your level is too low for this guild.");
  // Taken back before the next round, as is the full guild below, so that each refusal has one
  // cause.
  rules.Set("min_level", 0);
  asks();
  fill(GroupRules::mostMembers);
  isRefused("group is full", "The guild is full.");
  fill(1);
  asks();
  SectionOf(group, "banned").Set(PlayerUid(), true);
  isRefused("banned", "This guild has banned you.");
  asks();
  guilds.Remove("bakers");
  isRefused("no such group", "This guild does not exist any more.");
}

TEST_CASE_FIXTURE(GuildMember, "guilds: applicants may be in, or gone, before he answers") {
  Arrives();
  NamesHimself("Ann");
  Taps("Create a guild");
  Founds("Bakers", false);
  LocalBackend& backend = *servers->backend;
  const JsonObject group = backend.Groups()[PlayerGuildId()].AsObject(),
                   members = GroupRules::MembersOf(group);
  SectionOf(group, "life").Remove("founded");  // nobody comes by himself
  // The guild was founded as a closed one, so joining makes a request that he has to answer.
  const auto asks = [&](const char* id) {
    GroupRules::Join(backend, group, backend.Users()[id].AsObject());
    Sees("would like to join");
  };
  asks("resident-1008");
  // He becomes a member while his request is still on the screen. Declining must clear the request
  // and leave his rank alone.
  members.Set("resident-1008", GroupRules::Member + 0);
  Taps("Decline");
  SeesNo("would like to join");
  CHECK(GroupRules::RankIn(group, "resident-1008") == GroupRules::Member);

  asks("resident-1011");
  // He and resident-1008 hold two places already, so counting from 2 fills the guild to exactly
  // mostMembers while resident-1011 still waits.
  for (int i = 2; i < GroupRules::mostMembers; ++i) {
    const std::string id = Format("user-{}", i);
    backend.Users().Set(id, JsonObject{{"id", id}, {"username", id}});
    members.Set(id, GroupRules::Member + 0);
  }
  ExpectsError("group is full");
  Taps("Accept");
  Sees("The guild is full.");

  // With his entry gone the request is withdrawn, and reopening the guild must not bring it back.
  members.Remove("resident-1011");
  Closes();
  OpensGuild();
  SeesNo("would like to join");
}

TEST_CASE_FIXTURE(GuildMember,
                  "guilds: he founds one, accepts, appoints and bans, and is the last to leave") {
  Arrives();
  NamesHimself("Ann");
  Taps("Create a guild");
  Taps(Named("Page/Found"));
  Sees("The name is too short.");
  Taps("Change");
  Taps(Named("GuildLogoItemView_1/B"));
  Looks("logos");
  Taps("Save");
  Looks("create");
  // The name is cut to 15 characters, which gives "Bakers of the o" below, and founding costs 50
  // diamonds.
  Founds("Bakers of the old town", false);
  CHECK(GuildController::Instance->Guild().Name == "Bakers of the o");
  CHECK(GuildIdController::Instance->Logo == 6);
  CHECK(TheSave().GetJewel() == diamonds - 50);

  LetsPass(TimeSpan::Minutes(1));
  Sees("would like to join");
  Looks("applicant");
  CHECK(GuildController::Instance->JoinRequestCnt.Get() == 1);
  Taps("Accept");
  Sees("has joined");
  Waits(1);
  // The order matters: the same member has to be appointed before he can be dismissed, and banned
  // last, as he is gone then. Every deed leads back to the chat, so the member list is opened anew
  // each time.
  for (const char* deed : {"Appoint", "Dismiss", "Ban"}) {
    Picks("Our guild");
    Taps(Named("GuildItemView_1"));
    Looks(deed);
    Taps(deed);
    Taps(Named("Content/Yes"));
    Sees("Write");
    Waits(1);
  }
  Sees("was banned");
  Picks("Our guild");
  Taps("Edit");
  Taps(Named("Type/Left"));
  Taps("Save");
  Sees("Write");
  Picks("Our guild");
  Sees("Open to all");
  Taps("Leave");
  // The ban has left him alone in the guild, hence this warning. Once he leaves, the guild is
  // deleted and the three others remain.
  Sees("You are its last member: the guild will be gone for good.");
  Taps("Yes, leave");
  Sees("Tea Circle");
  CHECK(GuildController::Instance->guildList.size() == 3);
}

TEST_CASE_FIXTURE(GuildMember, "guilds: a line that he leaves by the back key waits for him unsent") {
  Arrives();
  JoinsSunflowers();
  Taps("Write");
  Waits(0.2f);
  // Types straight through hand_, which leaves the input open, so the back key meets a line that
  // is half written. It must not show up in the chat, but be there again at the next Write.
  hand_.Types("Half a li");
  PressesBack();
  Waits(1);
  SeesNo("Half a li");
  Taps("Write");
  Sees("Half a li");
  Waits(0.2f);
  Types("A whole line");
  Sees("A whole line");
}

TEST_CASE_FIXTURE(GuildMember, "guilds: a kill costs no helper his thanks") {
  Arrives();
  JoinsSunflowers();
  Sees("Help");
  const int coins = TheSave().GetGold();
  // Asks for exactly 5 coins more than before the first kill, so being paid twice fails just as
  // being paid nothing does.
  const auto isPaid = [&] { return TheSave().GetGold() == coins + 5; };
  const auto helps = [&] {
    Taps("Help");
    WaitsUntil("he is paid", isPaid);
  };
  // After a kill the thanks may have been noted or not. The second's wait lets one that is under
  // way arrive; he helps again only if it didn't come.
  IsKilledThroughout(*this, helps, [&] {
    OpensGuild();
    Sees("Write");
    Waits(1);
    if (!isPaid()) helps();
  });
}

TEST_CASE_FIXTURE(GuildMember, "guilds: he pays for the one that he founds, whenever the game is killed") {
  Arrives();
  NamesHimself("Ann");
  Taps("Create a guild");
  IsKilledThroughout(
      *this, [&] { Founds("Bakers", true); },
      [&] {
        Waits(2);
        // Guild and price go together: with no guild id he still has all his diamonds, with one he
        // has 50 fewer. A guild for free or a price without a guild breaks this.
        CHECK(TheSave().GetJewel() == diamonds - (PlayerGuildId().empty() ? 0 : 50));
      });
  CHECK(GuildController::Instance->Guild().Name == "Bakers");
}

TEST_CASE_FIXTURE(GuildMember, "guilds: he pays for none that others have founded under the same name") {
  Arrives();
  NamesHimself("Ann");
  Taps("Create a guild");
  for (const char* error : {"there is no network", "GuildListRes"}) ExpectsError(error);
  // The request to found fails offline, and the game can't tell whether it got through. It notes
  // the name in UnpaidGuild to settle the price later.
  SetNetworkReachable(false);
  Taps(Named("All/Name"));
  Types("Sunflowers");
  Taps(Named("Page/Found"));
  Waits(2);
  SetNetworkReachable(true);
  REQUIRE(TheSave().Guild->UnpaidGuild == "Sunflowers");
  Closes();
  OpensGuild();
  // The guild that he joins has the noted name but isn't his, so the name alone must not make him
  // pay, neither now nor after the restart.
  AsksToJoin(0);
  Sees("Write");
  Restarts();
  Waits(2);
  CHECK(TheSave().GetJewel() == diamonds);
}

TEST_CASE_FIXTURE(GuildMember, "guilds: energy is asked for, given and taken once") {
  Arrives({.energy = 200});
  JoinsSunflowers();
  const int coins = TheSave().GetGold();
  Taps("Help");
  Sees("Thank you!");
  WaitsUntil("he is paid", [&] { return TheSave().GetGold() == coins + 5; });
  Taps("Ask for help");
  Taps(Named("Buttons/Wait"));
  Sees("You can ask again later.");
  LetsPass(TimeSpan::Seconds(65));
  Sees("3/5");
  Looks("energy");
  Closes();

  // Three helps of 10 wait for him. Taking one leaves 20, Collect all takes these, and 30 in total
  // have been added.
  const int energy = EnergyController::Instance->Energy();
  Taps(Named("Left/Energy"));
  Taps("Ask your guild");
  Sees("30");
  Looks("helps");
  Taps(Named("UIItem_Free_Energy1/Take"));
  Sees("20");
  Taps("Collect all");
  Sees("To the chat");
  CHECK(EnergyController::Instance->Energy() == energy + 30);

  Restarts(TimeSpan::Minutes(1));
  OpensGuild();
  Sees("Thank you!");
  Sees("4/5");
  // The fourth help came after he had collected, so it is the one that is left, and 4/5 counts it
  // along with the three that he took.
  CHECK(GuildHelpListController::GetHelps().size() == 1);
  SeesNo("Ask for help");

  Picks("Our guild");
  Taps("Leave");
  Taps("Yes, leave");
  Waits(1);
  Restarts();
  // Measured again after he has left the guild: the help that was still waiting is worth its 10
  // even to somebody without a guild.
  const int before = EnergyController::Instance->Energy();
  Taps(Named("Left/Energy"));
  Taps("Ask your guild");
  Taps("Collect all");
  CHECK(EnergyController::Instance->Energy() == before + 10);
}

TEST_CASE_FIXTURE(GuildMember, "guilds: who can't ask for more energy is led to what he has been sent") {
  Arrives({.energy = 3});
  JoinsSunflowers();
  Taps("Ask for help");
  Sees(Named("Buttons/Wait"));
  LetsPass(TimeSpan::Minutes(3));
  // Instead of asking again, this button takes him to the list of what he was sent, where Collect
  // all adds the whole 40.
  Taps("Full");
  const int energy = EnergyController::Instance->Energy();
  Taps("Collect all");
  CHECK(EnergyController::Instance->Energy() == energy + 40);
}

TEST_CASE_FIXTURE(GuildMember,
                  "guilds: what came of his request waits for him, however much was said since") {
  Arrives({.energy = 3});
  JoinsSunflowers();
  Taps("Ask for help");
  Sees(Named("Buttons/Wait"));
  Closes();
  Restarts(TimeSpan::Minutes(10));
  {
    LocalBackend& backend = *servers->backend;
    // Held for the sixty lines and given up at the closing brace, before the screen is used again.
    // Without the inner block it would last until the end of the case.
    const StoredObject::Turn turn(backend.Stored());
    for (int line = 1; line <= 60; ++line)
      GroupRules::Say(backend, backend.Groups()[PlayerGuildId()].AsObject(),
                      backend.Users()["resident-1001"].AsObject(),
                      GroupRules::Envelope("CHAT_MESSAGE", Format("Line {}", line)));
  }
  Taps(Named("Left/Energy"));
  Taps("Ask your guild");
  Sees("40");
  Taps("Collect all");
  Sees("To the chat");
  CHECK(EnergyController::Instance->Energy() >= 3 + 40);
}

TEST_CASE_FIXTURE(GuildMember, "guilds: who comes, goes or is appointed changes the open screen") {
  Arrives();
  NamesHimself("Ann");
  Taps("Create a guild");
  Founds("Bakers", true);
  LocalBackend& backend = *servers->backend;
  const JsonObject group = backend.Groups()[PlayerGuildId()].AsObject();
  SectionOf(group, "life").Remove("founded");  // nobody comes by himself
  const auto userOf = [&](const char* id) { return backend.Users()[id].AsObject(); };
  Picks("Our guild");
  Sees("1/30");
  // The guild is open, so this makes a member at once, and the count has to change on the screen
  // that he is looking at.
  GroupRules::Join(backend, group, userOf("resident-1008"));
  Sees("2/30");
  Taps("Leave");
  Sees("Yes, leave");
  // The warning is for the last member; there are two of them now.
  CHECK_FALSE(CanSee("You are its last member: the guild will be gone for good."));
  Closes();
  BackendOperations::Find("groups/leave")(backend, userOf("resident-1008"), {{"id", PlayerGuildId()}});
  Sees("1/30");

  // Another leads it now, and appoints him while somebody asks to join.
  GroupRules::Join(backend, group, userOf("resident-1011"));
  // The ranks are swapped in the data alone, so the guild is closed and opened again for the game
  // to take them over.
  GroupRules::MembersOf(group).Set("resident-1011", GroupRules::Leader + 0);
  GroupRules::MembersOf(group).Set(PlayerUid(), GroupRules::Member + 0);
  Closes();
  OpensGuild();
  // From here on joining makes a request. As a plain member he must not see it; the promotion
  // below has to bring up the one that was made before.
  group.Set("open", false);
  GroupRules::Join(backend, group, userOf("resident-1008"));
  Waits(1);
  CHECK_FALSE(CanSee("would like to join"));
  BackendOperations::Find("groups/change")(
      backend, userOf("resident-1011"),
      {{"id", PlayerGuildId()}, {"deed", "promote"}, {"users", JsonArray::Of(PlayerUid())}});
  Sees("would like to join");
}

TEST_CASE_FIXTURE(GuildMember, "guilds: who is appointed may edit at once, and who is dismissed learns it") {
  Arrives();
  NamesHimself("Ann");
  Taps("Create a guild");
  Founds("Bakers", true);
  LocalBackend& backend = *servers->backend;
  const JsonObject group = backend.Groups()[PlayerGuildId()].AsObject(),
                   leader = backend.Users()["resident-1011"].AsObject();
  SectionOf(group, "life").Remove("founded");  // nobody comes by himself
  GroupRules::Join(backend, group, leader);
  GroupRules::Join(backend, group, backend.Users()["resident-1008"].AsObject());
  Sees("has joined");
  GroupRules::MembersOf(group).Set("resident-1011", GroupRules::Leader + 0);
  GroupRules::MembersOf(group).Set(PlayerUid(), GroupRules::Member + 0);
  // Goes through the backend's own operation in the name of the leader, so the open screen hears
  // of the change, unlike the ranks set by hand above.
  const auto isMade = [&](const char* deed) {
    BackendOperations::Find("groups/change")(
        backend, leader, {{"id", PlayerGuildId()}, {"deed", deed}, {"users", JsonArray::Of(PlayerUid())}});
  };
  Closes();
  OpensGuild();
  Picks("Our guild");
  CHECK_FALSE(CanSee("Edit"));
  isMade("promote");
  Sees("Edit");
  // doctest runs the whole case anew for each SUBCASE, so each of them starts with a player who
  // has just been promoted.
  SUBCASE("while he looks on") {
    isMade("demote");
    SeesNo("Edit");
  }
  SUBCASE("while he edits") {
    Taps("Edit");
    Taps(Named("Type/Right"));
    // He loses his rank with the page still open. Saving is refused, and the guild stays open
    // although he had switched the type.
    isMade("demote");
    Taps("Save");
    Sees("Only leaders can do this.");
    Sees("Write");
    CHECK(group.GetBool("open", false));
  }
  SUBCASE("while he bans somebody") {
    Taps(Named("GuildItemView_2"));
    Taps("Ban");
    // The demotion falls between the question and his Yes, so the backend has to refuse the ban,
    // and the member must still be there.
    isMade("demote");
    ExpectsError("may not do that");
    Taps(Named("Content/Yes"));
    Sees("Only leaders can do this.");
    CHECK(GroupRules::MembersOf(group).Contains("resident-1008"));
  }
}

TEST_CASE_FIXTURE(GuildMember, "guilds: older lines come at the top, and a ban ends the talk") {
  Arrives();
  JoinsSunflowers();
  // Code 0 is a line of talk and names nobody; other codes, such as the ban below, also pass the
  // user whom they concern.
  const auto tell = [&](int code, const std::string& user, const std::string& content) {
    LocalBackend& backend = *servers->backend;
    backend.Tell(PlayerGuildId(), code, backend.Users()[user].AsObject(), content, code == 0 ? "" : user);
  };
  Sees("Welcome! Make yourself at home.");
  const auto asks = [&](const char* key) {
    tell(0, PlayerUid(), GroupRules::Envelope("REQ_ENERGY", Format(R"({{"requestMessageKey":"{}"}})", key)));
  };
  asks("a");
  for (int line = 1; line <= 70; ++line) {
    tell(0, "resident-1001", GroupRules::Envelope("CHAT_MESSAGE", Format("Line {}", line)));
    if (line == 30)
      tell(0, "resident-1001",
           GroupRules::Envelope("HELP_ENERGY", R"({"requestMessageKey":"a","receiveCount":1})"));
  }
  Sees("Line 70");
  GuildHelpListController::CleanUp();  // as on a device that has never heard of it
  Restarts();
  OpensGuild();
  Sees("Line 70");
  CHECK(GuildController::Instance->dicGuildChatList.size() == 49);
  CHECK(GuildHelpListController::GetHelps().empty());
  TurnsWheel(Named("Talk/List"), 200);
  Sees(Named("List/Up"));
  Taps(Named("List/Up"));
  Sees("Line 12");
  // Scrolling further up loads the request as well, and the help that was waiting for it now
  // counts.
  TurnsWheel(Named("Talk/List"), 200);
  WaitsUntil("a help has found its request", [] { return GuildHelpListController::GetHelps().size() == 1; });
  // A newer request must not shut out help for the older one: this one still belongs to "a" and
  // makes two.
  asks("b");
  tell(0, "resident-1002",
       GroupRules::Envelope("HELP_ENERGY", R"({"requestMessageKey":"a","receiveCount":2})"));
  WaitsUntil("one that came later, too", [] { return GuildHelpListController::GetHelps().size() == 2; });
  // Adds the news of his leaving straight to the chat, with a made-up date. It cancels his request
  // only if it is dated later: 2001 leaves the request standing, 2101 ends it, although both
  // arrive after it.
  const auto leaves = [](const char* id, const char* year) {
    ChatController::Instance->AddMessage({.id = id,
                                          .code = GroupRules::Left,
                                          .senderId = PlayerUid(),
                                          .createTime = Format("{}-01-01", year)});
    return !GuildController::Instance->FindEnergyRequestOf(PlayerUid());
  };
  CHECK_FALSE(leaves("before he asked", "2001"));
  CHECK(leaves("after that", "2101"));

  GroupRules::MembersOf(servers->backend->Groups()[PlayerGuildId()].AsObject()).Remove(PlayerUid());
  tell(GroupRules::Banned, PlayerUid(), "{}");
  Sees("This guild has banned you.");
  Sees("Search by name");
}

TEST_CASE_FIXTURE(GuildMember, "guilds: without a connection he stays a member") {
  Arrives();
  JoinsSunflowers();
  Closes();
  ExpectsError("there is no network");
  SetNetworkReachable(false);
  OpensGuild();
  Sees("Once a day you can ask your guild for energy.");
  // A backend that can't be reached must not be taken for a guild that is gone, or he would lose
  // his membership with every lost connection.
  CHECK(PlayerGuildId() != "");
  Closes();
  OpensGuild();
  LetsPass(TimeSpan::Seconds(20));
  SetNetworkReachable(true);
  Sees("Welcome! Make yourself at home.");  // he need not come back for it
}

TEST_CASE_FIXTURE(GuildMember, "guilds: when his is gone he finds the others") {
  Arrives();
  JoinsSunflowers();
  Sees("Welcome! Make yourself at home.");
  const JsonObject group = servers->backend->Groups()[PlayerGuildId()].AsObject();
  // A sub-leader may ban members but not appoint them, so one of the two buttons has to be absent.
  GroupRules::MembersOf(group).Set(PlayerUid(), GroupRules::CoLeader + 0);
  Closes();
  OpensGuild();
  Picks("Our guild");
  Taps(Named("GuildItemView_4"));
  Sees("Ban");
  SeesNo("Appoint");
  Looks("subleader");

  servers->backend->Groups().Remove(PlayerGuildId());
  Closes();
  OpensGuild();
  Sees("Tea Circle");
  CHECK(PlayerGuildId() == "");
  GuildBingoPopup::Open(ItemType::None, true);
  Sees("Guild bingo");
  Looks("guest");
}

TEST_CASE_FIXTURE(GuildMember, "guilds: a pack of its shop is shared in the chat") {
  Arrives();
  NamesHimself("Ann");
  Taps("Create a guild");
  Founds("Bakers", true);
  Closes();
  Taps(Named("Right/GuildShop"));
  Waits(1);
  Looks("shop");
  Taps(Named("A/Part/Buy"));
  // Founding took 50 diamonds and the pack brings 300.
  WaitsUntil("he has it", [&] { return TheSave().GetJewel() == diamonds - 50 + 300; });
  // A copy, since the list in the save is emptied once the guild has been told; it is put back
  // further down.
  const std::vector untold = TheSave().Guild->UntoldPacks;
  CHECK(untold.size() == 1);
  // He gets no Collect button for his own pack. Exactly one record may exist, so telling the guild
  // a second time must not add another.
  const auto hears = [this] {
    OpensGuild();
    Sees("A round for the guild");
    SeesNo("Collect");
    WaitsUntil("all is told", [] { return TheSave().Guild->UntoldPacks.empty(); });
    CHECK(std::ranges::count(GuildController::Instance->dicGuildChatList, ChatType::Package,
                             [](const auto& record) { return record->Type; }) == 1);
  };
  IsKilled();  // before the guild has heard of it
  Taps("OK");  // the purchase has arrived
  hears();
  // Restores the state of a game killed after the message went out but before its note was
  // deleted.
  TheSave().Guild->UntoldPacks = untold;  // or before he knows that it has
  Restarts();
  hears();
}

TEST_CASE_FIXTURE(GuildMember, "guilds: a share of a pack is taken once") {
  Arrives();
  JoinsSunflowers();
  Sees("10 minutes of free energy");
  Taps("Collect");
  // The share is noted in the save. This note has to outlast the restart, or the same message
  // would offer it again.
  WaitsUntil("he has it", [] { return TheSave().Guild->GetPackages.size() == 1; });
  Restarts();
  OpensGuild();
  Sees("shares a pack with everybody");
  Waits(1);
  SeesNo("Collect");
  CHECK(TheSave().Guild->GetPackages.size() == 1);
}

TEST_CASE_FIXTURE(GuildMember, "guilds: a share that he takes on another device is no deed on this one") {
  Arrives();
  JoinsSunflowers();
  Sees("Collect");
  Minimises(TimeSpan::Minutes(2));
  Waits(1);
  const DateTime deed = TheSave().Visits->LastDeed();
  Ref<GuildChatPackageData> pack;
  // Keeps the last pack in the chat; the Collect seen above shows that there is one.
  for (const auto& record : GuildController::Instance->dicGuildChatList) {
    if (record->Type == ChatType::Package) pack = dynamic_cast<GuildChatPackageData*>(record.Get());
  }
  const PackageGetVerifyor share{pack->DataKey, pack->SenderUID, pack->RequestMessageKey};
  // Sends what a tap on Collect would send, but past the screen, so to this device it looks like
  // news from another one.
  ChatController::Instance->SendCustomMessage(ChatMessageType::BENEFIT_PACKAGE, share)
      .OwnedBy(ChatController::Instance);
  WaitsUntil("he has it", [] { return TheSave().Guild->GetPackages.size() == 1; });
  Waits(12);  // his records are looked at now and then
  // The share has arrived in his save, yet the time of his last deed here must be the one read
  // before it.
  CHECK(TheSave().Visits->LastDeed() == deed);
}

}  // namespace Journeys
