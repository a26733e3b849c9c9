#include "merge/guide/guide_steps.h"

#include "lobby/story_events/event_quest_controllers.h"
#include "merge/board/board_messages.h"
#include "merge/board/item_select_controller.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/items/item_facade.h"
#include "merge/city_link.h"
#include "merge/quests/quest_controller.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/player/guide_local.h"
#include "telemetry/analytics/events/quest_events.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

constexpr float belowTheBoard = -578;  // where the guide speaks

static HandOptions AtItem() { return {.offset{25, -25}, .moveTo = Vector2(85, -70)}; }

void GuideStep::ClearHints() {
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
         MergeBoardController::Current() == Board() && !HaveViewPopup();
}

Stream<ScreenState> GuideStep::Screens() const { return screens_->ScreenState().Values(); }

SignalStream GuideStep::PlayerTurnsAway() const {
  return Merge(
      Screens().Filter([](ScreenState screen) { return screen != ScreenState::MissionGame; }).Signal(),
      Receive<UIViewPush>().Signal(), Receive<UIViewPop>().Signal(), CityLink::LastWindowCloses());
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
    const auto pair = guide_->GetMergeItems(MergeItem, Board());
    if (pair && IsOnFreeBoard()) Run(*pair->first, *pair->second, belowTheBoard);
  });
  Watch(Receive<ItemMerge>(), [this](const ItemMerge& merge) {
    if (merge.From != MergeItem || merge.To != MergeItem) return;
    ClearHints();
    Finish();
    if (_appEventV2) AnalyticsController::ReportProgressV2(*_appEventV2);
  });
}

void GuideStepMerge::Run(const ItemContent& from, const ItemContent& to, float posY) {
  GuideHandMerge::Spawn(from.Facade()->Object(), to.Facade()->Object());
  GuideDialog::Say(_msgDialog, {posY});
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
  if (!appEvent2_) return;
  Watch(Screens().DelayFrames(1), [this](ScreenState screen) {
    if (screen == ScreenState::Lobby && quests_->IsQuestComplete(questId_))
      AnalyticsController::ReportProgressV2(*appEvent2_);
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
    // From above: on both sides stand buttons whose names he may want to read.
    GuideHandClick::Spawn(*button, {.offset{0, 30}, .moveTo = Vector2(0, 80), .angle = 145});
    if (!std::exchange(isSaid_, true))
      GuideDialog::Say("ORDER_TASK_GUIDANCE_8", {.posY = belowTheBoard, .isRight = true});
  });
  Watch(Screens(), [this](ScreenState screen) { isSaid_ &= screen == ScreenState::MissionGame; });
  Watch(ValuesOf(button->Find<Button>()->OnClick, *button), [this] { Finish(); });
}

// --- The lemon tree

void GuideStepLemonTreeProduct::Register() {
  const Property<int>& produced = userData_->Tutorial->CreateFixedProductNingMengShuCnt;
  Watch(produced.Values(), [this](int count) {
    if (count != ProductCntFrom + 1) return;
    ClearHints();
    Finish();
  });
  Watch(BoardChanges().AfterQuiet(1), [this, &produced] {
    const auto tree = guide_->GetItem(NingMengShu, Board());
    if (!tree || !IsOnFreeBoard() || produced.Get() != ProductCntFrom) return;
    GuideHandClick::Spawn(tree->Facade()->Object(), AtItem());
    if (!std::exchange(_dialogShown, true)) GuideDialog::Say(_msgDialog, {-584});
    Watch(PlayerTurnsAway(), [this] {
      using enum TutorialStep;
      ClearHints();
      for (const TutorialStep step :
           {ProductLemonTreeItem1, ProductLemonTreeItem2, Merge_4_Lemon01, LemonTreeQuest1000})
        guide_->SetFinish(step);
    });
  });
}

void GuideStepLemonTreeMerge::Run(const ItemContent& from, const ItemContent& to, float) {
  GuideStepMerge::Run(from, to, -769);
  Watch(PlayerTurnsAway(), [this] {
    ClearHints();
    guide_->SetFinish(TutorialStep::LemonTreeQuest1000);
    Finish();
  });
}

void GuideStepLemonTreeQuestComplete::Register() {
  Watch(Merge(Screens().Signal(), MergeBoardController::Instance->BoardIdent().Values().Signal())
            .DelayFrames(2)
            .First([self = Ref(*this)](Nothing) { return self->questManager_->IsLemonTree(); }),
        [this] { WatchCustomer(); });
}

