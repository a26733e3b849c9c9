/*
 * Draws the parts of the bingo card: the picture of a reward, the mission cell, the reward at the
 * end of a line and the row of the ranking. SetView copies what a part shows out of the packet
 * data and the GuildBingo singleton, so whoever changes that state has to call SetView again.
 * Cells and rewards keep their popup and their own number, and a click goes back to the popup as
 * that number. Nothing here changes the state of the bingo itself.
 */
#include "social/guilds/bingo/bingo_views.h"

#include <algorithm>

#include "core/resources/atlas_config.h"
#include "merge/economy/get_effect.h"
#include "merge/presses.h"
#include "merge/quests/quest_needs.h"
#include "platform/draw/text/tags.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "savedata/shop/goods.h"
#include "savedata/tables/currencies_data.h"
#include "social/guilds/bingo/bingo_popup.h"
#include "social/guilds/guild_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GuildBingoPrizeView) {
  BASE(Component);
  FIELDS(_imageIcon, _textCount);
}

// The id is compared with the currencies first and read as the name of an item only after that. An
// id that is neither gives null.
Ptr<Sprite> GuildBingoPrizeView::GetSprite(const std::string& id, int count) {
  if (id == CurrenciesData::Coin) return CurrenciesData::GetCoinShopIcon(count);
  if (id == CurrenciesData::Diamond) return CurrenciesData::GetDiamondShopIcon(count);
  if (id == CurrenciesData::Energy) return ShopDataUtils::TryGetSprite_Shop(id, count);
  if (id == CurrenciesData::huoli_wuqiong) return CurrenciesData::Gethuoli_wuqiongIcon();
  ItemType type = ItemType::None;
  return FromName(id, type) ? AtlasConfig::Instance->GetItemIcon(type) : nullptr;
}

std::string GuildBingoPrizeView::CountText(const std::string& id, int count) {
  if (count < 2) return "";
  if (id == CurrenciesData::huoli_wuqiong) return AppUtils::I2Format("DurationInfo_Minutes", count);
  const bool isCurrency =
      id == CurrenciesData::Coin || id == CurrenciesData::Diamond || id == CurrenciesData::Energy;
  // Currencies show the bare number and items get an x before it: 50 coins read "50", 3 of an item
  // "x3".
  return platform::Format(isCurrency ? "{}" : "x{}", count);
}

void GuildBingoPrizeView::Fill(const std::vector<Ref<GuildBingoPrizeView>>& views,
                               const std::vector<GuildBingoRewardData>& rewards) {
  for (std::size_t i = 0; i < views.size(); ++i) {
    // Views past the end of the list are hidden, and so are rewards with the id "0". With two
    // rewards and three views the third is switched off; rewards beyond the last view are not
    // shown.
    const bool isUsed = i < rewards.size() && rewards[i].id != "0";
    Switch(views[i], isUsed);
    // FlyAway shrinks the object to nothing, so a view that is filled again needs its full size
    // back.
    views[i]->Object().SetLocalScale(Vector3::One);
    if (isUsed) views[i]->SetView(rewards[i]);
  }
}

// The rewards of ranks have other names for two of the currencies.
static std::string CommonNameOf(const std::string& id) {
  if (id == "Gold") return std::string(CurrenciesData::Coin);
  return id == "Engergy" ? std::string(CurrenciesData::Energy) : id;
}

void GuildBingoPrizeView::SetView(const GuildBingoRewardData& reward) {
  // Picture and text are both chosen by the common name. So "Gold" with a count of 100 gets the
  // coin icon and reads "100", not "x100".
  const std::string id = CommonNameOf(reward.id);
  _imageIcon->SetSprite(GetSprite(id, reward.cnt));
  Write(_textCount, CountText(id, reward.cnt));
}

void GuildBingoPrizeView::GetEffect() const {
  // The effect starts from the sprite and the place that the view has now, so SetView has to come
  // first.
  GetEffectController::Instance->Get(_imageIcon->GetSprite(), _imageIcon->Object().Position());
}

void GuildBingoPrizeView::FlyAway() const {
  GetEffect();
  ScaleTo(Object(), 0, 0.2f);
}

DESCRIBE(GuildBingoMissionItemView) {
  BASE(Component);
  FIELDS(_iconItem, _textCount, _textSubmitPoint, _goClear, _goLineClear, _goLineClear_horizontal);
  FIELDS(_goLineClear_vertical, _goNoti, _goSelect, _particleClear, animator);
  OPERATIONS(OnClicked);
}

