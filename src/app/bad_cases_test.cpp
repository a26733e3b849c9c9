/*
 * Plays the game through starts and saves that go wrong: refusals by the server, a lost network,
 * bad downloads, a full or read-only disk. A case sets its cause through the fixture, starts the
 * game and checks the words that the player sees. Then it either mends the cause and checks that
 * the game goes on with its progress, or checks where the game sends the player for help. Network
 * and disk faults are set by free functions, not in the game object, so the fixture has to take
 * them back.
 */
#include <algorithm>
#include <cerrno>
#include <filesystem>

#include "app/start_controller.h"
#include "app/testing.h"
#include "backend/session/nakama_session_api.h"
#include "city/feature_windows/system/system_screens.h"
#include "city/net/net_response.h"
#include "core/constants/environment.h"
#include "core/constants/merge_game.h"
#include "core/constants/testing.h"
#include "platform/content/delivery.h"
#include "platform/files/files.h"
#include "platform/files/key_value_file.h"
#include "platform/net/reachability.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/quest_local.h"

using namespace platform;
using namespace Vestra;
namespace NetEnums = Ostrel::NetEnums;

namespace {

struct UnluckyGame : StartedGame {
  const PublishedGame published;
  ~UnluckyGame() {
    // This body runs before the members and the base class are destroyed, so they end with network
    // and disk working again.
    Mend();
    TakeErrors();  // each case logs its own
  }

  // Mend() doesn't take a planned refusal back: the cases that load again rely on the first try
  // having used it up.
  void Refuse(int code, JsonObject data = {}) {
    servers->cityServer->Plan(LocalCityServer::Mishap::Refusal, 0, code, std::move(data));
  }

  // From now on the server names another archive than the one that ships with the game, and sends `sent`.
  void PublishArchive(const std::string& named, const std::string& sent) {
    const std::string site = InFolder(Folders().home, "site");
    // Copied only before the first publisher exists; a second copy onto the same files would
    // throw.
    if (!publisher)
      std::filesystem::copy(Folders().streaming, site, std::filesystem::copy_options::recursive);
    const std::string list = site + "/ConfigCache/items.json";
    const JsonArray items = JsonArray::Parse(ReadFile(list));
    for (const JsonValue& item : items) {
      // The list carries the hash of `named` while the file holds `sent`. Where the two differ,
      // the game receives bytes that don't match the list.
      if (item.AsObject().GetText("name") == "configs.db") item.AsObject().Set("hash", ContentHash(named));
    }
    WriteFile(list, items.ToJson());
    WriteFile(site + ArchivePath(), sent);
    publisher = New<LocalCityServer>(servers->city, site);
    ServeHost("city.localhost", *publisher);
  }
  // The name depends on "configs.db" and the salt, not on the content, so the shipped archive and
  // a changed one have the same path.
  static std::string ArchivePath() {
    return "/ConfigCache/" + HashedName("configs.db", Settings::Get().contentNameSalt);
  }
  // The extra bytes change the hash, so the game must fetch it, yet it has to be able to start
  // with it: Mend() publishes this one.
  static std::string NewerArchive() { return ReadFile(Folders().streaming + ArchivePath()) + "newer"; }

  // Whatever was wrong outside the game.
  void Mend() {
    SetNetworkReachable(true);
    SetRoomForFiles({});
    SetFaultOfDisk(0);
    // Only a case that has published something needs this. Name and content agree again, so the
    // next download fits its hash.
    if (publisher) PublishArchive(NewerArchive(), NewerArchive());
  }

  bool HasOpened(std::string_view address) const {
    return std::ranges::any_of(services->script->TakeJournal(), [&](const std::string& call) {
      return call.starts_with("device.open") && call.contains(address);
    });
  }

  // As the next run of the program would find it.
  static std::size_t QuestsOnDisk() {
    // Read from the file and not from the running game, whose memory may be ahead of the disk when
    // a save has failed.
    const KeyValueFile file(InFolder(Folders().data, Defines::OBSCURED_SAVE_FILE));
    return UserProfileSaveController::Load(file.GetText("UserData"))->Quest->Completed.Size();
  }
  static void CompleteQuestAndSave(int quest) {
    TheSave().Quest->Completed.Add(quest);
    UserProfileSaveController::Instance->Save(true);
  }

  // Lets the sign-in succeed and cuts the network right after it, so that the start fails at a
  // later step than in the plain case without network.
  static Task<> CutOffOnceSignedIn() {
    const auto isSignedIn = [] {
      // The start has yet to create the session, so Instance may still be null in the first
      // frames.
      return NakamaSessionApi::Instance && NakamaSessionApi::Instance->IsAuthenticated();
    };
    co_await Until(isSignedIn);
    SetNetworkReachable(false);
  }

