#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "platform/content/terms.h"

using namespace platform;

namespace Journeys {
namespace {

struct Reader : Player {
  void Closes() {
    Taps(Named("Close"));
    WaitsUntil("the window has gone", [] { return !Ostrel::TheWindows().CurrentWindow(); });
  }
};

TEST_CASE_FIXTURE(Reader, "languages: chosen in the city's settings, and then both games speak it") {
  Begins({.level = 6, .ordersUpTo = 1060, .language = "English"});
  Taps(Named("LeftPanel/Setting"));
  Taps(Named("SettingsTab"));
  Taps("Language");
  Looks("languages");
  Taps("Deutsch");
  Sees("Zurück");
  Closes();
  CHECK(Reads(Named("Guild/Guide")) == "Neu!");
  Restarts();
  Sees("Bauen");
  GoesToBoard(*this);
  CHECK(Terms::Language() == "German");
}

TEST_CASE_FIXTURE(Reader, "languages: on a German device the game begins in German") {
  Begins({.level = 3, .ordersUpTo = 1040, .language = "German"});
  CHECK(Terms::Language() == "German");
  Taps(Named("ShopButton"));
  Sees("Häuser");
  Closes();
  Taps(Named("QuestButton"));
  Waits(1);
  Closes();
  Taps(Named("TopPanel/Cash"));
  Sees("Handvoll Diamanten");
  Closes();
  GoesToBoard(*this);
  Taps(At({0, 0}));
  Waits(1);
  Looks("board");
}

}  // namespace
}  // namespace Journeys
