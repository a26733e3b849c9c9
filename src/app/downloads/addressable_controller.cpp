/*
 * Finds out which content is missing on the device, fetches it and loads assets by key. The three
 * DownloadResources tasks store their callbacks, refresh the catalogue in PrepareDownload, fetch
 * through DownloadTargets and then judge success by asking the catalogue again, not by how the
 * download ended. Loading goes through Find, which narrows a key to one folder, and CanLoad, which
 * fetches what is absent while the caller waits. Failures are reported here and come out as false,
 * an empty handle or no asset. The callbacks and essentialAssets are shared by all downloads, so a
 * later call replaces what an earlier one is still using.
 */
#include "app/downloads/addressable_controller.h"

#include <algorithm>

#include "app/downloads/contents_download_controller.h"
#include "core/constants/settings.h"
#include "core/helpers/debug.h"
#include "platform/device/services.h"
#include "platform/net/reachability.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "telemetry/crashlytics_helper.h"
#include "telemetry/report.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr const char* everything = "All";

std::string Joined(const std::vector<std::string>& keys) {
  std::string text;
  for (const std::string& key : keys) text += key + ", ";
  return text;
}

// In a catch clause.
void TellError() {
  // Outside a catch clause std::current_exception is null, and there would be nothing to report.
  Debug::LogException();
  Report::Error(std::current_exception());
}

void NoteForCrashes(std::string_view name, std::string_view value) {
  // Without a helper the note is dropped, so a failure can be handled even before crash reports
  // are set up.
  if (CrashlyticsHelper::Instance) CrashlyticsHelper::Instance->SetCustomKey(name, value);
}

// "templates/Lobby/Garden.json" is loaded as "Lobby/Garden".
std::string_view NameIn(const AssetLocation& location, std::string_view folder) {
  // Relies on the path beginning with the folder, which Find has made sure of. The result is a
  // view into location.path and must not outlive the location.
  const std::string_view name = std::string_view(location.path).substr(folder.size());
  const std::size_t dot = name.rfind('.');
  // A dot counts as the start of an extension only in the last part of the path: "Lobby.v2/Garden"
  // has a slash after its dot and stays whole.
  return dot == name.npos || name.find('/', dot) != name.npos ? name : name.substr(0, dot);
}

}  // namespace

const std::string& AddressableController::Path() {
  // Worked out once, on first use; settings changed later have no effect on it. Slashes at the end
  // of the server are cut so that the joint has exactly one.
  static const std::string path = [] {
    std::string server = Settings::Get().ProductionEnv.CdnUrl;
    while (server.ends_with('/')) server.pop_back();
    return server + "/android/bundles";
  }();
  return path;
}

// --- What this device takes

std::string_view AddressableController::GetDownloadKey() {
  constexpr float gigabytesForBest = 2;
  const Device& device = TheDevice();
  if (!device.hasAstcTextures) return "sd";
  // The device's figure is in megabytes: 2048 / 1024 = 2 gives "hd", 2047 falls just short and
  // gives "md". Without ASTC textures it is "sd", however much memory there is.
  return static_cast<float>(device.memoryMegabytes) / 1024 >= gigabytesForBest ? "hd" : "md";
}

std::string AddressableController::GetAtlasDownloadKey(std::string_view areaKey) const {
  // For the area "Garden" on a device of the best quality this is "AtlasLobby_Garden_hd".
  return Format("AtlasLobby_{}_{}", areaKey, GetDownloadKey());
}

bool AddressableController::IsInternetNotReachable() { return !IsNetworkReachable(); }

std::string AddressableController::DownloadSizeToString(float size) {
  constexpr float step = 1024;
  if (size < step) return Format("{} bytes", size);
  // 1536 bytes are 1536 / 1024 = "1.50 KB"; a size exactly on a limit, such as 1024, already takes
  // the larger unit.
  if (size < step * step) return Format("{:.2f} KB", size / step);
  if (size < step * step * step) return Format("{:.2f} MB", size / (step * step));
  return Format("{:.2f} GB", size / (step * step * step));
}

// --- What is missing

AddressableController::Locations AddressableController::Find(const Keys& keys, KeyMatch match,
                                                             std::string_view folder) const {
  Locations found = catalogue_->Find(keys, match);
  // A label can cover templates and pictures alike. Only those in the folder of the wanted type
  // may stay, since the loader of one type gets their names with that folder cut off.
  std::erase_if(found,
                [folder](const AssetLocation& location) { return !location.path.starts_with(folder); });
  return found;
}

