/*
 * Fills the rows of the member list and runs the popups that ask before something is done to a
 * member. A tap on a row marks its uid in the list if the player stands above that member, and the
 * refreshed rows then show the edit panel for that one uid. A button closes the row again and
 * opens a popup that holds its own copy of the member's record. Confirming sends the request for
 * that uid, and the guild screen is then loaded anew if the player still has a guild.
 */
#include "social/guilds/screens/guild_members.h"

#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/player/profile_data_local.h"
#include "social/guilds/screens/guild_popup.h"
#include "ui/popups/indicator.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GuildMemberInfoItemView) {
  BASE(Component);
  FIELDS(rank, face, txtName, txtHelp, goBgMy);
}

// The index counts from 0, best place first. The record is kept because the row and the popup
// later read the uid and the role back from this card.
void GuildMemberInfoItemView::SetView(const GuildMemberData& data, int index) {
  MemberData = data;
  rank->SetViewRank(index);
  face->SetView(data.ProfileImage, data.Level, data.Type);
  Write(txtName, data.Name);
  Write(txtHelp, std::to_string(data.Help));
  Switch(goBgMy, data.UID == PlayerUid());
}

DESCRIBE(Guild_MemberListView) { BASE(GuildListView); }

void Guild_MemberListView::SetView(std::vector<GuildMemberData> members) {
  // Cleared before the rows are rebuilt, so a new set of members starts with no row open.
  selected_.clear();
  GuildRecordListView::SetView(std::move(members));
}

void Guild_MemberListView::Selected(const std::string& uid) {
  // A second call with the same uid leaves the empty text, which means that no row is open.
  selected_ = IsSelected(uid) ? "" : uid;
  Scroller().RefreshActiveCellViews();
}

ListCell& Guild_MemberListView::GetCellView(RecyclingList&, int row) {
  // TakeRow casts without a check, so cellTemplate has to hold a GuildMemberItemView.
  auto& cell = TakeRow<GuildMemberItemView>();
  cell.Object().SetName(Format("GuildItemView_{}", row));
  cell.SetView(*this, datas[row], row);
  return cell;
}

DESCRIBE(GuildMemberItemView) {
  BASE(ListCell);
  FIELDS(card, goEdit, Btn_SubLeader, Btn_SubLeaderCancle);
  OPERATIONS(OnSelect, OnSubLeader, OnSubLeaderCancle, OnBan);
}

void GuildMemberItemView::SetView(Guild_MemberListView& list, const GuildMemberData& data, int index) {
  list_ = list;
  _index = index;
  card->SetView(data, index);
  RefreshCellView();
}

void GuildMemberItemView::RefreshCellView() {
  const bool appoints = GuildController::Instance->FindMemberType(PlayerUid()) == GuildMemberType::Leader;
  const bool isAppointed = card->MemberData.Type == GuildMemberType::SubLeader;
  constexpr Vector2 forLeader{480, 124}, forSubLeader{224, 124};
  // For a player who is not the leader both subleader buttons stay off, so the panel shrinks from
  // 480 to 224.
  RectTransform::Of(*goEdit).SetSize(appoints ? forLeader : forSubLeader);
  Switch(goEdit, list_->IsSelected(card->MemberData.UID));
  Switch(Btn_SubLeader, appoints && !isAppointed);
  Switch(Btn_SubLeaderCancle, appoints && isAppointed);
}

bool GuildMemberItemView::CheckPermission() const {
  // A smaller type value is a higher role. The comparison is strict, so members of equal role
  // cannot act on each other.
  return GuildController::Instance->FindMemberType(PlayerUid()) < card->MemberData.Type;
}

void GuildMemberItemView::OnSelect() {
  if (CheckPermission()) list_->Selected(card->MemberData.UID);
}

void GuildMemberItemView::Ask(std::string_view view) {
  // Selected toggles, so a row that is open closes here before the popup comes up.
  list_->Selected(card->MemberData.UID);
  UIViewController::GetView<GuildMemberDeedPopup>(view, false)->SetView(card->MemberData, _index);
}

DESCRIBE(GuildManagingPopup) {
  BASE(BasePopup);
  FIELDS(ScrollRect, Text_MyName);
}

void GuildManagingPopup::OnStartShow() {
  BasePopup::OnStartShow();
  ScrollRect->CollectPages();
  // Pages count from 0 and the roles from 1: role 1 opens page 0, role 3 page 2. The pages have to
  // be collected before the jump.
  ScrollRect->JumpTo(static_cast<int>(GuildController::Instance->FindMemberType(PlayerUid())) - 1);
  Write(Text_MyName, TheSave().ProfileData->NickName.Get());
}

DESCRIBE(GuildMemberDeedPopup) {
  BASE(BasePopup);
  FIELDS(member);
  OPERATIONS(OnConfirm);
}
DESCRIBE(GuildSubLeaderPopup) { BASE(GuildMemberDeedPopup); }
DESCRIBE(GuildSubLeaderCanclePopup) { BASE(GuildMemberDeedPopup); }
DESCRIBE(GuildBanPopup) { BASE(GuildMemberDeedPopup); }

void GuildMemberDeedPopup::SetView(const GuildMemberData& data, int index) {
  member->SetView(data, index);
  Show();
}

Task<> GuildMemberDeedPopup::Confirm() {
  const auto busy = _indicator->ScopeLock();
  co_await Request(PlayerGuildId(), member->MemberData.UID);
  // The guild id is read again after the wait, because the request may have changed it. Open
  // fetches the members anew, which is how the change gets into the list.
  if (!PlayerGuildId().empty()) GuildPopup::Open();
  Close();
}

}  // namespace Vestra
