#include "city/social/help_tooltips.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/ground/locations_db.h"
#include "city/config/languages/localization_component.h"
#include "city/config/progress/settings_tables.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/preparing_states.h"
#include "city/entities/views/entity_tweens.h"
#include "city/entities/views/entity_view.h"
#include "city/hud/map_places.h"
#include "city/hud/messages/messages.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/hud/ui_controller.h"
#include "city/map/input/input_manager.h"
#include "city/map/map.h"
#include "city/map/map_utils.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/social/help_manager.h"
#include "city/social/social_controller.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/text/arabic.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(HelpTooltip) {
  BASE(Component);
  FIELDS(label, button, avatarBorder, avatar, body, buttonsPanel);
  OPERATIONS(OnClick, StartHelpIfNotStarted, Decline);
}

// Over its roof; some are so tall that he stands at their foot.
static Vector3 HelpPlaceOf(const BuildingEntity& building) {
  constexpr int tallOnes[] = {3002, 3023, 3037, 3040, 3041};
  const Vector3 foot = building.EntityBehaviour->Object().Position();
  if (std::ranges::count(tallOnes, building.Id()) > 0) return foot;
  return {foot.x, static_cast<float>(building.EntityBehaviour->EntityView->CullingBounds().max.y), 0};
}

void HelpTooltip::Init(Ostrel::HelpInfo& helpInfo) {
  HelpInfo = helpInfo;
  buttonsPanel->SetActive(false);
  if (const auto helper = TheSocial().GetFriendById(helpInfo.PlayerId)) {
    avatar->SetAvatar(helper->Avatar);
    label->SetAsFunc([helper] {
      return Localization::LocEx("#ACCEPT_FRIEND_HELP", JsonObject{{"name", helper->Name()}});
    });
  }
  MapInput().OnMapClick.Add(this, &HelpTooltip::CloseButtonsPanel);
  TheProfile().HelpManager->OnHelpRemoved.Add(this, [this](Ostrel::HelpInfo& removed) {
    if (&removed == HelpInfo.Get()) Object().Destroy();
  });
  const auto changed = [this] { isListOld_ = true; };
  TheProfile().HelpManager->OnHelpUpdated.Add(this, changed);
  HelpInfo->OnHelpDeleted.Add(this, changed);
  HelpInfo->OnDeclineHelp.Add(this, changed);
  OwnCity().OnEntityRemoved.Add(this, changed);  // an upgraded building, too, has another in its place
  TheWindows().HideWhileMapIsStill(*this);
  OnLateUpdate();
}

const HelpTooltip::Buildings& HelpTooltip::Helped() {
  if (std::exchange(isListOld_, false)) helped_ = MakeListCanHelpBuildings();
  return helped_;
}

// Help for what has left the map is given up.
HelpTooltip::Buildings HelpTooltip::MakeListCanHelpBuildings() {
  Buildings helped;
  for (const HelpInfo::Help& help : std::vector(HelpInfo->Helps())) {
    const Ptr<Entity> entity = OwnCity().Entities.TryGetEntityBySceneId(help.sceneId);
    if (!entity || entity->Stored())
      HelpInfo->DeleteHelp(help.key);
    else if (entity->Location == TheMap().CurrentLocation->Id)
      helped.push_back(*entity->As<BuildingEntity>());
  }
  return helped;
}

// A helper neither disturbs what is being answered for nor walks into a fire.
static bool CanBeHelped(const BuildingEntity& building) {
  return building.EntityBehaviour && !building.IsIn(EntityStateType::Preparing) &&
         !building.IsIn(EntityStateType::Disastering);
}

Ref<BuildingEntity> HelpTooltip::NextBuilding() {
  const Buildings& helped = Helped();
  if (helped.empty()) {
    LeavesItsPlace();
    Object().Destroy();
  }
  for (const Ref<BuildingEntity>& building : helped) {
    if (building && CanBeHelped(*building)) return building;
  }
  return {};
}

void HelpTooltip::OnLateUpdate() {
  if (!active) {
    const Ref<BuildingEntity> waiting = NextBuilding();
    body->SetActive(waiting && waiting->IsometricData->Action != MoveEntityAction::Moving);
    if (waiting) place_ = HelpPlaceOf(*waiting);
  }
  HoverOverMapPoint(Object(), place_);
}

void HelpTooltip::SetOpened(bool opened) {
  if (opened == IsOpened()) return;
  buttonsPanel->SetActive(opened);
  avatarBorder->SetColor(opened ? Color(0, 1, 0, 1) : Color(0.19f, 0.717f, 0.826f, 1));
  SetOutline(opened);
  if (!opened) return;
  buttonsPanel->SetLocalScale(Vector3::One * 0.86f);
  ScaleTo(*buttonsPanel, 1, 0.3f).Eased(Ease::OutBack);
  OnSelectedTooltip();
}

