// What a player feels of the game's speed: the work of each frame, up to the list of what is drawn.
#include <algorithm>
#include <cstdio>
#include <ctime>

#include "city/economy/entities/entity_controller.h"
#include "city/map/map.h"
#include "city/map/units/units_manager.h"
#include "core/collections/sequences.h"
#include "journeys/kit/board.h"
#include "journeys/kit/city.h"
#include "journeys/kit/screen.h"
#include "journeys/player.h"
#include "platform/draw/window.h"
#include "platform/files/files.h"
#include "platform/text/texts.h"
#include "savedata/board/merge_board_local.h"

using namespace platform;
using namespace Journeys;

namespace {

// Counts the processor time of this thread alone, so sleeping and the work of other threads don't
// enter the result. 2 s and 500,000,000 ns give 2500.
double MillisecondsOfWork() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

double MegabytesInUse() {
  const std::string status = ReadFile("/proc/self/status");
  // The line gives the resident memory in kB after a name of six characters: 204800 kB gives 200.
  // atof passes over the blanks and stops at the unit.
  return std::atof(status.c_str() + status.find("VmRSS:") + 6) / 1024;
}

// Notes the work of every frame while it lives.
class FrameWatch final : public Counted {
 public:
  // Adds its handlers with each call, so a watch is started once; a second start would note each
  // frame twice.
  void Start() {
    times.clear();
    During(Phase::Begin).Add(this, [this] { began = MillisecondsOfWork(); });
    During(Phase::EndOfFrame).Add(this, [this] { times.push_back(MillisecondsOfWork() - began); });
  }
  void Tell(const std::string& what) {
    // Sorting puts the worst frame last and the median in the middle; of an even number the upper
    // middle one is told. At least one frame must have been noted.
    std::ranges::sort(times);
    std::printf("%-52s %6.2f ms in the middle, %6.2f ms at worst, of %zu frames\n", what.c_str(),
                times[times.size() / 2], times.back(), times.size());
    std::fflush(stdout);
  }

 private:
  std::vector<double> times;
  double began = 0;
};

struct Watched : Player {
  Watched() {  // from now on each frame fills the list
    During(Phase::Draw).Add(Process(), [] { Window::DrawNow(); });
  }

  template <class Deeds>
  void Measures(const std::string& what, Deeds deeds) {
    const auto watch = New<FrameWatch>();
    watch->Start();
    deeds();
    watch->Tell(what);
  }
};

// Rows of houses, shops and parks, each on a street.
void BuildTown(const JsonObject& profile, int columns, int rows) {
  constexpr int cottage = 11, kiosk = 31, playground = 61, pavement = 1001, houses = 200;
  profile.Set("entities", JsonArray());
  for (const char* states : {"readyBuildings", "notReadyBuildings", "productions"})
    profile.Set(states, JsonObject());
  // Fetched after the old entities were replaced, so that what put adds lands in the profile's new
  // array.
  const JsonArray entities = profile["entities"].AsArray();
  const auto put = [&](int entityId, int x, int y) {
    // The ids count from 1 and stay unique, since nothing is taken out in between.
    const int sceneId = int(entities.Size()) + 1;
    entities.Add(JsonObject{{"entityId", entityId},
                            {"sceneId", sceneId},
                            {"x", x},
                            {"y", y},
                            {"dir", "se"},
                            {"location", "def"},
                            {"stored", false}});
    if (entityId != pavement)
      profile["readyBuildings"].AsObject().Set(std::to_string(sceneId), JsonObject{{"sceneId", sceneId}});
  };
  // Centres the town on 134, 112, the point MeasureTown looks at. With 30 columns and 20 rows, x
  // runs from 104 to 163 and y from 82 to 140.
  const int left = 134 - columns, below = 112 - rows * 3 / 2;
  for (int row = 0, built = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column, ++built) {
      // Spreads exactly 200 cottages evenly over a town of 200 or more plots, however large it is.
      // With 600 plots the quotient rises after plots 2, 5, 8 and so on, which is each third; with
      // 2400 it's each twelfth. The other plots are kiosks where the number is odd and playgrounds
      // where it's even.
      const int kind = built * houses / (columns * rows) != (built + 1) * houses / (columns * rows) ? cottage
                       : built % 2                                                                  ? kiosk
                                   : playground;
      put(kind, left + column * 2, below + row * 3);
      // Plots are two tiles apart, so the two pieces of pavement for each join into one unbroken
      // street along the row.
      for (const int x : {0, 1}) put(pavement, left + column * 2 + x, below + row * 3 + 1);
    }
  }
}

