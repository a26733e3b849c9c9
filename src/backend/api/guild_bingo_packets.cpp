#include "backend/api/guild_bingo_packets.h"

#include <limits>

#include "core/codecs/crypto_util.h"
#include "platform/object/random.h"

namespace Vestra {

using namespace platform;

template <class Data>
void GuildBingoAnswer<Data>::Describe(Description<GuildBingoAnswer> described) {
  BASE(Recv);
  FIELDS(code, msg, data);
}
template struct GuildBingoAnswer<GuildBingoData>;
template struct GuildBingoAnswer<GuildBingoRankData>;
template struct GuildBingoAnswer<GuildBingoRankRewards>;

DESCRIBE(GuildBingoInfoRequest) {
  FIELDS(uid);
  DescribeSender(described);
}
DESCRIBE(GuildBingoRankRequest) {
  FIELDS(uid);
  DescribeSender(described);
}
DESCRIBE(GuildBingoRewardBingoRequest) {
  FIELDS(uid, step, claim);
  DescribeSender(described);
}
DESCRIBE(GuildBingoRewardRankRequest) {
  FIELDS(uid, step, claim);
  DescribeSender(described);
}
DESCRIBE(GuildBingoRankRewards) { FIELDS(myRank, rewardInfo, stepRewardInfo); }
DESCRIBE(GuildBingoSubmitRequest) {
  FIELDS(camt);
  DescribeSender(described);
}
DESCRIBE(GuildBingoSubmitRequest::Data) { FIELDS(uid, mid, items, seq); }
DESCRIBE(GuildSetBingoRequest) {
  FIELDS(guild_id, bid, step, reward_id, reward_cnt, reward_color);
  DescribeSender(described);
}
DESCRIBE(GuildSetBingoResponse) {
  BASE(Recv);
  FIELDS(code, msg);
}

GuildBingoSubmitRequest::GuildBingoSubmitRequest(int mid, std::vector<std::string> items)
    : Request(Command("guildBingo/submit")) {
  const Data data{UserID, mid, std::move(items), RandomInt(0, std::numeric_limits<int>::max())};
  camt = CryptoUtil::EncryptAES_Bingo(platform::ToJson(data));
}

}  // namespace Vestra
