#pragma once

#include <string>
#include <vector>

#include "platform/object/counted.h"
#include "platform/object/enum.h"

namespace Vestra {

// One-time repairs of the save that were made.
class PostProcessDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<PostProcessDataLocal>);
  bool WreckShipQuestRollback = false;
};

// Offers of other games that the player has seen.
class TollwickDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<TollwickDataLocal>);
  std::vector<std::string> ShownUrls;
};

}  // namespace Vestra
