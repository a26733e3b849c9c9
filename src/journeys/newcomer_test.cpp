#include <cstdlib>

#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "core/constants/merge_game.h"
#include "journeys/kit/board.h"
#include "journeys/kit/city.h"
#include "journeys/kit/screen.h"
#include "journeys/player.h"
#include "merge/board/board_cells.h"
#include "merge/board/item_registry.h"
#include "merge/board/items/item_chest.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board/merge_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/input/input.h"
#include "platform/scenes/application.h"
#include "platform/text/texts.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/quest_tables.h"

using namespace platform;
using namespace Journeys;
using namespace Vestra;

namespace {

UserData& Save() { return *UserData::Instance; }
QuestController& Orders() { return *QuestController::Instance; }
MergeBoardContent& Board() { return *MergeBoardController::Instance->Content(); }

bool IsWithinReach(const Target& target) {
  const auto found = target.Candidates();
  if (found.empty()) return false;
  const std::optional<Rect> area = VisibleAreaOf(*found.front());
  return area && !EventSystem::InTheWayOf(*found.front(), area->Center());
}

// How many steps lead from an item to those of a chain: what it yields, and what becomes of that. None: no
// way.
std::optional<int> StepsTo(ItemCategory goal, const GDEItemData& from) {
  std::set<std::string> known{from.Name};
  std::vector<std::string> reached{from.Name};
  for (int steps = 0; !reached.empty(); ++steps) {
    std::vector<std::string> next;
    const auto add = [&](const std::vector<std::string>& names) {
      for (const std::string& name : names) {
        if (!name.empty() && known.insert(name).second) next.push_back(name);
      }
    };
    for (const std::string& name : reached) {
      Ref<GDEItemData> row;
      if (!DataItem::GetDataByName(name, row)) continue;
      if (steps > 0 && row->Type == goal) return steps;
      for (const auto& product : {row->ReachingProduct, row->SelfReachingProduct}) {
        if (product) add(product->Items);
      }
      if (row->DisposableProduct) add(row->DisposableProduct->Items);
      if (row->Chest) add(row->Chest->Items);
      for (const auto& bonus : row->GetAllMergeSpawnData()) add({bonus->Name});
      if (steps > 0) add({row->Merge, row->TimerChangeTarget});
    }
    reached = std::move(next);
  }
  return std::nullopt;
}

constexpr int kFirstOldRuin = 3000;  // from there on stands what only quests of its own rebuild

// Plays as the game hints, pays nothing and knows no cheat. A touch takes him a second.
class Newcomer : public Player {
 public:
  void PassesFirstTutorial() { ClearsWayTo("MoveToLobbyHUDButton"); }
  void PlaysOrdersUpTo(int last) {
    while (!Orders().IsQuestClear(last)) {
      const int before = touches_;
      ClearsWayTo("MoveToLobbyHUDButton");
      if (DateTime::Now() - lastTended_ > TimeSpan::Minutes(3)) TendsCity();
      if (!HandsIn() && !TakesGifts() && !Merges() && !OpensChests() && !Unstacks() && !Produces() &&
          !MakesRoom()) {
        DateTime::Now() - lastTended_ < TimeSpan::Minutes(2) ? IsPatient() : TendsCity();
      }
      if (touches_ == before && waitedInVain_ > 60) {
        Looks("stuck");
        FAIL("he is stuck at the orders ", Joined(Orders().GetOpenedIds().Get(), " "), DescribeBoard());
      }
    }
  }
  void Reports() {
    ClearsWayTo("MoveToLobbyHUDButton");  // what a window still holds is not his yet
    std::string table;
    for (const auto& [level, time] : times_)
      table += Format("\n  level {}: {:.0f} minutes of play, {:.0f} of waiting", level, time.played / 60,
                      time.waited / 60);
    MESSAGE(touches_, " touches", table);
  }

 private:
  struct Time {
    float played = 0, waited = 0;
  };

