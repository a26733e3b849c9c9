// Usage: pack_content CONTENT TARGET. Makes what ships with the program out of the readable files:
//
//   resources.zip         all files that the program reads by their path, and the list of their names
//   pictures.zip          the pictures that content/pictures describes, drawn
//   streaming/ConfigCache one masked zip for each folder of CONTENT/configs, named like it, and for each
//                         language of the city
//   streaming/CityCache   the same for CONTENT/bundles, and the map of all bundles
//
// In both, items.json tells the city's server what there is.

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <set>

#include "city/config/bundles/bundle_descr.h"
#include "city/config/bundles/my_bundle_stream.h"
#include "city/config/languages/language.h"
#include "city/config/resources_assets_map.h"
#include "core/constants/settings.h"
#include "platform/content/content.h"
#include "platform/content/delivery.h"
#include "platform/data/encoding.h"
#include "platform/data/json.h"
#include "platform/data/json_object.h"
#include "platform/draw/pictures/cookbook.h"
#include "platform/draw/pictures/larder.h"
#include "platform/files/files.h"
#include "platform/files/zip.h"

namespace fs = std::filesystem;
using namespace platform;
using Vestra::Settings;

namespace {

std::set<std::string> made;

// Replaces the file of the last build only where it differs, so that nobody reads it anew in vain.
void Put(const fs::path& path, const std::string& bytes) {
  made.insert(path);
  if (!FileExists(path) || ReadFile(path) != bytes) WriteFile(path, bytes);
}

void DeleteWhatIsNoLongerMade(const fs::path& target) {
  for (const auto& entry : fs::recursive_directory_iterator(target)) {
    if (entry.is_regular_file() && !made.contains(entry.path())) DeleteFile(entry.path());
  }
}

// A broken file stops the build: the game reads the tables joined, and could not say which one it is.
std::string Checked(const std::string& path) {
  std::string text = *ReadContent(path);
  if (path.ends_with(".json")) ParseJson(text, path);
  return text;
}

// All files below the folder, by their path in it.
std::vector<ZipEntry> EntriesOf(const std::string& start) {
  std::vector<ZipEntry> entries;
  for (const std::string& name : ContentNames(start)) {
    if (name.ends_with("/README.md")) continue;
    entries.push_back({name.substr(start.size()), Checked(name)});
  }
  return entries;
}

// "templates/Prefabs/Panel.json" is asked for as "Prefabs/Panel".
std::string ResourceName(const std::string& path) { return path.substr(path.find('/') + 1); }

// "texts/lang_english.json", and beside it a file for each feature: "texts/lang_english_quests.json".
JsonObject CityTexts(std::string_view language) {
  std::string start = Format("texts/lang_{}", language);
  std::ranges::transform(start, start.begin(), tolower);
  const JsonObject texts;
  for (const std::string& path : ContentNames(start)) {
    if (path != start + ".json" && !path.starts_with(start + "_")) continue;
    const JsonObject file = ParseJson(*ReadContent(path), path).AsObject()[language].AsObject();
    for (const auto& [key, text] : file) texts.Set(key, text);
  }
  return texts;
}

// The texts of the city, a file for each language that can be chosen. What a language lacks is there in
// English.
std::vector<ZipEntry> LanguageFiles() {
  std::vector<ZipEntry> files;
  const JsonObject english = CityTexts("English");
  if (english.IsEmpty()) return files;
  for (const auto& language : NamesOf<Ostrel::Language>().Entries()) {
    if (static_cast<Ostrel::Language>(language.value) == Ostrel::Language::Longlish) continue;
    const JsonObject own = CityTexts(language.name), texts;
    for (const auto& [key, text] : english) texts.Set(key, text);
    for (const auto& [key, text] : own) texts.Set(key, text);
    std::string name = Format("lang_{}.json", language.name);
    std::ranges::transform(name, name.begin(), tolower);
    const JsonObject file{{std::string(language.name), texts}};
    if (own.IsEmpty()) file.Set("WrittenIn", "English");
    files.push_back({name, file.ToJson()});
  }
  return files;
}

void PackResources(const fs::path& target, const std::vector<ZipEntry>& languageFiles) {
  std::vector<ZipEntry> entries;
  Ostrel::ResourcesAssetsMap map;
  for (const std::string& path : ContentNames()) {
    const bool isPackedElsewhere = path.starts_with("configs/") || path.starts_with("bundles/");
    if (isPackedElsewhere || path.starts_with("texts/lang_")) continue;
    entries.push_back({path, Checked(path)});
    if (path.contains('/')) map.Names.push_back(ResourceName(path));
  }
  for (const ZipEntry& file : languageFiles) {
    entries.push_back({"texts/" + file.name, file.content});
    map.Names.push_back(file.name);
  }
  entries.push_back({"resources/ResourcesAssetsMap.json", ToJson(map)});
  Put(target / "resources.zip", Zip(entries));
}

// "configs/configs.db/items.xml" belongs to "configs.db": a folder with an extension becomes an archive.
std::vector<std::string> ArchivesIn(std::string_view start) {
  std::vector<std::string> archives;
  for (const std::string& path : ContentNames(start)) {
    const std::size_t dot = path.find('.', start.size());
    const std::size_t end = path.find('/', dot);
    if (end == std::string::npos) Raise("content/{} lies in no folder that becomes an archive", path);
    archives.push_back(path.substr(start.size(), end - start.size()));
  }
  const auto [first, last] = std::ranges::unique(archives);
  archives.erase(first, last);
  return archives;
}

void PackConfigs(const fs::path& target, const std::vector<ZipEntry>& languageFiles) {
  const Settings& settings = Settings::Get();
  const JsonArray items;
  const auto put = [&](const std::string& name, const std::vector<ZipEntry>& entries) {
    const std::string bytes = Masked(Zip(entries), settings.configMask);
    Put(target / HashedName(name, settings.contentNameSalt), bytes);
    items.Add(JsonObject{{"name", name}, {"hash", ContentHash(bytes)}, {"size", bytes.size()}});
  };
  for (const std::string& name : ArchivesIn("configs/")) put(name, EntriesOf("configs/" + name + "/"));
  // The texts of the city are built in, and can be fetched anew.
  for (const ZipEntry& file : languageFiles) put(file.name + ".zip", {file});
  Put(target / "items.json", items.ToJson());
}

void PackBundles(const fs::path& target) {
  const Settings& settings = Settings::Get();
  const JsonArray items;
  const auto put = [&](std::string_view name, const std::string& bytes) {
    const std::string published = HashedName(name, settings.contentNameSalt);
    Put(target / published, Ostrel::MyBundleStream::EncryptBundle(bytes));
    items.Add(JsonObject{{"platform", "Android"}, {"name", published}, {"hash", ContentHash(bytes)}});
  };
  Ostrel::BundlesAssetsMap map;
  for (const std::string& name : ArchivesIn("bundles/")) {
    const std::vector<ZipEntry> entries = EntriesOf("bundles/" + name + "/");
    const std::string bytes = Zip(entries);
    put(name, bytes);
    auto& descr = map.BundleDescrs.emplace_back();
    descr.Name = name;
    descr.Hash = ContentHash(bytes);
    descr.Size = static_cast<std::uint32_t>(bytes.size());
    for (const ZipEntry& entry : entries) {
      descr.AddressNames.push_back("Assets/Resources/" + ResourceName(entry.name));
    }
  }
  put(map.AssetsMapBundleName, Zip({{std::string(map.FileName), ToJson(map)}}));
  Put(target / "items.json", items.ToJson());
}

// Only those that the last build hasn't drawn. It has deleted the file when their painters have changed.
void DrawPictures(const fs::path& path) {
  made.insert(path);
  if (const auto restocked = Larder(path).Restocked(Cookbook::Get().AllNamed())) WriteFile(path, *restocked);
}

}  // namespace

int main(int count, char** words) try {
  if (count != 3) Raise("usage: pack_content CONTENT TARGET");
  ReadContentFrom(words[1]);
  const fs::path target = words[2];
  const std::vector<ZipEntry> languageFiles = LanguageFiles();
  PackResources(target, languageFiles);
  PackConfigs(target / "streaming/ConfigCache", languageFiles);
  PackBundles(target / "streaming/CityCache");
  DrawPictures(target / "pictures.zip");
  DeleteWhatIsNoLongerMade(target);
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
