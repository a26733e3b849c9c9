#pragma once

#include "lobby/events/event_widgets.h"
#include "lobby/events/points/point_badges.h"

namespace Vestra {

class CanEarnPeriodicalEventPointView;
class DataFlowerBoard;
class FlowerBoardQuestController;
class FundController;
class QuestNeedView;
class QuestPassRateController;
class UserData;

// The order for flowers in one slot of the board. A delivered one rests for a while, and then the card flips
// to a new one; diamonds or a film bring that at once.
class FlowerBoardQuestItemView final : public platform::Extends<platform::Component, ICanEarnEventPoint> {
 public:
  static void Describe(platform::Description<FlowerBoardQuestItemView>);

  void SetView(int index);
  void Refresh();
  int GetPoint() override;
  void SetText(int point) override;
  void Test_ReceiveItems();  // fills the order without flowers

 private:
  void OnWake() override;
  void OnDisable() override { KillTweeners(); }
  void KillTweeners();
  void SetData();
  void SetReward(const DataFlowerBoard& order) const;
  void StartRefresh();
  platform::Task<> Flip();
  void Deliver();
  void Fill();
  void PayRewards(const DataFlowerBoard& order) const;
  void Report(const DataFlowerBoard& order) const;
  platform::Task<> Replace();
  int PassPoints() const;

  platform::Ref<QuestNeedView> uiIconFlowerBoardQuest;
  platform::Ref<platform::Button> Btn_Receive, Btn_Refresh, Btn_RefreshMask;  // the last ends its rest
  platform::Ref<platform::Toggle> more;  // opens what the order pays beside coins, and the way to another one
  ObjectRef Go_Ready, Go_Reward, Go_RefreshMask, Go_RefreshJewel, Go_RefreshAds, Go_EXPReward, Go_GoldReward,
      Go_SeedReward;
  TextRef Text_RefreshTime, Text_RefreshCost, Text_RefreshMaskCost, Text_EXPReward, Text_GoldReward,
      Text_SeedReward;
  platform::Ref<platform::Image> Img_Seed;
  platform::Ref<Vestra::CanEarnEventPointsObjView> CanEarnEventPointsObjView;
  platform::Ref<Vestra::CanEarnPeriodicalEventPointView> CanEarnPeriodicalEventPointView;

  platform::Need<UserData> _userData;
  platform::Need<FundController> _fundManager;
  platform::Need<FlowerBoardQuestController> _flowerBoardQuestController;
  platform::Need<QuestPassRateController> _questPassRateManager;
  int index_ = -1;
  platform::Ptr<DataFlowerBoard> order_;
  Countdown timer_;
  bool isAnimation_ = false;
};

}  // namespace Vestra
