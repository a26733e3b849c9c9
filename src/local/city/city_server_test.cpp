/*
 * Tests the city's server through real HTTP requests, signed and masked as the game's are. The
 * fixture Player owns a city file, a city and a server; Post sends, Read checks the signature of
 * what returns, and Ask joins the two with frames between them. Initialize must come before other
 * requests and stores the session that Data writes into each of them. It uses index 2, so the
 * tests go on with 3. Calling Begin again plays a restart on the same file.
 */
#include "local/city/city_server.h"

#include <algorithm>

#include "city/net/request_method.h"
#include "core/constants/settings.h"
#include "local/city/unanswered_methods.h"
#include "platform/content/delivery.h"
#include "platform/data/encoding.h"
#include "platform/files/cipher.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"
#include "platform/net/http_request.h"

namespace Vestra {

using namespace platform;

namespace {

// Speaks to the server as the game does.
struct Player : World {
  // The member file has its initial value before this body runs, though it is declared further
  // down, so Begin can use it.
  Player() { Begin(); }
  // Saving writes the file, so deleting it comes last. Every Player uses the same name, and a file
  // left behind would become the next test's city.
  ~Player() {
    city->Save();
    server = nullptr;
    city = nullptr;
    DeleteFile(file);
  }

  // Replaces both objects without saving first. The new server knows no session, so Initialize has
  // to follow before other requests.
  void Begin() {
    city = New<LocalCity>(file);
    server = New<LocalCityServer>(city, InFolder(Folders().data, "shipped"));
    ServeHost("city.localhost", *server);
  }

  // Only sends: the caller must let frames pass before it looks at the answer. A signature given
  // here replaces the right one, for forged requests.
  Ptr<HttpRequest> Post(const std::string& payload, std::string signature = {}) {
    const Settings& settings = Settings::Get();
    if (signature.empty()) signature = ToHex(Md5(settings.ProductionAppKey + payload));
    const auto request = New<HttpRequest>(settings.CityHostUrl + "game.php?server=-1", HttpMethod::Post);
    request->body =
        Masked(R"({"sig":")" + signature + R"(","payload":)" + payload + "}", settings.requestMask);
    request->Send();
    return request;
  }

  // The payload of a signed answer; empty when the signature is wrong.
  std::string Read(const HttpRequest& request) {
    const std::string text = Masked(request.Answer().body, Settings::Get().requestMask);
    // Eight characters, 32 of signature and 12 more come before the payload, which makes 52; the
    // closing brace makes 53. A text of 60 characters thus holds a payload of 7.
    if (text.size() < 53) return {};
    const std::string payload = text.substr(52, text.size() - 53);
    return text.substr(8, 32) == ToHex(Md5(Settings::Get().ProductionAppKey + payload)) ? payload : "";
  }

  // Two frames must be enough for an answer, which holds because no test here turns on
  // answersOnceSaved.
  JsonObject Ask(const std::string& payload) {
    const auto request = Post(payload);
    Frame();
    Frame();
    REQUIRE(request->IsDone());
    return JsonObject::Parse(Read(*request));
  }

  JsonObject Initialize() {
    const auto profile =
        Ask(R"({"action":"execute","data":{"method":"Initialize","msgidx":2}})")["response"].AsObject();
    session = profile.GetText("sid");
    return profile;
  }

  // What is passed as more stands between two members and must bring its own trailing comma. The
  // method goes through ToJson because names such as Entity\SaveEntity hold a backslash that JSON
  // needs escaped.
  std::string Data(std::string_view method, int index, std::string_view more = "") {
    return Format(R"({{"method":{},{}"msgidx":{},"sid":"{}","game_id":1}})", JsonValue(method).ToJson(), more,
                  index, session);
  }
  JsonObject Execute(std::string_view method, int index, std::string_view more = "") {
    return Ask(R"({"action":"execute","data":)" + Data(method, index, more) + "}");
  }

