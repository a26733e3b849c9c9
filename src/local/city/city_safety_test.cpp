/*
 * Tests that the city's server loses no answered deed and survives bad requests. ServedCity sets
 * up a city, its server and a caller in one process for the tests of order, refusal and wild
 * questions. The kill test needs three processes: a test starts this program again, that one forks
 * a player over and over and kills it, and the file and a pipe tell what was done and what was
 * answered. The environment variable KILLED_CITY carries the file's name between the first two.
 */
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <climits>
#include <filesystem>
#include <random>

#include "city/config/prices/resource_exchange_db.h"
#include "local/shipped_table.h"
#include "local/testing.h"
#include "platform/files/folders.h"
#include "platform/files/safe_file.h"
#include "platform/loop/frame.h"
#include "platform/loop/world.h"
#include "platform/net/wire/network_thread.h"

namespace Vestra {

using namespace platform;

namespace {

// The members are made in this order because the server needs the city and the caller needs the
// server. The destructor saves while World, the base, still stands.
struct ServedCity : World {
  ~ServedCity() { city->Save(); }

  const Ptr<LocalCity> city = New<LocalCity>(InFolder(Folders().data, "served_city.json"));
  const Ptr<LocalCityServer> server = New<LocalCityServer>(city, std::string());
  CityCaller caller{server};
};

JsonObject Earning(int coins) { return {{"method", "Merge"}, {"type", "money"}, {"count", coins}}; }

// Fills in every key of both lists, whatever the method reads. About one number in twelve is
// replaced by a value of another kind, so handlers meet wrong types as well as wrong amounts. The
// same dice give the same questions.
JsonObject WildQuestion(std::string_view method, std::mt19937& dice) {
  static const JsonArray numberKeys =
      JsonArray::Parse(R"(["article_id", "award_id", "bonus", "buildingSceneId",
      "cash", "chest_id", "collectionId", "count", "energyCount", "entityId", "eventId", "exercise_id",
      "expansion_id", "game_friend_id", "group_id", "id", "itemId", "networkId", "package_id", "partyId",
      "placement", "productionId", "promotion_id", "quality", "quantity", "quest_id", "sceneId", "scene_id",
      "skin_id", "skip_cash", "slotIndex", "stageId", "stickerId", "total", "unit_cost", "unlock_level", "x", "y"])");
  static const JsonArray otherKeys =
      JsonArray::Parse(R"(["accepted", "award_ids", "awards", "currency", "dir",
      "extra", "friends", "itemIds", "location", "name", "networks", "product_id", "resource", "socialId",
      "spin_method", "state", "stickerIds", "stored", "type", "value"])");
  const JsonArray numbers = JsonArray::Of(0, 1, 1, 2, 3, 11, 21, 101, 1001, -1, INT_MAX, INT_MIN);
  const JsonArray others =
      JsonArray::Parse(R"(["money", "cash", "item", "energy", "experience", "def", "se", "",
      "../city", true, null, 1e30, 9223372036854775807, [], [1, 101, -1], [[]], {},
      [{"type": "cash", "count": 2147483647}]])");
  const auto any = [&](const JsonArray& values) { return values[dice() % values.Size()]; };

  const JsonObject question{{"method", method}};
  for (const JsonValue& key : numberKeys) question.Set(key.AsText(), any(dice() % 12 ? numbers : others));
  for (const JsonValue& key : otherKeys) question.Set(key.AsText(), any(others));
  return question;
}

}  // namespace

TEST_CASE_FIXTURE(ServedCity, "a deed is answered when it is in the file, and no sooner") {
  server->answersOnceSaved = true;
  const int coins = city->Player().GetNonNullInt("money");
  for (int deeds = 1; deeds <= 5; ++deeds) {
    // The deed is not in the file yet, so there must be no answer.
    CHECK(caller.Ask({Earning(1)}).IsEmpty());
    Frame();
    internal::FinishNetworkDeeds();
    Frame();
    REQUIRE(caller.HasAnswer());
    // The file is read as soon as the answer is there; a missing coin would mean that the answer
    // came before its deed was saved.
    CHECK(JsonObject::Parse(WithoutChecksum(ReadFile(city->File)))["player"].AsObject().GetInt("money") ==
          coins + deeds);
  }
}

// --- Killed by the system, at any moment

constexpr const char* killedCity = "KILLED_CITY";  // the file, for the process that is killed
constexpr int coinsOfDeed = 100;

// Buys coins until it is killed, and writes a byte for each answer.
[[noreturn]] void PlayUntilKilled(const std::string& file, int answers) {
  Platform();
  const auto server = New<LocalCityServer>(New<LocalCity>(file), std::string());
  CityCaller caller(server);
  server->answersOnceSaved = true;
  // The next question waits for the last answer, so a kill can catch one unanswered deed at most.
  while (true) {
    caller.Ask({{{"method", "Bank\\BuyResource"}, {"resource", "money"}, {"quantity", coinsOfDeed}}});
    while (!caller.HasAnswer()) RunFrame(0.0001f);
    // A kill between the answer and this byte leaves a deed that is done but not counted, which
    // the test allows for. If the byte cannot be written, the process exits by itself, and the
    // test notices that no signal ended it.
    if (write(answers, "x", 1) != 1) _exit(1);
  }
}

struct Purse {
  explicit Purse(const std::string& file) {
    const JsonObject player = JsonObject::Parse(WithoutChecksum(ReadFile(file)))["player"].AsObject();
    coins = player.GetNonNullInt("money"), diamonds = player.GetNonNullInt("cash");
  }
  int coins, diamonds;
};

