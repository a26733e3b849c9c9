#include "merge/guide/pointer_guide_steps.h"

#include "core/collections/sequences.h"
#include "merge/board/board_messages.h"
#include "merge/board/item_stack_controller.h"
#include "merge/city_link.h"
#include "merge/economy/level_controller.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/board/merge_board_local.h"
#include "scene/stage/scene_messages.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

void GuideStepShowCityBuildingTips::Register() {
  Watch(Receive<CityBuildingTipsOpened>(), [this] {
    _enable |= !HaveViewPopup();
    Run();
  });
  Watch(BoardAppears(), [this] { Run(); });
  Receive<CityBuildingTipsClose>().Subscribe(this, [] {
    if (GuideHandClick::ShowId() == "CityBuildingTips") GuideHandClick::Despawn();
  });
  Watch(Receive<CityBuildingTipsClose>(), [this] { _enable = false; });
}

void GuideStepShowCityBuildingTips::Run() {
  if (!_enable || HaveViewPopup()) return;
  // Only one hand at a time, and the first merge is shown first.
  if (HaveOtherTutorial() || !guide_->IsFinish(TutorialStep::Merge_1_GardenToolBox01)) return;
  Finish();
  GuideHandClick::Spawn(
      Anchor(ZenId::RectTransformCityBuildingTips),
      {.id = "CityBuildingTips", .offset{15, -50}, .moveTo = Vector2(70, -118), .angle = -15});
}

void GuideStepShowClickBook::Register() {
  const auto isDue = [](ScreenState screen, bool isOpen) { return isOpen && screen == ScreenState::Lobby; };
  Watch(CombineLatest(isDue, Screens(), guide_->ObsPossibleBook()).First(std::identity()),
        [this] { Run().OwnedBy(this); });
}

Task<> GuideStepShowClickBook::Run() {
  const Ref<SceneObject> button = Anchor(ZenId::RectTransformBookButton);
  co_await Until([&] { return button->IsActive() && button->FindBelow<Image>()->GetColor().a >= 1; });
  GuideHandClick::Spawn(*button, {.moveTo = Vector2(-108, 192), .angle = 180});
  Finish();
}

void GuideStepStackItem::Register() {
  Watch(CombineLatest([](const Ref<MergeItemLocal>& next, Nothing) { return next; }, stack_->StackItem(),
                      BoardAppears()),
        [this](const Ref<MergeItemLocal>& next) {
          if (!next || next->ItemType != itemType_ || !IsOnFreeBoard()) return;
          GuideHandClick::Spawn(Anchor(ZenId::StackButton));
          GuideDialog::Say("TUTORIAL_Slot_tap");
        });
  Watch(Receive<ItemStackPop>(), [this](const ItemStackPop& taken) {
    if (taken.ItemType != itemType_) return;
    Finish();
    GuideHandClick::Despawn();
  });
}

void GuideStepLevelUp::Register() {
  const SignalStream popups = Merge(Receive<UIViewPush>().Signal(), Receive<UIViewPop>().Signal());
  Watch(Merge(level_->PossibleLevelUp.Values().Signal(), BoardChanges(), popups,
              Receive<DialogueFinish>().Signal(), Receive<TutorialStepFinish>().Signal())
            .AfterQuiet(1.2f),
        [this] {
          if (level_->Level().Get() == 1 && level_->PossibleLevelUp.Get() && !HaveViewPopup() &&
              !GuideHandClick::IsShow())
            GuideHandClick::Spawn(Anchor(ZenId::RectTransformLevel), {.id = ClickPointId});
        });
  Watch(popups, [] { HideClickPoint(); });
  Watch(level_->Level().Values().First([](int level) { return level > 1; }), [this] {
    Finish();
    HideClickPoint();
  });
}

void GuideStepLevelUp::HideClickPoint() {
  if (GuideHandClick::ShowId() == ClickPointId) GuideHandClick::Despawn();
}

void GuideStepShowClickDialogueAfter::Initialize(Stream<bool> isDue, Ref<SceneObject> target, std::string msg,
                                                 std::vector<int> dialogueGroups) {
  const auto isAwaited = [dialogueGroups](const DialogueFinish& end) {
    return Contains(dialogueGroups, end.Group);
  };
  const SignalStream begins =
      dialogueGroups.empty() ? Constant(Nothing()) : Receive<DialogueFinish>().First(isAwaited).Signal();
  begins.Map([isDue](Nothing) { return isDue.First(std::identity()); })
      .Latest()
      .Delay(0.1f)
      .Subscribe(this, [target, msg] {
        GuideHandClick::Spawn(*target);
        if (!msg.empty()) GuideDialog::Say(msg);
      });
}

void GuideStepDialogueAfterOpenBoard::Initialize(int dialogueGroup, std::optional<Funnel> appEventV2) {
  Receive<DialogueFinish>()
      .First([dialogueGroup](const DialogueFinish& end) { return end.Group == dialogueGroup; })
      .Subscribe(this, [this, appEventV2] { Run(appEventV2).OwnedBy(this); });
}

Task<> GuideStepDialogueAfterOpenBoard::Run(std::optional<Funnel> appEventV2) {
  co_await Until([] { return CityLink::BoardButton() && CityLink::BoardButton()->IsActive(); });
  GuideHandClick::Spawn(*CityLink::BoardButton(), {.moveTo = Vector2(108, 288), .angle = 100});
  if (appEventV2) AnalyticsController::ReportProgressV2(*appEventV2);
}

}  // namespace Vestra
