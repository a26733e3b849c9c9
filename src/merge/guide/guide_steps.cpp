#include "merge/guide/guide_steps.h"

#include "merge/board/board_messages.h"
#include "merge/board/item_registry.h"
#include "merge/board/item_select_controller.h"
#include "merge/board/item_stack_controller.h"
#include "merge/board/items/item_chest.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/items/item_facade.h"
#include "merge/city_link.h"
#include "merge/quests/quest_controller.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/player/guide_local.h"
#include "savedata/tables/data_item.h"
#include "telemetry/analytics/quest_events.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

constexpr float belowTheBoard = -578;  // where the guide speaks

static HandOptions AtItem() { return {.offset{25, -25}, .moveTo = Vector2(85, -70)}; }

static void ClearHints() {
  GuideHandClick::Despawn();
  GuideHandMerge::Despawn();
  GuideDialog::Hide();
}

void GuideStep::Initialize(TutorialStep step) {
  step_ = step;
  Watch(PreSolving() ? Done(*PreSolving()) : Constant(true), [this] { Register(); });
}

bool GuideStep::HaveViewPopup() {
  return !UIViewController::Instance->IsEmpty() || CityLink::IsAnyWindowOpen();
}

bool GuideStep::IsOnFreeBoard() const {
  return screens_->ScreenState().Get() == ScreenState::MissionGame &&
         MergeBoardController::Current() == MergeBoardIdent::Main && !HaveViewPopup();
}

SignalStream GuideStep::BoardAppears() const {
  return Merge(screens_->ScreenState().Values().Signal(), Receive<UIViewPop>().Signal(),
               CityLink::LastWindowCloses());
}

SignalStream GuideStep::BoardChanges() const {
  return Merge(BoardAppears(), Receive<ItemMoveRestore>().Signal(), Receive<ItemMove>().Signal(),
               Receive<ItemSpawn>().Signal());
}

SceneObject& GuideStep::Anchor(const char* id) const {
  return container_->Resolve<RectTransform>(id).Object();
}

GuideController::Item GuideStep::Toolbox() const {
  using enum ItemType;
  for (const ItemType type :
       {huayuan_gongjuxiang_04, huayuan_gongjuxiang_05, huayuan_gongjuxiang_06, huayuan_gongjuxiang_07}) {
    if (const auto item = guide_->GetItem(type)) return item;
  }
  return nullptr;
}

// --- Merging and producing

void GuideStepMerge::Register() {
  Watch(BoardChanges().AfterQuiet(1), [this] {
    const auto pair = guide_->GetMergeItems(MergeItem);
    if (!pair || !IsOnFreeBoard()) return;
    GuideHandMerge::Spawn(pair->first->Facade()->Object(), pair->second->Facade()->Object());
    GuideDialog::Say(_msgDialog, {belowTheBoard});
  });
  Watch(Receive<ItemMerge>(), [this](const ItemMerge& merge) {
    if (merge.From != MergeItem || merge.To != MergeItem) return;
    ClearHints();
    Finish();
    if (_appEventV2) AnalyticsController::ReportProgressV2(*_appEventV2);
  });
}

void GuideStepProduct::Register() {
  Watch(BoardChanges().AfterQuiet(1), [this] {
    if (!IsOnFreeBoard() || !Toolbox()) return;
    GuideHandClick::Spawn(Toolbox()->Facade()->Object(), AtItem());
    if (!std::exchange(_dialogShown, true))
      GuideDialog::Say("ORDER_TASK_GUIDANCE_4", {.posY = belowTheBoard, .isRight = true});
  });
  Watch(userData_->Tutorial->CreateFixedProductCnt.Values(), [this](int produced) {
    if (produced < 1) return;
    ClearHints();
    Finish();
  });
}

void GuideStepItemSelect::Register() {
  Watch(BoardAppears().AfterQuiet(1), [this] {
    if (!IsOnFreeBoard() || !Toolbox()) return;
    Finish();
    GuideHandClick::Spawn(Toolbox()->Facade()->Object(), AtItem());
  });
}

// --- Orders

void GuideStepQuestComplete::Register() {
  Watch(quests_->ObservableQuestClear(questId_).Filter(std::identity()), [this] {
    ClearHints();
    Finish();
  });
  Watch(Merge(BoardAppears(), quests_->ObservableQuest()).AfterQuiet(0.3f), [this] {
    if (!IsOnFreeBoard() || !quests_->IsQuestComplete(questId_)) return;
    GuideHandClick::Spawn(Anchor(ZenId::RectTransformQuestButtonMissionGame));
    GuideDialog::Say("ORDER_TASK_GUIDANCE_7", {belowTheBoard});
  });
}

void GuideStepQuestClear::Register() {
  Watch(quests_->ObservableQuestClear(questId_).Filter(std::identity()), [this] { Finish(); });
}

void GuideStepQuestsComplete::Register() {
  Watch(quests_->ObservableQuestClear(questId_), [this](bool isClear) {
    if (GuideHandClick::IsEquals(Anchor(ZenId::RectTransformQuestButtonMissionGame)))
      GuideHandClick::Despawn();
    if (isClear) Finish();
  });
  Watch(Merge(BoardAppears(), quests_->ObservableQuest()).AfterQuiet(0.3f), [this] {
    if (IsOnFreeBoard() && quests_->CompleteCount.Get() > 0)
      GuideHandClick::Spawn(Anchor(ZenId::RectTransformQuestButtonMissionGame));
  });
}

