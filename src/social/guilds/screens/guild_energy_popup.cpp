/*
 * Shows the energy that members of the guild have sent and pays it out, one help at a time or all
 * together. GuildHelpListController holds the helps; the popup subscribes to their count and
 * rebuilds its list from them in Refresh. A row passes its help to the popup's Claim, and both
 * Claim and OnAddAll pay through TakeHelps, the one place here that adds the energy and removes
 * the helps.
 */
#include "social/guilds/screens/guild_energy_popup.h"

#include "backend/social/guild_help_list_controller.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/get_effect.h"
#include "platform/net/reachability.h"
#include "platform/object/described.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/social/guild_local.h"
#include "social/guilds/chat/chat_controller.h"
#include "social/guilds/screens/guild_entry.h"

namespace Vestra {

using namespace platform;

// Paid and remembered in one step, so that nothing pays it again.
static void TakeHelps(std::vector<GuildEnergyData> helps) {
  // The parameter has to be a copy: OnAddAll passes the list's own records, and removing a help
  // can set off Refresh, which fills that list anew while this loop still runs.
  for (const GuildEnergyData& help : helps) {
    TheSave().Guild->AddReceivedHelp(help.MessageId, help.Uid);
    GuildHelpListController::RemoveGetHelpMembers(help);
  }
  // Three helps give 3 * 10 = 30. The save comes last, so that it holds the energy together with
  // the marks of what was received.
  EnergyController::Instance->AddEnergy(static_cast<int>(helps.size()) * GuildEnergyPopup::EnergyOfHelp);
  SaveEverywhere();
}

// They come through the chat, which nobody may have opened since the start.
static Task<> HearOfHelps() {
  // The loaded guild may be another one that the player has looked at; then his own is loaded
  // first.
  if (!GuildController::Instance->IsInMember(PlayerUid())) co_await GuildController::Instance->ReqGuildInfo();
  co_await ChatController::Instance->ReConnect(false);
}

DESCRIBE(FreeGuildEnergyItemView) {
  BASE(ListCell);
  FIELDS(txtName, face, Btn_AddEnergy, goEnergy);
  OPERATIONS(OnAddEnergy);
}

void FreeGuildEnergyItemView::SetView(const GuildEnergyData& help) {
  data = help;
  // The level among the loaded members goes first; without one above 0, the level in the help
  // itself is shown.
  const int level = GuildController::Instance->FindMemberLevel(help.Uid);
  Write(txtName, help.Name);
  face->SetView(help.UserPic, level > 0 ? level : help.Level, GuildMemberType::Member);
  Btn_AddEnergy->SetInteractable(help.Able);
}

void FreeGuildEnergyItemView::OnAddEnergy() {
  const auto popup = UIViewController::CheckView<GuildEnergyPopup>(GuildEnergyPopup::ViewName);
  // The popup owns the task and not this row, since taking the help rebuilds the list, and the row
  // may be reused while the energy still flies.
  popup->Claim(data, goEnergy->Position()).OwnedBy(popup);
}

DESCRIBE(Guild_EnergyListView) { BASE(GuildListView); }

ListCell& Guild_EnergyListView::GetCellView(RecyclingList&, int row) {
  auto& cell = TakeRow<FreeGuildEnergyItemView>();
  cell.Object().SetName(Format("UIItem_Free_Energy{}", row));
  cell.SetView(datas[row]);
  return cell;
}

DESCRIBE(GuildEnergyPopup) {
  BASE(BasePopup);
  FIELDS(goLocked, goJoin, goEnergy, goEnergyEmpty, goEnergyTotal, BtnAddAll, TxtTotalEnergyAmount);
  FIELDS(_textGuildOpenLevel, uiViewGuildEnergyList);
  OPERATIONS(OnAddAll, OnGoToGuild);
}

void GuildEnergyPopup::Construct() {
  Say(_textGuildOpenLevel, "UIGuildEnergy_JoinGuildLevel", GuildController::OpeningLevel);
  GuildHelpListController::GetHelpCnt().Subscribe(this, [this] { Refresh(); });
}

void GuildEnergyPopup::OnStartShow() {
  BasePopup::OnStartShow();
  // Who is already in a guild gets in below the opening level too.
  const bool isOpen =
      TheSave().Level.Get() >= GuildController::OpeningLevel || GuildIdController::Instance->IsGuildJoined;
  // Helps that still wait keep the energy page open for a player without a guild. Of the three
  // pages below exactly one is on.
  const bool hasHelpers = !PlayerGuildId().empty() || !GuildHelpListController::GetHelps().empty();
  Switch(goLocked, !isOpen);
  Switch(goJoin, isOpen && !hasHelpers);
  Switch(goEnergy, isOpen && hasHelpers);
  Refresh();
  if (!PlayerGuildId().empty() && IsNetworkReachable()) HearOfHelps().OwnedBy(ChatController::Instance);
}

void GuildEnergyPopup::Refresh() {
  std::vector<GuildEnergyData> helps = GameGuildUtils::ConvertData(GuildHelpListController::GetHelps());
  // The conversion has made every help able; while a claim runs, the rows are shown but cannot be
  // pressed.
  for (GuildEnergyData& help : helps) help.Able = !isLocked_;
  uiViewGuildEnergyList->SetView(helps);
  Write(TxtTotalEnergyAmount, std::to_string(helps.size() * EnergyOfHelp));
  Switch(goEnergyEmpty, helps.empty());
  Switch(goEnergyTotal, !helps.empty());
  BtnAddAll->SetInteractable(!helps.empty());
}

Task<> GuildEnergyPopup::Claim(GuildEnergyData help, Vector3 from) {
  // Reads the old value and sets the lock at once, so a second press during the flight returns
  // here and pays nothing.
  if (std::exchange(isLocked_, true)) co_return;
  // Paid before the wait, so the energy does not depend on the effect reaching its end. The rows
  // become pressable again only with the Refresh after the lock is lifted.
  TakeHelps({help});
  co_await GetEffectController::Instance->GetWait(ItemType::huoli_01, from, true);
  isLocked_ = false;
  Refresh();
}

void GuildEnergyPopup::OnAddAll() {
  if (uiViewGuildEnergyList->IsEmpty()) return;
  // The position is read before paying, because the payment can empty the list and hide the total.
  GetEffectController::Instance->Get(ItemType::huoli_01, TxtTotalEnergyAmount->Object().Position(), true);
  TakeHelps(uiViewGuildEnergyList->Helps());
}

void GuildEnergyPopup::OnGoToGuild() { GoToGuild(); }

}  // namespace Vestra
