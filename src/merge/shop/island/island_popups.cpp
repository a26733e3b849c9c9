/*
 * Shows three island popups and their pieces: the offer of the island, the time capsule and the
 * treasure chest. The first two share a held info panel that stays open a little after release.
 * The capsule runs as a task: story, goods, reward popup, and only then the new gate on the map.
 * The treasure popup is filled by SetView, takes its cost on the button, and hands out the goods
 * after the cost is paid. Capsule and treasure both write the save once the goods are given.
 */
#include "merge/shop/island/island_popups.h"

#include "core/widgets/hold_buttons.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/events/first_view_controller.h"
#include "lobby/map/changeables/changeable_press_interaction_obj.h"
#include "lobby/map/map_controller.h"
#include "merge/board_views/widgets/rows.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/economy/get_reward_popup.h"
#include "merge/presses.h"
#include "merge/shop/shop_views.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/player/map_data_local.h"
#include "savedata/shop/goods.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/scene_game.h"

namespace Vestra {

using namespace platform;
using namespace ShopViews;

// The handler keeps a plain reference to this panel, so the panel must be a member of the owner
// that the subscription is tied to. Call this before Hide or a press, since both use panel_.
void HeldInfoPanel::Connect(Counted& owner, Ref<PressingButton> button, Ref<SceneObject> panel) {
  panel_ = std::move(panel);
  HeldInfoPanel& member = *this;  // of its owner
  button->DoWhenPressed.Add(owner, [&member](bool pressed) { member.OnInfoButtonClicked(pressed); });
}

// A tap too short to count as holding shows it as well.
void HeldInfoPanel::OnInfoButtonClicked(bool pressed) {
  // Hiding first also cuts the timer of an earlier release. Without that, a press two seconds
  // after a release would lose its panel one second later, while still held.
  Hide();
  panel_->SetActive(true);
  if (!pressed) infoBtnTimer = InSeconds(3, panel_, [panel = panel_] { panel->SetActive(false); });
}

// The timer is null until the first release, hence the check.
void HeldInfoPanel::Hide() {
  if (infoBtnTimer) infoBtnTimer->Cut();
  panel_->SetActive(false);
}

// --- The island

DESCRIBE(MysteryIslandPurchasePopup) {
  BASE(ShopItemPopupBase);
  FIELDS(Btn_Info, Go_InfoItems);
}

void MysteryIslandPurchasePopup::Construct() {
  targetKey = "AreaMysteryIsland_0";
  info_.Connect(*this, Btn_Info, Go_InfoItems);
}

void MysteryIslandPurchasePopup::InitializeView() {
  info_.Hide();
  // The marker is written only the first time the popup is set up; later showings leave it alone.
  if (!SeenMarkers::Has("MysteryIslandPurchase")) SeenMarkers::Set("MysteryIslandPurchase");
}

// --- The time capsule

namespace {

constexpr const char* capsuleState = "ReceivedTimeCapsule";
constexpr int capsuleOpened = 2;

// Var_2 holds keys and Var_3 the counts at the same index. An empty key is skipped together with
// its count, and a missing count becomes 0: keys A, empty, B with counts 5, 7 give A 5 and B 0.
// ItemKey and ItemCount thus stay equally long. The row must exist.
BaseShopData CapsuleContents() {
  const GDEGame_BaseData& row = *GDEDataManager::Get<GDEGame_BaseData>("MysteryArea_TimeCapsuleReward");
  BaseShopData contents;
  for (std::size_t i = 0; i < row.Var_2.size(); ++i) {
    if (row.Var_2[i].empty()) continue;
    contents.ItemKey.push_back(row.Var_2[i]);
    contents.ItemCount.push_back(i < row.Var_3.size() ? row.Var_3[i] : 0);
  }
  return contents;
}

// The stream keeps only a view of the name, so the text must outlive it; a literal does.
Stream<UIViewPop> ClosingOf(std::string_view view) {
  return Receive<UIViewPop>().First([view](const UIViewPop& pop) { return pop.View->ViewName() == view; });
}

}  // namespace

DESCRIBE(TimeCapsulePopup) {
  BASE(BasePopup);
  FIELDS(Btn_GetReward, Btn_Click, Btn_Pressing, Go_TimeCapsuleOn, Go_TimeCapsuleOff, Go_InfoItems,
         _itemInfos);
}

void TimeCapsulePopup::Construct() {
  info_.Connect(*this, Btn_Pressing, Go_InfoItems);
  Btn_GetReward->OnClick.Add(this, &TimeCapsulePopup::OnGetButtonClicked);
  Btn_Click->OnClick.Add(this, [this] { Leave(*this, false); });
}

bool TimeCapsulePopup::IsOpened() const {
  return userData_->MapData->MapAdditionalData->CheckValue(capsuleState, capsuleOpened);
}

void TimeCapsulePopup::OnStartShow() {
  info_.Hide();
  // An opened capsule shows its off picture and the button that just leaves; an unopened one shows
  // the on picture and the button that gives the goods.
  Switch(Btn_Click, IsOpened());
  Switch(Go_TimeCapsuleOff, IsOpened());
  Switch(Btn_GetReward, !IsOpened());
  Switch(Go_TimeCapsuleOn, !IsOpened());
  FillCells(_itemInfos, CapsuleContents());
  BasePopup::OnStartShow();
}

void TimeCapsulePopup::OnGetButtonClicked() {
  if (!IsShown()) return;
  Leave(*this, false);
  // A run still under way is stopped before its replacement starts, so one capsule never has two
  // stories waiting.
  if (opening_) opening_->Stop();
  opening_ = Open().OwnedBy(this);
}

Task<> TimeCapsulePopup::Open() {
  constexpr int story = 2352001;
  co_await NextFrame();
  co_await TheDialogues().StartDiaglogue(story);
  co_await DialogueController::WaitUntilFinished();
  // Asked after the story and right before giving, because time has passed since the tap. A
  // capsule opened meanwhile gives nothing again.
  if (IsOpened()) co_return;
  GiveRewards();
  // The saved gate has already changed in GiveRewards; the one on the map follows when the reward
  // popup closes. If the map has no such gate now, only the saved one changes.
  co_await NextOf(ClosingOf("GetReward"));
  if (const auto gate = MapController::Instance->GetChangeable("FrontGate", 0))
    gate->TryChange(*userData_->MapData->GetChangeable("FrontGate", 0), true);
}

// The opened state, the gate and the goods are all set before the one save at the end, so they are
// written together.
void TimeCapsulePopup::GiveRewards() {
  userData_->MapData->MapAdditionalData->SetValue(capsuleState, capsuleOpened);
  userData_->MapData->SetChangeable("FrontGate", 0, "DecoFrontGate_MysteryIsland", 0);  // seen a little later
  const BaseShopData contents = CapsuleContents();
  const auto shown = New<RewardsInfoData>();
  for (std::size_t i = 0; i < contents.ItemKey.size(); ++i) {
    ShopDataUtils::TryGetItem(contents.ItemKey[i], contents.ItemCount[i]);
    // Goods without a sprite are still given, only left out of the popup.
    if (auto icon = ShopDataUtils::TryGetSprite(contents.ItemKey[i], contents.ItemCount[i]))
      shown->Add(std::move(icon), contents.ItemCount[i]);
  }
  SaveEverywhere();
  UIViewController::GetView<GetRewardPopup>("GetReward")->SetView(shown);
}

// --- Treasures

DESCRIBE(RewardItemItemView) {
  BASE(Component);
  FIELDS(_imgItem, _textCount);
}

void RewardItemItemView::SetView(const RewardItemInfo& info) {
  itemType_ = info.itemType;
  _imgItem->SetSprite(info.GetIcon());
  // A single item shows no number, while three show x3.
  Switch(_textCount, info.itemCount > 1);
  Write(_textCount, Format("x{}", info.itemCount));
}

void RewardItemItemView::GetEffect() const {
  const Vector3 place = _imgItem->Object().Position();
  // Items with a type fly by that type; the rest fly as the sprite now in the cell, so SetView
  // must have run before.
  if (itemType_ != ItemType::None) return GetEffectController::Instance->Get(itemType_, place);
  GetEffectController::Instance->Get(_imgItem->GetSprite(), place);
}

DESCRIBE(TreasureRewardPopup) {
  BASE(BasePopup);
  FIELDS(_uiItemTreasureRewards, _btnGetReward, _imgCost, _textCost, _textRecevie, _textDesc, _imgJewel,
         _imgCoin);
}

void TreasureRewardPopup::Construct() { _btnGetReward->OnClick.Add(this, &TreasureRewardPopup::Receive); }

// The cost is stored before ShowCost, which reads it unchecked. Filling _costData also makes the
// popup ready to be opened again after an earlier treasure emptied it.
void TreasureRewardPopup::SetView(CostData costData, std::vector<RewardItemInfo> rewardItemDatas,
                                  Callback<> onReceived) {
  _costData = costData;
  _rewardItemDatas = std::move(rewardItemDatas);
  _onReceived = std::move(onReceived);
  ShowCost();
  ShowEach(_uiItemTreasureRewards, _rewardItemDatas,
           [](RewardItemItemView& view, const RewardItemInfo& info) { view.SetView(info); });
  Show();
}

void TreasureRewardPopup::ShowCost() {
  const auto [currency, cost] = *_costData;
  const bool isGift = currency == Currencies::None;
  // Only coins and diamonds have a picture here. A cost of 30 energy shows just the number 30, and
  // a gift shows the receive text in place of a cost.
  Switch(_imgCost, currency == Currencies::Coin || currency == Currencies::Diamond);
  _imgCost->SetSprite(currency == Currencies::Coin ? _imgCoin : _imgJewel);
  Switch(_textRecevie, isGift);
  Switch(_textCost, !isGift);
  Write(_textCost, std::to_string(cost));
  Say(_textDesc, isGift ? "UITreasureReward_ReceiveDesc" : "UITreasureReward_LockDesc");
}

// Returns true when the treasure may be opened. With no cost stored it charges nothing and
// refuses, which stops a second opening. A gift passes free through the default branch, while a
// currency not listed is refused rather than given for nothing.
bool TreasureRewardPopup::UseCost() {
  if (!_costData) return false;
  const auto [currency, cost] = *_costData;
  switch (currency) {
    case Currencies::Coin:
      return _fundManager->UseGold(cost, FundController::CoinSpent::ETC);
    case Currencies::Diamond:
      return _fundManager->UseJewel(cost, {}, FundController::JewelSpent::MysteryIsland_ChestUnlock,
                                    {std::string("MysteryIsland")});
    case Currencies::Energy:
      return _energyManager->UseEnergy(cost, AnalyticsController::EnergySpent::MysteryIsland_ChestUnlock);
    case Currencies::EventCoin:
      return _fundManager->UseEventCoin(cost);
    default:
      return currency == Currencies::None;
  }
}

void TreasureRewardPopup::Receive() {
  // A refused payment leaves the popup, its cost and its goods as they were, so the player can try
  // again.
  if (!UseCost()) return;
  // Emptied before anything is given, so another tap fails in UseCost and neither pays nor
  // receives twice.
  _costData.reset();
  PlayClick();
  for (const RewardItemInfo& reward : _rewardItemDatas) reward.GetReward(AnalyticsController::EarnedBy::ETC);
  for (const Ref<RewardItemItemView>& view : _uiItemTreasureRewards) {
    // Cells that are switched off carry no reward of this treasure, so they send nothing flying.
    if (view->Object().IsSwitchedOn()) view->GetEffect();
  }
  // The callback runs before the save, so what it changes in the save data is written too.
  _onReceived();
  SaveEverywhere();
  Close();
}

}  // namespace Vestra
