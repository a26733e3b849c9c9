#include "social/guilds/guild_bingo_data.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(GuildBingoRewardData) { FIELDS(id, cnt); }
DESCRIBE(GuildBingoData) {
  FIELDS(bid, remain_sec, my_point, get_point, need_point, missionInfo, rewardInfo, rewardedInfo, claimInfo);
}
DESCRIBE(GuildBingoData::ClaimInfo) { FIELDS(id, step); }
DESCRIBE(GuildBingoData::MissionInfo) {
  FIELDS(mid, goal_id, goal_cnt, goal_progress, progress, point, repeat_point, submit_count);
}
DESCRIBE(GuildBingoData::RewardInfo) { FIELDS(step, rewardInfo); }
DESCRIBE(GuildBingoRankData) { FIELDS(rewarded, rankInfo, rewardInfo); }
DESCRIBE(GuildBingoRankData::RankInfo) { FIELDS(uid, nickname, level, user_pic, my_point, user_level); }
DESCRIBE(GuildBingoRankData::RewardInfo) { FIELDS(rank, rewardInfo); }

}  // namespace Vestra
