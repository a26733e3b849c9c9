/*
 * Shows a guild with its members and takes the player through joining or leaving it. The views
 * share the guild that GuildController loaded last: a request fills it, and the summary, the
 * questions and the rules for joining read it, so the request has to be finished before they are
 * written. GuildInfoPopup checks the player's status and the rules, then GuildJoinCheckPopup asks
 * him and sends the request, and the guild screen is opened anew afterwards. The popups hold the
 * busy indicator while they wait.
 */
#include "social/guilds/screens/guild_info_views.h"

#include "merge/presses.h"
#include "platform/object/described.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "social/guilds/bingo/guild_bingo.h"
#include "social/guilds/chat/chat_controller.h"
#include "social/guilds/screens/guild_popup.h"
#include "ui/popups/indicator.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GuildSummaryView) {
  BASE(Component);
  FIELDS(uiGuildMemberList, Txt_Name, Txt_Info, Txt_Type, Txt_MinLevel, Txt_GuildMember, Txt_Score,
         Image_Logo);
}

void GuildSummaryView::SetView(const GuildInfoData& info) {
  const DataGuild& guild = info.guild;
  Write(Txt_Name, guild.Name);
  Write(Txt_Info, guild.Comment);
  Write(Txt_Type, GuildTypeConvertToString::ToName(guild.Type));
  Write(Txt_MinLevel, GuildLevelText(guild.MinimumLevel));
  Write(Txt_Score, std::to_string(guild.GuildScore));
  // Counts the loaded members and not MemberCnt: twelve of them read 12/30.
  Write(Txt_GuildMember, Format("{}/{}", info.listGuildMember.size(), guild.MaxMember));
  ShowGuildLogo(Image_Logo, guild.Logo);
  uiGuildMemberList->SetView(info.listGuildMember);
}

DESCRIBE(GuildPanel_GuildInfoView) {
  BASE(Component);
  FIELDS(summary, Btn_GuildEdit);
  OPERATIONS(OnGuildEdit, OnGuildExit, OnManaging);
}

Task<> GuildPanel_GuildInfoView::SetViewAsync() {
  // A failed request ends here, before the check for membership, so a lost connection does not
  // cost the player his guild. Only a loaded list without him does.
  if (!co_await guilds_->ReqGuildInfo()) co_return;
  if (!guilds_->IsInMember(PlayerUid())) co_return guilds_->ForgetOwnGuild();
  summary->SetView(guilds_->guildInfoData);
  Switch(Btn_GuildEdit, guilds_->PlayerLeads());
  GuildIdController::Instance->SetLogo(guilds_->Guild().Logo);
}

void GuildPanel_GuildInfoView::OnGuildEdit() { UIViewController::ShowView("GuildEdit"); }
void GuildPanel_GuildInfoView::OnGuildExit() { UIViewController::ShowView("GuildLeave"); }

void GuildPanel_GuildInfoView::OnManaging() { UIViewController::ShowView("GuildManaging"); }

// What of its rules keeps the player out, as the key of a text. Empty: nothing.
static std::string_view RuleAgainstPlayer(const DataGuild& guild) {
  // The level goes first, so it is the reason given when both rules apply. A level equal to the
  // minimum is enough; 29 members of 30 leave a place, 30 do not.
  if (guild.MinimumLevel > TheSave().Level.Get()) return "GuildErrorMessage_LevelLimit";
  if (guild.MemberCnt >= guild.MaxMember) return "GuildErrorMessage_MaxUser";
  return {};
}

DESCRIBE(GuildInfoPopup) {
  BASE(BasePopup);
  FIELDS(summary, _tutorialGuild);
  OPERATIONS(OnGuildJoin);
}

Task<> GuildInfoPopup::SetView(DataGuild guild) {
  const auto busy = _indicator->ScopeLock();
  // OnGuildJoin goes by the status in this copy, and AskAgain by its id, whatever guild is loaded
  // later.
  data = guild;
  ReachGuildTutorialStep(GuildTutorialType::JoinGuild);
  // If the guild cannot be loaded, the popup is not shown at all.
  if (!co_await guilds_->ReqGuildInfo(guild.UniqueID)) co_return;
  summary->SetView(guilds_->guildInfoData);
  Show();
  _tutorialGuild->OnOff(true);
}

