/*
 * Keeps the list of bundles and assets that a server offers, and turns fetched bundles into packs
 * that ReadContent can read. The JSON goes through Open, both at the start and in Update, which
 * also opens the packs that already lie in the cache folder. Update does nothing unless HasUpdate
 * has found another text before. Download spreads the fetching over frames while FetchNow blocks;
 * both ask Missing what to fetch and hand the bytes to Keep, which checks, stores and opens them.
 */
#include "platform/content/asset_catalogue.h"

#include <algorithm>

#include "platform/content/delivery.h"
#include "platform/data/encoding.h"
#include "platform/data/json.h"
#include "platform/files/cipher.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/waits.h"
#include "platform/net/http_request.h"
#include "platform/object/errors.h"

namespace platform {

namespace {

constexpr std::string_view fileName = "catalogue.json";

struct Listed {
  static void Describe(Description<Listed>);
  std::vector<AssetBundle> bundles;
  std::vector<AssetLocation> assets;
};

template <class List, class Value, class Field = std::identity>
bool Contains(const List& list, const Value& value, Field field = {}) {
  return std::ranges::find(list, value, field) != std::end(list);
}

std::string FolderOfBundles() { return Folders().cache + "/assets"; }

// Another content of the same name is another file; a name from outside leads nowhere else.
std::string FileOf(const AssetBundle& bundle) {
  // The line break keeps the two parts distinct: name "ab" with hash "c" and name "a" with hash
  // "bc" would otherwise share a file.
  return FolderOfBundles() + "/" + ToHex(Sha1(bundle.name + "\n" + bundle.hash)) + ".pack";
}

}  // namespace

DESCRIBE(AssetLocation) { FIELDS(key, labels, path, bundle); }
DESCRIBE(AssetBundle) { FIELDS(name, hash, size); }
DESCRIBE(Listed) { FIELDS(bundles, assets); }

bool AssetLocation::Answers(std::string_view wanted) const {
  return key == wanted || Contains(labels, wanted);
}

AssetCatalogue::AssetCatalogue(std::string address) : address_(std::move(address)) {
  const std::string stored = FolderOfBundles() + "/" + std::string(fileName);
  // A stored catalogue that cannot be parsed is passed over for the shipped one; with neither,
  // "{}" gives an empty catalogue.
  if (FileExists(stored) && Fence([&] { Open(ReadFile(stored)); })) return;
  Open(ReadContent(fileName).value_or("{}"));
}

void AssetCatalogue::Open(std::string_view json) {
  // Parsed before any member changes, so that JSON which raises here leaves the old catalogue in
  // use.
  Listed listed = FromJson<Listed>(json, {.file = fileName});
  text_ = json;
  locations_ = std::move(listed.assets);
  bundles_ = std::move(listed.bundles);
  packs_.clear();
  for (const AssetBundle& bundle : bundles_) {
    // Fenced one by one: a damaged pack does not keep the others from being opened.
    if (FileExists(FileOf(bundle))) Fence([&] { OpenBundle(bundle); });
  }
}

void AssetCatalogue::OpenBundle(const AssetBundle& bundle) {
  try {
    packs_.push_back(New<ContentPack>(FileOf(bundle)));
  } catch (const Error&) {
    DeleteFile(FileOf(bundle));  // so that it is fetched again
    throw;
  }
}

Task<bool> AssetCatalogue::HasUpdate() {
  if (address_.empty()) co_return false;
  const auto request = New<HttpRequest>(Format("{}/{}", address_, fileName));
  request->Send();
  co_await request->Sent();
  // The texts are compared as they are, so a mere change of spacing is an update too. A failed
  // request counts as none.
  if (!request->HasSucceeded() || request->Answer().body == text_) co_return false;
  newer_ = request->Answer().body;
  co_return true;
}

void AssetCatalogue::Update() {
  if (newer_.empty()) return;
  // Emptied before Open, which may raise, so that a broken text is not tried again by the next
  // call.
  const std::string json = std::exchange(newer_, {});
  Open(json);
  // Stored only once Open has accepted it, since the next start prefers this file to the shipped
  // catalogue.
  WriteFile(Format("{}/{}", FolderOfBundles(), fileName), json);
  for (const std::string& name : FilesIn(FolderOfBundles())) {
    const std::string path = InFolder(FolderOfBundles(), name);
    const bool wanted = Contains(bundles_, path, &FileOf) || name == fileName;
    if (!wanted) DeleteFile(path);
  }
}

std::vector<AssetLocation> AssetCatalogue::Find(const std::vector<std::string>& keys, KeyMatch match) const {
  std::vector<AssetLocation> found;
  for (const AssetLocation& location : locations_) {
    const auto answers = [&](const std::string& key) { return location.Answers(key); };
    // all_of holds for an empty list, so without the check no keys at all would match every asset.
    const bool fits = match == KeyMatch::Any ? std::ranges::any_of(keys, answers)
                                             : !keys.empty() && std::ranges::all_of(keys, answers);
    if (fits) found.push_back(location);
  }
  return found;
}

// Goes through the bundles, not the locations, so one that several assets share is listed once.
// Packs are compared by path, which depends on the hash: a known name with new content is missing
// again.
std::vector<AssetBundle> AssetCatalogue::Missing(const std::vector<AssetLocation>& locations) const {
  std::vector<AssetBundle> missing;
  for (const AssetBundle& bundle : bundles_) {
    if (Contains(locations, bundle.name, &AssetLocation::bundle) &&
        !Contains(packs_, FileOf(bundle), &ContentPack::Path)) {
      missing.push_back(bundle);
    }
  }
  return missing;
}

std::int64_t AssetCatalogue::DownloadSize(const std::vector<AssetLocation>& locations) const {
  std::int64_t size = 0;
  for (const AssetBundle& bundle : Missing(locations)) size += bundle.size;
  return size;
}

Ptr<AssetDownload> AssetCatalogue::Download(const std::vector<AssetLocation>& locations) {
  auto download = New<AssetDownload>();
  download->size_ = DownloadSize(locations);
  Fetch(Missing(locations), download).OwnedBy(this);
  return download;
}

Task<> AssetCatalogue::Fetch(std::vector<AssetBundle> bundles, Ptr<AssetDownload> download) {
  std::int64_t before = 0;
  for (const AssetBundle& bundle : bundles) {
    if (!co_await Fetch(bundle, download)) ++download->failed_;
    // Added after a failure too, so that the next bundle starts from the right sum. With sizes 100
    // and 50, 20 bytes into the second give 120 of 150, a progress of 0.8.
    before += bundle.size;
    download->received_ = before;
  }
  download->ended_.Set();
}

Task<bool> AssetCatalogue::Fetch(AssetBundle bundle, Ptr<AssetDownload> download) {
  if (address_.empty()) co_return false;
  const auto request = New<HttpRequest>(AddressOf(bundle));
  request->Send();
  for (const std::int64_t before = download->received_; !request->IsDone(); co_await NextFrame()) {
    // Capped, because a body longer than the catalogue says would push the progress beyond this
    // bundle's share.
    download->received_ = before + std::min<std::int64_t>(request->Received(), bundle.size);
  }
  if (!request->HasSucceeded()) {
    LogWarning("cannot fetch {}: {} {}", request->Address(), request->Answer().status, request->ErrorText());
    co_return false;
  }
  co_return Keep(bundle, request->Answer().body);
}

bool AssetCatalogue::Keep(const AssetBundle& bundle, const std::string& bytes) {
  if (const std::string hash = ContentHash(bytes); hash != bundle.hash) {
    LogWarning("{} has the hash {} instead of {}", AddressOf(bundle), hash, bundle.hash);
    return false;
  }
  // The file must be written before OpenBundle reads it. If either step raises, Fence makes it
  // false, and a file that is no readable pack is already deleted.
  return Fence([&] {
    WriteFile(FileOf(bundle), bytes);
    OpenBundle(bundle);
  });
}

bool AssetCatalogue::FetchNow(const std::vector<AssetLocation>& locations) {
  constexpr int mostSeconds = 10;
  // Stops at the first bundle that fails; those fetched before it stay. True at once when nothing
  // is missing.
  return std::ranges::all_of(Missing(locations), [this](const AssetBundle& bundle) {
    if (address_.empty()) return false;
    // Qualified because the member of the same name hides the free function. The limit goes to
    // each request, not to the whole call.
    const std::optional<HttpAnswer> answer = platform::FetchNow(AddressOf(bundle), mostSeconds);
    if (answer && answer->IsSuccess()) return Keep(bundle, answer->body);
    LogWarning("cannot fetch {}", AddressOf(bundle));
    return false;
  });
}

}  // namespace platform
