#include "city/quests/sea_order_board/sea_order_board_window.h"

#include "city/config/languages/localization_component.h"
#include "city/feature_windows/widgets/resource_counter.h"
#include "city/hud/ui_controller.h"
#include "city/hud/ways_out.h"
#include "city/hud/widgets/need_resource_widget.h"
#include "city/profile/profile_controller.h"
#include "city/quests/sea_order_board/sea_order_views.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/lists/jump_to.h"
#include "city/windows/window_manager.h"
#include "merge/guide/guide_hand.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;
using Vestra::GuideHandClick;

namespace {

void PointHandAt(WindowedTutorialStep& step, Button& button, Vector2 offset, Vector2 moveTo) {
  button.OnClick.Add(step, [waiting = Ref(step)] { waiting->Finish(); });
  Hole& hole = step.CreateHole();
  GuideHandClick::Spawn(button.Object(), {.offset = offset, .moveTo = moveTo});
  hole.SetHoleType(HoleType::NoVisual);
  hole.SetTo(button,
             {.canPass = step.CanPass, .maskColor = Color::Clear, .sizeScale = 1, .shakeEnabled = false});
}

}  // namespace

DESCRIBE(SeaOrderBoardWindow) {
  BASE(BaseWindow);
  FIELDS(seaOrderItemsLayout, captainSpeech, countersLayout, mapMarksLayout);
  FIELDS(_tutorialPanel, _tutorialFirstItem, _tutorialBackButton, _tutorialNextButton, _tutorialCloseButton,
         _tutorialOverlayButton, _tutorialDescText);
}

void SeaOrderBoardWindow::Create() {
  SeaOrderBoardController::Log("open sea orderboard window");
  TheWindows().OpenWindowOnTop(PREFAB_PATH, TheProfile().SeaOrderBoard);
}

void SeaOrderBoardWindow::Init(const Ptr<SeaOrderBoardController>& controller) {
  BaseWindow::Init();
  logic = controller;
  logic->Start();
  RandomQuestManager& orders = *logic->OrdersManager;
  Merge(orders.QuestStartedObservable().Signal(), orders.QuestFinishedObservable().Signal(),
        orders.QuestDroppedObservable().Signal())
      .StartWith(Nothing())
      .Until(StartCloseObservable())
      .Subscribe(this, &SeaOrderBoardWindow::UpdateCaptain);
  SetList();
  SetCounters();
  SetMarks();
  JumpMarks().WhileActive(this);
  // An order may pay the level that brings the next ship.
  TheProfile().Level->OnLevelChanged.Add(this, [this] {
    SetList();
    SetMarks();
  });
}

void SeaOrderBoardWindow::UpdateCaptain() {
  const bool allRest =
      std::ranges::all_of(logic->OrdersManager->Slots(), [](const auto& slot) { return slot->IsCooldown(); });
  captainSpeech->SetAsLangKey(allRest ? "#SEA_TRAVELS_CAPTAIN_NEW_ORDERS_SOON"
                                      : "#SEA_TRAVELS_CAPTAIN_NARRATIVE_1");
}

void SeaOrderBoardWindow::SetList() {
  const auto& slots = logic->OrdersManager->Slots();
  SeaOrderBoardController::SlotTable later = logic->SlotsCountPerLevels;
  std::erase_if(later, [&](const SlotsCountPerLevel& row) { return row.SlotsCount <= std::ssize(slots); });
  std::ranges::stable_sort(later, {}, &SlotsCountPerLevel::SlotsCount);

  const auto items = ViewsIn<SeaOrderItem>(*seaOrderItemsLayout, slots.size() + later.size());
  auto next = items.begin();
  for (const auto& slot : slots) (*next++)->SetData(*logic, *slot);
  for (const SlotsCountPerLevel& row : later) (*next++)->SetData(row);
}

void SeaOrderBoardWindow::SetCounters() {
  const auto& items = logic->AwardItemsToShow();
  const auto counters = ViewsIn<ResourceCounter>(*countersLayout, items.size());
  for (std::size_t i = 0; i < items.size(); ++i) counters[i]->Init(items[i], true);
}

// --- The ships at one glance. A tap leads to the order of one.

void SeaOrderBoardWindow::SetMarks() {
  const auto& slots = logic->OrdersManager->Slots();
  const auto known = std::ssize(mapMarks);
  mapMarks = ViewsIn<SeaOrderMapMark>(*mapMarksLayout, slots.size());
  for (auto i = known; i < std::ssize(slots); ++i) {
    mapMarks[i]->Object().SetName(Format("Ship{}", slots[i]->Id));
    mapMarks[i]->SetData(*slots[i], *logic->OrdersManager);
    mapMarks[i]->Object().Find<Button>()->OnClick.Add(this, [this, i] { SelectMark(i); });
  }
}

