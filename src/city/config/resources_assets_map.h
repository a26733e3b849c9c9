#pragma once

#include <string>
#include <vector>

#include "platform/object/enum.h"

namespace Ostrel {

// The names of all resources that ship with the program. The build writes it.
struct ResourcesAssetsMap {
  static void Describe(platform::Description<ResourcesAssetsMap>);
  std::vector<std::string> Names;
};

}  // namespace Ostrel
