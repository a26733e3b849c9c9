/*
 * Keeps the lobby's ticks and flowers in step with the flower board's controllers, and shows a
 * passing effect. Two components wait in Follow until their controller's Instance exists and then
 * subscribe, so that each later change ends in Show. The effect is driven from outside, through
 * Play or ShowAppearEffect.
 */
#include "lobby/map/changeables/flower_garden_objects.h"

#include "core/resources/atlas_config.h"
#include "merge/board/flower_garden/flower_garden_inventory_controller.h"
#include "merge/board/flower_garden/garden_quests.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ChangeableFlowerBoardCheckObj) {
  BASE(Component);
  FIELDS(Go_Checkers);
}
DESCRIBE(ChangeableFlowerInventoryObj) {
  BASE(Component);
  FIELDS(groupIndex, index, mainRenderers);
}
DESCRIBE(ChangeableShowAppearEffect) {
  BASE(Component);
  FIELDS(appearFXData);
}

Task<> ChangeableFlowerBoardCheckObj::Follow() {
  co_await Until([] { return bool(FlowerBoardQuestController::Instance); });
  const FlowerBoardQuestController& orders = *FlowerBoardQuestController::Instance;
  Show(orders.GetAvailableQuestCount());
  orders.ObservableAvailableQuestCount().Subscribe(this, &ChangeableFlowerBoardCheckObj::Show);
}

// Tick i is on while i < count: with a count of 2 and four ticks, the first two are on and the
// others off. An empty reference still uses up one of the count.
void ChangeableFlowerBoardCheckObj::Show(int count) const {
  for (const Ref<SceneObject>& tick : Go_Checkers) {
    if (tick) tick->SetActive(count > 0);
    --count;
  }
}

Task<> ChangeableFlowerInventoryObj::Follow() {
  using Store = FlowerGardenInventoryController;
  Show({}, 0);
  co_await Until([] { return bool(Store::Instance); });
  // Group 4 with index 3 gives 3 + 4 + 8 + 6 = 21, the fourth place in the last row of six.
  Store::Instance->ObservableSlot(SlotIndex(groupIndex, index))
      .Subscribe(this, [this](const std::optional<Store::Stack>& stack) {
        if (!stack) return Show({}, 0);
        Show(AtlasConfig::Instance->GetLobbyObject(NameOf(stack->first)), stack->second);
      });
}

void ChangeableFlowerInventoryObj::Show(const Ptr<Sprite>& flower, int count) const {
  for (const Ref<SpriteRenderer>& place : mainRenderers) place->SetSprite(count-- > 0 ? flower : nullptr);
}

Task<> ChangeableShowAppearEffect::ShowAppearEffect(bool on) {
  // Set before the check for data, so IsEffectOn follows the last call even where there is nothing
  // to show.
  _on = on;
  if (!appearFXData) co_return;
  if (!on) {
    appearFXData->End();
    co_return;
  }
  appearFXData->Begin();
  co_await Seconds(appearFXData->appearTime);
}

Task<> ChangeableShowAppearEffect::Play() {
  // A second Play during the first one's appearTime returns at once instead of starting the effect
  // over.
  if (IsEffectOn()) co_return;
  co_await ShowAppearEffect(true);
  co_await ShowAppearEffect(false);
}

}  // namespace Vestra