  // Null until PublishArchive() is called; each further call puts a new server in its place.
  Ptr<LocalCityServer> publisher;
};

}  // namespace

TEST_CASE("bad cases: a start that fails says why, and succeeds when the cause has gone") {
  // Each row has a cause, a part of the words shown and the button that tries again. The parts are
  // cut short to hold over some seconds or across time zones: 1'900'000'000 is 17 March 2030, and
  // "03/1" fits the days around it too.
  const struct {
    std::string_view name;
    void (*cause)(UnluckyGame&);
    std::string_view told, button;
  } cases[] = {
      {"no network", [](UnluckyGame&) { SetNetworkReachable(false); }, "No connection", "Load again"},
      {"a refusal", [](UnluckyGame& game) { game.Refuse(99); }, "Under repair", "Load again"},
      {"another device", [](UnluckyGame& game) { game.Refuse(NetEnums::ERROR_SESSION); }, "Playing elsewhere",
       "Load again"},
      {"technical works",
       [](UnluckyGame& game) {
         // 1600 - 1000 leaves 600 seconds, ten minutes. A moment later the countdown shows
         // 00:09:59 or a little less, which "00:09:5" matches for ten seconds.
         game.Refuse(NetEnums::ERROR_TECH_WORK, {{"serverTime", 1000}, {"date", 1600}});
       },
       "00:09:5", "Load again"},
      {"a ban", [](UnluckyGame& game) { game.Refuse(NetEnums::ERROR_BANNED, {{"date", 1'900'000'000}}); },
       "closed until 03/1", "Load again"},
      {"no network when the save is to come",
       [](UnluckyGame& game) { game.CutOffOnceSignedIn().OwnedBy(Program()); }, "Oops!", "Load again"},
      {"half a download",
       [](UnluckyGame& game) {
         const std::string archive = game.NewerArchive();
         // Half of the bytes under the hash of the whole. In the next row the hash fits, but the
         // content is no archive.
         game.PublishArchive(archive, archive.substr(0, archive.size() / 2));
       },
       "Something is missing", "Load again"},
      {"a broken archive", [](UnluckyGame& game) { game.PublishArchive("no archive", "no archive"); },
       "Something is missing", "Load again"},
      {"a full disk", [](UnluckyGame&) { SetRoomForFiles(0); }, "Your device is full", "Try again"},
      {"a disk that is read-only", [](UnluckyGame&) { SetFaultOfDisk(EROFS); }, "can't be saved",
       "Try again"},
      {"no room for the cache", [](UnluckyGame&) { SetRoomForFiles(8000); }, "Your device is full",
       "Try again"},
  };
  for (const auto& [name, cause, told, button] : cases) {
    CAPTURE(name);
    // A new game for each row; its destructor mends the fault before the next one begins.
    UnluckyGame game;
    cause(game);
    game.Start();
    REQUIRE(game.Sees(told));
    game.Run(20);  // it waits for the player
    CHECK_FALSE(Scenes::IsLoaded(StartController::MAIN_SCENE));
    // One screen and no more: a fault must not pile up several messages.
    CHECK(Scenes::FindAll<Ostrel::SystemScreen>().size() == 1);

    game.Mend();
    // Drops what the failed start has logged, so that the last check sees only the errors of the
    // second one.
    game.TakeErrors();
    game.Taps(button);
    REQUIRE(game.Arrives());
    game.Run(1);
    CHECK_FALSE(game.FindText(button));
    CHECK(game.TakeErrors().empty());
  }
}

TEST_CASE_FIXTURE(UnluckyGame, "bad cases: after technical works the game comes back by itself") {
  // 1005 - 1000 makes a countdown of five seconds. No tap follows, so the game has to load again
  // on its own.
  Refuse(NetEnums::ERROR_TECH_WORK, {{"serverTime", 1000}, {"date", 1005}});
  Start();
  REQUIRE(Sees("Back in"));
  CHECK(Arrives());
}

TEST_CASE_FIXTURE(UnluckyGame, "bad cases: what the game cannot mend leads to the store or to the support") {
  SUBCASE("the city's server wants a newer version") {
    Refuse(NetEnums::ERROR_WRONG_VERSION, {{"androidUpdateUrl", "https://store.example/town"}});
    Start();
    REQUIRE(Sees("get the new version"));
    Taps("Update");
    CHECK(HasOpened("https://store.example/town"));
  }
  SUBCASE("a newer version has written the save") {
    const std::string save =
        JsonObject{{"UDID", servers->city->Player()["merge_udid"]}, {"DataVersion", 26}}.ToJson();
    // Put on disk before the start, under the player's own merge id, so that the game meets it
    // while loading.
    UserProfileSaveController::Save(save, true);
    Start();
    REQUIRE(Sees("There is a new version"));
    // There is no way past this message, unlike the one about a full disk.
    CHECK_FALSE(FindText("Later"));
    Taps("Update");
    CHECK(HasOpened(GameStoreUtils::StoreUrl()));
    // A pause normally saves. Here it must leave the newer save as it was, to the letter.
    Application::Pause(true);
    CHECK(SaveFile(Defines::OBSCURED_SAVE_FILE).GetText("UserData") == save);
  }
  SUBCASE("the city is closed") {
    // No date this time, so the message can't name a day as it does in the table above.
    Refuse(NetEnums::ERROR_BANNED);
    Start();
    REQUIRE(Sees("Your town is closed"));
    Taps("Write to us");
    CHECK(HasOpened("https://"));
  }
  SUBCASE("the merge game's account is closed") {
    Start();
    REQUIRE(Arrives());
    // The account's id is known only after a start that went well, so the ban comes then and the
    // scene is loaded a second time.
    servers->backend->SetBanned(NakamaSessionApi::Instance->Account->id, true);
    StartController::Instance->LoadMainScene();
    REQUIRE(Sees("This account is closed"));
    Taps("Write to us");
    CHECK(HasOpened("https://"));
  }
  // doctest runs the whole case anew for each SUBCASE, so this end follows every one of them:
  // waiting longer must not let the player in.
  Run(3);
  CHECK_FALSE(Scenes::IsLoaded(SceneName::GameScene));
}

TEST_CASE_FIXTURE(UnluckyGame, "bad cases: a disk that fills up during the game costs no progress") {
  Start();
  REQUIRE(Arrives());
  CompleteQuestAndSave(1000);
  SetRoomForFiles(0);
  // Now memory holds two quests and the disk one.
  CompleteQuestAndSave(1010);
  REQUIRE(Sees("could not be saved"));
  Taps("Try again");
  CHECK(FindText("still not enough room"));
  // The failed tries have left the earlier save whole.
  CHECK(QuestsOnDisk() == 1);

  SUBCASE("the player makes room") {
    Mend();
    Taps("Try again");
  }
  SUBCASE("he plays on and is left in peace") {
    Taps("Later");
    // This save fails too, but after "Later" it must not bring the message back.
    UserProfileSaveController::Instance->Save(true);
    Run(40);
    CHECK_FALSE(FindText("Your device is full"));
    Mend();
    Run(40);
    // There was room in between, so this shortage counts as a new one and is told again.
    SetRoomForFiles(0);  // once more
    UserProfileSaveController::Instance->Save(true);
    REQUIRE(Sees("could not be saved"));
    Mend();
    Taps("Try again");
  }
  SUBCASE("he makes room and leaves") {
    Mend();
    // Leaving the game saves without a tap, though the message is still open.
    Application::Pause(true);
    CHECK(QuestsOnDisk() == 2);
    Application::Pause(false);
    Taps("Later");
  }
  SUBCASE("the game begins anew") {
    StartController::Instance->LoadMainScene();
    // The first tap comes too early and must lead to the same words again; the second one finds
    // room.
    for (const bool hasRoom : {false, true}) {
      REQUIRE(Sees("needs a little room"));
      if (hasRoom) Mend();
      Taps("Try again");
      Frame();
    }
    REQUIRE(Arrives());
  }
  Run(1);
  CHECK_FALSE(FindText("Your device is full"));
  CHECK(QuestsOnDisk() == 2);
  // Holds after the reload as well, where the save in memory has been through a new start.
  CHECK(TheSave().Quest->Completed.Size() == 2);
}

TEST_CASE_FIXTURE(UnluckyGame, "bad cases: a disk that becomes read-only during the game costs no progress") {
  Start();
  REQUIRE(Arrives());
  // Lasts until Mend(), so the first "Try again" has to fail too.
  SetFaultOfDisk(EROFS);
  CompleteQuestAndSave(1000);
  REQUIRE(Sees("Your game can't be saved"));
  CHECK(FindText("can't write its files any more"));
  Taps("Try again");
  CHECK(FindText("It still can't be saved"));
  Mend();
  Taps("Try again");
  Run(1);
  CHECK_FALSE(FindText("Your game can't be saved"));
  CHECK(QuestsOnDisk() == 1);
}
