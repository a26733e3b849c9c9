/*
 * Shows guilds to a player who looks for one, in the join list and in the search popup. Both wait
 * for a request to the guild controller and then take their rows from its guildList, so that list
 * is read after the wait. A row keeps its guild and opens the info popup with it. One kind of
 * record stands for no guild at all and is drawn as a button that loads the screen anew.
 */
#include "social/guilds/screens/guild_search_views.h"

#include <algorithm>

#include "merge/presses.h"
#include "platform/object/described.h"
#include "social/guilds/screens/guild_info_views.h"
#include "social/guilds/screens/guild_popup.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GuildItemView) {
  BASE(ListCell);
  FIELDS(Text_Name, Text_MemberCnt, Image_Logo, goRequestWait);
  OPERATIONS(OnShowGuildinfo);
}

void GuildItemView::SetView(const DataGuild& guild) {
  // Kept for the tap, which comes long after the list has handed over the record.
  data = guild;
  Write(Text_Name, guild.Name);
  Write(Text_MemberCnt, Format("{}/{}", guild.MemberCnt, guild.MaxMember));
  Switch(goRequestWait, guild.JoinStatus == GuildJoinStatus::REQUEST);
  ShowGuildLogo(Image_Logo, guild.Logo);
}

void GuildItemView::OnShowGuildinfo() {
  const auto popup = UIViewController::GetView<GuildInfoPopup>("GuildInfo", false);
  popup->SetView(data).OwnedBy(popup);
}

DESCRIBE(GuildRecommendButtonItemView) {
  BASE(ListCell);
  OPERATIONS(OnSearch);
}

// Opening the screen again asks for a new list, and shows the guild itself if he has been let in
// meanwhile.
void GuildRecommendButtonItemView::OnSearch() { GuildPopup::Open(); }

DESCRIBE(Guilds_BaseListView) {
  BASE(GuildListView);
  FIELDS(refreshTemplate);
}

ListCell& Guilds_BaseListView::GetCellView(RecyclingList& list, int row) {
  // A record without an id marks the place of the refresh button. It is tested first because it
  // needs the other template, and it counts as a row, so a list with nothing else is not empty.
  if (datas[row].UniqueID.empty()) return list.TakeCell(refreshTemplate);
  auto& cell = TakeRow<GuildItemView>();
  cell.Object().SetName(Format("GuildItemView_{}", row));
  cell.SetView(datas[row]);
  return cell;
}

// Looks at the loaded rows alone. GuildPopup asks this before it checks again whether he has been
// let in.
bool Guilds_BaseListView::HasAsked() const {
  return std::ranges::count(datas, GuildJoinStatus::REQUEST, &DataGuild::JoinStatus) > 0;
}

DESCRIBE(GuildPanel_GuildJoinListView) {
  BASE(Component);
  FIELDS(uiGuildList, goListNone, _tutorialGuild);
  OPERATIONS(ShowSearch, TryHideTutorial);
}

Task<> GuildPanel_GuildJoinListView::SetViewAsync() {
  co_await guilds_->ReqGuildList(true);
  uiGuildList->SetView(guilds_->guildList);
  Switch(goListNone, uiGuildList->IsEmpty());
}

void GuildPanel_GuildJoinListView::ShowSearch() {
  UIViewController::GetView<GuildSearchPopup>("GuildSearch", false)->SetView();
}

void GuildPanel_GuildJoinListView::TryHideTutorial() {
  ReachGuildTutorialStep(GuildTutorialType::CreateGuild);
  _tutorialGuild->OnOff(false);
}

DESCRIBE(GuildSearchPopup) {
  BASE(BasePopup);
  FIELDS(_inputFieldGuildName, uiViewGuildSearchList, goSearchNone);
  OPERATIONS(OnSearchGuild);
}

void GuildSearchPopup::SetView() {
  uiViewGuildSearchList->SetView({});
  Switch(goSearchNone, false);
  // Emptied before Suggest starts, which shows its guilds only if the field is still empty when
  // they arrive.
  _inputFieldGuildName->SetText("");
  Show();
  Suggest().OwnedBy(this);
}

// Something to look at before he types.
Task<> GuildSearchPopup::Suggest() {
  co_await guilds_->ReqGuildSearchList("");
  // If he has typed during the wait, the suggestions are dropped, so they do not replace what he
  // searched for.
  if (_inputFieldGuildName->GetText().empty()) uiViewGuildSearchList->SetView(guilds_->guildList);
}

Task<> GuildSearchPopup::Search() {
  // A copy, so typing during the wait does not change what is asked for.
  const std::string name = _inputFieldGuildName->GetText();
  if (name.empty()) {
    ShowToast("UIGuild_SearchEmpty");
    _inputFieldGuildName->MarkWrong();
  } else {
    co_await guilds_->ReqGuildSearchList(name);
    uiViewGuildSearchList->SetView(guilds_->guildList);
  }
  // Reached on both ways. After an empty name the list is as it was, so suggestions still on show
  // keep the sign off.
  Switch(goSearchNone, uiViewGuildSearchList->IsEmpty());
}

}  // namespace Vestra