void SeaOrderBoardWindow::SelectMark(int slot) {
  selectedMapMark = mapMarks.at(slot);
  for (const auto& mark : mapMarks) mark->SetSelected(mark == selectedMapMark, true);
  JumpTo(seaOrderItemsLayout->FindAllBelow<SeaOrderItem>().at(slot)->Object());
}

Task<> SeaOrderBoardWindow::JumpMarks() {
  for (;;) {
    co_await Seconds(3);
    for (const Ref<SeaOrderMapMark>& mark : std::vector(mapMarks)) {
      if (mark == selectedMapMark || !mark->Slot()->IsActive()) continue;
      co_await Seconds(1);
      co_await mark->Jump();
    }
  }
}

// --- Its first tutorial. What listens for a step ends with that step.

void SeaOrderBoardWindow::SetTutorial(WindowedTutorialStep& step, int, TutorialStepInfo alternative) {
  if (alternative == TutorialStepInfo::showFirstSeaOrderBoard) ShowGuidance(step);
  if (alternative == TutorialStepInfo::clickSeaOrderBoardItem) LeadToFirstNeed(step);
  if (alternative == TutorialStepInfo::clickSeaOrderBoardFind)
    ClickSeaOrderBoardFindTutorial(step).OwnedBy(step);
}

void SeaOrderBoardWindow::UnSetTutorial(WindowedTutorialStep& step, int id, TutorialStepInfo alternative) {
  _tutorialPanel->SetActive(false);
  GuideHandClick::Despawn();
  BaseWindow::UnSetTutorial(step, id, alternative);
}

// The panel leaves the first order free.
void SeaOrderBoardWindow::ShowGuidance(WindowedTutorialStep& step) {
  _tutorialPanel->SetActive(true);
  step.UnlockChildren({_tutorialPanel});
  const auto goOn = [window = Ref(*this), waiting = Ref(step)] {
    if (window->_tutorialCloseButton->Object().IsSwitchedOn()) return waiting->Finish();
    window->ShowGuidancePage(1);
  };
  for (const auto& button : {_tutorialNextButton, _tutorialCloseButton, _tutorialOverlayButton})
    button->OnClick.Add(step, goOn);
  _tutorialBackButton->OnClick.Add(step, [window = Ref(*this)] { window->ShowGuidancePage(0); });
  ShowGuidancePage(0);
}

void SeaOrderBoardWindow::ShowGuidancePage(int page) {
  const bool isLast = page == 1;
  _tutorialBackButton->SetInteractable(isLast);
  _tutorialNextButton->Object().SetActive(!isLast);
  _tutorialCloseButton->Object().SetActive(isLast);
  _tutorialDescText->SetAsLangKey(isLast ? "#SEA_ORDER_BOARD_GUIDANCE_3" : "#SEA_ORDER_BOARD_GUIDANCE_2");
}

bool SeaOrderBoardWindow::FirstItemIsActive() const {
  return static_cast<bool>(_tutorialFirstItem->FindBelow<NeedResourceWidget>());
}

// What he has already does not answer.
Ref<Button> SeaOrderBoardWindow::FirstNeedButton() const {
  for (const SceneObject* orders : {&*_tutorialFirstItem, &Object()}) {
    for (const auto& need : orders->FindAllBelow<NeedResourceWidget>())
      if (!need->IsReady()) return need->Object().FindBelow<Button>();
  }
  return {};
}

void SeaOrderBoardWindow::LeadToFirstNeed(WindowedTutorialStep& step) {
  const Ref<Button> need = FirstNeedButton();
  if (!need) {  // there is nothing to learn
    InNextFrame(step, [] { TheTutorials().EndCurrentTutorial(true); });
    return;
  }
  step.UnlockChildren({need->Object()});
  PointHandAt(step, *need, {15, 10}, {65, -40});
}

Task<> SeaOrderBoardWindow::ClickSeaOrderBoardFindTutorial(Ref<WindowedTutorialStep> step) {
  const auto tooltip = UIController::Instance->UI().FindBelow<NeedResourceTooltip>();
  if (!tooltip) {
    step->Finish();
    co_return;
  }
  TutorialResourceType = tooltip->ResourceType();
  tooltip->SetClickOutsideClosesTooltip(false);
  step->UnlockChildren({tooltip->Object()});
  co_await NextFrame();  // it is laid out
  PointHandAt(*step, *tooltip->showButton, {77, 0}, {141, -82});
}

}  // namespace Ostrel
