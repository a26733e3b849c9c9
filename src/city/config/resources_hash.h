#pragma once

#include <map>
#include <string>
#include <unordered_map>

#include "core/results/singletons.h"

namespace Ostrel {

// The resources that stay loaded, by the name they were asked for. They live as long as one location of the
// map.
class ResourcesHash final : public Vestra::Singleton<ResourcesHash> {
 public:
  platform::Ptr<platform::Counted> FindResource(std::string_view name) const;
  // Takes the place of an older object of that name, and of an older name of that object.
  void RegisterResource(std::string_view name, platform::Counted& object);
  void UnregisterResource(const platform::Counted& object);
  void Cleanup();

 private:
  std::map<std::string, platform::Ptr<platform::Counted>, std::less<>> resourcesByName;
  std::unordered_map<const platform::Counted*, std::string> resourcesByPointer;
};

}  // namespace Ostrel
