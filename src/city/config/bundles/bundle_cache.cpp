/*
 * Walks through the cache folder, compares what lies there with the registered bundles, and writes
 * the result to the log as one text. CheckCache creates a CacheCheck, which lists the folders and
 * visits them one by one, adding to the text and the counts. With cleanup, a version is kept when
 * both the head of a bundle's name and its hash match, and that bundle is marked as possibly
 * cached; other versions are deleted. Errors end in the log and do not reach the caller.
 */
#include <filesystem>

#include "city/config/bundles/bundle_files.h"
#include "city/config/bundles/bundle_manager.h"
#include "core/helpers/file_helpers.h"
#include "platform/files/files.h"

// The cache folder. It has a folder for each bundle, named like the last part of its name, and in that one
// for each version that was kept.
namespace Ostrel {

using namespace platform;

namespace {

// Of what can be read.
std::uint64_t SizeOf(const std::string& folder) {
  namespace fs = std::filesystem;
  std::uint64_t size = 0;
  for (const auto& entry :
       fs::recursive_directory_iterator(folder, fs::directory_options::skip_permission_denied)) {
    if (entry.is_regular_file()) size += entry.file_size();
  }
  return size;
}

std::string CacheDescription() {
  constexpr std::uint64_t mebibyte = 1 << 20;
  const std::string path = BundleFiles::BundlesCache();
  // The folder has to exist before its size and the free space can be asked for.
  CreateFolder(path);
  // Whole mebibytes, rounded down: 3,500,000 bytes are shown as 3mb.
  return Format("[BundlesCache: {} (readOnly={}; expirationDelay={} sec; occupied={}mb; free={}mb)]\n", path,
                false, 0, SizeOf(path) / mebibyte, std::filesystem::space(path).available / mebibyte);
}

// "Entity/building.asbd" has the folder "building".
std::string_view HeadOf(std::string_view bundleName) {
  // Without a slash, rfind gives npos, and adding 1 wraps round to 0, so nothing is cut off.
  bundleName.remove_prefix(bundleName.rfind('/') + 1);
  return bundleName.substr(0, bundleName.rfind('.'));
}

}  // namespace

// The state of one walk. It refers to the manager and reads its bundleMap, so it must not outlive
// the call of CheckCache.
struct BundleManager::CacheCheck {
  BundleManager& manager;
  int bundles = 0, hashes = 0;
  std::string text = {};

  // None when the cache cannot be read.
  std::optional<std::vector<std::string>> ListFolders(bool cleanup) const {
    // Caught here and not in CheckCache, so that the text gathered so far still gets into the log.
    try {
      return FoldersIn(BundleFiles::BundlesCache());
    } catch (const std::exception& error) {
      LogWarning("BundleManager: _checkCache({}): failed to access cache: {}\n{}", cleanup, error.what(),
                 text);
      return {};
    }
  }

  void Check(const std::string& folder, bool cleanup) {
    const std::string path = InFolder(BundleFiles::BundlesCache(), folder);
    text += "\n\t" + folder;
    if (folder == BundleFiles::ExtraCacheDirName) {
      text += " -> skip";
    } else if (!cleanup || KeepKnownVersions(folder, path)) {
      const int versions = static_cast<int>(FoldersIn(path).size());
      ++bundles;
      hashes += versions;
      text += Format(" <{}>", versions);
    } else {
      text += " -> (X)";
      Vestra::FileSystemHelper::SafeDeleteDirectory(path);
    }
  }

  // False when none of them is known.
  bool KeepKnownVersions(const std::string& head, const std::string& path) {
    // One known version is enough to keep the folder. A folder without versions stays unknown and
    // is deleted as a whole.
    bool isKnown = false;
    for (const std::string& hash : FoldersIn(path)) {
      const bool isWanted = MarkAsCached(head, hash);
      text += " " + hash + (isWanted ? "(ok)" : "(x)");
      if (!isWanted) Vestra::FileSystemHelper::SafeDeleteDirectory(InFolder(path, hash));
      isKnown |= isWanted;
    }
    return isKnown;
  }

  bool MarkAsCached(std::string_view head, std::string_view hash) {
    for (const auto& [name, item] : manager.bundleMap) {
      // Bundles from different folders can share a head, so the hash must match too.
      if (HeadOf(name) != head || item->BundleDescr.Hash != hash) continue;
      item->State = BundleState::PossiblyCached;
      return true;
    }
    return false;
  }
};

void BundleManager::CheckCache(bool cleanup) {
  try {
    CacheCheck check{*this};
    check.text = "[cache: count=1; compression=false]\n" + CacheDescription();
    const auto folders = check.ListFolders(cleanup);
    if (!folders) return;
    check.text += '[';
    for (const std::string& folder : *folders) check.Check(folder, cleanup);
    Log("BundleManager: _checkCache({}): (bundle/hashes={}/{}) {}\n]", cleanup, check.bundles, check.hashes,
        check.text);
  } catch (const std::exception& error) {
    LogWarning("BundleManager: CheckCache(cleanup={}): failed: {}", cleanup, error.what());
  }
}

void BundleManager::ClearCache() {
  try {
    Log("BundleManager: ClearCaches: requested\n{}", CacheDescription());
    DeleteFolder(BundleFiles::BundlesCache());
    Log("BundleManager: ClearCaches: finished deletion: {}", BundleFiles::BundlesCache());
  } catch (const std::exception& error) {
    LogError("BundleManager: ClearCaches: failed: {}", error.what());
  }
}

}  // namespace Ostrel