  const std::string file = InFolder(Folders().data, "city.json");
  Ptr<LocalCity> city;
  Ptr<LocalCityServer> server;
  std::string session;
};

// Gives 0 for a refusal without a code, so a test that expects such a one looks for "exception"
// instead.
int RefusalOf(const JsonObject& answer) { return answer["exception"].AsObject().GetInt("code", 0); }

}  // namespace

TEST_CASE_FIXTURE(Player, "a session opens with the whole city") {
  const std::string published = HashedName("configs.db", Settings::Get().contentNameSalt);
  const std::string folder = InFolder(Folders().data, "shipped/ConfigCache");
  // The file is stored under its hashed name but listed under its plain one, as AnswerContent
  // expects.
  WriteFile(InFolder(folder, published), "tables");
  WriteFile(InFolder(folder, "items.json"), R"([{"name":"configs.db","hash":"","size":6}])");
  const JsonObject profile = Initialize();
  CHECK(session.size() >= 8);
  CHECK(profile["player"].AsObject().GetText("merge_udid").size() == 36);
  CHECK(profile["showAd"].AsObject().Size() == 10);

  const auto configs = profile["outerSite"].AsObject()["configsData"].AsObject();
  CHECK(configs["items"].AsArray()[0].AsObject().GetText("name") == "configs.db");
  const std::string root = configs["rootUrls"].AsArray()[0].AsText();
  // The list lies in the same folder, yet its name is no item's hash, so asking for it must end in
  // a 404.
  const auto file = New<HttpRequest>(root + published), other = New<HttpRequest>(root + "items.json");
  file->Send();
  other->Send();
  Frame();
  Frame();
  CHECK(file->Answer().body == "tables");
  CHECK(other->Answer().status == 404);
  // The folder belongs to no Player and would otherwise still be there for the tests that follow.
  DeleteFolder(InFolder(Folders().data, "shipped"));
}

TEST_CASE_FIXTURE(Player, "a new player keeps his name, however soon the program ends") {
  const std::string name = city->Player().GetNonEmptyString("merge_udid");
  // Nothing calls Save before this restart, so the name must have reached the file when the city
  // was made.
  Begin();
  CHECK(city->Player().GetText("merge_udid") == name);
}

TEST_CASE_FIXTURE(Player, "what the player did is there after a restart") {
  Initialize();
  Execute("Merge", 3, R"("type":"money","count":-150,)");
  Execute("SetClientVar", 4, R"("name":"seen","value":[1,2],)");
  Execute("Entity\\SaveEntity", 5,
          R"("sceneId":9000,"entityId":1001,"x":1,"y":2,"dir":"sw","stored":false,"location":"def",)");
  Run(3);  // it saves by itself
  city->Save();
  Begin();
  const JsonObject profile = Initialize();
  // A new city has 2000 money, and 2000 - 150 = 1850.
  CHECK(profile["player"].AsObject().GetInt("money") == 1850);
  CHECK(profile["clientVars"].AsObject()["seen"].ToJson() == "[1,2]");
  const JsonArray entities = profile["entities"].AsArray();
  // The saved entity is looked for in the last place, so this also expects new entities to be
  // appended.
  CHECK(entities[entities.Size() - 1].AsObject().GetInt("sceneId") == 9000);
}

TEST_CASE_FIXTURE(Player, "a batch is answered member by member") {
  Initialize();
  // Members take 3 and 4, the batch itself 5, so the single Ping below must come with 6.
  const std::string batch = R"({"action":"executeBatch","data":{"batchlist":[)" + Data("Ping", 3) + "," +
                            Data("Statistics\\LogEvent", 4) + R"(],"msgidx":5,"sid":")" + session + R"("}})";
  const JsonArray answers = Ask(batch)["response"].AsObject()["batchResponse"].AsArray();
  REQUIRE(answers.Size() == 2);
  CHECK(answers[0].AsObject().GetBool("success", false));
  // An empty answer keeps its place in the list, so that answers still match their requests by
  // position.
  CHECK(answers[1].AsObject().IsEmpty());
  CHECK(Execute("Ping", 6).Contains("response"));
}

TEST_CASE_FIXTURE(Player, "what is not in order is refused") {
  // No session is open yet, so the session is refused before the index is compared.
  CHECK(RefusalOf(Execute("Ping", 3)) == 1);
  Initialize();
  CHECK(RefusalOf(Execute("Ping", 4)) == 4);
  std::string members = Data("Ping", 3);
  // Ten members, 3 to 12, are one more than allowed. The batch's own index, 2 + 10 + 1 = 13, is
  // right, so its size is the only reason to refuse it.
  for (int i = 4; i < 13; ++i) members += "," + Data("Ping", i);
  CHECK(Ask(R"({"action":"executeBatch","data":{"batchlist":[)" + members + R"(],"msgidx":13,"sid":")" +
            session + R"("}})")
            .Contains("exception"));
  // With 32 characters the forged signature fits the layout, so it is the comparison that refuses
  // it.
  const auto forged = Post(R"({"action":"execute","data":{}})", std::string(32, 'a'));
  Frame();
  Frame();
  CHECK(RefusalOf(JsonObject::Parse(Read(*forged))) == 2);
  CHECK(Execute("Log", 0).Contains("response"));   // beside the queue, without an index
  CHECK(Execute("Ping", 3).Contains("response"));  // nothing of the above has counted
}

