#include <pugixml.hpp>
#include <set>
#include <span>

#include "city/config/configs_lib/producer.h"
#include "city/config/database/testing.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/localization.h"
#include "city/config/prices/market_data_db.h"
#include "city/config/quests/characters_db.h"
#include "city/config/quests/quests_db.h"
#include "platform/content/content.h"
#include "platform/data/faults.h"
#include "platform/data/xml.h"
#include "platform/draw/pictures/pictures.h"

// Reads all tables of the city that ship with the game, and finds whatever leads nowhere.
using namespace platform;
using namespace Ostrel;

namespace {

const DataBaseController& Tables() { return *DataBaseController::Instance; }
int Number(std::string_view text) {
  int number = 0;
  FromText(typeOf<int>, &number, text);
  return number;
}

bool HasText(std::string_view key) {
  static const JsonObject texts =
      JsonObject::Parse(*ReadContent("texts/lang_english.json"))["English"].AsObject();
  return texts.Contains(key) || texts.Contains(std::string(key) + "_MOBILE");
}
bool IsEntity(std::string_view id) { return static_cast<bool>(Tables().GetEntityData(Number(id))); }
bool IsItem(std::string_view id) { return static_cast<bool>(Tables().GetItemData(Number(id))); }
bool IsQuest(std::string_view id) {
  return static_cast<bool>(Tables().QuestsDB->GetQuestDescription(Number(id)));
}
bool IsProduction(std::string_view id) {
  const int production = Number(id);
  const auto building = Tables().GetEntityData(Production::GetBuildingIdFromProductionId(production));
  return building && building->BuildingData &&
         building->BuildingData->Productions.contains(Production::GetItemIdFromProductionId(production));
}

// What the elements of all tables name.
struct Meaning {
  std::string_view what;
  bool (*exists)(std::string_view value);
  std::set<std::string_view> elements;
};
const Meaning meanings[] = {
    {"entity",
     IsEntity,
     {"needBuilding", "upgradesFrom", "startBuildingId", "finishBuildingId", "entityId", "buildingId"}},
    {"quest", IsQuest, {"quest", "questId", "parent", "needQuest"}},
    {"character",
     [](std::string_view id) { return static_cast<bool>(Tables().CharactersDB->GetCharacterData(id)); },
     {"personage"}},
    {"text", HasText, {"locKey", "locKeyName", "firstName", "lastName", "packageName", "IAP_NAME"}},
    {"product", [](std::string_view id) { return MarketDataDb::Instance().HasAndroidIap(id); }, {"IAP"}},
    {"item", IsItem, {"itemId"}},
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

class FileCheck {
 public:
  FileCheck(Problems& problems, std::string_view file, std::string_view text)
      : problems_(problems), file_(file), text_(text) {}

  void Run() {
    pugi::xml_document document;
    REQUIRE(document.load_buffer(text_.data(), text_.size()));
    for (const auto row : document.document_element().children()) Check(row);
  }

 private:
  void Check(pugi::xml_node element) {
    const std::string_view name = element.name(), value = element.child_value();
    const bool isTarget = name == "itemId" && element.parent().name() == std::string_view("exercise");
    const std::string_view key = isTarget ? element.parent().child_value("type") : name;
    if (element.first_child().type() == pugi::node_pcdata) {
      for (const Meaning& meaning : isTarget ? std::span<const Meaning>(targets) : std::span(meanings)) {
        if (meaning.elements.contains(key) && !meaning.exists(value))
          Note(element, Format("{}: there is no {} \"{}\"", name, meaning.what, value));
      }
    }
    for (const auto child : element.children())
      if (child.type() == pugi::node_element) Check(child);
    if (element.parent() == element.root().first_child()) CheckNames(element);
  }

  // Rows have texts and pictures that are named by their ids.
  void CheckNames(pugi::xml_node row) {
    const int id = row.attribute("id").as_int();
    if (file_ == "buildings.xml" || file_ == "decor.xml") {
      NeedText(row, Localization::GetEntityNameTag(id));
      const std::string model = row.child_value("model");
      if (!HasPicture(model + "_se_pref")) Note(row, Format("there is no picture of \"{}\"", model));
    }
    if (file_ == "items.xml") {
      NeedText(row, Localization::GetItem(id));
      if (!HasPicture(row.child_value("model"))) Note(row, "there is no picture of it");
    }
    if (file_ == "quests_mob.xml") {
      for (const char* part : {"NAME", "DIALOG", "COMPLETE"}) NeedText(row, Format("#QUEST_{}_{}", id, part));
    }
  }
  void NeedText(pugi::xml_node row, std::string_view key) {
    if (!HasText(key)) Note(row, Format("there is no text {}", key));
  }

  void Note(pugi::xml_node element, std::string_view what) {
    problems_.push_back(
        Format("{} {}", PlaceInText(text_, static_cast<std::size_t>(element.offset_debug()), file_), what));
  }

  Problems& problems_;
  const std::string_view file_, text_;
};

// All elements are known, and their values fit.
void CheckMembers(const ConfigsLib::ConfigDescription& table, Problems& problems) {
  std::pair<const ConfigsLib::ConfigDescription&, Problems&> given(table, problems);
  table.Type.with(&given, [](void* context, void* value) {
    const auto& [table, problems] = *static_cast<decltype(given)*>(context);
    ReadXml(ShippedTables().at(std::string(table.Config.ConfigFileName)), table.Type, value,
            {.root = table.Config.Root,
             .row = table.Config.Row,
             .allNamesKnown = true,
             .problems = &problems,
             .file = table.Config.ConfigFileName});
  });
}

std::string Lines(const Problems& problems) {
  std::string lines;
  for (const std::string& problem : problems) lines += "\n" + problem;
  return lines;
}

}  // namespace

TEST_CASE_FIXTURE(TablesWorld, "all that the city's tables name is there") {
  Problems problems;
  for (const ConfigsLib::ConfigDescription& table : ConfigsLib::ConfigDescriptions()) {
    const std::string file(table.Config.ConfigFileName);
    if (file == "bank_ios.xml") continue;  // of another platform
    REQUIRE_MESSAGE(ShippedTables().contains(file), file);
    if (!table.LoadDb) CheckMembers(table, problems);
  }
  Load({}, true);
  for (const auto& [file, text] : ShippedTables())
    if (file.ends_with(".xml") && !file.contains('/')) FileCheck(problems, file, text).Run();
  CHECK_MESSAGE(problems.empty(), Lines(problems));
}
