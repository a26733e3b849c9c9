/*
 * Checks the reactive list and map through what their subscribers hear: each case records
 * notifications in locals, changes the container and compares the record. Process() owns the
 * subscriptions.
 */
#include "platform/stream/collections.h"

#include "platform/data/json.h"
#include "platform/loop/world.h"

using namespace platform;

TEST_CASE_FIXTURE(World, "a list tells each change after it was made, and its new size last") {
  ReactiveList<std::string> list;
  std::string told;
  list.Changes().Subscribe(Process(), [&](const ListChange<std::string>& change) {
    told += Format("{}{}:{}/{} ", static_cast<int>(change.kind), change.index, change.value, list.Size());
  });
  int size = -1;
  list.SizeChanges(true).Subscribe(Process(), [&](int now) { size = now; });
  CHECK(size == 0);
  list.Add("a");
  list.Insert(0, "b");
  // An entry is kind, index, value and size: Add gives 00:a/1, then 5-1:/1, which is kind 5 at
  // index -1 with an empty value.
  CHECK(told == "00:a/1 5-1:/1 00:b/2 5-1:/2 ");
  told.clear();
  list.Set(1, "c");
  list.Move(0, 1);
  CHECK(list.Get() == std::vector<std::string>{"c", "b"});
  CHECK(list.Remove("c"));
  CHECK_FALSE(list.Remove("c"));
  list.Clear();
  // Set and Move leave the size at 2, so no entry of kind 5 follows them; the failed second Remove
  // adds nothing.
  CHECK(told == "11:c/2 31:b/2 20:c/1 5-1:/1 4-1:/0 5-1:/0 ");
  CHECK(size == 0);
  CHECK_THROWS_AS(list[0], Error);
  CHECK_THROWS_AS(list.Insert(1, "x"), Error);
}

TEST_CASE_FIXTURE(World, "a map keeps the order of its keys and tells its changes") {
  ReactiveMap<std::string, int> map;
  int added = 0, sizes = 0;
  map.Additions().Subscribe(Process(), [&] { ++added; });
  map.SizeChanges().Subscribe(Process(), [&] { ++sizes; });
  for (const char* key : {"pear", "apple", "plum", "fig"}) map.Set(key, static_cast<int>(map.Size()));
  map.Set("plum", 7);
  CHECK(map.Remove("apple"));
  CHECK_FALSE(map.Remove("kiwi"));
  CHECK(added == 4);
  // Four new keys and one removal make 5; setting plum again and the failed Remove do not count.
  CHECK(sizes == 5);
  CHECK(*map.Find("fig") == 3);
  CHECK_FALSE(map.Find("apple"));
  CHECK(ToJson(map) == R"({"pear":0,"plum":7,"fig":3})");

  // Reading begins anew: who listened to the old content hears nothing more.
  FromJson(R"({"fig":1,"date":2})", map);
  map.Set("lime", 3);
  CHECK(added == 4);
  CHECK(ToJson(map) == R"({"fig":1,"date":2,"lime":3})");
}
