/*
 * Keeps the components of each phase in rows sorted by call order and calls them pass by pass.
 * Join puts a component at the end of its row and notes the place in the component itself, so
 * Leave finds it without a search. Leaving only empties that place, because a pass may be walking
 * the row; the next Call closes the gaps before its first callback.
 */
#include "platform/object/phases.h"

#include "platform/object/errors.h"
#include "platform/object/scene_object.h"

namespace platform {

PhaseRows& PhaseRows::Of(Phase phase) {
  static PhaseRows rows[kPhases] = {PhaseRows(Phase::Start), PhaseRows(Phase::FixedTick),
                                    PhaseRows(Phase::Update), PhaseRows(Phase::LateUpdate)};
  return rows[static_cast<int>(phase)];
}

void PhaseRows::Join(Component& component) {
  std::uint32_t& place = component.places_[phase_];
  if (place != Component::kAbsent || component.lacks_ >> phase_ & 1) return;
  std::vector<Component*>& members = rows_[component.CallOrder()].members;
  place = static_cast<std::uint32_t>(members.size());
  members.push_back(&component);
}

void PhaseRows::Leave(Component& component) {
  std::uint32_t& place = component.places_[phase_];
  if (place == Component::kAbsent) return;
  // CallOrder must give the same number here as it gave in Join, or place would point into another
  // row.
  Row& row = rows_[component.CallOrder()];
  row.members[place] = nullptr;
  ++row.gaps;
  place = Component::kAbsent;
}

void PhaseRows::Lack(Component& component) {
  Leave(component);
  component.lacks_ |= 1 << phase_;
}

void PhaseRows::CloseGaps(Row& row) {
  std::uint32_t end = 0;
  for (Component* member : row.members) {
    if (!member) continue;
    member->places_[phase_] = end;
    row.members[end++] = member;
  }
  row.members.resize(end);
  row.gaps = 0;
}

template <void (Component::*Callback)()>
void PhaseRows::Call() {
  for (auto& [order, row] : rows_) {
    if (row.gaps > 0) CloseGaps(row);
    // All rows are measured before the first callback, so a component that joins a later row
    // during the pass waits for the next one.
    row.called = row.members.size();
  }
  for (auto& [order, row] : rows_) {
    for (std::size_t i = 0; i < row.called; ++i) {
      // Read by index, since a callback may join this row and make the vector move its members.
      Component* component = row.members[i];
      if (!component) continue;
      try {
        (component->*Callback)();
      } catch (...) {
        LogCurrentError();
      }
    }
    row.called = 0;
  }
}

void CallPhase(Phase phase) {
  PhaseRows& rows = PhaseRows::Of(phase);
  switch (phase) {
    case Phase::Start:
      return rows.Call<&Component::Start>();
    case Phase::FixedTick:
      return rows.Call<&Component::OnFixedTick>();
    case Phase::Update:
      return rows.Call<&Component::OnUpdate>();
    case Phase::LateUpdate:
      return rows.Call<&Component::OnLateUpdate>();
  }
}

}  // namespace platform
