#pragma once

#include <optional>
#include <string>

#include "platform/stream/stream.h"

namespace Vestra {

class UserData;

// Tells what the player does from what goes on by itself, also while the device only lies there. The save
// notes that he has done something, so that it is known which of two devices he has played on.
class PlayersDeeds final : public platform::Counted {
 public:
  explicit PlayersDeeds(UserData& save) : save_(save) {}
  void Watch();

  platform::SignalStream BoardsChanged() const;
  // What was done besides the boards, which tell of it themselves. Each save does so first.
  void Note();
  // While it is not known yet whether the game has gone on elsewhere, what he only moves on a board is no
  // deed: it is not worth a question. It becomes one when he stays.
  void CountMoves(bool on);

 private:
  bool IsPlaying() const;

  const platform::Ref<UserData> save_;
  std::optional<double> touched_;  // in seconds of the program
  std::string records_;            // as they were noted last
  bool areMovesCounted_ = true, hasMoved_ = false;
};

}  // namespace Vestra
