#pragma once

#include "platform/object/counted.h"

namespace Vestra {

// Gives the player decorations of the lobby, with all that belongs to them.
struct ILobbyObjects {
  static inline platform::Ref<ILobbyObjects> Instance;  // empty without the lobby

  virtual void AddLobbyObject(std::string_view key) = 0;
};

}  // namespace Vestra
