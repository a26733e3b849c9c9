/*
 * Declares the panel for a building's production queue and the item that it repeats for each slot.
 * The panel decides what a slot shows and what a click does, while the item only draws and reports
 * clicks. An item needs Init before its first Fill, and each later change is another Fill of the
 * same object.
 */
#pragma once

#include "city/config/resource.h"
#include "platform/scenes/component.h"
#include "platform/scenes/template.h"
#include "platform/stream/event.h"

namespace platform {
class Button;
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class BaseWindow;
class ProductionQueueEntity;
class ProductionSlotState;
class TimerBehaviour;

// One place in the queue of a workshop: for sale, empty, waiting, running or finished.
class ProductionSlotItem final : public platform::Component {
 public:
  static void Describe(platform::Description<ProductionSlotItem>);
  // Meant to be called once per item, as each call adds another click handler.
  void Init(ProductionQueueEntity& building);
  void Fill(platform::Ptr<ProductionSlotState> slotState);  // may be empty
  void Fill(const Resources& price);

  // Hands over the item itself, so the listener can read its state and position.
  platform::Event<ProductionSlotItem&> OnClick;
  const platform::Ptr<ProductionSlotState>& SlotState() const { return slotState_; }

 private:
  static constexpr float IN_QUEUE_SIZE = 140, IN_PROGRESS_SIZE = 180;

  void ShowFace(bool isBegun);
  void ShowProduct(platform::Image& icon) const;
  void FollowProgress();

  platform::Ref<platform::Button> button;
  platform::Ref<platform::Image> progressImage, inQueueIconImage, inProgressIconImage, completeIconImage;
  platform::Ref<TimerBehaviour> progressTimer;
  platform::Ref<platform::Text> slotPriceTextField, skipPriceTextField;
  platform::Ref<platform::SceneObject> progressStatesContainer, inProgressContainer, completeContainer;
  platform::Ref<platform::SceneObject> emptyStatesContainer, inQueueContainer, slotPriceContainer,
      loaderContainer;

  platform::Ref<ProductionQueueEntity> entity;
  platform::Ptr<ProductionSlotState> slotState_;
  // Subscription to the time left, kept so that the next Fill with a state can cut it.
  platform::Ptr<platform::Tie> ticks_;
};

// The queue of a workshop in its window, up to the first slot that can be bought.
class ProductionQueuePanel final : public platform::Component {
 public:
  static void Describe(platform::Description<ProductionQueuePanel>);
  void Init(ProductionQueueEntity& building, BaseWindow& owner);

 private:
  void UpdateSlots();
  ProductionSlotItem& ItemAt(int index);
  void OnSlotClick(ProductionSlotItem& item, int index);
  void BuySlot(int index);
  void SpeedUp(const ProductionSlotState& slot);

  platform::Ref<platform::SceneObject> slotsLayout;
  platform::Ref<platform::Text> occupied;
  platform::Ptr<platform::Template> slotItemPrefab;

  // Awards from a finished slot are given through this window.
  platform::Ref<BaseWindow> window;
  platform::Ref<ProductionQueueEntity> entity;
  // The position equals the slot index. The list grows on demand and never shrinks.
  std::vector<platform::Ref<ProductionSlotItem>> slotItems;
};

}  // namespace Ostrel
