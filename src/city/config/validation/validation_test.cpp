/*
 * Runs the validators over the shipped tables and over tables with faults put in on purpose, then
 * compares the logged messages and the mended files with what is expected. SourceWorld keeps the
 * tables in memory and the source files on disk in step, since findings come from the former and
 * positions and fixes from the latter. Merging and formatting are tested on their own, without
 * source files.
 */
#include "city/config/validation/complex_validator_handler.h"

#include <algorithm>
#include <pugixml.hpp>

#include "city/config/database/testing.h"
#include "city/config/validation/fails.h"
#include "city/config/validation/source_xml.h"
#include "city/config/validation/validator.h"
#include "core/collections/sequences.h"
#include "platform/files/files.h"

using namespace platform;
using namespace Ostrel;

namespace {

// Tables with their source files.
struct SourceWorld : TablesWorld {
  // The members are initialised before this body runs, although they stand further down, so the
  // former path is already kept in before when it is replaced. The destructor puts it back, as the
  // path is shared with the other tests.
  SourceWorld() { SourceContentLoader::ConfigPath() = folder; }
  ~SourceWorld() { SourceContentLoader::ConfigPath() = before; }

  void Validate(const std::map<std::string, std::string>& given = {}) {
    Load(given);
    // The shipped files go first and the given ones overwrite those of the same name. The
    // validators must run last, since they read and rewrite these files.
    for (const auto& [name, content] : ShippedTables()) WriteFile(InFolder(folder, name), content);
    for (const auto& [name, content] : given) WriteFile(InFolder(folder, name), content);
    ComplexValidatorHandler::Validate();
  }
  std::string Source(std::string_view name) const { return ReadFile(InFolder(folder, name)); }

  const std::string before = SourceContentLoader::ConfigPath();
  const std::string folder = InFolder(Folders().data, "data-src");
};

// Opens the protected LogError to the test.
struct Finder final : Validator {
  void Find(Ptr<Fail> fail) { LogError(std::move(fail)); }
};

}  // namespace

TEST_CASE_FIXTURE(SourceWorld, "the shipped tables have no faults") {
  Validate();
  CHECK(TakeErrors().empty());
}

// Only findings of one type can merge, so three FindItemFails and two ItemLimits leave two
// entries, in the order in which each type first came. The cast below relies on that order. Of the
// limits 30 and 50 the higher one remains.
TEST_CASE_FIXTURE(World, "equal findings become one") {
  const auto finder = New<Finder>();
  for (const char* quest : {"12", "13", "1"}) finder->Find(New<FindItemFail>(5, quest));
  finder->Find(New<ItemLimit>(5, 30, "a"));
  finder->Find(New<ItemLimit>(5, 50, "b"));
  REQUIRE(finder->Errors.size() == 2);
  CHECK(finder->Errors[0]->ToHumanReadableString() == "[12, 13]: required item 5 which is impossible to get");
  CHECK(static_cast<ItemLimit&>(*finder->Errors[1]).Limit == 50);
}

// Of the five spaces four become two tabs and the fifth stays.
TEST_CASE("source files are indented by tabs") {
  CHECK(XmlFormatFixer::FixXmlText("<a>\n     <b />\n</a>\n") == "<a>\n\t\t <b/>\n</a>\n");
}

// The flag is written once as 1 and once as true, and both must be gone from the file. The quest
// collects 260 of item 102 while its limit is 200, so the limit has to rise to 260.
TEST_CASE_FIXTURE(SourceWorld, "flags and limits are mended in the source files") {
  Validate({{"quests_mob.xml", R"(<Quests>
  <quest id="1">
    <personage>mayor</personage><icon>i</icon><awards/>
    <exercises>
      <exercise><type>make_production</type><itemId>2101</itemId><remove>1</remove></exercise>
      <exercise><type>make_production</type><itemId>2101</itemId><remove>true</remove></exercise>
      <exercise><type>collect_items</type><itemId>102</itemId><value>260</value></exercise>
    </exercises>
  </quest>
</Quests>
)"}});
  CHECK_FALSE(Source("quests_mob.xml").contains("<remove>"));
  // Parsed anew from disk, so this sees what the validators saved.
  const SourceXml items(InFolder(folder, "items.xml"));
  CHECK(NumberIn(items.Row(102).child("limit")) == 260);
  const auto errors = TakeErrors();
  REQUIRE_FALSE(errors.empty());
  // The summary with all findings is expected as the last error.
  const std::string& all = errors.back();
  CHECK(all.starts_with("Fix all reported issues before continue.\n"));
  CHECK(all.contains("[validator]: item 102 limit was automatically changed from 200 to 260"));
  CHECK(all.contains("[validator]: one of exercises from quest 1 was automatically fixed. "));
}

// Each table carries its own faults: a building that unlocks at level 10 for a quest of level 5,
// an id that exists nowhere, products unknown to the store, and a probability one above the
// maximum. The columns count from 1 and point at the first letter of the element's name: in
// actions.xml 29 characters and a '<' come before google_play, which gives 1:31.
TEST_CASE_FIXTURE(SourceWorld, "what players could not do or buy is found") {
  Validate({{"quests_mob.xml",
             R"(<Quests><quest id="1"><personage>mayor</personage><icon>i</icon><awards/><level>5</level>
      <exercises><exercise><type>have_building</type><itemId>44</itemId></exercise>
      <exercise><type>have_building</type><itemId>77</itemId></exercise>
      <exercise><type>collect_items</type><itemId>104</itemId></exercise></exercises></quest></Quests>)"},
            {"productions.xml", "<items/>"},
            {"actions.xml", R"(<actions><action id="1"><IAP><google_play>gold</google_play></IAP></action>
      <action id="2"><IAP><ios>gold</ios></IAP></action>
      <action id="3"><oldPrice><google_play>more_gold</google_play></oldPrice></action></actions>)"},
            {"cutScenes.xml",
             R"(<scenes><scene id="3"><exercise><type>quest_ready</type></exercise><awards/><dialogs/>
      <probability>101</probability><repitable>true</repitable></scene></scenes>)"}});
  const auto errors = TakeErrors();
  const auto all =
      std::ranges::find_if(errors, [](const std::string& line) { return line.starts_with("Fix all"); });
  // Must end the test on failure, since all is dereferenced below. The checks in the loop go on
  // instead and name each finding that is missing.
  REQUIRE(all != errors.end());
  for (const char* finding :
       {"quests_mob.xml:2:55 [1]:  listed quests (from 'quests.xml' file) require building 44 access on "
        "level 5, but unlock level for this building is: 10",
        "quests_mob.xml:3:44 [1]: references building/mapobject 77 which doesn't exists",
        "quests_mob.xml:4:44 [quests.xml:quest1]: required item 104",
        "actions.xml:1:31 Android: IAP is not defined: gold", "Android: IAP is not defined: more_gold",
        "cutScenes.xml:2:8 wrong probability Id = 3",
        "cutScenes.xml:2:38 QuestReady wrong Repitable Id = 3"}) {
    CHECK_MESSAGE(all->contains(finding), std::string(finding));
  }
  // This one is looked for among the logged lines themselves, not inside the summary.
  CHECK(Vestra::Contains(errors, "quests_mob.xml:4:8 Quest 1. Exercise 2. Item 104 has bad drop."));
}
