#pragma once

#include <vector>

#include "backend/api/request.h"
#include "social/guilds/guild_bingo_data.h"

// The bingo of the guilds. Its answers have a code of their own: 200 is success.
namespace Vestra {

template <class Data>
struct GuildBingoAnswer : Recv {
  static void Describe(platform::Description<GuildBingoAnswer>);
  int code = 0;
  std::string msg;
  std::optional<Data> data;
};

class GuildBingoInfoRequest final : public Request<GuildBingoInfoRequest> {
 public:
  static void Describe(platform::Description<GuildBingoInfoRequest>);
  GuildBingoInfoRequest() : Request(Command("guildBingo/info")) {}

  std::string uid = UserID;
};
using GuildBingoInfoResponse = GuildBingoAnswer<GuildBingoData>;

class GuildBingoRankRequest final : public Request<GuildBingoRankRequest> {
 public:
  static void Describe(platform::Description<GuildBingoRankRequest>);
  GuildBingoRankRequest() : Request(Command("guildBingo/rank")) {}

  std::string uid = UserID;
};
using GuildBingoRankResponse = GuildBingoAnswer<GuildBingoRankData>;

class GuildBingoRewardBingoRequest final : public Request<GuildBingoRewardBingoRequest> {
 public:
  static void Describe(platform::Description<GuildBingoRewardBingoRequest>);
  GuildBingoRewardBingoRequest(int step, std::string claim)
      : Request(Command("guildBingo/rewardBingo")), step(step), claim(std::move(claim)) {}

  std::string uid = UserID;
  int step;
  std::string claim;  // its id
};
using GuildBingoRewardBingoResponse = GuildBingoAnswer<GuildBingoData>;

class GuildBingoRewardRankRequest final : public Request<GuildBingoRewardRankRequest> {
 public:
  static void Describe(platform::Description<GuildBingoRewardRankRequest>);
  GuildBingoRewardRankRequest(std::vector<int> step, std::string claim)
      : Request(Command("guildBingo/rewardRank")), step(std::move(step)), claim(std::move(claim)) {}

  std::string uid = UserID;
  std::vector<int> step;
  std::string claim;
};
struct GuildBingoRankRewards {
  static void Describe(platform::Description<GuildBingoRankRewards>);
  int myRank = 0;
  std::vector<GuildBingoRewardData> rewardInfo;
  std::vector<int> stepRewardInfo;
};
using GuildBingoRewardRankResponse = GuildBingoAnswer<GuildBingoRankRewards>;

// What it says stands enciphered in one member.
class GuildBingoSubmitRequest final : public Request<GuildBingoSubmitRequest> {
 public:
  static void Describe(platform::Description<GuildBingoSubmitRequest>);
  GuildBingoSubmitRequest(int mid, std::vector<std::string> items);

  struct Data {
    static void Describe(platform::Description<Data>);
    std::string uid;
    int mid = 0;
    std::vector<std::string> items;
    int seq = 0;  // no two questions are the same
  };
  std::string camt;
};
using GuildBingoSubmitResponse = GuildBingoAnswer<GuildBingoData>;

class GuildSetBingoRequest final : public Request<GuildSetBingoRequest> {
 public:
  static void Describe(platform::Description<GuildSetBingoRequest>);
  GuildSetBingoRequest(std::string guild_id, int bid, int step, std::string reward_id, int reward_cnt,
                       int reward_color)
      : Request(Command("guildBingo/setBingo")),
        guild_id(std::move(guild_id)),
        bid(bid),
        step(step),
        reward_id(std::move(reward_id)),
        reward_cnt(reward_cnt),
        reward_color(reward_color) {}

  std::string guild_id;
  int bid;
  int step;
  std::string reward_id;
  int reward_cnt;
  int reward_color;
};
struct GuildSetBingoResponse : Recv {
  static void Describe(platform::Description<GuildSetBingoResponse>);
  int code = 0;
  std::string msg;
};

}  // namespace Vestra
