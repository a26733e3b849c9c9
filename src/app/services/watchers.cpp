/*
 * Listens to the running game and passes on what it hears: time per board and full boards to the
 * analytics, the component's life to the crash reports, and a signal now and then to release
 * unused assets. The three controllers subscribe once in Initialize and otherwise act only when a
 * stream speaks.
 */
#include "app/services/watchers.h"

#include "core/resources/asset_destroyer.h"
#include "merge/board/board_cells.h"
#include "merge/board/board_messages.h"
#include "merge/board/merge_board_controller.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_data.h"
#include "telemetry/analytics/analytics_controller.h"
#include "telemetry/analytics/events/session_events.h"
#include "telemetry/crashlytics_helper.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(FirebaseLogger) { BASE(Component); }

void AppEventScreenController::Initialize() {
  const auto withTime = [](MergeBoardIdent board) { return std::pair(board, GameTime()); };
  // Each board is stamped with the time of its coming, and the difference between two stamps
  // belongs to the board that was left. If the lobby comes at 100 and a board at 160, the lobby is
  // given 60 seconds.
  _mergeBoardManager->BoardIdent().Values().Map(withTime).WithPrevious().Subscribe(
      this, [this](const auto& change) {
        OnChangeScreen(change.previous.first,
                       static_cast<int>(change.current.second - change.previous.second));
      });
}

void AppEventScreenController::OnChangeScreen(MergeBoardIdent left, int seconds) {
  userData_->AppEventData->AddPlayTime(seconds);
  AnalyticsController::LogEvent_SessionTime(
      left == MergeBoardIdent::None ? "Lobby" : Format("MissionGame_{}", NameOf(left)), seconds);
}

void GameAppEventController::Initialize() {
  // Several of these messages may fall into one frame, and gathering them makes one check of it.
  Merge(Receive<ItemMerge>().Signal(), Receive<ItemRemove>().Signal(), Receive<ItemSpawn>().Signal())
      .GatherPerFrame()
      .Subscribe(this, &GameAppEventController::BoardCheck);
}

void GameAppEventController::BoardCheck() {
  using namespace AnalyticsController;
  const auto board = _boardManager->Content();
  // A message can still come when no board is open.
  if (!board) return;
  const int free = board->SlotManager->GetEmptyCount();
  // No free cell reports board_full, one reports board_almost_full, and two or more report
  // nothing. It is reported again at each check while the board stays so.
  if (free <= 1) LogDBEvent(free == 0 ? AppEventType::board_full : AppEventType::board_almost_full);
}

void MemoryGCController::Initialize() {
  constexpr float minute = 60;
  // A change of screen or the tick of each minute may start the release, but only one in 180
  // seconds gets through. It then runs three frames later, not in the frame in which the screen
  // changes.
  Merge(_screenManager->ScreenState().Changes().Signal(), Every(minute, minute).Signal())
      .OncePer(3 * minute)
      .DelayFrames(3)
      .Subscribe(this, [] { GCCollect(); });
}

void MemoryGCController::GCCollect() { Ostrel::AssetDestroyer::UnloadUnusedAssets(); }

void FirebaseLogger::Note(std::string_view line) {
  // A line is dropped when the crash helper is not there.
  if (CrashlyticsHelper::Instance) CrashlyticsHelper::Instance->Log(line);
}

}  // namespace Vestra
