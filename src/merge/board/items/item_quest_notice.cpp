/*
 * Chooses, once for each item, which quest controllers decide on its marks. The current board
 * selects the branch, and the marks become streams that follow those controllers. The controllers
 * are resolved through the item's container, so each branch needs those of its own board to be
 * bound there.
 */
#include "merge/board/items/item_quest_notice.h"

#include "core/constants/environment.h"
#include "lobby/passes/season/season_pass_quest_controller.h"
#include "lobby/passes/season/season_pass_step_controller.h"
#include "lobby/story_events/event_quest_controllers.h"
#include "merge/board/flower_garden/garden_quests.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/quests/merge_quest_controller.h"
#include "merge/quests/quest_controller.h"
#include "social/guilds/bingo/guild_bingo.h"

namespace Vestra {

using namespace platform;

static Stream<bool> Either(Stream<bool> a, Stream<bool> b) {
  // The result is true while at least one side is: false and true give true, and it turns false
  // when both are.
  return CombineLatest([](bool first, bool second) { return first || second; }, std::move(a), std::move(b));
}

ItemQuestNotice::ItemQuestNotice(const ItemContent& item) {
  // In the editor, or for an item that isn't normal, all three marks keep their constant false.
  if (GlobalVars::BoardEditor || !MergeItemLocalAssistant::IsNormal(*item.ItemLocal, ItemType::None)) return;
  const ItemType type = item.ItemType();
  if (MergeBoardController::Current() == MergeBoardIdent::Main) {
    const auto orders = item.TryResolve<QuestController>();
    const auto city = item.TryResolve<MergeQuestController>();
    Notice = Either(orders->ObservableIsQuestItem(type), city->ObservableIsQuestItem(type));
    // The guild's answer is a plain value, so the orders' stream serves as the signal to ask for
    // it again.
    GuildBingoNotice =
        orders->ObservableQuest().Map([type](Nothing) { return GuildBingo::Instance->IsQuestItem(type); });
    SingleItemNotice = Either(orders->ObservableQuestCompleteBySingleItem(type),
                              city->ObservableQuestCompleteBySingleItem(type));
  } else if (MergeBoardController::Current() == MergeBoardIdent::LemonTree) {
    // LemonTree is tested ahead of IsEventBoard, so it gets this controller whatever IsEventBoard
    // says of it.
    Notice = item.TryResolve<EventQuestController>()->ObservableIsQuestItem(type);
  } else if (EnumAssistant::IsEventBoard(MergeBoardController::Current())) {
    Notice = item.TryResolve<EventCityBoardQuestController>()->ObservableIsQuestItem(type);
  } else if (MergeBoardController::Current() == MergeBoardIdent::Season) {
    Notice = Either(item.TryResolve<SeasonPassQuestController>()->ObservableIsQuestItem(type),
                    item.TryResolve<SeasonPassStepController>()->ObservableIsNeedItem(type));
  } else if (MergeBoardController::Current() == MergeBoardIdent::FlowerGarden) {
    Notice = Either(item.TryResolve<FlowerGardenFactoryQuestViewController>()->ObservableIsQuestItem(type),
                    item.TryResolve<FlowerBoardQuestController>()->ObservableIsQuestItem(type));
  }
}

}  // namespace Vestra
