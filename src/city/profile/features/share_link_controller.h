#pragma once

#include "platform/object/counted.h"

namespace Ostrel {

// Invites others to play, through the device's share sheet.
class ShareLinkController final : public platform::Counted {
 public:
  void ShareLink();
  bool Sharing = false;
};

}  // namespace Ostrel
