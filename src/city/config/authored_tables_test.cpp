/*
 * Follows every reference in the shipped XML tables to the thing it names. The tables are first
 * loaded into the databases, then FileCheck walks the raw XML of each file and asks those
 * databases, the texts and the pictures whether a value exists. The lists meanings and targets say
 * what an element or a task refers to, and further rules look for rows that load well but make no
 * sense in play. Faults are gathered in a Problems list, each with its place in the file, and
 * reported together. The last tests look at the loaded quests instead of the XML.
 */
#include <pugixml.hpp>
#include <set>
#include <span>

#include "city/config/configs_lib/producer.h"
#include "city/config/database/testing.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/ground/expansions_db.h"
#include "city/config/ground/locations_db.h"
#include "city/config/ground/map_db.h"
#include "city/config/languages/localization.h"
#include "city/config/prices/market_data_db.h"
#include "city/config/progress/levels_db.h"
#include "city/config/quests/characters_db.h"
#include "city/config/quests/quests_db.h"
#include "city/config/testing.h"
#include "core/resources/models/model_templates.h"
#include "platform/data/faults.h"
#include "platform/data/xml.h"
#include "platform/draw/pictures/pictures.h"

// Reads all tables of the city that ship with the game, and finds whatever leads nowhere.
using namespace platform;
using namespace Ostrel;

namespace {

// The XML holds ids as text, and the lookups by number below turn them here.
int Number(std::string_view text) {
  int number = 0;
  FromText(typeOf<int>, &number, text);
  return number;
}

bool IsEntity(std::string_view id) { return static_cast<bool>(TheDataBase().GetEntityData(Number(id))); }
bool IsItem(std::string_view id) { return static_cast<bool>(TheDataBase().GetItemData(Number(id))); }
bool IsLevel(std::string_view id) { return static_cast<bool>(TheDataBase().GetLevelData(Number(id))); }
bool IsQuest(std::string_view id) {
  return static_cast<bool>(TheDataBase().QuestsDB->GetQuestDescription(Number(id)));
}
// Such an id holds a building and an item. Both parts have to fit: the building must exist and
// have BuildingData, and the item must be among its productions. LevelFor relies on this before it
// follows the same pointers.
bool IsProduction(std::string_view id) {
  const int production = Number(id);
  const auto building = TheDataBase().GetEntityData(Production::GetBuildingIdFromProductionId(production));
  return building && building->BuildingData &&
         building->BuildingData->Productions.contains(Production::GetItemIdFromProductionId(production));
}

// What the elements of all tables name.
struct Meaning {
  // Fills the message "there is no ...", so it reads as a noun without an article.
  std::string_view what;
  // A plain function pointer, so the lambdas in the lists cannot capture anything.
  bool (*exists)(std::string_view value);
  // Names of elements in meanings, but types of tasks in targets.
  std::set<std::string_view> elements;
};
// An element is looked up here by its name alone, in whichever table it stands, and one that is
// not listed goes unchecked. So <parent>99</parent> is taken for a quest, IsQuest finds none, and
// the note says: parent: there is no quest "99".
const Meaning meanings[] = {
    {"entity",
     IsEntity,
     {"needBuilding", "upgradesFrom", "startBuildingId", "finishBuildingId", "entityId", "buildingId"}},
    {"quest", IsQuest, {"quest", "questId", "parent", "needQuest"}},
    {"character",
     [](std::string_view id) { return static_cast<bool>(TheDataBase().CharactersDB->GetCharacterData(id)); },
     {"personage"}},
    {"text", HasText, {"locKey", "locKeyName", "firstName", "lastName", "packageName", "IAP_NAME"}},
    {"product",
     [](std::string_view id) { return MarketDataDb::Instance().HasAndroidIap(id); },
     {"IAP", "google_play"}},
    {"product of the other store",
     [](std::string_view id) { return MarketDataDb::Instance().HasIosIap(id); },
     {"ios"}},
    {"item", IsItem, {"itemId"}},
    {"level", IsLevel, {"level"}},
    {"location",
     [](std::string_view id) { return TheDataBase().GetLocationDatas().contains(id); },
     {"needLocation", "locationId"}},
    {"piece of land",
     [](std::string_view id) { return TheDataBase().MapDB->GetExpansionData(Number(id)) != nullptr; },
     {"ex"}},
    {"picture", [](std::string_view name) { return HasPicture(name); }, {"icon", "questIcon", "photoIcon"}},
};

// What the target of a task is.
const Meaning targets[] = {
    {"entity",
     IsEntity,
     {"build_building", "have_building", "build_decoration", "have_decoration", "upgrade_building"}},
    {"production", IsProduction, {"make_production", "start_production"}},
    {"item", IsItem, {"collect_items", "find_items"}},
};

// From which level on a player can do what a task asks for.
int LevelFor(pugi::xml_node task) {
  // A target that does not exist gives level 1, because Check notes it already and a second note
  // would only confuse.
  const std::string_view type = task.child_value("type"), target = task.child_value("itemId");
  if (type.ends_with("_production") && IsProduction(target)) {
    const auto building =
        TheDataBase().GetEntityData(Production::GetBuildingIdFromProductionId(Number(target)));
    const int production = Production::GetItemIdFromProductionId(Number(target));
    // The player needs the building and the production in it, so the later of both levels counts:
    // a building from level 5 with a production from level 8 gives 8. A building without a level
    // is there from level 1.
    return std::max(building->UnlockData.Level.value_or(1),
                    building->BuildingData->Productions.Get(production).Level);
  }
  // Of the tasks about entities, only those that build something are held to a level; having or
  // upgrading one gives 1.
  const bool isBuilt = type.starts_with("build_") && IsEntity(target);
  return isBuilt ? TheDataBase().GetEntityData(Number(target))->UnlockData.Level.value_or(1) : 1;
}

// Checks one file. The databases must have been loaded from the same text, since the XML here is
// only walked, and its ids are looked up there.
class FileCheck {
 public:
  FileCheck(Problems& problems, std::string_view file, std::string_view text)
      : problems_(problems), file_(file), text_(text) {}

