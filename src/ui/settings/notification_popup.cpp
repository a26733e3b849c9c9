/*
 * Shows and flips the switches for reminders, both the general ones and those per item category. A
 * click changes the value in the user's settings, and SetButtons then reads it back, so the looks
 * follow the stored value. Each opening refreshes the popup's own switches and then its items.
 */
#include "ui/settings/notification_popup.h"

#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/player/settings_local.h"
#include "savedata/tables/items/data_item.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(NotificationItemView) {
  BASE(Component);
  FIELDS(itemKey, Icon, Text_Name, Btn_Notification, Obj_SpawnerNoti);
}
DESCRIBE(NotificationPopup) {
  BASE(BasePopup);
  FIELDS(Btn_Notification, Btn_ChestNoti, Btn_FreeProductNoti, Btn_EnergyNoti, Obj_Notification,
         Obj_ChestNoti);
  FIELDS(Obj_FreeProductNoti, Obj_EnergyNoti, UIItemNotifications);
}

ItemType NotificationItemView::Type() const {
  ItemType type;
  // A name that matches no item is raised as an error here, before the unset type could be
  // returned.
  if (!FromName(itemKey, type)) Raise("there is no item {}", itemKey);
  return type;
}

void NotificationItemView::OnWake() {
  OnClickSoundAsObservable(*Btn_Notification).Subscribe(this, [this] {
    auto& generators = _userData->Settings->OptionNotification_SpawnerList;
    const ItemCategory category = DataItem::GetCategory(Type());
    const bool* isOn = generators.Find(category);
    // A category without an entry counts as off, so its first click stores true. The key is the
    // category, not the item, so two items of one category share the same value.
    generators.Set(category, !(isOn && *isOn));
    SetButtons();
  });
}

void NotificationItemView::SetView() {
  if (Icon && AtlasConfig::Instance) Icon->SetSprite(AtlasConfig::Instance->GetItemIcon(Type()));
  if (Text_Name) Text_Name->SetText(DataItem::GetNameLoc(Type()));
  SetButtons();
}

void NotificationItemView::SetButtons() {
  const bool* isOn = _userData->Settings->OptionNotification_SpawnerList.Find(DataItem::GetCategory(Type()));
  ShowSwitch(Obj_SpawnerNoti, isOn && *isOn);
}

void NotificationPopup::BindSwitch(const Ref<Button>& button, Property<bool> SettingsLocal::* option) {
  OnClickSoundAsObservable(*button).Subscribe(this, [this, option] {
    // The property is looked up at each click through the pointer to member, so it belongs to the
    // Settings object present at that time.
    Property<bool>& isOn = (*_userData->Settings).*option;
    isOn.Set(!isOn.Get());
    SetButtons();
  });
}

void NotificationPopup::Construct() {
  BindSwitch(Btn_Notification, &SettingsLocal::OptionNotification);
  BindSwitch(Btn_ChestNoti, &SettingsLocal::OptionNotification_Chest);
  BindSwitch(Btn_FreeProductNoti, &SettingsLocal::OptionNotification_DailyDeals);
  BindSwitch(Btn_EnergyNoti, &SettingsLocal::OptionNotification_Energy);
}

void NotificationPopup::OnStartShow() {
  BasePopup::OnStartShow();
  SetButtons();
  // OnWake merely subscribes the click; this call is what gives the items their icon, name and
  // looks.
  for (const auto& item : UIItemNotifications) item->SetView();
}

void NotificationPopup::SetButtons() {
  const SettingsLocal& settings = *_userData->Settings;
  ShowSwitch(Obj_Notification, settings.OptionNotification.Get());
  ShowSwitch(Obj_ChestNoti, settings.OptionNotification_Chest.Get());
  ShowSwitch(Obj_FreeProductNoti, settings.OptionNotification_DailyDeals.Get());
  ShowSwitch(Obj_EnergyNoti, settings.OptionNotification_Energy.Get());
}

}  // namespace Vestra
