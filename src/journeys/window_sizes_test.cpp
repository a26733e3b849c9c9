#include "city/hud/ui_controller.h"
#include "city/windows/base_window.h"
#include "journeys/kit/screen.h"
#include "journeys/player.h"
#include "merge/economy/reward_controller.h"
#include "platform/scenes/template.h"
#include "platform/text/terminal.h"
#include "platform/text/texts.h"
#include "platform/ui/input/selectable.h"
#include "platform/ui/layout/layout.h"
#include "platform/ui/ui_view.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Journeys {
namespace {

using namespace platform;

struct Shape {
  int width, height;
};
constexpr Shape shapes[] = {{1920, 1017}, {1366, 700}, {2560, 1080}, {540, 960}, {400, 900}};

// They move or hide some of their buttons before they are seen.
constexpr std::string_view filledFirst[] = {"View - BuyEnergyBooster", "View - ExpandBoard",
                                            "View - SummerCalendar"};

struct Visitor : Player {
  void LooksInto(const char* button, const Shape& shape) {
    Taps(Named(button));
    Waits(1.5f);
    Looks(Format("{}x{}_{}", shape.width, shape.height,
                 std::string_view(button).substr(std::string_view(button).rfind('/') + 1)));
    PressesBack();
    Waits(1);
  }

  // Before the game fills it, which most windows can't do without what has led to them. Its buttons have
  // their places by then.
  void LaysOut(const Template& window, SceneObject& around, const Shape& shape) {
    SceneObject& shown = Instantiate(window, &around);
    shown.SetActive(true);
    RebuildLayout();
    const auto outside = ControlsOutside(shown);
    CHECK_MESSAGE(outside.empty(), shape.width, " x ", shape.height, ": outside lie ", Joined(outside, ", "));
    shown.DestroyNow();
    TakeErrors();  // of what it lacks
  }
};

TEST_CASE_FIXTURE(Visitor, "window sizes: every button of the town and of the board can be reached") {
  Begins({.level = 12, .ordersUpTo = 1180});
  for (const Shape& shape : shapes) {
    Resizes(shape.width, shape.height);
    Waits(1);
    Looks(Format("{}x{}_city", shape.width, shape.height));
    for (const char* button :
         {"TopPanel/Cash", "TopLeftPanel/ShopButton", "WarehouseButton", "QuestButton", "MapWindowButton",
          "LeftPanel/Setting", "LeftPanel/Friend", "Profile/Avatar"}) {
      LooksInto(button, shape);
    }
    Taps(Named("ButtonBoardMain"));
    Waits(2);
    Looks(Format("{}x{}_board", shape.width, shape.height));
    for (const char* button : {"Buttons/QuestButton", "MergeShopButton", "InventoryButton", "BookButton"}) {
      LooksInto(button, shape);
    }
    Taps(Named("MoveToLobbyHUDButton"));
    Waits(2);
  }
}

TEST_CASE_FIXTURE(Visitor, "window sizes: a wide board shows more orders, and the wheel brings the others") {
  Begins({.level = 12, .ordersUpTo = 1180});
  Taps(Named("ButtonBoardMain"));
  Waits(2);
  const auto isWhole = [](const Ref<SceneObject>& card) {
    const auto seen = VisibleAreaOf(*card);
    return seen && seen->width > AreaOf(*card).width - 1;
  };
  const auto cards = ShownWithName("Row/Card(Clone)");
  REQUIRE(cards.size() == 4);
  CHECK(isWhole(cards.front()));
  CHECK_FALSE(isWhole(cards.back()));
  TurnsWheel(*cards.front(), -3);
  Waits(1);
  CHECK(isWhole(cards.back()));
  CHECK_FALSE(isWhole(cards.front()));
  Resizes(1248, 936);
  Waits(1);
  CHECK(std::ranges::all_of(cards, isWhole));
  const Rect place = AreaOf(*cards.front());
  Vestra::RewardController::Instance->GetReward(Vestra::ItemType::bolirongqi_02);
  const Named parcel{"Stack/StackButton"};
  Sees(parcel);
  Waits(1);
  CHECK(AreaOf(*cards.front()) == place);
  CHECK(AreaOf(*ShownWithName(parcel.path).front()).Right() < place.x);
}

TEST_CASE_FIXTURE(Visitor, "window sizes: the curtain hides all of the board until the town is there") {
  Begins({.level = 12, .ordersUpTo = 1180});
  for (const Shape& shape : shapes) {
    Resizes(shape.width, shape.height);
    Taps(Named("ButtonBoardMain"));
    Waits(2);
    Sees(Named("MergeShopButton"));
    TapsAtOnce(Named("MoveToLobbyHUDButton"));
    WaitsUntil("the town is there", [] {
      return Vestra::ScreenController::Instance->ScreenState().Get() == Vestra::ScreenState::Lobby;
    });
    const Rect disc = AreaOf(*ShownWithName("Transition/Square/Disc").front());
    CHECK(disc.width > Vector2(shape.width, shape.height).Length());
    CHECK_FALSE(CanSee(Named("MergeShopButton")));
    Waits(2);
  }
}

TEST_CASE_FIXTURE(Visitor, "window sizes: no window of the game has a control outside") {
  Begins();
  std::vector<std::pair<Ptr<Template>, Ref<SceneObject>>> windows;
  for (const std::string& file : ContentNames("templates/")) {
    constexpr std::size_t folder = std::string_view("templates/").size(),
                          ending = std::string_view(".json").size();
    const auto window = Template::Load(std::string_view(file).substr(folder, file.size() - folder - ending));
    if (!window || std::ranges::count(filledFirst, window->Root().Name())) continue;
    if (window->Root().Find<Ostrel::BaseWindow>()) {
      windows.emplace_back(window, Ostrel::UIController::Instance->UI());
    } else if (window->Root().Find<UIView>()) {
      windows.emplace_back(window, Vestra::UIViewController::Instance->UI());
    }
  }
  CHECK(windows.size() > 250);
  PrintLog(LogShare::None);
  const Finally printAgain([] { PrintLog(LogShare::Warnings); });
  for (const Shape& shape : shapes) {
    Resizes(shape.width, shape.height);
    for (const auto& [window, around] : windows) LaysOut(*window, *around, shape);
  }
}

}  // namespace
}  // namespace Journeys
