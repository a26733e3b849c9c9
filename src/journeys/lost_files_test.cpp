/*
 * Damages the files of a saved game and checks what the player is told and what he keeps. Losing
 * the city's or the friends' file brings a message that he must answer before the game loads,
 * while single rows that can't be read are skipped and stay in the file. The last case plays one
 * game, keeps its files as a pattern and starts from damaged copies of it, comparing the lasting
 * state with the one noted before. ChangeBits, SwapServers and Garble do the damage, and Unlucky
 * answers the messages.
 */
#include <unistd.h>

#include <filesystem>

#include "app/main_controller.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/quests/sea_order_board/sea_order_board_controller.h"
#include "journeys/kit/board.h"
#include "journeys/kit/lasting.h"
#include "journeys/player.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/object/random.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"

namespace Journeys {
namespace {

using namespace platform;
using namespace Vestra;

struct Unlucky : Player {
  // To be called while the message is on the screen. It returns only when the game has loaded, so
  // a case can read the save right after it.
  void GoesOnWith(const char* button) {
    Waits(1);
    Looks("told");
    Taps(button);
    // The controller may not exist yet while the message waits for its answer, hence the null
    // check before the flag.
    const auto hasLoaded = [] { return MainController::Instance && MainController::Instance->IsGameLoaded; };
    WaitsUntil("the game has loaded", hasLoaded, 40);
  }
};

// One in each file of the game, not in their copies.
void ChangeBits(const std::string& folder) {
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    const std::string path = entry.path().string();
    // An empty file has no bit to change.
    if (!entry.is_regular_file() || entry.file_size() == 0) continue;
    if (path.ends_with(".copy") || path.ends_with("/time.txt")) continue;
    std::string text = ReadFile(path);
    // Picks one bit of the whole text and flips it. Bit 21, for example, lies in byte 21 / 8 = 2
    // with the mask 1 << 5 = 32, as % binds tighter than <<.
    const int bit = RandomInt(0, 8 * static_cast<int>(text.size()));
    text[bit / 8] ^= static_cast<char>(1 << bit % 8);
    WriteFile(path, text);
  }
}

// As somebody does who copies them by hand.
void SwapServers(const std::string& folder) {
  const std::string city = folder + "/servers/city.json", backend = folder + "/servers/backend.json";
  // The city's text must be held in memory before its file is overwritten. Both files remain
  // well-formed, so only their content can tell that they are in the wrong place.
  const std::string text = ReadFile(city);
  WriteFile(city, ReadFile(backend));
  WriteFile(backend, text);
}

}  // namespace

TEST_CASE_FIXTURE(Unlucky,
                  "lost files: who loses his town is told first, and the other game's save is kept") {
  Begins({.ordersUpTo = 1060, .coins = 77});
  FindsDamaged("servers/city.json");
  Sees("Your town can't be read", 30);
  GoesOnWith("Begin anew");
  CHECK(TheSave().GetGold() == 77);  // as a new player has here
  // One name with ".former" in the data folder is enough: the unreadable save was put aside and
  // not overwritten.
  bool isKept = false;
  for (const std::string& name : platform::FilesIn(platform::Folders().data))
    isKept |= name.find(".former") != std::string::npos;
  CHECK(isKept);
}

TEST_CASE_FIXTURE(Unlucky,
                  "lost files: who loses his friends is told first, and plays on with all the rest") {
  Begins({.ordersUpTo = 1060, .coins = 77});
  FindsDamaged("servers/backend.json");
  Sees("Your friends list can't be read", 30);
  GoesOnWith("Go on");
  // The coins and the finished orders don't depend on the friends' file, so they must be as they
  // were.
  CHECK(TheSave().GetGold() == 77);
  CHECK(TheSave().Quest->Completed.Contains(1060));
  Restarts();
}

