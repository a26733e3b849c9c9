#include "platform/scenes/turns.h"

#include "platform/object/errors.h"
#include "platform/scenes/scene_object.h"

namespace platform {

TurnRows& TurnRows::Of(Turn turn) {
  static TurnRows rows[kTurns] = {TurnRows(Turn::Start), TurnRows(Turn::FixedStep), TurnRows(Turn::Update),
                                  TurnRows(Turn::LateUpdate)};
  return rows[static_cast<int>(turn)];
}

void TurnRows::Join(Component& component) {
  std::uint32_t& place = component.places_[turn_];
  if (place != Component::kAbsent || component.lacks_ >> turn_ & 1) return;
  std::vector<Component*>& members = rows_[component.CallOrder()].members;
  place = static_cast<std::uint32_t>(members.size());
  members.push_back(&component);
}

void TurnRows::Leave(Component& component) {
  std::uint32_t& place = component.places_[turn_];
  if (place == Component::kAbsent) return;
  Row& row = rows_[component.CallOrder()];
  row.members[place] = nullptr;
  ++row.gaps;
  place = Component::kAbsent;
}

void TurnRows::Lack(Component& component) {
  Leave(component);
  component.lacks_ |= 1 << turn_;
}

void TurnRows::CloseGaps(Row& row) {
  std::uint32_t end = 0;
  for (Component* member : row.members) {
    if (!member) continue;
    member->places_[turn_] = end;
    row.members[end++] = member;
  }
  row.members.resize(end);
  row.gaps = 0;
}

template <void (Component::*Callback)()>
void TurnRows::Call() {
  for (auto& [order, row] : rows_) {
    if (row.gaps > 0) CloseGaps(row);
    row.called = row.members.size();
  }
  for (auto& [order, row] : rows_) {
    for (std::size_t i = 0; i < row.called; ++i) {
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

void CallComponents(Turn turn) {
  TurnRows& rows = TurnRows::Of(turn);
  switch (turn) {
    case Turn::Start:
      return rows.Call<&Component::Start>();
    case Turn::FixedStep:
      return rows.Call<&Component::OnFixedStep>();
    case Turn::Update:
      return rows.Call<&Component::OnUpdate>();
    case Turn::LateUpdate:
      return rows.Call<&Component::OnLateUpdate>();
  }
}

}  // namespace platform
