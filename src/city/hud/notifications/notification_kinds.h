#pragma once

#include <optional>
#include <set>
#include <span>
#include <string>

#include "platform/loop/time.h"
#include "savedata/player/settings_local.h"

namespace Ostrel {

// What running quests still wait for, by where it comes from.
struct WantedItems {
  std::set<int> dropped, earned, studied, crafted;
};
WantedItems ItemsWantedByQuests();

using NotificationText = std::optional<std::string>;
struct NotificationKind {
  // What there is to tell the player after so long; none when nothing of this kind will be ready then.
  NotificationText (*textAt)(const WantedItems& wanted, platform::TimeSpan delay);
  // The switch among his reminders that this kind obeys.
  Vestra::SettingsLocal::Switch Vestra::SettingsLocal::* isAllowed =
      &Vestra::SettingsLocal::OptionNotification;
};

std::span<const NotificationKind> NotificationTimetable();  // the most tempting first

}  // namespace Ostrel
