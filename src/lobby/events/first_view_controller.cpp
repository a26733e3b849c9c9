/*
 * Decides what greets the player once the lobby is up: offers, gifts, news of events and the
 * dialogue that opens one. StartInitializeAsync waits for the scene, the quests and any
 * conversation; ShowFirst then goes through the popups in a fixed order and awaits its turn
 * between them. Some things that are not due yet get a subscription and take their turn later.
 * SeenMarkers keeps names with times in the save, which limits how often a popup returns, and
 * isDialogueDue_ holds the greetings back while a dialogue is still waiting to begin.
 */
#include "lobby/events/first_view_controller.h"

#include "backend/api/net_work_controller.h"
#include "core/collections/sequences.h"
#include "core/time/time_util.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/events/story_waits.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "lobby/passes/season/season_pass_step_controller.h"
#include "merge/economy/links/deep_link_reward_controller.h"
#include "merge/guide/guide_controller.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/shop_controller.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/game_time.h"
#include "scene/scene_game.h"
#include "scene/stage/scene_messages.h"
#include "scene/wrong_clock.h"
#include "social/guilds/bingo/bingo_popup.h"
#include "ui/game_messages.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/attention.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;

bool SeenMarkers::Has(std::string_view name) { return TheSave().FirstViewTime.Contains(name); }
// Setting a name again replaces its time, so the cool time that HasCooled measures starts over.
void SeenMarkers::Set(const std::string& name) { TheSave().FirstViewTime.Set(name, GetGameTime()); }

// A name never seen counts as cooled. With 24 hours and a view seen at 10:00, it is true again
// just after 10:00 on the next day.
bool SeenMarkers::HasCooled(std::string_view name, int hours) {
  const DateTime* seen = TheSave().FirstViewTime.Find(name);
  return !seen || GetGameTime() > *seen + TimeSpan::Hours(hours);
}

namespace {

const std::string easterGate = "Default_FrontGate_CustomBase";

bool HasEnded(const LobbyEventKey& key) {
  const DateTime end = LobbyEventController::TryGetEventEndTime(key);
  // A default DateTime stands for no known end. Without the test such an event would count as long
  // over.
  return end != DateTime() && GetGameTime() > end;
}

// The last save may tell that the device's clock was ahead. Ends that he saw then are still to come, and pay
// what he earns until they do.
void ForgetEndsToCome() {
  const DateTime now = GetGameTime();
  if (TheSave().DateTimeSave <= now || AppUtils::IsClockDead()) return;
  for (const auto& event : LobbyEventController::GetAllEventDatas()) {
    // Suppose the save was made on day 10 and it is now day 5: an event that ends on day 8 loses
    // its marker, and its end popup can come when day 8 has really passed. Events that are over by
    // now keep theirs.
    if (now < LobbyEventController::TryGetEventEndTime(event->Key))
      TheSave().FirstViewTime.Remove(event->EndPopupName);
  }
}

// Picks out an event that is still ahead and has a notice. Whether that notice may be shown yet is
// a further question, which IsNoticeDue answers, so the caller can find the event first and then
// wait.
bool IsComing(const GDELobbyEventData& event) {
  return GetGameTime() < event.GetPointStartDate() && LobbyEventController::AfterFirstStartDate(event) &&
         !event.NoticeName.empty();
}

bool IsNoticeDue(const GDELobbyEventData& event) {
  return IsComing(event) && GetGameTime() >= event.GetNoticeStartDate() &&
         LobbyEventController::AreCompleted(event.StartNoticeQuest);
}

// Both limits belong to the event: at the exact end it is still under way, and HasEnded likewise
// wants a later time.
bool IsUnderWay(const GDELobbyEventData& event) {
  return LobbyEventController::AfterFirstStartDate(event) && GetGameTime() >= event.GetPointStartDate() &&
         GetGameTime() <= LobbyEventController::GetEventEndTime(event.Key);
}

bool HasPopup(const GDEShop_AdvancedData& offer) {
  using enum ShopAdvancedPopup;
  static constexpr ShopAdvancedPopup greeting[] = {TimeLimit, Multiple, Simple};
  return Contains(greeting, static_cast<ShopAdvancedPopup>(offer.PopupType));
}

bool IsOfEvent(const std::string& key) {
  const auto offer = GDEDataManager::Get<GDEShop_AdvancedData>(key);
  return offer && !offer->LobbyEventEnd.empty();
}

bool ShowPeriodicalNotice() {
  const auto event = PeriodicalEventController::Instance->GetEventData();
  if (!event || !SeenMarkers::HasCooled(event->NoticeName, event->NoticeFirstViewCoolTime)) return false;
  // If the pass's end popup comes up instead, the notice is not marked as seen and can still come
  // another time.
  if (PeriodicalEventController::Instance->CheckShowPassEndPopup()) return true;
  UIViewController::ShowView(event->NoticeName);
  SeenMarkers::Set(event->NoticeName);
  return true;
}

void ShowPeriodicalEnd() {
  PeriodicalEventController& season = *PeriodicalEventController::Instance;
  const auto event = season.GetPlayedEventData();
  if (!event) return;
  // Recorded before the marker is tested, so the flag is set even when nothing is left to show.
  season.GetEventLocalData().IsEndPopupShown = true;
  if (SeenMarkers::Has(event->EndPopupName)) return;
  // When the pass's end popup takes its place, the event's own is skipped but marked as seen below
  // all the same.
  if (!season.CheckShowPassEndPopup()) UIViewController::ShowView(event->EndPopupName);
  SeenMarkers::Set(event->EndPopupName);
}

}  // namespace