bool AddressableController::NeedResourceDownload(const std::string& key) const {
  const Locations locations = catalogue_->Find({key});
  // A key without locations counts as missing, otherwise content that an old catalogue does not
  // know would pass for downloaded.
  return locations.empty() || catalogue_->DownloadSize(locations) > 0;
}

std::int64_t AddressableController::GetDownloadSize(const Keys& keys) const {
  return catalogue_->DownloadSize(catalogue_->Find(keys));
}

bool AddressableController::HasDownloadable() const {
  return NeedResourceDownload(std::string(GetDownloadKey())) || NeedResourceDownload(everything);
}

bool AddressableController::IsAssetsDownloadCompleted(const Keys& targets) const {
  // Nothing wanted means nothing missing: this is how the start scene succeeds for a player
  // without essential content.
  if (targets.empty()) return true;
  const auto isMissing = [this](const std::string& key) { return NeedResourceDownload(key); };
  if (std::ranges::none_of(targets, isMissing)) {
    Debug::LogError("#Addressables# IsAssetsDownloadCompleted / Target Asset Download Complete");
    return true;
  }
  Debug::LogError("#Addressables# IsAssetsDownloadCompleted / Target Asset Download Incomplete");
  for (const std::string& key : targets) {
    if (isMissing(key)) Debug::LogErrorFormat("#Addressables# IsAssetsDownloadCompleted /  - {}", key);
  }
  return false;
}

void AddressableController::SetEssentialAssets(const Ptr<UserData>& userData) {
  try {
    const Ptr<UserData> save = userData ? userData : UserProfileSaveController::Load(false);
    // Assigned only once both calls have succeeded; if one throws, the list keeps what it held.
    essentialAssets = ContentsDownloadController::GetEssentialAssets(save);
  } catch (...) {
    TellError();
  }
}

// --- Downloads

Task<bool> AddressableController::DownloadResourcesOnStartScene(Ptr<UserData> userData,
                                                                StartCallback onDownloadStart,
                                                                ProgressCallback onDownloadProgress) {
  _onDownloadStart = onDownloadStart;
  _onDownloadProgress = onDownloadProgress;
  SetEssentialAssets(userData);
  if (co_await PrepareDownload()) {
    SetEssentialAssets(userData);  // the new catalogue may know more
    // The essential keys decide whether anything is fetched at all. If there are some, DownloadAll
    // brings everything for this device, not just them.
    if (!essentialAssets.empty()) co_await DownloadAll();
  }
  // Also reached without a network, so a player who already has all he needs gets true offline.
  co_return IsAssetsDownloadCompleted(essentialAssets);
}

Task<bool> AddressableController::DownloadResourcesAll(StartCallback onDownloadStart,
                                                       ProgressCallback onDownloadProgress) {
  _onDownloadStart = onDownloadStart;
  _onDownloadProgress = onDownloadProgress;
  if (co_await PrepareDownload()) co_await DownloadAll();
  co_return IsAssetsDownloadCompleted({std::string(GetDownloadKey()), everything});
}

// The keys come by value because the coroutine still needs them after it has been suspended, when
// the caller's own may be gone.
Task<bool> AddressableController::DownloadResources(Keys targets, StartCallback onDownloadStart,
                                                    ProgressCallback onDownloadProgress) {
  _onDownloadStart = onDownloadStart;
  _onDownloadProgress = onDownloadProgress;
  if (co_await PrepareDownload()) co_await DownloadTargets(targets);
  co_return IsAssetsDownloadCompleted(targets);
}

Task<bool> AddressableController::PrepareDownload() {
  try {
    // False stands for no network as well as for a catalogue that failed to update; in both cases
    // the callers skip the fetching and still check what is on the device.
    if (IsInternetNotReachable()) co_return false;
    co_await UpdateCatalog();
    co_return true;
  } catch (...) {
    TellError();
  }
  co_return false;
}

Task<> AddressableController::UpdateCatalog() {
  if (co_await catalogue_->HasUpdate()) catalogue_->Update();
}

// What it has failed to bring is still essential afterwards.
Task<> AddressableController::DownloadAll() {
  const Keys keys{std::string(GetDownloadKey()), everything};
  co_await DownloadTargets(keys);
  std::erase_if(essentialAssets, [this](const std::string& key) { return GetDownloadSize({key}) == 0; });
}

