/*
 * Fills the windows of three special buildings: the mayor's house, a locked landmark and the fire
 * station. Each Init takes the building's entity, reads its configuration and compares it with the
 * player's progress to decide which panels and buttons appear. Clicks then hand over to the
 * player's city, the tutorials or the quests window. Most of the logic lies in optional values,
 * because a building may lack an upgrade, a level, a price or a needed building.
 */
#include "city/feature_windows/buildings/building_windows.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization_component.h"
#include "city/config/quests/quests_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/hud/icons/icons_manager.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/map_utils.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_parts.h"
#include "platform/draw/world/camera.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

void ScrollCameraBeside(const Entity& building) {
  CameraBehaviour& view = TheCamera();
  const Vector3 place = MapUtils::MakePixelsFromIsometric(building.IsometricData->Position());
  // The camera's centre goes right of the building, which therefore ends up on the left. With 800
  // units visible and the building at x 1000, the camera moves to x 1200.
  view.ScrollCameraTo(place.x + view.Camera().VisibleWorld().width / 4, place.y, 0.5f);
}

// --- The mayor's house

DESCRIBE(MayorHouseElement) {
  BASE(Component);
  FIELDS(Time, Coins, Energy, Cash, CashGroup, picture);
}

// Reads production 1 of the given house, so the data must belong to a building that has it.
// MayorUpWindow runs this once for the present house and once for the next.
void MayorHouseElement::Init(const EntityData& data) {
  const Production& rent = data.BuildingData->Productions.Get(1);
  const auto show = [&](Text& field, AwardType type) -> std::optional<int> {
    const auto found =
        std::ranges::find(rent.Outcoming, type, [](const Loot& loot) { return loot.Resource->Type; });
    // A house that doesn't yield this type leaves the field's text as it was, and the empty result
    // tells the caller so.
    if (found == rent.Outcoming.end()) return {};
    field.SetText(Format("+{}", found->Resource->Count()));
    return found->Resource->Count();
  };
  IconsManager::Instance->SetEntityThumbToImage(*picture, data.Id);
  // The cast drops the fraction, so 90 minutes would read as 1 hour.
  Time->SetText(Localization::LocEx("#BONUS_TIME_INTERVAL", static_cast<int>(rent.Time.TotalHours())));
  show(*Coins, AwardType::money);
  show(*Energy, AwardType::energy);
  const std::optional<int> cash = show(*Cash, AwardType::cash);
  // The group depends on whether cash is among the yields at all, the number on its amount. A
  // yield of 0 keeps the group but hides the number. An empty optional also differs from 0, so
  // then only the group is switched off.
  CashGroup->SetActive(cash.has_value());
  SetShown(*Cash, cash != 0);
}

DESCRIBE(MayorUpWindow) {
  BASE(BaseWindow);
  FIELDS(curElement, nextElement, cashField, nextLevelField, ButtonCash, ButtonUpgarde, LockGroup);
  OPERATIONS(OnClickUnlockUpgrade, OnClickUpgrade);
}

void MayorUpWindow::Init(const Ptr<Entity>& house) {
  entity = house;
  ScrollCameraBeside(*house);
  // The house must have an upgrade, otherwise value() throws. The click handlers rely on next_
  // being set here.
  next_ = TheDataBase().GetEntityData(house->Data->BuildingData->Upgrade.value().ToEntityId);
  const EntityUnlockData& lock = next_->UnlockData;
  nextElement->Init(*next_);
  curElement->Init(*house->Data);
  cashField->SetText(lock.UnlockCost ? std::to_string(*lock.UnlockCost) : "");
  nextLevelField->SetText(Localization::LocEx("#FB_FEED_LEVEL_UP_CAPTION", lock.Level.value_or(0)));
  // It is the next house that may be locked, not the one standing on the map.
  ShowLock(!OwnCity().IsEntityUnlocked(next_->Id, true));
}

// One flag drives both buttons, so either the cash button or the upgrade button is shown, never
// both.
void MayorUpWindow::ShowLock(bool isLocked) {
  LockGroup->SetActive(isLocked);
  SetShown(*nextLevelField, isLocked);
  SetShown(*ButtonCash, isLocked);
  SetShown(*ButtonUpgarde, !isLocked);
}

void MayorUpWindow::OnClickUnlockUpgrade() {
  // A payment that fails or is cancelled changes nothing here, and the cash button stays for
  // another try.
  OwnCity().TryToUnlockEntityByCash(next_->Id, {this, [this](PayResult result) {
                                                  if (result == PayResult::Success) ShowLock(false);
                                                }});
}

