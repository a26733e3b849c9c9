/*
 * Decides when something may open by itself. Free functions test the town and the garden, Lull
 * waits until such a test holds twice with a pause between, and the turns are built on it. The
 * constructor listens to closed windows, popped views and changes of screen, and the counters that
 * it keeps tell greetings from later news. LetHimPlay raises rests_ for a while after news, and
 * IsCalm stays false as long as that lasts.
 */
#include "ui/screens/attention.h"

#include "city/entities/buildings/building_entity.h"
#include "city/feature_windows/daily_bonus/daily_bonus_window.h"
#include "city/feature_windows/rewards/level_up_window.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/profile/award_controller.h"
#include "city/profile/event_manager.h"
#include "city/profile/profile_controller.h"
#include "city/quests/events/cut_scenes.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/loading/loader_manager.h"
#include "city/windows/window_manager.h"
#include "core/behaviours/game_load.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/events/first_view_controller.h"
#include "lobby/events/shop/decoration_popup.h"
#include "merge/economy/get_reward_popup.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/tables/rows/shop.h"
#include "scene/game_time.h"
#include "scene/scene_game.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/lobby_ui_controller.h"
#include "ui/screens/pingmu_guodu.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr const char* lastOffer = "Offer";  // among the markers of what he has seen

// Or on his way.
bool IsVisitingFriend() {
  // A load that is under way counts as a visit too.
  const auto maps = Ostrel::MapController::Instance;
  return maps && maps->Map && (maps->Map->IsFriend || Ostrel::TheLoader().CurrentLoader);
}

int Setting(std::string_view name) { return GDEDataManager::Get<GDEGame_BaseData>(name)->Var_1; }

// A clock that was ahead for a while keeps nobody away.
bool IsWithin(DateTime moment, TimeSpan pause) {
  // With a moment of 12:00 and a pause of 3 minutes this holds between 11:57 and 12:03, both ends
  // excluded. A moment stamped an hour ahead lies outside, so it blocks nothing.
  const DateTime now = AppUtils::GetGameTime();
  return now < moment + pause && now > moment - pause;
}

bool IsRecent(DateTime moment, std::string_view rule) {
  return IsWithin(moment, TimeSpan::Minutes(Setting(rule)));
}

// Controllers that do not exist count as free here. The garden is stricter: without its popup
// stack or its scene it is not free.
bool IsTownFree() {
  const auto load = GameLoad::Instance;
  const auto windows = Ostrel::WindowManager::Instance;
  const auto tutorials = Ostrel::TutorialController::Instance;
  return !(load && (load->IsLoading || Ostrel::MapInput().InputMode() != Ostrel::InputMode::Standard)) &&
         !(windows && (windows->IsAnyWindowOpen() || windows->IsAnyWindowInQueue())) &&
         !(tutorials && (tutorials->IsActive() || tutorials->IsTutorsInQuery()));
}

// A decoration that is being looked at is no popup of the stack, nor are a guide's words and a reward.
bool IsGardenFree() {
  const auto popups = UIViewController::Instance;
  const auto scene = SceneGame::Instance();
  const auto reward = GetRewardPopup::Instance;
  return popups && popups->IsEmpty() && !DialogueController::IsProgress() &&
         !UIViewController::CheckView(LobbyEventChangeObjectPopup::ViewName) &&
         !UIViewController::CheckView("GuideDialog") && !(reward && reward->IsShown()) && scene &&
         !scene->ShowingQuest && !scene->DoingQuest;
}

// In a friend's town nobody looks at his own news.
bool IsLobbyFree() {
  return Attention::IsCalm() && !IsVisitingFriend() &&
         ScreenController::Instance->ScreenState().Get() == ScreenState::Lobby && pingmu_guodu::IsInLobby() &&
         LobbyUIController::Instance->GetCount() == 0;
}

bool IsLobbyFreeForOffer() { return IsLobbyFree() && Attention::IsOffersTurn(); }

// Those who wait with fewer seconds wake first. What they open makes the second test fail for the
// others, who then start over: a Turn with 0.35 seconds goes before an offer with 2.5.
template <bool isFree()>
Task<> Lull(float seconds) {
  do {
    co_await Until(isFree);
    co_await Seconds(seconds);  // whoever else has waited goes first
  } while (!isFree());
}

}  // namespace

