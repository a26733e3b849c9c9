#pragma once

#include "city/config/database/content_loader.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/database/shipped_tables.h"
#include "platform/loop/world.h"

namespace Ostrel {

// Has all tables of the city. Files that are given stand in for the shipped ones.
struct TablesWorld : platform::World {
  // Why tables were refused: the errors without those that only tell how long it took.
  std::vector<std::string> TakeReasons() {
    std::vector<std::string> reasons = platform::TakeErrors();
    std::erase_if(reasons, [](const std::string& line) { return line.ends_with("//interrupted"); });
    return reasons;
  }

  const DataBaseController& tables = TheDataBase();

  static void Load(const std::map<std::string, std::string>& given = {}, bool validate = false) {
    std::map<std::string, std::string> files = given;
    files.insert(ShippedTables().begin(), ShippedTables().end());
    std::vector<platform::ZipEntry> entries;
    for (const auto& [name, content] : files) entries.push_back({name, content});
    ZipContentLoader loader(LoadExtractedMode::FromMemory);
    loader.ValidateEnabled = validate;
    loader.ExtractArchive(platform::Zip(entries));
    TheDataBase().Clear();
    TheDataBase().DoProcess(loader);
  }
};

}  // namespace Ostrel