void MayorUpWindow::OnClickUpgrade() {
  // Switched off before the request, so that a second click can't order the upgrade again.
  ButtonUpgarde->SetInteractable(false);
  OwnCity().UpgradeEntity(entity->SceneId);
  Close();
}

// --- A locked landmark

DESCRIBE(UnlockMapObjectWindow) {
  BASE(BaseWindow);
  FIELDS(logo, title, topText, bottomText, unlockCost, unlockLevel, levelDisc, unlockButton, showButton);
}

void UnlockMapObjectWindow::Init(const Ptr<Entity>& building) {
  row_ = building->Data;
  const EntityUnlockData& lock = row_->UnlockData;
  const Localization::NeedTag need = Localization::GetNeedTag(*row_, true);
  title->SetText(Localization::Loc(Localization::GetEntityNameTag(row_->Id)));
  topText->SetText(need.unlockTitle);
  bottomText->SetText(need.unlockNeed);
  unlockLevel->SetText(lock.Level ? std::to_string(*lock.Level) : "");
  SetShown(*levelDisc, lock.Level.has_value());
  unlockCost->SetText(lock.UnlockCost ? std::to_string(*lock.UnlockCost) : "");
  // A price of 0 still counts as a price, because the optional is tested and not its value.
  SetShown(*unlockButton, lock.UnlockCost && !OwnCity().IsEntityUnlocked(*row_, false));
  // The way to the needed building opens only once the player's level is high enough. With a lock
  // level of 10 it is hidden at 9 and shown at 10; a missing level counts as 0.
  SetShown(*showButton, lock.NeedBuilding && TheProfile().Level->Value.Get() >= lock.Level.value_or(0));
  IconsManager::SetWaitAssetToImage(*logo, row_->IconSmallPreview());
  unlockButton->OnClick.Add(this, &UnlockMapObjectWindow::Unlock);
  showButton->OnClick.Add(this, &UnlockMapObjectWindow::ShowNeededBuilding);
}

std::optional<TrackData> UnlockMapObjectWindow::GetTrackData() const {
  return TrackData{FirstSessionTrackName::build_lock, row_->Id};
}

void UnlockMapObjectWindow::Unlock() {
  OwnCity().TryToUnlockEntityByCash(row_->Id, {this, [this](PayResult result) {
                                                 if (result == PayResult::Success) Close();
                                               }});
}

void UnlockMapObjectWindow::ShowNeededBuilding() {
  Close();
  // value() relies on Init, which shows this button only when a needed building is set.
  TheTutorials().EntityShow(row_->UnlockData.NeedBuilding.value());
}

// --- The fire station

DESCRIBE(RescueStationWindow) {
  BASE(BaseWindow);
  FIELDS(upgradePanel, upgradeRequirementText, upgradeButton);
}

void RescueStationWindow::Init(const Ptr<Entity>& building) {
  const ProfileController& player = TheProfile();
  const std::optional<UpgradeData>& upgrade = building->Data->BuildingData->Upgrade;
  // The panel is for an upgrade that hangs on a quest the player hasn't finished. With no upgrade,
  // no quest or a finished one, it is hidden and the button gets no handler.
  const bool isAhead =
      upgrade && upgrade->QuestId && !player.QuestManager->IsQuestFinished(*upgrade->QuestId);
  upgradePanel->SetActive(isAhead);
  if (!isAhead) return;
  const int level = TheDataBase().GetEntityData(upgrade->ToEntityId)->UnlockData.Level.value_or(0);
  // If the upgraded station needs level 12, a player at 11 sees the requirement and a disabled
  // button; at 12 the text goes and the button works.
  const bool isTooEarly = player.Level->Value.Get() < level;
  SetShown(*upgradeRequirementText, isTooEarly);
  upgradeRequirementText->Set({"#FIRE_STATION_LEVEL_LOCK", level});
  upgradeButton->SetInteractable(!isTooEarly);
  // The id is copied into the handler, as the click comes long after Init has returned. A quest
  // holder must exist for it, or value() throws.
  upgradeButton->OnClick.Add(this, [this, target = upgrade->ToEntityId] {
    Close();
    QuestsWindow::OpenWindow(TheDataBase().QuestsDB->GetQuestHolderIdByEntityId(target).value());
  });
}

DESCRIBE(DecorNotifier) {
  BASE(Component);
  FIELDS(decorTag);
}

}  // namespace Ostrel
