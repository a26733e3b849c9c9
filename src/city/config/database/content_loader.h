#pragma once

#include <optional>
#include <string>

#include "city/config/database/config_db_handler.h"
#include "platform/files/zip.h"

namespace Ostrel {

// Reads tables from their files. A table that cannot be used raises a ValidateException that names it.
class ContentLoader : public Loader {
 public:
  void Process(IDbHandler& handler) const override;
  void LoadDb(const ConfigsLib::ConfigDescription& description, void* table) const override;

 protected:
  explicit ContentLoader(std::string folder) : folder_(std::move(folder)) {}

  // The extension of the path decides how the content is read; it may become another one.
  virtual std::string LoadContent(std::string& path) const;

  mutable std::string LastRequestedPath;
  std::string folder_;  // of the files
};

// The loose files of developers.
class SourceContentLoader : public ContentLoader {
 public:
  static std::string& ConfigPath();  // tools may choose another folder
  SourceContentLoader() : SourceContentLoader(ConfigPath()) {}

 protected:
  using ContentLoader::ContentLoader;
};

ENUM(LoadExtractedMode, FromMemory, DeveloperSource, TemporaryCache);

// The archive of the configuration: read where it is, or unpacked into the cache first. It is given once,
// before the first table.
class ZipContentLoader final : public SourceContentLoader {
 public:
  explicit ZipContentLoader(LoadExtractedMode loadExtractedMode);

  void ExtractArchive(std::string zip);
  void ExtractArchiveFile(const std::string& configZipPath);
  void StoreAndExtractArchive(const std::string& zip);

 protected:
  std::string LoadContent(std::string& path) const override;

 private:
  const LoadExtractedMode _loadExtractedMode;
  const std::string _cachePath;
  std::optional<platform::ZipArchive> _zipArchive;
};

}  // namespace Ostrel