  void Run() {
    pugi::xml_document document;
    // A text that cannot be parsed ends the test at once, as there are no rows to check.
    REQUIRE(document.load_buffer(text_.data(), text_.size()));
    // The views point into the document, which is declared before the set and outlives it. One set
    // serves the whole file, so rows with different element names must not share an id either.
    std::set<std::string_view> ids;
    for (const auto row : document.document_element().children()) {
      const std::string_view id = row.attribute("id").value();
      if (!id.empty() && !ids.insert(id).second) Note(row, Format("there is a row {} already", id));
      Check(row);
      CheckNames(row);
      CheckRules(row);
    }
  }

 private:
  void Check(pugi::xml_node element) {
    const std::string_view name = element.name(), value = element.child_value();
    // What the itemId of an exercise means depends on the type next to it: with build_building it
    // is an entity, with collect_items an item. The type then serves as the key, and targets
    // replaces meanings.
    const bool isTarget = name == "itemId" && element.parent().name() == std::string_view("exercise");
    const std::string_view key = isTarget ? element.parent().child_value("type") : name;
    // Only elements that begin with text have a value to look up; those that hold further
    // elements, or nothing, are passed over.
    if (element.first_child().type() == pugi::node_pcdata) {
      for (const Meaning& meaning : isTarget ? std::span<const Meaning>(targets) : std::span(meanings)) {
        if (meaning.elements.contains(key) && !meaning.exists(value))
          Note(element, Format("{}: there is no {} \"{}\"", name, meaning.what, value));
      }
    }
    for (const auto child : element.children())
      if (child.type() == pugi::node_element) Check(child);
  }