void GuideStepMainQuestButtonClick::Register() {
  const Ref<SceneObject> button = Anchor(ZenId::RectTransformMainQuestButtonMissionGame);
  Watch(Merge(BoardAppears(), quests_->ObservableQuest()).AfterQuiet(0.3f), [this, button] {
    if (!IsOnFreeBoard() || !button->IsActive()) return;
    GuideHandClick::Spawn(*button, {.offset{28, 22}, .moveTo = Vector2(100, -36)});
    GuideDialog::Say("ORDER_TASK_GUIDANCE_8", {.posY = belowTheBoard, .isRight = true});
  });
  Watch(ValuesOf(button->Find<Button>()->OnClick, *button), [this] { Finish(); });
}

// --- The bag, chests and the book

void GuideStepShowClickInventory::Register() {
  Watch(CombineLatest([](bool isOpen, Nothing) { return isOpen; }, guide_->ObsPossibleInventory(),
                      BoardAppears())
            .Delay(0.5f),
        [this](bool isOpen) {
          if (!isOpen || !IsOnFreeBoard()) return;
          Finish();
          AnalyticsController::LogEvent_COMPLETE_GUIDE();
          GuideHandClick::Spawn(
              Anchor(ZenId::RectTransformInventoryButton),
              {.offset{-33.5f, 62}, .moveTo = Vector2(-105.5f, 114), .angle = 90, .isFlip = true});
          Merge(Receive<ItemStored>().Signal(), selection_->Select().Changes().Signal())
              .First()
              .Subscribe(this, [] { GuideHandClick::Despawn(); });
        });
}

static bool IsBlueChest(ItemType type) {
  return DataItem::GetCategory(type) == ItemCategory::lansede_xiongbu;
}

GuideController::Item GuideStepOpenChest::BlueChest(ChestState state) const {
  for (const auto& item : MergeBoardController::Instance->Content()->ItemContentManager->ItemContents()) {
    const auto chest = item->TryResolve<ItemChest>();
    if (chest && IsBlueChest(item->ItemType()) && item->Cell() && item->PossibleMove() &&
        chest->ChestState().Get() == state)
      return item;
  }
  return nullptr;
}

void GuideStepOpenChest::Register() {
  const SignalStream selects = selection_->Select().Changes().Signal();
  Watch(Merge(selects, Receive<ItemStackPop>().Signal()), [] {
    if (GuideHandClick::ShowId() == "OpenChest") GuideHandClick::Despawn();
  });
  Watch(Merge(selects.DelayFrames(1), Merge(BoardChanges(), stack_->StackItem().Signal()).AfterQuiet(1)),
        [this] { PointTheWay(); });
  Watch(chests_->OpeningChest().Values().Present(), [this] {
    Finish();
    PointAtOpened().OwnedBy(this);
  });
}

void GuideStepOpenChest::PointTheWay() {
  if (!IsOnFreeBoard() || !quests_->IsQuestClear(GuideController::QuestIDChestOpen)) return;
  const auto chest = BlueChest(ChestState::NotOpen), selected = selection_->Select().Get();
  const auto& waiting = MergeBoardController::Instance->Content()->Data->Stack;
  if (selected && IsBlueChest(selected->ItemType())) {
    GuideHandClick::Spawn(Anchor(ZenId::RectTransformOpenChest),
                          {.id = "OpenChest", .moveTo = Vector2(0, 192), .angle = 135});
  } else if (HaveOtherTutorial()) {
    return;
  } else if (chest) {
    GuideHandClick::Spawn(chest->Facade()->Object(), {.id = "OpenChest"});
  } else if (!waiting.IsEmpty() && IsBlueChest(waiting.Get().back()->ItemType)) {
    GuideHandClick::Spawn(Anchor(ZenId::StackButton),
                          {.id = "OpenChest", .offset{30, -20}, .moveTo = Vector2(85, -88), .angle = -15});
  }
}

Task<> GuideStepOpenChest::PointAtOpened() {
  co_await Until([this] { return IsOnFreeBoard() && !HaveOtherTutorial() && BlueChest(ChestState::Opened); });
  GuideHandClick::Spawn(BlueChest(ChestState::Opened)->Facade()->Object());
  co_await NextOf(Merge(selection_->Select().Changes().Signal(), Receive<ItemMove>().Signal(),
                        Receive<ItemSpawn>().Signal()));
  GuideHandClick::Despawn();
}

void GuideStepBook::Register() {
  Watch(Merge(BoardChanges(), Receive<ItemRemove>().Signal(), guide_->ObsPossibleBook().Signal())
            .DelayFrames(2),
        [this] {
          if (!guide_->PossibleBook() || !IsOnFreeBoard() || !guide_->GetFirstItem()) return;
          selection_->SetSelect(guide_->GetFirstItem());
          Finish();
          Run().OwnedBy(this);
        });
}

Task<> GuideStepBook::Run() {
  GuideHandClick::Spawn(Anchor(ZenId::RectTransformBookButtonMissionGame),
                        {.offset{5, 10}, .moveTo = Vector2(77, -62)});
  GuideDialog::Say("ILLUSTRATED_GUIDE", {-341});
  co_await NextOf(Merge(Receive<UIViewPush>().Signal(), CityLink::LastWindowCloses(),
                        Receive<ClearMissionGame>().Signal()));
  co_await NextFrame();
  if (UIViewController::CheckLastView("ItemInfo"))
    GuideDialog::Say("ILLUSTRATED_GUIDE_2", {.posY = -314, .clickBG = true});
}

}  // namespace Vestra