void MeasureTown(Watched& player, const std::string& name, void (*town)(const JsonObject&)) {
  player.Begins({.level = 30, .city = town});
  // The waits and the move of the view come before the watch starts, so the opening of the game
  // isn't measured.
  player.Waits(5);
  LookAt({134, 112});
  player.Waits(2);
  const auto& map = Ostrel::TheMap();
  const std::string what =
      Format("{}: {} entities, {} units", name, Ostrel::OwnCity().EntitiesOnCurLoc().size(),
             map.GetUnitsManager()->Units().size());
  player.Measures(what, [&] { player.Waits(10); });
}

TEST_CASE_FIXTURE(Watched, "a large city") {
  MeasureTown(*this, "city", [](const JsonObject& profile) { BuildTown(profile, 30, 20); });
}
TEST_CASE_FIXTURE(Watched, "a city four times as wide") {
  MeasureTown(*this, "four times as wide", [](const JsonObject& profile) { BuildTown(profile, 60, 40); });
}

// Without a town the profile keeps the city that Begins gives it. The two cases below differ in
// the city alone, so the gap between them is what a large city costs the board.
void MeasureBoard(Watched& player, const std::string& name, void (*town)(const JsonObject&) = nullptr) {
  using enum Vestra::ItemType;
  player.Begins(
      {.level = 12, .ordersUpTo = 1200, .energy = 100, .city = town, .save = [](Vestra::UserData& save) {
         LayOut(save, {huayuan_gongjuxiang_04});
       }});
  GoesToBoard(player);
  const Target toolbox = At(CellOf(huayuan_gongjuxiang_04));
  player.Measures(name + ", while the toolbox is tapped", [&] {
    for (int taps = 0; taps < 60; ++taps) player.Taps(toolbox);
  });
}

TEST_CASE_FIXTURE(Watched, "a full board") { MeasureBoard(*this, "board"); }
TEST_CASE_FIXTURE(Watched, "a full board beside a large city") {
  MeasureBoard(*this, "board of a large city", [](const JsonObject& profile) { BuildTown(profile, 30, 20); });
}

// Whatever the city's own buttons open, for the first time.
TEST_CASE_FIXTURE(Watched, "windows") {
  Begins({.level = 12, .ordersUpTo = 1200});
  Waits(3);
  const std::vector<std::string> buttons = ReachableButtons();
  const auto isInCity = [&] { return Vestra::Contains(ReachableButtons(), buttons.front()); };
  for (const std::string& button : buttons) {
    // The list was made at the start; a window still open or a change in the city may have taken
    // the button out of reach since.
    if (!Vestra::Contains(ReachableButtons(), button)) continue;
    Measures(button, [&] {
      Taps(Named(button));
      Waits(1.5f);
    });
    // Presses Back until the first button of the list can be reached again, which counts as being
    // in the city. The limit of five tries keeps a window that ignores Back from holding up the
    // run for good.
    for (int tries = 0; tries < 5 && !isInCity(); ++tries) {
      PressesBack();
      Waits(1);
    }
  }
}

// He collects, merges and looks into windows; in between he only watches.
TEST_CASE_FIXTURE(Watched, "memory") {
  Begins({.level = 12, .ordersUpTo = 1200});
  GoesToBoard(*this);
  PressesBack();
  std::printf("both games in memory: %.0f MB\n", MegabytesInUse());
  constexpr int rounds = 120;
  constexpr float secondsBetween = 25, frame = 0.1f;
  for (int round = 0; round < rounds; ++round) {
    for (const char* button : {"ShopButton", "QuestButton", "ButtonBoardMain"}) {
      Taps(Named(button));
      Waits(1);
      PressesBack();
      Waits(1);
    }
    for (float waited = 0; waited < secondsBetween; waited += frame) Hurries(frame);
    // A round takes 3 times 2 s in the windows and 25 s of watching, 31 s in all, so two rounds
    // are about a minute: round 20 is told as 10 minutes.
    if (round % 20 == 0) std::printf("after %d minutes: %.0f MB\n", round / 2, MegabytesInUse());
  }
  std::printf("after an hour of play: %.0f MB\n", MegabytesInUse());
}

}  // namespace
