#include "savedata/document/players_deeds.h"

#include "core/collections/sequences.h"
#include "merge/board/board_messages.h"
#include "platform/data/json.h"
#include "platform/input/input.h"
#include "platform/loop/waits.h"
#include "platform/scenes/application.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_server_controller.h"
#include "savedata/document/visits_local.h"

namespace Vestra {

using namespace platform;

namespace {

// All that only the player changes. The rest goes on by itself, begins anew each day or belongs to the town,
// as the purse does; and the boards, on which time passes and items are discovered, tell of his deeds
// themselves.
std::string PlayersRecords(const UserData& save) {
  static constexpr std::string_view others[] = {
      "Level",           "Exp",           "LastEnergyChargeTime", "EnergyBuff",          "DateTimeSave",
      "Visits",          "FirstViewTime", "AppEventData",         "QuestCharactorLocal", "Notification",
      "DictBoardLocals", "Shop",          "FriendsData",          "RewardHistory",       "CollectionItems"};
  std::string text;
  for (const Field& field : typeOf<UserData>.described().Fields()) {
    if (!Contains(others, field.name)) WriteJson(*field.type, field.In(&save), text);
  }
  return text;
}

}  // namespace

void PlayersDeeds::Watch() {
  Input::OnPointer().Add(this, [this](const Touch& touch) {
    if (touch.phase != TouchPhase::Began) return;
    if (!IsPlaying()) records_ = PlayersRecords(*save_);
    touched_ = UnscaledGameTime();
  });
  // What arrives when he comes back, he may have done elsewhere.
  Application::OnPause().Add(this, [this](bool) {
    Note();
    touched_.reset();
  });
  constexpr float secondsBetweenLooks = 10;
  Every(secondsBetweenLooks, secondsBetweenLooks).Subscribe(this, [this] { Note(); });
  BoardsChanged().Subscribe(this, [this] {
    if (!IsPlaying()) return;
    hasMoved_ = true;
    CountMoves(areMovesCounted_);
  });
}

SignalStream PlayersDeeds::BoardsChanged() const {
  std::vector<SignalStream> changes{
      UserProfileSaveServerController::ObservableBoardsChanged(*save_), Receive<ItemWaitChanged>().Signal(),
      Receive<ActivationBooster>().Signal(), save_->DictBoardLocals.Changes().Signal()};
  // Rewards are stacked without a word while no board is shown.
  if (const auto* board = save_->DictBoardLocals.Find(MergeBoardIdent::Main))
    changes.push_back((*board)->Stack.SizeChanges().Signal());
  return Merge(std::move(changes));
}

void PlayersDeeds::Note() {
  if (!IsPlaying()) return;
  std::string records = PlayersRecords(*save_);
  if (records == records_) return;
  records_ = std::move(records);
  save_->Visits->NoteDeed();
}

void PlayersDeeds::CountMoves(bool on) {
  const bool isLate = !std::exchange(areMovesCounted_, on);
  if (!on || !std::exchange(hasMoved_, false)) return;
  save_->Visits->NoteDeed();
  // The cloud has passed over the move, since it was no deed then.
  if (const auto cloud = UserProfileSaveServerController::Instance; cloud && isLate) cloud->RequestAsync();
}

// Bubbles burst also while the device lies there.
bool PlayersDeeds::IsPlaying() const {
  constexpr double secondsOfDeed = 60;
  return touched_ && UnscaledGameTime() - *touched_ < secondsOfDeed;
}

}  // namespace Vestra
