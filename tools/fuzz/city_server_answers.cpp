/*
 * Plays up to twelve made-up questions against one local city and aborts if it cannot be opened
 * afterwards. TakeByte eats the input from the front, and each byte picks from a table: a method,
 * a member's name or its value. All questions share the city, so an early one can prepare the
 * state that a later one meets.
 */
#include <algorithm>
#include <climits>
#include <cstdlib>

#include "fuzz.h"
#include "local/testing.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/frame.h"

using namespace platform;

namespace {

// Random text is hardly ever a question that an answer takes seriously, so questions are put together.
const JsonArray& Names() {
  // Bytes choose by position, so a new name in the middle changes what stored inputs mean.
  static const JsonArray names = JsonArray::Parse(R"(["accepted", "article_id", "assistKey", "award_id",
    "award_ids", "awards", "bonus", "buildingSceneId", "buy_once", "card", "cash", "character", "chest_id",
    "collect", "collectionId", "count", "currency", "dir", "disaster", "energyCount", "entityId", "eventId",
    "exercise_id", "exercise_ids", "expansion_id", "extra", "free_tutor", "friends", "game_friend_id",
    "get_timed", "group_id", "id", "in_progress", "is_free", "itemId", "itemIds", "location", "name",
    "networkId", "networks", "package_id", "partyId", "phrases_id", "placement", "product_id", "productionId",
    "promotion_id", "quality", "quantity", "quest_id", "receipt", "resource", "sceneId", "scene_id", "skin_id",
    "skip", "skip_booster_id", "skip_cash", "slotIndex", "slot_id", "socialId", "spin_method", "stageId",
    "state", "step", "stickerId", "stickerIds", "stop", "stored", "total", "transaction_id", "type",
    "unique_id", "unit_cost", "unlock", "unlock_level", "value", "x", "y"])");
  return names;
}
const JsonArray& Values() {
  // Limits of 32 and 64 bits, wrong types, empty and nested containers, among words and numbers
  // that look like real ones.
  static const JsonArray values = JsonArray::Parse(R"([-1, 101, 112, 201, 405, 1001, 2147483647, -2147483648,
    9223372036854775807, 0.5, 1e30, true, null, "", "money", "cash", "item", "energy", "experience", "def", "se",
    "craft", "flushEvent", "ad_bank_cash", "../city", "cash_pack_1", [], [1, 101, -1], [[]], {},
    {"B": [1, 2]}, [{"type": "cash", "count": 2147483647}]])");
  return values;
}

// Shortens the caller's view, so that all readers advance through one input. At the end it gives
// 0, which lets a question that has begun be completed.
unsigned char TakeByte(std::string_view& bytes) {
  if (bytes.empty()) return 0;
  const auto first = static_cast<unsigned char>(bytes.front());
  bytes.remove_prefix(1);
  return first;
}

// Small numbers, and after them what else there is.
JsonValue TakeValue(std::string_view& bytes) {
  // A byte below 128 is the number itself; the others pick from the list: 130 gives Values()[2],
  // which is 112.
  constexpr int numbers = 128;
  const int choice = TakeByte(bytes);
  return choice < numbers ? JsonValue(choice) : Values()[(choice - numbers) % Values().Size()];
}

}  // namespace

// Behind signature and session: a byte picks the method, one says how many members follow, and two make each.
// Afterwards the city must still open.
FUZZ(bytes) {
  constexpr int mostDeeds = 12, mostMembers = 8;
  const auto& answers = Vestra::CityAnswers::Entries();
  {
    const auto city = New<Vestra::LocalCity>(InFolder(Folders().data, "city.json"));
    Vestra::CityCaller caller(New<Vestra::LocalCityServer>(city, std::string()));
    for (int deeds = 0; deeds < mostDeeds && !bytes.empty(); ++deeds) {
      const JsonObject question{
          {"method", std::next(answers.begin(), TakeByte(bytes) % answers.size())->first}};
      // The remainder by 9 allows 0 to 8 members.
      for (int left = TakeByte(bytes) % (mostMembers + 1); left > 0; --left) {
        // Read in a statement of its own: as arguments of one call, name and value could take
        // their bytes in either order.
        const std::string name = Names()[TakeByte(bytes) % Names().Size()].AsText();
        question.Set(name, TakeValue(bytes));
      }
      caller.Ask({question});
    }
    // Aborts instead of raising an Error, which FUZZ would accept as a mere refusal.
    if (!Fence([&] { caller.Open(); })) std::abort();
  }
  RunFrame(0);
}
