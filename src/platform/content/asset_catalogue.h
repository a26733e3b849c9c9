#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/content_pack.h"
#include "platform/loop/task.h"
#include "platform/object/enum.h"

namespace platform {

// A shipped or downloadable file of content, found by its own key and by labels that it shares with others.
struct AssetLocation {
  static void Describe(Description<AssetLocation>);
  bool Answers(std::string_view key) const;

  std::string key;
  std::vector<std::string> labels;
  std::string path;    // in content: "templates/Lobby/Garden.json"
  std::string bundle;  // must be on the device first; empty for what ships with the program
};

// A pack of content that is fetched when it is needed.
struct AssetBundle {
  static void Describe(Description<AssetBundle>);

  std::string name;
  std::string hash;  // as ContentHash gives it
  std::int64_t size = 0;
};

enum class KeyMatch { Any, All };

// Runs on when nobody holds it.
class AssetDownload final : public Counted {
 public:
  bool IsDone() const { return ended_.IsSet(); }
  bool HasSucceeded() const { return IsDone() && failed_ == 0; }
  float Progress() const { return IsDone() || size_ == 0 ? 1 : static_cast<float>(received_) / size_; }
  const Completion<>& Ended() const { return ended_; }

 private:
  friend class AssetCatalogue;
  std::int64_t size_ = 0, received_ = 0;
  int failed_ = 0;
  Completion<> ended_;
};

// Knows which content there is beyond what a player has on the device. The files of a bundle are read like
// all others, with ReadContent, as soon as it is there.
class AssetCatalogue final : public Counted {
 public:
  // Newer catalogues and bundles lie below this address. Without one nothing can be fetched.
  explicit AssetCatalogue(std::string address);

  // Asks for the catalogue of the server; true when it differs from this one. Update takes it over.
  Task<bool> HasUpdate();
  void Update();

  // What answers any of the keys, or all of them, in the order of the catalogue.
  std::vector<AssetLocation> Find(const std::vector<std::string>& keys, KeyMatch match = KeyMatch::Any) const;
  std::int64_t DownloadSize(const std::vector<AssetLocation>& locations) const;
  Ptr<AssetDownload> Download(const std::vector<AssetLocation>& locations);
  // Holds the program until they are there, or cannot come; false then.
  bool FetchNow(const std::vector<AssetLocation>& locations);

 private:
  void Open(std::string_view json);
  void OpenBundle(const AssetBundle& bundle);
  std::vector<AssetBundle> Missing(const std::vector<AssetLocation>& locations) const;
  Task<> Fetch(std::vector<AssetBundle> bundles, Ptr<AssetDownload> download);
  Task<bool> Fetch(AssetBundle bundle, Ptr<AssetDownload> download);
  std::string AddressOf(const AssetBundle& bundle) const { return Format("{}/{}", address_, bundle.name); }
  bool Keep(const AssetBundle& bundle, const std::string& bytes);

  std::string address_, text_, newer_;
  std::vector<AssetLocation> locations_;
  std::vector<AssetBundle> bundles_;
  std::vector<Ptr<ContentPack>> packs_;
};

}  // namespace platform