  void Touches(Vector2 place) {
    InputQueue::PressMouse(place);
    Hurries(0.03f);
    InputQueue::ReleaseMouse(place);
    Hurries(0.03f);
    Passes();
  }
  void Pulls(Vector2 from, Vector2 to) {
    InputQueue::PressMouse(from);
    Hurries(0.03f);
    InputQueue::MoveMouse(Lerp(from, to, 0.5f));
    Hurries(0.1f);
    InputQueue::MoveMouse(to);
    Hurries(0.3f);
    InputQueue::ReleaseMouse(to);
    Hurries(0.03f);
    Passes();
  }
  void Passes() {
    for (int frame = 0; frame < 3; ++frame) Hurries(0.3f);
    ++touches_;
    times_[Save().Level.Get()].played += 1;
    waitedInVain_ = 0;
  }
  void TouchesOn(const Target& target) { Touches(VisibleAreaOf(*target.Candidates().front())->Center()); }
  static Vector2 MiddleOfHole() {
    const SceneObject& mask =
        *Ostrel::TutorialController::Instance->Hole->Object().FindChild("holeHolder/Back");
    const Rect left = AreaOf(*mask.FindChild("L")), right = AreaOf(*mask.FindChild("R"));
    return {(left.Right() + right.x) / 2, (left.y + left.Top()) / 2};
  }
  static Vector2 Middle(Coord cell) { return *At(cell).Pixel(); }

  // Whatever the game shows or points at. The map and the board have words of their own.
  bool Answers(bool isWindow) {
    const auto& guide = *Ostrel::TutorialController::Instance;
    std::vector<Target> answers{Target(Named("Buttons/Ok"))};
    if (isWindow)
      answers.insert(answers.end(), {Named("RemoveObstaclesWindow(Clone)/Yes"), "Go on", "Collect", "Take",
                                     "Later", "Skip"});
    const auto answer = std::ranges::find_if(answers, IsWithinReach);
    if (answer != answers.end()) {
      TouchesOn(*answer);
    } else if (guide.IsActive() && guide.Hole->Object().IsActive()) {
      Touches(MiddleOfHole());
    } else if (isWindow && IsWithinReach(Named("Close"))) {
      TouchesOn(Named("Close"));
    } else {
      return false;
    }
    return true;
  }
  void ClearsWayTo(std::string_view button) {
    const Named target{std::string(button)};
    const auto isClear = [&] {
      return IsWithinReach(target) && !IsWithinReach(Named("Buttons/Ok")) &&
             !Ostrel::TutorialController::Instance->IsActive();
    };
    for (int tries = 0; !isClear(); ++tries) {
      if (tries > 100) {
        Looks("stuck");
        FAIL("nothing leads to ", button, "\n", DescribeScreen());
      }
      if (!Answers(!IsWithinReach(target)) && tries % 8 == 7) PressesBack();
      Waits(0.5f);
    }
  }

  // --- The city

  static std::vector<Ref<Ostrel::BuildingEntity>> Buildings() {
    std::vector<Ref<Ostrel::BuildingEntity>> buildings;
    for (const auto& entity : Ostrel::CityOf(false).EntitiesOnCurLoc()) {
      auto* building = entity->As<Ostrel::BuildingEntity>();
      if (building && !building->Stored() && building->EntityBehaviour) buildings.push_back(*building);
    }
    return buildings;
  }
  void TouchesBuilding(const Ostrel::Entity& building) {
    LookAt(building.IsometricData->Position());
    Hurries(0.3f);
    Touches(Footprint(building));
    for (int second = 0; second < 20 && building.IsIn(Ostrel::EntityStateType::Preparing); ++second) Waits(1);
    ClearsWayTo("ButtonBoardMain");
  }
  Ref<Ostrel::Quest> Story() const {
    for (const auto& [id, quest] : Ostrel::ProfileController::Instance->QuestManager->ActiveQuests) {
      if (quest->Description->QuestGroupType == "main") return quest;
    }
    return {};
  }
  void TendsCity() {
    ClearsWayTo("MoveToLobbyHUDButton");
    TouchesOn(Named("MoveToLobbyHUDButton"));
    ClearsWayTo("ButtonBoardMain");
    for (const auto& building : Buildings()) {
      if (building->IsIn(Ostrel::EntityStateType::Loot)) TouchesBuilding(*building);
    }
    for (int rounds = 0; rounds < 6; ++rounds) {
      const auto quest = Story();
      if (!quest) break;
      const int id = quest->Id();
      TouchesOn(Named("QuestButton"));
      Waits(1);
      for (const char* way : {"Main/Use", "Main/Help"}) {
        if (!IsWithinReach(Named(way))) continue;
        TouchesOn(Named(way));
        break;
      }
      Waits(1);
      ClearsWayTo("ButtonBoardMain");
      for (const auto& building : Buildings()) {
        if (building->Id() >= kFirstOldRuin) continue;
        for (int step = 0; step < building->BuildStepsCount() + 4 && !building->IsBuildingFinished(); ++step)
          TouchesBuilding(*building);
      }
      Waits(2);
      ClearsWayTo("ButtonBoardMain");
      if (const auto next = Story(); next && next->Id() == id) break;
    }
    TouchesOn(Named("ButtonBoardMain"));
    ClearsWayTo("MoveToLobbyHUDButton");
    Waits(1);
    lastTended_ = DateTime::Now();
  }

