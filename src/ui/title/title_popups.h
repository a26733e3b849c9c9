#pragma once

#include <string>
#include <vector>

#include "platform/loop/task.h"
#include "platform/stream/property.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

// What the merge game has to say before it can be played. Each stands beside its own view and closes nothing
// else.
namespace Vestra {

// A newer version can be had; or it must be, and then there is only the way to the store.
class UpdateTitlePopup : public platform::Component {
 public:
  static void Describe(platform::Description<UpdateTitlePopup>);

  void Show(bool isForceUpdate);
  // Becomes true when the player has closed it. Each show begins a new one: ask for it afterwards.
  const platform::Property<bool>& IsHiden() const { return _isHidden; }
  bool IsOpen() const;  // no more while it fades away
  void MoveToStore();

 protected:
  void OnWake() override;

 private:
  void Hide();

  platform::Ref<platform::Button> _buttonUpdate;
  std::vector<platform::Ref<platform::Button>> btn_Hides;
  platform::Property<bool> _isHidden;
};

// The account is closed. The support needs its number.
class BannedTitlePopup final : public platform::Component {
 public:
  static void Describe(platform::Description<BannedTitlePopup>);

  void Show();
  void RefreshInfo();
  void MoveToSupport();

 private:
  void OnStart() override;

  platform::Ref<platform::Button> _buttonSupport, _buttonCopy;
  platform::Ref<platform::Text> _textUID;
  std::string _id;
};

// Asks whether the player may be followed, on devices that want that asked. This platform does not.
class ApplePermissionPopup final : public platform::Component {
 public:
  static void Describe(platform::Description<ApplePermissionPopup>);
  static constexpr std::string_view KeyNotification = "ApplePermission_Notification";
  static constexpr std::string_view KeyATT = "ApplePermission_ATT";

  platform::Task<> CheckAndShow();
  void OnClickRun();

 private:
  void OnStart() override;

  platform::Ref<platform::Button> _buttonOK;
  bool _isFinished = false;
};

}  // namespace Vestra
