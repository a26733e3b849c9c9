/*
 * Runs the guild screen, which has one face for players without a guild and one for members. Open
 * leads to SetView, which loads the data, picks the face by the player's guild id and leaves the
 * first page in duePage_. SetTabController uses that page up, at once if the screen is shown and
 * otherwise from OnStartShow. Since a wait can change the membership, the guild id is read again
 * after loading, and a change leads back through Open. The chat, the energy button and the
 * tutorial bubbles each have one method that works out their state afresh.
 */
#include "social/guilds/screens/guild_popup.h"

#include <algorithm>

#include "backend/social/guild_help_list_controller.h"
#include "core/text/blanks.h"
#include "merge/presses.h"
#include "platform/device/service_memory.h"
#include "platform/device/services.h"
#include "platform/net/reachability.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/social/guild_local.h"
#include "scene/game_time.h"
#include "social/common/social_widgets.h"
#include "social/guilds/bingo/bingo_popup.h"
#include "social/guilds/chat/chat_controller.h"
#include "social/guilds/chat/chat_list_view.h"
#include "social/guilds/screens/guild_energy_popup.h"
#include "social/guilds/screens/guild_info_views.h"
#include "social/guilds/screens/guild_search_views.h"
#include "social/guilds/screens/guild_settings_views.h"
#include "telemetry/analytics/events/social_events.h"
#include "ui/popups/indicator.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GuildPopup) {
  BASE(BasePopup);
  FIELDS(goPanelJoin, goPanelGuild, ScrollRectJoin, ScrollRectGuild, uiGuildJoinList, uiGuildInfo,
         uiGuildCreate);
  FIELDS(uiGuildChatList, _uiViewGuildEmoticonView, goChatView, inputFieldChat, goChatInputField, goChatBtns);
  FIELDS(goServerConnecting, Btn_ChatDown, goEnergeOn, goEnergeOff, goEnergeDisable, TxtRequestTime,
         _tutorialRequestEnergy);
  OPERATIONS(OnBtnChat, OnBtnEmoticon, OnBtnChatDown, OnBtnEnergy, OnBtnEnergyDisable, OnBtnEnergyDelay);
}

void GuildPopup::Construct() {
  // Taken before anything raises the chat, because RaiseChat and HideChatField both count from
  // this position.
  chatRest_ = goChatView->AnchoredPosition();
  inputFieldChat->OnEndEdit.Add(this, [this] {
    if (inputFieldChat->IsLeft()) return HideChatField();  // what he has begun waits there
    ChatSendOn().OwnedBy(this);
  });
  inputFieldChat->OnValueChanged.Add(this, [this](const std::string& text) {
    // The limit is in bytes, so letters of several bytes reach it sooner. The cut text is within
    // the limit, so if SetText raises this event again, the second pass changes nothing.
    if (text.size() > ChatController::mostBytes)
      inputFieldChat->SetText(CutToBytes(text, ChatController::mostBytes));
  });
  uiGuildChatList->IsScrollEnd.Subscribe(this, [this](bool isAtEnd) {
    // Reaching the end hides the button. Leaving the end does not bring it back; RefreshChat
    // decides that.
    if (isAtEnd) Switch(Btn_ChatDown, false);
  });
  chat_->JoinGuildChat.Subscribe(this, &GuildPopup::SetChatMenu);
  GuildHelpListController::GetHelpCnt().Subscribe(this, [this] { SettingRequestTimer(); });
  for (const Ref<PageView>& pages : {ScrollRectJoin, ScrollRectGuild})
    pages->OnSelectionChanged.Add(this, [this] { OnSelectionChange(); });
  constexpr float pause = 5;
  Every(pause, pause).Subscribe(this, [this] {
    // Asks again just while an answer can matter: he has no guild, looks at this screen, has a
    // request waiting in the list and is on the network.
    if (_isJoin && IsShown() && uiGuildJoinList->HasAsked() && IsNetworkReachable())
      LookWhetherLetIn().OwnedBy(this);
  });
}