void FirstViewController::Initialize() { StartInitializeAsync().OwnedBy(_disposable); }

Task<> FirstViewController::WaitSceneGameAsync() {
  // With the scene already there its message may have gone out before, and waiting for it could
  // last forever.
  if (!SceneGame::Exist()) co_await NextOf(Receive<SceneGameInitialized>());
}

Task<> FirstViewController::StartInitializeAsync() {
  co_await WaitSceneGameAsync();
  const bool isShowBoosterPack = co_await IntroduceBoosterPack();
  // This may set a dialogue going at once and raise isDialogueDue_, so it has to come before the
  // loop that tests it.
  StartObserveLobbyEventDialogue();
  Publish(GameInitializedDialogue());

  // A conversation sweeps all popups away, so the one that is about to begin comes first.
  const auto isTalking = [this] { return isDialogueDue_ || DialogueController::IsProgress(); };
  // The five frames give a conversation that starts just after the wait a chance to show itself;
  // if one does, the wait begins again.
  do {
    co_await Until([&] { return _questManager->InitializeComplete.Get() && !isTalking(); });
    co_await Frames(5);
  } while (isTalking());
  co_await ShowFirst(isShowBoosterPack);
}

// True means that the dialogue has been played just now. ShowFirst then shows the pack itself and
// leaves out the other offers.
Task<bool> FirstViewController::IntroduceBoosterPack() {
  constexpr int introduction = 209000;
  const auto appears = GDEDataManager::Get<GDEShop_BaseData>("BoosterPack_AppearQuest");
  if (!appears || SeenMarkers::Has("BoosterPack") || !_questManager->IsQuestClear(appears->Var_3))
    co_return false;
  if (!co_await ShopController::Instance->CheckCanPurchase("BoosterPack_0")) co_return false;
  co_await Attention::Turn();
  co_await StartDialogue(introduction);
  co_await WaitForDialogue();
  co_return true;
}

