#include "ui/screens/attention.h"

#include "city/feature_windows/daily_bonus/daily_bonus_window.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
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
  const auto maps = Ostrel::MapController::Instance;
  return maps && maps->Map && (maps->Map->IsFriend || Ostrel::TheLoader().CurrentLoader);
}

int OfferRule(std::string_view name) { return GDEDataManager::Get<GDEGame_BaseData>(name)->Var_1; }

// A clock that was ahead for a while keeps no offer away.
bool IsRecent(DateTime moment, std::string_view rule) {
  const auto pause = TimeSpan::Minutes(OfferRule(rule));
  const DateTime now = AppUtils::GetGameTime();
  return now < moment + pause && now > moment - pause;
}

bool IsTownFree() {
  const auto load = GameLoad::Instance;
  const auto windows = Ostrel::WindowManager::Instance;
  const auto tutorials = Ostrel::TutorialController::Instance;
  return !(load && (load->IsLoading || Ostrel::MapInput().InputMode() != Ostrel::InputMode::Standard)) &&
         !(windows && (windows->IsAnyWindowOpen() || windows->IsAnyWindowInQueue())) &&
         !(tutorials && (tutorials->IsActive() || tutorials->IsTutorsInQuery()));
}

// A decoration that is being looked at is no popup of the stack, and neither is a reward.
bool IsGardenFree() {
  const auto popups = UIViewController::Instance;
  const auto scene = SceneGame::Instance();
  const auto reward = GetRewardPopup::Instance;
  return popups && popups->IsEmpty() && !DialogueController::IsProgress() &&
         !UIViewController::CheckView(LobbyEventChangeObjectPopup::ViewName) &&
         !(reward && reward->IsShown()) && scene && !scene->ShowingQuest && !scene->DoingQuest;
}

// In a friend's town nobody looks at his own news.
bool IsLobbyFree() {
  return Attention::IsFree() && !IsVisitingFriend() &&
         ScreenController::Instance->ScreenState().Get() == ScreenState::Lobby && pingmu_guodu::IsInLobby() &&
         LobbyUIController::Instance->GetCount() == 0;
}

bool IsLobbyFreeForOffer() { return IsLobbyFree() && Attention::IsOffersTurn(); }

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
    ++windows_;
    const bool isGreeting = !dynamic_cast<const Ostrel::DailyBonusWindow*>(&window) &&
                            !dynamic_cast<const Ostrel::CutSceneWindow*>(&window) &&
                            !dynamic_cast<const Ostrel::StaticCutSceneWindow*>(&window);
    greetings_ += isGreeting;
  });
  Receive<UIViewPop>().Subscribe(this, [this](const UIViewPop& pop) {
    if (pop.View->ViewName() != DialogueController::ViewName) ++windows_, ++greetings_;
  });
  screens_->ScreenState().Subscribe(
      this, [this](ScreenState screen) { hasPlayed_ |= screen != ScreenState::Lobby; });
}

bool Attention::IsFree() { return Instance && IsTownFree() && IsGardenFree(); }
Task<> Attention::Turn() { return Lull<IsLobbyFree>(0.3f); }

bool Attention::IsGreeted() { return Instance && Instance->greetings_ >= 2; }

Task<> Attention::LaterTurn() {
  co_await Turn();
  if (!IsGreeted() || Instance->hasPlayed_) co_return;
  co_await Until([] { return Instance && Instance->hasPlayed_; });
  co_await Turn();
}

bool Attention::IsOffersTurn() {
  if (!IsFree() || IsVisitingFriend()) return false;
  const DateTime* const last = TheSave().FirstViewTime.Find(lastOffer);
  if (last && IsRecent(*last, "Offers_MinutesBetween")) return false;
  if (IsGreeted() && IsRecent(Instance->start_, "Offers_MinutesAfterGreetings")) return false;
  return Instance->windows_ >= OfferRule("Offers_WindowsBefore") &&
         TheSave().Level.Get() >= OfferRule("Offers_FromLevel");
}

Task<> Attention::OffersTurn(float lull) { return Lull<IsLobbyFreeForOffer>(lull); }

void Attention::TakeOffersTurn() { SeenMarkers::Set(lastOffer); }

}  // namespace Vestra
