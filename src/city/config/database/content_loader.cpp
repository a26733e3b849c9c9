/*
 * Finds the content of a table by its file name and hands it to the Producer for parsing. Process
 * wraps the whole way: LoadDb calls the virtual LoadContent, then parses by the extension of the
 * path that comes back, and a standard exception on the way becomes a ValidateException with the
 * handler's class and the last path. ZipContentLoader needs its archive before the first table; it
 * then reads from memory, or unpacks into the cache and reads files as the base class does.
 */
#include "city/config/database/content_loader.h"

#include <algorithm>
#include <filesystem>

#include "platform/files/files.h"
#include "platform/files/folders.h"

namespace Ostrel {

using namespace platform;

void ContentLoader::Process(IDbHandler& handler) const {
  try {
    Loader::Process(handler);
  } catch (const std::exception& error) {
    std::string message = Format("TextLoader.LoadViaLoader({}) failed: ", ClassNameOf(handler));
    if (!LastRequestedPath.empty()) {
      std::string path = LastRequestedPath;
      // Gives the path the same look in messages on Windows as elsewhere.
      std::ranges::replace(path, '\\', '/');
      message += "last path=" + path + ": ";
    }
    message += error.what();
    LogError("{}\n**** StackTrace:\n{}", message, CurrentErrorStack());
    throw ValidateException(message);
  }
}

void ContentLoader::LoadDb(const ConfigsLib::ConfigDescription& description, void* table) const {
  std::string path(description.Config.ConfigFileName);
  const std::string content = LoadContent(path);
  // The extension is taken only now, because LoadContent may have turned "items.xml" into
  // "items.xml.db".
  ConfigsLib::Producer::DbByContent(description, table, content, ExtensionOf(path));
}

std::string ContentLoader::LoadContent(std::string& path) const {
  // Noted before the reading, so that a file that cannot be read is named too.
  path = LastRequestedPath = InFolder(folder_, path);
  return ReadFile(path);
}

std::string& SourceContentLoader::ConfigPath() {
  static std::string path = std::filesystem::weakly_canonical("../../Config/data-src").string();
  return path;
}

ZipContentLoader::ZipContentLoader(LoadExtractedMode loadExtractedMode)
    : SourceContentLoader(""),
      _loadExtractedMode(loadExtractedMode == LoadExtractedMode::DeveloperSource
                             ? LoadExtractedMode::FromMemory
                             : loadExtractedMode),
      _cachePath(Folders().cache + "/configs") {
  // DeveloperSource has become FromMemory above, so two modes are left; only the cache needs a
  // folder.
  if (_loadExtractedMode == LoadExtractedMode::TemporaryCache) {
    CreateFolder(_cachePath);
    folder_ = _cachePath;
  }
  Log("ZipTextLoader: {}; path: {}", ToText(_loadExtractedMode), folder_);
}

void ZipContentLoader::ExtractArchive(std::string zip) {
  Log("ZipTextLoader: ExtractArchive: {} bytes", zip.size());
  _zipArchive.emplace(std::move(zip));
  if (_loadExtractedMode == LoadExtractedMode::FromMemory) return;
  for (const std::string& name : _zipArchive->Names()) {
    WriteFile(InFolder(folder_, name), _zipArchive->Read(name));
  }
  // The files are on disk now, so the archive need not stay in memory.
  _zipArchive.reset();
}

void ZipContentLoader::ExtractArchiveFile(const std::string& configZipPath) {
  Log("ZipTextLoader: ExtractArchive: {}", configZipPath);
  ExtractArchive(ReadFile(configZipPath));
}

void ZipContentLoader::StoreAndExtractArchive(const std::string& zip) {
  const std::string path = _cachePath + "/configs.zip";
  Log("ZipTextLoader: storing configs archive: {}", path);
  WriteFile(path, zip);
  ExtractArchiveFile(path);
}

std::string ZipContentLoader::LoadContent(std::string& path) const {
  if (_loadExtractedMode != LoadExtractedMode::FromMemory) return ContentLoader::LoadContent(path);
  // Set before ".db" is added, so messages name the table's usual file.
  LastRequestedPath = path;
  if (!_zipArchive) Raise("no archive was given");
  if (_zipArchive->Has(path + ".db")) path += ".db";
  return _zipArchive->Read(path);
}

}  // namespace Ostrel
