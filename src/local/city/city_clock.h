#pragma once

#include <cstdint>

namespace Vestra {

class LocalCity;

// What ripens in a city must not wait for a date that the device's clock once showed: the server's time goes
// on from the latest moment that the open city has seen.
void ResumeClockOf(LocalCity& city);
void NoteClockIn(LocalCity& city);
std::int64_t ServerLead();  // of the server's clock before the device's, in seconds

// A day begins at the player's own midnight, or who comes in the evening misses some.
std::int64_t DayOf(std::int64_t seconds);
std::int64_t StartOfDay(std::int64_t day);

}  // namespace Vestra
