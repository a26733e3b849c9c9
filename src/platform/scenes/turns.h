#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "platform/scenes/component.h"

namespace platform {

// What the frame does with the components of all scenes. Those that become active during a turn join it in
// the next frame.
void CallComponents(Turn turn);
void DestroyDoomed();  // the last deed of a frame before memory is swept

// Who is called in a turn: a row for every call order.
class TurnRows {
 public:
  template <void (Component::*Callback)()>
  void Call();

  void Join(Component& component);
  void Leave(Component& component);
  void Lack(Component& component);  // its class has no callback for this turn

  static TurnRows& Of(Turn turn);

 private:
  friend void CallComponents(Turn turn);

  struct Row {
    std::vector<Component*> members;  // gaps where some have left
    std::size_t gaps = 0;
    std::size_t called = 0;  // how many take part in the running pass
  };

  explicit TurnRows(Turn turn) : turn_(static_cast<int>(turn)) {}
  void CloseGaps(Row& row);

  const int turn_;
  std::map<int, Row> rows_;
};

}  // namespace platform
