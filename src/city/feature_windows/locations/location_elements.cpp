#include "city/feature_windows/locations/location_elements.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/ground/locations_db.h"
#include "city/config/languages/localization.h"
#include "city/economy/client_vars.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/feature_windows/widgets/tween_templates.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "city/social/help_manager.h"
#include "city/windows/loading/loader_manager.h"
#include "city/windows/tooltips/tooltip_message.h"
#include "city/windows/window_manager.h"
#include "core/widgets/city_texts.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

Ptr<LocationData> RowOfLocation(std::string_view id) { return TheDataBase().GetLocationData(id); }

}  // namespace

// --- A place

DESCRIBE(LocationElement) {
  BASE(Component);
  FIELDS(location, openedTooltipPrefab, openedHelpTooltipPrefab, unlockTooltipPrefab, questTooltipPrefab,
         lockedState, questState, openedState, herePanel, CanPanel, locationAnimator, button);
}

void LocationElement::Init(bool isFriend) {
  isFriends = isFriend;
  const ProfileController& profile = TheProfile();
  if (isFriend) {
    locationModel = FriendProfileController::Instance->LocationsController->GetLocationModel(location);
  } else {
    locationModel = profile.LocationsController->GetLocationModel(location);
  }
  LocationState seen{};
  if (FromName(profile.ClientVars->GetText(Format("{}{}", lastStateSeenKeyPart, location)).value_or(""),
               seen))
    lastStateSeen = seen;
  button->OnClick.Add(this, &LocationElement::OnClick);
  locationModel->OnStateChanged.Add(this, &LocationElement::UpdateState);
  UpdateState();
}

bool LocationElement::IsHere() const { return TheMap().CurrentLocation->Id == location; }

SceneObject& LocationElement::GetStateView(LocationState state) const {
  if (state == LocationState::Locked) return *lockedState;
  return state == LocationState::OpenedForUnlock ? *questState : *openedState;
}

void LocationElement::ShowState(LocationState state) {
  using enum LocationState;
  for (const LocationState one : {Locked, OpenedForUnlock, CanBeVisited})
    GetStateView(one).SetActive(one == state);
}

void LocationElement::UpdateState() {
  ShowState(State());
  TryAnimate();
  herePanel->Object().SetActive(IsHere());
}

void LocationElement::TryAnimate() {
  if (isFriends || !locationAnimator || lastStateSeen == State()) return;
  if (lastStateSeen && State() != LocationState::Locked)
    Animate(State() == LocationState::CanBeVisited ? "OpenLocation" : "UnlockLocation2").OwnedBy(this);
  lastStateSeen = State();
  TheClientVars().SaveVar(Format("{}{}", lastStateSeenKeyPart, location), NameOf(State()));
}

Task<> LocationElement::Animate(std::string animation) {
  isAnimating_ = true;
  ShowState(LocationHelper::GetPreviousState(State()).value());
  locationAnimator->Play(animation);
  co_await Until([&] { return locationAnimator->NormalizedTime() > 1; });
  ShowState(State());
  isAnimating_ = false;
}

template <class Kind>
Kind& LocationElement::OpenTooltip(const Template& prefab) {
  Object().MoveLast();  // its neighbours would cover it
  Kind& tooltip = *Instantiate(prefab, &Object()).Find<Kind>();
  Tooltip = tooltip;
  return tooltip;
}

void LocationElement::OnClick() {
  TweenTemplates::CreateSqueeze(button->Object());
  if (State() == LocationState::CanBeVisited) {
    if (IsHere()) TriggerMapMarkerJump();
    const auto waitsHere = [&](const auto& helper) { return helper.second->HaveHelpsOnLocation(location); };
    const bool hasHelp = !isFriends && std::ranges::any_of(TheProfile().HelpManager->Helpers, waitsHere);
    OpenTooltip<OpenedTooltip>(*(hasHelp ? openedHelpTooltipPrefab : openedTooltipPrefab))
        .Init(*button, location, isFriends);
  } else if (!isFriends && State() == LocationState::Locked) {
    OpenTooltip<UnlockTooltip>(*unlockTooltipPrefab).Init(*button, location);
  } else if (!isFriends) {
    OpenTooltip<QuestTooltip>(*questTooltipPrefab).Init(*button, location);
  }
  OnClicked(*this);
}

void LocationElement::TriggerMapMarkerJump() {
  for (const Ref<Animator>& marker : {herePanel, CanPanel}) marker->SetTrigger("click");
}

void LocationElement::MakeBlinking() {
  blinking_ = ScaleTo(GetStateView(State()), 1.08f, 0.5f).Repeated(kEndless, Loop::ThereAndBack);
}

