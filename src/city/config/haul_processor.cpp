/*
 * Reads a configuration file from the local cache, where it lies under a hashed name as a masked
 * zip archive.
 */
#include "city/config/haul_processor.h"

#include "core/constants/settings.h"
#include "platform/data/delivery.h"
#include "platform/data/encoding.h"
#include "platform/data/files.h"
#include "platform/data/folders.h"
#include "platform/data/zip.h"

namespace Ostrel {

using namespace platform;
using Vestra::Settings;

Task<std::optional<std::string>> HaulProcessor::RequestZip(std::string name) {
  const Settings& settings = Settings::Get();
  const std::string path = Folders().streaming + "/ConfigCache/" + HashedName(name, settings.contentNameSalt);
  if (!FileExists(path)) co_return std::nullopt;
  const ZipArchive archive(Masked(ReadFile(path), settings.configMask));
  // A name without ".zip" is used whole, since rfind then gives npos and substr takes everything.
  co_return archive.Read(name.substr(0, name.rfind(".zip")));
}

}  // namespace Ostrel
