/*
 * Decides which orders are open, both at the start of the game and when one is added later.
 * Initialize repairs the saved lists first, and CheckOpen then derives the missing successors from
 * the completed orders. OpenQuest is the common way in: it refuses orders that are open or done
 * for good, records the new one and announces it if the game scene exists. The coroutines at the
 * end hold arrows, messages and the download popup back until the lobby is ready for them.
 */
#include <algorithm>
#include <ranges>
#include <set>

#include "app/downloads/download_popups.h"
#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/dialogue_data_local.h"
#include "lobby/map/marks/quest_arrow_controller.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board/board_messages.h"
#include "merge/board/item_collection_controller.h"
#include "merge/economy/get_reward_popup.h"
#include "merge/quests/quest_charactor_db.h"
#include "merge/quests/quest_controller.h"
#include "platform/object/random.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/player/save_repairs.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/events.h"
#include "scene/game_log.h"
#include "scene/scene_game.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/lobby_ui_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

// --- Who comes with an order

// Father Christmas wants nothing of a garden in summer.
std::string QuestController::RandomQuestCharactor() {
  // Draws again while Father Christmas comes up out of season. The list therefore needs another
  // name, or the loop would not end. A missing city profile counts as summer.
  const auto& all = QuestCharactorDB::Charactors;
  const auto city = Ostrel::ProfileController::Instance;
  const bool isWinter = city && city->IsWinter;
  std::string_view chosen;
  do chosen = all[RandomInt(0, all.size())];
  while (chosen == QuestCharactorDB::FatherChristmas && !isWinter);
  return std::string(chosen);
}

std::string QuestController::RandomQuestCharactor(int id) {
  std::string key = RandomQuestCharactor();
  if (!userData_->QuestCharactorLocal.Contains(id)) userData_->QuestCharactorLocal.Set(id, key);
  return key;
}

// Ties the saved characters to the order lists: an id added to Opened gets one, and an id added to
// Completed loses it. OpenQuest therefore needs no call of its own for this.
void QuestController::InitQuestCharactor() {
  Saved().Opened.Additions().Subscribe(
      this, [this](const ListChange<int>& added) { RandomQuestCharactor(added.value); });
  Saved().Completed.Additions().Subscribe(
      this, [this](const ListChange<int>& added) { userData_->QuestCharactorLocal.Remove(added.value); });
}

// --- At the start

void QuestController::Initialize() {
  // The board editor leaves before CheckOpen, so InitializeComplete is not set there.
  if (GlobalVars::BoardEditor) return;
  if (!IsKnown(Define::FirstQuestId)) OpenQuest(Define::FirstQuestId, true);
  // Ids without a row go first, so that the later steps do not derive successors from them. The
  // rollback has to precede CheckOpen, which opens what follows the orders it restores.
  RemoveDeletedDatas();
  RollbackRemovedDatas();
  CheckOpen();
}

void QuestController::RemoveDeletedDatas() {
  std::string removed;
  for (ReactiveList<int>* list : {&Saved().Completed, &Saved().Opened}) {
    // Walks a copy, because Remove changes the list itself.
    for (const int id : std::vector(list->Get())) {
      if (!QuestData::GetData(id) && list->Remove(id)) removed += Format("{}\n", id);
    }
  }
  if (!removed.empty()) AppUtils::Error("Deleted Quest\n" + removed);
}

// An old version lost the orders of the wreck. What the analytics noted of them brings them back.
void QuestController::RollbackRemovedDatas() {
  // The exchange sets the flag before any work is done, so the repair runs once per save.
  if (std::exchange(userData_->PostProcessDataLocal->WreckShipQuestRollback, true)) return;
  using enum QuestPassRateDataLocal::QuestStatus;
  // Cleared orders are restored first. A started order counts as completed if its successors are
  // known, and that can depend on what the first pass put back.
  for (const auto status : {Clear, Start}) {
    for (const auto& noted : userData_->QuestPassRateDataLocal->GetDatas()) {
      if (noted.Id < 91000 || noted.Id > 92999 || noted.Status != status || IsQuestClear(noted.Id)) continue;
      const auto row = QuestData::GetData(noted.Id);
      if (status == Start &&
          !(row && std::ranges::all_of(row->CompleteOpenQuest, [&](int next) { return IsKnown(next); })))
        continue;
      Saved().Opened.Remove(noted.Id);
      Saved().Completed.Add(noted.Id);
    }
  }
}

