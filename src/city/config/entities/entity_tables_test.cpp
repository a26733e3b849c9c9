/*
 * Loads small XML tables through the fixture and checks the finished entities, so reading the
 * rows, joining the tables and leaving out hidden entities are tested together. The first two
 * cases look at what a good load yields, including values that differ from what the row says. The
 * last one collects the messages of loads that must fail.
 */
#include "city/config/entities/entity_tables.h"

#include "city/config/database/testing.h"
#include "city/config/ground/locations_db.h"

using namespace platform;
using namespace Ostrel;

namespace {

std::string Items(std::string_view rows) { return Format("<items>{}</items>", rows); }

std::vector<BuildingStepType> TypesOf(const std::vector<BuildingStep>& steps) {
  std::vector<BuildingStepType> types;
  for (const BuildingStep& step : steps) types.push_back(step.Type);
  return types;
}

}  // namespace

TEST_CASE_FIXTURE(TablesWorld, "buildings have their steps, productions, slots and upgrades") {
  // Building 5 upgrades to 6, which is hidden, and 7 names 5 as what it upgrades from. So one load
  // covers a dropped upgrade, a hidden entity and a chain.
  Load({{"buildings.xml", Items(R"(
      <item id="5"><model>a</model><buildingSteps>3</buildingSteps><unique>1</unique>
        <buildingCountLimit>7</buildingCountLimit><door>se:0.5:1</door>
        <needStepResources><step id="2"><quest>7</quest><cooldown>60</cooldown></step><step id="3"/></needStepResources>
        <productionItems><resource><type>money</type><count>5</count></resource></productionItems>
        <productionTime>90</productionTime>
        <upgrades><building id="6"><needQuest>4</needQuest></building></upgrades></item>
      <item id="6"><model>b</model><buildingType>craftable</buildingType><upgradesFrom>5</upgradesFrom>
        <hiddenMobile>1</hiddenMobile></item>
      <item id="7"><model>c</model><buildingSteps>1</buildingSteps><upgradesFrom>5</upgradesFrom>
        <needStepResources><step id="2"/></needStepResources></item>)")},
        {"quest_upgrade.xml", "<questUpgrade/>"},
        {"quests_mob.xml", "<Quests/>"}});
  const Ptr<EntityData> first = tables.GetEntityData(5);
  const EntityBuildingData& building = *first->BuildingData;
  using enum BuildingStepType;
  // Step ids count from 1: step 2 has a quest and becomes Quest, step 3 has an empty row and stays
  // Click, and step 1 has no row and is Click as well.
  CHECK(TypesOf(*building.BuildSteps) == std::vector{Click, Quest, Click});
  CHECK((*building.BuildSteps)[1].Cooldown == TimeSpan::Seconds(60));
  // Being unique outweighs the limit of 7 in the row.
  CHECK(first->BuildingCountLimit == 1);
  CHECK(first->MapData.DoorData->dir == Direction::se);
  CHECK(first->MapData.DoorData->depth == 1);
  // The row says nothing of a road, so this is what an ordinary building gets by default.
  CHECK(first->MapData.NeedRoad);
  CHECK(building.Productions.Get(1).Time == TimeSpan::Seconds(90));
  CHECK(!building.ProductionSlots);
  CHECK(!building.Upgrade);  // it led to what phones do not have
  CHECK(!tables.GetEntityData(6));
  // Hiding takes 6 out of the joined table only; the table of its file still has it.
  const Ptr<EntityData> hidden = tables.BuildingsDb->GetBuildingData(6);
  CHECK(!hidden->BuildingData->BuildSteps);
  // A craftable building gets a slot though its row names none, while building 5 above has no
  // slots at all.
  CHECK(hidden->BuildingData->ProductionSlots->size() == 1);
  CHECK(tables.GetEntityData(7)->BaseUpgradeEntityId() == 5);
  CHECK(tables.GetEntityData(7)->IsUpgradeOf(5));
  // The base of a chain is not an upgrade of itself.
  CHECK_FALSE(first->IsUpgradeOf(5));
  CHECK(TakeErrors().size() == 1);  // building 7 has no second step
}

TEST_CASE_FIXTURE(TablesWorld, "obstacles and map objects stay where they are") {
  // Rock and tree have the same locations in their rows and differ in subtype, which shows what
  // being an obstacle changes. The id 1002 comes twice to show which row counts.
  Load({{"decor.xml", Items(R"(
      <item id="1001"><model>rock</model><subtype>obstacle</subtype><location>def,valley</location>
        <smartConnectionId>1</smartConnectionId><forbiddenZoneId>3</forbiddenZoneId></item>
      <item id="1002"><model>tree</model><subtype>decor</subtype><location>def,valley</location>
        <tags><tag id="trees">true</tag><tag id="city">false</tag></tags></item>
      <item id="1002"><model>later</model></item>)")},
        {"mapobjects.xml", Items(R"(<item id="3008"><model>square</model><userData><needRoad>1</needRoad>
        <base><model>old</model></base></userData></item>)")},
        {"quests_mob.xml", "<Quests/>"}});
  const Ptr<EntityData> rock = tables.GetEntityData(1001), tree = tables.GetEntityData(1002),
                        square = tables.GetEntityData(3008);
  CHECK_FALSE(rock->MapData.IsMovable);
  // The row allows only def and valley, but an obstacle ignores its locations and may stand in all
  // of them.
  CHECK(rock->MapData.IsAllowedInLocation("winter"));
  CHECK(rock->MapData.GetAvailableLocations() == tables.LocationsDB->AllLocations());
  // Both ids are given in the row and dropped for an obstacle.
  CHECK((!rock->MapData.SmartConnectionId && !rock->MapData.ForbiddenZoneId));
  // The row has no tags; the subtype alone sets this bit.
  CHECK(rock->ShopData->HasTag(DecorTag::obstacle));
  // A price that is present but empty differs from none: the obstacle has the first, the tree
  // below the second.
  CHECK((rock->DecorData->DestroyPrice && rock->DecorData->DestroyPrice->empty()));
  CHECK(tree->ViewData.Model == "tree");
  CHECK(tree->MapData.IsMovable);
  CHECK_FALSE(tree->MapData.IsAllowedInLocation("winter"));
  // A tag listed with the text false leaves its bit unset.
  CHECK((tree->ShopData->HasTag(DecorTag::trees) && !tree->ShopData->HasTag(DecorTag::city)));
  CHECK(!tree->DecorData->DestroyPrice);
  // The row has no smartConnectionId, yet this map object connects as a road.
  CHECK(square->MapData.SmartConnectionId == EntityMapData::SmartConnectionType::Road);
  CHECK((square->MapData.NeedRoad && !square->MapData.IsMovable && !square->ShopData));
  CHECK(square->BuildingData->IsMapObject);
  CHECK(square->UserData->baseModel == "old");
}

TEST_CASE_FIXTURE(TablesWorld, "entities that cannot be used end the load") {
  // Gives the message of the failed load, or "none" when it succeeds, so a load that wrongly
  // passes shows up as a plain mismatch of texts. Validation is off by default; the first two
  // failures below do not need it.
  const auto failure = [&](std::map<std::string, std::string> given, bool validate = false) -> std::string {
    try {
      Load(given, validate);
    } catch (const ValidateException& error) {
      return error.what();
    } catch (const Error& error) {
      return error.what();
    }
    return "none";
  };
  // Only the end is compared: the door's own message comes last, after the id that BuildingsDB
  // puts before it.
  CHECK(failure({{"buildings.xml", Items(R"(<item id="5"><model>a</model><door>se</door></item>)")}})
            .ends_with("Failed to create entity 5: \"se\" is no door"));
  // Decorations are joined before buildings, so an id found in both is reported against
  // buildings.xml.
  CHECK(failure({{"buildings.xml", Items(R"(<item id="1001"><model>a</model></item>)")}}) ==
        "buildings.xml: another table has an entity 1001 too");
  // An entity without a model fails only under validation, where the details go to the log and the
  // exception has this general text.
  CHECK(failure({{"buildings.xml", Items(R"(<item id="5"/>)")}}, true) == "Fix errors before continue.");
  // Entity 6 does not exist, so this passes the check of models and fails at the upgrade.
  CHECK(failure({{"buildings.xml",
                  Items(R"(<item id="5"><model>a</model><upgrades><building id="6"/></upgrades></item>)")}},
                true) == "Fix errors before continue.");
  CHECK(TakeReasons().size() == 3);
}
