#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "platform/object/component.h"

namespace platform {

// What the frame does with the components of all scenes. Those that become active during a phase join it in
// the next frame.
void CallPhase(Phase phase);
void DestroyDoomed();  // the last deed of a frame before memory is swept

// Who is called in a phase: a row for every call order.
class PhaseRows {
 public:
  template <void (Component::*Callback)()>
  void Call();

  void Join(Component& component);
  void Leave(Component& component);
  void Lack(Component& component);  // its class has no callback for this phase

  static PhaseRows& Of(Phase phase);

 private:
  friend void CallPhase(Phase phase);

  struct Row {
    std::vector<Component*> members;  // gaps where some have left
    std::size_t gaps = 0;
    std::size_t called = 0;  // how many take part in the running pass
  };

  explicit PhaseRows(Phase phase) : phase_(static_cast<int>(phase)) {}
  void CloseGaps(Row& row);

  const int phase_;
  std::map<int, Row> rows_;
};

}  // namespace platform