  // Rows have texts and pictures that are named by their ids.
  void CheckNames(pugi::xml_node row) {
    const int id = row.attribute("id").as_int();
    if (file_ == "buildings.xml" || file_ == "decor.xml" || file_ == "mapobjects.xml") {
      NeedText(row, Localization::GetEntityNameTag(id));
      // The model may exist under either suffix, but the picture for the menus always needs the
      // ending _thumb. A missing model and a missing picture give the same note.
      const std::string model = row.child_value("model");
      const bool hasModel =
          ModelTemplates::Exists(model + "_se_pref") || ModelTemplates::Exists(model + "_pref");
      if (!hasModel || !HasPicture(model + "_thumb"))
        Note(row, Format("there is no picture of \"{}\"", model));
      if (row.child_value("buildingType") == std::string_view("special_event"))
        NeedText(row, Format("#NEED_BUILDING_{}", id));
    }
    if (file_ == "skins.xml") NeedText(row, Localization::GetSkin(id));
    if (file_ == "events.xml") {
      // A party needs both texts, so event 3 asks for #EXERCISE_HAVE_PARTY_3 and
      // #EXERCISE_LAUNCH_PARTY_3.
      for (const char* verb : {"HAVE", "LAUNCH"}) NeedText(row, Format("#EXERCISE_{}_PARTY_{}", verb, id));
    }
    if (file_ == "items.xml") {
      NeedText(row, Localization::GetItem(id));
      // The picture of an item bears the model's name itself, without an ending.
      if (!HasPicture(row.child_value("model"))) Note(row, "there is no picture of it");
    }
    if (file_ == "quests_mob.xml") {
      // Quest 101 needs #QUEST_101_NAME, #QUEST_101_DIALOG and #QUEST_101_COMPLETE.
      for (const char* part : {"NAME", "DIALOG", "COMPLETE"}) NeedText(row, Format("#QUEST_{}_{}", id, part));
    }
  }
  void NeedText(pugi::xml_node row, std::string_view key) {
    if (!HasText(key)) Note(row, Format("there is no text {}", key));
  }

  // What the tables accept, and players would be stuck with.
  void CheckRules(pugi::xml_node row) {
    const int id = row.attribute("id").as_int();
    if (file_ == "buildings.xml") {
      // Follows both pointers unchecked: each row of this file has to be loaded as an entity with
      // BuildingData.
      const EntityBuildingData& building = *TheDataBase().GetEntityData(id)->BuildingData;
      if (!building.BuildSteps) Note(row, "without buildingSteps it never begins to work");
      using enum BuildingType;
      // Buildings of other types may go without productions.
      const bool isProducer =
          building.Type == Simple || building.Type == Factory || building.Type == Business;
      if (isProducer && building.Productions.empty()) Note(row, "it produces nothing");
    }
    if (file_ == "items.xml" && row.child("money") && row.child("cash"))
      Note(row.child("cash"), "it costs money already");
    // The last level has to say -1 for its experience. If it said 700, the player would collect
    // towards a level that has no row.
    if (file_ == "levels.xml" && TheDataBase().GetLevelData(id)->TotalExpToNextLevel &&
        !TheDataBase().GetLevelData(id + 1)) {
      Note(row.child("expToNextLevel"), "there is no next level");
    }
    if (file_ == "expansions.xml" && row.name() == std::string_view("basic")) CheckPricesOfLand(row);
    if (file_ == "quests_mob.xml") {
      for (const auto task : row.child("exercises").children()) {
        // A quest without a level counts as level 1, which is also the least that LevelFor
        // returns, so tasks without a demand pass.
        if (LevelFor(task) > std::max(1, row.child("level").text().as_int()))
          Note(task, "it cannot be done at the level of its quest");
      }
      if (row.child_value("questGroupType") == std::string_view("main")) CheckOrderOfStory(row);
    }
    if (file_ == "craft.xml") CheckPriceOfProduct(row);
  }
  // The player is told the level of the next chapter.
  void CheckOrderOfStory(pugi::xml_node chapter) {
    // A chapter may have several parents, and each is compared. Equal levels are fine, and a
    // parent that does not exist is left to Check.
    for (const auto parent : chapter.children("parent")) {
      const auto before = TheDataBase().QuestsDB->GetQuestDescription(parent.text().as_int());
      if (before && before->Level.value_or(0) > chapter.child("level").text().as_int())
        Note(parent, "that chapter begins at a later level");
    }
  }
  void CheckPriceOfProduct(pugi::xml_node recipe) {
    const auto priceOf = [](pugi::xml_node item) {
      // The price of one piece times the count, in diamonds.
      const int each = TheDataBase().GetItemData(item.child("itemId").text().as_int())->CashPrice;
      return each * item.child("count").text().as_int();
    };
    int parts = 0;
    for (const auto part : recipe.child("items").children()) parts += priceOf(part);
    const int price = priceOf(recipe.child("production"));
    // A product without a price in diamonds is not compared, and one that costs as much as its
    // parts passes. At 8 diamonds for the product and 25 for the parts, buying the product would
    // be far cheaper than making it.
    if (price > 0 && price < parts)
      Note(recipe, Format("it costs {} diamonds, and its parts {}", price, parts));
  }
  void CheckPricesOfLand(pugi::xml_node prices) {
    const ExpansionsDB& land = TheDataBase().GetExpansionsData();
    // Prices belong to the order of purchase, not to a certain piece. Pieces that are exceptions
    // or extras are skipped without being counted, so three ordinary pieces and one exception need
    // the prices 1 to 3.
    int purchase = 0;
    for (const ExpansionData& piece : TheDataBase().MapDB->Expansions()) {
      if (land.IsExceptionExpansion(piece.Id) || land.IsExtraExpansion(piece.Id)) continue;
      if (!land.BaseExpansionsData.contains(++purchase))
        Note(prices, Format("purchase {} has no price", purchase));
    }
  }

