/*
 * Closes a bingo round: works out what the player can still claim, claims it in one request and
 * plays the prizes. ShowAsync fetches the final ranking, and FindRewards then fills _rewardSteps
 * and _rank, which decide the buttons shown and are what ClaimAll later sends. ClaimAll hands out
 * what the server says it granted, not what was asked for, and PlayGetEffect closes the popup when
 * the last prize has flown.
 */
#include <algorithm>

#include "core/collections/sequences.h"
#include "platform/object/described.h"
#include "savedata/document/user_profile_save_controller.h"
#include "social/guilds/bingo/bingo_popup.h"
#include "social/guilds/guild_controller.h"
#include "telemetry/analytics/events/social_events.h"
#include "ui/popups/indicator.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GuildBingoOverPopup) {
  BASE(BasePopup);
  FIELDS(Btn_Claim, Btn_Ok, _goPanel, _goRewardPanel, _goRankRewardItem, _goRankRewardPanel, rank, _items,
         _rankItems);
  FIELDS(_textRankRewardTitle, _animationRankRewardPanel, _animatorRankReward);
  OPERATIONS(OnClaimButtonClicked);
}

// Without the final ranking it would promise too little: then it waits for the next visit to the lobby.
Task<> GuildBingoOverPopup::ShowAsync(Callback<> onSuccess) {
  _onSuccess = onSuccess;
  if (co_await GuildBingo::Instance->PostGuildBingoRank() != GuildBingo::PostResult::Success) co_return;
  FindRewards();
  const bool isClaimable = !_rewardSteps.empty() || _rank;
  Switch(_goPanel, true);
  Switch(_goRankRewardPanel, false);
  Switch(_goRewardPanel, isClaimable);
  Switch(Btn_Claim, isClaimable);
  Switch(Btn_Ok, !isClaimable);
  Switch(_goRankRewardItem, _rank.has_value());
  // _rank counts places from 1 and the view from 0, so the first place passes 0.
  if (_rank) rank->SetViewRank(*_rank - 1);
  if (!isClaimable) GuildBingo::Saved().isEndPopupShowed = true;
  // ClaimAll switches the button off and leaves it so after a success, so it has to be switched on
  // again for each showing.
  Btn_Claim->SetInteractable(true);
  Show();
  if (!isClaimable)
    co_await GuildBingo::PostGuildBingoRankReward({});  // he has seen it: the next card may come
}

// Must run after the ranking has arrived, as _rank is read from it. Old results are cleared first,
// since the popup may be shown again.
void GuildBingoOverPopup::FindRewards() {
  const GuildBingo& bingo = *GuildBingo::Instance;
  _rewardSteps.clear();
  std::vector<GuildBingoRewardData> sums;
  for (const GuildBingoData::RewardInfo& line : bingo.BingoData->rewardInfo) {
    if (!bingo.IsClaimable(line.step)) continue;
    _rewardSteps.push_back(line.step);
    for (const GuildBingoRewardData& reward : line.rewardInfo) {
      // Prizes with the same id are added up: two steps that give 10 and 5 of one id show as a
      // single prize of 15.
      const auto sum = std::ranges::find(sums, reward.id, &GuildBingoRewardData::id);
      if (sum == sums.end()) {
        sums.push_back(reward);
      } else {
        sum->cnt += reward.cnt;
      }
    }
  }
  GuildBingoPrizeView::Fill(_items, sums);

  _rank.reset();
  // The place counts if it has not been rewarded yet, the player has the points needed, and
  // RewardsOfRank has something for it.
  if (!bingo.RankData || bingo.RankData->rewarded || !bingo.HasEnoughPoints()) return;
  for (int place = 1; const GuildBingoRankData::RankInfo& entry : bingo.RankData->rankInfo) {
    if (entry.uid == PlayerUid() && bingo.RewardsOfRank(place)) _rank = place;
    ++place;
  }
}

Task<> GuildBingoOverPopup::ClaimAll() {
  using Result = GuildBingo::PostResult;
  const auto busy = _indicator->ScopeLock();
  Btn_Claim->SetInteractable(false);
  GuildBingo& bingo = *GuildBingo::Instance;
  // Noted before the request goes out, so that the claims are on record even if the answer gets
  // lost. They are cleared below, once the server has confirmed them.
  for (const int step : _rewardSteps)
    GuildBingo::RememberClaim(step, bingo.BingoData->rewardInfo.at(step).rewardInfo);
  if (_rank) GuildBingo::RememberClaim(GuildBingo::RankStep, *bingo.RewardsOfRank(*_rank));
  const auto answer = co_await GuildBingo::PostGuildBingoRankReward(_rewardSteps);
  const auto& [result, granted] = answer;
  if (result != Result::Success && result != Result::AlreadyRewarded) {
    Btn_Claim->SetInteractable(true);
    co_return ShowBingoNetworkDialog();
  }
  GuildBingo::Saved().isEndPopupShowed = true;
  if (result == Result::AlreadyRewarded) {  // on another device, or that answer was lost: the next card tells
    co_await bingo.PostGuildBingoInfo();
    co_return Close();
  }
  GuildBingo::Saved().claims.clear();
  GuildBingoData& card = *bingo.BingoData;
  for (const int step : granted.stepRewardInfo) {
    if (!Contains(_rewardSteps, step)) continue;  // he has asked for no other
    // A step number is also its position in rewardInfo; the two must stay in line.
    GuildBingo::Grant(card.rewardInfo.at(step).rewardInfo);
    // Marks the step as rewarded on the card held here, before _onSuccess runs, so that a refresh
    // from that callback sees it as taken.
    card.rewardedInfo.push_back(step);
  }
  GuildBingo::Grant(granted.rewardInfo);
  SaveEverywhere();
  PlayGetEffect(granted).OwnedBy(this);
  // The callback is moved out before it is called, so it is not kept for a second run.
  std::exchange(_onSuccess, {})();
  if (granted.rewardInfo.empty()) co_return;
  AnalyticsController::LogEvent_GUILD_MISSION_BINGO_RANK_REWARD(GuildController::Instance->Guild(), card.bid,
                                                                granted.rewardInfo.front().id, granted.myRank,
                                                                card.my_point);
}

// Places 2 and 3 have chests of their own; any other number gets the purple one.
static std::string_view ChestOf(int rank) {
  if (rank == 2) return "reward_green";
  return rank == 3 ? "reward_blue" : "reward_purple";
}

Task<> GuildBingoOverPopup::LetFly(std::vector<Ref<GuildBingoPrizeView>> prizes) {
  for (const Ref<GuildBingoPrizeView>& prize : prizes) {
    if (!prize->Object().IsActive()) continue;
    prize->FlyAway();
    co_await Seconds(0.4f);
  }
}

// Takes the data by value, since ClaimAll does not wait for it and its own copy goes away. With no
// prize for the rank it closes right after the step prizes.
Task<> GuildBingoOverPopup::PlayGetEffect(GuildBingoRankRewards data) {
  Switch(Btn_Claim, false);
  co_await LetFly(_items);
  if (!data.rewardInfo.empty()) {
    Say(_textRankRewardTitle, "UIGuildBingoOver_RankRewards", data.myRank);
    GuildBingoPrizeView::Fill(_rankItems, data.rewardInfo);
    co_await Seconds(0.3f);
    Switch(_goPanel, false);
    Switch(_goRankRewardPanel, true);
    _animationRankRewardPanel->Play("Open");
    _animatorRankReward->SetTrigger(ChestOf(data.myRank));
    co_await Seconds(2.5f);
    co_await LetFly(_rankItems);
  }
  Close();
}

}  // namespace Vestra
