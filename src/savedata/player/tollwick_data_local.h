#pragma once

#include <string>
#include <vector>

#include "platform/object/counted.h"
#include "platform/object/enum.h"

namespace Vestra {

// Offers of other games that the player has seen.
class TollwickDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<TollwickDataLocal>);
  std::vector<std::string> ShownUrls;
};

}  // namespace Vestra
