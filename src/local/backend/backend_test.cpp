#include "local/backend/backend.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

#include "local/backend/groups.h"
#include "local/backend/guild_residents.h"
#include "local/city/city_register.h"
#include "local/merge_api.h"
#include "platform/content/content.h"
#include "platform/content/terms.h"
#include "platform/data/encoding.h"
#include "platform/device/accounts.h"
#include "platform/files/cipher.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"
#include "platform/net/backend_client.h"
#include "platform/net/backend_socket.h"
#include "platform/net/http_request.h"
#include "platform/net/reachability.h"

namespace Vestra {

using namespace platform;

namespace {

struct Player : World {
  Player() { Begin(); }
  ~Player() {
    client = nullptr;
    backend->Save();
    backend = nullptr;
    DeleteFile(file);
  }
  void Begin() {
    backend = New<LocalBackend>(file, "key");
    ServeHost("backend.localhost", *backend);
  }

  // An error that the task does not catch fails the test.
  void Play(Task<> task) {
    const auto job = task.OwnedBy(client);
    Run(1);
    CHECK_FALSE(job->Running());
  }

  JsonObject Arrives(std::string_view id) {
    backend->Users().Set(id, JsonObject{{"id", id}, {"username", id}});
    return backend->Users()[id].AsObject();
  }
  JsonObject Founds(const JsonObject& user, std::string_view name) {
    BackendFunctions::Find("create_group")(*backend, user, {{"name", name}});
    return *GroupRules::GroupOf(*backend, user.GetText("id"));
  }

