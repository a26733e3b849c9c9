/*
 * Fills and empties merge boards from a developer's panel. OnStart fills two dropdown lists and
 * loads the first board a frame later; after that the panel's operations do the work. What changes
 * cells or the stack goes through CacheBoard, which sees to it that a board is loaded, and cells
 * are then set by Replace. The lists and the vectors boardKinds and itemTypes share their order,
 * so a list's value serves as an index into its vector.
 */
#include "merge/board/board_messages.h"
#include "merge/board/item_registry.h"
#include "merge/board/item_stack_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/panel/board_buttons.h"
#include "merge/economy/energy_controller.h"
#include "platform/object/described.h"
#include "platform/object/random.h"
#include "platform/stream/broker.h"
#include "platform/ui/controls/dropdown.h"
#include "platform/ui/input/button.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/board/merge_item_local.h"
#include "savedata/tables/items/data_item.h"
#include "ui/screens/pingmu_guodu.h"

namespace Vestra {

using namespace platform;

// The panel from which a developer loads any board, and fills or empties it.
class CheatMissionGame final : public Component {
 public:
  static void Describe(Description<CheatMissionGame>);

 private:
  // ReplaceAll goes through these 63 cells, x from 0 to 6 and y from 0 to 8; the size is fixed
  // here and not asked of the board.
  static constexpr int columns = 7, rows = 9;

  void OnStart() override;
  void OnChangeBoardType() { LoadBoard(boardKinds.at(boardList->Value())); }
  void LoadBoard(MergeBoardIdent type);
  bool CacheBoard();  // false without the boards' controller

  void CreateItem() {
    if (CacheBoard()) Replace(Coord, ChosenItem());
  }
  void CreateItemAll();
  void RandomCreate();
  void RemoveAll();
  void PushStackItem() { Push(ChosenItem()); }
  void RandomStack() { Push(MergeItemLocalFactory::CreateDefault(RandomType())); }
  void PopStackItem() {
    if (CacheBoard() && StackManager) StackManager->Pop();
  }
  void UseEnergy() {
    if (energy) energy->UseEnergy(1, AnalyticsController::EnergySpent::Cheat);
  }
  void AddEnergy100() {
    if (energy) energy->AddEnergy(100);
  }

  Ptr<MergeItemLocal> ChosenItem() const;
  // Counts on RandomInt leaving out its upper bound: at() throws for an index equal to the size.
  ItemType RandomType() const { return itemTypes.at(RandomInt(0, static_cast<int>(itemTypes.size()))); }
  void Replace(Vestra::Coord cell, const Ptr<MergeItemLocal>& item);  // none leaves the cell empty
  template <class Make>
  void ReplaceAll(Make make);
  void Push(const Ptr<MergeItemLocal>& item) {
    if (CacheBoard() && StackManager) StackManager->Push(*item);
  }

  NeedIfAny<MergeBoardController> BoardManager;
  NeedIfAny<ItemStackController> StackManager;
  NeedIfAny<EnergyController> energy;