// Plays and kills in a process of its own, which has no other threads: only then can it be copied.
TEST_CASE("a city whose server is killed again and again" * doctest::skip()) {
  // The test below sets this variable; run alone without it, this one fails here.
  const char* const named = std::getenv(killedCity);
  REQUIRE(named);
  const std::string file = named;
  const int price = ShippedHandler<Ostrel::ResourceExchangeDB>()
                        ->GetCurrencyPrice(Ostrel::AwardType::money, coinsOfDeed)
                        .Cash->Count();
  std::mt19937 dice(1);
  int deeds = 0;
  for (int kills = 0; kills < 200; ++kills) {
    const Purse before(file);
    int pipes[2];
    REQUIRE(pipe(pipes) == 0);
    const pid_t player = fork();
    // The child does not come back from this call, so the rest of the loop belongs to the parent.
    if (player == 0) PlayUntilKilled(file, pipes[1]);
    // As long as the parent held this end open, the last loop of reads would wait forever instead
    // of finding the pipe's end.
    close(pipes[1]);
    char sign = 0;
    int answered = 0;
    // In three rounds of four this waits for the first answer, so that the kill strikes during
    // play. In the fourth it may strike while the server is still opening the file.
    if (kills % 4 != 0) answered += static_cast<int>(read(pipes[0], &sign, 1));  // else also while it starts
    usleep(dice() % 20'000);
    kill(player, SIGKILL);
    int end = 0;
    // Bytes written before the kill still lie in the pipe, and with the child gone its writing end
    // is closed. The reads below therefore count the remaining answers and then end.
    waitpid(player, &end, 0);
    REQUIRE(WIFSIGNALED(end));
    while (read(pipes[0], &sign, 1) == 1) ++answered;
    close(pipes[0]);

    const Purse after(file);
    // At a price of 2, going from 50 diamonds to 44 means 3 deeds, of which 2 or 3 were answered.
    // At 45 the division gives 2, and the check of the exact price fails because 5 is not 4.
    const int done = (before.diamonds - after.diamonds) / price;
    CAPTURE(kills);
    REQUIRE((done == answered || done == answered + 1));
    REQUIRE(before.diamonds - after.diamonds == done * price);
    REQUIRE(after.coins - before.coins == done * coinsOfDeed);
    deeds += done;
  }
  // Without this, a server that got nothing done between the kills would pass all the checks
  // above.
  CHECK(deeds > 200);
}

TEST_CASE_FIXTURE(World, "killed 200 times, the server keeps each answered deed, and no price without one") {
  const std::string file = InFolder(Folders().data, "killed_city.json");
  {
    const auto city = New<LocalCity>(file);
    // The purchases of all 200 rounds are paid from this one purse, as the file passes from round
    // to round.
    city->Player().Set("cash", 1'000'000);
    city->HasChanged();
    city->Save();
  }
  setenv(killedCity, file.c_str(), 1);
  // The program starts itself afresh instead of forking here, since this process may have other
  // threads. The new one inherits the variable through environ.
  const std::string self = std::filesystem::read_symlink("/proc/self/exe").string();
  // The test is marked to be skipped in ordinary runs, so it needs this switch besides its name.
  const char* const words[] = {self.c_str(), "--no-skip", "--test-case=a city whose server is killed*",
                               nullptr};
  pid_t process = 0;
  REQUIRE(posix_spawn(&process, self.c_str(), nullptr, nullptr, const_cast<char**>(words), environ) == 0);
  int end = 0;
  waitpid(process, &end, 0);
  unsetenv(killedCity);
  // The status is 0 when the process exited normally and reported no failed test.
  CHECK(end == 0);
}

TEST_CASE_FIXTURE(ServedCity, "a refused batch leaves no trace") {
  const std::string before = city->Profile().ToJson();
  // The earning alone would be accepted; because its neighbour in the batch is refused, its 5
  // coins must be gone too.
  CHECK(caller.Ask({Earning(5), {{"method", "BuyItems"}, {"itemIds", JsonArray::Of(-1)}}})
            .Contains("exception"));
  const JsonValue nested = ParseJson(std::string(40, '[') + std::string(40, ']'));
  CHECK(
      caller.Ask({{{"method", "SetClientVar"}, {"name", "deep"}, {"value", nested}}}).Contains("exception"));
  CHECK(city->Profile().ToJson() == before);
}

TEST_CASE_FIXTURE(ServedCity, "no request, however wrong, stops the server or leaves a balance unreadable") {
  const std::string start = city->Profile().ToJson();
  for (const auto& entry : CityAnswers::Entries()) {
    const std::string_view method = entry.first;
    CAPTURE(method);
    // Each method gets the same dice and the same city, so a failure can be repeated whichever
    // methods ran before it.
    std::mt19937 dice(1);
    city->GoBackTo(JsonObject::Parse(start));
    for (int i = 0; i < 25; ++i) caller.Ask({WildQuestion(method, dice)});
    // Opening a session afterwards shows that the server still answers and the city can still be
    // read. A balance that is missing reads as -1 and fails like a negative one.
    const JsonObject player = caller.Open()["player"].AsObject();
    for (const char* balance : {"money", "cash", "material", "level", "experienceOnLevel"})
      CHECK(player.GetInt(balance, -1) >= 0);
  }
  TakeErrors();  // the server does say so when it disagrees with a game
}

}  // namespace Vestra