// One after the other, as he closes them. What the garden owes him comes on every start until he has it; all
// else gives way when enough has greeted him.
Task<> FirstViewController::ShowFirst(bool isShowBoosterPack) {
  if (_deepLinkRewardController->FirstCheck()) co_await EndOfFrame();
  ShowBingoEndPopups();
  Publish(GameInitialized());
  // Must run before the end popups below, which ask these markers whether they have been seen.
  ForgetEndsToCome();
  // Starting an offer doesn't open it; its task waits for the offers' turn while the steps below
  // go on.
  if (!isShowBoosterPack) ShowOffers();
  co_await Attention::Turn();
  if (isShowBoosterPack) ShowBoosterPack();  // somebody has just talked about it
  co_await Attention::Turn();
  _lobbyEventManager->ShowLateGifts();
  co_await Attention::Turn();
  ShowHalloweenEnd();
  co_await Attention::Turn();
  ShowLobbyEventEndPopups();
  co_await Attention::Turn();
  ShowLobbyEventNoticePopups();
  co_await Attention::Turn();
  // The new profile pictures have their chance only when the periodical event has reported nothing
  // to show.
  if (!ShowPeriodicalEventPopups()) TryShowNewProfilePopup();
}

Task<> FirstViewController::ShowInTurn(Callback<> show) {
  co_await Attention::Turn();
  show();
}

// Also of a round that ends during the play.
void FirstViewController::ShowBingoEndPopups() {
  TimeUtil::IntervalRemainTime()
      .Map([](Nothing) { return GuildBingo::Instance->IsResultDue(); })
      .OnlyChanges()
      .Subscribe(_disposable, [first = Ref(*this)](bool isDue) {
        if (isDue)
          first->ShowInTurn({first, [] { GuildBingoPopup::OpenResult(); }}).OwnedBy(first->_disposable);
      });
}

// A completed quest or a new day can make an awaited condition come true. The signal carries no
// value, so its listeners test their conditions themselves.
SignalStream FirstViewController::QuestsAndDays() const {
  return Merge(_userData->Quest->Completed.Changes().Signal(), TimeUtil::IntervalDay());
}

// --- Offers. One of them opens when its turn comes, if it still stands then.

void FirstViewController::ShowBoosterPack() {
  if (!NetWorkController::IsNetworkAvailable(0)) return;
  // No wait for the offers' turn is needed here: ShowFirst has awaited its own turn and has not
  // called ShowOffers on this path.
  Attention::TakeOffersTurn();
  UIViewController::ShowView("BoosterPack");
}

// The chain stops at the first offer that is started, so a call starts one at most. True means
// started, not yet visible.
bool FirstViewController::ShowOffers() {
  return NetWorkController::IsNetworkAvailable(0) &&
         (ShowMysteryIsland() || ShowStarterPack() || ShowShopAdvancedPopups());
}

// The view's name is taken by value because the task goes on after the caller has returned and its
// string is gone.
Task<> FirstViewController::Offer(std::string view, bool (FirstViewController::*stands)() const) {
  co_await Attention::OffersTurn();
  if (!(this->*stands)()) co_return;
  Attention::TakeOffersTurn();
  UIViewController::ShowView(view);
  // Marked only once the offer is really shown. One that has lapsed during the wait leaves its
  // cool time untouched.
  SeenMarkers::Set(view);
}

// Asked twice: before the offer is queued and again when its turn comes, since the pack may have
// been bought or have run out in between.
bool FirstViewController::IsStarterPackDue() const {
  const std::string view = "StarterPack", pack = "StarterPack_0";
  const int coolTime = GDEDataManager::Get<GDEGame_BaseData>("FirstViewCoolTime_" + view)->Var_1;
  return SeenMarkers::HasCooled(view, coolTime) && !_userData->Shop->HasBought(pack) &&
         _userData->Shop->GetEndTime(pack) >= GetGameTime();
}

bool FirstViewController::ShowStarterPack() {
  const std::string view = "StarterPack";
  // The default time makes the view known to Has without starting a cool time, so the pack can be
  // due right away.
  if (!SeenMarkers::Has(view)) _userData->FirstViewTime.Set(view, DateTime());
  if (!IsStarterPackDue()) return false;
  Offer(view, &FirstViewController::IsStarterPackDue).OwnedBy(_disposable);
  return true;
}

bool FirstViewController::IsIslandDue() const {
  return !SeenMarkers::Has("MysteryIslandPurchase") && !_userData->Shop->HasBought("AreaMysteryIsland_0");
}

