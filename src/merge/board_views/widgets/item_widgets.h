#pragma once

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "ui/popups/base_popup.h"

// Small views of one item, or of an amount of a currency.
namespace Vestra {

class AdditionalItemRewardController;

class ItemBase : public platform::Component {
 public:
  static void Describe(platform::Description<ItemBase>);

  virtual void SetItem(ItemType type) = 0;
  virtual void SetItem(Currencies type, int count) = 0;
};

class ItemIcon : public ItemBase {
 public:
  static void Describe(platform::Description<ItemIcon>);

  void SetItem(ItemType type) final;
  void SetItem(Currencies type, int count) final;
  void Fly() const;  // to where the player will find it

 protected:
  ItemType _itemType = ItemType::None;  // none of a currency

 private:
  void SetSprite(platform::Ptr<platform::Sprite> sprite);

  bool IgnoreNativeSize = false;
};

// A press tells more of the item.
class ItemIconButton final : public ItemIcon {
 public:
  static void Describe(platform::Description<ItemIconButton>);

 private:
  void OnWake() override;
};

class ItemLevelText final : public ItemBase {
 public:
  static void Describe(platform::Description<ItemLevelText>);

  void SetItem(ItemType type) override;
  void SetItem(Currencies type, int count) override;
};

class ItemName final : public ItemBase {
 public:
  static void Describe(platform::Description<ItemName>);

  void SetItem(ItemType type) override;
  void SetItem(Currencies type, int count) override;
};

// For an item that the template names.
class ItemInfoButton final : public platform::Component {
 public:
  static void Describe(platform::Description<ItemInfoButton>);

 private:
  void OnWake() override;

  ItemType itemType = ItemType::None;
};

class ItemRewardView final : public platform::Component {
 public:
  static void Describe(platform::Description<ItemRewardView>);

  void SetData(ItemType type);
  void SetData(Currencies currencies, int count);
  void SetCount(int count);
  void EffectReward() const { _icon->Fly(); }

 private:
  platform::Ref<ItemIcon> _icon;
  platform::Ref<ItemName> _name;  // these two may be missing
  platform::Ref<platform::Text> _count;
};

// Hands over what was added to an order that the player had done already.
class AdditionalItemRewardPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<AdditionalItemRewardPopup>);

  void ShowReward(int id);

 private:
  void Construct() override;
  void OnClickReward();

  platform::Ref<platform::Button> _buttonReward;
  std::vector<platform::Ref<ItemRewardView>> _itemRewards;

  platform::NeedLater<AdditionalItemRewardController> _AdditionalItemRewardController;
  std::optional<int> _id;  // until it is taken
};

}  // namespace Vestra
