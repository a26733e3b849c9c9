/*
 * Moves the orders by following the links between the rows of the quest table. LeadingTo follows
 * them backwards, for Test_PassAllQuset, and ListFrom forwards, for Test_GetTotalQuest. Whatever
 * is completed here goes through Test_CompleteQuestForce, which turns away ids without a row. The
 * functions for the save change its friends, shop and stack directly and share nothing with the
 * orders.
 */
#include "devtools/merge_tools/story_cheats.h"

#include <ranges>
#include <set>

#include "merge/board/merge_board_controller.h"
#include "merge/quests/quest_controller.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/board/merge_item_local.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/shop_local.h"
#include "savedata/social/friends_data_local.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/rows/quests.h"
#include "scene/scene_game.h"

namespace Vestra::StoryCheats {

using namespace platform;

namespace {

constexpr int firstQuest = 1000, flowerGardenQuest = 2250, weddingHallQuest = 48999;

auto Rows() { return GDEDataManager::GetAllItems<GDEQuestData>(); }
Ref<GDEQuestData> RowOf(int id) { return GDEDataManager::Get<GDEQuestData>(id); }
bool Holds(const std::vector<int>& ids, int id) { return std::ranges::count(ids, id) > 0; }
// A copy, because completing or rolling back a quest can change the live list while its ids are
// still being used.
std::vector<int> Copied(const ReactiveList<int>& ids) { return {ids.begin(), ids.end()}; }

std::string AreaOf(int id) {
  const Ref<GDEQuestData> row = RowOf(id);
  return row ? row->CompleteAreaKey : "";
}

// These quests count towards an area other than their row may say; it is used only to find an open
// quest of the newest area.
std::string AreaToPassOf(int id) {
  if (id == 2190 || id == 2200 || id == 2230) return "MansionCentralStatue";
  return id == flowerGardenQuest ? "FlowerGardenEvent" : AreaOf(id);
}

// Gathers the direct predecessors from three places: rows that open this quest, quests its own row
// needs, and rows whose first selectable quest it is. One may come twice: if 10 opens 12 and 12
// needs {10, 11}, the result is 10, 10, 11. The caller sorts out repeats.
std::vector<int> LeadingTo(int id) {
  std::vector<int> ids;
  for (const GDEQuestData& row : Rows())
    if (Holds(row.CompleteOpenQuest, id)) ids.push_back(row.Id);
  if (const Ref<GDEQuestData> own = RowOf(id))
    std::ranges::copy(own->NeedCompleteQuestToOpen, std::back_inserter(ids));
  for (const GDEQuestData& row : Rows())
    if (!row.CompleteSelectableQuest.empty() && row.CompleteSelectableQuest[0] == id) ids.push_back(row.Id);
  std::erase(ids, 0);
  return ids;
}

// Ways that meet again, or run in a circle, end at an id already listed, so each is written and
// counted once.
void ListFrom(int id, std::set<int>& listed, std::string& text) {
  if (!listed.insert(id).second) return;
  text += Format("{}\n", id);
  if (const Ref<GDEQuestData> row = RowOf(id))
    for (const int next : row->CompleteOpenQuest) ListFrom(next, listed, text);
}

}  // namespace

void Test_LoadNextQuest(bool isNew) {
  const std::vector<int> opened = Copied(TheOrders().GetOpenedIds());
  if (opened.empty()) return;
  if (!isNew) return Test_CompleteQuestForce(opened.front());
  SceneGame::SetNewMap();
  const std::string& area = SceneGame::newMap;
  const auto open = std::ranges::find(opened, area, &AreaToPassOf);
  if (open != opened.end() && *open != 0) return Test_CompleteQuestForce(*open);

  // No open quest belongs to the area, so one of its own is completed though it is not open: the
  // lowest id, as the set is sorted, except in two areas that have a fixed one. An empty area key
  // matches nothing, or else rows without an area would be taken for it.
  std::set<int> inArea;
  for (const GDEQuestData& row : Rows())
    if (!area.empty() && row.CompleteAreaKey == area) inArea.insert(row.Id);
  if (inArea.empty()) return;
  if (area == "FlowerGardenEvent") return Test_CompleteQuestForce(flowerGardenQuest);
  Test_CompleteQuestForce(area == "WeddingHall" ? weddingHallQuest : *inArea.begin());
}

void Test_RollbackQuest(bool isNew) {
  if (isNew) SceneGame::SetNewMap();
  // Goes from the end of the completed list and stops after one quest. With isNew, if 1, 2 and 3
  // are completed and 3 belongs to another area, 2 is rolled back.
  for (const int id : Copied(TheOrders().GetCompletedIds()) | std::views::reverse) {
    if (isNew && AreaOf(id) != SceneGame::newMap) continue;
    if (!isNew || id != 0) TheOrders().RollbackQuest_Force(id);
    return;
  }
}

// The list grows while it is walked, hence the index, which stays valid when push_back moves the
// elements. Ids already in it are not added again, so circles come to an end.
void Test_PassAllQuset(int quest, bool include) {
  std::vector<int> way{quest};
  for (std::size_t i = 0; i < way.size(); ++i) {
    for (const int id : LeadingTo(way[i]))
      if (!Holds(way, id)) way.push_back(id);
  }
  // The quest itself stands first, so it is last in reverse, and taking one fewer leaves it out.
  // If 30 needs 20 and 20 needs 10, the list is 30, 20, 10: completed are 10, 20, 30, or just 10,
  // 20 without include.
  for (const int id : way | std::views::reverse | std::views::take(way.size() - (include ? 0 : 1)))
    Test_CompleteQuestForce(id);
}

void Test_OpenQuestForce(int id) { TheOrders().OpenQuest(id); }

void Test_CompleteQuestForce(int id) {
  if (!RowOf(id)) return LogWarning("There is no quest {}", id);
  TheOrders().CompleteQuest_Force(id);
}

void ForceClearQuestByAreaGroup(std::string_view areaKey) {
  for (const GDEQuestData& row : Rows()) {
    if (row.AreaGroupKey == areaKey && !(row.Type == "EventOpen" && row.LocalEvent.Get()))
      Test_CompleteQuestForce(row.Id);
  }
}

std::string Test_GetTotalQuest() {
  std::set<int> listed;
  std::string text = "quest list\n";
  ListFrom(firstQuest, listed, text);
  return text + Format("Total number of quests: {}", listed.size());
}

// --- The save

void Test_SetAllFakeUnFriends() { TheSave().FriendsData->FakeFriendSaveDatas.Clear(); }

void Test_EnergyBoosterPurchaseCnt() {
  // Both levels are asked for before they are indexed, so a save without this tab or product stays
  // as it is.
  auto& tabs = TheSave().Shop->ShopItems;
  if (tabs.contains("Energy") && tabs["Energy"]->Items.contains("EnergyBooster_0"))
    tabs["Energy"]->Items["EnergyBooster_0"]->ResetPurchaseCount();
}

void Test_AddRewardAdsShownCount() { TheSave().Shop->AddPurchaseCount("AdsInteraction_0"); }

void Test_Restore(std::string productId) {
  TheSave().Restore(std::move(productId), DateTime::UtcNow()).OwnedBy(UserData::Instance);
}

void Test_StackItem() {
  MergeBoardController::Instance->GetBoard(MergeBoardIdent::Main)
      .InsertStack(MergeItemLocalFactory::CreateDefault(ItemType::Emptyzhongzi_xiaodai_04));
}

}  // namespace Vestra::StoryCheats
