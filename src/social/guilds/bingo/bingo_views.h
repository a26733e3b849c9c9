/*
 * Declares the pieces from which the bingo popup is built. The prize view is the common one: a
 * reward view holds one, and the popups hold lists of them. Cells and rewards get their popup
 * through SetView and report clicks to it, so SetView has to run before the first click. Ranking
 * rows are handed out by a list that sets them anew for each entry.
 */
#pragma once

#include "core/results/callback.h"
#include "platform/motion/animator.h"
#include "platform/ui/graphics/effects.h"
#include "social/guilds/bingo/guild_bingo.h"
#include "social/guilds/screens/guild_parts.h"

namespace Vestra {

// bingo_popup.h includes this header, so the popup can only be named here. Code that calls into it
// belongs in the .cpp.
class GuildBingoPopup;

// A reward: its picture, and how much of it.
class GuildBingoPrizeView final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildBingoPrizeView>);

  static platform::Ptr<platform::Sprite> GetSprite(const std::string& id, int count);
  static std::string CountText(const std::string& id, int count);  // empty for a single one
  static void Fill(const std::vector<platform::Ref<GuildBingoPrizeView>>& views,
                   const std::vector<GuildBingoRewardData>& rewards);

  void SetView(const GuildBingoRewardData& reward);
  void GetEffect() const;  // it flies to where the player will find it
  void FlyAway() const;    // and leaves its place empty

 private:
  platform::Ref<platform::Image> _imageIcon;
  platform::Ref<platform::Text> _textCount;
};

// A cell of the card.
class GuildBingoMissionItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildBingoMissionItemView>);

  void SetView(GuildBingoPopup& parent, const GuildBingo::Mission& data);
  // SetView leaves this mark as it is, so filling a cell again neither selects it nor lets it go.
  void SetSelected(bool isSelected) { Switch(_goSelect, isSelected); }
  void ShowCompleteEffect();
  void ShowSubmitEffect(int point);
  void OnClicked();

 private:
  platform::Ref<platform::Image> _iconItem;
  platform::Ref<platform::Text> _textCount, _textSubmitPoint;
  // _goLineClear is on when either line through the cell is cleared; the two after it show in
  // which direction.
  platform::Ref<platform::SceneObject> _goClear, _goLineClear, _goLineClear_horizontal, _goLineClear_vertical,
      _goNoti, _goSelect;
  platform::Ref<platform::SceneObject> _particleClear;
  platform::Ref<platform::Animator> animator;
  platform::Ref<GuildBingoPopup> _parent;
  // Gives the cell's row and column, and is what the popup is told on a click.
  int mid_ = 0;
};

// What a line pays, at its end.
class GuildBingoRewardItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildBingoRewardItemView>);

  void SetView(GuildBingoPopup& parent, const GuildBingoData::RewardInfo& data);
  void ShowCompleteEffect();
  // The prize only sends off its effect and keeps its size, unlike with FlyAway, because it stays
  // on the card after it is claimed.
  void ShowGetRewardEffect() { prize->GetEffect(); }
  void OnClicked();

 private:
  platform::Ref<GuildBingoPrizeView> prize;
  platform::Ref<platform::SceneObject> _locked, _goEarnable, _goBgEarned;
  platform::Ref<platform::SceneObject> _particleClear, _particleBingoHorizontal, _particleBingoVertical;
  platform::Ref<platform::GreyEffect> _uiEffectGrayscale;
  platform::Ref<GuildBingoPopup> _parent;
  // 0 to 3 for the rows, 4 to 7 for the columns, 8 for the whole card.
  int step_ = 0;
};

// One player in the ranking. A row may have shown somebody else before, so SetView sets each
// switch both on and off.
class GuildBingoRankItemView final : public platform::ListCell {
 public:
  static void Describe(platform::Description<GuildBingoRankItemView>);

  void SetView(const GuildBingoRankData::RankInfo& data, int index);
  void ShowRewardTooltip();

 private:
  platform::Ref<GuildRankView> rank;
  platform::Ref<GuildFaceView> face;
  platform::Ref<platform::Text> _txtName, _textPoint;
  platform::Ref<platform::SceneObject> _btnReward, _goBgMy;
  // Counted from 1; 0 until SetView has run.
  int rank_ = 0;
};

// It has to be inline: the header is included by several .cpp files, and each would otherwise
// define the function again.
inline const std::string& IdOf(const GuildBingoRankData::RankInfo& entry) { return entry.uid; }

class GuildBingoRankListView final : public GuildRecordListView<GuildBingoRankData::RankInfo> {
 public:
  static void Describe(platform::Description<GuildBingoRankListView>);

 private:
  platform::ListCell& GetCellView(platform::RecyclingList&, int row) override;
};

}  // namespace Vestra
