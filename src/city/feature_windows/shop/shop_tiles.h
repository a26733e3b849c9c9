#pragma once

#include "city/feature_windows/shop/shop_rules.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Button;
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class EntityYields;

// An offer of the shop: to be bought, or with the reason why it cannot be.
class EntityItem final : public platform::Component {
 public:
  static void Describe(platform::Description<EntityItem>);

  void Init(EntityData& entity);
  void EnableInactiveOverlay(bool enable);  // while a tutorial points at another one
  bool IsTouchable() const;                 // else it only says what is missing
  platform::Event<> OnClicked;              // on it, or on its buy button

  void Buy();
  void Unlock();
  void Show();
  void ShowStored();
  void ShowExpansion();
  void OnTravelClick();
  void ShowLocationHint();
  void OnBackgroundClick();

  platform::Ref<platform::Button> BuyButton;

 private:
  void OnWake() override;
  void OnDestroy() override;
  void ChecForkUnlock();
  void ShowUnlockNeed();
  std::string NeedText() const;

  platform::Ref<platform::Image> Icon, PopularBackground;
  platform::Ref<platform::Button> UnlockButton, ShowButton, BackgroundButton, ShowStoredButton,
      ShowExpansionButton, unlockHintButton, travelButton;
  platform::Ref<platform::SceneObject> LockIcon, Overlay, Notifier, priceLayout;
  platform::Ref<platform::Text> NeedTitle, NeedInfo, ItemName, UnlockCost, StoredCount;
  platform::Ref<EntityYields> yields;

  platform::Ptr<EntityData> entityData;
  ShopRules::Hindrance hindrance_ = ShopRules::Hindrance::None;
};

// A building that has just become available.
class PopularItem final : public platform::Component {
 public:
  static void Describe(platform::Description<PopularItem>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/ShopWindow/PopularItem";

  void Init(const EntityData& entity);

 private:
  platform::Ref<platform::Image> Image;
  platform::Ref<platform::Text> Name;
};

}  // namespace Ostrel
