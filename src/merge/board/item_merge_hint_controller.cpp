#include "merge/board/item_merge_hint_controller.h"

#include <algorithm>
#include <map>

#include "core/collections/sequences.h"
#include "lobby/passes/season/season_pass_quest_controller.h"
#include "lobby/passes/season/season_pass_step_controller.h"
#include "lobby/story_events/event_quest_controllers.h"
#include "merge/board/flower_garden/garden_quests.h"
#include "merge/board/item_registry.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/quests/merge_quest_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "telemetry/analytics/analytics_controller.h"

namespace Vestra {

using namespace platform;

static bool IsLocked(const Ref<ItemContent>& item) { return item->ItemLocal->Lock; }

ItemMergeHintController::ItemMergeHintController() {
  Merge(Receive<ItemMerge>().Signal(), Receive<ItemRemove>().Signal(), Receive<ItemSpawn>().Signal(),
        Receive<ActivationBooster>().Signal())
      .GatherPerFrame()
      .AfterQuiet(HintDelayTimeSecond)
      .Subscribe(this, &ItemMergeHintController::CheckHint);
  Merge(Receive<ItemRemove>().Signal(), Receive<ActivationBooster>().Signal()).Subscribe(this, [this] {
    if (boards_->Content() && !hint_.IsEmpty() && !IsStillGood()) Clear();
  });
  Receive<BoardChanged>().Subscribe(this, &ItemMergeHintController::Clear);
}

bool ItemMergeHintController::IsStillGood() const {
  return std::ranges::all_of(hint_, [this](const Ref<ItemContent>& item) {
    return item && boards_->Content()->ItemContentManager->Contains(*item) && !item->ItemLocal->Booster &&
           !item->ItemLocal->Stored && !IsQuestItem(item->ItemType());
  });
}

void ItemMergeHintController::CheckHint() {
  if (!boards_->Content() || (!hint_.IsEmpty() && IsStillGood())) return;
  Clear();
  Items candidates = FindHintItems();
  if (candidates.empty())
    return AnalyticsController::LogDBEvent(AnalyticsController::AppEventType::merge_impossible);
  Shuffle(candidates);
  const Ref<ItemContent> free = *std::ranges::find_if_not(candidates, IsLocked);
  std::erase(candidates, free);
  hint_.Add(free);
  hint_.Add(WhereOrFirstOrDefault(candidates, IsLocked));
}

// Best a kind of which one is locked, since merging frees its cell. Never what an order wants.
ItemMergeHintController::Items ItemMergeHintController::FindHintItems() const {
  std::map<ItemType, Items> byType;
  for (const auto& item : boards_->Content()->ItemContentManager->ItemContents()) {
    if (item->PossibleMerge()) byType[item->ItemType()].push_back(item);
  }
  std::vector<Items> groups;
  for (const auto& [type, items] : byType) {
    if (items.size() > 1 && !std::ranges::all_of(items, IsLocked) && !IsQuestItem(type))
      groups.push_back(items);
  }
  Shuffle(groups);
  return WhereOrFirstOrDefault(groups,
                               [](const Items& items) { return std::ranges::any_of(items, IsLocked); });
}

bool ItemMergeHintController::IsQuestItem(ItemType type) const {
  const MergeBoardIdent board = MergeBoardController::Current();
  if (board == MergeBoardIdent::Main)
    return quests_->IsQuestItem(type) || MergeQuestController::Instance->IsQuestItem(type);
  if (board == MergeBoardIdent::Season)
    return SeasonPassQuestController::Instance->IsQuestItem(type) ||
           SeasonPassStepController::Instance->IsNeedItem(type);
  if (board == MergeBoardIdent::LemonTree) return customers_->IsQuestItem(type);
  if (EnumAssistant::IsEventBoard(board)) return story_->IsQuestItem(type);
  return board == MergeBoardIdent::FlowerGarden && factories_->IsQuestItem(type);
}

}  // namespace Vestra
