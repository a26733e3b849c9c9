#include <benchmark/benchmark.h>

#include "city/config/configs_lib/entity_tables.h"
#include "city/config/configs_lib/quest_tables.h"
#include "city/config/database/content_loader.h"

// A configuration as large as that of a city with years of content.
namespace {

using namespace platform;
using namespace Ostrel;

std::string Repeated(int count, std::string_view root, std::string_view row) {
  std::string text = Format("<{}>", root);
  for (int i = 0; i < count; ++i) text += Format(row, i);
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
      R"(<quest id="{}"><personage>ann</personage><icon>house</icon><level>3</level>
    <exercises><exercise><type>build_building</type><value>1</value><itemId>5</itemId></exercise></exercises>
    <awards><resource><type>money</type><count>50</count></resource></awards><parent>1</parent></quest>)";
  return Zip({{"buildings.xml", Repeated(2000, "items", entity)},
              {"decor.xml", Repeated(2000, "items", entity)},
              {"quests_mob.xml", Repeated(4000, "Quests", quest)}});
}

void ConfigurationTables(benchmark::State& state) {
  const std::string archive = Archive();
  for (auto _ : state) {
    ZipContentLoader loader(LoadExtractedMode::FromMemory);
    loader.ExtractArchive(archive);
    loader.Process(*New<ConfigDbHandler<ConfigsLib::BuildingsDbEntities>>());
    loader.Process(*New<ConfigDbHandler<ConfigsLib::DecorDbEntities>>());
    loader.Process(*New<ConfigDbHandler<ConfigsLib::DbQuests>>());
    Sweep();
  }
}
BENCHMARK(ConfigurationTables)->Unit(benchmark::kMillisecond);

}  // namespace
