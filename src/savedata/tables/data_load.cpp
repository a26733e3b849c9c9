/*
 * Loads the game's tables from the first source that works: the cached file, a download, or the
 * built-in tables. Both the cached and the downloaded text pass through InitFromJson, which
 * deciphers, checks for items and only then replaces the tables. A download is cached after it has
 * loaded. The preferences remember the cached file's name under a key that holds the program's
 * version.
 */
#include "savedata/tables/data_load.h"

#include "core/codecs/crypto_util.h"
#include "core/codecs/gzip_util.h"
#include "core/constants/environment.h"
#include "core/helpers/debug.h"
#include "platform/data/json_reader.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/files/key_value_file.h"
#include "platform/net/http_request.h"
#include "savedata/tables/authored_tables.h"
#include "savedata/tables/static_tables.h"

namespace Vestra {

using namespace platform;

namespace {

// Even and odd positions feed two separate hashes that are joined at the end, all in wrapping
// 32-bit arithmetic. For "25" both start at 5381 * 33 = 177573; the characters make them 177559
// and 177552, and the sum is 0x33298767. The result names cached files, so changing it orphans
// them.
std::uint32_t Hash(std::string_view text) {
  std::uint32_t hashes[] = {5381, 5381};
  for (std::size_t i = 0; i < text.size(); ++i) {
    std::uint32_t& hash = hashes[i % 2];
    hash = hash * 33 ^ static_cast<unsigned char>(text[i]);
  }
  return hashes[0] + hashes[1] * 1566083941;
}

// Without any there is no game: a server that answers "{}" has none to give.
bool HasItems(std::string_view tables) {
  // Looks no further than the first member of "Item"; whether the rest can be read shows when the
  // tables are loaded.
  JsonReader json(tables);
  json.EnterObject();
  for (std::string_view name; json.NextMember(name); json.Skip()) {
    if (name != "Item") continue;
    json.EnterObject();
    return json.NextMember(name);
  }
  return false;
}

}  // namespace

Task<> DataLoad::InitFromWeb(std::optional<std::string> file) {
  const auto name = ConvertCacheFilename(file.value_or(""));
  // With a version given, the copy must bear that version's name; without one, whatever is cached
  // is tried. A copy that is gone or unreadable falls through to the download.
  if (!name || CacheFile() == *name) {
    if (const auto text = LoadTable(CacheFile()); text && InitFromJson(*text)) co_return;
  }
  if (name) {
    const std::string data = co_await GetUrlDataAsync(GetUrl(*file));
    if (InitFromJson(data)) {
      // Saved only after loading, so a bad answer can't replace a good copy. The result is
      // ignored: the game runs on the fetched tables even if they can't be stored.
      SaveTable(*name, data);
      co_return;
    }
  }
  InitFromResources();
}

// Only the server knows the player's calendar: without it, all events lie long ago.
void DataLoad::InitFromResources() { GDEDataManager::Load(AuthoredTables(DateTime(2000, 1, 1))); }

bool DataLoad::InitFromJson(std::string_view json) {
  if (json.empty()) return false;
  try {
    const std::string tables = DecryptData(json);
    if (!HasItems(tables)) Raise("there are no items in it");
    GDEDataManager::Load(tables);
    return true;
  } catch (const std::exception&) {
    Debug::LogErrorFormat("cannot read game table : {}", CurrentErrorText());
    return false;
  }
}

// After an update of the program the key is new, so a copy noted under the former version is no
// longer used.
std::string DataLoad::TableVersion() { return "table_version_" + GlobalVars::Version(); }
std::string DataLoad::CacheFile() { return Preferences().GetText(TableVersion()); }

std::optional<std::string> DataLoad::ConvertCacheFilename(std::string_view file) {
  if (file.empty()) return {};
  return Format("{}{:08x}.bin", PrefixTable, Hash(file));
}

bool DataLoad::SaveTable(std::string_view filename, std::string_view json) {
  if (filename.empty() || json.empty()) return false;
  const std::string text = EncryptData(json);
  try {
    DeleteAllTable();
    WriteFile(InFolder(Folders().data, filename), text);
    // Set last, so that the preferences name the new file only once it is written.
    Preferences().Set(TableVersion(), filename);
    return true;
  } catch (const std::exception&) {
    Debug::LogError(CurrentErrorText());
    return false;
  }
}

std::optional<std::string> DataLoad::LoadTable(std::string_view filename) {
  if (filename.empty()) return {};
  try {
    const std::string path = InFolder(Folders().data, filename);
    if (!FileExists(path)) return {};
    return DecryptData(ReadFile(path));
  } catch (const std::exception&) {
    return {};
  }
}

void DataLoad::DeleteAllTable() {
  // Errors end here, so SaveTable still writes the new file when an old one can't be deleted.
  try {
    const std::string& folder = Folders().data;
    for (const std::string& name : FilesIn(folder)) {
      if (name.contains(PrefixTable)) DeleteFile(InFolder(folder, name));
    }
  } catch (const std::exception&) {
    Debug::LogError(CurrentErrorText());
  }
}

// Only the first character decides: plain JSON must begin with its brace, and even a leading space
// makes it count as enciphered.
bool DataLoad::IsEncrypted(std::string_view data) { return !data.starts_with('{'); }

std::string DataLoad::EncryptData(std::string_view data) {
  if (IsEncrypted(data)) return std::string(data);
  // Packing comes first, because enciphered bytes hardly compress; DecryptData undoes the two in
  // reverse.
  return CryptoUtil::EncryptAes128ToBase64(CompressTool::CompressGZip(data)).value_or("");
}

std::string DataLoad::DecryptData(std::string_view data) {
  if (!IsEncrypted(data)) return std::string(data);
  const auto packed = CryptoUtil::DecryptAes128FromBase64ToBytes(data);
  if (!packed) Raise("the tables can't be deciphered");
  return CompressTool::DecompressGZip(*packed);
}

std::string DataLoad::GetUrl(std::string_view file) {
  return Format("{}{}/config/{}.txt", EnvironmentData::ProductionEnv().CdnUrl, Defines::platform, file);
}

// The address is taken by value so that it outlives the wait. A refused request gives empty text
// without a log entry, while a broken body raises in DecryptData and is logged here.
Task<std::string> DataLoad::GetUrlDataAsync(std::string url) {
  const Ptr<HttpRequest> request = New<HttpRequest>(url);
  request->Send();
  try {
    co_await request->Sent();
    if (request->HasSucceeded()) co_return DecryptData(request->Answer().body);
  } catch (const std::exception&) {
    Debug::LogErrorFormat("cannot download game table : {}\n{}", url, CurrentErrorText());
  }
  co_return std::string();
}

}  // namespace Vestra
