/*
 * Tests which city a device or an account leads to, across restarts of the program. The fixture
 * keeps a CityRegister over files in an empty folder; Enter chooses the current city, and Ask puts
 * questions to that one. So a test must enter a device before it asks on its behalf.
 */
#include "local/city/city_register.h"

#include "platform/device/services.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"

namespace Vestra {

using namespace platform;

namespace {

struct SeveralPlayers : World {
  SeveralPlayers() {
    StartWithEmptyFolders();
    Restart();
  }
  ~SeveralPlayers() { cities->Save(); }

  // Saves the cities and reads them again from the same folder, as the next run would. What a test
  // finds afterwards has come through the files.
  void Restart() {
    if (cities) cities->Save();
    cities = New<CityRegister>(New<LocalCity>(InFolder(Folders().data, "servers/city.json")));
  }
  int PlayerOf(std::string_view device) { return cities->Enter(device).Player().GetNonNullInt("player_id"); }
  JsonObject Ask(std::string_view method, std::string_view account, const JsonObject& question = {}) {
    question.Set("method", method);
    question.Set("networkId", 0);
    question.Set("socialId", account);
    return AnswerInCity(cities->Current(), question);
  }

  Ptr<CityRegister> cities;
};

}  // namespace

TEST_CASE_FIXTURE(SeveralPlayers, "each id has a city of its own, whatever is typed") {
  const std::string first = cities->Enter("ann").Player().GetText("merge_udid");
  LocalCity& second = cities->Enter("../../ben");
  CHECK(second.Player().GetText("merge_udid") != first);
  second.Player().Set("money", 7);
  Restart();
  // The typed id does not become part of a path: the second city's file is named by its number, 2.
  CHECK(FilesIn(InFolder(Folders().data, "servers")) ==
        std::vector<std::string>{"city.json", "city.json.copy", "city_2.json", "city_2.json.copy"});
  CHECK(PlayerOf("cleo") == 3);
  CHECK(PlayerOf("../../ben") == 2);
  CHECK(cities->Current().Player().GetInt("money") == 7);
  CHECK(cities->Enter("ann").Player().GetText("merge_udid") == first);
}

TEST_CASE_FIXTURE(SeveralPlayers, "a machine that has lost its id keeps its city") {
  for (int start = 0; start < 2; ++start) {
    // LastingNameOf files this machine under "own" whatever its id is, so the second start must
    // find player 1 again.
    CHECK(PlayerOf(New<Services>()->device->uniqueId) == 1);
    Frame();
    Restart();
  }
}

TEST_CASE_FIXTURE(SeveralPlayers,
                  "a city that was founded under a dead clock counts from the first true day") {
  const auto founded = [&](DateTime now) {
    clock.Set(now);
    // Restart may found a city dated by ServerSeconds, and a clock left from the last city would
    // give the wrong date.
    SetServerClock({});  // as a new run of the program
    Restart();
    return cities->Enter("ann").Player().GetLong("creationTime", 0);
  };
  // The register goes before the folders are emptied; otherwise Restart would save the old city
  // into them.
  cities = {};
  StartWithEmptyFolders();
  const DateTime dead(2000, 1, 1, 0, 0, 0, DateKind::Utc), today(2027, 5, 1, 0, 0, 0, DateKind::Utc);
  CHECK(founded(dead) == dead.ToUnixSeconds());
  // Enter mends a foundation that lies before the first true time. Thirty days later the date is
  // already a true one and must stay.
  CHECK(founded(today) == today.ToUnixSeconds());
  CHECK(founded(today.AddDays(30)) == today.ToUnixSeconds());
}

TEST_CASE_FIXTURE(SeveralPlayers, "an account leads to one city") {
  cities->Enter("phone").Player().Set("level", 9);
  CHECK(Ask("CheckSocialLink", "ann").Contains("create"));
  // The first question found no city for ann, yet the second must already name player 1.
  CHECK(Ask("CheckSocialLink", "ann").GetInt("playerId") == 1);
  cities->Enter("tablet");
  const JsonObject other = Ask("CheckSocialLink", "ann")["socialPlayer"].AsObject();
  CHECK(other.GetInt("level") == 9);
  CHECK(other.Contains("lastActivity"));

  SUBCASE("he keeps the city of the tablet") {
    Ask("AttachProfile", "ann", {{"bindRemote", false}, {"networks", nullptr}});
    Restart();
    CHECK(PlayerOf("tablet") == 2);
    CHECK(PlayerOf("phone") == 1);
    CHECK(Ask("CheckSocialLink", "ann").GetInt("playerId") == 2);
  }
  SUBCASE("he takes the account's, with his other accounts") {
    Ask("AttachProfile", "ann", JsonObject::Parse(R"({"bindRemote":true,"networks":[[0,"anne"]]})"));
    Restart();
    CHECK(PlayerOf("tablet") == 1);
    CHECK(Ask("CheckSocialLink", "anne").GetInt("playerId") == 1);
    // The tablet's old city keeps its emptied list of devices, so Unclaimed passes it over and the
    // stranger gets number 3.
    CHECK(PlayerOf("stranger") == 3);
  }
  SUBCASE("only its owner can give it up") {
    // Detach works on the current city, here the tablet's, which has no link to ann. The phone's
    // city keeps its own.
    Ask("DetachProfile", "ann");
    CHECK(Ask("CheckSocialLink", "ann").GetInt("playerId") == 1);
    cities->Enter("phone");
    Ask("DetachProfile", "ann");
    CHECK(Ask("CheckSocialLink", "ann").Contains("create"));
  }
}

}  // namespace Vestra
