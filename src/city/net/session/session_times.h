#pragma once

#include "platform/object/counted.h"

namespace Ostrel {

class NetworkController;

// How long the player plays: from the first good answer of the server to the last one before a gap. What the
// device remembers of one session is reported when the next begins.
class SessionTimes final : public platform::Counted {
 public:
  void Check(NetworkController& session);  // after every good answer

 private:
  bool volumeSent = false;
};

}  // namespace Ostrel
