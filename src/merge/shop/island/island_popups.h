#pragma once

#include "merge/shop/offers/offer_popups.h"
#include "savedata/tables/reward_data.h"

// The island that can be bought for the garden, and what is found on it.
namespace Vestra {

class EnergyController;
class FundController;
class PressingButton;

// A list of contents that is there while its button is held, and for three seconds more.
class HeldInfoPanel {
 public:
  void Connect(platform::Counted& owner, platform::Ref<PressingButton> button,
               platform::Ref<platform::SceneObject> panel);
  void OnInfoButtonClicked(bool pressed);
  void Hide();

 private:
  platform::Ref<platform::SceneObject> panel_;
  platform::Ptr<platform::Tie> infoBtnTimer;
};

class MysteryIslandPurchasePopup final : public ShopItemPopupBase {
 public:
  static void Describe(platform::Description<MysteryIslandPurchasePopup>);
  void OnPurchaseButtonClicked() override { Purchase(true).OwnedBy(this); }

 private:
  void Construct() override;
  void InitializeView() override;

  platform::Ref<PressingButton> Btn_Info;
  platform::Ref<platform::SceneObject> Go_InfoItems;
  HeldInfoPanel info_;
};

// Tells its story and gives what is in it, once. Then the garden has another gate.
class TimeCapsulePopup final : public BasePopup {
 public:
  static void Describe(platform::Description<TimeCapsulePopup>);
  void OnGetButtonClicked();

 private:
  void Construct() override;
  void OnStartShow() override;
  bool IsOpened() const;
  platform::Task<> Open();
  void GiveRewards();

  platform::Ref<platform::Button> Btn_GetReward, Btn_Click;
  platform::Ref<PressingButton> Btn_Pressing;
  platform::Ref<platform::SceneObject> Go_TimeCapsuleOn, Go_TimeCapsuleOff, Go_InfoItems;
  PackCells _itemInfos;
  platform::Need<UserData> userData_;
  HeldInfoPanel info_;
  platform::Ptr<platform::Job> opening_;
};

class RewardItemItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<RewardItemItemView>);
  void SetView(const RewardItemInfo& info);
  void GetEffect() const;  // it flies to its place

 private:
  platform::Ref<platform::Image> _imgItem;
  platform::Ref<platform::Text> _textCount;
  ItemType itemType_ = ItemType::None;
};

// What a treasure holds, and what opening it costs.
class TreasureRewardPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<TreasureRewardPopup>);
  void SetView(CostData costData, std::vector<RewardItemInfo> rewardItemDatas, Callback<> onReceived = {});

 private:
  void Construct() override;
  void ShowCost();
  bool UseCost();
  void Receive();

  std::vector<platform::Ref<RewardItemItemView>> _uiItemTreasureRewards;
  platform::Ref<platform::Button> _btnGetReward;
  platform::Ref<platform::Image> _imgCost;
  platform::Ref<platform::Text> _textCost, _textRecevie, _textDesc;
  platform::Ptr<platform::Sprite> _imgJewel, _imgCoin;
  platform::Need<FundController> _fundManager;
  platform::Need<EnergyController> _energyManager;

  std::optional<CostData> _costData;  // none once it is opened
  std::vector<RewardItemInfo> _rewardItemDatas;
  Callback<> _onReceived;
};

}  // namespace Vestra