void GuildBingoMissionItemView::SetView(GuildBingoPopup& parent, const GuildBingo::Mission& data) {
  constexpr int side = GuildBingo::Side;
  _parent = parent;
  mid_ = data.mid;
  const bool isCleared = GuildBingo::IsMissionCleared(data);
  _iconItem->SetSprite(GuildBingoPrizeView::GetSprite(data.goal_id, data.goal_cnt));
  Switch(_textCount, !isCleared);
  Write(_textCount, Format("{}/{}", data.progress, data.goal_progress));
  Switch(_goClear, isCleared);
  Switch(_goNoti, GuildBingoPopup::CanSubmit(data));
  // Cells are counted row by row. Mid 6 is row 1, column 2, and belongs to the steps 1 (its row)
  // and 4 + 2 = 6 (its column).
  const int row = mid_ / side, column = mid_ % side;
  const bool inRow = GuildBingo::Instance->IsBingoCleared(row),
             inColumn = GuildBingo::Instance->IsBingoCleared(side + column);
  Switch(_goLineClear, inRow || inColumn);
  // The last column gets no horizontal piece and the last row no vertical one, so neither is drawn
  // at the card's far edge. When row 1 is cleared, the cells 4 to 6 show the horizontal piece and
  // 7 does not.
  Switch(_goLineClear_horizontal, inRow && column < side - 1);
  Switch(_goLineClear_vertical, inColumn && row < side - 1);
}

void GuildBingoMissionItemView::ShowCompleteEffect() {
  PunchScale(Object(), {0.2f, 0.2f, 0}, 0.5f);
  PlayEffect(_particleClear);
}

void GuildBingoMissionItemView::ShowSubmitEffect(int point) {
  Write(_textSubmitPoint, Format("+{}", point));
  animator->Play("Submit");
}

void GuildBingoMissionItemView::OnClicked() {
  PlayClick();
  _parent->OnMissionClicked(mid_);
}

DESCRIBE(GuildBingoRewardItemView) {
  BASE(Component);
  FIELDS(prize, _locked, _goEarnable, _goBgEarned, _uiEffectGrayscale);
  FIELDS(_particleClear, _particleBingoHorizontal, _particleBingoVertical);
  OPERATIONS(OnClicked);
}

void GuildBingoRewardItemView::SetView(GuildBingoPopup& parent, const GuildBingoData::RewardInfo& data) {
  _parent = parent;
  step_ = data.step;
  const bool isEarned = GuildBingo::Instance->IsRewardEarned(step_),
             isClaimable = GuildBingo::Instance->IsClaimable(step_);
  // Only the first reward of a step is shown. An empty list makes at() throw.
  prize->SetView(data.rewardInfo.at(0));
  // IsClaimable is false for a reward that is earned, so exactly one of these three is on at a
  // time.
  Switch(_locked, !isEarned && !isClaimable);
  Switch(_goEarnable, isClaimable);
  Switch(_goBgEarned, isEarned);
  _uiEffectGrayscale->SetEnabled(isEarned);
}

void GuildBingoRewardItemView::ShowCompleteEffect() {
  PunchScale(Object(), {0.3f, 0.3f, 0}, 0.8f);
  PlayEffect(_particleClear);
  // Steps 0 to 3 are rows and play the horizontal effect, 4 to 7 are columns and play the vertical
  // one. Step 8, the whole card, plays neither.
  if (step_ < GuildBingo::WholeCard)
    PlayEffect(step_ < GuildBingo::Side ? _particleBingoHorizontal : _particleBingoVertical);
}

void GuildBingoRewardItemView::OnClicked() {
  PlayClick();
  // The popup returns false when there is nothing to claim, and only then the lock shakes. Tweens
  // that still run on it are stopped first, so that quick clicks do not pile one shake upon
  // another.
  if (_parent->OnRewardClicked(step_)) return;
  StopTweens(*_locked, true);
  Shake(*_locked, {10, 10, 0}, 0.5f);
}

DESCRIBE(GuildBingoRankItemView) {
  BASE(ListCell);
  FIELDS(rank, face, _txtName, _textPoint, _btnReward, _goBgMy);
  OPERATIONS(ShowRewardTooltip);
}

void GuildBingoRankItemView::SetView(const GuildBingoRankData::RankInfo& data, int index) {
  constexpr int leaderLevel = 9, subLeaderLevel = 8, rewardedRanks = 3;
  using enum GuildMemberType;
  rank_ = index + 1;
  rank->SetViewRank(index);
  // The role comes from user_level, while the level that goes to the face is another field. Any
  // user_level but 9 and 8 counts as a plain member.
  face->SetView(data.user_pic, data.level,
                data.user_level == leaderLevel      ? Leader
                : data.user_level == subLeaderLevel ? SubLeader
                                                    : Member);
  Write(_txtName, AsTyped(data.nickname));
  Write(_textPoint, std::to_string(data.my_point));
  Switch(_goBgMy, data.uid == PlayerUid());
  const auto& card = GuildBingo::Instance->BingoData;
  // A high rank alone is not enough: the player also needs the card's need_point. Without a card
  // the button stays off.
  Switch(_btnReward, rank_ <= rewardedRanks && card && data.my_point >= card->need_point);
}

void GuildBingoRankItemView::ShowRewardTooltip() {
  PlayClick();
  UIViewController::CheckView<GuildBingoPopup>(GuildBingoPopup::ViewName)
      ->OnRankRewardClicked(*_btnReward, rank_);
}

DESCRIBE(GuildBingoRankListView) { BASE(GuildListView); }

ListCell& GuildBingoRankListView::GetCellView(RecyclingList&, int row) {
  auto& cell = TakeRow<GuildBingoRankItemView>();
  // The rank is the place in the list, so datas has to be sorted with the best first. Players with
  // equal points still get different ranks.
  cell.SetView(datas[row], row);
  return cell;
}

}  // namespace Vestra
