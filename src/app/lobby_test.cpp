#include "app/start_controller.h"
#include "app/testing.h"
#include "city/config/languages/localization.h"
#include "merge/board/flower_garden/flower_garden_inventory_controller.h"
#include "merge/board/item_collection_controller.h"
#include "platform/content/terms.h"
#include "platform/ui/input/button.h"
#include "ui/popups/ui_view_controller.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(StartedGame, "lobby: the managers that the tables ask are there") {
  Start();
  REQUIRE(Arrives());
  CHECK(FlowerGardenInventoryController::Instance);
  CHECK(ItemCollectionController::Instance);
}

TEST_CASE_FIXTURE(StartedGame, "lobby: both games come back in the language that the player has chosen") {
  const auto click = [this](const Ref<SceneObject>& object) {
    object->Find<Button>()->Click();
    Run(0.5f);
  };
  const auto in = [](std::string_view view, std::string_view path) {
    return UIView::FindVisible(view)->Object().FindChild(path);
  };
  Start();
  REQUIRE(Arrives());
  for (const auto& [entry, language] : {std::pair("Language3", "Arabic"), {"Language1", "English"}}) {
    Run(0.5f);
    UIViewController::ShowView("Settings");  // its button comes with the shop
    Run(0.5f);
    click(in("Settings", "Panel/Content/More/Language"));
    click(in("Language", Format("Panel/Content/List/{}/Choose", entry)));
    in("Request", "Panel/Yes")->Find<Button>()->Click();
    RunUntil([] { return !StartController::Instance->IsUnloading(); });
    REQUIRE(Arrives());
    CHECK(Terms::Language() == language);
    CHECK(NameOf<Ostrel::Language>(Ostrel::Localization::CurrentLanguage()) == language);
  }
}
