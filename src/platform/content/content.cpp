/*
 * Answers a path with text from several layers, the first that has it winning: given texts, packs
 * ranked before the shipped files, the shipped files themselves, then packs ranked behind them.
 * Packs enter and leave the search by being constructed and destroyed. The state is global to the
 * program, and each successful read leaves its name in a set.
 */
#include "platform/content/content.h"

#include <algorithm>
#include <filesystem>
#include <map>

#include "platform/content/content_pack.h"
#include "platform/content/read_names.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"

namespace platform {

namespace {

// Never destroyed, so that a GivenContent that ends late in the program's shutdown can still erase
// its entry.
std::map<std::string, std::string, std::less<>>& Given() {
  static auto& given = *new std::map<std::string, std::string, std::less<>>;
  return given;
}

std::string looseFiles;  // the folder, when they are not read from the pack

// Opened at the first use, which does not come as long as a loose folder is set.
const ZipArchive& Pack() {
  static const ZipArchive pack = ZipArchive::FromFile(ShippedFolder() + "/resources.zip");
  return pack;
}

std::vector<std::string> LooseNames() {
  std::vector<std::string> names;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(looseFiles)) {
    if (entry.is_regular_file()) names.push_back(entry.path().lexically_relative(looseFiles).string());
  }
  return names;
}

// Not owned: each pack adds itself when constructed and must erase itself before its memory goes.
std::vector<const ContentPack*> furtherPacks;
int packChanges = 0;

std::set<std::string, std::less<>>& NamesRead() {
  static auto& names = *new std::set<std::string, std::less<>>;
  return names;
}

// Among packs of the same rank, the one opened first wins.
std::optional<std::string> ReadFromPacks(std::string_view path, ContentPack::Rank rank) {
  for (const ContentPack* pack : furtherPacks) {
    if (pack->GetRank() == rank && pack->Archive().Has(path)) return pack->Archive().Read(path);
  }
  return std::nullopt;
}

}  // namespace

// The archive is read from path_, so that member must be initialised first. If reading raises, the
// body does not run and no pack is listed.
ContentPack::ContentPack(std::string path) : path_(std::move(path)), archive_(ZipArchive::FromFile(path_)) {
  furtherPacks.push_back(this);
  ++packChanges;
}

ContentPack::ContentPack(Ptr<FileStream> file, Rank rank)
    : archive_(ZipArchive::FromFile(std::move(file))), rank_(rank) {
  furtherPacks.push_back(this);
  ++packChanges;
}

ContentPack::~ContentPack() {
  std::erase(furtherPacks, this);
  ++packChanges;
}

int ContentPack::Changes() { return packChanges; }

GivenContent::GivenContent(std::string path, std::string text) : path_(std::move(path)) {
  Given()[path_] = std::move(text);
}
GivenContent::~GivenContent() { Given().erase(path_); }

static std::optional<std::string> Find(std::string_view path) {
  if (const auto given = Given().find(path); given != Given().end()) return given->second;
  if (auto newer = ReadFromPacks(path, ContentPack::Rank::BeforeShipped)) return newer;
  // A loose folder replaces the shipped pack entirely: a file missing there is looked for only in
  // the packs behind.
  if (looseFiles.empty()) {
    if (Pack().Has(path)) return Pack().Read(path);
  } else if (const std::string file = InFolder(looseFiles, path); FileExists(file)) {
    return ReadFile(file);
  }
  return ReadFromPacks(path, ContentPack::Rank::BehindShipped);
}

std::optional<std::string> ReadContent(std::string_view path) {
  std::optional<std::string> text = Find(path);
  // Only paths that were found are noted. Looking first spares making a string at each repeated
  // read.
  if (text && !NamesRead().contains(path)) NamesRead().emplace(path);
  return text;
}

const std::set<std::string, std::less<>>& ReadContentNames() { return NamesRead(); }

std::vector<std::string> ContentNames(std::string_view start) {
  std::vector<std::string> names = looseFiles.empty() ? Pack().Names() : LooseNames();
  for (const ContentPack* pack : furtherPacks) {
    names.insert(names.end(), pack->Archive().Names().begin(), pack->Archive().Names().end());
  }
  for (const auto& [name, text] : Given()) names.push_back(name);
  std::erase_if(names, [&](const std::string& name) { return !name.starts_with(start); });
  // unique drops only neighbours that are equal, so a name found in two layers goes away only
  // after sorting.
  std::ranges::sort(names);
  names.erase(std::ranges::unique(names).begin(), names.end());
  return names;
}

void ReadContentFrom(std::string folder) { looseFiles = std::move(folder); }

}  // namespace platform