TEST_CASE_FIXTURE(Player, "a request that comes again is not applied again") {
  Initialize();
  Execute("Merge", 3, R"("type":"cash","count":5,)");
  // A Log in between must not displace the remembered question, or the repeated Merge would be
  // refused for its index.
  Execute("Log", 0);
  CHECK(Execute("Merge", 3, R"("type":"cash","count":5,)").Contains("response"));
  // 50 at the start plus 5 once; applied twice it would be 60.
  CHECK(city->Player().GetInt("cash") == 55);
  const std::string before = session;
  Initialize();
  CHECK(session != before);
}

TEST_CASE_FIXTURE(Player, "a damaged city comes back from its copy; without one the player is told, once") {
  Initialize();
  Execute("Merge", 3, R"("type":"cash","count":5,)");
  const auto cutInHalf = [](const std::string& path) {
    const std::string text = ReadFile(path);
    WriteFile(path, text.substr(0, text.size() / 2));
  };
  // Four ways to lose the file while its copy stays whole. Each round saves first, so that every
  // damage meets a complete city.
  void (*const damages[])(const std::string&) = {cutInHalf,
                                                 [](const std::string& path) { WriteFile(path, ""); },
                                                 [](const std::string& path) { DeleteFile(path); },
                                                 [](const std::string& path) {  // of another server
                                                   WriteFile(path, R"({"users":{}})");
                                                 }};
  for (const auto damage : damages) {
    city->Save();
    damage(file);
    Begin();
    CHECK_FALSE(Initialize().Contains("cityWasLost"));
    CHECK(city->Player().GetInt("cash") == 55);
  }
  // The files set aside are numbered in order: the first holds the half that cutInHalf left, the
  // second the emptied file.
  CHECK(ReadFile(file + ".broken").starts_with("{"));
  CHECK(ReadFile(file + ".broken2").empty());

  city->Save();
  cutInHalf(file);
  cutInHalf(file + ".copy");
  Begin();
  // The second restart comes before any session, so the news must survive until a player has been
  // told.
  Begin();
  CHECK(Initialize().Contains("cityWasLost"));
  CHECK_FALSE(Initialize().Contains("cityWasLost"));
}

