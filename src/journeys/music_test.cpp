/*
 * Checks what is heard while the player moves between town, board, garden, island and a friend's
 * town, tries on a decoration, or opens the shop. Music() gathers the names of the playing tunes
 * from both sound systems into one string, so a comparison with a single name also proves that
 * nothing else plays. The last test counts sound sources instead.
 */
#include <doctest/doctest.h>

#include <algorithm>

#include "city/map/map.h"
#include "city/profile/friend_profile_controller.h"
#include "journeys/kit/board.h"
#include "journeys/kit/events.h"
#include "journeys/kit/garden.h"
#include "platform/scenes/scene.h"
#include "platform/sound/audio_source.h"
#include "platform/sound/sound_items.h"
#include "ui/sound/sounds.h"

namespace Journeys {
namespace {

using namespace platform;
using Vestra::BGM;

// All music that sounds, whichever of the two games plays it.
std::string Music() {
  // A space follows each name, so the expected strings end with one too. Two tunes at once give a
  // longer string and fail the comparison; silence gives an empty one.
  std::string tunes;
  for (const auto& source : Scenes::FindAll<AudioSource>()) {
    if (source->Group() == "Music" && source->IsPlaying()) tunes += source->Clip()->Name() + " ";
  }
  for (const BGM tune : ValuesOf<BGM>()) {
    if (SoundItems::Instance()->IsPlaying(NameOf(tune))) tunes += std::string(NameOf(tune)) + " ";
  }
  return tunes;
}

// Marks these quests as complete in the city's data before the game begins, so that the island can
// be visited.
void OpensTheSands(const JsonObject& city) {
  for (const int quest : {9300, 9301, 9302, 9320, 9321})
    city["quests"].AsObject()["complete"].AsArray().Add(quest);
}

TEST_CASE_FIXTURE(Player, "music: one tune at a time, wherever he goes") {
  const std::string ofTown = "xu_datang_huanjing ", ofBoard = "xu_zhuhebinjiemian ";
  const auto arrives = [&](std::string_view location, bool isFriend) {
    WaitsUntil(
        "he has arrived",
        [&] {
          // The location alone won't do: "def" is the id of the friend's town and of his own, and
          // IsFriend tells them apart.
          const Ostrel::Map& map = Ostrel::TheMap();
          return map.IsLoaded && map.IsFriend == isFriend && map.CurrentLocation->Id == location;
        },
        20);
    Waits(3);
  };
  Begins({.level = 12, .ordersUpTo = 1300, .city = OpensTheSands});
  Waits(1);
  CHECK(Music() == ofTown);
  GoesToBoard(*this);
  Waits(1);
  CHECK(Music() == ofBoard);
  PressesBack();
  Waits(1);
  CHECK(Music() == ofTown);
  GoesToGarden(*this);
  Waits(1);
  CHECK(Music() == ofTown);
  Taps(Named("ToCity"));

  Taps(Named("MapWindowButton"));
  Waits(2.5f);
  Taps(Named("Sands/Island"));
  Taps("Go there");
  arrives("sands", false);
  CHECK(Music() == ofTown);
  Restarts();

  Taps(Named("LeftPanel/Friend"));
  Taps(Named("SearchTab"));
  Taps(Named("Recommended/Recommended(Clone)"));
  arrives("def", true);
  CHECK(Music() == ofTown);
  Taps(Named("LeftBottomPanel/HomeButton"));
  arrives("def", false);

  Taps(Named("LeftPanel/Setting"));
  Taps(Named("SettingsTab"));
  Taps(Named("Main/Music/Switch"));
  // No wait here: the switch must silence the music at once.
  CHECK(Music().empty());
  Taps(Named("Main/Music/Switch"));
  CHECK(Music() == ofTown);
}

TEST_CASE_FIXTURE(Player, "music: a Christmas decoration is tried to no summer's tune") {
  Begins({.ordersUpTo = 1060, .save = KnowsTheEvents, .joinsLobbyEvents = true});
  Restarts(TimeSpan::Days(30));
  HearsItOut(*this);
  for (const Target& step : {Target(Named("ChristmasCalendar")), Target("Front gate"), Target("Free")}) {
    Taps(step);
    Waits(1);
    // Checked at each step, from the calendar to the try-on, so a tune that starts on the way is
    // noticed.
    CHECK(Music() == "sh_christmas_lobby_loop ");
  }
}

// Each effect that sounds over others needs a source of its own.
TEST_CASE_FIXTURE(Player, "sounds: a shop full of tiles clicks once as it opens, and once as it closes") {
  Begins({.level = 12, .ordersUpTo = 1300});
  const auto sources = [] {
    return std::ranges::count_if(Scenes::FindAll<AudioSource>(), [](const auto& source) {
      return source->Object().Name() == "SFXAudioSources";
    });
  };
  Waits(2);
  Taps(Named("ShopButton"));
  Waits(2);
  // Proves that sources of this name exist at all; otherwise the upper limit below would hold with
  // none.
  CHECK(sources() > 0);
  PressesBack();
  Waits(1);
  CHECK(sources() < 5);
}

}  // namespace
}  // namespace Journeys
