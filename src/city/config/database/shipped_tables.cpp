/*
 * Unpacks the shipped archive once, on the first call, and keeps its files in memory from then on.
 * Salt and mask must match those the archive was made with.
 */
#include "city/config/database/shipped_tables.h"

#include "core/constants/settings.h"
#include "platform/content/delivery.h"
#include "platform/data/encoding.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/files/zip.h"

namespace Ostrel {

using namespace platform;

const std::map<std::string, std::string>& ShippedTables() {
  // A throw in here leaves the static unset, so the next call tries again.
  static const std::map<std::string, std::string> tables = [] {
    const Vestra::Settings& settings = Vestra::Settings::Get();
    const std::string path =
        InFolder(Folders().streaming, "ConfigCache/" + HashedName("configs.db", settings.contentNameSalt));
    const ZipArchive archive(Masked(ReadFile(path), static_cast<unsigned char>(settings.configMask)));
    std::map<std::string, std::string> files;
    for (const std::string& name : archive.Names()) files[name] = archive.Read(name);
    return files;
  }();
  return tables;
}

}  // namespace Ostrel