  void Note(pugi::xml_node element, std::string_view what) {
    // The offset counts from the start of the parsed text, so text_ must be exactly what Run
    // loaded, or the line and column would be wrong.
    problems_.push_back(
        Format("{} {}", PlaceInText(text_, static_cast<std::size_t>(element.offset_debug()), file_), what));
  }

  // The caller owns the list and both texts, and they have to outlive the check.
  Problems& problems_;
  const std::string_view file_, text_;
};

// All elements are known, and their values fit.
void CheckMembers(const ConfigsLib::ConfigDescription& table, Problems& problems) {
  // The callback is a plain function that gets only a pointer, so the table and the list travel in
  // this pair. It stays on the stack, where the callback uses it during the call.
  std::pair<const ConfigsLib::ConfigDescription&, Problems&> given(table, problems);
  table.Type.with(&given, [](void* context, void* value) {
    const auto& [table, problems] = *static_cast<decltype(given)*>(context);
    // The value that is read serves only to try the reading; what counts are the problems found on
    // the way.
    ReadXml(ShippedTables().at(std::string(table.Config.ConfigFileName)), table.Type, value,
            {.root = table.Config.Root,
             .row = table.Config.Row,
             .allNamesKnown = true,
             .problems = &problems,
             .file = table.Config.ConfigFileName});
  });
}

}  // namespace

TEST_CASE_FIXTURE(TablesWorld, "all that the city's tables name is there") {
  Problems problems;
  for (const ConfigsLib::ConfigDescription& table : ConfigsLib::ConfigDescriptions()) {
    const std::string file(table.Config.ConfigFileName);
    if (file == "bank_ios.xml") continue;  // of another platform
    REQUIRE_MESSAGE(ShippedTables().contains(file), file);
    // Tables with a LoadDb of their own are not read here.
    if (!table.LoadDb) CheckMembers(table, problems);
  }
  // This has to come before FileCheck, which looks everything up in the databases.
  Load({}, true);
  // Only tables at the top are checked, not those in subfolders.
  for (const auto& [file, text] : ShippedTables())
    if (file.ends_with(".xml") && !file.contains('/')) FileCheck(problems, file, text).Run();
  // FAIL_CHECK does not stop the test, so one run shows all faults.
  for (const std::string& problem : problems) FAIL_CHECK(problem);
}

