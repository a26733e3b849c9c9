#pragma once

#include "core/resources/asset_load_request.h"

namespace Ostrel {

// Single assets out of archives that ship beside the program. What was opened or loaded once stays.
class AssetBundleManager {
 public:
  static std::string StreamingAssetsDir();

  // None when there is no such archive or asset, or when it is of another type.
  template <class T>
  static platform::Ptr<T> Load(std::string_view bundleName, std::string_view assetName) {
    return AssetAs<T>(Load(bundleName, assetName, assetType<T>));
  }
  template <class T>
  static platform::Task<platform::Ptr<T>> LoadAsync(std::string bundleName, std::string assetName) {
    co_await platform::NextFrame();
    co_return Load<T>(bundleName, assetName);
  }

 private:
  static platform::Ptr<platform::Counted> Load(std::string_view bundleName, std::string_view assetName,
                                               const AssetType& type);
};

}  // namespace Ostrel