// The letter that leads there is answered at once.
bool FirstViewController::ShowMysteryIsland() {
  static constexpr int wayToIsland = 0;
  static constexpr const char* view = "MysteryIslandPurchase";
  if (!_questManager->IsQuestClear(wayToIsland)) {
    // Waits for the first true value, so the view opens a single time from here, when the quest is
    // cleared.
    _questManager->ObservableQuestClear(wayToIsland).First(std::identity()).Subscribe(_disposable, [] {
      Attention::TakeOffersTurn();
      UIViewController::ShowView(view);
    });
    // False lets ShowOffers go on to the starter pack while the subscription stays in place.
    return false;
  }
  if (!IsIslandDue()) return false;
  Offer(view, &FirstViewController::IsIslandDue).OwnedBy(_disposable);
  return true;
}

bool FirstViewController::ShowShopAdvancedPopups() {
  const ShopLocal& saved = *_userData->Shop;
  std::vector<std::string> keys = saved.GetAdvancedAppearedKeys();
  // Within both parts the saved order is kept. If b and d belong to events, the keys a, b, c, d
  // become b, d, a, c.
  std::ranges::stable_partition(keys, IsOfEvent);  // those are soon over
  for (const std::string& key : keys) {
    const auto offer = GDEDataManager::Get<GDEShop_AdvancedData>(key);
    if (!offer || !HasPopup(*offer)) continue;
    const DateTime next =
        saved.GetAdvancedShowDate(offer->ShopKey) + TimeSpan::Hours(offer->FirstPopupCooltime);
    // A cool time of 0 means no waiting. With 12 hours and a last showing at 10:00, the offer is
    // passed over until 22:00.
    if (offer->FirstPopupCooltime != 0 && GetGameTime() < next) continue;
    const auto entry = DataShop::GetData(offer->ShopKey);
    if (!entry || !ShopController::Instance->IsPurchasable(*entry) || !entry->IsAvailableDate()) continue;
    ShopController::Instance->ShowShopAdvancedPopup(offer).OwnedBy(_disposable);
    // One offer is enough; the remaining keys are not looked at.
    return true;
  }
  return false;
}

// --- Events that come, and those that are over

bool FirstViewController::ShowLobbyEventNoticePopups() {
  // Only the first coming event counts, in the order of the table. Later ones are not considered,
  // even if their notice is due.
  const Ref<Event> event = FirstOr(
      LobbyEventController::GetAllEventDatas(), [](const auto& row) { return IsComing(*row); }, nullptr);
  if (!event) return false;
  if (IsNoticeDue(*event)) {
    if (!Attention::IsGreeted()) ShowNoticePopup(*event);
    // True tells that a notice is due, even if earlier greetings or its cool time have kept it
    // from being shown.
    return true;
  }
  // The event is known but its notice is not due yet, so this waits for the quest or day that
  // makes it due and then queues behind whatever is on screen.
  QuestsAndDays()
      .First([event](Nothing) { return IsNoticeDue(*event); })
      .Subscribe(_disposable, [this, event] {
        ShowInTurn({this, [event] { ShowNoticePopup(*event); }}).OwnedBy(_disposable);
      });
  return false;
}

void FirstViewController::ShowNoticePopup(const Event& event) {
  if (!SeenMarkers::HasCooled(event.NoticeName, event.NoticeFirstViewCoolTime)) return;
  UIViewController::ShowView(event.NoticeName);
  SeenMarkers::Set(event.NoticeName);
}

void FirstViewController::ShowHalloweenEnd() {
  const Event& event = *LobbyEventController::GetEventData(LobbyEvent::Halloween_0);
  const bool hasMetIt = SeenMarkers::Has("HalloweenNotice") || SeenMarkers::Has("HalloweenPoint") ||
                        SeenMarkers::Has("HalloweenShop");
  // The end is told once, after the event's last moment, and just to a player who has seen at
  // least one of its three views.
  if (GetGameTime() <= event.GetPointEndDate() || !hasMetIt || SeenMarkers::Has("HalloweenEnd")) return;
  SeenMarkers::Set("HalloweenEnd");
  UIViewController::ShowView("HalloweenEnd");
}

