#include "app/title/game_focus_checker.h"

#include "app/messages.h"
#include "backend/session/nakama_session_api.h"
#include "core/constants/merge_game.h"
#include "core/resources/scene_load.h"
#include "platform/input/input.h"
#include "platform/scenes/application.h"
#include "platform/stream/broker.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/players_deeds.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_assistant.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/document/user_profile_save_server_controller.h"
#include "scene/scene_game.h"

namespace Vestra {

using namespace platform;

void GameFocusChecker::Initialize() {
  _disposable = Application::OnPause().Add(this, [this](bool paused) {
    if (paused) {
      Leave();
    } else {
      comingBack_ = ComeBack().OwnedBy(this);
    }
  });
  touched_ = DateTime::Now();
  Input::OnNews().Add(this, &GameFocusChecker::OnTouch);
  // What he has paid for must not come to a game that he has left, however short he was away.
  Receive<GoodsArrive>().Subscribe(this, [this] { LookAfter(TimeSkip); });
  Receive<SavedElsewhere>().Subscribe(this, [this] { LookAfter(TimeSkip); });
}

void GameFocusChecker::Dispose() {
  if (_disposable) _disposable->Cut();
  _disposable = nullptr;
}

void GameFocusChecker::SetSaving(bool on) {
  UserProfileSaveController::Instance->EnableAutoSave = on;
  UserProfileSaveServerController::Instance->SetState(on);
}

// Who leaves before the cloud has answered has not been back: his absence goes on, and is checked as a whole.
void GameFocusChecker::Leave() {
  if (comingBack_ && comingBack_->Running()) return comingBack_->Stop();
  if (looking_) looking_->Stop();
  _back = DateTime::Now();
  SetSaving(false);
}

Task<> GameFocusChecker::ComeBack() {
  if (!_back) co_return;
  const TimeSpan away = DateTime::Now() - *_back;
  const bool mayStay = away < TimeSkip || (away <= TimeWaitTitle && co_await IsLatestLocalData());
  _back.reset();
  if (!mayStay) co_return co_await MoveToTitle();
  SetSaving(true);
  if (away >= TimeSkip) {
    Stay();
  } else {
    LookAfter(away);
  }
}

void GameFocusChecker::OnTouch() {
  const DateTime now = DateTime::Now();
  LookAfter(now - std::exchange(touched_, now));
}

void GameFocusChecker::LookAfter(TimeSpan absence) {
  absence_ = std::max(absence_, absence);
  const bool isLooking = looking_ && looking_->Running();
  if (absence_ >= TimeToChangeDevices && _disposable && !_back && !isLooking)
    looking_ = LookElsewhere().OwnedBy(this);
}

// He stays when there is no answer.
Task<> GameFocusChecker::LookElsewhere() {
  if (UidController::Instance->EmptyId()) co_return;
  UserProfileSaveServerController::Instance->SetState(false);
  UserProfileSaveController::Instance->Deeds().CountMoves(false);
  if (!MayGoOnFrom(co_await LoadFromCloud())) co_return co_await MoveToTitle();
  UserProfileSaveServerController::Instance->SetState(true);
  Stay();
}

bool GameFocusChecker::MayGoOnFrom(const NakamaStorageApi::Loaded& cloud) const {
  if (cloud.isTooNew || !UserProfileAssistant::LocalIsLatest(Ptr<UserData>(*_userData), cloud.save))
    return false;
  // The cloud may have refused this device's save, which it takes now.
  if (NakamaStorageApi::Instance->GoOnFrom(cloud)) UserProfileSaveServerController::Instance->RequestAsync();
  return true;
}

Task<NakamaStorageApi::Loaded> GameFocusChecker::LoadFromCloud() {
  const Ptr<Job> holding = HoldTouches().OwnedBy(this);
  const Finally letGo([holding] { holding->Stop(); });
  // The game may have started without a connection.
  if (!co_await NakamaSessionApi::Instance->Authenticate()) co_return {};
  const auto cloud = co_await NakamaStorageApi::Instance->LoadUserData();
  isCloudSilent_ = !cloud.downloaded;
  co_return cloud;
}

// The first may hand in an order, spend something or begin a film, which would be lost with a game that has
// gone on elsewhere. But no slow cloud locks him out, least of all whoever only thought for a while.
Task<> GameFocusChecker::HoldTouches() {
  constexpr float secondsUnnoticed = 0.5f;
  const float mostSeconds = absence_ < TimeSkip ? 2 : 5;
  const InputHold hold;
  co_await UnscaledSeconds(secondsUnnoticed);
  if (isCloudSilent_ && absence_ < TimeSkip) co_return;  // else each short rest would cost him two seconds
  const auto busy = _indicator->ScopeLock();
  co_await UnscaledSeconds(mostSeconds - secondsUnnoticed);
}

void GameFocusChecker::Stay() {
  absence_ = {};
  touched_ = DateTime::Now();
  UserProfileSaveController::Instance->Deeds().CountMoves(true);
}

Task<bool> GameFocusChecker::IsLatestLocalData() {
  if (UidController::Instance->EmptyId()) co_return true;
  const auto busy = _indicator->ScopeLock();
  const auto cloud = co_await NakamaStorageApi::Instance->LoadUserData();
  if (!cloud.downloaded) co_return false;
  co_return MayGoOnFrom(cloud);
}

Task<> GameFocusChecker::MoveToTitle() {
  Dispose();
  auto busy = _indicator->ScopeLock();
  Task<Ptr<SceneOperation>> loading = SceneLoad::LoadSceneAsync(std::string(SceneName::StartScene));
  co_await Seconds(1);
  const Ptr<SceneOperation> title = co_await loading;
  co_await SceneGame::DestroySelf();
  busy.Dispose();
  title->AllowActivation();
}

}  // namespace Vestra