void GuildPopup::Open(JoinTabType tab) {
  // Without a nickname nothing opens here. The lambda keeps the tab, so that a later call of Open
  // goes to the same page.
  if (!HasNicknameForGuild({GuildController::Instance, [tab] { Open(tab); }})) return;
  const auto screen = UIViewController::GetView<GuildPopup>(ViewName, false);
  screen->SetView(tab).OwnedBy(screen);
}

Ref<GuildPopup> GuildPopup::IfMade() { return UIViewController::CheckView<GuildPopup>(ViewName); }

Task<> GuildPopup::SetView(JoinTabType tab) {
  co_await SetViewAsync();
  // Read after the wait, since loading may have let him in or shown him to be out.
  _isJoin = PlayerGuildId().empty();
  Switch(goPanelJoin, _isJoin);
  Switch(goPanelGuild, !_isJoin);
  uiGuildCreate->Show();
  uiGuildChatList->Show();
  duePage_ = _isJoin ? static_cast<int>(tab) : static_cast<int>(GuildTabType::Chat);
  // There are three cases. A shown screen turns to its page now; one that is already with the view
  // manager does it in OnStartShow; any other is handed over by Show.
  if (IsShown()) {
    SetTabController();
  } else if (!_viewManager->Contains(*View)) {
    Show(true);
  }
  if (!_isJoin) co_await chat_->ReConnect(false);
}

// The list may tell that the player has been let in, and the members that he has not, or not any more.
Task<> GuildPopup::SetViewAsync() {
  // The id is tested three times because each wait can change it. Someone let in by the list goes
  // on to load the members, and someone the members no longer know gets the join list after all.
  const auto busy = _indicator->ScopeLock();
  if (PlayerGuildId().empty()) co_await uiGuildJoinList->SetViewAsync();
  if (PlayerGuildId().empty()) co_return;
  co_await uiGuildInfo->SetViewAsync();
  guilds_->GuildChatRefresh();
  uiGuildChatList->SetViewAsync();
  if (PlayerGuildId().empty()) co_await uiGuildJoinList->SetViewAsync();
}

// Nobody tells him: only members hear what their guild says.
Task<> GuildPopup::LookWhetherLetIn() {
  co_await uiGuildJoinList->SetViewAsync();
  // Open loads everything again and swaps the faces, as _isJoin is set nowhere but in SetView.
  if (!PlayerGuildId().empty()) Open();
}

void GuildPopup::OnStartShow() {
  BasePopup::OnStartShow();
  SettingRequestTimer();
  SetTabController();
}

void GuildPopup::OnStartHide() {
  _uiViewGuildEmoticonView->Hide();
  BasePopup::OnStartHide();
}

void GuildPopup::SetTabController() {
  PageView& pages = _isJoin ? *ScrollRectJoin : *ScrollRectGuild;
  // Collected before the jump, since the face may have been switched on just now.
  pages.CollectPages();
  // The exchange empties duePage_, so a page is jumped to once and a later showing leaves him
  // where he was. The optional tells "no page due" from page 0.
  if (const auto page = std::exchange(duePage_, std::nullopt)) pages.JumpTo(*page);
  OnSelectionChange();
  RefreshChat(false);
}

void GuildPopup::OnSelectionChange() {
  // Page events can arrive while the screen is not shown. SetTabController calls this again when
  // it is.
  if (!IsShown()) return;
  const auto guide = [](GuideGuild& bubble, bool isOnPage) {
    if (isOnPage) return bubble.OnOff(true);
    // Leaving the page just puts the bubble out of sight. OnOff(false) is for when the step has
    // been reached, as in OnBtnEnergy.
    bubble.Object().SetActive(false);
  };
  // The enums follow the order of the pages, so an index converts directly; moving a page means
  // changing its enum too.
  const auto joinTab = static_cast<JoinTabType>(ScrollRectJoin->SelectedIndex());
  const auto guildTab = static_cast<GuildTabType>(ScrollRectGuild->SelectedIndex());
  guide(uiGuildJoinList->Guide(), _isJoin && joinTab == JoinTabType::Join);
  guide(uiGuildCreate->Guide(), _isJoin && joinTab == JoinTabType::Create);
  guide(*_tutorialRequestEnergy,
        !_isJoin && guildTab == GuildTabType::Chat && !goChatInputField->IsSwitchedOn());
}