// Repeating orders open each other in a ring. Empty for an order that belongs to none.
static std::set<int> RingOf(const GDEQuestData& order) {
  std::set<int> ring;
  Ref<const GDEQuestData> next = order;
  // Follows the first successor until an id repeats. With 1 > 2 > 3 > 1 the walk from 1 stops at 1
  // again and gives {1, 2, 3}. With 5 > 1 > 2 > 1 the walk from 5 stops at 1, so 5 merely leads
  // into a ring and gets an empty set.
  while (next && next->RepeatType != 0 && !next->CompleteOpenQuest.empty() && ring.insert(next->Id).second)
    next = QuestData::GetData(next->CompleteOpenQuest.front());
  return next && next->Id == order.Id ? ring : std::set<int>();
}

void QuestController::CheckOpen() {
  for (const int id : GetOpenedIds()) {
    // Orders that were open already do not pass through OpenQuest again, so their arrows are
    // placed from here.
    if (const auto row = QuestData::GetData(id)) MarkWhenOnOffer(row).OwnedBy(this);
  }
  for (const int id : GetCompletedIds()) {
    const auto row = QuestData::GetData(id);
    if (!row) continue;
    for (const int next : row->CompleteOpenQuest) {
      // A successor within the same ring is left to KeepRingsGoing; opened here, it could stand
      // beside another open order of that ring.
      if (IsKnown(next) || !CheckNeedCompleteQuestToOpen(next) || RingOf(*row).contains(next)) continue;
      if (next != JoiningQuest || IsQuestClear(FirstLineEnd)) OpenQuest(next, true);
    }
    if (!row->CompleteSelectableQuest.empty()) OpenSelectable(row->CompleteSelectableQuest);
  }
  KeepRingsGoing();
  // Set last, once the opened list has been brought up to date.
  InitializeComplete.Set(true);
}

// One order of each ring is open. One that was handed in just before the game ended may not have opened the
// next; and an order that is new in a ring waits for its turn.
void QuestController::KeepRingsGoing() {
  // Goes from the end of the completed list, so the latest entry of a ring picks the successor. If
  // 2 is the last entry of the ring 1 > 2 > 3 and none is open, 3 opens. The older entries of that
  // ring then find an open order and do nothing.
  for (const int id : GetCompletedIds().Get() | std::views::reverse) {
    const auto row = QuestData::GetData(id);
    const std::set<int> ring = row ? RingOf(*row) : std::set<int>();
    const auto isOpen = [this](int order) { return GetOpenedIds().Contains(order); };
    if (!ring.empty() && std::ranges::none_of(ring, isOpen)) OpenQuest(row->CompleteOpenQuest.front(), true);
  }
}

// Opens the choices whose lobby objects are still unchanged. A choice that is known, or whose row
// is gone, counts as chosen. If none does and no game scene exists, the first one is opened so
// that the line does not stall.
void QuestController::OpenSelectable(const std::vector<int>& choices) {
  bool isChosen = false;
  for (const int id : choices) {
    if (CheckUnchangedLobby(id)) OpenQuest(id);
    isChosen |= IsKnown(id) || !QuestData::GetData(id);
  }
  if (!isChosen && !SceneGame::Exist()) OpenQuest(choices.front(), true);
}

static Ref<GDEQuestData> SuccessorRow(int id) {
  const auto row = QuestData::GetData(id);
  if (!row) AppUtils::Error(Format("Deleted Quest: {}", id));
  return row;
}

// False for a known order, for an object index of -1, and as soon as one object was changed. An
// order without objects passes.
bool QuestController::CheckUnchangedLobby(int id) const {
  if (IsKnown(id)) return false;
  const auto row = SuccessorRow(id);
  for (std::size_t i = 0; row && i < row->CompleteObjIndexes.size(); ++i) {
    const int object = row->CompleteObjIndexes[i];
    const auto& shown = row->CompleteObjOnOff;
    // A short on/off list falls back to its first entry: objects {4, 5, 6} with {true, false} are
    // checked as true, false, true. An empty list means false.
    const bool onOff = !shown.empty() && shown[i < shown.size() ? i : 0];
    if (object == -1 || userData_->MapData->CheckMapChanged(row->CompleteAreaKey, object, onOff))
      return false;
  }
  return true;
}