bool FirstViewController::ShowLobbyEventEndPopups() {
  const bool knowsChristmas = SeenMarkers::Has("ChristmasShop") || SeenMarkers::Has("ChristmasCalendar");
  const SeasonPassLocal& pass = *_userData->SeasonPass;
  const bool isPassOver = !pass.Name.empty() && GetGameTime() > pass.EndTime.Get();
  // Rewards still waiting in the season pass go ahead of the events' own ends, once both Christmas
  // and the pass are over. Returning here leaves those other ends for a later start.
  if (knowsChristmas && HasEnded("Christmas_0") && isPassOver &&
      SeasonPassStepController::Instance->HaveUnreceivedRewardsWithoutVip()) {
    UIViewController::ShowView(SeasonPassStepController::ViewName, SeasonStepGuideViewType::AfterEvent);
    return true;
  }
  // ShowEndOf opens a popup as it answers, and any_of stops at the first true, so a single end is
  // shown per call.
  return std::ranges::any_of(LobbyEventController::GetAllEventDatas(),
                             [this](const auto& event) { return ShowEndOf(*event); });
}

bool FirstViewController::ShowEndOf(const Event& event) {
  if (event.EndPopupName.empty() || !HasEnded(event.Key)) return false;
  // Someone with 30 points left sees the end popup the first time; after that the marker leads on
  // to the pass reminder. With 0 points the reminder is considered straight away.
  if (_lobbyEventManager->GetEventPoint(event.Key) > 0 && !SeenMarkers::Has(event.EndPopupName)) {
    SeenMarkers::Set(event.EndPopupName);
    UIViewController::ShowView(event.EndPopupName);
    return true;
  }
  if (!_lobbyEventManager->IsPassReminderDue(event.Key)) return false;
  UIViewController::ShowView("EventPass_" + event.Key, event.Key, SeasonStepGuideViewType::AfterEvent);
  return true;
}

bool FirstViewController::ShowPeriodicalEventPopups() {
  PeriodicalEventController& season = *PeriodicalEventController::Instance;
  const bool isComing = season.IsPassComingSoon().Get();
  if (!isComing) {
    // Subscribed before the returns below, so a pass that is announced during play gets its notice
    // whatever is shown now.
    season.IsPassComingSoon().Values().First(std::identity()).Subscribe(_disposable, [this] {
      ShowInTurn({this, [] { ShowPeriodicalNotice(); }}).OwnedBy(_disposable);
    });
  }
  // Stands before the greeting test, so the end of a pass is shown even to a player who has been
  // greeted already.
  if (season.CheckShowPassEndPopup()) return true;
  if (Attention::IsGreeted()) return false;
  if (isComing) return ShowPeriodicalNotice();
  if (!season.IsEventEndPopupEnable()) return false;
  ShowPeriodicalEnd();
  return true;
}

bool FirstViewController::TryShowNewProfilePopup() {
  const std::vector<int> images = _userData->ProfileData->RecentProfileImageList.Get();
  // An empty list means there are no recent pictures to present, and the view is not opened.
  if (Attention::IsGreeted() || images.empty()) return false;
  UIViewController::ShowView("NewProfile", images);
  return true;
}

// --- The conversation with which an event opens, once Alice has told him who she is

void FirstViewController::StartObserveLobbyEventDialogue() {
  // A dialogue that can begin now makes the watch below unnecessary.
  if (CheckStartDialogue()) return;
  constexpr int questBeforeStarterPack = 1150;  // that offer comes first
  const auto questsShown = Receive<QuestEffectComplete>().Filter(
      [](const QuestEffectComplete& quest) { return quest.Index != questBeforeStarterPack; });
  const auto packClosed =
      Receive<UIViewPop>().Filter([](const UIViewPop& pop) { return pop.View->ViewName() == "StarterPack"; });
  // Four kinds of signal lead to a fresh test, and the first that passes it ends the watch.
  Merge(QuestsAndDays(), questsShown.Signal(), packClosed.Signal(), Receive<DialogueFinish>().Signal())
      .First([self = Ref(*this)](Nothing) { return self->NeedToStartDialogue(); })
      .Subscribe(this, [this] { CheckStartDialogue(); });
}

