#include "city/config/resource.h"

#include "core/codecs/json_util.h"
#include "platform/loop/world.h"

namespace Ostrel {

using namespace platform;

TEST_CASE_FIXTURE(World, "prices and awards are read from the server's form") {
  const auto read = [](std::string_view json) {
    return Resource::DeserializeFromJson(JsonObject::Parse(json))->ToString();
  };
  CHECK(read(R"({"type":"item","itemId":12,"count":3})") == "{ Type: item, ItemId: 12, Count: 3}");
  CHECK(read(R"({"type":"chest","id":4,"count":"1"})") == "{ Type: chest, ChestId: 4, Count: 1}");
  CHECK(read(R"({"type":"3","count":100})") == "{ Type: cash, Count: 100}");
  for (const char* wrong :
       {R"({"type":"item","count":3})", R"({"type":"Money","count":3})", R"({"count":3})"})
    CHECK_THROWS_AS(read(wrong), Error);

  const auto list =
      JsonObject::Parse(R"({"awards":[[{"type":"money","count":1}],[{"type":"cash","count":2}]]})");
  CHECK(Resource::DeserializeAwardListsFromJsonObj(list).size() == 2);
  CHECK_FALSE(Resource::DeserializeAwardsFromJsonObj({}));
}

TEST_CASE_FIXTURE(World, "an award among the server's records needs no item") {
  const auto of = [](std::string_view json) {
    return SimpleJsonHelper::DeserializeObject<AwardData>(json).ToGameResource()->ToString();
  };
  CHECK(of(R"({"type":"item","count":2,"itemId":40})") == "{ Type: item, ItemId: 40, Count: 2}");
  CHECK(of(R"({"type":"item","count":2})") == "{ Type: item, Count: 2}");
  CHECK(of(R"({"type":"skin","count":1,"itemId":5})") == "{ Type: skin, Count: 1}");
}

}  // namespace Ostrel
