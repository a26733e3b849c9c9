#pragma once

#include "merge/shop/countdown.h"
#include "platform/ui/controls/page_view.h"
#include "social/guilds/bingo/bingo_views.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

struct IIndicator;

void ShowBingoNetworkDialog();

// The card of the guild's bingo, and beside it who has how many points.
class GuildBingoPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<GuildBingoPopup>);
  static constexpr std::string_view ViewName = "GuildBingo";

  // Who has no guild is taken to the guilds, unless he only looks at what is known.
  static void Open(ItemType selects = ItemType::None, bool isQuestView = false);
  static void OpenResult();
  static bool CanSubmit(const GuildBingo::Mission& mission);  // the main board has what it asks for

  void OnMissionClicked(int mid);  // selects it, or lets it go
  bool OnRewardClicked(int step);  // false: there is nothing to claim
  void OnRankRewardClicked(const platform::SceneObject& target, int rank);
  void OnMissionItemButtonClicked();
  void OnMissionFindButtonClicked();
  void OnMissionSendButtonClicked() { Submit().OwnedBy(this); }
  void OnTutorialButtonClicked();

 private:
  void Construct() override;
  void OnStartShow() override;
  void OnFinishedShow() override;
  void OnStartHide() override;
  bool GoesToGuilds();
  platform::Task<bool> SetBingoView(ItemType selects = ItemType::None, bool isQuestView = false);
  platform::Task<bool> LoadCard();
  platform::Task<> SetRankView();
  void RefreshRankView();
  platform::Task<> ShowEventEnd();
  platform::Task<> Submit();
  platform::Task<> Claim(int step);
  bool TakeResult(GuildBingo::PostResult result);  // true: a success, which is for the caller to show
  void TakeNextCard();
  void RefreshBingoView();
  void RefreshTopView();
  void Celebrate();
  const GuildBingo::Mission* Selected() const;

  platform::Ref<platform::PageView> pages;
  platform::Ref<platform::Text> _textRemainTime;
  platform::Ref<platform::SceneObject> tutorialButton, tutorialMarker;
  platform::Ref<platform::SceneObject> generalInfo, needNotice, missionArea, findButton, sendButton,
      fullCardEffect, cardGrid;
  platform::Ref<platform::Text> needText, currentText, progressText, pointText, goalText;
  platform::Ref<platform::Image> missionIcon;
  platform::Ref<platform::Slider> progressSlider;
  std::vector<platform::Ref<GuildBingoMissionItemView>> cells;
  std::vector<platform::Ref<GuildBingoRewardItemView>> steps;
  platform::Ref<GuildBingoRankListView> rankList;
  platform::Ref<platform::SceneObject> rankTooltip;
  std::vector<platform::Ref<GuildBingoPrizeView>> rankTooltipItems;

  platform::Need<IIndicator> _indicator;
  std::optional<int> selected_;
  platform::DateTime _postGuildBingoInfoAvailableTime, _postGuildBingoRankAvailableTime;
  bool isBusy_ = false, _isShowEndPopup = false;
  Countdown countdown_;
};

class GuideGuildBingoPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<GuideGuildBingoPopup>);
};

// What is still due after a round: lines that were not claimed, and the reward of the rank.
class GuildBingoOverPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<GuildBingoOverPopup>);

  platform::Task<> ShowAsync(Callback<> onSuccess);
  void OnClaimButtonClicked() { ClaimAll().OwnedBy(this); }

 private:
  void FindRewards();
  platform::Task<> ClaimAll();
  platform::Task<> PlayGetEffect(GuildBingoRankRewards data);
  static platform::Task<> LetFly(std::vector<platform::Ref<GuildBingoPrizeView>> prizes);

  platform::Ref<platform::Button> Btn_Claim;
  platform::Ref<platform::SceneObject> Btn_Ok, _goPanel, _goRewardPanel, _goRankRewardItem,
      _goRankRewardPanel;
  platform::Ref<GuildRankView> rank;
  std::vector<platform::Ref<GuildBingoPrizeView>> _items, _rankItems;
  platform::Ref<platform::Text> _textRankRewardTitle;
  platform::Ref<platform::Animator> _animationRankRewardPanel, _animatorRankReward;

  platform::Need<IIndicator> _indicator;
  std::vector<int> _rewardSteps;
  std::optional<int> _rank;  // one that is rewarded
  Callback<> _onSuccess;
};

}  // namespace Vestra
