/*
 * Measures loading a full set of configuration tables from a zip archive held in memory. The
 * archive is put together once: the shipped tables, with buildings, decor and quests replaced by
 * long generated ones. Each pass then unpacks it, fills the global database from it and empties
 * that again.
 */
#include <benchmark/benchmark.h>

#include "city/config/database/content_loader.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/database/shipped_tables.h"

// A configuration as large as that of a city with years of content.
namespace {

using namespace platform;
using namespace Ostrel;

// Puts count copies of the row between the tags of the root, numbered from first on: count 2 and
// first 1000 give the ids 1000 and 1001.
std::string Repeated(int count, std::string_view root, std::string_view row, int first = 0) {
  std::string text = Format("<{}>", root);
  for (int i = 0; i < count; ++i) text += Format(row, first + i);
  return text + Format("</{}>", root);
}

std::string Archive() {
  constexpr std::string_view entity = R"(<item id="{}"><model>house</model><width>2</width><height>2</height>
    <userData><unmovable>1</unmovable></userData><shopPage>houses</shopPage><unique>0</unique>
    <price><resource><type>money</type><count>100</count></resource></price><buildingType>simple</buildingType>
    <buildingSteps>2</buildingSteps><needStepResources><step id="1"><buildTime>60</buildTime></step></needStepResources>
    <productionItems><resource><type>money</type><count>5</count></resource></productionItems>
    <productionTime>60</productionTime><level>3</level><version>2.15.3</version></item>)";
  constexpr std::string_view quest =
      R"(<quest id="{}"><personage>mayor</personage><icon>house</icon><level>3</level>
    <exercises><exercise><type>build_building</type><value>1</value><itemId>5</itemId></exercise></exercises>
    <awards><resource><type>money</type><count>50</count></resource></awards><parent>1</parent></quest>)";
  std::map<std::string, std::string> files = ShippedTables();
  files["buildings.xml"] = Repeated(1000, "items", entity);
  // The decor starts at 1000, right after the ids 0 to 999 of the buildings, so no id occurs in
  // both tables.
  files["decor.xml"] = Repeated(2000, "items", entity, 1000);
  files["quests_mob.xml"] = Repeated(4000, "Quests", quest);
  std::vector<ZipEntry> entries;
  for (const auto& [name, content] : files) entries.push_back({name, content});
  return Zip(entries);
}

void ConfigurationTables(benchmark::State& state) {
  const std::string archive = Archive();
  for (auto _ : state) {
    ZipContentLoader loader(LoadExtractedMode::FromMemory);
    loader.ExtractArchive(archive);
    TheDataBase().DoProcess(loader);
    // The database outlives the pass, so it's emptied for the next one; this and the sweep are
    // part of the measured time.
    TheDataBase().Clear();
    Sweep();
  }
}
BENCHMARK(ConfigurationTables)->Unit(benchmark::kMillisecond);

}  // namespace
