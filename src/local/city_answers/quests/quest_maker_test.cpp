#include "local/city_answers/quests/quest_maker.h"

#include <climits>
#include <set>

#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr int bakery = 21, sawmill = 23, brickworks = 24, joinery = 51;
constexpr int planks = 101, nails = 102, bricks = 103, bench = 121, windowFrame = 122, bread = 151,
              butter = 152, eggs = 153;

struct Town : World {
  ~Town() { city->Save(); }
  void Owns(std::initializer_list<int> buildings) {
    for (const int id : buildings) city->List("entities").Add(JsonObject{{"entityId", id}});
  }
  void Stores(int item, int count) { city->Section("inventory").Set(std::to_string(item), count); }
  // All items that somebody who comes often enough asks for.
  std::set<int> AskedItems(int minutes = 10, int seconds = INT_MAX) {
    std::set<int> items;
    for (int visit = 0; visit < 300; ++visit) {
      const JsonObject quest =
          MakeQuest(*city, {{"minutes", minutes}, {"seconds", seconds}, {"awards", JsonArray()}}, {});
      items.insert(
          quest["exercises"].AsArray()[0].AsObject()["parameters"].AsObject().GetNonNullInt("item_id"));
    }
    return items;
  }

  // What he is asked to have together; 0 when it is never asked.
  int Savings(const char* task) {
    int most = 0;
    for (int visit = 0; visit < 100; ++visit) {
      const JsonObject quest =
          MakeQuest(*city, {{"tasks", JsonArray::Of("CollectItems", task)}, {"awards", JsonArray()}}, {});
      const JsonObject asked = quest["exercises"].AsArray()[0].AsObject();
      if (asked.GetText("type") == task) most = std::max(most, asked.GetNonNullInt("need"));
    }
    return most;
  }

  const Ptr<LocalCity> city = New<LocalCity>(InFolder(Folders().data, "city.json"));
};

}  // namespace

TEST_CASE_FIXTURE(Town, "a quest asks for a craft only of him who can get what it takes") {
  using Items = std::set<int>;
  city->Player().Set("level", 12);
  city->Section("inventory").Clear();
  Owns({sawmill, joinery});
  CHECK(AskedItems() == Items{planks});
  Stores(nails, 2);
  CHECK(AskedItems() == Items{planks, bench});
  constexpr int enoughForTwo = 16;
  CHECK(AskedItems(enoughForTwo) == Items{planks});
  Stores(nails, 4);
  CHECK(AskedItems(enoughForTwo) == Items{planks, bench});
  Stores(nails, 0);
  Owns({brickworks});
  CHECK(AskedItems() == Items{planks, bricks, windowFrame});
}

TEST_CASE_FIXTURE(Town, "a quest that lasts an hour asks for nothing that takes longer") {
  constexpr int upholstery = 52, curtain = 123, sofa = 124, cloth = 104;
  city->Player().Set("level", 15);
  city->Section("inventory").Clear();
  Owns({upholstery});
  Stores(cloth, 50), Stores(bench, 50);
  CHECK(AskedItems() == std::set{curtain, sofa});
  CHECK(AskedItems(20, 3600) == std::set{curtain});
}

TEST_CASE_FIXTURE(Town, "a citizen wants to see savings only of who could soon earn them anew") {
  struct Case {
    const char *task, *currency;
    int held, asked;
  };
  city->Player().Set("level", 10);
  for (const Case& one : {Case{"HaveMoney", "money", 0, 2000}, Case{"HaveMoney", "money", 3500, 5000},
                          Case{"HaveMoney", "money", 80'000, 0}, Case{"CollectGoods", "material", 250, 400},
                          Case{"CollectGoods", "material", 9000, 0}}) {
    CAPTURE(one.task);
    CAPTURE(one.held);
    city->Player().Set(one.currency, one.held);
    CHECK(Savings(one.task) == one.asked);
  }
}

TEST_CASE_FIXTURE(Town, "who has built nothing yet is asked for what a first factory makes") {
  city->Player().Set("level", 6);
  CHECK(AskedItems() == std::set{planks, bricks, bread, butter, eggs});
  Owns({bakery, joinery});
  CHECK(AskedItems() == std::set{bread});
}

}  // namespace Vestra
