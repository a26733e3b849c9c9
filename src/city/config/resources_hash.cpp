/*
 * Finds shared objects by name through two maps, one by name and one by address, which must change
 * together. An object has one name at a time, and a name one object.
 */
#include "city/config/resources_hash.h"

namespace Ostrel {

using namespace platform;

Ptr<Counted> ResourcesHash::FindResource(std::string_view name) const {
  const auto found = resourcesByName.find(name);
  if (found == resourcesByName.end() || found->second.HasEnded()) return {};
  return found->second;
}

void ResourcesHash::RegisterResource(std::string_view name, Counted& object) {
  const Ptr<Counted> kept = object;
  if (const auto older = resourcesByName.find(name); older != resourcesByName.end()) {
    // Registering the same pair again changes nothing.
    if (older->second == &object) return;
    if (!older->second.HasEnded()) {
      LogError("ResourcesHash: object '{}' already exists - workaround to drop it out", name);
    }
    UnregisterResource(*older->second);
  }
  // The object may still stand under another name, which has to go before the new one is entered.
  UnregisterResource(object);
  resourcesByName.emplace(name, kept);
  resourcesByPointer.emplace(&object, name);
}

void ResourcesHash::UnregisterResource(const Counted& object) {
  const auto found = resourcesByPointer.find(&object);
  if (found == resourcesByPointer.end()) return;
  // The name is taken from the entry by address, so that entry must be erased last.
  resourcesByName.erase(found->second);
  resourcesByPointer.erase(found);
}

void ResourcesHash::Cleanup() {
  resourcesByName.clear();
  resourcesByPointer.clear();
}

}  // namespace Ostrel
