/*
 * Declares the order board window, the item it makes for each slot and the tutorial step that
 * points at one of them. The window is opened with OrderboardData, which carries the chain, and
 * builds its items and counters in Init(data). An item tells of a press on its use button through
 * OnUse, which the tutorial step listens to.
 */
#pragma once

#include "city/quests/slots/random_quest_manager.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/base_window.h"

namespace platform {
class Image;
class Template;
}  // namespace platform

namespace Ostrel {

class BaseTimer;
class CraftChainPromotion;
class WaitingSpinner;

// One slot of a craft chain's order board.
class OrderItem final : public platform::Component {
 public:
  static void Describe(platform::Description<OrderItem>);

  void Init(CraftChainPromotion& chain, PromotionQuestSlot& shown);
  // Reads slot, so Init must have run. A slot without a quest gives an empty list.
  Resources Awards() const { return slot->Quest ? slot->Quest->Award : Resources(); }
  platform::Button& UseButton() const { return *useButton; }
  // Raised on each press of the use button, before the order is checked or paid.
  platform::Event<> OnUse;

 private:
  void Refresh();
  void ShowOrder(const RandomPromotionQuest& order);
  void ShowWhetherReady();
  void Use();

  platform::Ptr<platform::Template> awardItemPrefab, craftIngridientAwardItemPrefab, exerciseItemPrefab;
  platform::Ref<platform::SceneObject> activeState, cooldownState, awardsLayout, exercisesLayout,
      characterPlaceholder;
  platform::Ref<platform::Button> dropButton, useButton, speedUpButton;
  platform::Ref<BaseTimer> timer;
  platform::Ref<platform::Text> speedUpCost;
  platform::Ref<WaitingSpinner> getQuestLoader;
  platform::Ref<platform::Image> backImage;  // may be missing
  // Unless the prefab gives another, this equals the plain colour, and a ready order looks like
  // one that is not.
  platform::Color backCompleteColor = platform::Color::White;
  // Null until Init, like promotion below.
  platform::Ptr<PromotionQuestSlot> slot;
  platform::Ptr<CraftChainPromotion> promotion;
};

struct OrderboardData : DefaultWindowInitializer {
  explicit OrderboardData(CraftChainPromotion& promotion);

  platform::Ptr<CraftChainPromotion> Promotion;
};

class OrderboardWindow final : public BaseWindow, public IWindowFromData<OrderboardData> {
 public:
  static void Describe(platform::Description<OrderboardWindow>);
  using Data = OrderboardData;

  // Points at the order that pays an item, until it is delivered.
  class TutorialStep final : public WindowedTutorialStep {
   public:
    TutorialStep(std::string_view windowPath, int itemId)
        : WindowedTutorialStep(windowPath), itemId(itemId) {}

   private:
    void OnStartWindowStep() override;

    const int itemId;
  };

  static std::string GetPrefabPath(std::string_view prefix);
  static void Open(CraftChainPromotion& promotion);  // its own window, before it has started

  using BaseWindow::Init;
  void Init(const Data& data) override;
  // slotId is an index into orderItems, so Init must have filled them; an id out of range throws.
  void GiveAwards(const Resources& awards, int slotId);  // from that order to the counters
  platform::Ref<OrderItem> GetOrderWithAward(int itemId) const;

 private:
  platform::Ptr<platform::Template> orderItemPrefab, counterPrefab;
  platform::Ref<platform::SceneObject> ordersLayout, countersLayout;
  std::vector<platform::Ref<OrderItem>> orderItems;  // by slot
};

}  // namespace Ostrel
