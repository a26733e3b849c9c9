#pragma once

#include <optional>

#include "core/widgets/lists/scroll_rows.h"
#include "lobby/events/event_widgets.h"
#include "platform/ui/layout/recycling_list.h"
#include "savedata/tables/shop/lobby_event_shop.h"

namespace platform {
class Button;
}

namespace Vestra {

using EventShopCell = std::optional<DataLobbyEventShop>;  // an empty one fills up its row

// One thing that an event's points buy.
class LobbyEventShopItemView : public platform::Component {
 public:
  static void Describe(platform::Description<LobbyEventShopItemView>);

  void SetView(EventShopCell data);
  virtual void SetData();

  bool IsPurchased() const;  // sold out
  bool IsLocked() const { return NeedToCompleteQuests() || NeedToPurchaseItems(); }
  bool NeedToCompleteQuests() const;
  bool NeedToPurchaseItems() const;
  bool TryPurchase() const;  // tells the player what locks it
  platform::DateTime GetResetTime() const;

 protected:
  void OnWake() override;
  LobbyEventKey Event() const;

  EventShopCell _data;
  platform::Ref<platform::Image> _imgTarget;  // the one that shows it
  TextRef text_Cost;
  platform::Need<LobbyEventController> _lobbyEventManager;

 private:
  void SetEmpty();
  void OnTryPurchaseButtonClicked();

  platform::Ref<platform::Button> btn_Purchase;
  platform::Ref<platform::Image> BG, img_Object, img_Item;
  TextRef text_Name, text_Count;
  ObjectRef go_Price, go_Purchased, go_Locked;
  std::vector<ObjectRef> listHideObjects;
};

// A good that belongs to no group. It says how many are left, and comes back at midnight.
class SummerFlashShopItemView final : public LobbyEventShopItemView {
 public:
  static void Describe(platform::Description<SummerFlashShopItemView>);

  void SetPremium(bool isPremium) { _isPremium = isPremium; }
  void SetData() override;

 private:
  void OnEnable() override;
  std::string AmountText() const;

  std::vector<ObjectRef> _goPremiums, _goNormals, _goLines;
  TextRef _textCost2, _textRemainCount1, _textRemainCount2, _textRewardAmount;
  platform::Ref<platform::Image> _imgItemSoldout;
  bool _isPremium = false;
  std::optional<platform::DateTime> restocksAt_;
};

class LobbyEventShopRowItemView final : public platform::ListCell {
 public:
  static void Describe(platform::Description<LobbyEventShopRowItemView>);

  void SetView(const EnhancedScrollerCellRow<EventShopCell>& datas);
  void RefreshCellView() override;

 private:
  std::string GetTemplateName() const;

  LobbyEvent _lobbyEvent{};
  platform::Need<platform::Container> _container;
  std::vector<platform::Ref<LobbyEventShopItemView>> shopItems;
  EnhancedScrollerCellRow<EventShopCell> _datas;
};

}  // namespace Vestra
