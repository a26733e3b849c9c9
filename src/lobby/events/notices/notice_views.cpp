/*
 * Announces coming events in the lobby: buttons decide from dates and quests whether they stand
 * there and what a press opens, and popups choose their words and count down to the start. The
 * general button and popup read all this from the event's row. Halloween keeps its rules in static
 * methods of its popup, which its button calls, so the two can't disagree. The fan art contest has
 * no row and goes by the fixed times of its button.
 */
#include "lobby/events/notices/notice_views.h"

#include "core/constants/environment.h"
#include "core/time/time_util.h"
#include "lobby/events/lobby_event_controller.h"
#include "merge/presses.h"
#include "platform/device/device.h"
#include "platform/device/services.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_time.h"
#include "scene/text_binding.h"
#include "ui/restart/update_popup.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;

DESCRIBE(LobbyEventNoticeButton) {
  BASE(LobbyEventButton);
  FIELDS(_lobbyEventNoticeView);
}
DESCRIBE(HalloweenNoticeButton) { BASE(LobbyEventNoticeButton); }
DESCRIBE(LobbyEventNoticePopup) {
  BASE(BasePopup);
  FIELDS(_lobbyEvent, Text_RemainTime, Text_Description1, Text_Description2, Go_RemainTime);
}
DESCRIBE(HalloweenNoticePopup) { BASE(LobbyEventNoticePopup); }
DESCRIBE(LobbyFirstFanArtContestButton) { BASE(LobbyColumnButton); }

namespace {

// The start itself counts as begun. Buttons, texts and the countdown all ask here, so they change
// over at the same moment.
bool HasBegun(const GDELobbyEventData& event) { return GetGameTime() >= event.GetPointStartDate(); }

// Where there is no term the template's own words stay.
struct NoticeTerms {
  LobbyEvent event;
  std::string_view first, second;
  // Used in place of the first two once the event has begun; the second text then depends on
  // whether the player has done the start quests.
  std::string_view firstOnceBegun, secondForUnready, secondForReady;
};
constexpr NoticeTerms noticeTerms[] = {
    {LobbyEvent::Spring_0, "UISpringNotice_Desc1", "UISpringNotice_Desc2", "UISpringNotice_ClearAreaDesc1",
     "UISpringNotice_ClearAreaDesc2", "UISpringNotice_ClearAreaDesc1"},
    {LobbyEvent::Easter_0, "UIEasterNotice_Desc1", "UIEasterNotice_Desc2", "UIEasterNotice_ClearAreaDesc1",
     "UIEasterNotice_ClearAreaDesc2", "UIEasterNotice_ClearAreaDesc1"},
    {LobbyEvent::Summer_0, "UISummerNotice_Desc1", "UISummerNotice_Desc2", "UISummerNotice_ClearAreaDesc1",
     "UISummerNotice_ClearAreaDesc2", "UISummerNotice_Desc3"},
    {LobbyEvent::Anniversary1st, "UI_1stAnniversaryNoticeDesc", "", "UI_1stAnniversaryNoticeDesc2", "", ""}};

}  // namespace

// --- Buttons

const GDELobbyEventData& LobbyEventNoticeButton::Event() const {
  return *LobbyEventController::GetEventData(_lobbyEvent);
}

bool LobbyEventNoticeButton::CantEnable() {
  // Derived buttons can change the dates and the quests but not this rule: both must allow the
  // button.
  return !CanShow() || !LobbyEventController::AreCompleted(QuestID());
}
std::vector<int> LobbyEventNoticeButton::QuestID() const { return Event().StartNoticeQuest; }

bool LobbyEventNoticeButton::CanShow() const {
  using enum LobbyEventNoticeView;
  if (GetGameTime() < Event().GetNoticeStartDate() || !LobbyEventController::AfterFirstStartDate(Event()))
    return false;
  // Before the start every kind of button shows. After it the default kind goes, ShowUpdate stays,
  // and ShowCondition depends on the player.
  return !HasBegun(Event()) || _lobbyEventNoticeView == ShowUpdate ||
         (_lobbyEventNoticeView == ShowCondition && CheckShowCondition());
}

bool LobbyEventNoticeButton::CheckShowCondition() const {
  // The whole shop duration must still fit in before the shop closes. With 48 hours and a close at
  // noon on a Friday, the button last shows at noon on the Wednesday.
  return !LobbyEventController::AreCompleted(Event().StartQuest) &&
         GetGameTime() + TimeSpan::Hours(Event().ShopDuration) <= Event().GetShopEndDate();
}

void LobbyEventNoticeButton::ShowPopup() {
  // An event that names no notice has a button that does nothing.
  if (Event().NoticeName.empty()) return;
  // Before the start even a ShowUpdate button opens the plain notice, and the anniversary opens
  // its notice at any time.
  const bool asksForUpdate = _lobbyEventNoticeView == LobbyEventNoticeView::ShowUpdate &&
                             _lobbyEvent != LobbyEvent::Anniversary1st && HasBegun(Event());
  if (asksForUpdate) return UIViewController::GetView<UpdatePopup>("Update")->Show(false);
  UIViewController::ShowView(Event().NoticeName);
}

