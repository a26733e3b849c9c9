#pragma once

#include <string>

#include "platform/object/counted.h"

namespace Ostrel {

// Which advertisement has brought the player here, if the start of the program told it.
class NanigansManager {
 public:
  static constexpr std::string_view NanSrcID = "6";

  void Init(std::string nanPid) {
    NanPid = std::move(nanPid);
    Initialized = true;
  }
  std::string NanPid;
  bool Initialized = false;
};

struct AdvertisingManager final : platform::Counted {
  NanigansManager Nanigans;
  std::string IDFA;  // this device has none
};

}  // namespace Ostrel