  // --- The board

  bool HandsIn() {
    if (IsWithinReach("Deliver")) {
      TouchesOn("Deliver");
      return true;
    }
    // One that only waits for a level stands in the list.
    const auto& open = Orders().GetOpenedIds().Get();
    if (std::ranges::none_of(open, [](int id) {
          const auto row = QuestData::GetData(id);
          return row && row->Type == "Main" && row->NeedLevel > 0 && Orders().IsQuestComplete(id);
        }))
      return false;
    for (const Target& way :
         {Target("Orders"), Target(Named("Locked/Go")), Target(Named("Content/Deliver"))}) {
      Taps(way);
      Waits(1);
    }
    return true;
  }

  std::vector<Ref<ItemContent>> Items() const {
    std::vector<Ref<ItemContent>> items;
    for (const auto& item : Board().ItemContentManager->ItemContents()) {
      if (item->Cell() && item->ItemLocal->Visibility == ItemVisibility::Visible && item->IsUnlockArea())
        items.push_back(item);
    }
    return items;
  }
  static bool IsUsable(const ItemContent& item) { return !item.ItemLocal->Lock && !item.Bubble; }

  // Everything that gives coins, energy, experience or time when it is touched.
  bool TakesGifts() {
    for (const auto& item : Items()) {
      const auto row = DataItem::GetData(item->ItemType());
      if (!IsUsable(*item) || !row->ItemTap) continue;
      const Coord cell = *item->Cell();
      const ItemType type = item->ItemType();
      for (int taps = 0; taps < 3 && TypeAt(cell) == type; ++taps) Touches(Middle(cell));
      return true;
    }
    return false;
  }

  bool Merges() {
    const auto needs = QuestController::GetQuestNeedList();
    const auto items = Items();
    for (const auto& to : items) {
      if (!to->PossibleMerge()) continue;
      for (const auto& from : items) {
        if (from == to || !IsUsable(*from) || !Board().MergeController->PossibleMerge(*from, *to)) continue;
        const auto need = needs.find(from->ItemType());
        const int spare =
            QuestController::GetItemCount(from->ItemType()) - (need == needs.end() ? 0 : need->second);
        if (spare < (to->ItemLocal->Lock ? 1 : 2)) continue;
        Pulls(Middle(*from->Cell()), Middle(*to->Cell()));
        return true;
      }
    }
    return false;
  }

  bool IsAnyChestOpening() const {
    return std::ranges::any_of(Items(), [](const auto& item) {
      const auto chest = item->template TryResolve<ItemChest>();
      return chest && chest->ChestState().Get() == ChestState::Opening;
    });
  }
  bool OpensChests() {
    for (const auto& item : Items()) {
      const auto chest = item->TryResolve<ItemChest>();
      if (!chest || !IsUsable(*item)) continue;
      const Coord cell = *item->Cell();
      if (chest->PossibleTap.Get()) {
        if (Board().SlotManager->GetEmptyCount() == 0) continue;
        Touches(Middle(cell));
        return true;
      }
      if (chest->ChestState().Get() != ChestState::NotOpen || IsAnyChestOpening()) continue;
      Touches(Middle(cell));
      if (!IsWithinReach(Named("Buttons/Open"))) continue;
      Taps(Named("Buttons/Open"));
      return true;
    }
    return false;
  }

