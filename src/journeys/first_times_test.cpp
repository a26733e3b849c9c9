#include "city/config/resource_type.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "journeys/kit/novice.h"
#include "journeys/kit/reach.h"
#include "merge/guide/guide_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/player/guide_local.h"
#include "ui/popups/ui_view_controller.h"

// Every feature with a button or a lesson of its own, opened as players open it: he builds its building,
// reaches its level or hands in its order, follows the lesson to its end, and uses the button. All that in
// one session: what comes only with the next start is missing here.
namespace Journeys {
namespace {

using namespace platform;
using Ostrel::InTimeTutorialController;
using Vestra::TutorialStep;

constexpr auto& allLessons = InTimeTutorialController::Tutorials;

struct FirstTime {
  int opener;  // a building, a level or an order
  std::string_view button = {}, lesson = {};
};

void IsRich(const JsonObject& city) {
  city["player"].AsObject().Set("material", 90000);
  for (const char* good : {"4", "6", "8", "10"}) city["inventory"].AsObject().Set(good, 10);
}

struct Beginner : Novice {
  void Uses(const FirstTime& feature) {
    CAPTURE(feature.opener);
    if (!feature.button.empty()) Opens(feature.button);
    if (!feature.lesson.empty()) CHECK(InTimeTutorialController::IsCompleted(feature.lesson));
  }
  void Opens(std::string_view button) {
    Taps(Named(std::string(button)));
    WaitsUntil(Format("{} opens something", button), [] {
      return Ostrel::TheWindows().IsAnyWindowOpen() || !Vestra::UIViewController::Instance->IsEmpty();
    });
    Waits(1);
    Looks(button);
    Settles();
  }
};

TEST_CASE_FIXTURE(Beginner, "first times: what he builds brings its button and its lesson") {
  Begins({.level = 10,
          .ordersUpTo = 1200,
          .coins = 90000,
          .diamonds = 500,
          .city =
              [](const JsonObject& city) {
                LayOutTown(city);
                IsRich(city);
              },
          .unseenTutorials = {std::begin(allLessons), std::end(allLessons)}});
  Settles();
  for (const FirstTime& building :
       {FirstTime{45, {}, InTimeTutorialController::KEY_PRODUCTION_TUTOR},
        FirstTime{58, "ShipButton", InTimeTutorialController::FIRST_SEA_ORDER_BOARD},
        FirstTime{46, "Places/Boat"}}) {
    Builds(building.opener);
    Uses(building);
  }
}

TEST_CASE_FIXTURE(Beginner, "first times: what a level opens can be used at once") {
  Begins({.level = 3,
          .ordersUpTo = 1200,
          .coins = 90000,
          .city =
              [](const JsonObject& city) {
                LayOutTown(city, 5);
                city["player"].AsObject().Set("experienceOnLevel", 60);
                IsRich(city);
              },
          .unseenTutorials = {std::begin(allLessons), std::end(allLessons)}});
  Settles();
  for (const FirstTime& level : {FirstTime{4, "StickerBook", InTimeTutorialController::STICKERBOOK_UNLOCK},
                                 FirstTime{5, "BingoButton", InTimeTutorialController::KEY_BINGO_SHOW_TUTOR},
                                 FirstTime{6, "Social/Guild"}}) {
    ReachesLevel(level.opener);
    Uses(level);
  }
}

TEST_CASE_FIXTURE(Beginner, "first times: what an order opens on the board can be used at once") {
  Begins(
      {.level = 6, .ordersUpTo = 1030, .coins = 90000, .diamonds = 500, .save = [](Vestra::UserData& save) {
         using enum TutorialStep;
         for (const TutorialStep step : {ShopPurchase, OpenChest, UnlockShopInven, UnlockBook})
           save.Tutorial->GetStep(step).Set(false);
       }});
  GoesToBoard(*this);
  Settles();
  for (const auto& [order, button, step] :
       {std::tuple(1040, "Shop", TutorialStep::ShopPurchase),
        std::tuple(1130, "InventoryButton", TutorialStep::UnlockShopInven),
        std::tuple(1160, "Item/Info", TutorialStep::UnlockBook)}) {
    HandsIn(order);
    CHECK(Vestra::GuideController::Instance->IsFinish(step));
    Uses({order, button});
  }
}

}  // namespace
}  // namespace Journeys
