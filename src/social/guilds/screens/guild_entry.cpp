/*
 * Leads the player from the lobby to the guilds and through the first steps of their tutorial. A
 * press on the lobby's button ends in GoToGuild, which first sees to a nickname and then opens
 * either the newcomer's choice or the guild screen. GoToGuild and the bubbles go by the same
 * tutorial step, so a step has to be reached before the screen that depends on it opens.
 */
#include "social/guilds/screens/guild_entry.h"

#include "backend/session/nakama_session_api.h"
#include "core/helpers/debug.h"
#include "merge/presses.h"
#include "platform/net/reachability.h"
#include "platform/object/described.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/player/profile_data_local.h"
#include "social/guilds/screens/guild_popup.h"
#include "social/profile/profile_popups.h"
#include "telemetry/analytics/events/lobby_events.h"

namespace Vestra {

using namespace platform;

bool HasNicknameForGuild(Callback<> then) {
  if (!TheSave().ProfileData->NickName.Get().empty()) return true;
  SetProfilePopup::Open(AnalyticsController::ProfilePopupOpenedBy::Tutorial_Guild, then);
  return false;
}

void GoToGuild() {
  constexpr auto enter = [] {
    // Who closes the choice without choosing still stands at GuildDescription, which is not past
    // it, and so sees the choice again next time.
    if (GuildTutorialStep() > GuildTutorialType::GuildDescription) return GuildPopup::Open();
    ReachGuildTutorialStep(GuildTutorialType::GuildDescription);
    UIViewController::ShowView("GuideGuild");
  };
  // Without a name, enter is left to the callback and must not run here as well.
  if (HasNicknameForGuild({GuildController::Instance, enter})) enter();
}

DESCRIBE(GuideGuild) {
  BASE(GuideUI);
  FIELDS(_tutorialType, list);
}

void GuideGuild::OnWake() {
  // This leaves forceHide alone, so unlike OnOff(false) it does not hold the bubble back at the
  // next OnOff(true).
  if (_buttonHide) _buttonHide->OnClick.Add(this, [this] { Object().SetActive(false); });
}

void GuideGuild::MakeRoom(float height) {
  // Only the lower edge moves: up by the bubble's height while it is active, and back to 0
  // afterwards.
  if (list) list->SetOffsets({list->OffsetMin().x, height}, list->OffsetMax());
}

void GuideGuild::OnOff(bool onOff) {
  // The old forceHide must be read before the next line replaces it. After OnOff(false), the first
  // OnOff(true) still finds it set and stays hidden but clears it; the second one can show the
  // bubble.
  const bool isDue = onOff && !forceHide && GuildTutorialStep() == _tutorialType;
  forceHide = !onOff;
  Object().SetActive(isDue);
  if (isDue) TryStartWriter();
}

DESCRIBE(GuildButton) {
  BASE(LobbyColumnButton);
  FIELDS(Image_SelectLogo, _tutorialGuild);
}

void GuildButton::Construct() {
  TheSave().Level.Subscribe(this, [this] { TrySetObject(); });
  GuildIdController::Instance->ReactiveLogo.Subscribe(this, &GuildButton::SettingLogoIcon);
  if (!CantEnable()) LoadGuildData().OwnedBy(this);
}

void GuildButton::SettingLogoIcon(int logo) {
  if (!Image_SelectLogo) return Debug::LogError("Image_SelectLogo == null");
  ShowGuildLogo(Image_SelectLogo, logo);
}

void GuildButton::SetObject(bool onOff) {
  LobbyColumnButton::SetObject(onOff);
  if (onOff) _tutorialGuild->OnOff(true);
}

// Without a connection the guild screen asks later.
Task<> GuildButton::LoadGuildData() {
  if (!IsNetworkReachable() || !NakamaSessionApi::Instance->IsAuthenticated()) co_return;
  co_await _guildManager->ReqGuildList(false);
  // The request fills the shared guild, so its logo may be read only after success. SetLogo then
  // reaches SettingLogoIcon through the subscription to ReactiveLogo.
  if (co_await _guildManager->ReqGuildInfo())
    GuildIdController::Instance->SetLogo(_guildManager->Guild().Logo);
}

void GuildButton::OnButtonClicked() {
  // This also keeps the bubble away when SetObject next turns it on.
  _tutorialGuild->OnOff(false);
  PlayClick();
  GoToGuild();
}

DESCRIBE(GuildRedBadget) {
  BASE(Component);
  FIELDS(_textCount);
}

void GuildRedBadget::OnWake() { guilds_->JoinRequestCnt.Subscribe(this, &GuildRedBadget::OnCount); }

void GuildRedBadget::OnCount(int value) {
  Write(_textCount, std::to_string(value));
  Object().SetActive(value > 0);
}

DESCRIBE(GuideGuildPopup) {
  BASE(BasePopup);
  OPERATIONS(OnCreate, OnJoin);
}

void GuideGuildPopup::OnCreate() {
  // The step is set before the guild screen opens, because a bubble compares it at the moment it
  // is switched on.
  ReachGuildTutorialStep(GuildTutorialType::CreateGuild);
  Close();
  GuildPopup::Open(GuildPopup::JoinTabType::Create);
}

void GuideGuildPopup::OnJoin() {
  ReachGuildTutorialStep(GuildTutorialType::RecommendGuild);
  Close();
  GuildPopup::Open();
}

}  // namespace Vestra