  const std::string file = InFolder(Folders().data, "backend.json");
  Ptr<LocalBackend> backend;
  Ptr<BackendClient> client = New<BackendClient>("https", "backend.localhost", 443, "key");
};

Task<JsonObject> CallFunction(Ptr<BackendClient> client, BackendSession session, std::string id,
                              std::string payload) {
  const std::string text = co_await client->CallFunction(session, id, payload);
  co_return JsonObject::Parse(text);
}

Task<> SaveAndLoad(Ptr<BackendClient> client, bool saves) {
  const BackendSession session = co_await client->AuthenticateDevice("device-1");
  CHECK_FALSE(session.HasExpired());
  CHECK(BackendSession::FromTokens("nonsense", "a.b.c").HasExpired());
  const BackendUser user = co_await client->GetAccount(session);
  CHECK(user.id == session.userId);

  if (saves) {
    const auto stored = co_await CallFunction(
        client, session, "set_user_data", R"({"data":{"save_player_data":"abc"},"level":7,"provider":""})");
    CHECK(stored.GetInt("status_code") == 1);
  }
  const auto loaded = co_await CallFunction(client, session, "save_download",
                                            R"({"keys":["save_player_data","save_metadata","x"]})");
  const JsonObject texts = loaded["payload"].AsObject();
  CHECK(texts.Size() == 2);
  CHECK(texts.GetText("save_player_data") == "abc");
  CHECK(JsonObject::Parse(texts.GetText("save_metadata")).GetInt("level") == 7);

  const auto metadata = co_await CallFunction(client, session, "get_metadata", "{}");
  CHECK(metadata["payload"].AsObject()["gifts"].AsObject().Contains("recipients"));
  const auto groups = co_await client->ListOwnGroups(session, 30);
  CHECK(groups.empty());
}

Task<> MakeFriends(Ptr<BackendClient> client) {
  const BackendSession ann = co_await client->AuthenticateDevice("ann"),
                       ben = co_await client->AuthenticateDevice("ben");
  co_await client->AddFriends(ann, {ben.userId});
  const auto invitations = co_await client->ListNotifications(ben, 100);
  CHECK(invitations.notifications.size() == 1);
  auto friends = co_await client->ListFriends(ben, 20);
  CHECK(friends.front().state == 2);
  co_await client->AddFriends(ben, {ann.userId});
  friends = co_await client->ListFriends(ann, 20);
  CHECK(friends.front().state == 0);

  const std::string gift = JsonObject{{"user_id", ann.userId}, {"gift_id", "energy"}}.ToJson();
  CHECK((co_await CallFunction(client, ben, "send_gift", gift)).GetInt("status_code") == 0);
  CHECK((co_await CallFunction(client, ben, "send_gift", gift)).GetInt("status_code") == -4);
  const auto news = co_await client->ListNotifications(ann, 100);
  CHECK(news.notifications.size() == 2);
  co_await client->DeleteNotifications(ann, {news.notifications[0].id, news.notifications[1].id});
  const auto later = co_await client->ListNotifications(ann, 100, news.cursor);
  CHECK(later.notifications.empty());

  const std::string account(People().front().id);
  co_await client->Link(ann, BackendClient::Platform::Facebook, MakeLogInToken(account));
  int code = 0;
  try {
    co_await client->Link(ben, BackendClient::Platform::Facebook, MakeLogInToken(account));
  } catch (const BackendError& error) {
    code = error.code;
  }
  CHECK(code == BackendError::AlreadyExists);
}

Task<> RunGuild(Ptr<BackendClient> client) {
  const BackendSession ann = co_await client->AuthenticateDevice("ann"),
                       ben = co_await client->AuthenticateDevice("ben");
  const std::string guild = R"({"name":"Bakers","desc":"","open":false,"meta":{"logo":1}})";
  const auto made = co_await CallFunction(client, ann, "create_group", guild);
  const std::string id = made["payload"].AsObject().GetText("guild_id");
  int code = 0;
  try {
    co_await client->CallFunction(ben, "create_group", guild);
  } catch (const BackendError& error) {
    code = error.code;
  }
  CHECK(code == BackendError::Internal);

  const auto found = co_await client->ListGroups(ben, "%ake%", 30);
  CHECK(found.size() == 1);
  co_await client->JoinGroup(ben, id);
  auto members = co_await client->ListGroupUsers(ann, id, 30);
  CHECK(members[1].state == 3);
  try {
    co_await client->ChangeGroupUsers(ben, id, BackendClient::MemberDeed::Add, {ben.userId});
  } catch (const BackendError& error) {
    code = error.code;
  }
  CHECK(code == BackendError::PermissionDenied);
  co_await client->ChangeGroupUsers(ann, id, BackendClient::MemberDeed::Add, {ben.userId});
  members = co_await client->ListGroupUsers(ann, id, 30);
  CHECK(members[1].state == 2);

  co_await client->LeaveGroup(ann, id);
  members = co_await client->ListGroupUsers(ben, id, 30);
  CHECK(members.size() == 1);
  CHECK(members[0].state == 0);  // somebody has to lead
  co_await client->LeaveGroup(ben, id);
  CHECK((co_await client->ListGroups(ann, "%bakers%", 30)).empty());
}

std::string Said(std::string_view kind) {
  return JsonObject{{"MessageType", kind}, {"MessageContent", R"({"requestMessageKey":"r"})"}}.ToJson();
}

Task<bool> IsRefused(Task<> deed) {
  try {
    co_await deed;
  } catch (const BackendError&) {
    co_return true;
  }
  co_return false;
}

Task<> MeetInGuild(Ptr<BackendClient> here, Ptr<BackendClient> there) {
  const BackendSession ann = co_await here->AuthenticateDevice("ann"),
                       ben = co_await there->AuthenticateDevice("ben");
  const auto made = co_await CallFunction(here, ann, "create_group", R"({"name":"Talkers","open":false})");
  const std::string guild = made["payload"].AsObject().GetText("guild_id");
  const auto hers = here->MakeSocket(), his = there->MakeSocket();
  std::string heard;
  hers->MessageReceived.Add(hers, [&](const BackendMessage& message) { heard += message.content; });
  hers->NotificationReceived.Add(hers, [&] { heard += "knock"; });
  co_await hers->Connect(ann);
  co_await hers->JoinGroup(guild);
  co_await there->JoinGroup(ben, guild);
  co_await Seconds(1);
  CHECK(heard == "knock");

  co_await here->ChangeGroupUsers(ann, guild, BackendClient::MemberDeed::Add, {ben.userId});
  CHECK(co_await IsRefused(there->JoinGroup(ben, "guild-sunflowers")));  // a second one
  co_await his->Connect(ben);
  co_await his->Write(co_await his->JoinGroup(guild), "hello");
  co_await Seconds(1);
  CHECK(heard == "knock{}hello");
  hers->Close();
  his->Close();
}

Task<> ChatWhileHeld(Ptr<BackendClient> client, int lock) {
  const BackendSession ann = co_await client->AuthenticateDevice("ann");
  const auto socket = client->MakeSocket();
  co_await socket->Connect(ann);
  flock(lock, LOCK_EX);
  CHECK(co_await IsRefused(socket->Write("", "hello")));
  flock(lock, LOCK_UN);
}

Task<> Talk(Ptr<BackendClient> client) {
  const BackendSession ann = co_await client->AuthenticateDevice("ann");
  const auto made = co_await CallFunction(client, ann, "create_group", R"({"name":"Talkers","open":false})");
  const std::string guild = made["payload"].AsObject().GetText("guild_id");
  const auto socket = client->MakeSocket();
  std::vector<std::string> heard;
  socket->MessageReceived.Add(socket,
                              [&](const BackendMessage& message) { heard.push_back(message.content); });
  co_await socket->Connect(ann);
  const std::string channel = co_await socket->JoinGroup(guild);
  co_await socket->Write(channel, "hello");
  co_await socket->Write(channel, Said("REQ_ENERGY"));
  CHECK(co_await IsRefused(socket->Write(channel, Said("REQ_ENERGY"))));   // once a day
  CHECK(co_await IsRefused(socket->Write(channel, Said("HELP_ENERGY"))));  // his own
  co_await socket->Write(channel, "bye");
  co_await Frames(3);
  CHECK(heard.size() == 3);
  CHECK(heard.front() == "hello");

  const auto first = co_await client->ListMessages(ann, channel, 2, true);
  const auto rest = co_await client->ListMessages(ann, channel, 2, true, first.cursor);
  CHECK(first.messages.size() == 2);
  CHECK(first.messages.back().content == "bye");
  CHECK(rest.messages.size() == 1);
  CHECK(rest.cursor == "");

  const BackendSession ben = co_await client->AuthenticateDevice("ben");
  const auto stranger = client->MakeSocket();
  bool refused = false;
  try {
    co_await stranger->Connect(BackendSession{.authToken = "made up"});
  } catch (const BackendError&) {
    refused = true;
  }
  CHECK(refused);
  CHECK_FALSE(stranger->IsConnecting());
  co_await stranger->Connect(ben);
  co_await client->JoinGroup(ben, guild);  // nobody has let him in yet
  int code = 0;
  try {
    co_await stranger->JoinGroup(guild);
  } catch (const BackendError& error) {
    code = error.code;
  }
  CHECK(code == BackendError::PermissionDenied);

  int told = 0;
  stranger->MessageReceived.Add(stranger, [&] { ++told; });
  co_await client->ChangeGroupUsers(ann, guild, BackendClient::MemberDeed::Add, {ben.userId});
  co_await stranger->JoinGroup(guild);
  co_await stranger->Write(channel, Said("HELP_ENERGY"));
  CHECK(co_await IsRefused(stranger->Write(channel, Said("HELP_ENERGY"))));
  CHECK(heard.back().contains(R"(\"receiveCount\":1)"));
  CHECK(std::exchange(told, 0) == 5);  // also what was said before he came
  co_await client->ChangeGroupUsers(ann, guild, BackendClient::MemberDeed::Kick, {ben.userId});
  co_await socket->Write(channel, "he is gone");
  co_await Frames(3);
  CHECK(told == 1);  // that he has to go
  socket->Close();
  stranger->Close();
}

// Ben asks for energy, is helped and banned, and founds a guild of his own.
Task<> HearOfHelpElsewhere(Ptr<BackendClient> client) {
  const BackendSession ann = co_await client->AuthenticateDevice("ann"),
                       ben = co_await client->AuthenticateDevice("ben");
  const auto made = co_await CallFunction(client, ann, "create_group", R"({"name":"Talkers"})");
  const std::string guild = made["payload"].AsObject().GetText("guild_id");
  co_await client->JoinGroup(ben, guild);
  const auto hers = client->MakeSocket(), his = client->MakeSocket(), later = client->MakeSocket();
  co_await hers->Connect(ann);
  co_await his->Connect(ben);
  co_await his->Write(co_await his->JoinGroup(guild), Said("REQ_ENERGY"));
  const std::string channel = co_await hers->JoinGroup(guild);
  co_await hers->Write(channel, Said("HELP_ENERGY"));
  co_await client->ChangeGroupUsers(ann, guild, BackendClient::MemberDeed::Ban, {ben.userId});
  co_await hers->Write(channel, "other words");
  his->Close();

  const auto own = co_await CallFunction(client, ben, "create_group", R"({"name":"Bakers"})");
  std::vector<std::string> heard;
  later->MessageReceived.Add(later, [&](const BackendMessage& message) { heard.push_back(message.content); });
  co_await later->Connect(ben);
  co_await later->JoinGroup(own["payload"].AsObject().GetText("guild_id"));
  co_await Frames(3);
  REQUIRE(heard.size() == 2);
  CHECK(heard.back().contains("HELP_ENERGY"));
  hers->Close();
  later->Close();
}

Task<> BeRefused(Ptr<BackendClient> client, int expected) {
  int code = 0;
  try {
    co_await client->AuthenticateDevice("device-1");
  } catch (const BackendError& error) {
    code = error.code;
  }
  CHECK(code == expected);
}

Task<> FindNobody(Ptr<BackendClient> client) {
  bool unreachable = false;
  try {
    co_await client->AuthenticateDevice("device-1");
  } catch (const BackendError&) {
  } catch (const Error&) {
    unreachable = true;
  }
  CHECK(unreachable);
}

Task<> FoundWithoutRoom(Ptr<BackendClient> client) {
  const BackendSession session = co_await client->AuthenticateDevice("device-1");
  const std::string guild = R"({"name":"Bakers"})";
  bool isRefused = false;
  SetRoomForFiles(0);
  try {
    co_await CallFunction(client, session, "create_group", guild);
  } catch (const BackendError&) {
    isRefused = true;
  }
  SetRoomForFiles({});
  CHECK(isRefused);
  CHECK((co_await client->ListOwnGroups(session, 30)).empty());
  CHECK((co_await CallFunction(client, session, "create_group", guild)).GetInt("status_code") == 1);
  CHECK((co_await client->ListOwnGroups(session, 30)).size() == 1);
}

}  // namespace

TEST_CASE_FIXTURE(Player, "the backend keeps saves over a restart") {
  Play(SaveAndLoad(client, true));
  backend->Save();
  Begin();
  Play(SaveAndLoad(client, false));
}

TEST_CASE_FIXTURE(Player, "who signs in is told once that the players were lost, also after a kill") {
  Play(SaveAndLoad(client, true));
  backend->Save();
  for (const char* kind : {"", ".copy"}) WriteFile(file + kind, R"({"users":)");
  Begin();
  Begin();
  Play(BeRefused(client, BackendError::DataLoss));
  Play(SaveAndLoad(client, true));
}

TEST_CASE_FIXTURE(Player, "two programs serve the same players") {
  backend = New<LocalBackend>(file, "key", true);
  const auto other = New<LocalBackend>(file, "key", true);
  ServeHost("backend.localhost", *backend);
  Play(SaveAndLoad(client, true));
  ServeHost("backend.localhost", *other);
  Play(SaveAndLoad(client, false));
  other->SetBanned(other->Users().begin()->key, true);
  ServeHost("backend.localhost", *backend);
  Play(BeRefused(client, BackendError::PermissionDenied));

  other->SetBanned(other->Users().begin()->key, false);
  Play(FoundWithoutRoom(client));

  // They may belong to two users of the machine.
  const std::string lock = file + ".lock";
  const auto rights = std::filesystem::status(lock).permissions();
  CHECK((rights & std::filesystem::perms::others_read) != std::filesystem::perms::none);
  DeleteFile(lock);
  CreateFolder(lock);
  CHECK_THROWS_AS(New<LocalBackend>(file, "key", true), Error);
  DeleteFolder(lock);
}

TEST_CASE_FIXTURE(Player,
                  "whoever keeps the players to himself is named, and nobody waits for him for long") {
  backend = New<LocalBackend>(file, "key", true);
  ServeHost("backend.localhost", *backend);
  const double before = std::exchange(StoredObject::patience, 0.05);
  const Finally restore([&] { StoredObject::patience = before; });
  const int held = open((file + ".lock").c_str(), O_RDONLY | O_CLOEXEC);
  REQUIRE(flock(held, LOCK_EX) == 0);
  CHECK_THROWS_AS(New<LocalBackend>(file, "key", true), StoredObject::Busy);
  const auto job = SaveAndLoad(client, true).OwnedBy(client);
  Run(1);
  CHECK_FALSE(job->Running());
  const std::vector<std::string> errors = TakeErrors();
  REQUIRE(errors.size() == 2);
  CHECK(errors[0].contains(file + ".lock"));
  CHECK(errors[1] == "The backend answers 503 Service Unavailable");

  flock(held, LOCK_UN);
  Play(ChatWhileHeld(client, held));
  CHECK(TakeErrors().size() == 1);
  close(held);
  Play(SaveAndLoad(client, true));
  DeleteFile(file + ".lock");
}

TEST_CASE_FIXTURE(Player, "the players of two programs hear each other") {
  backend = New<LocalBackend>(file, "key", true);
  const auto other = New<LocalBackend>(file, "key", true);
  ServeHost("backend.localhost", *backend);
  ServeHost("other.localhost", *other);
  const auto job =
      MeetInGuild(client, New<BackendClient>("https", "other.localhost", 443, "key")).OwnedBy(client);
  Run(5);
  CHECK_FALSE(job->Running());
  DeleteFile(file + ".lock");
}

TEST_CASE_FIXTURE(Player, "whose clock is ahead keeps no gift and no pack from the others") {
  GuildResidents::Live(*backend);
  const JsonObject tom = backend->Users()["resident-1001"].AsObject(), ann{{"id", "ann"}},
                   group = backend->Groups()["guild-sunflowers"].AsObject();
  backend->Users().Set("ann", ann);
  GroupRules::Admit(*backend, group, ann, GroupRules::Joined);
  BackendOperations::Find("friends/add")(*backend, ann, {{"ids", JsonArray::Of("resident-1001")}});
  BackendOperations::Find("friends/add")(*backend, tom, {{"ids", JsonArray::Of("ann")}});
  const auto gives = [&] {
    return BackendFunctions::Find("send_gift")(*backend, tom, {{"user_id", "ann"}, {"gift_id", "0"}})
               .status == 0;
  };
  const auto requests = [&] {
    return std::ranges::count_if(ListOf(backend->Section("messages"), "guild-sunflowers"),
                                 [](const JsonValue& message) {
                                   return message.AsObject().GetText("content").contains("REQ_ENERGY");
                                 });
  };
  for (const int days : {0, 40, -39, 1, 1}) {
    clock.Move(TimeSpan::Days(days));
    GuildResidents::Live(*backend);
    CHECK(gives());
  }
  CHECK_FALSE(gives());
  CHECK(requests() == 4);  // none on the day that saw the other clock
}

TEST_CASE_FIXTURE(Player, "friends, gifts and links") { Play(MakeFriends(client)); }

TEST_CASE_FIXTURE(Player, "a guild and its ranks") {
  Play(RunGuild(client));
  CHECK(backend->Section("messages").IsEmpty());  // nobody could read them any more
}

TEST_CASE_FIXTURE(Player, "residents lead the guild of a player only while no player is in it") {
  const JsonObject ann = Arrives("ann"), ben = Arrives("ben"), bakers = Founds(ann, "Bakers");
  const JsonObject question{{"id", bakers.GetText("id")}};
  clock.Move(TimeSpan::Days(1));
  GuildResidents::Live(*backend);
  REQUIRE(GuildResidents::In(bakers).size() == 3);
  GroupRules::Join(*backend, bakers, ben);
  BackendOperations::Find("groups/leave")(*backend, ann, question);
  CHECK(GroupRules::RankIn(bakers, "ben") == GroupRules::Leader);
  BackendOperations::Find("groups/leave")(*backend, ben, question);
  GroupRules::Join(*backend, bakers, ann);
  CHECK(GroupRules::RankIn(bakers, "ann") == GroupRules::Leader);
  CHECK(std::ranges::count(GroupRules::MembersOf(bakers), JsonValue(GroupRules::Leader + 0),
                           &JsonObject::Member::value) == 1);
}

TEST_CASE_FIXTURE(Player, "residents also help each other") {
  const JsonObject bakers = Founds(Arrives("ann"), "Bakers");
  for (const TimeSpan pause : {TimeSpan::Days(1), TimeSpan::Days(1), TimeSpan::Minutes(5)}) {
    clock.Move(pause);
    GuildResidents::Live(*backend);
  }
  REQUIRE(GuildResidents::In(bakers).size() == 3);
  CHECK(SectionOf(bakers, "metadata").GetInt("guild_score", 0) >= 2);  // one asks, the others help
}

TEST_CASE_FIXTURE(Player, "residents speak the game's language, also in a guild that was stored in English") {
  GuildResidents::Live(*backend);
  const JsonObject group = backend->Groups()["guild-sunflowers"].AsObject();
  CHECK(group.GetText("description") == "Everybody is welcome. We help every day!");
  const Finally back([] { Terms::SetLanguage("English"); });
  Terms::SetLanguage("German");
  CHECK(GuildResidents::Told(group, "description") == "Alle sind willkommen. Wir helfen jeden Tag!");
  CHECK(GuildResidents::Told(group, "name") == "Sonnenblumen");
  GroupRules::Join(*backend, group, Arrives("ann"));
  clock.Move(TimeSpan::Seconds(5));
  GuildResidents::Live(*backend);
  CHECK(backend->Section("messages")["guild-sunflowers"].ToJson().contains("Willkommen!"));
  group.Set("description", "We bake");
  CHECK(GuildResidents::Told(group, "description") == "We bake");
}

TEST_CASE_FIXTURE(Player, "each founder gets members, also when his guild has refused them at first") {
  const JsonObject first = Founds(Arrives("ann"), "Bakers"), second = Founds(Arrives("ben"), "Smiths");
  SectionOf(second, "metadata").Set("min_level", 99);
  for (int day = 0; day < 2; ++day) {
    clock.Move(TimeSpan::Days(1));
    GuildResidents::Live(*backend);
  }
  CHECK(GuildResidents::In(first).size() == 3);
  CHECK(GuildResidents::In(second).empty());
  SectionOf(second, "metadata").Set("min_level", 1);
  GuildResidents::Live(*backend);
  CHECK(GuildResidents::In(second).size() == 3);
}

TEST_CASE_FIXTURE(Player, "a founder gets members also when everybody in town has a guild") {
  for (int i = 0; i < 12; ++i) {
    const JsonObject founder = Arrives(Format("founder-{}", i));
    const JsonObject guild = Founds(founder, Format("Guild {}", i));
    for (int day = 0; day < 2; ++day) {
      clock.Move(TimeSpan::Days(1));
      GuildResidents::Live(*backend);
    }
    CHECK(!GuildResidents::In(guild).empty());
    if (i > 3) GroupRules::Leave(*backend, guild, founder);
  }
}

TEST_CASE_FIXTURE(Player, "a leader keeps no notices of those who have ceased to ask") {
  const JsonObject ann = Arrives("ann"), ben = Arrives("ben"), cleo = Arrives("cleo");
  const JsonObject guild = Founds(ann, "Bakers");
  guild.Set("open", false);
  for (const JsonObject& user : {ben, cleo}) GroupRules::Join(*backend, guild, user);
  GroupRules::Leave(*backend, guild, ben);
  BackendFunctions::Find("group_notifications")(*backend, ann, {});
  const JsonArray inbox = ListOf(backend->Section("notifications"), "ann");
  REQUIRE(inbox.Size() == 1);
  CHECK(inbox[0].AsObject().GetText("senderId") == "cleo");
}

TEST_CASE_FIXTURE(Player, "the members of a guild talk") { Play(Talk(client)); }

TEST_CASE_FIXTURE(Player, "the energy that a banned member was given waits for him in his next guild") {
  Play(HearOfHelpElsewhere(client));
}

TEST_CASE_FIXTURE(Player, "refusals and silence are told apart") {
  Play(BeRefused(client, 0));
  const std::string id = backend->Users().begin()->key;
  backend->SetBanned(id, true);
  Play(BeRefused(client, BackendError::PermissionDenied));
  Play(BeRefused(New<BackendClient>("https", "backend.localhost", 443, "other"),
                 BackendError::Unauthenticated));
  SetNetworkReachable(false);
  Play(FindNobody(client));
  SetNetworkReachable(true);
}

TEST_CASE_FIXTURE(World, "the merge game's API answers enciphered") {
  const std::string key = "0123456789abcdef";
  const auto cities = New<CityRegister>(New<LocalCity>(InFolder(Folders().data, "city.json")));
  const auto api = New<LocalMergeApi>(key, cities);
  ServeHost("merge.localhost", *api);
  const auto ask = [&](std::string path, std::string body) {
    const auto request = New<HttpRequest>("https://merge.localhost/" + path, HttpMethod::Post);
    request->body = body;
    request->Send();
    Frame();
    Frame();
    return request;
  };
  const std::string question = ToBase64(EncryptAes128(R"({"country_code":"US"})", key, key));
  const auto version =
      JsonObject::Parse(DecryptAes128(FromBase64(ask("version", question)->Answer().body), key, key));
  CHECK(version.GetText("status") == "ok");
  CHECK(version["optionData"].AsObject().GetText("VersionAosMin") == "0");
  CHECK(ask("version", "plain")->Answer().status == 400);
  CHECK(ask("elsewhere", question)->Answer().status == 404);

  // The tables follow the player's calendar, and their version follows them.
  const GivenContent event("tables/event.json",
                           R"({"Fair":{"1":{"Name":"day 1 of 2","Days":["day 0","day 2","day -28"]}}})");
  cities->Current().Player().Set(
      "creationTime",
      static_cast<std::int64_t>(DateTime(2024, 2, 28, 23, 0, 0, DateKind::Utc).ToUnixSeconds()));
  const auto later =
      JsonObject::Parse(DecryptAes128(FromBase64(ask("version", question)->Answer().body), key, key));
  CHECK(later.GetInt("specVersion") != version.GetInt("specVersion"));
  CHECK(JsonObject::Parse(ask("android/config/1.txt", "")->Answer().body)["Fair"].ToJson() ==
        R"({"1":{"Name":"day 1 of 2","Days":[20240228,20240301,20240131]}})");
}

}  // namespace Vestra
