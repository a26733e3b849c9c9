#pragma once

#include "platform/ui/controls/input_field.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "ui/popups/base_popup.h"
#include "ui/popups/indicator.h"

namespace Vestra {

// The player leaves the game on this device, after writing down his own identifier. The server keeps his
// account.
class GameLeavePopup final : public BasePopup {
 public:
  static void Describe(platform::Description<GameLeavePopup>);

  void Show(bool instantAction = false, const ViewArguments& args = {}) override;

 private:
  void Construct() override;
  void OnDeleteAccountButtonClicked();
  void TryDeleteAccount();

  platform::Need<IIndicator> _indicator;
  platform::Ref<platform::Text> Text_Desc;
  platform::Ref<platform::Button> Btn_DeleteAccount;
  platform::Ref<platform::InputField> Input_Uid;
  std::string uid;
  bool disabled = false;  // while it is being done, and after it went wrong until the popup comes again
};

// Takes a code from another device. Nothing is behind it yet.
class TransferStartPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<TransferStartPopup>);
  void OnSubmitButtonClicked();

 private:
  void Construct() override;
  void OnStartShow() override;

  platform::Ref<platform::InputField> Input_Code;
  platform::Ref<platform::Button> Btn_Submit;
};

class TransferThanksPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<TransferThanksPopup>);
  void OnClick() { Hide(); }

 private:
  void OnStart() override;

  platform::Ref<platform::Button> Btn_OK;
};

}  // namespace Vestra
