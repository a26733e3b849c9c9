/*
 * Keeps the list of visits by which two copies of the save are compared. The order by last deed
 * carries the rest: the newest visit is at the back, where LastDeed and Hold look for it, and the
 * oldest are dropped from the front when there are more than a hundred.
 */
#include "savedata/document/visits_local.h"

#include <algorithm>

#include "platform/device/service_memory.h"
#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(Visit) { FIELDS(Id, LastDeed); }
DESCRIBE(VisitsLocal) {
  FIELDS(Latest);
  AFTER_READING(OnRead);
}

static constexpr std::size_t mostVisits = 100;

void VisitsLocal::NoteDeed() {
  // The device's clock may have gone back.
  const DateTime next = std::max(DateTime::Now(), LastDeed() + TimeSpan(1));
  if (!std::exchange(hasBegun_, true)) Latest.push_back({.Id = NewGuid()});
  Latest.back().LastDeed = next;
  if (Latest.size() > mostVisits) Latest.erase(Latest.begin());
}

DateTime VisitsLocal::LastDeed() const { return Latest.empty() ? DateTime() : Latest.back().LastDeed; }

bool VisitsLocal::Hold(const VisitsLocal& other) const {
  if (other.Latest.empty()) return true;
  const Visit& last = other.Latest.back();
  // A full list may have dropped the other's last visit. If that is older than the oldest one
  // here, its absence proves nothing and counts as held.
  const bool isForgotten = Latest.size() == mostVisits && last.LastDeed < Latest.front().LastDeed;
  return isForgotten || std::ranges::any_of(Latest, [&](const Visit& visit) {
           // The same visit with an earlier time isn't enough: the other copy then went on after
           // this one.
           return visit.Id == last.Id && visit.LastDeed >= last.LastDeed;
         });
}

void VisitsLocal::Replace(const VisitsLocal& other) {
  for (const Visit& visit : other.Latest) {
    const auto known = std::ranges::find(Latest, visit.Id, &Visit::Id);
    if (known == Latest.end()) {
      Latest.push_back(visit);
    } else {
      known->LastDeed = std::max(known->LastDeed, visit.LastDeed);
    }
  }
  std::ranges::sort(Latest, {}, &Visit::LastDeed);
  if (Latest.size() > mostVisits) Latest.erase(Latest.begin(), Latest.end() - mostVisits);
  NoteDeed();  // which neither copy has seen
}

}  // namespace Vestra