// The view kind set on the button plays no part here; Halloween compares program versions instead.
bool HalloweenNoticeButton::CanShow() const { return HalloweenNoticePopup::CanShow(); }
std::vector<int> HalloweenNoticeButton::QuestID() const { return {HalloweenNoticePopup::QuestId()}; }

void HalloweenNoticeButton::ShowPopup() {
  // Goes through TryShowAsync and not ShowView, which would leave out the seen mark and the music.
  UIViewController::GetView<HalloweenNoticePopup>("HalloweenNotice")->TryShowAsync();
}

void LobbyFirstFanArtContestButton::Construct() {
  // The times are checked again with each new day, so the button can come or go while the game is
  // running.
  TimeUtil::IntervalDay().Subscribe(this, [this] { TrySetObject(); });
}

bool LobbyFirstFanArtContestButton::CantEnable() {
  return !TimeUtil::IsInside(GetGameTime(), startTime, endTime);
}
void LobbyFirstFanArtContestButton::OnButtonClicked() { UIViewController::ShowView("1stFanArtContest"); }

// --- Popups

void LobbyEventNoticePopup::Show(bool instantAction, const ViewArguments& args) {
  const auto event = LobbyEventController::GetEventData(_lobbyEvent);
  // Without a row there is neither a text nor a start to show, so the popup stays closed.
  if (!event) return;
  BasePopup::Show(instantAction, args);
  ShowIf(Go_RemainTime, !HasBegun(*event));
  SetText(*event);
  // One that is opened later is for those who are not ready yet, and has nothing to count.
  if (!HasBegun(*event)) StartTimer(event->GetPointStartDate());
}

void LobbyEventNoticePopup::SetText(const GDELobbyEventData& event) {
  const auto terms = std::ranges::find(noticeTerms, _lobbyEvent, &NoticeTerms::event);
  // An event that isn't in the table keeps all the words of its template.
  if (terms == std::end(noticeTerms)) return;
  const auto write = [](const TextRef& text, std::string_view term) {
    if (text && !term.empty()) AppUtils::I2Format(text, term);
  };
  const bool isReady = LobbyEventController::AreCompleted(event.StartQuest);
  // For Summer after the start, the second text is UISummerNotice_Desc3 if the start quests are
  // done and UISummerNotice_ClearAreaDesc2 if they aren't.
  const std::string_view secondOnceBegun = isReady ? terms->secondForReady : terms->secondForUnready;
  write(Text_Description1, HasBegun(event) ? terms->firstOnceBegun : terms->first);
  write(Text_Description2, HasBegun(event) ? secondOnceBegun : terms->second);
}

void LobbyEventNoticePopup::StartTimer(DateTime start) {
  // The label carries the countdown: a template without one doesn't close by itself when the event
  // begins.
  if (Text_RemainTime) _timer.Start(*this, Text_RemainTime, start, {this, [this] { Close(); }});
}

void LobbyEventNoticePopup::OnStartHide() {
  BasePopup::OnStartHide();
  // TryShowAsync may have put on a track of its own, so hiding asks for the music again without
  // naming one.
  GameSoundController::Instance->PlayBGM();
  // Below another popup it goes on counting, as it comes back without being opened again.
  if (!_viewManager->Contains(*View)) _timer.Stop();
}

int HalloweenNoticePopup::QuestId() {
  // Only the first quest counts for Halloween, while other events need their whole list. An empty
  // list throws here.
  return LobbyEventController::GetEventData(LobbyEvent::Halloween_0)->StartNoticeQuest.at(0);
}

bool HalloweenNoticePopup::CanShow() {
  constexpr int firstVersionWithHalloween = 1037;
  const GDELobbyEventData& event = *LobbyEventController::GetEventData(LobbyEvent::Halloween_0);
  // Once Halloween has begun, only programs too old to have it still show the notice: 1036 does,
  // 1037 doesn't.
  return LobbyEventController::AfterFirstStartDate(event) && GetGameTime() >= event.GetNoticeStartDate() &&
         (!HasBegun(event) || GlobalVars::VersionNumber() < firstVersionWithHalloween);
}

void HalloweenNoticePopup::TryShowAsync() {
  // Nothing is awaited here, despite the name. The track is set after the popup has been shown.
  Show();
  TheSave().LobbyEventLocal->HasSeenHalloweenNotice = true;
  GameSoundController::Instance->PlayBGM(BGM::xu_wanshengjie_tanchu_huanxing);
}

DESCRIBE(FirstFanArtContestPopup) {
  BASE(BasePopup);
  FIELDS(btnFacebook, btnInstagram, urlFacebook, urlInstagram);
}

void FirstFanArtContestPopup::Construct() {
  btnFacebook->OnClick.Add(this, [this] { Facebook(); });
  btnInstagram->OnClick.Add(this, [this] { Instagram(); });
}

void FirstFanArtContestPopup::Open(const std::string& address) {
  // Shared by both buttons, whose addresses come from the described fields of the popup.
  PlayClick();
  TheDevice().OpenAddress(address);
}

}  // namespace Vestra