bool FirstViewController::AwaitsDialogue(const Event& event) const {
  const auto saved = _userData->LobbyEventLocal->GetLobbyEventData(event.Key);
  // Without saved data for the event there is no dialogue to wait for. A value of 0 means it has
  // not been told; TellOpening sets it to 1.
  return saved && saved->PassDialogue == 0;
}

// Tests without starting anything, so it can serve as the filter of the watch. Before the player
// has met Alice, no event passes.
bool FirstViewController::NeedToStartDialogue() const {
  if (!GuideController::Instance->HasMetAlice()) return false;
  return std::ranges::any_of(LobbyEventController::GetAllEventDatas(), [&](const auto& event) {
    return LobbyEventController::AreCompleted(event->StartQuest) && IsUnderWay(*event) &&
           AwaitsDialogue(*event);
  });
}

// Events under way whose opening has been told get their special setup in passing. The first one
// that still awaits its dialogue ends the walk, either by starting it or, before Alice is known,
// with false so that the watch takes over.
bool FirstViewController::CheckStartDialogue() {
  for (const auto& event : LobbyEventController::GetAllEventDatas()) {
    if (!IsUnderWay(*event)) continue;
    if (AwaitsDialogue(*event)) {
      if (!GuideController::Instance->HasMetAlice()) return false;
      PlayStartDialogue(event).OwnedBy(_disposable);
      return true;
    }
    SetSpecific(*event);
  }
  return false;
}

Task<> FirstViewController::TellOpening(Ref<Event> event) {
  if (!AwaitsDialogue(*event)) co_return;
  // Written before the dialogue starts, so another call that was waiting for its turn finds
  // nothing left to tell.
  _userData->LobbyEventLocal->SetPassDialogue(event->Key, 1);
  co_await StartDialogue(event->StartDialogue);
}

Task<> FirstViewController::PlayStartDialogue(Ref<Event> event) {
  // Raised before the wait for a turn. DialogueController reports no progress yet at this point,
  // and the greetings would otherwise slip in ahead.
  isDialogueDue_ = true;
  co_await Attention::Turn();
  const Task<> begins = TellOpening(event);
  const bool isEaster = event->Key == NameOf(LobbyEvent::Easter_0);
  // The gate is in the save before the opening is awaited, while its change effect is kept until
  // no dialogue is running.
  if (isEaster) PutUpEasterGate();
  co_await begins;
  // From here on DialogueController::IsProgress alone tells whether the conversation is going on.
  isDialogueDue_ = false;
  if (!isEaster) co_return;
  co_await Until(
      [this] { return _questManager->InitializeComplete.Get() && !DialogueController::IsProgress(); });
  co_await Frames(2);
  LobbyObjectController::Instance->ShowChangeEffect(easterGate);
}

// All through Easter the gate shows the base on which its decorations stand.
void FirstViewController::SetSpecific(const Event& event) {
  if (event.Key != NameOf(LobbyEvent::Easter_0)) return;
  const GDELobbyObjectData& gate = *GDEDataManager::Get<GDELobbyObjectData>(easterGate);
  const auto chosen = _userData->MapData->GetChangeable(gate.MapArea, gate.ChangeableIndex);
  // The gate is put up again if it is missing or another image than 0 has been chosen for its
  // place. With the gate owned and no choice saved, nothing is changed.
  if (!_userData->LobbyObjectData->HaveObject(easterGate) || (chosen && chosen->ImageIndex != 0))
    PutUpEasterGate();
}

// Writes both things that SetSpecific tests, the owned object and the image at its place; with
// just one of them the gate would be put up again each time.
void FirstViewController::PutUpEasterGate() {
  const GDELobbyObjectData& gate = *GDEDataManager::Get<GDELobbyObjectData>(easterGate);
  _userData->LobbyObjectData->AddObject(easterGate);
  _userData->MapData->SetChangeable(gate.MapArea, gate.ChangeableIndex, easterGate, 0);
}

}  // namespace Vestra
