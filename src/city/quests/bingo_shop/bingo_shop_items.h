#pragma once

#include "city/quests/bingo_shop/bingo_shop_promotion.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Button;
class Image;
class Template;
class Text;
}  // namespace platform

namespace Ostrel {
class BaseWindow;
class EntityCard;
class LocalizationComponent;
class WaitingSpinner;
}  // namespace Ostrel

// One card for each offer of the bingo shop.
namespace Ostrel::BingoShopItems {

class IBaseItem : public platform::Component {
 public:
  static void Describe(platform::Description<IBaseItem>);

  int Id() const { return offer->Id; }
  OfferType Type() const { return offer->Type; }
  void SetData(BingoShopPromotion& shop, const BingoShopOffer& shown, BaseWindow& owner);

 protected:
  virtual void Init() = 0;

  platform::Ptr<BingoShopPromotion> promotion;
  std::optional<BingoShopOffer> offer;
  platform::Ref<BaseWindow> window;
};

// One that can be bought. It hides while it is sold out, or not on sale yet.
class BaseItem : public IBaseItem {
 public:
  static void Describe(platform::Description<BaseItem>);

  platform::Event<> OnBuy;
  platform::Button& BuyButton() const { return *button; }
  void UpdateByCondition(OfferConditionType type);

 protected:
  virtual void Fill() = 0;
  virtual void Buy() = 0;
  void UpdateActiveState() { Object().SetActive(promotion->IsOnSale(*offer)); }
  void ShowPrice(Resources asked);
  void UpdateButton() const;

  platform::Ref<platform::Button> button, bgBbutton;  // the whole card buys as well
  platform::Ref<platform::SceneObject> priceLayout;
  Resources price;

 private:
  void Init() final;

  platform::Ptr<platform::Template> priceItemPrefab;
};

// A pack, for the shop's currencies or for real money.
class CurrencyItem final : public BaseItem {
 public:
  static void Describe(platform::Description<CurrencyItem>);

 private:
  void Fill() override;
  void Buy() override;
  static platform::Task<> BuyRoutine(platform::Ref<CurrencyItem> item);
  void FollowStore();
  void OnInitialized();
  void SetWaitingState(bool waiting);
  bool IsIAP() const;

  platform::Ref<platform::Text> priceField;
  platform::Ref<platform::SceneObject> loader, imageLayout;
  platform::Ref<LocalizationComponent> titleTextField;
  platform::Ptr<ActionData> actionData;
};

class ChestItem final : public BaseItem {
 public:
  static void Describe(platform::Description<ChestItem>);

 private:
  void Fill() override;
  void Buy() override;
  static platform::Task<> BuyRoutine(platform::Ref<ChestItem> item);
  void SetWaiting(bool waiting);
  void UpdatePrice();

  platform::Ptr<platform::Template> awardItemPrefab;
  platform::Ref<platform::SceneObject> awardsLayout, freeLable;
  platform::Ref<platform::Image> iconImage;
  platform::Ref<LocalizationComponent> titleTextField;  // may be empty
  platform::Ref<WaitingSpinner> waitingSpinner;
};

// It is paid for when it has been put down on the map.
class EntityItem final : public BaseItem {
 public:
  static void Describe(platform::Description<EntityItem>);

 private:
  void Fill() override;
  void Buy() override;
  void SetLimit();
  void SetBuyAward();
  platform::Ptr<Resource> GetBuyAward() const;  // may be empty
  bool IsAvailableInCurrentLocation() const;
  void ShowLocationHint();

  platform::Ref<EntityCard> entityCard;
  platform::Ref<LocalizationComponent> limitTextField;
  platform::Ref<platform::Button> hintButton, priceResourceTutorialButton;  // the second may be empty
  platform::Ref<platform::SceneObject> buyAwardLayout;
  platform::Ref<platform::Image> buyAwardIconImage;
  platform::Ref<platform::Text> buyAwardCountTextField;
  platform::Ptr<EntityData> entityData;
};

// Only shows what the blueprints from the chests are for.
class BlueprintItem final : public IBaseItem {
 public:
  static void Describe(platform::Description<BlueprintItem>);

 private:
  void Init() override;
  void OnUpdate() override;

  platform::Ref<EntityCard> entityCard;
  platform::Ref<platform::Button> helpButton;
  platform::Ref<platform::SceneObject> helpLayout;
};

}  // namespace Ostrel::BingoShopItems
