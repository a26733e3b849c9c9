/*
 * Fetches configuration files by name and hands them out as plain bytes. Request looks in three
 * places in turn: the bytes that PreorderPrepareConfig left in the item, the cached file if its
 * hash fits, and a download, which is then written to the cache. All three hold the bytes as
 * served, hashes are taken of those too, and the mask comes off last. The items of OuterSite and
 * the index of the last good root are shared between calls.
 */
#include "city/config/download/haul_processor.h"

#include "city/config/bundles/bundle_files.h"
#include "city/config/database/data_base_setup.h"
#include "city/config/download/haul_progressor.h"
#include "city/config/download/request_helper.h"
#include "core/constants/settings.h"
#include "core/helpers/utils.h"
#include "core/time/step_timing.h"
#include "platform/content/delivery.h"
#include "platform/data/encoding.h"
#include "platform/data/text_encoding.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/files/zip.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;
using Vestra::Report;
using Vestra::Settings;

namespace {

// Preorder and download must both use this name, since the progressor knows a file by it.
std::string RequestName(std::string_view configName) {
  return HashedName(configName, Settings::Get().contentNameSalt);
}

// None: whatever the cache holds is not good enough.
std::optional<std::string> ExpectedHash(const ConfigItem& item) {
  return DataBaseSetup::UseUpdateByTables ? std::nullopt : std::optional(item.Hash);
}

// A blank hash means that the server named none, and then any content passes.
bool Accepts(std::string_view expected, std::string_view hash) {
  return Utils::IsNullOrWhiteSpace(expected) || expected == hash;
}

// The first root is the copy that ships with the program.
std::vector<std::string> WithShipped(std::vector<std::string> rootUrls) {
  // This shifts the indices by one: with roots {a, b}, a is 1 and b is 2. currentRootUrlIdx counts
  // in this longer list.
  rootUrls.insert(rootUrls.begin(), Folders().streaming + "/ConfigCache/");
  return rootUrls;
}

// None when the server does not name it, or names it so that it would lie outside the cache.
ConfigItem* FindItem(std::string_view name) {
  try {
    ConfigItem& item = OuterSite::Instance().ConfigsData.ItemByName(name);
    // Called only because it raises for a path outside the cache; the result is not needed.
    item.CachedPath();
    return &item;
  } catch (const Error& error) {
    LogError("HaulProcessor: {}", error.what());
    return nullptr;
  }
}

class ConfigRequest final : public RequestHelper {
 public:
  // No expected hash rules out every cached file, but here it becomes an empty one, which lets any
  // download pass.
  ConfigRequest(const ConfigItem& item, std::vector<std::string> roots, int startIdx)
      : RequestHelper(RequestName(item.Name), 0, std::move(roots), startIdx),
        expected_(ExpectedHash(item).value_or("")) {}

  std::string Data;  // as served

 protected:
  // False gives up this answer, and the request goes on to the next root. Data is set only after
  // the hash has passed, so it never holds refused bytes.
  bool ProcessDoneRequest(const HttpRequest& request) override {
    const std::string* const data = GetData(request);
    if (!data) {
      ErrorLog(request, "GetData", "content", "rh.GetData(request) == null");
      return false;
    }
    if (const std::string hash = ContentHash(*data); !Accepts(expected_, hash)) {
      ErrorLog(request, "GetData", "content",
               Format("wrong hash: '{}'(cached) != '{}'(requested)", hash, expected_));
      return false;
    }
    Data = *data;
    return true;
  }

 private:
  std::string expected_;
};

}  // namespace

std::optional<std::string> HaulProcessor::TryReadFromCache(const std::optional<std::string>& hash,
                                                           const std::string& cachedPath) {
  if (!hash) {
    Log("HaulProcessor.Request: fall back to config loading: hash is null");
    return {};
  }
  const bool exists = FileExists(cachedPath);
  Log("HaulProcessor.Request: checked cached config existence: {} => {}", cachedPath, exists);
  if (!exists) {
    Log("HaulProcessor.Request: fall back to config loading: cached config doesn't exists: {}", cachedPath);
    return {};
  }
  // A file that cannot be read counts as missing: the error is logged and the caller goes on to
  // download.
  try {
    std::string bytes = ReadFile(cachedPath);
    const std::string cached = ContentHash(bytes);
    if (Accepts(*hash, cached)) return bytes;
    Log("HaulProcessor.Request: fall back to loading: wrong hash: '{}'(cached) != '{}'(requested)", cached,
        *hash);
  } catch (const Error& error) {
    LogError("HaulProcessor.Request: failed to check config cache existence: {}: {}", cachedPath,
             error.what());
  }
  return {};
}