// --- The chat

void GuildPopup::SetChatMenu(bool show) {
  // Either the buttons or the connecting sign is on. The emoticons close in both cases, so none
  // can be picked while the chat connects.
  Switch(goChatBtns, show);
  Switch(goServerConnecting, !show);
  _uiViewGuildEmoticonView->Hide();
}

void GuildPopup::RefreshChat(bool keep) {
  if (!IsShown() || _isJoin) return;
  // Asked before the list is rebuilt, because new lines change which one is last. With keep, a
  // reader at the end moves on with the talk, and one further up stays there and gets the button
  // down.
  const bool follows = !keep || uiGuildChatList->IsShowLastMessage();
  uiGuildChatList->SetViewAsync();
  if (follows) uiGuildChatList->ScrollMoveToLast();
  Switch(Btn_ChatDown, !follows && !uiGuildChatList->IsShowLastMessage());
}

void GuildPopup::AddHisstoryChat() { uiGuildChatList->AddChatHistory(); }
void GuildPopup::RemoveChatData(const Ptr<IGuildChatData>& record) { uiGuildChatList->RemoveData(record); }
void GuildPopup::RefreshGuildMember() { uiGuildInfo->RefreshGuildMember(); }

Task<> GuildPopup::LoadMembers() {
  co_await uiGuildInfo->SetViewAsync();
  guilds_->GuildChatRefresh();
  RefreshChat(true);
  // Contains and not IsShown, so a screen waiting below another popup is changed as well, while
  // one that has been closed is not opened again.
  if (PlayerGuildId().empty() && _viewManager->Contains(*View)) Open();  // he is none of them any more
}

void GuildPopup::OnBtnChat() {
  Switch(goChatInputField, true);
  OnSelectionChange();  // the field has taken the place of the button that the bubble explains
  if (TheDevice().HasScreenKeyboard()) RaiseChat();
  inputFieldChat->Focus();
}

// A long talk rises above the keyboard.
void GuildPopup::RaiseChat() {
  constexpr float freeHeight = 511.4f, highest = 670;
  // Content 800 high rises by 288.6; at 500 it still fits and stays; at 1300 the rise stops at
  // 670.
  const float rise = std::clamp(uiGuildChatList->Scroller().Content().Height() - freeHeight, 0.0f, highest);
  goChatView->SetAnchoredPosition(chatRest_ + Vector2{0, rise});
}

Task<> GuildPopup::ChatSendOn() {
  // Text of blanks alone is not sent, but the field is still emptied and closed below.
  const std::string message = WithoutBlanksAround(inputFieldChat->GetText());
  if (!message.empty()) {
    co_await chat_->Send(message);
    AnalyticsController::LogEvent_GUILD_CHAT(guilds_->Guild(), message);
  }
  inputFieldChat->SetText("");
  HideChatField();
}

void GuildPopup::HideChatField() {
  Switch(goChatInputField, false);
  goChatView->SetAnchoredPosition(chatRest_);
  // Has to follow the switch above, since the energy bubble may return only when the field is off.
  OnSelectionChange();
}

void GuildPopup::OnBtnEmoticon() { _uiViewGuildEmoticonView->SetView(); }

void GuildPopup::SendEmoticon(int index) {
  // Goes out as an ordinary message such as "Emoticon_3". The controller owns the task, so sending
  // is not tied to this screen.
  ChatController::Instance->Send(Format("Emoticon_{}", index)).OwnedBy(ChatController::Instance);
}

// --- Asking for energy

void GuildPopup::SettingRequestTimer() {
  constexpr std::size_t mostWaitingHelps = 3;
  const DateTime end = TheSave().Guild->GetHelpTime() + TimeSpan::Hours(24);
  // Three waiting helps are still allowed; the fourth makes it full.
  const bool isFull = GuildHelpListController::GetHelps().size() > mostWaitingHelps;
  const bool isCooling = !isFull && end > AppUtils::GetGameTime();
  Switch(goEnergeDisable, isFull);
  Switch(goEnergeOff, isCooling);
  Switch(goEnergeOn, !isFull && !isCooling);
  // Also ends a countdown left from an earlier call, when the list has become full or the time is
  // up.
  if (!isCooling) return tabTimer.Stop();
  // Looks again one second after the end, which gives the game time room to pass it; the same
  // method then turns the button on.
  const auto timeUp = [this] { InSeconds(1, this, [this] { SettingRequestTimer(); }); };
  tabTimer.Start(*this, TxtRequestTime, end, {this, timeUp}, {.form = TimeForm::Starter});
}

