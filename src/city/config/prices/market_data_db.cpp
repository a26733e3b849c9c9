/*
 * Keeps the price in USD of each store product, with one map for Android and one for iOS, and
 * answers from the map of the platform the program is built for. DbInitialized fills both.
 */
#include "city/config/prices/market_data_db.h"

#include "core/constants/environment.h"
#include "core/helpers/debug.h"

namespace Ostrel {

using namespace platform;
using Vestra::BuildKinds::BuildPlatform;

MarketDataDb& MarketDataDb::Instance() {
  // The Ref is merely a handle: KeepWith ties the object to the program, and an empty Ref makes
  // the next call build a new one.
  static Ref<MarketDataDb> instance;
  if (!instance) {
    const auto made = New<MarketDataDb>();
    KeepWith(Program(), made);
    instance = made;
  }
  return *instance;
}

float MarketDataDb::GetProductionIapUSD(std::string_view id) const {
  const bool isAndroid = Vestra::BuildConfig::Platform == BuildPlatform::Android;
  if (!isAndroid && Vestra::BuildConfig::Platform != BuildPlatform::iOs) {
    if (Vestra::Debug::isDebugBuild) LogError("[Debug GetUSD Error]: Platform Is Error!");
    return 0;
  }
  const OrderedMap<std::string, float>& prices = isAndroid ? AndroidIapUSDs : IosIapUSDs;
  const auto found = prices.find(id);
  // An unknown product gives 0 just like an empty price, so callers must read 0 as "no price".
  const float price = found == prices.end() ? 0 : found->second;
  if (price == 0 && Vestra::Debug::isDebugBuild)
    LogError("[Debug GetUSD Error]: USD [{}] Data Is Empty!", id);
  return price;
}

void MarketDataDb::DbInitialized(bool) {
  const auto add = [](OrderedMap<std::string, float>& prices, const std::string& id, float price) {
    // Each row needs an id for both stores. The same id may stand in both maps, but not twice in
    // one.
    if (id.empty()) Raise("a product has no id in one of the stores");
    if (prices.contains(id)) Raise("product {} is there twice", id);
    prices[id] = price;
  };
  AndroidIapUSDs.clear();
  IosIapUSDs.clear();
  for (const auto& product : Db.Elements) {
    add(AndroidIapUSDs, product.ProductIdAndroid, product.USD);
    add(IosIapUSDs, product.ProductIdIos, product.USD);
  }
}

}  // namespace Ostrel
