#include "city/feature_windows/daily_bonus/casino_panel.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization_component.h"
#include "city/economy/client_vars.h"
#include "city/economy/inventory.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/lists/simple_list.h"
#include "city/hud/widgets/template_widgets.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/award_controller.h"
#include "city/profile/features/daily_roll.h"
#include "city/profile/profile_controller.h"
#include "city/windows/widgets/need_resource_element.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/time/time_formatter.h"
#include "platform/object/described.h"
#include "platform/object/places.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(DailyBonusCasinoPanel) {
  BASE(Component);
  FIELDS(ReceiveButton, content, ChipsReceivedMarks, count, IconName, awardBuilding, Icon, time, backButtons,
         waitingSpinner);
  OPERATIONS(ReceiveCasino);
}

void DailyBonusCasinoPanel::Init(const ChipsEntityBonusData& bonus) {
  chipsEntityBonusData = bonus;
  TheInventory().OnItemCountChanged.Add(this, &DailyBonusCasinoPanel::UpdateValues);
  const DataBaseController& tables = TheDataBase();
  const Ptr<EntityData> building = tables.GetEntityData(tables.GetItemData(bonus.ItemID)->EntityId.value());
  IconsManager::Instance->SetEntityThumbToImage(*Icon, building->Id);
  IconName->SetText(Localization::Loc(Localization::GetEntityNameTag(bonus.EntityID)));
  UpdateValues();
  UpdateList(*building);
}

void DailyBonusCasinoPanel::UpdateValues() {
  std::size_t held = 0;
  for (std::size_t i = 0; const auto& chip : DailyBonus::CHIPS) {
    const bool isHeld = TheInventory().HaveItems(chip.ItemID, chip.Count);
    ChipsReceivedMarks.at(i++)->SetActive(isHeld);
    held += isHeld;
  }
  count->SetText(Format("{}/{}", held, DailyBonus::CHIPS.size()));
  ReceiveButton->SetActive(held == DailyBonus::CHIPS.size());
}

void DailyBonusCasinoPanel::UpdateList(const EntityData& building) {
  const Ptr<Production> production = building.BuildingData->Productions.Find(1);
  awardBuilding->SetText(Fill(Localization::Loc("#GATHERING_PROPS", "main", "singular", false),
                              Localization::Loc(Localization::GetEntityNameTag(building.Id))));
  SimpleList<NeedResourceElement>(*content).SetData(
      production->Outcoming, [](NeedResourceElement& element, const Loot& loot) {
        element.Init(*loot.Resource, ResourceElementType::dailyBonus);
      });
  time->SetAsFunc([duration = production->Time] {
    return TimeFormatter::StaticTimeToString(duration, "#FOR_TIME_MOBILE", StaticTimeFormat::NORMAL);
  });
}

void DailyBonusCasinoPanel::ShowTip(bool forceReceive) {
  Object().SetActive(true);
  for (const Ref<Button>& button : backButtons) SetShown(*button, !forceReceive);
}

void DailyBonusCasinoPanel::InitBackTo(SceneObject& back) {
  back_ = back;
  for (const Ref<Button>& button : backButtons) {
    button->OnClick.Clear();
    button->OnClick.Add(this, &DailyBonusCasinoPanel::GoBack);
  }
}

void DailyBonusCasinoPanel::OnEnable() {
  TheWindows().OnBackButton.Add(TiesWhileActive(), [this] {
    if (backButtons.front()->Object().IsActive()) GoBack();
  });
}

void DailyBonusCasinoPanel::GoBack() {
  back_->SetActive(true);
  Object().SetActive(false);
}

// The server hears of the last chip only now.
void DailyBonusCasinoPanel::ReceiveCasino() {
  waitingSpinner->SetWaiting(true);
  const auto onReceived = [panel = Ref<DailyBonusCasinoPanel>(*this)] {
    const ProfileController& player = TheProfile();
    player.ClientVars->SaveVar(DailyRoll::CurrentDailyEntity, 0);
    for (const auto& chip : DailyBonus::CHIPS) player.Inventory->AddItem(chip.ItemID, -chip.Count);
    if (panel) panel->OnCasinoReceived();
  };
  CityServer().GetLastChipAndBuilding(chipsEntityBonusData.ActionID,
                                      {ProfileController::Instance, onReceived});
}

}  // namespace Ostrel