void GuildInfoPopup::OnGuildJoin() {
  // Only NONE goes on to the rules below. A REQUEST may have been answered since, so it is asked
  // about again instead of being refused at once.
  switch (data.JoinStatus) {
    using enum GuildJoinStatus;
    case NONE:
      break;
    case ACCEPT:
      return;
    case REQUEST:
      AskAgain().OwnedBy(this);
      return;
    case REJECT:
      return ShowToast("GuildErrorMessage_RejectGuild");
    case BAN:
      return ShowToast("GuildErrorMessage_BanGuild");
    case LEAVE:
      return ShowToast("GuildErrorMessage_LeaveGuild");
  }
  // The rules are held against the loaded guild, which is newer than the entry from the list.
  if (const auto rule = RuleAgainstPlayer(guilds_->Guild()); !rule.empty()) return ShowToast(rule);
  ReachGuildTutorialStep(GuildTutorialType::Request);
  _tutorialGuild->OnOff(false);
  UIViewController::ShowView("GuildJoinCheck");
}

// He may have been let in since the guilds were listed.
Task<> GuildInfoPopup::AskAgain() {
  const auto busy = _indicator->ScopeLock();
  if (!co_await guilds_->ReqGuildInfo(data.UniqueID)) co_return;
  // The request has just loaded this very guild, so finding himself among its members means that
  // he was let in.
  if (!guilds_->IsInMember(PlayerUid())) {
    ShowToast("GuildErrorMessage_RequestGuild");
    co_return;
  }
  Close();
  GuildPopup::Open();
}

DESCRIBE(GuildQuestionPopup) {
  BASE(BasePopup);
  FIELDS(Txt_Name, Image_SelectLogo);
}

void GuildQuestionPopup::OnStartShow() {
  BasePopup::OnStartShow();
  Write(Txt_Name, guilds_->Guild().Name);
  ShowGuildLogo(Image_SelectLogo, guilds_->Guild().Logo);
}

DESCRIBE(GuildJoinCheckPopup) {
  BASE(GuildQuestionPopup);
  FIELDS(goCloseType);
  OPERATIONS(OnGuildJoin);
}

void GuildJoinCheckPopup::OnStartShow() {
  GuildQuestionPopup::OnStartShow();
  // In a private guild the leaders still have to accept him, so this part is shown only there.
  Switch(goCloseType, guilds_->Guild().Type == GuildType::Type_Private);
}

// What the popups in between say of the guild would be out of date.
Task<> GuildJoinCheckPopup::Join() {
  const auto busy = _indicator->ScopeLock();
  co_await guilds_->ReqGuildJoin(guilds_->Guild().UniqueID);
  if (PlayerGuildId().empty()) co_await ExplainRefusal();
  for (const char* between : {"GuildSearch", "GuildInfo"}) _viewManager->ClearStack(between);
  Close();
  GuildPopup::Open();
}

// Since he looked at it, it may have changed or gone, or another one may have let him in.
Task<> GuildJoinCheckPopup::ExplainRefusal() {
  // Copied before the requests below, which may replace the loaded guild.
  const std::string id = guilds_->Guild().UniqueID;
  co_await guilds_->ReqGuildList(false);
  // The id is looked at again because the new list may show that he has a guild by now; then there
  // is no refusal to explain.
  if (!PlayerGuildId().empty() || !co_await guilds_->ReqGuildInfo(id)) co_return;
  // If the guild has filled up from 29 to 30 meanwhile, he is told that it is full. When neither
  // rule applies, the text about a ban is left as the reason.
  const auto rule = RuleAgainstPlayer(guilds_->Guild());
  ShowToast(rule.empty() ? "GuildErrorMessage_BanGuildUser" : rule);
}

DESCRIBE(GuildLeavePopup) {
  BASE(GuildQuestionPopup);
  FIELDS(goCloseType, goLastMember);
  OPERATIONS(OnGuildLeave);
}

void GuildLeavePopup::OnStartShow() {
  GuildQuestionPopup::OnStartShow();
  // With two members or more the first part shows, with one the second, and with an empty list
  // neither.
  Switch(goCloseType, guilds_->GuildMemberList().size() > 1);
  Switch(goLastMember, guilds_->GuildMemberList().size() == 1);
  // Points enough for the bingo change the wording only. Both texts are written, though at most
  // one part is visible.
  const bool hasPrizes = GuildBingo::Instance->HasEnoughPoints();
  Say(goCloseType->Find<Text>(), hasPrizes ? "Guild_LeaveStaysBingo" : "Guild_LeaveStays");
  Say(goLastMember->Find<Text>(), hasPrizes ? "Guild_LeaveLastBingo" : "Guild_LeaveLast");
}

Task<> GuildLeavePopup::Leave() {
  const auto busy = _indicator->ScopeLock();
  // The popup stays open, with the indicator busy, until the chat controller has finished leaving.
  co_await ChatController::Instance->LeaveGuild();
  Close();
}

}  // namespace Vestra
