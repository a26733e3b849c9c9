/*
 * Waits for five separate moments in the flower garden and reacts to each with a popup, a hand or
 * a dialogue. Every step sets one watch in Register and calls Finish when its moment has come; the
 * hand put up by the second step is taken away by the third.
 */
#include "merge/guide/flower_guide_steps.h"

#include "merge/board/board_messages.h"
#include "merge/board/flower_garden/flower_garden_inventory_controller.h"
#include "merge/board/merge_board_controller.h"
#include "platform/stream/broker.h"
#include "savedata/tables/items/data_item.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

void TutorialStepFlowerGardenFirstMissionGame::Register() {
  const auto isThere = [](ScreenState screen, MergeBoardIdent board) {
    return screen == ScreenState::MissionGame && board == MergeBoardIdent::FlowerGarden;
  };
  // Screen and board may change in either order; the popup comes only when both fit at once.
  Watch(CombineLatest(isThere, Screens(), MergeBoardController::Instance->BoardIdent().Values())
            .Filter(std::identity()),
        [this] {
          const auto view = UIViewController::ShowView("Tutorial_FlowerGarden");
          // Without a view there is no hiding to wait for, so the step finishes at once and does
          // not hang.
          view ? Watch(ValuesOf(view->OnHideStart, *view), [this] { Finish(); }) : Finish();
        });
}

void GuideStepFlowerGardenFactoryFirstQuestReady::Register() {
  Watch(Receive<FlowerFactoryQuestReady>(), [this](const FlowerFactoryQuestReady& ready) {
    Finish();
    GuideHandClick::Spawn(*ready.QuestOwner);
  });
}

void GuideStepFlowerGardenFactoryFirstWork::Register() {
  Watch(Receive<FlowerFactoryStartWork>(), [this] {
    Finish();
    GuideHandClick::Despawn();
  });
}

void GuideStepFlowerGardenSpawnMaxFlower::Register() {
  Watch(Receive<ItemSpawn>(), [this](const ItemSpawn& spawn) {
    // Both tests must pass: a flower below its highest level leaves the step waiting.
    if (!DataItem::IsFlowerGardenItem(spawn.itemType) || !DataItem::IsMaxLevel(spawn.itemType)) return;
    Finish();
    GuideDialog::Say(std::vector<std::string>{"Tutorial_flower_dialogue2", "Tutorial_flower_dialogue3"});
  });
}

void GuideStepFlowerGardenFactoryFirstInventory::Register() {
  Watch(inventory_->ObservableChanged(), [this] {
    // A change made on another screen does not use up the step, so the dialogue comes with the
    // next change on the board's screen.
    if (ScreenController::Instance->ScreenState().Get() != ScreenState::MissionGame) return;
    Finish();
    GuideDialog::Say(std::vector<std::string>{"Tutorial_flower_dialogue4"});
  });
}

}  // namespace Vestra
