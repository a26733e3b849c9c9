/*
 * Opens an event's calendar from a lobby button and keeps its popup filled and timed. The button
 * turns its event into a view name and uses the same name as the seen marker, so the calendar
 * opens unasked only while that marker is missing. Showing fills the entries first and then starts
 * the unlock effects; OnStartShow adds banners, marker and countdown, and OnStartHide stops the
 * countdown again. The Christmas popup puts a wait in front of this and adds entries for features
 * that are no shop groups.
 */
#include "lobby/events/calendar/calendar_popup.h"

#include "core/collections/sequences.h"
#include "core/reactive/click_streams.h"
#include "lobby/events/first_view_controller.h"
#include "lobby/events/story_waits.h"
#include "merge/board_views/widgets/rows.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/tables/event_tables.h"
#include "ui/controls/simple_scroll_rect.h"
#include "ui/screens/attention.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(LobbyEventCalendarButton) { BASE(LobbyEventButton); }
DESCRIBE(LobbyEventCalendarPopup) {
  BASE(BasePopup);
  FIELDS(_lobbyEvent, _uiItemLobbyEventCalendars, _textRemainTime, _uiBanners, _bannerRect, _goBannerItems,
         Btn_Info, Btn_InfoBG, _unlockDesc);
}
DESCRIBE(ChristmasCalendarPopup) { BASE(LobbyEventCalendarPopup); }

// --- The button

std::string LobbyEventCalendarButton::GetUIName() const {
  // An event without a calendar gets the empty name, which OnButtonClicked and StartOnEvent both
  // take as nothing to open.
  if (_lobbyEvent == LobbyEvent::Christmas_0) return "ChristmasCalendar";
  return _lobbyEvent == LobbyEvent::Summer_0 ? "SummerCalendar" : "";
}

void LobbyEventCalendarButton::OnButtonClicked() {
  if (GetUIName().empty()) return;
  // The marker is set before the view opens. The popup sets one too, but not until OnStartShow,
  // which at Christmas comes after a wait.
  SeenMarkers::Set(GetUIName());
  UIViewController::ShowView(GetUIName());
}

Task<> LobbyEventCalendarButton::StartOnEvent() {
  if (GetUIName().empty() || SeenMarkers::Has(GetUIName())) co_return;
  co_await WaitForAlice();
  co_await Seconds(1);
  co_await Attention::LaterTurn();
  // Both conditions are tested again because time has passed: the button may have been switched
  // off, or the player may have opened the calendar by hand during the waits.
  if (Object().IsSwitchedOn() && !SeenMarkers::Has(GetUIName())) OnButtonClicked();
}

// --- The popup

void LobbyEventCalendarPopup::Construct() {
  if (Btn_Info)
    OnClickSoundAsObservable(*Btn_Info).Subscribe(
        this, [] { UIViewController::ShowView("TutorialChristmasPoint"); });
  if (Btn_InfoBG) OnClickSoundAsObservable(*Btn_InfoBG).Subscribe(this, [this] { HideInfoBg(); });
}

void LobbyEventCalendarPopup::Show(bool instantAction, const ViewArguments& args) {
  _lobbyEventManager->SetEventShopGroups();
  // The loop below asks the entries for their group keys, so they must hold the groups of this
  // showing by then.
  SetItems();
  const auto newGroups = _lobbyEventManager->GetNeedToOpenFXShopGroups(_lobbyEvent);
  for (const auto& entry : _uiItemLobbyEventCalendars) {
    if (entry->Object().IsSwitchedOn() && Contains(newGroups, entry->GetGroupKey()))
      entry->StartUnlockFXAsync().OwnedBy(entry);
  }
  BasePopup::Show(instantAction, args);
}

LobbyEventCalendarPopup::Entries LobbyEventCalendarPopup::GetEntries() const {
  Entries entries;
  // The keys come from the save. One for which no group data is found is dropped, so each entry
  // made here names a group that can be looked up.
  for (std::string& group : TheSave().LobbyEventLocal->GetShopGroupKeys(NameOf(_lobbyEvent))) {
    if (LobbyEventController::GetShopGroupData(_lobbyEvent, group)) entries.push_back({std::move(group)});
  }
  return entries;
}

void LobbyEventCalendarPopup::SetItems() {
  ShowEach(_uiItemLobbyEventCalendars, GetEntries(),
           [&](CalendarGroupEntry& view, const auto& entry) { view.SetView(_lobbyEvent, entry); });
}

void LobbyEventCalendarPopup::SetBannerItems() {
  bool hasBanner = false;
  for (const auto& banner : _uiBanners) {
    ShowIf(banner, banner->IsAvailable());
    hasBanner |= banner->IsAvailable();
  }
  ShowIf(_goBannerItems, hasBanner);
  // The row is laid out after the loop has switched the banners on or off, and not at all when
  // none is available.
  if (hasBanner) _bannerRect->AssignElements();
}

void LobbyEventCalendarPopup::OnStartShow() {
  SetBannerItems();
  SetInfoShown(false);
  BasePopup::OnStartShow();
  // StartOnEvent looks for the name from GetUIName, so the view's own name has to match it for
  // this marker to count there.
  SeenMarkers::Set(View->ViewName());
  CountDownToEnd(countdown_, *this, _textRemainTime, _lobbyEvent);
}

void LobbyEventCalendarPopup::OnStartHide() {
  BasePopup::OnStartHide();
  countdown_.Stop();
}

void LobbyEventCalendarPopup::ShowInfoView(const Vector3& position, const UnlockInfo& info) const {
  if (!_unlockDesc) return;
  _unlockDesc->Object().SetPosition(position);
  _unlockDesc->ShowInfoView(info);
}

void LobbyEventCalendarPopup::SetInfoShown(bool shown) const {
  ShowIf(_unlockDesc, shown);
  ShowIf(Btn_InfoBG, shown);
}

void LobbyEventCalendarPopup::HideInfoBg() const {
  for (const auto& entry : Object().FindAllBelow<LobbyEventCalendarItemView>()) entry->OnOffFromItems(false);
}

// --- At Christmas

void ChristmasCalendarPopup::Show(bool instantAction, const ViewArguments&) {
  View->SetStartBehaviour(ViewStart::None);  // a new one would not wait
  ShowAfterNews(instantAction).OwnedBy(this);
}

Task<> ChristmasCalendarPopup::ShowAfterNews(bool instantAction) {
  co_await _lobbyEventManager->TryShowShopGroupOpenFX(_lobbyEvent);
  // The base fills the entries and shows the popup only after the wait. The caller's arguments are
  // not passed on.
  LobbyEventCalendarPopup::Show(instantAction);
}

ChristmasCalendarPopup::Entries ChristmasCalendarPopup::GetEntries() const {
  using enum LobbyEventCalendarItemData::Feature;
  Entries features{{.feature = WinterFlowers}};
  const auto season = SeasonPassData::GetData();
  // A player who first came after this season's end gets no entry for the pass, nor does anyone
  // while there is no season data.
  if (season && TheSave().FirstAccessDate <= season->GetEndDate())
    features.push_back({.feature = SeasonPass});

  Entries entries = LobbyEventCalendarPopup::GetEntries();
  // The features go in as one block behind the second group. With five groups they start at index
  // 2, with one group at index 1, and with none they are the whole list; the minimum keeps the
  // position inside the vector.
  entries.insert(entries.begin() + std::min<std::ptrdiff_t>(2, std::ssize(entries)), features.begin(),
                 features.end());
  return entries;
}

}  // namespace Vestra
