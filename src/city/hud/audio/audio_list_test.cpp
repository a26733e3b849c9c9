/*
 * Draws from three variants until each has turned up, then reads their volumes back as fractions.
 */
#include "city/hud/audio/audio_list.h"

#include <set>

#include "platform/loop/world.h"

using namespace Ostrel;

TEST_CASE("sounds: every variant is heard, and none twice in a row") {
  AudioList list;
  for (const char* name : {"a", "b", "c"}) list.AddSound(name, 50);
  list.UpdateEnabledList();
  std::set<std::string> heard;
  // Starts at "a" because UpdateEnabledList marks the first name as just heard.
  for (std::string last = "a"; heard.size() < 3;) {
    const std::string next = list.GetRandomSoundName();
    REQUIRE(next != last);
    heard.insert(last = next);
  }
  CHECK(list.GetVolume("b") == 0.5f);
  CHECK(list.GetVolume("d") == 0);
}