// A deleted row passes here after being logged, and OpenQuest then turns it away.
bool QuestController::CheckNeedCompleteQuestToOpen(int id) const {
  const auto row = SuccessorRow(id);
  return !row ||
         std::ranges::all_of(row->NeedCompleteQuestToOpen, [&](int before) { return IsQuestClear(before); });
}

// --- One order

void QuestController::OpenQuest(int id, bool) {
  // Makes repeated calls harmless, which matters because CheckOpen derives the same successors at
  // every start. The unnamed flag has no effect.
  if (GetOpenedIds().Contains(id) || IsDoneForGood(id)) return;
  const auto row = QuestData::GetData(id);
  if (!row) return AppUtils::Error(Format("Quest ID:{} No data!", id));
  Saved().Opened.Add(id);
  _questPassRateManager->SetStatus(MergeBoardIdent::Main, id, QuestPassRateController::QuestStatus::Start);
  for (const auto& [need, count] : QuestData::GetNeedItem(id)) {
    if (need.item != ItemType::None) _itemCollectionManager->AddCollectionQuest(need.item);
  }
  // Without a game scene there is no announcement.
  if (SceneGame::Exist()) Announce(row).OwnedBy(this);
}

// QuestOpenEventEnd is published once the order is on offer, which may be much later than
// OpenQuest. An order whose event is closed publishes nothing.
Task<> QuestController::Announce(Ref<GDEQuestData> row) {
  co_await UIViewController::Instance->WaitUntilHide("EventCityManReward");
  if (co_await MarkWhenOnOffer(row)) Publish(QuestOpenEventEnd{row->Id});
}

// Two events are on offer from a certain order on. False for any other that is not.
Task<bool> QuestController::MarkWhenOnOffer(Ref<GDEQuestData> row) {
  if (!LocalEventController::IsOpenedEventOpenQuest(*row)) {
    const std::string_view event = row->LocalEvent ? std::string_view(row->LocalEvent->Key) : "";
    const int awaited = event == "CityMan" ? 27890 : event == "Fortress" ? 68040 : 0;
    if (awaited == 0) co_return false;
    // The filter lets through just the value true, so the coroutine sleeps until the awaited order
    // is cleared.
    co_await NextOf(ObservableQuestClear(awaited).Filter(std::identity()));
  }
  QuestArrowController::SpawnQuestArrow(*row);
  co_return true;
}

// Waits for the lobby, the quest scenes, the story and the popups in turn, as each can hold up the
// next. The scene is fetched anew after a wait because it may have gone in the meantime. Skipping
// the download notes the opening dialogue as skipped.
Task<> QuestController::TryOpenDownloadViewAsync(Ref<GDEQuestData> row, Callback<> onCompleted) {
  co_await _screenManager->WaitUntilScreen(ScreenState::Lobby);
  if (const auto lobby = SceneGame::Instance(); lobby && lobby->ShowingQuest) {
    co_await lobby->WaitShowingQuestFinishedAsync();
    co_await NextFrame();
    co_await WaitUntilHideAll();
  }
  if (const auto lobby = SceneGame::Instance()) co_await lobby->WaitDoingQuestFinishedAsync();
  co_await DialogueController::WaitUntilStoryRests();
  co_await WaitUntilHideAll();
  const auto popup = UIViewController::GetView<DownloadAssetsPopup>("DownloadAssets");
  if (!popup) co_return;
  const auto skip = [this, row] {
    userData_->DialogueData->AddSkippedOpenQuestDialogue(row->CompleteAreaKey, row->OpenDialogue);
  };
  popup->SetView({}, {this, skip}, false, row->CompleteAreaKey, std::move(onCompleted));
}

Task<> QuestController::WaitUntilHideAll() {
  // The pause comes before the check, so a popup that opens within these 1.5 seconds is still
  // waited for.
  co_await Seconds(1.5f);
  const auto rewards = GetRewardPopup::Instance;
  if (UIViewController::Instance->IsEmpty() && !(rewards && rewards->IsShown())) co_return;
  co_await UIViewController::Instance->WaitUntilHideAll(3);
}

}  // namespace Vestra