TEST_CASE_FIXTURE(TablesWorld, "a fault of a table is named by its file, line and column") {
  struct Case {
    // The text right is looked for in the shipped file and replaced by wrong, which has to cause
    // exactly this problem.
    std::string file, right, wrong, problem;
  };
  // The cases quote the shipped tables, so a change to those rows has to be followed here. In the
  // case of the craft table, the new parts stand before the recipe's own content, and they cost 25
  // because item 124 costs 25 once.
  for (const auto& [file, right, wrong, problem] : std::vector<Case>{
           {"quests_mob.xml", "<parent>101<", "<parent>99<", R"(parent: there is no quest "99")"},
           {"quests_mob.xml", "<exercise><type>build_building</type><value>1</value><itemId>11<",
            "<exercise><type>build_building</type><value>1</value><itemId>44<",
            "it cannot be done at the level of its quest"},
           {"quests_mob.xml", "<parent>142</parent> <level>15<", "<parent>135</parent> <level>15<",
            "that chapter begins at a later level"},
           {"craft.xml", R"(<item id="1">)",
            R"(<item id="1"><items><item><itemId>124</itemId><count>1</count></item></items>)",
            "it costs 8 diamonds, and its parts 25"},
           {"decor.xml", R"(<item id="1003">)", R"(<item id="1002">)", "there is a row 1002 already"},
           {"productions.xml", "<locKey>#PRODUCTION_2101<", "<locKey>#ROLLS<",
            R"(locKey: there is no text "#ROLLS")"},
           {"levels.xml", "<expToNextLevel>-1<", "<expToNextLevel>700<", "there is no next level"}}) {
    std::string text = ShippedTables().at(file);
    // If the quoted text is no longer in the table, replace throws below.
    const std::size_t at = text.find(right);
    // Replaces within text itself, so the databases and the FileCheck below see the same altered
    // table.
    Load({{file, text.replace(at, right.size(), wrong)}});
    Problems problems;
    FileCheck(problems, file, text).Run();
    // Each right begins with "<", and the place of an element is that of its name, one character
    // further. Comparing the whole list also proves that the change causes no second problem.
    CHECK(problems == Problems{PlaceInText(text, at + 1, file) + " " + problem});
  }
}

TEST_CASE_FIXTURE(TablesWorld, "every task of the quests can be read") {
  Load();
  for (const auto& [id, quest] : tables.QuestsDB->Quests) {
    for (const Ptr<ExerciseDescription>& task : quest->Exercises) {
      // The hint is a function that may be empty, and then a harmless text takes its place.
      const auto hint = task->GetActionHintText();
      for (const std::string& text : {task->GetDescriptionText(), hint ? hint() : "No hint"}) {
        // A value that is missing from a sentence leaves such traces: nothing at all, a space at
        // the end, two in a row or empty brackets. A "#" is left where a key was not replaced by
        // its text.
        const bool hasGap = text.empty() || text.ends_with(' ') || text.contains("  ") || text.contains("()");
        CHECK_MESSAGE(!(hasGap || text.contains('#')), "quest ", id, ": ", text);
      }
      // The usual words ask him to own that much, and he would be surprised to see it go.
      using enum ExerciseType;
      // Only tasks that take away money or goods go on to the two checks below.
      if (!task->Remove || (task->Type != CollectMoney && task->Type != CollectGoods)) continue;
      CHECK_MESSAGE(!task->LocKey.empty(), "quest ", id, " has to say that it takes what it asks for");
      // The amount has to appear in plain digits, as to_string writes it.
      CHECK_MESSAGE(task->GetDescriptionText().contains(std::to_string(*task->Value)), "quest ", id);
    }
  }
}

// Such a task hears only the step to that level, and both games lift the level before some quest begins.
TEST_CASE_FIXTURE(TablesWorld, "no quest waits for a level that may have passed already") {
  Load();
  for (const auto& [id, quest] : tables.QuestsDB->Quests)
    for (const Ptr<ExerciseDescription>& task : quest->Exercises)
      CHECK_MESSAGE(task->Type != ExerciseType::LevelReached, id);
}
