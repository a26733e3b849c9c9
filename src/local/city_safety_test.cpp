/*
 * Puts ordinary, refused and wild requests to a city server and looks at what they leave behind. A
 * caller hands batches of method calls to the server, which changes one city that is kept in a
 * file. The cases judge by the answer, by the profile in memory and by the saved file, so that an
 * early answer or a half-kept change shows.
 */
#include <climits>
#include <random>

#include "local/testing.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"
#include "platform/net/wire/network_thread.h"

namespace Vestra {

using namespace platform;

namespace {

// The order of the members matters: the server takes the city and the caller takes the server, so
// each is built after what it needs.
struct ServedCity : World {
  ~ServedCity() { city->Save(); }

  const Ptr<LocalCity> city = New<LocalCity>(InFolder(Folders().data, "served_city.json"));
  const Ptr<LocalCityServer> server = New<LocalCityServer>(city, std::string());
  CityCaller caller{server};
};

JsonObject Earning(int coins) { return {{"method", "Merge"}, {"type", "money"}, {"count", coins}}; }

// Every key of both lists gets a value, whether the method reads it or not. The dice come by
// reference, so a question goes on in the sequence where the last one stopped.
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
  // A remainder of 0, one in twelve, draws from the mixed list and may put text or an array where
  // a number belongs.
  for (const JsonValue& key : numberKeys) question.Set(key.AsText(), any(dice() % 12 ? numbers : others));
  for (const JsonValue& key : otherKeys) question.Set(key.AsText(), any(others));
  return question;
}

}  // namespace

TEST_CASE_FIXTURE(ServedCity, "a deed is answered when it is in the file, and no sooner") {
  server->answersOnceSaved = true;
  const int coins = city->Player().GetNonNullInt("money");
  for (int deeds = 1; deeds <= 5; ++deeds) {
    CHECK(caller.Ask({Earning(1)}).IsEmpty());
    Frame();
    internal::FinishNetworkDeeds();
    Frame();
    REQUIRE(caller.HasAnswer());
    // Reads the file and not the city in memory: after the third deed it must show the first
    // balance plus 3.
    CHECK(JsonObject::Parse(ReadFile(city->File))["player"].AsObject().GetInt("money") == coins + deeds);
  }
}

TEST_CASE_FIXTURE(ServedCity, "a refused batch leaves no trace") {
  const std::string before = city->Profile().ToJson();
  // The first entry by itself earns 5 coins, so the comparison at the end also shows that the
  // second one's refusal takes them back.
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
    // The same seed and the same starting profile for each method let a failure repeat, whichever
    // methods ran before.
    std::mt19937 dice(1);
    city->GoBackTo(JsonObject::Parse(start));
    for (int i = 0; i < 25; ++i) caller.Ask({WildQuestion(method, dice)});
    const JsonObject player = caller.Open()["player"].AsObject();
    // A balance that is missing reads as -1 and fails just as a negative one does.
    for (const char* balance : {"money", "cash", "material", "level", "experienceOnLevel"})
      CHECK(player.GetInt(balance, -1) >= 0);
  }
  TakeErrors();  // the server does say so when it disagrees with a game
}

}  // namespace Vestra
