/*
 * Leads the player by a pointing hand through taking a blue chest from the stack, selecting it,
 * opening it and tapping it once opened. Streams of board, stack and selection events trigger the
 * hint methods, and each of these tests the present state itself before it shows a hand. The step
 * finishes when a chest begins to open, so the hint for the opened chest runs on two flags and on
 * subscriptions made apart from Watch. The hand is shared with other steps, and the id tells which
 * one is this step's own.
 */
#include "merge/guide/chest_guide_steps.h"

#include "merge/board/board_messages.h"
#include "merge/board/item_registry.h"
#include "merge/board/item_select_controller.h"
#include "merge/board/item_stack_controller.h"
#include "merge/board/items/item_chest.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/items/item_facade.h"
#include "merge/city_link.h"
#include "merge/quests/city_hints.h"
#include "merge/quests/quest_controller.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/tables/items/data_item.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr char handId[] = "OpenChest";

bool IsBlueChest(ItemType type) { return DataItem::GetCategory(type) == ItemCategory::lansede_xiongbu; }

// The first blue chest in the given state that lies on a cell and can be moved, or null.
GuideController::Item BlueChest(ChestState state) {
  for (const auto& item : TheBoard().ItemContentManager->ItemContents()) {
    const auto chest = item->TryResolve<ItemChest>();
    if (chest && IsBlueChest(item->ItemType()) && item->Cell() && item->PossibleMove() &&
        chest->ChestState().Get() == state)
      return item;
  }
  return nullptr;
}

// Other steps run beside this one, and their hands stay.
void RemoveOwnHand() {
  if (GuideHandClick::ShowId() == handId) GuideHandClick::Despawn();
}

}  // namespace

void GuideStepOpenChest::Register() {
  WatchStack();
  WatchBoard();
  WatchOpening();
}

bool GuideStepOpenChest::IsGateOpen() const {
  return quests_->IsQuestClear(GuideController::QuestIDChestOpen);
}

void GuideStepOpenChest::Remind(const SignalStream& triggers, bool (GuideStepOpenChest::*hint)()) {
  const auto isGiven = [self = Ref(*this), hint](Nothing) {
    return self->IsGateOpen() && self->IsOnFreeBoard() && !HaveOtherTutorial() && ((*self).*hint)();
  };
  const SignalStream all = Merge(triggers, guide_->ObsPossibleChest().Signal());
  Watch(all.AfterQuiet(1).First(isGiven), [] {});
  Watch(all.AfterQuiet(3).Filter(isGiven), [] {});
}

// --- On the stack

void GuideStepOpenChest::WatchStack() {
  Watch(Receive<ItemStackPop>(), [](const ItemStackPop& taken) {
    if (IsBlueChest(taken.ItemType)) RemoveOwnHand();
  });
  Remind(Merge(stack_->StackItem().Signal(), BoardAppears(), selection_->Select().Changes().Signal(),
               Receive<CityBuildingTipsClose>().Signal()),
         &GuideStepOpenChest::Slot);
}

bool GuideStepOpenChest::Slot() {
  const auto& waiting = TheBoard().Data->Stack;
  // The back of the list is the item that comes out next, so a blue chest deeper in the stack
  // gives no hint.
  if (waiting.IsEmpty() || !IsBlueChest(waiting.Get().back()->ItemType)) return false;
  const auto tip = Anchor(ZenId::RectTransformCityBuildingTips).Find<CityBuildingTips>();
  if (tip && tip->IsOpen()) return false;  // it covers the stack
  ClearHints();
  GuideHandClick::Spawn(Anchor(ZenId::StackButton),
                        {.id = handId, .offset{30, -20}, .moveTo = Vector2(85, -88), .angle = -15});
  return true;
}

// --- On the board

void GuideStepOpenChest::WatchBoard() {
  const SignalStream selections = selection_->Select().Values().Signal();
  Watch(selections, [this] {
    // Also true once a chest is opening or a popup is up, as Possible looks at more than the
    // selection.
    if (!Possible(selection_->Select().Get())) RemoveOwnHand();
  });
  Watch(Merge(Receive<UIViewPush>().Signal(), CityLink::WindowOpens()), [] { RemoveOwnHand(); });
  Remind(Merge(BoardChanges(), selections), &GuideStepOpenChest::RunSelectChest);
  // Several of these signals can come in one frame, and they are gathered into one run.
  Watch(Merge(selections, Receive<ItemMove>().Signal(), guide_->ObsPossibleChest().Signal(), BoardAppears())
            .GatherPerFrame(),
        [this] { RunOpenChest(); });
}

bool GuideStepOpenChest::Possible(const GuideController::Item& selected) const {
  return selected && IsBlueChest(selected->ItemType()) && !HaveViewPopup() && !chests_->OpeningChest().Get();
}

bool GuideStepOpenChest::RunSelectChest() {
  const auto chest = BlueChest(ChestState::NotOpen), selected = selection_->Select().Get();
  // A blue chest that is already selected needs no pointing at: RunOpenChest then shows the way to
  // the button. While a chest is opening there is no hint either.
  if (!chest || chests_->OpeningChest().Get() || (selected && IsBlueChest(selected->ItemType())))
    return false;
  ClearHints();
  GuideHandClick::Spawn(chest->Facade()->Object(), {.id = handId});
  return true;
}

void GuideStepOpenChest::RunOpenChest() {
  if (!IsGateOpen() || !Possible(selection_->Select().Get())) return;
  ClearHints();
  GuideHandClick::Spawn(Anchor(ZenId::RectTransformOpenChest),
                        {.id = handId, .moveTo = Vector2(0, 192), .angle = 135});
}

// --- Opened

void GuideStepOpenChest::WatchOpening() {
  Watch(chests_->OpeningChest().Values().Present(), [this] {
    // Set for any chest, not just a blue one; RunOpenedChest looks for the blue one later.
    _opened = true;
    Finish();
  });
  // Not made through Watch, because its work begins only after Finish has been called above.
  Merge(chests_->OpeningChest().Changes().Signal(), BoardAppears())
      .DelayFrames(1)
      .Subscribe(this, &GuideStepOpenChest::RunOpenedChest);
  Merge(selection_->Select().Changes().Signal(), Receive<ItemMove>().Signal(), Receive<ItemSpawn>().Signal(),
        Receive<UIViewPush>().Signal(), CityLink::WindowOpens(), stack_->StackItem().Signal())
      .Subscribe(this, [this] {
        // The flag is cleared as it is read, so the hand on the opened chest is removed once, at
        // the first of these events.
        if (std::exchange(_needClose, false)) RemoveOwnHand();
      });
}

void GuideStepOpenChest::RunOpenedChest() {
  // OpeningChest must be empty again, which means that the opening is over. An early return leaves
  // _opened set, so a later change or the board's next appearance tries again.
  if (!_opened || chests_->OpeningChest().Get() || !IsOnFreeBoard() || HaveOtherTutorial()) return;
  const auto chest = BlueChest(ChestState::Opened);
  if (!chest) return;
  _opened = false;
  _needClose = true;
  GuideHandClick::Spawn(chest->Facade()->Object(), {.id = handId});
}

void GuideStepOpenBrownChest::Register() {
  Watch(chests_->OpeningChest().Values().Present(), [this](const auto& chest) {
    // Opening a chest of another category leaves the step waiting.
    if (DataItem::GetCategory(chest->ItemType()) == ItemCategory::zongsede_xiongbu) Finish();
  });
}

}  // namespace Vestra