void LocationElement::StopBlinking() {
  blinking_.Kill();
  GetStateView(State()).SetLocalScale(Vector3::One);
}

DESCRIBE(ComingSoonElement) {
  BASE(Component);
  FIELDS(comingSoonTextAnimator);
}

void ComingSoonElement::OnWake() {
  Object().Find<Button>()->OnClick.Add(this, [this] {
    TweenTemplates::CreateSqueeze(Object());
    if (comingSoonTextAnimator) comingSoonTextAnimator->SetTrigger("click");
  });
}

// --- Its tooltips

DESCRIBE(UnlockTooltip) {
  BASE(TooltipPanel);
  FIELDS(locationName, button, cost, requiredLevel);
}

void UnlockTooltip::Init(Button& openButton, const std::string& location) {
  Init(OpenButtons{openButton.Object()});
  locationData = RowOfLocation(location);
  locationName->SetText(Localization::Loc(locationData->LocKeyName));
  requiredLevel->SetText(Localization::LocEx("#NEED_LEVEL", locationData->Level.value_or(0)));
  cost->SetText(std::to_string(locationData->UnlockCost.value_or(0)));
  button->Object().SetActive(locationData->UnlockCost.has_value());
  button->OnClick.Add(this, &UnlockTooltip::OnClick);
}

void UnlockTooltip::OnClick() {
  TheProfile().LocationsController->TryToOpenLocationWithCash(locationData->Id, payConfirmType,
                                                              {this, &UnlockTooltip::OnPaid});
}

void UnlockTooltip::OnPaid(PayResult result) {
  if (result == PayResult::Success) return Object().Destroy();
  if (result != PayResult::NeedConfirm) return;
  payConfirmType = PayConfirmType::IgnoreConfirm;
  Utils::MakeBlinkingImage(*button->TargetGraphic());
  TooltipMessageController::CreateDoubleTapController(button->Object(), true);
}

DESCRIBE(QuestTooltip) {
  BASE(TooltipPanel);
  FIELDS(locationName, button, progressBar, progressField);
}

void QuestTooltip::Init(Button& openButton, const std::string& location) {
  Init(OpenButtons{openButton.Object()});
  locationData = RowOfLocation(location);
  locationName->SetText(Localization::Loc(locationData->LocKeyName));
  const auto total = std::ssize(locationData->Quests);
  const auto finished =
      std::ranges::count_if(locationData->Quests, [](int id) { return TheQuests().IsQuestFinished(id); });
  progressBar->SetValue(total == 0 ? 0 : static_cast<float>(finished) / static_cast<float>(total));
  progressField->SetText(Format("{}/{}", finished, total));
  button->OnClick.Add(this, &QuestTooltip::OnClick);
}

// Until the player has started its holder, that is the only quest of the location.
void QuestTooltip::OnClick() {
  Object().Destroy();
  std::vector<int> quests = locationData->Quests;
  if (locationData->QuestHolderOpen) quests.push_back(*locationData->QuestHolderOpen);
  QuestsWindow::ShowAnyActiveQuest(quests, true);
}

// Who is there already may have lost his way in the forest.
static void GoToItsMiddle() {
  TheWindows().CurrentWindow()->Close();
  const Vestra::Vector2i middle = TheMap().GetCamCenterPosition(TheMap().CurrentLocation->Id);
  TheCamera().ScrollCameraTo(middle, 1);
}

DESCRIBE(OpenedTooltip) {
  BASE(TooltipPanel);
  FIELDS(locationName, button);
}

void OpenedTooltip::Init(Button& openButton, const std::string& location, bool isFriend) {
  Init(OpenButtons{openButton.Object()});
  locationName->SetText(Localization::Loc(RowOfLocation(location)->LocKeyName));
  button->OnClick.Add(this, [this, location, isFriend] {
    OnSetOut();
    Object().Destroy();
    if (TheMap().CurrentLocation->Id == location) return GoToItsMiddle();
    TheLoader().LoadLocationAsync(location, isFriend);
  });
}

// --- The mist over it

DESCRIBE(DissolveHelper) {
  BASE(Component);
  FIELDS(MapElementImage, Range);
}

void DissolveHelper::OnEnable() {
  range = 0;
  MapElementImage->SetAlpha(1);
}

// What stands on a canvas has no material of its own, so it fades evenly.
void DissolveHelper::OnUpdate() {
  if (Range != range && MapElementImage) MapElementImage->SetAlpha(1 - (range = Range));
}

}  // namespace Ostrel
