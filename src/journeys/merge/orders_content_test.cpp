#include <doctest/doctest.h>

#include "journeys/player.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board/merge_board_controller.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/rows/items.h"
#include "savedata/tables/rows/quests.h"
#include "savedata/tables/static_tables.h"

// Nobody may be asked for what he can't make.
namespace Vestra {
namespace {

using namespace platform;
using Names = std::vector<std::string>;

// All that can be had again and again with some things, however long it takes.
class Workshop {
 public:
  explicit Workshop(MergeBoardIdent board) {
    for (const auto& column : MergeBoardController::Instance->GetBoard(board).BoardItems) {
      for (const auto& item : column) {
        if (item) Get(*DataItem::GetData(item->ItemType));
      }
    }
  }

  void Get(const Names& names) {
    for (const std::string& name : names) {
      if (Ref<GDEItemData> item; DataItem::GetDataByName(name, item)) Get(*item);
    }
  }
  bool Lacks(const std::string& name) const {
    Ref<GDEItemData> item;
    return DataItem::GetDataByName(name, item) && !endless_.contains(name);
  }

 private:
  void Get(const GDEItemData& item) {
    Run(item);
    if (++counts_[item.Name] % 2 == 0) Get(Names{item.Merge});
  }

  void Run(const GDEItemData& item) {
    for (const auto& link : {item.ReachingProduct, item.SelfReachingProduct}) {
      if (link) MakeEndless(link->Items);
    }
    if (item.DisposableProduct && !item.DisposableProduct->Consumed.empty())
      MakeEndless(item.DisposableProduct->Items);
  }

  void MakeEndless(const Names& names) {
    for (const std::string& name : names) {
      Ref<GDEItemData> item;
      if (!DataItem::GetDataByName(name, item) || !endless_.insert(name).second) continue;
      Run(*item);
      MakeEndless({item->Merge});
      for (const auto& bonus : item->GetAllMergeSpawnData()) MakeEndless({bonus->Name});
    }
  }

  std::map<std::string, int> counts_;
  std::set<std::string> endless_;
};

void AddForerunners(const GDEQuestData& order, std::set<const GDEQuestData*>& found) {
  const auto names = [&](const std::vector<int>& ids) { return std::ranges::count(ids, order.Id) > 0; };
  for (const GDEQuestData& other : GDEDataManager::GetAllItems<GDEQuestData>()) {
    const bool opensIt = names(other.CompleteOpenQuest) || names(other.EventEndOpenQuest) ||
                         names(other.EventEndMaxLevelOpenQuest);
    if (opensIt && found.insert(&other).second) AddForerunners(other, found);
  }
}

using Journeys::Player;

TEST_CASE_FIXTURE(Player, "content: every order and every story can be fulfilled with what came before") {
  Begins();
  for (const GDEQuestData& order : GDEDataManager::GetAllItems<GDEQuestData>()) {
    std::set<const GDEQuestData*> before;
    AddForerunners(order, before);
    if (before.empty()) continue;  // the guide gives the first one's; others come with the island
    Workshop workshop(MergeBoardIdent::Main);
    for (const GDEQuestData* done : before) workshop.Get(done->Reward);
    for (const std::string& need : order.NeedItem)
      CHECK_FALSE_MESSAGE(workshop.Lacks(need), order.Id, " wants ", need);
  }

  const Workshop wedding(MergeBoardIdent::LemonTree);
  for (const auto& guest : GDEDataManager::GetAllItems<GDEEventQuestLemonTreeData>()) {
    for (const std::string& need : guest.NeedItem)
      CHECK_FALSE_MESSAGE(wedding.Lacks(need), guest.Id, " wants ", need);
  }

  std::set<std::string> given;
  for (const auto& row : GDEDataManager::GetAllItems<GDELocalEventDialogueQuestData>()) {
    const Workshop story(LocalEventController::GetBoardIdent(row.LocalEventKey));
    for (const std::string& need : row.NeedItem)
      CHECK_MESSAGE((given.erase(need) || !story.Lacks(need)), row.Key, " wants ", need);
    given.insert(row.RewardItem.begin(), row.RewardItem.end());
  }
  UserProfileSaveController::Save(TheSave(), true);  // with the boards that were only looked at
}

}  // namespace
}  // namespace Vestra
