#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/object/enum.h"

// What the server tells of the guilds' bingo.
namespace Vestra {

struct GuildBingoRewardData {
  static void Describe(platform::Description<GuildBingoRewardData>);
  std::string id;  // "Coin", "Diamond", "Energy", or an item
  int cnt = 0;
};

// The card of this round: 16 missions, and rewards for its lines.
struct GuildBingoData {
  static void Describe(platform::Description<GuildBingoData>);

  struct MissionInfo {
    static void Describe(platform::Description<MissionInfo>);
    int mid = 0;          // 4 * row + column
    std::string goal_id;  // the item that is asked for
    int goal_cnt = 0;     // so many at a time
    int goal_progress = 0;
    int progress = 0;
    int point = 0;
    int repeat_point = 0;  // once the mission is cleared
    int submit_count = 0;
  };
  struct RewardInfo {
    static void Describe(platform::Description<RewardInfo>);
    int step = 0;  // rows, columns, the whole card
    std::vector<GuildBingoRewardData> rewardInfo;
  };

  struct ClaimInfo {
    static void Describe(platform::Description<ClaimInfo>);
    std::string id;
    int step = 0;
  };

  int bid = 0;
  std::int64_t remain_sec = 0;
  int my_point = 0;
  int get_point = 0;
  int need_point = 0;
  std::vector<MissionInfo> missionInfo;
  std::vector<RewardInfo> rewardInfo;
  std::vector<int> rewardedInfo;  // the steps whose reward the player has
  // By which of his latest claims he has got them. None: the server doesn't note it.
  std::optional<std::vector<ClaimInfo>> claimInfo;
};

struct GuildBingoRankData {
  static void Describe(platform::Description<GuildBingoRankData>);

  struct RankInfo {
    static void Describe(platform::Description<RankInfo>);
    std::string uid;
    std::string nickname;
    int level = 0;
    int user_pic = 0;
    int my_point = 0;
    int user_level = 0;
  };
  struct RewardInfo {
    static void Describe(platform::Description<RewardInfo>);
    int rank = 0;
    std::vector<GuildBingoRewardData> rewardInfo;  // the id "0" is an empty place
  };

  bool rewarded = false;
  std::vector<RankInfo> rankInfo;
  std::vector<RewardInfo> rewardInfo;
};

}  // namespace Vestra
