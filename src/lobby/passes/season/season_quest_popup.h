#pragma once

#include "lobby/passes/season/season_views.h"
#include "merge/quests/quest_progress.h"

namespace Vestra {

class RewardImage;
class SeasonPassController;
class SeasonPassQuestController;

// One order of the season.
class SeasonQuestScrollerCellItemView final : public platform::ListCell {
 public:
  static void Describe(platform::Description<SeasonQuestScrollerCellItemView>);
  void SetData(const SeasonQuestProgress& data);

 private:
  void OnWake() override;
  void Complete();

  std::vector<platform::Ref<QuestNeedView>> _items;
  std::vector<platform::Ref<RewardImage>> _rewardItems;
  platform::Ref<platform::Button> _buttonComplete;
  platform::Ref<platform::Image> face;
  std::vector<platform::Ptr<platform::Sprite>> faces;  // who orders; each order keeps its own

  SeasonQuestProgress _quest;
};

// What can be handed in on the season's board: the needs of the next step, and then the orders.
class SeasonQuestPopup final : public platform::Extends<BasePopup, platform::IListSource> {
 public:
  static void Describe(platform::Description<SeasonQuestPopup>);
  void Refresh();  // from the top, when an order has become ready or has been done

 private:
  void Construct() override;
  void OnStartShow() override;
  int GetNumberOfCells(platform::RecyclingList&) override;
  float GetCellViewSize(platform::RecyclingList&, int row) override;
  platform::ListCell& GetCellView(platform::RecyclingList& list, int row) override;
  bool IsStepRow(int row) const { return nextStep_ && row == 0; }

  platform::Ref<platform::RecyclingList> _scroller;
  platform::Ref<SeasonQuestScrollerCellItemView> _questCell;
  platform::Ref<platform::ListCell> _stepCell;
  platform::Ref<platform::Button> _buttonSeasonStep;
  ObjectRef _goEmpty, _goOver;

  platform::Need<SeasonPassController> _seasonPassManager;
  platform::Need<SeasonPassQuestController> _questManager;
  platform::Need<SeasonPassStepController> _seasonPassStepManager;
  std::optional<SeasonQuestProgressUnlockStep> nextStep_;
  std::vector<SeasonQuestProgress> _datas;
  int completeCount_ = 0;
};

}  // namespace Vestra
