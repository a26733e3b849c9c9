#pragma once

#include <optional>
#include <set>
#include <span>
#include <string>

#include "platform/loop/time.h"

namespace Ostrel {

// What running quests still wait for, by where it comes from.
struct WantedItems {
  std::set<int> dropped, earned, studied, crafted;
};
WantedItems ItemsWantedByQuests();

// What there is to tell the player after so long; none when nothing of this kind will be ready then.
using NotificationText = std::optional<std::string>;
using NotificationKind = NotificationText (*)(const WantedItems& wanted, platform::TimeSpan delay);

std::span<const NotificationKind> NotificationTimetable();  // the most tempting first

}  // namespace Ostrel