void HelpTooltip::SetOutline(bool on) {
  if (on) outlined_ = Helped();
  for (const Ptr<ExtraBlinking>& blinking : std::exchange(blinkingTweens, {})) blinking->Kill();
  for (const Ref<BuildingEntity>& building : outlined_) {
    if (!building || !building->EntityBehaviour) continue;
    building->EntityBehaviour->EntityView->SetOutLine(on);
    if (on) blinkingTweens.push_back(building->EntityBehaviour->EntityView->MakeExtraBlinking());
  }
  if (!on) outlined_.clear();
}

void HelpTooltip::Decline() { HelpInfo->DeclineHelp(); }

void HelpTooltip::StartHelpIfNotStarted() {
  if (std::exchange(active, true)) return;
  CloseButtonsPanel();
  button->SetInteractable(false);
  HelpAll().OwnedBy(this);
}

// It ends with the tooltip, when no building is left.
Task<> HelpTooltip::HelpAll() {
  for (;; co_await NextFrame()) {
    const Ref<BuildingEntity> building = NextBuilding();
    if (!building) continue;
    co_await MoveTo(building);
    co_await Help(building);
  }
}

void HelpTooltip::LeavesItsPlace() {
  const auto face = RectTransform::Of(button->Object()).WorldCorners();
  const Ref<Canvas> canvas = Canvas::Around(Object());
  const Vector2 middle = (canvas->ToScreen(face.bottomLeft) + canvas->ToScreen(face.topRight)) / 2;
  if (const auto input = TheMap().Object().Find<InputManager>()) input->NoteLeft(middle);
}

Task<> HelpTooltip::MoveTo(Ref<BuildingEntity> building) {
  constexpr float seconds = 0.5f;
  LeavesItsPlace();
  Animate(*this, 0.0f, 1.0f, seconds,
          [self = Ref(*this), from = place_, to = HelpPlaceOf(*building)](float share) {
            self->place_ = from + (to - from) * share;
          });
  co_await Seconds(seconds);
}

Task<> HelpTooltip::Help(Ref<BuildingEntity> building) {
  if (!building || building->Stored() || !CanBeHelped(*building)) co_return;
  const std::optional<std::string> key = HelpInfo->UseHelp(building->SceneId);
  isListOld_ = true;
  if (!key) co_return;
  const FriendHelpAction action = building->AcceptHelp(*key);
  co_await Until([building] { return !building || !building->IsIn(EntityStateType::Preparing); });
  if (action != FriendHelpAction::Time || !building || !building->EntityBehaviour) co_return;
  const int minutes = static_cast<int>(TheDataBase().ConstantsDB->FriendHelpTime().TotalMinutes());
  SimpleMessage::Create(building->EntityBehaviour->Object(),
                        WithSign("-", Localization::LocEx("#MINUTES", minutes)), Color::White);
}

// --- HelpTooltipManager

void HelpTooltipManager::Init() {
  TheMap().OnLocationStartLoad.Add(this, &HelpTooltipManager::ClearTooltips);
  TheMap().OnLocationLoaded.Add(this, [this](const std::string&, bool isFriend) {
    isAtHome_ = !isFriend;
    UpdateTooltips();
  });
  TheProfile().HelpManager->OnHelpUpdated.Add(this, &HelpTooltipManager::UpdateTooltips);
}

bool HelpTooltipManager::GoBack() {
  const auto open = std::ranges::find_if(
      helpTooltips, [](const Ref<HelpTooltip>& tooltip) { return tooltip && tooltip->IsOpened(); });
  if (open == helpTooltips.end()) return false;
  (*open)->CloseButtonsPanel();
  return true;
}

void HelpTooltipManager::UpdateTooltips() {
  if (!isAtHome_) return;
  std::erase_if(helpTooltips, [](const Ref<HelpTooltip>& tooltip) { return !tooltip; });
  for (const auto& [id, helps] : TheProfile().HelpManager->Helpers) {
    const bool isShown = std::ranges::count(helpTooltips, helps, &HelpTooltip::HelpInfo) > 0;
    if (!isShown && helps->HaveHelpsOnLocation(TheMap().CurrentLocation->Id)) CreateTooltip(*helps);
  }
}

void HelpTooltipManager::CreateTooltip(HelpInfo& helpInfo) {
  const Ref<HelpTooltip> tooltip =
      helpTooltips.emplace_back(ResourcesManagerExt::InstantiatePrefab<HelpTooltip>(
          *ResourcesManager::Instance, HelpTooltip::PATH_PREFAB, &UIController::Instance->ActionTooltips()));
  tooltip->OnSelectedTooltip.Add(this, [this, tooltip] {
    for (const Ref<HelpTooltip>& other : helpTooltips)
      if (other && other != tooltip) other->CloseButtonsPanel();
    tooltip->Object().MoveLast();
    OnSelectedTooltipEvent();
  });
  tooltip->Init(helpInfo);
}

void HelpTooltipManager::ClearTooltips() {
  isAtHome_ = false;
  for (const Ref<HelpTooltip>& tooltip : std::exchange(helpTooltips, {}))
    if (tooltip) tooltip->Object().Destroy();
}

}  // namespace Ostrel
