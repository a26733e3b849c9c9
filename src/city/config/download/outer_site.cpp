/*
 * Fills the description of content places from the session's JSON and finds single bundles and
 * configuration files in it. Everything is kept in one shared instance, which Init replaces as a
 * whole.
 */
#include "city/config/download/outer_site.h"

#include <algorithm>

#include "city/config/bundles/bundle_files.h"
#include "core/codecs/json_util.h"
#include "platform/files/files.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(BundlesData::BundleItem) {
  SMALL_FIRST_LETTERS();
  FIELDS(Platform, Name, Hash);
}
DESCRIBE(BundlesData) {
  SMALL_FIRST_LETTERS();
  FIELDS(BundlesVersion, RootUrls, MaxParallels, RetryCount, ProgressTimeout, RetryTimeout, Items);
}
DESCRIBE(ConfigItem) {
  SMALL_FIRST_LETTERS();
  FIELDS(Name, Hash, Size);
}
DESCRIBE(ConfigsData) {
  SMALL_FIRST_LETTERS();
  FIELDS(RootUrls, MainName, Items);
}
DESCRIBE(OuterSite) {
  SMALL_FIRST_LETTERS();
  FIELDS(BundlesData, ConfigsData);
}

BundlesData::BundleItem BundlesData::ItemByName(std::string_view platform, std::string_view name) const {
  // Both platform and name must match exactly, and the first match is copied out.
  const auto found = std::ranges::find_if(
      Items, [&](const BundleItem& item) { return item.Platform == platform && item.Name == name; });
  return found == Items.end() ? BundleItem() : *found;
}

std::string ConfigItem::CachedPath() const { return InFolder(BundleFiles::ExtraCacheDirPath(), Name); }

ConfigItem& ConfigsData::ItemByName(std::string_view name) {
  const auto found = std::ranges::find(Items, name, &ConfigItem::Name);
  if (found == Items.end()) Raise("ConfigItem: ItemByName: {} not exist", name);
  // The reference points into Items, so changes to the item last, but it must not be kept across a
  // change of the list.
  return *found;
}

OuterSite& OuterSite::Instance() {
  static OuterSite instance;
  return instance;
}

void OuterSite::Init(const JsonObject& outerSite) {
  // The new value is built completely before it is assigned, after which references to the old
  // items are no longer valid.
  Instance() = SimpleJsonHelper::DeserializeObject<OuterSite>(outerSite);
}

}  // namespace Ostrel