  bool Unstacks() {
    const Named stack{"Stack/StackButton"};
    if (Board().SlotManager->GetEmptyCount() < 3 || !IsWithinReach(stack)) return false;
    TouchesOn(stack);
    return true;
  }

  bool Produces() {
    if (Board().SlotManager->GetEmptyCount() == 0) return false;
    Ref<ItemContent> best;
    int least = INT_MAX;
    for (const auto& [type, count] : QuestController::GetQuestNeedCountList()) {
      if (count <= 0) continue;
      for (const auto& item : Items()) {
        const auto tap = item->TryResolve<IItemTap>();
        if (!IsUsable(*item) || !tap || !tap->PossibleTap.Get()) continue;
        if (tap->CostsEnergy() && Save().GetEnergy() == 0) continue;
        const auto steps = StepsTo(DataItem::GetCategory(type), *DataItem::GetData(item->ItemType()));
        if (steps && *steps < least) least = *steps, best = item;
      }
    }
    if (!best) return false;
    Touches(Middle(*best->Cell()));
    return true;
  }

  // Sells what no order asks for and nothing comes out of.
  bool MakesRoom() {
    if (Board().SlotManager->GetEmptyCount() > 1) return false;
    std::set<ItemCategory> needed;
    for (const auto& [type, count] : QuestController::GetQuestNeedList())
      needed.insert(DataItem::GetCategory(type));
    Ref<ItemContent> worst;
    const auto price = [&](const ItemContent& item) {
      return DataItem::GetItemLevelTextPoint(item.ItemType()) +
             (needed.contains(DataItem::GetCategory(item.ItemType())) ? 1000 : 0);
    };
    for (const auto& item : Items()) {
      const auto row = DataItem::GetData(item->ItemType());
      if (!IsUsable(*item) || row->SaleGold < 0 || row->ReachingProduct || row->Chest) continue;
      if (!worst || price(*item) < price(*worst)) worst = item;
    }
    if (!worst) return false;
    Touches(Middle(*worst->Cell()));
    for (const Target& way : {Target("Sell"), Target(Named("Buttons/Dump")), Target(Named("Panel/Yes"))}) {
      if (IsWithinReach(way)) TouchesOn(way);
    }
    return true;
  }

  void IsPatient() {
    constexpr int minutes = 2;
    LetsPass(TimeSpan::Minutes(minutes));
    times_[Save().Level.Get()].waited += minutes * 60;
    ++waitedInVain_;
  }

  std::string DescribeBoard() const {
    std::string all = Format("\n  energy {}, needs", Save().GetEnergy());
    for (const auto& [type, count] : QuestController::GetQuestNeedCountList())
      all += Format(" {} {}", count, DataItem::GetName(type));
    all += "\n  board";
    for (const auto& item : Items())
      all += Format(" {}{}", DataItem::GetName(item->ItemType()), IsUsable(*item) ? "" : "!");
    return all + "\n" + DescribeScreen();
  }

  int touches_ = 0, waitedInVain_ = 0;
  std::map<int, Time> times_;
  DateTime lastTended_;
};

int NumberIn(const char* variable, int otherwise) {
  const char* const text = std::getenv(variable);
  return text ? std::atoi(text) : otherwise;
}

}  // namespace

// LAST_ORDER=1200 plays further.
TEST_CASE_FIXTURE(Newcomer,
                  "newcomer: the first tutorial leads to the board, where no order keeps him stuck") {
  Begins({.isNew = true, .getsCityTutorial = true});
  PassesFirstTutorial();
  PlaysOrdersUpTo(NumberIn("LAST_ORDER", 1090));
  Reports();
}
