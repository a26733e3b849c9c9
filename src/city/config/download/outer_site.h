#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/data/json_object.h"
#include "platform/object/enum.h"

namespace Ostrel {

// Where the bundles are, and how all content is fetched.
struct BundlesData {
  static void Describe(platform::Description<BundlesData>);

  struct BundleItem {
    static void Describe(platform::Description<BundleItem>);
    std::string Platform;
    std::string Name;  // as it is published
    std::string Hash;
  };

  static constexpr int DefaultMaxParallels = 4, DefaultRetryCount = 3;
  static constexpr float DefaultProgressTimeout = 5, DefaultRetryTimeout = 5;

  int BundlesVersion = 0;
  std::vector<std::string> RootUrls;
  int MaxParallels = 0;       // bundles that are prepared side by side
  int RetryCount = 0;         // how often all roots are tried
  float ProgressTimeout = 0;  // seconds that may pass without a new byte
  float RetryTimeout = 0;     // seconds, at least, from the last wait of one round to the next round
  std::vector<BundleItem> Items;

  int MaxParallelsOrDefault() const { return MaxParallels < 1 ? DefaultMaxParallels : MaxParallels; }
  int RetryCountOrDefault() const { return RetryCount < 1 ? DefaultRetryCount : RetryCount; }
  float ProgressTimeoutOrDefault() const {
    return ProgressTimeout > 0 ? ProgressTimeout : DefaultProgressTimeout;
  }
  float RetryTimeoutOrDefault() const { return RetryTimeout > 0 ? RetryTimeout : DefaultRetryTimeout; }

  // An empty item when there is no such bundle.
  BundleItem ItemByName(std::string_view platform, std::string_view name) const;
};

// A file of the configuration.
struct ConfigItem {
  static void Describe(platform::Description<ConfigItem>);

  std::string Name;                               // "configs.db"
  std::string Hash;                               // of the bytes as served; empty accepts any
  std::uint32_t Size = 0;                         // bytes
  std::optional<std::string> CachedMemoryStream;  // read and checked already, for the next who asks

  std::string CachedPath() const;
};

struct ConfigsData {
  static void Describe(platform::Description<ConfigsData>);

  std::vector<std::string> RootUrls;
  std::string MainName;  // of the archive with the tables
  std::vector<ConfigItem> Items;

  // Raises when there is no such file.
  ConfigItem& ItemByName(std::string_view name);
};

// What the server says about the places of content when a session opens.
struct OuterSite {
  static void Describe(platform::Description<OuterSite>);

  Ostrel::BundlesData BundlesData;
  Ostrel::ConfigsData ConfigsData;

  static OuterSite& Instance();  // without any places until a session has told them
  static void Init(const platform::JsonObject& outerSite);
};

}  // namespace Ostrel
