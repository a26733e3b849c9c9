#include "social/guilds/guild_controller.h"

#include <algorithm>

#include "backend/social/nakama_guild_api.h"
#include "core/helpers/debug.h"
#include "core/time/time_util.h"
#include "merge/economy/fund_controller.h"
#include "merge/presses.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/social/guild_local.h"
#include "scene/game_time.h"
#include "social/guilds/bingo/guild_bingo.h"
#include "social/guilds/chat/chat_controller.h"
#include "telemetry/analytics/events/social_events.h"

namespace Vestra {

using namespace platform;

using namespace AnalyticsController;

namespace {

constexpr int mostGuildsListed = 30;

template <class Record, class Test>
Ref<Record> FirstRecord(const std::vector<Ptr<IGuildChatData>>& records, Test test) {
  for (const Ptr<IGuildChatData>& record : records) {
    if (const auto found = dynamic_cast<Record*>(record.Get()); found && test(*found)) return *found;
  }
  return nullptr;
}

}  // namespace

const std::string& PlayerUid() { return UidController::Instance->Id; }
const std::string& PlayerGuildId() { return GuildIdController::Instance->Id; }

GuildTutorialType GuildTutorialStep() {
  return static_cast<GuildTutorialType>(TheSave().Guild->CurrentTutorialIndex.Get());
}

void ReachGuildTutorialStep(GuildTutorialType step) {
  if (step > GuildTutorialStep()) TheSave().Guild->CurrentTutorialIndex.Set(static_cast<int>(step));
}

void GuildController::Initialize() {
  if (GuildIdController::Instance->IsGuildJoined &&
      GuildTutorialStep() == GuildTutorialType::ClickGuildButton)
    ReachGuildTutorialStep(GuildTutorialType::Over);
  TimeUtil::IntervalRemainTime().Subscribe(this, &GuildController::AskForNextBingo);
}

bool GuildController::IsGuildOpened() const {
  return _userData->Level.Get() >= OpeningLevel || GuildIdController::Instance->IsGuildJoined ||
         GuildTutorialStep() > GuildTutorialType::GuildDescription;
}

Stream<bool> GuildController::ObsGuildOpened() const {
  return Merge(_userData->Level.Values().Signal(), _userData->Guild->CurrentTutorialIndex.Values().Signal(),
               GuildIdController::Instance->ReactiveId.Values().Signal())
      .Map([](Nothing) { return Instance && Instance->IsGuildOpened(); });
}

std::string_view GuildController::GetGuildToastMessageKey(EnumErrorCode code) {
  switch (code) {
    using enum EnumErrorCode;
    case NOT_EXIST_USER:
      return "GuildErrorMessage_NoneUser";
    case NOT_EXIST_GUILD:
      return "GuildJoinErrorLost";
    case NOT_GUILD_USER:
      return "GuildErrorMessage_NotGuildUser";
    case UNAUTHORIZED_GUILD_ACTION:
      return "GuildErrorMessage_NoPermission";
    case MAX_GUILD_USER_COUNT:
      return "GuildErrorMessage_MaxUser";
    case MAX_FREE_LIFE_COUNT:
      return "GuildErrorMessage_MaxEnergy";
    case REQUEST_LIFE_COOL_TIME:
      return "GuildErrorMessage_EnergyCoolTime";
    case NOT_EXIST_MESSAGE:
      return "GuildErrorMessage_NotExitMessage";
    case MAX_RECEIVE_COUNT:
      return "GuildErrorMessage_MaxReceiveCount";
    case ALREADY_SEND_HELP:
      return "GuildErrorMessage_AlreadySendHelp";
    case NOT_EXIST_MESSAGE_TYPE:
      return "GuildErrorMessage_NotExitMessageType";
    case ALREADY_REQUEST_MESSAGE:
      return "GuildErrorMessage_AlreadyRequestMessage";
    case BAN_GUILD_USER:
      return "GuildErrorMessage_BanGuildUser";
    case ALREADY_JOINED_GUILD_USER:
      return "GuildErrorMessage_AlreadyJoinedGuildUser";
    case GUILD_NAME_IN_USE:
      return "group name in use";
    default:
      return "error";
  }
}

// --- Members

const GuildMemberData& GuildController::FindMember(std::string_view uid) const {
  static const GuildMemberData stranger;
  const auto found = std::ranges::find(GuildMemberList(), uid, &GuildMemberData::UID);
  return found == GuildMemberList().end() ? stranger : *found;
}

int GuildController::FindMemberHelpedCount(std::string_view uid, std::string_view requestMessageKey) const {
  const GuildMemberData& member = FindMember(uid);
  return member.RequestMessageKey == requestMessageKey ? member.HelpedCount : 0;
}

bool GuildController::PlayerLeads() const { return FindMemberType(PlayerUid()) != GuildMemberType::Member; }

void GuildController::InitGuildInfo() {
  guildInfoData.listGuildMember.clear();
  dicGuildChatList.clear();
  CheckJoinRequestCnt();
}

void GuildController::ForgetOwnGuild() {
  GuildIdController::Instance->SetId("");
  GuildIdController::Instance->SetLogo(0);
  InitGuildInfo();
  ChatController::Instance->Disconnect();
}

// --- What was said

bool GuildController::IsEmoticon(std::string_view text) {
  return text == "Emoticon_1" || text == "Emoticon_2" || text == "Emoticon_3" || text == "Emoticon_4";
}

void GuildController::GuildChatRefresh() {
  if (PlayerLeads()) return;
  std::erase_if(dicGuildChatList, [](const auto& record) { return record->Type == ChatType::JoinRequest; });
  CheckJoinRequestCnt();
}

bool GuildController::AbleJoinRequestUser(std::string_view uid) const {
  return IsInMember(uid) || FirstRecord<GuildChatJoinRequestData>(dicGuildChatList, [&](const auto& request) {
           return request.SenderUID == uid;
         });
}

void GuildController::RemoveJoinReq(std::string_view uid) {
  std::erase_if(dicGuildChatList, [who = std::string(uid)](const auto& record) {
    return record->Type == ChatType::JoinRequest && record->SenderUID == who;
  });
  CheckJoinRequestCnt();
}

void GuildController::CheckJoinRequestCnt() {
  const auto isRequest = [](const auto& record) { return record->Type == ChatType::JoinRequest; };
  JoinRequestCnt.Set(static_cast<int>(std::ranges::count_if(dicGuildChatList, isRequest)));
}

void GuildController::RemoveEnergyReq(std::string_view uid) {
  const IGuildChatData* const request = FindEnergyRequestOf(uid).Get();
  std::erase_if(dicGuildChatList, [&](const auto& record) { return record.Get() == request; });
}

Ref<GuildChatEnergyData> GuildController::FindEnergyRequestOf(std::string_view uid) const {
  return FirstRecord<GuildChatEnergyData>(dicGuildChatList,
                                          [&](const auto& request) { return request.SenderUID == uid; });
}

Ref<GuildChatEnergyData> GuildController::FindEnergyRequestUser(const SendExtraArgs& param) const {
  return FirstRecord<GuildChatEnergyData>(dicGuildChatList, [&](const auto& request) {
    return request.RequestMessageKey == param.requestMessageKey;
  });
}

Ref<GuildChatPackageData> GuildController::FindPackage(const SendExtraArgs& param) const {
  return FirstRecord<GuildChatPackageData>(
      dicGuildChatList, [&](const auto& pack) { return pack.Key == param.requestMessageKey; });
}

// --- Requests

Task<> GuildController::ReqGuildList(bool hasRecommended) {
  if (const auto own = co_await NakamaGuildApi::Instance->ListGuildAsync(mostGuildsListed)) {
    guildList = GameGuildUtils::ConvertData(own->data);
    const auto joined = std::ranges::find(own->data, GuildJoinStatus::ACCEPT, &GuildData::join_status);
    if (own->error_code == EnumErrorCode::SUCCESS && joined != own->data.end()) {
      GuildIdController::Instance->SetId(joined->guild_id);
      JoinToGuild(joined->guild_id);
    }
  } else {
    Debug::LogError("GuildListRes res == nul || res.data == null");
  }
  if (!hasRecommended) co_return;
  const auto others = co_await NakamaGuildApi::Instance->SearchGuildAsync("", mostGuildsListed);
  if (!others) co_return;
  for (const GuildData& guild : others->data) {
    if (std::ranges::find(guildList, guild.guild_id, &DataGuild::UniqueID) == guildList.end())
      guildList.push_back(GameGuildUtils::ConvertData(guild));
  }
}

Task<> GuildController::ReqGuildSearchList(std::string guildName) {
  const auto found = co_await NakamaGuildApi::Instance->SearchGuildAsync(guildName, mostGuildsListed);
  if (found) guildList = GameGuildUtils::ConvertData(found->data);
}

Task<bool> GuildController::ReqGuildInfo(std::string guildID) {
  const GuildInfoRequest question{guildID.empty() ? PlayerGuildId() : guildID};
  if (question.guild_id.empty()) co_return false;
  const auto answer = co_await NakamaGuildApi::Instance->GuildInfoAsync(question);
  if (!answer || answer->error_code != EnumErrorCode::SUCCESS) {
    co_await ExplainMissingGuild(question.guild_id);
    co_return false;
  }
  guildInfoData = GameGuildUtils::ConvertData(*answer);
  co_return true;
}

// When nobody answers it may still be there, and he stays its member.
Task<> GuildController::ExplainMissingGuild(std::string guildID) {
  const auto own = co_await NakamaGuildApi::Instance->ListGuildAsync(mostGuildsListed);
  if (!own) co_return ShowToast("MailBox_NetworkFailDescription");
  ShowToast("GuildJoinErrorLost");
  const auto hasPlayer = [](const GuildData& guild) {
    return guild.guild_id == PlayerGuildId() && guild.join_status == GuildJoinStatus::ACCEPT;
  };
  if (guildID == PlayerGuildId() && std::ranges::none_of(own->data, hasPlayer)) ForgetOwnGuild();
}

// The program may be stopped, or the connection lost, after the guild was founded and before it is paid. So
// the save knows of it first.
Task<CreateGuildResponse> GuildController::ReqGuildCreate(CreateGuildRequest request) {
  _userData->Guild->UnpaidGuild = request.name;
  UserProfileSaveController::Instance->Save(true);
  const auto answer = co_await NakamaGuildApi::Instance->CreateGuildAsync(request);
  const bool isFounded = answer && answer->error_code == EnumErrorCode::SUCCESS;
  if (isFounded) {
    PayForGuild();
  } else {
    co_await FinishFounding();
  }
  co_return answer.value_or(CreateGuildResponse{{.error_code = EnumErrorCode::UNKNOWN}});
}

Task<> GuildController::FinishFounding() {
  if (_userData->Guild->UnpaidGuild.empty()) co_return;
  const auto own = co_await NakamaGuildApi::Instance->ListGuildAsync(mostGuildsListed);
  if (!own) co_return;  // the next start asks again
  const bool isFounded = std::ranges::any_of(own->data, [&](const GuildData& guild) {
    return guild.name == _userData->Guild->UnpaidGuild && guild.join_status == GuildJoinStatus::ACCEPT;
  });
  if (isFounded) co_return PayForGuild();
  _userData->Guild->UnpaidGuild.clear();
}

void GuildController::PayForGuild() {
  const int price = std::min(FoundingPrice, TheSave().GetJewel());  // he may have spent some elsewhere
  FundController::Instance->UseJewel(price, "", JewelSpent::CreateGuild);
  TheSave().Guild->UnpaidGuild.clear();
  SaveEverywhere();
}

Task<> GuildController::ReqGuildJoin(std::string guildID) {
  if (!co_await NakamaGuildApi::Instance->JoinGuildAsync(guildID)) co_return;
  _userData->Guild->UnpaidGuild.clear();  // nobody joins who has founded one
  GuildIdController::Instance->SetId(guildID);
  JoinToGuild(guildID);
  LogEvent_GUILD_JOIN(Guild());
}

Task<> GuildController::ReqGuildLeave() {
  const bool lastUser = GuildMemberList().size() == 1;
  if (co_await NakamaGuildApi::Instance->LeaveGuildAsync(PlayerGuildId(), lastUser) != EnumErrorCode::SUCCESS)
    co_return;
  ForgetOwnGuild();
  (lastUser ? LogEvent_GUILD_DELETE : LogEvent_GUILD_EXIT)(Guild());
}

Task<bool> GuildController::ReqAcceptJoinUser(std::string targetID, std::string notificationId) {
  if (!co_await NakamaGuildApi::Instance->GuildAcceptJoinUserAsync(PlayerGuildId(), targetID))
    co_return false;
  co_return co_await ConsumeNotifications({notificationId});
}

// Whom another leader has let in meanwhile it would throw out again.
Task<bool> GuildController::ReqRejectJoinUser(std::string targetID, std::string notificationId) {
  if (!co_await ReqGuildInfo()) co_return false;
  if (!IsInMember(targetID) &&
      !co_await NakamaGuildApi::Instance->GuildRejectJoinUserAsync(PlayerGuildId(), targetID))
    co_return false;
  co_return co_await ConsumeNotifications({notificationId});
}

// Since he looked at the members, he may have been dismissed, or the other one appointed.
Task<> GuildController::ExplainRefusedDeed(std::string targetUserID) {
  if (co_await ReqGuildInfo() && FindMemberType(PlayerUid()) >= FindMemberType(targetUserID))
    ShowToast("GuildErrorMessage_NoPermission");
}

Task<> GuildController::ReqSubLeader(std::string guildID, std::string targetUserID) {
  if (!co_await NakamaGuildApi::Instance->GuildSetUserCoLeaderAsync(guildID, targetUserID))
    co_return co_await ExplainRefusedDeed(targetUserID);
  LogEvent_GUILD_SELECT_SUB_LEADER(Guild(), targetUserID, 0);
}

Task<> GuildController::ReqSubLeaderCancle(std::string guildID, std::string targetUserID) {
  if (!co_await NakamaGuildApi::Instance->GuildSetUserNormalAsync(guildID, targetUserID))
    co_return co_await ExplainRefusedDeed(targetUserID);
  LogEvent_GUILD_CANCEL_SUB_LEADER(Guild(), targetUserID, 0);
}

Task<> GuildController::ReqBan(std::string guildID, std::string targetUserID) {
  if (!co_await NakamaGuildApi::Instance->GuildBanUserAsync(guildID, targetUserID))
    co_return co_await ExplainRefusedDeed(targetUserID);
  LogEvent_GUILD_FORCED_OUT(Guild(), targetUserID, 0);
}

Task<bool> GuildController::ConsumeNotifications(std::vector<std::string> ids) {
  try {
    const auto connection = co_await NakamaSessionApi::Instance->Connected();
    co_await connection.client->DeleteNotifications(connection.session, ids);
    co_return true;
  } catch (const Error& error) {
    Debug::LogErrorFormat("Consuming the notification failed: {}", error.what());
  }
  co_return false;
}

// --- The bingo

void GuildController::JoinToGuild(std::string_view id) {
  if (!id.empty()) TrySetBingoData().OwnedBy(this);
}

bool GuildController::IsBingoEmpty() { return !GuildBingo::Instance->BingoData; }

Task<> GuildController::TrySetBingoData() {
  nextBingoQuestion_ = AppUtils::GetGameTime() + TimeSpan::Minutes(1);
  if (!PlayerGuildId().empty()) co_await GuildBingo::Instance->PostGuildBingoInfo();
}

// Rounds follow each other. Who has taken part sees the result of the old one first.
void GuildController::AskForNextBingo() {
  if (PlayerGuildId().empty() || AppUtils::GetGameTime() < nextBingoQuestion_) return;
  if (!GuildBingo::Instance->IsEventPlayableTime() && !GuildBingo::Instance->IsResultDue())
    TrySetBingoData().OwnedBy(this);
}

}  // namespace Vestra