void GuideStepLemonTreeQuestComplete::WatchCustomer() {
  Watch(questManager_->ObservableIsClear(questId_).DelayFrames(1).Filter(std::identity()),
        [this] { Conclude(); });
  Watch(Merge(Screens().Signal(), questManager_->ObservableQuestComplete(questId_).Signal()).AfterQuiet(0.3f),
        [this] {
          if (!IsOnFreeBoard() || !questManager_->IsQuestComplete(questId_)) return;
          GuideHandClick::Spawn(Anchor(ZenId::RectTransformLemonTreeTaskButton),
                                {.moveTo = Vector2(108, -96)});
          GuideDialog::Say("WEDDING_EVENTS_4", {-580});
          Watch(PlayerTurnsAway().DelayFrames(1), [this] { Conclude(); });
        });
}

void GuideStepLemonTreeQuestComplete::Conclude() {
  Finish();
  ShowLevel().OwnedBy(this);
}

// He may be in a popup, or on his way to the city.
Task<> GuideStepLemonTreeQuestComplete::ShowLevel() {
  co_await Until([this] { return IsOnFreeBoard(); });
  GuideHandClick::Spawn(Anchor(ZenId::RectTransformEventBoardButtonMissionGame),
                        {.offset{20, -20}, .moveTo = Vector2(70, -70)});
  GuideDialog::Say("WEDDING_EVENTS_5", {-350});
}

// --- The bag and the book

void GuideStepShowClickInventory::Register() {
  Watch(CombineLatest([](bool isOpen, Nothing) { return isOpen; }, guide_->ObsPossibleInventory(),
                      BoardAppears())
            .Delay(0.5f),
        [this](bool isOpen) {
          if (!isOpen || !IsOnFreeBoard()) return;
          Finish();
          AnalyticsController::LogEvent_COMPLETE_GUIDE();
          ClearHints();  // he may not have answered what the last one said
          GuideHandClick::Spawn(
              Anchor(ZenId::RectTransformInventoryButton),
              {.offset{-33.5f, 62}, .moveTo = Vector2(-105.5f, 114), .angle = 90, .isFlip = true});
          Merge(Receive<ItemStored>().Signal(), selection_->Select().Changes().Signal())
              .First()
              .Subscribe(this, [] { GuideHandClick::Despawn(); });
        });
}

void GuideStepBook::Register() {
  Watch(Merge(BoardAppears(), Receive<ItemSpawn>().Signal(), Receive<ItemRemove>().Signal(),
              guide_->ObsPossibleBook().Signal())
            .DelayFrames(2),
        [this] { TrySelectFirstItem(); });
  const auto isReady = [](const GuideController::Item& selected, bool isOpen, bool isMain) {
    return selected && isOpen && isMain;
  };
  Watch(CombineLatest(isReady, selection_->Select().Values(), guide_->ObsPossibleBook(),
                      boards_->ObservableIsIdent(Board()))
            .Filter(std::identity())
            .DelayFrames(1),
        [this] { Run().OwnedBy(this); });

  // These go on when the step is done.
  Receive<UIViewPush>().DelayFrames(1).Subscribe(this, [this](const UIViewPush& push) {
    if (isPointing_ && push.View && push.View->ViewName() == "ItemInfo") RunItemInfo();
  });
  selection_->Select().Changes().Present().DelayFrames(1).Subscribe(this, [this] {
    if (isPointing_) RunHand();
  });
  PlayerTurnsAway().DelayFrames(2).Subscribe(this, [this] { isPointing_ = false; });
}

void GuideStepBook::TrySelectFirstItem() {
  if (guide_->PossibleBook() && IsOnFreeBoard() && guide_->GetFirstItem())
    selection_->SetSelect(guide_->GetFirstItem());
}

Task<> GuideStepBook::Run() {
  co_await Until(
      [this] { return IsOnFreeBoard() && Anchor(ZenId::RectTransformBookButtonMissionGame).IsActive(); });
  RunHand();
  GuideDialog::Say("ILLUSTRATED_GUIDE", {-341});
  isPointing_ = true;
  Finish();
}

void GuideStepBook::RunHand() const {
  GuideHandClick::Spawn(Anchor(ZenId::RectTransformBookButtonMissionGame),
                        {.offset{5, 10}, .moveTo = Vector2(77, -62)});
}

void GuideStepBook::RunItemInfo() {
  GuideDialog::Say("ILLUSTRATED_GUIDE_2", {.posY = -314, .clickBG = true});
  isPointing_ = false;
}

}  // namespace Vestra
