#pragma once

#include "city/promotions/promotion.h"
#include "platform/scenes/component.h"

namespace Ostrel {

class PromotionButton;
class PromotionsUIController;

// Keeps a button for each running promotion among its children, the newest on top. The two drawers at the
// foot of the HUD, for events and for sales, stay hidden; it keeps them as wide as their buttons would need.
class PromotionColumn final : public platform::Component {
 public:
  static void Describe(platform::Description<PromotionColumn>);
  void Init();

 private:
  void OnPromotionStatusChanged(Promotion& promotion);
  void AddButton(Promotion& promotion);
  void OnUpdatePromotionButton();
  void OnPromotionUIclick();

  platform::Ref<PromotionsUIController> PromotionOperation, PromotionSpecial;
  std::map<const Promotion*, platform::Ref<PromotionButton>> buttons_;
};

// The button of the first running promotion that has a place to travel to. It hides while there is none.
class ExpeditionPromotionSlot final : public platform::Component {
 public:
  static void Describe(platform::Description<ExpeditionPromotionSlot>);
  void Init();
  platform::Property<bool> IsTaken;

 private:
  void Update();
  platform::Ref<PromotionButton> button_;
};

// The way to the bank's starter packs, while there are any.
class NewbieOfferButton final : public platform::Component {
 public:
  static void Describe(platform::Description<NewbieOfferButton>);
  void InitActions();

 private:
  void Update();
  platform::Ref<platform::SceneObject> Badget;  // they have not been looked at today
  platform::Ptr<platform::Tie> shownSubscription_;
};

}  // namespace Ostrel
