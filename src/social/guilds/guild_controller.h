#pragma once

#include "backend/social/guild_records.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/loop/task.h"
#include "platform/object/implements.h"
#include "platform/stream/property.h"
#include "social/guilds/chat/chat_records.h"
#include "social/guilds/guild_data.h"

namespace Vestra {

class UserData;

// What the player knows of the guilds, and what he does to his membership and to that of others. A request
// that fails changes nothing.
class GuildController final : public platform::Implements<platform::IInitialize> {
 public:
  static inline platform::Ref<GuildController> Instance;
  static constexpr int GUILD_LOG = 42;  // logos, from 1 on
  static constexpr int OpeningLevel = 6;
  static constexpr int FoundingPrice = 50;  // diamonds

  GuildController() { Instance = *this; }
  void Initialize() override;

  std::vector<DataGuild> guildList;  // of the last list or search
  GuildInfoData guildInfoData;
  const DataGuild& Guild() const { return guildInfoData.guild; }
  const std::vector<GuildMemberData>& GuildMemberList() const { return guildInfoData.listGuildMember; }

  bool IsGuildOpened() const;
  platform::Stream<bool> ObsGuildOpened() const;
  static std::string_view GetGuildToastMessageKey(EnumErrorCode code);

  // --- Members of the loaded guild. A stranger is a plain member of whom nothing is known.
  bool IsInMember(std::string_view uid) const { return !FindMember(uid).UID.empty(); }
  GuildMemberType FindMemberType(std::string_view uid) const { return FindMember(uid).Type; }
  int FindMemberLevel(std::string_view uid) const { return FindMember(uid).Level; }
  int FindMemberPic(std::string_view uid) const { return FindMember(uid).ProfileImage; }
  int FindMemberHelpedCount(std::string_view uid, std::string_view requestMessageKey) const;
  bool PlayerLeads() const;  // as leader or sub-leader
  void InitGuildInfo();
  void ForgetOwnGuild();  // the player is no member any more

  // --- What was said, the oldest first
  std::vector<platform::Ptr<IGuildChatData>> dicGuildChatList;
  platform::Property<int> JoinRequestCnt;

  static bool IsEmoticon(std::string_view text);
  void GuildChatRefresh();                               // only leaders keep requests to join
  bool AbleJoinRequestUser(std::string_view uid) const;  // true: he needs no further request
  void RemoveJoinReq(std::string_view uid);
  void CheckJoinRequestCnt();
  void RemoveEnergyReq(std::string_view uid);
  platform::Ref<GuildChatEnergyData> FindEnergyRequestOf(std::string_view uid) const;
  platform::Ref<GuildChatEnergyData> FindEnergyRequestUser(const SendExtraArgs& param) const;
  platform::Ref<GuildChatPackageData> FindPackage(const SendExtraArgs& param) const;

  // --- Requests
  platform::Task<> ReqGuildList(bool hasRecommended);
  platform::Task<> ReqGuildSearchList(std::string guildName);
  platform::Task<bool> ReqGuildInfo(std::string guildID = {});  // without an id: of the player's own
  platform::Task<CreateGuildResponse> ReqGuildCreate(CreateGuildRequest request);
  platform::Task<> FinishFounding();  // one of which the answer was lost
  platform::Task<> ReqGuildJoin(std::string guildID);
  platform::Task<> ReqGuildLeave();
  platform::Task<bool> ReqAcceptJoinUser(std::string targetID, std::string notificationId);
  platform::Task<bool> ReqRejectJoinUser(std::string targetID, std::string notificationId);
  platform::Task<> ReqSubLeader(std::string guildID, std::string targetUserID);
  platform::Task<> ReqSubLeaderCancle(std::string guildID, std::string targetUserID);
  platform::Task<> ReqBan(std::string guildID, std::string targetUserID);
  static platform::Task<bool> ConsumeNotifications(std::vector<std::string> ids);

  // --- The bingo
  void JoinToGuild(std::string_view id);
  static bool IsBingoEmpty();
  platform::Task<> TrySetBingoData();

 private:
  const GuildMemberData& FindMember(std::string_view uid) const;
  platform::Task<> ExplainMissingGuild(std::string guildID);
  platform::Task<> ExplainRefusedDeed(std::string targetUserID);
  void AskForNextBingo();
  static void PayForGuild();

  platform::Need<UserData> _userData;
  platform::DateTime nextBingoQuestion_;
};

const std::string& PlayerUid();
const std::string& PlayerGuildId();  // empty without a guild

// How far the player has come with the guilds. It never goes back.
ENUM(GuildTutorialType, ClickGuildButton, GuildDescription, RecommendGuild, CreateGuild, JoinGuild, Request,
     Over);
GuildTutorialType GuildTutorialStep();
void ReachGuildTutorialStep(GuildTutorialType step);

}  // namespace Vestra
