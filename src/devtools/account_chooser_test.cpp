/*
 * Pins down how ParseJson labels the builds of a server and what its limit counts.
 */
#include "devtools/account_chooser.h"

#include "platform/loop/world.h"

using namespace Ostrel;
using namespace platform;

TEST_CASE("chooser: the builds of a server, as they are listed") {
  const JsonArray builds = JsonArray::Parse(R"([
    {"artifactID": 7, "branch": "main", "hash": "0123456789ab", "buildDate": "2027-03-10T08:15:00+0100"},
    "not a build",
    {"artifactID": "8", "branch": "abc", "hash": "abc", "buildDate": "2027-03-11"},
    {"artifactID": "x"}
  ])");
  std::string listed;
  const auto list = [&](int limit) {
    listed.clear();
    for (const auto& [id, name] : PanelAccountChooser::ParseJson(builds, limit, "abc"))
      listed += Format("{}: {}\n", id, name);
    return listed;
  };
  // The text "not a build" uses up none of the limit of 2, so build 8 still gets in; its hash
  // equals the current one, hence the "!!!".
  CHECK(list(2) == "7: [2027-03-10 08:15:00] 7 (main) /01234567\n8: !!! [2027-03-11] 8 /abc\n");
  // The id "x" is listed as 0, not dropped.
  CHECK(list(-1).ends_with("0: [] 0 /\n"));
  CHECK(list(0).empty());
}