// As content of another age may leave it, or a hand that has mistyped.
static void Garble(const JsonObject& city) {
  // Mixes bad entries with good ones. The direction is a word, one count is a word beside the
  // valid 7 for item 102, and the level is 1000.
  city["entities"].AsArray().Add(JsonObject::Parse(
      R"({"entityId": 58, "sceneId": 950, "x": 146, "y": 97, "dir": "upwards", "location": "def"})"));
  city["inventory"].AsObject().Set("101", "many");
  city["inventory"].AsObject().Set("102", 7);
  city["testGroups"].AsArray().Add("the brave");
  city["player"].AsObject().Set("level", 1000);
  const JsonArray orders;
  // The first order has a bad state, the second a bad task, and the third is whole, so exactly one
  // may arrive in the game. The ids 0, 1 and 2 come from the array's size before each is added.
  for (const auto [state, task] :
       {std::pair{"Lost", "CollectItems"}, {"Created", "CollectStars"}, {"Created", "CollectItems"}}) {
    orders.Add(JsonObject::Parse(Format(
        R"({{"id": {0}, "slot_id": {0}, "state": {{"name": "{1}", "time": 0}}, "awards": [],
          "exercises": [{{"type": "{2}", "need": 1, "collected": 0, "parameters": {{"item_id": 101}}, "state": {{"name": "Started"}}}}],
          "timeouts": {{"common": {{"timeout": 600, "skip_cost": 3}}}}}})",
        orders.Size(), state, task)));
  }
  city.Set("seaOrders", orders);
}

TEST_CASE_FIXTURE(Unlucky, "lost files: what can't be read of a town is left out, and stays in its file") {
  // Has to be announced before the start, since the error is reported while the city is loaded.
  ExpectsError("unreadable row");
  Begins({.city = Garble});
  // The second round reads what the game has written after the first, so a row lost or revived by
  // saving would show there.
  for (int start = 0; start < 2; ++start) {
    CHECK(!Ostrel::OwnCity().Entities.HasEntityWithSceneId(950));
    CHECK(Ostrel::OwnCity().Entities.HasEntityWithSceneId(1));
    CHECK(Ostrel::TheInventory().GetItemCount(102) == 7);
    CHECK(Ostrel::TheSeaOrders().Quests().size() == 1);
    Restarts();
  }
  // Skipping must not mean deleting: after several starts the file still has the unreadable values
  // word for word.
  const std::string file = ReadFile(InFolder(Folders().home, "servers/city.json"));
  for (const char* word : {"upwards", "many", "the brave", "1000", "Lost", "CollectStars"})
    CHECK_MESSAGE(file.contains(word), word);
}

TEST_CASE(
    "lost files: neither a wrong bit in every one of them costs anything, nor two in each other's place") {
  // The process id in the name keeps test runs at the same time apart, and the folder is removed
  // however the case ends.
  const std::string kept = std::filesystem::temp_directory_path() / Format("kept-{}", getpid());
  const Finally clean([&] { DeleteFolder(kept); });
  const std::string whole = kept + "/whole", damaged = kept + "/damaged";
  const Beginning beginning{.level = 3, .ordersUpTo = 1060, .coins = 77, .diamonds = 5};
  Belongings before;
  {
    // The block ends this player before the damaged games begin, so two of them never run at once.
    // The files and the state are taken at the same point, which makes them comparable.
    Player player;
    player.Begins(beginning);
    GoesToBoard(player);
    player.Waits(1);
    player.KeepsFiles(whole);
    before = TakeLastingState();
  }
  constexpr int seeds = 8;
  // Nine starts: 0 to 7 flip bits, each with its own seed, and 8 swaps the two server files.
  for (int start = 0; start <= seeds; ++start) {
    CAPTURE(start);
    // Each start gets a fresh copy, so damage never adds up from one to the next.
    DeleteFolder(damaged);
    std::filesystem::copy(whole, damaged, std::filesystem::copy_options::recursive);
    // The number of the start is the seed, and CAPTURE prints it on a failure, so the same bits
    // can be flipped again.
    SeedRandom(static_cast<std::uint64_t>(start));
    if (start < seeds) {
      ChangeBits(damaged);
    } else {
      SwapServers(damaged);
    }
    Player player;
    Beginning again = beginning;
    again.files = damaged;
    player.Begins(again);
    // The comparison yields a text that names the differences, so an empty one means that nothing
    // was lost.
    CHECK(DifferencesBetween("before", before, "now", TakeLastingState()) == "");
  }
}

}  // namespace Journeys
