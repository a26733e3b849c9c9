/*
 * Runs the whole load, from a published archive to the finished tables, and then breaks it in many
 * ways. ConfigWorld swaps one file among the shipped tables, publishes the archive, calls Init and
 * lets frames pass until the result is done. The last case works with the tables alone and damages
 * them file by file.
 */
#include "city/config/database/data_base_controller.h"

#include "city/config/bundles/bundle_files.h"
#include "city/config/database/testing.h"
#include "city/config/download/testing.h"
#include "city/config/languages/inflections.h"
#include "core/behaviours/game_load.h"
#include "platform/files/files.h"
#include "platform/files/zip.h"

using namespace platform;
using namespace Ostrel;

namespace {

struct ConfigWorld : ContentWorld {
  // Init hands its task to GameLoad::Instance, so the scene needs one before any load.
  ConfigWorld() { SceneObject::Make("Main").Add<Vestra::GameLoad>(); }

  // The shipped tables, with this one instead of theirs.
  bool LoadWith(std::string name, std::string content) {
    std::map<std::string, std::string> files = ShippedTables();
    files[name] = std::move(content);
    std::vector<ZipEntry> entries;
    for (const auto& [file, text] : files) entries.push_back({file, text});
    return Load(Zip(entries));
  }
  bool Load(std::string archive) {
    OuterSite::Instance().ConfigsData.MainName = "configs.db";
    // A case may load several archives in turn; the entries of the one before must not remain.
    OuterSite::Instance().ConfigsData.Items.clear();
    first->files[Published("configs.db")] = AddConfig("configs.db", std::move(archive));
    const auto result = TheDataBase().Init();
    FramesUntil(*this, [&] { return result->Done; });
    return result->Result;
  }
};

}  // namespace

TEST_CASE_FIXTURE(ConfigWorld,
                  "the configuration is built from its archive; whatever is wrong with it ends the waiting") {
  CHECK(LoadWith(
      "inflections.xml",
      R"(<inflections><English><form base="y"><main_plural>ies</main_plural></form></English></inflections>)"));
  // The form for the ending "y" gives "ies", so "cit{y}" becomes "cit" and "ies".
  CHECK(Inflections::InflectExpression("cit{y}", "main", "plural") == "cities");

  CHECK_FALSE(LoadWith("inflections.xml", "<inflections><English>"));
  const auto errors = TakeErrors();
  REQUIRE_FALSE(errors.empty());
  CHECK(errors[0].starts_with(
      "TextLoader.LoadViaLoader(Ostrel::Inflections) failed: last path=inflections.xml: "));
  CHECK_FALSE(Load(Zip({{"levels.xml", "<levels/>"}})));
  CHECK_FALSE(Load("no archive"));
  CHECK_FALSE(FileExists(BundleFiles::ExtraCacheDirPath() + "/configs.db"));  // the next start asks anew
  TakeErrors();

  OuterSite::Instance() = {};
  const auto result = TheDataBase().Init();
  // No frame has run since Init: with no site configured the load ends before Init returns.
  CHECK(result->Done);
  CHECK_FALSE(result->Result);
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(TablesWorld, "whichever table is broken, the error names its file") {
  const auto check = [&](const std::string& file, const std::string& content) {
    CAPTURE(content);
    CHECK_THROWS_WITH(Load({{file, content}}), doctest::Contains(file.c_str()));
    TakeErrors();
  };
  for (const ConfigsLib::ConfigDescription& table : ConfigsLib::ConfigDescriptions()) {
    const std::string file(table.Config.ConfigFileName);
    if (file == "bank_ios.xml") continue;  // of another platform
    const std::string& whole = ShippedTables().at(file);
    // Half of a file breaks off in the middle, so it cannot be parsed whichever table it is.
    check(file, whole.substr(0, whole.size() / 2));
  }
  // These three are well-formed, so it is their content that fails and not their syntax.
  check("bank_google_play.xml", "<billing/>");
  check("expansions.xml", "<expansions/>");
  check("mapobjects.xml", R"(<items><item id="11"><model>twin</model></item></items>)");
}
