#include <doctest/doctest.h>

#include "journeys/player.h"

namespace Journeys {
namespace {

struct Visitor : Player {
  void LooksInto(const char* button, std::string_view size) {
    Taps(Named(button));
    Waits(1.5f);
    Looks(platform::Format("{}_{}", size,
                           std::string_view(button).substr(std::string_view(button).rfind('/') + 1)));
    PressesBack();
    Waits(1);
  }
};

// A control that stands over the edge is a blemish, and fails by itself.
TEST_CASE_FIXTURE(Visitor,
                  "window sizes: wide, high or narrow, all of it is used and every button can be reached") {
  struct Window {
    const char* name;
    int width, height;
  };
  Begins({.level = 12, .ordersUpTo = 1180});
  for (const Window& window : {Window{"wide", 1920, 1080}, {"narrow", 480, 1200}, {"square", 800, 720}}) {
    Resizes(window.width, window.height);
    Waits(1);
    Looks(platform::Format("{}_city", window.name));
    for (const char* button :
         {"TopPanel/Cash", "TopLeftPanel/ShopButton", "WarehouseButton", "QuestButton", "MapWindowButton",
          "LeftPanel/Setting", "LeftPanel/Friend", "Profile/Avatar"}) {
      LooksInto(button, window.name);
    }
    Taps(Named("ButtonBoardMain"));
    Waits(2);
    Looks(platform::Format("{}_board", window.name));
    for (const char* button : {"Buttons/QuestButton", "MergeShopButton", "InventoryButton", "BookButton"}) {
      LooksInto(button, window.name);
    }
    Taps(Named("MoveToLobbyHUDButton"));
    Waits(2);
  }
}

}  // namespace
}  // namespace Journeys
