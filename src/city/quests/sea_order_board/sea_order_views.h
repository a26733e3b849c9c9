#pragma once

#include "city/quests/sea_order_board/sea_order_board_controller.h"
#include "city/windows/base_window.h"
#include "platform/scenes/template.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class BaseTimer;
class BuyWithCashButton;
class ResourceElement;
class WaitingSpinner;

// So many views of a layout, switched on: its own, and then copies of the first. Further ones are switched
// off.
template <class View>
std::vector<platform::Ref<View>> ViewsIn(platform::SceneObject& layout, std::size_t count) {
  auto views = layout.FindAllBelow<View>(platform::Inactive::Include);
  while (views.size() < count) views.push_back(platform::Instantiate(*views.at(0), &layout));
  for (std::size_t i = 0; i < views.size(); ++i) views[i]->Object().SetActive(i < count);
  views.resize(count);
  return views;
}

// One slot of the board: an order, the wait for the next one, or the level that opens it.
class SeaOrderItem final : public platform::Component {
 public:
  static void Describe(platform::Description<SeaOrderItem>);

  void SetData(SeaOrderBoardController& controller, PromotionQuestSlot& shown);
  void SetData(const SlotsCountPerLevel& level);
  void Animate();

 private:
  void OnWake() override;
  void StopFollowing();
  void ShowOnly(const platform::SceneObject& state);
  void UpdateView();
  void ShowOrder(RandomPromotionQuest& order);
  void ShowButtons();

  void Use();
  void Drop();
  void SpeedUp();

  platform::Ref<platform::SceneObject> activeState, cooldownState, lockedState, exercisesLayout, awardsLayout;
  platform::Ref<platform::Text> lockLevel, speedUpCost;
  platform::Ref<platform::Button> useButton, dropButton, speedUpButton;
  platform::Ref<BuyWithCashButton> buyButton;
  std::vector<platform::Ref<platform::SceneObject>> lockedItems;  // stand where an order asks for nothing
  platform::Ref<BaseTimer> timer;
  platform::Ref<WaitingSpinner> getQuestLoader;

  platform::Ref<PromotionQuestSlot> slot;
  platform::Ref<SeaOrderBoardController> board;
  platform::Ptr<platform::Tie> following_, goods_;
};

struct SeaOrderSkipData : DefaultWindowInitializer {
  SeaOrderSkipData(PromotionQuestSlot& slot, ICooldownDataProvider& cooldowns);

  platform::Ptr<PromotionQuestSlot> Slot;
  platform::Ptr<ICooldownDataProvider> CooldownDataProvider;
};

// Asks whether an order is really to go, and says how long the next one will take then.
class SeaOrderSkipWindow final : public BaseWindow, public IWindowFromData<SeaOrderSkipData> {
 public:
  static void Describe(platform::Description<SeaOrderSkipWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/SeaOrderBoard/SeaOrderSkipWindow";
  using Data = SeaOrderSkipData;

  using BaseWindow::Init;
  void Init(const Data& data) override;

 private:
  platform::Ref<BaseTimer> timer;
  platform::Ref<platform::Button> skipQuest;
};

// A slot at one glance: waiting, being filled, or ready.
class SeaOrderMapMark final : public platform::Component {
 public:
  static void Describe(platform::Description<SeaOrderMapMark>);
  static constexpr std::string_view MapMarkerJumpTrigger = "click";

  const platform::Ref<PromotionQuestSlot>& Slot() const { return slot; }
  void SetData(PromotionQuestSlot& shown, RandomQuestManager& manager);
  void SetSelected(bool isSelected, bool jump);
  platform::Task<> Jump();

 private:
  using Parts = std::vector<platform::Ref<platform::SceneObject>>;
  void UpdateView();

  Parts showOnTimer, showOnActive, showOnComplete, showOnSelected;
  platform::Ref<platform::Image> icon;
  platform::Ref<platform::SceneObject> clock, progressIndicator;

  platform::Ref<PromotionQuestSlot> slot;
  platform::Ref<RandomQuestManager> orderManager;
  bool selected = false;
  platform::Ptr<platform::Tie> following_;
};

}  // namespace Ostrel
