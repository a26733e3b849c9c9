/*
 * Fills the tooltips that show what a building is doing, such as its build step, the time left or
 * its finished goods. Each Init takes what it shows from its arguments or from the state of the
 * entity passed in. What can change later is followed by subscriptions tied to the tooltip, or by
 * OnUpdate for the timer and the slider. Several Init methods accept an entity in another state
 * and then show a plain default.
 */
#include "city/hud/tooltips/states/state_tooltips.h"

#include "city/entities/buildings/production_queue_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/states/preparing_states.h"
#include "city/entities/states/production_queue_state.h"
#include "city/entities/states/timer_states.h"
#include "city/entities/views/entity_view.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/panels/hud_behaviour.h"
#include "city/hud/panels/quest_hud.h"
#include "city/hud/ui_controller.h"
#include "city/hud/ways_out.h"
#include "city/map/input/handlers/base_input_handler.h"
#include "city/map/input/handlers/building_input_handlers.h"
#include "city/map/input/tutorial_gate.h"
#include "city/net/requests/quest_requests.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "city/windows/widgets/map_award_element.h"
#include "core/time/time_formatter.h"
#include "core/widgets/widget_extensions.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/layout.h"

namespace Ostrel {

using namespace platform;

namespace {

// From the quest button into the building.
void DropTickets(int itemId, EntityBehaviour& holder) {
  const Ref<HudBehaviour> hud = UIController::Instance->Hud()->Object().Find<HudBehaviour>();
  const IconsManager::Path icon = IconsManager::Instance->GetItemIconPath(itemId, true);
  if (!hud || !icon) return;
  // The number of tickets is fixed at three, whatever the delivery holds; index tells them apart
  // for Init.
  for (int index = 0; index < 3; ++index) {
    MaterialElement& ticket = MaterialElement::Create();
    ticket.Object().SetLocalScale({0.75f, 0.75f, 1});
    ticket.Init(index, *icon, hud->QuestButton->Object().Position(), holder, false);
  }
}

// Gives an empty list when the building is not in its queue state. Awards of other types than item
// are left out before the merge.
Resources CompletedItemsOf(const ProductionQueueEntity& building) {
  const auto* queue = building.StateAs<ProductionQueueState>();
  if (!queue) return {};
  Resources items;
  for (const int productionId : queue->CompleteProductionIds()) {
    for (const Ptr<Resource>& award : building.GetLootAwards(productionId)) {
      if (award->Type == AwardType::item) items.push_back(award);
    }
  }
  return Resource::MergeResources(items);
}

}  // namespace

DESCRIBE(BuildingTooltip) {
  BASE(TooltipBase);
  FIELDS(text, defaultImage, completeImage);
}

void BuildingTooltip::Init(const BuildingEntity& entity) {
  const auto* state = entity.StateAs<BuildingState>();
  // A missing BuildingState counts as not complete, and exactly one of the two images is active.
  const bool isComplete = state && state->BuildingStateType == BuildingStateType::CooldownComplete;
  completeImage->Object().SetActive(isComplete);
  defaultImage->Object().SetActive(!isComplete);
  text->SetText(entity.CurrentBuildStepFormat());
}

DESCRIBE(CooldownBuildingTooltip) {
  BASE(TooltipBase);
  FIELDS(tweenedContainer, stepsTextFiled, timerTextField);
}

void CooldownBuildingTooltip::Init(const BuildingEntity& entity) {
  // Kept for the later updates. It may be null, and the time left then counts as zero.
  cooldownState = entity.StateAs<CooldownState>();
  stepsTextFiled->SetText(entity.CurrentBuildStepFormat());
  ShowTimeLeft();
}

void CooldownBuildingTooltip::OnUpdate() {
  // Unseen tooltips skip the work. Since the time is read afresh from the state, the text is right
  // again on the first visible update.
  if (CullingRenderer() && CullingRenderer()->CullingVisible()) ShowTimeLeft();
}

void CooldownBuildingTooltip::ShowTimeLeft() {
  const TimeSpan left = cooldownState ? cooldownState->TimeLeft() : TimeSpan();
  const auto seconds = static_cast<int>(left.TotalSeconds());
  // Rewrites the text just when the whole second changes. The cast cuts off the fraction, so 12.9
  // and 12.1 both give 12 and the second is skipped, while 11.9 gives 11.
  if (std::exchange(shownSeconds_, seconds) == seconds) return;
  timerTextField->SetText(
      TimeFormatter::RunningTimeToString(left, RunningTimeFormat::HHMMSS, StaticTimeFormat::SHORT));
}

DESCRIBE(QuestBuildingTooltip) {
  BASE(TooltipBase);
  FIELDS(text, completedIcon);
}

void QuestBuildingTooltip::Init(const BuildingEntity& entity) {
  text->SetText(entity.CurrentBuildStepFormat());
  // The entity must be in a BuildingState, as it is dereferenced unchecked. A step without a quest
  // looks for id 0.
  const int questId = entity.StateAs<BuildingState>()->BuildStep.QuestId.value_or(0);
  QuestManager& quests = TheQuests();
  const Ptr<Quest> quest = quests.FindActiveQuest(questId);
  completedIcon->SetActive(quest && quest->IsPreFinished());
  // The event reports on any quest, hence the test of the id. The icon's first state is set above,
  // without waiting for an event.
  quests.OnQuestPreFinished.Add(this, [this, questId](int id, bool isPreFinished) {
    if (id == questId) completedIcon->SetActive(isPreFinished);
  });
}

DESCRIBE(SliderTooltip) {
  BASE(TooltipBase);
  FIELDS(slider, text);
}

void SliderTooltip::Init(std::string name, int time) {
  text->SetText(std::move(name));
  // A time of zero or less falls back to the standard preparing time, which also keeps OnUpdate
  // from dividing by zero.
  totalTime = time > 0 ? time : PreparingState::PREPARE_STATE_TIME.TotalSeconds();
  SetType(TooltipType::slider);
  SetTooltipTween({});
}

void SliderTooltip::OnUpdate() {
  curPosition += FrameStep();
  // The slider takes a share of the whole: 1 of 4 gives 0.25. OnEnd comes last because a listener
  // may do away with this tooltip; one that leaves it running is called again at the next update.
  slider->SetValue(curPosition / totalTime);
  if (curPosition >= totalTime) OnEnd(*this);
}

DESCRIBE(ProductTooltip) {
  BASE(TooltipBase);
  FIELD(picture);
}

void ProductTooltip::Init(const Entity& factory) {
  const auto* loot = factory.StateAs<ProductionLootState>();
  const auto product = loot ? factory.Data->BuildingData->Productions.Find(loot->ProductionId) : nullptr;
  // In another state, or with an unknown product, the picture stays as it was.
  if (product) IconsManager::Instance->SetItemIconToImage(*picture, product->Icon);
}

DESCRIBE(TicketTooltip) {
  BASE(TooltipBase);
  FIELD(Icon);
}

void TicketTooltip::Init(int itemId, EntityBehaviour& holder) {
  IconsManager::Instance->SetItemIconToImage(*Icon, itemId);
  const auto isDelivery = [](const Ptr<EntityState>& state) {
    const auto* preparing = dynamic_cast<const PreparingState*>(state.Get());
    return preparing && preparing->PreparingType == PreparingType::Looting;
  };
  // Take(1) has to follow the filter: put before it, the first state of another sort would use up
  // the one chance. Three tickets then drop at the first Looting state.
  holder.EntityView->ViewStateObservable()
      .Filter(isDelivery)
      .Take(1)
      .Subscribe(this, [itemId, holder = Ref(holder)] { DropTickets(itemId, *holder); });
}

DESCRIBE(ClickableEntityTooltip) { BASE(TooltipBase); }

// A derived class has to set entity, or taps do nothing. They are also ignored when the input
// handler does not implement ITooltipClickHandler.
void ClickableEntityTooltip::OnPointerClick(const PointerEvent&) {
  if (!entity || !entity->EntityBehaviour) return;
  if (auto* handler = dynamic_cast<ITooltipClickHandler*>(&*entity->EntityBehaviour->InputHandler()))
    handler->OnTooltipClick(Type());
}

DESCRIBE(ProductionQueueCompleteItem) {
  BASE(Component);
  FIELDS(awardImage, layoutGroup);
}

void ProductionQueueCompleteItem::SetAward(const Resource& resource) {
  IconsManager::Instance->SetResourceToIcon(*awardImage, resource);
}

void ProductionQueueCompleteItem::SetSpacing(float value) { layoutGroup->SetSpacing(value); }

DESCRIBE(ProductionQueueCompleteTooltip) {
  BASE(ClickableEntityTooltip);
  FIELD(awardsLayout);
}

// ShowAwards needs both entity and awardsList, so they are set first. It runs once by hand and
// then at each change of the slots.
void ProductionQueueCompleteTooltip::Init(ProductionQueueEntity& building) {
  entity = building;
  awardsList.emplace(*awardsLayout);
  ShowAwards();
  building.SlotsChangedObservable().Subscribe(this, &ProductionQueueCompleteTooltip::ShowAwards);
}

void ProductionQueueCompleteTooltip::ShowAwards() {
  awardsList->SetData(
      CompletedItemsOf(*entity->As<ProductionQueueEntity>()),
      [](ProductionQueueCompleteItem& item, const Ptr<Resource>& award) { item.SetAward(*award); });
  // The spacing grows from both ends to the middle: five items get 0, 1, 2, 1 and 0 times
  // VERT_SPACING, four get 0, 1, 1 and 0. A single item gets 0, and an empty list skips the loop.
  const int count = awardsList->Count();
  for (int place = 0; place < count; ++place)
    (*awardsList)[place].SetSpacing(VERT_SPACING * std::min(place, count - 1 - place));
}

DESCRIBE(EventOpenTooltip) {
  BASE(TooltipBase);
  FIELDS(_button, _openTips);
}

void EventOpenTooltip::Init(bool isOpen, std::string eventKey, int questId) {
  _openTips->SetActive(isOpen);
  // Drops the handler of an earlier Init, so that a tooltip filled again does not answer one tap
  // twice. This also takes off handlers that others have added to the button.
  _button->OnClick.Clear();
  _button->OnClick.Add(this, [isOpen, eventKey, questId] {
    if (TutorialGate::IsActive()) return;  // the tap was meant for what the lesson covers it with
    if (isOpen) GoToOrder(questId);
    GoToStoryEvent(eventKey);
  });
}

}  // namespace Ostrel