void GuildPopup::OnBtnEnergy() {
  ReachGuildTutorialStep(GuildTutorialType::Over);
  _tutorialRequestEnergy->OnOff(false);
  // The button stays on while the request is under way, so the flag keeps a second tap from
  // sending another.
  if (!isAsking_) RequestEnergy().OwnedBy(this);
}

// The button cools down when the request comes back through the chat.
Task<> GuildPopup::RequestEnergy() {
  isAsking_ = true;
  // Runs however the coroutine ends, so a failed request does not block the button for good. The
  // Ref is tested because the screen may be gone by then.
  const Finally done([screen = Ref(*this)] {
    if (screen) screen->isAsking_ = false;
  });
  SaveEverywhere();  // the guild tells of the helps for his last request only
  // Each request gets an id of its own, which tells it from his earlier ones.
  const HelpVerifyor request{PlayerUid(), "", NewGuid()};
  co_await chat_->SendCustomMessage(ChatMessageType::REQ_ENERGY, request);
  AnalyticsController::LogEvent_GUILD_ENERGY_REQUEST(guilds_->Guild());
}

void GuildPopup::OnBtnEnergyDisable() {
  ShowToast("UIGuildEnergy_Full");
  UIViewController::ShowView(GuildEnergyPopup::ViewName);
}
void GuildPopup::OnBtnEnergyDelay() { ShowToast("UIGuildEnergy_Delay"); }

// --- Its parts

DESCRIBE(Guild_TabControllerView) { BASE(MagneticScrollTabController); }

void Guild_TabControllerView::OnTabClicked(int tabIndex) {
  constexpr int ranking = 2;
  // Returns before the base hears of the tap, so the tab that was chosen stays chosen.
  if (tabIndex == ranking) return ShowToast("UIGuildRanking_Notice");
  MagneticScrollTabController::OnTabClicked(tabIndex);
}

DESCRIBE(Guild_AnnouncementView) {
  BASE(Component);
  FIELDS(_chatRect);
  OPERATIONS(Go);
}

void Guild_AnnouncementView::OnWake() {
  // The subscription has to go on while this object is switched off, or a later start of the event
  // could not bring it back.
  GuildBingo::IsEventEnabled().Subscribe(this, [this](bool runs) {
    constexpr float gap = 16;
    Object().SetActive(runs);
    // Moves the top edge of the chat down: a height of 120 gives -136, and 0 gives the room back.
    _chatRect->SetOffsets(_chatRect->OffsetMin(),
                          {0, runs ? -RectTransform::Of(Object()).Height() - gap : 0});
  });
}

void Guild_AnnouncementView::Go() { GuildBingoPopup::Open(); }

DESCRIBE(Guild_EmoticonViewView) {
  BASE(Component);
  FIELDS(_uiItemGuildEmoticons);
  OPERATIONS(Hide);
}

void Guild_EmoticonViewView::OnWake() {
  for (int number = 0; const Ref<EmoticonItemView>& cell : _uiItemGuildEmoticons) {
    // Each button captures its own number by value, counted from 1, so the first one sends 1.
    cell->Object().Find<Button>()->OnClick.Add(this, [this, chosen = ++number] {
      GuildPopup::SendEmoticon(chosen);
      Hide();
    });
  }
}

void Guild_EmoticonViewView::SetView() {
  Object().SetActive(true);
  // Counts from 1 as OnWake does; the two have to agree, or a cell would show another emoticon
  // than it sends.
  for (int number = 0; const Ref<EmoticonItemView>& cell : _uiItemGuildEmoticons) cell->SetTrigger(++number);
}

}  // namespace Vestra