void HaulProcessor::PreorderPrepareConfig(std::string_view configName) {
  constexpr std::string_view title = "[bundle progress] HaulProcessor: PreorderPrepareConfig: ";
  ConfigItem* const item = FindItem(configName);
  if (!item) return Report::Error(Format("{}failed to find config: {}", title, configName));

  const std::string requestName = RequestName(configName);
  Log("{}{}", title, configName);
  const Ref<HaulProgressor> progressor = HaulProgressor::Instance;
  // A file that is already expected must not be announced a second time.
  if (progressor && progressor->IsPreordered(requestName)) return;
  if (DataBaseSetup::UseUpdateByTables) {
    // The bytes stay in the item for the next Request, which then needs neither the file nor a
    // second hash check. A miss clears what was there before.
    Log("{}dowloading {} because DataBaseSetup.UseUpdateByTables is true", title, configName);
  } else if ((item->CachedMemoryStream = TryReadFromCache(item->Hash, item->CachedPath()))) {
    return Log("{}{} is cached - so not preordering", title, configName);
  }
  if (progressor) progressor->PreorderRequest(requestName, item->Size);
}

Task<std::optional<std::string>> HaulProcessor::Request(std::string name) {
  ConfigItem* const found = FindItem(name);
  if (!found) co_return std::nullopt;
  // The copy takes the preloaded bytes along before the shared item lets go of them, so they serve
  // one request and do not stay in memory. It also keeps this coroutine independent of the shared
  // list while it waits.
  const ConfigItem item = *found;
  found->CachedMemoryStream.reset();
  Log("HaulProcessor.Request: {}: [{}] / {}", name, item.Hash, item.Size);
  std::optional<std::string> bytes = co_await Request(OuterSite::Instance().ConfigsData.RootUrls, item);
  if (!bytes) {
    LogError("HaulProcessor.Request: failed to obtain config: {}: [{}] / {}", name, item.Hash, item.Size);
  }
  co_return bytes;
}

Task<std::optional<std::string>> HaulProcessor::Request(std::vector<std::string> rootUrls,
                                                        ConfigItem configItem) {
  // These bytes passed the hash check when they were preloaded.
  std::optional<std::string> served = std::exchange(configItem.CachedMemoryStream, {});
  if (!served) served = TryReadFromCache(ExpectedHash(configItem), configItem.CachedPath());
  if (!served) served = co_await Download(std::move(rootUrls), configItem);
  if (!served) co_return std::nullopt;
  // Unmasking must come last, because the hash and the cached file are both of the masked bytes.
  co_return Masked(std::move(*served), static_cast<unsigned char>(Settings::Get().configMask));
}

Task<std::optional<std::string>> HaulProcessor::Download(std::vector<std::string> rootUrls,
                                                         ConfigItem configItem) {
  const Vestra::SimpleLogProfiler timing("HaulProcessor.Request: web request (" + configItem.Name + ")");
  const auto request = New<ConfigRequest>(configItem, WithShipped(std::move(rootUrls)), currentRootUrlIdx);
  if (!co_await request->WaitRequest()) {
    LogError("HaulProcessor.Request: failed to obtain config: {} [{}]", configItem.Name,
             ExpectedHash(configItem).value_or(""));
    co_return std::nullopt;
  }
  // Reached only on success, so a failed request leaves the next one starting where this one did.
  currentRootUrlIdx = request->CurrentIndex();
  // Has to come before the move below, which empties Data.
  WriteToCache(configItem.CachedPath(), request->Data);
  co_return std::move(request->Data);
}

// A failed write is only logged: the download is still good, and the next request will have to
// fetch the file again.
void HaulProcessor::WriteToCache(const std::string& cachedPath, std::string_view bytes) {
  Log("HaulProcessor.Request: writing config to cache: {}", cachedPath);
  try {
    WriteFile(cachedPath, bytes);
  } catch (const Error& error) {
    LogError("HaulProcessor.Request: failed writing config to cache: {}: {}", cachedPath, error.what());
  }
}

Task<std::optional<std::string>> HaulProcessor::RequestZip(std::string name) {
  std::optional<std::string> zip = co_await Request(name);
  if (!zip) co_return std::nullopt;
  try {
    const ZipArchive archive(std::move(*zip));
    // Without ".zip" in the name, rfind gives npos and the whole name is looked up in the archive.
    co_return DecodeText(archive.Read(name.substr(0, name.rfind(".zip"))));
  } catch (const Error& error) {
    LogError("HaulProcessor.RequestZip: {}: {}", name, error.what());
    // The file has the right hash, so if it stayed in the cache, each later request would get the
    // same unusable archive.
    Forget(name);
  }
  co_return std::nullopt;
}

void HaulProcessor::Forget(std::string_view name) {
  // A name that FindItem refuses deletes nothing, so no file outside the cache can be hit.
  if (const ConfigItem* const item = FindItem(name)) BundleFiles::SafeDeleteFile(item->CachedPath());
}

}  // namespace Ostrel
