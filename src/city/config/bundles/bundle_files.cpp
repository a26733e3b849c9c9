/*
 * Keeps bundles as files, each with a second file beside it that holds the hash of the plain
 * content. GetCachedBundle ties the parts together: it looks for the file, compares the hash,
 * opens the pack, and deletes what does not fit, so that a later preparation fetches it anew. The
 * file operations run through Safely, which turns an exception into a line in the log and a
 * substitute value.
 */
#include "city/config/bundles/bundle_files.h"

#include "city/config/bundles/my_bundle_stream.h"
#include "core/helpers/utils.h"
#include "platform/content/delivery.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/object/errors.h"

namespace Ostrel {

using namespace platform;

namespace {

// What the deed gives, or the other value and a line in the log.
template <class F, class T>
T Safely(std::string_view failure, const std::string& path, F deed, T otherwise) {
  // The type of `otherwise` sets the type of the result, so a deed that gives none has to end in a
  // value, as with `DeleteFile(filename), true`.
  try {
    return deed();
  } catch (const std::exception& error) {
    LogError("{}{}: {}", failure, path, error.what());
    return otherwise;
  }
}

std::string HashFile(const std::string& bundlePath) { return bundlePath + ".hash"; }

// Of the plain content; empty when the file cannot be read.
std::string HashOf(const std::string& bundlePath) {
  // Reads the whole bundle through the stream, which is costly for big ones; GetCachedBundle does
  // it only when no hash has been written down.
  return Safely(
      "HashOf: failed from : ", bundlePath,
      [&] { return ContentHash(New<MyBundleStream>(bundlePath)->ReadToEnd()); }, std::string());
}

// What a bundle holds takes the place of what has shipped under the same name.
Ptr<ContentPack> OpenBundle(const std::string& path) {
  return New<ContentPack>(New<MyBundleStream>(path), ContentPack::Rank::BeforeShipped);
}

}  // namespace

std::string BundleFiles::BundlesCache() { return Folders().cache + "/bundles"; }
std::string BundleFiles::ExtraCacheDirPath() { return InFolder(BundlesCache(), ExtraCacheDirName); }

std::string BundleFiles::GetBundlesCachePath(std::string_view fileName) {
  return InFolder(Folders().data + "/CityCache", fileName);
}

std::string BundleFiles::GetBundlesStreamingPath(std::string_view fileName) {
  return Format("{}/CityCache/{}", Folders().streaming, fileName);
}

Ptr<ContentPack> BundleFiles::GetCachedBundle(const std::string& cachedPath, std::string_view hash) {
  if (!SafeCheckPathExists(cachedPath)) {
    LogWarning("[GetCachedBundle] no {}", cachedPath);
    // A hash left without its bundle would be taken for that of the next file stored under this
    // path.
    SafeDeleteFile(HashFile(cachedPath));
    return {};
  }
  const bool isHashed = SafeCheckPathExists(HashFile(cachedPath));
  // A hash that was written down is believed without reading the bundle again. Whoever replaces
  // the bundle must therefore call UpdateHashFile as well.
  const std::string loadedHash = isHashed ? SafeReadFile(HashFile(cachedPath)) : HashOf(cachedPath);
  // A hash that could not be read or computed is empty, so it differs from the wanted one and the
  // bundle is deleted too.
  if (!Utils::IsNullOrWhiteSpace(hash) && loadedHash != hash) {
    LogWarning("[GetCachedBundle] {} failed, loadedHash={}, hash={}", cachedPath, loadedHash, hash);
    DeleteBundle(cachedPath);
    return {};
  }
  // Written only once the hash has been accepted, so that the next call need not compute it.
  if (!isHashed) SafeWriteFile(HashFile(cachedPath), loadedHash);
  const auto bundle = Safely(
      "[GetCachedBundle] no bundle: ", cachedPath, [&] { return OpenBundle(cachedPath); },
      Ptr<ContentPack>());
  // A matching hash does not prove that the pack opens. If the file stayed, each later call would
  // find it and fail again.
  if (!bundle) DeleteBundle(cachedPath);
  return bundle;
}

bool BundleFiles::UpdateHashFile(const std::string& filePath) {
  const std::string hash = HashOf(filePath);
  // An empty hash stands for a file that could not be read, and is not written down.
  return !hash.empty() && SafeWriteFile(HashFile(filePath), hash);
}

void BundleFiles::DeleteBundle(const std::string& path) {
  SafeDeleteFile(path);
  SafeDeleteFile(HashFile(path));
}

bool BundleFiles::SafeCheckPathExists(const std::string& path) {
  // An error counts as a missing file, which leads GetCachedBundle to give none.
  return Safely(
      "CheckPathExists: failed to check cache existence: ", path, [&] { return FileExists(path); }, false);
}

bool BundleFiles::SafeDeleteFile(const std::string& filename) {
  return Safely(
      "SafeDeleteFile: failed to delete file: ", filename, [&] { return DeleteFile(filename), true; }, false);
}

std::string BundleFiles::SafeReadFile(const std::string& filePath) {
  // An empty result can mean an empty file or a failed read; the caller cannot tell them apart.
  return Safely("SafeReadFile: failed from : ", filePath, [&] { return ReadFile(filePath); }, std::string());
}

bool BundleFiles::SafeWriteFile(const std::string& filePath, std::string_view data) {
  return Safely(
      "SafeWriteFile: failed to : ", filePath, [&] { return WriteFile(filePath, data), true; }, false);
}

}  // namespace Ostrel
