/*
 * Fills a table from the bytes of a configuration file and keeps the list of the known tables.
 * DbByContent chooses the reader by the extension and by whether the table has a loader of its
 * own; the private methods pass the type, root and file name from the description to the
 * platform's readers. The table travels as a void pointer, so it must really be of the type that
 * the description names.
 */
#include "city/config/configs_lib/producer.h"

#include <algorithm>

#include "city/config/configs_lib/economy_tables.h"
#include "city/config/configs_lib/entity_tables.h"
#include "city/config/configs_lib/inflection_tables.h"
#include "city/config/configs_lib/item_tables.h"
#include "city/config/configs_lib/map_tables.h"
#include "city/config/configs_lib/progress_tables.h"
#include "city/config/configs_lib/scene_tables.h"
#include "platform/data/json.h"
#include "platform/data/text_encoding.h"
#include "platform/data/xml.h"
#include "platform/text/texts.h"

namespace ConfigsLib {

using namespace platform;

namespace {

template <class... Tables>
std::vector<ConfigDescription> DescriptionsOf() {
  return {descriptionOf<Tables>...};
}

}  // namespace

// Built on the first call and kept until the program ends, so references to it stay valid. Loading
// by type does not need this list: DbByContent<T> takes descriptionOf<T> directly.
const std::vector<ConfigDescription>& ConfigDescriptions() {
  static const std::vector<ConfigDescription> descriptions =
      DescriptionsOf<DbAchievements, DbActions, DbBankAndroid, DbBankIos, BuildingsDbEntities, DbCharacters,
                     DbConstants, Db::DbCraft, DbScenes, DbDailyBonus, DecorDbEntities, DbDisastersRoot,
                     DbEnergyClient, DbEvents, DbExpansions, DbFriendLimits, Db::DbMarketData, DbInflections,
                     DbItems, DbLevels, DbLocations, DbMap, MapObjectsDbEntities, DbProductions,
                     DbQuestUpgrades, DbQuests, DbRegularRndQuest, DbResourceExchange, DbSkins, DbSkipCosts,
                     DbSpeedupCosts, DbStickerbook, DbStickers>();
  return descriptions;
}

void Producer::DbByContent(const ConfigDescription& description, void* table, std::string_view byteContent,
                           std::string_view extension) {
  const auto log = [&](std::string_view how) { Log("Producer.DbByContent({}): {}", description.Name, how); };
  // This comes before the decoding because the bytes of the binary form are no text. It also goes
  // before a loader of the table's own, so a ".db" of DbMap does not reach LoadDb.
  if (extension == ".db") {
    log("binary serializer");
    return FromMemoryStream(description, table, byteContent);
  }
  const std::string text = DecodeText(byteContent);
  // Tested before the extension, so a table with LoadDb gets its text whatever the file is called.
  // The comparison below is exact: ".XML" or an empty extension ends at the JSON reader.
  if (description.LoadDb) {
    log("custom text factory");
    description.LoadDb(table, text);
  } else if (extension == ".xml") {
    log("xml serializer");
    DbByXmlContent(description, table, text);
  } else {
    log("json serializer");
    DbByJsonContent(description, table, text);
  }
}

void Producer::FromMemoryStream(const ConfigDescription& description, void* table, std::string_view bytes) {
  ReadBinary(bytes, description.Type, table, description.Config.ConfigFileName);
}

void Producer::DbByXmlContent(const ConfigDescription& description, void* table, std::string_view content) {
  const ClientConfig& config = description.Config;
  ReadXml(content, description.Type, table,
          {.root = config.Root, .row = config.Row, .file = config.ConfigFileName});
}

void Producer::DbByJsonContent(const ConfigDescription& description, void* table, std::string_view content) {
  const std::string_view file = description.Config.ConfigFileName;
  JsonReader reader(content, file);
  ReadJson(reader, description.Type, table, {.anyCase = false, .file = file});
  reader.End();
}

// Works on plain numbers so that one search serves the templates for all enums, which cast the
// result back. The first entry with the same XML name wins, and "FINISH_BUILDING" finds
// finish_building.
std::int64_t Producer::EnumValue(const EnumNames& names, std::string_view type, std::string_view value) {
  const auto isSame = [value](const EnumNames::Entry& entry) { return EqualInAnyCase(entry.InXml(), value); };
  const auto found = std::ranges::find_if(names.Entries(), isSame);
  // Raise must not return, since found points past the last entry here.
  if (found == names.Entries().end()) {
    Raise("No XmlEnumAttribute code exists for type {} corresponding to value of {}", type, value);
  }
  return found->value;
}

}  // namespace ConfigsLib