Task<> AddressableController::DownloadTargets(Keys targets) {
  const std::int64_t size = GetDownloadSize(targets);
  // Both callbacks are called even when the size is 0. The closing 1 also comes after a failed
  // download, so it means the end, not success; that is what the returned bool is for.
  _onDownloadStart(size);
  if (size > 0) co_await Follow(DownloadDependenciesAll(targets));
  _onDownloadProgress(1);
}

Task<> AddressableController::Follow(Handle download) {
  // Download gives an empty handle when it fails, and then this ends at once. Otherwise progress
  // is told once a frame.
  while (download && !download->IsDone()) {
    co_await NextFrame();
    _onDownloadProgress(download->Progress());
  }
}

AddressableController::Handle AddressableController::DownloadDependenciesAll(const Keys& keys) {
  return Download(keys, KeyMatch::Any);
}
AddressableController::Handle AddressableController::DownloadDependenciesOverlapped(const Keys& keys) {
  return Download(keys, KeyMatch::All);
}

AddressableController::Handle AddressableController::Download(const Keys& keys, KeyMatch match) {
  const bool any = match == KeyMatch::Any;
  const std::string_view name = any ? "DownloadDependenciesAll" : "DownloadDependenciesOverlapped";
  try {
    const Locations locations = catalogue_->Find(keys, match);
    if (!locations.empty()) return catalogue_->Download(locations);
    Debug::LogErrorFormat("#Addressables# {} / InvalidKey ({}) : {}", name, any ? "Union" : "Intersection",
                          Joined(keys));
  } catch (...) {
    NoteForCrashes(Format("{} key", name), Joined(keys));
    TellError();
  }
  return {};
}

// --- Loading

// What is missing is fetched first, and everything waits for it: who can wait downloads it before.
bool AddressableController::CanLoad(const Locations& locations, std::string_view wanted) {
  // Comes before the look at the network, so content already on the device loads offline.
  if (catalogue_->DownloadSize(locations) == 0) return true;
  if (IsInternetNotReachable()) {
    Debug::LogErrorFormat("#Addressables# Cannot download from host {}", wanted);
    return false;
  }
  // A failed fetch is thrown, so that Load reports it with its key; being offline is expected and
  // only logged.
  if (!catalogue_->FetchNow(locations)) Raise("no download from host {}", wanted);
  return true;
}

Ptr<Counted> AddressableController::Load(const std::string& key, const Ostrel::AssetType& type,
                                         std::string_view folder, bool logError) {
  // If the loader throws after a fetch, the note reads "abcdefgijo"; with the asset already on the
  // device it reads "abcdefjo". The "o" is added in the catch clause.
  std::string steps = "a";  // those before a failure, as the crash reports name them
  try {
    const Locations locations = Find({key}, KeyMatch::Any, folder);
    steps += "bc";
    if (locations.empty()) {
      steps += "mn";
      if (logError) Debug::LogError("#Addressables# InvalidKey : " + key);
      return {};
    }
    // Of several locations for the key only the first is measured, fetched and loaded.
    steps += catalogue_->DownloadSize({locations.front()}) > 0 ? "defgi" : "def";
    if (!CanLoad({locations.front()}, ": " + key)) return {};
    steps += "j";
    return type.load(NameIn(locations.front(), folder));
  } catch (...) {
    NoteForCrashes("AddressableLoadAsset key", key);
    NoteForCrashes("AddressableLoadAsset debug", steps + "o");
    TellError();
    return {};
  }
}

std::vector<Ptr<Counted>> AddressableController::Load(const Keys& keys, KeyMatch match,
                                                      const Ostrel::AssetType& type,
                                                      std::string_view folder) {
  const bool any = match == KeyMatch::Any;
  const std::string_view way = any ? "Union" : "Intersection";
  std::vector<Ptr<Counted>> assets;
  try {
    const Locations locations = Find(keys, match, folder);
    if (locations.empty()) {
      Debug::LogErrorFormat("#Addressables# InvalidKey ({}) : {}", way, Joined(keys));
      return {};
    }
    // All or nothing: if one location is missing and there is no network, those on the device are
    // not loaded either.
    if (!CanLoad(locations, Format("({}) : {}", way, Joined(keys)))) return {};
    for (const AssetLocation& location : locations) {
      // An asset that comes as none is left out, so the list can be shorter than the locations and
      // its positions need not match them.
      if (auto asset = type.load(NameIn(location, folder))) assets.push_back(std::move(asset));
    }
  } catch (...) {
    NoteForCrashes(any ? "AddressableLoadAssetsAll key" : "AddressableLoadAssetsOverlapOnly key",
                   Joined(keys));
    TellError();
    return {};
  }
  return assets;
}

}  // namespace Vestra