  MergeBoardIdent BoardType = MergeBoardIdent::Test;  // that it begins with
  Vestra::Coord Coord{1, 0};
  Ref<Dropdown> boardList, itemList;
  Ref<Toggle> Bubble, Lock, Hidden;
  std::vector<MergeBoardIdent> boardKinds;
  std::vector<ItemType> itemTypes;  // those with a row: another one would spoil the saved board
};

DESCRIBE(CheatMissionGame) {
  BASE(Component);
  FIELDS(BoardType, boardList, itemList, Bubble, Lock, Hidden);
  OPERATIONS(OnChangeBoardType, CreateItem, CreateItemAll, RandomCreate, RemoveAll, PushStackItem,
             RandomStack, PopStackItem, UseEnergy, AddEnergy100);
}

namespace {

// Sorts the caller's vector itself, not a copy, so that the position of a name in the list is also
// that of its value in the vector. A chosen value that is not among them selects the first entry.
template <class E>
void Offer(Dropdown& list, std::vector<E>& values, E chosen) {
  std::ranges::sort(values);
  std::vector<std::string> names;
  for (const E value : values) names.push_back(ToText(value));
  list.SetOptions(std::move(names));
  const auto found = std::ranges::find(values, chosen);
  list.SetValueSilently(found == values.end() ? 0 : static_cast<int>(found - values.begin()));
}

}  // namespace

void CheatMissionGame::OnStart() {
  if (!BoardManager) return;
  boardKinds = ValuesOf<MergeBoardIdent>();
  std::erase(boardKinds, MergeBoardIdent::None);
  Offer(*boardList, boardKinds, MergeBoardIdent::Test);
  itemTypes = ValuesOf<ItemType>();
  std::erase_if(itemTypes, [](ItemType type) { return type == ItemType::None || !DataItem::GetData(type); });
  Offer(*itemList, itemTypes, ItemType::huoli_01);
  InNextFrame(*this, [this] { LoadBoard(BoardType); });
}

// In the lobby the board is reached by a change of screen, elsewhere the controller loads it on
// the spot; ClearMissionGame goes out before either. None can only come from the field BoardType,
// as OnStart takes it out of boardKinds.
void CheatMissionGame::LoadBoard(MergeBoardIdent type) {
  if (type == MergeBoardIdent::None) return;
  Publish(ClearMissionGame());
  if (pingmu_guodu::ScreenState() == ScreenState::Lobby) return GoToBoard(type);
  BoardManager->Init(type);
}

// A board that is already loaded stays as it is; the Test board is loaded only when the controller
// has no content yet.
bool CheatMissionGame::CacheBoard() {
  if (BoardManager && !BoardManager->Content()) BoardManager->Init(MergeBoardIdent::Test);
  return static_cast<bool>(BoardManager);
}

// Asks the factory anew at each call, with the list and the three toggles as they stand at that
// moment.
Ptr<MergeItemLocal> CheatMissionGame::ChosenItem() const {
  ItemLocalInfo info = ItemLocalInfo::CreateDefault();
  info.Type = itemTypes.at(itemList->Value());
  info.Visible = Hidden->IsOn() ? ItemVisibility::HiddenWithVisibleInside : ItemVisibility::Visible;
  info.Bubble = Bubble->IsOn();
  info.IsLock = Lock->IsOn();
  return MergeItemLocalFactory::Create(info);
}

// Content is used without a check, so callers go through CacheBoard first. The cell is emptied
// before anything is put in: the new item does not meet the old one, and a null item simply leaves
// the cell empty.
void CheatMissionGame::Replace(Vestra::Coord cell, const Ptr<MergeItemLocal>& item) {
  MergeItemContentController& items = *BoardManager->Content()->ItemContentManager;
  items.Remove(cell);
  if (item) items.CreateByMerge(*item, cell, *item, *item);
}

// Calls make once for each cell, not once for the whole board: that gives RandomCreate a new draw
// per cell and CreateItemAll a separate item per cell.
template <class Make>
void CheatMissionGame::ReplaceAll(Make make) {
  if (!CacheBoard()) return;
  for (int y = 0; y < rows; ++y)
    for (int x = 0; x < columns; ++x) Replace({x, y}, make());
}

void CheatMissionGame::CreateItemAll() {
  ReplaceAll([this] { return ChosenItem(); });
}

void CheatMissionGame::RandomCreate() {
  // The return type is written out because the lambda returns both nullptr and a Ptr, from which
  // no common type could be deduced.
  ReplaceAll([this]() -> Ptr<MergeItemLocal> {
    // If the shares are spread evenly from 0 to 1, about half of the cells stay empty and a tenth
    // of the items are locked: of 63 cells some 31 are filled, about 3 of them locked. Locked ones
    // are hidden as well, the others are visible.
    if (RandomShare() > 0.5f) return nullptr;
    ItemLocalInfo info = ItemLocalInfo::CreateDefault();
    info.Type = RandomType();
    info.IsLock = RandomShare() < 0.1f;
    info.Visible = info.IsLock ? ItemVisibility::HiddenWithVisibleInside : ItemVisibility::Visible;
    return MergeItemLocalFactory::Create(info);
  });
}

void CheatMissionGame::RemoveAll() {
  ReplaceAll([] { return Ptr<MergeItemLocal>(); });
}

}  // namespace Vestra