TEST_CASE_FIXTURE(Player, "a date to try out holds for its session alone") {
  const auto tried =
      Ask(R"({"action":"execute","data":{"method":"Initialize","msgidx":2,"test_date":2000000000}})");
  // The clock runs on while the server works.
  CHECK(std::abs(tried["response"].AsObject().GetLong("serverTime", 0) - 2'000'000'000) < 60);
  // This Initialize names no date, so the clock must be back at the present time.
  CHECK(std::abs(Initialize().GetLong("serverTime", 0) - std::int64_t(DateTime::UtcNow().ToUnixSeconds())) <
        60);
}

// A method passes when it has an answer or is listed as needing none. The name is printed on
// failure, since one check covers them all.
template <class... Families>
void CheckAllAreKnown() {
  const auto check = [](const Ostrel::RequestMethod& method) {
    const std::string& name = method.ServerMethodName();
    CHECK_MESSAGE((CityAnswers::Find(name) || NeedsNoAnswer(name)), name);
  };
  (std::ranges::for_each(ValuesOf<Families>(), check), ...);
}

TEST_CASE_FIXTURE(Player, "the server knows every method of the game, and no other") {
  using namespace Ostrel;
  // The families are listed by hand: one that is missing here goes unchecked.
  CheckAllAreKnown<NetworkRequetsSimple, NetworkRequestLocation, NetworkRequestBuilding, NetworkRequestEntity,
                   NetworkRequestCraft, NetworkRequestEvent, NetworkRequestAssistance, NetworkRequestFriend,
                   NetworkRequestRequest, NetworkRequestPayment, NetworkRequestBank, NetworkRequestBingo,
                   NetworkRequestStatistics, NetworkRequestPromotion, NetworkRequestSeaJourneys,
                   NetworkRequestRegularQuest, NetworkRequestExpedition, NetworkRequestSkins,
                   NetworkRequestQuest, NetworkRequestFortuneWheel, NetworkRequestEncouragement,
                   NetworkRequestPrivacy, NetworkRequestChests, NetworkRequestNews, NetworkRequestStickerbook,
                   NetworkRequestLeaderboards, NetworkRequestScratchCards>();
  Initialize();
  // An unknown method is no refusal. The game gets an empty response, and only the log tells of
  // it.
  CHECK(Execute("Unheard", 3)["response"] == JsonValue(JsonObject()));
  CHECK(TakeErrors() == std::vector<std::string>{"The city's server does not know the method Unheard"});
}

TEST_CASE_FIXTURE(Player, "the server misbehaves as it is told") {
  using Mishap = LocalCityServer::Mishap;
  Initialize();
  // The same text serves for all mishaps. It is applied once, and later ones get the remembered
  // answer, so index 3 stays acceptable throughout.
  const std::string ping = R"({"action":"execute","data":)" + Data("Ping", 3) + "}";
  const auto ask = [&](Mishap mishap, float seconds = 0, int code = 0) {
    // Planned before the request is sent, because the server takes the next mishap when the
    // request arrives.
    server->Plan(mishap, seconds, code);
    auto request = Post(ping);
    Frame();
    Frame();
    return request;
  };
  const auto late = ask(Mishap::Late, 7);
  CHECK_FALSE(late->IsDone());
  Run(7.1f);
  CHECK_FALSE(Read(*late).empty());
  CHECK(Read(*ask(Mishap::WrongSignature)).empty());
  // The page has 63 characters, enough to pass the length test in Read, so it fails by its
  // signature.
  CHECK(Read(*ask(Mishap::Stranger)).empty());
  CHECK(ask(Mishap::Fault)->Answer().status == 500);
  CHECK_FALSE(Read(*ask(Mishap::Twice)).empty());
  // The server never refuses with 5 by itself, so this code can only come from the plan.
  CHECK(RefusalOf(JsonObject::Parse(Read(*ask(Mishap::Refusal, 0, 5)))) == 5);
  const auto never = ask(Mishap::Never);
  Run(60);
  CHECK_FALSE(never->IsDone());
}

}  // namespace Vestra
