/*
 * Declares the popup for reminder settings and the item rows inside it, both working on the same
 * user settings. The popup handles the boolean options itself and has its items redraw when it
 * opens.
 */
#pragma once

#include "core/constants/items.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "ui/settings/settings_popup.h"

namespace Vestra {

// The switch of one kind of generator, shown by one of its items.
class NotificationItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<NotificationItemView>);

  void SetView();

 private:
  void OnWake() override;
  void SetButtons();
  ItemType Type() const;

  platform::Need<UserData> _userData;
  // Must be the name of an ItemType, as Type looks it up by name.
  std::string itemKey;
  platform::Ref<platform::Image> Icon;
  platform::Ref<platform::Text> Text_Name;
  platform::Ref<platform::Button> Btn_Notification;
  SwitchLooks Obj_SpawnerNoti;
};

// Of what the game may remind the player.
class NotificationPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<NotificationPopup>);

 private:
  void Construct() override;
  void OnStartShow() override;
  void SetButtons();
  // The button must be set, as it is dereferenced at once; option selects the setting that a click
  // flips.
  void BindSwitch(const platform::Ref<platform::Button>& button,
                  platform::Property<bool> SettingsLocal::* option);

  platform::Need<UserData> _userData;
  platform::Ref<platform::Button> Btn_Notification, Btn_ChestNoti, Btn_FreeProductNoti, Btn_EnergyNoti;
  SwitchLooks Obj_Notification, Obj_ChestNoti, Obj_FreeProductNoti, Obj_EnergyNoti;
  std::vector<platform::Ref<NotificationItemView>> UIItemNotifications;
};

}  // namespace Vestra
