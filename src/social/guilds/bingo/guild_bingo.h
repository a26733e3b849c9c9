#pragma once

#include "backend/api/guild_bingo_packets.h"
#include "core/constants/items.h"
#include "core/results/singletons.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/stream/stream.h"
#include "savedata/social/guild_local.h"

namespace Vestra {

// The bingo of the player's guild as the server has last told it. Its card has four rows of four cells; its
// steps are the rows, the columns and the whole card.
class GuildBingo final : public Singleton<GuildBingo> {
 public:
  static constexpr int Side = 4, WholeCard = 2 * Side, RankStep = -1;  // the reward of the final ranking
  using Mission = GuildBingoData::MissionInfo;
  enum class PostResult { Disconnected, Fail, AlreadyRewarded, EventEnd, Success };

  std::optional<GuildBingoData> BingoData;
  std::optional<GuildBingoRankData> RankData;  // the best first
  platform::DateTime BingoEndTime;
  platform::Event<> OnNextCard;  // that of another round has taken the place of the last one

  static GuildLocal::GuildBingoData& Saved();
  static void BeginSavedRecord(int bid);        // anew, but for the tutorial
  void SetGuildBingoData(GuildBingoData data);  // another round begins the saved record anew
  void SetGuildBingoRankData(GuildBingoRankData data);

  bool IsEventPlayableTime() const;
  bool IsBingoEnabled() const;  // and the player has a guild
  static platform::Stream<bool> IsEventEnabled();
  bool IsResultDue() const;  // it is over, the player has taken part, and he has not been told

  bool IsQuestItem(ItemType type) const { return MissionFor(type); }
  int GetQuestPoint(ItemType type) const;
  const Mission* MissionFor(ItemType type) const;  // while it runs
  static ItemType ItemOf(const Mission& mission);
  static int PointsFor(const Mission& mission);  // of the next submission

  static std::vector<int> CellsOf(int step);
  static bool PutInOrder(std::vector<GuildBingoData::RewardInfo>& prizes);  // false unless each step has one
  static bool IsMissionCleared(const Mission& mission) { return mission.progress >= mission.goal_progress; }
  bool IsBingoCleared(int step) const;
  bool IsRewardEarned(int step) const;
  bool HasEnoughPoints() const { return BingoData && BingoData->my_point >= BingoData->need_point; }
  bool IsClaimable(int step) const {
    return HasEnoughPoints() && IsBingoCleared(step) && !IsRewardEarned(step);
  }
  const std::vector<GuildBingoRewardData>* RewardsOfRank(int rank) const;
  static void Grant(const std::vector<GuildBingoRewardData>& rewards);

  // The server may book a reward and its answer never arrive. So what is asked for is kept in the save, and
  // paid as soon as the server tells that it is booked; but not when the player has got it on another device.
  static void RememberClaim(int step, const std::vector<GuildBingoRewardData>& rewards);

  // So it is with an item that is handed in: it leaves the board as soon as the server tells that it counts.
  static void RememberHandIn(const Mission& mission);

  // Without a connection nothing is sent.
  platform::Task<PostResult> PostGuildBingoInfo() { return PostForCard(GuildBingoInfoRequest()); }
  platform::Task<PostResult> PostGuildBingoSubmit(int mid, std::vector<std::string> items);
  platform::Task<PostResult> PostGuildBingoReward(int step);
  platform::Task<PostResult> PostGuildBingoRank();
  platform::Task<PostResult> PostGuildSetBingo(int reportStep);  // the chat hears of a cleared line
  static platform::Task<std::pair<PostResult, GuildBingoRankRewards>> PostGuildBingoRankReward(
      std::vector<int> step);

 private:
  static std::string ClaimId();
  static void PayClaims(const GuildBingoData& card);
  static void TakeHandIns(const GuildBingoData& card);
  platform::Task<PostResult> PostForCard(const IRequest& request);
  platform::Task<PostResult> TakeCard(std::optional<platform::Task<GuildBingoInfoResponse>> exchange);
};

}  // namespace Vestra