Attention::Attention() : start_(AppUtils::GetGameTime()) {
  Instance = *this;
  Ostrel::TheWindows().OnWindowClosed.Add(this, [this](const Ostrel::BaseWindow& window) {
    // Every closed window of the town counts here, while the daily bonus and both kinds of cut
    // scene are left out of the greetings.
    ++windows_;
    const bool isGreeting = !dynamic_cast<const Ostrel::DailyBonusWindow*>(&window) &&
                            !dynamic_cast<const Ostrel::CutSceneWindow*>(&window) &&
                            !dynamic_cast<const Ostrel::StaticCutSceneWindow*>(&window);
    greetings_ += isGreeting;
  });
  Ostrel::TheWindows().OnWindowOpeningStart.Add(this, [](const Ostrel::BaseWindow& window) {
    // Taken when the window starts to open; LetHimPlay itself waits until it has closed.
    if (dynamic_cast<const Ostrel::LevelUpWindow*>(&window)) TakeTurn();
  });
  Receive<UIViewPop>().Subscribe(this, [this](const UIViewPop& pop) {
    // A conversation counts neither as a window nor as a greeting.
    if (pop.View->ViewName() != DialogueController::ViewName) ++windows_, ++greetings_;
  });
  // Once true it stays true, also after he comes back to the lobby.
  screens_->ScreenState().Subscribe(
      this, [this](ScreenState screen) { hasPlayed_ |= screen != ScreenState::Lobby; });
  WatchSites().OwnedBy(this);
}

// --- What he is at

Task<> Attention::WatchSites() {
  co_await Until([] { return static_cast<bool>(Ostrel::ProfileController::Instance); });
  Ostrel::TheEvents().OnBuildingStepStarted.Add(this, [this](Ostrel::BuildingEntity& site) {
    // Must come before site_ changes, since IsBuilding judges the previous site. A step at 12:00
    // and another at 12:02 on unfinished sites keep 12:00 as the start, so the three minutes end
    // at 12:03 and further steps can't prolong them.
    if (!IsBuilding()) workStart_ = AppUtils::GetGameTime();
    site_ = site;
  });
}

// Some always have a building to finish, and would hear of nothing else. So it counts for a few minutes.
bool Attention::IsBuilding() const {
  return site_ && !site_->IsBuildingFinished() && !site_->Stored() &&
         IsWithin(workStart_, TimeSpan::Minutes(3));
}

bool Attention::IsFree() { return Instance && IsTownFree() && IsGardenFree(); }

bool Attention::IsCalm() {
  const auto awards = Ostrel::AwardController::Instance;
  // IsFree comes first because it also tells whether Instance exists, which the rest relies on.
  return IsFree() && !Instance->IsBuilding() && !(awards && awards->IsAnyOnItsWay()) && Instance->rests_ == 0;
}

void Attention::TakeTurn() { Instance->LetHimPlay(false).OwnedBy(Instance); }

// Three frames give the news time to open. If all is still free then, nothing came and no rest
// follows; otherwise the rest starts when everything has closed. After the first greeting
// greetings_ is 1, so the next may follow at once; after the second it is 2 and he gets his rest.
// rests_ is a counter because several rests can overlap.
Task<> Attention::LetHimPlay(bool isGreeting) {
  co_await Frames(3);
  if (IsFree()) co_return;  // there was nothing to tell
  co_await Until(&IsFree);
  if (isGreeting && !IsGreeted()) co_return;
  ++rests_;
  co_await Seconds(static_cast<float>(Setting("News_SecondsBetween")));
  --rests_;
}

// --- Turns

Task<> Attention::Turn() {
  // Whoever has awaited this has to open his window within the next three frames, or it earns no
  // rest.
  co_await Lull<IsLobbyFree>(0.35f);
  Instance->LetHimPlay(true).OwnedBy(Instance);
}

bool Attention::IsGreeted() { return Instance && Instance->greetings_ >= 2; }

Task<> Attention::LaterTurn() {
  co_await Turn();
  // With fewer than two greetings, or once he has played, the first turn is enough. Otherwise a
  // second one is awaited after he has left the lobby.
  if (!IsGreeted() || Instance->hasPlayed_) co_return;
  co_await Until([] { return Instance && Instance->hasPlayed_; });
  co_await Turn();
}

bool Attention::IsOffersTurn() {
  if (!IsCalm() || IsVisitingFriend()) return false;
  // No marker means that there was no offer yet, so no pause applies.
  const DateTime* const last = TheSave().FirstViewTime.Find(lastOffer);
  if (last && IsRecent(*last, "Offers_MinutesBetween")) return false;
  // Measured from the start of the game, not from the second greeting.
  if (IsGreeted() && IsRecent(Instance->start_, "Offers_MinutesAfterGreetings")) return false;
  return Instance->windows_ >= Setting("Offers_WindowsBefore") &&
         TheSave().Level.Get() >= Setting("Offers_FromLevel");
}

Task<> Attention::OffersTurn(float lull) { return Lull<IsLobbyFreeForOffer>(lull); }

void Attention::TakeOffersTurn() {
  // The marker is set even without an Instance; only the rest needs one.
  SeenMarkers::Set(lastOffer);
  if (Instance) TakeTurn();
}

}  // namespace Vestra
