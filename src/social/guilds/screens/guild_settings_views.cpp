/*
 * Runs the forms in which a player founds a guild or changes its settings. GuildSettingsView is
 * the part that both forms share: SetView fills it from a DataGuild, Chosen reads it back, and
 * nothing is sent until CreateGuild or ModifyGuild does so. Level and type are picked with arrow
 * panels that step through a list of values. The logo comes from GuildLogoEditPopup, whose grid
 * shares one SelectLog property: a slot writes it, the popup hears of it and redraws the grid, and
 * OnSave passes the number back to the form.
 */
#include "social/guilds/screens/guild_settings_views.h"

#include <algorithm>

#include "backend/social/nakama_guild_api.h"
#include "core/text/blanks.h"
#include "merge/economy/fund_controller.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "social/guilds/screens/guild_popup.h"
#include "telemetry/analytics/events/social_events.h"
#include "ui/popups/indicator.h"

namespace Vestra {

using namespace platform;

DESCRIBE(SelectPanelListViewBase) {
  BASE(Component);
  FIELDS(Txt_SelectValue);
  OPERATIONS(OnPrevValue, OnNextValue);
}
DESCRIBE(GuildLevelSelectPanelListView) { BASE(SelectPanelListViewBase); }
DESCRIBE(GuildTypeSelectPanelListView) { BASE(SelectPanelListViewBase); }

void SelectPanelListViewBase::SetView(int index) {
  const auto count = static_cast<int>(Values().size());
  // Adding the count first keeps the remainder from going negative: with 12 levels, -1 gives (-1 +
  // 12) % 12 = 11, the last one, and 12 gives 0, the first.
  _selectIndex = (index + count) % count;
  Write(Txt_SelectValue, TextOf(GetSelectValue()));
}

void SelectPanelListViewBase::SetValue(int value) {
  const std::vector<int> values = Values();
  // For a missing value find stops at the end, so the index equals the count and SetView wraps it
  // to 0. A level of 12, which is not in the list, therefore shows as the first entry.
  SetView(static_cast<int>(std::ranges::find(values, value) - values.begin()));
}

std::vector<int> GuildTypeSelectPanelListView::Values() const {
  return {static_cast<int>(GuildType::Type_Public), static_cast<int>(GuildType::Type_Private)};
}

std::string GuildTypeSelectPanelListView::TextOf(int value) const {
  return GuildTypeConvertToString::ToName(static_cast<GuildType>(value));
}

DESCRIBE(GuildSettingsView) {
  BASE(Component);
  FIELDS(inputField_GuildDesc, Image_SelectLogo, guildType, guildLevel);
  OPERATIONS(ShowLogoEdit);
}

void GuildSettingsView::SetView(const DataGuild& guild) {
  inputField_GuildDesc->SetText(guild.Comment);
  guildType->SetValue(static_cast<int>(guild.Type));
  guildLevel->SetValue(guild.MinimumLevel);
  SetViewLogo(guild.Logo);
}

// Also serves as the callback of the logo popup. It changes the form alone; the number is kept
// because Chosen reads it from here and not from the image.
void GuildSettingsView::SetViewLogo(int logo) {
  LogoIndex = logo;
  ShowGuildLogo(Image_SelectLogo, logo);
}

DataGuild GuildSettingsView::Chosen() const {
  // Counted in UTF-16 units, so a character outside the basic plane, as many emoji are, uses up
  // two of the 50.
  constexpr int longestComment = 50;
  return {.Logo = LogoIndex,
          .MinimumLevel = guildLevel->GetSelectValue(),
          .Comment = CutToUtf16Units(inputField_GuildDesc->GetText(), longestComment),
          .Type = static_cast<GuildType>(guildType->GetSelectValue())};
}

bool GuildSettingsView::CheckLevel() const {
  // The player must meet his own minimum, equality included: at level 17 he may ask for 15, while
  // 20 brings the toast.
  if (guildLevel->GetSelectValue() <= TheSave().Level.Get()) return true;
  ShowToast("GuildCreateErrorLevel");
  return false;
}

void GuildSettingsView::ShowLogoEdit() {
  // The popup gets a callback into this form, so it need not know whether a guild is being founded
  // or edited.
  UIViewController::GetView<GuildLogoEditPopup>("GuildLogoEdit", false)
      ->SetView({this, &GuildSettingsView::SetViewLogo});
}

DESCRIBE(GuildPanel_GuildCreateView) {
  BASE(Component);
  FIELDS(inputField_GuildName, settings, _tutorialGuild);
  OPERATIONS(OnGuildCreate);
}

void GuildPanel_GuildCreateView::Show() {
  inputField_GuildName->SetText("");
  // Logo 1 is given because 0 means none in the logo grid. The other settings start from what a
  // fresh DataGuild holds.
  settings->SetView({.Logo = 1});
}

void GuildPanel_GuildCreateView::OnGuildCreate() {
  // The tutorial step is reached by the press itself, before the checks in CreateGuild, and so
  // does not depend on whether the founding succeeds.
  ReachGuildTutorialStep(GuildTutorialType::Over);
  _tutorialGuild->OnOff(false);
  CreateGuild().OwnedBy(this);
}

Task<> GuildPanel_GuildCreateView::CreateGuild() {
  constexpr int shortestName = 3, longestName = 15;
  // Blanks go first and the cut comes after, so leading blanks do not use up the 15 units. The
  // length test below then measures the very name that is sent.
  const std::string name = CutToUtf16Units(WithoutBlanksAround(inputField_GuildName->GetText()), longestName);
  if (Utf16UnitsIn(name) < shortestName) {
    inputField_GuildName->MarkWrong();
    co_return ShowToast("GuildCreateErrorNameShort");
  }
  if (!FundController::Instance->EnoughJewel(GuildController::FoundingPrice))
    co_return ShowToast("GuildCreateErrorJewel");
  // CheckLevel shows its own toast, so there is nothing to add here.
  if (!settings->CheckLevel()) co_return;

  // Taken once the local checks have passed, and held to the end of the coroutine, so it spans the
  // requests awaited below and ends on whichever path returns.
  const auto busy = _indicator->ScopeLock();
  const DataGuild chosen = settings->Chosen();
  const CreateGuildRequest request{.name = name,
                                   .desc = chosen.Comment,
                                   .open = chosen.Type == GuildType::Type_Public,
                                   .meta = {.logo = chosen.Logo, .min_level = chosen.MinimumLevel}};
  const CreateGuildResponse answer = co_await guilds_->ReqGuildCreate(request);
  if (answer.error_code != EnumErrorCode::SUCCESS) {
    // PlayerGuildId must be read after this request and not before it. If it then holds an id,
    // that guild is opened and the error is not shown.
    co_await guilds_->ReqGuildList(false);  // he may have been let into another one meanwhile
    if (!PlayerGuildId().empty()) co_return GuildPopup::Open();
    co_return ShowToast(GuildController::GetGuildToastMessageKey(answer.error_code));
  }
  // The order counts: the id is stored, the guild's data is fetched, and then the guild is joined
  // and opened. The analytics event comes last, as it reads the new guild from the controller.
  GuildIdController::Instance->SetId(answer.guild_id);
  co_await guilds_->ReqGuildInfo(answer.guild_id);
  guilds_->JoinToGuild(answer.guild_id);
  GuildPopup::Open();
  AnalyticsController::LogEvent_GUILD_CREATE(guilds_->Guild());
}

DESCRIBE(GuildEditPopup) {
  BASE(BasePopup);
  FIELDS(Txt_Name, settings);
  OPERATIONS(OnModify);
}

void GuildEditPopup::Show(bool instantAction, const ViewArguments& args) {
  // Filled from the controller's guild before the base class shows the popup, so edits that were
  // left unsaved at an earlier opening do not come back.
  Write(Txt_Name, guilds_->Guild().Name);
  settings->SetView(guilds_->Guild());
  BasePopup::Show(instantAction, args);
}

Task<> GuildEditPopup::ModifyGuild() {
  if (!settings->CheckLevel()) co_return;
  const auto busy = _indicator->ScopeLock();
  const DataGuild chosen = settings->Chosen();
  const auto answer = co_await NakamaGuildApi::Instance->ModifyGuildAsync(
      PlayerGuildId(), chosen.Comment, chosen.Type, chosen.MinimumLevel, chosen.Logo);
  // Without an answer the popup stays open and the choices remain in the form, so the player can
  // press again.
  if (!answer) co_return;
  if (answer->error_code != EnumErrorCode::SUCCESS) {  // he has been dismissed meanwhile
    ShowToast(GuildController::GetGuildToastMessageKey(answer->error_code));
    GuildPopup::Open();
    co_return Close();
  }
  // What the server sends back replaces the stored guild, not what the form holds. This must come
  // before the logo and the event, which are both read from Guild().
  guilds_->guildInfoData.guild = GameGuildUtils::ConvertData(answer->data);
  GuildPopup::Open();
  GuildIdController::Instance->SetLogo(guilds_->Guild().Logo);
  AnalyticsController::LogEvent_GUILD_CHANGE_PROFILE(guilds_->Guild());
  Close();
}

// --- The logos

DESCRIBE(Guilds_LogoListView) { BASE(GuildListView); }

int Guilds_LogoListView::GetNumberOfCells(RecyclingList&) {
  // Rounds up, so that a last row that is not full still counts: 10 logos would give (10 + 3) / 4
  // = 3 rows.
  return (GuildController::GUILD_LOG + numberOfCellsPerRow - 1) / numberOfCellsPerRow;
}

ListCell& Guilds_LogoListView::GetCellView(RecyclingList&, int row) {
  auto& cell = TakeRow<GuildLogoCellView>();
  cell.Object().SetName(Format("GuildLogoItemView_{}", row));
  cell.SetView(*this, row);
  return cell;
}

DESCRIBE(GuildLogoCellView) {
  BASE(ListCell);
  FIELDS(guildLogo);
}

void GuildLogoCellView::SetView(Guilds_LogoListView& grid, int row) {
  int number = row * Guilds_LogoListView::numberOfCellsPerRow;
  // Logo numbers start at 1, hence the increment before use: row 2 starts from 2 * 4 = 8, and its
  // slots get 9, 10, 11 and 12.
  for (const Ref<GuildLogoItemView>& slot : guildLogo) slot->SetView(grid, ++number);
}

DESCRIBE(GuildLogoItemView) {
  BASE(Component);
  FIELDS(Image_Logo, goCheck);
  OPERATIONS(OnSelect);
}

void GuildLogoItemView::SetView(Guilds_LogoListView& grid, int number) {
  grid_ = grid;
  // A slot past the last logo gets 0 and is hidden. The check mark compares the plain number,
  // which is at least 1, so a selection of 0 marks no slot.
  LogoIndex = number <= GuildController::GUILD_LOG ? number : 0;
  Object().SetActive(LogoIndex != 0);
  ShowGuildLogo(Image_Logo, LogoIndex);
  Switch(goCheck, grid.SelectLog.Get() == number);
}

void GuildLogoItemView::OnSelect() { grid_->SelectLog.Set(LogoIndex); }

DESCRIBE(GuildLogoEditPopup) {
  BASE(BasePopup);
  FIELDS(uiGuildsLogoList, Btn_Save);
  OPERATIONS(OnSave);
}

void GuildLogoEditPopup::Construct() {
  // The reload is what moves the check mark, since a slot compares itself with SelectLog only in
  // its SetView. Saving stays off until a logo is chosen, so the button does not hand 0 to the
  // form.
  uiGuildsLogoList->SelectLog.Subscribe(this, [this](int logo) {
    Btn_Save->SetInteractable(logo != 0);
    uiGuildsLogoList->ReloadData();
  });
}

void GuildLogoEditPopup::SetView(Callback<int> onChosen) {
  _Hide = std::move(onChosen);
  // Drops the choice of the last opening, so the grid starts with nothing marked, whichever logo
  // the form shows now.
  uiGuildsLogoList->SelectLog.Set(0);
  Show();
}

void GuildLogoEditPopup::OnSave() {
  // The form learns of the choice here and not while the player tries out logos; leaving without
  // saving keeps its logo.
  _Hide(uiGuildsLogoList->SelectLog.Get());
  Close();
}

}  // namespace Vestra
